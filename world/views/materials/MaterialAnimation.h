#pragma once

#include <optional>

#include "foundation/numbers/MinMaxDistribution.h"
#include "platform/drawing/materials/PropertyBlock.h"
#include "world/views/ViewTypes.h"

namespace Platform {
class Renderer;
}

namespace World {

ENUM(UVSet, (UV0, 0), (UV1, 1));

// How the two sets of texture coordinates of a model are moved in one frame.
class UVTransforms {
  public:
    void Translate(UVSet set, const glm::vec2& offset);
    void Scale(UVSet set, const glm::vec2& scale);
    // In place of any turn or scale before.
    void Rotate(UVSet set, const glm::vec2& pivot, float radians);

    const PropertyBlock::MatrixPair& Matrices() const { return _matrices; }
    // To those that are seen.
    void ApplyTo(const std::vector<Ref<Renderer>>& renderers, PropertyBlock& block) const;

  private:
    PropertyBlock::MatrixPair _matrices{glm::mat4(1), glm::mat4(1)};
};

// Scrolls, turns and scales the textures of its model. Nothing uses it yet.
class MaterialAnimation : public Component {
  public:
    ENUM(Operation, (Translate, 0), (Rotate, 1), (Scale, 2));

    struct OperationInfo {
        UVSet uvSet{};
        Operation operation{};
        // For a turn the offset is the pivot, and the angles are radians.
        Foundation::MinMaxDistribution offsetX, offsetY, speedX, speedY, scaleX, scaleY, rotationRate,
            rotation;
        FIELDS(uvSet, operation, offsetX, offsetY, speedX, speedY, scaleX, scaleY, rotationRate, rotation);
    };

    // A larger one is slower.
    float timeScale = 1;
    std::vector<OperationInfo> operations;
    FIELDS(timeScale, operations);

    // Finds the renderers; without `force` only if there is anything to do.
    void Initialize(bool force);
    UVTransforms At(float time) const;
    void Animate(float time);

    void OnStart() override { Initialize(false); }
    void OnLateUpdate() override;

  private:
    std::vector<Ref<Renderer>> _cachedRenders;
    PropertyBlock _block;
};

// Moves a material's textures by plain speeds or by curves, with angles in degrees. Nothing uses it yet.
class LegacyMaterialAnimation : public Component {
  public:
    ENUM(AnimationType, (Translation, 0), (Rotation, 1), (Scale, 2));
    ENUM(ControlMode, (Curve, 0), (Values, 1));

    struct AnimationInfo {
        ControlMode controlMode = ControlMode::Values;
        UVSet uvSet{};
        AnimationType type{};
        std::optional<Curve> xCurve, yCurve, angleCurve;
        glm::vec2 speed{}, offset{};
        FIELDS(controlMode, uvSet, type, xCurve, yCurve, speed, angleCurve, offset);

        glm::vec2 GetTranslation(float time) const;
        glm::vec2 GetScale(float time) const;
        // In radians.
        float GetAngle(float time) const;
    };

    std::vector<AnimationInfo> animations;
    FIELDS(animations);

    void Initialize();
    UVTransforms At(float time) const;

    void OnStart() override { Initialize(); }
    void OnLateUpdate() override;

  private:
    std::vector<Ref<Renderer>> _cachedRenders;
    PropertyBlock _block;
};

}
