#pragma once

#include <vector>

#include "platform/core/Color.h"
#include "platform/core/Enum.h"
#include "platform/core/Event.h"
#include "platform/core/Fields.h"
#include "platform/drawing/pictures/Sprite.h"
#include "platform/scene/Asset.h"
#include "platform/scene/Calls.h"
#include "platform/scene/OptionalRef.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/controls/Pressable.h"
#include "platform/ui/controls/Selection.h"

namespace Platform {

ENUM(LookChange, (None, 0), (Tint, 1), (Sprite, 2));
// Highlighted is what the keyboard means.
ENUM(SelectableState, (Normal, 0), (Highlighted, 1), (Pressed, 2), (Disabled, 3));

struct StateColors {
    Color normal{1, 1, 1, 1};
    Color highlighted{1, 1, 1, 1};
    Color pressed{0.78f, 0.78f, 0.78f, 1};
    Color disabled{0.78f, 0.78f, 0.78f, 0.5f};
    float fadeSeconds = 0.1f;
    FIELDS(normal, highlighted, pressed, disabled, fadeSeconds);
};

// None shows the image's own sprite.
struct StateSprites {
    Asset<Sprite> highlighted, pressed, disabled;
    FIELDS(highlighted, pressed, disabled);
};

// What can be pressed and selected, and shows it on a graphic. One that overrides a hook calls this class's.
class Selectable : public Pressable, public TakesSelect, public TakesDeselect {
  public:
    // None is the graphic on the same object.
    Graphic* GetTarget() const;
    void SetTarget(Graphic* target) { _target = target; }

    void OnPointerDown(PointerEvent& event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnAnimated() override { ShowCurrentState(false); }

    FIELDS_AFTER(Pressable, _target, _lookChange, _colors, _sprites);

  protected:
    void ShowCurrentState(bool instant) override;
    virtual void Show(SelectableState state, bool atOnce);

  private:
    SelectableState State() const;

    OptionalRef<Graphic> _target;
    LookChange _lookChange = LookChange::Tint;
    StateColors _colors;
    StateSprites _sprites;
    bool _selected = false;
};

// Says that it was clicked, and no more.
class PlainButton : public Selectable, public TakesPointerClick, public TakesSubmit {
  public:
    Event<> OnClick;

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override;

    FIELDS_AFTER(Selectable, AS(_calls, "clicked"));

  private:
    void Click();

    std::vector<AuthoredCall> _calls;
};

}
