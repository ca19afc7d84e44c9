/*
 * Films a character in a borrowed studio room and shows the room's texture on a flat image.
 * Prepare waits for the mediator, the scene settings and a room, in that order, and then builds
 * whatever avatar has come in meanwhile. After that UpdateCharacter starts a build, or only leaves
 * its avatar pending while one runs; the answer places the view and builds again if the wish has
 * changed. _isRequesting and _pendingAvatarInformation carry that loop, and _isReleased ends it
 * until the next OnStart.
 */
#include "features/equipment/avatar/AvatarPreviewRenderObject.h"

#include <limits>

#include "platform/core/Waits.h"
#include "platform/ui/Layout.h"
#include "platform/ui/Rectangle.h"
#include "ui/widgets/UIAnimation.h"
#include "world/area/SceneSettings.h"
#include "world/studio/CaptureStudio.h"
#include "world/views/LegacyUnit.h"

namespace Tovanel::UI {

using World::CaptureStudio;
using World::SceneSettings;

COMPONENT(AvatarPreviewRenderObject);

void AvatarPreviewRenderObject::OnStart() {
    _isReleased = false;
    _preparing.Start(*this, Prepare());
}

Routine<> AvatarPreviewRenderObject::Prepare() {
    co_await _builder.Registered();
    // Heard before the first Build, whose answer may come while the request is still being made.
    _builder.Hear(&World::CaptureStudioCharacterViewMediator::NotifyCharacterViewBuildComplete,
                  Bind<&AvatarPreviewRenderObject::OnReceiveCharacterViewBuildCompleteNotify>(this));
    if (!SceneSettings::Get()) co_await Until([] { return SceneSettings::Get() != nullptr; });
    if (_disableSceneSettingOnStart) DisableSceneSetting();
    // All rooms may be lent to screens that are just closing.
    while (!TryLockRoom()) co_await NextFrame();
    if (_pendingAvatarInformation) Build();
}

bool AvatarPreviewRenderObject::TryLockRoom() {
    CaptureStudio& studio = *CaptureStudio::Get(true);
    // Its size may follow from a row or a column above it.
    LayoutNow(GetUIParent().Object());
    const glm::vec2 size = _background->GetRectangle().Size();
    _studioTicket = studio.Lock(
        {.Borrower = "AvatarChangeWindow", .TextureWidth = int(size.x), .TextureHeight = int(size.y)});
    _previewRenderTarget = studio.AddActor(_studioTicket, *_previewRenderTargetTemplate, true);
    // Without a render target there is no room yet: Prepare tries again next frame, and
    // UpdateCharacter holds back its builds.
    if (!_previewRenderTarget) return false;
    // The studio keeps one figure for an id. Previews that were given none must not take each other's.
    if (!_characterId) _characterId = std::numeric_limits<int64_t>::min() + _studioTicket;
    _background->SetTexture(studio.GetTexture(_studioTicket));
    _background->SetEnabled(true);
    return true;
}

void AvatarPreviewRenderObject::DisableSceneSetting() {
    SceneSettings* const settings = SceneSettings::Get();
    if (!settings || _isReleased) return;
    // Only the first call notes the state. A later one would note the false set below, and
    // ReleaseCharacter would then leave the settings off.
    if (!_sceneSettingState) _sceneSettingState = settings->IsEnabled();
    settings->SetEnabled(false);
}

void AvatarPreviewRenderObject::OnUpdate() {
    // Repeated each frame, so settings that were turned on elsewhere go off again until the
    // release.
    if (_sceneSettingState) DisableSceneSetting();
}

void AvatarPreviewRenderObject::Initialize(int64_t characterId, const Avatar& avatar) {
    _characterId = characterId;
    UpdateCharacter(avatar);
}

void AvatarPreviewRenderObject::UpdateCharacter(const Avatar& avatar, bool disableSceneSetting) {
    if (disableSceneSetting) DisableSceneSetting();
    // Stored in either case: Prepare picks it up once a room is held, and the answer to a running
    // build is compared with it.
    _pendingAvatarInformation = avatar;
    if (!_isRequesting && _previewRenderTarget) Build();
}

void AvatarPreviewRenderObject::HideCharacter() {
    if (auto* const animation = _background->Object().Get<UIAnimation>()) animation->Hide();
}

void AvatarPreviewRenderObject::Build() {
    if (_isReleased) return;
    HideCharacter();
    // Another id means another figure in the studio. The former is removed now, as its id is
    // overwritten below and could not be named later.
    if (_builtCharacterId && _builtCharacterId != _characterId)
        _builder->RequestRemoveCharacterView(*_builtCharacterId);
    _builtCharacterId = _characterId;
    // Set before the request, since an answer that comes inside the call would be ignored without
    // it.
    _isRequesting = true;
    // A copy: the answer may come inside the call, and ends the pending one.
    _builder->RequestBuildCharacterView(_characterId, Avatar(*_pendingAvatarInformation), true);
}

// Ends one build or starts the next. If A is being built while B and then C are asked for, C
// overwrites B; A's answer differs from C, so C is built and A stays hidden.
void AvatarPreviewRenderObject::OnReceiveCharacterViewBuildCompleteNotify(bool isSuccess, int64_t characterId,
                                                                          World::LegacyCharacter* view,
                                                                          const Avatar& avatar) {
    // A profile may be open over another screen with a preview.
    if (!_isRequesting || characterId != _builtCharacterId) return;
    if (isSuccess && view && _previewRenderTarget) {
        _characterView = view;
        SceneObject& object = view->Object();
        object.SetLayerRecursively(_previewRenderTarget->Layer());
        object.AttachAt(*_previewRenderTarget);
        object.SetLocalPosition(_characterPosition);
        object.SetLocalScale(glm::vec3(_characterScale));
    }
    if (characterId != _characterId || !_pendingAvatarInformation->IsSameAvatar(avatar)) return Build();
    // A failed build for the avatar still wanted ends here as well: it is not tried again.
    _isRequesting = false;
    _pendingAvatarInformation.reset();
    if (IsCharacterViewActive()) _characterView->SetInCombat(_isInCombat);
    if (auto* const animation = _background->Object().Get<UIAnimation>()) animation->Show();
}

bool AvatarPreviewRenderObject::IsCharacterViewActive() const {
    return _characterView && _characterView->IsActiveModel();
}

void AvatarPreviewRenderObject::ToggleInCombat() {
    if (IsCharacterViewActive()) _characterView->SetInCombat(_isInCombat = !_isInCombat);
}

void AvatarPreviewRenderObject::SetFinishPose() {
    // _isInCombat is left as it was, so the next finished build goes back to the toggled stance.
    if (IsCharacterViewActive()) _characterView->SetInCombat(true);
}

void AvatarPreviewRenderObject::ReleaseCharacter() {
    _isReleased = true;
    _isRequesting = false;
    _pendingAvatarInformation.reset();
    // Emptied as it is read, like the scene state below, so that a second call, such as the one
    // from OnEnd, removes and restores nothing twice.
    if (const auto id = std::exchange(_builtCharacterId, {})) _builder->RequestRemoveCharacterView(*id);
    const std::optional<bool> found = std::exchange(_sceneSettingState, {});
    if (found && SceneSettings::Get()) SceneSettings::Get()->SetEnabled(*found);
}

void AvatarPreviewRenderObject::OnEnd() {
    // Stopped first, or the waiting routine could still borrow a room after the ticket is given
    // back. The release comes before Unregister because it needs the mediator.
    _preparing.Stop();
    ReleaseCharacter();
    _builder.Unregister();
    if (_background) {
        _background->SetEnabled(false);
        _background->SetTexture(nullptr);
    }
    const int32_t ticket = std::exchange(_studioTicket, CaptureStudio::InvalidTicket);
    if (CaptureStudio* const studio = CaptureStudio::Get(false)) studio->Unlock(ticket);
}

}
