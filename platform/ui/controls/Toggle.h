#pragma once

#include "platform/scene/OptionalRef.h"
#include "platform/ui/controls/Selectable.h"

namespace Platform {

class ToggleGroup;

// Is on or off, and reports real changes only, also those made by code.
class Toggle : public Selectable, public TakesPointerClick {
  public:
    Event<bool> Changed;

    bool IsOn() const { return _isOn; }
    void Set(bool on);
    // The others of its group still go off, as silently.
    void SetSilently(bool on);
    ToggleGroup* Group() const { return _group.Get(); }
    void SetGroup(ToggleGroup* group);

    void OnPointerClick(PointerEvent& event) override;
    void OnEnabled() override;

    FIELDS_AFTER(Selectable, _isOn, _check, _group, AS(_calls, "changed"));

  private:
    friend class ToggleGroup;
    void Switch(bool on, bool silently);
    void ShowCheck(bool on);

    bool _isOn = false;
    OptionalRef<Graphic> _check;  // seen while it is on, with its children
    OptionalRef<ToggleGroup> _group;
    std::vector<AuthoredCall> _calls;
};

// At most one of the toggles that name it is on.
class ToggleGroup final : public Component {
  public:
    // Whether a tap may switch the last one off.
    bool allowNone = false;
    FIELDS(allowNone);

  private:
    friend class Toggle;
    std::vector<Ref<Toggle>> _toggles;
};

}
