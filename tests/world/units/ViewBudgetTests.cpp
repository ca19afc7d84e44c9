/*
 * Tests which characters get a visible model when more stand around than the player's options
 * allow. Seven are built and five may be shown; party members and those on screen come before the
 * rest. The tests change what the choice depends on, such as visibility, party, teleport or fight,
 * then let time pass and compare the ids shown. Shadows, name displays, emotes, weapons and
 * enchantment effects have to follow the choice.
 */
#include "assets/AssetSystem.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "platform/frame/Clock.h"
#include "tests/world/TestWorld.h"
#include "world/ecs/entities/BattleStatus.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/sequencers/CharacterViewBuildSequencer.h"
#include "world/ecs/sequencers/PartySequencer.h"
#include "world/mediators/battle/EnchantMediator.h"
#include "world/mediators/units/CharacterViewMediator.h"
#include "world/views/EmotionKit.h"
#include "world/views/LegacyUnit.h"
#include "world/views/equipment/LegacyWeapon.h"
#include "world/views/skeleton/ShadowView.h"
#include "world/views/skills/Skill.h"

namespace World {

namespace {

using Ids = std::vector<int64_t>;

constexpr int32_t AttackUpRow = 1;

// Seven others stand around, and the player's options allow five.
class ViewBudget : public WorldTest {
  protected:
    // The option is saved before the world is made, so the first choice already keeps to five. The
    // listener records the build steps for the view, which one test reads.
    ViewBudget() {
        Options().SaveCharacterViewDisplayConfig(1);
        MakeWorld({EngineId::CharacterViewActiveEngine, EngineId::CharacterViewBuildEngine,
                   EngineId::EnchantUpdateEngine, EngineId::EnchantViewEmitEngine,
                   Listener<CharacterViewBuildInfo>(EngineId::UnitViewActionEngine)});
        for (const int64_t id : others) {
            Get<UnitFactory>().BuildCharacter(id, {});
            Raise<CharacterViewBuildSequencer>(EngineId::UnitAppearEngine,
                                               CharacterViewBuildInfo{Looks(101), false, id},
                                               CharacterViewBuildCondition::BuildView);
        }
    }
    ~ViewBudget() override {
        // The options are shared save data, so the level goes back to its default for the tests
        // that follow.
        Options().SaveCharacterViewDisplayConfig(Data::OptionSaveData::DEFAULT_CHARACTER_VIEW_DISPLAY_LEVEL);
    }

    static CharacterAvatarInformation Looks(int32_t weapon) {
        CharacterAvatarInformation looks{.AvatarDigest = std::to_string(weapon), .Race = Types::Race::Woman};
        looks.FaceId = looks.EyeColorId = looks.HairStyleId = looks.HairColorId = looks.SkinColorId =
            AvatarPartId(1);
        looks.MainWeaponId = AvatarPartId(weapon);
        return looks;
    }

    static Data::OptionSaveData& Options() {
        return Need(Data::SaveDataManager::Get().TryGet<Data::OptionSaveData>());
    }
    CharacterViewNode& Unit(int64_t id) const { return Need(NodesDB().TryQueryNode<CharacterViewNode>(id)); }
    bool HasModel(int64_t id) const { return Unit(id).View->CharacterView->GetModelObject(); }

    // Once the next choice has been made and its models have been built.
    Ids Shown() {
        // Gives the next choice time to be made before the models are looked at, or the former
        // five would be taken for the answer.
        Pass(4);
        Ids shown;
        StepUntil([&] {
            // Each try starts from nothing, or ids from earlier frames would add up. The wait ends
            // at five or more, so six can be returned when one of them cannot be hidden yet.
            shown.clear();
            for (const int64_t id : others) {
                const ICharacterViewComponent& view = *Unit(id).View;
                if (view.ViewHandle.HasSucceeded() && view.CharacterView->IsActiveModel())
                    shown.push_back(id);
            }
            return shown.size() >= 5;
        });
        return shown;
    }

    // Those that have a shadow, and room for a name.
    Ids Marked() {
        // Also checks for each unit that shadow and name display agree: one is there exactly when
        // the other is not hidden.
        Step();
        Ids marked;
        for (const int64_t id : others) {
            const bool hasShadow = NodesDB().TryQueryNode<UnitViewNode>(id)->Shadow->ShadowView->IsActive();
            EXPECT_NE(NodesDB().TryQueryNode<HeadUpDisplayDockerNode>(id)->HUDDocker->IsUnitHidden,
                      hasShadow);
            if (hasShadow) marked.push_back(id);
        }
        return marked;
    }

    // Results are gathered in this order, so the expected lists must be ascending too.
    const Ids others{21, 22, 23, 24, 25, 26, 27};
};

TEST_F(ViewBudget, ThePartyAndThoseOnScreenTakeThePlacesOfStrangersWhoKeepTheirModelsForAMinute) {
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 24, 25}));
    EXPECT_FALSE(HasModel(26) || HasModel(27));
    EXPECT_EQ(Marked(), (Ids{21, 22, 23, 24, 25}));
    const auto dance = Foundation::AssetSystem::LoadAssetAsync<EmotionKit>("emotes/Dance.asset");
    StepUntil([&] { return dance.IsCompleted(); });
    LegacyUnit& dancer = *Unit(25).View->CharacterView;
    dancer.PlayEmote(dance.Result(), false);
    // Kept to see the dance's effects stop when 25 is hidden. The reference is used after that,
    // which relies on 25 keeping its model.
    const Skill& notes = Need(dancer.CurrentSkill());

    Get<PartyFactory>().BuildParty(1).Party->MemberIds = {Player, 27};
    Raise<PartySequencer>(EngineId::PartyEngine, PartyEventInfo{1}, PartyCondition::Update);
    // Both leave the screen's favour, but 25 was seen just now and 24 was last seen 61 ago, over
    // the minute. So 25 is hidden with its model kept, and 24 loses it.
    Unit(25).Visible->LastInvisibleTime = Clock::GameTime();
    Unit(24).Visible->LastInvisibleTime = Clock::GameTime() - 61;
    Unit(26).Visible->SetVisible(true);
    // 27 comes in through the party and 26 by being on screen. That leaves three of the five
    // places for strangers, taken by 21, 22 and 23.
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 26, 27}));
    EXPECT_EQ(Marked(), (Ids{21, 22, 23, 26, 27}));
    EXPECT_FALSE(notes.IsActive());
    EXPECT_TRUE(HasModel(25));
    EXPECT_FALSE(HasModel(24));

    // Nothing is chosen during a teleport, but at its end.
    TeleportNode& teleport = Get<TeleportFactory>().Build(1);
    // Forgets the earlier steps, so that the list below holds those from the teleport on.
    Heard<CharacterViewBuildInfo>().clear();
    Unit(24).Visible->SetVisible(true);
    Unit(25).Visible->SetVisible(true);
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 26, 27}));
    teleport.RemoveEntity();
    // The party's 27 and the visible 24, 25 and 26 take four places, and one is left for 21.
    EXPECT_EQ(Shown(), (Ids{21, 24, 25, 26, 27}));
    Ids shownAgain;
    for (const auto& step : Heard<CharacterViewBuildInfo>()) {
        if (step.Condition == CharacterViewBuildCondition::ViewActivate)
            shownAgain.push_back(step.Payload.UnitId);
    }
    // Only 25 still had a model to activate again. 24 is shown as well, but had to be built anew.
    EXPECT_EQ(shownAgain, Ids{25});
}

TEST_F(ViewBudget, OneWhoCannotBeHiddenYetKeepsNobodyElseWaiting) {
    Shown();
    auto& results = NodesDB().TryQueryNode<SkillExecutableNode>(25)->SkillExecute->ReserveSkillHitResults;
    // A hit result still waiting on 25 keeps it from being hidden until the list is cleared.
    results.emplace_back();
    Unit(26).Visible->SetVisible(true);
    // 26 takes the place of 25, who cannot leave yet, so six are shown for now. The next choice
    // goes on in the same way: 27 replaces 24 while 25 still stays.
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 24, 25, 26}));
    Unit(27).Visible->SetVisible(true);
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 25, 26, 27}));
    results.clear();
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 26, 27}));
}

TEST_F(ViewBudget, OneWhoIsHiddenChangesHisWeaponsUnseen) {
    Shown();
    Unit(26).Visible->SetVisible(true);
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 24, 26}));
    // Two changes in a row reach 25 while it is hidden. Neither may bring the model into view, and
    // the last one, 201, is what it carries when it is shown again.
    for (const int32_t weapon : {102, 201}) {
        Get<CharacterViewMediator>().NotifyCharacterAvatarUpdate.Raise(25, Looks(weapon));
        Pass(1);
        EXPECT_FALSE(Unit(25).View->CharacterView->IsActiveModel()) << weapon;
    }
    Unit(25).Visible->SetVisible(true);
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 25, 26}));
    EXPECT_EQ(Unit(25).View->CharacterView->MainWeapon()->ID, 201);
}

TEST_F(ViewBudget, TheEffectsOfEnchantmentsComeAndGoWithTheBody) {
    const auto glows = [&](int64_t id) { return Unit(id).View->CharacterView->HasEnchant(); };
    // Both get the same enchantment, but 26 has no model yet, so its effect has to wait for the
    // body.
    for (const int64_t id : {25, 26}) {
        Get<BattleStatusFactory>().BuildBattleStatusDeath(id);
        Get<EnchantMediator>().NotifyAppearEnchant.Raise(id, {{id, AttackUpRow, ServerNow() + 60'000}});
    }
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 24, 25}));
    EXPECT_TRUE(glows(25) && !glows(26));

    // In a fight only comrades are shown in spite of their number.
    Get<SkirmishFactory>().BuildSkirmish(1).Skirmish->Setup(50);
    ICombatStatusComponent& combat = *Get<BattleStatusFactory>().BuildBattleStatusCombat(Player).Combat;
    combat.SkirmishId = 1;
    combat.SetInCombat(true);
    Unit(26).Visible->SetVisible(true);
    // The player now fights, but none of the seven is in that fight, so five remains the limit and
    // 26 takes the place of 25.
    EXPECT_EQ(Shown(), (Ids{21, 22, 23, 24, 26}));
    Pass(0.5);
    // 26 was enchanted long before it had a body, and the effect has to be given to it now. 25
    // still has the enchantment, but shows nothing while hidden.
    EXPECT_TRUE(glows(26) && !glows(25));
}

}

}
