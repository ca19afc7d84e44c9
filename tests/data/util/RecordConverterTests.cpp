/*
 * Pins down how server records and ids turn into the game's own values, mostly by comparing one
 * small record with its expected result. The inputs include ones that do not fit: malformed ids,
 * unknown categories, absurd slot counts and levels missing from the tables. Some of these throw,
 * others give an empty value or a line in the log, and callers depend on which it is.
 */
#include <gtest/gtest.h>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/records/RecordConverters.h"
#include "data/util/MessagePackDumper.h"
#include "platform/core/Error.h"
#include "tests/data/LogLines.h"

using namespace Data;

namespace {

TEST(MasterIds, AreThreeGroupsInLogsAndFileNames) {
    using namespace MasterIdUtility;
    // The last four digits, the three before them, and the rest filled up to two: 1234567 becomes
    // 00, 123 and 4567. Reading accepts the filling zeros again.
    for (const auto& [id, text] :
         {std::pair(200010001, "20_001_0001"), {1234567, "00_123_4567"}, {2000000000, "200_000_0000"}}) {
        EXPECT_EQ(MasterIdToString(id), text);
        EXPECT_EQ(StringToMasterId(text), id);
    }
    for (const char* text : {"", "1_2", "1_2_3_4", "a_b_c", "1_2_", "1__2"}) {
        EXPECT_THROW(StringToMasterId(text), Platform::ArgumentError) << text;
    }
}

TEST(MasterIds, OnlyThreeGroupsOfDigitsAreATextId) {
    EXPECT_EQ(MasterIdUtility::TryGetId("01_002_0003"), 10020003);
    // Unlike the conversion above, this reports a misfit by an empty result, so it can be tried on
    // arbitrary text. Extra digits or a leading letter are enough to refuse.
    for (const char* other : {"", "Rarity", "a10_002_0003", "10_002_000399", "10-002-0003", "1x_002_0003"})
        EXPECT_FALSE(MasterIdUtility::TryGetId(other)) << other;
}

TEST(RecordConverters, TheHandHasAnEntryForEachSlot) {
    Types::GmclActiveDeck deck{
        .DeckId = 5,
        .MainWeaponSlots = {{.Weapon = {.MasterWeaponId = 1, .Level = 2}, .NormalSkillId = 3}},
        .HandWeaponSlots = {{.SlotNumber = 3, .Weapon = {.MasterWeaponId = 30}},
                            {.SlotNumber = 1, .Weapon = {.MasterWeaponId = 10}}},
        .DeckStock = {{.Weapon = {.MasterWeaponId = 40, .SkillLevel = 4}, .FatalSkillId = 9}},
        .LeadDeckSlotCount = 4};
    const World::ActiveWeaponDeckInfo info = ToActiveDeckInfo(deck);
    EXPECT_EQ(info.MainWeapon, (World::ActiveWeaponInfo{1, 2, 3, 0, 0}));
    // The slot count sets the size and the slot numbers, counted from 1, set the places. The
    // records arrive out of order, and slots 2 and 4 stay empty.
    ASSERT_EQ(info.Hand.size(), 4u);
    EXPECT_EQ(info.Hand[0]->MasterWeaponId, 10);
    EXPECT_FALSE(info.Hand[1]);
    EXPECT_EQ(info.Hand[2]->MasterWeaponId, 30);
    EXPECT_FALSE(info.Hand[3]);
    EXPECT_EQ(info.Stock.at(0), (World::ActiveWeaponInfo{40, 0, {}, 9, 4}));
    deck.LeadDeckSlotCount = 3'000'000;
    // The count is capped, so a wrong number cannot ask for millions of entries. A deck without a
    // main weapon is refused altogether.
    EXPECT_LT(ToActiveDeckInfo(deck).Hand.size(), 100u) << "whatever a server says";
    deck.MainWeaponSlots.clear();
    EXPECT_THROW(ToActiveDeckInfo(deck), Platform::InvalidOperation);
}

TEST(RecordConverters, CategoriesOfShopAndGachaAreItems) {
    using Types::ItemCategory;
    EXPECT_EQ(ToItemCategory(Types::ShopItemCategory::SetItem), ItemCategory::None);
    EXPECT_EQ(ToItemCategory(Types::ShopItemCategory::ExperienceMaterial), ItemCategory::ExperienceMaterial);
    EXPECT_EQ(ToItemCategory(Types::GachaConsumedItemCategory::GachaTicket), ItemCategory::Ticket);
    EXPECT_EQ(ToItemCategory(Types::ShopResourceKind::RozizIvuvo), ItemCategory::RozizIvuvo);
    // A value outside the enumeration falls back to None, as does a set, which has no single item
    // category.
    EXPECT_EQ(ToItemCategory(Types::ShopResourceKind(77)), ItemCategory::None);
}

TEST(RecordConverters, CoinsAndTicketsAreNoReward) {
    Types::ObtainedItemSet set{.ObtainedGuildCoin = Types::ObtainedGuildCoin(), .ObtainedTickets = {{}}};
    EXPECT_FALSE(AnyReward(set));
    set.ObtainedFoods.emplace_back();
    EXPECT_TRUE(AnyReward(set));
}

TEST(RecordConverters, ExperienceOfAJobIsCountedOverItsLevels) {
    const LogLines log;
    const auto master = std::make_shared<MasterDataTable>();
    // The level is the index into this list, so the empty first entry stands for level 0.
    master->JobTable->items = {
        {.ID = 1, .jobLevelInformation = {{}, {.StartExperiencePoint = 100}, {.StartExperiencePoint = 300}}}};
    master->OnLoaded();
    MasterDataTable::Set(master);

    Types::ObtainedJob job{.BeforeJob = Types::Job{.MasterJobId = 1, .Level = 1, .ExperiencePoint = 50},
                           .AfterJob = {.MasterJobId = 1, .Level = 2, .ExperiencePoint = 10}};
    // Each side is its level's start plus its points: (300 + 10) - (100 + 50) = 160.
    EXPECT_EQ(CalulateGainedExp(job), 160);
    EXPECT_EQ(GetObtainedJobType(job, false), ObtainedJobType::Exp);
    // The flag for a new job takes precedence over gained experience.
    EXPECT_EQ(GetObtainedJobType(job, true), ObtainedJobType::NewJobs);
    job.AfterJob = *job.BeforeJob;
    EXPECT_EQ(GetObtainedJobType(job, false), ObtainedJobType::Other);
    EXPECT_EQ(log.Count(), 0);

    // What the server says need not be in the tables.
    job.AfterJob.Level = 99;
    // A level missing from the table counts as starting at 0: (0 + 50) - (100 + 50) = -100. An
    // unknown job gives 0 instead. The two leave two lines in the log.
    EXPECT_EQ(CalulateGainedExp(job), -100);
    job.AfterJob.MasterJobId = 5;
    EXPECT_EQ(CalulateGainedExp(job), 0);
    EXPECT_EQ(log.Count(), 2);
    // The table is shared by the whole process, so it must not stay set for later tests.
    MasterDataTable::Set(nullptr);
}

TEST(MessagePackDumper, ShowsAValueALine) {
    EXPECT_EQ(MessagePackDumper::Dump("\x81\x01\x91\xC3"),
              "{\n  1 : UInt64\n  = \n    (\n      true : Boolean\n    )\n}\n");
    // Deep nesting that never completes must end in a short answer and not in an endless descent.
    EXPECT_EQ(MessagePackDumper::Dump(std::string(1000, '\x91')), "(damaged)\n");
    EXPECT_EQ(MessagePackDumper::Dump("\xC0\xA1x"), "(null)\n\"x\" : String\n");
}

}
