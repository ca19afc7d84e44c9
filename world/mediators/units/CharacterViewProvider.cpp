/*
 * Supplies the looks of characters, on request over HTTP and unasked from notifications of the
 * game server. Both ways convert the avatar record with AvatarDataConverter before it is handed
 * on. The constructor binds two instances of one request template, which differ only in priority,
 * and subscribes to two notifications of appearing players and one of changed avatars.
 */
#include "network/http/HoldingsEndpoints.h"
#include "network/tcp/CharactersFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/Relay.h"
#include "world/mediators/equipment/AvatarDataConverter.h"
#include "world/mediators/units/CharacterViewMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

// The larger number goes first: a player's request at 4 comes before waiting ones at 3.
constexpr int32_t CharacterPriority = 3, PlayerPriority = 4;

template <int32_t Priority>
void OnReceiveAvatarInformationRequest(int64_t unitId, CharacterAvatarInformationResponse success,
                                       FailedResponse failed) {
    Log::Info("CharacterAvatarGetRequest");
    CharacterAvatarGetRequest({unitId}, Priority).Send([=](const CharacterAvatarGetResponse& response) {
        // The order matters: Data is read only once Succeeded has passed, and Avatar is
        // dereferenced only once Carries has found it.
        if (Succeeded(response, failed, "CharacterAvatarGetRequest Failed : {0}") &&
            Carries(response.Data->Avatar, failed)) {
            success(unitId, AvatarDataConverter::BuildCharacterViewInformation(*response.Data->Avatar));
        }
    });
}

// Skips the conversion while nobody listens to the event.
void Tell(const Event<int64_t, const CharacterAvatarInformation&>& event, int64_t unitId,
          const Avatar& avatar) {
    if (!event.Empty()) event.Raise(unitId, AvatarDataConverter::BuildCharacterViewInformation(avatar));
}

struct CharacterViewProvider : Provider {
    explicit CharacterViewProvider(CharacterViewMediator& mediator) {
        mediator.RequestCharacterAvatarInformation = OnReceiveAvatarInformationRequest<CharacterPriority>;
        mediator.RequestPlayerAvatarInformation = OnReceiveAvatarInformationRequest<PlayerPriority>;

        GameServer& game = GameServer::Instance();
        // Serves both notifications of appearing players. The leading id is ignored; the one told
        // is that of the unit in the record.
        const auto onAppear = [&](int64_t, const GmclAppearPlayer& player) {
            Tell(mediator.NotifyCharacterAvatarInformation, player.Unit.Id, player.Avatar);
        };
        Keep(game.TeleportProtocol().OnBeginAppearNotification.Add(onAppear));
        Keep(game.TeleportProtocol().OnAppearPlayerNotification.Add(onAppear));
        Keep(game.CharacterProtocol().OnAvatarUpdateNotification.Add(
            [&](int64_t unitId, const std::string&, const Avatar& avatar) {
                Tell(mediator.NotifyCharacterAvatarUpdate, unitId, avatar);
            }));
    }
};
PROVIDER(CharacterViewProvider, CharacterViewMediator);

}

}
