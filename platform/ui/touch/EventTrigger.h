/*
 * Turns the pointer calls on an object into events that other code can listen to, one for each
 * kind. Each override passes its call to Raise, which uses the kind as an index into one array,
 * and On gives out the same entries for adding handlers. Since the class implements all of these
 * taker interfaces, Dispatch::FindTaker stops at its object while it is active and enabled, even
 * for a kind without handlers.
 */
#pragma once

#include <array>

#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "platform/ui/touch/PointerEvent.h"

namespace Platform {

// The values are indices into _events, so they must run from 0 without gaps.
ENUM(PointerEventKind, (Enter, 0), (Exit, 1), (Down, 2), (Up, 3), (Click, 4), (PotentialDrag, 5),
     (BeginDrag, 6), (Drag, 7), (EndDrag, 8), (Drop, 9));

// Hands the pointer events of its object to whoever asks for them, and keeps all of them from those above.
class EventTrigger final : public Component,
                           public TakesPointerEnter,
                           public TakesPointerExit,
                           public TakesPointerDown,
                           public TakesPointerUp,
                           public TakesPointerClick,
                           public TakesPotentialDrag,
                           public TakesBeginDrag,
                           public TakesDrag,
                           public TakesEndDrag,
                           public TakesDrop {
  public:
    Event<PointerEvent&>& On(PointerEventKind kind) { return _events[size_t(kind)]; }

    void OnPointerEnter(PointerEvent& event) override { Raise(PointerEventKind::Enter, event); }
    void OnPointerExit(PointerEvent& event) override { Raise(PointerEventKind::Exit, event); }
    void OnPointerDown(PointerEvent& event) override { Raise(PointerEventKind::Down, event); }
    void OnPointerUp(PointerEvent& event) override { Raise(PointerEventKind::Up, event); }
    void OnPointerClick(PointerEvent& event) override { Raise(PointerEventKind::Click, event); }
    void OnPotentialDrag(PointerEvent& event) override { Raise(PointerEventKind::PotentialDrag, event); }
    void OnBeginDrag(PointerEvent& event) override { Raise(PointerEventKind::BeginDrag, event); }
    void OnDrag(PointerEvent& event) override { Raise(PointerEventKind::Drag, event); }
    void OnEndDrag(PointerEvent& event) override { Raise(PointerEventKind::EndDrag, event); }
    void OnDrop(PointerEvent& event) override { Raise(PointerEventKind::Drop, event); }

  private:
    void Raise(PointerEventKind kind, PointerEvent& event) { On(kind).RaiseSafely(event); }

    // Sized by the enum, so a new kind gets its event here but still needs its interface and
    // override.
    std::array<Event<PointerEvent&>, Count<PointerEventKind>()> _events;
};

}
