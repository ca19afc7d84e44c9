/*
 * Checks how parameters are looked up by key in lists separated by type, and what is returned when
 * a key or a level is missing. Tests that need values fill the lists by hand and call OnLoaded
 * before the first lookup.
 */
#include <gtest/gtest.h>

#include "data/masterdata/Parameters.h"
#include "tests/data/LogLines.h"

using namespace Data;

namespace {

TEST(Parameters, OneKeyCanStandInSeveralLists) {
    CommonParametersTable table;
    table.intItems = {{"A", 1}};
    table.idItems = {{"A", 2}};
    table.stringItems = {{"A", "text"}};
    table.OnLoaded();
    EXPECT_EQ(table.GetInt("A"), 1);
    EXPECT_EQ(table.GetId("A"), 2);
    EXPECT_EQ(table.GetString("A"), "text");
    // The key exists in three other lists, which does not help: a lookup stays within the list of
    // its own type.
    EXPECT_EQ(table.TryGetFloat("A"), nullptr);
}

TEST(Parameters, TheLogTellsOfMissingKeys) {
    const LogLines log;
    const CommonParametersTable common;
    const TutorialParameterTable tutorial;
    // The Get calls answer with zero or an empty text and log each miss, repeated ones included.
    // TryGetInt and the title track, which has a default of its own, add no line.
    EXPECT_EQ(common.GetInt("A"), 0);
    EXPECT_EQ(common.GetInt("A"), 0);
    EXPECT_EQ(common.GetString("B"), "");
    EXPECT_EQ(tutorial.DownloadingText(), "");
    EXPECT_EQ(common.TryGetInt("A"), nullptr);
    EXPECT_EQ(common.TitleMusicTrackId(), 990000000);
    EXPECT_EQ(log.Text(),
              "Failed to load Int32 key: A\nFailed to load Int32 key: A\nFailed to load String key: B\n"
              "Failed to load String key: 10600\n");
}

TEST(Parameters, OfLevelsThatDoNotExistTheUsualOneHolds) {
    CommonParametersTable table;
    table.intItems = {{"DISPLAY_CHARACTER_LEVEL_1", 5},  {"DISPLAY_CHARACTER_LEVEL_3", 20},
                      {"DISPLAY_CHARACTER_LEVEL_5", 50}, {"DEFAULT_CLIENT_FRAME_RATE_LEVEL", 2},
                      {"CLIENT_FRAME_RATE_LEVEL_1", 0},  {"CLIENT_FRAME_RATE_LEVEL_2", 45},
                      {"CLIENT_FRAME_RATE_LEVEL_3", 60}, {"DEFAULT_MUSIC_VOLUME", 80}};
    table.OnLoaded();
    // Levels 0 and 6 have no entry and are answered with the 20 of level 3.
    for (const auto& [level, count] : {std::pair(1, 5), {5, 50}, {0, 20}, {6, 20}}) {
        EXPECT_EQ(table.GetCharacterViewDisplayLevel(level), count) << level;
    }
    // Level 4 has no entry and takes the 45 of the default level 2. Level 1 exists but holds 0,
    // which is answered with 30.
    for (const auto& [level, fps] : {std::pair(3, 60), {4, 45}, {1, 30}}) {
        EXPECT_EQ(table.GetFpsLevel(level), fps) << level;
    }
    // The volume is stored in percent, so 80 becomes 0.8.
    EXPECT_FLOAT_EQ(table.DefaultMusicVolumeRatio(), 0.8f);
}

TEST(Parameters, TheTownsAreTheTwoWherePlayersWait) {
    CommonParametersTable table;
    table.idItems = {{"DEFAULT_TELEPORT_AREA", 3}, {"DOWNLOAD_WAITING_AREA_V2", 4}};
    table.OnLoaded();
    EXPECT_TRUE(table.IsTownAreaId(3));
    EXPECT_TRUE(table.IsTownAreaId(4));
    EXPECT_FALSE(table.IsTownAreaId(0));
}

}
