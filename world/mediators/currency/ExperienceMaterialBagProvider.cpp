/*
 * Fetches the list of materials over HTTP, consumes them through the game server's TCP protocol,
 * and announces those that come in an obtained item set. The request handlers are free functions
 * and nothing is stored here, so each call sends a new request.
 */
#include "app/session/AccountAgent.h"
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/currency/ExperienceMaterialBagMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;
using App::AccountAgent;

void OnReceiveExperienceMaterialBagRequest(ExperienceMaterialBagResponse success, FailedResponse failed) {
    // The list is asked for by the id of the character that is current at the time of the call.
    CharacterExperienceMaterialListRequest({AccountAgent::CurrentCharacterId()})
        .Send([=](const CharacterExperienceMaterialListResponse& response) {
            // The failed callback is handed to Succeeded, so this branch only returns. Data may be
            // read only past this check.
            if (!Succeeded(response, failed, "CharacterExperienceMaterialListRequest Failed : {0}")) return;
            success(OrEmpty(response.Data->ExperienceMaterials));
        });
}

void OnReceiveConsumeExperienceMaterialRequest(int32_t masterWeaponId, int64_t expectExperience,
                                               int32_t expectLevel, int32_t masterMaterialId, int32_t amount,
                                               SuccessConsumeExperienceMaterialResponse success,
                                               ExperienceConsumeFailedResponse failed) {
    GameServer::Instance().CharacterProtocol().SendExperienceMaterialWeaponConsumeRequest(
        masterWeaponId, expectExperience, expectLevel, {masterMaterialId, amount},
        [=](WeaponExperienceMaterialConsumeResultCode code, const std::optional<ObtainedItemSet>& obtained,
            const std::optional<ExperienceMaterial>& left) {
            // The code is tested first, and only then whether both records came, because success
            // dereferences the two of them. The short circuit keeps Carries from running after a
            // refused code, when failed has already been handed to Succeeded.
            if (Succeeded(code, failed) && Carries(obtained && left, failed))
                success(obtained->ObtainedWeapons, *left);
        });
}

struct ExperienceMaterialBagProvider : Provider {
    explicit ExperienceMaterialBagProvider(ExperienceMaterialBagMediator& mediator) {
        mediator.RequestExperienceMaterialBag = OnReceiveExperienceMaterialBagRequest;
        mediator.RequestConsumeExperienceMaterial = OnReceiveConsumeExperienceMaterialRequest;
        Keep(OnObtainedSet([&](const ObtainedItemSet& set) {
            // Raises one event for each material: a set with three raises three, a set with none
            // raises nothing.
            for (const ObtainedExperienceMaterial& material : set.ObtainedExperienceMaterials) {
                mediator.NotifyObtainExperienceMaterial.Raise(material.AfterExperienceMaterial);
            }
        }));
    }
};
PROVIDER(ExperienceMaterialBagProvider, ExperienceMaterialBagMediator);

}

}
