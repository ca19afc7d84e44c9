/*
 * Carries a request for a rating from a cleared quest to a dialog in town, with the save data as
 * the link between them. SetupReviewGuidance marks the review as prepared; the start of a later
 * teleport calls ReviewGuidanceView, which asks if the mark is there and the player is in town.
 * The answer opens either the store page or the contact page.
 */
#include "app/session/ReviewGuidance.h"

#include "app/session/Town.h"
#include "data/events/DialogEvents.h"
#include "data/savedata/ReviewGuidanceSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "network/BuildInformation.h"
#include "network/SystemEvents.h"
#include "network/http/DestinationPointInformation.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Apps.h"

namespace App {

using namespace Network;
using namespace Platform;

COMPONENT(ReviewGuidance);

namespace {

constexpr int32_t ReviewId = 1;
constexpr int32_t DialogId = 200000000, ReviewButtonId = 200010001, ContactButtonId = 200010000;

Data::ReviewGuidanceSaveData* Saved() {
    return Data::SaveDataManager::Get().TryGet<Data::ReviewGuidanceSaveData>();
}

void OnAnswer(int32_t buttonId) {
    // Any other button id opens nothing.
    if (buttonId == ReviewButtonId) ReviewUtil::Request();
    if (buttonId == ContactButtonId) Apps::Open(DestinationPointInformation::Get().ContactUrl());
}

}

void ReviewGuidance::ListenForTeleports() {
    // The subscription is kept so that OnDisabled can end it.
    _teleport = SystemEvents::Get().OnBeginTeleport.Add(Bind<&ReviewGuidance::ReviewGuidanceView>(this));
}

void ReviewGuidance::SetupReviewGuidance() {
    // Without save data nothing is marked, and no dialog will follow.
    if (auto* saved = Saved()) saved->ReviewPreparation(ReviewId);
}

void ReviewGuidance::ReviewGuidanceView() {
    // This comes before the mark is touched, so a teleport that begins elsewhere leaves the
    // question due for a later one.
    if (!IsInTown()) return;
    auto* const saved = Saved();
    if (!saved || !saved->IsReviewPreparation(ReviewId)) return;
    // First, so that ending the game over the dialog does not bring it back.
    saved->ReviewEnd(ReviewId);
    Tovanel::Events::DialogEvent::Show({.MasterDialogNotificationId = DialogId,
                                        .CommentFormatParameter = {DialogId},
                                        .MasterButtonIds = {ReviewButtonId, ContactButtonId},
                                        .OnClick = &OnAnswer});
}

void ReviewUtil::Request() {
    Apps::Open(BuildInformation::Load().StoreUrl);
    Log::Info("Review requested.");
}

}
