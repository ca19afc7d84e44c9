#include "features/quest/information/QuestRewardList.h"

#include "features/quest/QuestUtility.h"
#include "features/rewards/RewardCardView.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"

namespace Tovanel::UI {

COMPONENT(QuestRewardList);

void QuestRewardList::Show(int32_t masterQuestId) {
    Object().DestroyChildren();
    auto rewards = QuestUtility::ClearRewards(masterQuestId);
    if (_maxCount > 0 && std::ssize(rewards) > _maxCount) {
        Log::Error(
            Format("クエスト詳細画面でのクリア報酬を{0}個以上表示しようとしています。QuestReward."
                   "xlsxを確認してください。",
                   _maxCount));
        rewards.resize(size_t(_maxCount));
    }
    for (const auto& reward : rewards) {
        RewardCardView& card = Need(Instantiate(*_cardTemplate, &Object())->GetBelow<RewardCardView>());
        card.Start(card.SetupReward(reward));
        card.OnClick +=
            WhileAlive(*this, [this](const std::shared_ptr<ItemModel>& item) { OnClick.Raise(item); });
    }
}

}
