#pragma once

namespace Platform::Web {

// In a loop stepped by hand: every call goes on as far as it can without waiting. A server in the same
// process has its bytes taken this way. False when no call is under way any more.
bool Carry();

}
