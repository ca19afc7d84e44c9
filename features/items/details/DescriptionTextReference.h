#pragma once

#include <array>
#include <string>

#include "data/masterdata/Growth.h"
#include "ui/cards/BonusUtility.h"

namespace Tovanel::UI {

// In the order of StatusParamType.
template <class Parameter>
std::array<int32_t, 6> StatusValues(const Parameter& p) {
    return {p.Hp, p.Attack, p.MagicAttack, p.Critical, p.DamageLimit, p.HealLimit};
}

// The words in which items are described.
namespace DescriptionTextReference {

using Skill = Data::SkillTable::Skill;
using LevelUpType = UI::PassiveLevelUpInfo::LevelUpType;

std::string ToItemDetailText(int32_t id);

// In place of a value, and of a level, that the player may not know yet.
inline std::string EmptyMark() { return ToItemDetailText(10000001); }
inline std::string QuestionMark() { return ToItemDetailText(10000002); }
inline std::string EllipsisMark() { return ToItemDetailText(10004002); }

inline std::string SkillLevelBonusLabel() { return ToItemDetailText(20041001); }
inline std::string AvatarPassiveBonusLabel() { return ToItemDetailText(20041002); }
inline std::string DrawBonusLabel() { return ToItemDetailText(20041003); }
inline std::string MainWeaponBonusLabel() { return ToItemDetailText(20041004); }
inline std::string DuplicateLimitBonusLabel() { return ToItemDetailText(20041005); }
inline std::string CollectionBonusLittleLabel() { return ToItemDetailText(20041006); }
inline std::string CollectionBonusLabel() { return ToItemDetailText(60001001); }
inline std::string AdditionalBonusLabel() { return ToItemDetailText(60001002); }
inline std::string DuplicateLimitUpInfo() { return ToItemDetailText(60002001); }
inline std::string DuplicateLimitUpLabel() { return ToItemDetailText(10003204); }

std::string BonusLevelLabel(int32_t level);
std::string DuplicateLimitUpDescription(int32_t limitValue);
std::string DuplicateLimitValueDescription(int32_t limitValue);
std::string SkillBonusLabel(const Skill& skill, int32_t skillLevel);
std::string AvatarPassiveLabel(const Data::AvatarPassiveTable::AvatarPassiveDuplicateRecord& record,
                               int32_t duplicateCount);
std::string PassiveLevelUpLabel(LevelUpType levelUpType);
std::string PassiveLevelUpInfo(LevelUpType levelUpType, int32_t level);
std::string PassiveBonusLabel(const UI::PassiveLevelUpInfo& passiveInfo);
std::string SkillLevelupText(bool isChangeSkill);
// Nothing uses it yet.
std::string SkillLevelupInfo(int32_t skillLevel, bool isChangeSkill);
// To be filled with the level at which it happens.
std::string BonusLabelBadgeFormat(LevelUpType levelUpType);

std::string CollectionBonusParameter(int32_t parameter, bool isAdditionaLimmit);
// Those of the six that are not 0.
std::string CollectionBonusParameterDescription(const Data::LevelParameter& value);
std::string CollectionBonusLimmitDescription(const Data::LevelParameter& value);

// How often a dish can be eaten.
std::string UsageCount(int32_t count);
// Each is written up to 9999.
std::string AmountAtoB(int64_t amount, int64_t remaining);

std::string WeaponClass(Types::WeaponClass type);
std::string SkillCategory(const Skill& skill);
std::string SkillSchool(const Skill& skill);
std::string SkillBasePoint(const Skill& skill);
std::string SkillMainTarget(const Skill& skill);
std::string SkillRange(const Skill& skill);

}

}
