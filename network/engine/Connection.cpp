/*
 * Leads one link to a server from connecting to its end. The worker calls onExecute, which runs
 * the step of the current state: wait for the socket, wait for the preparation, exchange bytes and
 * pings, close. After StartConnect the main thread leaves the state alone; it queues messages
 * through SendData and sets flags that a later pass reads, and wakes the socket observer for both.
 * What arrives goes back as scheduler messages to onHandleMessage, which hands it to contracts and
 * listeners. Both threads use the serializer, under its lock.
 */
#include "network/engine/Connection.h"

#include <algorithm>
#include <utility>

#include "network/engine/NetworkService.h"
#include "network/engine/PropertyList.h"
#include "platform/core/FirstWith.h"
#include "platform/core/Log.h"

namespace ixengine::network::connection {

using channel::TransactionData;
using channel::checkpoint::SplitToContract;
using foundation::CircularBuffer;
using foundation::Message;
using foundation::TcpSocket;

namespace {

// While more than this waits for the main thread, nothing is read: the server has to wait too.
constexpr int64_t MostWaitingBytes = 4 << 20;

// From the worker to the main thread: messages of the server or why they are lost, and news of the
// connection.
struct NetworkDataMessage final : Message {
    NetworkDataMessage(int32_t connection, CircularBuffer batch, std::exception_ptr error)
        : Message(MESSAGE_RECEIVE_DATA, connection, connection),
          Batch(std::move(batch)),
          Error(std::move(error)) {}
    // Has to give the same number when it is added in Receive and when it is taken off in
    // onHandleMessage, so it counts the memory of the batch and not the bytes left in it. A lone
    // error comes with a buffer of 2 bytes and weighs 258.
    int64_t Weight() const {
        constexpr int64_t ofAnEmptyOne = 256;
        return ofAnEmptyOne + Batch.GetCapacity();
    }
    CircularBuffer Batch;
    std::exception_ptr Error;
};
struct NetworkNews final : Message {
    NetworkNews(int32_t connection, NetworkEventListener::Field callback, std::exception_ptr error)
        : Message(MESSAGE_USER, connection, connection), Callback(callback), Error(std::move(error)) {}
    NetworkEventListener::Field Callback;
    std::exception_ptr Error;
};

}

// Holds nothing that belongs to one connection, so a single constant table serves them all. A step
// that is null does nothing.
struct Connection::State final : foundation::IState<Connection> {
    using Step = void (Connection::*)();

    State(StateId i, Step enter, Step execute, Step exit) : id(i), steps{enter, execute, exit} {}
    void Enter(Connection& connection) const override { Run(steps[0], connection); }
    void Execute(Connection& connection) const override { Run(steps[1], connection); }
    void Exit(Connection& connection) const override { Run(steps[2], connection); }
    int32_t GetStateId() const override { return id; }

    static void Run(Step step, Connection& connection) {
        if (step) (connection.*step)();
    }
    static const State& Of(StateId id);

    StateId id;
    Step steps[3];
};

// A connection takes them from top to bottom, one of the last two, and comes back to the first. What
// breaks skips to the last.
const Connection::State& Connection::State::Of(StateId id) {
    using C = Connection;
    // clang-format off
    static const State states[] = {
        //              on entering         in every pass         on leaving
        {Idle,          nullptr,            nullptr,              nullptr},
        {Connecting,    &C::OpenSocket,     &C::AwaitConnect,     nullptr},
        {InPreparation, nullptr,            &C::AwaitPreparation, nullptr},
        {Established,   &C::StartKeepAlive, &C::KeepAlive,        nullptr},
        {Closing,       &C::DropSocket,     &C::TellClosed,       nullptr},
        {Terminating,   &C::SendTheLast,    &C::CloseSocket,      &C::End},
    };
    // clang-format on
    return *std::ranges::find(states, id, &State::id);
}

Connection::Settings::Settings(const foundation::PropertyList& config) {
    const auto time = [&](const char* key) { return int64_t{config.GetValue<uint32_t>(key)}; };
    const auto size = [&](const char* key) { return static_cast<int32_t>(config.GetValue<uint32_t>(key)); };
    PingInterval = time("PingInterval");
    ConnectTimeout = time("ConnectTimeout");
    AllowedNoCommunicationTime = time("AllowedNoCommunicationTime");
    SendWindowSize = size("SendWindowSize");
    RecvWindowSize = size("RecvWindowSize");
    Sizes = {size("SendBufferSize"), size("RecvBufferSize"), size("MinimumSizeOfTransmission")};
}

// Members are set up in the order the class declares them: _settings must stay ahead of the
// transporter and both limiters, which read it here.
Connection::Connection(NetworkService& service, const foundation::IPEndPoint& endPoint,
                       const channel::IChannelFactory& factory)
    : EndPoint(endPoint),
      _service(service),
      _settings(*foundation::ResourceLoader::FindResource<foundation::PropertyList>(
          NetworkService::DEFAULT_CONFIG)),
      _serializer(factory.CreateSerializer()),
      _transporter(_settings.Sizes, factory.CreateTransporter()),
      _connectLimiter(service.GetScheduler().GetTimer(), _settings.ConnectTimeout),
      _pingLimiter(service.GetScheduler().GetTimer(), _settings.PingInterval),
      _stateMachine(*this, State::Of(Idle)) {}

void Connection::StartConnect() {
    // Needs a shared_ptr that already owns the connection, since AddContract takes weak_from_this;
    // in the constructor that would be empty and the contract could send nothing.
    AddContract("System", _system);
    ChangeState(Connecting);
}

bool Connection::AddContract(const std::string& name, Contract& contract) {
    std::erase_if(_contracts, [](const NamedContract& known) { return !known.Life; });
    if (FindContract(name)) return false;
    _contracts.push_back({name, contract.Id, &contract, contract.GetLife()});
    contract._connection = weak_from_this();
    contract._wasAdded = true;
    return true;
}

Contract* Connection::FindContract(const std::string& name) const {
    auto* const found = Platform::FirstWith(_contracts, &NamedContract::Name, name);
    return found && found->Life ? found->Entry : nullptr;
}

Contract* Connection::SearchContract(uint32_t contractId) const {
    for (const NamedContract& contract : _contracts) {
        // The entry is a bare pointer, so Life is asked before it is handed out. Of two contracts
        // with the same id, the one added first is found.
        if (contract.Id == contractId && contract.Life) return contract.Entry;
    }
    return nullptr;
}

void Contract::Send(CircularBuffer payload) {
    if (!_wasAdded) throw Platform::NullReference("This contract was never added to a connection");
    if (const auto connection = _connection.lock()) connection->SendData({Id, std::move(payload)});
}

void Connection::SendData(TransactionData data) {
    if (_isReleased) return;
    try {
        // The lock ends with this statement, before anything is queued. A message for which the
        // serializer answers false is dropped without an error.
        if (const std::lock_guard hold(_serializerLock); !_serializer.ExecuteForward(data)) return;
        if (data.SendTargets.empty()) return Queue(data);
        for (const int32_t id : data.SendTargets) {
            if (const auto target = _service.GetScheduler().Search<Connection>(id)) target->Queue(data);
        }
    } catch (...) {
        // Pings are sent by the worker.
        Tell(nullptr, std::current_exception());
    }
}

void Connection::Queue(const TransactionData& data) {
    if (_transporter.PushMessagePool(data)) return _service.FindSocketObserver().Wake();
    // Once the end has been asked for, further messages are dropped without another error.
    if (_isUnwanted) return;
    AskForEnd();
    throw Platform::Error("The server reads nothing of what is sent to it");
}

bool Connection::IsEstablished() const { return !_isReleased && _stateMachine.IsMatchState(Established); }

void Connection::Terminate() {
    if (!IsEstablished() || _isUnwanted) return;
    // The goodbye goes first: after AskForEnd the worker may enter Terminating at any moment, and
    // SendTheLast sends there for the last time.
    _system.Terminate();
    AskForEnd();
}

void Connection::Close() {
    if (!IsEstablished() || _isUnwanted) return;
    // Set before AskForEnd, because KeepAlive reads it as soon as it sees _isUnwanted; the other
    // way round the link could end in Terminating.
    _isToClose = true;
    AskForEnd();
}

void Connection::CompletePreparation() {
    _isPrepared = true;
    _service.FindSocketObserver().Wake();
}

void Connection::AskForEnd() {
    _isUnwanted = true;
    _service.FindSocketObserver().Wake();
}

void Connection::onHandleMessage(Message& message) {
    if (message.Type == Message::MESSAGE_RECEIVE_DATA) {
        auto& arrived = static_cast<NetworkDataMessage&>(message);
        _waitingBytes -= arrived.Weight();
        return arrived.Error ? Report(arrived.Error) : DeliverBatch(arrived.Batch);
    }
    // Whatever isn't MESSAGE_RECEIVE_DATA is taken for news, so a further type of message needs
    // its own branch before this cast.
    const auto& news = static_cast<NetworkNews&>(message);
    if (news.Error) Report(news.Error);
    if (news.Callback) (EventListener.*news.Callback)(*this);
}

void Connection::DeliverBatch(CircularBuffer& batch) {
    TransactionData message(0, CircularBuffer(0));
    try {
        // A message may lead to the removal of the service: then the rest is for nobody.
        while (_service.IsEnabled() && SplitToContract::TransferBackward(batch, message)) Deliver(message);
    } catch (...) {
        // The rest of this batch is lost; the next begins afresh.
        Report(std::current_exception());
    }
}

void Connection::Deliver(TransactionData& message) {
    try {
        // The lock is released before the contract is called: an answer sent from there goes
        // through SendData, which locks the same mutex, and a std::mutex can't be locked twice by
        // one thread.
        if (const std::lock_guard hold(_serializerLock); !_serializer.ExecuteBackward(message)) return;
        if (Contract* const contract = SearchContract(message.ContractId))
            contract->ReceiveSendDataMessage(message);
    } catch (...) {
        Report(std::current_exception());
    }
}

void Connection::Report(const std::exception_ptr& error) {
    if (onException.Empty()) {
        Platform::Log::Exception(error, "The connection to " + EndPoint.ToString());
    } else {
        onException.RaiseSafely(error);
    }
}

// The subtraction is done in 32 bits, so it holds even when the clock's low half wraps: sent at
// 4294967290 and back at 10 gives 16.
void Connection::NotePing(uint32_t clientTime) { RTT.Update(static_cast<uint32_t>(Now()) - clientTime); }

int64_t Connection::Now() const { return _service.GetScheduler().GetTimer().TotalTime(); }

// The first steps need not wait for anything to happen.
void Connection::onPreStart() { _service.FindSocketObserver().Wake(); }

foundation::Task::Result Connection::onStart() {
    _service.FindSocketObserver().Wake();
    return TASK_COMPLETE;
}

foundation::Task::Result Connection::onExecute() {
    _stateMachine.Update();
    return TASK_PROCESSING;
}

void Connection::ChangeState(StateId next) {
    _stateMachine.ChangeState(State::Of(next));
    // Otherwise the change would wait for the next thing to happen.
    _service.FindSocketObserver().Wake();
}

void Connection::OpenSocket() {
    // Runs on through InPreparation, so connecting and preparing share the one ConnectTimeout.
    _connectLimiter.Restart();
    try {
        _transporter.Socket = TcpSocket::Connect(_service.FindSocketObserver(), EndPoint,
                                                 _settings.SendWindowSize, _settings.RecvWindowSize);
        if (GetPeriod() > 0) _transporter.Socket->TellOnce();
    } catch (...) {
        Fail(&NetworkEventListener::OnExceptionConnecting, std::current_exception());
    }
}

void Connection::AwaitConnect() {
    const TcpSocket& socket = *_transporter.Socket;
    // Errors are asked for first, as a socket whose connect failed can also report that it is
    // writable.
    if (_connectLimiter.IsReady() || socket.Happened(TcpSocket::HAPPENED_EVENT_ERROR)) {
        Fail(&NetworkEventListener::OnExceptionConnecting);
    } else if (socket.Happened(TcpSocket::HAPPENED_EVENT_WRITE)) {
        ChangeState(InPreparation);
    }
}

void Connection::AwaitPreparation() {
    if (_isUnwanted) return ChangeState(Terminating);
    // False means that Fail has already dropped the socket and chosen the next state.
    if (!SocketProcessing()) return;
    if (_connectLimiter.IsReady()) {
        Fail(&NetworkEventListener::OnExceptionConnecting);
    } else if (_isPrepared) {
        ChangeState(Established);
    }
}

void Connection::StartKeepAlive() {
    _pingLimiter.Restart();
    _transporter.LastReceiveTime = Now();
    Tell(&NetworkEventListener::OnOpend);
}

void Connection::KeepAlive() {
    if (_isUnwanted) return ChangeState(_isToClose ? Closing : Terminating);
    if (_transporter.SendBuffer.GetUsedSize() == 0 && _pingLimiter.IsReady())
        _system.Ping(static_cast<uint32_t>(Now()));
    if (!SocketProcessing()) return;
    // With 30000 allowed and the last bytes at 10000, the link still holds at 40000 and ends at
    // 40001. The flag is set before the change, so a listener of OnTerminated can already ask for
    // it.
    if (_transporter.LastReceiveTime + _settings.AllowedNoCommunicationTime < Now()) {
        _fellSilent = true;
        ChangeState(Terminating);
    }
}

bool Connection::SocketProcessing() {
    TcpSocket& socket = *_transporter.Socket;
    // Reading comes before the check for errors, so what the server sent before the link broke can
    // still be delivered.
    if (socket.Happened(TcpSocket::HAPPENED_EVENT_READ) && !Receive()) return false;
    const bool isBehind = _waitingBytes > MostWaitingBytes;
    socket.AwaitRead(!isBehind);
    // Who doesn't listen can't complain of silence.
    if (isBehind) _transporter.LastReceiveTime = Now();
    _transporter.Send(Now());
    if (socket.Happened(TcpSocket::HAPPENED_EVENT_ERROR)) {
        Fail(&NetworkEventListener::OnExceptionSocket);
        return false;
    }
    socket.ResetEvent();
    return true;
}

bool Connection::Receive() {
    const auto pass = [this](CircularBuffer batch, std::exception_ptr error) {
        auto message = std::make_unique<NetworkDataMessage>(GetId(), std::move(batch), std::move(error));
        // Counted before the dispatch: afterwards the message belongs to the scheduler, and the
        // main thread may already have taken its weight off.
        _waitingBytes += message->Weight();
        _service.GetScheduler().DispatchMessage(std::move(message));
    };
    std::vector<CircularBuffer> batches;
    const auto passBatches = [&] {
        // The exchange leaves the list empty, so the last call below doesn't pass a batch twice.
        for (CircularBuffer& batch : std::exchange(batches, {})) pass(std::move(batch), nullptr);
    };
    std::exception_ptr unreadable;
    bool isOpen = false;
    try {
        isOpen = _transporter.Receive(batches, [&](std::exception_ptr unusable) {
            // What was read before the unusable part goes first, to keep the order of arrival.
            passBatches();
            pass(CircularBuffer(0), std::move(unusable));
        });
    } catch (...) {
        unreadable = std::current_exception();
    }
    _transporter.LastReceiveTime = Now();
    passBatches();
    // Comes after the batches, so they are dispatched ahead of the bad news. Where the transporter
    // answers false without throwing, unreadable is null: the listener is called and no error is
    // reported.
    if (!isOpen) Fail(&NetworkEventListener::OnExceptionReceiving, unreadable);
    return isOpen;
}

void Connection::Fail(NetworkEventListener::Field callback, std::exception_ptr error) {
    // OnTerminated still follows, from End. With the socket gone, SendTheLast sends nothing.
    Tell(callback, std::move(error));
    _transporter.Socket.reset();
    ChangeState(Terminating);
}

void Connection::Tell(NetworkEventListener::Field callback, std::exception_ptr error) {
    _service.GetScheduler().DispatchMessage(
        std::make_unique<NetworkNews>(GetId(), callback, std::move(error)));
}

void Connection::SendTheLast() {
    // A single attempt: CloseSocket comes in this state's next pass and doesn't wait for the rest.
    if (_transporter.Socket) _transporter.Send(Now());
}

void Connection::DropSocket() { _transporter.Socket.reset(); }

void Connection::TellClosed() {
    Tell(&NetworkEventListener::OnClosed);
    // Closing has no step on leaving, so End isn't run and the task isn't destroyed.
    ChangeState(Idle);
}

void Connection::CloseSocket() {
    DropSocket();
    // Leaving Terminating is what runs End.
    ChangeState(Idle);
}

void Connection::End() {
    Tell(&NetworkEventListener::OnTerminated);
    Destroy();
}

void Connection::Dispose() {
    if (_transporter.Socket) {
        Terminate();
        // Called directly, as no pass of the state machine is awaited here.
        SendTheLast();
        _transporter.Socket.reset();
    }
    // Set last: Terminate does nothing once this is true, and the goodbye would be lost.
    _isReleased = true;
}

}
