/*
 * Puts decal textures on a unit's face from two layers: a current expression that stays, and an
 * animation whose frames are drawn over it. Both can be given as assets or by id; an id is loaded
 * first and then takes the same path. Update moves the animation on and starts blinks when none
 * runs, and after the last frame PlayFrame restores the expression. A load started here is held
 * until its expression or animation is cleared or replaced.
 */
#include "world/views/FaceAnimator.h"

#include "assets/AssetSystem.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Random.h"
#include "world/views/LegacyUnit.h"

namespace World {

namespace {

float TimeBetweenBlinks() { return float(Random::Range(2, 10)); }

}

FaceAnimator::FaceAnimator(LegacyUnit& unit) : _unit(unit), _timeToNextBlink(TimeBetweenBlinks()) {}

void FaceAnimator::Init(Asset<FaceExpressionData> inCombat, Asset<FaceExpressionData> outOfCombat,
                        Asset<FaceAnimationData> blink) {
    _inCombatExpression = std::move(inCombat);
    _outOfCombatExpression = std::move(outOfCombat);
    _blinkAnimation = std::move(blink);
    ClearAnimation();
    ClearExpression();
}

void FaceAnimator::SetDefaultExpression(bool force) {
    SetExpression(_unit.IsInCombat() ? _inCombatExpression : _outOfCombatExpression, force);
}

void FaceAnimator::SetExpression(Asset<FaceExpressionData> expression, bool force) {
    if (expression != _currentExpression) {
        // Clearing comes before the assignment, as it empties _currentExpression too and releases
        // the load behind it.
        ClearExpression();
        _currentExpression = std::move(expression);
    } else if (!force) {
        return;
    }
    if (_currentExpression) ApplyDecals(*_currentExpression);
}

void FaceAnimator::PlayAnimation(Asset<FaceAnimationData> animation) {
    ClearAnimation();
    _currentAnimation = std::move(animation);
    if (_currentAnimation) PlayFrame(0);
}

template <class T>
void FaceAnimator::LoadThen(const std::string& key, void (FaceAnimator::*show)(Load<T>)) {
    Foundation::AssetSystem::LoadAssetAsync<T>(key).CompletedT(
        [this, life = GetLife(), show](Foundation::AsyncOperationHandle<Asset<T>> handle) {
            Load<T> load(handle);
            // life tells whether this animator still exists when the load ends; without that test
            // the call could reach a destroyed object.
            if (life && load.HasSucceeded()) (this->*show)(std::move(load));
        });
}

void FaceAnimator::SetExpression(int32_t id) {
    const auto* const master = Data::MasterDataTable::Get();
    if (const auto* row = master ? master->FaceExpressionTable->Find(id) : nullptr)
        LoadThen(row->DataPath, &FaceAnimator::OnExpressionLoaded);
}

void FaceAnimator::PlayAnimation(int32_t id) {
    const auto* const master = Data::MasterDataTable::Get();
    if (const auto* row = master ? master->FaceAnimationTable->Find(id) : nullptr)
        LoadThen(row->DataPath, &FaceAnimator::OnAnimationLoaded);
}

void FaceAnimator::OnExpressionLoaded(Load<FaceExpressionData> load) {
    SetExpression(load->Result());
    // Stored last, because SetExpression releases the load held so far when the expression
    // changes.
    _expressionLoad = std::move(load);
}

void FaceAnimator::OnAnimationLoaded(Load<FaceAnimationData> load) {
    PlayAnimation(load->Result());
    // An animation without frames has already ended inside PlayAnimation, so its load is not kept.
    if (_currentAnimation) _animationLoad = std::move(load);
}

void FaceAnimator::ClearAnimation() {
    _currentAnimation = {};
    _animationLoad.Release();
}

void FaceAnimator::ClearExpression() {
    _currentExpression = {};
    _expressionLoad.Release();
}

void FaceAnimator::PlayFrame(size_t frameIndex) {
    if (frameIndex >= _currentAnimation->Frames.size()) {
        ClearAnimation();
        // The expression is already the current one, so it takes force to draw it over the last
        // frame.
        return SetExpression(_currentExpression, true);
    }
    const FaceAnimationData::Frame& frame = _currentAnimation->Frames[frameIndex];
    _animationFrameIndex = frameIndex;
    // A Duration of 3 lasts 3 / 30 = 0.1 seconds.
    _timeToNextFrame = float(frame.Duration) * FaceAnimationData::FrameDuration;
    ApplyDecals(frame);
}

void FaceAnimator::ApplyDecals(const FaceDecals& decals) {
    _unit.SetFaceFaceTextures(GetTexture(decals.LeftEye, _unit.Race), GetTexture(decals.RightEye, _unit.Race),
                              GetTexture(decals.Mouth, _unit.Race));
    _unit.ApplyMaterialProperties(false);
}

void FaceAnimator::Update() {
    const auto seconds = float(Clock::GameDelta());
    if (_currentAnimation) {
        _timeToNextFrame -= seconds;
        // At most one frame is passed in each Update, and time that ran over is not carried on.
        if (_timeToNextFrame <= 0) PlayFrame(_animationFrameIndex + 1);
    } else if (_blinkAnimation && _unit.CanBlink()) {
        // The wait runs down only while no animation plays and the unit can blink; otherwise it
        // stands still.
        _timeToNextBlink -= seconds;
        if (_timeToNextBlink > 0) return;
        _timeToNextBlink = TimeBetweenBlinks();
        PlayAnimation(_blinkAnimation);
    }
}

}
