#include "features/quest/information/QuestRewardList.h"

#include "app/session/AccountAgent.h"
#include "features/quest/QuestUtility.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/cards/CardViews.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(QuestRewardList);

void QuestRewardList::Show(int32_t masterQuestId) {
    Object().DestroyChildren();
    auto rewards = QuestUtility::ClearRewards(masterQuestId);
    if (rewards.size() > MaxCount) {
        Log::Error(
            Format("クエスト詳細画面でのクリア報酬を{0}個以上表示しようとしています。QuestReward."
                   "xlsxを確認してください。",
                   MaxCount));
        rewards.resize(MaxCount);
    }
    const Types::Race race = App::AccountAgent::CurrentCharacterRace();
    for (const auto& reward : rewards) {
        SceneObject& card = *Instantiate(*_cardTemplate, &Object());
        Need(card.GetBelow<ItemCardView>())
            .Setup(reward.RewardCategory, reward.RewardId, reward.RewardAmount, race);
        Wire(card.GetBelow<UIButton>(), WhileAlive(*this, [this, reward, race] {
                 if (auto item =
                         ItemModel::Create(reward.RewardCategory, reward.RewardId, reward.RewardAmount, race))
                     OnClick.Raise(item);
             }));
    }
}

}
