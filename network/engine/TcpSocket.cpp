/*
 * Runs TCP sockets that do not block and an observer that polls them. A socket enters its
 * observer's list when made and leaves it when destroyed. Wait notes on each socket what has
 * happened; Send and Receive then move bytes between the system and a ring buffer. The list has no
 * lock, so no socket may be made or destroyed during a Wait; Wake may come from any thread.
 */
#include "network/engine/TcpSocket.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <netdb.h>
#include <sys/eventfd.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <sys/uio.h>
#include <system_error>
#include <thread>
#include <unistd.h>

#include "platform/system/Sockets.h"

namespace ixengine::foundation {

namespace {

using Addresses = std::unique_ptr<addrinfo, decltype(&freeaddrinfo)>;

// Takes numeric addresses only, so no name server is ever asked. The result is null where the
// address is none.
Addresses Resolve(const IPEndPoint& endPoint) {
    addrinfo hints{};
    hints.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    getaddrinfo(endPoint.Address.c_str(), std::to_string(endPoint.Port).c_str(), &hints, &found);
    return {found, &freeaddrinfo};
}

[[noreturn]] void ThrowSystemError(const std::string& during) {
    throw std::system_error(errno, std::generic_category(), during);
}

// The bytes of a ring buffer can wrap round its end. Two runs let one system call take them all.
std::array<iovec, 2> Vectors(const std::array<std::span<uint8_t>, 2>& runs) {
    return {iovec{runs[0].data(), runs[0].size()}, iovec{runs[1].data(), runs[1].size()}};
}

}

std::optional<IPEndPoint> IPEndPoint::Parse(const std::string& address, int64_t port) {
    // The port comes in wide so that 70000 is refused here and not cut down to 4464.
    if (port < 1 || port > 65535) return std::nullopt;
    IPEndPoint parsed{address, static_cast<uint16_t>(port)};
    return Resolve(parsed) ? std::optional(std::move(parsed)) : std::nullopt;
}

std::string IPEndPoint::ToString() const { return Address + " port " + std::to_string(Port); }

std::unique_ptr<TcpSocket> TcpSocket::Connect(TcpSocketObserver& observer, const IPEndPoint& to,
                                              int32_t sendWindowSize, int32_t recvWindowSize) {
    const Addresses address = Resolve(to);
    if (!address) throw Platform::ArgumentError("No numeric address: " + to.ToString(), "to");
    const int handle = socket(address->ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (handle < 0) ThrowSystemError("Making a socket");
    // From here on the handle has an owner that closes it if something below throws. The
    // constructor also stops it from blocking, which is why connect may answer EINPROGRESS.
    auto made = std::make_unique<TcpSocket>(observer, handle);
    // Set before connecting, because TCP settles the scale of its receive window in the handshake.
    setsockopt(handle, SOL_SOCKET, SO_SNDBUF, &sendWindowSize, sizeof sendWindowSize);
    setsockopt(handle, SOL_SOCKET, SO_RCVBUF, &recvWindowSize, sizeof recvWindowSize);
    if (connect(handle, address->ai_addr, address->ai_addrlen) < 0 && errno != EINPROGRESS)
        ThrowSystemError("Connecting to " + to.ToString());
    // A socket becomes writable when its connection attempt is over, so this is how the end of it
    // is noticed.
    made->_awaitsWrite = true;
    return made;
}

TcpSocket::TcpSocket(TcpSocketObserver& observer, int handle) : _observer(observer), _handle(handle) {
    const int on = 1;
    ioctl(handle, FIONBIO, &on);
    Platform::Sockets::SendAtOnce(handle);
    _observer._sockets.push_back(this);
}

TcpSocket::~TcpSocket() {
    // Leaves the list before closing, as the system may give the same number to a new handle.
    std::erase(_observer._sockets, this);
    close(_handle);
}

void TcpSocket::Send(CircularBuffer& buffer) {
    if (buffer.GetUsedSize() == 0) return;
    auto runs = Vectors(buffer.Held());
    msghdr message{};
    message.msg_iov = runs.data();
    message.msg_iovlen = runs.size();
    // An error shows as an event of the socket.
    const ssize_t sent = sendmsg(_handle, &message, MSG_NOSIGNAL);
    // The system may take only a part: of 1000 bytes with 600 sent, 400 stay for the next call.
    if (sent > 0) buffer.Shorten(static_cast<int32_t>(sent));
}

bool TcpSocket::Receive(CircularBuffer& buffer) {
    Platform::Sockets::Acknowledge(_handle);
    // The buffer must have room. A read into no space also gives 0 and would look like the end of
    // the link.
    const auto runs = Vectors(buffer.Free());
    const ssize_t read = readv(_handle, runs.data(), runs.size());
    if (read > 0) buffer.Add(static_cast<int32_t>(read));
    // False means that the link is over: 0 is the end of the stream. Having nothing to read just
    // now, or being interrupted, is no failure.
    return read > 0 || (read < 0 && (errno == EAGAIN || errno == EINTR));
}

TcpSocketObserver::TcpSocketObserver() : _wake(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)) {
    if (_wake < 0) ThrowSystemError("Making an event");
}

TcpSocketObserver::~TcpSocketObserver() { close(_wake); }

void TcpSocketObserver::AddTo(std::vector<pollfd>& polled) const {
    // The wake event takes place 0, so socket i is found at i + 1.
    polled.push_back({_wake, POLLIN, 0});
    for (const TcpSocket* socket : _sockets) {
        // For a socket that tells once, what is already noted is not asked for again; otherwise
        // poll would return at once for as long as the condition lasts.
        const uint32_t told = socket->_tellsOnce ? socket->_happenedEvents : 0;
        short events = 0;
        if (socket->_awaitsRead && !(told & TcpSocket::HAPPENED_EVENT_READ)) events |= POLLIN;
        if (socket->_awaitsWrite && !(told & TcpSocket::HAPPENED_EVENT_WRITE)) events |= POLLOUT;
        polled.push_back({socket->_handle, events, 0});
    }
}

void TcpSocketObserver::Wait(int longest) {
    _polled.clear();
    AddTo(_polled);
    // Nothing is noted after a timeout or an interrupted poll.
    if (poll(_polled.data(), _polled.size(), longest) <= 0) return;

    if (_polled[0].revents) {
        // What is asked for in one go is done in one go.
        if (longest > 0) std::this_thread::sleep_for(std::chrono::microseconds(200));
        eventfd_t count;
        eventfd_read(_wake, &count);
        // Cleared after the read. The other way round, the read could swallow a wake that had just
        // set the flag again, and every later Wake would then write nothing.
        _isAwake = false;
    }
    // Relies on the list being the same as when AddTo went through it.
    for (size_t i = 0; i < _sockets.size(); ++i) {
        const short events = _polled[i + 1].revents;
        uint32_t& happened = _sockets[i]->_happenedEvents;
        if (events & POLLOUT) happened |= TcpSocket::HAPPENED_EVENT_WRITE;
        // A hangup counts as readable, so that a Receive comes upon the end of the stream.
        if (events & (POLLIN | POLLHUP)) happened |= TcpSocket::HAPPENED_EVENT_READ;
        if (events & POLLERR) happened |= TcpSocket::HAPPENED_EVENT_ERROR;
    }
}

void TcpSocketObserver::Wake() {
    // Only the first call since the flag was cleared writes; the others would add nothing but
    // system calls.
    if (!_isAwake.exchange(true)) eventfd_write(_wake, 1);
}

}
