#pragma once

#include "platform/animation/ClipRun.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/scene/OptionalRef.h"

namespace Platform {

// For components that a timeline controls.
class TakesControlTime {
  public:
    virtual void OnControlTimeStart() = 0;
    virtual void SetTime(double time) = 0;
    virtual void OnControlTimeStop() = 0;

  protected:
    ~TakesControlTime() = default;
};

// Controls every component of an object that takes it. Nothing uses it yet.
class ControlClip : public TimelineClip {
  public:
    OptionalRef<SceneObject> target;
    FIELDS_AFTER(TimelineClip, target);

    bool IsComplete() const override { return bool(target); }
    void OnClipStart(float weight) override;
    void OnClipFrame(double time, float weight) override;
    void OnClipEnd() override;
};

// Moves an object by an authored clip.
class MovingClip : public TimelineClip {
  public:
    OptionalRef<SceneObject> target;
    Asset<Clip> clip;
    FIELDS_AFTER(TimelineClip, target, clip);

    bool IsComplete() const override { return target && clip; }
    void OnClipStart(float weight) override;
    void OnClipFrame(double time, float weight) override;

  private:
    ClipRun _run;
};

}
