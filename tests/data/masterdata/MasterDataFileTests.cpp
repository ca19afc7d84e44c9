/*
 * Checks that master data survives being written to bytes and read back, and that bytes which are
 * not a whole, matching file are refused with an error.
 */
#include <gtest/gtest.h>

#include "data/masterdata/MasterDataFile.h"
#include "tests/data/masterdata/MadeMasterData.h"

using namespace Data;

namespace {

TEST(MasterDataFile, KeepsEveryFieldOfEveryTable) {
    const std::string bytes = WriteMasterData(*MadeMasterData(2).Master);
    const auto read = ReadMasterData(bytes);
    ASSERT_TRUE(read) << read.Error();
    // Writing the result again and comparing bytes covers the tables without naming their fields:
    // a value lost or changed in reading would show up as a difference.
    EXPECT_EQ(WriteMasterData(*read->Master), bytes);

    const WeaponTable::Weapon& weapon = read->Master->WeaponTable->items.at(1);
    // Find must return the address of the row inside items, not of a copy.
    EXPECT_EQ(read->Master->WeaponTable->Find(weapon.ID), &weapon);
    EXPECT_NE(weapon.Hp, 0);
    EXPECT_EQ(weapon.WeaponParameters.size(), 2u);
}

TEST(MasterDataFile, KeepsNumbersOfAllSizes) {
    MasterDataTable master;
    auto& table = *master.WeaponTable;
    for (const int64_t hp : {int64_t(0), int64_t(-1), int64_t(63), int64_t(64), INT64_MAX, INT64_MIN}) {
        // The rows share one ID, so they are compared by position below and not through Find.
        table.items.push_back({.ID = INT32_MIN, .Hp = hp});
    }
    master.GachaEffectSequenceTable->items = {{.ID = INT32_MAX, .Sequences = {{.SpecialBits = 0xFFFFFFFF}}}};
    const auto read = ReadMasterData(WriteMasterData(master));
    ASSERT_TRUE(read) << read.Error();
    for (size_t i = 0; i < table.items.size(); ++i) {
        EXPECT_EQ(read->Master->WeaponTable->items[i].Hp, table.items[i].Hp);
    }
    EXPECT_EQ(read->Master->GachaEffectSequenceTable->Find(INT32_MAX)->Sequences[0].SpecialBits, 0xFFFFFFFF);
}

TEST(MasterDataFile, DamagedFilesAreRefused) {
    const std::string bytes = WriteMasterData(*MadeMasterData(1).Master);
    // Stepping by 997 samples cuts throughout the file, beginning with an empty one, without
    // trying each length.
    for (size_t length = 0; length < bytes.size(); length += 997) {
        EXPECT_FALSE(ReadMasterData(bytes.substr(0, length))) << length;
    }
    EXPECT_FALSE(ReadMasterData(bytes + 'x'));

    std::string other = bytes;
    other[0] ^= 1;
    EXPECT_EQ(ReadMasterData(other).Error(), "the master data was made for another version of the game");

    // Wherever a count is wrong, no more is taken than the file could hold.
    for (size_t at = 8; at < bytes.size(); at += 101) {
        std::string hostile = bytes;
        // The bytes may land on a count or on an ordinary value, so either outcome is accepted and
        // the result is dropped. What matters is that the call returns.
        hostile.replace(at, 4, "\xFF\xFF\xFF\x7F");
        (void)ReadMasterData(hostile);
    }
}

}
