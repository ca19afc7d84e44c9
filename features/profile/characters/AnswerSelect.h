#pragma once

#include "features/profile/characters/ProfileAnswerModel.h"

// What the opener of ui/profile/AnswerSelect gives and gets:
//     {"window": "ui/profile/AnswerSelect", "in": "AnswerSelectTransition"}
namespace Tovanel::UI {

struct IProfileAnswerModelGet {
    virtual ProfileAnswerModel GetProfileAnswerModel() = 0;
};

// Called when the window has gone. Dirty: the player has applied the choice.
struct IAnswerSelectExitTransitionEndHandler {
    virtual void OnAnswerSelectExitTransitionEnd(const ProfileAnswerModel& model, bool dirty) = 0;
};
// Called when it begins to go. Nothing uses it yet.
struct IAnswerSelectExitTransitionBeginHandler {
    virtual void OnAnswerSelectExitTransitionBegin(const ProfileAnswerModel& model, bool dirty) = 0;
};

}
