/*
 * Swaps the scenes of one area for those of the next while a teleport runs. A teleport that starts
 * is queued, and one coroutine works off the queue: it unloads the old scenes, loads the new ones,
 * has the navigation meshes built, and at last writes the area information and sets
 * LoadAreaCompleted on the teleport's node. A teleport within the same layout goes straight to
 * that last part. Failures go through FailTeleport, which leads to the error scene without setting
 * the flag. The AreaLayoutId of the area node tells which layout is in place or on its way, with
 * -1 for none.
 */
#include <deque>

#include "app/session/AccountAgent.h"
#include "app/session/SceneDirector.h"
#include "assets/AssetSystem.h"
#include "data/events/GameEvents.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/EventBus.h"
#include "platform/navigation/NavigationSurface.h"
#include "platform/scene/Template.h"
#include "world/ecs/core/Engine.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/sequencers/TeleportSequencer.h"

namespace World {

namespace {

using namespace Foundation;

// The ground comes with the player's navigation mesh; bodies of other sizes get a copy of their own.
void BuildNavigationMeshes(const std::vector<SceneInstancePtr>& scenes) {
    // The first scene with "Terrain" in its name counts. Without one, or without a
    // NavigationSurface among its top objects, no copies are made and the teleport goes on.
    const auto terrain = std::ranges::find_if(scenes, [](const SceneInstancePtr& instance) {
        return instance->Scene->Name().find("Terrain") != std::string::npos;
    });
    if (terrain == scenes.end()) return;
    const std::vector<SceneObject*> tops = (*terrain)->Scene->TopObjects();
    const auto ground = std::ranges::find_if(tops, &SceneObject::Get<NavigationSurface>);
    if (ground == tops.end()) return;
    for (const AgentType& type : Navigation::AgentTypes()) {
        if (type.Name == Navigation::Player) continue;
        // The copy stays inactive until its surface and links, those on inactive objects too,
        // carry the new agent type. Switched on earlier, they would start with the type of the
        // original.
        SceneObject& copy = *Instantiate(**ground, nullptr, {}, Begin::Inactive);
        // As part of the terrain's scene, the copy goes away with it when the area is unloaded.
        MoveToScene(copy, (*terrain)->Scene);
        copy.Get<NavigationSurface>()->agentType = type.Name;
        for (NavigationLink* link : copy.GetAllBelow<NavigationLink>(Inactive::Include))
            link->agentType = type.Name;
        copy.SetActive(true);
        copy.Get<NavigationSurface>()->Build();
    }
}

// It neither throws nor stops its caller, so a caller has to return by itself.
void FailTeleport(const std::string& message) {
    Log::Error(message);
    App::SceneDirector::MoveToErrorScene(App::SceneDirector::GeneralErrorDialogId);
}

// Puts the scenes of the next area in place during a teleport.
class AreaBuildEngine : public Engine, public Steps<TeleportInformation> {
  public:
    using Engine::Engine;

    void OnFrameworkInitialized() override { _areaFactory.Build(); }

    void Step(TeleportInformation& teleport, int step) override {
        // This is looked at before the kind of step, because the whole area change reads and
        // writes the area node.
        if (!nodesDB.TryGetSingletonNode<AreaNode>())
            return FailTeleport("Error : Logic failed while teleporting");
        if (step != TeleportStep::StartTeleport) return;
        // The queue takes a copy, since the work goes on after this call has returned.
        _waiting.push_back(teleport);
        // A running task finds the new entry by itself, as its loop looks at the queue again after
        // each area. A second task beside it would overwrite _loadedArea while the first still
        // waits for it.
        if (!_buildTask.IsCompleted()) return;
        // The loading screen has no button.
        _buildTask = StartTask(ExecuteAreaOperationTask()).OnTaskCompleted([](Task task) {
            // An exception that escapes the coroutine ends up here. Failures that it foresees call
            // FailTeleport on the spot and leave the task unfaulted.
            if (task.IsFaulted()) FailTeleport(Describe(task.Exception()));
        });
    }

    void Dispose() override {
        if (_loadedArea.IsValid()) _loadedArea.Release();
    }

  private:
    // The node is looked up at each call, so that the coroutine holds no reference to it across a
    // co_await.
    IAreaInformationComponent& Area() const {
        return *Need(nodesDB.TryGetSingletonNode<AreaNode>()).AreaInformation;
    }

    // One after the other, so that each finds the scenes that the one before has left.
    Routine<> ExecuteAreaOperationTask() {
        while (!_waiting.empty()) {
            // It must be a copy, because pop_front destroys the entry before ChangeArea uses it.
            const TeleportInformation next = _waiting.front();
            _waiting.pop_front();
            co_await ChangeArea(next);
        }
    }

    Routine<> ChangeArea(TeleportInformation teleport) {
        const int32_t layoutId = teleport.NextAreaLayoutId;
        // The scenes stay when the layout is the same. Going from channel 1 to channel 2 of one
        // layout, for example, just updates the information and sets the flag.
        if (Area().AreaLayoutId == layoutId) co_return Arrive(teleport);
        // The row and its paths are checked before the unloading, so that a bad layout id leaves
        // the current scenes in place.
        const auto* const row = Data::Master().AreaTable->Find(layoutId);
        if (!row) co_return FailTeleport(Format("Error : Don't Found Area from LayoutId<{0}>", layoutId));
        if (row->ScenePaths.empty())
            co_return FailTeleport(
                Format("Error : This area don't contain any scene. LayoutId<{0}>", layoutId));
        std::vector<std::string> scenePaths = row->ScenePaths;
        co_await UnloadCurrentArea();
        co_await LoadArea(std::move(scenePaths), teleport);
    }

    Routine<> UnloadCurrentArea() {
        if (!_loadedArea.IsValid()) co_return;
        co_await AssetSystem::UnloadScenesAsync(_loadedArea.Result());
        // The handle is asked again after the wait, since Dispose may have released it meanwhile.
        if (_loadedArea.IsValid()) _loadedArea.Release();
        // With the old id left here, a teleport back to that layout would pass for one within the
        // same area and load nothing.
        Area().AreaLayoutId = -1;
    }

    Routine<> LoadArea(std::vector<std::string> scenePaths, TeleportInformation teleport) {
        // The teleport's node may have gone during the unloading. Then nothing is loaded.
        if (!nodesDB.TryQueryNode<TeleportNode>(teleport.TeleportId)) co_return;
        Area().AreaLayoutId = teleport.NextAreaLayoutId;
        _loadedArea = AssetSystem::LoadScenesAsync(scenePaths, LoadMode::Add);
        co_await _loadedArea;
        if (_loadedArea.Status() != AsyncOperationStatus::Succeeded) {
            const std::exception_ptr error = _loadedArea.Exception();
            _loadedArea.Release();
            // Takes back the id set before the loading, so that another try with this layout loads
            // it again.
            Area().AreaLayoutId = -1;
            co_return FailTeleport(error ? Describe(error) : "operation failed");
        }
        BuildNavigationMeshes(_loadedArea.Result());
        Arrive(teleport);
    }

    // The node's information is written first, because the account agent and the event are given
    // their values from it. The flag comes last, so whoever waits for it finds the new area's
    // data. If the teleport's node has gone, the information still changes.
    void Arrive(const TeleportInformation& teleport) {
        IAreaInformationComponent& area = Area();
        area.AreaId = teleport.NextAreaId;
        area.MasterAreaId = teleport.NextMasterAreaId;
        area.MasterFieldId = teleport.NextMasterFieldId;
        area.AreaLayoutId = teleport.NextAreaLayoutId;
        area.ChannelNumber = teleport.NextChannelNumber;
        App::AccountAgent::Get().SetCurrentAreaInfo(area.AreaId, *area.MasterAreaId, area.MasterFieldId);
        App::AccountAgent::Get().SetChannelNumber(area.ChannelNumber);
        EventBus::Post(Tovanel::Events::AreaInformationUpdateEvent{area.AreaLayoutId, *area.MasterAreaId,
                                                                   area.MasterFieldId, area.ChannelNumber});
        if (auto* node = nodesDB.TryQueryNode<TeleportNode>(teleport.TeleportId))
            node->TeleportInformation->TeleportTaskFlag |= TeleportTaskFlag::LoadAreaCompleted;
    }

    AreaFactory& _areaFactory = Get<AreaFactory>();
    // Valid from the start of a load until its release; UnloadCurrentArea takes that as the sign
    // that there is something to unload.
    AssetSystem::SceneListHandle _loadedArea;
    std::deque<TeleportInformation> _waiting;
    Task _buildTask;
};

ENGINE(AreaBuildEngine);

}

}
