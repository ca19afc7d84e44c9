/*
 * Checks what the kinds of save data keep in the preferences, under which keys, and what is left
 * after a restart. A test loads a kind through the manager, changes and saves it, then calls
 * StartAgain to drop unsaved preferences and load once more. The current character comes from a
 * bound function, so a test switches characters by assigning to a field. The manager and the
 * preferences are global and are therefore reset around each test.
 */
#include <gtest/gtest.h>

#include "data/masterdata/MasterDataTable.h"
#include "data/savedata/HelpSaveData.h"
#include "data/savedata/MissionSaveData.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/QuestSaveData.h"
#include "data/savedata/RecordSaveData.h"
#include "data/savedata/ReviewGuidanceSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "foundation/Reset.h"
#include "tests/data/LogLines.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Data;
using namespace Platform;
using Types::MissionKind;

namespace {

struct SaveDataTest : SceneTest {
    SaveDataTest() { Preferences::ResetForTests(); }
    ~SaveDataTest() override {
        // The body of the destructor runs before the members are destroyed, so both resets happen
        // while the temporary folder and the character binding still exist.
        Foundation::ResetForTests();
        Preferences::ResetForTests();
    }

    // What was not saved is lost.
    template <class T>
    T& StartAgain() {
        // Just the preferences are reset, not the manager. Loading therefore has to replace
        // whatever the save data object still holds from before.
        Preferences::ResetForTests();
        return Loaded<T>();
    }
    template <class T>
    static T& Loaded() {
        SaveDataManager::Get().Load<T>();
        // The pointer is used unchecked, so T must be a kind the manager knows.
        return *SaveDataManager::Get().TryGet<T>();
    }

    TemporaryFolder folder;
    int64_t character = 1234;
    // The function reads the field each time it is called, so a new value of character takes
    // effect without binding again. The field is declared first and so outlives the binding.
    Subscription playing = SaveData::CurrentCharacterId.Bind([this] { return character; });
    LogLines log;
};

TEST_F(SaveDataTest, QuestGroupsKeepTheTimeOfTheFirstAccess) {
    auto& quests = Loaded<QuestSaveData>();
    quests.SetLotteryDate(7, 50);
    // A lottery date alone does not make the group known; that takes SetDisplayQuestGroupId.
    EXPECT_FALSE(quests.HasQuestGroupId(7));
    quests.SetDisplayQuestGroupId(7, true, 100);
    // The second call changes the icon flag to false but leaves the time at 100, as the stored
    // text below shows.
    quests.SetDisplayQuestGroupId(7, false, 200);
    quests.SetLastPlayQuestId(7, 70);
    quests.SetLastPlayQuestId(7, 71);
    quests.SaveQuestGroupData();
    quests.SaveLastPlayQuestData();
    EXPECT_EQ(Preferences::GetText("displayBannerQuestGroup1234"),
              R"({"displayQuestGroup":[{"questGroupId":7,"newIcon":false,"beforeAccessTime":100}]})");

    const auto& again = StartAgain<QuestSaveData>();
    EXPECT_EQ(again.GetBeforeAccessTime(7), 100);
    EXPECT_EQ(again.TryGetNewDisplay(7), false);
    EXPECT_EQ(again.TryGetNewDisplay(8), std::nullopt);
    EXPECT_EQ(again.GetLastPlayQuestId(7), 71);
    // -1 stands for a group in which no quest has been played.
    EXPECT_EQ(again.GetLastPlayQuestId(8), -1);
}

TEST_F(SaveDataTest, EachKindOfMissionRemembersWhatItHasShown) {
    auto& missions = Loaded<MissionSaveData>();
    EXPECT_TRUE(missions.CheckNewIconDisplay(MissionKind::Field, 5));
    missions.SetNewIconDisplay(MissionKind::Field, 5);
    missions.Save(MissionKind::Field);
    EXPECT_FALSE(missions.CheckNewIconDisplay(MissionKind::Field, 5));
    // The same ID under another kind is still new, since the kinds are remembered separately.
    EXPECT_TRUE(missions.CheckNewIconDisplay(MissionKind::Player, 5));
    EXPECT_FALSE(StartAgain<MissionSaveData>().CheckNewIconDisplay(MissionKind::Field, 5));

    // For a kind without a list of its own the answer is false, so no icon is shown, and the log
    // gets one line.
    EXPECT_FALSE(Loaded<MissionSaveData>().CheckNewIconDisplay(MissionKind(9), 5));
    EXPECT_EQ(log.Text(), "設定されているMissionKindに応じた実装がありません MissionId : 5 type : 9\n");
}

TEST_F(SaveDataTest, HelpPagesAreWrittenWhenTheyHaveChanged) {
    auto& help = *SaveDataManager::Get().TryGet<HelpSaveData>();
    // What is written before the first Load is ignored, so the same call has to be repeated after
    // it.
    help.Write(1, 10);
    EXPECT_EQ(help.TryGetUpdateTime(1), std::nullopt);  // not loaded yet
    help.Load();
    help.Write(1, 10);
    help.Save();
    EXPECT_EQ(StartAgain<HelpSaveData>().TryGetUpdateTime(1), 10);

    Preferences::Remove("HelpSaveData1234");
    // Nothing has changed since loading, so Save writes nothing and the removed key stays away.
    Loaded<HelpSaveData>().Save();
    EXPECT_FALSE(Preferences::Has("HelpSaveData1234"));
}

TEST_F(SaveDataTest, ARatingIsAskedForOnce) {
    // No Save follows here: ReviewPreparation stores its change by itself, or the restart below
    // would lose it.
    Loaded<ReviewGuidanceSaveData>().ReviewPreparation(3);
    auto& reviews = StartAgain<ReviewGuidanceSaveData>();
    EXPECT_TRUE(reviews.IsReviewPreparation(3));
    reviews.ReviewEnd(3);
    // Once a review has ended, preparing the same ID again has no effect, even after a restart.
    reviews.ReviewPreparation(3);
    EXPECT_FALSE(StartAgain<ReviewGuidanceSaveData>().IsReviewPreparation(3));
}

TEST_F(SaveDataTest, OptionsBelongToTheDevice) {
    auto& options = Loaded<OptionSaveData>();
    // With nothing stored these are the defaults; the volume is at its full value of 1.
    EXPECT_EQ(options.CharacterViewDisplayLevel(), 3);
    EXPECT_EQ(options.FpsLevel(), 2);
    EXPECT_TRUE(options.DitherEnable());
    EXPECT_EQ(options.VolumeConfig().Voice, 1);

    int levels = 0, dithers = 0;
    const Subscription heardLevel =
        options.OnSelectingCharacterViewDisplayLevelChanged.Add([&] { ++levels; });
    const Subscription heardDither = options.OnDitherEnableChanged.Add([&] { ++dithers; });
    options.SaveCharacterViewDisplayConfig(3);
    options.SaveCharacterViewDisplayConfig(5);
    options.SaveDitherEnableData(true);
    options.SaveFpsConfig(1);
    options.VolumeConfig().Music = 0.25f;
    options.SaveVolumeConfig();
    // Two levels were saved but one event is expected, as 3 was the level already. The dither
    // event is expected although its value was true before.
    EXPECT_EQ(std::pair(levels, dithers), std::pair(1, 1));

    // The options are read back under another character and must be the same, so their keys may
    // not depend on the character.
    character = 99;
    auto& again = StartAgain<OptionSaveData>();
    EXPECT_EQ(again.CharacterViewDisplayLevel(), 5);
    EXPECT_EQ(again.FpsLevel(), 1);
    EXPECT_EQ(again.VolumeConfig().Music, 0.25f);
    // The number is put straight into the preferences, and Load has to pick it up; a stored 2
    // counts as off.
    Preferences::SetInt("ditherEnable", 2);
    again.Load();
    EXPECT_FALSE(again.DitherEnable());
    again.ResetData();
    EXPECT_EQ(StartAgain<OptionSaveData>().VolumeConfig().Music, 1);
}

TEST_F(SaveDataTest, CharactersKeepListsOfTheirOwn) {
    auto& talks = Loaded<TalkRecordSaveData>();
    talks.Records().push_back({.TalkValue = {TalkType::Party, 4}, .Readed = 1, .Unread = 2});
    talks.Save();
    // ResetData empties the list in memory and leaves the stored text alone. The options above
    // behave differently: their reset is still in force after a restart.
    talks.ResetData();
    EXPECT_TRUE(talks.Records().empty());
    EXPECT_TRUE(Preferences::Has("TalkRecordSaveData@1234"));

    // Another character finds an empty list, and the records of 1234 are there again once it
    // returns.
    character = -1;
    EXPECT_TRUE(StartAgain<TalkRecordSaveData>().Records().empty());
    character = 1234;
    ASSERT_EQ(StartAgain<TalkRecordSaveData>().Records().size(), 1u);
    EXPECT_EQ(Loaded<TalkRecordSaveData>().Records()[0].TalkValue, (TalkValue{TalkType::Party, 4}));
}

TEST_F(SaveDataTest, ADamagedTextHoldsNothingUp) {
    Preferences::SetText("lastPlayQuest1234", "{ damaged");
    Preferences::SetText("HelpSaveData1234", R"({"DataList":[{"MasterHelpUrlId":1,"UpdateDate":2}]})");
    const RoutineHandle loading = Tasks::Start(SaveDataManager::Get().LoadAll());
    // LoadAll spreads its work over frames: it is still running ahead of each of the nine steps
    // and done after the last.
    for (int frame = 0; frame < 9; ++frame) {
        EXPECT_TRUE(loading.Running()) << frame;
        Step();
    }
    EXPECT_FALSE(loading.Running());
    EXPECT_EQ(SaveDataManager::Get().TryGet<HelpSaveData>()->TryGetUpdateTime(1), 2);
    EXPECT_EQ(SaveDataManager::Get().TryGet<QuestSaveData>()->GetLastPlayQuestId(1), -1);
    // Loading must not write over a text it could not read. The failure costs one log line, and
    // the other kinds load as usual.
    EXPECT_EQ(Preferences::GetText("lastPlayQuest1234"), "{ damaged");
    EXPECT_EQ(log.Count(), 1);
}

TEST_F(SaveDataTest, WhatIsNoKindIsReported) {
    EXPECT_EQ(SaveDataManager::Get().TryGet<SaveData>(), nullptr);
    SaveDataManager::Get().Load<SaveData>();
    SaveDataManager::Get().Reset<SaveData>();
    // The base class is not a kind the manager holds. The three calls leave two lines in the log
    // and are otherwise harmless.
    EXPECT_EQ(log.Text(), "Missing SaveData<SaveData>\nFailed to load SaveData<SaveData>\n");
}

}
