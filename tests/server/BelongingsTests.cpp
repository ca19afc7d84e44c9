/*
 * Checks what the server does when a character gains, wears, changes or uses up things. A fixture
 * brings in one guest, lina; a test then changes her from the server's side through Stage() or
 * sends requests as a game would, and compares the answers, the notifications and what Get reads
 * back. Heard() yields the names of what came in since it was last called, so a test calls it once
 * to drop earlier traffic and again to compare the order. Last() reads the newest notification of
 * its kind, so a value needed later is copied before the next step. The growth rule is tested
 * alone, without a guest.
 */
#include "network/http/HoldingsEndpoints.h"
#include "server/belongings/Growth.h"
#include "tests/server/Guest.h"

using namespace Network;
using namespace Types;
using testing::ElementsAre;
using testing::EndsWith;

namespace {

class ServersBelongings : public GuestTest {
  protected:
    // The reference leads to the newest obtain notification, so callers copy what they want to
    // compare before they give again.
    const ObtainedResult& Give(ItemCategory category, int64_t id, int64_t amount = 1) {
        Stage().Give(lina.Id, category, id, amount);
        lina.Heard();
        return lina.Item.OnObtainNotification.Last();
    }
    Deck CurrentDeck() { return lina.Character.OnMainDeckNotification.Last().Deck; }

    // GoogleTest builds the fixture anew for each test, so every test starts with a freshly
    // entered character and nothing given in another one carries over.
    Guest& lina = Enter();
};

}

TEST(Growth, AStepRisesOneLevelAtMost) {
    // Equipment needs 40, 120, 240 and 400.
    const struct {
        // Experience counts within the level, and the need is that of the level being left: 960 at
        // level 2 plus 1 is 961, less 120 leaves 841 at level 3. A large gain still rises once and
        // keeps the rest, 1000 - 40 = 960, for the next step. On reaching level 5, the last, the
        // rest is dropped: 399 + 500 covers 400, yet 0 remains.
        int64_t level, experience, gain, levelAfter, experienceAfter;
    } cases[] = {{1, 0, 39, 1, 39},   {1, 30, 10, 2, 0},   {1, 0, 1000, 2, 960},
                 {2, 960, 1, 3, 841}, {4, 399, 500, 5, 0}, {5, 0, 10, 5, 0}};
    // Step writes the new level and experience into its arguments, hence the copy of each case.
    for (auto c : cases) {
        Server::Step(c.level, c.experience, c.gain, "Equipment");
        EXPECT_EQ(std::pair(c.level, c.experience), std::pair(c.levelAfter, c.experienceAfter));
    }
}

TEST_F(ServersBelongings, ANewCharacterHasTheFirstJobsAndEveryOneComesWithAFullDeck) {
    EXPECT_EQ(lina.Get<CharacterJobList>({lina.Id}).JobsWithDeck->size(), 2u);
    const auto giveWizard = [&] { return Give(ItemCategory::Job, 4).ObtainedItemSets.at(0).ObtainedNewJobs; };
    const std::vector<ObtainedJob> wizard = giveWizard();
    EXPECT_FALSE(wizard.at(0).BeforeJob);
    EXPECT_EQ(wizard[0].AfterJob.Level, 1);
    EXPECT_TRUE(giveWizard().empty()) << "once is enough";

    Stage().GiveAllJobs(lina.Id);
    const auto jobs = lina.Get<CharacterJobList>({lina.Id});
    ASSERT_EQ(jobs.JobsWithDeck->size(), 7u);
    // Each deck goes back just as it was handed out, so it has to pass the same checks as a deck
    // made by the player.
    for (const auto& [job, deck] : *jobs.JobsWithDeck) {
        EXPECT_EQ(std::ssize(deck.LeadWeapons), job.LeadDeckSlotCount);
        EXPECT_EQ(std::get<0>(lina.Character.SendDeckUpdateRequest(deck)), 0) << "job " << job.MasterJobId;
    }
    EXPECT_EQ(jobs.JobStatuses->at(0).CollectionBonus.Level, 8 + 4 + 3 * 2 + 1);
    EXPECT_EQ(lina.Get<CharacterWeaponList>({lina.Id}).Weapons->size(), 8u);
    EXPECT_EQ(lina.Get<GuildCoinGet>({lina.Id}).GuildCoin, 500);
    EXPECT_EQ(lina.Get<TicketList>({lina.Id}).Tickets->at(1).Kind, TicketKind::Continue);
    EXPECT_TRUE(lina.Get<CharacterFoodList>({lina.Id}).ArrangeFoods) << "lists are there even when empty";
    // The fifth favorite was not saved here, yet it must already hold a main weapon.
    EXPECT_EQ(lina.Get<CharacterFavoriteDeckList>({lina.Id}).FavoriteDecks->at(4).MainWeapons.size(), 1u);
}

TEST_F(ServersBelongings, FurtherUnitsRaiseAThingAndWhatIsTooMuchIsLost) {
    const ObtainedWeapon first = Give(ItemCategory::Weapon, 103).ObtainedItemSets.at(0).ObtainedWeapons.at(0);
    EXPECT_FALSE(first.BeforeWeapon);
    EXPECT_EQ(first.AfterWeapon.Level, 1);

    // The 300 units first raise the weapon to its last level, 10; those left over become
    // experience material and come in a second set with its own reason.
    const auto sets = Give(ItemCategory::Weapon, 103, 300).ObtainedItemSets;
    const ObtainedWeapon& grown = sets.at(0).ObtainedWeapons.at(0);
    EXPECT_EQ(grown.BeforeWeapon->Level, 1);
    EXPECT_EQ(std::tie(grown.AfterWeapon.Level, grown.AfterWeapon.SkillLevel), std::tuple(10, 3));
    EXPECT_THAT(grown.AfterWeapon.MasterPassiveIds, ElementsAre(1, 5));
    EXPECT_EQ(sets.at(1).ObtainedReason, ObtainedReason::MaxLevelWeaponObtain);
    const ExperienceMaterial& gold = sets[1].ObtainedExperienceMaterials.at(0).AfterExperienceMaterial;
    // AfterExperienceMaterial holds the total owned, so it equals the replaced amount only while
    // the character had none of material 3 before.
    EXPECT_EQ(std::tie(gold.MasterExperienceMaterialId, gold.Amount),
              std::tuple(3, grown.ReplacedItems.at(0).Amount));

    // 99 kept and 6 lost make 105, so 5 were there before the 100 came. The cooking test counts on
    // the same 5.
    const ObtainedFood food = Give(ItemCategory::Food, 1, 100).ObtainedItemSets.at(0).ObtainedFoods.at(0);
    EXPECT_EQ(std::tie(food.AfterFood.Amount, food.LostAmount), std::tuple(99, 6));
    // Two relics given at once leave the level at 1; units of this kind do not raise it as those
    // of a weapon do.
    EXPECT_EQ(Give(ItemCategory::Relic, 101, 2)
                  .ObtainedItemSets.at(0)
                  .ObtainedAccessories.at(0)
                  .AfterAccessory.Level,
              1);
}

TEST_F(ServersBelongings, TheCollectionAddsStrengthAndPassives) {
    // A copy, because giving the armor brings a newer status. The armor is not put on: owning it
    // is enough for the 6 Hp.
    const UnitStatus before = lina.Character.OnStatusUpdateNotification.Last<3>();
    const AvatarPassiveResult passives = Give(ItemCategory::Armor, 31).AvatarPassiveResult;
    EXPECT_EQ(lina.Character.OnStatusUpdateNotification.Last<3>().Hp, before.Hp + 6);
    EXPECT_THAT(passives.AddAvatarPassiveEnchantIds, ElementsAre(8));
    EXPECT_THAT(passives.DisplayAvatarPassives.at(0).MasterJobIds, ElementsAre(2));
    // It helps once, however many pieces give it.
    EXPECT_TRUE(Give(ItemCategory::Armor, 32).AvatarPassiveResult.AddAvatarPassiveEnchantIds.empty());
    EXPECT_THAT(lina.Get<CharacterAvatarPassiveGet>({lina.Id}).AvatarPassive->MasterAvatarPassiveEnchantIds,
                ElementsAre(8));
}

TEST_F(ServersBelongings, ALevelsNewSlotComesFilledAlsoInAnOlderFavorite) {
    // Saved before the level rises, so this favorite is stored without the slot that comes later.
    lina.CharacterDeck.SendFavoriteDeckSaveRequest(2);
    Give(ItemCategory::Job, 4);
    Stage().RaiseToLevel(lina.Id, 10);
    lina.Heard();
    const ObtainedItemSet rewards = lina.Item.OnObtainNotification.Last().ObtainedItemSets.at(1);
    EXPECT_EQ(rewards.ObtainedGuildCoin->AfterGuildCoin, 800);
    EXPECT_EQ(rewards.ObtainedJobs.at(0).AfterJob.LeadDeckSlotCount, 4);
    EXPECT_EQ(rewards.DeckResult->LeadWeapons.size(), 4u);

    lina.Character.SendJobChangeRequest(4);
    EXPECT_EQ(lina.Heard(),
              "answer JobChange UpdateWeaponSkillCostCorrection MainDeck AvatarUpdate Battle.StatusUpdate "
              "Character.StatusUpdate");
    // Looks at the newest notification on every call, so the same lambda shows -1 after the change
    // to job 4 and 0 after the favorite brings job 2 back.
    const auto correction = [&](WeaponClass weaponClass) {
        const auto& corrections = lina.Skill.OnUpdateWeaponSkillCostCorrectionNotification.Last();
        return Platform::Need(Platform::FirstWith(
                                  corrections, &GmclWeaponSkillCostCorrectionInfo::WeaponClass, weaponClass))
            .Amount;
    };
    EXPECT_EQ(correction(WeaponClass::Staff), -1);
    const JobWithDeck loaded = std::get<1>(lina.CharacterDeck.SendFavoriteDeckLoadRequest(2));
    EXPECT_EQ(loaded.Job.MasterJobId, 2);
    EXPECT_EQ(correction(WeaponClass::Staff), 0) << "the game keeps the last one told";
    // The favorite was saved with fewer lead weapons; loading has to fill it up to the 4 slots the
    // job has by now.
    EXPECT_EQ(loaded.Deck.LeadWeapons.size(), 4u);
    EXPECT_EQ(lina.CharacterDeck.SendFavoriteDeckNameUpdateRequest(2, "ながすぎるなまえだ"),
              FavoriteDeckNameUpdateResultCode::NameTooLong);
    // Favorites are numbered from 1, and 5 is the last that can be saved to.
    EXPECT_NE(lina.CharacterDeck.SendFavoriteDeckSaveRequest(6), 0);
}

TEST_F(ServersBelongings, AJobThatIsFurtherThanTheNoviceKeepsItsLevel) {
    Stage().RaiseToLevel(lina.Id, 7);
    // Job 1 is set in between so that the change to job 2 must bring back the level kept for job
    // 2.
    Stage().SetJob(lina.Id, 1);
    EXPECT_EQ(std::get<1>(lina.Character.SendJobChangeRequest(2)).Level, 7);
}

TEST_F(ServersBelongings, ADeckIsRefusedUnlessItCanBeCarried) {
    // Each case spoils one thing in a deck that is otherwise valid, so the refusal can come from
    // that alone. In the last one, the main weapon and three leads of the same kind make four
    // copies.
    const std::pair<const char*, std::function<void(Deck&)>> cases[] = {
        {"an unknown job", [](Deck& deck) { deck.MasterJobId = 99; }},
        {"no main weapon", [](Deck& deck) { deck.MainWeapons.clear(); }},
        {"a shield for a swordsman", [](Deck& deck) { deck.MainWeapons[0].MasterWeaponId = 201; }},
        {"a weapon that is not owned", [](Deck& deck) { deck.SubWeapons[0].MasterWeaponId = 503; }},
        {"an empty slot", [](Deck& deck) { deck.LeadWeapons.pop_back(); }},
        {"a fourth copy", [](Deck& deck) { deck.LeadWeapons.assign(3, deck.MainWeapons[0]); }},
    };
    for (const auto& [what, spoil] : cases) {
        // Taken afresh for each case, so that the damage of one does not reach the next. A refused
        // deck brings no new MainDeck notification, so this stays the valid one.
        Deck deck = CurrentDeck();
        spoil(deck);
        EXPECT_EQ(std::get<0>(lina.Character.SendDeckUpdateRequest(deck)), 1000) << what;
    }
    lina.Heard();
    Deck deck = CurrentDeck();
    deck.MainWeapons[0].MasterWeaponId = 601;
    lina.Character.SendDeckUpdateRequest(deck);
    EXPECT_EQ(lina.Heard(), "answer MainDeck AvatarUpdate Battle.StatusUpdate Character.StatusUpdate");
    EXPECT_EQ(lina.Character.OnAvatarUpdateNotification.Last<2>().MasterWeaponId, 601);
}

TEST_F(ServersBelongings, ADeckWithMoreCopiesThanItWouldTakeNowCanStillBeChanged) {
    constexpr int64_t Bow = 501;
    Deck deck = CurrentDeck();
    // Writes straight into the character the server keeps, because a request with this many copies
    // would be refused. The deck to be sent gets the same leads below, so that only its main
    // weapon differs from the kept one.
    auto& former = const_cast<Server::Character&>(lina.Kept()).DeckOf(deck.MasterJobId);
    former.Lead.assign(former.Lead.size(), Bow);
    for (Weapon& lead : deck.LeadWeapons) lead.MasterWeaponId = Bow;
    deck.MainWeapons[0].MasterWeaponId = 601;
    EXPECT_EQ(std::get<0>(lina.Character.SendDeckUpdateRequest(deck)), 0);
    // Filling the sub weapons raises the number of bows above that of the deck just accepted, and
    // that is what gets refused.
    deck.SubWeapons.assign(deck.SubWeapons.size(), deck.LeadWeapons[0]);
    EXPECT_NE(std::get<0>(lina.Character.SendDeckUpdateRequest(deck)), 0) << "but takes no more of them";
}

TEST_F(ServersBelongings, AWeaponIsBuiltUpOnlyAsTheGameForesaw) {
    using enum WeaponExperienceMaterialConsumeResultCode;
    Give(ItemCategory::ExperienceMaterial, 1, 5);
    // The game sends the experience and level it expects, and the server compares them with its
    // own result. Only 5 of material 1 are owned, so asking for 6 lacks one, and a negative amount
    // must fail rather than add material.
    const struct {
        int64_t weapon, experience, level;
        ExperienceMaterial material;
        WeaponExperienceMaterialConsumeResultCode result;
    } cases[] = {{503, 20, 2, {1, 2}, NoWeapon},
                 {101, 20, 2, {2, 2}, IncorrectRarity},
                 {101, 20, 2, {1, 6}, LackMaterialAmount},
                 {101, 0, 1, {1, -1}, Failure},
                 {101, 100, 1, {1, 2}, ExpectExperienceMismatch}};
    for (const auto& c : cases)
        EXPECT_EQ(std::get<0>(lina.Character.SendExperienceMaterialWeaponConsumeRequest(
                      c.weapon, c.experience, c.level, c.material)),
                  c.result);
    lina.Heard();
    const auto [result, set, left] =
        lina.Character.SendExperienceMaterialWeaponConsumeRequest(101, 20, 2, {1, 2});
    // 5 - 2 = 3 also shows that the refused requests above used nothing up.
    EXPECT_EQ(left.value().Amount, 3);
    EXPECT_EQ(set.value().ObtainedWeapons.at(0).BeforeWeapon->Level, 1);
    EXPECT_THAT(lina.Heard(),
                testing::StartsWith("Obtain Battle.StatusUpdate Character.StatusUpdate answer MainDeck"));
}

TEST_F(ServersBelongings, OthersSeeWhatIsWorn) {
    Guest& toma = Enter("トマ");
    Give(ItemCategory::Armor, 21);
    AvatarSet set = lina.Get<CharacterAvatarSetList>({lina.Id}).AvatarSets->at(1);
    // Armor 31 was not given in this test. Armor 21 is owned and is accepted alone further down,
    // so in the second case it is the pairing with 11 that is refused.
    for (const std::vector<int64_t>& armor : {std::vector<int64_t>{31}, {11, 21}}) {
        set.MasterArmorIds = armor;
        EXPECT_NE(std::get<0>(lina.Character.SendAvatarSetUpdateRequest(set)), 0);
    }
    set.MasterArmorIds = {21};
    toma.Heard();
    EXPECT_EQ(std::get<0>(lina.Character.SendAvatarSetUpdateRequest(set)), 0);
    EXPECT_EQ(toma.Heard(), "") << "that set is not worn";
    // Sets are numbered from 1, so 2 is the one at index 1 that was just changed. Toma hears of it
    // only now that it is worn.
    lina.Character.SendCurrentAvatarSetChangeRequest(2);
    EXPECT_EQ(toma.Heard(), "AvatarUpdate");
    EXPECT_NE(toma.Character.OnAvatarUpdateNotification.Last<2>().Digest,
              lina.Login.OnCharacterInfoNotification.Last<2>().Digest);
    EXPECT_THAT(toma.Get<CharacterAvatarGet>({lina.Id}).Avatar->MasterArmorIds, ElementsAre(21));
}

TEST_F(ServersBelongings, CookingUsesItsMaterialsUpWhateverComesOfIt) {
    // INT64_MAX stands for amounts whose total need would overflow if multiplied out before being
    // checked.
    for (const auto& [recipe, amount] :
         {std::pair<int64_t, int64_t>(2, 1), {1, 11}, {1, 0}, {1, -1}, {1, INT64_MAX}})
        EXPECT_EQ(std::get<2>(lina.Food.SendCreateFoodRequest(recipe, amount)), 1000);
    EXPECT_EQ(std::get<2>(lina.Food.SendCreateMaterialRequest(1, 1)), 1000);
    lina.Heard();

    const auto [set, left, result] = lina.Food.SendCreateFoodRequest(1, 8);
    EXPECT_THAT(lina.Heard(), testing::StartsWith("Obtain answer MissionEventProgressUpdate"));
    // With 5 owned at the start, 8 tries end between 6 and 13: a try may fail, but at least one
    // has to succeed. The materials left are 2 of each, however many succeed.
    EXPECT_THAT(set.ObtainedFoods.at(0).AfterFood.Amount, testing::AllOf(testing::Gt(5), testing::Le(13)));
    EXPECT_LE(set.ObtainedFoodRecipes.at(0).AfterFoodRecipe.CookMasteryLevel, 1);
    EXPECT_THAT(left,
                testing::AllOf(testing::SizeIs(3), testing::Each(testing::Field(&FoodMaterial::Amount, 2))));

    EXPECT_NE(lina.Food.SendDeckUpdateRequest({{2, 1}}), 0) << "it is in slot 1";
    EXPECT_NE(lina.Food.SendDeckUpdateRequest({{2, 9}}), 0);
    // Slot 1 is emptied in the same request that puts food 1 into slot 3, so the check for a food
    // in two slots has to look at the outcome of the whole request.
    EXPECT_EQ(lina.Food.SendDeckUpdateRequest({{1, {}}, {3, 1}}), 0);
    EXPECT_THAT(lina.Heard(), EndsWith("answer Food.Deck"));
    EXPECT_TRUE(lina.Food.OnDeckNotification.Last().DeckSlots.at(2).FoodSkill);
}
