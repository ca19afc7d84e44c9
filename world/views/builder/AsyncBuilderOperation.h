#pragma once

#include "assets/AssetSystem.h"
#include "assets/operations/OwnedHandle.h"
#include "world/views/ViewTypes.h"

namespace World::AsyncBuilder {

// What a build has asked for, and has once all its loads are in. Of an empty key there is nothing.
template <class T>
class Loaded {
  public:
    Loaded() = default;
    explicit Loaded(Foundation::AsyncOperationHandle<T> handle) : _handle(handle) {}

    T operator*() const { return _handle.AwaitedResult(); }

  private:
    Foundation::AsyncOperationHandle<T> _handle;
};

// All builds: their loads go out together, and what those bring is put together in one step. The loads are
// held until the build is released.
class BuilderOperation : public Foundation::AsyncOperation {
  public:
    ~BuilderOperation() override { Uncount(); }

    static Foundation::AsyncOperationHandle<> Start(std::unique_ptr<BuilderOperation> operation);

  protected:
    // False where the master data lacks what it needs.
    virtual bool IssueLoads() = 0;
    // Completes, now or later. What it throws fails the build.
    virtual void Build() = 0;
    virtual void TearDown() = 0;

    // Without it the build fails.
    Loaded<Asset<SceneObject>> LoadModel(const std::string& key);
    // What can't be loaded of these is left out: the asset system has told of it.
    template <class T>
    Loaded<Asset<T>> Load(const std::string& key) {
        if (key.empty()) return {};
        return Keep(Foundation::AssetSystem::LoadAssetAsync<T>(key));
    }
    std::vector<Loaded<Asset<SceneObject>>> LoadSkills(const std::vector<std::string>& keys);
    Loaded<SoundList> LoadSounds(const std::vector<std::string>& keys);

  private:
    template <class T>
    Loaded<T> Keep(Foundation::AsyncOperationHandle<T> handle) {
        _issued.emplace_back(handle);
        return Loaded<T>(handle);
    }

    void Execute() final;
    void OnComplete() final { Uncount(); }
    void Destroy() final;
    void Uncount();

    std::vector<Foundation::AsyncOperationHandle<>> _issued, _models;
    Foundation::AsyncOperationHandle<> _loads;
    std::exception_ptr _startError;
    bool _isCounted = false;
};

template <class T>
class AsyncBuilderOperation : public Foundation::AsyncOperationBase<Ref<T>, BuilderOperation> {};

// A copy of the template below the parent. None, and no copy, where that is no skill.
Skill* InstantiateSkill(const Asset<SceneObject>& original, SceneObject& parent);

}
