#pragma once

#include "platform/motion/Animation.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Hooks.h"
#include "platform/ui/Rectangle.h"

namespace Tovanel::UI {

using namespace Platform;

// The ground behind full-screen menus: a picture, and a band above and below it on taller screens.
class UIMenuBg final : public Component, public TakesSizeChange {
  public:
    static constexpr const char* MenuBgTemplatePath = "UI/Templates/UIMenuBg";

    // From its template, hidden, behind all else in the parent.
    static UIMenuBg& Create(SceneObject& parent);

    void Show();
    void Hide(Delegate<void()> onComplete = {});
    void ForceHide();
    float DurationFade() const { return _durationFade; }

    void OnSizeChanged() override;

    FIELDS(_canvasGroup, AS(_bgRectTransform, "picture"), _top, _bottom, _durationFade);

  private:
    Ref<CanvasGroup> _canvasGroup;
    Ref<Rectangle> _bgRectTransform, _top, _bottom;
    float _durationFade = 0.16f;

    Animation _fade;
};

}
