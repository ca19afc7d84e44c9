/*
 * Loads, unloads and ends scenes. LoadScene and UnloadScene only queue a SceneLoad;
 * RunSceneStarts, called in its stage of the frame loop, collects those that are ready and
 * StartScene carries them out. One scene is active and receives new top objects, while a separate
 * kept scene outside the loaded list holds what survives single loads. RunQuit ends all of it,
 * after which BeginScenes can start over.
 */
#include "platform/scene/Scene.h"

#include <algorithm>

#include "platform/core/FirstWith.h"
#include "platform/core/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Hooks.h"
#include "platform/scene/Singletons.h"

namespace Platform {

namespace {

struct AllScenes {
    std::vector<std::shared_ptr<Scene>> loaded;
    std::shared_ptr<Scene> active;
    std::shared_ptr<Scene> kept;  // holds what lives through single loads
    std::vector<std::shared_ptr<SceneLoad>> loads;
    std::vector<std::pair<int, Scenes::Source>> sources;
    int lastSource = 0;
    int lastNumber = 0;
};

AllScenes& All() {
    // Never deleted, so code that runs while other statics are destroyed at exit can still use it.
    static AllScenes& all = *new AllScenes;
    return all;
}

// A scene that code builds needs nothing loaded.
class BuiltContent : public SceneContent {
  public:
    explicit BuiltContent(std::function<void()> make) : _make(std::move(make)) {}
    void Make() override { _make(); }

  private:
    std::function<void()> _make;
};

}

Event<const Scene&> Scenes::OnUnloaded;
Event<const Scene&> Scenes::OnLoaded;

Scene::Scene(std::string name) : _name(std::move(name)), _number(++All().lastNumber) {}

float SceneLoad::Progress() const {
    if (_done) return 1;
    // Loading fills the bar only up to 0.9, and the rest comes when the scene has started: content
    // at 0.5 shows 0.45. An unload has no content and shows 0 until it is done.
    return _content ? 0.9f * std::clamp(_content->Progress(), 0.f, 1.f) : 0;
}

const std::shared_ptr<Scene>& ActiveScene() {
    // Makes the first scenes on first use, so the result is not null.
    Hooks::BeginScenes();
    return All().active;
}

std::vector<std::shared_ptr<Scene>> LoadedScenes() {
    ActiveScene();
    return All().loaded;
}

std::shared_ptr<SceneLoad> LoadScene(const std::string& name, LoadMode mode, int priority) {
    ActiveScene();
    const auto load = std::make_shared<SceneLoad>();
    load->_scene = Hooks::NewScene(name);
    load->_mode = mode;
    load->_priority = priority;
    auto& sources = All().sources;
    for (size_t i = sources.size(); i-- > 0 && !load->_content;) load->_content = sources[i].second(name);
    if (!load->_content) {
        Log::Error("There is no scene \"" + name + "\"");
        // The load is done without being queued, so waiting for it ends at once.
        load->_failed = load->_done = true;
        return load;
    }
    All().loads.push_back(load);
    return load;
}

std::shared_ptr<SceneLoad> UnloadScene(const std::shared_ptr<Scene>& scene) {
    AllScenes& all = All();
    // StartScene checks the count again: when two scenes are left and both are queued for
    // unloading, the second unload fails.
    if (!scene || !scene->IsLoaded() || scene == all.kept || all.loaded.size() < 2) return nullptr;
    const auto unload = std::make_shared<SceneLoad>();
    unload->_scene = scene;
    all.loads.push_back(unload);
    return unload;
}

std::shared_ptr<Scene> SceneByNumber(int number) {
    const auto& loaded = All().loaded;
    auto* const found = FirstWith(loaded, [](const auto& scene) { return scene->Number(); }, number);
    return found ? *found : nullptr;
}

void MoveToScene(SceneObject& object, const std::shared_ptr<Scene>& scene) {
    if (object.Parent()) throw ArgumentError(object.Path() + " is not at the top of its scene", "object");
    if (!scene || !scene->IsLoaded()) throw ArgumentError("The scene is not loaded", "scene");
    Hooks::MoveToScene(object, *scene);
}

std::shared_ptr<Scene> SceneOf(const SceneObject& object) {
    if (!object.GetScene()) return nullptr;
    // The kept scene is not in the loaded list, so SceneByNumber would not find it.
    if (object.GetScene() == All().kept.get()) return All().kept;
    return SceneByNumber(object.GetScene()->Number());
}

void KeepAcrossScenes(SceneObject& object) {
    // Makes sure that the kept scene exists before it is used below.
    ActiveScene();
    if (object.GetScene() == All().kept.get()) return;
    if (object.Parent()) object.SetParent(nullptr, Keep::World);
    // One of its hooks may have given it a parent again.
    if (!object.Parent()) Hooks::MoveToScene(object, *All().kept);
}

int Scenes::AddSource(Source source) {
    // Ids count up and are not reused, so an old id cannot remove a newer source.
    All().sources.emplace_back(++All().lastSource, std::move(source));
    return All().lastSource;
}

void Scenes::RemoveSource(int id) {
    std::erase_if(All().sources, [&](const auto& source) { return source.first == id; });
}

int Scenes::AddBuilt(std::string name, std::function<void()> make) {
    return AddSource([name = std::move(name), make = std::move(make)](const std::string& asked) {
        // The function is copied, not moved, so the same scene can be built again at a later load.
        return asked == name ? std::make_unique<BuiltContent>(make) : nullptr;
    });
}

std::shared_ptr<Scene> Hooks::NewScene(const std::string& name) {
    return std::shared_ptr<Scene>(new Scene(name));
}

void Hooks::BeginScenes() {
    AllScenes& all = All();
    if (all.active) return;
    all.active = NewScene("");
    // It counts as loaded but is left out of the list, which is why a single load does not end it.
    all.kept = NewScene("kept");
    all.active->_loaded = all.kept->_loaded = true;
    all.loaded = {all.active};
}

void Hooks::MoveToScene(SceneObject& object, Scene& scene) {
    if (object._scene == &scene || object._destroyed) return;
    // Siblings goes by the old scene, so the object must leave that list before its scene is
    // changed.
    if (auto* siblings = object.Siblings()) std::erase(*siblings, &object);
    for (SceneObject* below : object.Children(true, true)) below->_scene = &scene;
    scene._topObjects.push_back(&object);
    // It may come out of a scene that is being made.
    SceneObject* const top = &object;
    FollowActivity({&top, 1});
}

void Hooks::EndScenes(const std::vector<std::shared_ptr<Scene>>& scenes) {
    for (const auto& scene : scenes) {
        EndTopObjects(scene->_topObjects);
        scene->_loaded = false;
        Scenes::OnUnloaded.RaiseSafely(*scene);
    }
    // Last hooks may make something in a scene that is over, or move it there; that ends too.
    const auto hasObjects = [](const auto& scene) { return !scene->_topObjects.empty(); };
    RunDestruction();
    // The number of rounds is limited, so hooks that make a new object each time cannot keep this
    // loop going for ever.
    for (int round = 0; round < MostRounds && std::ranges::any_of(scenes, hasObjects); ++round) {
        for (const auto& scene : scenes) EndTopObjects(scene->_topObjects);
    }
}

void Hooks::StartScene(SceneLoad& load) {
    AllScenes& all = All();
    const std::shared_ptr<Scene> scene = load._scene;
    // The last hooks of what is dying may still ask for its scene.
    RunDestruction();
    if (!load._content) {
        // Another load or unload may have come before.
        load._failed = scene->_loaded && all.loaded.size() < 2;
        // A scene that an earlier load has already ended needs nothing more, and does not count as
        // failed.
        if (!scene->_loaded || load._failed) return;
        std::erase(all.loaded, scene);
        // Replaced before the last hooks run, so that what they create goes into a scene that
        // stays.
        if (all.active == scene) all.active = all.loaded.front();
        return EndScenes({scene});
    }
    if (load._mode == LoadMode::Single) {
        // The list is emptied before the last hooks run, but the old scene is still the active
        // one: what they create goes there and ends with it.
        EndScenes(std::exchange(all.loaded, {}));
        Clock::SceneLoaded();
    }
    all.loaded.push_back(scene);
    // The new scene is active while Make runs, because objects made without a parent go into the
    // active scene. An added scene gives the place back afterwards.
    const std::shared_ptr<Scene> before = std::exchange(all.active, scene);
    try {
        // Not loaded yet, so nothing in it is active until all of it stands.
        load._content->Make();
    } catch (...) {
        Log::Exception(std::current_exception(), "Making the scene " + scene->Name());
        // What was made before the exception stays: the scene still becomes loaded and starts,
        // only its load is marked as failed.
        load._failed = true;
    }
    if (load._mode == LoadMode::Add) all.active = before;
    scene->_loaded = true;
    // Passes a copy, as the hooks may change the top objects meanwhile.
    FollowActivity(std::vector(scene->_topObjects));
    Scenes::OnLoaded.RaiseSafely(*scene);
}

void Hooks::RunSceneStarts() {
    AllScenes& all = All();
    // In the order asked for, but what is more urgent first.
    std::vector<std::shared_ptr<SceneLoad>> ready;
    for (const auto& load : all.loads) {
        if (load->_content && load->_content->HasFailed()) {
            // StartScene is not reached, so even a failed single load leaves the standing scenes
            // as they are.
            load->_failed = load->_done = true;
        } else if (!load->_content || load->_content->Progress() >= 1) {
            ready.push_back(load);
        }
    }
    // Loads with priorities 0, 5, 0 run in the order second, first, third.
    std::ranges::stable_sort(ready, std::greater(), [](const auto& load) { return load->_priority; });
    // Walks a list of its own, since hooks may queue further loads in all.loads. Those wait for
    // the next call.
    for (const auto& load : ready) {
        StartScene(*load);
        load->_content.reset();
        load->_done = true;
    }
    std::erase_if(all.loads, [](const auto& load) { return load->_done; });
}

void Hooks::RunQuit() {
    AllScenes& all = All();
    // Nothing has begun, or a former call has ended it already.
    if (!all.active) return;
    std::vector<std::shared_ptr<Scene>> scenes = std::exchange(all.loaded, {});
    scenes.push_back(all.kept);
    for (const auto& scene : scenes) {
        // Works on copies, because OnQuit may change the lists of objects and components.
        for (SceneObject* top : std::vector(scene->_topObjects)) {
            for (SceneObject* object : top->Children(true, true)) {
                for (Component* component : std::vector(object->_components)) {
                    if (component->_created) Call(*component, &Component::OnQuit, "OnQuit");
                }
            }
        }
    }
    // Comes after the OnQuit calls of all scenes, so that none of them finds another scene already
    // ended by this call.
    EndScenes(scenes);
    all.loads.clear();
    // Null makes the next BeginScenes start over with fresh scenes.
    all.active.reset();
    all.kept.reset();
}

void Scenes::ResetForTests() {
    Hooks::RunQuit();
    Details::ForgetGoneSingletons();
    // The listeners go only now, because RunQuit still raises OnUnloaded.
    OnUnloaded.Clear();
    OnLoaded.Clear();
    All().sources.clear();
    Hooks::BeginScenes();
}

namespace {

const Loop::Turn s_sceneStarts(Stage::SceneStart, &Hooks::RunSceneStarts);
const Loop::Turn s_quit(Stage::Quit, &Hooks::RunQuit);

}

}
