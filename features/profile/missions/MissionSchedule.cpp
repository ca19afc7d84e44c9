/*
 * Takes a snapshot of an event schedule at the server's present time and turns it into a phase and
 * a line of text. Of fills the fields, CurrentPhase reads nothing but them, and Text picks the
 * wording by phase, so a snapshot does not move on until Of is called anew.
 */
#include "features/profile/missions/MissionSchedule.h"

#include "data/masterdata/EventScheduleExtensions.h"
#include "network/ServerTime.h"
#include "ui/cards/UiCommonText.h"
#include "ui/widgets/ScheduleTexts.h"

namespace Tovanel::UI {

namespace {

using namespace Data::EventScheduleExtensions;
using MissionText = UiTextOf<UiTextType::UiMissionText>;

enum TextId : int32_t {
    DaysLeft = 10010001,
    BeginsAt = 10010004,
    ReceiveUntil = 10010005,
    Ended = 10010006,
};

std::string DateText(TextId id, int64_t moment) {
    const CalendarTime date = ConvertMilliSecondToDatatime(moment);
    return MissionText::Format(id, date.Month, date.Day, date.Hour, date.Minute);
}

}

MissionSchedule MissionSchedule::Of(const Types::EventSchedule& schedule,
                                    std::optional<int64_t> acceptanceEndTime) {
    const int64_t next = StartNearDateTime(schedule);
    return {.Now = App::ServerNow(),
            .TimeLeft = IsOpen(schedule) ? std::optional(Data::EventScheduleExtensions::TimeLeft(schedule))
                                         : std::nullopt,
            .Start = next == Latest ? BeforeStartNearDateTime(schedule) : next,
            .AcceptanceEndTime = acceptanceEndTime,
            .NoticeDisplay = schedule.NoticeDisplay};
}

// An open window goes before the rest. The bounds are strict: with Start 1000 and
// AcceptanceEndTime 9000, a Now of 5000 is Receipt and one of 9000 is Over.
auto MissionSchedule::CurrentPhase() const -> Phase {
    if (TimeLeft) return Phase::Open;
    if (AcceptanceEndTime && Start < Now && Now < *AcceptanceEndTime) return Phase::Receipt;
    return NoticeDisplay && Now < Start && Start != Latest ? Phase::Announced : Phase::Over;
}

std::string MissionSchedule::Text() const {
    if (TimeLeft) return ScheduleTexts::TimeLeft(*TimeLeft, UiTextType::UiMissionText, DaysLeft);
    if (!NoticeDisplay) return {};
    switch (CurrentPhase()) {
        case Phase::Receipt:
            // Receipt comes only with an AcceptanceEndTime, so there is a value to dereference.
            return DateText(ReceiveUntil, *AcceptanceEndTime);
        case Phase::Announced:
            return DateText(BeginsAt, Start);
        default:
            return MissionText::Reference(Ended);
    }
}

}
