/*
 * Checks that a list which was asked for before a change, but answered after it, does not undo the
 * change. Each late case holds the server's answer back in a shared closure, raises notifications
 * while the question is open, and then lets the answer go, so the order is question, news, answer.
 * The first test takes this path through the bags of belongings, the second through the job list
 * with its deck. What is expected is the list as the server gave it, with newer values in place of
 * older ones and newly won things behind the listed ones.
 */
#include "tests/features/belongings/Belongings.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/mediators/currency/GuildCoinBagMediator.h"
#include "world/mediators/currency/PlayerExperienceMaterialBagMediator.h"
#include "world/mediators/currency/PlayerGuildCoinBagMediator.h"
#include "world/mediators/currency/PlayerTicketBagMediator.h"
#include "world/mediators/equipment/AvatarBagMediator.h"
#include "world/mediators/equipment/FavoriteDeckWindowMediator.h"
#include "world/mediators/equipment/JobMediator.h"
#include "world/mediators/equipment/JobWindowMediator.h"
#include "world/mediators/equipment/PlayerAccessoryBagMediator.h"
#include "world/mediators/equipment/PlayerArmorBagMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"
#include "world/mediators/equipment/WeaponDeckMediator.h"
#include "world/mediators/food/PlayerFoodBagMediator.h"
#include "world/mediators/food/PlayerFoodMaterialBagMediator.h"
#include "world/mediators/food/PlayerFoodRecipeBagMediator.h"

using namespace Types;
using namespace World;

namespace {

// A list is as old as its question. What is won meanwhile comes over the other line, and is newer.
struct LateLists : Belongings {
    // The request succeeds with these values when the answer that it gives is called.
    template <class... P, class... Values>
    static auto Delays(Request<void(P...)>& request, Values... values) {
        // The closure is shared because it is filled only when the request is made, long after
        // this function has returned. The request and the caller hold the same one. Calling it
        // before the request was made would throw std::bad_function_call, as it is still empty
        // then.
        const auto answer = std::make_shared<std::function<void()>>();
        request = [=](P... arguments) {
            // The success callback is the last parameter but one: index 0 of two parameters, index
            // 1 of three. It is copied out of the references that std::tie makes, since the
            // arguments are gone by the time the answer is called.
            const auto success = std::get<sizeof...(P) - 2>(std::tie(arguments...));
            *answer = [=] { success(values...); };
        };
        return answer;
    }
    // What the menu is told, where this happens while the list is on its way.
    template <class Menu, class Answer>
    static auto Beside(const Request<Menu>& menu, const Answer& answer, const std::function<void()>& news) {
        // The question must be open before the news is raised, and the answer must come last. In
        // any other order the case would pass without a late list being merged at all.
        auto question = Ask(menu);
        news();
        (*answer)();
        // The answer is called in this very function, so the question has to be settled at once,
        // without a step of the world in between.
        EXPECT_TRUE(question.Ready());
        return question.Result();
    }
};

// Writes id:number and a space for each item in the order of the list, so that one comparison
// checks ids, values and order together. The last two arguments are pointers to members: a ticket
// with id 1 and amount 5 becomes "1:5 ".
std::string Text(const auto& list, auto id, auto number) {
    std::string text;
    for (const auto& it : list) text += Format("{0}:{1} ", it.*id, it.*number);
    return text;
}

}

TEST_F(LateLists, KeepWhatIsWonAndUsedUpWhileTheyAreOnTheirWay) {
    masters->ExcelArmorTable->items = {{.ID = 1}, {.ID = 2}};
    // Accessory 3 is of the relic kind, which is why it is missing from the accessories further
    // down and is counted in the relic bag instead. Its DisplayInfoId 20 is the ID of the row put
    // into RelicInfoTable.
    masters->ExcelAccessoryTable->items = {
        {.ID = 1}, {.ID = 2}, {.ID = 3, .AccessoryItemKind = AccessoryItemKind::Relic, .DisplayInfoId = 20}};
    masters->RelicInfoTable->items = {{.ID = 20}};
    masters->ExcelFoodTable->items = {{.ID = 1}, {.ID = 2}};
    masters->ExcelFoodMaterialTable->items = {{.ID = 1}, {.ID = 2}};
    masters->ExcelFoodRecipeTable->items = {{.ID = 1}, {.ID = 2}};
    using enum EngineId;
    Begin({WeaponBagEngine, AvatarBagEngine, FoodRelatedBagEngine, CurrencyBagEngine});

    auto& weapons = Get<WeaponBagMediator>();
    // Weapons 1 and 3 are listed at level 1, while weapon 1 rises to level 2 and weapon 2 is won.
    // Weapon 1 keeps its place with the newer level, 3 stays as listed, and 2 comes last.
    const auto armory = Beside(Get<PlayerWeaponBagMediator>().RequestPlayerWeaponBag,
                               Delays(weapons.RequestWeaponBag, std::vector{WeaponOf(1), WeaponOf(3)}), [&] {
                                   weapons.NotifyPlayerGetNewWeapons.Raise({RisenWeapon(1, 2), NewWeapon(2)});
                               });
    std::string held;
    // These are pointers to weapons with getters, so Text, which reads data members from values,
    // does not fit.
    for (const auto& it : *armory) held += Format("{0}:{1} ", it->MasterWeaponId(), it->Level());
    EXPECT_EQ(held, "1:2 3:1 2:1 ");

    auto& clothes = Get<AvatarBagMediator>();
    EXPECT_EQ(Text(*Beside(Get<PlayerArmorBagMediator>().RequestPlayerArmorBag,
                           Delays(clothes.RequestArmorBag, std::vector<Armor>{{1, 1}}),
                           [&] { clothes.NotifyPlayerGetNewArmors.Raise({{{}, {1, 2}}, {{}, {2, 1}}}); }),
                   &Armor::MasterArmorId, &Armor::Level),
              "1:2 2:1 ");
    // Three accessories are raised, but two are expected here: number 3 belongs to the relics.
    // Number 1 takes level 2 from the news over the listed level 1.
    EXPECT_EQ(Text(*Beside(Get<PlayerAccessoryBagMediator>().RequestPlayerAccessoryBag,
                           Delays(clothes.RequestAccessoryBag, std::vector<Accessory>{{1, 1}}),
                           [&] {
                               clothes.NotifyPlayerGetNewAccessories.Raise(
                                   {{{}, {1, 2}}, {{}, {2, 1}}, {{}, {3, 1}}});
                           }),
                   &Accessory::MasterAccessoryId, &Accessory::Level),
              "1:2 2:1 ");
    // The relic was raised while the accessories were on their way, and this bag must have it
    // exactly once without any list of its own being held back.
    EXPECT_EQ(AnswerTo(Get<PlayerRelicBagMediator>().RequestPlayerRelicBag)->size(), 1u);

    auto& foods = Get<FoodBagMediator>();
    const auto food = [](int64_t id, int64_t amount) {
        return Food{.Id = id, .MasterFoodId = id, .Amount = amount};
    };
    // Food 2 is won, and one of the five of food 1 is used up. That notification carries what is
    // left, 4, beside the amount used, 1. If the late list won, the result would be "1:5 ".
    EXPECT_EQ(Text(*Beside(Get<PlayerFoodBagMediator>().RequestPlayerFoodBag,
                           Delays(foods.RequestFoodBag, std::vector{food(1, 5)}),
                           [&] {
                               foods.NotifyPlayerGetNewFoods.Raise({{{}, food(2, 1)}});
                               foods.NotifyPlayerConsumeFood.Raise(food(1, 4), 1);
                           }),
                   &Food::Id, &Food::Amount),
              "1:4 2:1 ");
    auto& ingredients = Get<FoodMaterialBagMediator>();
    const auto ingredient = [](int64_t id, int64_t amount) {
        return FoodMaterial{.MasterFoodMaterialId = id, .Amount = amount};
    };
    // The news carries the whole amount, not the gain: the listed 5 becomes 6, where adding them
    // up would give 11.
    EXPECT_EQ(Text(*Beside(Get<PlayerFoodMaterialBagMediator>().RequestPlayerFoodMaterialBag,
                           Delays(ingredients.RequestFoodMaterialBag, std::vector{ingredient(1, 5)}),
                           [&] {
                               ingredients.NotifyPlayerGetNewFoodMaterials.Raise(
                                   {{{}, ingredient(1, 6)}, {{}, ingredient(2, 1)}});
                           }),
                   &FoodMaterial::MasterFoodMaterialId, &FoodMaterial::Amount),
              "1:6 2:1 ");
    auto& recipes = Get<FoodRecipeBagMediator>();
    const auto recipe = [](int64_t id, int64_t level) {
        return FoodRecipe{.Id = id, .MasterFoodRecipeId = id, .Level = level};
    };
    // Recipe 1 is listed at level 1 but has risen to 2 meanwhile, so the higher level must outlast
    // the answer, and recipe 2 must follow it.
    EXPECT_EQ(Text(*Beside(Get<PlayerFoodRecipeBagMediator>().RequestPlayerFoodRecipeBag,
                           Delays(recipes.RequestFoodRecipeBag, std::vector{recipe(1, 1)}),
                           [&] {
                               recipes.NotifyPlayerGetNewFoodRecipes.Raise(
                                   {{{}, recipe(1, 2)}, {{}, recipe(2, 1)}});
                           }),
                   &FoodRecipe::Id, &FoodRecipe::Level),
              "1:2 2:1 ");

    auto& tickets = Get<TicketBagMediator>();
    const std::vector<Ticket> listed{{.MasterTicketId = 1, .Amount = 5}, {.MasterTicketId = 2, .Amount = 1}};
    // Ticket 2 is raised without an Amount, which stands for none left. It must vanish from the
    // list although the late answer still counts one, while ticket 1 goes from 5 to 6.
    EXPECT_EQ(Text(*Beside(Get<PlayerTicketBagMediator>().RequestTicketBag,
                           Delays(tickets.RequestTicketBag, listed),
                           [&] {
                               tickets.NotifyObtainTicket.Raise({.MasterTicketId = 1, .Amount = 6});
                               tickets.NotifyObtainTicket.Raise({.MasterTicketId = 2});
                           }),
                   &Ticket::MasterTicketId, &Ticket::Amount),
              "1:6 ");
    auto& materials = Get<ExperienceMaterialBagMediator>();
    EXPECT_EQ(
        Text(*Beside(Get<PlayerExperienceMaterialBagMediator>().RequestExperienceMaterialBag,
                     Delays(materials.RequestExperienceMaterialBag, std::vector<ExperienceMaterial>{{1, 5}}),
                     [&] { materials.NotifyObtainExperienceMaterial.Raise({1, 6}); }),
             &ExperienceMaterial::MasterExperienceMaterialId, &ExperienceMaterial::Amount),
        "1:6 ");
    auto& coins = Get<GuildCoinBagMediator>();
    // The news tells only the number of coins, so 150 replaces 100, while the 30 and the time
    // still come from the late answer. ServerNow() is read again for the expected value, so the
    // clock must stand still in between.
    EXPECT_EQ(*Beside(Get<PlayerGuildCoinBagMediator>().RequestGuildCoinBag,
                      Delays(coins.RequestGuildCoinBag, 100, 30, ServerNow() + 5000),
                      [&] { coins.NotifyObtainGuildCoin.Raise(150); }),
              std::tuple(150, 30, ServerNow() + 5000));
}

TEST_F(LateLists, OfJobsLeaveWhatHasRisenSinceAndKnowThatTheyAreOld) {
    Begin({EngineId::JobUpdateEngine, EngineId::WeaponBagEngine});
    // Builds job 1 together with its deck. The same MasterJobId in both halves ties them together,
    // and the weapon's level is the one value that lies in the deck.
    const auto job = [](int64_t level, int64_t slots, int64_t weaponLevel) {
        return JobWithDeck{{.MasterJobId = 1, .Level = level, .LeadDeckSlotCount = slots},
                           {.MasterJobId = 1, .MainWeapons = {WeaponOf(1, weaponLevel)}}};
    };
    auto& server = Get<JobMediator>();
    server.NotifyCharacterCurrentJob.Raise(Player, job(9, 1, 1).Job);
    Get<WeaponBagMediator>().NotifyPlayerSyncWeaponBag.Raise({WeaponOf(1)});
    IJobComponent& jobs = *NodesDB().TryQueryNode<JobNode>(Player)->Jobs;
    // The late list still tells of level 9, one slot and a weapon of level 1, which was true when
    // it was asked for.
    const auto answer = Delays(server.RequestJobList, std::vector{job(9, 1, 1)}, std::vector<AvatarPassive>(),
                               std::vector<JobStatus>());
    // The trigger runs before the question and again as the last of the news. The end of the test
    // expects the need for an update to stand even after the late answer has come.
    jobs.TriggerUpdateJobInfo();
    const auto list = Beside(Get<JobWindowMediator>().RequestPlayerJobInformation, answer, [&] {
        // The pair is the job before and after: level 9 with one slot becomes level 10 with two.
        // The status and the deck follow in notifications of their own, so three sources must all
        // outlast the list.
        server.NotifyPlayerObtainedJob.Raise({job(9, 1, 1).Job, job(10, 2, 1).Job});
        server.NotifyPlayerCurrentJobStatusUpdate.Raise({.Hp = 8}, {});
        server.NotifyDeckUpdate.Raise(job(10, 2, 4));
        jobs.TriggerUpdateJobInfo();
    });
    // The jobs are the second element of the answer. at(0) throws on an empty list instead of
    // reading past its end.
    const JobInfo& held = *std::get<1>(*list).at(0);
    // Level 10, two slots, 8 Hp and weapon level 4 all come from the news. The late answer alone
    // would give level 9, one slot and weapon level 1.
    EXPECT_EQ(
        std::tuple(held.Level, held.LeadDeckSlotCount, held.CollectionStatus.Hp, held.MainWeapon()->Level()),
        std::tuple(10, 2, 8, 4));
    EXPECT_TRUE(jobs.NeedUpdateJobInfos) << "for the bonuses of the other jobs";
}
