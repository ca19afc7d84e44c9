#pragma once

#include "platform/scene/SceneObject.h"
#include "ui/widgets/UIAnimationData.h"

namespace Tovanel::UI {

// Plays the entries of one state on one object.
class UIAnimationHelper {
  public:
    // Start values are set at once, before any delay. An entry whose component the object lacks is skipped.
    Sequence Play(SceneObject& target, const std::vector<UITweenData>& datas, bool ignoreTimeScale,
                  Delegate<void()> onStart, Delegate<void()> onComplete, float delay);
    // Jumps to the end.
    void Stop(bool withCallback);
    void Pause() const { _sequence.Pause(); }
    void Resume() const { _sequence.Resume(); }
    bool IsPlaying() const { return _sequence.IsActive(); }

  private:
    Sequence _sequence;
    Ref<SceneObject> _playsClip;
};

}
