/*
 * Moves texture coordinates over time by building one matrix for each of the two UV sets and
 * handing both to the renderers. Every late update computes the matrices afresh from the game
 * time, so nothing accumulates between frames. The operations run in list order, and that order
 * changes the result. Both components find their renderers in Initialize and do nothing while that
 * list is empty.
 */
#include "world/views/materials/MaterialAnimation.h"

#include "foundation/RendererExtensions.h"
#include "platform/drawing/Renderer.h"
#include "platform/frame/Clock.h"
#include "platform/scene/ComponentFields.h"
#include "world/views/materials/Uniforms.h"

namespace World {

COMPONENT(MaterialAnimation);
COMPONENT(LegacyMaterialAnimation);

namespace {

float ValueOf(const std::optional<Curve>& curve, float time, float otherwise) {
    // Callers pass the neutral value as the fallback: 0 for a shift or an angle, 1 for a scale.
    return curve ? curve->At(time) : otherwise;
}

}

void UVTransforms::Translate(UVSet set, const glm::vec2& offset) {
    _matrices.at(size_t(set))[3] += glm::vec4(offset, 0, 0);
}

void UVTransforms::Scale(UVSet set, const glm::vec2& scale) {
    glm::mat4& matrix = _matrices.at(size_t(set));
    matrix[0][0] *= scale.x;
    matrix[1][1] *= scale.y;
    // The shift made so far is scaled too. From the identity, a shift of 0.5 and then a scale of 2
    // gives 2u + 1, while the other order gives 2u + 0.5.
    matrix[3] *= glm::vec4(scale, 1, 1);
}

void UVTransforms::Rotate(UVSet set, const glm::vec2& pivot, float radians) {
    const glm::vec2 across(std::cos(radians), std::sin(radians)), up(-across.y, across.x);
    glm::mat4& matrix = _matrices.at(size_t(set));
    matrix[0] = {across, 0, 0};
    matrix[1] = {up, 0, 0};
    // Adds the shift that keeps the pivot in place. For a quarter turn about (0.5, 0.5), across is
    // (0, 1) and up is (-1, 0), so the shift is (1, 0), and the pivot maps to (-0.5, 0.5) + (1,
    // 0), which is itself again.
    Translate(set, pivot - across * pivot.x - up * pivot.y);
}

void UVTransforms::ApplyTo(const std::vector<Ref<Renderer>>& renderers, PropertyBlock& block) const {
    block.SetMatrices(Uniforms::UVTransforms, _matrices);
    Foundation::SetMaterialProperties(renderers, block, true);
}

void MaterialAnimation::Initialize(bool force) {
    // If operations are added only after the start, this has to run again, or Animate finds no
    // renderers.
    if (force || !operations.empty()) _cachedRenders = RefsOf(Foundation::GetRenderers(Object()));
}

UVTransforms MaterialAnimation::At(float time) const {
    const float t = time / timeScale;
    UVTransforms transforms;
    for (const OperationInfo& info : operations) {
        const glm::vec2 offset(info.offsetX.Evaluate(t), info.offsetY.Evaluate(t));
        switch (info.operation) {
            case Operation::Translate:
                // The distance is the speed at t times the whole of t, not a sum over the frames.
                transforms.Translate(
                    info.uvSet, offset + glm::vec2(info.speedX.Evaluate(t), info.speedY.Evaluate(t)) * t);
                break;
            case Operation::Rotate:
                // With a rate of 0.5, a t of 4 and a rotation of 1 the angle is 3 radians.
                transforms.Rotate(info.uvSet, offset,
                                  t * info.rotationRate.Evaluate(t) + info.rotation.Evaluate(t));
                break;
            case Operation::Scale:
                transforms.Scale(info.uvSet, {info.scaleX.Evaluate(t), info.scaleY.Evaluate(t)});
        }
    }
    return transforms;
}

void MaterialAnimation::Animate(float time) {
    if (!_cachedRenders.empty() && !operations.empty()) At(time).ApplyTo(_cachedRenders, _block);
}

void MaterialAnimation::OnLateUpdate() { Animate(float(Clock::GameTime())); }

glm::vec2 LegacyMaterialAnimation::AnimationInfo::GetTranslation(float time) const {
    if (controlMode == ControlMode::Values) return speed * time + offset;
    return glm::vec2(ValueOf(xCurve, time, 0), ValueOf(yCurve, time, 0)) + offset;
}

glm::vec2 LegacyMaterialAnimation::AnimationInfo::GetScale(float time) const {
    // The control mode and the speed play no part here; an axis without a curve keeps its size.
    return {ValueOf(xCurve, time, 1), ValueOf(yCurve, time, 1)};
}

float LegacyMaterialAnimation::AnimationInfo::GetAngle(float time) const {
    // Speed and curve are in degrees: a speed.x of 90 after 2 seconds gives 180 degrees, returned
    // as pi.
    return glm::radians(controlMode == ControlMode::Values ? speed.x * time : ValueOf(angleCurve, time, 0));
}

void LegacyMaterialAnimation::Initialize() {
    if (!animations.empty()) _cachedRenders = RefsOf(Foundation::GetRenderers(Object()));
}

UVTransforms LegacyMaterialAnimation::At(float time) const {
    UVTransforms transforms;
    for (const AnimationInfo& info : animations) {
        switch (info.type) {
            case AnimationType::Translation:
                transforms.Translate(info.uvSet, info.GetTranslation(time));
                break;
            case AnimationType::Rotation:
                transforms.Rotate(info.uvSet, info.offset, info.GetAngle(time));
                break;
            case AnimationType::Scale:
                transforms.Scale(info.uvSet, info.GetScale(time));
        }
    }
    return transforms;
}

void LegacyMaterialAnimation::OnLateUpdate() {
    if (!_cachedRenders.empty() && !animations.empty())
        At(float(Clock::GameTime())).ApplyTo(_cachedRenders, _block);
}

}
