#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <poll.h>
#include <string>
#include <vector>

#include "network/engine/CircularBuffer.h"

namespace ixengine::foundation {

class TcpSocketObserver;

// A numeric address, of either version, and a port.
struct IPEndPoint {
    std::string Address;
    uint16_t Port = 0;

    // None where the address is not numeric or the port not from 1 to 65535.
    static std::optional<IPEndPoint> Parse(const std::string& address, int64_t port);
    std::string ToString() const;
};

// A TCP socket that never waits. Like its observer it belongs to one thread.
class TcpSocket {
  public:
    enum HappenedEventType : uint32_t {
        HAPPENED_EVENT_READ = 4,
        HAPPENED_EVENT_WRITE = 8,  // the first one means that it is connected
        HAPPENED_EVENT_ERROR = 32,
    };

    // Starts to connect; events tell how it went. Throws where it can't even start.
    static std::unique_ptr<TcpSocket> Connect(TcpSocketObserver& observer, const IPEndPoint& to,
                                              int32_t sendWindowSize, int32_t recvWindowSize);
    // Takes over a socket of the system.
    TcpSocket(TcpSocketObserver& observer, int handle);
    ~TcpSocket();
    TcpSocket(const TcpSocket&) = delete;

    // Offers what the buffer holds and takes off what went.
    void Send(CircularBuffer& buffer);
    // Reads once, as much as there is room for. False when the peer has closed or the link is broken.
    bool Receive(CircularBuffer& buffer);

    // Whether the observer tells when something can be sent.
    void AwaitWrite(bool awaits) { _awaitsWrite = awaits; }
    // And when something has come.
    void AwaitRead(bool awaits) { _awaitsRead = awaits; }
    // For an owner who looks only now and then: what has happened doesn't end the observer's wait again.
    void TellOnce() { _tellsOnce = true; }

    bool Happened(HappenedEventType event) const { return _happenedEvents & event; }
    void ResetEvent() { _happenedEvents = 0; }
    int GetSocket() const { return _handle; }

  private:
    friend class TcpSocketObserver;

    TcpSocketObserver& _observer;
    const int _handle;
    bool _awaitsWrite = false, _awaitsRead = true, _tellsOnce = false;
    uint32_t _happenedEvents = 0;
};

// Waits for all its sockets at once and notes on each what has happened.
class TcpSocketObserver {
  public:
    TcpSocketObserver();
    ~TcpSocketObserver();
    TcpSocketObserver(const TcpSocketObserver&) = delete;

    // Until something happens or somebody wakes it, at most so many milliseconds.
    void Wait(int longest);
    // For whoever waits for other things as well: adds what this would wait for.
    void AddTo(std::vector<pollfd>& polled) const;
    // For any thread.
    void Wake();

  private:
    friend class TcpSocket;

    std::vector<TcpSocket*> _sockets;
    std::vector<pollfd> _polled;
    const int _wake;
    std::atomic<bool> _isAwake = false;
};

}
