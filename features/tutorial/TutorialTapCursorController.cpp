/*
 * Draws the tutorial's hints over the game: rings with a tapping hand, swipe and pinch gestures,
 * and an arrow for a place that is out of view. Requests come through TutorialCursorMediator to
 * the handlers set up in Listen. A request to show something makes a cursor from a template with
 * Add, which hands its instance id back to the sender, and later requests to move or hide it use
 * that id. The last cursor placed in the field is followed on each update, where either it or the
 * arrow is shown.
 */
#include "platform/drawing/Camera.h"
#include "platform/motion/ObjectAnimations.h"
#include "platform/scene/Template.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/UIBehaviourHooks.h"
#include "ui/widgets/UITextReference.h"
#include "world/mediators/menus/TutorialCursorMediator.h"

namespace Tovanel::UI {

namespace {

using World::CursorSize, World::CursorType, World::TutorialCursorMediator;

// By CursorSize.
constexpr glm::vec2 CircleSizes[] = {{64, 64}, {128, 128}, {256, 256}, {330, 120}};
// By CursorType: the degrees by which a hand that comes from below is turned about the circle.
constexpr float ArmAngles[] = {35, -35, 145, -145, 180};
constexpr float HandLength = 170, CaptionGap = 120, ScreenMargin = 24;
constexpr double GlideDuration = 0.5;

// Of the picture, a quest's goals take so much above, and the cards so much below.
constexpr float GoalsHeight = 470, CardsHeight = 520;
// From the edge of what is left to the middle of an arrow there, and from there to its caption.
constexpr float ArrowInset = 76, ArrowCaptionGap = 116;

// A ring around what is to be tapped, a hand that taps it, and a caption above both.
class TutorialTapCursorView final : public Component {
  public:
    Ref<Rectangle> circleRect, frameRect, label;
    Ref<SceneObject> arm;
    Ref<UITextReference> cursorText;
    FIELDS(circleRect, frameRect, label, arm, cursorText);

    void Show(const std::string& text, CursorType cursorType, CursorSize cursorSize) {
        const glm::vec2 size = CircleSizes[size_t(cursorSize)];
        const float angle = ArmAngles[size_t(cursorType)];
        cursorText->SetText(text);
        SetRingSize(size);
        arm->SetLocalEuler({0, 0, angle});
        // A hand turned by more than 90 degrees lies above the ring, so the caption has to clear
        // the hand: at 145 it stands at 120 + 170 = 290. At 35, with a ring 256 high, it stands at
        // 120 + 128 = 248.
        label->SetAnchoredPosition({0, CaptionGap + (std::abs(angle) > 90 ? HandLength : size.y / 2)});
    }

    void SetRingSize(const glm::vec2& size) {
        circleRect->SetSize(size);
        frameRect->SetSize(size);
    }

    // Doubles the turn that Show has set, so 35 becomes 70. It has to follow Show, and a second
    // call would double the turn again.
    void LayHandFlat() { arm->SetLocalEuler(arm->LocalEuler() * 2.0f); }

    // The caption stays on the screen, also where the ring is about to leave it.
    void OnLateUpdate() override {
        const Canvas& canvas = Need(Object().GetAbove<Canvas>()).Root();
        const Camera* const camera = canvas.GetCamera() ? canvas.GetCamera() : Camera::Main();
        if (!camera) return;
        const auto screenX = [&](float x) { return camera->ToScreen(Object().ToWorld({x, 0, 0})).x; };
        const float middle = screenX(0), pixels = (screenX(100) - middle) / 100;
        // A scale of 0 would make the divisions below fail, and a mirrored view would swap the two
        // limits.
        if (pixels <= 0) return;
        const float half = label->Width() / 2 + ScreenMargin;
        // With the ring's middle at pixel 100, 2 pixels to a unit and a label 200 wide, half is
        // 124 and least is 124 - 50 = 74, so the caption moves 74 to the right.
        const float least = half - middle / pixels;
        const float most = (float(camera->PixelWidth()) - middle) / pixels - half;
        // If the caption is too wide for the screen, least is above most and wins, which keeps the
        // left end in view.
        label->SetAnchoredPosition({std::max(least, std::min(0.0f, most)), label->AnchoredPosition().y});
    }
};

// An arrow at the edge of the picture, towards what lies beyond it or below the cards.
class TutorialWayView final : public Component {
  public:
    Ref<Rectangle> arrow, label;
    Ref<UITextReference> cursorText;
    FIELDS(arrow, label, cursorText);

    // Whether it is needed.
    bool PointAt(const SceneObject& cursor) {
        const Camera* const camera = Camera::Main();
        if (!camera) return false;
        const Rect screen = Need(Object().Get<Rectangle>()).Own();
        const glm::vec2 pixels(camera->PixelWidth(), camera->PixelHeight());
        // From pixels to this rectangle's units: the point's share of the camera's pixels is taken
        // of the rectangle's size.
        const glm::vec2 place =
            screen.Min() + glm::vec2(camera->ToScreen(cursor.WorldPosition())) / pixels * screen.Size();
        const Rect free =
            Rect::Between(screen.Min() + glm::vec2(0, CardsHeight), screen.Max() - glm::vec2(0, GoalsHeight));
        if (free.Contains(place)) return false;

        // In a rectangle from (-540, -960) to (540, 960) the free part runs from -440 to 490 in
        // height, and the arrow stays within 464 to either side and between -364 and 414. The
        // rectangle has to be higher than 470 + 520 + 2 * 76 = 1142, or the limits of the clamp
        // cross.
        const glm::vec2 edge =
            glm::clamp(place, free.Min() + glm::vec2(ArrowInset), free.Max() - glm::vec2(ArrowInset));
        // The place is outside the free part and the edge inside it, so this is not zero. A place
        // at (800, 0) in the rectangle above gives (336, 0) and an angle of 0, for which the
        // arrow's picture has to point right.
        const glm::vec2 way = place - edge;
        arrow->SetAnchoredPosition(edge);
        arrow->Object().SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
        const float half = label->Width() / 2 + ScreenMargin;
        label->SetAnchoredPosition(
            {glm::clamp(edge.x, screen.Min().x + half, screen.Max().x - half), edge.y + ArrowCaptionGap});
        return true;
    }
};

// The hands with which the tutorial shows where to tap, swipe and pinch. Each is known by its object's id.
class TutorialTapCursorController final : public UIBehaviour, public IUpdatableBehaviour {
    using Self = TutorialTapCursorController;
    using Words = TutorialCursorMediator::Words;
    using Shown = TutorialCursorMediator::Shown;

  public:
    Ref<SceneObject> safeArea;
    Ref<TutorialWayView> wayBack;
    Asset<SceneObject> fieldTapCursorTemplate, unitTapCursorTemplate, uiTapCursorTemplate;
    Asset<SceneObject> uiSwipeCursorTemplate, uiPinchCursorTemplate;
    FIELDS_AFTER(UIBehaviour, safeArea, wayBack, fieldTapCursorTemplate, unitTapCursorTemplate,
                 uiTapCursorTemplate, uiSwipeCursorTemplate, uiPinchCursorTemplate);

    void OnStart() override { _listening.Start(*this, Listen()); }

    void OnUpdate() override {
        // The place is tested also while the cursor is switched off, so the cursor comes back once
        // it is in the free part again.
        const bool isAside = _inField && wayBack->PointAt(*_inField);
        if (_inField) _inField->SetActive(!isAside);
        wayBack->Object().SetActive(isAside);
    }

    void OnEnd() override {
        // Requests are cut off before the cursors are cleared, so that none is added afterwards.
        _listening.Stop();
        _cursors.Unregister();
        OnReceiveClearAllCursorNotify();
    }

  private:
    Routine<> Listen() {
        using M = TutorialCursorMediator;
        // The handlers are added once the receiver is registered; OnEnd stops this routine if it
        // is still waiting for that.
        co_await _cursors.Registered();
        _cursors.Hear(&M::NotifyShowCursorAtPosition, Bind<&Self::OnReceiveShowCursorAtPositionNotify>(this));
        _cursors.Hear(&M::NotifyShowCursorAtUnit, Bind<&Self::OnReceiveShowCursorAtUnitNotify>(this));
        _cursors.Hear(&M::NotifyShowCursorAtScreenPosition,
                      Bind<&Self::OnReceiveShowCursorAtScreenPositionNotify>(this));
        _cursors.Hear(&M::NotifyShowCursorAtUI, Bind<&Self::OnReceiveShowCursorAtUINotify>(this));
        _cursors.Hear(&M::NotifyShowSwipeCursorAtScreenPosition,
                      Bind<&Self::OnReceiveShowSwipeCursorAtScreenPosition>(this));
        _cursors.Hear(&M::NotifyShowPinchCursorAtScreenPosition,
                      Bind<&Self::OnReceiveShowPinchCursorAtScreenPosition>(this));
        _cursors.Hear(&M::NotifyMoveCursorToUnit, Bind<&Self::OnReceiveMoveCursorToUnitNotify>(this));
        _cursors.Hear(&M::NotifyHideCursor, Bind<&Self::OnReceiveHideCursorNotify>(this));
        _cursors.Hear(&M::NotifyClearAllCursor, Bind<&Self::OnReceiveClearAllCursorNotify>(this));
    }

    SceneObject& Add(const SceneObject& original, SceneObject* parent, const glm::vec3& place,
                     Shown response) {
        SceneObject& cursor = *Instantiate(original, parent);
        // Without a parent the place is a world position, and the layer stays the template's own.
        if (parent) cursor.SetLayerRecursively(parent->Layer());
        cursor.SetLocalPosition(place);
        _cursorInstances.emplace_back(cursor);
        response(cursor.InstanceId());
        return cursor;
    }

    // An arrow leads back to it.
    void ShowInField(SceneObject& cursor, Words text, CursorType type) {
        ShowTap(cursor, text, type, CursorSize::Large);
        wayBack->cursorText->SetText(text);
        // A cursor placed in the field before this one stays, but OnUpdate no longer follows it.
        _inField = cursor;
    }

    static TutorialTapCursorView& ShowTap(SceneObject& cursor, Words text, CursorType type, CursorSize size) {
        auto& view = Need(cursor.GetBelow<TutorialTapCursorView>(Inactive::Include));
        view.Show(text, type, size);
        return view;
    }

    static void ShowGesture(SceneObject& cursor, Words text) {
        if (auto* label = cursor.GetBelow<UITextReference>()) label->SetText(text);
    }

    void OnReceiveShowCursorAtPositionNotify(const glm::vec3& position, Words text, CursorType type,
                                             Shown response) {
        ShowInField(Add(*fieldTapCursorTemplate, nullptr, position, response), text, type);
    }

    void OnReceiveShowCursorAtUnitNotify(SceneObject& hudRoot, Words text, CursorType type, Shown response) {
        SceneObject& cursor = Add(*unitTapCursorTemplate, &hudRoot, glm::vec3(0), response);
        // Its canvas is seen by the camera that sees the unit's.
        cursor.SetLayerRecursively(Need(hudRoot.GetAbove<Canvas>()).Object().Layer());
        ShowInField(cursor, text, type);
    }

    void OnReceiveShowCursorAtScreenPositionNotify(const glm::vec2& place, Words text, CursorType type,
                                                   CursorSize size, Shown response) {
        // Since the cursor sticks with its root here, its hand is laid flat as well.
        OnReceiveShowCursorAtUINotify(*safeArea, true, place, text, type, size, response);
    }

    void OnReceiveShowCursorAtUINotify(SceneObject& root, bool stickWithRoot, const glm::vec2& place,
                                       Words text, CursorType type, CursorSize size, Shown response) {
        SceneObject& cursor = Add(*uiTapCursorTemplate, &root, {place, 0}, response);
        // The place counts from root, but the cursor then hangs on the safe area, so it keeps its
        // spot when root moves or goes.
        if (!stickWithRoot) cursor.SetParent(safeArea.Get(), Keep::World);
        TutorialTapCursorView& view = ShowTap(cursor, text, type, size);
        // On the map a quest's name stands below the ring.
        if (stickWithRoot) view.LayHandFlat();
        // The way to the chat is as wide as the screen leaves it.
        if (!stickWithRoot && size == CursorSize::Chat)
            view.SetRingSize(Need(root.Get<Rectangle>()).Own().Size() + glm::vec2(ScreenMargin));
    }

    void OnReceiveShowSwipeCursorAtScreenPosition(const glm::vec2& place, Words text, Shown response) {
        ShowGesture(Add(*uiSwipeCursorTemplate, safeArea.Get(), {place, 0}, response), text);
    }

    void OnReceiveShowPinchCursorAtScreenPosition(const glm::vec2& place, Words text, Shown response) {
        ShowGesture(Add(*uiPinchCursorTemplate, safeArea.Get(), {place, 0}, response), text);
    }

    SceneObject* CursorOf(int64_t cursorInstanceId) {
        // One goes with what it hangs on.
        std::erase_if(_cursorInstances, [](const Ref<SceneObject>& cursor) { return !cursor; });
        for (const Ref<SceneObject>& cursor : _cursorInstances) {
            if (cursor->InstanceId() == cursorInstanceId) return cursor.Get();
        }
        return nullptr;
    }

    void OnReceiveMoveCursorToUnitNotify(int64_t cursorInstanceId, SceneObject& hudRoot) {
        SceneObject* const cursor = CursorOf(cursorInstanceId);
        if (!cursor) return;
        // Keeping the world position lets the glide start where the cursor is seen; its end, local
        // 0, is the origin of hudRoot.
        cursor->SetParent(&hudRoot, Keep::World);
        // A glide still running from an earlier move would pull against the new one.
        KillAllOf(*cursor);
        AnimateLocalPosition(*cursor, glm::vec3(0), GlideDuration);
    }

    void OnReceiveHideCursorNotify(int64_t cursorInstanceId) {
        // The entry left in the list is dropped at the next CursorOf.
        if (SceneObject* cursor = CursorOf(cursorInstanceId)) Destroy(cursor);
    }

    void OnReceiveClearAllCursorNotify() {
        // The list is emptied first, and a cursor that has already gone with its parent is
        // skipped.
        for (const Ref<SceneObject>& cursor : std::exchange(_cursorInstances, {})) {
            if (cursor) Destroy(cursor.Get());
        }
    }

    World::Receiver<TutorialCursorMediator> _cursors;
    RoutineSlot _listening;
    std::vector<Ref<SceneObject>> _cursorInstances;
    Ref<SceneObject> _inField;  // the one of them that was placed there last
};

COMPONENT(TutorialTapCursorView);
COMPONENT(TutorialWayView);
COMPONENT(TutorialTapCursorController);

}

}
