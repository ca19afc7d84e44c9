#include "platform/system/Sockets.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <string_view>

#include "platform/frame/Loop.h"

namespace Platform::Sockets {

namespace {

constexpr int On = 1;
// The one that every system has and anybody may choose.
constexpr std::string_view UnpacedControl = "reno";

}

void SendAtOnce(int socket) {
    // A small message would otherwise wait for the answer to the one before it.
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &On, sizeof On);
    if (Loop::ByHand())
        setsockopt(socket, IPPROTO_TCP, TCP_CONGESTION, UnpacedControl.data(), UnpacedControl.size());
}

void Acknowledge(int socket) {
    if (Loop::ByHand()) setsockopt(socket, IPPROTO_TCP, TCP_QUICKACK, &On, sizeof On);
}

}
