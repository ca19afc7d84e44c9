/*
 * Runs the engines that build unit views in a test world and checks the models, reports and log
 * lines that come out of them. A test makes an entity through a factory, raises the sequencer step
 * that asks for its view, and steps the world until enough reports have been heard. Builds take
 * several frames, so the tests can move, change or remove a unit halfway and see what remains. The
 * master data is shared by whatever reads it, so a row changed through const_cast must stay
 * changed until the build has read it. The last test needs no world: it fills its own tables and
 * asks for the parts of a unit directly.
 */
#include "assets/AssetSystem.h"
#include "assets/operations/AsyncOperation.h"
#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/drawing/Camera.h"
#include "platform/drawing/MeshRenderer.h"
#include "platform/drawing/SpriteRenderer.h"
#include "platform/drawing/materials/Material.h"
#include "platform/physics/Collider.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/FieldObjects.h"
#include "world/ecs/entities/FieldPointNodes.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CaptureStudioCharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/CreatureViewBuildSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/TeleportSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/mediators/units/CharacterViewMediator.h"
#include "world/views/EmotionKit.h"
#include "world/views/FaceAnimator.h"
#include "world/views/Harvest.h"
#include "world/views/LegacyUnit.h"
#include "world/views/builder/AsyncBuilder.h"
#include "world/views/builder/UnitInfo.h"
#include "world/views/equipment/LegacyAccessory.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skills/FoodSkill.h"

namespace World {

namespace {

using Foundation::AsyncOperationStatus;

// With the game's own rows and models.
class ViewBuild : public WorldTest {
  protected:
    // The two listeners sit in the places of the engines that are told about finished builds. What
    // reaches them is what Heard and Built count, so a payload type not listed here would never be
    // seen by a waiting test.
    ViewBuild() {
        MakeWorld({EngineId::CharacterViewBuildEngine, EngineId::CreatureViewBuildEngine,
                   EngineId::NpcViewBuildEngine, EngineId::HarvestViewBuildEngine,
                   EngineId::WeaponViewBuildEngine, EngineId::UnitVisibleEngine,
                   Listener<CharacterViewBuildInfo, CreatureViewBuildInfo>(EngineId::UnitViewActionEngine),
                   Listener<CaptureStudioCharacterViewBuildInfo>(EngineId::CaptureStudioViewBuildEngine)});
    }

    // The digest is the weapon's number, so two calls with the same weapon give equal looks, and
    // another weapon gives looks that differ in digest as well. The remaining parts keep ID 1,
    // which leaves the weapon as the one thing that varies.
    static CharacterAvatarInformation Looks(int32_t weapon = 101) {
        CharacterAvatarInformation avatar{.AvatarDigest = std::to_string(weapon), .Race = Types::Race::Woman};
        avatar.FaceId = avatar.EyeColorId = avatar.HairStyleId = avatar.HairColorId = avatar.SkinColorId =
            AvatarPartId(1);
        avatar.MainWeaponId = AvatarPartId(weapon);
        avatar.SetAccessoryId(Types::AccessorySlot::Head, 1, 1);
        return avatar;
    }

    // The entity has to exist before the step is raised, because the step carries no more than its
    // ID. IsActiveView is set after the raise and still counts: the flag is looked at in a later
    // frame, which is why a test can clear it again right after this call and get no model.
    ICharacterViewComponent& Appear(int64_t id, const CharacterAvatarInformation& avatar = Looks()) {
        if (id == Player) {
            Get<UnitFactory>().BuildPlayer(id, {});
        } else {
            Get<UnitFactory>().BuildCharacter(id, {});
        }
        Raise<CharacterViewBuildSequencer>(EngineId::UnitAppearEngine,
                                           CharacterViewBuildInfo{avatar, false, id},
                                           CharacterViewBuildCondition::BuildView);
        ICharacterViewComponent& view = *NodesDB().TryQueryNode<CharacterViewNode>(id)->View;
        view.IsActiveView = true;
        return view;
    }

    // The place matters as well as the kit, since creatures are built in the order of their
    // distance to the player. A visualKit without a row, such as 999, makes the build fail.
    void AppearCreature(int64_t id, float x, int32_t visualKit = 1) {
        Get<UnitFactory>().BuildCreature(id, {x, 0, 0});
        Raise<CreatureViewBuildSequencer>(EngineId::UnitAppearEngine,
                                          CreatureViewBuildInfo{visualKit, false, 1, id},
                                          CreatureViewBuildCondition::BuildView);
    }

    // The scene object is fetched first, because the node can't be asked for it once its entity is
    // removed. Entity and object are let go separately, so both steps are needed. The unit must
    // exist: the query's result is used without a check.
    void Leave(int64_t id) {
        VisibleUnitNode& node = *NodesDB().TryQueryNode<VisibleUnitNode>(id);
        SceneObject& object = node.SceneObject->GetSceneObject();
        node.RemoveEntity();
        Destroy(&object);
    }

    // The units that were reported, once there are so many.
    template <class Info = CharacterViewBuildInfo>
    std::vector<int64_t> Built(size_t count) {
        // The reports are counted from the start of the test, not from the last call, so the
        // second build is awaited with Built(2) and its list still begins with the first. More
        // than count may come back; a test that wants to rule out extra reports lets time pass and
        // compares the whole list.
        StepUntil([&] { return Heard<Info>().size() >= count; });
        std::vector<int64_t> ids;
        for (const auto& step : Heard<Info>()) ids.push_back(step.Payload.UnitId);
        return ids;
    }

    using Ids = std::vector<int64_t>;
};

// The other character is asked for first, yet only the player is reported while the teleport
// entity exists. Removing that entity is what lets unit 20 through.
TEST_F(ViewBuild, DuringATeleportOnlyThePlayerIsBuiltAndFirst) {
    TeleportNode& teleport = Get<TeleportFactory>().Build(1);
    Appear(20);
    ICharacterViewComponent& player = Appear(Player);
    Built(1);
    // Gives unit 20 a full second in which it could wrongly be built. Without this wait the next
    // line would hold merely because the player came first.
    Pass(1);
    EXPECT_EQ(Built(1), Ids{Player});
    EXPECT_EQ(teleport.TeleportInformation->TeleportTaskFlag, TeleportTaskFlag::PlayerAppearCompleted);
    EXPECT_EQ(player.CharacterView->MainWeapon()->ID, 101);
    EXPECT_EQ(player.CharacterView->Accessories().size(), 1u);
    EXPECT_EQ(player.CharacterView->GetMesh()->SubMeshes.size(), 5u);

    teleport.RemoveEntity();
    EXPECT_EQ(Built(2), (Ids{Player, 20}));
    EXPECT_EQ(log->Text(), "");
}

// Covers three changes: equal looks, which are reported but keep the model object, and two
// different looks in a row, which end in one new model. The facing is set before there is any
// model and must outlast each of them.
TEST_F(ViewBuild, NewLooksReplaceTheModelAndKeepItsSide) {
    LegacyUnit& unit = *Appear(20).CharacterView;
    unit.SetFacing(Facing::Left);
    Built(1);
    // The Ref doesn't keep the object alive; it turns false when the object is destroyed, and so
    // tells whether the model was kept or replaced.
    const Ref<SceneObject> first = unit.GetModelObject();
    auto& changed = Get<CharacterViewMediator>().NotifyCharacterAvatarUpdate;
    changed.Raise(20, Looks());
    Built(2);
    EXPECT_TRUE(first);

    // The second change arrives before the first has had a frame to finish. Only the last may win:
    // the reports go from 2 to 3, not to 4, and the weapon is 301.
    changed.Raise(20, Looks(201));
    changed.Raise(20, Looks(301));
    // The expectation sits inside the condition so that it is checked again as the world steps.
    // The old model and weapon must stay until the new ones can take over, with no empty frame
    // between them.
    StepUntil([&] {
        EXPECT_TRUE(unit.IsActiveModel() && unit.MainWeapon()) << "It is seen at every moment";
        return Heard<CharacterViewBuildInfo>().size() >= 3;
    });
    // Time for a late report of weapon 201 to turn up. Built(3) alone would accept four reports,
    // so its size is compared exactly.
    Pass(0.5);
    EXPECT_EQ(Built(3).size(), 3u);
    EXPECT_FALSE(first);
    EXPECT_EQ(unit.MainWeapon()->ID, 301);
    EXPECT_EQ(unit.GetFacing(), Facing::Left);
}

TEST_F(ViewBuild, AViewThatIsNotShownOnlyNotesItsLooks) {
    ICharacterViewComponent& view = Appear(20);
    view.IsActiveView = false;
    Pass(0.5);
    EXPECT_TRUE(view.AvatarInfo && !view.CharacterView->GetModelObject());

    view.IsActiveView = true;
    // The avatar is empty and the flag is true here, where Appear passes real looks and false. The
    // weapon 101 expected below can therefore only come from the looks noted while the view was
    // hidden.
    Raise<CharacterViewBuildSequencer>(EngineId::CharacterViewActiveEngine,
                                       CharacterViewBuildInfo{{}, true, 20},
                                       CharacterViewBuildCondition::BuildView);
    Built(1);
    EXPECT_EQ(view.CurrentMasterWeaponId, 101);
}

// Tries each length of build from 0 to 13 frames, then does the same for units that are changing
// their looks. Afterwards the number of living operations must be what it was and the baked
// texture must be gone.
TEST_F(ViewBuild, UnitsThatLeaveAtAnyMomentOfTheirBuildLeaveNothingBehind) {
    // Lets the world's own start settle, so that the count taken next holds nothing that would
    // finish by itself later and hide or fake a leak.
    Step(2);
    const size_t operations = Foundation::AsyncOperation::Count();
    std::weak_ptr<Texture> baked;
    for (int frames = 0; frames < 14; ++frames) {
        const Ref<LegacyUnit> unit = Appear(100 + frames).CharacterView.Get();
        AppearCreature(200 + frames, 0);
        Step(frames);
        // The last round waits for a complete model, so at least one unit leaves after its texture
        // has been baked. Only a weak pointer is kept, as a shared one would hold the texture
        // alive and spoil the check at the end.
        if (frames == 13) {
            StepUntil([&] { return unit->MainWeapon(); });
            baked =
                unit->GetModelObject()->GetBelow<SkinnedMeshRenderer>()->SharedMaterials[0]->MainTexture();
        }
        Leave(100 + frames);
        Leave(200 + frames);
        // A build may still be running when its unit is gone. Waiting for it keeps one round's
        // work out of the next.
        StepUntil([] { return !AsyncBuilder::IsActive(); });
    }
    // Here the unit is fully dressed first, then leaves 0, 3, 6 or 9 frames into a change of
    // weapon, when the old model and the new build exist together. ID 300 is used again each
    // round, so a late result could also land on the wrong unit.
    for (int frames = 0; frames < 10; frames += 3) {
        const ICharacterViewComponent& dressed = Appear(300);
        StepUntil([&] { return dressed.ViewHandle.HasSucceeded(); });
        Get<CharacterViewMediator>().NotifyCharacterAvatarUpdate.Raise(300, Looks(201));
        Step(frames);
        Leave(300);
        StepUntil([] { return !AsyncBuilder::IsActive(); });
    }
    Step(3);
    EXPECT_EQ(Foundation::AsyncOperation::Count(), operations);
    EXPECT_TRUE(baked.expired());
    // Leaving is no failure and must not be logged as one. Other lines are allowed, which is why
    // only this text is searched for.
    EXPECT_EQ(log->Text().find("Failed to build"), std::string::npos) << log->Text();
}

// Hair style 999 has no row, so the build fails, but it is still reported and the teleport still
// moves on; otherwise one bad part would hold the player in the teleport. The plain figure doesn't
// count as an active model.
TEST_F(ViewBuild, WhatCannotBeBuiltGetsAPlainFigureAndHoldsNothingUp) {
    TeleportNode& teleport = Get<TeleportFactory>().Build(1);
    CharacterAvatarInformation unknown = Looks(102);
    unknown.HairStyleId = AvatarPartId(999);
    LegacyUnit& unit = *Appear(Player, unknown).CharacterView;
    Built(1);
    EXPECT_EQ(teleport.TeleportInformation->TeleportTaskFlag, TeleportTaskFlag::PlayerAppearCompleted);
    EXPECT_FALSE(AsyncBuilder::IsActive() || unit.IsActiveModel());
    EXPECT_TRUE(unit.unitViewHolder->ChildByName("StandIn"));
    EXPECT_TRUE(log->Text().ends_with("Failed to build characterView for player\n")) << log->Text();

    // Good looks after the failure must take the plain figure's place. One child in the holder
    // shows that the figure was removed and not just covered by the model.
    Get<CharacterViewMediator>().NotifyCharacterAvatarUpdate.Raise(Player, Looks());
    Built(2);
    EXPECT_EQ(unit.unitViewHolder->ChildCount(), 1);
    EXPECT_TRUE(unit.IsActiveModel());
}

TEST_F(ViewBuild, AWeaponWithAMissingOrWrongModelFailsAndLeavesNoObject) {
    // The row is copied, so changing its path leaves the master data alone and nothing needs to be
    // put back.
    auto row = *Data::Master().WeaponInfoTable->Find(101);
    const size_t objects = ActiveScene()->TopObjects().size();
    // One path stands for a model that is missing, the other for one that is not a weapon.
    // Counting the scene's top objects before and after shows whether a failed build left an
    // instance behind.
    for (const char* path : {"weapons/none", "field/units/Shadow"}) {
        row.Components[0].ModelPath = path;
        auto build = AsyncBuilder::BuildWeaponAsync(row);
        StepUntil([&] { return build.IsCompleted(); });
        EXPECT_EQ(build.Status(), AsyncOperationStatus::Failed);
        build.Release();
    }
    EXPECT_EQ(ActiveScene()->TopObjects().size(), objects);
}

TEST_F(ViewBuild, AMissingEffectKitOrPictureCostsOneLineAndNotTheModel) {
    const auto& master = Data::Master();
    // Pointers to the strings inside the rows themselves, so that each round can spoil one path
    // where the builders read it.
    const std::string* const paths[] = {
        &master.WeaponInfoTable->Find(101)->SkillPaths.at(0),
        &master.RaceInfoTable->Find(Types::Race::Woman)->CharacterAnimationKitPath,
        &master.HairStyleTable->Find(1)->TexturePath};
    size_t count = 0;
    for (const std::string* path : paths) {
        // The path stays spoiled until the build is reported, as it may be read at any time before
        // that, and is put back ahead of the checks so the next round has one fault only.
        const std::string kept = std::exchange(const_cast<std::string&>(*path), "nowhere");
        const ICharacterViewComponent& view = Appear(20 + int64_t(count));
        // The count is both the reports to wait for and the log lines expected so far. In the
        // second round unit 21 appears, two reports are awaited, and the log must hold two lines:
        // one for each spoiled path.
        Built(++count);
        const_cast<std::string&>(*path) = kept;
        EXPECT_TRUE(view.ViewHandle.HasSucceeded() && view.CharacterView->MainWeapon()) << kept;
        EXPECT_EQ(size_t(std::ranges::count(log->Text(), '\n')), count) << log->Text();
    }
}

// The player stands at 30, so creature 30 is 0.25 away, 29 is 0.75, 27 is 2.75, and so on
// outwards. The quarter prevents ties: without it 29 and 31 would be equally far. Of twelve
// creatures, 28 has no kit and 31 leaves before its build, so ten are reported.
TEST_F(ViewBuild, ManyCreaturesComeNearestFirstAndOneThatFailsIsNotReported) {
    Get<UnitFactory>().BuildPlayer(Player, {30, 0, 0});
    for (int id = 20; id <= 31; ++id) AppearCreature(id, float(id) + 0.25f, id == 28 ? 999 : 1);
    Leave(31);
    EXPECT_EQ(Built<CreatureViewBuildInfo>(10), (Ids{30, 29, 27, 26, 25, 24, 23, 22, 21, 20}));
    EXPECT_GE(NodesDB().TryQueryNode<CreatureViewNode>(30)->ViewScale->ViewScale.x, 1);
}

TEST_F(ViewBuild, ACreatureThatIsGivenAWeaponDrawsIt) {
    auto& weapon = const_cast<int32_t&>(Data::Master().CreatureInfoTable->Find(1)->WeaponRef);
    const int32_t kept = std::exchange(weapon, 101);
    AppearCreature(20, 1);
    Built<CreatureViewBuildInfo>(1);
    weapon = kept;
    EXPECT_TRUE(NodesDB().TryQueryNode<CreatureViewNode>(20)->View->CreatureView->HasWeapon());
}

// The touch box of a harvest point is there at once, with the size from the appear info, while its
// model and that of the NPC wait until the teleport entity is removed.
TEST_F(ViewBuild, PeopleAndHarvestPointsWaitForTheTeleport) {
    TeleportNode& teleport = Get<TeleportFactory>().Build(1);
    Get<UnitFactory>().BuildNpc(20, {});
    Get<UnitFactory>().BuildHarvest(21, {});
    Raise<UnitAppearSequencer>(EngineId::UnitAppearEngine, NpcAppearInfo{1, 1, 20}, UnitKind::Npc);
    Raise<UnitAppearSequencer>(EngineId::UnitAppearEngine, HarvestAppearInfo{{{0, 1, 0}, {3, 2, 3}}, 1, 21},
                               UnitKind::Harvest);
    LegacyUnit& npc = *NodesDB().TryQueryNode<NpcViewNode>(20)->View->NpcView;
    HarvestViewNode& bush = *NodesDB().TryQueryNode<HarvestViewNode>(21);
    Pass(1);
    EXPECT_EQ(bush.Touchable->Collider->Size(), glm::vec3(3, 2, 3));
    EXPECT_FALSE(npc.GetModelObject() || bush.View->HarvestView->View());

    teleport.RemoveEntity();
    StepUntil([&] { return npc.IsActiveModel() && bush.View->HarvestView->View(); }, 3);
}

TEST_F(ViewBuild, AChargeBringsItsWeaponUnlessItIsCancelledFirst) {
    LegacyUnit& unit = *Appear(Player).CharacterView;
    Built(1);
    const auto charge = [&] {
        Raise<SkillExecuteSequencer>(EngineId::UnitViewActionEngine,
                                     ChargeSkillInfo{.MasterWeaponId = 301, .UnitId = Player},
                                     SkillExecuteCondition::ChangeWeapon);
    };
    const auto cancel = [&] {
        Raise<SkillExecuteSequencer>(EngineId::UnitViewActionEngine, CancelChargeSkillInfo{Player},
                                     SkillExecuteCondition::ChargeCanceled);
    };
    charge();
    StepUntil([&] { return unit.CurrentWeapon()->ID == 301; });
    EXPECT_TRUE(LegacyUnit::TryGetSkill(unit.Skills, 10301));
    // Cancelling works within the call, so the old weapon is checked without a step, whereas the
    // charge had to be waited for.
    cancel();
    EXPECT_EQ(unit.CurrentWeapon()->ID, 101);

    // Lets the first charge give back what it loaded before the operations are counted.
    Step(2);
    const size_t operations = Foundation::AsyncOperation::Count();
    // Both calls come before any frame, so the weapon's load is still under way when it is
    // cancelled. A second later it must neither have been put in the hand nor have left an
    // operation behind.
    charge();
    cancel();
    Pass(1);
    EXPECT_EQ(unit.CurrentWeapon()->ID, 101);
    EXPECT_EQ(Foundation::AsyncOperation::Count(), operations);
}

TEST_F(ViewBuild, AMealShowsItsDishAndAFaceGivesBackWhatItLoaded) {
    LegacyUnit& unit = *Appear(Player).CharacterView;
    Built(1);
    // The handle lives until the end of the test, so its operation is part of both counts and
    // doesn't disturb the comparison.
    const auto meal = Foundation::AssetSystem::LoadAssetAsync<EmotionKit>("emotes/Eat.asset");
    StepUntil([&] { return meal.IsCompleted(); });
    Step(2);
    const size_t operations = Foundation::AsyncOperation::Count();

    unit.PlayEmote(meal.Result(), true);
    auto& food = dynamic_cast<FoodSkill&>(*unit.CurrentSkill());
    // The pictures of dishes come from the server, and there is none here.
    auto& row = const_cast<Data::FoodTable::Food&>(Data::Master().ExcelFoodTable->items[0]);
    // The icon must be changed before the food is set, since setting it by ID is what starts the
    // picture's loading from the row.
    row.Icon = "effects/Dot.png";
    food.SetMasterFoodId(row.ID);
    // Setting the same expression twice must not leave a second load that nobody gives back.
    for (int twice = 0; twice < 2; ++twice) unit.GetFaceAnimator().SetExpression(3);
    // The renderer may still be hidden at this moment, so inactive objects are searched too.
    const SpriteRenderer& dish = *food.Object().GetBelow<SpriteRenderer>(Inactive::Include);
    StepUntil([&] { return dish.sprite && dish.IsActiveAndEnabled(); }, 1);
    StepUntil([&] { return food.IsFinished() && !unit.IsEmoting(); });
    Pass(1);
    EXPECT_EQ(Foundation::AsyncOperation::Count(), operations);
}

TEST_F(ViewBuild, APortraitsCharacterIsReportedBuiltOrFailed) {
    using enum CaptureStudioCharacterViewBuildCondition::Value;
    Get<CaptureStudioUnitViewFactory>().BuildCharacter(20);
    // The empty avatar comes second on the same entity. In the first round before is 0, so
    // BuildComplete is expected; in the second it is 1, so BuildFailed is.
    for (const CharacterAvatarInformation& avatar : {Looks(), CharacterAvatarInformation()}) {
        const size_t before = Heard<CaptureStudioCharacterViewBuildInfo>().size();
        Raise<CaptureStudioCharacterViewBuildSequencer>(EngineId::CaptureStudioViewBuildEngine,
                                                        CaptureStudioCharacterViewBuildInfo{true, avatar, 20},
                                                        BuildView);
        Built<CaptureStudioCharacterViewBuildInfo>(before + 1);
        EXPECT_EQ(Heard<CaptureStudioCharacterViewBuildInfo>().back().Condition,
                  before ? BuildFailed : BuildComplete);
    }
}

TEST_F(ViewBuild, AUnitIsVisibleUntilAQuarterOfTheScreenBeyondItsEdge) {
    Get<CameraFactory>().Build();
    const Camera& camera = *NodesDB().TryGetSingletonNode<CameraNode>()->ThirdPersonCamera->RenderCamera;
    VisibleUnitNode& unit = *Get<UnitFactory>().BuildCreature(20, {});
    Step(2);
    // The places are parts of the screen's width and lie on both sides of the limits, -0.25 and
    // 1.25. One step after each move lets the engine see the new place.
    for (const auto [x, isVisible] : {std::pair(1.2f, true), {1.3f, false}, {-0.2f, true}, {-0.3f, false}}) {
        unit.Transform->Transform().SetWorldPosition(camera.ToWorld({x * float(camera.PixelWidth()), 0}, 10));
        Step();
        EXPECT_EQ(unit.Visible->IsVisible, isVisible) << x;
    }
    // The last place was out of sight, so the time noted must be that of the current frame.
    EXPECT_EQ(unit.Visible->LastInvisibleTime, Clock::GameTime());
}

TEST(UnitInfo, AccessoriesAndEarlierArmorHideWhatTheyCover) {
    using Data::Geosets;
    Data::MasterDataTable master;
    master.RaceInfoTable->items = {{.ID = 1, .Race = Types::Race::Man, .ArmorKitRef = 1}};
    // The kit names armor 1, 2, 3 and 3 for its four slots. The robe covers chest and arms, so the
    // gloves, which cover arms alone, are dropped; the trousers come in for the pants, and the
    // same piece for the boots finds its place taken and isn't added twice.
    master.ArmorKitTable->items = {{1,
                                    {1, 2, 3, 3},
                                    {Types::ArmorSlot::Chest, Types::ArmorSlot::Arms, Types::ArmorSlot::Pants,
                                     Types::ArmorSlot::Boots}}};
    for (const int32_t id : {1, 2, 3}) master.ArmorTable->items.push_back({id, {{.ModelRef = id}}});
    master.ModelInfoTable->items = {{1, Geosets::Body_Chest | Geosets::Body_Arms, "", "robe", ""},
                                    {2, Geosets::Body_Arms, "", "gloves", ""},
                                    {3, Geosets::Body_Pants, "", "trousers", ""},
                                    {4, Geosets::Hair_Front, "", "hat", ""}};
    master.AccessoryInfoTable->items = {{.ID = 1, .Components = {{.Items = {{.ModelRef = 4}}}}}};
    master.HairStyleTable->items = {{.ID = 1, .ShapeRef = 1}};
    master.HairShapeTable->items = {{.ID = 1, .FrontAssetPath = "fringe", .LongAssetPath = "mane"}};
    master.FaceStyleTable->items = {{.ID = 1, .ShapeRef = 1}};
    master.FaceShapeTable->items = {{.ID = 1}};
    master.HairColorTable->items = master.SkinColorTable->items = master.EyeColorTable->items = {{.ID = 1}};
    master.OnLoaded();

    // No row here has ID 77. The lookup must still succeed, with the single accessory that does
    // exist.
    const auto info = AsyncBuilder::FindUnitInfo(
        master, {"", Types::Race::Man, 1, 1, 1, 1, 1, -1, -1, -1, 77, 77, {77, 1}});
    ASSERT_TRUE(info);
    std::string models;
    for (const auto& part : info->Body->Parts) {
        for (const std::string& path : part.ModelPaths) models += path + ' ';
    }
    EXPECT_EQ(models, "robe trousers mane ");
    EXPECT_EQ(info->Accessories.size(), 1u);
}

}

}
