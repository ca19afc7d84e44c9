/*
 * Makes temporary folders and steps the loop by hand for the tests.
 */
#include "tests/Fixtures.h"

#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

#include "platform/frame/Loop.h"

namespace Fixtures {

using namespace Platform;

std::string NewFolder() {
    // mkdtemp replaces the X's inside this very string.
    std::string path = std::filesystem::temp_directory_path() / "dravik-XXXXXX";
    return mkdtemp(path.data()) ? path : "";
}

// Steps are whole: 1 second in steps of 0.4 takes three.
void Pass(double seconds, double step) {
    for (double passed = 0; passed < seconds; passed += step) Loop::Step(step);
}

bool StepUntil(const std::function<bool()>& condition, double seconds) {
    constexpr double frame = 1.0 / 60;
    for (double passed = 0; passed < seconds && !condition(); passed += frame) Loop::Step(frame);
    // The condition is evaluated again here.
    EXPECT_TRUE(condition()) << "not within " << seconds << " s";
    return condition();
}

}
