/*
 * Fills a shop banner and decides which overlay and badge it carries. Show stores the schedule and
 * whether the offer is stopped, and BuildLayout works out the rest from these and the schedule's
 * current state.
 */
#include "features/shop/OfferBanner.h"

#include "data/masterdata/EventScheduleExtensions.h"
#include "ui/widgets/ScheduleTexts.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

using namespace Data::EventScheduleExtensions;

std::optional<std::string> ScheduleBadgeText(const Schedule& schedule) {
    if (!schedule || !schedule->NoticeDisplay) return std::nullopt;
    // An open offer shows the time left, any other its next start. Latest stands for no start to
    // come, and then there is no badge.
    if (IsOpen(schedule)) return ScheduleTexts::TimeLeft(TimeLeft(schedule));
    const int64_t start = StartNearDateTime(schedule);
    if (start == Latest) return std::nullopt;
    return ScheduleTexts::Start(ConvertMilliSecondToDatatime(start));
}

void OfferBanner::OnCreated() { Wire(_button, Bind<&OfferBanner::OnClick>(this)); }

void OfferBanner::Show(const std::string& name, const std::string& picture, const Schedule& schedule,
                       const Types::ContentStop& stop) {
    _textName->SetText(name);
    _viewBanner->Setup(picture);
    _schedule = schedule;
    _isStopped = IsStopped(stop);
    BuildLayout();
}

void OfferBanner::BuildLayout() {
    _imageSuspend->SetActive(_isStopped);
    // A stopped offer shows only the suspend overlay, even outside its schedule, so the two never
    // overlap.
    _imageDisable->SetActive(!_isStopped && !IsOpen(_schedule));
    const std::optional<std::string> badge = ScheduleBadgeText(_schedule);
    _badge->SetActive(badge.has_value());
    if (badge) _textTimeLeft->SetText(*badge);
}

}
