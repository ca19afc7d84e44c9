/*
 * Lays the icons out as a ring and turns drags, flicks, wheel notches and taps into a chosen job.
 * ScrollTo places the icons, GlideTo animates ScrollTo towards a whole icon, and the icon nearest
 * to x = 0 counts as selected. Drags, flicks and the wheel raise ChangeJob on the way; MoveTo
 * glides to a known job without raising it, for taps and for choices made elsewhere.
 */
#include "features/equipment/jobs/JobReel.h"

#include <algorithm>
#include <cmath>

#include "app/session/FrameRateController.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"

namespace Tovanel::UI {

COMPONENT(JobReelIcon);
COMPONENT(JobReelController);

namespace {

constexpr float SettleSeconds = 0.3f;

}

void JobReelIcon::SetJobInformation(const JobModel& model) {
    JobId = model.Id;
    _image->SetSprite(model.Assets->JobIcon.Shared());
}

void JobReelIcon::SetPlacement(const glm::vec2& position, float scale) {
    _rectArea->SetAnchoredPosition(position);
    Object().SetLocalScale({scale, scale, 1});
}

// Only x counts, and the width is taken as scaled: an icon 180 wide at scale 0.5 accepts taps less
// than 45 from its middle.
bool JobReelIcon::IsTapTarget(const glm::vec2& tap) const {
    return std::abs(tap.x - X()) < _rectArea->Width() * Object().LocalScale().x / 2;
}

void JobReelController::Initialize(int32_t currentJobId, std::vector<JobModel> models) {
    for (const Ref<JobReelIcon>& icon : _icons) Destroy(&icon->Object());
    _icons.clear();
    // The glide and the drag have to end with the old icons, as ChooseSelected needs at least one.
    _inertialAnimation.Kill();
    _dragInfo.reset();
    _scrollPosition = 0;
    _creation.Start(*this, CreateIcons(currentJobId, std::move(models)));
}

Routine<> JobReelController::CreateIcons(int32_t currentJobId, std::vector<JobModel> models) {
    if (models.empty() || _iconInterval <= 0) co_return;
    // The viewport has its width by then.
    co_await EndOfFrame();
    // Enough to fill the viewport, and two more for the wrap. Whole sets of the jobs are added, so
    // that their order holds across the ring's seam: a width of 1000 at 200 needs 7, and 3 jobs
    // make 9.
    const size_t needed = size_t(std::ceil(_iconsViewport->Width() / _iconInterval)) + 2;
    while (_icons.size() < needed)
        for (const JobModel& model : models)
            _icons.emplace_back(*Instantiate(_iconTemplate, &_iconsViewport->Object()))
                ->SetJobInformation(model);

    const auto current = std::ranges::find(models, currentJobId, &JobModel::Id);
    if (current == models.end()) co_return Log::Info(Format("Not found job Id : {0}", currentJobId));
    ScrollTo(-float(current - models.begin()) * _iconInterval);
}

void JobReelController::ScrollTo(float position) {
    if (_icons.empty()) return;
    const float length = _iconInterval * float(_icons.size());
    const float rightEnd = (_iconsViewport->Width() + _iconInterval) / 2;
    // Brings the position into the range from 0 to the ring's length. With 9 icons at 200 in a
    // viewport of 1000, -400 becomes 1400, which is past the right end of 600 and wraps to -400,
    // so the third icon lands at 0.
    float x = _scrollPosition = position - std::floor(position / length) * length;
    for (const Ref<JobReelIcon>& icon : _icons) {
        if (x > rightEnd) x -= length;
        icon->SetPlacement({x, 0}, _iconScale);
        x += _iconInterval;
    }
}

void JobReelController::GlideTo(float position, double seconds, bool choosesOnTheWay) {
    const auto step = [this, choosesOnTheWay](float value) {
        ScrollTo(value);
        if (choosesOnTheWay) ChooseSelected();
    };
    // Rounds to a whole icon, so that one ends in the middle. The target is not wrapped, so the
    // glide crosses the ring's seam without turning back.
    const float snapped = std::nearbyint(position / _iconInterval) * _iconInterval;
    _inertialAnimation.Kill();
    _inertialAnimation = Animate([from = _scrollPosition] { return from; }, step, snapped, seconds)
                             .Ease(Ease::OutSine)
                             .Target(this);
}

int JobReelController::SelectedIndex() const {
    const auto distance = [](const Ref<JobReelIcon>& icon) { return std::abs(icon->X()); };
    return int(std::ranges::min_element(_icons, {}, distance) - _icons.begin());
}

void JobReelController::ChooseSelected() {
    ChangeJob.Raise(this, _icons[size_t(SelectedIndex())]->JobId, _scrollDelta > 0);
}

glm::vec2 JobReelController::LocalPlace(const PointerEvent& event) const {
    return ScreenToLocal(*_iconsViewport, event.Position, event.PressCamera.Get()).value_or(glm::vec2(0));
}

void JobReelController::OnBeginDrag(PointerEvent& event) {
    if (_dragInfo || _icons.empty()) return;
    _inertialAnimation.Kill();
    _scrollDelta = 0;
    _dragInfo = DragInfo{event.Id, LocalPlace(event)};
}

void JobReelController::OnDrag(PointerEvent& event) {
    const glm::vec2 place = LocalPlace(event);
    if (!_dragInfo || _dragInfo->Id != event.Id || _dragInfo->Position == place) return;
    _scrollDelta = place.x - std::exchange(_dragInfo->Position, place).x;
    ScrollTo(_scrollPosition + _scrollDelta);
    ChooseSelected();
}

void JobReelController::OnEndDrag(PointerEvent& event) {
    if (!_dragInfo || _dragInfo->Id != event.Id) return;
    _dragInfo.reset();
    // Takes the last drag step as the speed per frame. At 60 FPS, a step of 20 with rates of 4 and
    // 100 gives a way of 300 and 0.2 seconds, which SettleSeconds raises to 0.3.
    const float speed = Need(App::FrameRateController::Get()).FPS * _scrollDelta;
    const float way = _inertialDistanceRate > 0 ? speed / _inertialDistanceRate : 0;
    const float seconds = _inertialTimeRate > 0 ? std::abs(_scrollDelta) / _inertialTimeRate : 0;
    GlideTo(_scrollPosition + way, std::max(seconds, SettleSeconds), true);
}

void JobReelController::OnPointerClick(PointerEvent& event) {
    if (_dragInfo) return;
    const glm::vec2 tap = LocalPlace(event);
    for (const Ref<JobReelIcon>& icon : _icons) {
        if (!icon->IsTapTarget(tap)) continue;
        const bool fromLeft = icon->X() < _icons[size_t(SelectedIndex())]->X();
        MoveTo(icon->JobId, fromLeft);
        ChangeJob.Raise(this, icon->JobId, fromLeft);
    }
}

void JobReelController::OnWheel(float notches) {
    if (_dragInfo || _icons.empty()) return;
    // Only the sign is used from here on, for the direction that ChooseSelected reports.
    _scrollDelta = notches;
    GlideTo(_scrollPosition + notches * _iconInterval, SettleSeconds, true);
}

void JobReelController::SetInformation(IJobChangeOperator* cause, const JobModel& model, bool fromLeft) {
    // The reel's own event comes back here too, and following it would replace the drag or glide
    // that raised it.
    if (cause != this) MoveTo(model.Id, fromLeft);
}

// Counts along the ring from the selected icon, so that it also arrives from the middle of another move.
void JobReelController::MoveTo(int32_t jobId, bool fromLeft) {
    const int count = int(_icons.size());
    if (count == 0) return;
    const int selected = SelectedIndex(), direction = fromLeft ? 1 : -1;
    int steps = 0;
    // With 9 icons and index 2 selected, index 8 is 3 steps away from the left. A job that is not
    // found gives count steps, which the remainder below turns into 0, so the reel only settles.
    while (steps < count && _icons[size_t((selected - direction * steps + count) % count)]->JobId != jobId)
        ++steps;
    GlideTo(_scrollPosition + _iconInterval * float(direction * (steps % count)), SettleSeconds, false);
}

}
