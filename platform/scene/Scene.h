#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

class Scene {
  public:
    // New at every load, also of the same scene.
    int Number() const { return _number; }
    const std::string& Name() const { return _name; }
    bool IsLoaded() const { return _loaded; }
    const std::vector<SceneObject*>& TopObjects() const { return _topObjects; }

  private:
    friend class Hooks;
    friend class SceneObject;
    friend class SceneLoad;
    explicit Scene(std::string name);

    std::string _name;
    int _number;
    bool _loaded = false;
    std::vector<SceneObject*> _topObjects;
};

// What a scene is made of, wherever it comes from.
class SceneContent {
  public:
    virtual ~SceneContent() = default;
    // Asked once a frame until everything that the scene names has loaded.
    virtual float Progress() { return 1; }
    virtual bool HasFailed() const { return false; }
    // Makes the top objects; their hooks run when all of them stand.
    virtual void Make() = 0;
};

enum class LoadMode { Single, Add };

// Loads in the background and starts early in a frame. co_await a load to wait for its end.
class SceneLoad {
  public:
    const std::shared_ptr<Scene>& GetScene() const { return _scene; }
    float Progress() const;
    bool Done() const { return _done; }
    bool Failed() const { return _failed; }
    bool Ready() const { return _done; }

  private:
    friend class Hooks;
    friend std::shared_ptr<SceneLoad> LoadScene(const std::string&, LoadMode, int);
    friend std::shared_ptr<SceneLoad> UnloadScene(const std::shared_ptr<Scene>&);

    std::shared_ptr<Scene> _scene;
    std::unique_ptr<SceneContent> _content;  // none for an unload
    LoadMode _mode = LoadMode::Single;
    int _priority = 0;
    bool _done = false, _failed = false;
};

const std::shared_ptr<Scene>& ActiveScene();
std::vector<std::shared_ptr<Scene>> LoadedScenes();

// Returns at once; an unknown name gives a load that has failed.
std::shared_ptr<SceneLoad> LoadScene(const std::string& name, LoadMode mode = LoadMode::Single,
                                     int priority = 0);
// None when it is the only scene, or not loaded.
std::shared_ptr<SceneLoad> UnloadScene(const std::shared_ptr<Scene>& scene);
// By the number that Scene::Number gave.
std::shared_ptr<Scene> SceneByNumber(int number);

void MoveToScene(SceneObject& object, const std::shared_ptr<Scene>& scene);
std::shared_ptr<Scene> SceneOf(const SceneObject& object);
// Lives on through single loads. A child is first moved to the top.
void KeepAcrossScenes(SceneObject& object);

namespace Scenes {

extern Event<const Scene&> OnUnloaded;
extern Event<const Scene&> OnLoaded;

// Where scenes are found by name: an opened bundle, or code that builds one. The last one added is asked
// first.
using Source = std::function<std::unique_ptr<SceneContent>(const std::string& name)>;
int AddSource(Source source);
void RemoveSource(int id);
// A scene that code builds.
int AddBuilt(std::string name, std::function<void()> make);

// Ends every object with its hooks and begins with one empty scene.
void ResetForTests();

}

}
