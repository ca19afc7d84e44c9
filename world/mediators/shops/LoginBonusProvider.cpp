/*
 * Passes the login bonus request on to the game server connection together with the asker's own
 * callback, so the receipts reach the asker without a step in between.
 */
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "world/mediators/Provider.h"
#include "world/mediators/shops/LoginBonusMediator.h"

namespace World {

namespace {

using namespace Network;

void OnReceiveRequest(LoginBonusResponse success) {
    GameServer::Instance().LoginBonusProtocol().SendReceiveRequest(success);
}

struct LoginBonusProvider : Provider {
    explicit LoginBonusProvider(LoginBonusMediator& mediator) {
        mediator.RequestLoginBonusHandler = OnReceiveRequest;
    }
};
PROVIDER(LoginBonusProvider, LoginBonusMediator);

}

}
