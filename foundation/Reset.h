#pragma once

namespace Foundation {

// Names what every test finds as if the program had just begun: static const OnReset s_reset([] { ... });
struct OnReset {
    explicit OnReset(void (*reset)());
};

// The whole process, as if it had just begun: scenes end with their hooks, then what was registered, the last
// first, then the platform. The loop is stepped by hand again.
void ResetForTests();

}
