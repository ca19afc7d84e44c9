/*
 * Plays real connections through: a client in the scheduler, an echoing server, and a counter that
 * sends numbers and keeps the last one that came back. The test thread turns the scheduler itself,
 * so nothing arrives unless UpdateUntil or another update runs. Connect registers its service
 * under one fixed id, and each round has to remove that service before the next Connect, as the
 * scheduler refuses an id in use.
 */
#include <chrono>
#include <filesystem>
#include <gtest/gtest.h>
#include <thread>

#include "network/engine/NetworkService.h"
#include "network/engine/Scheduler.h"
#include "platform/frame/Clock.h"
#include "server/GamePeer.h"

using namespace ixengine::network;
using namespace ixengine::network::connection;
using channel::TransactionData;
using ixengine::foundation::CircularBuffer;
using ixengine::foundation::Engine;
using Server::GamePeer;

namespace {

// Sends numbers and counts the answers.
struct Counter : Contract {
    Counter() : Contract(7) {}
    void Count(uint32_t number) {
        CircularBuffer payload(4);
        payload.Push(number);
        Send(std::move(payload));
    }
    void ReceiveSendDataMessage(TransactionData& data) override {
        data.Payload.Pop(answer);
        // The number is stored first, so the callback already sees it. The check is needed because
        // calling an empty std::function throws.
        if (onAnswer) onAnswer();
    }
    uint32_t answer = 0;
    std::function<void()> onAnswer;
};

// The game on this thread, its network service and an echoing server each on their own.
struct LiveNetwork : testing::Test {
    LiveNetwork() {
        Platform::Clock::RunLive();
        server.OnMessage = [](GamePeer::Client& from, TransactionData& message) {
            from.Send(message.ContractId, message.Payload.Clone());
        };
        server.Start();
    }
    ~LiveNetwork() override {
        // A destructor's body runs before the members go, so the tasks are dropped while the
        // server and the counter still exist.
        Engine::GetScheduler().Dispose();
        Platform::Clock::ResetForTests();
    }

    // The client comes back before the connection stands; callers wait for IsEstablished before
    // they count on an answer.
    std::shared_ptr<Client> Connect() {
        const auto service = std::make_shared<NetworkService>();
        Engine::GetScheduler().Add(Engine::TASK_ID_NETWORK_SERVICE, service, 0);
        auto client = service->Connect(server.EndPoint());
        client->AddContract("Counter", counter);
        return client;
    }
    // The condition is asked again at the end, so one met by the very last update still counts. It
    // runs many times and should change nothing.
    static bool UpdateUntil(const std::function<bool()>& condition) {
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!condition() && std::chrono::steady_clock::now() < limit) {
            Engine::GetScheduler().Update(0);
            std::this_thread::sleep_for(std::chrono::microseconds(50));
        }
        return condition();
    }

    GamePeer server;
    Counter counter;
};

// Listing /proc/self/fd opens a handle of its own, which is in both counts alike.
ptrdiff_t Entries(const char* folder) {
    return std::distance(std::filesystem::directory_iterator(folder), {});
}

}

TEST_F(LiveNetwork, ConnectsAgainAndAgainAndKeepsNoThreadAndNoSocket) {
    const ptrdiff_t threads = Entries("/proc/self/task"), handles = Entries("/proc/self/fd");
    // Starts at 1 because the answer starts at 0, and waiting for 0 would succeed without any
    // echo.
    for (uint32_t i = 1; i <= 20; ++i) {
        const auto client = Connect();
        ASSERT_TRUE(UpdateUntil([&] { return client->IsEstablished(); })) << i;
        counter.Count(i);
        ASSERT_TRUE(UpdateUntil([&] { return counter.answer == i; })) << i;
        // Odd rounds end the client first, even rounds leave that to the removal of the service.
        if (i % 2) client->Terminate();
        Engine::GetScheduler().Remove(Engine::TASK_ID_NETWORK_SERVICE);
    }
    // The system lists a thread for a moment after it was joined.
    EXPECT_TRUE(UpdateUntil([&] { return Entries("/proc/self/task") <= threads; }));
    EXPECT_TRUE(UpdateUntil([&] { return Entries("/proc/self/fd") == handles; }));
}

TEST_F(LiveNetwork, MayBeRemovedFromInsideAMessage) {
    for (int i = 0; i < 5; ++i) {
        const auto client = Connect();
        ASSERT_TRUE(UpdateUntil([&] { return client->IsEstablished(); }));
        bool isRemoved = false;
        // Runs inside the update that delivers the answer, so the service is removed while it is
        // at work. The captured locals belong to this round.
        counter.onAnswer = [&] {
            client->Terminate();
            Engine::GetScheduler().Remove(Engine::TASK_ID_NETWORK_SERVICE);
            isRemoved = true;
        };
        for (uint32_t n = 0; n < 100; ++n) counter.Count(n);
        ASSERT_TRUE(UpdateUntil([&] { return isRemoved; }));
        EXPECT_EQ(Engine::GetScheduler().GetTaskNum(), 0);
        EXPECT_FALSE(client->IsEstablished());
        // Sending after the end has no result to compare; it passes if it neither throws nor
        // crashes.
        counter.Count(1);
    }
}
