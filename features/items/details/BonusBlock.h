#pragma once

#include "features/items/details/BonusViews.h"
#include "ui/cards/CardArtwork.h"
#include "ui/cards/CardModels.h"
#include "ui/cards/ItemOrders.h"

// What owning an item gives at its level, with a button to the window that tells of all levels. For an item
// that is secret the button is off.
namespace Tovanel::UI {

struct BonusRow {
    BonusKind Kind;
    std::string Text;
    // What comes next, and when; either may be empty.
    std::string Next = {}, Badge = {};
    bool Released = true;
    std::vector<int32_t> JobIds = {};
};

// Skill, passives of the main weapon, those of a draw (each followed by their next changes), copies in a
// deck.
std::vector<BonusRow> BonusRowsOf(const WeaponCardModel& weapon, int32_t level);

class BonusItem final : public Component {
  public:
    void Setup(const BonusRow& row);

    FIELDS(_label, _bonusText, _nextBonusText, _badge, _badgeText, _jobs, _lines);

  private:
    Ref<BonusLabel> _label;
    Ref<TextElement> _bonusText, _nextBonusText, _badgeText;
    Ref<SceneObject> _badge;
    Ref<JobIconList> _jobs;
    Ref<CanvasGroup> _lines;
};

// The status that the collection gains by the item, and by how much its limits rise.
class CollectionBonusItem final : public Component {
  public:
    void Setup(const TargetJobs& jobs, int32_t level, int32_t maxLevel);
    static std::optional<int32_t> TryFindCollectionBonusNextLevel(const TargetJobs& jobs, int32_t level);

    FIELDS(_label, _collectionBonusText, _collectionBonusJobs, _additionalBonusText, _additionalBonusJobs,
           _badge, _badgeText);

  private:
    Ref<BonusLabel> _label;
    Ref<TextElement> _collectionBonusText, _additionalBonusText, _badgeText;
    Ref<JobIconList> _collectionBonusJobs, _additionalBonusJobs;
    Ref<SceneObject> _badge;
};

// The bonuses of a weapon, and of armor, an accessory or a relic.
class BonusBlock final : public Component {
  public:
    void Setup(const WeaponCardModel& weapon, int32_t level, bool isSecret);
    void Setup(const BonusOrder& worn, const TargetJobs& jobs, bool isSecret);
    const Ref<UIButton>& DescriptionButton() const { return _bonusDescriptionButton; }

    FIELDS(_bonusItemTemplate, _collectionBonusItem, _bonusDescriptionButton);

  private:
    void Show(const BonusOrder& item, const TargetJobs& jobs, const std::vector<BonusRow>& rows,
              bool isSecret);

    Asset<BonusItem> _bonusItemTemplate;
    Ref<CollectionBonusItem> _collectionBonusItem;
    Ref<UIButton> _bonusDescriptionButton;
    std::vector<Ref<BonusItem>> _bonusListItems;
};

class BonusParamView final : public Component {
  public:
    enum class Additional { Value, Limit };
    void Setup(StatusParamType type, int32_t parameter, Additional additional);

    FIELDS(_icon, _statusName, _value);

  private:
    Ref<Image> _icon;
    Ref<TextElement> _statusName, _value;
};

// The bonuses of a material or a recipe, which give nothing but status.
class FoodBonusBlock final : public Component {
  public:
    void Setup(const FoodInformationModel& model, int32_t level, bool asRecipe, bool isSecret);
    const Ref<UIButton>& DescriptionButton() const { return _bonusDescriptionButton; }

    FIELDS(_templateBonusParam, _params, _jobs, _noneText, _bonusDescriptionButton);

  private:
    Asset<BonusParamView> _templateBonusParam;
    Ref<SceneObject> _params, _noneText;
    Ref<JobIconList> _jobs;
    Ref<UIButton> _bonusDescriptionButton;
    std::vector<Ref<BonusParamView>> _bonusParams;
};

}
