/*
 * Makes the contents of a toast from an event, or nothing if there is none to show. Missions need
 * only their name and a balloon. Items are looked up in the table of their category, and their
 * rarity and news value choose the background and the balloon. Both descriptions are filled in
 * each time, because the late one replaces the first in a toast that was covered meanwhile.
 */
#include "features/notices/Toasts.h"

#include "data/masterdata/Foods.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Missions.h"
#include "data/masterdata/Weapons.h"
#include "platform/core/Log.h"
#include "ui/cards/UiItem.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

namespace {

using Types::ItemCategory;
using BalloonStyle = ToasterInfo::BalloonStyle;

constexpr int32_t FoodRecipeToasterNameFormatId = 10000005;
constexpr int32_t DropAmountWithAvailableAmountTextFormatId = 20000001, DropAmountTextFormatId = 20000002;

struct Item {
    std::string Name;
    Types::Rarity Rarity{};
};

// Serves tables with and without a rarity: the test is made at compile time, and a row without one
// gets the zero value. A row that was not found gives nothing.
template <class Row>
std::optional<Item> OfRow(const Row* row) {
    if (!row) return {};
    if constexpr (requires { row->Rarity; }) {
        return Item{row->Name, row->Rarity};
    } else {
        return Item{row->Name};
    }
}

// A recipe is named after its product, and takes over its rarity as well. Recipes of other types,
// or with an unknown product, give nothing.
std::optional<Item> OfRecipe(int32_t id) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(id);
    if (!recipe) return {};
    std::optional<Item> product;
    if (recipe->RecipeType == Types::RecipeType::Food)
        product = OfRow(Data::Master().ExcelFoodTable->Find(recipe->FinishedProductId));
    if (recipe->RecipeType == Types::RecipeType::FoodMaterial)
        product = OfRow(Data::Master().ExcelFoodMaterialTable->Find(recipe->FinishedProductId));
    if (product)
        product->Name =
            UiText::Format(UiTextType::UiToasterText, FoodRecipeToasterNameFormatId, product->Name);
    return product;
}

std::optional<Item> FindItem(ItemCategory category, int32_t id) {
    // clang-format off
    switch (category) {
        using enum ItemCategory;
        case Weapon:       return OfRow(Data::Master().WeaponTable->Find(id));
        case Armor:        return OfRow(Data::Master().ExcelArmorTable->Find(id));
        case Accessory:    return OfRow(Data::Master().ExcelAccessoryTable->Find(id));
        case Food:         return OfRow(Data::Master().ExcelFoodTable->Find(id));
        case FoodMaterial: return OfRow(Data::Master().ExcelFoodMaterialTable->Find(id));
        case Ticket:       return OfRow(Data::Master().TicketTable->Find(id));
        case SpecialItem:  return OfRow(Data::Master().ExcelSpecialItemTable->Find(id));
        case FoodRecipe:   return OfRecipe(id);
        // The name comes without a row, so the rarity stays at its zero value.
        case GuildCoin:    return Item{UiItem::ToName(category, id)};
        // Gives no toast and, unlike the categories that are not listed, no error in the log.
        case Relic:        return {};
        default:           break;
    }
    // clang-format on
    Log::Error(Format("ToasterView not supported for this dropItem type {0}", category));
    return {};
}

std::optional<ToasterInfo> OfItem(ItemCategory category, int32_t id, bool isNew, bool isLevelUp) {
    const std::optional<Item> item = FindItem(category, id);
    if (!item) return {};
    const bool isRare = item->Rarity == Types::Rarity::Platinum || item->Rarity == Types::Rarity::Rainbow;
    ToasterInfo toast{
        .Kind = ToasterInfo::Category::ObtainItem, .Description = item->Name, .LateDescription = item->Name};
    // The later assignment wins: New goes before LevelUp, and LevelUp before Rare. A rare item
    // that is also new shows the New balloon on the rare background.
    if (isRare) {
        toast.Background = ToasterInfo::BackgroundStyle::Rare;
        toast.Balloon = BalloonStyle::Rare;
    }
    if (isLevelUp) toast.Balloon = BalloonStyle::LevelUp;
    if (isNew) toast.Balloon = BalloonStyle::New;
    return toast;
}

std::optional<ToasterInfo> OfMission(int32_t id, BalloonStyle balloon, int32_t current = 0,
                                     int32_t necessary = 0) {
    const std::string& name = Data::Master().MissionTable->FindOrDefault(id).Name;
    // Covers a mission without a name as well as an id for which the default row has none.
    if (name.empty()) return {};
    return ToasterInfo{.Description = name,
                       .LateDescription = name,
                       .Balloon = balloon,
                       .CurrentProgress = current,
                       .NecessaryProgress = necessary};
}

}

std::optional<ToasterInfo> ToastFor(const Events::MissionProgressUpdateEvent& event) {
    // The last step is told as the mission's clearing.
    if (event.CurrentProgress == event.NecessaryProgress) return {};
    return OfMission(event.MasterMissionId, BalloonStyle::Progress, event.CurrentProgress,
                     event.NecessaryProgress);
}

std::optional<ToasterInfo> ToastFor(const Events::MissionClearEvent& event) {
    return OfMission(event.MasterMissionId, BalloonStyle::Clear);
}

std::optional<ToasterInfo> ToastFor(const Events::ConsumeDropItemCompleteEvent& event) {
    auto toast = OfItem(event.ItemCategory, event.MasterItemId, event.IsNew, event.IsLevelUp);
    // Without an amount the bare name stays as the text, in both descriptions.
    if (!toast || event.DropAmount < 1) return toast;
    // The name is copied because the description is overwritten before the second call, which
    // would otherwise wrap the finished text once more.
    const auto describe = [&, name = toast->Description](int32_t format) {
        return UiText::Format(UiTextType::UiToasterText, format, name, event.DropAmount,
                              event.AvailableAmount);
    };
    toast->Description = toast->LateDescription = describe(DropAmountTextFormatId);
    // With 2 dropped and 5 available, the first text uses the format for both numbers and the late
    // one that for the drop alone. With none available both are the same.
    if (event.AvailableAmount > 0) toast->Description = describe(DropAmountWithAvailableAmountTextFormatId);
    return toast;
}

// Uses only the name, the rarity and whether the material is new; the amounts do not appear.
std::optional<ToasterInfo> ToastFor(const Events::HarvestObtainedFoodMaterialInfo& material) {
    return OfItem(ItemCategory::FoodMaterial, material.MasterFoodMaterialId, material.IsNewMaterial, false);
}

}
