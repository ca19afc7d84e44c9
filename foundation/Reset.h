#pragma once

namespace Foundation {

// Names what every test finds as if the program had just begun: static const OnReset s_reset([] { ... });
struct OnReset {
    explicit OnReset(void (*reset)());
};

// Event listeners, services, singletons, settings and tasks, the last registered first.
void ResetForTests();

}
