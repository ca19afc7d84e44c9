/*
 * Tests the entities of a world: factories build nodes from components, the node database stores
 * and finds them, and engines are told when they come and go. The fixture makes a world with two
 * engines that follow one kind of node, and the tests then build through the factories and look
 * the nodes up again by id. Much of it concerns removal at awkward moments, such as from within an
 * event, during a walk over the nodes, or with the world's end. The later tests check the rules of
 * single components and the search for the nearest enemy.
 */
#include "data/masterdata/MasterDataTable.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/core/Follows.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/HeadUpDisplayWidgets.h"
#include "world/ecs/entities/NodesDBUtility.h"
#include "world/ecs/entities/PlayerControl.h"
#include "world/ecs/entities/QuestEntities.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitKinds.h"

namespace World {

namespace {

using Lines = std::vector<std::string>;

// Notes each call along with whether the node can be found in the database at that moment. A node
// is already stored when AddNode is called and already out when RemoveNode is called.
struct Follower : Engine, Follows<BattleStatusHpNode> {
    using Engine::Engine;
    void AddNode(BattleStatusHpNode& node) override {
        Note("add", node);
        // Thrown after the note, so the list still shows that this engine was told.
        if (node.ID == 13) throw Error("unlucky");
    }
    void RemoveNode(BattleStatusHpNode& node) override { Note("remove", node); }
    void Note(const char* what, const BattleStatusHpNode& node) {
        const bool isFound = nodesDB.TryQueryNode<BattleStatusHpNode>(node.ID);
        s_told.push_back(Format("{0} {1} {2}", Id(), what, isFound ? "found" : "not found"));
    }
    // Static, so that both engines write into one list and their order shows. The fixture clears
    // it before it makes the world.
    static inline Lines s_told;
};

struct EntityTest : WorldTest {
    EntityTest() {
        Follower::s_told.clear();
        // WarpEngine is given first but DropEngine is told first, so the order of this list does
        // not count.
        MakeWorld(
            {EngineType::Of<Follower>(EngineId::WarpEngine), EngineType::Of<Follower>(EngineId::DropEngine)});
    }
    BattleStatusFactory& Status() { return Get<BattleStatusFactory>(); }
    UnitFactory& Units() { return Get<UnitFactory>(); }
    template <class N>
    N& NodeOf(int64_t id) {
        return Need(NodesDB().TryQueryNode<N>(id));
    }
};

TEST_F(EntityTest, EnginesAreToldInTheirOrderAlsoAfterOneHasThrown) {
    Status().BuildBattleStatusHp(13).RemoveEntity();
    EXPECT_EQ(Follower::s_told, (Lines{"DropEngine add found", "WarpEngine add found",
                                       "DropEngine remove not found", "WarpEngine remove not found"}));
    // One line for the throw of each engine. The first throw keeps neither the second engine from
    // its AddNode nor the entity from being removed.
    EXPECT_EQ(log->Count(), 2);
}

TEST_F(EntityTest, AComponentsOwnEventMayRemoveItsEntity) {
    BattleStatusHpNode& node = Status().BuildBattleStatusHp(1);
    // The Ref turns empty when the node is removed, which the plain reference cannot show.
    const Ref<BattleStatusHpNode> kept = node;
    int heardAfter = 0;
    // Removes the entity while its own event is being raised. The handler added next must then not
    // be called, since it belongs to a node that has gone.
    node.Keep(node.Hp->OnHpUpdate.Add([&](int64_t, int64_t) { node.RemoveEntity(); }));
    node.Keep(node.Hp->OnHpUpdate.Add([&](int64_t, int64_t) { ++heardAfter; }));
    node.Hp->SetHp(0, 10);
    EXPECT_FALSE(kept);
    EXPECT_EQ(heardAfter, 0);
    // A second removal before the next step must do nothing and log nothing.
    node.RemoveEntity();
    Step();
    EXPECT_EQ(log->Text(), "");
}

TEST_F(EntityTest, TheStoreStaysPackedWhileItIsEmptied) {
    for (int64_t id = 1; id <= 4; ++id) Status().BuildBattleStatusMp(id);
    NodeOf<BattleStatusMpNode>(2).RemoveEntity();
    std::vector<int64_t> ids;
    // Nodes 1, 3 and 4 are left at this point. The visit to 1 also removes 4, so 4 must not be
    // handed over later and 3 must not be skipped: the ids seen are 1 and 3.
    NodesDBUtility::RemoveAllNodes<BattleStatusMpNode>(NodesDB(), [&](BattleStatusMpNode& node) {
        ids.push_back(node.ID);
        node.RemoveEntity();
        // Reads the id after the node's removal, so a removed node has to stay readable until the
        // callback returns.
        if (node.ID == 1) NodeOf<BattleStatusMpNode>(4).RemoveEntity();
    });
    EXPECT_EQ(ids, (std::vector<int64_t>{1, 3}));
    EXPECT_TRUE(NodesDB().QueryNodes<BattleStatusMpNode>().empty());
}

struct Group : Component, IUnitGroupComponent {};
struct GroupNode : Node {
    // Typed by the interface, so whichever component implements it can fill the field.
    Ref<IUnitGroupComponent> Group;
    FIELDS(Group);
};
// The object has a component for the first node but none for the second. The build must then give
// nothing at all, not even the GroupNode that it could have filled.
struct LackingDescriptor : Descriptor<GroupNode, PlayerTargetNode> {};

TEST_F(EntityTest, TheLastImplementerServesAndWithoutOneNothingIsBuilt) {
    SceneObject& object = *Create("Unit");
    object.Add<Group>();
    // A second implementer, on a child that is then switched off. The node takes this one and not
    // the parent's, so the last found wins and inactive objects count too.
    Group* const hidden = Create("Below", &object)->Add<Group>();
    hidden->Object().SetActive(false);

    EXPECT_FALSE(NodesDB().BuildEntity<LackingDescriptor>(1, object));
    EXPECT_FALSE(NodesDB().TryQueryNode<GroupNode>(1));
    EXPECT_NE(log->Text().find("LackingDescriptor] : "), std::string::npos);
    EXPECT_EQ(NodesDB().BuildEntity<Descriptor<GroupNode>>(1, object)->Group.Get(), hidden);
}

TEST_F(EntityTest, EveryKindOfUnitIsBuiltFromItsTemplateAndGoesWithTheWorld) {
    const glm::vec3 at{1, 0, 2};
    const struct {
        VisibleUnitNode* unit;
        UnitKind::Value kind;
        bool isTouchable;
    } cases[] = {
        {Units().BuildPlayer(1, at), UnitKind::Player, false},
        {Units().BuildCharacter(2, at), UnitKind::Character, true},
        {Units().BuildCreature(3, at), UnitKind::Creature, true},
        {Units().BuildHarvest(4, at), UnitKind::Harvest, true},
        {Units().BuildNpc(5, at), UnitKind::Npc, false},
        {Units().BuildWarpPoint(6, at), UnitKind::WarpPoint, false},
    };
    for (const auto& [unit, kind, isTouchable] : cases) {
        // The later checks go through this pointer, so a failed build stops the test here and
        // shows the log that tells why.
        ASSERT_TRUE(unit) << log->Text();
        EXPECT_EQ(unit->Visible->UnitKind, kind);
        EXPECT_EQ(unit->Transform->Position(), at);
        auto* const touch = NodesDB().TryQueryNode<TouchableUnitNode>(unit->ID);
        // Units without a touchable node give null here, which makes the condition below false, as
        // expected for the player, the npc and the warp point.
        if (touch) touch->Touchable->SetTouchable(true);
        EXPECT_EQ(touch && touch->Touchable->IsTouchable() && touch->Touchable->UnitId == unit->ID,
                  isTouchable);
    }
    EXPECT_EQ(Units().BuildSummon(7, 1, at)->Summonable->OwnerId, 1);
    EXPECT_TRUE(Get<CaptureStudioUnitViewFactory>().BuildCharacter(1)->View->IsActiveView);
    Get<CameraFactory>().Build();
    EXPECT_TRUE(NodesDB().TryGetSingletonNode<CameraNode>()->ThirdPersonCamera->IsEnabled());

    // Taken before the world ends, because the unit's node must not be used afterwards; the Ref
    // then shows that the scene object went too.
    const Ref<SceneObject> player = cases[0].unit->SceneObject->GetSceneObject();
    EndWorld();
    EXPECT_FALSE(player);
    EXPECT_EQ(log->Text(), "");
}

TEST_F(EntityTest, AUnitTellsOfAMoveOnceAndOfVisibilityOnlyWhenItChanges) {
    VisibleUnitNode& unit = *Units().BuildCreature(1, {});
    // Lets the placing of the new unit pass before the handlers are added, so that it is not
    // counted as a move.
    Step();
    int moves = 0, changes = 0;
    unit.Transform->OnTransformChanged += [&] { ++moves; };
    // Stands before the counting handler on purpose: its exception must neither keep the next one
    // from being called nor reach the caller of SetVisible.
    unit.Visible->OnVisibleChanged += [](bool) { throw Error("first"); };
    unit.Visible->OnVisibleChanged += [&](bool) { ++changes; };
    Step();
    unit.Transform->Transform().SetWorldPosition({1, 0, 0});
    Step(3);
    // A new unit is not visible, so the first false changes nothing, the first true is the one
    // change, and the second true is no news.
    for (const bool visible : {false, true, true}) unit.Visible->SetVisible(visible);
    EXPECT_EQ(moves, 1);
    EXPECT_EQ(changes, 1);
}

TEST_F(EntityTest, APoolKeepsWhatItsDepthAllowsAndNothingThatHasDied) {
    auto& pool = Get<HeadUpDisplayLevelUpEffectFactory>();
    // Counts the nodes in the database, which include those that wait in the pool.
    const auto count = [&] { return NodesDB().QueryNodes<HeadUpDisplayLevelUpEffectNode>().size(); };
    SceneObject* const unit = Create("Unit");
    auto *first = pool.Build(), *onUnit = pool.Build(unit), *third = pool.Build();
    const Ref<SceneObject> thirdObject = third->SceneObject->GetSceneObject();
    // The first is returned twice but kept once. With the one on the unit the pool holds two,
    // which is its depth, so the third is destroyed.
    for (auto* node : {first, first, onUnit, third}) pool.Return(node);
    EXPECT_EQ(count(), 2u);
    EXPECT_FALSE(thirdObject);

    // Takes along the pooled effect that was built on this unit. The pool must not hand out that
    // dead one, so the next Build gives the first again and one node is left.
    Destroy(unit);
    EXPECT_EQ(pool.Build(), first);
    EXPECT_EQ(count(), 1u);
    pool.Return(first);
    pool.Clear();
    EXPECT_EQ(count(), 0u);
}

TEST_F(EntityTest, CursorsAreBuiltOnceAndDropsCanBeScaled) {
    Get<TargetCursorFactory>().Build();
    // The second call must find the cursor of the first and add no other.
    Get<TargetCursorFactory>().Build();
    EXPECT_EQ(NodesDB().QueryNodes<TargetCursorNode>().size(), 1u);
    EXPECT_FALSE(Get<XMarkCursorFactory>().Build()->XMark->CurrentTargetId);
    EXPECT_TRUE(NodesDB().TryQueryNode<DropViewScaleNode>(Get<ExpDropFactory>().Build()->ID));
}

TEST_F(EntityTest, BattleStatusTellsOfChangesAndDropsAnUnknownElement) {
    using enum Types::Element;
    IHpComponent& hp = *Status().BuildBattleStatusHp(1).Hp;
    int told = 0;
    hp.OnHpUpdate += [&](int64_t, int64_t) { ++told; };
    // Two of the four calls are told: the step to 100 of 100, and the new maximum of 120. The
    // opening -1 and the repeated pair are not.
    for (const auto& [now, max] : {std::pair{-1, -1}, {100, 100}, {100, 100}, {100, 120}}) hp.SetHp(now, max);
    EXPECT_EQ(told, 2);

    IAnimaComponent& anima = *Status().BuildBattleStatusAnima(1).Anima;
    anima.UpdateAnimas({{Fire, 3}});
    // Fire is not mentioned and keeps its 3. The later entry for Water replaces the earlier one,
    // giving 2 and not 3. Element 6 lies beyond the six places, so it is dropped with one line in
    // the log.
    anima.UpdateAnimas({{Water, 1}, {Types::Element(6), 9}, {Water, 2}});
    EXPECT_EQ(anima.Animas, (AnimaCounts{0, 3, 2, 0, 0, 0}));
    EXPECT_EQ(log->Count(), 1);
}

TEST_F(EntityTest, NoCommandTakesThePlaceOfAWithdrawal) {
    Get<PlayerAIFactory>().Build();
    IPlayerCommandComponent& commands = *NodesDB().TryGetSingletonNode<PlayerCommandNode>()->Command;
    commands.SetReserveCommand(std::make_shared<PlayerStopMoveCommand>());
    commands.SetReserveCommand(std::make_shared<PlayerWithdrawWeaponCommand>());
    // A stop would otherwise overwrite the reserved withdrawal. Only null takes it away, as the
    // last call shows.
    commands.SetReserveCommand(std::make_shared<PlayerStopMoveCommand>());
    EXPECT_EQ(commands.ReserveCommand->CommandType(), PlayerCommandType::WithdrawWeapon);
    commands.SetReserveCommand(nullptr);
    EXPECT_FALSE(commands.ReserveCommand);
}

TEST_F(EntityTest, ADrawnQuestGivesTheAcceptedOneItsKindAndSkits) {
    const Data::QuestTable::Quest box{.ID = 1, .FirstSkitId = 10, .QuestKind = Types::QuestKind::Box};
    const Data::QuestTable::Quest drawn{.ID = 2, .FirstSkitId = 20, .QuestKind = Types::QuestKind::Search};
    QuestInProgressNode& node = Get<QuestInProgressFactory>().Build(1);
    IAcceptedQuestComponent& quest = *node.AcceptedQuest;
    // With a drawn quest given, the id, the kind and the first skit come from it and not from the
    // box. The skit arrives in another component of the same node.
    quest.SetupAcceptedQuest(box, &drawn, {}, {}, 0, {}, {{.MasterQuestEventId = 5}});
    EXPECT_EQ(quest.GetAcceptedMasterQuestId(), 2);
    EXPECT_EQ(quest.GetQuestKind(), Types::QuestKind::Search);
    EXPECT_EQ(node.QuestSkit->FirstSkitId, 20);

    quest.UpdateProgress(5, 3);
    // Only event 5 was set up, so progress for 6 is ignored and no entry is made for it.
    quest.UpdateProgress(6, 4);
    EXPECT_EQ(quest.TryGetEventProgress(5), 3);
    EXPECT_FALSE(quest.TryGetEventProgress(6));
}

struct BalloonEngine : Engine {
    using Engine::Engine;
    // Looks at the master data, which outlives the world. A picture left there after the world's
    // end would stay loaded.
    static bool IsLoaded() { return bool(Data::Master().SkillBalloonTable->items.at(0).BackgroundSprite); }
    // The pictures must be there before this hook runs, so an engine can use them from its start
    // on.
    void OnFrameworkInitialized() override { EXPECT_TRUE(IsLoaded()); }
    Factory& factory = Get<HeadUpDisplaySkillBalloonFactory>();
};

TEST_F(WorldTest, SkillBalloonsHaveTheirPicturesFromAWorldsStartToItsEnd) {
    const EngineType engine = EngineType::Of<BalloonEngine>(EngineId::HeadUpDisplaySkillBalloonEngine);
    context = CreateTestWorld({WorldKind::Main, {engine}, {}});
    Step();
    // Makes sure that the load is still under way; otherwise the end of the world would not fall
    // into it and the test would show nothing.
    ASSERT_FALSE(context->IsInitialized());
    EndWorld();
    // Gives the abandoned load time to finish, since it must not put its picture into the table
    // afterwards.
    Step(10);
    EXPECT_FALSE(BalloonEngine::IsLoaded()) << "a load that ends after its world";

    MakeWorld({engine});
    EndWorld();
    EXPECT_FALSE(BalloonEngine::IsLoaded());
    EXPECT_EQ(log->Text(), "");
}

struct EnemySearchTest : EntityTest {
    static constexpr int64_t Friends = 1, Foes = 2;

    // Makes a unit on the x axis that can be fought unless told otherwise. The touchable component
    // is returned so that a test can switch it off in the same line.
    ITouchableUnitComponent& Add(int64_t id, float x, std::optional<int64_t> group = Foes) {
        Units().BuildCreature(id, {x, 0, 0});
        auto& unit = NodeOf<TouchableUnitNode>(id);
        unit.Group->GroupId = group;
        unit.Touchable->SetTouchable(true);
        return *unit.Touchable;
    }
    // Marks only the unit's side of the bond. The skirmish's own list of members is set apart from
    // this, through UpdateMembers.
    void Join(int64_t unitId, int64_t skirmishId) {
        ICombatStatusComponent& combat = *Status().BuildBattleStatusCombat(unitId).Combat;
        combat.SetInCombat(true);
        combat.SkirmishId = skirmishId;
    }
    std::optional<int64_t> Nearest(const std::set<int64_t>& blackList = {}) {
        // Searches from the origin on behalf of the group Friends; ids in the black list are
        // passed over.
        return NodesDBUtility::TryGetNearestEnemyUnitId(NodesDB(), {0, 0, 0}, Friends, blackList);
    }
};

TEST_F(EnemySearchTest, TheNearestThatCanBeFoughtIsChosen) {
    // Each of these five is ruled out for one reason: the player itself, the same group, no group,
    // not touchable, and dead. All are nearer than the later candidates.
    Add(Player, 0);
    Add(11, 1, Friends);
    Add(12, 1, std::nullopt);
    Add(13, 1).SetTouchable(false);
    Add(14, 1);
    Status().BuildBattleStatusDeath(14).Death->SetDead(true);
    EXPECT_FALSE(Nearest());

    Add(15, 5);
    Add(16, -5);
    Add(17, 2);
    Join(17, 1);
    ISkirmishComponent& skirmish = *Get<SkirmishFactory>().BuildSkirmish(1).Skirmish;
    // The counts say 4 of 4, but this does not yet bar unit 17. Only after Setup is the skirmish
    // taken as full and the search moves on to 15.
    skirmish.UpdateMembers({}, {}, 4, 4);
    EXPECT_EQ(Nearest(), 17);
    skirmish.Setup(17);
    EXPECT_EQ(Nearest(), 15) << "its skirmish is full";
    // 15 and 16 are both 5 away, and the one built first was preferred; it takes the black list to
    // reach the other.
    EXPECT_EQ(Nearest({15}), 16);
}

TEST_F(EnemySearchTest, TheOwnSkirmishComesFirstAndItsOwnerLast) {
    Add(11, 5);
    Add(12, 30);
    Add(13, 40).SetTouchable(false);
    Join(Player, 1);
    ISkirmishComponent& skirmish = *Get<SkirmishFactory>().BuildSkirmish(1).Skirmish;
    skirmish.Setup(13);
    // Unit 12 is a fellow member and is chosen at 30, before the stranger at 5. Next comes 13, for
    // whom the skirmish was set up, although it is not touchable and stands at 40. The stranger is
    // left for last.
    skirmish.UpdateMembers({Player, 12}, {}, 1, 4);
    EXPECT_EQ(Nearest(), 12);
    EXPECT_EQ(Nearest({12}), 13);
    EXPECT_EQ(Nearest({12, 13}), 11);
}

}

}
