/*
 * Carries an emote from a check of the player's state through a request to its cancellation. Each
 * execution first moves to the step asked for and does its entry work once, then looks at what
 * should follow. Answers and interruptions set the next step, except that a refused request
 * finishes the task at once.
 */
#include "world/player/commands/UseEmotionTask.h"

#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/PlayerUseEmotionSequencer.h"

namespace World {

UseEmotionTask::UseEmotionTask(IPlayerCommandExecutor& parent, Command& command)
    : PlayerCommandExecuteTask(parent), _command(command.Kept()) {
    if (!Field.Own<UnitViewNode>()) Finish();
}

void UseEmotionTask::Execute() {
    using enum UseEmotionStep;
    if (_steps.Advance()) Enter();
    if (_steps.Current == Prepare) {
        // Nothing has been sent yet, so a player who fights or moves goes straight to
        // EmotionCancelled, and no cancellation is requested.
        const bool isOccupied = Field.IsUnitInCombat(Field.PlayerId()) || Field.IsMoving();
        _steps.Next = isOccupied ? EmotionCancelled : RequestUseEmotion;
    } else if (_steps.Current == UsingEmotion && !Field.Own<UnitViewNode>()) {
        RequestCancel();
    } else if (_steps.Current == EmotionCancelled) {
        Finish();
    }
}

void UseEmotionTask::Enter() {
    using enum UseEmotionStep;
    if (_steps.Current == RequestUseEmotion) {
        Parent.RequestUseEmotion(*_command, Answered([this](int condition) { OnUseAnswered(condition); }));
        Parent.StopMove();
    } else if (_steps.Current == RequestCancelEmotion) {
        Parent.RequestCancelEmotion(*_command, Answered([this](int) { _steps.Next = EmotionCancelled; }));
    }
}

void UseEmotionTask::OnUseAnswered(int condition) {
    if (condition != PlayerUseEmotionCondition::RequestUseEmotionSuccess) return Finish();
    // An interruption may already have asked for another step while the answer was under way;
    // RestsIn keeps the answer from overwriting it.
    if (_steps.RestsIn(UseEmotionStep::RequestUseEmotion)) _steps.Next = UseEmotionStep::UsingEmotion;
}

InterruptResult UseEmotionTask::TryInterrupt(IPlayerCommand& command) {
    using enum UseEmotionStep;
    if (_steps.Current == Prepare) return Success;
    // The next emote takes this one's place on the server by itself.
    if (_steps.Current <= UsingEmotion)
        _steps.Next =
            command.CommandType() == CommandType::UseEmotion ? EmotionCancelled : RequestCancelEmotion;
    return ReserveAsNextTask;
}

void UseEmotionTask::ForceEnd() {
    using enum UseEmotionStep;
    // An emote whose request is still unanswered is cancelled as well, since it may yet be
    // accepted.
    if (_steps.Current == RequestUseEmotion || _steps.Current == UsingEmotion)
        Parent.RequestCancelEmotion(*_command, {});
}

// Once the request has gone out, its answer ends the task.
void UseEmotionTask::RequestCancel() {
    if (_steps.Current < UseEmotionStep::RequestCancelEmotion)
        _steps.Next = UseEmotionStep::RequestCancelEmotion;
}

}
