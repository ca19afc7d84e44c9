/*
 * Turns a weapon order into the values a weapon window shows, and puts them on screen. The
 * DescribedWeapon constructor gathers them from the card, the player's record, the master tables
 * and the player's jobs; WeaponStatusBlock and WeaponFatalSkillBlock then only read the result.
 * IsSecret runs through both blocks: where it is set, many values give way to marks or empty
 * texts. IsOwned is a separate matter and decides how the level and the card are drawn.
 */
#include "features/items/details/WeaponBlocks.h"

#include <ranges>

#include "data/masterdata/FatalSkill.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionUtility.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/ElementName.h"
#include "world/ecs/components/JobInfo.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

COMPONENT(StatusParameterView);
COMPONENT(WeaponStatusBlock);
COMPONENT(WeaponFatalSkillBlock);

namespace {

namespace Words = DescriptionTextReference;

// No player can take it.
constexpr int32_t HiddenJobId = 9999;
constexpr int32_t ElementFormat = 70000000, DuplicateLimitMaxFormat = 70000020, NameAndLevelFormat = 70000030,
                  CooldownFormat = 70000040, SecretSkillText = 70000060;

const CardModelBuilder& Cards() { return Need(CardModelBuilder::Get()); }

// Gives null when the player doesn't have the job. The pointer belongs to jobs and lasts no longer
// than its entry there.
const World::JobInfo* Find(const DescribedWeapon::Jobs& jobs, int32_t masterJobId) {
    for (const auto& job : jobs)
        if (job->MasterJobId == masterJobId) return job.get();
    return nullptr;
}

// At least 1, also for a weapon without a record; a stored level of 0 reads as 1.
int32_t LevelOf(const WeaponItemModel& weapon) {
    return weapon.WeaponInfo ? std::max(weapon.WeaponInfo->Level(), 1) : 1;
}

// Jobs that look alike get one icon, which is released if any of them is.
void AddOnce(std::vector<JobIconList::Job>& list, const Data::JobTable::JobRecord& job, bool released) {
    // With two jobs of one VisualKitId, the first released and the second not, the list keeps the
    // first one's ID and Released stays true. The lookup needs each listed ID to be in JobTable,
    // which holds as the IDs come from its records.
    for (JobIconList::Job& listed : list) {
        if (Data::Master().JobTable->Find(listed.MasterJobId)->VisualKitId != job.VisualKitId) continue;
        listed.Released |= released;
        return;
    }
    list.push_back({job.ID, released});
}

}

DescribedWeapon::DescribedWeapon(const WeaponOrder& order, const Jobs& jobs, int32_t currentMasterJobId)
    : Card(Need(order.Item0).WeaponCardModel) {
    // Ownership is judged by the presence of this record. Without it the weapon is described at
    // level 1 with no experience, and is secret unless it comes as a reward.
    const World::WeaponInfo* const owned = order.Item0->WeaponInfo.get();
    IsOwned = owned != nullptr;
    IsSecret = !owned && !order.AsReward;
    Growth = {Card->GrowthType(), LevelOf(*order.Item0), Card->WeaponStatus.MaxLevel,
              owned ? owned->ExperiencePoint() : 0};
    // Growth must be set by now, as the level decides which fatal skill is current. If none is
    // found the card's own serves, so the pointer is never null.
    FatalSkill = Data::FindCurrentFatalSkill(Card->WeaponStatus, Growth.Level);
    if (!FatalSkill) FatalSkill = &Card->FatalSkill;
    SkillLevel = owned ? owned->FatalSkillLevel() : 1;

    // No second item leaves Compared empty, and no marks are drawn. A second item without a record
    // gives a default parameter, so that the comparison still takes place.
    if (const WeaponItemModel* other = order.Item1.get())
        Compared = other->WeaponInfo ? other->WeaponCardModel->GetWeaponParameter(LevelOf(*other))
                                     : Data::WeaponTable::WeaponParameter();

    const Types::WeaponClass weaponClass = Card->WeaponClass();
    // If the order doesn't ask for it, or the current job isn't among the player's, the cost stays
    // as the skill has it.
    if (const World::JobInfo* current = order.ShowReduceEpCost ? Find(jobs, currentMasterJobId) : nullptr) {
        IsSpeciality = current->SpecialityWeaponClasses.contains(weaponClass);
        CostCorrection = current->WeaponCostCorrectionTable.TryGetCost(weaponClass, Card->Element());
    }

    // Equipping jobs are merged by look, while speciality jobs are listed one by one.
    for (const auto& job : Data::Master().JobTable->items) {
        if (job.ID == HiddenJobId) continue;
        if (std::ranges::count(job.EquippableMainWeaponClasses, weaponClass))
            AddOnce(EquippingJobs, job, true);
        if (std::ranges::count(job.SpecialityWeaponClasses, weaponClass)) SpecialityJobs.push_back({job.ID});
    }
    // Only the player's own jobs tell which others have learnt to take it.
    if (jobs.empty()) return;
    // A job already listed for its own classes stays released, since AddOnce can only turn the
    // flag on. One known from an enchantment alone is released when the player's own job has
    // gained the class.
    for (const auto& enchant : Data::Master().EnchantTable->additionMainWeaponClassEnchants) {
        const auto* const job = Data::Master().JobTable->Find(enchant.MasterJobId);
        if (!job || !std::ranges::count(enchant.ApplyWeaponClasses, weaponClass)) continue;
        const World::JobInfo* const own = Find(jobs, job->ID);
        AddOnce(EquippingJobs, *job, own && own->AdditionMainWeaponClasses.contains(weaponClass));
    }
}

int32_t DescribedWeapon::Cost() const {
    // A speciality costs nothing, whatever the correction. Otherwise a cost of 30 with a
    // correction of -10 gives 20, and with -40 it gives 0, not -10.
    return IsSpeciality ? 0 : std::max(FatalSkill->Cost + CostCorrection.value_or(0), 0);
}

int32_t DescribedWeapon::MaxSkillLevel() const {
    // Reads the steps from the end and takes the first that fits, where a SkillId of -1 fits any
    // skill. For levels 1 to 5 with SkillIds 7, 7, 7, 8, 8, skill 7 ends at 3 and skill 8 at 5.
    // This needs the steps to be stored in rising order.
    for (const Data::SkillLevel& step : std::views::reverse(
             Data::Master().SkillLevelUpTable->Find(Card->WeaponStatus.FatalSkillLevelUpType)))
        if (step.SkillId == FatalSkill->ID || step.SkillId == -1) return step.SkillLevel;
    return 1;
}

Data::Anima DescribedWeapon::ConsumedAnima() const {
    return FatalSkill->ConsumeAnimas.empty() ? Data::Anima() : FatalSkill->ConsumeAnimas.front();
}

void StatusParameterView::Setup(int32_t value, std::optional<int32_t> compared, bool isSecret) {
    _value->SetText(isSecret ? Words::EmptyMark() : Format("{0:#,0}", value));
    // Without a comparison all three marks are off; with one, exactly one is on, such as _up for
    // 120 against 100.
    const bool compares = compared && !isSecret;
    _up->SetActive(compares && value > *compared);
    _down->SetActive(compares && value < *compared);
    _same->SetActive(compares && value == *compared);
}

void WeaponStatusBlock::Setup(const DescribedWeapon& weapon) {
    const WeaponCardModel& card = *weapon.Card;
    const auto known = [&](std::string text) { return weapon.IsSecret ? Words::EmptyMark() : text; };
    ShowCard(weapon);
    _classIcon->SetSprite(card.Visual.WeaponClassIcon);
    _classText->SetText(Words::WeaponClass(card.WeaponClass()));
    _elementIcon->Object().SetActive(!weapon.IsSecret);
    _elementIcon->SetSprite(Cards().GetElementVisualInfo(card.Element()).SmallSymbol.Shared());
    const std::string element = ElementName(card.Element());
    ShowIfAny(*_elementText, weapon.IsSecret ? "" : Format(Words::ToItemDetailText(ElementFormat), element));

    _level->Setup(weapon.Growth, weapon.IsOwned);
    const auto limitAt = [&](int32_t level) { return known(std::to_string(card.GetDuplicateLimit(level))); };
    _duplicateLimitText->SetText(limitAt(weapon.Growth.Level));
    ShowIfAny(*_duplicateLimitMaxText, weapon.IsSecret
                                           ? ""
                                           : Format(Words::ToItemDetailText(DuplicateLimitMaxFormat),
                                                    limitAt(weapon.Growth.MaxLevel)));
    _equippingJobs->Show(weapon.EquippingJobs);

    const auto values = StatusValues(card.GetWeaponParameter(weapon.Growth.Level));
    // Both value lists and _parameters must share one order, as a single index serves them all.
    // The at() throws if there are fewer views than values.
    for (size_t i = 0; i < values.size(); ++i)
        _parameters.at(i)->Setup(
            values[i], weapon.Compared ? std::optional(StatusValues(*weapon.Compared)[i]) : std::nullopt,
            weapon.IsSecret);

    // What nobody can hold as the main weapon never strikes with it.
    _normalSkillText->SetText(
        known(weapon.EquippingJobs.empty() ? Words::EmptyMark() : card.NormalSkill.Description));
    // A secret weapon can keep this button in sight, only disabled, while the fatal skill block
    // hides its own.
    _normalSkillButton->Object().SetActive(DescriptionUtility::ExistViewEnchant(card.NormalSkill));
    _normalSkillButton->SetInteractable(!weapon.IsSecret);
}

void WeaponStatusBlock::ShowCard(const DescribedWeapon& weapon) {
    // An empty IsOwned doesn't equal true, so a weapon of unknown ownership gets level 0 just like
    // one the player lacks.
    const int32_t level = weapon.IsOwned == true ? weapon.Growth.Level : 0;
    if (weapon.IsSecret || !weapon.IsCostReduced())
        return _card->SetupCard(weapon.Card, level, !weapon.IsSecret);
    _card->SetupCard(weapon.Card, level, weapon.IsSpeciality, weapon.CostCorrection.value_or(0));
}

void WeaponFatalSkillBlock::Setup(const DescribedWeapon& weapon) {
    const Data::SkillTable::Skill& skill = *weapon.FatalSkill;
    const bool isSecret = weapon.IsSecret;
    const auto known = [&](std::string text) { return isSecret ? Words::EmptyMark() : text; };
    const auto level = [&](int32_t value) {
        return isSecret ? Words::QuestionMark() : std::to_string(value);
    };

    // NameKana is left out when it would only repeat the name.
    ShowIfAny(*_nameKanaText, isSecret || skill.NameKana == skill.Name ? "" : skill.NameKana);
    // The name is shown even for a secret weapon; only the two levels turn into question marks.
    _nameAndLevelText->SetText(Format(Words::ToItemDetailText(NameAndLevelFormat), skill.Name,
                                      level(weapon.SkillLevel), level(weapon.MaxSkillLevel())));
    _skillTypeIcon->SetSprite(isSecret ? nullptr : Cards().GetSkillCategorySprite(skill.Category));
    _skillTypeText->SetText(known(Words::SkillCategory(skill)));
    _schoolText->SetText(known(Words::SkillSchool(skill)));
    _startingPointText->SetText(known(Words::SkillBasePoint(skill)));
    _rangeText->SetText(known(Words::SkillMainTarget(skill)));
    _distanceText->SetText(known(Words::SkillRange(skill)));
    _cooldownText->SetText(
        known(Format(Words::ToItemDetailText(CooldownFormat), skill.DefaultCooldownMilliSeconds / 1000)));

    _epCostText->SetText(known(std::to_string(weapon.Cost())));
    _epCostText->SetColor(weapon.IsCostReduced() && !isSecret ? _reduceCostColor : _defaultCostColor);
    const Data::Anima anima = weapon.ConsumedAnima();
    // A skill that consumes nothing yields a default Anima, so the count decides whether there is
    // anything to show.
    const bool showsAnima = !isSecret && anima.Count > 0;
    _animaCostImage->Object().SetActive(showsAnima);
    _animaCostImage->SetSprite(Cards().GetElementVisualInfo(anima.Element).SmallSymbol.Shared());
    _animaCostText->SetText(showsAnima ? std::to_string(anima.Count) : Words::EmptyMark());

    _descriptionText->SetText(isSecret ? Words::ToItemDetailText(SecretSkillText) : skill.Description);
    _fatalSkillButton->Object().SetActive(!isSecret && DescriptionUtility::ExistViewEnchant(skill));
    _specialityJobs->Show(weapon.SpecialityJobs);
}

}
