/*
 * Lists what a job grants at each level, one record per reward, with the reached levels marked and
 * in their own colour. The transition gets a JobRewardOrder and passes it to Open, which reads the
 * master table and makes the records. A click stores the reward's model in the window, where
 * GetItemModel offers it, and then starts the transition to the detail popup.
 */
#include "app/session/AccountAgent.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/jobs/JobRewardOrder.h"
#include "platform/scene/Template.h"
#include "platform/text/TextElement.h"
#include "ui/cards/ItemModel.h"
#include "ui/cards/UiItem.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

namespace {

using Reward = Data::JobLevelUpRewardTable::RewardInformation;
using Types::ItemCategory;

constexpr int32_t NameTimesAmount = 20000002;

// The table of rewards lists relics as accessories.
ItemCategory CategoryOf(const Reward& reward) {
    return reward.RewardCategory == ItemCategory::Accessory ? UiItem::KindOfAccessory(reward.RewardId)
                                                            : reward.RewardCategory;
}

// A recipe is shown by what it makes, a food or a food material. Empty if the recipe has no row.
std::string ProductName(int64_t recipeId) {
    const auto* const recipe = Data::Master().ExcelFoodRecipeTable->Find(int32_t(recipeId));
    if (!recipe) return {};
    const bool isFood = recipe->RecipeType == Types::RecipeType::Food;
    return UiItem::ToName(isFood ? ItemCategory::Food : ItemCategory::FoodMaterial,
                          recipe->FinishedProductId);
}

// The format comes from the category's row and serves only recipes and deck slots: the product's
// name or the reward's amount goes into it. Categories without a case give an empty text.
std::string RewardText(const Reward& reward, const std::string& format) {
    using enum ItemCategory;
    const auto name = [&] { return UiItem::ToName(CategoryOf(reward), reward.RewardId); };
    // Goes by the table's category, so relics come in under Accessory; name() looks up their real
    // kind.
    switch (reward.RewardCategory) {
        case Exp:
        case GuildCoin:
        case RozizIvuvo:
            return std::to_string(reward.RewardAmount);
        case Weapon:
        case Armor:
        case Accessory:
        case Food:
        case FoodMaterial:
            return name();
        case FoodRecipe: {
            const std::string product = ProductName(reward.RewardId);
            // Without a product the text stays empty, rather than a format around nothing.
            return product.empty() ? product : Format(format, product);
        }
        case MainDeckSlot:
        case LeadDeckSlot:
        case SubDeckSlot:
            return Format(format, reward.RewardAmount);
        case Ticket:
        case ExperienceMaterial:
            // An amount of 1 shows the name alone, 2 or more the name with the amount.
            if (reward.RewardAmount <= 1) return name();
            return UiText::Format(UiTextType::UiToasterText, NameTimesAmount, name(), reward.RewardAmount);
        default:
            return {};
    }
}

// Null for what no window describes.
std::shared_ptr<ItemModel> ModelOf(const Reward& reward) {
    using enum ItemCategory;
    // The real kind is taken before the choice, so a relic gets a relic's model and not an
    // accessory's.
    const ItemCategory category = CategoryOf(reward);
    switch (category) {
        case Weapon:
        case Armor:
        case Accessory:
        case Relic:
        case Food:
        case FoodMaterial:
        case FoodRecipe:
        case Ticket:
        case ExperienceMaterial:
            return ItemModel::Create(category, int32_t(reward.RewardId), reward.RewardAmount,
                                     App::AccountAgent::CurrentCharacterRace());
        case LeadDeckSlot:
            // Passes -1 where the items above pass the reward's id, as do the currencies below.
            return ItemModel::Create(category, -1);
        case GuildCoin:
        case RozizIvuvo:
            return ItemModel::Create(category, -1, reward.RewardAmount);
        // Exp, MainDeckSlot and SubDeckSlot come here too; a click on them is logged and opens no
        // popup.
        default:
            return nullptr;
    }
}

// One reward of one level.
class JobRewardRecord final : public Component {
  public:
    void Setup(int32_t level, const Reward& info, bool isActive, Delegate<void()> onClick) {
        Wire(_recordButton, std::move(onClick));
        const auto& names = *Data::Master().ExcelJobRewardCategoryNameTable;
        const auto* const category = names.Find(info.RewardCategory);
        if (!category) return;
        const auto* const exact = names.Find(CategoryOf(info));
        _levelText->SetText(Format("LV.{0}", level));
        // A relic shows its own category's name if the name table has one, or else that of
        // accessories. The format for the reward's text still comes from the listed category.
        _categoryName->SetText((exact ? exact : category)->FirstName);
        _rewardName->SetText(RewardText(info, category->SecondName));
        for (const auto& text : {_levelText, _categoryName, _rewardName})
            text->SetColor(isActive ? _activeColor : _inactiveColor);
        _reachedMark->SetActive(isActive);
    }

    FIELDS(_levelText, _categoryName, _rewardName, _reachedMark, _activeColor, _inactiveColor, _recordButton);

  private:
    Ref<TextElement> _levelText, _categoryName, _rewardName;
    Ref<SceneObject> _reachedMark;
    Color _activeColor, _inactiveColor;
    Ref<UIButton> _recordButton;
};

// What a job grants level by level, and how far the player has come.
class JobRewardListWindow final : public ModalWindowViewBase,
                                  public ICloseTriggerReceiver,
                                  public IItemDetailPopupLookup {
  public:
    bool IsInitialized() const override { return true; }
    void OnCloseTriggered() override { CloseWindow(); }
    std::shared_ptr<ItemModel> GetItemModel() override { return _itemModel; }

    void Open(const JobRewardOrder& order) {
        const auto* const row = Data::Master().JobLevelUpRewardTable->Find(order.MasterJobId);
        if (!row)
            return Log::Error(Format("Not found JobLevelupReward : MasterJobId : {0}", order.MasterJobId));
        // Levels up to the current one count as reached: at level 10, a reward of level 10 is
        // active and one of 11 is not. Each click handler holds its own copy of the reward.
        for (const auto& [level, rewards] : row->Levels)
            for (const Reward& reward : rewards)
                Instantiate(_jobRewardRecordTemplate, _recordsParent.Get())
                    ->Setup(level, reward, level <= order.CurrentLevel,
                            WhileAlive(*this, [this, reward] { OnClickRecord(reward); }));
    }

    FIELDS_AFTER(ModalWindowViewBase, _jobRewardRecordTemplate, _recordsParent, _toDetailPopup);

  private:
    void OnClickRecord(const Reward& info) {
        // Set before the transition starts, since GetItemModel hands out this field. A reward
        // without a model also clears the one from an earlier click.
        _itemModel = ModelOf(info);
        if (_itemModel) return Transition(_toDetailPopup);
        Log::Error(Format("Do not support for this itemCategory<{0}> yet.", info.RewardCategory));
    }

    Asset<JobRewardRecord> _jobRewardRecordTemplate;
    Ref<SceneObject> _recordsParent;
    UITransitionDestination _toDetailPopup;

    std::shared_ptr<ItemModel> _itemModel;
};

struct TransitionToJobRewardListWindow
    : OrderTransition<&IJobRewardOrderGet::GetJobRewardOrder, &JobRewardListWindow::Open> {};

COMPONENT(JobRewardRecord);
COMPONENT(JobRewardListWindow);
COMPONENT(TransitionToJobRewardListWindow);

}

}
