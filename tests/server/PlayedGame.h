#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <string>

#include "network/engine/Connection.h"
#include "network/engine/NetworkService.h"
#include "network/engine/Scheduler.h"
#include "network/tcp/ContractBuilder.h"
#include "platform/frame/Loop.h"
#include "platform/system/Files.h"
#include "server/Servers.h"

// Several games at the servers of one test, each as far in as it wants.

// Steps the loop, the servers and all games.
inline bool StepUntil(const std::function<bool()>& condition, double seconds = 5) {
    for (int step = 0; step < seconds * 60 && !condition(); ++step) {
        Platform::Loop::Step(1.0 / 60);
        ixengine::foundation::Engine::GetScheduler().Update(0);
    }
    return condition();
}

// One end of a connection, with the families of the game or of the chat.
template <class Families>
struct Played : Families {
    explicit Played(const Server::Gate& gate) : _taskId(++s_lastTask) {
        const auto service = std::make_shared<ixengine::network::connection::NetworkService>();
        ixengine::foundation::Engine::GetScheduler().Add(_taskId, service, 0);
        Link = service->Connect(gate.Peer.EndPoint());
        this->AddContractsTo(*Link);
        StepUntil([&] { return Link->IsEstablished(); });
    }
    ~Played() { ixengine::foundation::Engine::GetScheduler().Remove(_taskId); }

    std::shared_ptr<ixengine::network::connection::Client> Link;

  private:
    static inline int32_t s_lastTask = 1000;
    const int32_t _taskId;
};

using PlayedGame = Played<Network::GameContractBuilder>;
using PlayedChat = Played<Network::ChatContractBuilder>;
