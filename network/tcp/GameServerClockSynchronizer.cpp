/*
 * Asks the game server for its time and measures how long the answer took.
 */
#include "network/tcp/GameServerClockSynchronizer.h"

#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "platform/frame/Clock.h"

namespace Network {

using namespace Platform;

void GameServerClockSynchronizer::Synchronize(Delegate<void()> completed) {
    const int64_t request = ++_requests;
    const auto sent = uint32_t(Clock::TickMilliseconds());
    GameServer::Instance().SystemProtocol().SendGetServerTimeRequest(
        WhileAlive(*this, [this, request, sent, completed](uint64_t serverTime) {
            if (request != _requests) return;
            _serverTime = int64_t(serverTime);
            // Unsigned subtraction survives the 32-bit tick wrapping: sent at 0xFFFFFFF0 and
            // answered at 0x10 gives 32 ms.
            _latency = int32_t(uint32_t(Clock::TickMilliseconds()) - sent);
            completed();
        }));
}

}
