/*
 * Collects the look of a unit in one set of material properties and hands it on as a property
 * block. The setters for colours and textures merely store values; ApplyMaterialProperties writes
 * them to the body, the current weapon and the accessories. Fades, dissolves and hits build on the
 * same store and apply it themselves.
 */
#include "platform/core/Waits.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/LegacyAccessory.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/materials/Uniforms.h"

namespace World {

namespace {

// With these numbers the holder is moved by 1/6, 2/6, 3/6, 2/6, 1/6 and 0 in frames 1 to 6, so it
// ends at rest without a further step.
constexpr int ShakeMaxFrame = 6;
constexpr int ShakeReturnFrame = 3;
constexpr float ShakeSpeed = 1.0f / 6;

}

void LegacyUnit::SetEyeColors(const Color& iris, const Color& highlights) {
    _materialProperties.EyeColor0 = iris;
    _materialProperties.EyeColor1 = highlights;
}

void LegacyUnit::SetHairColors(const Color& base, const Color& highlights) {
    _materialProperties.HairColor0 = base;
    _materialProperties.HairColor1 = highlights;
}

void LegacyUnit::SetSkinColors(const Color& base, const Color& marks) {
    _materialProperties.SkinColor0 = base;
    _materialProperties.SkinColor1 = marks;
}

void LegacyUnit::SetFaceFaceTextures(std::shared_ptr<Texture> leftEye, std::shared_ptr<Texture> rightEye,
                                     std::shared_ptr<Texture> mouth) {
    if (leftEye) _materialProperties.LeftEyeTex = std::move(leftEye);
    if (rightEye) _materialProperties.RightEyeTex = std::move(rightEye);
    if (mouth) _materialProperties.MouthTex = std::move(mouth);
}

void LegacyUnit::SetDitherAlpha(float alpha, float duration) {
    // An alpha that was never set counts as 0 here, so a first fade starts from 0.
    const auto current = [this] { return _materialProperties.DitherAlpha.value_or(0); };
    if (_materialProperties.DitherAlpha == alpha) return;
    // The earlier fade is ended before the start value is read, or two fades would write the same
    // alpha.
    _ditherValueAnimation.Complete();
    // Without a duration the target is stored at once and shows with the next apply. With one, the
    // start value is stored and `show` moves it on.
    _materialProperties.DitherAlpha = duration > 0 ? current() : alpha;
    if (duration <= 0) return;
    const auto show = [this](float value) {
        _materialProperties.DitherAlpha = value;
        ApplyMaterialProperties();
    };
    _ditherValueAnimation = Animate(current, show, alpha, duration).Target(this);
}

// The reference is to a member that the next call rewrites, so it is no snapshot to keep.
const PropertyBlock& LegacyUnit::GetMaterialProperties() {
    _materialProperties.WriteTo(_propertyBlock);
    return _propertyBlock;
}

void LegacyUnit::ApplyMaterialProperties(bool recursive) {
    const PropertyBlock& block = GetMaterialProperties();
    if (_renderer) _renderer->SetBlock(block);
    if (!recursive) return;
    // A main weapon hidden behind another is passed over; it gets the block in AttachWeapon when
    // it returns.
    if (_currentWeapon) _currentWeapon->ApplyMaterialProperties(block);
    for (const Ref<LegacyAccessory>& accessory : _accessories) {
        if (accessory) accessory->ApplyMaterialProperties(block);
    }
}

void LegacyUnit::SetDissolving(bool on) {
    if (!_renderer) return;
    // Applied even when the state stays the same, so that new dissolve settings show. The keyword
    // is switched on a change alone.
    ApplyMaterialProperties();
    if (std::exchange(_isDissolving, on) == on) return;
    // Creatures of one kind share their materials, and one must not end the dissolve of another.
    for (const Asset<Material>& material : _renderer->OwnMaterials()) {
        if (material) material->SetKeyword(Uniforms::DissolveKeyword, on);
    }
}

void LegacyUnit::OnHitAction(float duration, const Color& hitColor, bool shake, Facing shakeFacing) {
    _hitAction.Start(ReactToHit(duration, hitColor, shake, shakeFacing));
}

// A new hit ends this one wherever it is, and so begins at rest itself.
Routine<> LegacyUnit::ReactToHit(float duration, Color hitColor, bool shake, Facing shakeFacing) {
    const auto moveHolder = [this](float x) {
        if (unitViewHolder) unitViewHolder->SetLocalPosition({x, 0, 0});
    };
    moveHolder(0);
    SetHitColor(hitColor);
    ApplyMaterialProperties();
    // Reckoned before the shake, whose frames count towards the duration. At 60 frames a second a
    // shake takes about 0.1 s, so a hit of 0.3 s waits some 0.2 s more; a shorter one keeps its
    // colour until the shake is over.
    const double end = Clock::GameTime() + duration;

    const float step = shakeFacing == Facing::Right ? -ShakeSpeed : ShakeSpeed;
    // The holder is checked on each round, as it may be gone after a wait.
    for (int frame = 1; shake && frame <= ShakeMaxFrame && unitViewHolder; ++frame) {
        moveHolder(step * float(frame <= ShakeReturnFrame ? frame : ShakeMaxFrame - frame));
        co_await NextFrame();
    }
    co_await Until([end] { return Clock::GameTime() >= end; });

    // A hit cut short by another does not get here, but its successor sets a colour of its own and
    // clears that.
    SetHitColor(Color(0));
    ApplyMaterialProperties();
}

}
