/*
 * Serves the wardrobe mediator from two sources. The lists of accessories, armor and outfits are
 * fetched over HTTP, while outfit changes go over the game server connection. Outfits pass through
 * AvatarDataConverter in both directions, so callers see CharacterAvatarInformation and never the
 * server's AvatarSet. Granted items arrive unasked and are announced through the mediator's
 * events.
 */
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/equipment/AvatarBagMediator.h"
#include "world/mediators/equipment/AvatarDataConverter.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

auto& Wardrobe() { return GameServer::Instance().CharacterProtocol(); }

void OnReceiveAccessoryBagRequest(int64_t characterId, AccessoryBagResponse success, FailedResponse failed) {
    // The handler copies both delegates, because the answer may come after this function has
    // returned.
    CharacterAccessoryListRequest({characterId}).Send([=](const CharacterAccessoryListResponse& response) {
        if (Succeeded(response, failed, "CharacterAccessoryListRequest Failed : {0}"))
            success(OrEmpty(response.Data->Accessories));
    });
}

void OnReceiveArmorBagRequest(int64_t characterId, ArmorBagResponse success, FailedResponse failed) {
    CharacterArmorListRequest({characterId}).Send([=](const CharacterArmorListResponse& response) {
        if (Succeeded(response, failed, "CharacterArmorListRequest Failed : {0}"))
            success(OrEmpty(response.Data->Armors));
    });
}

void OnReceiveAvatarSetRequest(int64_t characterId, AvatarSetResponse success, FailedResponse failed) {
    CharacterAvatarSetListRequest({characterId}).Send([=](const CharacterAvatarSetListResponse& response) {
        if (!Succeeded(response, failed, "CharacterAvatarSetListRequest Failed : {0}")) return;
        std::vector<CharacterAvatarInformation> avatars;
        // Each set is converted on its own, so a piece that master data lacks leaves a gap in one
        // outfit and does not fail the whole answer.
        for (const AvatarSet& set : OrEmpty(response.Data->AvatarSets)) {
            avatars.push_back(AvatarDataConverter::BuildCharacterViewInformation(set));
        }
        success(response.Data->AvatarSetNumber, avatars);
    });
}

// The caller gets only success or failure and no new look, so it has to know itself what the set
// with this id contains.
void OnReceiveAvatarSetChangeRequest(int64_t setId, SuccessResponse success, FailedResponse failed) {
    Wardrobe().SendCurrentAvatarSetChangeRequest(setId, [=](int64_t code) {
        if (Succeeded(code, failed)) success();
    });
}

void OnReceivePlayerUpdateAvatarRequest(const CharacterAvatarInformation& avatar, SuccessResponse success,
                                        FailedResponse failed) {
    // The conversion drops weapon and digest, since an AvatarSet has neither. The set that comes
    // back with the answer is ignored.
    Wardrobe().SendAvatarSetUpdateRequest(AvatarDataConverter::ToAvatarSet(avatar),
                                          [=](int64_t code, const AvatarSet&) {
                                              if (Succeeded(code, failed)) success();
                                          });
}

struct AvatarBagProvider : Provider {
    explicit AvatarBagProvider(AvatarBagMediator& mediator) {
        mediator.RequestAccessoryBag = OnReceiveAccessoryBagRequest;
        mediator.RequestArmorBag = OnReceiveArmorBagRequest;
        mediator.RequestAvatarSet = OnReceiveAvatarSetRequest;
        mediator.RequestAvatarSetChange = OnReceiveAvatarSetChangeRequest;
        mediator.RequestPlayerUpdateAvatar = OnReceivePlayerUpdateAvatarRequest;
        Keep(OnObtainedSet([&](const ObtainedItemSet& set) {
            // Lists are checked first, so listeners are not called for a grant without accessories
            // or armor.
            if (!set.ObtainedAccessories.empty())
                mediator.NotifyPlayerGetNewAccessories.Raise(set.ObtainedAccessories);
            if (!set.ObtainedArmors.empty()) mediator.NotifyPlayerGetNewArmors.Raise(set.ObtainedArmors);
        }));
    }
};
PROVIDER(AvatarBagProvider, AvatarBagMediator);

}

}
