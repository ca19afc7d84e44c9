/*
 * Keeps the one quest the character is on and turns the states that the server reports into field
 * steps, events, effects and menu signals. Player requests go out through the server mediator, an
 * accepted answer lands in Hold, and later notifications act on _quest. State updates and results
 * pick coroutines that carry a Moment, a snapshot of the quest, and Run either starts them at once
 * or queues them behind the UI. A queued coroutine may get its turn after its quest is gone, so it
 * tests the snapshot's node before it touches live data. When a skit step finishes, AdvanceState
 * asks the server to move on, and the next state update picks the next sequence.
 */
#include <algorithm>

#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/records/RecordConverters.h"
#include "data/sound/SoundOptions.h"
#include "features/chat/input/ConfirmTimeRestrictionInputField.h"
#include "features/quest/field/QuestProgressInformationView.h"
#include "features/quest/progress/QuestPresenter.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlock.h"
#include "ui/framework/windows/DialogWindow.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/sequencers/GuildCoinBagSequencer.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/RewardInvokeSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/TicketBagSequencer.h"
#include "world/mediators/quests/QuestEffectMediator.h"
#include "world/mediators/quests/QuestInformationMediator.h"
#include "world/mediators/quests/QuestInprogressMediator.h"
#include "world/mediators/quests/QuestProgressMediator.h"
#include "world/mediators/quests/QuestReceptionMediator.h"
#include "world/player/AwaitedAnswer.h"

namespace World {

namespace {

using namespace Tovanel::Events;
using Data::MasterIdUtility::MasterIdToString, Foundation::EventBus::Post;
using Tovanel::Sound::SetFieldVolume;
using Tovanel::UI::BusyIfSlow, Tovanel::UI::ProcessingScreen, Tovanel::UI::TouchBlock, Tovanel::UI::Waiting;
using Types::QuestKind, Types::QuestState;
using Stage = QuestProgressStep;
using Outcome = QuestCompletedEvent::QuestResult;
using QuestRow = Data::QuestTable::Quest;
using Held = Ref<QuestInProgressNode>;
using AcceptanceResource = std::optional<Types::QuestAcceptanceResource>;

// Real seconds. The reward may be told after the success; the result does not wait for it for ever.
constexpr double RewardWait = 10;
// Handed to the AwaitedAnswer in AdvanceState, whose fallback treats silence as a refusal with
// code -1.
constexpr double LongestAnswer = 30;

// {0}, {1} stand for master ids.
template <class... Id>
void Complain(const char* text, Id... ids) {
    // The pack turns each id into text in order, so Complain(text, 100, 205) fills {0} with 100
    // and {1} with 205.
    Log::Error(Format(text, MasterIdToString(ids)...));
}

// Coins, tickets and experience materials are tested beside AnyReward, so a set with a single
// ticket already counts. ShowReward uses this to leave out the reward window of a skit that gave
// nothing.
bool HoldsAnything(const Types::ObtainedItemSet& set) {
    return Data::AnyReward(set) || set.ObtainedGuildCoin || !set.ObtainedTickets.empty() ||
           !set.ObtainedExperienceMaterials.empty();
}

// Joins the server's progress with the master rows. An event without a row is logged and left out,
// so the result can be shorter than the input, and Hold carries on with the rest.
std::vector<QuestEventData> EventsOf(const Types::AcceptingQuest& accepting) {
    std::vector<QuestEventData> events;
    for (const Types::QuestEventProgress& entry : accepting.QuestEventProgresses) {
        const int32_t id = int32_t(entry.MasterQuestEventId);
        if (const auto* row = Data::Master().ExcelQuestEventTable->Find(id)) {
            // With a progress of 2 and a row that needs 5, the entry ends in 2, 5.
            events.push_back(
                {id, row->TriggerKind, int32_t(entry.Progress), int32_t(row->NecessaryProgress)});
        } else {
            Complain("クエストイベントデータ<{0}>が見つからないため、クエスト受諾処理に失敗しました。", id);
        }
    }
    return events;
}

// The quest as it stood when the server spoke: a sequence may get its turn much later.
struct Moment {
    // Needs a node that has been through SetupAcceptedQuest, since QuestData is dereferenced here.
    // Members are initialised in the order of their declaration, so Row has to stay declared
    // before Played, which falls back to it.
    explicit Moment(QuestInProgressNode& node)
        : Node(node),
          Row(*node.AcceptedQuest->QuestData),
          Played(node.AcceptedQuest->LottedQuesData ? *node.AcceptedQuest->LottedQuesData : Row),
          LottedId(node.AcceptedQuest->AcceptedLottedQuestId),
          State(node.QuestState->CurrentState) {}

    // These three choose which id a step carries. If quest 100 drew quest 205, Accepted gives 100,
    // Effective gives 205, and Both gives 100 with 205 beside it. Without a draw Effective gives
    // 100 as well.
    QuestProgressInfo Accepted() const { return {State, Row.ID, 0}; }
    QuestProgressInfo Effective() const { return {State, Played.ID, 0}; }
    QuestProgressInfo Both() const { return {State, Row.ID, LottedId}; }

    // Allowing it also ends the time in which the result counts as untold, which began when the
    // succeed or fail notification came in. Forbidding it leaves UntoldResult as it is.
    void AllowReaccept(bool isAllowed) const {
        if (!Node) return;
        Node->QuestState->AbleToReacceptQuest = isAllowed;
        if (isAllowed) Node->QuestState->UntoldResult.reset();
    }
    void Perform(QuestPerformanceState state) const {
        if (Node) Node->QuestPerformance->SetQuestPerformanceState(state);
    }

    // Has to be tested again after each wait, because the quest may have ended meanwhile.
    Held Node;
    // A reference and not a copy, like Played: the rows must outlive each sequence that carries a
    // Moment, even one whose node is gone.
    const QuestRow& Row;
    // The one that was drawn for it, else the same.
    const QuestRow& Played;
    int32_t LottedId;
    QuestState State;
};

// The one quest that the character is on. The server decides its states; this turns each into what the player
// sees, tells the other engines, and speaks for the menus.
class QuestProgressEngine
    : public QuestPresenter,
      public Steps<QuestProgressInfo, TutorialQuestAcceptInfo, QuestBoardCloseInfo, TeleportInformation> {
    using Self = QuestProgressEngine;

  public:
    using QuestPresenter::QuestPresenter;

    // Server notifications are added with +=, whereas each request from the reception and the
    // menus gets its one handler by assignment.
    void RegisterMediators() override {
        _server.NotifyAcceptingQuest += Bind<&Self::OnReceiveAcceptingQuestNotify>(this);
        _server.NotifyQuestStateUpdate += Bind<&Self::OnReceiveQuestStateUpdateNotify>(this);
        _server.NotifyQuestEventProgress += Bind<&Self::OnReceiveQuestEventProgressNotify>(this);
        _server.NotifyQuestSucceed += Bind<&Self::OnReceiveQuestSucceedNotify>(this);
        _server.NotifyQuestFailed += Bind<&Self::OnReceiveQuestFailNotify>(this);
        _server.NotifyQuestEndNotification += Bind<&Self::OnReceiveQuestEndNotify>(this);
        // The reward comes apart from the success, before or after it. It is only stored here;
        // DoQuestSucceed waits for it and ShowReward reads it.
        _server.NotifyQuestRewardObtainItem +=
            [this](const Types::ObtainedItemSet& set) { _cacheObtainedItemSet = set; };
        // Stored until ShowReward takes it. Nothing waits for this list, so one that comes after
        // the reward window has been queued is not in that window.
        _server.NotifyQuestRewardAvatarPassiveResult +=
            [this](const std::vector<Types::DisplayAvatarPassive>& list) {
                _displayAvatarPassiveList = list;
            };

        _reception.RequestAcceptQuest = Bind<&Self::OnReceiveAcceptQuestRequest>(this);
        _reception.RequestReacceptQuest = Bind<&Self::OnReceiveReacceptQuestRequest>(this);
        _reception.RequestRetireQuest = Bind<&Self::OnReceiveRetireQuestRequest>(this);
        _reception.RequestContinueQuest = Bind<&Self::OnReceiveContinueQuestRequest>(this);
        // The quest has already been accepted by then, so it goes straight into Hold and replaces
        // the one that is held. The result is not needed, as Hold logs a missing row itself.
        _reception.NotifyFriendWarpAcceptQuest = [this](const Types::AcceptingQuest& quest) { Hold(quest); };

        _menus.RequestAdvanceQuestState = Bind<&Self::OnReceiveAdvanceQuestStateRequest>(this);
        // Answers at once, and calls exactly one of the two callbacks.
        _menus.RequestQuestTimeLimit = [this](QuestTimeLimitResponse success, FailedResponse failed) {
            if (_quest) {
                success(_quest->AcceptedQuest->TimeLimitData);
            } else {
                failed(-1);
            }
        };
        using Accepted = IAcceptedQuestComponent;
        _menus.TryGetAcceptedQuestMasterId = [this] { return TryGet(&Accepted::AcceptedMasterQuestId); };
        _menus.TryGetAcceptedLottedMasterId = [this] { return TryGet(&Accepted::AcceptedLottedQuestId); };
        _menus.TryGetContinueCount = [this] { return TryGet(&Accepted::QuestContinueCount); };
        // Rests on the order in which QuestState is declared: a state that sorts after Play is no
        // longer in play. SetState relies on that order too.
        _menus.IsAcceptedQuestInPlay = [this] {
            return _quest && _quest->QuestState->CurrentState <= QuestState::Play;
        };
        _menus.TryGetAcceptedQuestEventProgress = [this](int32_t eventId) {
            return _quest ? _quest->AcceptedQuest->TryGetEventProgress(eventId) : std::nullopt;
        };
        _menus.TryGetCurrentAreaId = [this] { return _currentAreaId; };
        // Reading empties it, so a second call gets nothing until another quest is picked up where
        // it waits for the player.
        _menus.TryGetAccepting = [this] { return std::exchange(_accepting, std::nullopt); };
    }

    // This engine raises none of the finished steps itself; they tell it that a skit is over or
    // that an end is wanted, and each of them asks the server for the next state. Without a held
    // quest there is nothing to advance, and the step is dropped.
    void Step(QuestProgressInfo&, int condition) override {
        if (!_quest) return;
        if (condition == Stage::PlaySuccessSkitFinished || condition == Stage::PlayFirstSkitFinished ||
            condition == Stage::PlayQuestSkitFinished || condition == Stage::RequestEnd)
            AdvanceState();
        // The field is silent from a quest's start until its story has been told.
        if (condition == Stage::Start) SetFieldVolume(0);
        // Two steps bring the sound back, because a quest without a first skit does not pass
        // PlayFirstSkitFinished and would otherwise stay silent until Play.
        if (condition == Stage::PlayFirstSkitFinished || condition == Stage::Play) SetFieldVolume(1);
    }

    // Runs as a task of its own because it may have to wait for an older quest to end.
    void Step(TutorialQuestAcceptInfo& info, int) override { StartTask(AcceptTutorialQuest(info)); }

    void Step(QuestBoardCloseInfo& info, int) override {
        _menus.NotifyCloseQuestBoard.Raise(info.AcceptedQuest);
    }

    // The area changes only with the completed teleport, so menus that ask on the way still get
    // the former one.
    void Step(TeleportInformation& info, int condition) override {
        if (condition == TeleportStep::TeleportCompleted) _currentAreaId = info.NextMasterAreaId;
        if (condition == TeleportStep::LoadAreaCompleted) _menus.NotifyQuestLoadAreaComplete.Raise();
    }

  private:
    // Needs a held quest; callers test _quest first.
    int32_t HeldId() const { return _quest->AcceptedQuest->AcceptedMasterQuestId; }
    std::optional<int32_t> TryGet(int32_t IAcceptedQuestComponent::* field) const {
        return _quest ? std::optional((*_quest->AcceptedQuest).*field) : std::nullopt;
    }
    void Raise(int step, QuestProgressInfo info) { _questProgressSequencer.Next(this, info, step); }

    // In the place of the one that is held. False where its rows are missing.
    bool Hold(const Types::AcceptingQuest& accepting) {
        // Both rows are looked up before anything changes, so a failed Hold leaves the present
        // quest as it was. A lotted id below 1 means that nothing was drawn, and then a missing
        // lotted row is no error.
        const int32_t id = int32_t(accepting.MasterQuestId);
        const int32_t lottedId = int32_t(accepting.LottedMasterQuestId.value_or(0));
        const QuestRow* const row = Data::Master().QuestTable->Find(id);
        const QuestRow* const lotted = lottedId >= 1 ? Data::Master().QuestTable->Find(lottedId) : nullptr;
        if (!row || (lottedId >= 1 && !lotted)) {
            // Names the id that is really missing: the lotted one if the accepted row was found,
            // else the accepted one.
            Complain("クエストデータ<{0}>が見つからないため、クエスト受諾処理に失敗しました。",
                     row ? lottedId : id);
            return false;
        }
        // The server may still tell the end of the replaced quest. Its id is kept so that
        // OnReceiveQuestEndNotify can swallow that notice, and it has to be read before EndQuest
        // removes the node.
        if (_quest) {
            _dueEnd = HeldId();
            EndQuest();
        }
        // What has been won before is none of its reward.
        _cacheObtainedItemSet.reset();
        _displayAvatarPassiveList.clear();
        _quest = _questProgressFactory.Build(id);
        // Must come before SetState and before any Moment is made, since a Moment reads the rows
        // that are set here.
        _quest->AcceptedQuest->SetupAcceptedQuest(
            *row, lotted, {double(row->TimeLimitSecond), accepting.StartAt, accepting.EndAt},
            std::optional<int32_t>(accepting.ContinueCountLimit), int32_t(accepting.ContinueCount),
            accepting.ContinueResources, EventsOf(accepting));
        SetState(accepting.State);
        return true;
    }

    // A quest that is picked up in ReAcceptWaiting can be taken again at once this way. In the
    // result sequences AllowReaccept closes and opens the same flag around what is shown.
    void SetState(QuestState state) {
        _quest->QuestState->AbleToReacceptQuest = state >= QuestState::ReAcceptWaiting;
        _quest->QuestState->SetCurrentState(state);
    }

    // The snapshot comes first and the removal last, so that the ids are at hand for each signal
    // in between and listeners are told while the entity may still exist. The node is tested again
    // because the signals run before its removal.
    void EndQuest() {
        const Moment quest(*_quest);
        // Takes the waiting sign away if the quest ends between a success at the board and its
        // result.
        _atBoard.reset();
        _isSetupAccepting = false;
        _menus.NotifyQuestEnd.RaiseSafely();
        Raise(Stage::End, quest.Both());
        Post(QuestEndEvent{quest.Played.ID});
        Post(QuestDialogCloseEvent{});
        if (quest.Node) quest.Node->RemoveEntity();
    }

    // Refused here, without asking the server, while another quest is held. Taking the next quest
    // in place of the held one is the work of the reaccept request.
    void OnReceiveAcceptQuestRequest(int32_t masterQuestId, const AcceptanceResource& resource,
                                     SuccessResponse success, FailedResponse fail) {
        if (_quest) {
            Complain("クエスト受諾中にクエスト<{0}>を受諾しようとしています。", masterQuestId);
            return fail(-1);
        }
        _server.RequestQuestAccept(masterQuestId, resource, OnAccepted(success, fail),
                                   Logged("クエスト<{0}>の受諾に失敗しました。", masterQuestId, fail));
    }

    // One that was lost is ended first, and so is the way into the town.
    Routine<> AcceptTutorialQuest(TutorialQuestAcceptInfo info) {
        // A success needs no handler of its own, because the wait below watches for the quest to
        // be gone.
        if (_quest)
            _server.RequestQuestAdvanceState(HeldId(), _quest->QuestState->CurrentState, {},
                                             [failed = info.FailedResponse](int64_t) { failed(); });
        // Has to be over before the request, which is refused while a quest is held.
        co_await Until([this] { return !_quest && !IsTeleporting(nodesDB); });
        OnReceiveAcceptQuestRequest(info.MasterQuestId, {}, info.SuccessResponse,
                                    [failed = info.FailedResponse](int64_t) { failed(); });
    }

    // The held id and the wanted id may differ: holding 100 and asking for 101 sends both, and the
    // answer makes Hold end 100 and note it in _dueEnd. A refusal made here goes through the same
    // logging as one from the server.
    void OnReceiveReacceptQuestRequest(int32_t masterQuestId, const AcceptanceResource& resource,
                                       SuccessResponse success, FailedResponse fail) {
        const FailedResponse failed = Logged("クエスト<{0}>の再受諾に失敗しました。", masterQuestId, fail);
        if (!_quest || !_quest->QuestState->AbleToReacceptQuest) return failed(-1);
        _server.RequestQuestReaccept(HeldId(), masterQuestId, resource, OnAccepted(success, fail), failed);
    }

    // Shared by accepting and reaccepting. The quest is taken up first, then the bag learns what
    // was paid, and the caller is told last, so that success finds the quest held. The payment is
    // passed on even if Hold fails, as the server reports it as taken. WhileAlive guards the
    // captured engine against a late answer.
    AcceptQuestResponse OnAccepted(SuccessResponse success, FailedResponse fail) {
        using Paid = std::optional<Types::QuestAcceptanceResourceResult>;
        return WhileAlive(*this, [=, this](const Types::AcceptingQuest& accepting, const Paid& paid) {
            const bool isHeld = Hold(accepting);
            using enum Types::QuestAcceptanceResourceKind;
            const auto kind = paid ? paid->QuestAcceptanceResourceKind : None;
            if (kind == Ticket) {
                // The first slot is for what acceptance cost; continuing fills the second.
                _ticketBagSequencer.Next(this, TicketBagUpdateInformation{paid, {}, {}},
                                         TicketBagStep::QuestAcceptanceResourceResultUpdate);
            } else if (kind == GuildCoin) {
                _guildCoinBagSequencer.Next(this, GuildCoinBagUpdateInformation{paid, {}, {}, {}},
                                            GuildCoinBagStep::QuestAcceptanceResourceResultUpdate);
            }
            if (isHeld) {
                success();
            } else {
                fail(-1);
            }
        });
    }

    // Binds the id when the request is made, so a late failure names the quest that was asked for
    // and not the one held by then.
    static FailedResponse Logged(const char* text, int32_t masterQuestId, FailedResponse fail) {
        return [=](int64_t error) {
            Complain(text, masterQuestId);
            fail(error);
        };
    }

    // Success changes nothing here: the quest stays held until the server tells its end or another
    // one takes its place.
    void OnReceiveRetireQuestRequest(SuccessResponse success, FailedResponse fail) {
        if (!_quest) {
            Log::Error("クエストを受諾していないのにリタイアしようとしています。");
            return fail(-1);
        }
        _server.RequestQuestRetire(HeldId(), success, [fail, id = HeldId()](int64_t error) {
            Log::Error(Format("クエスト<{0}>のリタイアに失敗しました。", id));
            fail(error);
        });
    }

    void OnReceiveContinueQuestRequest(ContinueResponse success, FailedResponse fail) {
        if (!_quest) {
            Log::Error("クエストを受諾していないのにコンティニューしようとしています。");
            return fail(-1);
        }
        using Paid = std::optional<Types::QuestContinueResourceResult>;
        // Keeps the quest that was held when the request was made, so a late answer cannot put its
        // count on a successor. It is tested after success has run, since the caller may have
        // changed things by then.
        const auto continued = [this, success, quest = _quest](int32_t continueCount, const Paid& paid) {
            success(paid);
            if (quest) quest->AcceptedQuest->UpdateContinue(continueCount);
            using enum Types::QuestContinueResourceKind;
            const auto kind = paid ? paid->QuestContinueResourceKind : None;
            if (kind == Ticket) {
                _ticketBagSequencer.Next(this, TicketBagUpdateInformation{{}, paid, {}},
                                         TicketBagStep::QuestContinueResourceResultUpdate);
            } else if (kind == GuildCoin) {
                _guildCoinBagSequencer.Next(this, GuildCoinBagUpdateInformation{{}, paid, {}, {}},
                                            GuildCoinBagStep::QuestContinueResourceResultUpdate);
            }
        };
        _server.RequestQuestContinue(_quest->AcceptedQuest->QuestContinueResourcesIds,
                                     WhileAlive(*this, continued), fail);
    }

    // The third callback is for the case in which nothing was sent, so a caller can tell it from a
    // refusal by the server. Unlike AdvanceState, this neither shows a waiting sign nor leads to
    // the error scene.
    void OnReceiveAdvanceQuestStateRequest(SuccessResponse success, FailedResponse failed,
                                           LogicFailedResponse beforeRequestFailed) {
        if (!_quest) {
            Log::Error("受諾中のクエストがないのにクエスト状態を進めようとしています。");
            return beforeRequestFailed();
        }
        _server.RequestQuestAdvanceState(HeldId(), _quest->QuestState->CurrentState, success,
                                         Logged("受諾中のクエスト<{0}>のクエスト状態の遷移に失敗しました。",
                                                _quest->AcceptedQuest->GetAcceptedMasterQuestId(), failed));
    }

    // Needs a held quest, which Step has tested. If nobody serves the request it returns before
    // the waiting sign is set, as no answer would take that away.
    void AdvanceState() {
        if (!_server.RequestQuestAdvanceState) return;
        // Set before the request goes out, so that an answer which comes at once finds it and
        // clears it.
        _advancing.emplace();
        const FailedResponse refused =
            Logged("受諾しているクエスト<{0}>を状態を進める処理に失敗しました。", HeldId(),
                   WhileAlive(*this, [this, quest = Moment(*_quest)](int64_t) {
                       // The error scene opens only if the quest still stands in the state it was
                       // asked to leave. If it was asked in FirstSkit and an update to Play has
                       // come since, a late refusal merely clears the sign.
                       _advancing.reset();
                       // No button leads on or out then, but a new login takes the quest up again.
                       if (quest.Node && quest.Node->QuestState->CurrentState == quest.State)
                           App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
                   }));
        // Success and refusal are wrapped by the same answer, which also holds the refusal for a
        // server that stays silent for LongestAnswer.
        const AwaitedAnswer answer(*this, true, [refused] { refused(-1); }, LongestAnswer);
        _server.RequestQuestAdvanceState(HeldId(), _quest->QuestState->CurrentState,
                                         answer.Once(SuccessResponse([this] { _advancing.reset(); })),
                                         answer.Once(refused));
    }

    // The character was on it already: it goes on from where it stands, without the effects.
    void OnReceiveAcceptingQuestNotify(const Types::AcceptingQuest& accepting) {
        // Unlike an answer to the player's own request, this notice does not replace a held quest.
        if (_quest) return Log::Error("受託中のクエストがあるのに、またクエストを受託しようとしています。");
        if (accepting.State == QuestState::End || !Hold(accepting)) return;
        const Moment quest(*_quest);
        const QuestKind kind = quest.Played.QuestKind;
        switch (quest.State) {
            case QuestState::Startup:
                // Nothing can be shown yet. The next state update decides whether the menus are to
                // take the quest up.
                _isSetupAccepting = true;
                return;
            case QuestState::Start:
                return NotifyStart(quest);
            case QuestState::FirstSkit:
                // Start is raised even for a quest that is picked up midway, so that listeners
                // know of it before its skit is called for.
                NotifyStart(quest);
                Raise(kind == QuestKind::Skit ? Stage::PlayQuestSkit : Stage::PlayFirstSkit, quest.Both());
                _accepting = true;
                return;
            case QuestState::Play:
                return NotifyPlay(quest);
            case QuestState::SuccessSkit:
                NotifyStart(quest);
                if (kind == QuestKind::Quest) Raise(Stage::PlaySuccessSkit, quest.Accepted());
                return;
            case QuestState::ReAcceptWaiting:
                // The result belongs to the past here, so neither effect nor reward is shown; only
                // the last step is told.
                NotifyCompleted(quest, Stage::Succeed, Outcome::Succeed);
                _accepting = true;
                return;
            case QuestState::EndWaiting:
                return NotifyCompleted(quest, Stage::Failed, Outcome::Failed);
            default:
                return;
        }
    }

    void OnReceiveQuestStateUpdateNotify(int32_t masterQuestId, QuestState state) {
        if (!_quest) {
            return Complain(
                "クエストを受諾していないのにクエスト<{0}> のクエスト状態を更新しようとしています。",
                masterQuestId);
        }
        if (masterQuestId != HeldId()) {
            return Complain("受諾中のクエスト<{0}>と状態更新をするクエスト<{1}>が一致していません。",
                            HeldId(), masterQuestId);
        }
        // The exchange clears the flag with the first update, whatever its state. From Startup
        // straight to FirstSkit, _accepting is set; from Startup to Start, the flag is spent and a
        // later FirstSkit does not set it.
        const bool isWaiting = state == QuestState::ReAcceptWaiting || state == QuestState::FirstSkit;
        if (std::exchange(_isSetupAccepting, false) && isWaiting) _accepting = true;
        // Nobody tells the end of the former quest once this one is being played.
        if (state >= QuestState::Play) _dueEnd.reset();
        // Comes before the sequences are made, so that their Moment carries the new state.
        SetState(state);

        // A state that is not listed is only stored. The succeeded and failed results have their
        // own notifications.
        static constexpr std::pair<QuestState, Routine<> (Self::*)(Moment)> Sequences[] = {
            {QuestState::Start, &Self::DoQuestStart},     {QuestState::FirstSkit, &Self::DoFirstSkit},
            {QuestState::Play, &Self::DoQuestPlay},       {QuestState::SuccessSkit, &Self::DoSuccessSkit},
            {QuestState::Success, &Self::DoQuestSuccess},
        };
        for (const auto& [of, sequence] : Sequences) {
            // The Moment is passed by value on purpose: the coroutine keeps it in its frame and
            // outlives this call.
            if (of == state && _quest) Run((this->*sequence)(Moment(*_quest)));
        }
    }

    void OnReceiveQuestSucceedNotify(int32_t, const QuestSucceedResult& result) {
        if (!_quest) return;
        // Marked at once although the sequence may wait long for its turn; AllowReaccept(true)
        // clears it when the result has been told.
        _quest->QuestState->UntoldResult = QuestState::Success;
        Run(DoQuestSucceed(Moment(*_quest), result));
    }

    void OnReceiveQuestFailNotify(int32_t) {
        if (!_quest) return;
        _quest->QuestState->UntoldResult = QuestState::Failure;
        Run(DoQuestFailure(Moment(*_quest)));
    }

    // The replaced quest comes first. If 100 was replaced by 100 again, the first end notice for
    // 100 only clears _dueEnd and the second one ends the quest.
    void OnReceiveQuestEndNotify(int32_t masterQuestId) {
        if (_dueEnd == masterQuestId) return _dueEnd.reset();
        if (!_quest)
            return Complain("クエストを受諾していないのにクエスト<{0}>の終了が通知されています。",
                            masterQuestId);
        if (masterQuestId == HeldId()) EndQuest();
    }

    void OnReceiveQuestEventProgressNotify(int32_t masterQuestId,
                                           const std::vector<Types::QuestEventProgress>& progresses) {
        if (!_quest) {
            return Complain("クエストを受諾していないのにクエスト<{0}>のイベントの進捗が通知されています。",
                            masterQuestId);
        }
        const Moment quest(*_quest);
        // The notice must name the accepted quest, yet the conditions below are read from the
        // played one, so a drawn quest brings its own.
        if (masterQuestId != quest.Row.ID) {
            return Complain("受諾しているクエスト<{0}>とイベント通知されたクエスト<{1}>のIDが違います。",
                            quest.Played.ID, masterQuestId);
        }
        for (const Types::QuestEventProgress& entry : progresses) {
            const int32_t id = int32_t(entry.MasterQuestEventId);
            // The counts become plain yes or no, so an id listed twice is still one yes. The two
            // are equal when the event is in both lists or in neither, and then the rest of the
            // notice is dropped, though entries before it stay applied. A missing row further down
            // skips just that entry.
            const bool wins = std::ranges::count(quest.Played.SuccessQuestEventIds, id);
            const bool loses = std::ranges::count(quest.Played.FailureQuestEventIds, id);
            if (wins == loses) {
                return Complain(
                    wins ? "クエスト<{0}>に成功条件と失敗条件に同様のクエスト条件が存在しています。"
                           "QuestEvent.xlsxを確認してください。"
                         : "クエスト<{0}>に成功条件と失敗条件にクエストイベントが存在していません。"
                           "QuestEvent.xlsxを確認してください。",
                    quest.Played.ID);
            }
            if (!Data::Master().ExcelQuestEventTable->Contains(id)) {
                Complain("クエストイベントデータ<{0}>が見つかりません。QuestEvent.xlsxを確認してください。",
                         id);
                continue;
            }
            _quest->AcceptedQuest->UpdateProgress(id, int32_t(entry.Progress));
            // Posts what the component holds after the update, or 0 if it has no such event, so
            // listeners see the same number as the menus.
            const int32_t progress = _quest->AcceptedQuest->TryGetEventProgress(id).value_or(0);
            Post(QuestProgressUpdateEvent{id, progress});
        }
    }

    // Needs a held quest, because the way to run is chosen by its kind.
    void Run(Routine<> sequence) {
        ExecuteQuestAction(_quest->AcceptedQuest->GetQuestKind(), IfStillHeld(_quest, std::move(sequence)));
    }
    // The test belongs to the moment when the turn comes: a sequence whose quest ended in the
    // queue is dropped unstarted. This counts on a Routine not running before it is awaited.
    static Routine<> IfStillHeld(Held quest, Routine<> sequence) {
        if (quest) co_await std::move(sequence);
    }

    void NotifyStart(const Moment& quest) {
        _menus.NotifyQuestStart.RaiseSafely(quest.Played.ID);
        Raise(Stage::Start, quest.Effective());
        Post(QuestStartEvent{quest.Played.ID});
    }

    // The step needs only the snapshot, but the event carries the live progress, which only the
    // node has.
    void NotifyPlay(const Moment& quest) {
        Raise(Stage::Play, quest.Both());
        if (!quest.Node) return;
        Post(QuestPlayEvent{quest.Row.ID, quest.LottedId, quest.Node->AcceptedQuest->GetQuestEvents()});
    }

    void NotifyCompleted(const Moment& quest, int step, Outcome outcome) {
        Raise(step, quest.Accepted());
        PostCompleted(quest, outcome);
    }
    // Apart from NotifyCompleted because DoSuccessSkit posts the event without raising a step of
    // the same outcome.
    static void PostCompleted(const Moment& quest, Outcome outcome) {
        QuestCompletedEvent completed{quest.Row.ID, outcome};
        Post(completed);
        if (completed.IsQuestEnd()) Post(QuestDialogCloseEvent{});
    }

    // Hands out a callback and waits for it. With no listener nobody would reply, so the wait is
    // given up then; otherwise the queue behind this sequence would stand still.
    Routine<> DoShowQuestEffect(int step, int32_t masterQuestId) {
        Reply<> completed;
        _effects.NotifyShowQuestEffect.Raise(step, masterQuestId, completed.Callback());
        co_await std::move(completed).Unless([this] { return _effects.NotifyShowQuestEffect.Empty(); });
    }

    // With a first skit the fade is left out here. The node is tested afterwards because the quest
    // may end during the fade.
    Routine<> DoQuestStart(Moment quest) {
        Raise(Stage::PreStart, quest.Effective());
        if (quest.Played.FirstSkitId <= 0) co_await Tovanel::UI::UIManagerUtility::DoFadeIn(FadeInDuration);
        if (quest.Node) NotifyStart(quest);
    }

    // A skit quest plays its SkitId, any other its FirstSkitId. A Quest with FirstSkitId 12 raises
    // PlayFirstSkit; with 0 it raises nothing.
    Routine<> DoFirstSkit(Moment quest) {
        const bool isSkit = quest.Played.QuestKind == QuestKind::Skit;
        if ((isSkit ? quest.Played.SkitId : quest.Played.FirstSkitId) > 0)
            Raise(isSkit ? Stage::PlayQuestSkit : Stage::PlayFirstSkit, quest.Both());
        co_return;
    }

    // Only the kinds Quest and Search have a start effect; the others go straight to NotifyPlay.
    // The performance state is set back as soon as the effect is over, before the node is tested.
    Routine<> DoQuestPlay(Moment quest) {
        const QuestKind kind = quest.Played.QuestKind;
        if (kind == QuestKind::Quest || kind == QuestKind::Search) {
            quest.Perform(QuestPerformanceState::StartEffect);
            if (kind == QuestKind::Quest) co_await Tovanel::UI::UIManagerUtility::DoFadeIn(0);
            co_await DoShowQuestEffect(Stage::Start, quest.Played.ID);
            quest.Perform(QuestPerformanceState::None);
            // A quest that ended during the effect must not be announced as being played.
            if (!quest.Node) co_return;
            if (kind == QuestKind::Quest) Raise(Stage::ShowQuestClearCondition, quest.Accepted());
        }
        NotifyPlay(quest);
    }

    // Over the field. Dialogs, the quest's own window and its call for help close with the quest.
    static bool HasPlayersWindow() {
        using namespace Tovanel::UI;
        // Without a manager or this root no window can be open, so the answer is no and nobody is
        // kept waiting.
        const UIManager* const manager = UIManager::Get();
        if (!manager || !manager->HasUIRootInstance("ContentsPopup")) return false;
        return std::ranges::any_of(
            manager->GetUIRoot("ContentsPopup")->ChildrenRoot().Children(), [](const SceneObject* child) {
                const UIParent* const window = child->Get<UIParent>();
                return window && !child->Get<DialogWindow>() && !window->FindUIBehaviour<ICallForHelp>() &&
                       !window->Root()->FindUIBehaviour<QuestProgressInformationView>();
            });
    }

    // A quest may end by what others do. Whoever has a window open meanwhile closes it first, and misses
    // nothing.
    static Routine<> WaitForTheReader(QuestKind kind) {
        // The kinds that end at the board may do so with the board still open, so they must not
        // wait for windows to close.
        if (!AbleToCompleteInQuestBoard(kind)) co_await Until([] { return !HasPlayersWindow(); });
    }

    Routine<> DoSuccessSkit(Moment quest) {
        co_await WaitForTheReader(quest.Played.QuestKind);
        // An update to ReAcceptWaiting may have come during the wait and opened this through
        // SetState. Taking another quest now would replace this one in the middle of its result.
        quest.AllowReaccept(false);
        Raise(Stage::PreQuestClear, quest.Effective());
        // Its windows would hide the effect, and outlast the story.
        PostCompleted(quest, Outcome::Success);
        // With a success skit the effect is shown here and left out in DoQuestSuccess; for a Quest
        // with SuccessSkitId 0 it is the other way round.
        if (quest.Played.SuccessSkitId > 0) co_await DoShowQuestEffect(Stage::Success, quest.Played.ID);
        if (quest.Node && quest.Played.QuestKind == QuestKind::Quest)
            Raise(Stage::PlaySuccessSkit, quest.Effective());
    }

    Routine<> DoQuestSuccess(Moment quest) {
        co_await WaitForTheReader(quest.Played.QuestKind);
        quest.AllowReaccept(false);
        NotifyCompleted(quest, Stage::Success, Outcome::Success);
        const QuestKind kind = quest.Played.QuestKind;
        // Covers the time until the succeed notification; DoQuestSucceed clears it, or EndQuest if
        // the quest ends first.
        if (AbleToCompleteInQuestBoard(kind)) _atBoard.emplace();
        // One with a story has shown it before that.
        if ((kind == QuestKind::Quest || kind == QuestKind::Search) && quest.Played.SuccessSkitId <= 0)
            co_await DoShowQuestEffect(Stage::Success, quest.Row.ID);
    }

    Routine<> DoQuestSucceed(Moment quest, QuestSucceedResult result) {
        co_await WaitForTheReader(quest.Played.QuestKind);
        if (quest.Played.QuestKind == QuestKind::Skit && quest.Row.SuccessSkitId <= 0) {
            // It is no slow answer. A symbol that turns already stays until the map has changed.
            const ProcessingScreen* const screen = ProcessingScreen::Get();
            if (_atBoard && !(screen && screen->IsShowing())) _atBoard->Slow.Hide();
            co_await DoShowQuestEffect(Stage::Success, quest.Row.ID);
        }
        // The new block stands before _atBoard is let go, so there is no gap between the two.
        std::optional<TouchBlock> block(std::in_place);
        BusyIfSlow slow;
        _atBoard.reset();

        Raise(Stage::Result, quest.Accepted());
        // Empty if no answer comes in time, and the result goes on without the records.
        const auto records =
            co_await Ask(_information.RequestQuestRecords, quest.Row.QuestGroupId).Within(AnswerSeconds);
        _menus.NotifyQuestResultStart.RaiseSafely();
        // Without records it cannot be told whether a reward is due, so it is waited for as if it
        // were. With records that promise none, the wait is left out.
        if (!records || IsRewardDue(quest.Row.ID, *records))
            co_await HappensInTime([this] { return _cacheObtainedItemSet.has_value(); }, RewardWait);
        // The player has to be able to touch the reward window, so the block is lifted for it. It
        // is set again afterwards and lasts until this sequence ends.
        slow.Hide();
        block.reset();
        co_await ShowReward(quest, result);
        block.emplace();
        // Emptied once shown, so that a later result cannot take it for its own.
        _cacheObtainedItemSet.reset();
        _menus.NotifyQuestResultEnd.RaiseSafely(records ? *records : std::vector<QuestRecord>());

        // The last step is told before reaccepting opens, so listeners know of the end before
        // another quest can take its place.
        if (quest.Node) NotifyCompleted(quest, Stage::Succeed, Outcome::Succeed);
        quest.AllowReaccept(true);
    }

    // The reward depends on how often the quest was cleared: a record with a ClearCount of 3 looks
    // up the reward for 3, and a quest without a record looks it up for 0.
    static bool IsRewardDue(int32_t masterQuestId, const std::vector<QuestRecord>& records) {
        const QuestRecord* record = FirstWith(records, &QuestRecord::MasterQuestId, masterQuestId);
        return Data::Master().QuestRewardTable->TryFindQuestClearReward(masterQuestId,
                                                                        record ? record->ClearCount : 0);
    }

    Routine<> ShowReward(Moment quest, QuestSucceedResult result) {
        // If the reward did not come in time, an empty set stands in for it. The window then still
        // opens for all but skits, as it also carries the change in power and collection.
        Types::ObtainedItemSet reward = _cacheObtainedItemSet.value_or(Types::ObtainedItemSet());
        if (quest.Played.QuestKind == QuestKind::Skit && !HoldsAnything(reward)) co_return;
        Reply<> hidden;
        _rewardInvokeSequencer.Next(
            this, RewardShowInfo{std::move(reward), result.BeforeOverallPower, result.AfterOverallPower,
                                 result.BeforeCollectionStatus, result.AfterCollectionStatus, &quest.Played,
                                 quest.Row.QuestGroupId, hidden.Callback(),
                                 std::exchange(_displayAvatarPassiveList, {})});
        // Keeps DoQuestSucceed from telling the end while the reward is still on the screen.
        co_await hidden;
    }

    Routine<> DoQuestFailure(Moment quest) {
        co_await WaitForTheReader(quest.Played.QuestKind);
        quest.AllowReaccept(false);
        NotifyCompleted(quest, Stage::Failure, Outcome::Failure);
        co_await DoShowQuestEffect(Stage::Failure, quest.Row.ID);
        // The second half goes through Run as a new sequence instead of being awaited here, which
        // lets others in the queue go first. Run reads the held quest, hence the test.
        if (quest.Node) Run(DoQuestFailed(quest));
    }

    // The way out counts down: it comes in its own turn, and not behind what he has opened meanwhile.
    Routine<> DoQuestFailed(Moment quest) {
        co_await WaitForTheReader(quest.Played.QuestKind);
        if (quest.Node) NotifyCompleted(quest, Stage::Failed, Outcome::Failed);
        quest.AllowReaccept(true);
    }

    QuestProgressMediator& _server = Get<QuestProgressMediator>();
    QuestInformationMediator& _information = Get<QuestInformationMediator>();
    QuestInprogressMediator& _menus = Get<QuestInprogressMediator>();
    QuestReceptionMediator& _reception = Get<QuestReceptionMediator>();
    QuestEffectMediator& _effects = Get<QuestEffectMediator>();
    QuestInProgressFactory& _questProgressFactory = Get<QuestInProgressFactory>();
    QuestProgressSequencer& _questProgressSequencer = Get<QuestProgressSequencer>();
    RewardInvokeSequencer& _rewardInvokeSequencer = Get<RewardInvokeSequencer>();
    GuildCoinBagSequencer& _guildCoinBagSequencer = Get<GuildCoinBagSequencer>();
    TicketBagSequencer& _ticketBagSequencer = Get<TicketBagSequencer>();

    // Assigned only in Hold. After EndQuest the code relies on the reference turning false with
    // the removal of its entity.
    Held _quest;
    // A quest that another has replaced before the server told of its end.
    std::optional<int32_t> _dueEnd;
    // Empty means that the server has not told the reward yet; a set with nothing in it means that
    // it has.
    std::optional<Types::ObtainedItemSet> _cacheObtainedItemSet;
    std::vector<Types::DisplayAvatarPassive> _displayAvatarPassiveList;
    // Unknown until the first teleport has completed.
    std::optional<int32_t> _currentAreaId;
    // The quest was picked up where it waits for the player; the menus read this once.
    std::optional<bool> _accepting;
    // Set when a quest is picked up in Startup, and spent by the next state update or by the
    // quest's end.
    bool _isSetupAccepting = false;
    // While the server is asked for the next state; from a success at the board to its result.
    std::optional<Waiting> _advancing, _atBoard;
};

ENGINE(QuestProgressEngine);

}

}
