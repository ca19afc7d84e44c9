/*
 * Steps from the quest, movement, combat and skill sequencers become plain notices about the
 * player, and at most one tutorial stage at a time listens to them. The start of a quest picks the
 * stage by quest id, Update drives it, and the quest's success or failure drops it. A stage asks
 * back through the ITutorialProgressor getters, which read the node database afresh or the nodes
 * held here. After the first quest, progress is saved before the quest map opens; after the
 * second, it is saved before the quest is asked to end.
 */
#include "app/session/ProcessingScreen.h"
#include "app/session/SceneDirector.h"
#include "app/session/Town.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/story/MentionView.h"
#include "features/tutorial/lessons/TutorialProgress.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/framework/UIManager.h"
#include "world/ecs/components/PlayerCommands.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"
#include "world/ecs/sequencers/MentionInvokeSequencer.h"
#include "world/ecs/sequencers/PlayerActiveWeaponPanelSequencer.h"
#include "world/ecs/sequencers/PlayerSelectTargetSequencer.h"
#include "world/ecs/sequencers/QuestBoardSequencer.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/ecs/sequencers/UnitMoveSequencer.h"
#include "world/ecs/sequencers/UnitReviveSequencer.h"
#include "world/mediators/menus/MentionViewMediator.h"
#include "world/mediators/menus/TutorialProgressMediator.h"
#include "world/player/AwaitedAnswer.h"
#include "world/player/PlayerQueries.h"

namespace World {

namespace {

using App::AccountAgent, Tovanel::Events::TutorialCompleteEvent, Tovanel::UI::MentionView;
using Reached = Types::TutorialProgress;

// Dereferenced unchecked, so the master data has to be loaded before the first quest step or
// Update that asks for an id.
const Data::TutorialParameterTable& Parameter() { return *Data::Master().TutorialParameterTable; }

// Relies on the order of the enum values: a player at a later mark counts as having reached the
// earlier ones too.
bool HasReached(Reached progress) { return AccountAgent::Get().CurrentTutorialProgress() >= progress; }

// Leads a new player: it runs the stage that fits his quest, and tells it what he does.
class TutorialProgressEngine final
    : public Engine,
      public ITutorialProgressor,
      public Follows<MovableUnitNode, QuestInProgressNode, TeleportNode>,
      public Steps<QuestProgressInfo, UnitMoveInfo, PlayerSelectTargetCommand, StartExecuteWeaponSkillInfo,
                   PlayerUseWeaponSkillCommand, SkillActionFinishedInfo, PlayerDrawWeaponInfo,
                   SkirmishEventInfo, UnitDeadInfo, UnitReviveInfo> {
    using Self = TutorialProgressEngine;

  public:
    using Engine::Engine;

    // The scene's hooks are assigned, while the mention notice is added with +=, beside whatever
    // else listens to it.
    void RegisterMediators() override {
        _scene.RequestCheckInprogressQuest = Bind<&Self::OnReceiveCheckInprogressQuestRequest>(this);
        _scene.RequestAcceptFirstTutorialQuest = Bind<&Self::OnReceiveAcceptFirstTutorialQuestRequest>(this);
        // The old stage goes first. With a bare assignment the new stage would be built while the
        // old one still listened, and its cursors would stay on screen.
        _scene.RequestStartAssetDownloadTutorial = [this] {
            EndCurrentProgress();
            _currentProgress = MakeAssetDownloadStage(*this);
        };
        _scene.NotifyGameStartButtonClick = Bind<&Self::EndCurrentProgress>(this);
        // A dropped mention is passed on just like a finished one, so a stage that waits for the
        // end of its mention needs no second case.
        _mentions.NotifyMentionDropped += Bind<&Self::OnMentionFinished>(this);
        Foundation::EventBus::Subscribe<TutorialCompleteEvent>(Bind<&Self::OnTutorialCompleted>(this));
    }

    // The stage rests while a teleport node is held, but the search for the mention view and the
    // check of the quest map go on.
    void Update() override {
        if (!_mentionView) FindMentionView();
        // A copy, since a stage may bring about its own end.
        if (const auto stage = _currentProgress; stage && !_teleport) stage->Execute();
        // The menu need not show at once after the request, so the map would be asked for again on
        // the next frame. The pause prevents that: asked for at second 10, it is not asked for
        // again before second 13, and then only if it is still due.
        if (IsQuestMapDue() && Clock::RealTime() >= _nextOpening) {
            _nextOpening = Clock::RealTime() + LongestOpening;
            OpenQuestMap(Parameter().TutorialStage1MasterQuestId());
        }
    }

    // The binding is built anew to unsubscribe, so it has to name the same method and object as
    // the one in RegisterMediators.
    void Dispose() override {
        EndCurrentProgress();
        Foundation::EventBus::Unsubscribe<TutorialCompleteEvent>(Bind<&Self::OnTutorialCompleted>(this));
    }

    // Other movable units pass through here as well; without the check their steps would count as
    // the player's.
    void AddNode(MovableUnitNode& node) override {
        if (node.ID != PlayerId()) return;
        node.Keep(node.Transform->OnTransformChanged.Add([this] { NotifyPlayerPositionChanged.Raise(); }));
    }
    // No method here resets _quest or _teleport. An empty Ref is read as "no quest" or "no
    // teleport", so both depend on the Ref losing its node when that goes.
    void AddNode(QuestInProgressNode& node) override { _quest = node; }
    void AddNode(TeleportNode& node) override { _teleport = node; }

    // Success and Failure close the stage, while Succeed and Failed tell the scene of the result
    // and lead on to what comes after the quest.
    void Step(QuestProgressInfo& info, int condition) override {
        switch (condition) {
            case QuestProgressStep::Start:
                return StartNewProgress(info.MasterQuestId);
            // Play can arrive with no stage at hand, for instance when Start was never seen here,
            // so the stage is made now. It is tested again because a quest that is not one of the
            // two tutorial quests yields none.
            case QuestProgressStep::Play:
                if (!_currentProgress) StartNewProgress(info.MasterQuestId);
                if (_currentProgress) _currentProgress->OnQuestPlay();
                return;
            // The notice has to go out before the stage is dropped: the second stage answers it
            // with its closing mention.
            case QuestProgressStep::Success:
                NotifyQuestCleared.Raise();
                return EndCurrentProgress();
            case QuestProgressStep::Failure:
                return EndCurrentProgress();
            case QuestProgressStep::Succeed:
                return OnQuestSucceed(info);
            case QuestProgressStep::Failed:
                _scene.NotifyTutorialQuestFailed.Raise(info.MasterQuestId);
                return _questProgressSequencer.Next(this, info, QuestProgressStep::RequestEnd);
            default:
                return;
        }
    }

    // StartMove is raised on at the beginning of a walk; the changes of position along the way
    // come from the transform instead.
    void Step(UnitMoveInfo& move, int condition) override {
        if (condition == UnitMoveCondition::StartMove && move.UnitId == PlayerId())
            NotifyPlayerStartMove.Raise();
    }
    void Step(PlayerSelectTargetCommand&, int condition) override {
        if (condition == PlayerSelectTargetCondition::SelectSkillTarget) NotifyPlayerTargetingEnemy.Raise();
    }
    // For other units main stays null, so the deck is not looked up for them. A main weapon may
    // lack a normal skill, hence the test before its id is compared.
    void Step(StartExecuteWeaponSkillInfo& skill, int) override {
        const ActivatableWeapon* const main = skill.UnitId == PlayerId() ? GetMainWeapon() : nullptr;
        if (main && main->NormalSkill && main->NormalSkill->SkillId == skill.SkillId)
            NotifyPlayerUseNormalSkill.Raise();
    }
    // The flag is true for the fatal skill of the main weapon and false for any other skill, such
    // as that of a sub card. Without a main weapon nothing is raised.
    void Step(PlayerUseWeaponSkillCommand& command, int) override {
        if (const ActivatableWeapon* main = GetMainWeapon())
            NotifyPlayerReserveUseFatalSkill.Raise(main->FatalSkill.SkillId == command.SkillId,
                                                   command.SkillId);
    }
    // Skills that carry no weapon id are passed over, so what the player does without a weapon
    // does not count as a finished fatal skill.
    void Step(SkillActionFinishedInfo& skill, int) override {
        if (skill.UnitId != PlayerId() || !skill.MasterWeaponId) return;
        if (const ActivatableWeapon* main = GetMainWeapon())
            NotifyPlayerUseFatalSkillFinish.Raise(main->FatalSkill.SkillId == skill.SkillId, skill.SkillId);
    }
    void Step(PlayerDrawWeaponInfo&, int) override { NotifyPlayerDrawWeaponCard.Raise(); }
    void Step(SkirmishEventInfo& skirmish, int condition) override {
        if (skirmish.UnitId != PlayerId()) return;
        if (condition == SkirmishCondition::Join) NotifyPlayerJoinCombat.Raise();
        if (condition == SkirmishCondition::Leave) NotifyPlayerLeaveCombat.Raise();
    }
    // The death of an enemy is told to the stage only if the player was targeting it; others may
    // fall unnoticed.
    void Step(UnitDeadInfo& dead, int kind) override {
        if (kind == UnitKind::Player) return NotifyPlayerDead.Raise();
        if (_player.TargetingUnitId() == dead.UnitId) NotifyTargetingEnemyDead.Raise();
    }
    void Step(UnitReviveInfo&, int kind) override {
        if (kind == UnitKind::Player) NotifyPlayerRevive.Raise();
    }

  private:
    // Can be called with no stage: the cursors are cleared and an empty pointer stays empty.
    // Called from within Execute, it leaves the stage alive until that returns, because Update
    // holds a second pointer.
    void EndCurrentProgress() {
        _cursors.NotifyClearAllCursor.Raise();
        _currentProgress.reset();
    }

    // The ids of the two tutorial quests come from the parameter table. Any other quest just ends
    // the running stage and leaves none.
    void StartNewProgress(int32_t masterQuestId) {
        EndCurrentProgress();
        if (masterQuestId == Parameter().TutorialStage1MasterQuestId()) _currentProgress = MakeStage1(*this);
        if (masterQuestId == Parameter().TutorialStage2MasterQuestId()) _currentProgress = MakeStage2(*this);
    }

    bool OnTutorialCompleted(TutorialCompleteEvent&) {
        EndCurrentProgress();
        return false;
    }

    // The test is for the second quest, so any other quest that succeeds leads to the map, with
    // its own id as the one to open there.
    void OnQuestSucceed(QuestProgressInfo& info) {
        _scene.NotifyTutorialQuestSucceed.Raise(info.MasterQuestId);
        if (info.MasterQuestId != Parameter().TutorialStage2MasterQuestId()) {
            StartTask(OpenQuestMapOnceLoaded(info.MasterQuestId));
            return;
        }
        // EndLastQuest takes the info by value: it waits for the server and resumes after this
        // call has returned, when a reference might no longer hold.
        StartTask(EndLastQuest(info));
    }

    // The quest waits until its progress is kept: a new login finds it again.
    Routine<> EndLastQuest(QuestProgressInfo info) {
        // If saving fails no RequestEnd is sent, so the quest is still there to be ended after a
        // new login.
        if (co_await Keep(Reached::TutorialQuestV2))
            _questProgressSequencer.Next(this, info, QuestProgressStep::RequestEnd);
    }

    // What is not kept would have to be played again. False once it has led to the error scene.
    static Routine<bool> Keep(Reached progress) {
        // A mark already reached costs no request, and a player who is further on is not set back
        // to an earlier one.
        if (HasReached(progress)) co_return true;
        // Named so that it lives until the routine ends and thus covers the whole wait.
        const Tovanel::UI::BusyIfSlow slow;
        const auto kept = AccountAgent::Get().UpdateTutorialProgress(progress);
        // The result of the wait is not needed: an answer that came too late and one that failed
        // both leave the request unfulfilled, and both lead to the error scene.
        co_await EndsInTime(kept, LinkPatience);
        if (!kept.IsFulfilled())
            App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
        co_return kept.IsFulfilled();
    }

    // Both waits come before the save and the map, so that the map does not open over a character
    // not yet synced or an area still loading.
    Routine<> OpenQuestMapOnceLoaded(int32_t masterQuestId) {
        co_await Until([] { return AccountAgent::Get().SyncedCharacterInfo(); });
        co_await Until([this] { return HasAreaLoaded(); });
        // Read before Keep, whose success makes this mark reached; asked afterwards, the first
        // time could not be told from a repeat.
        const bool isFirstTime = !HasReached(Reached::TutorialQuestMapV2);
        if (!co_await Keep(Reached::TutorialQuestMapV2)) co_return;
        OpenQuestMap(masterQuestId);
        // On a repeat the map opens without its guide.
        if (isFirstTime) _currentProgress = MakeQuestMapStage(*this);
    }

    // No teleport means that the area is there. A running teleport counts as soon as its area is
    // loaded, even if the rest of it is still under way.
    bool HasAreaLoaded() const {
        return !_teleport || HasTeleportTaskFlag(_teleport->TeleportInformation->TeleportTaskFlag,
                                                 TeleportTaskFlag::LoadAreaCompleted);
    }

    // Between the two quests the map is all that there is to do: whoever comes out of it is led back.
    bool IsQuestMapDue() const {
        // True between two marks: the quest map has been reached but the second quest is not yet
        // done. Before the menu status node exists the answer is no, and an open menu or a running
        // quest also holds the map back.
        const auto* const menus = nodesDB.TryGetSingletonNode<ContentsUIStatusNode>();
        return menus && !menus->Status->IsShowingMenu && !_quest && App::IsInTown() && HasAreaLoaded() &&
               HasReached(Reached::TutorialQuestMapV2) && !HasReached(Reached::TutorialQuestV2);
    }

    void OpenQuestMap(int32_t masterQuestId) {
        _questBoardSequencer.Next(this,
                                  QuestBoardOpenInfo{.OpenQuestMap = true, .MasterQuestId = masterQuestId},
                                  QuestBoardStep::Open);
    }

    // A quest that has succeeded but not ended still counts as in progress, which covers the time
    // in which EndLastQuest is saving.
    bool OnReceiveCheckInprogressQuestRequest() {
        return _quest && _quest->QuestState->CurrentState != Types::QuestState::Failure &&
               _quest->QuestState->CurrentState != Types::QuestState::End;
    }

    // Returns at once. The two callbacks travel with the request, so the answer reaches the caller
    // later, from the sequencer.
    void OnReceiveAcceptFirstTutorialQuestRequest(SuccessResponse success, LogicFailedResponse failed) {
        _questProgressSequencer.Next(
            this, TutorialQuestAcceptInfo{Parameter().TutorialStage1MasterQuestId(), success, failed},
            QuestProgressStep::RequestAcceptTutorialQuest);
    }

    // The overlay may not exist yet in the first frames. Nothing is stored then, so Update tries
    // again on the next frame; once the view is found the search stops and the handlers are added
    // a single time.
    void FindMentionView() {
        constexpr const char* key = "OverlayUI";
        const auto* const screens = Tovanel::UI::UIManager::Get();
        if (!screens || !screens->HasUIRootInstance(key)) return;
        // Inactive objects are searched too, since the view may be hidden while no mention is up.
        _mentionView = screens->GetUIRoot(key)->Object().GetBelow<MentionView>(Inactive::Include);
        if (!_mentionView) return;
        _mentionView->OnShowWord += Bind<&Self::OnMentionWord>(this);
        _mentionView->OnShowFinished += Bind<&Self::OnMentionFinished>(this);
    }
    void OnMentionWord(const MentionView::MentionWord& word) { NotifyShowMentionWord.Raise(word.WordId); }
    void OnMentionFinished(int32_t masterMentionId) { NotifyShowMentionFinished.Raise(masterMentionId); }

    // A missing deck is logged and comes back as null, which the weapon getters below turn into
    // "no weapon".
    const IActiveWeaponDeckComponent* ActiveDeck() const {
        const auto* const node = nodesDB.TryGetSingletonNode<ActiveWeaponDeckNode>();
        if (!node) Log::Error("ActiveDeck is null.");
        return node ? node->ActiveDeck.Get() : nullptr;
    }

    // Without a death node the player counts as alive, so a stage does not wait for a revival
    // before the character exists.
    bool IsPlayerDead() const override {
        const auto* const node = _player.Own<BattleStatusDeathNode>();
        return node && node->Death->IsDead;
    }
    bool IsPlayerInCombat() const override { return _player.IsUnitInCombat(PlayerId()); }
    // Zero without a node, so a card with a cost cannot look affordable too early.
    int32_t GetPlayerCurrentMp() const override {
        const auto* const node = _player.Own<BattleStatusMpNode>();
        return node ? node->Mp->Mp : 0;
    }
    // The origin stands in until the player's node exists; a caller that compares positions has to
    // reckon with it.
    glm::vec3 GetPlayerPosition() const override {
        const MovableUnitNode* const node = GetPlayerMovableUnitNode();
        return node ? node->Transform->Position() : glm::vec3(0);
    }
    // Not the reverse of GetFirstSlotSubWeapon: with no deck this is false while that returns
    // null. An empty hand and a null first entry both count as an empty slot.
    bool IsSubSlotEmpty() const override {
        const IActiveWeaponDeckComponent* const deck = ActiveDeck();
        return deck && (deck->Hand.empty() || !deck->Hand.front());
    }
    const ActivatableWeapon* GetFirstSlotSubWeapon() const override {
        const IActiveWeaponDeckComponent* const deck = ActiveDeck();
        return deck && !deck->Hand.empty() ? deck->Hand.front().get() : nullptr;
    }
    std::optional<int64_t> GetNearestEnemy() const override { return _player.TryGetNearestEnemyUnitId(); }
    bool IsPlayerTeleporting() const override { return bool(_teleport); }
    const ActivatableWeapon* GetMainWeapon() const override {
        const IActiveWeaponDeckComponent* const deck = ActiveDeck();
        return deck ? deck->MainWeapon.get() : nullptr;
    }
    const MovableUnitNode* GetPlayerMovableUnitNode() const override {
        return _player.Own<MovableUnitNode>();
    }
    const PlayerStateNode* GetPlayerStateNode() const override {
        return nodesDB.TryGetSingletonNode<PlayerStateNode>();
    }
    const QuestInProgressNode* GetQuestInProgressNode() const override { return _quest.Get(); }

    const TutorialCursorMediator& Cursors() const override { return _cursors; }
    // Null for a unit without a head-up display, so the caller has to check before it hangs a
    // cursor there.
    SceneObject* CursorRootOf(int64_t unitId) const override {
        const auto* const node = nodesDB.TryQueryNode<HeadUpDisplayDockerNode>(unitId);
        return node ? node->HUDDocker->TargetCursorRoot.Get() : nullptr;
    }
    // Ids of zero or below are skipped, so a stage can pass a parameter that holds no mention and
    // nothing is said.
    void ShowMention(int32_t masterMentionId) override {
        if (masterMentionId > 0) _mentionSequencer.Next(this, MentionInvokeInfo{masterMentionId});
    }
    void EndMention() override { _mentions.NotifyEndMention.Raise(); }
    void NotifyCameraTutorialCompleted() override { _scene.NotifyCameraTutorialCompleted.Raise(); }

    TutorialProgressMediator& _scene = Get<TutorialProgressMediator>();
    TutorialCursorMediator& _cursors = Get<TutorialCursorMediator>();
    MentionViewMediator& _mentions = Get<MentionViewMediator>();
    MentionInvokeSequencer& _mentionSequencer = Get<MentionInvokeSequencer>();
    QuestBoardSequencer& _questBoardSequencer = Get<QuestBoardSequencer>();
    QuestProgressSequencer& _questProgressSequencer = Get<QuestProgressSequencer>();

    const PlayerQueries _player{nodesDB};
    Ref<QuestInProgressNode> _quest;
    Ref<TeleportNode> _teleport;
    Ref<MentionView> _mentionView;
    // Null when no stage runs. Shared rather than unique, so that Update can keep the stage alive
    // through its own Execute.
    std::shared_ptr<TutorialProgress> _currentProgress;
    // Real seconds from the asking until the map counts as open.
    static constexpr double LongestOpening = 3;
    // Zero lets the first due opening through without a wait.
    double _nextOpening = 0;
};

ENGINE(TutorialProgressEngine);

}

}
