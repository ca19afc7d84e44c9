/*
 * Carries out a teleport as one routine, from the server's notice to the lifting of the loading
 * screen. Notices from the server and the work of other engines set flags on the teleport's node;
 * the routine waits for those flags and raises a sequencer step at each phase. The node's
 * existence stands for a teleport that is still alive: when it is removed, the waits end, Teleport
 * gives false and Run announces the cancellation. A second watch beside the routine removes the
 * node if the server stays silent too long.
 */
#include <algorithm>

#include "app/session/LoadingScreenController.h"
#include "app/session/SceneDirector.h"
#include "app/session/SkitStatus.h"
#include "data/sound/SoundManager.h"
#include "data/sound/SoundOptions.h"
#include "network/SystemEvents.h"
#include "platform/core/Waits.h"
#include "platform/scene/InstancePool.h"
#include "ui/framework/overlays/FadeView.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/mediators/Asking.h"
#include "world/mediators/units/TeleportMediator.h"
#include "world/views/builder/AsyncBuilder.h"

namespace World {

namespace {

using Tovanel::Sound::SetFieldVolume;
using Tovanel::UI::LoadingScreenController, App::SceneDirector;
using Flag = TeleportTaskFlag;
namespace UIManagerUtility = Tovanel::UI::UIManagerUtility;

constexpr float LoadScreenFadeDuration = 0.1618f;
// Real seconds: for the builds of views to end, and for the next teleport after one that the server refused.
constexpr double LongestWait = 5;
// Game seconds, for each of the server's two turns in a teleport.
constexpr double ServerPatience = 30;

void LogInAgain() {
    if (SceneDirector::HasInstance()) SceneDirector::Get()->IsRelogin = true;
    SceneDirector::MoveToErrorScene(SceneDirector::GeneralErrorDialogId);
}

Routine<> ShowLoadingScreen(int32_t masterAreaId) {
    const Ref screen = LoadingScreenController::Get();
    if (!screen) co_return;
    // The fade is skipped if a screen is already up, as it can be when one teleport overtakes
    // another.
    if (!screen->IsShowing()) co_await UIManagerUtility::DoFadeOut(LoadScreenFadeDuration);
    co_await screen->Show(masterAreaId);
    co_await UIManagerUtility::DoFadeIn(LoadScreenFadeDuration);
}

Routine<> HideLoadingScreen() {
    const Ref screen = LoadingScreenController::Get();
    if (!screen) co_return;
    co_await screen->Hide();
    co_await UIManagerUtility::DoFadeIn(LoadScreenFadeDuration);
}

// Takes the player from one area to the next behind the loading screen. The server and other engines say by
// flags what they have done, and every phase is a step that the others follow.
class TeleportEngine : public Engine {
  public:
    using Engine::Engine;

    void RegisterMediators() override {
        _server.NotifyTeleport += Bind<&TeleportEngine::OnReceiveTeleportNotify>(this);
        _server.NotifyBeginTeleport += Bind<&TeleportEngine::OnReceiveBeginTeleportNotify>(this);
        _server.NotifyEndTeleport += Bind<&TeleportEngine::OnReceiveEndTeleportNotify>(this);
        _server.NotifyEndAppear += Bind<&TeleportEngine::OnReceiveEndAppearNotify>(this);
    }

    // Nothing uses it yet.
    void OnReceiveTeleportToAreaRequest(int32_t masterAreaId, SuccessResponse success,
                                        FailedResponse failed) {
        const auto* const area = nodesDB.TryGetSingletonNode<AreaNode>();
        if (!area || area->AreaInformation->MasterAreaId == masterAreaId) return failed(-1);
        _server.RequestTeleportToArea(masterAreaId, success, failed);
    }

  private:
    void OnReceiveTeleportNotify(int64_t teleportId, int32_t masterAreaId) {
        Log::Info("OnReceiveTeleportNotify");
        if (_currentTeleportNode) {
            // Removing the old node is enough to stop its routine, which finds the node gone at
            // its next check.
            _currentTeleportNode->RemoveEntity();
            Log::Warning("Receive teleport notify while teleporting.");
        }
        _currentTeleportNode = _teleportFactory.Build(teleportId);
        TeleportInformation info{.NextMasterAreaId = masterAreaId, .TeleportId = teleportId};
        // So far only the area's master id and the teleport id are known. They are put on the node
        // before the step is raised, so whoever hears the step can read them there.
        _currentTeleportNode->TeleportInformation->Information = info;
        // Counted before Run starts, because Run copies the number to find out later whether
        // another teleport has followed.
        ++_teleportCount;
        _teleportSequencer.Next(this, info, TeleportStep::PrepareForLoadViewTeleport);
        StartTask(Run(_currentTeleportNode, info));
    }

    void OnReceiveBeginTeleportNotify(const TeleportInformation& info) {
        ITeleportInformationComponent* const teleport = Announced(info.TeleportId, "BeginTeleportNotify");
        if (!teleport) return;
        if (info.NextMasterAreaId != teleport->Information.NextMasterAreaId)
            Log::Error("Receive difference AreaMasterId between BeginTeleportNotify and TeleportNotify.");
        // The fuller information must be in place before the flag, as the flag is what lets
        // Teleport go on and read it.
        teleport->Information = info;
        teleport->TeleportTaskFlag |= Flag::ReceivedServerStartTeleport;
    }

    void OnReceiveEndTeleportNotify(int64_t teleportId) {
        if (auto* teleport = Announced(teleportId, "EndTeleportNotify"))
            teleport->TeleportTaskFlag |= Flag::ServerTeleportFinished;
    }

    void OnReceiveEndAppearNotify(int64_t teleportId) {
        if (auto* teleport = Announced(teleportId, "EndAppearNotify"))
            teleport->TeleportTaskFlag |= Flag::AllUnitAppearReceived;
    }

    ITeleportInformationComponent* Announced(int64_t teleportId, const char* notification) const {
        const auto* const node = nodesDB.TryQueryNode<TeleportNode>(teleportId);
        if (!node) Log::Error(Format("Logic Error: Receive {0} before TeleportNotify.", notification));
        return node ? node->TeleportInformation.Get() : nullptr;
    }

    // A teleport is abandoned when its node goes: a newer one has come, or the server refuses or is silent.
    Routine<> Run(Ref<TeleportNode> node, TeleportInformation info) {
        const int64_t number = _teleportCount;
        // False with the node still there comes from ClearMemory, which has then already sent the
        // player to log in again, so there is nothing to announce.
        if (co_await Teleport(node, info) || node) co_return;
        Log::Warning("Teleport cancelled");
        _teleportSequencer.Next(this, info, TeleportStep::TeleportCancelled);
        // A current node at this point belongs to a newer teleport, which now has charge of the
        // loading screen.
        if (_currentTeleportNode) co_return;
        // Without a successor the loading screen would stay for ever.
        co_await RealSeconds(LongestWait);
        // If teleport 4 was abandoned and the count is still 4 after the wait, the player must log
        // in again. If it is 5, another teleport has begun and takes care of the screen.
        if (number == _teleportCount) LogInAgain();
    }

    Routine<bool> Teleport(Ref<TeleportNode> node, TeleportInformation& info) {
        const auto raise = [&](int step) { _teleportSequencer.Next(this, info, step); };
        // It follows the node unchecked, so it may be called only when a wait has just shown the
        // node to be there.
        const auto set = [&](Flag flag) { node->TeleportInformation->TeleportTaskFlag |= flag; };

        Log::Info("[Teleport] Task Start");
        // The watch runs beside the routine, so its 30 seconds also cover the time that the
        // loading screen takes to appear.
        StartTask(ExpectOfTheServer(node, Flag::ReceivedServerStartTeleport | Flag::ServerTeleportFinished));
        co_await ShowLoadingScreen(info.NextMasterAreaId);
        if (!node) co_return false;
        raise(TeleportStep::PrepareForTeleport);
        if (!co_await WaitFor(node, Flag::ReceivedServerStartTeleport, "server teleport start"))
            co_return false;

        // Read anew, because the begin notice has replaced the information since the start. As
        // info refers to Run's variable, a later cancellation carries the new values too.
        info = node->TeleportInformation->Information;
        // Two checks, since the memory can be cleared in good order while the node goes away
        // during the wait.
        if (!co_await ClearMemory(info) || !node) co_return false;
        SetFieldVolume(0);
        raise(TeleportStep::StartTeleport);
        if (!co_await WaitFor(node, Flag::LoadAreaCompleted | Flag::ServerTeleportFinished,
                              "load area and server teleport finished"))
            co_return false;

        App::SystemEvents::Get().OnBeginTeleport.RaiseSafely();
        raise(TeleportStep::LoadAreaCompleted);
        SendLoadEnd(node);
        // The server's second turn gets a fresh 30 seconds, for its answer to the load end and for
        // the announcement of all units.
        StartTask(ExpectOfTheServer(node, Flag::SentLoadAreaCompleted | Flag::AllUnitAppearReceived));
        if (!co_await WaitFor(node, Flag::SentLoadAreaCompleted, "for load end response")) co_return false;

        SetFieldVolume(0);
        Log::Info("[Teleport] start load skit");
        // Whoever has a skit to play takes this flag back until it runs.
        set(Flag::QuestSkitStarted);
        // The step has to come after the flag: the other way round, a flag taken back during the
        // step would be set again.
        raise(TeleportStep::LoadQuestSkit);
        if (!co_await WaitFor(node, Flag::PlayerAppearCompleted, "player appear completed")) co_return false;
        if (!co_await WaitFor(node, Flag::AllUnitAppearReceived, "unit appear completed")) co_return false;
        raise(TeleportStep::AllUnitAppearCompleted);
        if (!co_await WaitFor(node, Flag::AllTaskCompleted, "all task completed")) co_return false;
        set(Flag::HideLoadScreen);
        if (!co_await WaitFor(node, Flag::QuestSkitStarted, "skit start play")) co_return false;

        co_await HideLoadingScreen();
        if (!node) co_return false;
        // While a skit is playing the field stays silent here.
        if (!App::SkitStatus::IsPlaying()) SetFieldVolume(1);
        raise(TeleportStep::TeleportCompleted);
        App::SystemEvents::Get().OnTeleportCompleted.RaiseSafely();
        // The listeners just called may have removed the node themselves, hence the test.
        if (node) node->RemoveEntity();
        Log::Info("[Teleport] Task Completed");
        co_return true;
    }

    // A node that is gone lacks nothing. This ends a wait at once, and the caller then has to look
    // at the node to tell success from cancellation.
    static bool Lacks(const Ref<TeleportNode>& node, Flag flags) {
        return node && !HasEveryTeleportTaskFlag(node->TeleportInformation->TeleportTaskFlag, flags);
    }

    static Routine<bool> WaitFor(Ref<TeleportNode> node, Flag flags, const char* what) {
        Log::Info(Format("[Teleport] Wait {0}", what));
        co_await Until([&] { return !Lacks(node, flags); });
        co_return bool(node);
    }

    // A server that still answers pings can leave a teleport half done, and the loading screen has no button.
    static Routine<> ExpectOfTheServer(Ref<TeleportNode> node, Flag flags) {
        const double deadline = Clock::GameTime() + ServerPatience;
        co_await Until([&] { return !Lacks(node, flags) || Clock::GameTime() >= deadline; });
        // Past this line the node exists and flags are missing, so the deadline has passed and the
        // node can be followed.
        if (!Lacks(node, flags)) co_return;
        Log::Error("The server does not go on with the teleport");
        node->RemoveEntity();
    }

    // The callbacks hold a Ref, so an answer that comes after the teleport has ended does nothing.
    // A refusal removes the node, which cancels the teleport just as a timeout does.
    void SendLoadEnd(Ref<TeleportNode> node) const {
        _server.RequestLoadEnd(
            node->ID,
            [node] {
                Log::Info("[Teleport] Receive success loadend response");
                if (node) node->TeleportInformation->TeleportTaskFlag |= Flag::SentLoadAreaCompleted;
            },
            [node](int64_t) {
                if (node) node->RemoveEntity();
            });
    }

    Routine<bool> ClearMemory(TeleportInformation info) {
        Log::Info("[Teleport] ClearMemory() - Waiting for the AsyncBuilder to become inactive");
        const double began = Clock::RealTime();
        // Nothing is cleared while views are being built. If the builds outlast five real seconds,
        // the teleport is given up and the player has to log in again.
        if (!co_await HappensInTime([] { return !AsyncBuilder::IsActive(); }, LongestWait)) {
            LogInAgain();
            co_return false;
        }
        // Listeners hear the step first and the pool is emptied next, so the clean-up after them
        // can also take what both have let go.
        _teleportSequencer.Next(this, info, TeleportStep::ClearMemory);
        if (InstancePool* const pool = InstancePool::Get()) pool->Clear();
        CleanUpMemory();
        co_await NextFrame();
        Log::Info(Format("[Teleport] ClearMemory() - Elapsed time: {0}s", Clock::RealTime() - began));
        co_return true;
    }

    TeleportMediator& _server = Get<TeleportMediator>();
    TeleportFactory& _teleportFactory = Get<TeleportFactory>();
    TeleportSequencer& _teleportSequencer = Get<TeleportSequencer>();
    Ref<TeleportNode> _currentTeleportNode;
    int64_t _teleportCount = 0;
};

ENGINE(TeleportEngine);

}

}
