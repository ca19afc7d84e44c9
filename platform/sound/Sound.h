#pragma once

namespace Platform {

class Mixer;

// The game's sound as a whole. It plays by the loop's clock; that it can be heard takes a device.
namespace Sound {

Mixer& GameMixer();

// Finds the system's device on a worker, and anew whenever it is lost.
void OpenDevice();

void ResetForTests();

}

}
