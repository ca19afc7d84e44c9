/*
 * Moves a projectile in a straight line from an attachment point of one unit to one of another, a
 * step per call of Fly, until it arrives.
 */
#include "world/views/skills/MissileController.h"

#include "platform/drawing/Renderer.h"
#include "world/views/LegacyUnit.h"

namespace World {

MissileController::MissileController(const MissileInfo& info, SceneObject& projectile, LegacyUnit& source,
                                     LegacyUnit& target)
    : _info(&info),
      _projectile(projectile),
      _target(target),
      _position(source.GetAttachmentPosition(info.From)),
      _targetPosition(target.GetAttachmentPosition(info.To)) {
    projectile.SetLocalPosition(_position);
    if (auto* renderer = projectile.GetBelow<Renderer>()) renderer->SetBlock(source.GetMaterialProperties());
}

bool MissileController::Fly(float seconds) {
    // A target that has gone leaves its last known position as the goal.
    if (_info->Targeting == MissileTargetingType::Chase && _target)
        _targetPosition = _target->GetAttachmentPosition(_info->To);
    const glm::vec3 way = _targetPosition - _position;
    const float distance = glm::length(way), step = _info->Speed * seconds;
    // Without a speed its skill would never end.
    const bool flies = _info->Speed > 0 && distance > std::max(_info->Length, step);
    // With Length 0, Speed 10 and 0.1 seconds the step is 1: from a distance of 5 it covers a
    // fifth of the way, from 1 or less it lands on the goal.
    _position = flies ? _position + way * (step / distance) : _targetPosition;
    if (_projectile) _projectile->SetLocalPosition(_position);
    return flies;
}

}
