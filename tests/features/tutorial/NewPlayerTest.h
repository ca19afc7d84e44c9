/*
 * Plays the beginning of the game through its real screens, by finding captions, tapping and
 * typing, while the test servers hold the player's record and can be told to win, lose or fail.
 * The small steps build on See, which waits for a caption, and the long ones, such as
 * ReachTheFirstLesson and GoOnToTheSecondQuest, chain them in the order the screens come. Each of
 * them expects the screen at which the one before it ends.
 */
#pragma once

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "platform/core/Log.h"
#include "platform/ui/Sight.h"
#include "platform/window/Input.h"
#include "server/belongings/Character.h"
#include "tests/features/rewards/Reveal.h"
#include "tests/whole/Tour.h"
#include "tests/world/player/PlayerTest.h"

namespace World {

// Somebody who has never played: he does what the screen tells him, and nothing else.
class NewPlayerTest : public PlayerTest {
  protected:
    NewPlayerTest() {
        servers->SkipsTutorial = false;
        WatchTheLog();
    }
    // The sink captures this, so it must be gone before the fixture is.
    ~NewPlayerTest() override { Log::RemoveSink(_sink); }

    // What the servers hold, not what the game believes.
    const Server::Character& Kept() const { return servers->Stage.Of(Player()); }

    void See(const char* what, double seconds = 30) {
        HurryUntil([&] { return Fingers::Shows(what); }, what, seconds);
    }
    void Press(const char* what) {
        See(what);
        Fingers::Tap(what);
    }

    // Taps where the hand with this caption points.
    void Follow(const char* caption) {
        See(caption, 60);
        Pass(0.3);
        NotePicture(caption);
        // The caption only tells that the hand is there; the tap goes to the middle of the frame
        // around its target.
        Fingers::Tap(Sight::PlaceOf(Fingers::WaitFor("FrameRect"))->Center());
    }

    void Quit() {
        // The log is watched anew after each restart, while complaints from before are kept.
        RestartGame();
        WatchTheLog();
    }
    void ComeBack() {
        Quit();
        TapTheTitle();
    }

    static void AgreeToTheTerms() {
        Fingers::Tap("StartGameButton");
        Fingers::Tap("AgreementCheckBox");
        Fingers::Tap("同意する");
    }

    void EnterName(const char* name) {
        Fingers::Tap("InputField");
        // Selects the old name, so that typing replaces it. The step lets the key take effect
        // first.
        Input::PressKey({.Key = Key::A, .Control = true});
        Step();
        Fingers::Type(name);
    }

    void MakeCharacter(const char* name) {
        Press("Small");
        EnterName(name);
        Fingers::Tap("DecideButton");
        See("この名前と姿で");
        NotePicture("this name and shape");
        Fingers::Tap("Dialog/決定");
    }

    // Who leaves during the story begins with the lesson.
    void ReachTheFirstLesson() {
        TapTheTitle();
        MakeCharacter("あい");
        See("SkipSkit");
        ComeBack();
        See("はじめまして");
    }

    void SkipStory() {
        Press("SkipSkit");
        // Waits until the button is gone, so that the next step cannot meet the old story.
        HurryUntil([] { return !Fingers::Shows("SkipSkit"); }, "the end of the story");
    }

    void WalkToTheEnemy() {
        Follow("ここをタッチして歩こう");
        See("そのまま右へ");
        while (Place().x <= Data::Master().TutorialParameterTable->Stage1TriggerPositionX())
            ExpectToWalk(1.6f);
    }

    void GoOnToTheSecondQuest() {
        See("はじめまして");
        servers->Stage.WinQuest(Player());
        // The restart must wait for the servers' record, or the next login could still find the
        // first lesson.
        HurryUntil([&] { return Kept().Tutorial == Types::TutorialProgress::TutorialQuestMapV2; },
                   "the reward");
        ComeBack();
        Press("QuestMapNode_102");
        Press("出発する");
        See("今度は、自分の力で");
    }

    void PassTheResult() {
        HurryUntil(RevealLeadsTo("CloseButton"), "the result", 120);
        NotePicture("a result", 1.5);
        Fingers::Tap("CloseButton");
    }

    // Warnings and worse.
    std::vector<std::string> complaints;

  private:
    void WatchTheLog() {
        // Removing the former sink first keeps a warning from being noted twice.
        Log::RemoveSink(_sink);
        _sink = Log::AddSink([this](Log::Level level, std::string_view text, std::string_view) {
            if (level != Log::Level::Info) complaints.emplace_back(text);
        });
    }

    int64_t _sink = 0;
};

}
