/*
 * Finds the rarity and the picture with which a dropped item is shown. TryGetDropItemInfo asks
 * OwnInfoOf for the item's own look and then lets an override replace the picture. Equipment and
 * tickets take a sprite from dropSprites by rarity, foods bring a path from their master data row,
 * and recipes, guild coins and miles have one fixed sprite each. An empty optional means that
 * there is nothing to show.
 */
#include "world/hud/drops/TreasureDropViewSettings.h"

#include "data/masterdata/Foods.h"
#include "data/masterdata/Harvesting.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Weapons.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/scene/DataAsset.h"

namespace World {

DATA_ASSET(TreasureDropViewSettings);

namespace {

// That of what it makes.
Types::Rarity GetFoodRecipeRarity(int32_t masterFoodRecipeId) {
    const Data::MasterDataTable& master = Data::Master();
    const auto* const recipe = master.ExcelFoodRecipeTable->Find(masterFoodRecipeId);
    // The recipe type decides in which table the product's id is looked up. An unknown recipe, or
    // one of another type, counts as Common.
    if (recipe && recipe->RecipeType == Types::RecipeType::Food)
        return master.ExcelFoodTable->FindOrDefault(recipe->FinishedProductId).Rarity;
    if (recipe && recipe->RecipeType == Types::RecipeType::FoodMaterial)
        return master.ExcelFoodMaterialTable->FindOrDefault(recipe->FinishedProductId).Rarity;
    return Types::Rarity::Common;
}

}

std::optional<TreasureDropViewSettings::DropItemInfo> TreasureDropViewSettings::TryGetDropItemInfo(
    Types::ItemCategory itemCategory, int32_t masterItemId,
    std::optional<int32_t> overwriteDropIconId) const {
    const std::optional<DropItemInfo> own = OwnInfoOf(itemCategory, masterItemId);
    const auto* const other = Data::Master().DropVisualInfoTable->Find(overwriteDropIconId.value_or(-1));
    // An override changes only the picture: the rarity stays the item's own. Icon is left empty on
    // purpose, since the view prefers a sprite at hand to a path. An item without a look of its
    // own gets none through an override either.
    if (own && other) return DropItemInfo{own->Rarity, {}, other->DropIconSpritePath};
    return own;
}

std::optional<TreasureDropViewSettings::DropItemInfo> TreasureDropViewSettings::OwnInfoOf(
    Types::ItemCategory itemCategory, int32_t masterItemId) const {
    const Data::MasterDataTable& master = Data::Master();
    switch (itemCategory) {
        using enum Types::ItemCategory;
        case Weapon:
            if (const auto* row = master.WeaponTable->Find(masterItemId))
                return ByRarity(row->Rarity, &DropSprites::WeaponDrop);
            return {};
        case Armor:
            if (const auto* row = master.ExcelArmorTable->Find(masterItemId))
                return ByRarity(row->Rarity, &DropSprites::ArmorDrop);
            return {};
        case Accessory:
        case Relic:
            if (const auto* row = master.ExcelAccessoryTable->Find(masterItemId)) {
                // Both categories share one table, and the row's kind picks the sprite, not the
                // category that was passed in.
                const bool isRelic = row->AccessoryItemKind == Types::AccessoryItemKind::Relic;
                return ByRarity(row->Rarity, isRelic ? &DropSprites::RelicDrop : &DropSprites::AccessoryDrop);
            }
            return {};
        case Food:
            if (const auto* row = master.ExcelFoodTable->Find(masterItemId))
                return DropItemInfo{row->Rarity, {}, row->Icon};
            return {};
        case FoodMaterial:
            if (const auto* row = master.ExcelFoodMaterialTable->Find(masterItemId))
                return DropItemInfo{row->Rarity, {}, row->Icon};
            return {};
        case FoodRecipe:
            return DropItemInfo{GetFoodRecipeRarity(masterItemId), foodRecipeSprite};
        case GuildCoin:
            return DropItemInfo{Types::Rarity::Gold, guildCoinSprite};
        case Ticket:
            if (const auto* row = master.TicketTable->Find(masterItemId))
                return ByRarity(row->Rarity, &DropSprites::TicketDrop);
            return DropItemInfo{};
        case RozizIvuvo:
            return DropItemInfo{Types::Rarity::Rainbow, mileSprite};
        // Expected here, so it gives none without the error that an unsupported category logs.
        case SpecialItem:
            return {};
        default:
            Log::Error(
                Format("Do not support for this itemCategory<{0}> itemId<{1}>", itemCategory, masterItemId));
            return {};
    }
}

TreasureDropViewSettings::DropItemInfo TreasureDropViewSettings::ByRarity(
    Types::Rarity rarity, Asset<Sprite> DropSprites::* kind) const {
    // The row is chosen by rarity and the column by the member pointer, so Gold with WeaponDrop
    // gives the weapon sprite of the first Gold row. Without such a row the rarity is still
    // returned, with an empty sprite.
    const auto found = std::ranges::find(dropSprites, rarity, &DropSprites::Rarity);
    return {rarity, found == dropSprites.end() ? Asset<Sprite>() : (*found).*kind};
}

}
