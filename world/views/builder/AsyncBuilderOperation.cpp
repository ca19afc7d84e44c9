/*
 * Runs a build from its first load to its release. Start lets the build issue its loads, gathers
 * them in one group and chains the build to that group; Execute then checks the models and calls
 * Build. A count of unfinished builds, kept across all of them, answers IsActive.
 */
#include "world/views/builder/AsyncBuilderOperation.h"

#include "assets/OperationManager.h"
#include "assets/operations/AssetErrors.h"
#include "data/sound/SoundDefs.h"
#include "platform/core/Format.h"
#include "platform/scene/Template.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/skills/Skill.h"

namespace World::AsyncBuilder {

using namespace Foundation;

namespace {

int32_t s_activeOperations = 0;

// Succeeds when all loads have ended, however they did.
class LoadAssetsOperation final : public AsyncOperationBase<bool, GroupMembers> {
  public:
    explicit LoadAssetsOperation(Handles loads) : AsyncOperationBase(std::move(loads)) {}
    std::string DebugName() const override { return Format("Builder.LoadAssets ID={0}", Id()); }

  private:
    // A failed sound or skill must not fail the build, so the group succeeds regardless and
    // Execute looks at the models itself.
    void OnAllCompleted() override { Complete(true, true); }
};

}

bool IsActive() { return s_activeOperations > 0; }

AsyncOperationHandle<> BuilderOperation::Start(std::unique_ptr<BuilderOperation> operation) {
    operation->_isCounted = true;
    ++s_activeOperations;
    // However it fails, it completes: a teleport waits for that.
    try {
        if (!operation->IssueLoads()) throw Error("Invalid data");
    } catch (...) {
        // Kept until Execute rethrows it, so the caller learns of it through the handle. Loads
        // issued before the failure are still in the group.
        operation->_startError = std::current_exception();
    }
    const auto loads = StartAsync(std::make_unique<LoadAssetsOperation>(std::move(operation->_issued)));
    operation->_loads = loads;
    return OperationManager::StartOperationAsync(std::move(operation), loads, true);
}

// Called on completion and again by the destructor; the flag makes sure that a build is subtracted
// only once.
void BuilderOperation::Uncount() {
    if (std::exchange(_isCounted, false)) --s_activeOperations;
}

void BuilderOperation::Execute() {
    if (_startError) std::rethrow_exception(_startError);
    for (const auto& model : _models) {
        if (model.Status() != AsyncOperationStatus::Succeeded)
            throw DependencyFailedException(model.Exception());
    }
    Build();
}

void BuilderOperation::Destroy() {
    // Declared before the call so that it is destroyed after it: TearDown runs while the loads are
    // still held.
    const OwnedHandle<> loads(_loads);
    TearDown();
}

Loaded<Asset<SceneObject>> BuilderOperation::LoadModel(const std::string& key) {
    const auto model = Load<SceneObject>(key);
    // An empty key issues no load, so back() would be some other load or nothing at all.
    if (!key.empty()) _models.push_back(_issued.back());
    return model;
}

std::vector<Loaded<Asset<SceneObject>>> BuilderOperation::LoadSkills(const std::vector<std::string>& keys) {
    std::vector<Loaded<Asset<SceneObject>>> templates;
    for (const std::string& key : keys) templates.push_back(Load<SceneObject>(key));
    return templates;
}

Loaded<SoundList> BuilderOperation::LoadSounds(const std::vector<std::string>& keys) {
    if (keys.empty()) return {};
    return Keep(AssetSystem::LoadAssetsAsync<Tovanel::Sound::SoundEntry>(keys));
}

Skill* InstantiateSkill(const Asset<SceneObject>& original, SceneObject& parent) {
    const Skill* const skill = original ? original->Get<Skill>() : nullptr;
    return skill ? Instantiate(*skill, &parent) : nullptr;
}

}
