#pragma once

#include <memory>
#include <tuple>
#include <vector>

#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "server/Family.h"
#include "server/Player.h"
#include "tests/Fixtures.h"
#include "tests/TestGame.h"
#include "tests/data/LogLines.h"
#include "world/mediators/Provider.h"

using Fixtures::AnswerTo;

// A game that is linked to both servers and has nothing else: the test says what they send and answer, and
// which master rows there are.
class ScriptedServers : public TestGame {
  protected:
    static constexpr int64_t Me = 7, Other = 8;
    static constexpr int32_t NoSuchRow = 404;

    ScriptedServers();
    ~ScriptedServers() override;

    // A mediator with its provider, as a world would join them.
    template <class M>
    M& Join() {
        return static_cast<M&>(Join(typeid(M)));
    }
    // The providers end; their mediators stay.
    void EndProviders() { _providers.clear(); }
    void ConnectChat();

    // Each returns once the game has heard it.
    template <class... Fields>
    void Send(const Server::ServerNotification<void(Fields...)>& notification,
              const std::type_identity_t<Fields>&... fields) {
        servers->Game.Players().back()->Tell(notification, fields...);
        Settle();
    }
    template <class... Fields>
    void SendOnChat(const Server::ServerNotification<void(Fields...)>& notification,
                    const std::type_identity_t<Fields>&... fields) {
        servers->Chat.Players().back()->Tell(notification, fields...);
        Settle();
    }
    void Grant(std::vector<Types::ObtainedItemSet> sets);
    // Until both links have carried all that was sent.
    void Settle();

    // From now on the endpoint answers with this body. Counts the calls.
    template <class Endpoint>
    std::shared_ptr<int> Serve(const typename Endpoint::ResponseData& data) {
        Types::MessagePackWriter body;
        Types::Pack(body, data);
        return Serve(Endpoint::Uri, body.Take());
    }
    std::shared_ptr<int> Serve(const std::string& uri, const std::string& body);

    // Change them, then call OnLoaded.
    const std::shared_ptr<Data::MasterDataTable> masters = std::make_shared<Data::MasterDataTable>();
    Server::GameGate& game = servers->Game;
    LogLines log;

  private:
    World::Mediator& Join(const std::type_info& mediator);

    std::vector<std::unique_ptr<World::Mediator>> _mediators;
    std::vector<std::unique_ptr<World::Provider>> _providers;
};

// What an event has been raised with: the one value of each time, or a tuple of several.
template <class... Args>
class Heard
    : public std::vector<std::conditional_t<sizeof...(Args) == 1,
                                            std::tuple_element_t<0, std::tuple<std::decay_t<Args>..., int>>,
                                            std::tuple<std::decay_t<Args>...>>> {
  public:
    explicit Heard(Platform::Event<Args...>& event)
        : _subscription(event.Add([this](Args... args) { this->emplace_back(args...); })) {}
    Heard(const Heard&) = delete;

  private:
    Platform::Subscription _subscription;
};

#define EXPECT_LOGGED(line) EXPECT_NE(log.Text().find(line), std::string::npos) << log.Text()
