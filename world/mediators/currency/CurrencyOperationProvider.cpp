/*
 * Forwards the requests that cost currency to the gacha, teleport and shop protocols of the game
 * server. The teleport and the purchase hand over the caller's callback as it is, so its signature
 * must fit what the protocol calls. The gacha draw wraps its callback, to fill in an absent effect
 * id and to report a successful draw to the ad SDK.
 */
#include "app/session/analytics/AdSdk.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/FieldFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/currency/CurrencyOperationMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

void OnReceiveGachaDrawRequest(int64_t gachaId, GachaConsumedItemCategory category,
                               std::optional<int64_t> masterId, int64_t amount, GachaDrawResponse response) {
    GameServer::Instance().GachaProtocol().SendDrawRequest(
        gachaId, category, masterId, amount,
        [=](const std::optional<Gacha>& gacha, GachaResultCode code,
            const std::optional<GachaConsumedItem>& consumed, std::optional<int64_t> effectId) {
            // Stands before the test below, so that a draw that failed or consumed nothing is
            // answered too. An effect id of 12 goes on as 12, an absent one as -1.
            response(gacha, code, consumed, effectId.value_or(-1));
            // The report reads the category from consumed, so an empty one must end here even
            // after a success.
            if (code != GachaResultCode::Success || !consumed) return;
            // The category is the one in the server's answer, while the gacha id and the master id
            // are those of the request.
            App::AdSdk::SendGachaExecuteEvent(int32_t(consumed->GachaConsumedItemCategory), gachaId,
                                              masterId);
        });
}

void OnReceiveFriendTeleportRequest(int64_t targetCharacterId, TeleportByFriendWarpPattern pattern,
                                    std::optional<int64_t> masterQuestId,
                                    const std::optional<QuestAcceptanceResource>& resource,
                                    FriendTeleportResponse response) {
    // The result is neither tested nor logged here; telling a refusal from a success is left to
    // the caller's callback.
    GameServer::Instance().TeleportProtocol().SendTeleportByFriendWarpRequest(
        targetCharacterId, pattern, masterQuestId, resource, response);
}

void OnReceiveShopContentPurchaseRequest(int64_t masterShopContentId, const ShopConsumedResource& price,
                                         ShopContentPurchaseResponse response) {
    GameServer::Instance().ShopProtocol().SendShopContentPurchaseRequest(masterShopContentId, price,
                                                                         response);
}

struct CurrencyOperationProvider : Provider {
    explicit CurrencyOperationProvider(CurrencyOperationMediator& mediator) {
        mediator.RequestGachaDraw = OnReceiveGachaDrawRequest;
        mediator.RequestFriendTeleport = OnReceiveFriendTeleportRequest;
        mediator.RequestShopContentPurchase = OnReceiveShopContentPurchaseRequest;
    }
};
PROVIDER(CurrencyOperationProvider, CurrencyOperationMediator);

}

}
