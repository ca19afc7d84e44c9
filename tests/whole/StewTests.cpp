/*
 * Walks by taps from the wood to the cave and the valley, and through the six quests about the
 * stew, taking pictures on the way. The helpers wait until something shows before they tap it, and
 * what a fight would decide is settled at the servers, by WinQuest or SetHp. Begin has to come
 * first in a walk. The quests follow in order, since the map moves on to the next by itself, and
 * at the end the servers' own record of them is checked.
 */
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Quests.h"
#include "server/belongings/Character.h"
#include "tests/features/rewards/Reveal.h"
#include "tests/whole/Tour.h"
#include "tests/world/player/PlayerTest.h"
#include "tools/fingers/OpenContent.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "world/ecs/entities/FieldPointNodes.h"

namespace World {

namespace {

using namespace Fingers;
using namespace Tovanel::UI;

constexpr int32_t Wood = 3, Cave = 4, Valley = 5;
constexpr int32_t GreatPot = 401, Salt = 402, Peppers = 403, StewQuest = 404, Leftovers = 405, Dream = 406;
constexpr int64_t RockSalt = 5, Nightmare = 9;

// Somebody who had beaten the wood's guardian before there was any more to do.
class Stew : public PlayerTest {
  protected:
    void Begin() {
        Enter();
        // The step holds this fixture, so the destructor has to take it back.
        SetStep([this] { Step(0.05); });
        servers->Stage.MarkCleared(Player(), {201, 202, 203, 204, 205, 206, 301, 302, 303, 304, 305, 306});
        servers->Stage.RaiseToLevel(Player(), 9);
    }
    ~Stew() override { SetStep({}); }

    // What the servers hold of the player, whatever the game shows.
    const Server::Character& Kept() const { return servers->Stage.Of(Player()); }

    // With nothing over it.
    void See(const char* what, double seconds = 30) {
        HurryUntil(
            [&] {
                // A thing can show while the screen is still dark or blocked, and a tap might then
                // be lost. Press relies on all three conditions.
                return Shows(what) && UIManagerUtility::GetFadeView()->IsAlreadyFadeIn() &&
                       !TouchBlocker::IsBlocking();
            },
            what, seconds);
    }
    void Press(const char* what) {
        See(what);
        Tap(what);
    }

    // Line by line, to its last word.
    void Read(const char* first, const char* last) {
        HurryUntil([&] { return Shows(first); }, first);
        NotePicture(first, 2);
        for (int taps = 0; !Shows(last); ++taps) {
            // Sixty taps at the most. The assertion leaves only Read; the walk itself goes on.
            ASSERT_LT(taps, 60) << last;
            Tap(glm::vec2(540, 1100));
            Pass(1.5);
            if (Shows("SkipSkit")) NotePicture("…", 1.2);
        }
        // The last line has to be tapped away too: while the skit is there, each look taps once
        // more and answers false.
        HurryUntil([&] { return !Shows("SkipSkit") || (Tap(glm::vec2(540, 1100)), false); }, "the end");
    }

    void OpenTheChapter() {
        Press("QuestBoardButton");
        Press("QuestBanner_4");
    }
    // The map has led there by itself.
    void SetOutFor(int32_t quest) {
        // The quest's own description has to show first, or the button might start another one.
        See(Data::Master().QuestTable->Find(quest)->QuestDescriptor.c_str());
        Tap("StartButton");
    }
    void WinAndGoOnToTheMap() {
        servers->Stage.WinQuest(Player());
        HurryUntil(RevealLeadsTo("クエストの報酬"), "the result", 60);
        NotePicture("the result", 1.5);
        Tap("CloseButton");
        Press("NextButton");
    }
    void WaitForGoals() {
        // Two waits, since the banner's absence alone would also hold before it has come.
        HurryUntil([] { return Shows("クリア条件"); }, "the quest");
        HurryUntil([] { return !Shows("クリア条件"); }, "the banner's end");
    }
    // Along the way, by its own sign: that of the last area may still stand beside him.
    void GoTo(const char* area, int32_t id) {
        // Goes by steps of 1.5 towards greater x, 20 at the most, so it finds only signs on that
        // side and within a walk of 30.
        for (int steps = 0; !TryTap(Format("{0}/Button", area)); ++steps) {
            ASSERT_LT(steps, 20) << area;
            TapGround(Place() + glm::vec3(1.5f, 0, 0));
            Pass(1.5);
        }
        WaitForArea(id);
        WaitForField();
        NotePicture(area, 1);
    }
};

TOUR(Stew, TheWaysLeadFromTheWoodIntoTheCaveAndTheValleyAndBack) {
    Begin();
    servers->Stage.SendTo(Player(), Wood, Types::GmclPosition{.X = 3, .Z = 1});
    WaitForArea(Wood);
    GoTo("潮騒の洞くつ", Cave);
    // Back towards smaller x until the way takes him. Whether it did is for WaitForArea to tell.
    for (int steps = 0; steps < 5 && State() != PlayerState::Teleporting; ++steps) {
        TapGround(Place() + glm::vec3(-1.5f, 0, 0));
        Pass(1);
    }
    WaitForArea(Wood);
    WaitForField();
    NotePicture("back from the cave", 1);
    ExpectToWalk(1.5f);
    GoTo("眠り竜の谷", Valley);

    // Each time another line.
    Tap("TalkSign/Button");
    See("今、竜が何か言うた");
    NotePicture("somebody lives here", 0.5);

    // Who is asked once more while he speaks answers in his turn, but never over a menu.
    constexpr const char* Next = "寝言の帳面は";
    Tap("TalkSign/Button");
    OpenContent("Cook");
    See("MenuButton");
    // Leaves the answer time to come up over the menu, if it were going to.
    Pass(3);
    EXPECT_FALSE(Shows(Next));
    Back();
    See(Next);
}

TOUR(Stew, TheStewReachesTheSleepingDragon) {
    Begin();
    OpenTheChapter();
    See("QuestMapNode_401");
    NotePicture("the third chapter", 3);
    Tap("QuestMapNode_401");
    SetOutFor(GreatPot);
    Read("竜にシチューを？", "洞くつは、竜骨の森の中ほどだ");
    NotePicture("the way to the cave", 6);
    SetOutFor(Salt);
    WaitForGoals();
    EXPECT_EQ(App::AccountAgent::CurrentMasterAreaId(), Cave);
    NotePicture("in the cave", 1);
    for (const int64_t bat : servers->Stage.CreaturesAround(Player())) servers->Stage.SetHp(bat, 0);
    Press("NavigationButton");
    HurryUntil([] { return !Commands().IsBusy(); }, "the end of the walk");
    for (const HarvestViewNode& point : NodesDB().QueryNodes<HarvestViewNode>()) {
        // Of the points to gather from, only those beyond 8 in x are tapped.
        if (point.Transform->Position().x > 8) TapUnit(point.ID);
    }
    NotePicture("rock salt", 4);
    // Asks the servers anew at each look. Without an entry for the salt he has none.
    const auto salt = [&] {
        const auto* had =
            FirstWith(Kept().FoodMaterials, &Types::FoodMaterial::MasterFoodMaterialId, RockSalt);
        return had ? had->Amount : 0;
    };
    // Three or more end the wait, but exactly three are demanded once the gathering has stopped,
    // which it must do within a second. A fourth piece would be noticed there.
    HurryUntil([&] { return salt() >= 3; }, "three pieces of salt");
    HurryUntil([] { return State() != PlayerState::Harvesting; }, "the end of the gathering", 1);
    EXPECT_EQ(salt(), 3);
    WinAndGoOnToTheMap();
    SetOutFor(Peppers);
    WaitForGoals();
    EXPECT_EQ(App::AccountAgent::CurrentMasterAreaId(), Valley);
    NotePicture("in the valley", 1);
    WinAndGoOnToTheMap();

    See("QuestMapNode_404");
    NotePicture("all is there for the stew", 2);
    SetOutFor(StewQuest);
    Read("ほれ、聞こえるかの", "シチューを守って");
    WaitForGoals();
    // The nightmare may come later than the goals, and at(0) below would throw if it weren't
    // there.
    HurryUntil([&] { return !servers->Stage.CreaturesAround(Player(), Nightmare).empty(); }, "the nightmare");
    Press("NavigationButton");
    HurryUntil([] { return !Commands().IsBusy(); }, "the end of the walk");
    TapUnit(servers->Stage.CreaturesAround(Player(), Nightmare).at(0));
    See("なべより、ずっと大きい");
    NotePicture("the nightmare", 0.5);
    // WinAndGoOnToTheMap doesn't fit here, because a talk comes between the victory and the
    // result.
    servers->Stage.WinQuest(Player());
    Read("守りきったよ", "また材料集めだね");
    HurryUntil(RevealLeadsTo("クエストの報酬"), "the result", 60);
    NotePicture("the result", 1.5);
    Tap("CloseButton");
    Press("NextButton");
    See("QuestMapNode_406");
    NotePicture("after the stew", 3);
    SetOutFor(Leftovers);
    // Nothing is won at the servers here: once begun, this quest comes to its result by itself.
    HurryUntil(RevealLeadsTo("クエストの報酬"), "the pot's last plate", 60);
    Tap("CloseButton");
    SetOutFor(Dream);
    Read("島じゅうの人が、同じ夢を見た", "今日はどこへ行こうか");
    HurryUntil([] { return Shows("ChapterEnd"); }, "the end of the tale");
    NotePicture("the end", 1);
    See("MenuButton");
    // Exactly once each: a quest counted twice fails as one not counted does.
    for (const int32_t quest : {GreatPot, Salt, Peppers, StewQuest, Leftovers, Dream})
        EXPECT_EQ(Kept().Clears.Of(quest), 1) << quest;
}

}

}
