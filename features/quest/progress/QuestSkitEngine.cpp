/*
 * Plays the stories of the accepted quest when the quest sequencer asks for them, then tells the
 * sequencer that the step is finished. During a teleport it loads the first story early, and both
 * sides talk through the flags of the teleport: the load is done, the screen may go, the story
 * runs. Both paths meet in DoPlaySkit, which takes over the early load by the id in
 * _preloadedSkitId. If the quest goes away meanwhile, the teleport is released and the early load
 * is stopped.
 */
#include "features/quest/progress/QuestPresenter.h"
#include "features/story/SkitPlayer.h"
#include "platform/core/Waits.h"
#include "ui/framework/overlays/FadeView.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/QuestProgressSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

using Tovanel::UI::SkitPlayer;
using Stage = QuestProgressStep;
using Flag = TeleportTaskFlag;

constexpr int32_t InvalidSkitId = IQuestSkitComponent::InvalidSkitId;
constexpr double PauseAfterCombat = 1.5;
// A character that has fallen with the last blow never comes to rest.
constexpr double LongestWaitForRest = 10;
// Real seconds. A story waits for an open menu, which nobody could close behind the loading screen.
constexpr double LongestHold = 5;

// Plays the stories of the accepted quest. The first is loaded behind the loading screen, which stays until
// it runs.
class QuestSkitEngine : public QuestPresenter,
                        public Follows<QuestInProgressNode>,
                        public Steps<QuestProgressInfo, TeleportInformation> {
  public:
    using QuestPresenter::QuestPresenter;

    void AddNode(QuestInProgressNode& node) override { _quest = node; }
    void RemoveNode(QuestInProgressNode&) override {
        // The teleport may be waiting for a story that does not come now; without this it would be
        // held until WaitForPreload gives up.
        LetTeleportGoOn();
        if (std::exchange(_preloadedSkitId, InvalidSkitId) != InvalidSkitId) StopPlayer();
    }

    void Dispose() override {
        if (_isPlaying || _preloadedSkitId != InvalidSkitId) StopPlayer();
    }

    void Step(QuestProgressInfo&, int condition) override {
        if (!_quest) return;
        const IQuestSkitComponent& skits = *_quest->QuestSkit;
        const auto play = [&](int32_t masterSkitId, int finishedStep) {
            // A quest without this story has nothing to play, and no finished step is sent for it
            // from here.
            if (masterSkitId == InvalidSkitId) return;
            const bool afterCombat = condition == Stage::PlaySuccessSkit && IsInCombat();
            ExecuteQuestAction(_quest->AcceptedQuest->GetQuestKind(),
                               DoPlaySkit(_quest, masterSkitId, finishedStep, afterCombat));
        };
        if (condition == Stage::PlaySuccessSkit) play(skits.SuccessSkitId, Stage::PlaySuccessSkitFinished);
        if (condition == Stage::PlayFirstSkit) play(skits.FirstSkitId, Stage::PlayFirstSkitFinished);
        if (condition == Stage::PlayQuestSkit) play(skits.SkitId, Stage::PlayQuestSkitFinished);
    }

    void Step(TeleportInformation& info, int condition) override {
        if (condition == TeleportStep::TeleportCompleted) _teleport = {};
        if (condition != TeleportStep::LoadQuestSkit) return;
        TeleportNode* const teleport = nodesDB.TryQueryNode<TeleportNode>(info.TeleportId);
        if (!teleport) return;
        Flag& flags = teleport->TeleportInformation->TeleportTaskFlag;
        SkitPlayer* const player = SkitPlayer::Get();
        // With no player, a busy one or no first story due, the step counts as completed at once,
        // so that the teleport does not wait for a load that does not begin.
        if (!player || player->IsLoading() || !IsFirstSkitDue()) {
            flags |= Flag::LoadQuestSkitCompleted;
            return;
        }
        // Once cleared, the flag comes back through LetTeleportGoOn or, failing that, at the end
        // of WaitForPreload.
        flags = Flag(int32_t(flags) & ~int32_t(Flag::QuestSkitStarted));
        _teleport = teleport;
        _preloadedSkitId = _quest->QuestSkit->FirstSkitId;
        player->Load(_preloadedSkitId);
        StartTask(WaitForPreload(player, teleport));
    }

  private:
    bool IsFirstSkitDue() const {
        return _quest && _quest->AcceptedQuest->GetQuestKind() == Types::QuestKind::Quest &&
               _quest->QuestState->CurrentState == Types::QuestState::FirstSkit &&
               _quest->QuestSkit->FirstSkitId != InvalidSkitId;
    }

    static Routine<> WaitForPreload(Ref<SkitPlayer> player, Ref<TeleportNode> teleport) {
        // Ends as well when the player is gone or has ceased to load, so that such a load does not
        // hold the teleport.
        co_await Until([&] { return !player || player->IsSkitLoadEnd() || !player->IsLoading(); });
        if (!teleport) co_return;
        Flag& flags = teleport->TeleportInformation->TeleportTaskFlag;
        flags |= Flag::LoadQuestSkitCompleted;
        // The flags lie in the component of the teleport, so after a wait they are touched only
        // once teleport has been found alive.
        co_await Until([&] { return !teleport || HasTeleportTaskFlag(flags, Flag::HideLoadScreen); });
        co_await RealSeconds(LongestHold);
        if (teleport) flags |= Flag::QuestSkitStarted;
    }

    void LetTeleportGoOn() {
        if (_teleport) _teleport->TeleportInformation->TeleportTaskFlag |= Flag::QuestSkitStarted;
    }

    static void StopPlayer() {
        if (SkitPlayer* const player = SkitPlayer::Get()) player->Stop();
    }

    bool IsInCombat() const {
        const auto* node = nodesDB.TryQueryNode<BattleStatusCombatNode>(PlayerId());
        return node && node->Combat->IsInCombat;
    }

    bool IsAtRest() const {
        const auto* node = nodesDB.TryQueryNode<UnitViewNode>(PlayerId());
        if (!node) return true;
        const LegacyUnit& unit = *node->View->UnitView;
        return unit.CurrentStateIs(UnitControllerState::Idle) || unit.IsRunning();
    }

    Routine<> DoPlaySkit(Ref<QuestInProgressNode> quest, int32_t masterSkitId, int finishedStep,
                         bool afterCombat) {
        if (afterCombat) {
            co_await Until([&] { return !quest || !IsInCombat(); });
            // The clock starts when the fight is over: if that is at game time 100, the wait for
            // rest ends at 110 at the latest.
            const double deadline = Clock::GameTime() + LongestWaitForRest;
            co_await Until([&] { return !quest || IsAtRest() || Clock::GameTime() >= deadline; });
        }
        if (!quest) co_return;
        if (const Ref player = SkitPlayer::Get()) {
            _isPlaying = true;
            // The exchange clears the id whatever comes of it, so an early load serves one story
            // at most. It is used only if the ids agree and the player is still at it; otherwise
            // the story is loaded here.
            if (std::exchange(_preloadedSkitId, InvalidSkitId) != masterSkitId || !player->IsLoading())
                player->Load(masterSkitId);
            player->EnableBlurBg = finishedStep != Stage::PlayQuestSkitFinished;
            // The pause comes after the call to Load, so a load can use this time.
            if (afterCombat) co_await Seconds(PauseAfterCombat);
            co_await player->Play(Bind<&QuestSkitEngine::LetTeleportGoOn>(this));
        }
        // Also after one that could not be loaded.
        LetTeleportGoOn();
        // Reached without a player too, so that the quest moves on even if no story could be
        // shown.
        if (quest) {
            const IAcceptedQuestComponent& accepted = *quest->AcceptedQuest;
            _questProgressSequencer.Next(
                this,
                QuestProgressInfo{quest->QuestState->CurrentState, accepted.AcceptedMasterQuestId,
                                  accepted.AcceptedLottedQuestId},
                finishedStep);
        }
        StopPlayer();
        _isPlaying = false;
        if (finishedStep == Stage::PlayFirstSkitFinished)
            co_await Tovanel::UI::UIManagerUtility::DoFadeIn(FadeInDuration);
    }

    QuestProgressSequencer& _questProgressSequencer = Get<QuestProgressSequencer>();
    Ref<QuestInProgressNode> _quest;
    // The one that waits for the first skit.
    Ref<TeleportNode> _teleport;
    int32_t _preloadedSkitId = InvalidSkitId;
    bool _isPlaying = false;
};

ENGINE(QuestSkitEngine);

}

}
