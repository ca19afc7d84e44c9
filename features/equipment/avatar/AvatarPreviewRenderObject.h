#pragma once

#include <optional>

#include "platform/ui/Image.h"
#include "ui/framework/UIBehaviour.h"
#include "world/mediators/units/CaptureStudioCharacterViewMediator.h"

namespace Tovanel::UI {

// A living character on a flat screen, filmed in a room of the capture studio. However fast its looks are
// changed, one is being built and at most one waits. Nest ui/equipment/avatar/Preview.
class AvatarPreviewRenderObject final : public UIBehaviour, public IUpdatableBehaviour {
  public:
    using Avatar = World::CharacterAvatarInformation;

    void Initialize(int64_t characterId, const Avatar& avatar);
    // Without the scene's settings it stands in plain light, and so does the field meanwhile.
    void UpdateCharacter(const Avatar& avatar, bool disableSceneSetting = false);
    // Until the next one is built.
    void HideCharacter();
    void ToggleInCombat();
    void SetFinishPose();
    // The end of this object does that too.
    void ReleaseCharacter();

    // Nothing uses it yet.
    int32_t StudioTicket() const { return _studioTicket; }
    bool IsCharacterViewActive() const;
    bool IsRequestingAvatar() const { return _pendingAvatarInformation || _isRequesting; }

    void OnStart() override;
    void OnUpdate() override;
    void OnEnd() override;

    FIELDS_AFTER(UIBehaviour, _previewRenderTargetTemplate, _background, _characterPosition, _characterScale,
                 _disableSceneSettingOnStart);

  private:
    Routine<> Prepare();
    bool TryLockRoom();
    void DisableSceneSetting();
    void Build();
    void OnReceiveCharacterViewBuildCompleteNotify(bool isSuccess, int64_t characterId,
                                                   World::LegacyCharacter* view, const Avatar& avatar);

    Asset<SceneObject> _previewRenderTargetTemplate;
    Ref<RawImage> _background;
    glm::vec3 _characterPosition{0};
    float _characterScale = 1;
    bool _disableSceneSettingOnStart = true;

    World::Receiver<World::CaptureStudioCharacterViewMediator> _builder;
    RoutineSlot _preparing;
    int32_t _studioTicket = -1;
    Ref<SceneObject> _previewRenderTarget;
    Ref<World::LegacyCharacter> _characterView;
    int64_t _characterId = 0;
    // What the studio has been asked to build, and has to be asked to remove.
    std::optional<int64_t> _builtCharacterId;
    std::optional<Avatar> _pendingAvatarInformation;
    // As it was found, while it is kept off.
    std::optional<bool> _sceneSettingState;
    bool _isInCombat = false, _isReleased = false, _isRequesting = false;
};

}
