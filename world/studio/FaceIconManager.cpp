/*
 * Takes portraits by dressing a character, photographing it with a separate camera and handing the
 * texture to those who asked. RequestIcon answers from the cache or adds to a queue, in which
 * requests for the same avatar digest share one entry, and starts BuildSequence if it is not
 * running. That routine works on the front entry, stores the result in the cache, tells those who
 * wait and moves on. The front entry has to stay in place during a build, as both BuildSequence
 * and Build refer to it.
 */
#include "world/studio/FaceIconManager.h"

#include <algorithm>

#include "assets/operations/OwnedHandle.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Races.h"
#include "foundation/ServiceRegistry.h"
#include "platform/core/GiveBack.h"
#include "platform/core/Waits.h"
#include "platform/drawing/pictures/RenderTexture.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Template.h"
#include "world/area/SceneSettings.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/builder/CharacterConfig.h"
#include "world/views/skeleton/BoneJiggler.h"

namespace World {

COMPONENT(FaceIconManager);

void FaceIconManager::OnCreated() {
    SingletonComponent::OnCreated();
    // A second instance must not take the service over from the one in use.
    if (Get(false) != this) return;
    // That of a world which is ending may still be there.
    Foundation::ServiceRegistry::UnregisterService<IFaceIconManager>();
    Foundation::ServiceRegistry::RegisterService<IFaceIconManager>(this);
}

int32_t FaceIconManager::RequestIcon(const Types::Avatar& avatar, FaceIconBuildCallback callback) {
    return RequestIcon(AvatarDataConverter::BuildCharacterViewInformation(avatar), std::move(callback));
}

int32_t FaceIconManager::RequestIcon(const CharacterAvatarInformation& avatar,
                                     FaceIconBuildCallback callback) {
    const int32_t token = ++_originCancellationToken;
    if (avatar.Race == Types::Race::None) {
        Log::Error(Format("Unsupported race: {0}", avatar.Race));
        callback(nullptr);
    } else if (const auto* icon = _iconCache.TryGetValue(avatar.AvatarDigest)) {
        callback(*icon);
    } else {
        auto* const pending = FirstWith(
            _requestQueue, [](const BuildInfo& build) { return build.AvatarInfo.AvatarDigest; },
            avatar.AvatarDigest);
        BuildInfo& build = pending ? *pending : _requestQueue.emplace_back(BuildInfo{avatar, {}});
        build.Requests.emplace(token, std::move(callback));
        if (!_buildSequence.Running()) _buildSequence.Start(*this, BuildSequence());
    }
    return token;
}

void FaceIconManager::CancelRequest(int32_t cancellationToken) {
    // An entry left without requests stays queued, as it may be the one being built. BuildSequence
    // drops it when its turn comes or ends.
    for (BuildInfo& build : _requestQueue) build.Requests.erase(cancellationToken);
}

Routine<> FaceIconManager::BuildSequence() {
    co_await NextFrame();
    co_await Until(&Data::MasterDataTable::IsLoaded);
    while (!_requestQueue.empty()) {
        // Stays valid across the wait, since adding to the back of a deque does not move its
        // elements.
        const BuildInfo& build = _requestQueue.front();
        std::shared_ptr<Texture> icon;
        try {
            if (!build.Requests.empty()) icon = co_await Build(build.AvatarInfo);
        } catch (...) {
            Log::Exception(std::current_exception(), "Taking the picture of a face");
        }
        // A failure is not cached, so a later request tries again.
        if (icon) _iconCache.Add(build.AvatarInfo.AvatarDigest, icon);
        // One that is told may cancel another, or ask again: that is for the next round.
        auto& requests = _requestQueue.front().Requests;
        const bool wasWanted = !requests.empty();
        // Say the build failed for tokens 4 and 5, and the first callback asks again: it gets 6
        // and joins this same entry. The loop stops before 6, the entry stays in front, and the
        // next round builds it anew. Without the limit a lasting failure would loop here without
        // end.
        const int32_t last = _originCancellationToken;
        while (!requests.empty() && requests.begin()->first <= last)
            requests.extract(requests.begin()).mapped()(icon);
        if (requests.empty()) _requestQueue.pop_front();
        if (wasWanted) co_await NextFrame();
    }
}

Routine<std::shared_ptr<Texture>> FaceIconManager::Build(CharacterAvatarInformation avatar) {
    const auto* const race = Data::Master().RaceInfoTable->Find(avatar.Race);
    if (!race) {
        Log::Error(Format("not found Types.Race Info : {0}", avatar.Race));
        co_return nullptr;
    }
    const glm::vec3 cameraPosition = race->FaceIconCameraPosition;
    const Ref character = &CharacterOf(avatar.Race);
    character->Object().SetActive(true);
    // Hides the character on every way out, failures and cancellations included. It may have been
    // destroyed during a wait, hence the check.
    const GiveBack hide([character] {
        if (character) character->Object().SetActive(false);
    });
    character->RemoveAllAccessories();
    CharacterConfig config = ToCharacterConfig(avatar);
    config.PantsRef = config.BootsRef = -1;
    const Foundation::OwnedHandle build(AsyncBuilder::BuildCharacterAsync(*character, config));
    co_await *build;
    if (!build.HasSucceeded()) co_return nullptr;
    character->SetAnimationSpeed(0);
    character->Object().SetLayerRecursively(Layers::FaceIcon);
    co_await NextFrame();
    // Those who asked may have cancelled during the build, which makes the picture needless.
    if (_requestQueue.front().Requests.empty()) co_return nullptr;
    for (BoneJiggler* jiggler : character->Object().GetAllBelow<BoneJiggler>()) jiggler->Prime();
    co_return Capture(cameraPosition);
}

LegacyUnit& FaceIconManager::CharacterOf(Types::Race race) {
    Ref<LegacyUnit>& character = _characters[race];
    // One character per race is made when first needed and dressed anew for later pictures.
    if (!character) character = Instantiate(*_characterTemplate, &Object())->Get<LegacyUnit>();
    return *character;
}

// In a light of its own, whatever the area.
std::shared_ptr<Texture> FaceIconManager::Capture(const glm::vec3& cameraPosition) const {
    const auto icon = std::make_shared<RenderTexture>(TextureWidth, TextureHeight, 24);
    const Ref area = SceneSettings::Get();
    // Notes whether the area's settings were on before they are switched off below, so those that
    // were off stay off.
    const GiveBack restore([this, area, wasOn = area && area->IsEnabled()] {
        _iconCamera->target = nullptr;
        if (wasOn) area->SetEnabled(true);
    });
    if (area) area->SetEnabled(false);
    _iconCamera->Object().SetLocalPosition(cameraPosition);
    _iconCamera->target = icon;
    _iconCamera->RenderOnce();
    return icon;
}

}
