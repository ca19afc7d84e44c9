#pragma once

#include "platform/ui/Image.h"
#include "platform/ui/Rectangle.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// The main behaviour of a modal window. The window stays unseen, with touches blocked, until it is
// initialized; then it plays its state "Show", and "Hide" when it closes.
class ModalWindowViewBase : public UIBehaviour {
  public:
    ENUM(BgType, (WithButton, 0), (WithoutButton, 1));

    virtual bool IsInitialized() const = 0;

    // For a window that is drawn from pictures: the kit's follow their contents by themselves.
    // Nothing uses it yet.
    void SetBgType(BgType typeRequest);

    FIELDS_AFTER(UIBehaviour, _buttonSpaceHeight, _bgSprite, _imageBg, _transformBody);

  private:
    float _buttonSpaceHeight = 123;
    // One for each BgType.
    std::vector<Asset<Sprite>> _bgSprite;
    OptionalRef<Image> _imageBg;
    OptionalRef<Rectangle> _transformBody;
};

// A modal window with authored calls at its start and end. Who overrides these hooks calls them here.
class ModalWindowViewBaseWithEvent : public ModalWindowViewBase {
  public:
    void OnStart() override;
    void OnEnd() override;

    std::vector<AuthoredCall> onStartEvent, onEndEvent;
    FIELDS_AFTER(ModalWindowViewBase, onStartEvent, onEndEvent);
};

}
