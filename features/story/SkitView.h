#pragma once

#include "features/story/Narrative.h"
#include "platform/core/Event.h"
#include "platform/core/Fields.h"

namespace Platform {
class CanvasScaler;
class TapGesture;
}

namespace Tovanel::UI {

class UIBlurBg;
class UIButton;

// At the top of a stage's template: fits the stage to the screen.
class CoNarrative final : public Component {
  public:
    // Half the height that is seen on a screen of 9 to 16 or wider. A narrower one sees more.
    static constexpr float OrthographicSize = 480;

    Narrative* GetNarrative() const { return _narrative.Get(); }
    void AdjustScale();
    // Before it plays: the clips below this object take the place of the stage's own. Nothing uses it yet.
    void SetTimeline(SceneObject& timeline);

    FIELDS(_narrative, _timeline, _canvasScalers);

  private:
    Ref<Narrative> _narrative;
    Ref<SceneObject> _timeline;
    std::vector<Ref<CanvasScaler>> _canvasScalers;
};

// What a skit is shown in: the blurred field behind the stage, and before it the skip button and an area that
// takes all other taps.
class SkitView final : public Component {
  public:
    void InitializeIfNeeded();
    // The view takes the stage over.
    void SetupView(CoNarrative& stage, Delegate<void()> onSingleTap, Delegate<void()> onSkipButtonClicked);
    void ReleaseView();
    bool HasNarrative() const { return bool(_narrativeInstance); }
    Narrative* GetNarrative() const {
        return _narrativeInstance ? _narrativeInstance->GetNarrative() : nullptr;
    }

    bool IsTouchable() const { return _isTouchable; }
    void SetTouchable(bool isTouchable);
    void ShowBlurBg();
    void HideBlurBg();

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { _subscriptions.clear(); }

    FIELDS(_backgroundRoot, _hitRect, _singleTapGesture, _skipButton, _skipButtonRoot);

  private:
    void OnSingleTap();
    void OnSkip() { _onSkipButtonClicked(); }
    bool HasBlurBg() const;

    Ref<SceneObject> _backgroundRoot, _hitRect;
    Ref<TapGesture> _singleTapGesture;
    Ref<UIButton> _skipButton;
    Ref<SceneObject> _skipButtonRoot;

    Ref<UIBlurBg> _blurBg;
    Ref<CoNarrative> _narrativeInstance;
    Delegate<void()> _onSingleTap, _onSkipButtonClicked;
    bool _isTouchable = false;
    TaskSlot _rest;
    std::vector<Subscription> _subscriptions;
};

}
