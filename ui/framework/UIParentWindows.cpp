/*
 * Opens the windows behind the doors of a screen's graph, closes them and leads the screen on
 * after their exit. FetchAndOpen loads a template and hands it to OpenSubWindow, which closes the
 * window before it, makes the new one, records it as current, activates it and starts the edge
 * into its door. When that window reaches its exit node, OnSubWindowExited stores the result in
 * the door and NodeAfter picks the next node from it. The window, its door's id and its template
 * handle belong together, and CloseCurrentSubWindow gives up all three.
 */
#include "assets/AssetSystem.h"
#include "platform/core/Format.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Log.h"
#include "platform/scene/Template.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIRoot.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/UIBlocker.h"
#include "ui/framework/overlays/UIBlurBg.h"

namespace Tovanel::UI {

namespace {

// Climbs by turns with Root, one parent at a time. The runner at the top counts only if it is a
// UIRoot, so the result can be null.
UIRoot* RootOf(UIParent& runner) { return runner.Parent() ? runner.Root() : dynamic_cast<UIRoot*>(&runner); }

}

UIRoot* UIParent::Root() const { return _parent ? RootOf(*_parent) : nullptr; }

UIWindow* UIParent::CurrentSubWindow() const { return static_cast<UIWindow*>(_currentSubWindow.Get()); }

SubWindowNode* UIParent::CurrentSubWindowNode() const {
    return _blueprint.GetSubWindowNodeFromId(_currentSubWindowNodeId);
}

void UIParent::ShowBlurBg() {
    if (UIRoot* root = RootOf(*this)) root->BlurBg().Show(false);
}

void UIParent::HideBlurBg() {
    // Asks HasBlurBg first, because BlurBg would make the field just to hide it.
    if (UIRoot* root = RootOf(*this); root && root->HasBlurBg()) root->BlurBg().Hide();
}

Routine<> UIParent::FetchAndOpen(int32_t sourceId, int32_t doorId, ExitResultPtr exitResult) {
    const TouchBlock block;
    _isFetching = true;
    auto load = Foundation::AssetSystem::LoadAssetAsync<SceneObject>(
        _blueprint.GetSubWindowNodeFromId(doorId)->Door.window);
    // The exchange at the end leaves an empty handle in load, so a template that now belongs to
    // the current window is not released along with this routine.
    const GiveBack release([&] {
        if (load.IsValid()) load.Release();
    });
    const Asset<SceneObject> windowTemplate = co_await load;
    _isFetching = false;

    OpenSubWindow(*_blueprint.GetNodeFromId(sourceId), *_blueprint.GetSubWindowNodeFromId(doorId),
                  windowTemplate.Get(), std::move(exitResult));
    // OpenSubWindow may have failed or given way to something else. The handle is kept only while
    // this door is the current one, and CloseCurrentSubWindow releases it later.
    if (_currentSubWindowNodeId == doorId) _currentSubWindowTemplateHandle = std::exchange(load, {});
}

void UIParent::StopFetching() {
    if (std::exchange(_isFetching, false)) _fetch.Stop();
}

// Handlers of the old and the new window run in the middle of this, and they may send the screen
// elsewhere. So it checks again after each of them: the fetching flag after closing, the
// transition number and the window itself after activating and after the event.
void UIParent::OpenSubWindow(UINode& source, SubWindowNode& door, const SceneObject* windowTemplate,
                             ExitResultPtr exitResult) {
    const SubWindowNode* const sourceDoor = _blueprint.GetSubWindowNodeFromId(source.Id);
    const UIWindow* const original = windowTemplate ? windowTemplate->Get<UIWindow>() : nullptr;
    if (!original) {
        Log::Error(Format("{0} can't open {1}: there is no window at \"{2}\"", Object().Name(), door.Name,
                          door.Door.window));
        // The window that led here has closed, and its door is no place to stay.
        if (sourceDoor && HasSubWindowExited())
            StartTransition(source, *_blueprint.GetNodeFromId(sourceDoor->OpenerId), nullptr);
        for (auto* told : GetEnabledBehaviours<ISubWindowFailedReceiver>()) told->OnSubWindowFailed();
        return;
    }

    // Until its edge starts, whoever ends or starts with a window can't lead the screen elsewhere. One that
    // hides the screen or forces it back stops this.
    _isFetching = true;
    CloseCurrentSubWindow();
    // StopFetching clears the flag, which is how a handler of the closing window calls off this
    // opening.
    if (!_isFetching) return;
    DropTransition();
    const uint32_t number = _transitionNumber;
    const UIManager* const manager = UIManager::Get();
    const bool standsAbove = door.Door.useBlocker && manager && manager->HasUIRootInstance("ContentsPopup");
    SceneObject& place = standsAbove ? manager->GetUIRoot("ContentsPopup")->ChildrenRoot() : ChildrenRoot();
    // Made inactive, so that its parent and the fields here are set before SetActive lets its
    // behaviours run.
    UIWindow& window = *Instantiate(*original, &place, {}, Begin::Inactive);
    window._parent = this;
    _currentSubWindow = window;
    _currentSubWindowNodeId = door.Id;
    // A door entered from another door inherits that one's opener. If view 7 opened door 12 and 12
    // leads to door 15, then 15 gets 7 and not 12, whose window is closed by now.
    door.OpenerId = sourceDoor ? sourceDoor->OpenerId : source.Id;

    window.Object().SetActive(true);
    if (IsUnchanged(number) && _currentSubWindow) OnOpenSubWindow.RaiseSafely(window);
    _isFetching = false;
    if (IsUnchanged(number) && _currentSubWindow) StartTransition(source, door, std::move(exitResult));
}

void UIParent::CloseCurrentSubWindow() {
    if (!CurrentSubWindowNode()) return;
    if (_currentSubWindow) OnCloseSubWindow.RaiseSafely(*_currentSubWindow);
    // Cleared before the window is switched off, so that a nested call from its behaviours returns
    // at the first check.
    _currentSubWindowNodeId = NodeIdAsNone;
    if (UIParent* window = std::exchange(_currentSubWindow, nullptr).Get()) {
        // Its behaviours end while all that they name is still there.
        window->Object().SetActive(false);
        Destroy(&window->Object());
    }
    if (_currentSubWindowTemplateHandle.IsValid()) _currentSubWindowTemplateHandle.Release();
}

bool UIParent::HasSubWindowExited() const {
    return _currentSubWindow && _currentSubWindow->_currentNodeId == UIBlueprint::ExitNodeId;
}

void UIParent::OnSubWindowExited(const ExitResultPtr& exitResult) {
    SubWindowNode* const door = CurrentSubWindowNode();
    if (!door) return;
    door->CurrentExitResult = exitResult;
    // A screen that is still on its way into the door comes back to this when it has arrived.
    if (IsInTransition()) return;
    // Only a screen that stands in the door has to move on. If it stands at another node, the
    // window just goes.
    if (door->Id == _currentNodeId) {
        LeaveExitedSubWindow();
    } else {
        CloseCurrentSubWindow();
    }
}

void UIParent::LeaveExitedSubWindow() {
    const SubWindowNode* const door = CurrentSubWindowNode();
    // The window and its door's id are set and cleared together, so door is not null once
    // HasSubWindowExited holds.
    if (!HasSubWindowExited() || door->Id != _currentNodeId) return;
    ChangeView(UITransitionDestination(NodeAfter(*door, door->CurrentExitResult.get()).Name));
}

// Tries the exit's key, then the door's nextNode, then the opener, then the base view. With the
// exit "ok" to "Result" and nextNode "List", the parameter "ok" gives Result, while "cancel" or no
// result gives List.
UINode& UIParent::NodeAfter(const SubWindowNode& door, const UIWindowExitResult* exitResult) const {
    const auto& exits = door.Door.nextNodes;
    const auto keyed =
        exitResult ? std::ranges::find(exits, exitResult->ExitParam, &Door::NextNodeInfo::key) : exits.end();
    const std::string& name = keyed != exits.end() ? keyed->node : door.Door.nextNode;
    if (UINode* named = _blueprint.GetNodeFromName(name)) return *named;
    if (!name.empty()) Log::Error(Format("{0} has no node and no door \"{1}\"", Object().Name(), name));
    UINode* const opener = _blueprint.GetNodeFromId(door.OpenerId);
    // A stationary opener is passed over for the base view, as is one that is no longer in the
    // graph.
    return opener && !opener->IsStationary() ? *opener : *_blueprint.GetBaseViewNode();
}

}
