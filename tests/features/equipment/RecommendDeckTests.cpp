/*
 * Tests how a deck is recommended from a bag of weapons, first with small invented tables and then
 * with the game's own rows. A test fills the bag with Own or Pack, adjusts the job if needed, and
 * lets Generate choose the main weapon, the sub weapons and the lead weapons in that order. The
 * generator is built anew for each question, so changes to job, jobData or bag count from the next
 * call. The master tables are set globally and have to be in place before the weapons are used;
 * the fixture takes them away again at its end.
 */
#include <gtest/gtest.h>
#include <set>

#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/RecommendDeckGenerator.h"
#include "platform/frame/Random.h"
#include "server/content/Rows.h"

using namespace Types;
using namespace World;

namespace {

using Ids = std::vector<int32_t>;

// One weapon in short form, by default a common sword with an attacking skill, a single copy and
// no needs. Its skill gets the same id as the weapon, so ids must be unique within a bag.
struct Owned {
    int32_t id;
    Types::Element element = Element::Normal;
    std::vector<Data::Anima> needs = {};
    int32_t copies = 1;
    WeaponClass weaponClass = WeaponClass::Sword;
    int32_t attack = 0;
    Types::Rarity rarity = Rarity::Common;
    SkillCategory skill = SkillCategory::Attack;
};

// A job of swords, which also considers bows.
struct RecommendedDeck : testing::Test {
    ~RecommendedDeck() override { Data::MasterDataTable::Set(nullptr); }

    // Replaces both the tables and the bag, so it can be called again within a test. The tables
    // are finished with OnLoaded and set before the weapons are made from their rows. Weapon 1
    // becomes the starter.
    void Own(const std::vector<Owned>& weapons) {
        const auto masters = std::make_shared<Data::MasterDataTable>();
        for (const Owned& w : weapons) {
            masters->SkillTable->items.push_back({.ID = w.id, .Category = w.skill, .RequireAnimas = w.needs});
            masters->WeaponTable->items.push_back({.ID = w.id,
                                                   .Rarity = w.rarity,
                                                   .Element = w.element,
                                                   .WeaponClass = w.weaponClass,
                                                   .FatalSkillId = w.id,
                                                   .WeaponParameters = {{.Level = 1, .Attack = w.attack}},
                                                   .WeaponDuplicateLimits = {{1, w.copies}}});
        }
        masters->JobTable->defaultWeapons = {1};
        masters->OnLoaded();
        Data::MasterDataTable::Set(masters);
        bag.clear();
        for (const auto& row : masters->WeaponTable->items)
            bag.push_back(std::make_shared<WeaponInfo>(row, Weapon{.Level = 1}));
    }

    // One of the game's own.
    void Pack(const Data::WeaponTable::Weapon& row, int32_t level = 1) {
        bag.push_back(std::make_shared<WeaponInfo>(row, Weapon{.MasterWeaponId = row.ID, .Level = level}));
    }

    RecommendDeckGenerator Generator() {
        return RecommendDeckGenerator(std::make_shared<RecommendCandidates>(JobInfo(job), jobData, bag));
    }

    // Around this main weapon, or one of its own choice.
    WeaponDeckInfo Generate(std::optional<int32_t> main) {
        // Sub weapons are chosen before the lead weapons, and all three steps draw on the same
        // copies. A main weapon that fails is reported here, but the steps after it still run.
        RecommendDeckGenerator generator = Generator();
        EXPECT_EQ(main ? generator.KeepMainWeapon(*main) : generator.RandomSelectMainWeapon(), std::nullopt);
        generator.RandomSelectSubWeapons();
        generator.RandomSelectLeadWeapons();
        return generator.Complete();
    }

    static Ids IdsOf(const WeaponSlots& weapons) {
        Ids ids;
        for (const auto& weapon : weapons) ids.push_back(weapon->MasterWeaponId());
        return ids;
    }

    Job job{.MasterJobId = 1,
            .LeadDeckSlotCount = 3,
            .SubDeckSlotCount = 4,
            .SpecialityWeapons = {WeaponClass::Sword}};
    // Bows are considered for the deck but cannot be held as the main weapon.
    Data::JobTable::JobRecord jobData{
        .EquippableMainWeaponClasses = {WeaponClass::Sword},
        .RecommendDeck = {.RecommendWeaponClasses = {WeaponClass::Sword, WeaponClass::Bow}}};
    RecommendCandidates::Weapons bag;
};

}

TEST_F(RecommendedDeck, AKeptMainWeaponMustBeConsideredAndFed) {
    // Weapon 1 needs three fire cards but does not feed itself, so only the two copies of weapon 3
    // count and it fails. Weapon 2 is water and can use weapon 1 as well, which makes three.
    // Weapon 4 is a staff, which the job does not consider at all.
    const std::vector<Data::Anima> threeFire = {{Element::Fire, 3}};
    Own({{1, Element::Fire, threeFire},
         {2, Element::Water, threeFire},
         {3, Element::Fire, {}, 2},
         {.id = 4, .weaponClass = WeaponClass::Staff}});
    EXPECT_EQ(Generator().KeepMainWeapon(1), RecommendDeckError::NotEnoughAnimaWeapon);
    EXPECT_EQ(Generator().KeepMainWeapon(2), std::nullopt);
    EXPECT_EQ(Generator().KeepMainWeapon(4), RecommendDeckError::LogicError);

    // A bow may fill a slot, but the job cannot hold it, so no main weapon is left to choose.
    Own({{.id = 2, .weaponClass = WeaponClass::Bow}});
    EXPECT_EQ(Generator().RandomSelectMainWeapon(), RecommendDeckError::LogicError);
}

TEST_F(RecommendedDeck, ANewMainWeaponIsOneOfTheBestAndNoStarter) {
    Own({{.id = 1, .attack = 99},
         {.id = 2, .attack = 50},
         {.id = 3, .attack = 50},
         {.id = 4, .attack = 40},
         {.id = 5, .attack = 10}});
    // Sixty draws gather the whole set from which the main weapon is chosen. The starter must be
    // missing from it in spite of its attack of 99.
    const auto drawn = [&] {
        std::set<int32_t> ids;
        for (int i = 0; i < 60; ++i) ids.insert(Generate({}).MainWeapon->MasterWeaponId());
        return ids;
    };
    Random::Seed(1);
    // Without a wished parameter the three highest ids are drawn from. With attack wished for,
    // only the two that tie at 50 remain, and 40 is out.
    EXPECT_EQ(drawn(), (std::set{5, 4, 3}));
    jobData.RecommendDeck.RecommendParameters = {DeckRecommendParameter::Attack};
    EXPECT_EQ(drawn(), (std::set{2, 3}));
}

// The sub slots are filled first, yet they take the bows 4, 3 and 3, so that all three copies of
// the sword are left for the hand.
TEST_F(RecommendedDeck, SpecialityCardsGoIntoTheFirstHand) {
    job.SubDeckSlotCount = 3;
    Own({{1},
         {.id = 2, .copies = 3},
         {.id = 3, .copies = 2, .weaponClass = WeaponClass::Bow},
         {.id = 4, .weaponClass = WeaponClass::Bow}});
    const WeaponDeckInfo deck = Generate(1);
    EXPECT_EQ(IdsOf(deck.LeadWeapons), (Ids{2, 2, 2}));
    EXPECT_EQ(IdsOf(deck.SubWeapons), (Ids{4, 3, 3}));
}

// There is a single sub slot to win. Nine copies of the rarest card must not take it from the one
// healing card the job asks for.
TEST_F(RecommendedDeck, TheJobsWishForHealingGoesBeforeRarity) {
    job.SubDeckSlotCount = 1;
    jobData.RecommendDeck.HealingSkillNum = 1;
    Own({{1}, {.id = 2, .skill = SkillCategory::Healing}, {.id = 3, .copies = 9, .rarity = Rarity::Rainbow}});
    EXPECT_EQ(IdsOf(Generate(1).SubWeapons), Ids{2});
}

TEST_F(RecommendedDeck, WhateverTheJobTwoCardsOrMoreStrike) {
    Random::Seed(3);
    // The pointer is made with an empty owner, so it refers to the server's rows without ever
    // deleting them.
    Data::MasterDataTable::Set({std::shared_ptr<void>(), &Server::Rows()});
    for (const auto& row : Server::Rows().WeaponTable->items) Pack(row);
    for (const auto& row : Server::Rows().JobTable->items) {
        job.SpecialityWeapons = row.SpecialityWeaponClasses;
        jobData = row;
        for (const auto& main : bag) {
            // Passes over main weapons that need feeding and those the job cannot hold. The
            // attacks counted below are those of the lead and sub cards together, without the main
            // weapon.
            if (main->RequireAnimaCount() > 0 ||
                !std::ranges::count(row.EquippableMainWeaponClasses, main->WeaponClass()))
                continue;
            const WeaponDeckInfo deck = Generate(main->MasterWeaponId());
            const auto strikes = [](const WeaponSlots& cards) {
                return std::ranges::count(cards, SkillCategory::Attack, &WeaponInfo::FatalSkillCategory);
            };
            EXPECT_GE(strikes(deck.LeadWeapons) + strikes(deck.SubWeapons), 2)
                << row.Name << " with " << main->MasterWeaponId();
        }
    }
}

TEST_F(RecommendedDeck, AFighterWhoHasWonAnyWeaponOfHisOwnKindHoldsThatKind) {
    const Data::MasterDataTable& rows = Server::Rows();
    Data::MasterDataTable::Set({std::shared_ptr<void>(), &rows});
    constexpr std::pair<int32_t, WeaponClass> fighters[] = {
        {2, WeaponClass::Sword}, {3, WeaponClass::Shield}, {7, WeaponClass::Katana}};
    for (const auto& [jobId, ownKind] : fighters) {
        jobData = *rows.JobTable->Find(jobId);
        for (const auto& own : rows.WeaponTable->items) {
            if (own.WeaponClass != ownKind || std::ranges::count(rows.JobTable->defaultWeapons, own.ID))
                continue;
            bag.clear();
            // The bag holds every weapon of the other kinds but only this one of the fighter's
            // own, so choosing his kind can mean only this weapon.
            for (const auto& row : rows.WeaponTable->items)
                if (row.WeaponClass != ownKind || row.ID == own.ID) Pack(row);
            // Tried on a generator of its own, so the real choice below starts afresh. A weapon
            // that this bag cannot feed proves nothing and is skipped.
            if (Generator().KeepMainWeapon(own.ID) == RecommendDeckError::NotEnoughAnimaWeapon) continue;
            EXPECT_EQ(Generate({}).MainWeapon->MasterWeaponId(), own.ID) << jobData.Name;
        }
    }
}

TEST_F(RecommendedDeck, WhoHasWonAStrongerWeaponIsNotRecommendedHisFirstOne) {
    constexpr int32_t Swordsman = 2, FirstSword = 101, GoldKatana = 602, DragonFang = 104;
    const Data::MasterDataTable& rows = Server::Rows();
    Data::MasterDataTable::Set({std::shared_ptr<void>(), &rows});
    jobData = *rows.JobTable->Find(Swordsman);
    // With nothing but starters in the bag, one of them is recommended after all.
    for (const int32_t id : rows.JobTable->defaultWeapons) Pack(*rows.WeaponTable->Find(id));
    EXPECT_EQ(Generate({}).MainWeapon->MasterWeaponId(), FirstSword);
    // The bag keeps growing, so the second weapon has to win against the first one as well as
    // against the starters.
    for (const int32_t won : {GoldKatana, DragonFang}) {
        Pack(*rows.WeaponTable->Find(won));
        EXPECT_EQ(Generate({}).MainWeapon->MasterWeaponId(), won);
    }
    EXPECT_EQ(std::ranges::count(Generate({}).SubWeapons, Element::Dark, &WeaponInfo::Element), 2)
        << "they feed its skill";
}

TEST_F(RecommendedDeck, AWeaponThatWasBuiltUpIsNotGivenUpForAWeakerOne) {
    const Data::MasterDataTable& rows = Server::Rows();
    Data::MasterDataTable::Set({std::shared_ptr<void>(), &rows});
    struct Choice {
        int32_t Job, BuiltUp, Level, Other;
    };
    // The built-up weapon stands against another at level 1, for instance 101 at level 2 against
    // 301. The choice can depend on chance, so it is repeated twenty times to show that the other
    // is not in the draw.
    for (const auto& [jobId, builtUp, level, other] :
         {Choice{1, 101, 2, 301}, Choice{4, 301, 5, 302}, Choice{6, 502, 2, 901}}) {
        jobData = *rows.JobTable->Find(jobId);
        bag.clear();
        Pack(*rows.WeaponTable->Find(builtUp), level);
        Pack(*rows.WeaponTable->Find(other));
        for (int i = 0; i < 20; ++i)
            EXPECT_EQ(Generate({}).MainWeapon->MasterWeaponId(), builtUp) << jobData.Name;
    }
}

// The main weapon needs one fire and two water, and the bag has six single cards of each. Two of
// the four sub slots must go to water, which leaves two for fire even though less is needed.
TEST_F(RecommendedDeck, TwoElementsShareTheSubSlots) {
    std::vector<Owned> weapons = {{1, Element::Normal, {{Element::Fire, 1}, {Element::Water, 2}}}};
    for (int32_t id = 10; id < 22; ++id) weapons.push_back({id, id % 2 ? Element::Fire : Element::Water});
    Own(weapons);
    const WeaponSlots subs = Generate(1).SubWeapons;
    EXPECT_EQ(subs.size(), 4u);
    EXPECT_EQ(std::ranges::count(subs, Element::Water, &WeaponInfo::Element), 2);
}

TEST_F(RecommendedDeck, NoBagGivesMoreCopiesThanOwnedOrMoreCardsThanSlots) {
    Random::Seed(2);
    const auto element = [] { return Element(Random::Range(0, 4)); };
    for (int round = 0; round < 40; ++round) {
        // The starter is a sword without needs, so every round has a main weapon to hold, even
        // round 0, where it is the only card.
        std::vector<Owned> weapons = {{1}};
        for (int32_t id = 2; id < 2 + round; ++id) {
            Owned weapon{
                id, element(), {}, Random::Range(1, 6), id % 3 ? WeaponClass::Sword : WeaponClass::Bow};
            for (int n = Random::Range(0, 3); n > 0; --n)
                weapon.needs.push_back({element(), Random::Range(1, 3)});
            weapons.push_back(weapon);
        }
        Own(weapons);
        const WeaponDeckInfo deck = Generate({});
        EXPECT_LE(deck.LeadWeapons.size(), 3u);
        EXPECT_LE(deck.SubWeapons.size(), 4u);
        for (const auto& lead : deck.LeadWeapons) EXPECT_EQ(lead->RequireAnimaCount(), 0);
        for (const auto& weapon : bag) {
            // A card used several times appears as the same pointer, so comparing pointers counts
            // its copies over main, lead and sub slots together.
            const auto copies = (weapon == deck.MainWeapon) + std::ranges::count(deck.LeadWeapons, weapon) +
                                std::ranges::count(deck.SubWeapons, weapon);
            EXPECT_LE(copies, weapon->MaxCountPerDeck()) << "round " << round;
        }
    }
}
