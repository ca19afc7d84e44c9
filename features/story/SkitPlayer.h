#pragma once

#include <optional>

#include "assets/operations/OwnedHandle.h"
#include "platform/scene/Singletons.h"

namespace Platform {
class Camera;
}
namespace Tovanel::Sound {
class SoundDucker;
}

namespace Tovanel::UI {

using namespace Platform;

class SkitView;

// Shows story scenes by their master ids: Load(id); co_await Play(); Stop();
class SkitPlayer final : public SingletonComponent<SkitPlayer> {
  public:
    static constexpr SingletonOptions Options{.Persistent = true};

    // Null before the start-up has made it.
    static SkitPlayer* Get() { return Exists() ? SingletonComponent::Get(false) : nullptr; }

    // Whether the blurred field lies behind the next one.
    bool EnableBlurBg = true;

    // False for an id that can't be loaded; Play then ends at once.
    bool Load(int32_t masterSkitId);
    // Ends when the skit has, was skipped or stopped, or could not be loaded. The callback comes only when it
    // has begun.
    Routine<> Play(Delegate<void()> onPlayed = {});
    // Clears the screen and lets go of the skit, in whatever state it is.
    void Stop();

    // From Load to the end of Play.
    bool IsLoading() const { return _isLoading; }
    bool IsPlaying() const;
    // True also when it has failed.
    bool IsSkitLoadEnd() const { return _skitDataLoadResult.has_value(); }
    // Nothing uses it yet.
    bool IsLoadFinished() const { return IsSkitLoadEnd() && _isLoading; }

    void OnCreated() override;

    FIELDS(_narrativeCamera, _skitView, _blocker, _soundDucker);

  private:
    Routine<> LoadStage();
    bool SetUpStage();
    void Advance();
    void Skip();

    Ref<Camera> _narrativeCamera;
    Ref<SkitView> _skitView;
    Ref<SceneObject> _blocker;
    Ref<Sound::SoundDucker> _soundDucker;

    bool _isLoading = false, _isBlurred = false;
    // Counts loads and stops, so that a play knows whether the skit is still its own.
    int32_t _round = 0;
    std::optional<bool> _skitDataLoadResult;
    Foundation::OwnedHandle<Asset<SceneObject>> _skitTemplateHandler;
    RoutineSlot _loading;
};

}
