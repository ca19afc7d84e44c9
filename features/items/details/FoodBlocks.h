#pragma once

#include "features/menus/gauges/StatusGauges.h"
#include "ui/cards/FoodInformationCardView.h"
#include "ui/cards/OwnedAmount.h"
#include "ui/widgets/UIButton.h"

// What the windows of a food tell. Each has its template in ui/items/details/.
namespace Tovanel::UI {

// The card, the amount, the level and the mastery of a recipe: FoodStatus.
class StatusBlock final : public Component {
  public:
    // None for `isContained` where it is not known whether the player has it.
    void Setup(const FoodInformationModel::Ptr& model, int32_t level, bool asRecipe, bool isSecret,
               OwnedAmount amount, std::optional<bool> isContained);

    FIELDS(_card, _classIcon, _classText, _haveText, _levelRoot, _levelText, _mastery, _notContainedRoot,
           _notContainedText);

  private:
    Ref<FoodInformationCardView> _card;
    Ref<Image> _classIcon;
    Ref<TextElement> _classText, _haveText, _levelText, _notContainedText;
    Ref<SceneObject> _levelRoot, _notContainedRoot;
    Ref<StatusProficiencyView> _mastery;
};

// What eating it does: FoodEfficacy.
class EfficacyBlock final : public Component {
  public:
    void Setup(const FoodInformationModel& model, bool isSecret);
    const Ref<UIButton>& DescriptionButton() const { return _efficacyDescriptionButton; }

    FIELDS(_hpText, _epText, _usageCountText, _noteText, _silhouetteNote, _efficacyDescriptionButton);

  private:
    Ref<TextElement> _hpText, _epText, _usageCountText, _noteText;
    Ref<SceneObject> _silhouetteNote;
    Ref<UIButton> _efficacyDescriptionButton;
};

// What it is cooked from, and how much of that the player has: FoodRecipe.
class RecipeBlock final : public Component {
  public:
    // Null for `haveMaterials` where they are not known.
    void Setup(const FoodInformationModel& model, const std::vector<Types::FoodMaterial>* haveMaterials,
               bool isSecret);

    FIELDS(_cardTemplate, _cards, _ignoreRecipeView);

  private:
    Asset<FoodInformationCardView> _cardTemplate;
    Ref<SceneObject> _cards, _ignoreRecipeView;
    std::vector<Ref<FoodInformationCardView>> _cardMaterials;
};

}
