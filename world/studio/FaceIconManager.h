/*
 * Declares the maker of face icons, which turns avatar data into small textures. Requests wait in
 * a queue, one character per race is reused as the model, and finished icons are kept by avatar
 * digest.
 */
#pragma once

#include <deque>
#include <map>

#include "foundation/collections/LRUCache.h"
#include "platform/drawing/Camera.h"
#include "platform/scene/Singletons.h"
#include "ui/widgets/FaceIconView.h"
#include "world/ecs/components/CharacterAvatarInformation.h"

namespace World {

using namespace Platform;
using Tovanel::UI::FaceIconBuildCallback;

class LegacyUnit;

// Takes the small pictures of faces that stand beside players' names, one at a time, and keeps the latest.
class FaceIconManager final : public SingletonComponent<FaceIconManager>,
                              public Tovanel::UI::IFaceIconManager {
  public:
    static constexpr int MaxCacheSize = 50, TextureWidth = 128, TextureHeight = 128;

    // The callback may run before this returns, when the icon is cached or the race is none, and
    // it gets null where no picture could be made. The token is for CancelRequest.
    int32_t RequestIcon(const CharacterAvatarInformation& avatar, FaceIconBuildCallback callback);
    int32_t RequestIcon(const Types::Avatar& avatar, FaceIconBuildCallback callback) override;
    // A token that no longer waits is ignored.
    void CancelRequest(int32_t cancellationToken) override;

    void OnCreated() override;

    FIELDS(_characterTemplate, _iconCamera);

  private:
    struct BuildInfo {
        CharacterAvatarInformation AvatarInfo;
        std::map<int32_t, FaceIconBuildCallback> Requests;  // by their tokens
    };

    Routine<> BuildSequence();
    Routine<std::shared_ptr<Texture>> Build(CharacterAvatarInformation avatar);
    LegacyUnit& CharacterOf(Types::Race race);
    std::shared_ptr<Texture> Capture(const glm::vec3& cameraPosition) const;

    Asset<SceneObject> _characterTemplate;
    Ref<Camera> _iconCamera;

    std::map<Types::Race, Ref<LegacyUnit>> _characters;
    // The 51st icon pushes out the one least recently used.
    Foundation::LRUCache<std::string, std::shared_ptr<Texture>> _iconCache{MaxCacheSize};
    // The first is being built.
    std::deque<BuildInfo> _requestQueue;
    RoutineSlot _buildSequence;
    int32_t _originCancellationToken = 0;
};

}
