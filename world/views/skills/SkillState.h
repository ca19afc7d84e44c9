#pragma once

#include "foundation/ManagedBehaviour.h"
#include "world/views/skills/SkillAnimatedObject.h"
#include "world/views/skills/SkillStateType.h"

namespace World {

class SkillStateAction;

// What plays in one state of the skill above it: effects, sounds, and the actions beside it. It tells the
// skill when all that it waits for has ended; with nothing but what stops with it, it waits for the skill.
class SkillState : public Foundation::ManagedBehaviour {
  public:
    std::vector<SkillAnimatedObject> AnimatedObjects;
    std::vector<SkillAudioSource> AudioSources;
    SkillStateType StateType{};
    // Seconds before it begins: its own, or the skill's.
    float Delay = 0;
    bool UseParentDelay = false;
    FIELDS(AnimatedObjects, AudioSources, AS(StateType, "Type"), Delay, UseParentDelay);

    Skill* GetSkill() const { return _skill.Get(); }

    void Play(bool showEffect);
    // It goes on until the effects that it waits for have ended.
    void Stop(bool finishState);
    // Stops at once, with the effects that Stop waits for.
    void Abort();
    bool IsPlaying() const { return _isPlaying; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void ManagedUpdate() override;
    void ManagedLateUpdate() override;

  private:
    void Begin();
    Routine<> PlayLater(float delay);
    void PlayNow();

    Ref<Skill> _skill;
    std::vector<Ref<SkillStateAction>> _actions, _runningActions;
    std::vector<SkillAnimatedObject*> _runningObjects;
    std::vector<SkillAudioSource*> _runningSounds;
    RoutineSlot _delay;
    bool _initialized = false, _isPlaying = false, _willPlay = false, _showEffect = false;
};

// Something that happens when the state beside it plays.
class SkillStateAction : public Component {
  public:
    virtual void Play() = 0;
    virtual void Stop() {}
    // Its state waits as long as it is.
    virtual bool IsPlaying() const { return false; }
    virtual float Duration() const { return 0; }

  protected:
    Skill* GetSkill() const;
    LegacyUnit* Source() const;
};

}
