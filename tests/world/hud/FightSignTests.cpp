/*
 * Checks the signs shown over units in and around a fight: skill and chat balloons, calls for
 * help, free places, anima, hit warnings, experience and collection rises. Each test enters a
 * world with the engines it needs, then raises payloads through sequencers or skirmish updates
 * through the mediator, lets time pass, and reads the texts and views below the unit's docker.
 * Timings are checked from both sides, just before and just after a sign should change. Enter has
 * to come first, since it builds the units and dockers that all the helpers look up.
 */
#include "data/masterdata/Creatures.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Rectangle.h"
#include "tests/world/TestWorld.h"
#include "ui/widgets/UIPreloadResources.h"
#include "world/ecs/components/TeleportInformation.h"
#include "world/ecs/entities/FieldState.h"
#include "world/ecs/entities/HeadUpDisplayDocker.h"
#include "world/ecs/entities/UnitFactory.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/ecs/entities/holdings/JobHoldings.h"
#include "world/ecs/sequencers/CollectionStatusUpSequencer.h"
#include "world/ecs/sequencers/DropSequencer.h"
#include "world/ecs/sequencers/JobChangeSequencer.h"
#include "world/ecs/sequencers/SkillExecuteSequencer.h"
#include "world/ecs/sequencers/SkirmishSequencer.h"
#include "world/ecs/sequencers/StatusUpdateSequencer.h"
#include "world/ecs/sequencers/TalkSequencer.h"
#include "world/ecs/sequencers/UnitAppearSequencer.h"
#include "world/ecs/sequencers/UnitDeadSequencer.h"
#include "world/hud/balloons/BalloonViews.h"
#include "world/hud/battle/BattleMarks.h"
#include "world/hud/growth/GrowthViews.h"
#include "world/hud/overhead/UnitStanding.h"
#include "world/mediators/battle/SkirmishMediator.h"

namespace World {

namespace {

using enum EngineId;
using Texts = std::vector<std::string>;

TEST(FightSignRules, WhoseSkillsAreNamedWhileThePlayerFights) {
    using enum MemberLimit;
    // The second and third rows differ only in the limit: a character fighting elsewhere is named
    // when the player's skirmish is Open and not when it is Limited. The fourth shows that Open
    // does not do the same for a creature.
    const struct {
        UnitKind::Value Kind;
        bool IsInCombat, IsBeside;
        MemberLimit Limit;
        bool IsNamed;
    } cases[] = {
        {UnitKind::Creature, true, true, Limited, true},
        {UnitKind::Character, true, false, Limited, false},
        {UnitKind::Character, true, false, Open, true},
        {UnitKind::Creature, true, false, Open, false},
        {UnitKind::Character, false, false, Open, false},
        {UnitKind::Creature, false, false, NoSkirmish, true},
    };
    for (const auto& each : cases) {
        // The player is in combat in every row, so the table says nothing about a player who is
        // not. A failure prints the row's index, taken from the distance between pointers.
        EXPECT_EQ(CheckShowSkillBalloonCondition({.Kind = each.Kind,
                                                  .IsInCombat = each.IsInCombat,
                                                  .IsPlayerInCombat = true,
                                                  .HasPlayerSkirmishId = each.IsBeside,
                                                  .PlayerSkirmish = each.Limit}),
                  each.IsNamed)
            << &each - cases;
    }
}

class FightSigns : public WorldTest {
  protected:
    // The creatures have the highest ids, and Enter relies on that: it assigns the sides by
    // comparing with Slime. A new unit on the player's side needs an id below 20.
    static constexpr int64_t Friend = 8, Slime = 20, Wolf = 21, Skirmish = 50;

    void Enter(std::vector<Member> engines) {
        engines.insert(engines.end(), {SkirmishEngine, BattleStatusUpdateEngine});
        MakeWorld(engines);
        Get<UnitFactory>().BuildPlayer(Player, {0, 0, 0});
        Get<UnitFactory>().BuildCharacter(Friend, {1, 0, 0});
        // Kind 1 becomes the Slime at x -2 and kind 2 the Wolf at x 2, on either side of the
        // player at 0. Tests depend on these positions for the side of a warning, and on the
        // second kind being the stronger.
        for (const int32_t kind : {1, 2}) {
            const int64_t id = kind == 1 ? Slime : Wolf;
            Get<UnitFactory>().BuildCreature(id, {kind == 1 ? -2 : 2, 0, 0});
            Of<CreatureInformationNode>(id).Information->CreatureMasterData =
                Data::Master().CreatureTable->Find(kind);
        }
        for (const int64_t id : {Player, Friend, Slime, Wolf}) {
            Get<BattleStatusFactory>().BuildBattleStatusCombat(id);
            Of<VisibleUnitNode>(id).Visible->SetVisible(true);
            // The comparison gives group 0 to Player and Friend and group 1 to both creatures,
            // which makes them opponents.
            Of<TouchableUnitNode>(id).Group->GroupId = id >= Slime;
            Of<HeadUpDisplayDockerNode>(id).HUDDocker->HeadUpDisplayStyleId = 1;
        }
    }

    // Finds the first skill whose type prints as the given name and which heals or not, as asked.
    // The table must hold such a skill, because the result is dereferenced without a check.
    static const Data::SkillTable::Skill& SkillOf(std::string_view type, bool heals = false) {
        return *std::ranges::find_if(Data::Master().SkillTable->items, [&](const auto& skill) {
            return Format("{0}", skill.Type) == type &&
                   (skill.Category == Types::SkillCategory::Healing) == heals;
        });
    }

    template <class N>
    N& Of(int64_t id) {
        return Need(NodesDB().TryQueryNode<N>(id));
    }
    SceneObject& DockerOf(int64_t id) { return Of<HeadUpDisplayDockerNode>(id).HUDDocker->Canvas->Object(); }
    template <class V>
    V* Over(int64_t id) {
        return DockerOf(id).GetBelow<V>();
    }
    Texts TextsOver(int64_t id) {
        Texts texts;
        for (const TextElement* text : DockerOf(id).GetAllBelow<TextElement>()) {
            // A text whose object is about to be destroyed can still be found below the docker, so
            // it is left out. Transparency is not looked at: a text in a group with alpha 0 still
            // counts.
            if (text->IsActiveAndEnabled() && !text->Object().IsDying()) texts.push_back(text->Text());
        }
        return texts;
    }

    void Fight(Types::GmclSkirmishInfo info) {
        // The id is the same every time, so successive calls change one skirmish and do not open
        // new ones.
        info.SkirmishId = Skirmish;
        Get<SkirmishMediator>().NotifySkirmishUpdate.Raise(info);
        Step();
    }
    void FightOf(std::vector<int64_t> members) {
        Types::GmclSkirmishInfo info;
        // The list replaces the former members, so leaving someone out is how a test takes them
        // out of the fight.
        info.CharacterIds = std::move(members);
        Fight(info);
    }
};

TEST_F(FightSigns, BalloonsNameSkillsAndQuoteTheChatUntilTheyFade) {
    Enter({HeadUpDisplaySkillBalloonEngine, HeadUpDisplayChatBalloonEngine});
    const auto& fatal = SkillOf("Fatal");
    const auto start = [&](int64_t unit, int32_t skill) {
        Raise<SkillExecuteSequencer>(
            UnitViewActionEngine,
            SkillActionStartedInfo{.MasterSkillId = skill, .SkillLevel = 3, .UnitId = unit},
            SkillExecuteCondition::SkillActionStarted);
    };
    start(Player, SkillOf("Normal").ID);
    EXPECT_EQ(TextsOver(Player), Texts{});
    start(Player, fatal.ID);
    start(Slime, fatal.ID);
    // Both units started the skill at level 3, but only the player's balloon tells the level.
    EXPECT_EQ(TextsOver(Player).at(0), fatal.Name + " Lv.3");
    EXPECT_EQ(TextsOver(Slime).at(0), fatal.Name);
    Pass(1.5);
    start(Player, fatal.ID);
    // The Slime's balloon is now 3 seconds old and gone. The player's was started again halfway
    // and is only 1.5 seconds old, so it still stands, and there is one and not two.
    Pass(1.5);
    EXPECT_EQ(DockerOf(Player).GetAllBelow<BalloonView>().size(), 1u) << "the same one began anew";
    EXPECT_FALSE(Over<BalloonView>(Slime));
    Pass(1);
    EXPECT_FALSE(Over<BalloonView>(Player));

    const auto say = [&](int64_t who, std::string text) {
        Raise<TalkSequencer>(TalkAgencyEngine, ChatSubstance{.Type = ChatSubstanceType::Message,
                                                             .CharacterId = who,
                                                             .Message = {std::move(text)}});
    };
    say(Player, "");
    say(999, "遠くから");
    // The low 32 bits of this id are 1, so a lookup that cut it to 32 bits would take it for stamp
    // 1 and show a balloon.
    Raise<TalkSequencer>(TalkAgencyEngine, ChatSubstance{.Type = ChatSubstanceType::Stamp,
                                                         .CharacterId = Player,
                                                         .Stamp = {.stamp_id = 1ll << 32 | 1}});
    // The line break is dropped, which leaves 13 characters with the tag counted as plain text.
    // The first 12 are kept and dots follow.
    say(Friend, "<b>あいう\r\nえおかきくけこ");
    EXPECT_FALSE(Over<BalloonView>(Player)) << "neither an empty text nor a stamp that there is not";
    EXPECT_EQ(TextsOver(Friend), Texts{"<b>あいうえおかきくけ..."});
    // What players write must appear as written, so the tag is shown and not applied.
    EXPECT_FALSE(Over<TextElement>(Friend)->HasMarkup());
    Pass(5);
    EXPECT_TRUE(Over<BalloonView>(Friend));
    Pass(0.5);
    EXPECT_FALSE(Over<BalloonView>(Friend));
}

TEST_F(FightSigns, AFightThatLastsCallsForHelpAndThanksForIt) {
    Enter({HeadUpDisplayBattleRecruitEngine});
    const Texts call{"いっしょに戦おう！"}, none;
    // The player is not in this fight, which is what makes a call for help sensible. It comes
    // between 5.5 and 6.5 seconds after the fight began.
    FightOf({Friend, Slime});
    Pass(5.5);
    EXPECT_EQ(TextsOver(Slime), none);
    Pass(1);
    EXPECT_EQ(TextsOver(Slime), call);
    // There is one call per fight. It moves to the Wolf at once, without a new wait.
    FightOf({Friend, Slime, Wolf});
    EXPECT_EQ(TextsOver(Slime), none);
    EXPECT_EQ(TextsOver(Wolf), call) << "the stronger one";

    FightOf({Friend, Slime, Wolf, Player});
    EXPECT_EQ(TextsOver(Wolf), none);
    EXPECT_EQ(TextsOver(Friend), Texts{"ありがとう！"});
    Pass(2.5);
    EXPECT_EQ(TextsOver(Friend), none);

    // When the player leaves, the wait starts from zero: 5.5 seconds are again too short and 6.5
    // are enough.
    FightOf({Friend, Slime, Wolf});
    Pass(5.5);
    EXPECT_EQ(TextsOver(Wolf), none);
    Pass(1);
    EXPECT_EQ(TextsOver(Wolf), call);
    Raise<UnitDeadSequencer>(BattleStatusUpdateEngine, UnitDeadInfo{.UnitId = Wolf}, UnitKind::Creature);
    EXPECT_EQ(TextsOver(Wolf), none);
}

TEST_F(FightSigns, PlacesAreCountedAsThePlayerSeesThem) {
    Enter({HeadUpDisplaySkirmishCapacityEngine});
    Raise<UnitAppearSequencer>(UnitAppearEngine, CreatureAppearInfo{.MaxCapacity = 4, .UnitId = Wolf},
                               UnitKind::Creature);
    EXPECT_EQ(TextsOver(Wolf), Texts{"0/4"});
    const struct {
        int32_t Members;
        std::vector<int64_t> Reserved;
        Texts Shown;
    } cases[] = {{2, {99}, {"3/4"}}, {2, {Player}, {"2/4"}}, {4, {99}, {}}, {4, {}, {"4/4"}}};
    for (const auto& each : cases) {
        Types::GmclSkirmishInfo info;
        info.OwnerUnitId = Wolf;
        info.Capacity = 4;
        info.CurrentMemberCount = each.Members;
        info.ReserveCharacterIds = each.Reserved;
        Fight(info);
        EXPECT_EQ(TextsOver(Wolf), each.Shown);
    }
    Get<SkirmishMediator>().NotifySkirmishDelete.Raise({Skirmish});
    EXPECT_EQ(TextsOver(Wolf), Texts{});
}

TEST_F(FightSigns, WhileThePlayerFightsOnlyItsEnemiesShowTheirAnima) {
    Enter({HeadUpDisplayAnimaGaugeEngine});
    for (const int64_t id : {Slime, Wolf}) {
        IAnimaComponent& anima = *Get<BattleStatusFactory>().BuildBattleStatusAnima(id).Anima;
        // Having the component is not enough for a gauge. It appears with the first update that
        // brings an anima.
        EXPECT_FALSE(Over<AnimaGaugeView>(id));
        anima.UpdateAnimas({{Types::Element::Wind, 2}});
        EXPECT_EQ(Need(Over<AnimaGaugeView>(id)).Element(), Types::Element::Wind);
    }
    FightOf({Player, Wolf});
    EXPECT_FALSE(Over<AnimaGaugeView>(Slime));
    EXPECT_TRUE(Over<AnimaGaugeView>(Wolf));
    // The Slime's gauge returns without another update, so its anima must be kept while the gauge
    // is hidden.
    FightOf({Wolf});
    EXPECT_TRUE(Over<AnimaGaugeView>(Slime));
}

TEST_F(FightSigns, AFatalSkillWarnsThoseItWillHit) {
    Enter({HeadUpDisplayHitNoticeEngine});
    const auto charge = [&](int64_t caster, std::vector<int64_t> hit, const auto& skill) {
        Raise<SkillExecuteSequencer>(
            SkillExecuteEngine,
            ChargeSkillInfo{.HitTargetIds = hit, .MasterSkillId = skill.ID, .UnitId = caster},
            SkillExecuteCondition::ChargeSkillStart);
    };
    // Its side, or 0.
    const auto warned = [&](int64_t id) {
        const auto* const notice = Over<HeadUpDisplayHitNoticeView>(id);
        return notice ? notice->Object().LocalScale().x : 0;
    };
    // Three charges that must not warn: a skill that is not fatal, a fatal one that heals, and a
    // fatal one from the player's own side.
    charge(Wolf, {Player}, SkillOf("Normal"));
    charge(Wolf, {Player}, SkillOf("Fatal", true));
    charge(Friend, {Player}, SkillOf("Fatal"));
    EXPECT_EQ(warned(Player), 0);
    // The second round shows that a warning can appear again after the first has gone.
    for (int round = 0; round < 2; ++round) {
        charge(Wolf, {Player}, SkillOf("Fatal"));
        charge(Player, {Slime, Wolf, Friend}, SkillOf("Fatal"));
        Pass(0.5);
        // The sign matches the direction from caster to target along x: from Wolf at 2 to Player
        // at 0 it is -1, from Player to Wolf it is 1. Friend is on the caster's side and gets
        // none.
        EXPECT_EQ((std::vector{warned(Player), warned(Slime), warned(Wolf), warned(Friend)}),
                  (std::vector<float>{-1, -1, 1, 0}));
        Pass(1);
        // Both values would be -1 if the notices were still there, so they cannot cancel out.
        // Adding the Wolf's 1 could hide a failure.
        EXPECT_EQ(warned(Player) + warned(Slime), 0);
    }
}

TEST_F(FightSigns, ExperienceRunsThroughLevelsAndOthersLevelsAreCelebrated) {
    Enter({HeadUpDisplayExpGaugeEngine, HeadUpDisplayLevelUpEffectEngine,
           Listener<CharacterJobLevelUpInfo>(JobLevelUpNotificationEngine)});
    const auto gain = [&](int64_t amount) {
        Raise<DropSequencer>(DropEngine, GmclDropExperience{.Amount = amount}, DropCondition::DropExp);
    };
    // The player has no job yet. This gain must do no harm and must not be credited later, as the
    // fill below confirms.
    gain(1000);
    IJobComponent& jobs = *Get<JobFactory>().Build(Player).Jobs;
    jobs.AddOrUpdateJob({.MasterJobId = 2, .Level = 1, .ExperiencePoint = 1});
    jobs.SetCurrentJob(2);
    Raise<JobChangeSequencer>(JobUpdateEngine, JobChangeInfo{.UnitId = Player});
    SceneObject& gauge = Over<HeadUpDisplayExpGaugeView>(Player)->Object();
    const CanvasGroup& group = *gauge.Get<CanvasGroup>();
    const Image& bar = *gauge.GetAllBelow<Image>().back();
    EXPECT_EQ(group.Alpha(), 0);

    const auto& levels = Data::Master().JobTable->Find(2)->jobLevelInformation;
    // Starting with 1 point at level 1, this gain reaches level 2 with 1 left over. The next one
    // covers level 2 and adds 4, which gives level 3 with 5 left, hence the 5 in the fill.
    gain(levels[1].RequiredExperiencePoint);
    gain(levels[2].RequiredExperiencePoint + 4);
    Step(30);
    const auto& heard = Heard<CharacterJobLevelUpInfo>();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard.back().Payload.ToLevel, 3);
    EXPECT_FLOAT_EQ(bar.Fill(), 5.0f / float(levels[3].RequiredExperiencePoint));
    EXPECT_EQ(group.Alpha(), 1);
    Pass(3.5);
    EXPECT_EQ(group.Alpha(), 0);
    // Far more than all levels need, yet only half the maximum, so adding it to the points already
    // held does not overflow. The level stops at the last entry and the bar stays full.
    gain(INT64_MAX / 2);
    Step(100);
    EXPECT_EQ(heard.back().Payload.ToLevel, std::ssize(levels) - 1);
    EXPECT_EQ(bar.Fill(), 1);

    // Friend is raised twice and must still show a single text. The player's own level is not
    // celebrated this way: the only text over it is the label of the faded gauge.
    for (const int64_t id : {Player, Friend, Friend})
        Raise<StatusUpdateSequencer>(UnitInformationUpdateEngine, CharacterJobLevelUpInfo{.UnitId = id},
                                     CharacterStatusUpdateCondition::CharacterLevelUp);
    Pass(1);
    EXPECT_EQ(TextsOver(Player), Texts{"経験値"});
    EXPECT_EQ(TextsOver(Friend), Texts{"レベルアップ！"});
    Pass(1.5);
    EXPECT_FALSE(Over<HeadUpDisplayLevelUpEffectView>(Friend));
    EXPECT_FALSE(Over<ParticleSystem>(Friend));
}

TEST_F(FightSigns, ALevelThatIsReachedOnTheWayToAnotherAreaIsToldThere) {
    Enter({HeadUpDisplayExpGaugeEngine, Listener<CharacterJobLevelUpInfo>(JobLevelUpNotificationEngine)});
    IJobComponent& jobs = *Get<JobFactory>().Build(Player).Jobs;
    jobs.AddOrUpdateJob({.MasterJobId = 2, .Level = 1});
    jobs.SetCurrentJob(2);
    Raise<JobChangeSequencer>(JobUpdateEngine, JobChangeInfo{.UnitId = Player});
    // Without its docker the player has nowhere to show anything, so the level set next cannot be
    // told yet. Building the player again brings the docker back, and the rise is then told once,
    // from 1 to 3.
    Of<HeadUpDisplayDockerNode>(Player).RemoveEntity();
    jobs.AddOrUpdateJob({.MasterJobId = 2, .Level = 3});
    Get<UnitFactory>().BuildPlayer(Player, {0, 0, 0});
    const auto& heard = Heard<CharacterJobLevelUpInfo>();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].Payload.FromLevel, 1);
    EXPECT_EQ(heard[0].Payload.ToLevel, 3);
}

TEST_F(FightSigns, RisesOfTheCollectionAreToldTogetherWhenTheItemArrives) {
    Enter({HeadUpDisplayStatusUpNotifyEngine, HeadUpDisplaySkillBalloonEngine});
    Tovanel::UI::UIPreloadResources::Initialize();
    // The preloaded resources have to be ready before the first notice is raised.
    StepUntil(&Tovanel::UI::UIPreloadResources::IsLoaded);
    CollectionStatusUpInfo hp{.UnitId = Player}, critical = hp;
    // Hp and Critical rise by 1, while Attack starts higher than it ends and is no rise. That is
    // why two lines are expected and not three.
    hp.After.Hp = critical.After.Critical = critical.Before.Attack = 1;
    Raise<CollectionStatusUpSequencer>(JobUpdateEngine, hp);
    Raise<CollectionStatusUpSequencer>(JobUpdateEngine, critical);
    const CanvasGroup& group =
        *Over<HeadUpDisplayStatusUpNotificationView>(Player)->Object().Get<CanvasGroup>();
    // In the first round the treasure's arrival releases the waiting notice. In the second nothing
    // new is waiting, so the same event leaves the group transparent, although its three texts
    // still exist.
    for (const float alpha : {1, 0}) {
        Pass(5);
        EXPECT_EQ(group.Alpha(), 0);
        Raise<DropSequencer>(DropEngine, ConsumeDropItemCompleteEvent{}, DropCondition::DropTreasure);
        Pass(1);
        EXPECT_EQ(group.Alpha(), alpha);
        EXPECT_EQ(TextsOver(Player).size(), 3u) << "the reason and two lines";
    }

    Raise<CollectionStatusUpSequencer>(JobUpdateEngine, hp);
    Raise<DropSequencer>(DropEngine, ConsumeDropItemCompleteEvent{}, DropCondition::DropTreasure);
    // A skill's name interrupts the notice in both rounds. After the first it comes back, having
    // been visible only about a second. After the second it has been shown long enough and stays
    // away.
    for (const float after : {1, 0}) {
        Pass(1);
        EXPECT_EQ(group.Alpha(), 1);
        Raise<SkillExecuteSequencer>(
            UnitViewActionEngine,
            SkillActionStartedInfo{.MasterSkillId = SkillOf("Fatal").ID, .UnitId = Player},
            SkillExecuteCondition::SkillActionStarted);
        Pass(1);
        EXPECT_EQ(group.Alpha(), 0) << "in the place of a skill's name";
        Pass(2.5);
        EXPECT_EQ(group.Alpha(), after) << "again, until it can have been read";
    }
}

}

}
