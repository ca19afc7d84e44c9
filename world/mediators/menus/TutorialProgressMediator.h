/*
 * Carries the tutorial's results to its scene and the scene's requests back. Only the acceptance
 * of the first quest answers through callbacks; the check for a quest in progress returns its
 * answer directly.
 */
#pragma once

#include <cstdint>

#include "world/mediators/Mediator.h"

namespace World {

// The tutorial's stages, for its scene.
struct TutorialProgressMediator : UIMediator {
    Event<int32_t /*masterQuestId*/> NotifyTutorialQuestSucceed, NotifyTutorialQuestFailed;
    Event<> NotifyCameraTutorialCompleted;

    Request<bool()> RequestCheckInprogressQuest;
    Request<void(SuccessResponse, LogicFailedResponse)> RequestAcceptFirstTutorialQuest;
    Request<void()> RequestStartAssetDownloadTutorial, NotifyGameStartButtonClick;
};

}
