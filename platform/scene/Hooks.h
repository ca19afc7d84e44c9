#pragma once

#include <map>
#include <span>
#include <vector>

#include "platform/scene/Scene.h"

namespace Platform {

// The components that one hook of the frame calls, by Order, then by the time of their enabling.
class UpdateList {
  public:
    UpdateList(int slot, void (Component::*hook)(), const char* name)
        : _slot(slot), _hook(hook), _name(name) {}
    void Add(Component& component);
    void Remove(Component& component);
    void Run();

  private:
    struct Group {
        std::vector<Component*> components;  // null where one has left
        bool gaps = false;
        size_t turns = 0;  // how many of them this frame calls
    };

    const int _slot;
    void (Component::* const _hook)();
    const char* const _name;
    std::map<int, Group> _groups;
};

// Runs the hooks that follow from what happens to objects, in their order.
class Hooks {
  public:
    // Calls a hook; what it throws is logged with the object's path.
    static void Call(Component& component, void (Component::*hook)(), const char* name);

    // After the switches or the place of these trees have changed.
    static void FollowActivity(std::span<SceneObject* const> tops);
    static void SwitchComponent(Component& component);
    static void Added(Component& component);

    // For objects that were made outside: they enter with what they will be part of.
    static void EnterScene(SceneObject& object, Scene* scene, bool dying);
    static void Delete(SceneObject& top);
    // For what is moved out of a dying tree: too late once one of its last hooks has run.
    static bool HasBegunToEnd(const SceneObject& top);
    static void EnableAgain(SceneObject& top);
    static void MarkDying(SceneObject& top, bool dying);
    static void DestroyLater(SceneObject& object);
    static void DestroyLater(Component& component);

    static void RunStarts();
    static void RunFixedUpdates();
    static void RunUpdates();
    static void RunLateUpdates();
    static void RunDestruction();
    static void RunSceneStarts();
    static void RunQuit();

    static std::shared_ptr<Scene> NewScene(const std::string& name);
    // One empty scene, where there is none.
    static void BeginScenes();
    static void MoveToScene(SceneObject& object, Scene& scene);

  private:
    // How often hooks may make what has to have hooks called in turn.
    static constexpr int MostRounds = 100;

    static void CollectActivity(SceneObject& object, bool activeAbove, std::vector<Component*>& awake,
                                std::vector<Component*>& asleep);
    static void Enable(Component& component);
    static void Disable(Component& component);
    static void ListForUpdates(Component& component, bool listed);
    static void TakeTurns(Component& component);
    static void Free(SceneObject& object);
    static void Doom(SceneObject& object);
    static void EndTopObjects(std::vector<SceneObject*>& objects);
    static bool IsLeftToEnd(const Component* component);
    static void EndTree(SceneObject& top);
    static void EndComponent(Component& component);
    static void EndScenes(const std::vector<std::shared_ptr<Scene>>& scenes);
    static void StartScene(SceneLoad& load);
};

}
