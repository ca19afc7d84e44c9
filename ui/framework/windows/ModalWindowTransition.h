#pragma once

#include <any>

#include "ui/framework/graph/UITransitionBehaviour.h"

namespace Tovanel::UI {

class ModalWindowViewBase;
class UIAnimation;

// The edge into a modal window, or that window's edge to its exit: plays "Show" or "Hide" on it. For a window
// that is not modal there is nothing to wait for.
class ModalWindowTransition : public UITransitionBehaviour {
  public:
    // The window that is left, or the one that is entered.
    ENUM(TargetType, (Source, 0), (Destination, 1));

    void OnStart() override;
    void OnUpdate() override;
    bool IsFinished() override;

    // Written only where they are not what the edge suggests.
    FIELDS_AFTER(UITransitionBehaviour, _targetType, _nameAnimation);

  protected:
    TargetType Target() const;

  private:
    std::optional<TargetType> _targetType;
    std::optional<std::string> _nameAnimation;

    Ref<UIBehaviour> _modalViewBase;
    bool _hasBegun = false;
};

// A solo root knows who opened its window, and with what.
class ISourceClassGet {
  public:
    virtual Component* GetSourceClass() = 0;

  protected:
    ~ISourceClassGet() = default;
};
class ISourceValueGet {
  public:
    virtual const std::any& GetSourceValue() = 0;

  protected:
    ~ISourceValueGet() = default;
};

// A modal edge that takes something along. Each of these gives null where nothing fits.
class ModalWindowWithArgTransition : public ModalWindowTransition {
  protected:
    // Who gives: the opener of a solo window, else a behaviour of the source node, else any that is started.
    template <class T>
    T* IGet() const {
        if (auto* solo = GetSourceNodeUIBehaviour<ISourceClassGet>())
            if (T* opener = dynamic_cast<T*>(solo->GetSourceClass())) return opener;
        return FindInSource<T>();
    }
    // Who takes: in the window that opens; for one that closes, in its opener.
    template <class T>
    T* ISet() const {
        if (Target() == TargetType::Source) return GetFromParent<T>();
        T* const found = GetDestinationNodeUIBehaviour<T>();
        return found ? found : DestinationParent().GetEnabledBehaviour<T>();
    }
    // What a solo window was opened with, if it is exactly a T.
    template <class T>
    const T* TrySourceValue() const {
        auto* const solo = FindInSource<ISourceValueGet>();
        return solo ? std::any_cast<T>(&solo->GetSourceValue()) : nullptr;
    }
    // On the node to which the closing window's opener returns, else among the opener's stationary
    // behaviours.
    template <class T>
    T* GetFromParent() const {
        return FirstOf<T>(BehavioursAfterClosing());
    }

  private:
    std::vector<UIBehaviour*> BehavioursAfterClosing() const;
};

// Whether the order is handed over before the window is asked if it is initialized, or after.
enum class HandOver { First, Last };

namespace Details {
template <class Getter, class Order>
std::pair<Getter*, std::decay_t<Order>> GetterOf(Order (Getter::*)());
template <class Getter, class Order>
std::pair<Getter*, std::decay_t<Order>> GetterOf(Order (Getter::*)() const);
template <class Setter, class Order>
Setter* SetterOf(void (Setter::*)(Order));
}

// An edge that hands an order to a window, or a result back from one: the value that a solo window was opened
// with, else what the getter gives.
//
//     struct WeaponOrderTransition
//         : OrderTransition<&IWeaponOrderGet::GetWeaponOrder, &IWeaponOrderSet::SetWeaponOrder> {};
//     COMPONENT(WeaponOrderTransition);
template <auto Get, auto Set, HandOver When = HandOver::First>
class OrderTransition : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        if (When == HandOver::Last) ModalWindowTransition::OnStart();
        using Giving = decltype(Details::GetterOf(Get));
        using Getter = std::remove_pointer_t<typename Giving::first_type>;
        using Setter = std::remove_pointer_t<decltype(Details::SetterOf(Set))>;
        const auto* const given = TrySourceValue<typename Giving::second_type>();
        (Need(ISet<Setter>()).*Set)(given ? *given : (Need(IGet<Getter>()).*Get)());
        if (When == HandOver::First) ModalWindowTransition::OnStart();
    }
};

}
