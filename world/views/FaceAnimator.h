#pragma once

#include "assets/operations/OwnedHandle.h"
#include "world/views/FaceData.h"

namespace World {

// Chooses the eyes and the mouth of a unit: an expression that stays, and short animations over it.
class FaceAnimator : public Alive {
  public:
    explicit FaceAnimator(LegacyUnit& unit);

    void Init(Asset<FaceExpressionData> inCombat, Asset<FaceExpressionData> outOfCombat,
              Asset<FaceAnimationData> blink);

    // The usual one in or out of combat.
    void SetDefaultExpression(bool force = false);
    void SetExpression(Asset<FaceExpressionData> expression, bool force = false);
    void PlayAnimation(Asset<FaceAnimationData> animation);
    // By their master rows, once they have loaded.
    void SetExpression(int32_t id);
    void PlayAnimation(int32_t id);

    void ClearAnimation();
    void ClearExpression();

    // Once a frame.
    void Update();

  private:
    template <class T>
    using Load = Foundation::OwnedHandle<Asset<T>>;

    template <class T>
    void LoadThen(const std::string& key, void (FaceAnimator::*show)(Load<T>));
    void OnExpressionLoaded(Load<FaceExpressionData> load);
    void OnAnimationLoaded(Load<FaceAnimationData> load);
    void PlayFrame(size_t frameIndex);
    void ApplyDecals(const FaceDecals& decals);

    LegacyUnit& _unit;
    Asset<FaceExpressionData> _inCombatExpression, _outOfCombatExpression, _currentExpression;
    Asset<FaceAnimationData> _blinkAnimation, _currentAnimation;
    // What brought the current ones, where this has loaded them itself.
    Load<FaceExpressionData> _expressionLoad;
    Load<FaceAnimationData> _animationLoad;
    size_t _animationFrameIndex = 0;
    float _timeToNextFrame = 0, _timeToNextBlink;
};

}
