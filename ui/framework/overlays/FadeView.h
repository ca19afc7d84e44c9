#pragma once

#include "platform/ui/Graphic.h"
#include "ui/framework/UIBehaviour.h"

namespace Tovanel::UI {

// Darkens the whole screen and clears it again, with touches blocked meanwhile. It begins dark.
class FadeView final : public UIBehaviour {
  public:
    // Only a clear screen fades out, and only a covered one fades in. A fade goes on without its caller.
    Routine<> FadeOut(float duration);
    Routine<> FadeIn(float duration);
    Routine<> DoFade(float from, float to, float duration, Delegate<void()> onFinish = {});
    bool IsAlreadyFadeIn() const { return !_blackGraphic->IsEnabled(); }

    void OnStart() override { _blackGraphic->SetEnabled(true); }

    FIELDS_AFTER(UIBehaviour, _blackGraphic);

  private:
    void SetAlpha(float alpha);

    Ref<Graphic> _blackGraphic;
    RoutineSlot _fade;
};

// co_await UIManagerUtility::DoFadeOut(0.25f);
namespace UIManagerUtility {

FadeView* GetFadeView();
inline bool HasFadeView() { return GetFadeView(); }

// Without the view these log, and there is nothing to wait for.
Routine<> DoFadeOut(float duration);
Routine<> DoFadeIn(float duration);

}

}
