/*
 * Four independent components, and the lookup of a component by type name that two of them use for
 * their targets. One reports presses outside its areas, one follows what is hit at the middle of
 * the screen, one switches targets on for a time, and one resizes a panel by dragging. The drag
 * relies on its beginning having stored the sizes and the finger's position.
 */
#include "ui/widgets/helpers/Interactions.h"

#include "platform/core/Log.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Device.h"
#include "platform/ui/touch/Pointers.h"
#include "ui/framework/UIManager.h"

namespace Tovanel::UI {

COMPONENT(OutsideTouchListener);
COMPONENT(InterruptedSwitcher);
COMPONENT(TimeSpanEnabler);
COMPONENT(AdjusterButton);

void OutsideTouchListener::OnEnabled() {
    _presses = Pointers::OnPressed.Add(Bind<&OutsideTouchListener::PointersPressedHandler>(this));
}

const Camera* OutsideTouchListener::SeenBy() const {
    if (_areas.empty() || !_areas.front()) return nullptr;
    const Canvas* const canvas = _areas.front()->Object().GetAbove<Canvas>(Inactive::Include);
    // An overlay canvas may have no touch camera, and null is then the right answer. The current
    // camera of the UIManager stands in for other canvases without one, or where no canvas is
    // found.
    if (canvas && (canvas->TouchCamera() || canvas->IsOverlay())) return canvas->TouchCamera();
    return UIManager::Get() ? UIManager::Get()->CurrentCamera() : nullptr;
}

void OutsideTouchListener::PointersPressedHandler(std::span<const PointerRecord> fingers) {
    if (!Interactable || _isApplicationQuit) return;
    const Camera* const camera = SeenBy();
    // One finger outside is enough for true, even if another is inside. Unset areas contain
    // nothing, so with no areas at all any finger counts as outside.
    OnNotify.RaiseSafely(std::ranges::any_of(fingers, [&](const PointerRecord& finger) {
        return std::ranges::none_of(_areas, [&](const Ref<Rectangle>& area) {
            return area && Contains(*area, finger.Position, camera);
        });
    }));
}

Component* NamedComponent::Get() const {
    if (!object) return nullptr;
    // With several components of that type, the first one is taken.
    const auto found = std::ranges::find_if(object->Components(),
                                            [&](const Component* one) { return one->Type().IsNamed(type); });
    return found == object->Components().end() ? nullptr : *found;
}

void NamedComponent::OnRead(AuthoredReader& reader) const {
    if (!Get()) reader.Complain("the object has no component \"" + type + '"');
}

void InterruptedSwitcher::OnUpdate() {
    const std::vector<Graphic*> hits = Hits(glm::vec2(Device::ScreenWidth(), Device::ScreenHeight()) * 0.5f);
    if (Component* const target = _target.Get())
        target->SetEnabled(!hits.empty() && hits.front()->Object().IsBelow(_canvasRoot->Object()));
}

void TimeSpanEnabler::Execute() {
    Switch(true);
    // Without this the timer of an earlier call would switch the targets off too soon. With 0.1
    // seconds, calls at 0 and 0.06 keep them on until 0.16.
    _tweenTimer.Kill();
    _tweenTimer = CallAfter(_timeSpan, [this] { Switch(false); }).Target(this).RealTime();
}

void TimeSpanEnabler::Switch(bool on) {
    for (const NamedComponent& named : _targets)
        if (Component* const target = named.Get()) target->SetEnabled(on);
}

void AdjusterButton::OnEnabled() {
    Selectable::OnEnabled();
    if (!_targetRect) return;
    glm::vec3 place = Object().WorldPosition();
    place.y = _targetRect->Object().ToWorld({0, -_targetRect->SizeDelta().y, 0}).y;
    Object().SetWorldPosition(place);
}

void AdjusterButton::OnBeginDrag(PointerEvent& event) {
    _positionOnDragStart = event.Position;
    if (_targetRect) _onStartRectSize = _targetRect->SizeDelta();
    _originalRaycastSize = _touchArea->SizeDelta();
    // Only the height of the assist size is authored; the width stays that of the touch area.
    _raycastAssistSize.x = _originalRaycastSize.x;
    _touchArea->SetSizeDelta(_raycastAssistSize);
}

void AdjusterButton::OnDrag(PointerEvent& event) {
    if (!_targetRect) return Log::Info("TargetRect is absent");
    // Positions grow upwards, so dragging down adds height: from 300, a finger going from 500 to
    // 420 gives 380. Measuring from the start of the drag keeps steps from adding up errors.
    const float height = _onStartRectSize.y + _positionOnDragStart.y - event.Position.y;
    _targetRect->SetSizeDelta({_onStartRectSize.x, std::max(height, 0.0f)});
}

void AdjusterButton::OnEndDrag(PointerEvent&) { _touchArea->SetSizeDelta(_originalRaycastSize); }

}
