#pragma once

#include "data/util/Globals.h"
#include "platform/core/Event.h"
#include "platform/core/Waits.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/controls/ScrollView.h"
#include "platform/ui/touch/Dispatch.h"
#include "platform/ui/touch/Pointers.h"

namespace Tovanel::UI {

using namespace Platform;

// A card that a DragAndDropObject stands beside.
struct IDraggableItem {
    virtual bool IsDraggable() const = 0;
    virtual bool IsClickable() const = 0;
    // Where its swipes go; null for nowhere.
    virtual ScrollView* ScrollRect() const = 0;
};

// What a finger does to a card, or to any card of a list.
template <class T>
struct CardEvents {
    // Every begin has its end, which comes behind the drop, at the end of the frame.
    Event<T&, PointerEvent&> OnBeginDragItem, OnDragItem, OnEndDragItem;
    // The object that was dragged, and the card on which it came down.
    Event<SceneObject&, T&> OnDropItem;
    Event<T&> OnClickedItem, OnPointerEnterItem, OnPointerExitItem;

    // For as long as both live.
    template <std::derived_from<CardEvents> Holder>
    void ForwardTo(Holder& holder) {
        const auto forward = [&]<class... Args>(Event<Args...> CardEvents::* event) {
            this->*event +=
                WhileAlive(holder, [&holder, event](Args... args) { (holder.*event).Raise(args...); });
        };
        for (const auto event :
             {&CardEvents::OnBeginDragItem, &CardEvents::OnDragItem, &CardEvents::OnEndDragItem})
            forward(event);
        forward(&CardEvents::OnDropItem);
        for (const auto event :
             {&CardEvents::OnClickedItem, &CardEvents::OnPointerEnterItem, &CardEvents::OnPointerExitItem})
            forward(event);
    }
};

// Tells a tap, a swipe and a hold that picks the card up apart, for the T on its object. Of all cards of that
// type only one has a finger at a time. A card's own is a class of one line, with COMPONENT(…):
//     class DraggableWeaponObject final : public DragAndDropObject<WeaponDeckEditCardView> {};
template <std::derived_from<IDraggableItem> T>
class DragAndDropObject : public Component,
                          public CardEvents<T>,
                          public TakesPointerClick,
                          public TakesPointerDown,
                          public TakesPointerUp,
                          public TakesDrop,
                          public TakesPointerEnter,
                          public TakesPointerExit,
                          public TakesPotentialDrag,
                          public TakesBeginDrag,
                          public TakesDrag,
                          public TakesEndDrag {
  public:
    void OnCreated() override { _draggableItem = Object().template Get<T>(); }

    void OnPointerDown(PointerEvent& event) override {
        if (!_draggableItem || s_singlePointer) return;
        s_singlePointer = {event.shared_from_this(), this};
        _isDragAndDrop = _isScrolling = false;
        if (_draggableItem->IsDraggable()) _catch.Start(*this, CatchDragAndDrop(Clock::GameTime()));
    }

    void OnPotentialDrag(PointerEvent& event) override {
        event.UseDragThreshold = true;
        if (ScrollView* const scroll = Scroll(); scroll && !IsSecondFinger(event))
            scroll->OnPotentialDrag(event);
    }

    void OnBeginDrag(PointerEvent& event) override {
        if (!_draggableItem || s_singleDrag || IsSecondFinger(event)) return;
        s_singleDrag = {event.shared_from_this(), this};
        _isDragAndDrop &= s_singlePointer.Is(event);
        _isScrolling = !_isDragAndDrop && Scroll();
        if (_isScrolling) Scroll()->OnBeginDrag(event);
    }

    void OnDrag(PointerEvent& event) override {
        if (!_draggableItem || !s_singleDrag.Is(event)) return;
        if (_isDragAndDrop) return this->OnDragItem.Raise(*_draggableItem, event);
        if (Scroll()) Scroll()->OnDrag(event);
    }

    void OnPointerUp(PointerEvent& event) override {
        if (!_draggableItem || !s_singlePointer.Is(event)) return;
        s_singlePointer = {};
        const bool isClickable = _draggableItem->IsClickable();
        if (_isDragAndDrop) return EndDragSoon(event.shared_from_this(), isClickable && IsPutBack(event));
        if (isClickable && event.IsOver(Object()) && !_isScrolling)
            this->OnClickedItem.Raise(*_draggableItem);
    }

    // Taps are told on release; this only keeps them from what is behind the card.
    void OnPointerClick(PointerEvent&) override {}

    void OnDrop(PointerEvent& event) override {
        if (_draggableItem && event.Dragged && s_singleDrag.Is(event) && s_singleDrag.Holder->_isDragAndDrop)
            this->OnDropItem.Raise(*event.Dragged, *_draggableItem);
    }

    void OnEndDrag(PointerEvent& event) override {
        if (!s_singleDrag.Is(event)) return;
        s_singleDrag = {};
        if (!_isDragAndDrop && Scroll()) Scroll()->OnEndDrag(event);
        _isDragAndDrop = _isScrolling = false;
    }

    void OnPointerEnter(PointerEvent& event) override {
        if (_draggableItem && !IsSecondFinger(event)) this->OnPointerEnterItem.Raise(*_draggableItem);
    }
    void OnPointerExit(PointerEvent& event) override {
        if (_draggableItem && !IsSecondFinger(event)) this->OnPointerExitItem.Raise(*_draggableItem);
    }

    // No release will reach it any more.
    void OnDisabled() override {
        if (s_singlePointer.Holder == this) {
            const Finger press = std::exchange(s_singlePointer, {});
            if (_isDragAndDrop) EndDragSoon(press.Event, false);
        }
        if (s_singleDrag.Holder == this) OnEndDrag(*std::shared_ptr(s_singleDrag.Event));
    }

  private:
    struct Finger {
        std::shared_ptr<PointerEvent> Event;
        Ref<DragAndDropObject> Holder;

        explicit operator bool() const { return bool(Holder); }
        bool Is(const PointerEvent& event) const { return Holder && Event->Id == event.Id; }
    };

    static bool IsSecondFinger(const PointerEvent& event) {
        return s_singlePointer && !s_singlePointer.Is(event);
    }
    ScrollView* Scroll() const { return _draggableItem ? _draggableItem->ScrollRect() : nullptr; }

    // One that comes down where it was picked up is a slow tap: a finger trembles, and what tells of the card
    // may cover it by now. A touch that was called off is over nothing.
    bool IsPutBack(const PointerEvent& event) const {
        SceneObject* const below = event.UnderFinger();
        const SceneObject* const taker = Dispatch::FindTaker<TakesDrop>(below);
        return below && (!taker || taker == &Object()) &&
               glm::distance(event.Position, event.PressPosition) < 3 * Pointers::DragThreshold();
    }

    Routine<> CatchDragAndDrop(double pointerDownStartTime) {
        while (!s_singleDrag && s_singlePointer.Holder == this) {
            if (Clock::GameTime() - pointerDownStartTime > Data::Globals::DragStartTime) {
                _isDragAndDrop = true;
                this->OnBeginDragItem.Raise(*_draggableItem, *std::shared_ptr(s_singlePointer.Event));
                co_return;
            }
            co_await NextFrame();
        }
    }

    // The screen waits, since the drop may make a list hide this card.
    void EndDragSoon(std::shared_ptr<PointerEvent> event, bool isTap) {
        Canvas* const screen = Object().template GetAbove<Canvas>(Inactive::Include);
        if (screen && screen->IsActiveAndEnabled() && !Object().IsDying())
            screen->Start(DelayCallEndDrag(std::move(event), isTap));
    }
    Routine<> DelayCallEndDrag(std::shared_ptr<PointerEvent> event, bool isTap) {
        co_await EndOfFrame();
        this->OnEndDragItem.Raise(*_draggableItem, *event);
        if (isTap) this->OnClickedItem.Raise(*_draggableItem);
    }

    static inline Finger s_singlePointer, s_singleDrag;

    Ref<T> _draggableItem;
    RoutineSlot _catch;
    bool _isDragAndDrop = false, _isScrolling = false;
};

}
