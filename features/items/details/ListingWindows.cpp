/*
 * Fills description windows with rows for bonuses, passives or enchantments. Each window takes its
 * order through a setter, which instantiates a row template under _content, sets the row up and
 * calls SetInitialized last, once the content is in place. The bonus window and the passive window
 * share BonusDescriptionItemView as their row, while enchantments have a simpler one. Only the
 * bonus window groups its rows by level and greys those the item hasn't reached.
 */
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/AvatarPassiveList.h"
#include "features/items/details/BonusDescriptions.h"
#include "features/items/details/DescriptionTextReference.h"
#include "features/items/details/DescriptionWindow.h"
#include "platform/scene/Template.h"

// The windows that are a plain list: of an item's bonuses, of a job's passives, of a skill's enchantments.
namespace Tovanel::UI {

namespace {

// For what the item has yet to grow into.
void SetGrayScale(const SceneObject& object, bool isGrayScale) {
    // Both values are set either way, so a call with false undoes an earlier grey one. The object
    // itself must carry the CanvasGroup.
    constexpr float GrayScaleAlpha = 0.4f;
    CanvasGroup& group = Need(object.Get<CanvasGroup>());
    group.SetGrey(isGrayScale);
    group.SetAlpha(isGrayScale ? GrayScaleAlpha : 1);
}

class BonusDescriptionItemView final : public Component {
  public:
    void Setup(const BonusDescription& row) {
        _label->Setup(row.Kind);
        _headerText->SetText(row.Header);
        ShowIfAny(*_descriptionText, row.Description);
        ShowIfAny(*_badgeText, row.LevelUpInfo, _badge.Get());
        _jobs->Show(row.JobIds);
    }

    FIELDS(_label, _headerText, _descriptionText, _badge, _badgeText, _jobs);

  private:
    Ref<BonusLabel> _label;
    Ref<TextElement> _headerText, _descriptionText, _badgeText;
    Ref<SceneObject> _badge;
    Ref<JobIconList> _jobs;
};
COMPONENT(BonusDescriptionItemView);

class BonusDescriptionMainState final : public DescriptionWindow, public IBonusOrderSet {
  public:
    void SetBonusOrder(const BonusOrder& order) override {
        // One below the first level, so that a row at OriginLevel itself gets a label.
        int32_t labelled = BonusOrderUtility::OriginLevel - 1;
        // The rows must come in ascending level, as the loop stops at the first one out of reach.
        for (const BonusDescription& row : BonusDescriptionsOf(order)) {
            // Items share their tables of bonuses, which may go on beyond what this one can reach.
            if (row.Level > BonusOrderUtility::MaxLevel(order)) break;
            // A label is added only when the level rises. For an order at level 7 with rows at 5,
            // 5 and 10, and an OriginLevel of at most 5, labels go above the first and third row,
            // and only the third row and its label are grey.
            if (row.Level > labelled) AddLevelLabel(labelled = row.Level, row.Level > order.Level);
            BonusDescriptionItemView& view = *Instantiate(_bonusDescriptionItemTemplate, _content.Get());
            view.Setup(row);
            SetGrayScale(view.Object(), row.Level > order.Level);
        }
        SetInitialized();
    }

    FIELDS_AFTER(DescriptionWindow, _levelLabelTemplate, _bonusDescriptionItemTemplate);

  private:
    void AddLevelLabel(int32_t level, bool isGrayScale) {
        const SceneObject& label = *Instantiate(*_levelLabelTemplate, _content.Get());
        Need(label.GetBelow<TextElement>()).SetText(DescriptionTextReference::BonusLevelLabel(level));
        SetGrayScale(label, isGrayScale);
    }

    Asset<SceneObject> _levelLabelTemplate;
    Asset<BonusDescriptionItemView> _bonusDescriptionItemTemplate;
};
COMPONENT(BonusDescriptionMainState);

struct OpenAvatarPassiveDescriptionTransition
    : OrderTransition<&IAvatarPassiveListGet::GetAvatarPassiveList,
                      &IAvatarPassiveListSet::SetAvatarPassiveList, HandOver::Last> {};
COMPONENT(OpenAvatarPassiveDescriptionTransition);

class AvatarPassiveDescriptionMainState final : public DescriptionWindow, public IAvatarPassiveListSet {
  public:
    void SetAvatarPassiveList(const AvatarPassiveList& passiveList) override {
        _noneText->SetActive(passiveList.empty());
        // Level 0 just fills the row's first field: the view's Setup doesn't read it, and this
        // window has neither level labels nor grey rows.
        for (const auto* passive : passiveList)
            Instantiate(_bonusDescriptionItemTemplate, _content.Get())
                ->Setup({0, KindOf(*passive), passive->Name, passive->Description});
        SetInitialized();
    }

    FIELDS_AFTER(DescriptionWindow, _bonusDescriptionItemTemplate, _noneText);

  private:
    Asset<BonusDescriptionItemView> _bonusDescriptionItemTemplate;
    Ref<SceneObject> _noneText;
};
COMPONENT(AvatarPassiveDescriptionMainState);

class SkillEnchantDetailItem final : public Component {
  public:
    void Setup(const Data::EnchantTable::Enchant& enchant) {
        ShowIfAny(*_contentName, enchant.Name);
        ShowIfAny(*_description, enchant.Description);
    }

    FIELDS(_contentName, _description);

  private:
    Ref<TextElement> _contentName, _description;
};
COMPONENT(SkillEnchantDetailItem);

class SkillEnchantDetailMainState final : public DescriptionWindow, public ISkillEnchantDetailOrderSet {
  public:
    void SetSkillEnchantDetailOrder(const SkillEnchantDetailOrder& order) override {
        for (const int32_t id : Need(order.MasterSkill).EnchantIds) {
            // An id without a record is passed over, and so is an enchantment with neither name
            // nor description, which would leave a blank row. One of the two is enough to be
            // listed.
            const auto* const enchant = Data::Master().EnchantTable->TryFind(id);
            if (enchant && !(enchant->Name.empty() && enchant->Description.empty()))
                Instantiate(_skillEnchantDetailItem, _content.Get())->Setup(*enchant);
        }
        SetInitialized();
    }

    FIELDS_AFTER(DescriptionWindow, _skillEnchantDetailItem);

  private:
    Asset<SkillEnchantDetailItem> _skillEnchantDetailItem;
};
COMPONENT(SkillEnchantDetailMainState);

}

}
