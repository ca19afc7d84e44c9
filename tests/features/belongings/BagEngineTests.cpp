/*
 * Drives the bag engines from both ends: the test answers and notifies as the server through one
 * set of mediators, and asks as a screen through the other. What the server sends is matched
 * against the master rows. Much depends on the order of events, so several tests keep the server's
 * callbacks and call them late or out of turn. A test's own master rows are filled in before
 * Begin, which loads the tables and makes them current.
 */
#include "data/events/GameEvents.h"
#include "tests/features/belongings/Belongings.h"
#include "world/ecs/components/HarvestObtainedItemInfo.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/HarvestToolHoldings.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/sequencers/FoodOperationSequencer.h"
#include "world/ecs/sequencers/PlayerHarvestSequencer.h"
#include "world/mediators/equipment/CollectionStatusMediator.h"
#include "world/mediators/equipment/PlayerAccessoryBagMediator.h"
#include "world/mediators/equipment/PlayerArmorBagMediator.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerCollectionStatusMediator.h"
#include "world/mediators/equipment/PlayerRelicBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/equipment/WeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/food/PlayerFoodBagMediator.h"
#include "world/mediators/food/PlayerFoodMaterialBagMediator.h"
#include "world/mediators/harvest/HarvestToolBagMediator.h"

using namespace Types;
using namespace World;

namespace {

using Bags = Belongings;
using Ids = std::vector<int32_t>;

}

// Nothing is held until a load succeeds, so two questions asked in a row each send a load. The
// first answer to arrive settles both questions, and the one that comes after it is dropped.
TEST_F(Bags, OfOverlappingLoadsTheFirstAnswerCountsAndBothAskersHearOfIt) {
    Begin({EngineId::WeaponBagEngine});
    auto& screens = Get<PlayerWeaponBagMediator>();
    // A refusal must not count as a load: the questions below still have to reach the server.
    Refuses(Get<WeaponBagMediator>().RequestWeaponBag);
    EXPECT_FALSE(AnswerTo(screens.RequestPlayerWeaponBag));

    // The success callbacks are kept instead of called, so that the test decides which load
    // answers first.
    std::vector<WeaponBagResponse> loads;
    Get<WeaponBagMediator>().RequestWeaponBag = [&](int64_t, WeaponBagResponse success, FailedResponse) {
        loads.push_back(success);
    };
    auto first = Ask(screens.RequestPlayerWeaponBag), second = Ask(screens.RequestPlayerWeaponBag);
    // The later load answers first. Weapon 404 has no master row, so it is logged and left out,
    // and the bag becomes 1 and 2.
    loads.at(1)({WeaponOf(1), WeaponOf(NoSuchRow), WeaponOf(2)});
    EXPECT_TRUE(first.Ready()) << "it waits for no load of its own";
    // Had this late answer been taken, the bag would hold weapon 3.
    loads.at(0)({WeaponOf(3)});
    EXPECT_EQ(IdsOf(*first.Result()), (Ids{1, 2}));
    EXPECT_EQ(IdsOf(*second.Result()), (Ids{1, 2}));
    EXPECT_TRUE(Logged("Error : Don't Found weapon from masterWeaponId<404>"));

    // The bag is held by now, so the question is answered from it and the count of loads stays at
    // 2.
    EXPECT_TRUE(Ask(screens.RequestPlayerWeaponBag).Ready());
    EXPECT_EQ(loads.size(), 2u);
}

// The callback handed to the server can outlive the world that made it. Calling it then must
// neither reach the ended engine nor answer the open question.
TEST_F(Bags, AnAnswerAfterTheWorldsEndTouchesNothing) {
    Begin({EngineId::WeaponBagEngine});
    WeaponBagResponse late;
    Get<WeaponBagMediator>().RequestWeaponBag = [&](int64_t, WeaponBagResponse success, FailedResponse) {
        late = success;
    };
    auto question = Ask(Get<PlayerWeaponBagMediator>().RequestPlayerWeaponBag);
    EndWorld();
    late({WeaponOf(1)});
    EXPECT_FALSE(question.Ready());
}

// A grant with several new weapons raises one event, not one for each weapon. A weapon that was
// held before and has only risen raises none.
TEST_F(Bags, NewWeaponsAreAnnouncedOnceAGrantAndRisenOnesNot) {
    Begin({EngineId::WeaponBagEngine});
    int announced = 0;
    Foundation::EventBus::Subscribe<Tovanel::Events::NewWeaponEvent>([&](auto&) { return ++announced; });
    auto& server = Get<WeaponBagMediator>();
    Grants(server.RequestWeaponBag, std::vector{WeaponOf(1)});
    // Kept from before the grant, to show that a rise changes the weapon already handed out
    // instead of putting another in its place.
    const auto held = AnswerTo(Get<PlayerWeaponBagMediator>().RequestPlayerWeaponBag)->at(0);

    // Neither entry may announce anything: the first has a BeforeWeapon, and the second has no
    // master row.
    server.NotifyPlayerGetNewWeapons.Raise({RisenWeapon(1, 2), NewWeapon(NoSuchRow)});
    EXPECT_EQ(announced, 0);
    EXPECT_EQ(held->Level(), 2);
    server.NotifyPlayerGetNewWeapons.Raise({NewWeapon(2), NewWeapon(3)});
    EXPECT_EQ(announced, 1);
    EXPECT_EQ(IdsOf(*AnswerTo(Get<PlayerWeaponBagMediator>().RequestPlayerWeaponBag)), (Ids{1, 2, 3}));
}

// The server sends accessories and relics in one list, and the engine parts them by
// AccessoryItemKind. A relic also needs a row in RelicInfoTable under its DisplayInfoId.
TEST_F(Bags, OneListFillsAccessoriesAndRelics) {
    const auto relic = [](int32_t id, int32_t visualId) {
        return Data::ExcelAccessoryTable::Accessory{
            .ID = id, .AccessoryItemKind = AccessoryItemKind::Relic, .DisplayInfoId = visualId};
    };
    // Row 1 is a plain accessory, 2 and 4 are complete relics, and 3 is a relic whose display row
    // does not exist.
    masters->ExcelAccessoryTable->items = {{.ID = 1}, relic(2, 20), relic(3, NoSuchRow), relic(4, 20)};
    masters->RelicInfoTable->items = {{.ID = 20}};
    Begin({EngineId::AvatarBagEngine});
    auto& relics = Get<PlayerRelicBagMediator>();
    EXPECT_FALSE(relics.TryGetRelicFromPlayerRelicBag(2));

    // Of these four, 1 goes to the accessories and 2 to the relics. Relic 3 and the unknown 404
    // fall out.
    const auto loads = Grants(Get<AvatarBagMediator>().RequestAccessoryBag,
                              std::vector<Accessory>{{1}, {2}, {3}, {NoSuchRow}});
    EXPECT_EQ(AnswerTo(relics.RequestPlayerRelicBag)->size(), 1u);
    EXPECT_EQ(AnswerTo(Get<PlayerAccessoryBagMediator>().RequestPlayerAccessoryBag)->size(), 1u);
    // Both bags were asked for, yet one load filled them.
    EXPECT_EQ(*loads, 1);
    // The whole log is compared, so this also shows that relic 3 is dropped without a message.
    EXPECT_EQ(log->Text(), "Error : Don't Found Accessory from masterAccessoryId<404>\n");

    // Each pair is the state before and after, here with nothing before. Relic 4 is new, while
    // accessory 1 is already held and must take level 2.
    Get<AvatarBagMediator>().NotifyPlayerGetNewAccessories.Raise({{{}, {4}}, {{}, {1, 2}}});
    EXPECT_TRUE(relics.TryGetRelicFromPlayerRelicBag(4));
    EXPECT_EQ(Get<PlayerAccessoryBagMediator>().TryGetAccessoryFromPlayerAccessoryBag(1)->Level, 2);
}

// Two questions send two loads of each list. Between the first answers and the second ones a relic
// is granted and the outfit changed, so the second answers are out of date when they come.
TEST_F(Bags, ALateListOfRelicsOrOutfitsUndoesNothing) {
    masters->ExcelAccessoryTable->items = {
        {.ID = 1, .AccessoryItemKind = AccessoryItemKind::Relic, .DisplayInfoId = 20}};
    masters->RelicInfoTable->items = {{.ID = 20}};
    Begin({EngineId::AvatarBagEngine});
    auto& server = Get<AvatarBagMediator>();
    auto& dressing = Get<PlayerAvatarBagMediator>();
    Grants(server.RequestArmorBag, std::vector<Armor>());
    Grants(server.RequestAvatarSetChange);
    std::vector<AccessoryBagResponse> accessories;
    std::vector<AvatarSetResponse> outfits;
    // These two lists are held back, while armor and outfit changes are granted at once.
    server.RequestAccessoryBag = [&](int64_t, auto success, auto) { accessories.push_back(success); };
    server.RequestAvatarSet = [&](int64_t, auto success, auto) { outfits.push_back(success); };
    auto first = Ask(dressing.RequestPlayerAvatarBag), second = Ask(dressing.RequestPlayerAvatarBag);
    // By the end of this step both questions have sent both loads, which at(0) and at(1) below
    // rely on.
    Step(1);

    accessories.at(0)({});
    outfits.at(0)(1, {{.SetId = 1}, {.SetId = 2}});
    server.NotifyPlayerGetNewAccessories.Raise({{{}, {1}}});
    EXPECT_TRUE(AnswerTo(dressing.RequestPlayerAvatarSetChange, 2));
    // The stale answers still say that there are no relics and that outfit 1 is worn.
    accessories.at(1)({});
    outfits.at(1)(1, {{.SetId = 1}, {.SetId = 2}});
    EXPECT_TRUE(Get<PlayerRelicBagMediator>().TryGetRelicFromPlayerRelicBag(1));

    // The questions stay open until the player's character is in the field and its view has an
    // outfit, so both are supplied before waiting.
    Get<UnitFactory>().BuildPlayer(Player, {});
    NodesDB().TryQueryNode<CharacterViewNode>(Player)->View->AvatarInfo = CharacterAvatarInformation();
    StepUntil([&] { return first.Ready() && second.Ready(); }, 1);
    // The first value is the current set. Taking the stale list would have put it back to 1.
    EXPECT_EQ(std::get<0>(*second.Result()), 2);
}

// Walks through the conditions of dressing in order: no change before the outfits are loaded, no
// bag when one of its loads is refused, and no answer before the character is in the field.
TEST_F(Bags, DressingWaitsForTheCharacterInTheFieldAndKeepsWhatWasSaved) {
    Begin({EngineId::AvatarBagEngine});
    auto& server = Get<AvatarBagMediator>();
    auto& dressing = Get<PlayerAvatarBagMediator>();
    const auto changes = Grants(server.RequestAvatarSetChange);
    EXPECT_FALSE(AnswerTo(dressing.RequestPlayerAvatarSetChange, 2));
    // The change is refused without asking the server, although the server would have granted it.
    EXPECT_EQ(*changes, 0);

    // One refused load out of three is enough to fail the whole question.
    Refuses(server.RequestArmorBag);
    Grants(server.RequestAccessoryBag, std::vector<Accessory>());
    Grants(server.RequestAvatarSet, 1, std::vector<CharacterAvatarInformation>{{.SetId = 1}, {.SetId = 2}});
    EXPECT_FALSE(AnswerTo(dressing.RequestPlayerAvatarBag));

    Grants(server.RequestArmorBag, std::vector<Armor>());
    Grants(server.RequestPlayerUpdateAvatar);
    // Saves outfit 2 with another race. The server's list is not changed with it: it goes on
    // naming outfit 1 as current and gives no race for 2.
    EXPECT_TRUE(AnswerTo(dressing.RequestPlayerUpdateAvatar,
                         CharacterAvatarInformation{.SetId = 2, .Race = Race::Big}));
    EXPECT_TRUE(AnswerTo(dressing.RequestPlayerAvatarSetChange, 2));
    auto question = Ask(dressing.RequestPlayerAvatarBag);
    Step(5);
    EXPECT_FALSE(question.Ready());

    Get<UnitFactory>().BuildPlayer(Player, {});
    // The main weapon in the answer is read from this view, not from a server list, hence the pair
    // 1 and 11 expected below.
    NodesDB().TryQueryNode<CharacterViewNode>(Player)->View->AvatarInfo =
        CharacterAvatarInformation{.MainWeaponId = {1, 11}};
    StepUntil([&] { return question.Ready(); }, 1);
    const auto [currentSetId, sets, mainWeapon, armors, accessories] = *question.Result();
    // Set 2 and Race::Big can only come from the change and the save above, since the server's
    // list has neither.
    EXPECT_EQ(std::tuple(currentSetId, sets.size(), sets.back().Race, mainWeapon),
              std::tuple(2, 2u, Race::Big, AvatarPartId(1, 11)));
}

// Stands in for the food panel with a listener and checks what reaches it. Food 50 has no master
// row, so it is neither told nor held.
TEST_F(Bags, ThePanelHearsOfFoodsEatenAndObtained) {
    masters->ExcelFoodTable->items = {{.ID = 1}};
    Begin({EngineId::FoodRelatedBagEngine,
           Listener<FoodObtainInfo, FoodConsumeInfo>(EngineId::ActiveFoodPanelEngine)});
    auto& server = Get<FoodBagMediator>();
    const auto food = [](int64_t id, int64_t masterId, int64_t amount) {
        return Food{.Id = id, .MasterFoodId = masterId, .Amount = amount};
    };
    server.NotifyPlayerGetNewFoods.Raise({{{}, food(50, NoSuchRow, 1)}, {{}, food(51, 1, 4)}});
    // The food carries what is left of the stack, here 3 of 4. The second argument goes to the
    // panel as AvailableAmount.
    server.NotifyPlayerConsumeFood.Raise(food(51, 1, 3), 2);
    ASSERT_EQ(Heard<FoodObtainInfo>().size(), 1u);
    EXPECT_EQ(Heard<FoodObtainInfo>()[0].Payload.Amount, 4);
    const FoodConsumeInfo& eaten = Heard<FoodConsumeInfo>().at(0).Payload;
    EXPECT_EQ(std::tie(eaten.Amount, eaten.AvailableAmount, eaten.UnitId), std::tuple(3, 2, Player));
    EXPECT_EQ(Get<PlayerFoodBagMediator>().TryGetFoodFromPlayerFoodBag(51)->Amount, 3);
    EXPECT_FALSE(Get<PlayerFoodBagMediator>().TryGetFoodFromPlayerFoodBag(50));
}

// Cooking needs foods, recipes and materials. After a refusal only what is not yet held is loaded
// again, so the foods are asked for once although the question is put twice.
TEST_F(Bags, CookingLoadsWhatIsMissingAndLeavesWhatItYieldsToTheGrant) {
    masters->ExcelFoodMaterialTable->items = {{.ID = 1}, {.ID = 2}};
    Begin({EngineId::FoodRelatedBagEngine});
    auto& cooking = Get<FoodOperationMediator>();
    auto& server = Get<FoodMaterialBagMediator>();
    const auto stack = [](int64_t id, int64_t amount) {
        return FoodMaterial{.MasterFoodMaterialId = id, .Amount = amount};
    };
    const auto foodLoads = Grants(Get<FoodBagMediator>().RequestFoodBag, std::vector<Food>(1));
    Grants(Get<FoodRecipeBagMediator>().RequestFoodRecipeBag, std::vector<FoodRecipe>());
    Refuses(server.RequestFoodMaterialBag);
    EXPECT_FALSE(AnswerTo(cooking.RequestFoodOperationInformation));
    Grants(server.RequestFoodMaterialBag, std::vector{stack(1, 5), stack(2, 5)});
    EXPECT_EQ(AnswerTo(cooking.RequestFoodOperationInformation).Value().size(), 1u);
    EXPECT_EQ(*foodLoads, 1);

    // Material 1 is both used and yielded: cooking takes it from 5 to 4, and the yield lifts it
    // from 4 to 7. The grant that says so arrives before the answer to the cooking.
    const std::vector<ObtainedFoodMaterial> yield{{stack(1, 4), stack(1, 7)}};
    server.NotifyPlayerGetNewFoodMaterials.Raise(yield);
    // The second list is what the cooking left: 4 of material 1 and 3 of material 2.
    Grants(server.RequestFoodMaterialCreate, yield, std::vector{stack(1, 4), stack(2, 3)},
           std::vector<ObtainedFoodRecipe>());
    EXPECT_EQ(AnswerTo(cooking.RequestFoodOperationCreateMaterial, 1, 1).Value<1>().size(), 2u);
    const auto& find = Get<PlayerFoodMaterialBagMediator>().TryGetFoodMaterialFromPlayerFoodMaterialBag;
    // Material 1 must stay at 7, because writing the 4 from the answer would lose the yield.
    // Material 2 was not granted, so it takes its 3 from the answer.
    EXPECT_EQ(std::tuple(find(1)->Amount, find(2)->Amount), std::tuple(7, 3));
}

// The notice of the whole bag fills it silently. Only the notice of a single tool reaches the
// gauge, which is why one message is heard after two notices.
TEST_F(Bags, OnlyAUsedToolRedrawsTheGauge) {
    masters->ExcelCollectToolTable->items = {{.ID = 1}};
    Begin({EngineId::HarvestToolBagEngine,
           Listener<HarvestObtainedItemInfo>(EngineId::HeadUpDisplayHarvestGaugeEngine)});
    Get<HarvestToolBagMediator>().NotifyHarvestToolBag.Raise({{.MasterCollectToolId = 1, .Durability = 10}});
    Get<HarvestToolBagMediator>().NotifyHarvestTool.Raise({.MasterCollectToolId = 1, .Durability = 9});
    ASSERT_EQ(Heard<HarvestObtainedItemInfo>().size(), 1u);
    EXPECT_EQ(Heard<HarvestObtainedItemInfo>()[0].Condition, PlayerHarvestCondition::UpdateHarvestGauge);
    EXPECT_EQ(
        NodesDB().TryQueryNode<HarvestToolBagNode>(Player)->HarvestToolBag->HarvestTools.at(0)->Durability(),
        9);
}

TEST_F(Bags, OnlyAChangeOfThePlayersCollectionLevelIsToldAndMakesTheJobsStale) {
    Begin({EngineId::CollectionStatusUpdateEngine});
    auto& screens = Get<PlayerCollectionStatusMediator>();
    auto& reported = Get<CollectionStatusMediator>().NotifyCollectionLevelUpdate;
    // The player needs a job component, since that is where a new level leaves its mark.
    IJobComponent& jobs = *Get<JobFactory>().Build(Player).Jobs;
    std::vector<int64_t> told;
    screens.NotifyPlayerCollectionStatusUpdated += [&](int64_t level) { told.push_back(level); };

    // Another character's level must leave the player's unknown, so the question after it still
    // fails.
    reported.Raise(Player + 1, 9);
    EXPECT_FALSE(AnswerTo(screens.RequestPlayerCollectionStatus));
    reported.Raise(Player, 3);
    // Reads the mark and clears it in one go, so that the same level reported again can be seen
    // not to set it.
    EXPECT_TRUE(std::exchange(jobs.NeedUpdateJobInfos, false));
    reported.Raise(Player, 3);
    EXPECT_FALSE(jobs.NeedUpdateJobInfos);
    EXPECT_EQ(told, std::vector<int64_t>{3});
    EXPECT_EQ(*AnswerTo(screens.RequestPlayerCollectionStatus), 3);
}
