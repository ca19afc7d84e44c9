/*
 * Fills the three blocks of a food window from a food model: the status beside the card, the
 * effects of eating, and the materials of a recipe. The caller decides what is secret and what the
 * player owns; the blocks turn that into marks, hidden parts and colours. An amount or possession
 * that is unknown is kept apart from none at all. Setup may run again on the same block, as
 * RecipeBlock reuses its cards.
 */
#include "features/items/details/FoodBlocks.h"

#include "features/items/details/BonusViews.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionUtility.h"
#include "platform/scene/StyleSheet.h"
#include "ui/cards/CardModelBuilder.h"
#include "ui/cards/UiParameter.h"
#include "ui/widgets/helpers/UsualUtility.h"

namespace Tovanel::UI {

COMPONENT(StatusBlock);
COMPONENT(EfficacyBlock);
COMPONENT(RecipeBlock);

namespace {

// Each is followed by the names of its values, which count from 1.
constexpr int32_t FoodCategoryNames = 70003000, MaterialGroupNames = 70003010;
constexpr int32_t NotOwnedTextId = 70004002, NoRecipeTextId = 70004034;
constexpr float FullMastery = 100;

std::string Known(const FormatArgument& value, bool isSecret) {
    return isSecret ? DescriptionTextReference::EmptyMark() : Format("{0}", value);
}

// A null list gives an empty amount, meaning unknown, while a known list without this material
// gives 0.
OwnedAmount AmountOf(const std::vector<Types::FoodMaterial>* materials, int32_t masterId) {
    if (!materials) return {};
    const auto* const owned = FirstWith(*materials, &Types::FoodMaterial::MasterFoodMaterialId, masterId);
    return owned ? owned->Amount : 0;
}

}

void StatusBlock::Setup(const FoodInformationModel::Ptr& model, int32_t level, bool asRecipe, bool isSecret,
                        OwnedAmount amount, std::optional<bool> isContained) {
    _card->IsSilhouette = isSecret;
    // It stands beside the card, and a reward's model doesn't know it.
    _card->AmountTextAction = [](TextElement& text, const FoodInformationModel&) { text.SetEnabled(false); };
    _card->Setup(model);
    _haveText->SetText(Known(amount, isSecret));

    const CardModelBuilder& cards = Need(CardModelBuilder::Get());
    const bool isFood = model->Type == Types::RecipeType::Food;
    _classIcon->SetSprite((isFood ? cards.GetFoodCategorySprite(model->FoodCategory).Icon
                                  : cards.GetBaseFoodMaterialGroupSprite(model->BaseFoodMaterialGroup).Icon)
                              .Shared());
    // The enum value is added to the base, so food category 3 reads text 70003003 and material
    // group 3 reads 70003013. The bases are 10 apart, so a food category above 10 would run into
    // the group names.
    _classText->SetText(DescriptionTextReference::ToItemDetailText(
        isFood ? FoodCategoryNames + int32_t(model->FoodCategory)
               : MaterialGroupNames + int32_t(model->BaseFoodMaterialGroup)));

    // Three cases for isContained: true shows the level, false shows the missing note, and none
    // shows the level part with the empty mark. A secret counts as missing whatever isContained
    // says. A food not shown as a recipe has neither part.
    const bool isConfirmed = isContained == true && !isSecret, hasLevel = asRecipe || !isFood;
    const bool isMissing = isContained == false || isSecret;
    _levelRoot->SetActive(!isMissing && hasLevel);
    _levelText->SetText(Known(level, !isConfirmed));
    _notContainedRoot->SetActive(isMissing && hasLevel);
    // Of what is made by it he may have some.
    _notContainedText->SetText(
        DescriptionTextReference::ToItemDetailText(asRecipe ? NoRecipeTextId : NotOwnedTextId));
    _mastery->Object().SetActive(isConfirmed && asRecipe);
    // The gauge takes a fraction: a mastery of 45 is written as 45 and fills 0.45.
    if (isConfirmed && asRecipe)
        _mastery->Setup(std::to_string(model->RecipeMasteryLevel),
                        float(model->RecipeMasteryLevel) / FullMastery);
}

void EfficacyBlock::Setup(const FoodInformationModel& model, bool isSecret) {
    // The model must have a food row, so callers have to leave this block alone for materials.
    const FoodInformationModel::FoodRow& food = Need(model.MasterFood);
    _hpText->SetText(Known(food.HealAmount, isSecret));
    _epText->SetText(Known(food.MpHealAmount, isSecret));
    _usageCountText->SetText(isSecret ? DescriptionTextReference::EmptyMark()
                                      : DescriptionTextReference::UsageCount(food.AvailableCount));
    ShowIfAny(*_noteText, model.MasterSkill && !isSecret ? model.MasterSkill->Description : "");
    _silhouetteNote->SetActive(isSecret);
    // The button's visibility depends on the enchantments alone; for a secret food it stays in
    // sight but cannot be pressed.
    _efficacyDescriptionButton->Object().SetActive(model.MasterSkill &&
                                                   DescriptionUtility::ExistViewEnchant(*model.MasterSkill));
    _efficacyDescriptionButton->SetInteractable(!isSecret);
}

void RecipeBlock::Setup(const FoodInformationModel& model,
                        const std::vector<Types::FoodMaterial>* haveMaterials, bool isSecret) {
    using namespace UiParameter::Cook::Recipe;
    // Hidden before the secret check, so that cards from an earlier Setup don't linger.
    UsualUtility::HideAll(_cardMaterials);
    _ignoreRecipeView->SetActive(isSecret);
    _cards->SetActive(!isSecret);
    if (isSecret) return;
    size_t shown = 0;
    for (int32_t slot = SlotValidIndexMin; slot <= SlotValidIndexMax; ++slot) {
        const int32_t id = ExcelFoodRecipeTableExt::MaterialId(model.MasterFoodRecipe, slot);
        // A negative id is an empty slot. As shown grows only for filled slots, the reused cards
        // stay without gaps.
        if (id < 0) continue;
        const int32_t required = ExcelFoodRecipeTableExt::MaterialAmount(model.MasterFoodRecipe, slot);
        FoodInformationCardView& card =
            UsualUtility::RecycleInstantiate(_cardMaterials, shown++, _cardTemplate, *_cards);
        // Both numbers are captured by value because the card keeps the action beyond this pass of
        // the loop. Owning 2 of 3 writes 2/3 in paleCoral.
        card.AmountTextAction = [required, owned = AmountOf(haveMaterials, id)](TextElement& text,
                                                                                const FoodInformationModel&) {
            text.SetText(Format("{0}/{1}", owned, required));
            text.SetColor(StyleSheet::ColorOf(owned.IsShortOf(required) ? "paleCoral" : "white"));
        };
        card.Setup(FoodInformationModel::Create(Types::FoodMaterial{.MasterFoodMaterialId = id, .Level = 1}));
    }
}

}
