/*
 * Declares the emote task, whose step is moved on by its executions, by answers to its requests
 * and by whoever interrupts or cancels it.
 */
#pragma once

#include "world/player/commands/PlayerCommandExecuteTask.h"

namespace World {

// Plays an emote until anything else is wanted.
class UseEmotionTask final : public PlayerCommandExecuteTask {
  public:
    using Command = PlayerUseEmotionCommand;
    UseEmotionTask(IPlayerCommandExecutor& parent, Command& command);

    int UpdateIntervalFrame() const override { return 2; }
    void Execute() override;
    InterruptResult TryInterrupt(IPlayerCommand& command) override;
    void ForceEnd() override;
    void RequestCancel();

  private:
    // The order counts: TryInterrupt and RequestCancel compare steps with <= and <, and Prepare
    // must stay first because a zeroed step starts there.
    enum class UseEmotionStep {
        Prepare,
        RequestUseEmotion,
        UsingEmotion,
        RequestCancelEmotion,
        EmotionCancelled
    };

    void Enter();
    void OnUseAnswered(int condition);

    const std::shared_ptr<Command> _command;
    TaskSteps<UseEmotionStep> _steps;
};

}
