/*
 * Turns the frame's pointer records into calls on the objects under each finger. TakeAll gets the
 * records from Input::OnPointers and passes them one by one to Take, which makes a Finger at a
 * press, moves it, and removes it at a release or cancel. A Finger tests what lies under its
 * place, keeps the chain of hovered objects, and decides who gets press, drag, click and drop.
 * Gestures hear of a record after the objects have; the wheel, the gestures' end of frame and the
 * selection come last.
 */
#include "platform/ui/touch/Pointers.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

#include "platform/drawing/Camera.h"
#include "platform/system/Device.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasTree.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/controls/KeyboardBar.h"
#include "platform/ui/controls/Selection.h"
#include "platform/ui/touch/Dispatch.h"
#include "platform/ui/touch/Gestures.h"

namespace Platform {

// Canvases are walked from the last shown to the first and each tree adds to the same list, so
// hits of a later canvas stand before those of an earlier one.
std::vector<Graphic*> Hits(const glm::vec2& point) {
    std::vector<Graphic*> hits;
    const std::vector<Canvas*> canvases = Canvas::Shown();
    for (size_t i = canvases.size(); i-- > 0;) {
        Canvas& canvas = *canvases[i];
        const Camera* const camera = canvas.TouchCamera();
        const auto tree = canvas.Tree();
        // A world canvas without a camera cannot be touched.
        if (!tree || (!camera && !canvas.IsOverlay())) continue;
        // Nor one that fills a camera that is off.
        if (camera && !camera->IsActiveAndEnabled() && canvas.Root().FillsScreen()) continue;
        // Without a camera a pixel is taken as a place in the world: the ray starts one unit
        // before the plane z = 0 and runs straight into it.
        const Ray ray = camera ? camera->Ray(point) : Ray{{point, -1}, {0, 0, 1}};
        const glm::mat4 toCanvas = glm::affineInverse(canvas.Object().WorldMatrix());
        tree->Follow();
        // The origin has w = 1 and is moved with the canvas; the direction has w = 0 and is not.
        tree->Hit({toCanvas * glm::vec4(ray.Origin, 1), toCanvas * glm::vec4(ray.Direction, 0)}, hits);
    }
    return hits;
}

// Hovered reaches up to the root, so an object also counts when the finger is on something below
// it.
bool PointerEvent::IsOver(const SceneObject& object) const {
    return std::find(Hovered.begin(), Hovered.end(), &object) != Hovered.end();
}

namespace Pointers {

constinit Event<std::span<const PointerRecord>> OnPressed;
constinit Event<int64_t> OnEnded;

// 0.15 cm in pixels, but at least 5. At 254 dots per inch that is 254 * 0.15 / 2.54 = 15; at 72 it
// would be 4.25, so 5 counts.
float DragThreshold() { return std::max(Device::DotsPerInch() * 0.15f / 2.54f, 5.0f); }

namespace {

using Objects = std::vector<Ref<SceneObject>>;

template <class Taker>
void Send(SceneObject* object, void (Taker::*hook)(PointerEvent&), PointerEvent& event) {
    Dispatch::Send<Taker>(object, [&](Taker& taker) { (taker.*hook)(event); });
}

class Finger {
  public:
    explicit Finger(const PointerRecord& press) : _event(std::make_shared<PointerEvent>()) {
        _event->Id = press.Id;
        _event->Button = press.Button;
        _event->Position = _event->PressPosition = press.Position;
    }

    int64_t Id() const { return _event->Id; }
    const Objects& Hovered() const { return _event->Hovered; }

    // Hover comes before the rest because UnderFinger reads the list it fills; so enter is heard
    // before down.
    void Press() {
        const std::vector<Graphic*> hits = Hits(_event->Position);
        if (!hits.empty()) _event->PressCamera = hits.front()->GetCanvas()->TouchCamera();
        Hover(hits.empty() ? nullptr : &hits.front()->Object());
        SceneObject* const top = _event->UnderFinger();

        // The keyboard belongs to what is selected.
        const bool isOnKeyboard = top && top->GetAbove<KeyboardBar>();
        if (SceneObject* const selected = Selection::Selected();
            selected && !isOnKeyboard && Dispatch::FindTaker<TakesSelect>(top) != selected)
            Selection::Select(nullptr);

        _click = Dispatch::FindTaker<TakesPointerClick>(top);
        SceneObject* const presses = Dispatch::FindTaker<TakesPointerDown>(top);
        // Without a taker of the press the click's taker stands in, so it hears the release, and
        // an object that takes both click and drag keeps its click when it drags.
        _event->Pressed = presses ? presses : _click.Get();
        Send(presses, &TakesPointerDown::OnPointerDown, *_event);

        _event->Dragged = Dispatch::FindTaker<TakesDrag>(top);
        Send(_event->Dragged.Get(), &TakesPotentialDrag::OnPotentialDrag, *_event);
    }

    // With a threshold of 5, a press at x = 100 that moves to 103 and then 106 begins its drag at
    // the second move. The first OnDrag follows at once, with a Delta of 3 and not 6.
    void Move(const glm::vec2& position) {
        _event->Delta = position - _event->Position;
        _event->Position = position;
        Follow();
        if (_event->Delta == glm::vec2(0)) return;
        if (!_dragging && MayDrag()) BeginDrag();
        if (_dragging) Send(_event->Dragged.Get(), &TakesDrag::OnDrag, *_event);
    }

    // Also while it does not move: things may move below it.
    void Follow() {
        // Receivers that can no longer be reached are let go before the new hit test, so no later
        // event of this finger is sent to them.
        for (Ref<SceneObject>* receiver : {&_event->Pressed, &_event->Dragged, &_click})
            if (!Dispatch::IsReachable(receiver->Get())) *receiver = nullptr;
        const std::vector<Graphic*> hits = Hits(_event->Position);
        Hover(hits.empty() ? nullptr : &hits.front()->Object());
    }

    void Release() {
        Send(_event->Pressed.Get(), &TakesPointerUp::OnPointerUp, *_event);
        SceneObject* const top = _event->UnderFinger();
        // The taker is compared, not the graphic: sliding from a button's label to its icon still
        // clicks the button.
        if (_click && Dispatch::FindTaker<TakesPointerClick>(top) == _click.Get())
            Send(_click.Get(), &TakesPointerClick::OnPointerClick, *_event);
        if (_dragging) Send(Dispatch::FindTaker<TakesDrop>(top), &TakesDrop::OnDrop, *_event);
        End();
    }

    void Cancel() {
        // Emptied before the release is told, so UnderFinger() is null and the receiver can tell
        // this from a real one.
        std::exchange(_event->Hovered, {});
        Send(_event->Pressed.Get(), &TakesPointerUp::OnPointerUp, *_event);
        End();
    }

  private:
    bool MayDrag() const {
        return _event->Dragged && (!_event->UseDragThreshold ||
                                   glm::distance(_event->Position, _event->PressPosition) >= DragThreshold());
    }

    void BeginDrag() {
        _dragging = true;
        Send(_event->Dragged.Get(), &TakesBeginDrag::OnBeginDrag, *_event);
        // One object that has both press and drag keeps its press, and may still be clicked after
        // the drag.
        if (_event->Pressed == _event->Dragged) return;
        // The finger belongs to the drag from here on.
        const Objects hovered = std::exchange(_event->Hovered, {});
        // For the pressed object this looks like a cancel: a button in a list that starts to
        // scroll comes up with nothing under the finger, and with _click gone it is not clicked.
        Send(_event->Pressed.Get(), &TakesPointerUp::OnPointerUp, *_event);
        _event->Hovered = hovered;
        _event->Pressed = _click = nullptr;
    }

    void End() {
        // The flag and the list are taken away before the calls, so a handler finds the drag
        // already over. _entered is used because Cancel has emptied Hovered.
        if (std::exchange(_dragging, false)) Send(_event->Dragged.Get(), &TakesEndDrag::OnEndDrag, *_event);
        for (const Ref<SceneObject>& object : std::exchange(_entered, {}))
            Send(object.Get(), &TakesPointerExit::OnPointerExit, *_event);
    }

    // Compares the chain from the new top to the root with the last one. Going from button A to
    // button B on one panel, A hears exit, then B hears enter, and the panel hears nothing.
    void Hover(SceneObject* top) {
        Objects now;
        for (SceneObject* at = top; at; at = at->Parent()) now.emplace_back(at);
        _event->Hovered = now;
        const Objects before = std::exchange(_entered, now);
        const auto isIn = [](const Objects& list, const Ref<SceneObject>& object) {
            return std::ranges::find(list, object) != list.end();
        };
        for (const auto& object : before)
            if (!isIn(now, object)) Send(object.Get(), &TakesPointerExit::OnPointerExit, *_event);
        for (const auto& object : now)
            if (!isIn(before, object)) Send(object.Get(), &TakesPointerEnter::OnPointerEnter, *_event);
    }

    std::shared_ptr<PointerEvent> _event;
    Ref<SceneObject> _click;
    Objects _entered;
    bool _dragging = false;
};

std::vector<std::unique_ptr<Finger>> s_fingers;

void Take(const PointerRecord& record) {
    if (record.What == PointerRecord::Kind::Press) {
        s_fingers.push_back(std::make_unique<Finger>(record));
        // The finger is in the list before its handlers run, so AnyDown() is true for them.
        s_fingers.back()->Press();
        if (record.Button == 0) Gesture::PutDown(record.Id, record.Position, s_fingers.back()->Hovered());
        return;
    }
    const auto found =
        std::ranges::find(s_fingers, record.Id, [](const auto& finger) { return finger->Id(); });
    if (found == s_fingers.end()) return;
    (*found)->Move(record.Position);
    Gesture::Move(record.Id, record.Position);
    // A release or cancel has run as a move up to here, so hover and drag are at the final place
    // before the finger goes.
    if (record.What == PointerRecord::Kind::Move) return;
    // A handler may begin something that looks at the fingers.
    const std::unique_ptr<Finger> finger = std::move(*found);
    s_fingers.erase(found);
    if (record.What == PointerRecord::Kind::Release) {
        finger->Release();
    } else {
        finger->Cancel();
    }
    Gesture::Lift(record.Id, record.What == PointerRecord::Kind::Cancel);
    OnEnded.RaiseSafely(record.Id);
}

void TurnWheel() {
    const float notches = Input::WheelNotches();
    if (notches == 0) return;
    const std::vector<Graphic*> hits = Hits(Input::WheelPosition());
    Dispatch::Send<TakesWheel>(
        Dispatch::FindTaker<TakesWheel>(hits.empty() ? nullptr : &hits.front()->Object()),
        [&](TakesWheel& taker) { taker.OnWheel(notches); });
}

void TakeAll(std::span<const PointerRecord> records) {
    std::vector<PointerRecord> pressed;
    std::ranges::copy_if(records, std::back_inserter(pressed),
                         [](const auto& record) { return record.What == PointerRecord::Kind::Press; });
    if (!pressed.empty()) OnPressed.RaiseSafely(pressed);
    // Without records the fingers at rest are tested again. In a frame with records, fingers that
    // have none wait.
    if (records.empty())
        for (const auto& finger : s_fingers) finger->Follow();
    for (const PointerRecord& record : records) Take(record);
    TurnWheel();
    Gesture::EndFrame();
    Selection::Update();
}

// Subscribes while the program's statics are set up. That works in any order of source files
// because OnPointers is constinit.
const Subscription s_pointers = Input::OnPointers.Add(&TakeAll);

}

// Mouse buttons count too. During the release of the last finger this is already false, as Take
// removes it first.
bool AnyDown() { return !s_fingers.empty(); }

void ResetForTests() {
    s_fingers.clear();
    Gesture::ResetForTests();
}

}

}
