/*
 * Asks the guide for the state of the service and turns the answer into a bool, with or without
 * telling the player. CheckWithDialog also gives true for a service that has ended, but shows no
 * dialog for it, so its caller must tell that case apart through the guide.
 */
#include "app/scenes/MaintenanceStateChecker.h"

#include "app/session/NowLoadingView.h"
#include "data/events/DialogEvents.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/system/Apps.h"

namespace App::MaintenanceStateChecker {

using namespace Network;
using namespace Platform;
using namespace Tovanel::Events;

namespace {

constexpr int32_t MaintenanceDialogId = 8000002, NetworkErrorDialogId = 8000004;
constexpr int32_t OfficialSiteButtonId = 10002, OfficialAccountButtonId = 20000;

// Other buttons, such as Close, do nothing here; ShowAsync ends the wait for them.
void OnClickButton(int32_t buttonId) {
    const auto& guide = DestinationPointInformation::Get();
    if (buttonId == OfficialSiteButtonId) Apps::Open(guide.OfficialSiteUrl());
    if (buttonId == OfficialAccountButtonId) Apps::Open(guide.OfficialTwitterUrl());
}

}

Routine<bool> Check() {
    const MaintenanceResult status = co_await DestinationPointInformation::Get().RequestMaintenanceState();
    co_return status.State != StateType::Operational;
}

Routine<bool> CheckWithDialog() {
    const MaintenanceResult status = co_await DestinationPointInformation::Get().RequestMaintenanceState();
    // An ended service gives true at once and an open one false. The bootstrap scene leads an
    // ended one to its closure, so a dialog about the network would mislead.
    if (status.State == StateType::Operational || status.State == StateType::End)
        co_return status.State == StateType::End;

    // Begins as the network error dialog with only a Close button, which then serves every
    // remaining state except maintenance.
    DialogEvent dialog{.DisplayPriority = DisplayPriority::System,
                       .MasterDialogNotificationId = NetworkErrorDialogId,
                       .MasterButtonIds = {CommonButton::Close},
                       .DefaultButton = CommonButton::Close,
                       .OnClick = &OnClickButton};
    // A maintenance changes the dialog's text, puts the guide's message into it and adds the
    // button for the official site beside Close.
    if (status.State == StateType::UnderMaintenance) {
        dialog.MasterDialogNotificationId = MaintenanceDialogId;
        dialog.CommentFormatParameter = {status.Message};
        dialog.MasterButtonIds.push_back(OfficialSiteButtonId);
    }
    // Nothing more will load.
    Tovanel::UI::NowLoadingView::Hide();
    co_await DialogEvent::ShowAsync(std::move(dialog));
    co_return true;
}

}
