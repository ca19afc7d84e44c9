#include "network/SystemEvents.h"

namespace App {

void SystemEvents::Reset() {
    OnLoggedIn.Clear();
    OnLoggedOut.Clear();
    OnConnected.Clear();
    OnDisconnected.Clear();
    OnBeginTeleport.Clear();
    OnTeleportCompleted.Clear();
}

}
