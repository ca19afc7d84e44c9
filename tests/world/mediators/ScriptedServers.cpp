/*
 * Brings a game up against scripted game, chat and HTTP servers and gives tests the means to send,
 * answer and wait. The constructor sets master data first, then the hosts, then the links, and
 * only then announces the player's character. Join pairs mediators with their providers, and
 * Settle makes sure that what was sent has been heard before a test looks at the result.
 */
#include "tests/world/mediators/ScriptedServers.h"

#include "app/session/AccountAgent.h"
#include "app/session/AccountProvider.h"
#include "network/http/WebApi.h"
#include "network/tcp/ConnectAgent.h"
#include "network/tcp/EconomyFamilies.h"
#include "network/tcp/ServerConnection.h"
#include "network/tcp/SessionFamilies.h"

using namespace Network;
using namespace Types;

ScriptedServers::ScriptedServers() {
    masters->CommonParametersTable->intItems = {{"PLAYER_MAX_MP", 10}, {"FOOD_AMOUNT_MAX", 99}};
    masters->OnLoaded();
    Data::MasterDataTable::Set(masters);

    ConnectAgent::Get();
    std::string base = servers->Url();
    // Without this, a trailing slash would be doubled where the API's path is appended.
    if (base.ends_with('/')) base.pop_back();
    WebApi::Get().SetHost(*Platform::Url::Parse(base + servers->Api.Path()));
    GameServer::Instance().SetHostIp(game.Peer.EndPoint());
    GameServer::Instance().Connect({});
    ConnectChat();
    StepUntil([] { return GameServer::Instance().IsConnect(); });

    // The contract is registered before the login notification goes out, so the account hears
    // which character is Me.
    auto account = std::make_unique<App::AccountProvider>();
    account->RegisterProtocolContract();
    App::AccountAgent::Get().Initialize(std::move(account));
    Send(game.Login->OnCharacterInfoNotification, Me, "アオイ", {}, {}, "");
}

ScriptedServers::~ScriptedServers() { Data::MasterDataTable::Set(nullptr); }

void ScriptedServers::ConnectChat() {
    bool connected = false;
    ChatServer::Instance().SetHostIp(servers->Chat.Peer.EndPoint());
    ChatServer::Instance().Connect([&](bool success) { connected = success; });
    StepUntil([&] { return connected; });
}

void ScriptedServers::Grant(std::vector<ObtainedItemSet> sets) {
    Send(game.Item->OnObtainNotification, {.ObtainedItemSets = std::move(sets)});
}

// Each link keeps its order, so the answer to any question comes behind all that went before.
void ScriptedServers::Settle() {
    // Two questions, one for each link. The counter is shared with the callbacks, so it lives as
    // long as they do.
    const auto waiting = std::make_shared<int>(2);
    const auto answered = [waiting](auto...) { --*waiting; };
    GameServer::Instance().SystemProtocol().SendGetServerTimeRequest(answered);
    ChatServer::Instance().GiftProtocol().SendReceiveRequest(answered);
    StepUntil([&] { return *waiting == 0; });
}

// The returned counter belongs to this handler alone and starts at zero.
std::shared_ptr<int> ScriptedServers::Serve(const std::string& uri, const std::string& body) {
    const auto calls = std::make_shared<int>();
    servers->Http.Handle(servers->Api.Path() + uri, [=](const Server::HttpRequest&) {
        ++*calls;
        return Server::HttpAnswer{.Body = Server::Api::Envelope({}, body)};
    });
    return calls;
}

// Each call makes a new pair, the mediator first because its provider is built on a reference to
// it.
World::Mediator& ScriptedServers::Join(const std::type_info& mediator) {
    for (const World::ProviderType& type : World::ProviderType::All()) {
        if (type.mediator->info != mediator) continue;
        World::Mediator& made = *_mediators.emplace_back(type.mediator->make());
        _providers.emplace_back(type.make(made));
        return made;
    }
    throw Platform::ArgumentError("This mediator has no provider");
}
