/*
 * Checks that closing the game does not lose what was changed in a window. Windows are worked
 * through the Fingers helpers, and the outcome is read from the Character record on the test
 * servers' stage. The first test quits with the window still open. The second closes the window
 * itself and quits while its message is on the way. In both, MayQuit is asked first and refuses,
 * then frames are stepped until the loop quits, and only then must the record hold the change.
 */
#include "app/session/AccountAgent.h"
#include "features/equipment/deck/WeaponDeckEditController.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Search.h"
#include "platform/system/Json.h"
#include "platform/system/System.h"
#include "server/Stage.h"
#include "server/belongings/Character.h"
#include "tests/TestGame.h"
#include "tools/fingers/Fingers.h"
#include "tools/fingers/OpenContent.h"
#include "ui/framework/windows/OpenWindow.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;

class ClosedGame : public TestGame {};

// Each window sends it only as it closes.
TEST_F(ClosedGame, WhatWasChangedInAnOpenWindowIsKept) {
    Enter();
    const int64_t me = App::AccountAgent::CurrentCharacterId();
    const int64_t other = servers->Stage.AddPlayer("ハル", 1);
    servers->Stage.GiveAllJobs(me);
    // A reference, so it shows what the stage receives later, while job and deck below are copies
    // of the state at the start to compare with.
    const Server::Character& kept = servers->Stage.Of(me);
    const int64_t job = kept.JobId;
    const auto deck = kept.DeckOf(job);

    const struct {
        const char* Window;
        std::function<void()> Change;
        std::function<bool()> IsKept;
    } cases[] = {
        {"profile",
         [&] {
             ShowWindow("CharacterProfileUI", nullptr, other);
             Tap("NgButton");
             WaitFor("ブロックしました");
         },
         [&] { return Server::Contains(kept.Blocks, other); }},
        {"list of the blocked",
         [&] {
             // Needs the profile case before it: that one puts the other player into Blocks, and
             // the stage keeps it over the restart.
             ShowWindow("NgCharacterListUI");
             Tap("ButtonNg");
         },
         [&] { return kept.Blocks.empty(); }},
        {"notices",
         [&] {
             ShowWindow("CommunicationNoticeEditUI");
             Tap("PartyInGame/Switch");
         },
         [&] { return !kept.Silenced.empty(); }},
        {"kitchen",
         [&] {
             OpenContent("Cook");
             Tap("DeckTab");
             Tap("Slot1");
             Tap("UnsetButton");
         },
         [&] { return kept.FoodSlots == Server::Ids{0, 0, 0}; }},
        {"deck",
         [&] {
             OpenContent("WeaponDeckEdit");
             PlaceOf("RecommendButton");
             auto& editor = Need(Find<WeaponDeckEditController>()).Editor();
             const auto cards = editor.EditDeckModel()->Cards();
             editor.DropToDeck(cards.at(2), cards.at(3));
         },
         [&] { return kept.DeckOf(job).Lead != deck.Lead || kept.DeckOf(job).Sub != deck.Sub; }},
        {"outfit",
         [&] {
             OpenContent("AvatarChange");
             Tap("Card", 0);
             WaitFor("閉じると、この姿になります");
         },
         [&, before = Platform::ToJson(kept.AvatarSets)] {
             // The capture was made while the table was built, ahead of the first case, so no
             // earlier case may change the outfits.
             return Platform::ToJson(kept.AvatarSets) != before;
         }},
        {"job",
         [&] {
             OpenContent("Job");
             Tap("NextButton");
             WaitFor("この画面を閉じると、このジョブになります");
         },
         [&] { return kept.JobId != job; }},
    };
    for (const auto& [window, change, isKept] : cases) {
        SCOPED_TRACE(window);
        change();
        EXPECT_FALSE(isKept());
        // Asking is also what sets the closing going: nothing else here tells the loop to quit
        // before it is stepped.
        EXPECT_FALSE(System::MayQuit());
        EXPECT_TRUE(StepUntil(&Loop::IsQuitting));
        EXPECT_TRUE(isKept());
        // The stage lives on through the restart, so the next case starts from what this one has
        // stored.
        RestartGame();
        Enter();
    }
}

TEST_F(ClosedGame, WhatAClosingWindowHasSentIsWaitedFor) {
    Enter();
    const Server::Character& kept = servers->Stage.Of(App::AccountAgent::CurrentCharacterId());
    const auto closeAndQuit = [&] {
        servers->Tell("game late 1");
        Back();
        // With the window already closed by Back, only its unanswered message is left to hold the
        // game open.
        EXPECT_FALSE(System::MayQuit());
        EXPECT_TRUE(StepUntil(&Loop::IsQuitting));
        servers->Forget();
    };
    ShowWindow("CommunicationNoticeEditUI");
    Tap("PartyInGame/Switch");
    closeAndQuit();
    EXPECT_FALSE(kept.Silenced.empty());

    RestartGame();
    Enter();
    OpenContent("Cook");
    Tap("DeckTab");
    Tap("Slot1");
    Tap("UnsetButton");
    closeAndQuit();
    EXPECT_EQ(kept.FoodSlots, (Server::Ids{0, 0, 0}));
}

}

}
