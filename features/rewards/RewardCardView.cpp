/*
 * Fills a card with a reward and reports clicks and holds on it. Every SetupReward ends in Setup,
 * with a Gain for what is shown and a record for the item's details. Setup looks up the face,
 * fills the hidden card and shows it when the icon is there. As that wait can be overtaken by
 * another set-up or by Release, both raise _setups, and a set-up that finds the number changed
 * leaves the canvas alone.
 */
#include "features/rewards/RewardCardView.h"

#include <algorithm>

#include "data/records/RecordConverters.h"
#include "features/rewards/Gain.h"
#include "features/rewards/RewardFace.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "ui/cards/CardModelBuilder.h"
#include "world/ecs/components/RelicInfo.h"
#include "world/ecs/components/WeaponInfo.h"

namespace Tovanel::UI {

COMPONENT(RewardCardView);

using Category = Types::ItemCategory;

namespace {

constexpr double PressSeconds = 1;

bool IsAny(Category category, std::initializer_list<Category> these) {
    return std::ranges::count(these, category);
}
bool IsDeckSlot(Category category) {
    return IsAny(category, {Category::MainDeckSlot, Category::LeadDeckSlot, Category::SubDeckSlot});
}
bool IsEquipment(Category category) {
    return IsAny(category, {Category::Weapon, Category::Armor, Category::Accessory, Category::Relic});
}

// Puts the player's own item into the model. The casts rely on the model having been made for the
// same kind as the record. Only accessories are tested, since a relic comes with an accessory's
// record as well. Other records leave the model as it is.
void AttachRecord(ItemModel& model, const RewardItem::Record& record) {
    using namespace Types;
    if (const auto* weapon = std::get_if<ObtainedWeapon>(&record)) {
        auto& item = static_cast<WeaponItemModel&>(model);
        item.WeaponInfo =
            std::make_shared<World::WeaponInfo>(item.WeaponCardModel->WeaponStatus, weapon->AfterWeapon);
    } else if (const auto* accessory = std::get_if<ObtainedAccessory>(&record)) {
        if (auto* relic = dynamic_cast<RelicItemModel*>(&model)) {
            const RelicCardModel& card = *relic->RelicCardModel;
            relic->RelicRef = std::make_shared<World::RelicInfo>(accessory->AfterAccessory,
                                                                 card.AccessoryStatus, card.RelicDisplay);
        } else {
            static_cast<AccessoryItemModel&>(model).AccessoryRef = accessory->AfterAccessory;
        }
    } else if (const auto* armor = std::get_if<ObtainedArmor>(&record)) {
        static_cast<ArmorItemModel&>(model).ArmorRef = armor->AfterArmor;
    } else if (const auto* food = std::get_if<ObtainedFood>(&record)) {
        static_cast<FoodItemModel&>(model).FoodRef = food->AfterFood;
    } else if (const auto* material = std::get_if<ObtainedFoodMaterial>(&record)) {
        static_cast<FoodMaterialItemModel&>(model).FoodMaterialRef = material->AfterFoodMaterial;
    } else if (const auto* job = std::get_if<ObtainedJob>(&record)) {
        static_cast<JobItemModel&>(model).JobRef = job->AfterJob;
    }
}

std::shared_ptr<ItemModel> MakeItemModel(Category category, const Gain& gain,
                                         const RewardItem::Record& record) {
    // Without a model the card is not interactable, and clicks and holds raise nothing.
    if (IsDeckSlot(category)) return nullptr;
    // Has to come before AttachRecord: experience may arrive with a job's record, which would be
    // cast to a job's model there.
    if (category == Category::Exp) return ItemModel::Create(category, -1);
    const auto model = ItemModel::Create(category, gain.MasterId, gain.Amount, RewardFace::Wearer());
    if (model) AttachRecord(*model, record);
    return model;
}

// A deck slot with 2 reads "+2", a ticket with 3 reads "3", and equipment, recipes and jobs show
// no number. An amount of 0 is left blank except for experience, which reads "0".
std::string AmountText(Category category, int64_t amount) {
    if (IsDeckSlot(category)) return Format("+{0}", amount);
    if (IsEquipment(category) || IsAny(category, {Category::FoodRecipe, Category::Job})) return {};
    return amount > 0 || category == Category::Exp ? std::to_string(amount) : "";
}

void ShowMark(Image& mark, bool isShown, SpritePtr usual) {
    // The usual sprite only fills a gap; one that the image already has is kept.
    if (!mark.GetSprite()) mark.SetSprite(std::move(usual));
    mark.Object().SetActive(isShown);
}

}

Routine<> RewardCardView::SetupReward(Category rewardCategory, int32_t rewardId, int64_t rewardAmount,
                                      bool firstObtained, bool levelUp) {
    // A job set up by its id never gets the new mark; one set up from its record can.
    const bool isFirst = firstObtained && rewardCategory != Category::Job;
    return Setup(
        {.Category = rewardCategory, .MasterId = rewardId, .IsFirst = isFirst, .Amount = rewardAmount},
        levelUp, {});
}

Routine<> RewardCardView::SetupReward(RewardItem item) {
    Gain gain = Gain::Of(item.ObtainedItem);
    // A job's record given as experience shows the points gained and not the job. The whole gain
    // is replaced, so neither a new mark nor a level-up remains.
    if (const auto* job = item.As<Types::ObtainedJob>(); job && item.ItemCategory == Category::Exp)
        gain = {.Category = Category::Exp, .Amount = Data::CalulateGainedExp(*job)};
    // For a first item both sides are the level after, so a new weapon at level 3 is no level-up,
    // while one going from 3 to 4 is.
    return Setup(gain, gain.BeforeOrAfterLevel() != gain.AfterLevel, std::move(item.ObtainedItem));
}

Routine<> RewardCardView::Setup(Gain gain, bool levelUp, RewardItem::Record record) {
    using enum Types::ItemCategory;
    // The comparison leans on the order of the enum: a category declared after RozizIvuvo is
    // refused here until this line is changed.
    if (IsAny(gain.Category, {None, CollectTool, SpecialItem}) || gain.Category > RozizIvuvo)
        co_return Log::Error(Format("報酬<{0}>をセットアップできません。<{1}>対応していない報酬タイプです。",
                                    gain.MasterId, NameOf(gain.Category)));
    const std::optional<RewardFace> face =
        RewardFace::Of(gain.Category, gain.MasterId, RewardFace::Asker::Card);
    // Leaves before _setups is raised, so an earlier set-up that still waits for its icon can
    // finish.
    if (!face) co_return;

    // All of it is set at once, so that a card that is used again never mixes two items.
    const int32_t setup = ++_setups;
    _canvas->SetEnabled(false);
    SetFace(*face);
    ShowMarks(*face, gain, levelUp);
    // Goes by the face's category, as the marks do, because the gain calls a relic an accessory.
    _itemModel = MakeItemModel(face->Category, gain, record);
    // The wait also ends when the set-up has been overtaken or the icon has no valid handle, so it
    // does not hang on an icon that is gone.
    if (!face->IconPath.empty())
        co_await Until(
            [&] { return setup != _setups || !_icon->Handle().IsValid() || _icon->Handle().IsCompleted(); });
    if (setup == _setups) _canvas->SetEnabled(true);
}

void RewardCardView::ShowMarks(const RewardFace& face, const Gain& gain, bool levelUp) {
    using enum Types::ItemCategory;
    const CardModelBuilder& builder = Need(CardModelBuilder::Get());
    const Category category = face.Category;
    // Only kinds that grow by levels can show the level-up mark.
    const bool grows = IsEquipment(category) || category == FoodRecipe;
    ShowMark(*_newMarkImage, gain.IsFirst && (grows || IsAny(category, {Job, Ticket})),
             builder.GetNewMarkSprite());
    ShowMark(*_levelUpImage, levelUp && grows, builder.GetLevelUpSprite());
    ShowMark(*_rareBadgeImage, face.IsRare() && (grows || IsAny(category, {Food, FoodMaterial})),
             builder.GetRareBadgeSprite());
    // A gain without an amount counts as 0, which leaves the text blank for a kind that is not
    // experience or a deck slot.
    _amountText->SetText(AmountText(category, gain.Amount.value_or(0)));
    // The other kinds get an empty text, which clears the name left by an earlier reward.
    _rewardKindText->SetText(IsDeckSlot(category) || IsAny(category, {Exp, GuildCoin, RozizIvuvo}) ? face.Name
                                                                                                   : "");
}

// Lasts only until the next set-up, where ShowMarks sets all three again, so call it once that has
// got past its marks.
void RewardCardView::DisableHeadInformation() {
    _newMarkImage->Object().SetActive(false);
    _rareBadgeImage->Object().SetActive(false);
    _rewardKindText->SetText({});
}

void RewardCardView::Release() {
    // Makes a set-up that is still waiting out of date, or it would show the card again when its
    // icon came.
    ++_setups;
    HideIcon();
    _canvas->SetEnabled(false);
}

void RewardCardView::OnPointerClick(PointerEvent&) {
    // Passes a copy, so the model outlives the call even if a listener sets this card up anew.
    if (_itemModel) OnClick.Raise(std::shared_ptr(_itemModel));
}

void RewardCardView::OnPointerDown(PointerEvent&) {
    // OnPointerUp stops this routine, so letting go early raises no OnPress.
    if (_itemModel) _pressRoutine.Start(*this, Press());
}

Routine<> RewardCardView::Press() {
    co_await Seconds(PressSeconds);
    // Asked again, as the card may have been set up with something else during the hold; the model
    // raised is the one it has now.
    if (_itemModel) OnPress.Raise(std::shared_ptr(_itemModel));
}

}
