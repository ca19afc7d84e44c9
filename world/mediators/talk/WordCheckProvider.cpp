/*
 * Sends a word to the game server for checking and passes the verdict back; the provider binds the
 * single handler at construction.
 */
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"
#include "world/mediators/Provider.h"
#include "world/mediators/talk/WordCheckMediator.h"

namespace World {

namespace {

using namespace Network;
using namespace Types;

void OnReceiveWordCheckRequest(const std::string& word, SystemWordCheckCategory category,
                               WordCheckResponse success, FailedResponse failed) {
    GameServer::Instance().SystemProtocol().SendWordCheckRequest(
        word, category, [=](SystemWordCheckResultCode code, const std::optional<std::string>& filtered) {
            // Only Unknown counts as a failure, told by its number. Any other code goes to
            // success, with a filtered text that may be absent.
            if (code == SystemWordCheckResultCode::Unknown) return failed(int64_t(code));
            success(code, filtered);
        });
}

struct WordCheckProvider : Provider {
    explicit WordCheckProvider(WordCheckMediator& mediator) {
        mediator.RequestWordCheck = OnReceiveWordCheckRequest;
    }
};
PROVIDER(WordCheckProvider, WordCheckMediator);

}

}
