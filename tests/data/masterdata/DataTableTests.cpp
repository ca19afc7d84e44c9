/*
 * Tests how the master data tables look up their rows: by id, by type and level, by race, by group
 * and by trigger. Each test fills a table with a few rows written here, lets OnLoaded prepare it,
 * and asks for rows that are there, that are missing, or that fit more than once. Where several
 * rows could answer, the tests fix which one does, and where none can, whether null, a default row
 * or -1 comes back.
 */
#include <gtest/gtest.h>

#include "data/masterdata/AllTables.h"
#include "tests/data/LogLines.h"

using namespace Data;

namespace {

template <class T>
void Fill(T& table, auto rows) {
    table.items = std::move(rows);
    // Has to follow the rows, since the table prepares its lookups from them and reports repeated
    // ids.
    table.OnLoaded();
}

using Text = TextTable::TextRow;

TEST(DataTable, FindsRowsByTheirId) {
    TextTable table;
    // The ids are neither sorted nor all positive. Only -1 is special: its row exists but cannot
    // be found, because -1 stands for no row.
    Fill(table, std::vector<Text>{{10, "a"}, {-1, "none"}, {0, "zero"}, {-7, "below"}});
    for (const auto& [id, text] : {std::pair(10, "a"), {0, "zero"}, {-7, "below"}}) {
        ASSERT_TRUE(table.Contains(id)) << id;
        EXPECT_EQ(table.Find(id)->Text, text);
    }
    EXPECT_EQ(table.Find(-1), nullptr);
    EXPECT_EQ(table.Find(11), nullptr);
    // Where Find gives null, this gives an empty row that can be read without a check.
    EXPECT_EQ(table.FindOrDefault(11).Text, "");
}

TEST(DataTable, AFallbackStandsInForWhatIsMissing) {
    TextTable table;
    Fill(table, std::vector<Text>{{1, "one"}, {2, "two"}});
    // The second id counts only when the first has no row. With neither there, the answer is still
    // null.
    EXPECT_EQ(table.Find(1, 2)->Text, "one");
    EXPECT_EQ(table.Find(5, 2)->Text, "two");
    EXPECT_EQ(table.Find(-1, 2)->Text, "two");
    EXPECT_EQ(table.Find(5, 6), nullptr);
}

TEST(DataTable, AnEmptyTableHasNothing) {
    // Never filled, so OnLoaded has not run. Lookups have to bear that too.
    const TextTable table;
    EXPECT_EQ(table.Find(0), nullptr);
    EXPECT_FALSE(table.Contains(-1));
}

TEST(DataTable, TwoRowsWithOneIdAreReportedAndOneIsFound) {
    const LogLines log;
    TextTable table;
    Fill(table, std::vector<Text>{{4, "first"}, {5, "other"}, {4, "second"}});
    // The later row wins, and the repeated id is reported once without disturbing the other rows.
    EXPECT_EQ(table.Find(4)->Text, "second");
    EXPECT_EQ(table.Find(5)->Text, "other");
    EXPECT_EQ(log.Text(), "An item with the same key has already been added. Key: 4 (TextRow)\n");
}

TEST(GrowthTables, ALevelBetweenTwoEntriesTakesTheHigherOne) {
    ItemGrowthTypeTable table;
    Fill(table, std::vector<ItemGrowthTypeTable::GrowthType>{{1, "Sword", {{1, 10}, {5, 50}, {10, 100}}}});
    // Each pair is the level asked for and the level of the entry taken: 3 lies between 1 and 5
    // and takes 5. Past the last entry, 12 stays with 10.
    for (const auto& [level, taken] : {std::pair(0, 1), {1, 1}, {3, 5}, {10, 10}, {12, 10}}) {
        EXPECT_EQ(table.Find("Sword", level)->Level, taken) << level;
    }
    EXPECT_EQ(table.Find("sword", 1), nullptr);
    EXPECT_EQ(table.FindNextLevel("Sword", 5), 10);
    // The last entry has no next level, so the answer is empty and not 10 again.
    EXPECT_EQ(table.FindNextLevel("Sword", 10), std::nullopt);
}

TEST(GrowthTables, ACollectionBonusBetweenTwoEntriesTakesTheLowerOne) {
    CollectionBonusParameterTable table;
    Fill(table,
         std::vector<CollectionBonusParameterTable::GrowthType>{{1, "Hat", {{1, 10}, {5, 50}, {10, 99}}}});
    // This table goes the other way: level 3 still has the bonus of entry 1, which is 10. Level 0
    // lies before the first entry and gets a default row with zero.
    for (const auto& [level, hp] : {std::pair(0, 0), {1, 10}, {3, 10}, {5, 50}, {12, 99}}) {
        EXPECT_EQ(table.FindOrDefault("Hat", level).Hp, hp) << level;
    }
    EXPECT_EQ(table.Find("Hat", 0), nullptr);
}

TEST(GrowthTables, AnItemWithoutATypeGetsNothingFromARowWithoutOne) {
    AdditionalParameterLimitTable limits;
    Fill(limits, std::vector<AdditionalParameterLimitTable::GrowthType>{{1, "", {{1, 10}}}});
    // An empty type means that the item has none. It must not match a row whose type was left
    // empty, though the two texts are equal.
    EXPECT_EQ(limits.FindOrDefault("", 1).Hp, 0);
    CollectionBonusParameterTable bonuses;
    Fill(bonuses, std::vector<CollectionBonusParameterTable::GrowthType>{{1, "", {{1, 10}, {5, 50}}}});
    EXPECT_EQ(bonuses.FindNextLevel("", 1), std::nullopt);
    SkillLevelUpTable skills;
    Fill(skills,
         std::vector<SkillLevelUpTable::GrowthType>{{1, "", {{1, 1, 7, ""}}}, {2, "Sword", {{1, 1, 8, ""}}}});
    // For skills a type without a row gives null from FindOrDefault, so callers have to check it.
    EXPECT_EQ(skills.FindOrDefault("", 1), nullptr);
    EXPECT_EQ(skills.FindOrDefault("Bow", 1), nullptr);
    EXPECT_EQ(skills.FindOrDefault("Sword", 1)->SkillId, 8);
}

TEST(Enchantments, AreFoundAmongAllThreeKinds) {
    EnchantTable table;
    table.enchants.resize(1);
    table.enchants[0].ID = 1;
    table.mpReductionEnchants.resize(2);
    table.mpReductionEnchants[0].ID = 1;
    table.mpReductionEnchants[1].ID = 2;
    table.mpReductionEnchants[1].Amount = 7;
    table.OnLoaded();
    // Id 1 stands in two lists, and the ordinary enchantments come first. Comparing addresses
    // shows that the very row of the table is returned, not a copy.
    EXPECT_EQ(table.TryFind(1), &table.enchants[0]);
    EXPECT_EQ(table.TryFind(2), &table.mpReductionEnchants[1]);
    EXPECT_EQ(table.TryFindMpReductionEnchant(2)->Amount, 7);
    // Id 2 exists, but the lookup for one kind does not answer with a row of another.
    EXPECT_EQ(table.TryFindAdditionMainWeaponClassEnchant(2), nullptr);
    EXPECT_EQ(table.TryFind(-1), nullptr);
}

TEST(UnitParts, AreThoseOfTheRaceOrOfAllRaces) {
    using Types::Race;
    const std::vector<ItemModelData> models{
        {Race::Man, 1, {}}, {Race::None, 2, {}}, {Race::Woman, 3, {}}, {Race::None, 4, {}}};
    // A row for the race itself wins wherever it stands. Without one, the last row for all races
    // is taken, here 4. Asking for no race finds the first such row, 2.
    EXPECT_EQ(GetRef(models, Race::Woman), 3);
    EXPECT_EQ(GetRef(models, Race::Big), 4);
    EXPECT_EQ(GetRef(models, Race::None), 2);
    // With neither a row for the race nor one for all races, the answer is -1.
    EXPECT_EQ(GetRef({{Race::Man, 1, {}}}, Race::Big), -1);
}

TEST(UnitParts, PathsOfAFaceFollowTheMask) {
    const FaceShapeTable::FaceShape face{.EarsAssetPath = "ears",
                                         .EyesDecalAssetPath = "eyes decal",
                                         .EyesAssetPath = "eyes",
                                         .MouthDecalAssetPath = "mouth decal"};
    const auto paths = face.GetPaths(Geosets::Face_Eyes | Geosets::Face_Ears | Geosets::Face_Mouth);
    // The order is that of the face's parts, not of the mask as written. The mouth is in the mask
    // but has no asset path, so it is left out, and decals are not in this list.
    EXPECT_EQ(paths, (std::vector<std::string>{"ears", "eyes"}));
    // A decal is given only if the mask holds its own part; otherwise the path is empty.
    EXPECT_EQ(face.EyesDecal(Geosets::Face_Ears), "");
    EXPECT_EQ(face.MouthDecal(Geosets::Face_Mouth), "mouth decal");
}

TEST(UnitParts, AKitNamesItsFirstPieceOfASlot) {
    using Types::ArmorSlot;
    const ArmorKitTable::ArmorKit kit{
        .ArmorRefs = {7, 8, 9},
        .ArmorSlots = {ArmorSlot::Chest, ArmorSlot::Boots, ArmorSlot::Boots, ArmorSlot::Arms}};
    // References and slots belong together by position. Boots stand at positions 1 and 2, and the
    // first of them holds 8.
    EXPECT_EQ(kit.BootsRef(), 8);
    EXPECT_EQ(kit.PantsRef(), -1);
    // Arms have position 3 among the slots, but there are only three references, so the answer is
    // -1 and nothing is read past the end.
    EXPECT_EQ(kit.ArmsRef(), -1);  // the lists are of different length
}

TEST(QuestTables, GroupedRowsKeepTheirOrder) {
    QuestTable table;
    Fill(table,
         std::vector<QuestTable::Quest>{
             {.ID = 3, .QuestGroupId = 1}, {.ID = 2, .QuestGroupId = 2}, {.ID = 1, .QuestGroupId = 1}});
    std::vector<int32_t> ids;
    for (const QuestTable::Quest& quest : table.TryFindQuestGroup(1)) ids.push_back(quest.ID);
    // The rows come in the order of the table, not sorted by id.
    EXPECT_EQ(ids, (std::vector{3, 1}));
    EXPECT_TRUE(table.TryFindQuestGroup(9).empty());
}

TEST(QuestTables, KindsOfNodesAreReadFromTheirNames) {
    using Map = QuestMapLayoutTable;
    // Case does not matter, but the name has to be whole: "Bos" is invalid. An empty name is told
    // apart from a wrong one, though neither counts as valid.
    EXPECT_EQ(Map::ChangeStringToNodeKind("bOSS"), Map::NodeKind::Boss);
    EXPECT_EQ(Map::ChangeStringToNodeKind(""), Map::NoSetting);
    EXPECT_EQ(Map::ChangeStringToNodeKind("Bos"), Map::InvalidNodeKind);
    EXPECT_FALSE(Map::IsValidNodeKind(Map::NoSetting));
    EXPECT_TRUE(Map::IsValidNodeKind(Map::NodeKind::Regular));
}

TEST(QuestTables, AMissingSymbolTypeIsReportedEachTime) {
    const LogLines log;
    QuestMapIconSymbolTable table;
    EXPECT_EQ(table.GetHideNpcIconId(), -1);
    EXPECT_EQ(table.GetHideNpcIconId(), -1);
    // The missing symbol is not remembered as reported, so two calls leave two messages.
    EXPECT_EQ(log.Count(), 2);
    Fill(table, std::vector<QuestMapIconSymbolTable::QuestMapIconSymbol>{
                    {.ID = 5}, {.ID = 6, .SymbolType = QuestMapIconSymbolTable::SymbolType::HideNpcIcon}});
    EXPECT_EQ(table.GetHideNpcIconId(), 6);
}

TEST(Mentions, TheFirstRowThatFitsIsSaid) {
    using Kind = Types::MentionTriggerKind;
    MentionTable table;
    Fill(table, std::vector<MentionTable::Mention>{
                    {.ID = 1, .MasterQuestId = 0, .TriggerKind = Kind::KillCreature},
                    {.ID = 2, .MasterQuestId = 5, .TriggerKind = Kind::KillCreature, .TargetId = 7},
                    {.ID = 3, .MasterQuestId = 5, .TriggerKind = Kind::QuestStart, .TargetId = 7},
                    {.ID = 4, .MasterQuestId = 5, .TriggerKind = Kind::QuestStart},
                    {.ID = 5, .MasterQuestId = 5, .TriggerKind = Kind::AttackCreature, .TargetId = 7}});
    // Row 1 has quest 0 and no target, so it fits any quest and any target. It stands before row
    // 2, which fits exactly, and wins: the order decides, not the closer fit.
    EXPECT_EQ(table.TryFind(5, Kind::KillCreature, 7)->ID, 1);
    // Row 3 is for target 7 only, so target 99 goes on to row 4, which names none.
    EXPECT_EQ(table.TryFind(5, Kind::QuestStart, 99)->ID, 4);
    EXPECT_EQ(table.TryFind(5, Kind::AttackCreature, 8), nullptr);
    // Without a target, all rows of the quest and trigger come back, here 3 and 4.
    EXPECT_EQ(table.TryFind(5, Kind::QuestStart).size(), 2u);
    EXPECT_TRUE(table.TryFind(0, Kind::QuestStart).empty());
}

TEST(UiTexts, AMissingQuestTextIsReportedWithItsId) {
    const LogLines log;
    ExcelUiQuestTextTable table;
    Fill(table, std::vector<Text>{{1, "はじめる"}});
    EXPECT_EQ(*table.GetText(1), "はじめる");
    // The message splits the id into groups of two, three and four digits: 200010001 becomes
    // 20_001_0001.
    EXPECT_EQ(table.GetText(200010001), nullptr);
    EXPECT_EQ(
        log.Text(),
        "UIクエストテキストデータ<20_001_0001>が見つかりません。UIQuestText.xlsxを確認してください。\n");
}

TEST(Emotes, AreThoseOfTheRaceOrOfAllRaces) {
    using Types::Race;
    EmotionTable table;
    table.emotionKits = {{1, {{"all", Race::None, 0}, {"man", Race::Man, 0}}}, {2, {{"man", Race::Man, 0}}}};
    table.OnLoaded();
    // The row for all races stands first in this kit, yet the man's own row is taken. Only a race
    // without a row of its own gets "all".
    EXPECT_EQ(table.TryFindEmotionKitData(Race::Man, 1)->EmotionKitPath, "man");
    EXPECT_EQ(table.TryFindEmotionKitData(Race::Small, 1)->EmotionKitPath, "all");
    // Kit 2 has a row for men only, so another race gets null and not the man's emote.
    EXPECT_EQ(table.TryFindEmotionKitData(Race::Small, 2), nullptr);
    EXPECT_EQ(table.TryFindEmotionKitData(Race::Man, 3), nullptr);
}

}
