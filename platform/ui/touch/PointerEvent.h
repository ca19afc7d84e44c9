#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <memory>
#include <vector>

#include "platform/core/Ref.h"

namespace Platform {

class Camera;
class SceneObject;

// One finger, or one button of the mouse, from its press to the last call after its release. All receivers
// get the same object, which keeps up with the finger; who wants it for longer takes shared_from_this().
class PointerEvent : public std::enable_shared_from_this<PointerEvent> {
  public:
    int64_t Id = 0;
    // Widgets take 0 only: a finger, or the left button of the mouse.
    int Button = 0;
    // Pixels of the screen from its lower left corner; Delta is the way since the last event.
    glm::vec2 Position{}, PressPosition{}, Delta{};
    // Through which the pressed canvas is seen: none for an overlay.
    Ref<Camera> PressCamera;
    // What is under the finger, with all above it in the tree; the object on top first.
    std::vector<Ref<SceneObject>> Hovered;
    // Who took the press, and who has the drag that may follow.
    Ref<SceneObject> Pressed, Dragged;
    // Off lets the drag begin with the first pixel. To be set at the press.
    bool UseDragThreshold = true;

    // None over the free screen, when the finger was cancelled, or when a drag took it away.
    SceneObject* UnderFinger() const { return Hovered.empty() ? nullptr : Hovered.front().Get(); }
    bool IsOver(const SceneObject& object) const;
};

// A component takes what it derives from, beside Component. An event goes to all components that take it of
// the object under the finger, or of the nearest one above that has any.
#define TAKES(Name, Hook)                     \
    class Takes##Name {                       \
      public:                                 \
        virtual void Hook(PointerEvent&) = 0; \
                                              \
      protected:                              \
        ~Takes##Name() = default;             \
    }

TAKES(PointerEnter, OnPointerEnter);
TAKES(PointerDown, OnPointerDown);
TAKES(PotentialDrag, OnPotentialDrag);
TAKES(BeginDrag, OnBeginDrag);
// Who takes this one has the drag.
TAKES(Drag, OnDrag);
// In this order on release:
TAKES(PointerUp, OnPointerUp);
TAKES(PointerClick, OnPointerClick);
TAKES(Drop, OnDrop);
TAKES(EndDrag, OnEndDrag);
TAKES(PointerExit, OnPointerExit);
#undef TAKES

// Notches of the mouse wheel, up being positive.
class TakesWheel {
  public:
    virtual void OnWheel(float notches) = 0;

  protected:
    ~TakesWheel() = default;
};

}
