#pragma once

#include "platform/animation/Animator.h"
#include "platform/scene/ComponentFields.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "world/hud/notices/StatusUpNotificationView.h"

// What shows over a character that it grows.
namespace World {

using namespace Platform;

// The experience of the player's job, seen while it rises and shortly after. It counts by itself, behind the
// server, so that a level is celebrated when its experience has arrived on the screen.
class HeadUpDisplayExpGaugeView final : public Component {
  public:
    Event<int32_t /*masterJobId*/, int32_t /*fromLevel*/, int32_t /*toLevel*/> OnPlayerJobLevelUp;

    void Setup(int32_t masterJobId, int32_t currentLevel, int64_t currentExp);
    bool IsAlreadySetup() const { return _isAlreadySetup; }
    void GainExp(int64_t amount);
    // Hides it, and drops what it has not shown yet.
    void Reset();

    void OnCreated() override { Reset(); }

    FIELDS(_expBar, _gaugeCanvasGroup);

  private:
    int32_t MaxLevel() const { return int32_t(_requiredExpList.size()) - 1; }
    int64_t RequiredExp() const;
    void ShowFill();
    Routine<> Rise();
    void KeepShown();
    Routine<> HideInTime();

    Ref<Image> _expBar;
    Ref<CanvasGroup> _gaugeCanvasGroup;

    int32_t _masterJobId = 0, _currentLevel = 0;
    int64_t _currentExp = 0, _reserveExp = 0;
    std::vector<int64_t> _requiredExpList;  // by level
    bool _isAlreadySetup = false;
    RoutineSlot _expGaugeTask, _hideGaugeTask;
};

// Celebrates the new level of another player's character.
class HeadUpDisplayLevelUpEffectView final : public Component {
  public:
    // Ignored while it plays. The sparks rise from the unit's feet, where the stage is.
    void Show(SceneObject& stage, Delegate<void()> onAnimationComplete);

    void OnEnabled() override { SetPlaying(false); }

    FIELDS(_animator, _levelUpImage, _particlePrefab);

  private:
    Routine<> Play(Ref<SceneObject> stage, Delegate<void()> onAnimationComplete);
    void SetPlaying(bool isPlaying);

    Ref<Animator> _animator;
    Ref<Graphic> _levelUpImage;
    Asset<SceneObject> _particlePrefab;
    RoutineSlot _animationTask;
};

// The statuses that the collection has raised, over the player.
class HeadUpDisplayStatusUpNotificationView final : public Tovanel::UI::StatusUpNotificationView {
  public:
    void Show() override;
    // To the name of a skill, which stands in its place; told each frame. What can't have been read by then
    // comes again after it.
    void GiveWay(bool isNeeded);

    // Taken off in the middle, it must not stand there when it is hung up again.
    void OnDisabled() override;

    FIELDS_AFTER(StatusUpNotificationView, _canvasGroup);

  private:
    void Hide();

    Ref<CanvasGroup> _canvasGroup;
    double _secondsSeen = 0;
    bool _comesAgain = false;
};

}
