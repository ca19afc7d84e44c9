#pragma once

// The system holds bytes back by its own clock: it gathers, paces, and acknowledges late. In a loop stepped
// by hand, that would let the machine's speed decide in which frame they arrive.
namespace Platform::Sockets {

// For every new TCP socket. By hand it is not paced either.
void SendAtOnce(int socket);

// Before reading. By hand, this lets out what the other end keeps until it hears that the rest has come.
void Acknowledge(int socket);

}
