/*
 * Builds the wording of the descriptions from numbered texts of one type, UiItemDetailText. Fixed
 * phrases go through ToItemDetailText, phrases with values through Filled, and many enum values
 * through OneOf, which adds the value to the first id of a run. The numbering is thus part of the
 * logic: an enum and its run of texts have to change together.
 */
#include "features/items/details/DescriptionTextReference.h"

#include "ui/widgets/UiText.h"

namespace Tovanel::UI::DescriptionTextReference {

namespace {

constexpr int32_t LevelUpInfoFormat = 10003003;

template <class... Arguments>
std::string Filled(int32_t id, const Arguments&... arguments) {
    return UiText::Format(UiTextType::UiItemDetailText, id, arguments...);
}

// Of a run of texts, one for each value up to `last`.
template <class Enum>
std::string OneOf(int32_t firstId, Enum value, Enum last) {
    // A value outside the run gives the empty mark instead of some unrelated text. From 20010101,
    // value 0 reads that id and value 2 reads 20010103.
    return int32_t(value) >= 0 && value <= last ? ToItemDetailText(firstId + int32_t(value)) : EmptyMark();
}

std::string StatusList(int32_t firstId, const Data::LevelParameter& parameter) {
    std::string list;
    // The id moves on for a zero too, so each status keeps its own text. Values 5, 0, 3 from
    // 60001101 use 60001101 and 60001103, joined by a slash.
    for (int32_t id = firstId; const int32_t value : StatusValues(parameter)) {
        if (value != 0) list += (list.empty() ? "" : "/") + Filled(id, value);
        ++id;
    }
    return list;
}

}

std::string ToItemDetailText(int32_t id) {
    // An id without a text gives an empty string, not an error.
    return UiText::Reference(UiTextType::UiItemDetailText, id).value_or("");
}

std::string BonusLevelLabel(int32_t level) { return Filled(60000002, level); }
std::string DuplicateLimitUpDescription(int32_t limitValue) { return Filled(60002002, limitValue); }
std::string DuplicateLimitValueDescription(int32_t limitValue) { return Filled(60002003, limitValue); }
std::string SkillBonusLabel(const Skill& skill, int32_t skillLevel) {
    return Filled(60004001, skill.Name, skillLevel);
}

std::string AvatarPassiveLabel(const Data::AvatarPassiveTable::AvatarPassiveDuplicateRecord& record,
                               int32_t duplicateCount) {
    return duplicateCount <= 1 ? record.Name : Filled(60005000, record.Name, duplicateCount);
}

std::string PassiveLevelUpLabel(LevelUpType levelUpType) {
    // Strengthen borrows the wording of a skill's rise in level; the other types read from a run
    // that ends with Change.
    return levelUpType == LevelUpType::Strengthen ? SkillLevelupText(false)
                                                  : OneOf(10003201, levelUpType, LevelUpType::Change);
}

std::string PassiveLevelUpInfo(LevelUpType levelUpType, int32_t level) {
    return Filled(LevelUpInfoFormat, PassiveLevelUpLabel(levelUpType), level);
}

std::string PassiveBonusLabel(const UI::PassiveLevelUpInfo& passiveInfo) {
    return Filled(60003001, passiveInfo.Passive->Name, PassiveLevelUpLabel(passiveInfo.Type));
}

// The flag counts as 0 or 1: false reads 10003101 and true 10003102.
std::string SkillLevelupText(bool isChangeSkill) { return ToItemDetailText(10003101 + isChangeSkill); }

std::string SkillLevelupInfo(int32_t skillLevel, bool isChangeSkill) {
    return Filled(LevelUpInfoFormat, SkillLevelupText(isChangeSkill), skillLevel);
}

std::string BonusLabelBadgeFormat(LevelUpType levelUpType) {
    const bool isKnown = levelUpType >= LevelUpType::Add && levelUpType <= LevelUpType::Strengthen;
    // These ids run against the enum's order, hence the subtraction: value 1 reads 20040004 and
    // value 2 reads 20040003. The result is itself a format, into which the caller puts the level.
    return isKnown ? ToItemDetailText(20040005 - int32_t(levelUpType)) : EmptyMark();
}

std::string CollectionBonusParameter(int32_t parameter, bool isAdditionaLimmit) {
    return Filled(10003302 + isAdditionaLimmit, parameter);
}

std::string CollectionBonusParameterDescription(const Data::LevelParameter& value) {
    return StatusList(60001101, value);
}

std::string CollectionBonusLimmitDescription(const Data::LevelParameter& value) {
    return StatusList(60001201, value);
}

std::string UsageCount(int32_t count) { return Filled(70000021, count); }

std::string AmountAtoB(int64_t amount, int64_t remaining) {
    // 9999 is still written as it is; from 10000 on it becomes "9999+".
    const auto capped = [](int64_t number) { return number < 10000 ? std::to_string(number) : "9999+"; };
    return Filled(30003002, capped(amount), capped(remaining));
}

std::string WeaponClass(Types::WeaponClass type) {
    return OneOf(20010101, type, Types::WeaponClass::Witchcraft);
}
std::string SkillCategory(const Skill& skill) {
    return OneOf(20030001, skill.Category, Types::SkillCategory::Support);
}
std::string SkillSchool(const Skill& skill) {
    return OneOf(20031001, skill.School, Types::SkillSchool::Magic);
}
std::string SkillBasePoint(const Skill& skill) {
    return OneOf(20011101, skill.BasePoint, Types::SkillBasePoint::SkillTarget);
}

std::string SkillMainTarget(const Skill& skill) {
    // The scope is tested first, so a skill over an area is described by its size, whatever its
    // main target. A width of 2 reads 20011203, 4 reads 20011204 and 5 reads 20011205.
    if (skill.Scope == Types::SkillTargetScope::Range)
        return ToItemDetailText(skill.AOE.x <= 2 ? 20011203 : skill.AOE.x < 5 ? 20011204 : 20011205);
    if (skill.MainTarget == Types::SkillMainTarget::Self) return ToItemDetailText(20011201);
    return skill.MainTarget == Types::SkillMainTarget::Enemy ? ToItemDetailText(20011202) : EmptyMark();
}

std::string SkillRange(const Skill& skill) {
    // For a skill on oneself the distance is ignored.
    if (skill.MainTarget == Types::SkillMainTarget::Self) return ToItemDetailText(20011301);
    // Both bounds belong to the nearer band: 2 reads 20011302, 4 reads 20011303 and 5 reads
    // 20011304.
    return ToItemDetailText(skill.Range.x <= 2 ? 20011302 : skill.Range.x <= 4 ? 20011303 : 20011304);
}

}
