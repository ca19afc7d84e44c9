/*
 * Checks how identifiers become titles for display and lower-case names with underscores.
 */
#include <gtest/gtest.h>
#include <utility>

#include "platform/core/Words.h"

using namespace Platform;

TEST(Words, AreMadeOfIdentifiers) {
    const std::pair<const char*, const char*> titles[] = {
        {"maxCount", "Max Count"},
        {"HTTPServer", "Http Server"},
        {"player_name", "Player Name"},
        {"don't_stop", "Don't Stop"},
        {"iOS", "iOS"},
        {"level2Boss", "Level2 Boss"},
        {"élan", "Élan"},
        {"", ""},
    };
    for (const auto& [word, title] : titles) EXPECT_EQ(Titleize(word), title);
    // A run of capitals is one word whose last letter begins the next, and a hyphen separates like
    // an underscore.
    EXPECT_EQ(Underscore("maxHTTPCount-now"), "max_http_count_now");
}
