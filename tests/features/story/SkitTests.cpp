/*
 * Plays story scenes through the skit player and checks typing, dimming, skipping, failures and
 * the clean-up at the end. Play loads a scene and starts its routine; the narrative pauses at each
 * line, and a tap or Resume carries it on. The tests watch the routine's handle for its end and
 * the player, the bubble and the camera for what is left behind. Master data and managers are
 * shared, so what a test changes there has to be put back.
 */
#include "app/session/SkitStatus.h"
#include "data/masterdata/Areas.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/story/NarrativeManager.h"
#include "features/story/SkitPlayer.h"
#include "features/story/Stage.h"
#include "features/story/StoryClips.h"
#include "platform/animation/ParticleSystem.h"
#include "platform/scene/Search.h"
#include "platform/scene/Template.h"
#include "platform/system/Resources.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/overlays/TouchBlocker.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;

class Skits : public UiTest {
  protected:
    // Load's result is passed over on purpose of the failure tests, which go on to play anyway.
    // begun counts how often a scene really began and is not reset between calls in one test.
    void Play(int32_t id) {
        player.Load(id);
        playing = player.Start(player.Play([this] { ++begun; }));
    }
    // The pause starts with the line, not with its last letter: the text may still be typing when
    // this returns.
    static void WaitForLine() {
        WaitUntil([] { return NarrativeManager::Get()->IsPaused(); }, "a line");
    }
    // Reads red alone as the measure: 1 for who speaks, 0.3 for who listens.
    static float BrightnessOf(const char* actor) {
        return FindByName(actor)->Get<Actor>()->faceRenderer->color.r;
    }
    // What has been typed so far, not the whole line. There has to be a bubble in the scene.
    static const std::string& Words() { return Find<TextBubble>()->Object().GetBelow<TextElement>()->Text(); }

    SkitPlayer& player = *Instantiate(Resources::Load<SkitPlayer>("ui/SkitPlayer"));
    RoutineHandle playing;
    int begun = 0;
};

TEST_F(Skits, LinesAreTypedAndWaitForATapWhileThoseWhoListenAreDimmed) {
    Play(2);
    WaitForLine();
    Wait(0.3);
    const std::string first = "おや、新しい顔だね。ようこそ、冒険者ギルドへ。";
    EXPECT_TRUE(Words().starts_with("おや") && Words() != first) << Words();
    EXPECT_EQ(BrightnessOf("Olga"), 1);
    EXPECT_FLOAT_EQ(BrightnessOf("Polka"), 0.3f);
    EXPECT_FALSE(Shows("More"));
    // The first tap only completes the line, and "More" appears; it takes the second to go on.
    Tap("HitRect");
    Wait(1);
    EXPECT_EQ(Words(), first);
    EXPECT_TRUE(Shows("More"));

    Tap("HitRect");
    WaitFor("あたしはオルガ。ここの世話役さ。");
    // Late by a moment, a tap still completes the line.
    Tap("HitRect");
    Wait(0.1);
    EXPECT_EQ(Words(), "あたしはオルガ。ここの世話役さ。");
    Tap("HitRect");
    WaitForLine();
    Wait(0.3);
    EXPECT_FLOAT_EQ(BrightnessOf("Olga"), 0.3f);
    EXPECT_EQ(BrightnessOf("Polka"), 1);

    EXPECT_TRUE(App::SkitStatus::IsPlaying());
    Tap("スキップ");
    Wait(0.1);
    // Skipping ends the routine and the status and lights up the dimmed Olga. The button itself
    // goes only with Stop, after which touches stay blocked for a moment.
    EXPECT_FALSE(playing.Running() || App::SkitStatus::IsPlaying());
    EXPECT_EQ(BrightnessOf("Olga"), 1);
    EXPECT_EQ(begun, 1);
    player.Stop();
    EXPECT_FALSE(Shows("スキップ"));
    EXPECT_TRUE(TouchBlocker::IsBlocking());
    WaitUntil([] { return !TouchBlocker::IsBlocking(); }, "the hands to rest");
}

TEST_F(Skits, EverySkitHasItsTextsAndComesToItsEnd) {
    for (const auto& row : Data::Master().NarrativeTable->items) {
        Play(row.ID);
        int lines = 0;
        // The condition does the work: at each pause it resumes the narrative and looks at the
        // words, until the routine has ended.
        WaitUntil(
            [&] {
                if (NarrativeManager::Get()->IsPaused()) {
                    NarrativeManager::Get()->Resume(*Find<Narrative>());
                    Wait(0.02);
                    // A text that was not found would show its own number. For skit 2 the first
                    // line must not read "2001", the second not "2002".
                    EXPECT_NE(Words(), std::to_string(row.ID * 1000 + ++lines));
                }
                return !playing.Running();
            },
            row.StageTemplatePath);
        EXPECT_GE(lines, 5) << row.StageTemplatePath;
        player.Stop();
        EXPECT_EQ(NarrativeCamera::Get()->Object().LocalPosition(), glm::vec3(0, 0, -100));
    }
}

TEST_F(Skits, NothingHangsWhereASkitIsMissingOrGivenUp) {
    // A failed load still leaves the player playing; running the routine to its end is what clears
    // that.
    EXPECT_FALSE(player.Load(999));
    EXPECT_TRUE(player.IsPlaying());
    Finish(player.Play());
    EXPECT_FALSE(player.IsPlaying());

    // A reference into the shared table, so each assignment changes the row itself. The right path
    // is copied first and put back below, or later tests would load the wrong one.
    auto& path = const_cast<std::string&>(Data::Master().NarrativeTable->Find(1)->StageTemplatePath);
    const std::string right = path;
    for (const char* wrong : {"skits/Lost", "skits/parts/Olga"}) {
        path = wrong;
        Play(1);
        WaitUntil([&] { return !playing.Running(); }, wrong);
        // begun is still 0, so neither path got as far as starting a scene.
        EXPECT_FALSE(player.IsPlaying() || begun);
    }
    path = right;

    player.Load(3);
    player.Stop();
    EXPECT_FALSE(player.IsPlaying());
    Finish(player.Play());

    Play(3);
    WaitForLine();
    // Here only the routine is stopped, not the player, and the status and the skip button have to
    // go all the same.
    playing.Stop();
    Wait(0.1);
    EXPECT_FALSE(player.IsPlaying() || Shows("スキップ"));

    Play(3);
    WaitForLine();
    Back();
    Wait(0.1);
    EXPECT_FALSE(playing.Running());
}

// Each clip lasts 1. The first look is at 0.25, the second at 1.25, when all of them are over and
// their objects must be as before, although the timeline holds at its end.
TEST_F(Skits, WhatAClipDoesToTheStageEndsWithIt) {
    SceneObject& stage = Show(R"({
        "TimelinePlayer": {"end": "Hold"}, "Narrative": {},
        "OnomatopoeiaBehaviour": {"duration": 1, "onomatopoeia": "#Bang", "Position": [5, 0, 0]},
        "ParticleSystemBehaviour": {"duration": 1, "particleSystem": "#Dust"},
        "CameraShakePlayable": {"duration": 1, "args": {"Direction": "Up", "Amplitude": 10, "Speed": 1}},
        "AnimationPlayable": {"duration": 1, "targetObject": "#Thing", "args": {"Mask": "Position", "Offset": [8, 0, 0], "RestorePosition": true}},
        "children": [
            {"name": "Bang", "active": false, "Onomatopoeia": {}},
            {"name": "Dust", "active": false, "ParticleSystem": {}},
            {"name": "Thing"}
        ]})");
    SceneObject &bang = *stage.ChildByName("Bang"), &dust = *stage.ChildByName("Dust"),
                &thing = *stage.ChildByName("Thing");
    const SceneObject& camera = NarrativeCamera::Get()->Object();
    const float start = thing.LocalPosition().x;
    EXPECT_TRUE(NarrativeManager::Get()->Play(*stage.Get<Narrative>()));
    // A narrative that is already running refuses a second start.
    EXPECT_FALSE(NarrativeManager::Get()->Play(*stage.Get<Narrative>()));
    Wait(0.25);
    EXPECT_TRUE(bang.IsActive() && !dust.Get<ParticleSystem>()->Particles().empty());
    // A quarter of the way through one swing of amplitude 10 is its peak, so y is about 10. The
    // thing has gone a quarter of its offset, 8 * 0.25 = 2.
    EXPECT_NEAR(camera.LocalPosition().y, 10, 0.2);
    EXPECT_NEAR(thing.LocalPosition().x, start + 2, 0.3);
    Wait(1);
    EXPECT_TRUE(stage.Get<Narrative>()->IsStopped());
    EXPECT_FALSE(bang.IsActive() || dust.IsActive());
    EXPECT_EQ(camera.LocalPosition().y, 0);
    EXPECT_FLOAT_EQ(thing.LocalPosition().x, start);
}

// Only a closed pair is taken off: in "}{a}と{b" the pair around a goes, while the stray "}" and
// the open "{" stay.
TEST(SkitText, VariablesLoseTheirBraces) {
    EXPECT_EQ(ReplaceVariables("{a}と{b}と"), "aとbと");
    EXPECT_EQ(ReplaceVariables("}{a}と{b"), "}aと{b");
}

}

}
