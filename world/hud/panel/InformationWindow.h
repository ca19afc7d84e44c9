#pragma once

#include "platform/motion/Animation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Graphic.h"
#include "ui/framework/UIBehaviour.h"

namespace World {

using namespace Platform;

// What explains the thing that a finger is held on, and the cursor that points at it.
class InformationWindow : public Tovanel::UI::UIBehaviour {
  public:
    // True also while it closes.
    bool IsShowing() const { return _body->Object().IsActiveInHierarchy(); }
    void ShowInformation();
    void HideInformation();

    virtual void SetCursorPosition(const glm::vec3& pressed);
    void ShowCursor(float alpha);
    void HideCursor();

    FIELDS_AFTER(UIBehaviour, _body, _cursor, _cursorRoot);

  private:
    void OnHidden();

    Ref<CanvasGroup> _body;
    Ref<Graphic> _cursor;
    Ref<SceneObject> _cursorRoot;
    Animation _animationSequence;
    glm::vec3 _bodyOrigin{};
};

}
