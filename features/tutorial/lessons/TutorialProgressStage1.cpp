/*
 * Teaches a new player to walk, target an enemy, use a card and draw a new one. The parent's
 * notices set flags for what has been done, and Execute moves through the steps: StepAfter picks
 * the next from the flags and the player's state, ChangeStep speaks and points, and Remind points
 * again when nothing happens. A flag may be set long before its step comes, and its mention is
 * then left out. Death or leaving the fight diverts the later steps until the player is back in
 * combat.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/tutorial/lessons/TutorialProgress.h"
#include "ui/framework/UIManager.h"
#include "world/ecs/components/ActivatableWeapon.h"
#include "world/hud/panel/ActiveWeaponPanelView.h"

namespace World {

namespace {

// The first delays the spoken reminder on the walk, the second the return of a cursor, the third
// how long the player stands still before the hand leads on.
constexpr double RemindMoveDuration = 30, PointAgainDuration = 6, LeadOnDuration = 2;  // seconds
// From the player: well inside the screen.
constexpr glm::vec3 MoveCursorOffset{1.7f, 0, 0};

class TutorialProgressStage1 final : public TutorialProgress {
    using Self = TutorialProgressStage1;

  public:
    // The lambdas are wrapped in WhileAlive because the parent outlives the stage and must not
    // call into one that is gone.
    explicit TutorialProgressStage1(ITutorialProgressor& parent) : TutorialProgress(parent) {
        parent.NotifyPlayerStartMove += Bind<&Self::OnPlayerStartMove>(this);
        parent.NotifyPlayerTargetingEnemy += Bind<&Self::OnAttack>(this);
        parent.NotifyPlayerUseNormalSkill += Bind<&Self::OnAttack>(this);
        parent.NotifyPlayerUseFatalSkillFinish += WhileAlive(*this, [this](bool, int64_t) { OnAttack(); });
        // Done as soon as a skill is reserved, whether from the main or the sub card; the flag
        // that tells them apart is ignored. WaitForEmptySubSlot later checks that the sub card is
        // really gone.
        parent.NotifyPlayerReserveUseFatalSkill +=
            WhileAlive(*this, [this](bool, int64_t) { ClearCard(_useSkillCleared); });
        parent.NotifyPlayerDrawWeaponCard += WhileAlive(*this, [this] { ClearCard(_drawCleared); });
        parent.NotifyPlayerDead += Bind<&Self::HideTapCursor>(this);
        parent.NotifyPlayerLeaveCombat += Bind<&Self::HideTapCursor>(this);
        parent.NotifyPlayerJoinCombat += WhileAlive(*this, [this] { HideTargetCursor(); });
        parent.NotifyTargetingEnemyDead += Bind<&Self::UpdateTargetCursor>(this);
    }

    // Nothing moves while a mention is up, so praise is heard out before the next step speaks.
    // StepAfter sets _nextStep in one call and a later call changes to it. As the change comes
    // first there, the same praise is not given twice.
    void Execute() override {
        if (IsShowingMention()) return;
        if (_currentStep == Begin) _nextStep = FirstStep();
        if (_currentStep != _nextStep) ChangeStep();
        if (_currentStep == End) return;
        _nextStep = StepAfter().value_or(_currentStep);
        if (_nextStep == _currentStep) Remind();
    }

  private:
    // The order matters: StepAfter and ClearCard compare with TargetEnemy, and OnPlayerStartMove
    // with WaitUntilMoveToDestination. A new step has to go on the right side of both.
    enum Step {
        Begin,
        MoveCharacter,
        WaitUntilMoveToDestination,
        TargetEnemy,
        WaitEpForUseSkill,
        UseSkillNow,
        WaitForEmptySubSlot,
        WaitEpForDrawWeapon,
        DrawWeaponNow,
        WaitForRevive,
        WaitForJoinCombat,
        End
    };

    // Only x counts: the way to the enemy leads towards greater x.
    bool HasPassedTrigger() const {
        return Parent.GetPlayerPosition().x > Parameter().Stage1TriggerPositionX();
    }

    // A tutorial that was broken off goes on where the player stands.
    Step FirstStep() {
        // Walking is judged by place alone, so its flag is overwritten, while the other two keep
        // what notices have already set. A player found in combat with an empty sub slot must have
        // used the card, so he starts at WaitEpForDrawWeapon.
        const bool isInCombat = Parent.IsPlayerInCombat();
        _moveCleared = HasPassedTrigger();
        _targetCleared |= isInCombat;
        _useSkillCleared |= isInCombat && Parent.IsSubSlotEmpty();
        if (Parent.IsPlayerDead()) return WaitForRevive;
        if (isInCombat) return _useSkillCleared ? WaitEpForDrawWeapon : WaitEpForUseSkill;
        return _moveCleared ? TargetEnemy : MoveCharacter;
    }

    void ChangeStep() {
        const Data::TutorialParameterTable& p = Parameter();
        // The hand that led the way would otherwise stay on screen after the player has arrived.
        if (_currentStep == WaitUntilMoveToDestination) HideTapCursor();
        _currentStep = _nextStep;
        // Entered at second 100, the walk is due for its reminder after 130, any other step after
        // 106.
        _remindTime = Clock::GameTime() +
                      (_currentStep == WaitUntilMoveToDestination ? RemindMoveDuration : PointAgainDuration);
        switch (_currentStep) {
            case MoveCharacter:
                return Teach(_moveCleared, p.Stage1TellToMoveCharacterMentionId());
            case TargetEnemy:
                return Teach(_targetCleared, p.Stage1TellToTargetEnemyMentionId());
            case WaitEpForUseSkill:
                return Teach(_useSkillCleared, p.Stage1TellToUseSkillMentionId());
            case UseSkillNow:
                // Teach holds back only the mention, so the cursor needs a check of its own.
                if (_useSkillCleared) return;
                ShowCursorAtSubWeaponSlot(p.Stage1TellToUseSkillCursorText());
                return Teach(_useSkillCleared, p.Stage1TellToUseSkillNowMentionId());
            case WaitEpForDrawWeapon:
                return Teach(_drawCleared, p.Stage1TellToDrawWeaponMentionId());
            case DrawWeaponNow:
                if (_drawCleared) return;
                ShowCursorAtSubWeaponSlot(p.Stage1TellToDrawWeaponCursorText());
                return Teach(_drawCleared, p.Stage1TellToDrawWeaponNowMentionId());
            case WaitForRevive:
                return Say(p.Stage1TellToReviveMentionId());
            case WaitForJoinCombat:
                // Pointed at without asking _targetCleared: the player knows how to target, but
                // has to find his way back into the fight.
                PointAtEnemy();
                return Say(p.Stage1TellAboutLeaveBattleMentionId());
            default:
                return;
        }
    }

    // Without a lesson, _lesson becomes null, so a later Clear cannot cut off praise or a general
    // hint.
    void Say(int32_t mentionId, const bool* lesson = nullptr) {
        _lesson = lesson;
        ShowMention(mentionId);
    }

    // What has been done already needs no telling.
    void Teach(const bool& isDone, int32_t mentionId) {
        // The address of the flag is kept, so isDone has to be a member and not a temporary.
        if (!isDone) Say(mentionId, &isDone);
    }

    // Ends the mention only if it teaches this very lesson. An attack during the talk about
    // walking sets _targetCleared, but lets that talk go on.
    void Clear(bool& lesson) {
        lesson = true;
        if (_lesson == &lesson) EndMention();
    }

    // None while the current one waits for the player.
    std::optional<Step> StepAfter() {
        const Data::TutorialParameterTable& p = Parameter();
        const auto when = [this](bool isDone, Step next, int32_t praise = 0) -> std::optional<Step> {
            if (!isDone) return {};
            if (praise > 0) Say(praise);
            return next;
        };
        // Checked ahead of the step's own condition. For a player still dead in WaitForRevive this
        // returns the current step, so nothing is said again.
        if (_currentStep > TargetEnemy) {
            if (Parent.IsPlayerDead()) return WaitForRevive;
            // The enemy can fall once a card has been drawn: who has won has not left the fight.
            const bool hasWon = _drawCleared && !Parent.GetNearestEnemy();
            if (!Parent.IsPlayerInCombat()) return hasWon ? End : WaitForJoinCombat;
        }
        switch (_currentStep) {
            case MoveCharacter:
                return when(_moveCleared, WaitUntilMoveToDestination,
                            p.Stage1SuccessMoveCharacterMentionId());
            case WaitUntilMoveToDestination:
                // The enemy may have wandered towards him.
                return when(HasPassedTrigger() || Parent.IsPlayerInCombat(), TargetEnemy);
            case TargetEnemy:
                // Having targeted once is not enough: the fight must have begun, as the next steps
                // take combat for granted.
                return when(_targetCleared && Parent.IsPlayerInCombat(), WaitEpForUseSkill,
                            p.Stage1SuccessTargetEnemyMentionId());
            case WaitEpForUseSkill:
                // With no card in the slot there is nothing to use, so the lesson is passed over.
                // A card that costs 40 keeps the player waiting at 39 points and moves him on at
                // 40.
                return Parent.GetFirstSlotSubWeapon() ? when(CanUseSubWeapon(), UseSkillNow)
                                                      : WaitForEmptySubSlot;
            case UseSkillNow:
                return when(_useSkillCleared, WaitForEmptySubSlot, p.Stage1SuccessUseSkillMentionId());
            case WaitForEmptySubSlot:
                return when(Parent.IsSubSlotEmpty(), WaitEpForDrawWeapon);
            case WaitEpForDrawWeapon:
                return when(CanDraw(), DrawWeaponNow);
            case DrawWeaponNow:
                return when(_drawCleared, End, p.Stage1SuccessDrawWeaponCardMentionId());
            default:
                // WaitForRevive and WaitForJoinCombat get here once the player is alive and
                // fighting again, and go on with the lesson he had reached.
                return _useSkillCleared ? WaitForEmptySubSlot : WaitEpForUseSkill;
        }
    }

    bool CanUseSubWeapon() const {
        const ActivatableWeapon* const card = Parent.GetFirstSlotSubWeapon();
        return card && Parent.GetPlayerCurrentMp() >= card->FatalSkill.Cost;
    }

    bool CanDraw() const {
        return Parent.IsSubSlotEmpty() &&
               Parent.GetPlayerCurrentMp() >= Data::Master().CommonParametersTable->DrawCost();
    }

    // The enemy holds out until a card has been drawn: who has used the main card in place of the one that
    // was shown must be shown it again.
    void Remind() {
        // The way is longer than the screen is wide.
        if (_currentStep == WaitUntilMoveToDestination && !_tapCursor.Id() &&
            Clock::GameTime() > _lastMoveTime + LeadOnDuration)
            ShowCursorAhead();
        // Still due on later calls, so a cursor that could not be shown is tried again. The walk
        // resets the time instead and speaks its reminder once.
        if (!_remindTime || Clock::GameTime() <= *_remindTime) return;
        const bool needsHand = !_drawCleared && !_tapCursor.Id();
        if (_currentStep == WaitUntilMoveToDestination) {
            _remindTime.reset();
            Parent.ShowMention(Parameter().Stage1RemainMoveCharacterMentionId());
        } else if (AwaitsFight()) {
            // He may have touched the enemy before the hand came, and turned away.
            PointAtEnemy();
        } else if (needsHand && _currentStep == WaitForEmptySubSlot && CanUseSubWeapon()) {
            ShowCursorAtSubWeaponSlot(Parameter().Stage1TellToUseSkillCursorText());
        } else if (needsHand && _currentStep == DrawWeaponNow && CanDraw()) {
            ShowCursorAtSubWeaponSlot(Parameter().Stage1TellToDrawWeaponCursorText());
        }
    }

    void OnShowMentionWord(int32_t wordId) override {
        const Data::TutorialParameterTable& p = Parameter();
        // A lesson done in the meantime is cut short at its next word, before that word can bring
        // up a cursor.
        if (_lesson && *_lesson) {
            EndMention();
        } else if (wordId == p.Stage1ShowMoveCharacterCursorWordId()) {
            ShowCursorAhead();
        } else if (wordId == p.Stage1ShowTargetEnemyCursorWordId() && AwaitsFight()) {
            PointAtEnemy();
        }
    }

    void OnPlayerStartMove() {
        Clear(_moveCleared);
        // Later on the hand points at a card slot, and walking must not take it away.
        if (_currentStep <= WaitUntilMoveToDestination) HideTapCursor();
    }

    void OnAttack() { Clear(_targetCleared); }
    void OnPlayerPositionChanged() override {
        _lastMoveTime = Clock::GameTime();
        UpdateTargetCursor();
    }

    void ClearCard(bool& lesson) {
        Clear(lesson);
        HideTapCursor();
        // Gives the player six more seconds before the hand returns. Earlier steps are left out,
        // or a card used on the walk would shift the walk's reminder.
        if (_currentStep > TargetEnemy) _remindTime = Clock::GameTime() + PointAgainDuration;
    }

    bool AwaitsFight() const { return _currentStep == TargetEnemy || _currentStep == WaitForJoinCombat; }
    void PointAtEnemy() {
        // In combat the target is already found, so no cursor is set.
        if (!Parent.IsPlayerInCombat()) TargetNearestEnemy(Parameter().Stage1TellToTargetEnemyCursorText());
    }
    void UpdateTargetCursor() {
        // Moves a cursor that is already up to whichever enemy is now nearest; it does not bring
        // one up before its word or reminder.
        if (AwaitsFight() && IsShowingTargetCursor()) PointAtEnemy();
    }

    void HideTapCursor() { _tapCursor.Hide(); }

    void ShowCursorAhead() {
        // From x = 10 the hand points to 11.7, so it leads on in short stretches each time the
        // player stops.
        Parent.Cursors().NotifyShowCursorAtPosition.Raise(Parent.GetPlayerPosition() + MoveCursorOffset,
                                                          Parameter().Stage1TellToMoveCharacterCursorText(),
                                                          CursorType::TopLeft, _tapCursor.Replace());
    }

    void ShowCursorAtSubWeaponSlot(const std::string& caption) {
        // Hidden before the panel is looked up, so no old hand stays behind if the battle UI is
        // not there.
        HideTapCursor();
        const auto* const screens = Tovanel::UI::UIManager::Get();
        const auto* const panel =
            screens ? screens->GetUIBehaviour<ActiveWeaponPanelView>("BattleUI") : nullptr;
        if (!panel) return;
        Parent.Cursors().NotifyShowCursorAtUI.Raise(*panel->SubCardSlotRoots().front(), false, {0, 0},
                                                    caption, CursorType::TopRight, CursorSize::Medium,
                                                    _tapCursor.Replace());
    }

    Step _currentStep = Begin, _nextStep = Begin;
    bool _moveCleared = false, _targetCleared = false, _useSkillCleared = false, _drawCleared = false;
    // Points at one of the four flags above, and which one it is names the lesson.
    const bool* _lesson = nullptr;  // what the guide is teaching: whether it has been done
    // Empty when no reminder is due any more in this step.
    std::optional<double> _remindTime;
    double _lastMoveTime = 0;
    Cursor _tapCursor{Parent};
};

}

std::shared_ptr<TutorialProgress> MakeStage1(ITutorialProgressor& parent) {
    return std::make_shared<TutorialProgressStage1>(parent);
}

}
