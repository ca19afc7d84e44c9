/*
 * Checks the game's own master data for promises that its rows do not keep. Each test converts the
 * content files in memory and reads the tables back, then compares rows that belong together
 * across tables: texts with numbers, roads with maps, names with names. Most failures name the
 * row, so the content can be corrected there. The paths are relative, so the tests have to run
 * where the content folder lies.
 */
#include <gmock/gmock.h>

#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataFile.h"
#include "platform/system/Files.h"
#include "tests/data/LogLines.h"
#include "tools/pack/MasterRows.h"

using namespace Data;
using namespace Platform;

namespace {

std::shared_ptr<MasterDataTable> ReadContent() {
    Pack::Source source{"content/built-in/masterdata.asset", MasterDataTable::AssetName, {}};
    for (const Files::Entry& file : *Files::ListAll(source.Path)) {
        source.Files.push_back(source.Path + '/' + file.Name);
    }
    const auto made = Pack::ConvertMasterData(source);
    // A failed conversion throws, so no test goes on with half the tables.
    if (!made) throw Error(made.Error());
    return ReadMasterData(made->at(0).Bytes)->Master;
}

TEST(MasterContent, NoIdStandsTwice) {
    // The log has to listen before the tables are read, because a repeated id is only reported
    // there and stops nothing.
    const LogLines log;
    ReadContent();
    EXPECT_EQ(log.Text(), "");
}

// Whoever reads "3つ" is to bring three.
void ExpectCounts(const std::string& text, const std::vector<int64_t>& asked) {
    for (const std::string counter : {"匹", "つ", "個", "日"}) {
        for (size_t end = text.find(counter); end != text.npos; end = text.find(counter, end + 1)) {
            // Walks back over the digits before the counter: in "10匹" it goes from position 2 to 0
            // and reads 10. The cast is needed because bytes of Japanese text can be negative as
            // char, which isdigit does not allow.
            size_t start = end;
            while (start > 0 && std::isdigit(uint8_t(text[start - 1]))) --start;
            // A counter without digits before it, as in an ordinary word, names no number.
            if (start == end) continue;
            EXPECT_THAT(asked, testing::Contains(std::stoi(text.substr(start, end - start)))) << text;
        }
    }
}

TEST(MasterContent, TextsNameTheNumbersThatOtherRowsHold) {
    const auto master = ReadContent();
    for (const auto& quest : master->QuestTable->items) {
        // The progress that each of the quest's success events needs. A number in the text has to
        // equal one of them, whichever it is.
        std::vector<int64_t> asked;
        for (const int32_t id : quest.SuccessQuestEventIds)
            asked.push_back(master->ExcelQuestEventTable->FindOrDefault(id).NecessaryProgress);
        ExpectCounts(quest.QuestDescriptor, asked);
        for (const auto& mention : master->MentionTable->items) {
            for (const auto& word : mention.Words)
                if (mention.MasterQuestId == quest.ID) ExpectCounts(word.Text, asked);
        }
    }
    for (const auto& food : master->ExcelFoodTable->items) {
        const std::string& told = master->SkillTable->FindOrDefault(food.SkillId).Description;
        EXPECT_THAT(told, testing::HasSubstr(Format("HPを{0}", food.HealAmount)));
        // Food that restores no MP need not mention it.
        if (food.MpHealAmount > 0)
            EXPECT_THAT(told, testing::HasSubstr(Format("MPを{0}回復", food.MpHealAmount)));
    }
    for (const auto& mission : master->MissionTable->items) {
        const auto& event = master->ExcelMissionEventTable->FindOrDefault(mission.SuccessMissionEventId);
        ExpectCounts(mission.Name, {event.NecessaryProgress});
    }
}

// The packer knows the places of all maps together.
TEST(MasterContent, RoadsOfAQuestMapStayOnIt) {
    const auto master = ReadContent();
    for (const auto& map : master->QuestMapLayoutTable->items) {
        // Gathers both what the nodes and groups lead to and the two ends of each curve. Every one
        // of these ids has to be a node of this same map.
        std::vector<int32_t> ends;
        const auto add = [&](const std::vector<int32_t>& ids) {
            ends.insert(ends.end(), ids.begin(), ids.end());
        };
        for (const auto& group : map.Groups) {
            add(group.ArrivalQuestIds);
            for (const auto& node : group.Nodes) add(node.ArrivalQuestIds);
        }
        for (const auto& curve : map.Curves) add({curve.PreviousQuestId, curve.NextQuestIds});
        for (const int32_t id : ends) EXPECT_TRUE(map.FindNode(id)) << "map " << map.ID << ", place " << id;
    }
}

TEST(MasterContent, TheRarerOfTwoWeaponsOfAKindHasMoreOfEverything) {
    using Weapon = WeaponTable::Weapon;
    // Weapons for magic and for blows are told apart by the greater of their two attack values at
    // level 1, as they may share a class.
    const auto usesMagic = [](const Weapon& weapon) {
        return weapon.GetWeaponParameter(1).MagicAttack > weapon.GetWeaponParameter(1).Attack;
    };
    const auto master = ReadContent();
    for (const Weapon& rarer : master->WeaponTable->items) {
        for (const Weapon& other : master->WeaponTable->items) {
            // Each pair comes up in both orders, and only the one with the rarer weapon first goes
            // on. Equal rarity, and so a weapon with itself, is left out.
            if (rarer.WeaponClass != other.WeaponClass || usesMagic(rarer) != usesMagic(other) ||
                rarer.Rarity <= other.Rarity)
                continue;
            // The levels run up to the rarer weapon's maximum, and all six values have to be
            // greater at each of them.
            for (int32_t level = 1; level <= rarer.MaxLevel; ++level) {
                const auto more = rarer.GetWeaponParameter(level), less = other.GetWeaponParameter(level);
                EXPECT_TRUE(more.Hp > less.Hp && more.Attack > less.Attack &&
                            more.MagicAttack > less.MagicAttack && more.Critical > less.Critical &&
                            more.DamageLimit > less.DamageLimit && more.HealLimit > less.HealLimit)
                    << rarer.Name << " and " << other.Name << " at level " << level;
            }
        }
    }
}

// Who only helps or guards does so for longer.
TEST(MasterContent, NoSkillPromisesMoreStrengthThanItGrowsBy) {
    const auto master = ReadContent();
    for (const auto& weapon : master->WeaponTable->items) {
        const auto& skill = master->SkillTable->FindOrDefault(weapon.FatalSkillId);
        for (const SkillLevel& step : master->SkillLevelUpTable->Find(weapon.FatalSkillLevelUpType)) {
            // The first level has nothing before it to grow from. From the second on, a supporting
            // skill has to say that it lasts longer, any other that it is stronger.
            if (step.Level > 1)
                EXPECT_THAT(
                    step.Description,
                    testing::HasSubstr(skill.Category == Types::SkillCategory::Support ? "長く" : "強く"))
                    << weapon.Name;
        }
    }
}

// A level between two entries takes the higher one: the limits would rise before the level that is told.
TEST(MasterContent, LimitsRiseAtTheLevelThatIsTold) {
    const auto master = ReadContent();
    for (const auto& type : master->AdditionalParameterLimitTable->items) {
        int32_t level = 0;
        // Entries have to be 1, 2, 3 and so on without a gap. With entries for 1 and 5 only, level
        // 3 would already get the limits of 5.
        for (const LevelParameter& entry : type.Parameters) EXPECT_EQ(entry.Level, ++level) << type.Type;
    }
}

// Whoever fails reads that mastery helps.
TEST(MasterContent, MasteryHelpsWhereADishCanFail) {
    const auto master = ReadContent();
    // Either the correction is above zero, or the base rate has already reached its upper limit
    // and leaves mastery nothing to raise.
    for (const auto& recipe : master->ExcelFoodRecipeTable->items)
        EXPECT_TRUE(recipe.SuccessRateCorrectionValue > 0 ||
                    recipe.BaseSuccessRate >= recipe.SuccessRateUpperLimit)
            << "recipe " << recipe.ID;
}

// The item that gives a passive names the one, and the job's list the other.
TEST(MasterContent, WhatAnItemGivesAJobHasOneName) {
    const auto master = ReadContent();
    // Each pair links a record to a passive. The name is kept in both tables, so a change in one
    // has to be made in the other.
    for (const auto& [recordId, passiveId] : master->AvatarPassiveTable->avatarPassiveDuplicates)
        EXPECT_EQ(master->AvatarPassiveTable->TryFindDuplicateRecord(recordId)->Name,
                  master->ExcelPassiveTable->FindOrDefault(passiveId).Name);
}

// Else a player who takes it off goes on wearing it.
TEST(MasterContent, NobodyOwnsWhatIsWornBelowTheArmor) {
    const auto master = ReadContent();
    for (const auto& race : master->RaceInfoTable->items) {
        const auto below = master->ArmorKitTable->FindOrDefault(race.ArmorKitRef).ArmorRefs;
        // A kit that is missing would come back as an empty default row, and the check below would
        // pass with nothing to compare. The count rules that out.
        EXPECT_EQ(below.size(), 4u);
        for (const auto& armor : master->ExcelArmorTable->items)
            EXPECT_THAT(below, testing::Not(testing::Contains(armor.DisplayInfoId))) << armor.Name;
    }
}

TEST(MasterContent, TheWeeklyQuestIsDrawnForYearsAndItsMapKnowsWhen) {
    const auto master = ReadContent();
    const auto& schedules = master->RandomQuestTable->items;
    std::vector<int64_t> dates;
    for (const auto& schedule : schedules) dates.push_back(schedule.LotteryDate);
    // The map keeps its own list of draw dates, which has to match the schedule in content and
    // order.
    EXPECT_EQ(master->QuestMapLayoutTable->FindOrDefault(20).RandomQuestLotList, dates);
    // The last id is what it would be if the ids ran without a gap: ten rows from 5 would end at
    // 14.
    EXPECT_EQ(schedules.back().ID, schedules.front().ID + std::ssize(schedules) - 1);
    // Asked on the 26th, the table looks for a draw on the 27th and finds one. A day earlier it
    // finds none for the 26th.
    EXPECT_TRUE(master->RandomQuestTable->IsExistsTomorrowLottery(2001, {2040, 12, 26}));
    EXPECT_FALSE(master->RandomQuestTable->IsExistsTomorrowLottery(2001, {2040, 12, 25}));
}

}
