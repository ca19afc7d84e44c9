/*
 * Turns a quest event into what the screens show of a target: its sentence, its progress texts and
 * its icon. The builder holds the sprites and hands out one shared model for each event id,
 * building it on first request. The constructor reads the event's row and, by trigger kind, looks
 * up a creature, an item or a fixed sprite. Text written in the row takes precedence over the
 * generated sentence. Later calls only read the model, to format progress, test for completion or
 * load the icon.
 */
#include "features/quest/information/QuestTargetModel.h"

#include "app/session/AccountAgent.h"
#include "data/masterdata/Creatures.h"
#include "data/masterdata/Foods.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "features/quest/QuestUtility.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/CardViewBase.h"
#include "ui/cards/UiItem.h"

namespace Tovanel::UI {

COMPONENT(QuestTargetModelBuilder);

namespace {

using Data::MasterIdUtility::MasterIdToString;
using Types::ItemCategory;
using Trigger = Types::QuestEventTriggerKind;

constexpr int32_t CounterTextId = 70000001, ProgressTextId = 70000002, KillTextId = 70010001,
                  ObtainTextId = 70010002, CookTextId = 70010004, AnyCreatureTextId = 70019997,
                  DeckSlotTextId = 70019998, AnyItemTextId = 70019999;

void LogMissing(const char* what, int32_t id) {
    Log::Error(Format("{0}<{1}> : が見つかりませんでした。", what, MasterIdToString(id)));
}

}

// If the event has no row, the error is logged and the model keeps its default values; it is still
// a usable object.
QuestTargetModel::QuestTargetModel(int32_t masterQuestEventId, const QuestTargetModelBuilder& builder) {
    const auto* const event = Data::Master().ExcelQuestEventTable->Find(masterQuestEventId);
    if (!event) {
        Data::MasterIdUtility::LogMissing("クエストイベントデータ", masterQuestEventId, "QuestEvent");
        return;
    }
    TriggerKind = event->TriggerKind;
    _targetText = event->TargetText;
    _necessaryProgress = event->NecessaryProgress;
    _counterTextFormat = UiText::Reference(UiTextType::UiQuestText, CounterTextId).value_or("");
    _progressTextFormat = UiText::Reference(UiTextType::UiQuestText, ProgressTextId).value_or("");

    // Entering an area shares the category sprites of reaching a position, so both kinds are
    // looked up under one key.
    const auto category = builder.GetTriggerKindSprite(IsReachKind() ? Trigger::ReachPosition : TriggerKind);
    CategoryLabelSprite = category.CategoryLabelSprite.Shared();
    CategoryMiniLabelSprite = category.CategoryMiniLabelSprite.Shared();
    CategoryIconSprite = category.CategoryIconSprite.Shared();

    switch (TriggerKind) {
        case Trigger::KillCreature:
        case Trigger::KillCreatureTag:
            SetUpCreature(event->TargetId, builder);
            break;
        case Trigger::ObtainedItem:
            SetUpItem(event->ItemCategory, event->TargetId, builder);
            // SetUpItem leaves the name empty for categories that it does not handle and for rows
            // that it cannot find; a sentence without its object is then avoided.
            if (!TargetName.empty()) Word(ObtainTextId);
            break;
        case Trigger::CreateFood:
            SetUpItem(ItemCategory::Food, event->TargetId, builder);
            Word(CookTextId);
            break;
        case Trigger::ReachPosition:
        case Trigger::EnterArea:
            IconSprite = builder.AllivarSprite.Shared();
            break;
        case Trigger::ObtainedSpecialItem:
            IconSprite = builder.SpecialItemSprite.Shared();
            break;
        default:
            break;
    }
}

// Name and icon are set only after both the creature and its visual row are found, so a missing
// row leaves neither half filled. Any creature at all has its own sprite and its own sentence.
void QuestTargetModel::SetUpCreature(int32_t masterCreatureId, const QuestTargetModelBuilder& builder) {
    if (masterCreatureId == AnythingTarget) {
        IconSprite = builder.AnythingCreatureTargetSprite.Shared();
        return Word(AnyCreatureTextId);
    }
    const Data::MasterDataTable& master = Data::Master();
    const auto* const creature = master.CreatureTable->Find(masterCreatureId);
    if (!creature) return LogMissing("クリーチャーデータ", masterCreatureId);
    const auto* const visual = master.CreatureInfoTable->Find(creature->VisualKitId);
    if (!visual) return LogMissing("クリーチャービジュアルデータ", creature->VisualKitId);
    IconPath = visual->IconPath;
    TargetName = creature->Name;
    Word(KillTextId);
}

void QuestTargetModel::SetUpItem(ItemCategory category, int32_t masterId,
                                 const QuestTargetModelBuilder& builder) {
    // Comes before the switch because this id stands for no row: the icon then depends on the
    // category alone.
    if (masterId == AnythingTarget) {
        IconSprite = builder.GetItemSprite(category).Sprite.Shared();
        TargetName = QuestUtility::Text(AnyItemTextId);
        return;
    }
    switch (category) {
        case ItemCategory::FoodRecipe:
            return SetUpRecipe(masterId, builder);
        case ItemCategory::MainDeckSlot:
        case ItemCategory::LeadDeckSlot:
        case ItemCategory::SubDeckSlot:
            TargetName = QuestUtility::Text(DeckSlotTextId);
            break;
        case ItemCategory::Accessory:
        case ItemCategory::Relic:
            // The kind is worked out from the id, whichever of the two categories the event gives.
            // The corrected category then serves both the name and the card face below.
            category = UiItem::KindOfAccessory(masterId);
            [[fallthrough]];
        case ItemCategory::Exp:
        case ItemCategory::GuildCoin:
        case ItemCategory::Weapon:
        case ItemCategory::Armor:
        case ItemCategory::Food:
        case ItemCategory::FoodMaterial:
        case ItemCategory::Ticket:
            TargetName = UiItem::ToName(category, masterId);
            break;
        default:
            return;
    }
    using App::AccountAgent;
    // The face is looked up by race, so a fixed one is used while there is no character
    // information yet.
    const auto race =
        AccountAgent::HasCharacterInfo() ? AccountAgent::CurrentCharacterRace() : Types::Race::Man;
    if (const std::optional<CardFace> face = CardFace::Of(category, masterId, race)) {
        IconSprite = face->Icon;
        if (!IconSprite) IconPath = face->IconPath;
    }
}

// A recipe is shown as the thing that it makes. The call back into SetUpItem passes a food or a
// food material, never a recipe, so it goes no deeper.
void QuestTargetModel::SetUpRecipe(int32_t masterRecipeId, const QuestTargetModelBuilder& builder) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(masterRecipeId);
    if (!recipe) return LogMissing("料理レシピデータ", masterRecipeId);
    if (recipe->RecipeType == Types::RecipeType::FoodMaterial)
        return SetUpItem(ItemCategory::FoodMaterial, recipe->FinishedProductId, builder);
    if (recipe->RecipeType == Types::RecipeType::Food)
        return SetUpItem(ItemCategory::Food, recipe->FinishedProductId, builder);
    Log::Error("料理レシピアイコン取得に対応していないレシピタイプです。: " + NameOf(recipe->RecipeType));
}

// Fills the sentence only if the row gave none. TargetName has to be set beforehand, because it is
// put into the text here.
void QuestTargetModel::Word(int32_t textId) {
    if (_targetText.empty()) _targetText = QuestUtility::Text(textId, TargetName);
}

std::string QuestTargetModel::GetCounterText() const {
    return Format(_counterTextFormat, _necessaryProgress);
}

std::string QuestTargetModel::GetCounterText(int32_t progress) const {
    return Format(_progressTextFormat, progress, _necessaryProgress);
}

bool QuestTargetModel::IsReachKind() const {
    return TriggerKind == Trigger::ReachPosition || TriggerKind == Trigger::EnterArea;
}

// For the reach kinds a needed progress of -1 counts as 1, so the first arrival completes them.
// Other kinds need a positive number: with 5 needed, 4 is not enough and 5 is, while 0 or less can
// never be completed.
bool QuestTargetModel::IsClearEvent(int32_t progress) const {
    if (IsReachKind()) return progress >= (_necessaryProgress == -1 ? 1 : _necessaryProgress);
    return _necessaryProgress > 0 && progress >= _necessaryProgress;
}

// A sprite goes before a path. With neither, the image is not touched and keeps what it showed.
void QuestTargetModel::LoadIcon(AssetImage& image) const {
    if (IconSprite) return image.Setup(IconSprite);
    if (!IconPath.empty()) image.Setup(IconPath);
}

// Models are shared and const, so callers cannot change each other's view of a target. One built
// for a missing event is cached as well, so its error is not logged again on every request.
std::shared_ptr<const QuestTargetModel> QuestTargetModelBuilder::GetQuestTargetModel(
    int32_t masterQuestEventId) {
    if (const auto* known = _questTargetModelCache.TryGetValue(masterQuestEventId)) return *known;
    auto model = std::make_shared<const QuestTargetModel>(masterQuestEventId, *this);
    _questTargetModelCache.Add(masterQuestEventId, model);
    return model;
}

// Kinds without an entry get the general sprites. The kind is then overwritten, so the result
// carries the one asked for even when the fallback was used.
auto QuestTargetModelBuilder::GetTriggerKindSprite(Trigger kind) const -> TriggerKindInformation {
    const auto* const own = FirstWith(_triggerKindInformations, &TriggerKindInformation::Kind, kind);
    TriggerKindInformation information = own ? *own : _otherTriggerKindSprites;
    information.Kind = kind;
    return information;
}

// A category without an entry gives an empty record, not an error.
auto QuestTargetModelBuilder::GetItemSprite(ItemCategory category) const -> ItemSprite {
    const ItemSprite* const found = FirstWith(_itemSprites, &ItemSprite::Category, category);
    return found ? *found : ItemSprite{};
}

}
