/*
 * Follows a new player from the choice of his figure to the open field, and disturbs him on the
 * way: he quits, dies, loses, declines, or the servers refuse, delay or keep silent. The usual
 * course is to reach a screen, tell the servers their trouble, take the step that meets it, and
 * call Forget before the way out is tried. What the servers keep, read through Kept, decides where
 * the next login goes on.
 */
#include "assets/AssetSystem.h"
#include "features/tutorial/character/CharacterCreateController.h"
#include "tests/features/tutorial/NewPlayerTest.h"
#include "ui/framework/UIManager.h"

namespace World {

namespace {

using Reached = Types::TutorialProgress;

// One long run through both quests, with a restart at nearly every stage. It ends with no
// complaints, so the late answer, the deaths and the lost quests must pass without a warning.
TEST_F(NewPlayerTest, GoesOnWhereHeHasQuitAndAfterALostQuest) {
    TapTheTitle();
    Press("Big");
    EnterName("ばか");
    Pass(1.5);
    // The word is judged when Return ends the entry, not while he pauses in typing.
    EXPECT_FALSE(Fingers::Shows("この名前には使えない言葉")) << "he may not have finished";
    Fingers::Return();
    See("この名前には使えない言葉");
    Fingers::Tap(Fingers::PlaceOf("DecideButton"));
    // A refused name must not get as far as the question whether to keep it.
    EXPECT_FALSE(Fingers::Shows("この名前と姿で"));

    servers->Tell("Tutorial.TutorialProgressUpdate late 20");
    MakeCharacter("あいうえおかきくけ");
    See("SkipSkit", 40);
    // Nine characters were typed and eight are kept.
    EXPECT_EQ(Kept().Name, "あいうえおかきく");
    // Longer than the delay of 20, so the late answer arrives while the story still runs and
    // before the servers forget it.
    Pass(21, 0.25);
    servers->Forget();

    ComeBack();
    See("はじめまして");
    servers->Stage.SetHp(Player(), 0);
    See("ReviveButton");
    Fingers::Tap("ReviveButton");
    See("ここをタッチして歩こう");
    EXPECT_LT(Sight::PlaceOf(Fingers::WaitFor("InformationPanel"))->Height, 200)
        << "nobody has said anything";
    Fingers::Tap(Fingers::PlaceOf("FriendTab"));
    See("チュートリアルのあとに使えます");
    servers->Stage.LoseQuest(Player());
    // The old caption must vanish first, as the lesson that begins again shows the same ones.
    HurryUntil([] { return !Fingers::Shows("ここをタッチして歩こう"); }, "the end of the lesson");
    See("はじめまして");

    // Dead at the restart, he is expected back at the walking lesson without a touch on
    // ReviveButton.
    servers->Stage.SetHp(Player(), 0);
    ComeBack();
    See("ここをタッチして歩こう");

    // He has not seen this end.
    servers->Stage.LoseQuest(Player());
    ComeBack();
    GoOnToTheSecondQuest();
    servers->Stage.WinQuest(Player());
    See("クエストクリア！");

    ComeBack();
    // Who does not care for the camera sets out all the same.
    See("なぞって");
    See("冒険に出発！", 80);
    EXPECT_FALSE(Fingers::Shows("TalkSign/Button")) << "nobody can be asked yet";
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(NewPlayerTest, ATouchTakesTheFigureThatItsButtonShowsAndReturnLeadsOn) {
    TapTheTitle();
    See("DecideButton");
    const auto& controller =
        Need(Tovanel::UI::UIManager::Get()->GetUIBehaviour<Tovanel::UI::CharacterCreateController>(
            "CharacterCreateUI"));
    HurryUntil([&] { return controller.IsInitialized(); }, "the figure");
    std::set<std::string> looks;
    for (const Types::Race race : {Types::Race::Woman, Types::Race::Small, Types::Race::Woman}) {
        // Taken before the touch: the figure he gets must be the one the button showed, not the
        // one after it.
        const std::string shown = controller.LookOf(race).Digest;
        Fingers::Tap(NameOf(race));
        EXPECT_EQ(controller.CurrentRace(), race);
        EXPECT_EQ(controller.LookOf(race).Digest, shown);
        // Woman comes up twice in this loop and must bring a new digest the second time, or the
        // insert fails.
        EXPECT_TRUE(looks.insert(shown).second) << "each touch brings the race's next look";
    }
    // She is already chosen, and a further touch still has to bring another look.
    Fingers::Tap(NameOf(Types::Race::Woman));
    EXPECT_TRUE(looks.insert(controller.LookOf(Types::Race::Woman).Digest).second);
    EnterName("あい");
    Fingers::Return();
    See("「あい」");
    Pass(1);
    Fingers::Tap("Dialog/決定");
    HurryUntil([&] { return Kept().Name == "あい"; }, "the character");
}

// Both kinds of trouble are tried, no answer and an error. A name that could not be checked is let
// through, unlike one that was found forbidden.
TEST_F(NewPlayerTest, ANameThatNobodyHasLookedAtCanBeDecidedAllTheSame) {
    TapTheTitle();
    See("DecideButton");
    for (const char* trouble : {"silent", "error 4"}) {
        servers->Tell(std::string("System.WordCheck ") + trouble);
        EnterName("あい");
        Fingers::Return();
        See("読み込めませんでした", 20);
        // Without this wait the second round could take the first round's notice for its own.
        HurryUntil([] { return !Fingers::Shows("読み込めませんでした"); }, "the notice's end");
        servers->Forget();
    }
    Fingers::Tap(Fingers::PlaceOf("DecideButton"));
    See("この名前と姿で");
}

// After the lost first quest and the won second one.
TEST_F(NewPlayerTest, AQuestsEndThatTheServersRefuseLeavesNobodyInTheDark) {
    ReachTheFirstLesson();
    // The refusal must be in place before the quest ends, since the end is what sends this call.
    servers->Tell("Quest.QuestAdvanceState error 5");
    servers->Stage.LoseQuest(Player());
    Press("タイトルへ");
    servers->Forget();
    TapTheTitle();
    GoOnToTheSecondQuest();
    servers->Tell("Quest.QuestAdvanceState silent");
    servers->Stage.WinQuest(Player());
    PassTheResult();
    See("タイトルへ", 40);
    Fingers::Tap("タイトルへ");
    servers->Forget();
    TapTheTitle();
    // The lesson that follows the second quest: the win has counted although its answer never
    // came.
    See("なぞって", 60);
}

// Or the next login would begin with it again, and the second lesson be lost.
TEST_F(NewPlayerTest, NobodyGoesOnFromALessonThatIsNotKept) {
    ReachTheFirstLesson();
    servers->Tell("Tutorial.TutorialProgressUpdate error 1");
    servers->Stage.WinQuest(Player());
    PassTheResult();
    Press("タイトルへ");
    // Only now can the progress be kept, so the login that follows must make up for it.
    servers->Forget();
    TapTheTitle();
    See("QuestMapNode_102", 60);
    EXPECT_EQ(Kept().Tutorial, Reached::TutorialQuestMapV2);
}

TEST_F(NewPlayerTest, TheLastStoryEndsWhereTheLoginBehindItHasFailed) {
    TapTheTitle();
    See("DecideButton");
    servers->Stage.SetTutorial(Player(), Reached::SkitDescGuild);
    ComeBack();
    See("SkipSkit");
    servers->Tell("game refuse");
    Press("タイトルへ");
    servers->Forget();
    // The servers answer again before the title is reached, so the one failed login is all that
    // goes wrong.
    HurryUntil([] { return SceneName() == "Logo"; }, "the way back");
    EnterTitle();
    // The story has been seen to its end and must not return with the new login.
    EXPECT_FALSE(Fingers::Shows("SkipSkit"));
    TapTheTitle();
    WaitForField();
}

TEST_F(NewPlayerTest, WhoCouldNotSeeTheMapIsLedBackToIt) {
    ReachTheFirstLesson();
    servers->Stage.WinQuest(Player());
    // PassTheResult is taken apart here: the servers must fall silent after the result has come,
    // but before the button that leads to the map.
    HurryUntil(RevealLeadsTo("CloseButton"), "the result", 120);
    servers->Tell("/quest silent");
    Fingers::Tap("CloseButton");
    See("もう一度開いてください", 60);
    servers->Forget();
    Press("WebViewPopup/Close");
    HurryUntil([] { return !Fingers::Shows("WebViewPopup"); }, "the help's end");
    Press("CloseButtonParent/Close");
    See("QuestMapNode_102", 60);
    See("次のクエストへ出発しよう！");
    NotePicture("the hand on the map");
}

TEST_F(NewPlayerTest, ALostLessonBeginsAgainAndOffersNothingElse) {
    ReachTheFirstLesson();
    servers->Stage.LoseQuest(Player());
    // The greeting may still stand there from the first attempt, so the end of the quest is
    // awaited before it is looked for again.
    HurryUntil([] { return !Fingers::Shows("TimeLeft"); }, "the end");
    See("はじめまして");
    EXPECT_FALSE(Fingers::Shows("強くなって、もう一度"));
}

TEST_F(NewPlayerTest, WhoMissedTheNewsOfTheNextQuestSetsOutAllTheSame) {
    ReachTheFirstLesson();
    servers->Stage.WinQuest(Player());
    PassTheResult();
    See("QuestMapNode_102", 60);
    // Told once the map is there, so that the map itself loads and just the list fails.
    servers->Tell("/quest/group/list error 1");
    See("読み込めませんでした");
    servers->Forget();
    Press("QuestMapNode_102/StartButton");
    See("今度は、自分の力で");
}

TEST_F(NewPlayerTest, ADownloadThatIsDeclinedOrFailsIsOfferedAgainAndAnEndThatIsRefusedIsTriedAgain) {
    ForgetDownloads();
    EnterTitle();
    AgreeToTheTerms();
    See("DecideButton");
    // Sets him at the stage where the download is offered, without playing both quests.
    servers->Stage.SetTutorial(Player(), Reached::TutorialCommunication);
    Quit();
    EnterTitle();
    Fingers::Tap("StartGameButton");
    See("データのダウンロード");
    Pass(1);
    // Declining leads back to the title, and the terms need no second consent.
    Fingers::Back();
    EnterTitle();
    Fingers::Tap("StartGameButton");
    See("データのダウンロード");
    servers->Tell("/content error");
    Fingers::Tap("Dialog/ダウンロード");
    See("ダウンロード失敗", 90);
    EXPECT_FALSE(Fingers::Shows("冒険に出発！"));
    Fingers::Tap("OK");
    See("データのダウンロード");
    Fingers::Tap("Dialog/ダウンロード");
    See("ダウンロード失敗", 90);
    // What was missing comes by another way, as music does that is to be played.
    servers->Forget();
    const auto rest =
        Foundation::AssetSystem::DownloadResourcesAsync(Foundation::AssetSystem::RemoteResourcesKey);
    HurryUntil([&] { return rest.IsCompleted(); }, "the rest", 90);
    // The failed attempt is repeated from here, finds nothing missing any more and goes straight
    // on to the departure.
    Fingers::Tap("OK");
    Press("冒険に出発！");

    servers->Tell("Character.JobChange error 1");
    SkipStory();
    Press("タイトルへ");
    // The refused job change must leave his progress at the story, or the next login would pass it
    // by.
    EXPECT_EQ(Kept().Tutorial, Reached::SkitDescGuild);
    servers->Forget();
    TapTheTitle();
    // The failures above were provoked; from here on nothing may be complained of.
    complaints.clear();
    SkipStory();
    WaitForField();
    EXPECT_EQ(complaints, std::vector<std::string>());
    EXPECT_EQ(App::AccountAgent::CurrentMasterJobId(), 2);
}

}

}
