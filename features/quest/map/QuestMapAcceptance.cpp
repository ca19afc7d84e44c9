/*
 * Takes the player from a click on the start button to the departure. A single routine in
 * _departure does the work: it catches up, warns of a coming lottery, checks conditions and cost,
 * asks the servers, and plays the exit if the quest leads away from the map. A step that fails
 * ends the routine, so the request is sent only after the checks before it have passed.
 */
#include "app/session/ProcessingScreen.h"
#include "features/quest/map/QuestMapScenery.h"
#include "features/quest/map/QuestMapView.h"
#include "features/quest/map/QuestMapViewModel.h"
#include "ui/framework/overlays/FadeView.h"

// From the start button to the quest: conditions, cost, the servers' yes, and the way out of the map.
namespace Tovanel::UI {

using Code = Types::QuestAcceptanceResultCode;

void QuestMapViewModel::OnClickedQuestStartButton() {
    QuestMapNodeController* const place = _selectedNodeController;
    if (!place || _departure.Running()) return;
    // A general place opens a menu instead of departing, and an empty one does nothing.
    if (place->IsGeneral()) return RequestOpenMainMenu(place->QuestId());
    if (!place->IsEmpty()) RequestDeparture(*place, false);
}

void QuestMapViewModel::RequestDeparture(QuestMapNodeController& place, bool forceOpenCondition) {
    // A request that comes while a departure is running is dropped, so two clicks can't send two
    // acceptances.
    if (!_departure.Running()) _departure.Start(*this, Depart(&place, forceOpenCondition));
}

Routine<> QuestMapViewModel::Depart(QuestMapNodeController* place, bool forceOpenCondition) {
    if (!co_await CatchUp() || QuestUtility::IsStillOnQuest()) co_return;
    co_await QuestUtility::WarnOfComingLottery(place->QuestId(), place->Model.LottedQuestID,
                                               View().MapInTime());
    if (!co_await CheckConditions(place, forceOpenCondition)) co_return;
    if (!co_await QuestUtility::CheckConsumeCondition(place->GetQuestId(), place->IsCleared())) co_return;
    // Taken before the request, so that the choice of the exit below rests on the state in which
    // the player set out.
    const bool leadsAway = place->CanQuestAccept();
    if (!leadsAway && !place->CanRewardAccept() && !place->CanSkitAccept()) co_return;

    Busy busy;
    const Code code = co_await QuestUtility::RequestAccept(place->QuestId(), place->GetQuestId());
    // The waiting ends here and not with the routine, which still has a refusal to tell or an exit
    // to play.
    busy.Hide();
    if (code != Code::Success) {
        co_await QuestUtility::TellRefusal(code);
        // The map is closed only after the player has been told why.
        if (QuestUtility::IsClosed(code)) View().CloseQuestMap(false, false);
    } else if (leadsAway) {
        co_await PlayAcceptedQuestPerformance();
    }
}

Routine<bool> QuestMapViewModel::CheckConditions(QuestMapNodeController* place, bool forceOpenCondition) {
    // Nothing will come of a reward that has been taken, so it shows no waiting either.
    const TouchBlock block;
    std::optional<Busy> busy;
    if (!place->IsCleared() || !place->IsReward()) busy.emplace();

    const auto conditions =
        co_await QuestUtility::RequestQuestAcceptConditionOrResultCondition(place->QuestId());
    // With forceOpenCondition even achieved conditions give false: their window opens below and
    // the departure ends.
    const bool goesOn = conditions.Acceptance && conditions.Acceptance->IsAchieved && !forceOpenCondition;
    if (conditions.Release) {
        View().OpenQuestReleaseCondition(*conditions.Release);
    } else if (!conditions.Acceptance) {
        QuestUtility::NotifyRequestFailed();
    } else if (!goesOn) {
        View().OpenQuestAcceptanceCondition(*conditions.Acceptance);
    }
    co_return goesOn;
}

Routine<> QuestMapViewModel::PlayAcceptedQuestPerformance() {
    const TouchBlock block;
    const QuestMapPerformanceScope scope(_performanceSection);
    Character().PlayerSetInCombat();
    co_await Seconds(QuestUtility::DeparturePoseSeconds);
    co_await UIManagerUtility::DoFadeOut(QuestUtility::FadeSeconds);
    // Board and windows close only after the fade has been awaited, so their going is hidden
    // behind it.
    _board->NotifyCloseQuestBoard(true);
    GetUIParent().ForceCloseToRoot();
}

}
