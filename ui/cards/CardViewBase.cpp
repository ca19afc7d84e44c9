/*
 * Turns a category and a master ID into the artwork, icon and rarity of a plain card, and puts
 * these on the view's images. CardFace::Of asks CardModelBuilder for the model and a FaceOf
 * overload reduces it to a CardFace; recipes borrow the face of their product, and categories
 * without a model use the sprites of the category. CardViewBase::SetFace then sets the three
 * layers first and the icon last.
 */
#include "ui/cards/CardViewBase.h"

#include "data/masterdata/MasterDataTable.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/UiParameter.h"

namespace Tovanel::UI {

COMPONENT(CardViewBase);

namespace {

using Category = Types::ItemCategory;

// The overloads that aren't templates win over the general one below. This one picks three sprites
// from the weapon's larger set; the race plays no part.
CardFace FaceOf(const WeaponCardModel& model, Types::Race) {
    const auto& visual = model.Visual;
    return {{visual.CardBackground, visual.CardFrame, visual.Category},
            model.WeaponIconPath(),
            {},
            model.WeaponRarity()};
}
CardFace FaceOf(const FoodCardModel& model, Types::Race) {
    const auto& visual = model.Visual;
    return {{visual.Background, visual.CardFrame, visual.TransparentCategory},
            model.FoodIconPath(),
            {},
            model.Rarity()};
}
CardFace FaceOf(const FoodMaterialCardModel& model, Types::Race) {
    const auto& visual = model.Visual;
    return {{visual.Background, visual.Frame, visual.BaseMaterialGroupTransparentSprite},
            model.MaterialIconPath(),
            {},
            model.Rarity()};
}
// Leaves Rarity at its default, as the ticket model has none.
CardFace FaceOf(const TicketCardModel& model, Types::Race) { return {model.Visual, model.TicketIconPath()}; }
template <class Model>
CardFace FaceOf(const Model& model, Types::Race race) {
    // Models whose icon depends on the race, armour and accessories, take this branch. For the
    // others GetIconPath(race) doesn't exist, and the test keeps the call from being compiled.
    if constexpr (requires { model.GetIconPath(race); }) {
        return {model.Visual, model.GetIconPath(race), {}, model.Rarity()};
    } else {
        return {model.Visual, model.IconPath(), {}, model.Rarity()};
    }
}

// Its product, on the paper of a recipe.
std::optional<CardFace> RecipeFace(const CardModelBuilder& builder, int32_t masterId) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(masterId);
    if (!recipe) return std::nullopt;
    const bool isFood = recipe->RecipeType == Types::RecipeType::Food;
    // Goes back through CardFace::Of with the product's ID. The category is only ever food or food
    // material, so this can't lead to another recipe.
    auto face = CardFace::Of(isFood ? Category::Food : Category::FoodMaterial, recipe->FinishedProductId);
    if (!face) return std::nullopt;
    // The product's rarity chooses the paper. Only background and frame are replaced; the mark and
    // the icon stay the product's.
    const CardRaritySprite& rarity = builder.GetCardRaritySprite(face->Rarity);
    face->Visual.Background = rarity.FoodRecipeBackground.Shared();
    face->Visual.Frame = rarity.FoodRecipeFrame.Shared();
    return face;
}

}

std::optional<CardFace> CardFace::Of(Category category, int32_t masterId, Types::Race race) {
    CardModelBuilder* const builder = CardModelBuilder::Get();
    if (!builder) return std::nullopt;
    // Passes a missing model on as no face, so each case below needs only the lookup.
    const auto of = [race](const auto& model) {
        return model ? std::optional(FaceOf(*model, race)) : std::nullopt;
    };
    switch (category) {
        case Category::Weapon:
            return of(builder->GetWeaponCardModel(masterId));
        case Category::Armor:
            return of(builder->GetArmorCardModel(masterId));
        case Category::Accessory:
            return of(builder->GetAccessoryCardModel(masterId));
        case Category::Relic:
            return of(builder->GetRelicCardModel(masterId));
        case Category::Food:
            return of(builder->GetFoodCardModel(masterId));
        case Category::FoodMaterial:
            return of(builder->GetFoodMaterialCardModel(masterId));
        case Category::FoodRecipe:
            return RecipeFace(*builder, masterId);
        case Category::ExperienceMaterial:
            return of(builder->GetExperienceMaterialCardModel(masterId));
        case Category::Ticket:
            return of(builder->GetTicketCardModel(masterId));
        case Category::Job:
            return of(builder->GetJobCardModel(masterId));
        default:
            break;
    }
    // From here the master ID no longer matters: every item of such a category gets the same face.
    const ItemCategorySprite& sprites = builder->GetItemCategorySprite(category);
    if (!sprites.ItemIcon) return std::nullopt;
    // The path is left empty so that SetFace uses the loaded sprite.
    return CardFace{{sprites.Background.Shared(), sprites.Frame.Shared(), sprites.Category.Shared()},
                    {},
                    sprites.ItemIcon.Shared(),
                    sprites.Rarity};
}

void CardViewBase::SetFace(const CardFace& face) {
    SetVisual(face.Visual);
    // A path wins over a loaded sprite. With neither, the null sprite is set, so the icon of an
    // earlier face doesn't stay.
    if (face.IconPath.empty()) return SetIcon(face.Icon);
    SetIcon(face.IconPath);
}

void CardViewBase::SetVisual(const CardVisualData& visual) {
    SetBackground(visual.Background);
    SetFrame(visual.Frame);
    SetCategory(visual.Category);
}

void CardViewBase::SetIcon(SpritePtr sprite, bool setNativeSize) {
    _icon->Setup(std::move(sprite), setNativeSize);
}

const AssetImage::Load& CardViewBase::SetIcon(const std::string& iconPath, bool setNativeSize) {
    _icon->Setup(iconPath, setNativeSize);
    // Taken after Setup, so that the caller gets the handle as it stands once this icon was asked
    // for.
    return _icon->Handle();
}

void CardViewBase::SetSilhouette(bool isSilhouette) {
    // Only the colour changes, so the icon needn't be set again to show it normally.
    _icon->Image()->SetColor(isSilhouette ? UiParameter::Card::UnkwonIconColor
                                          : UiParameter::Card::NormalIconColor);
}

}
