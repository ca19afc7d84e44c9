/*
 * Owns one view object, hung at viewHolder, and destroys it when it is replaced or the component
 * ends.
 */
#pragma once

#include "foundation/ManagedBehaviour.h"
#include "world/views/ViewTypes.h"

namespace World {

// The view of a harvest point.
class Harvest : public Foundation::ManagedBehaviour {
  public:
    Ref<SceneObject> viewHolder;
    FIELDS(viewHolder);

    void SetView(SceneObject& view);
    // The holder is scaled, not the view, so the factor outlasts a change of view.
    void SetScale(float scale) { viewHolder->SetLocalScale(glm::vec3(scale)); }
    SceneObject* View() const { return _view.Get(); }

    void OnDestroyed() override { Destroy(_view); }

  private:
    Ref<SceneObject> _view;
};

}
