#pragma once

#include <gtest/gtest.h>
#include <string_view>

// A walk of the tour, which leads over every screen of the game. It is written as TEST_F is, beside the other
// tests of its feature and with their fixture, but all walks are of the one suite `Tour`.
#define TOUR(Fixture, Walk)                                                        \
    class Tour##Walk : public Fixture {                                            \
        void TestBody() override;                                                  \
    };                                                                             \
    [[maybe_unused]] static const testing::TestInfo* const s_tour##Walk =          \
        testing::RegisterTest("Tour", #Walk, nullptr, nullptr, __FILE__, __LINE__, \
                              []() -> testing::Test* { return new Tour##Walk; });  \
    void Tour##Walk::TestBody()

// Under tools/tour, lets the screen settle for so long and puts it on the contact sheets. In a plain run it
// does nothing, and no time passes.
void NotePicture(std::string_view caption, double secondsToSettle = 0.6);
