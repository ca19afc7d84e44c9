/*
 * Plays through decks, favourites, build-ups and draws with the whole game running, and holds the
 * answers of its mediators against the servers' own record of the character. Gifts are made on the
 * servers' side, and the game has to run on for a moment before it is asked about them. The two
 * forms of a weapon deck are flattened into lists of the same order, so that they can be compared
 * directly.
 */
#include "app/session/AccountAgent.h"
#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "server/belongings/Character.h"
#include "tests/Fixtures.h"
#include "tests/TestGame.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/currency/PlayerCurrencyOperationMediator.h"
#include "world/mediators/currency/PlayerExperienceMaterialBagMediator.h"
#include "world/mediators/equipment/FavoriteDeckWindowMediator.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/equipment/WeaponDeckEditWindowMediator.h"
#include "world/mediators/shops/GachaMediator.h"

using namespace Types;
using namespace World;

namespace {

using Fixtures::AnswerTo;

// The whole game in the field, and a test in the place of its menus: what they are told must be what the
// servers keep.
class KeptBelongings : public TestGame {
  protected:
    // Enter has to come first, because the current character's id is read from the session that it
    // opens.
    void SetUp() override {
        Enter();
        Register(weapons, jobs, decks, favorites, currencies, materials, paying, gachas);
        me = App::AccountAgent::CurrentCharacterId();
        servers->Stage.GiveAllJobs(me);
        Pass(0.3);
    }

    // Changes the servers' record without the game asking for it. The pause lets the news arrive,
    // and without it a test could read the old amount.
    void Give(ItemCategory category, int64_t masterId, int64_t amount = 1) {
        servers->Stage.Give(me, category, masterId, amount);
        Pass(0.3);
    }
    void GiveAllWeapons() {
        for (const auto& row : Data::Master().WeaponTable->items)
            servers->Stage.Give(me, ItemCategory::Weapon, row.ID);
        Pass(0.3);
    }
    const Server::Character& Kept() const { return servers->Stage.Of(me); }

    // The main weapon, then the others without the empty slots.
    static Server::Ids IdsOf(const auto& deck) {
        // The main weapon is read without a check for an empty slot, so the deck must have one.
        Server::Ids ids = {deck.MainWeapon->MasterWeaponId()};
        for (const WeaponSlots* slots : {&deck.LeadWeapons, &deck.SubWeapons}) {
            for (const auto& weapon : *slots) {
                if (weapon) ids.push_back(weapon->MasterWeaponId());
            }
        }
        return ids;
    }
    // Same order as IdsOf, but nothing is skipped, so the two are equal only while the servers'
    // lists hold no empty places.
    Server::Ids KeptDeck(int64_t job) const {
        const Server::WeaponDeck& deck = Kept().DeckOf(job);
        Server::Ids ids = {deck.Main};
        ids.insert(ids.end(), deck.Lead.begin(), deck.Lead.end());
        ids.insert(ids.end(), deck.Sub.begin(), deck.Sub.end());
        return ids;
    }

    int64_t me = 0;
    Receiver<PlayerWeaponBagMediator> weapons;
    Receiver<JobWindowMediator> jobs;
    Receiver<WeaponDeckEditWindowMediator> decks;
    Receiver<FavoriteDeckWindowMediator> favorites;
    Receiver<PlayerCurrencyBagMediator> currencies;
    Receiver<PlayerExperienceMaterialBagMediator> materials;
    Receiver<PlayerCurrencyOperationMediator> paying;
    Receiver<GachaMediator> gachas;
};

}

TEST_F(KeptBelongings, TheServersAcceptTheRecommendedDeckOfEveryJob) {
    // With all weapons in the bag, the recommendation has the full choice for each job.
    GiveAllWeapons();
    EXPECT_EQ(AnswerTo(weapons->RequestPlayerWeaponBag).Value().size(), Kept().Weapons.size());

    const auto all = AnswerTo(jobs->RequestPlayerJobInformation).Value<1>();
    ASSERT_EQ(all.size(), Kept().Jobs.size());
    for (const auto& job : all) {
        const int32_t id = job->MasterJobId;
        SCOPED_TRACE(id);
        // Compared before the change as well, so that a deck told wrongly from the start is not
        // blamed on the update.
        EXPECT_EQ(IdsOf(*job->DeckInfo), KeptDeck(id));

        const WeaponDeckInfo deck = AnswerTo(decks->RequestPlayerRecommendDeckInfo, id, -1, true).Value();
        // This is the servers' own verdict on the recommended deck. The next two checks see that
        // it was kept, and that the game tells the same deck afterwards.
        ASSERT_TRUE(AnswerTo(decks->RequestPlayerUpdateWeaponDeck, deck));
        EXPECT_EQ(KeptDeck(id), IdsOf(deck));
        EXPECT_EQ(IdsOf(*AnswerTo(decks->RequestPlayerJobInfo, id).Value()->DeckInfo), IdsOf(deck));
    }
}

// Saves the present job and deck in the last slot, changes to another job and loads the slot
// again. Both the job and its weapons must return.
TEST_F(KeptBelongings, AFavouriteBringsBackItsJobAndItsDeck) {
    const auto first = int32_t(Kept().JobId), other = int32_t(Kept().Jobs.back().MasterJobId);
    // A copy, taken before the job changes, as the measure for what the favourite brings back.
    const Server::Ids deck = KeptDeck(first);
    const int32_t slot = AnswerTo(favorites->RequestPlayerFavoriteDeckList).Value<1>().back()->DeckSlotNumber;
    ASSERT_TRUE(AnswerTo(favorites->RequestSavePlayerFavoriteDeck, slot));
    // The name is not ASCII, so this also shows that it reaches the servers unharmed.
    ASSERT_TRUE(AnswerTo(favorites->RequestChangePlayerFavoriteDeckName, slot, "いつもの"));
    EXPECT_EQ(Kept().Favorites.back().Name, "いつもの");

    ASSERT_TRUE(AnswerTo(jobs->RequestPlayerChangeJob, other));
    Pass(0.3);
    EXPECT_EQ(AnswerTo(decks->RequestPlayerCurrentJobInfo).Value()->MasterJobId, other);

    ASSERT_TRUE(AnswerTo(favorites->RequestLoadPlayerFavoriteDeck, slot));
    Pass(0.3);
    auto list = AnswerTo(favorites->RequestPlayerFavoriteDeckList);
    // The first value of the answer is the job now in use, and the second is the list of slots.
    // After loading, both must show the saved deck.
    EXPECT_EQ(list.Value()->MasterJobId, first);
    EXPECT_EQ(IdsOf(*list.Value()->DeckInfo), deck);
    EXPECT_EQ(IdsOf(*list.Value<1>().back()), deck);
}

// The servers refuse a build-up whose outcome the game has foretold wrongly.
TEST_F(KeptBelongings, AWeaponGrowsAsForetoldUpToItsLastLevel) {
    GiveAllWeapons();
    ASSERT_TRUE(AnswerTo(materials->RequestExperienceMaterialBag));
    // These are the game's own weapons, not copies, so their level and experience can be read
    // below after each build-up.
    auto bag = AnswerTo(weapons->RequestPlayerWeaponBag);
    std::set<Rarity> seen;
    // A piece for a common weapon is less than a level; one for a golden weapon leaves some to spare.
    for (const auto& weapon : bag.Value()) {
        const auto& row = *Data::Master().WeaponTable->Find(weapon->MasterWeaponId());
        // Takes one weapon of each rarity. One that cannot use material is passed over before its
        // rarity is noted, so it does not keep a usable one out.
        if (!row.CanUseExperienceMaterial || !seen.insert(row.Rarity).second) continue;
        SCOPED_TRACE(row.Name);
        const int32_t material =
            FirstWith(Data::Master().ExperienceMaterialTable->items,
                      &Data::ExperienceMaterialTable::ExperienceMaterial::Rarity, row.Rarity)
                ->ID;
        // Two single pieces test growth in small steps. The 999 are meant to be more than enough
        // for the last level.
        for (const int amount : {1, 1, 999}) {
            Give(ItemCategory::ExperienceMaterial, material, amount);
            // The last entry of the forecast spends the most pieces: all that are held, or as many
            // as it takes to reach the last level.
            const auto foretold =
                AnswerTo(materials->RequestPredictConsumeExperienceMaterialResult, row.ID, material)
                    .Value()
                    .back();
            ASSERT_GT(foretold.ConsumedAmount, 0);
            ASSERT_TRUE(
                AnswerTo(materials->RequestPlayerConsumeExperienceMaterial, row.ID, material, foretold));
            EXPECT_EQ(weapon->Level(), foretold.Level);
            EXPECT_EQ(weapon->ExperiencePoint(), foretold.Experience);
            // The last level must be reached with the big gift and not before, or the single
            // pieces would not have tested ordinary growth.
            EXPECT_EQ(foretold.IsMaxLevel, amount == 999);
        }
    }
    // Guards against a loop that skips nearly all weapons and passes without testing: at least
    // three rarities must have been grown.
    EXPECT_GT(seen.size(), 2u);
}

// Follows the amount through a gift and a draw. With a price of 10, the game must tell 11 more
// after the gift and 1 more after the draw.
TEST_F(KeptBelongings, EachCurrencyFollowsAGiftAndADraw) {
    struct Case {
        GachaConsumedItemCategory payment;
        ItemCategory currency;
    };
    const std::vector<Gacha> offered = AnswerTo(gachas->RequestGachaListHandler).Value();
    for (const auto [payment, currency] :
         {Case{GachaConsumedItemCategory::GachaTicket, ItemCategory::Ticket},
          {GachaConsumedItemCategory::GuildCoin, ItemCategory::GuildCoin},
          {GachaConsumedItemCategory::RozizIvuvo, ItemCategory::RozizIvuvo}}) {
        SCOPED_TRACE(NameOf(currency));
        // Serves twice: as the test for a gacha that takes this payment, and to fetch the price
        // itself once one is found.
        const auto priceIn = [&](const Gacha& gacha) {
            return FirstWith(gacha.GachaPayments, &GachaPayment::GachaConsumedItemCategory, payment);
        };
        const auto gacha = std::ranges::find_if(offered, priceIn);
        ASSERT_NE(gacha, offered.end());
        const GachaPayment& price = *priceIn(*gacha);
        // A currency without kinds has no master id in its price. The game is asked for it with
        // -1, but the gift uses 0, hence the std::max below.
        const auto id = int32_t(price.GachaConsumedItemMasterId.value_or(-1));
        const auto held = [&] {
            return AnswerTo(currencies->RequestPlayerCurrencyItem, currency, id).Value();
        };

        Give(currency, std::max(id, 0));
        const int64_t before = held();
        // One more than the price, so that a rest of 1 shows the price was taken exactly once.
        Give(currency, std::max(id, 0), price.GachaConsumedItemAmount + 1);
        EXPECT_EQ(held(), before + price.GachaConsumedItemAmount + 1);

        auto draw = AnswerTo(paying->RequestGachaDraw, gacha->MasterGachaId, payment,
                             price.GachaConsumedItemMasterId, price.GachaConsumedItemAmount);
        EXPECT_EQ(draw.Value<1>(), GachaResultCode::Success);
        Pass(0.3);
        // Guild coins are measured by the servers' record, the other two by the sum worked out
        // here.
        EXPECT_EQ(held(), currency == ItemCategory::GuildCoin ? Kept().GuildCoins : before + 1);
    }
}
