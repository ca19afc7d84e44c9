#pragma once

#include "foundation/numbers/Easing.h"
#include "world/views/ViewTypes.h"

namespace World {

// Only one that chases looks where its target has gone.
ENUM(MissileTargetingType, (None, 0), (Default, 1), (Chase, 2));

struct MissileInfo {
    bool Enabled = false;
    // It leaves at the cast clip's event instead of at the action.
    bool WaitForEvent = false;
    Asset<SceneObject> Template;
    float Speed = 0;
    // It has arrived when it is this near.
    float Length = 0;
    // The flight is even, whatever this says.
    Foundation::Easing::EaseType Easing{};
    MissileTargetingType Targeting{};
    AttachmentName From = AttachmentName::Chest, To = AttachmentName::Chest;
    FIELDS(Enabled, WaitForEvent, Template, Speed, Length, Easing, Targeting, From, To);
};

// The flight of one projectile, in a straight line from one unit to another.
class MissileController {
  public:
    MissileController(const MissileInfo& info, SceneObject& projectile, LegacyUnit& source,
                      LegacyUnit& target);

    SceneObject* Projectile() const { return _projectile.Get(); }
    // False when it has arrived.
    bool Fly(float seconds);

  private:
    const MissileInfo* _info;
    Ref<SceneObject> _projectile;
    Ref<LegacyUnit> _target;
    glm::vec3 _position, _targetPosition;
};

}
