/*
 * Measures the game's connection against a GamePeer in the same process: messages per second each
 * way, the delay of an answer at 60 frames a second, and the cost of connecting and ending. Link
 * sets up both ends, and its Frame runs the scheduler that holds the network service, so a
 * benchmark has to go on calling it while it waits. Moves sends the messages and counts those that
 * come back. PlainSnappyAndSockets shows what compression and sockets cost without the engine.
 */
#include <algorithm>
#include <atomic>
#include <benchmark/benchmark.h>
#include <chrono>
#include <fstream>
#include <random>
#include <snappy.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "network/engine/NetworkService.h"
#include "network/engine/Scheduler.h"
#include "platform/frame/Clock.h"
#include "server/GamePeer.h"

using namespace ixengine::network;
using namespace ixengine::network::connection;
using channel::checkpoint::SplitToContract;
using ixengine::foundation::CircularBuffer;
using ixengine::foundation::Engine;
using Server::GamePeer;

namespace {

constexpr int Messages = 1'000'000;

// About what a unit's move takes.
CircularBuffer Move(int64_t number) {
    // The values below come to 28 bytes: 4 + 8 + 4 + 4 + 4 + 4.
    CircularBuffer payload(32);
    payload.Push(uint32_t{0x5F22916A});
    payload.Push(number);
    // This and the other varying float repeat after 1000 and 777 numbers. As these have no common
    // factor, the pair repeats only after 777,000, which keeps consecutive payloads from being
    // alike for Snappy.
    payload.Push(static_cast<float>(number % 1000) * 0.37f);
    payload.Push(0.0f);
    payload.Push(static_cast<float>(number % 777) * 0.11f);
    payload.Push(int32_t{1});
    return payload;
}

// The contract both ends exchange moves on. The plain benchmark below writes the same id into its
// records.
struct Moves : Contract {
    Moves() : Contract(0xAF0222C8) {}
    void SendMove(int64_t number) { Send(Move(number)); }
    void ReceiveSendDataMessage(channel::TransactionData&) override { ++received; }
    int received = 0;
};

// The second number in statm is resident memory in pages, hence the factor: 2560 pages of 4096
// bytes give 10.49 MB.
double ResidentMegabytes() {
    long size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return static_cast<double>(resident * sysconf(_SC_PAGESIZE)) / 1e6;
}

struct Link {
    // Returns only once the connection is established, so that benchmarks which make their Link
    // before the loop don't time the handshake. The server starts first, as Connect needs its end
    // point.
    Link() {
        Platform::Clock::RunLive();
        server.Start();
        const auto service = std::make_shared<NetworkService>();
        Engine::GetScheduler().Add(Engine::TASK_ID_NETWORK_SERVICE, service, 10);
        client = service->Connect(server.EndPoint());
        client->AddContract("Moves", moves);
        while (!client->IsEstablished()) Frame();
    }
    // Runs before the members are destroyed, so the scheduler's tasks end while the server, the
    // contract and the client still exist.
    ~Link() { Engine::GetScheduler().Dispose(); }
    static void Frame(std::chrono::microseconds pause = std::chrono::milliseconds(1)) {
        std::this_thread::sleep_for(pause);
        Engine::GetScheduler().Update(0);
    }

    // Members go in reverse order: the client first, then the contract it was given, then the
    // server.
    GamePeer server;
    Moves moves;
    std::shared_ptr<Client> client;
};

// Each round ends when the server has counted a million messages. Sending stays at most 200,000
// ahead of that count: with none arrived, numbers 0 to 199,999 go out, and then frames run until
// some arrive.
void Sending(benchmark::State& state) {
    Link link;
    // Atomic, since the server's callback raises it while the loop reads it.
    std::atomic<int> arrived = 0;
    link.server.OnMessage = [&](GamePeer::Client&, channel::TransactionData&) { ++arrived; };
    double before = 0;
    for (auto _ : state) {
        arrived = 0;
        // No further ahead than the queue allows.
        for (int sent = 0; arrived < Messages; Link::Frame()) {
            while (sent < Messages && sent < arrived + 200'000) link.moves.SendMove(sent++);
        }
        // The baseline is taken after the first round, so that memory claimed while warming up
        // doesn't count as growth.
        if (before == 0) before = ResidentMegabytes();
    }
    state.SetItemsProcessed(state.iterations() * Messages);
    state.counters["grown MB"] = ResidentMegabytes() - before;
}

// Each move sent brings 10,000 answers, so 100 of them make up a round.
void Receiving(benchmark::State& state) {
    constexpr int answers = 10'000;
    Link link;
    link.server.OnMessage = [&](GamePeer::Client& client, channel::TransactionData& message) {
        for (int i = 0; i < answers; ++i) client.Send(message.ContractId, Move(i));
    };
    double before = 0;
    for (auto _ : state) {
        link.moves.received = 0;
        // Here asked counts answers requested, not moves sent. With nothing received it runs from
        // 0 to 190,000 in steps of 10,000, which is 20 moves with 200,000 answers due, and then
        // waits for answers before it asks further.
        for (int asked = 0; link.moves.received < Messages; Link::Frame()) {
            for (; asked < Messages && asked < link.moves.received + 20 * answers; asked += answers)
                link.moves.SendMove(asked);
        }
        if (before == 0) before = ResidentMegabytes();
    }
    state.SetItemsProcessed(state.iterations() * Messages);
    state.counters["grown MB"] = ResidentMegabytes() - before;
}

// The same batches through Snappy and a socket, and nothing else.
void PlainSnappyAndSockets(benchmark::State& state) {
    std::vector<uint8_t> records;
    for (int i = 0; i < Messages; ++i) SplitToContract::TransferForward({0xAF0222C8, Move(i)}, records);
    std::vector<std::string> batches;
    // The step adds the size of the batch just stored, so the next one begins where it ended. The
    // batches are cut before the timed loop.
    for (size_t at = 0; at < records.size(); at += batches.back().size()) {
        const size_t size = SplitToContract::NextBatch(std::span(records).subspan(at), 1024, 1 << 20);
        batches.emplace_back(reinterpret_cast<const char*>(&records[at]), size);
    }
    for (auto _ : state) {
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) return state.SkipWithError("no sockets");
        // Sends from a thread of its own, because a socket holds only so much: without a reader at
        // work at the same time, send would block for good.
        std::thread sender([&] {
            std::string block;
            for (const std::string& from : batches) {
                snappy::Compress(from.data(), from.size(), &block);
                const auto size = static_cast<uint32_t>(block.size());
                // The length goes in front of the block and doesn't count its own 4 bytes; the
                // reader below relies on both.
                block.insert(0, reinterpret_cast<const char*>(&size), 4);
                send(ends[0], block.data(), block.size(), 0);
            }
            // Lets recv return 0 after the last byte, which ends the reading loop.
            shutdown(ends[0], SHUT_WR);
        });
        std::string arrived(1 << 20, 0), whole;
        size_t held = 0;
        for (ssize_t read; (read = recv(ends[1], &arrived[held], arrived.size() - held, 0)) > 0;) {
            held += static_cast<size_t>(read);
            size_t at = 0;
            // Takes out the whole blocks received so far; a read may end anywhere, even inside a
            // length. With 20 bytes held and blocks of 10, the first takes 14; the 6 left are less
            // than the 14 needed, so they move to the front and the next read goes on behind them.
            for (uint32_t size; held - at >= 4; at += 4 + size) {
                std::memcpy(&size, &arrived[at], 4);
                if (held - at < 4 + size) break;
                snappy::Uncompress(&arrived[at + 4], size, &whole);
                benchmark::DoNotOptimize(whole);
            }
            std::memmove(&arrived[0], &arrived[at], held - at);
            held -= at;
        }
        // Joined before the sockets are closed, since the thread still uses one of them.
        sender.join();
        close(ends[0]);
        close(ends[1]);
    }
    state.SetItemsProcessed(state.iterations() * Messages);
}

// From the call to the answer's delivery, for a game that draws 60 frames a second and asks at any time in
// one.
void AnswerAt60Frames(benchmark::State& state) {
    Link link;
    link.server.OnMessage = [](GamePeer::Client& client, channel::TransactionData& message) {
        client.Send(message.ContractId, message.Payload.Clone());
    };
    std::vector<double> milliseconds;
    // Seeded by default, so each run asks at the same moments.
    std::minstd_rand random;
    for (auto _ : state) {
        const int received = link.moves.received;
        const auto frame = std::chrono::microseconds(16'667);
        // Less than 16 ms, so the rest of the frame is always positive. After 6,000 microseconds
        // of work the move is sent, and the first update follows 10,667 later; that wait is part
        // of the measured delay.
        const auto work = std::chrono::microseconds(random() % 16'000);
        std::this_thread::sleep_for(work);
        const auto start = std::chrono::steady_clock::now();
        link.moves.SendMove(1);
        Link::Frame(frame - work);
        while (link.moves.received == received) Link::Frame(frame);
        milliseconds.push_back(
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(milliseconds);
    // Of the 200 sorted values this is the one at index 100, the upper of the middle two.
    state.counters["median ms"] = milliseconds[milliseconds.size() / 2];
    state.counters["longest ms"] = milliseconds.back();
}

void ConnectingAndEnding(benchmark::State& state) {
    // The temporary is destroyed in the same statement, so a round covers both connecting and
    // disposing.
    for (auto _ : state) Link();
}

// CPU time is taken for the whole process, as the work is spread over several threads, while rates
// follow real time.
BENCHMARK(PlainSnappyAndSockets)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Sending)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Receiving)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(AnswerAt60Frames)->UseRealTime()->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK(ConnectingAndEnding)->UseRealTime()->Iterations(1000)->Unit(benchmark::kMillisecond);

}
