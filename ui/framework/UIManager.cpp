/*
 * Makes, finds and destroys the interface's roots, gives them cameras and sorting orders, and
 * passes the back key to one runner. A root asked for by key is an existing one, a solo door's, or
 * one made from a preset, whose original is loaded if it has no template. Each new root is listed
 * before it is activated, so that RegisterRoot can find its camera kind. UnregisterRoot takes it
 * off the list and releases what was loaded for it.
 */
#include "ui/framework/UIManager.h"

#include <ranges>

#include "assets/AssetSystem.h"
#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "ui/framework/GestureRecognizer.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/framework/overlays/UIBlurBg.h"

namespace Tovanel::UI {

COMPONENT(UIManager);

void UIManager::OnCreated() {
    SingletonComponent::OnCreated();
    GestureRecognizer::OnEscapeKeyDown += Bind<&UIManager::OnEscapeKeyDown>(this);
    SwitchToFieldCamera();
}

UIBlurCapture* UIManager::BlurCapture() const { return Object().Get<UIBlurCapture>(); }

// Gives null for a key without a preset, and where the loaded object has no UIRoot.
Routine<UIRoot*> UIManager::CreateUIRootRoutine(std::string key) {
    if (UIRoot* known = FindRoot(key)) co_return known;
    if (const Door* door = FindSoloDoor(key)) co_return &CreateSoloRoot(*door, nullptr, key);
    auto* const preset = FirstWith(_rootPresets, &RootPreset::Key, key);
    if (!preset) co_return nullptr;
    // A persistent root hangs below the manager's own object and so lasts as long as that does.
    SceneObject* const parent = preset->IsPersistent ? &Object() : nullptr;
    if (preset->Template) co_return &MakeRoot(*preset->Template, *preset, parent, {});

    const std::string address = "ui/roots/" + key;
    auto load = Foundation::AssetSystem::LoadAssetAsync<SceneObject>(address);
    // Releases the asset on each way out that makes no root, such as when another caller was
    // faster. On success the handle has been taken out of load, so nothing is released here.
    const GiveBack release([&] {
        if (load.IsValid()) load.Release();
    });
    const Asset<SceneObject> top = co_await load;
    // Somebody else may have asked at the same time.
    if (UIRoot* known = FindRoot(key)) co_return known;
    const UIRoot* const original = top ? top->Get<UIRoot>() : nullptr;
    if (!original) {
        Log::Error(Format("The root {0} can't be made: there is none at \"{1}\"", key, address));
        co_return nullptr;
    }
    // The handle moves into the root's entry and keeps the asset loaded until UnregisterRoot.
    co_return &MakeRoot(*original, *preset, parent, std::exchange(load, {}));
}

// A door named "Shop" answers to the key "ShopUI".
const Door* UIManager::FindSoloDoor(const std::string& key) const {
    for (const Door& door : _soloDoors)
        if (door.Name() + "UI" == key) return &door;
    return nullptr;
}

UIRoot& UIManager::CreateSoloRoot(const Door& door, SceneObject* parent, const std::string& key) {
    // If the key is taken, the new root is listed under an empty one, which FindRoot never
    // matches, so the key still leads to the first.
    const RootPreset preset{.Key = FindRoot(key) ? "" : key, .SortOrder = SortOrderLevel::ContentsPopup};
    UIRoot& root = MakeRoot(*_soloRootTemplate, preset, parent, {});
    root.Object().SetName(door.Name() + "UI");
    // A copy, so the names set below do not change the shared door.
    Door own = door;
    own.name = "Window";
    own.back = "ReceiveExitParamTransition";
    root.AddDoor(own);
    return root;
}

UIRoot& UIManager::MakeRoot(const UIRoot& original, const RootPreset& preset, SceneObject* parent,
                            Foundation::AsyncOperationHandle<> templateHandle) {
    // Known and in its place before its behaviours start.
    UIRoot& root = *Instantiate(original, parent, {}, Begin::Inactive);
    // Set while the root is inactive, because RegisterRoot works out the sorting order from it.
    root.LevelSortOrder = preset.SortOrder;
    _uiRootInstances.push_back({root, preset.CameraKind, preset.Key, templateHandle});
    root.Object().SetActive(true);
    return root;
}

// A root that is being destroyed no longer counts, so its key can be used for a new one at once.
UIRoot* UIManager::FindRoot(const std::string& key) const {
    for (const UIRootInstanceInfo& info : _uiRootInstances)
        if (!key.empty() && info.Key == key && info.Instance && !info.Instance->Object().IsDying())
            return info.Instance.Get();
    return nullptr;
}

UIRoot* UIManager::GetUIRoot(const std::string& key) const {
    UIRoot* const root = FindRoot(key);
    if (!root) Log::Error("Not found uiRoot. : key : " + key);
    return root;
}

void UIManager::DestroyUIRoot(const std::string& key) {
    UIRoot* const root = FindRoot(key);
    if (!root) return;
    // Its behaviours end while all that they name is still there.
    root->Object().SetActive(false);
    Destroy(&root->Object());
}

void UIManager::RegisterRoot(UIRoot& root) {
    Canvas& canvas = root.Canvas();
    if (!canvas.IsRoot()) {
        // A nested canvas keeps its camera and mode, and takes the order of the root above it only
        // if its own is 0. Not being a root, it has a parent.
        const UIRoot* const host = root.Object().Parent()->GetAbove<UIRoot>(Inactive::Include);
        if (host && canvas.sortingOrder == 0) canvas.sortingOrder = host->Canvas().sortingOrder;
        return;
    }
    auto* const info = FirstWith(_uiRootInstances, &UIRootInstanceInfo::Instance, Ref(root));
    // A root that is not in the list is treated as one for both cameras.
    const CameraKind kind = info ? info->CameraKind : CameraKind::Both;
    canvas.SetCamera(kind == CameraKind::Both    ? CurrentCamera()
                     : kind == CameraKind::Field ? _fieldCamera.Get()
                                                 : _fullScreenCamera.Get());
    canvas.SetMode(CanvasMode::Camera);
    canvas.sortingOrder = SortOrderBase(root.LevelSortOrder);
}

void UIManager::UnregisterRoot(UIRoot& root) {
    const auto info = std::ranges::find(_uiRootInstances, Ref(root), &UIRootInstanceInfo::Instance);
    if (info == _uiRootInstances.end()) return;
    // Released before the entry that holds the handle is erased.
    if (info->TemplateHandle.IsValid()) info->TemplateHandle.Release();
    _uiRootInstances.erase(info);
}

// A level without a row in the table gets 0.
int32_t UIManager::SortOrderBase(SortOrderLevel level) const {
    auto* const row = FirstWith(_sortOrderLevel, &SortOrder::level, level);
    return row ? row->order : 0;
}

void UIManager::ResetSortOrder(UIRoot& root, SortOrderLevel level) const {
    root.LevelSortOrder = level;
    root.Canvas().sortingOrder = SortOrderBase(level);
}

Camera* UIManager::CurrentCamera() const {
    return (_isFullScreenCamera ? _fullScreenCamera : _fieldCamera).Get();
}

void UIManager::SwitchCamera(bool isFullScreen) {
    // Set first, since CurrentCamera reads it in the loop below. Roots tied to one camera keep it.
    _isFullScreenCamera = isFullScreen;
    _fullScreenCamera->SetEnabled(isFullScreen);
    _fieldCamera->SetEnabled(!isFullScreen);
    for (const UIRootInstanceInfo& info : _uiRootInstances) {
        if (info.CameraKind == CameraKind::Both && info.Instance && info.Instance->Canvas().IsRoot())
            info.Instance->Canvas().SetCamera(CurrentCamera());
    }
}

void UIManager::HandleEscapeKey(UIParent& runner) { _history.emplace_back(runner); }

// Removes every entry of this runner, however often it was added.
void UIManager::ReleaseEscapeKey(UIParent& runner) { std::erase(_history, Ref(runner)); }

void UIManager::OnEscapeKeyDown() {
    // Runners that are gone have to go first, as the comparison below dereferences each one.
    std::erase_if(_history, [](const Ref<UIParent>& runner) { return !runner; });
    // The key is dropped while touches are blocked. The check for an empty list also matters
    // below, where the greatest element is dereferenced.
    if (TouchBlocker::IsBlocking() || _history.empty()) return;
    // A screen may have come back below an open popup.
    const auto height = [popups = SortOrderBase(SortOrderLevel::ContentsPopup)](const Ref<UIParent>& runner) {
        // Whatever lies below the popups counts as equal, and the reversed search then picks the
        // newest. If popups begin at 200, runners at 100, 250 and 50 count as 0, 250 and 0, and
        // the second gets the key; without it, the one at 50 does, having come last.
        const int32_t order = runner->Canvas().Root().sortingOrder;
        return order < popups ? 0 : order;
    };
    (*std::ranges::max_element(_history | std::views::reverse, {}, height))->OnEscapeKeyDown();
}

}
