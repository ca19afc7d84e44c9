/*
 * Finds the picture, rarity and name that rewards show for an item. RewardFace::Of is the entry:
 * it sends a recipe through RecipeFace, which calls Of again for the product, settles by the id
 * whether an accessory is a relic, and then asks CardFace and UiItem. A missing accessory row is
 * logged in the words of the asking screen.
 */
#include "features/rewards/RewardFace.h"

#include "app/session/AccountAgent.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/rewards/RewardItem.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "ui/cards/UiItem.h"

namespace Tovanel::UI {

using Types::ItemCategory;

namespace {

// None for what is drawn from the pictures of its category.
const char* KindName(ItemCategory category, RewardFace::Asker asker) {
    using enum ItemCategory;
    switch (category) {
        case Weapon:
            return "武器";
        case Armor:
            return "防具";
        case Accessory:
            return "アクセサリ";
        case Relic:
            return "秘宝";
        case Food:
            return "料理";
        case FoodMaterial:
            return "食材";
        case ExperienceMaterial:
            return asker == RewardFace::Asker::Card ? "経験素材" : "武器強化素材";
        case Ticket:
            return "チケット";
        case Job:
            return "ジョブ";
        default:
            return nullptr;
    }
}

std::nullopt_t Missing(const char* message, int32_t masterId) {
    Log::Error(Format(message, masterId));
    return std::nullopt;
}

std::optional<RewardFace> RecipeFace(int32_t masterId, RewardFace::Asker asker) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(masterId);
    if (!recipe)
        return Missing("料理レシピデータ<{0}>が見つかりませんでした。FoodRecipe.xlsxを確認してください。",
                       masterId);
    // Only Food and FoodMaterial get past the next check, so the call of Of below cannot lead back
    // to a recipe.
    const ItemCategory product = RewardItemUtility::ProductCategory(recipe->RecipeType);
    if (product == ItemCategory::None) return std::nullopt;
    std::optional<RewardFace> face = RewardFace::Of(product, recipe->FinishedProductId, asker);
    if (!face) return std::nullopt;
    face->Category = ItemCategory::FoodRecipe;
    // The recipe of a dish takes its visual from the recipe's own card; one for an ingredient
    // keeps the ingredient's. Name and rarity stay the product's in both.
    if (product == ItemCategory::Food) face->Visual = CardFace::Of(face->Category, masterId).value().Visual;
    return face;
}

}

Types::Race RewardFace::Wearer() {
    return App::AccountAgent::HasCharacterInfo() ? App::AccountAgent::CurrentCharacterRace()
                                                 : Types::Race::Man;
}

std::optional<RewardFace> RewardFace::Of(ItemCategory category, int32_t masterId, Asker asker) {
    using enum ItemCategory;
    if (category == FoodRecipe) return RecipeFace(masterId, asker);
    // Relics have their rows in the accessory table, so the id decides between the two, whichever
    // category the caller gave. CardFace and ToName below depend on the corrected category.
    if (category == Accessory || category == Relic) {
        const auto* const row = Data::Master().ExcelAccessoryTable->Find(masterId);
        if (!row && asker == Asker::Card)
            return Missing("アクセサリData<{0}>を取得できませんでした。", masterId);
        if (!row)
            return Missing(
                "アクセサリデータ<{0}>が見つかりませんでした。Accessory.xlsx または Relic.xlsx "
                "を確認してください。",
                masterId);
        category = UiItem::KindOfAccessory(masterId);
    }

    const std::optional<CardFace> face = CardFace::Of(category, masterId, Wearer());
    // A category without a kind name, such as Exp, may lack a card: it goes on with an empty
    // CardFace instead of failing.
    if (const char* kind = KindName(category, asker); kind && !face) {
        Log::Error(Format("{0}カードモデル<{1}>を取得できませんでした。", kind, masterId));
        return std::nullopt;
    }
    return RewardFace{face.value_or(CardFace{}), category, UiItem::ToName(category, masterId)};
}

}
