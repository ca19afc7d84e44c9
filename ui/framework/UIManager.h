#pragma once

#include "platform/drawing/Camera.h"
#include "platform/scene/Singletons.h"
#include "ui/framework/UIRoot.h"

namespace Tovanel::UI {

class UIBlurCapture;

// Makes the roots of the interface by their keys, gives each its layer and its camera, and hands the back key
// to the newest screen that takes it, popups first. Its template holds the tables, the blocker and the exit
// buttons.
class UIManager final : public SingletonComponent<UIManager> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true};
    static constexpr const char* TemplatePath = "ui/UIManager";

    struct RootPreset {
        std::string Key;
        SortOrderLevel SortOrder = SortOrderLevel::Game;
        UI::CameraKind CameraKind = UI::CameraKind::Both;
        // Lives on through changes of scene.
        bool IsPersistent = false;
        // Loaded with the manager. Without one it is fetched from ui/roots/, by its key.
        Asset<UIRoot> Template;
        FIELDS(AS(Key, "key"), AS(SortOrder, "level"), AS(CameraKind, "camera"),
               AS(IsPersistent, "persistent"), AS(Template, "loaded"));
    };
    struct SortOrder {
        SortOrderLevel level{};
        int32_t order = 0;
        FIELDS(level, order);
    };

    // Null before the start-up has made it.
    static UIManager* Get() { return Exists() ? SingletonComponent::Get(false) : nullptr; }

    // The root of this key, made unless it is there. Null for an unknown key, and for a template that can't
    // be had, which the log tells.
    Routine<UIRoot*> CreateUIRootRoutine(std::string key);
    bool HasUIRootInstance(const std::string& key) const { return FindRoot(key); }
    // Logs where there is none.
    UIRoot* GetUIRoot(const std::string& key) const;
    template <class T>
    T* GetUIBehaviour(const std::string& key) const {
        const UIRoot* const root = FindRoot(key);
        return root ? root->FindUIBehaviour<T>() : nullptr;
    }
    void DestroyUIRoot(const std::string& key);

    // The door of a window that code opens by this key, or null.
    const Door* FindSoloDoor(const std::string& key) const;
    // A root that is there for this one window. It is known by the key, unless another has that already.
    UIRoot& CreateSoloRoot(const Door& door, SceneObject* parent, const std::string& key = {});

    int32_t SortOrderBase(SortOrderLevel level) const;
    void ResetSortOrder(UIRoot& root, SortOrderLevel level) const;

    Camera* CurrentCamera() const;
    void SwitchToFullScreenCamera() { SwitchCamera(true); }
    void SwitchToFieldCamera() { SwitchCamera(false); }
    // Not below a menu.
    bool IsFieldInView() const { return !_isFullScreenCamera; }

    UIBlurCapture* BlurCapture() const;

    // Between two sessions.
    void Cleanup() { SwitchToFieldCamera(); }

    // For runners.
    void RegisterRoot(UIRoot& root);
    void UnregisterRoot(UIRoot& root);
    void HandleEscapeKey(UIParent& runner);
    void ReleaseEscapeKey(UIParent& runner);

    void OnCreated() override;

    FIELDS(AS(_sortOrderLevel, "sortOrders"), AS(_rootPresets, "roots"), AS(_soloDoors, "soloWindows"),
           AS(_soloRootTemplate, "soloRoot"), _fieldCamera, _fullScreenCamera);

  private:
    struct UIRootInstanceInfo {
        Ref<UIRoot> Instance;
        UI::CameraKind CameraKind;
        // Empty for one that is not known by a key.
        std::string Key;
        Foundation::AsyncOperationHandle<> TemplateHandle;
    };

    UIRoot* FindRoot(const std::string& key) const;
    UIRoot& MakeRoot(const UIRoot& original, const RootPreset& preset, SceneObject* parent,
                     Foundation::AsyncOperationHandle<> templateHandle);
    void SwitchCamera(bool isFullScreen);
    void OnEscapeKeyDown();

    std::vector<SortOrder> _sortOrderLevel;
    std::vector<RootPreset> _rootPresets;
    std::vector<Door> _soloDoors;
    Asset<UIRoot> _soloRootTemplate;
    Ref<Camera> _fieldCamera, _fullScreenCamera;

    std::vector<UIRootInstanceInfo> _uiRootInstances;
    // Who takes the back key, the newest last.
    std::vector<Ref<UIParent>> _history;
    bool _isFullScreenCamera = false;
};

}
