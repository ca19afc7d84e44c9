/*
 * Plays the friend list, the character catalogue, the search and the channel choice by taps, and
 * checks what the screen then shows. The tests change the world on the server's side, through a
 * hero's record, the stage or トーマ's own requests, and wait for the screen to follow. Tell makes
 * answers late or makes them fail, and Forget ends that before a later step. A follow or block
 * list written straight into the hero's record is followed by RestartGame and Enter, so that the
 * game starts with it.
 */
#include "app/session/ProcessingScreen.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "features/social/channels/ChannelModel.h"
#include "features/social/characters/CharacterBarMiniView.h"
#include "platform/scene/Search.h"
#include "server/field/Realm.h"
#include "tests/features/social/SocialTest.h"
#include "tests/whole/Tour.h"
#include "ui/framework/windows/OpenWindow.h"
#include "world/ecs/contexts/FieldContext.h"
#include "world/ecs/core/Composition.h"
#include "world/ecs/entities/UnitNodes.h"
#include "world/mediators/social/FollowingCharacterMediator.h"
#include "world/views/LegacyUnit.h"

using namespace Fingers;
using namespace Tovanel::UI;

namespace {

class Friends : public SocialTest {
  protected:
    // Replaces the whole follow list, so トーマ is the only one followed. SetUp has already entered
    // the game once, and nothing here tells a running game of the change, hence the new start
    // after it.
    void EnterFollowingToma() {
        Server::Hero& hero = Platform::Need(servers->Realm.Find(me));
        EXPECT_TRUE(hero.Change([&] { hero.Character.Follows = {toma->Id}; }));
        RestartGame();
        Enter();
    }

    // Needs the channel button to be within reach, so windows that cover it have to be closed
    // first. The number is awaited before the field, so that the field waited for is the new
    // channel's and not the one being left.
    void MoveTo(int32_t channel) {
        Tap("ChannelButton");
        Tap(Platform::Format("チャンネル{0}", channel));
        Answer(30020000, "移動する");
        WaitUntil([&] { return App::AccountAgent::CurrentChannelNumber() == channel; }, "the channel");
        WaitForField();
    }
};

// All channels hold 100. Number 4 with 29 players still counts as vacant, number 3 with 30 as
// crowded, and number 2 with 100 is full.
TEST(ChannelList, AChannelIsListedForAnyReasonThatIsTickedUnlessItIsFull) {
    std::vector<ChannelModel> channels;
    // The numbers run downwards here while the expected strings run upwards, so the cases also
    // check that the list is sorted by number.
    for (const auto& [number, population] : {std::pair{4, 29}, {3, 30}, {2, 100}, {1, 0}})
        channels.emplace_back(Types::Channel{{.Number = number}, population}, 100);
    // Index is not number: channels[1] and [2] are numbers 3 and 2, channels[0] is number 4.
    // Number 2 has somebody followed in it, yet ShowFollow gives only "3", because a full channel
    // is left out whatever is ticked.
    channels[1].Follows = channels[2].Follows = channels[0].Recommends = {{}};
    const std::pair<ChannelFilter, std::string> cases[] = {
        {{}, ""},
        {{.ShowVacant = true}, "14"},
        {{.ShowCrowded = true}, "3"},
        {{.ShowFollow = true}, "3"},
        {{.ShowRecommends = true}, "4"},
        {{true, true, true, true}, "134"},
    };
    // With nothing ticked nothing is listed. With everything ticked number 3 has two reasons,
    // crowded and followed, but appears once in "134".
    for (const auto& [filter, expected] : cases) {
        std::string numbers;
        for (const auto& channel : Listed(channels, filter)) numbers += std::to_string(channel.ChannelNumber);
        EXPECT_EQ(numbers, expected);
    }
}

// One long walk in which later steps build on earlier ones: nobody is followed until the search
// finds トーマ, the party is reached through his row, and the last part leaves for channel 2. A step
// moved or dropped changes what the following ones find.
TOUR(Friends, FriendsAreFoundFollowedAndMetInTheirChannel) {
    // What he puts on is seen from here.
    auto& nodes = Need(Platform::Find<World::FieldContext>()).GetComposition().NodesDB();
    WaitUntil([&] { return nodes.TryQueryNode<World::CharacterViewNode>(toma->Id); }, "トーマ");
    // A reference into the node, not a copy, so the waits below read the state as it changes.
    const World::ICharacterViewComponent& seen =
        *nodes.TryQueryNode<World::CharacterViewNode>(toma->Id)->View;
    // CharacterView is dereferenced below, which has to wait until the model has been loaded.
    WaitUntil([&] { return seen.ViewHandle.HasSucceeded(); }, "his model");
    auto outfit = toma->Kept().AvatarSets.at(0);
    outfit.MasterAccessoryIds = {2};
    // The accessory is given before the outfit that names it is asked for, so that he owns what he
    // puts on. The check for an empty list in between proves that the one counted afterwards comes
    // from this request.
    servers->Stage.Give(toma->Id, Types::ItemCategory::Accessory, 2);
    EXPECT_TRUE(seen.CharacterView->Accessories().empty());
    toma->Character.SendAvatarSetUpdateRequest(outfit);
    WaitUntil([&] { return seen.CharacterView->Accessories().size() == 1; }, "his hat");

    Tap("FriendTab");
    WaitFor("NoFollows");
    WaitFor("AttentionMark");
    NotePicture("friends: nobody followed");
    Tap("AreaChoice");
    WaitFor("Neighbours/トーマ");
    NotePicture("friends: near");
    EXPECT_FALSE(Shows("Neighbours/ルゥ") || Shows("Neighbours/冒険者"));
    // Mina is taken from the stage while the list is open, and the list is asked anew by its
    // button before her row is expected to go.
    servers->Stage.RemovePlayer(Mina);
    Wait(1);
    Tap("UpdateButton");
    WaitUntilGone("Neighbours/ミナ");

    Tap("CatalogButton");
    WaitFor("CharacterCatalog/ルゥ");
    NotePicture("catalog");
    // The filters are tapped one after another: the first hides ルゥ, the second leaves nothing to
    // show. The third must not bring ルゥ back, and since an absence can't be waited for, half a
    // second is given for a wrong row to turn up.
    Tap("FilterEncounter");
    WaitUntilGone("CharacterCatalog/ルゥ");
    Tap("FilterArea");
    WaitFor("HiddenContents");
    NotePicture("catalog: all hidden");
    Tap("FilterFriend");
    Wait(0.5);
    EXPECT_FALSE(Shows("CharacterCatalog/ルゥ"));
    Tap("SortButton");
    NotePicture("catalog: sort and filter", 1);
    Close("SortEdit");

    Tap("SearchButton");
    NotePicture("search", 1);
    // The code is read from トーマ's record on the server, as it isn't known beforehand.
    Write("SearchIdEdit", toma->Kept().SearchCode);
    WaitFor("Found/トーマ");
    NotePicture("search: found");
    Tap("CharacterView");
    Tap("CharacterProfile/FollowButton");
    Close("CharacterProfile");
    // A closed window starts no search for what is still being typed.
    Tap("SearchIdEdit");
    Type("1");
    Close("CharacterSearch");
    // This second tap on the filter comes after トーマ has been followed from the search, so now he
    // is listed and ルゥ still is not.
    Tap("FilterFriend");
    WaitFor("CharacterCatalog/トーマ");
    EXPECT_FALSE(Shows("CharacterCatalog/ルゥ"));
    Close("CharacterCatalog");
    Tap("FollowChoice");
    WaitFor("Follows/トーマ");
    WaitFor("1/100");
    NotePicture("friends: followed");
    // A follow that is asked for past the list's own buttons, through the mediator. The open list
    // has to count it all the same: 2/100 with Goro added, and 1/100 again once he is let go,
    // which also leaves the list as it was for the steps below.
    World::Receiver<World::FollowingCharacterMediator> elsewhere;
    elsewhere.Register();
    for (const bool isFollow : {true, false}) {
        elsewhere->RequestFollowSet(Goro, isFollow, [](bool) {}, [](int64_t) {});
        WaitFor(isFollow ? "2/100" : "1/100");
    }

    // From a profile to its party and on to a member, the one profile window is turned to the member.
    toma->PartyGroup.SendPartyGroupCreateRequest("討伐隊", "", 1, {Goro},
                                                 Types::PartyGroupRecruitmentState::DirectJoin);
    Wait(2.5);
    Tap("Follows/トーマ");
    Tap("JoinButton");
    WaitFor("PartyDescription/だれでも参加できます");
    NotePicture("a party that is open to all", 1);
    Tap("PartyDescription/ゴロー");
    WaitUntilGone("PartyDescription");
    WaitFor("CharacterProfile/ゴロー");
    Close("CharacterProfile");

    // First the list of channels fails, then, after Forget, only the change of channel does. The
    // second failure comes after the confirmation and leaves the list open, so the channel can be
    // tapped again without the button.
    servers->Tell("/channel error 1");
    Tap("ChannelButton");
    WaitForNotice(NotLoaded);
    NotePicture("channels: not to be had");
    servers->Forget();
    servers->Tell("Teleport.SwitchChannel error 1");
    Tap("ChannelButton");
    NotePicture("channels", 1.5);
    Tap("チャンネル2");
    NotePicture("channels: confirm", 1);
    Answer(30020000, "移動する");
    WaitForNotice(30000000);
    servers->Forget();
    Tap("チャンネル2");
    Answer(30020000, "移動する");
    WaitUntil([] { return App::AccountAgent::CurrentChannelNumber() == 2; }, "channel 2");
    WaitForField();
    // ルゥ was no neighbour on the first channel, so this row shows that the list belongs to the new
    // one.
    Tap("AreaChoice");
    WaitFor("Neighbours/ルゥ");
}

// The delay of 9 outlasts the three stays of 1.5, so the same answer is awaited throughout. The
// processing screen must show on the friend tab, vanish on the talk tab and be back on return.
TEST_F(Friends, ThatFollowsAreAwaitedIsShownOnlyWhereTheyStand) {
    Server::Hero& hero = Platform::Need(servers->Realm.Find(me));
    EXPECT_TRUE(hero.Change([&] { hero.Character.Follows = {Goro}; }));
    RestartGame();
    servers->Tell("/simple_profile late 9");
    Enter();
    for (const char* tab : {"FriendTab", "TalkTab", "FriendTab"}) {
        Tap(tab);
        Wait(1.5);
        // The std::string makes this a comparison of text; two plain char pointers would be
        // compared by address.
        EXPECT_EQ(ProcessingScreen::Get()->IsShowing(), tab == std::string("FriendTab"));
    }
    WaitFor("Follows/ゴロー");
}

// Two outcomes of a late recommendation: it comes, and the followed row must not have moved; or it
// does not come in time, and the row moves into the place that was kept.
TEST_F(Friends, WhoIsRecommendedComesToAPlaceOfHisOwn) {
    Server::Hero& hero = Platform::Need(servers->Realm.Find(me));
    EXPECT_TRUE(hero.Change([&] { hero.Character.Follows = {Goro}; }));
    RestartGame();
    Enter();
    Wait(2);
    // Told only after entering and a pause of 2, so that it is the list's request that is late and
    // not those of the start.
    servers->Tell("/simple_profile late 3");
    Tap("FriendTab");
    WaitFor("Follows/ゴロー");
    Wait(1);
    // Measured while nobody recommended is shown yet. Finding the same place again after the
    // arrival proves that room had been kept from the start.
    const glm::vec2 place = PlaceOf("Follows/ゴロー");
    EXPECT_FALSE(Shows("Follows/ルゥ") || Shows("Follows/ミナ") || Shows("Follows/トーマ"));
    NotePicture("friends: somebody will be recommended");
    WaitUntil([] { return Shows("Follows/ルゥ") || Shows("Follows/ミナ") || Shows("Follows/トーマ"); },
              "somebody recommended");
    EXPECT_EQ(PlaceOf("Follows/ゴロー"), place);

    Wait(11);
    // An answer late by 15 can't come within the 12 that the placeholder row is given below, so
    // its going means that the list gave up, not that somebody came.
    servers->Tell("/simple_profile late 15");
    Tap("TalkTab");
    Tap("FriendTab");
    WaitFor("Follows/―");
    WaitUntilGone("Follows/―", 12);
    EXPECT_GT(PlaceOf("Follows/ゴロー").y, place.y) << "nobody has come";
}

// The page stands for as long as the game runs.
TEST_F(Friends, WhoeverOpensTheListAgainSeesWhatHasBecomeOfThem) {
    EnterFollowingToma();
    Tap("FriendTab");
    WaitFor("Follows/トーマ");
    // Changes トーマ's comment while the list is out of sight. The last check makes sure that the
    // comment is not on screen yet, so that finding it afterwards is owed to opening the list
    // again.
    const auto grow = [&](const char* comment) {
        Wait(11);
        toma->CharacterProfile.SendAnswerUpdateRequest(toma->Id, comment, {});
        Wait(1);
        EXPECT_FALSE(Shows(comment));
    };
    Tap("TalkTab");
    grow("レベルが上がった");
    Tap("FriendTab");
    WaitFor("レベルが上がった", 2);

    grow("また上がった");
    Tap("CatalogButton");
    WaitFor("CharacterCatalog/また上がった", 2);
    Close("CharacterCatalog");

    Wait(11);
    // The answer is late by 40 but the row has to be there within 15, so it can only come from
    // what the game already knows of トーマ.
    servers->Tell("/simple_profile late 40");
    Tap("CatalogButton");
    WaitFor("CharacterCatalog/トーマ", 15);
}

// トーマ stands in the same field, and his row takes the new level from there, without the list being
// opened again.
TEST_F(Friends, TheListSaysWhatIsSeenOverTheirHeads) {
    EnterFollowingToma();
    Tap("FriendTab");
    WaitFor("Follows/トーマ");
    Wait(1);
    servers->Stage.RaiseToLevel(toma->Id, 6);
    WaitFor("Follows/Lv.6", 2);
    // From here a profile request would fail. The rise to level 7 may lead to one, but as the
    // player did not ask for it no failure may be shown.
    servers->Tell("/simple_profile error 1");
    servers->Stage.RaiseToLevel(toma->Id, 7);
    Wait(2);
    EXPECT_FALSE(Shows("読み込めませんでした")) << "nobody has asked";
}

TEST_F(Friends, TheListFollowsWhoComesBackGrownAndWhatIsPutOn) {
    // Gives a copy of what the row shows, or an empty profile while there is no such row, so it
    // can be polled before the list is filled.
    const auto row = [](int64_t id) {
        for (const auto* bar : Platform::FindAll<CharacterBarMiniView>())
            if (bar->Model().Simple.CharacterId == id) return bar->Model();
        return SimpleProfilePlus();
    };
    // Raises somebody by one level where the player can't see it. From level 5, say, he goes to
    // channel 2, becomes 6 there, and the row must still show less than 6; once he is back on
    // channel 1 it must show 6 within 3. Needs his row to be listed already, as the empty profile
    // would pass the first check.
    const auto growElsewhere = [&](int64_t id) {
        const int64_t level = servers->Accounts.FindCharacter(id)->CurrentJob().Level + 1;
        servers->Stage.SendTo(id, 2);
        Wait(1);
        servers->Stage.RaiseToLevel(id, level);
        Wait(1);
        EXPECT_LT(row(id).Simple.JobLevel, level);
        servers->Stage.SendTo(id, 1);
        WaitUntil([&] { return row(id).Simple.JobLevel == level; }, "the level that he bears over his head",
                  3);
    };
    constexpr int64_t Ruu = 903;
    Server::Hero& hero = Platform::Need(servers->Realm.Find(me));
    // Leaves Mina out, so that she can come as a recommendation. The test thereby covers a
    // followed row, Goro's, and a recommended one.
    EXPECT_TRUE(hero.Change([&] { hero.Character.Follows = {Goro, toma->Id, Ruu}; }));
    RestartGame();
    Enter();
    Tap("FriendTab");
    WaitFor("Follows/ゴロー");
    WaitUntil([&] { return row(Mina).TagRecommend; }, "somebody recommended");
    growElsewhere(Goro);
    growElsewhere(Mina);

    servers->Stage.Give(toma->Id, Types::ItemCategory::Accessory, 2);
    auto outfit = toma->Kept().AvatarSets.at(0);
    outfit.MasterAccessoryIds = {2};
    toma->Character.SendAvatarSetUpdateRequest(outfit);
    WaitUntil([&] { return row(toma->Id).Simple.Avatar.MasterAccessoryIds == Server::Ids{2}; }, "his hat", 3);
}

// The pages are changed while the first answer is still on its way. Coming back to the follow page
// must leave it bound to what トーマ becomes, not only to the answer that finally arrives.
TEST_F(Friends, WhoComesBackToTheListWhileItIsStillLateSeesItChange) {
    servers->Tell("/simple_profile late 9");
    EnterFollowingToma();
    for (const char* page : {"FriendTab", "AreaChoice", "FollowChoice"}) Tap(page);
    WaitFor("Follows/トーマ");
    servers->Forget();
    servers->Stage.RaiseToLevel(toma->Id, 6);
    WaitFor("Follows/Lv.6", 2);
}

// トーマ is on channel 1, ルゥ on channel 2 and nobody on channel 3. The player changes channel with
// the list open, with it put away, and with the follow page in front.
TEST_F(Friends, WhereverThePlayerComesThoseWhoAreNearThereAreListed) {
    Tap("FriendTab");
    Tap("AreaChoice");
    WaitFor("Neighbours/トーマ");
    MoveTo(2);
    WaitFor("Neighbours/ルゥ", 2);
    EXPECT_FALSE(Shows("Neighbours/トーマ"));

    GeneralInformationAdjuster::Get(false)->PutAway();
    MoveTo(3);
    Tap("FriendTab");
    WaitFor("NoNeighbours", 2);
    MoveTo(2);
    WaitFor("Neighbours/ルゥ", 2);

    Tap("FollowChoice");
    MoveTo(1);
    Wait(11);
    // Channel 2's neighbours were the last ones listed. With the answer late by 3, the look after
    // 1 catches a list that still shows them.
    servers->Tell("/simple_profile late 3");
    Tap("AreaChoice");
    Wait(1);
    EXPECT_FALSE(Shows("Neighbours/ルゥ"));
    WaitFor("Neighbours/トーマ");
}

// What was true elsewhere, or before the player did something about it.
TEST_F(Friends, ThatThereIsNobodyIsNotSaidWhileItIsAskedAnew) {
    // Looks after 1, while the answer is late by 3: neither the notice that there is nobody nor a
    // count of 0/100 may stand there. Only then is the real row awaited.
    const auto open = [](const char* choice, const char* none, const char* there) {
        Tap(choice);
        Wait(1);
        EXPECT_FALSE(Shows(none) || Shows("0/100"));
        WaitFor(there);
    };
    Tap("FriendTab");
    MoveTo(3);
    // Both pages are first seen truly empty, for otherwise there would be no old "nobody" that
    // could wrongly be shown again.
    Tap("AreaChoice");
    WaitFor("NoNeighbours");
    Tap("FollowChoice");
    WaitFor("0/100");
    MoveTo(2);
    Wait(11);
    servers->Tell("all late 3");
    open("AreaChoice", "NoNeighbours", "Neighbours/ルゥ");
    World::Receiver<World::FollowingCharacterMediator> board;
    board.Register();
    board->RequestFollowSet(Goro, true, [](bool) {}, [](int64_t) {});
    open("FollowChoice", "NoFollows", "Follows/ゴロー");
}

// Touches are blocked while a list is awaited, and a block that lasts ends the game.
TEST_F(Friends, ListsThatDoNotComeAreGivenUpInTime) {
    servers->Tell("http silent");
    Tap("ChannelButton");
    WaitFor("読み込めませんでした", 15);
    WaitUntilGone("読み込めませんでした");
    Tap("GiftButton");
    WaitFor("NotLoaded", 25);
}

// What can't be had is no "none", and what is late is shown when it comes.
TEST_F(Friends, WhoIsNotKnownYetIsNotMissing) {
    // Each entry holds the window's name, the server path it asks, the text that would wrongly say
    // there is none, and what shows once the answer is there. The name serves twice: with "UI"
    // added to open the window, bare to close it.
    const std::tuple<const char*, const char*, const char*, const char*> windows[] = {
        {"CombatPowerRanking", "/ranking", "ランキングは、まだありません", "OwnItem"},
        {"CharacterCatalog", "/simple_profile", "冒険者が見つかりません", "CharacterCatalog/ルゥ"}};
    Server::Hero& hero = Platform::Need(servers->Realm.Find(me));
    EXPECT_TRUE(hero.Change([&] { hero.Character.Blocks = {Goro}; }));
    RestartGame();
    servers->Tell("/simple_profile error 1");
    Enter();
    // Who can't see the faces can change the channel.
    Tap("ChannelButton");
    WaitFor("チャンネル2");
    Close("ChannelSelect");
    // Whom the player has blocked can be let go.
    ShowWindow("NgCharacterListUI");
    WaitFor("NgCharacterList/902");
    Close("NgCharacterList");
    for (const auto& [window, place, untrue, there] : windows) {
        // With "late 12" the message of failure comes first and the window stays open, and the
        // answer that arrives afterwards must still fill it. With "error 1" nothing more comes.
        for (const std::string trouble : {"error 1", "late 12"}) {
            servers->Forget();
            servers->Tell(Platform::Format("{0} {1}", place, trouble));
            ShowWindow(std::string(window) + "UI");
            WaitFor("読み込めませんでした", 12);
            EXPECT_FALSE(Shows(untrue));
            if (trouble == "late 12") WaitFor(there, 40);
            Close(window);
        }
    }
    servers->Forget();
    // The restart above came after SetUp's subscription, so without a new one WaitForNotice below
    // would wait in vain.
    HearNotices();

    Tap("FriendTab");
    Tap("CatalogButton");
    Tap("SearchButton");
    servers->Tell("/character/search error 1");
    Write("SearchIdEdit", toma->Kept().SearchCode);
    WaitForNotice(NotLoaded);
    servers->Forget();
    // The same code once more: a search that failed must not count as done.
    Write("SearchIdEdit", toma->Kept().SearchCode);
    WaitFor("Found/トーマ");
}

}
