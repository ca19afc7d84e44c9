/*
 * Fills a row with one card for each reward of a quest and passes clicks on the cards on through
 * OnClick. Rewards that can be told at once are shown directly; otherwise the records of the
 * quest's chapter are requested and the rewards looked up again.
 */
#include "features/quest/information/QuestRewardList.h"

#include "app/session/ProcessingScreen.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/quest/QuestUtility.h"
#include "features/rewards/RewardCardView.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "world/mediators/quests/QuestInformationMediator.h"

namespace Tovanel::UI {

COMPONENT(QuestRewardList);

void QuestRewardList::Show(int32_t masterQuestId) {
    // Must come first: a wait left from an earlier quest would otherwise add its cards to the new
    // row.
    _waiting.Stop();
    Object().DestroyChildren();
    if (auto rewards = QuestUtility::ClearRewards(masterQuestId)) {
        Fill(std::move(*rewards));
    } else {
        _waiting.Start(*this, ShowOnceKnown(masterQuestId));
    }
}

Routine<> QuestRewardList::ShowOnceKnown(int32_t masterQuestId) {
    World::Receiver<World::QuestInformationMediator> information;
    information.Register();
    const BusyIfSlow slow;
    const int32_t chapter = Data::Master().QuestTable->FindOrDefault(masterQuestId).QuestGroupId;
    if (!co_await Ask(information->RequestQuestRecords, chapter))
        co_return QuestUtility::NotifyRequestFailed();
    // If the rewards are still unknown after the answer, the row stays empty.
    if (auto rewards = QuestUtility::ClearRewards(masterQuestId)) Fill(std::move(*rewards));
}

void QuestRewardList::Fill(std::vector<Data::QuestRewardTable::Reward> rewards) {
    // With room for 4, a list of 6 is logged and cut to its first 4.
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
