/*
 * Asks the player to target an enemy and is done once he has. OnQuestPlay sets it going, as both
 * steps are Begin before that and Execute does nothing. Execute then shows the mention, and a word
 * in it brings up the cursor, which follows the nearest enemy until the player takes aim.
 */
#include "data/masterdata/Parameters.h"
#include "features/tutorial/lessons/TutorialProgress.h"
#include "platform/frame/Clock.h"

namespace World {

namespace {

// Seconds in which the quest shows what it asks for.
constexpr double OpeningDuration = 5;

class TutorialProgressStage2 final : public TutorialProgress {
    using Self = TutorialProgressStage2;

  public:
    explicit TutorialProgressStage2(ITutorialProgressor& parent) : TutorialProgress(parent) {
        parent.NotifyPlayerTargetingEnemy += Bind<&Self::OnPlayerTargetingEnemy>(this);
        parent.NotifyTargetingEnemyDead += Bind<&Self::OnTargetingEnemyDead>(this);
        parent.NotifyPlayerDead += Bind<&Self::OnPlayerDead>(this);
        parent.NotifyPlayerRevive += Bind<&Self::OnPlayerRevive>(this);
        parent.NotifyQuestCleared +=
            WhileAlive(*this, [this] { ShowMention(Parameter().Stage2SuccessKillEnemyMentionId()); });
    }

    void OnQuestPlay() override {
        _nextStep = TellToTargetEnemy;
        // Play at second 20 brings the mention at 25 at the earliest.
        _idleTimer = Clock::GameTime() + OpeningDuration;
    }

    void Execute() override {
        if (_idleTimer > Clock::GameTime() || _currentStep == _nextStep) return;
        _currentStep = _nextStep;
        // Whoever has taken aim during the opening is not told to.
        if (_currentStep == TellToTargetEnemy && !_isPlayerTargetedEnemy)
            ShowMention(Parameter().Stage2TellToTargetEnemyMentionId());
    }

  private:
    enum Step { Begin, TellToTargetEnemy, TargetEnemy, End };

    bool AwaitsTarget() const { return _currentStep == TargetEnemy && !_isPlayerTargetedEnemy; }
    void Point() { TargetNearestEnemy(Parameter().Stage1TellToTargetEnemyCursorText()); }

    void OnShowMentionWord(int32_t wordId) override {
        if (wordId != Parameter().Stage2ShowTargetEnemyCursorWordId() || _isPlayerTargetedEnemy) return;
        Point();
        // Taken over by the next Execute; until then AwaitsTarget is still false.
        _nextStep = TargetEnemy;
    }

    void OnPlayerTargetingEnemy() {
        // The mention is cut off the first time only, so later targeting does not end the praise
        // for a cleared quest.
        if (!std::exchange(_isPlayerTargetedEnemy, true)) EndMention();
        HideTargetCursor();
        _nextStep = End;
    }

    void OnPlayerPositionChanged() override {
        if (AwaitsTarget() && IsShowingTargetCursor()) Point();
    }

    void OnTargetingEnemyDead() {
        if (AwaitsTarget() && IsShowingTargetCursor())
            TargetNearestEnemy(Parameter().Stage2TellToTargetEnemyCursorText());
    }

    void OnPlayerDead() {
        // Takes a waiting step at once, so that OnPlayerRevive sees TargetEnemy even if no Execute
        // came in between.
        _currentStep = _nextStep;
        HideTargetCursor();
    }

    void OnPlayerRevive() {
        // The cursor was hidden at death and comes back only if no enemy has been targeted yet.
        if (AwaitsTarget()) Point();
    }

    Step _currentStep = Begin, _nextStep = Begin;
    double _idleTimer = 0;
    bool _isPlayerTargetedEnemy = false;
};

}

std::shared_ptr<TutorialProgress> MakeStage2(ITutorialProgressor& parent) {
    return std::make_shared<TutorialProgressStage2>(parent);
}

}
