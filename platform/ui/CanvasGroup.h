#pragma once

#include "platform/core/Fields.h"
#include "platform/scene/Component.h"

namespace Platform {

// What holds for its object and all below on a canvas, together with the groups above.
class CanvasGroup final : public Component {
  public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    bool IsGrey() const { return _grey; }
    void SetGrey(bool grey) { _grey = grey; }
    // Whether buttons and the like may be used.
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable);
    // Off lets fingers through to what lies behind.
    bool TakesHits() const { return _takesHits; }
    void SetTakesHits(bool takes) { _takesHits = takes; }
    bool IgnoresGroupsAbove() const { return _ignoreAbove; }
    void SetIgnoresGroupsAbove(bool ignores);

    // Asks all groups from the object up to the first that ignores those above.
    static bool AllowInteraction(const SceneObject& object) { return !Forbidding(object); }
    // The nearest that does not allow it.
    static const CanvasGroup* Forbidding(const SceneObject& object);

    void OnEnabled() override { Tell(); }
    void OnDisabled() override { Tell(); }
    void OnAnimated() override { Tell(); }

    FIELDS(_alpha, _grey, _interactable, _takesHits, _ignoreAbove);

  private:
    void Tell();

    float _alpha = 1;
    bool _grey = false;
    bool _interactable = true, _takesHits = true, _ignoreAbove = false;
};

}
