/*
 * Runs the screen after a won quest. OnStart reads the accepted quest once and starts DoClearView,
 * which lets a character speak, shows the choices and starts the countdown. From there the ways
 * lead to the map, to ReturnTown or to TakeAgain. The map and TakeAgain pause the countdown while
 * they wait, ReturnTown stops it, and IsStaying tells whether the player is already on the way
 * out. The ids and the quest's row that Setup stores serve all these paths.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "features/quest/QuestCharacterFeedPlayer.h"
#include "features/quest/QuestUtility.h"
#include "features/quest/information/QuestLookups.h"
#include "features/quest/results/CountdownView.h"
#include "features/quest/results/FriendFollowView.h"
#include "features/quest/results/ResultCharacter.h"
#include "foundation/EventBus.h"
#include "network/GameTime.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/HandsRest.h"
#include "ui/widgets/AssetImage.h"
#include "ui/widgets/UIAnimation.h"
#include "ui/widgets/UIButton.h"
#include "world/mediators/Asking.h"
#include "world/mediators/quests/QuestBoardMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"

namespace Tovanel::UI {

namespace {

using World::AnswerSeconds;
using Code = Types::QuestAcceptanceResultCode;

constexpr float TextFeedSpeed = 0.02f;
constexpr int32_t NotPlayableDialogId = 110030003, ContentStopDialogId = 110030004;

// After a quest that was won: somebody's praise, then the choice between the map, the town and another go.
// Who doesn't choose is taken to town.
class QuestClearView final : public UIBehaviour, public ICloseTriggerReceiver, public IQuestConditionLookup {
    using Self = QuestClearView;

  public:
    void OnCreated() override {
        WireRoutine(_nextViewButton, Bind<&Self::OnClickNextButton>(this));
        WireRoutine(_returnViewButton, Bind<&Self::OnClickReturnButton>(this));
        WireRoutine(_reacceptButton, Bind<&Self::OnClickReacceptButton>(this));
        Wire(_textBalloonButton, Bind<&Self::HurryTheSpeaker>(this));
    }

    void OnStart() override {
        Register(_inprogress, _board, _information);
        _inprogress.Hear(&World::QuestInprogressMediator::NotifyCloseQuestBoard,
                         Bind<&Self::OnReceiveCloseQuestBoardNotify>(this));
        // Back from the window of conditions all is as it was.
        if (std::exchange(_isSetUp, true)) return _countdownView->Resume();
        Setup();
        Start(DoClearView());
    }

    void OnEnd() override {
        Unregister(_inprogress, _board, _information);
        // OnStart resumes what is paused here, so the seconds don't run while the window is away.
        if (_countdownView) _countdownView->Pause();
    }

    // Closing means the way to town once the choices are in view; before that it only hurries the
    // text.
    void OnCloseTriggered() override {
        if (_choices->Object().IsActiveInHierarchy()) {
            _returnViewButton->Press();
        } else {
            HurryTheSpeaker();
        }
    }

    FIELDS_AFTER(UIBehaviour, _background, _character, AS(_characterIconImage, "characterImage"),
                 AS(_textBalloon, "balloonText"), AS(_textBalloonButton, "balloon"), _choices,
                 AS(_countdownView, "countdown"), AS(_nextViewButton, "nextButton"),
                 AS(_returnViewButton, "returnButton"), _reacceptButton, _clearTextViewTime,
                 AS(_toAcceptanceConditionTransition, "toAcceptanceCondition"));

  private:
    // Reads what the whole screen works with. -1 stands for no quest, and the lookups go on with
    // it after the error is logged. The start time comes by callback and may arrive later than the
    // rest.
    void Setup() {
        const std::optional<int32_t> accepted = _inprogress->TryGetAcceptedQuestMasterId();
        _acceptedQuestId = accepted.value_or(-1);
        if (!accepted)
            Log::Error(Format("受託中のクエストが存在しない　AcceptQuestId <{0}>", _acceptedQuestId));
        _lottedQuestId = _inprogress->TryGetAcceptedLottedMasterId().value_or(-1);
        _inprogress->RequestQuestTimeLimit(
            WhileAlive(*this, [this](const World::QuestTimeLimitData& limit) { _startAt = limit.StartAt; }),
            {});
        // The group is taken from the quest that was accepted, the row from the one that was
        // played; the two can differ where a quest was drawn.
        _acceptedQuestGroupId = Data::Master().QuestTable->FindOrDefault(_acceptedQuestId).QuestGroupId;
        _acceptedQuestData = Data::Master().QuestTable->FindOrDefault(PlayedQuestId());
    }

    int32_t PlayedQuestId() const { return QuestUtility::ShownQuestId(_acceptedQuestId, _lottedQuestId); }

    // Two speeches with the choices between them. The second begins after the countdown has
    // started, so the seconds run while it is fed and the player can choose without hearing it
    // out.
    Routine<> DoClearView() {
        const QuestRow& quest = _acceptedQuestData;
        _choices->Object().SetActive(false);
        _character->SetActive(false);
        _background->Show();
        if (quest.QuestClearComment != HideCharacterText) {
            const auto& praiser =
                Data::Master().CharacterIconTable->FindOrDefault(quest.ClearCharacterIconId);
            co_await Say(&praiser,
                         quest.QuestClearComment.empty() ? praiser.ClearText : quest.QuestClearComment);
            co_await Seconds(_clearTextViewTime);
        }

        // A forced return leaves only the way to town: ForcedReturnFlag hides both of the other
        // buttons, QuestResultUnreacceptable just the second.
        _nextViewButton->Object().SetActive(!quest.ForcedReturnFlag);
        _reacceptButton->Object().SetActive(!quest.ForcedReturnFlag && !quest.QuestResultUnreacceptable);
        _choices->Object().SetActive(true);
        _choices->Show();
        // They come below the finger that hurries the praise.
        Start(BlockUntilHandsRest());
        StartCountdown();
        Need(FindUIBehaviour<FriendFollowView>()).DoStart();
        const auto* const speaker = Data::Master().CharacterIconTable->Find(quest.ContinuousCharacterIconId,
                                                                            quest.ClearCharacterIconId);
        if (speaker)
            co_await Say(speaker,
                         quest.ForcedReturnFlag ? speaker->ForceReturnText : speaker->ContinuousText);
    }

    // A picture that can't be had leaves its place empty.
    Routine<> Say(const Data::CharacterIconTable::CharacterIcon* speaker, std::string text) {
        if (speaker->IconPath.empty())
            Log::Error("Error : Don't Found characterIconPath from character.ClearText = " +
                       speaker->ClearText);
        // Emptied before the character appears, or the last speech would still stand there when
        // the new one begins.
        _textBalloon->SetText({});
        _character->SetActive(true);
        _characterIconImage->Setup(speaker->IconPath);
        co_await _questCharacterFeedPlayer.CharacterFeedAnime(std::move(text), TextFeedSpeed, _textBalloon);
    }

    void HurryTheSpeaker() {
        if (_questCharacterFeedPlayer.IsPlaying()) _questCharacterFeedPlayer.Skip();
    }

    // Pauses first, so that the countdown can't send the player to town during the fade. If the
    // map opens, neither step is undone here and OnReceiveCloseQuestBoardNotify goes on from
    // there; if it doesn't, the count resumes and the screen fades in again.
    Routine<> OnClickNextButton() {
        _countdownView->Pause();
        co_await UIManagerUtility::DoFadeOut(QuestUtility::FadeSeconds);
        if (co_await Ask(_board->RequestOpenQuestMap, _acceptedQuestId)) co_return;
        _countdownView->Resume();
        co_await UIManagerUtility::DoFadeIn(QuestUtility::FadeSeconds);
    }

    // A quest taken on the board ends this window; otherwise the seconds go on where they stopped.
    void OnReceiveCloseQuestBoardNotify(bool acceptedQuest) {
        if (acceptedQuest) {
            CloseWindow();
        } else {
            _countdownView->Resume();
        }
    }

    static CalendarTime Today() { return Need(App::GameTime::Get(false)).DateTimeJst(); }
    // Until the start time has come, today's date serves instead, in Japan time like the other.
    CalendarTime StartDate() const { return _startAt ? Clock::JapanTime(*_startAt) : Today(); }
    bool IsDrawnAnewAfterStart() const {
        return Data::Master().RandomQuestTable->IsExistsTomorrowLottery(_acceptedQuestId, StartDate());
    }

    // The countdown isn't paused for the warning. Should it run out first, SetOutForTown starts
    // the return, and a later yes finds that return running and does nothing.
    Routine<> OnClickReturnButton() {
        // In town the quest that was drawn yesterday is gone.
        if (QuestUtility::IsDrawnAnewSince(_acceptedQuestId, StartDate()) &&
            !co_await QuestUtility::RandomQuestResetWarningDialog())
            co_return;
        SetOutForTown();
    }

    // A CountDownTime of 0 makes CountdownView take the game's usual time.
    void StartCountdown() {
        _countdownView->StartCoutDown(Bind<&Self::SetOutForTown>(this), _acceptedQuestData.CountDownTime);
    }

    // The countdown may have sent the player to town while something else was asked.
    bool IsStaying() const { return IsEnable() && !GetUIParent().IsClosing() && !_returning.Running(); }

    // Both the button and the countdown come here; the check keeps one from starting the return
    // again on top of the other.
    void SetOutForTown() {
        if (IsStaying()) _returning.Start(*this, ReturnTown());
    }

    // It stays until the servers have agreed: nothing else leads out of the quest's area.
    Routine<> ReturnTown() {
        _countdownView->Finish();
        Foundation::EventBus::Post(Events::QuestDialogCloseEvent{});
        // Lives until the routine ends, so it covers the whole wait for the answer.
        const TouchBlock block;
        if (co_await QuestUtility::AdvanceQuestState()) co_return CloseWindow();
        QuestUtility::NotifyLeavingFailed();
        // After a failure the full time runs again, so a player who does nothing gets another try.
        StartCountdown();
    }

    // Whoever wants to stay is not sent to town for the time that the servers take.
    Routine<> OnClickReacceptButton() {
        _countdownView->Pause();
        // On true the count stays paused: the quest was taken, the player is leaving, or the
        // window of conditions was asked for, after which OnStart resumes it.
        if (!co_await TakeAgain()) _countdownView->Resume();
    }

    // False where the player is to choose again.
    Routine<bool> TakeAgain() {
        if (QuestUtility::IsSpanningDay(_acceptedQuestData.TimeLimitSecond) && IsDrawnAnewAfterStart())
            co_await QuestUtility::RandomQuestTimeLimitWarningDialog();

        // Held in an optional, so that it can be taken away before a dialog and put back for the
        // next request.
        std::optional<Waiting> waiting(std::in_place);
        const auto records =
            co_await Ask(_information->RequestQuestRecords, _acceptedQuestGroupId).Within(AnswerSeconds);
        waiting.reset();
        if (!records) {
            QuestUtility::NotifyRequestFailed();
            co_return false;
        }
        // A missing record counts as never cleared, just like a ClearCount of 0.
        const auto* const record = FirstWith(*records, &World::QuestRecord::MasterQuestId, _acceptedQuestId);
        if (!co_await QuestUtility::CheckConsumeCondition(PlayedQuestId(), record && record->ClearCount > 0))
            co_return false;
        // The player may have been sent off during the request or the dialog. True then keeps the
        // countdown from being resumed on the way out, and nothing more is asked.
        if (!IsStaying()) co_return true;

        waiting.emplace();
        const auto condition =
            co_await Ask(_information->RequestQuestAcceptCondition, PlayedQuestId()).Within(AnswerSeconds);
        if (!condition) {
            QuestUtility::NotifyRequestFailed();
            co_return false;
        }
        // Checked again after this wait too, so that no quest is accepted for a player who is
        // already leaving.
        if (!IsStaying()) co_return true;
        // The condition is stored before the transition begins, so it is in place for whoever
        // looks it up. No request to accept is sent on this path.
        if (!condition->IsAchieved) {
            Condition.ConditionType = QuestConditionType::Accept;
            Condition.QuestAcceptanceCondition = *condition;
            Transition(_toAcceptanceConditionTransition);
            co_return true;
        }
        // With a success the former quest ends, and this window with it.
        const Code code = co_await QuestUtility::RequestAccept(_acceptedQuestId, PlayedQuestId());
        waiting.reset();
        // True leaves the countdown paused, so it can't start a return out of the quest just
        // taken.
        if (code == Code::Success) co_return true;
        co_await QuestUtility::TellRefusal(code, NotPlayableDialogId, ContentStopDialogId);
        co_return false;
    }

    Ref<UIAnimation> _background, _choices;
    Ref<SceneObject> _character;
    Ref<AssetImage> _characterIconImage;
    Ref<UITextReference> _textBalloon;
    Ref<CountdownView> _countdownView;
    Ref<UIButton> _textBalloonButton, _nextViewButton, _returnViewButton, _reacceptButton;
    float _clearTextViewTime = 2;
    UITransitionDestination _toAcceptanceConditionTransition;

    bool _isSetUp = false;
    int32_t _acceptedQuestId = -1, _lottedQuestId = -1, _acceptedQuestGroupId = 0;
    // Of the quest that was drawn, where one was.
    QuestRow _acceptedQuestData;
    // Empty until the time limit's answer comes; StartDate bridges that gap.
    std::optional<int64_t> _startAt;
    QuestCharacterFeedPlayer _questCharacterFeedPlayer;
    // That it is running is also the sign by which IsStaying knows of a return under way.
    RoutineSlot _returning;
    World::Receiver<World::QuestInprogressMediator> _inprogress;
    World::Receiver<World::QuestBoardMediator> _board;
    World::Receiver<World::QuestInformationMediator> _information;
};

COMPONENT(QuestClearView);

}

}
