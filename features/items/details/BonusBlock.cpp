/*
 * Turns master data into the bonuses that an item gives at its level, and shows them. The rows of
 * a weapon come from BonusRowsOf, those of worn items from grouped passives; both end in
 * BonusBlock::Show, which fills the collection item, one list item per row and the button.
 * FoodBonusBlock shows bare status values instead of rows. List items are recycled: they are all
 * hidden first and then taken again from index 0, so a Setup has to write every part of its item
 * anew.
 */
#include "features/items/details/BonusBlock.h"

#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionUtility.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(BonusItem);
COMPONENT(CollectionBonusItem);
COMPONENT(BonusBlock);
COMPONENT(BonusParamView);
COMPONENT(FoodBonusBlock);

namespace {

namespace Words = DescriptionTextReference;
using enum PassiveLevelUpInfo::LevelUpType;

constexpr int32_t NextSkillFormat = 70000050, NextDuplicateLimitText = 70000051, NextPassiveText = 70000052;
constexpr int32_t FirstStatusName = 70001000;
constexpr float UnreleasedAlpha = 0.55f;

// Needs both parts: without a type or a level the badge is empty, and ShowIfAny then hides it.
std::string Badge(std::optional<PassiveLevelUpInfo::LevelUpType> type, std::optional<int32_t> level) {
    return type && level ? Format(Words::BonusLabelBadgeFormat(*type), *level) : "";
}

// Relies on steps sorted by level, as the walk stops at the first one above `level`. With steps at
// 1, 10 and 20 and level 12, current is the step at 10 and next the one at 20.
std::optional<BonusRow> SkillRow(const Data::WeaponTable::Weapon& weapon, int32_t level) {
    const Data::SkillLevel *current = nullptr, *next = nullptr;
    int32_t skillId = weapon.FatalSkillId;
    for (const Data::SkillLevel& step :
         Data::Master().SkillLevelUpTable->Find(weapon.FatalSkillLevelUpType)) {
        if (step.Level > level) {
            next = &step;
            break;
        }
        current = &step;
        // A negative id means that the step only raises the skill's level, so the skill found so
        // far stays.
        if (step.SkillId >= 0) skillId = step.SkillId;
    }
    // Before the first step there is no row, even if a later step would give one.
    if (!current) return std::nullopt;
    BonusRow row{BonusKind::Skill, Words::SkillBonusLabel(Data::Master().SkillTable->FindOrDefault(skillId),
                                                          current->SkillLevel)};
    if (!next) return row;
    // If the next step's id finds no skill, the row gets no text for what comes next, and its
    // badge says Strengthen instead of Change.
    const auto* const nextSkill = Data::Master().SkillTable->Find(next->SkillId);
    if (nextSkill)
        row.Next = Format(Words::ToItemDetailText(NextSkillFormat),
                          Words::SkillBonusLabel(*nextSkill, next->SkillLevel));
    row.Badge = Badge(nextSkill ? Change : Strengthen, next->Level);
    return row;
}

template <class Table>
const Data::LevelParameter* BonusAt(const Table& table, const TargetJob* jobs, int32_t level) {
    return jobs ? table.Find(jobs->ParameterType, level) : nullptr;
}

// Reads `jobs` only when there is a bonus, and BonusAt gives one only for jobs that aren't null.
// The two arguments must therefore belong together.
std::span<const int32_t> JobsIfAny(const TargetJob* jobs, const Data::LevelParameter* bonus) {
    return bonus ? std::span(jobs->JobIds) : std::span<const int32_t>();
}

// An item with nothing to list has no button at all; a secret one keeps it, but it can't be
// pressed.
void Offer(UIButton& button, const BonusOrder& item, bool isSecret) {
    button.Object().SetActive(DescriptionUtility::ExistViewBonus(item));
    button.SetInteractable(!isSecret);
}

}

std::vector<BonusRow> BonusRowsOf(const WeaponCardModel& weapon, int32_t level) {
    std::vector<BonusRow> rows;
    if (std::optional<BonusRow> skill = SkillRow(weapon.WeaponStatus, level))
        rows.push_back(std::move(*skill));

    const auto passives = BonusUtility::FindCurrentLevelPassives(weapon.WeaponStatus, level);
    const auto changes =
        BonusUtility::FindCurrentNextLevelPassives(weapon.WeaponStatus, passives, level, true);
    // The kinds form the outer loop so that the changes of one kind follow directly on its current
    // passives.
    for (const BonusKind kind : {BonusKind::Main, BonusKind::Draw}) {
        for (const auto* passive : passives)
            if (KindOf(*passive) == kind) rows.push_back({kind, passive->Name});
        // Remove and Strengthen concern a passive that already works, so their rows count as
        // released. Rows of the other types are drawn dim.
        for (const auto& [passive, type] : changes.Infos)
            if (KindOf(*passive) == kind)
                rows.push_back({kind, passive->Name, "", Badge(type, changes.Level),
                                type == Remove || type == Strengthen});
    }

    // Empty when no higher limit lies ahead; the row then shows just the present limit. It is
    // added in either case, so a weapon's list is never empty.
    const std::optional<int32_t> rise = weapon.FindDuplicateLimitNextUpLevel(level);
    rows.push_back({BonusKind::DuplicateLimit,
                    Words::DuplicateLimitValueDescription(weapon.GetDuplicateLimit(level)),
                    rise ? Words::ToItemDetailText(NextDuplicateLimitText) : "", Badge(Strengthen, rise)});
    return rows;
}

void BonusItem::Setup(const BonusRow& row) {
    _label->Setup(row.Kind);
    _bonusText->SetText(row.Text);
    ShowIfAny(*_nextBonusText, row.Next);
    ShowIfAny(*_badgeText, row.Badge, _badge.Get());
    _jobs->Show(row.JobIds);
    // Both outcomes are written each time, since a recycled item may still be grey and faint from
    // its last row.
    Need(_label->Object().Get<CanvasGroup>()).SetGrey(!row.Released);
    _lines->SetAlpha(row.Released ? 1 : UnreleasedAlpha);
}

void CollectionBonusItem::Setup(const TargetJobs& jobs, int32_t level, int32_t maxLevel) {
    const auto* const bonus =
        BonusAt(*Data::Master().CollectionBonusParameterTable, jobs.CollectionBonusTargetJob, level);
    const auto* const limit =
        BonusAt(*Data::Master().AdditionalParameterLimitTable, jobs.AdditionalParameterTargetJob, level);
    // Either of the two bonuses is enough to show the item; the text and jobs of the other are
    // hidden on their own.
    Object().SetActive(bonus || limit);
    _label->Setup(BonusKind::Collection);
    ShowIfAny(*_collectionBonusText, bonus ? Words::CollectionBonusParameterDescription(*bonus) : "");
    _collectionBonusJobs->Show(JobsIfAny(jobs.CollectionBonusTargetJob, bonus));
    ShowIfAny(*_additionalBonusText, limit ? Words::CollectionBonusLimmitDescription(*limit) : "");
    _additionalBonusJobs->Show(JobsIfAny(jobs.AdditionalParameterTargetJob, limit));
    // The table may go on beyond what this item can reach.
    const std::optional<int32_t> next = TryFindCollectionBonusNextLevel(jobs, level);
    // An empty optional compares as less than any number, so the test passes without a next level
    // too, and Badge then returns an empty text. With maxLevel 50, a next level of 50 gets a badge
    // and 60 doesn't.
    ShowIfAny(*_badgeText, next <= maxLevel ? Badge(Strengthen, next) : "", _badge.Get());
}

std::optional<int32_t> CollectionBonusItem::TryFindCollectionBonusNextLevel(const TargetJobs& jobs,
                                                                            int32_t level) {
    const auto nextOf = [level](const auto& table, const TargetJob* job) {
        return job ? table.FindNextLevel(job->ParameterType, level) : std::nullopt;
    };
    const auto bonus = nextOf(*Data::Master().CollectionBonusParameterTable, jobs.CollectionBonusTargetJob);
    const auto limit =
        nextOf(*Data::Master().AdditionalParameterLimitTable, jobs.AdditionalParameterTargetJob);
    // The smaller one is taken only when both hold a value, because an empty optional would win in
    // std::min. Levels 10 and 15 give 10; empty and 15 give 15.
    return bonus && limit ? std::min(bonus, limit) : bonus ? bonus : limit;
}

void BonusBlock::Setup(const WeaponCardModel& weapon, int32_t level, bool isSecret) {
    Show({.MasterWeapon = &weapon.WeaponStatus, .Level = level}, weapon, BonusRowsOf(weapon, level),
         isSecret);
}

void BonusBlock::Setup(const BonusOrder& worn, const TargetJobs& jobs, bool isSecret) {
    std::vector<BonusRow> rows;
    for (const BonusContentGroup& group : DescriptionUtility::GroupAvatarPassives(
             *Data::Master().AvatarPassiveTable, DescriptionUtility::GetPassiveEnchantType(worn),
             worn.Level)) {
        rows.push_back({BonusKind::AvatarPassive,
                        Words::AvatarPassiveLabel(*group.DuplicateRecord, group.DuplicateCount),
                        group.LevelUpType ? Words::ToItemDetailText(NextPassiveText) : "",
                        Badge(group.LevelUpType, group.NextLevel), group.Released, group.JobIds});
    }
    Show(worn, jobs, rows, isSecret);
}

void BonusBlock::Show(const BonusOrder& item, const TargetJobs& jobs, const std::vector<BonusRow>& rows,
                      bool isSecret) {
    _collectionBonusItem->Setup(jobs, item.Level, BonusOrderUtility::MaxLevel(item));
    // With five items from before and three rows now, the last two stay hidden.
    UsualUtility::HideAll(_bonusListItems);
    for (size_t i = 0; i < rows.size(); ++i)
        UsualUtility::RecycleInstantiate(_bonusListItems, i, _bonusItemTemplate, Object()).Setup(rows[i]);
    Offer(*_bonusDescriptionButton, item, isSecret);
    // No heading over nothing.
    Object().SetActive(!rows.empty() || DescriptionUtility::ExistViewBonus(item));
}

void BonusParamView::Setup(StatusParamType type, int32_t parameter, Additional additional) {
    _icon->SetSprite(Need(CardModelBuilder::Get()).GetStatusParamSprite(type).Icon.Shared());
    // The texts follow the order of StatusParamType: value 2 reads 70001002.
    _statusName->SetText(Words::ToItemDetailText(FirstStatusName + int32_t(type)));
    _value->SetText(Words::CollectionBonusParameter(parameter, additional == Additional::Limit));
}

void FoodBonusBlock::Setup(const FoodInformationModel& model, int32_t level, bool asRecipe, bool isSecret) {
    const TargetJob* const jobs =
        asRecipe ? model.RecipeCollectionBonusTargetJob : model.MaterialCollectionBonusTargetJob;
    const auto* const bonus = BonusAt(*Data::Master().CollectionBonusParameterTable, jobs, level);
    _jobs->Show(JobsIfAny(jobs, bonus));
    // Shown only when no jobs are named at all. If they are named but have no bonus at this level,
    // both this text and the icons are hidden.
    _noneText->SetActive(!jobs);

    UsualUtility::HideAll(_bonusParams);
    const auto values = StatusValues(bonus ? *bonus : Data::LevelParameter());
    // `type` counts every value and so names the status, while `shown` counts only the visible
    // ones. Values 0, 5, 0, 3 fill items 0 and 1 with types 1 and 3.
    for (size_t type = 0, shown = 0; type < values.size(); ++type) {
        if (values[type] < 1) continue;
        UsualUtility::RecycleInstantiate(_bonusParams, shown++, _templateBonusParam, *_params)
            .Setup(StatusParamType(type), values[type], BonusParamView::Additional::Value);
    }
    // The very order with which the button opens its window.
    Offer(*_bonusDescriptionButton,
          asRecipe ? BonusOrder{.MasterRecipe = model.MasterFoodRecipe}
                   : BonusOrder{.MasterMaterial = model.MasterFoodMaterial},
          isSecret);
}

}
