/*
 * Computes and caches the place of objects. A setter stores the local value and reports the
 * change; the world getters call Refresh, which brings the parents up to date first and then
 * rebuilds this object's matrix, rotation and signs. MarkMoved flags a subtree and stops at an
 * object that is already stale, which works because everything below a stale object is stale too.
 */
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

#include "platform/scene/Rotation.h"
#include "platform/scene/SceneObject.h"

// Where an object stands: local values are kept, world values follow from them and the parents on demand.
namespace Platform {

namespace {

// The same turn seen in a mirror whose axes have these signs.
glm::quat Mirrored(const glm::quat& q, const glm::vec3& signs) {
    // With signs (-1, 1, 1) the product is -1: x is kept while y and z are negated, so a turn
    // about x stays and turns about y or z run the other way.
    const float turns = signs.x * signs.y * signs.z;
    return {q.w, q.x * signs.x * turns, q.y * signs.y * turns, q.z * signs.z * turns};
}

// Zero counts as positive. A sign of 0 would wipe out parts of the rotation in Mirrored.
glm::vec3 SignsOf(const glm::vec3& scale) {
    return {scale.x < 0 ? -1.f : 1.f, scale.y < 0 ? -1.f : 1.f, scale.z < 0 ? -1.f : 1.f};
}

}

void SceneObject::MarkMoved() const {
    if (_stale) return;
    _stale = true;
    ++_changes;
    for (const SceneObject* child : _children) child->MarkMoved();
}

void SceneObject::Refresh() const {
    if (!_stale) return;
    if (_parent) _parent->Refresh();
    // The rule is asked after the parent is fresh and before the matrix is built, so the matrix
    // holds the rule's position.
    if (_placeRule) _localPosition = _placeRule->LocalPosition();
    const glm::mat3 turn = glm::mat3_cast(_localRotation);
    // The scale multiplies the columns of the turn: a point is scaled first, then turned, then
    // moved.
    const glm::mat4 local(glm::vec4(turn[0] * _localScale.x, 0), glm::vec4(turn[1] * _localScale.y, 0),
                          glm::vec4(turn[2] * _localScale.z, 0), glm::vec4(_localPosition, 1));
    if (_parent) {
        _world = _parent->_world * local;
        _worldRotation = _parent->_worldRotation * Mirrored(_localRotation, _parent->_worldSigns);
        _worldSigns = _parent->_worldSigns * SignsOf(_localScale);
    } else {
        _world = local;
        _worldRotation = _localRotation;
        _worldSigns = SignsOf(_localScale);
    }
    _stale = false;
}

uint32_t SceneObject::ChangeCount() const {
    // MarkMoved counts nothing while the object is stale. Refreshing here clears the flag, so that
    // the next move after this call changes the count again.
    Refresh();
    return _changes;
}

void SceneObject::FollowRule(Component& component) {
    if (auto* rule = ComponentAs<PlaceRule>(&component)) _placeRule = rule;
}

glm::vec3 SceneObject::LocalPosition() const {
    if (_placeRule) Refresh();
    return _localPosition;
}
glm::vec3 SceneObject::LocalEuler() const { return ToEuler(_localRotation); }

void SceneObject::SetLocalPosition(const glm::vec3& position) {
    // Compares through the getter, because with a rule the stored position may be out of date.
    if (LocalPosition() == position) return;
    // The rule has to learn the position too, or the next Refresh would replace it with the rule's
    // own.
    if (_placeRule) _placeRule->PutAt(position);
    _localPosition = position;
    PlaceChanged();
}
void SceneObject::SetLocalRotation(const glm::quat& rotation) {
    if (_localRotation == rotation) return;
    _localRotation = rotation;
    PlaceChanged();
}
void SceneObject::SetLocalEuler(const glm::vec3& degrees) { SetLocalRotation(FromEuler(degrees)); }
void SceneObject::SetLocalScale(const glm::vec3& scale) {
    if (_localScale == scale) return;
    _localScale = scale;
    PlaceChanged();
}

const glm::mat4& SceneObject::WorldMatrix() const {
    Refresh();
    return _world;
}
glm::vec3 SceneObject::WorldPosition() const { return WorldMatrix()[3]; }
glm::quat SceneObject::WorldRotation() const {
    Refresh();
    return _worldRotation;
}
glm::vec3 SceneObject::WorldEuler() const { return ToEuler(WorldRotation()); }
glm::vec3 SceneObject::WorldScale() const {
    const glm::mat4& world = WorldMatrix();
    // Lengths lose the sign, so mirrored axes come from _worldSigns: a scale of (-2, 1, 1) has
    // lengths 2, 1, 1 and signs -1, 1, 1.
    return glm::vec3(glm::length(glm::vec3(world[0])), glm::length(glm::vec3(world[1])),
                     glm::length(glm::vec3(world[2]))) *
           _worldSigns;
}

void SceneObject::SetWorldPosition(const glm::vec3& position) {
    SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}
void SceneObject::SetWorldRotation(const glm::quat& rotation) {
    if (!_parent) return SetLocalRotation(rotation);
    _parent->Refresh();
    // Solves the formula in Refresh for the local rotation. Mirrored undoes itself, since its
    // factors are 1 or -1.
    SetLocalRotation(Mirrored(glm::inverse(_parent->_worldRotation) * rotation, _parent->_worldSigns));
}
void SceneObject::SetWorldEuler(const glm::vec3& degrees) { SetWorldRotation(FromEuler(degrees)); }

glm::vec3 SceneObject::Right() const { return WorldRotation() * glm::vec3(1, 0, 0); }
glm::vec3 SceneObject::Up() const { return WorldRotation() * glm::vec3(0, 1, 0); }
glm::vec3 SceneObject::Forward() const { return WorldRotation() * glm::vec3(0, 0, 1); }

void SceneObject::LookAt(const glm::vec3& point, const glm::vec3& up) {
    const glm::vec3 way = point - WorldPosition();
    // At the point itself there is no direction to look in, so the rotation stays as it is.
    if (way != glm::vec3(0)) SetWorldRotation(LookRotation(way, up));
}

glm::vec3 SceneObject::ToWorld(const glm::vec3& localPoint) const {
    return glm::vec3(WorldMatrix() * glm::vec4(localPoint, 1));
}

glm::vec3 SceneObject::ToLocal(const glm::vec3& worldPoint) const {
    const glm::mat4& world = WorldMatrix();
    // An object that is scaled to nothing has no inside: everything is at its middle.
    if (glm::determinant(glm::mat3(world)) == 0) return {0, 0, 0};
    return glm::vec3(glm::affineInverse(world) * glm::vec4(worldPoint, 1));
}

}
