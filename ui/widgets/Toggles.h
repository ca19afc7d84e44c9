#pragma once

#include "platform/scene/OptionalRef.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Toggle.h"

// What goes with the platform's toggle.
namespace Tovanel::UI {

using namespace Platform;

// Shows one of two sprites. Without a toggle or an image of its own it takes those on its object.
// Nothing uses it yet.
class SimpleToggle : public Component {
  public:
    virtual void OnToggleValueChanged(bool isOn);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { _changes.End(); }

    FIELDS(_toggle, _image, _toggleOffSprite, _toggleOnSprite);

  private:
    OptionalRef<Toggle> _toggle;
    OptionalRef<Image> _image;
    Asset<Sprite> _toggleOffSprite, _toggleOnSprite;
    Subscription _changes;
};

// A toggle that tells also of clicks that change nothing.
class ClickableToggle final : public Toggle {
  public:
    Delegate<void()> OnClicked;

    void OnPointerClick(PointerEvent& event) override;
};

// A sound for every change of the toggle on its object.
class ToggleSound final : public Component {
  public:
    std::string onSoundName = "Decision", offSoundName = "Cancel";
    FIELDS(onSoundName, offSoundName);

    void OnValueChanged(bool isOn);
    void OnCreated() override;
};

}
