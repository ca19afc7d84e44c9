#pragma once

#include "platform/core/Request.h"

namespace App {

// Begins the game: this scene makes what lasts, and hands over to the scene director.
void OpenStartupScene();

// Asked before every try to reach the servers, where the program looks after them itself: it finds them or
// starts them again, and sets the service host.
extern Platform::Request<void()> FindServers;

// Points the endpoint guide at the build's servers, or at those that were found.
void InitializeDestinationPoint();

}
