/*
 * Shows a reward and the change in the player's power, and closes on request. DoOperation sets the
 * texts, starts the cards and the power count, shows the passives and the raised values, and
 * closes the window at its end. QuestResultView puts a character with a comment in front of the
 * same steps.
 */
#include "features/quest/results/ResultView.h"

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "features/quest/results/ResultCharacter.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/Template.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIButton.h"

namespace Tovanel::UI {

COMPONENT(ResultView);

namespace {

constexpr double OpenAnimationDuration = 0.5, RewardCardShowInterval = 0.2, PowerCountDuration = 0.5,
                 LeastReadingDuration = 0.7;

std::string PowerText(int64_t power) { return Format("{0:N0}", power); }

// The result of a quest, on which somebody has a word to say.
class QuestResultView final : public ResultView {
  public:
    FIELDS_AFTER(ResultView, _character, _characterImage, AS(_characterCommentText, "balloonText"));

  private:
    // Not a coroutine itself: the character is set up at once, and the caller gets the base's
    // routine to wait for.
    Routine<> DoOperation(World::RewardViewInfoPtr info) override {
        _character->SetActive(info->QuestData && SetUpCharacter(*info->QuestData));
        return ResultView::DoOperation(std::move(info));
    }

    // False hides the character: for the comment that asks for it, and for an icon that isn't
    // found, which is also logged.
    bool SetUpCharacter(const Data::QuestTable::Quest& quest) {
        if (quest.QuestRewardComment == HideCharacterText) return false;
        const auto& characters = *Data::Master().CharacterIconTable;
        const auto* const character = characters.Find(quest.ResultCharacterIconId);
        if (!character) {
            Log::Error(
                Format("キャラクターアイコンデータ<{0}>が見つかりません。", quest.ResultCharacterIconId));
            return false;
        }
        _characterImage->Setup(character->IconPath);
        _characterCommentText->SetText(quest.QuestRewardComment.empty()
                                           ? characters.FindOrDefault(quest.ClearCharacterIconId).ClearText
                                           : quest.QuestRewardComment);
        return true;
    }

    Ref<SceneObject> _character;
    Ref<AssetImage> _characterImage;
    Ref<UITextReference> _characterCommentText;
};

COMPONENT(QuestResultView);

}

void ResultView::OnCreated() {
    Wire(_closeButton, Bind<&ResultView::OnCloseTriggered>(this));
    Foundation::EventBus::Subscribe<Events::QuestCompletedEvent>(Bind<&ResultView::OnQuestCompleted>(this));
}

// A quest that ends needs the screen for its own result.
bool ResultView::OnQuestCompleted(Events::QuestCompletedEvent& completed) {
    // Only asks for the close; DoOperation carries it out once its own steps are through.
    if (completed.IsQuestEnd()) _requestClose = true;
    return true;
}

Routine<> ResultView::DoOperation(World::RewardViewInfoPtr info) {
    const int64_t before = info->BeforeOverallPower, after = info->AfterOverallPower;
    _synthesisBeforeText->SetText(PowerText(before));
    // Starts at the old power, from which CountPowerUp raises it.
    _synthesisAfterText->SetText(PowerText(before));
    _synthesisUpObject->SetActive(before != after);
    _noReward->SetActive(info->RewardItems.empty());
    _isInitialized = true;
    co_await Seconds(OpenAnimationDuration);

    // Neither routine is awaited, so cards and count run on while the passives are shown.
    Start(DoShowRewardCards(info));
    if (before < after) Start(CountPowerUp(before, after));
    co_await _avatarPassiveNotificationView->Show(info->DisplayAvatarPassiveList);
    ShowStatusUp(*info);
    // Matches the cards' intervals: five cards hold it for 1 second, and 0.7 more follow for
    // reading.
    co_await Seconds(double(info->RewardItems.size()) * RewardCardShowInterval);
    co_await Seconds(LeastReadingDuration);
    // A request made during the reveal is kept until here. It also waits while the view is
    // disabled or a transition is running.
    co_await Until([this] { return _requestClose && IsEnable() && !HasTransitionProcess(); });
    CloseWindow();
}

// Goes by the clock and not by frames: from 1000 to 1500, after 0.25 of the 0.5 seconds, part is
// 0.5 and 1250 is written. The cap at 1 keeps a late frame from overshooting and lets the last
// text reach the new power.
Routine<> ResultView::CountPowerUp(int64_t before, int64_t after) {
    const double began = Clock::GameTime();
    for (double part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min((Clock::GameTime() - began) / PowerCountDuration, 1.0);
        _synthesisAfterText->SetText(PowerText(before + int64_t(double(after - before) * part)));
    }
    _textEffect->Play();
}

// A flag is set only for a value that grew; an equal or lower one leaves it unset.
void ResultView::ShowStatusUp(const World::RewardViewInfo& info) {
    const auto &before = info.BeforeCollectionStatus.UnitStatus,
               &after = info.AfterCollectionStatus.UnitStatus;
    _statusUpNotificationView->UpdateFlags(
        after.Hp > before.Hp, after.Attack > before.Attack, after.MagicAttack > before.MagicAttack,
        after.Critical > before.Critical, after.DamageLimit > before.DamageLimit,
        after.HealLimit > before.HealLimit);
    _statusUpNotificationView->ShowAsCollectionLevelUp();
}

// One card follows the other: each is filled before it takes clicks, then grows from 0.6 to full
// size during the interval that is waited for. The pointer is taken by value, so the routine holds
// its own while DoOperation goes on.
Routine<> ResultView::DoShowRewardCards(World::RewardViewInfoPtr info) {
    for (const RewardItem& item : info->RewardItems) {
        const Ref card = Instantiate(_rewardCardTemplate, _rewardCardParent.Get());
        co_await card->SetupReward(item);
        card->OnClick += Bind<&ResultView::OnClickRewardCardView>(this);
        card->Object().SetLocalScale(glm::vec3(0.6f));
        AnimateScale(card->Object(), glm::vec3(1), RewardCardShowInterval);
        co_await Seconds(RewardCardShowInterval);
    }
}

void ResultView::OnClickRewardCardView(const std::shared_ptr<UI::ItemModel>& model) {
    // Kept before the transition begins, so that the clicked item is in place when the popup
    // opens.
    _itemModel = model;
    Transition(_toItemDetailPopupTransition);
}

}
