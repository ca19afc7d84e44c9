#pragma once

#include "platform/core/Enum.h"
#include "platform/scene/SceneObject.h"

namespace Platform {
class TimelinePlayer;
}

namespace Tovanel::UI {

using namespace Platform;

// One story scene: it stands at the top of its stage, beside a timeline player that holds at its end.
class Narrative final : public Component {
  public:
    enum class State { Stopped, Playing, Paused, Finished };

    // In the wrong state each of these only warns.
    void Play();
    // The time stands still; active clips stay so.
    void Pause();
    void Resume();
    void Stop();

    bool IsStopped() const { return _state == State::Stopped; }
    bool IsPlaying() const { return _state == State::Playing; }
    bool IsPaused() const { return _state == State::Paused; }
    // A scene holds at its end instead. Nothing uses it yet.
    bool IsDone() const { return _state == State::Finished; }

    void OnCreated() override;
    void OnUpdate() override;

  private:
    bool Allows(bool isAllowed, const char* call, const char* complaint) const;

    State _state = State::Stopped;
    Ref<TimelinePlayer> _director;
};

// Something on the stage of a scene.
class NarrativeObject : public Component {
  public:
    Narrative* GetNarrative();
    void SetActive(bool active) { Object().SetActive(active); }
    bool IsActive() const { return Object().IsActive(); }

  private:
    Ref<Narrative> _narrative;
};

}
