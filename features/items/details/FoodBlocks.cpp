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
constexpr float FullMastery = 100;

std::string Known(int64_t value, bool isSecret) {
    return isSecret ? DescriptionTextReference::EmptyMark() : std::to_string(value);
}

void WriteHaveOfRequired(TextElement& text, const FoodInformationModel& material) {
    text.SetText(Format("{0}/{1}", material.Amount, material.Required));
    text.SetColor(StyleSheet::ColorOf(material.Amount < material.Required ? "paleCoral" : "white"));
}

}

void StatusBlock::Setup(const FoodInformationModel::Ptr& model, int32_t level, bool asRecipe, bool isSecret,
                        int64_t amount, bool isContained) {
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
    _classText->SetText(DescriptionTextReference::ToItemDetailText(
        isFood ? FoodCategoryNames + int32_t(model->FoodCategory)
               : MaterialGroupNames + int32_t(model->BaseFoodMaterialGroup)));

    const bool isConfirmed = isContained && !isSecret, hasLevel = asRecipe || !isFood;
    _levelRoot->SetActive(isConfirmed && hasLevel);
    _levelText->SetText(std::to_string(level));
    _notContainedRoot->SetActive(!isConfirmed && hasLevel);
    _mastery->Object().SetActive(isConfirmed && asRecipe);
    if (isConfirmed && asRecipe)
        _mastery->Setup(std::to_string(model->RecipeMasteryLevel),
                        float(model->RecipeMasteryLevel) / FullMastery);
}

void EfficacyBlock::Setup(const FoodInformationModel& model, bool isSecret) {
    const FoodInformationModel::FoodRow& food = Need(model.MasterFood);
    _hpText->SetText(Known(food.HealAmount, isSecret));
    _epText->SetText(Known(food.MpHealAmount, isSecret));
    _usageCountText->SetText(isSecret ? DescriptionTextReference::EmptyMark()
                                      : DescriptionTextReference::UsageCount(food.AvailableCount));
    ShowIfAny(*_noteText, model.MasterSkill && !isSecret ? model.MasterSkill->Description : "");
    _silhouetteNote->SetActive(isSecret);
    _efficacyDescriptionButton->Object().SetActive(model.MasterSkill &&
                                                   DescriptionUtility::ExistViewEnchant(*model.MasterSkill));
    _efficacyDescriptionButton->SetInteractable(!isSecret);
}

void RecipeBlock::Setup(const FoodInformationModel& model, std::span<const Types::FoodMaterial> haveMaterials,
                        bool isSecret) {
    using namespace UiParameter::Cook::Recipe;
    UsualUtility::HideAll(_cardMaterials);
    _ignoreRecipeView->SetActive(isSecret);
    _cards->SetActive(!isSecret);
    if (isSecret) return;
    size_t shown = 0;
    for (int32_t slot = SlotValidIndexMin; slot <= SlotValidIndexMax; ++slot) {
        const int32_t id = ExcelFoodRecipeTableExt::MaterialId(model.MasterFoodRecipe, slot);
        if (id < 0) continue;
        auto* const have = FirstWith(haveMaterials, &Types::FoodMaterial::MasterFoodMaterialId, id);
        const auto material = FoodInformationModel::Create(
            have ? *have : Types::FoodMaterial{.MasterFoodMaterialId = id, .Level = 1});
        material->Required = ExcelFoodRecipeTableExt::MaterialAmount(model.MasterFoodRecipe, slot);
        FoodInformationCardView& card =
            UsualUtility::RecycleInstantiate(_cardMaterials, shown++, _cardTemplate, *_cards);
        card.AmountTextAction = WriteHaveOfRequired;
        card.Setup(material);
    }
}

}
