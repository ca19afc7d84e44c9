#pragma once

#include <atomic>
#include <cstdint>
#include <exception>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "network/engine/Contract.h"
#include "network/engine/StateMachine.h"
#include "network/engine/SystemContract.h"
#include "network/engine/Task.h"
#include "network/engine/Timer.h"
#include "network/engine/Transporter.h"
#include "platform/core/Event.h"

namespace ixengine::foundation {
class PropertyList;
}

namespace ixengine::network::connection {

class Connection;
class NetworkService;

// What can happen to a connection. Called on the main thread, after the messages that came before.
struct NetworkEventListener {
    using Callback = Platform::Delegate<void(Connection&)>;
    using Field = Callback NetworkEventListener::*;

    Callback OnOpend;
    // The last, however the connection ended.
    Callback OnTerminated;
    Callback OnExceptionConnecting;
    Callback OnExceptionReceiving;
    Callback OnExceptionSocket;
    // In place of OnTerminated, after Close.
    Callback OnClosed;
};

// A link to a server, made by NetworkService::Connect. It serves once: after its end another one is made.
class Connection final : public foundation::Task, public std::enable_shared_from_this<Connection> {
  public:
    enum StateId : int32_t {
        Idle = 1,
        Connecting = 2,
        InPreparation = 3,
        Established = 4,
        Closing = 5,
        Terminating = 6
    };

    Connection(NetworkService& service, const foundation::IPEndPoint& endPoint,
               const channel::IChannelFactory& factory);

    // False where the name is taken.
    bool AddContract(const std::string& name, Contract& contract);
    // These give none also for a contract that is gone.
    Contract* FindContract(const std::string& name) const;
    template <class T>
    T* FindContract(const std::string& name) const {
        return dynamic_cast<T*>(FindContract(name));
    }
    Contract* SearchContract(uint32_t contractId) const;

    // Queues a message for the server, or for those of its targets. One that doesn't read any more loses its
    // link when the queue is full.
    void SendData(channel::TransactionData data);

    bool IsEstablished() const;
    // For any thread. Nothing uses it yet.
    StateId GetStateId() const { return StateId(_stateMachine.GetStateId()); }
    // Whether the link ended because nothing came from the server for too long.
    bool IsTimeoutCommunication() const { return _fellSilent; }
    // Says goodbye and ends the link, if it is established.
    void Terminate();
    // Ends the link without a goodbye. The connection then rests in its service until that ends.
    void Close();

    const channel::Transporter& GetTransporter() const { return _transporter; }

    // What a contract threw, what can't be sent, what could not be read. Logged where nobody listens.
    Platform::Event<const std::exception_ptr&> onException;
    NetworkEventListener EventListener;
    const foundation::IPEndPoint EndPoint;
    // The mean of the last round trips, in milliseconds.
    foundation::Smoother RTT{10};

  private:
    friend class ClientSystemContract;
    friend class NetworkService;
    struct State;
    struct NamedContract {
        std::string Name;
        uint32_t Id;
        Contract* Entry;
        Platform::Life Life;
    };

    // On the main thread, which leaves wishes: the worker alone changes the state.
    void StartConnect();
    void CompletePreparation();
    void AskForEnd();
    void Queue(const channel::TransactionData& data);
    void onHandleMessage(foundation::Message& message) override;
    void DeliverBatch(foundation::CircularBuffer& batch);
    void Deliver(channel::TransactionData& message);
    void Report(const std::exception_ptr& error);
    void NotePing(uint32_t clientTime);

    // On the worker.
    void onPreStart() override;
    Result onStart() override;
    Result onExecute() override;
    void ChangeState(StateId next);
    void OpenSocket();
    void AwaitConnect();
    void AwaitPreparation();
    void StartKeepAlive();
    void KeepAlive();
    void SendTheLast();
    void DropSocket();
    void CloseSocket();
    void TellClosed();
    void End();
    bool SocketProcessing();
    bool Receive();
    // Ends the link, which is broken.
    void Fail(NetworkEventListener::Field callback, std::exception_ptr error = nullptr);
    // Has the main thread call and report.
    void Tell(NetworkEventListener::Field callback, std::exception_ptr error = nullptr);
    int64_t Now() const;

    // On the worker when the link has ended, on the main thread when the service is removed before.
    void Dispose() override;

    struct Settings {
        explicit Settings(const foundation::PropertyList& config);
        int64_t PingInterval, ConnectTimeout, AllowedNoCommunicationTime;
        int32_t SendWindowSize, RecvWindowSize;
        channel::Transporter::Sizes Sizes;
    };

    NetworkService& _service;
    const Settings _settings;
    std::vector<NamedContract> _contracts;
    ClientSystemContract _system;
    std::mutex _serializerLock;  // pings pass through it on the worker
    channel::Channel _serializer;
    channel::Transporter _transporter;
    foundation::Regulator _connectLimiter;
    foundation::Regulator _pingLimiter;
    foundation::StateMachine<Connection> _stateMachine;

    // What has arrived and waits for the main thread.
    std::atomic<int64_t> _waitingBytes = 0;
    std::atomic<bool> _isToClose = false;
    std::atomic<bool> _isPrepared = false;
    std::atomic<bool> _isUnwanted = false;
    std::atomic<bool> _fellSilent = false;
    std::atomic<bool> _isReleased = false;
};

using Client = Connection;

}
