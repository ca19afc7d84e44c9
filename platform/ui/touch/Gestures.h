#pragma once

#include <deque>
#include <glm/vec2.hpp>
#include <vector>

#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/scene/OptionalRef.h"
#include "platform/scene/SceneObject.h"

namespace Platform {

// A finger as gestures see it.
struct GestureFinger {
    int64_t Id = 0;
    glm::vec2 Start{}, Position{};
    glm::vec2 Step{};  // since the last frame
    // What was under it when it went down, the topmost first. On the free screen nothing.
    std::vector<Ref<SceneObject>> Pressed;
    // Where it was at which time, in the last moments.
    std::deque<std::pair<double, glm::vec2>> Trail;

    bool HasDragged = false;
};

// What several fingers mean together. A gesture listens to one element with all below it, or without one to
// the free screen: fingers that went down on a canvas are none of its. Places are pixels.
class Gesture : public Component {
  public:
    OptionalRef<SceneObject> element;
    FIELDS(element);

    void OnEnabled() override;
    void OnDisabled() override;

    // For the frame.
    static void PutDown(int64_t id, const glm::vec2& place, std::vector<Ref<SceneObject>> pressed);
    static void Move(int64_t id, const glm::vec2& place);
    static void Lift(int64_t id, bool cancelled);
    static void EndFrame();
    static void ResetForTests();

  protected:
    // Taps hear of an event first, then drags, pinches and flicks.
    explicit Gesture(int rank) : _rank(rank) {}

    using Fingers = std::vector<GestureFinger*>;
    // Each with the gesture's fingers that are down, this one among them.
    virtual void Down(const Fingers&, GestureFinger&) {}
    virtual void Up(const Fingers&, GestureFinger&, bool /*cancelled*/) {}
    virtual void Moved(const Fingers&) {}
    virtual void Forget() {}

    bool ListensTo(const std::vector<Ref<SceneObject>>& pressed) const;

  private:
    Fingers OwnFingers() const;
    template <class Call>
    static void Tell(const Call& call);

    const int _rank;
};

class TapGesture final : public Gesture {
  public:
    TapGesture() : Gesture(0) {}

    // The first finger is down; it was lifted before it dragged and before a second one came.
    Event<> Possible, Ended;
    const glm::vec2& Position() const { return _position; }

    FIELDS_AFTER(Gesture);

  private:
    void Down(const Fingers& fingers, GestureFinger& finger) override;
    void Up(const Fingers& fingers, GestureFinger& finger, bool cancelled) override;
    void Forget() override { _possible = false; }

    glm::vec2 _position{};
    bool _possible = false;
};

// One finger. A second one ends it, and the one that is left over starts no new one.
class DragGesture final : public Gesture {
  public:
    DragGesture() : Gesture(1) {}

    Event<> Began, Ended;
    // At most once a frame, with all of the frame's movement.
    Event<const glm::vec2&> Stepped;

    FIELDS_AFTER(Gesture);

  private:
    void Down(const Fingers& fingers, GestureFinger& finger) override;
    void Up(const Fingers& fingers, GestureFinger& finger, bool cancelled) override;
    void Moved(const Fingers& fingers) override;
    void Forget() override { _dragging = false; }
    void Follow(GestureFinger& finger);
    void End();

    bool _dragging = false, _spoiled = false;
};

// Two fingers, or the wheel of a mouse.
class PinchGesture final : public Gesture {
  public:
    PinchGesture() : Gesture(2) {}

    // Above 1 they spread, below 1 they close.
    Event<float> Scaled;

    FIELDS_AFTER(Gesture);

  private:
    void Down(const Fingers& fingers, GestureFinger& finger) override;
    void Up(const Fingers& fingers, GestureFinger& finger, bool cancelled) override;
    void Moved(const Fingers& fingers) override;
    void TakeWheel();

    float _distance = 0;
};

// A finger lifted in full swing. It comes after the end of the drag.
class FlickGesture final : public Gesture {
  public:
    FlickGesture() : Gesture(3) {}

    // With the movement of the last tenth of a second.
    Event<const glm::vec2&> Flicked;

    FIELDS_AFTER(Gesture);

  private:
    void Down(const Fingers& fingers, GestureFinger& finger) override;
    void Up(const Fingers& fingers, GestureFinger& finger, bool cancelled) override;

    bool _spoiled = false;
};

}
