#pragma once

#include "features/items/details/BonusViews.h"
#include "features/items/details/ItemLevelView.h"
#include "ui/cards/ItemOrders.h"
#include "ui/cards/WeaponCardView.h"

namespace World {
struct JobInfo;
}

namespace Tovanel::UI {

// A weapon as its window tells of it.
struct DescribedWeapon {
    using Jobs = std::vector<std::shared_ptr<World::JobInfo>>;
    // `jobs` are the player's, and empty where they could not be had.
    DescribedWeapon(const WeaponOrder& order, const Jobs& jobs, int32_t currentMasterJobId);

    // In the hands of the current job, as far as the order asks for that.
    bool IsCostReduced() const { return IsSpeciality || CostCorrection; }
    int32_t Cost() const;
    int32_t MaxSkillLevel() const;
    // The first that the fatal skill consumes.
    Data::Anima ConsumedAnima() const;

    std::shared_ptr<WeaponCardModel> Card;
    // None where it is not known.
    std::optional<bool> IsOwned;
    bool IsSecret;
    ItemLevelView::Growth Growth;
    const Data::SkillTable::Skill* FatalSkill;
    int32_t SkillLevel;
    bool IsSpeciality = false;
    std::optional<int32_t> CostCorrection;
    // Who can take it as the main weapon, and whose speciality it is.
    std::vector<JobIconList::Job> EquippingJobs, SpecialityJobs;
    // What the weapon gives that it is compared with.
    std::optional<Data::WeaponTable::WeaponParameter> Compared;
};

// One status, with a mark for how it compares.
class StatusParameterView final : public Component {
  public:
    void Setup(int32_t value, std::optional<int32_t> compared, bool isSecret);

    FIELDS(_value, _up, _down, _same);

  private:
    Ref<TextElement> _value;
    Ref<SceneObject> _up, _down, _same;
};

// The card, the level, the status and the normal skill.
class WeaponStatusBlock final : public Component {
  public:
    void Setup(const DescribedWeapon& weapon);
    const Ref<UIButton>& DescriptionButton() const { return _normalSkillButton; }

    FIELDS(_card, _classIcon, _classText, _elementIcon, _elementText, _level, _duplicateLimitText,
           _duplicateLimitMaxText, _equippingJobs, _parameters, _normalSkillText, _normalSkillButton);

  private:
    void ShowCard(const DescribedWeapon& weapon);

    Ref<WeaponCardView> _card;
    Ref<Image> _classIcon, _elementIcon;
    Ref<TextElement> _classText, _elementText, _duplicateLimitText, _duplicateLimitMaxText, _normalSkillText;
    Ref<ItemLevelView> _level;
    Ref<JobIconList> _equippingJobs;
    // By StatusParamType.
    std::vector<Ref<StatusParameterView>> _parameters;
    Ref<UIButton> _normalSkillButton;
};

class WeaponFatalSkillBlock final : public Component {
  public:
    void Setup(const DescribedWeapon& weapon);
    const Ref<UIButton>& DescriptionButton() const { return _fatalSkillButton; }

    FIELDS(_nameKanaText, _nameAndLevelText, _skillTypeIcon, _skillTypeText, _schoolText, _startingPointText,
           _rangeText, _distanceText, _cooldownText, _epCostText, _animaCostImage, _animaCostText,
           _descriptionText, _fatalSkillButton, _specialityJobs, _defaultCostColor, _reduceCostColor);

  private:
    Ref<TextElement> _nameKanaText, _nameAndLevelText, _skillTypeText, _schoolText, _startingPointText,
        _rangeText, _distanceText, _cooldownText, _epCostText, _animaCostText, _descriptionText;
    Ref<Image> _skillTypeIcon, _animaCostImage;
    Ref<UIButton> _fatalSkillButton;
    Ref<JobIconList> _specialityJobs;
    Color _defaultCostColor{}, _reduceCostColor{};
};

}
