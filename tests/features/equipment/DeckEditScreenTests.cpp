/*
 * Plays the weapon deck screen of a running game with simulated fingers and checks what comes of
 * it. Fixture helpers turn a slot index or a weapon id into a point on the screen, and gestures
 * made of press, wait, move and release act on that point. The outcome is read from three sides:
 * the deck being edited, the deck the test server keeps and the deck used in battle. Tests that
 * need other weapons or jobs arrange them on the server before opening the screen. Edits reach the
 * server when the screen is left, when the job changes or when a favourite is saved.
 */
#include "data/events/DialogEvents.h"
#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/equipment/deck/WeaponDeckEditController.h"
#include "foundation/EventBus.h"
#include "platform/ui/Sight.h"
#include "platform/ui/touch/Pointers.h"
#include "platform/window/Input.h"
#include "server/belongings/Character.h"
#include "tests/whole/Tour.h"
#include "tests/world/player/PlayerTest.h"
#include "tools/fingers/OpenContent.h"
#include "world/ecs/entities/holdings/WeaponHoldings.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using testing::ElementsAre;
using Ids = std::vector<int64_t>;

constexpr int32_t Swordsman = 2, Wizard = 4, Sword = 101, Sabre = 102, Shield = 201, Staff = 301, Bow = 501;
// Compared with the id of the last notification heard, so that a test can tell one refusal from
// another.
constexpr int32_t Incomplete = 40000000, NotAsMain = 40000002, NotSaved = 40000005;

class DeckEditScreen : public World::PlayerTest {
  protected:
    // The place of the button is thrown away; asking for it makes sure the screen is up before a
    // test touches anything.
    void Open() {
        OpenContent("WeaponDeckEdit");
        PlaceOf("RecommendButton");
    }
    // The extra second after the screen has gone gives the save time to arrive, as callers read
    // Kept or notice straight afterwards.
    void Leave() {
        Back();
        WaitUntilGone("EditedDeck");
        Pass(1);
    }
    // Keeps just the latest notification, so a test that wants to show that none came must set
    // notice back to 0 first. The subscription has to be made again after RestartGame.
    void HearNotices() {
        Foundation::EventBus::Subscribe<Events::SimpleNotificationEvent>(
            [this](Events::SimpleNotificationEvent& told) {
                notice = told.MasterNotificationId;
                return true;
            });
    }

    static WeaponDeckEditController& Screen() { return Need(Find<WeaponDeckEditController>()); }
    // Reads the edited model and not the card views: index 0 is the main weapon, then come the
    // lead slots, then the sub slots.
    static Ids Slots() {
        Ids ids;
        for (const DeckCard::Ptr& card : Screen().EditDeckModel().Cards())
            ids.push_back(card->MasterWeaponId());
        return ids;
    }
    // Joins main, lead and sub in the order that Slots uses, so the two lists can be compared
    // directly and an index means the same slot in both.
    Ids Kept(int32_t job = Swordsman) const {
        const auto& deck = servers->Stage.Of(Player()).DeckOf(job);
        Ids ids{deck.Main};
        for (const Ids& part : {deck.Lead, deck.Sub}) ids.insert(ids.end(), part.begin(), part.end());
        return ids;
    }
    // Empty places in hand and stock are skipped, so the result can be shorter than the deck. Its
    // order is not that of the slots; compare it without regard to order.
    static Ids InBattle() {
        const auto& deck = *NodesDB().TryGetSingletonNode<World::ActiveWeaponDeckNode>()->ActiveDeck;
        Ids ids{deck.MainWeapon->MasterWeaponId};
        for (const auto& part : {deck.Hand, deck.Stock})
            for (const auto& card : part)
                if (card) ids.push_back(card->MasterWeaponId);
        return ids;
    }

    static glm::vec2 Middle(const SceneObject& object) { return Sight::PlaceOf(object)->Center(); }
    // The point is worked out anew at each call, so it follows the card that lies in the slot at
    // that moment.
    static glm::vec2 Slot(size_t index) {
        return Middle(Screen().WeaponDeckView().FindView(*Screen().EditDeckModel().Cards()[index])->Object());
    }
    // The weapon must be in the stock, since the search result is dereferenced unchecked, and its
    // card must have a view at the moment.
    static glm::vec2 Stock(int32_t id) {
        const DeckCard& card = *Screen().Editor().StockModel().SearchWeapon(id);
        return Middle(Need(Screen().WeaponStockView().FindView(card)).Object());
    }

    // Holding still for 0.4 seconds is what lifts the card; a drag of 0.1 seconds does not. The
    // finger stays down, so the caller must hand it to PutDown.
    int64_t PickUp(glm::vec2 place) {
        const int64_t finger = Input::Press(place);
        Pass(0.4);
        return finger;
    }
    // The step between move and release lets a frame see the finger at its new place; without it
    // the drop could be judged at the old one.
    void PutDown(int64_t finger, glm::vec2 place) {
        Input::Move(finger, place);
        Step();
        Input::Release(finger);
        Pass(0.4);
    }
    // Both points are fixed before the finger goes down, so nothing that moves during the carry
    // changes the target.
    void Carry(glm::vec2 from, glm::vec2 to) { PutDown(PickUp(from), to); }
    void Touch(glm::vec2 place) {
        Tap(place);
        Pass(0.4);
    }

    int32_t notice = 0;
};

}

TOUR(DeckEditScreen, TheDeckThatFingersMakeIsTheHandAndIsKept) {
    Enter();
    // Stock(Sabre) needs the weapon in the player's bag, so the gift gets six seconds to arrive
    // before the screen opens.
    servers->Stage.Give(Player(), Types::ItemCategory::Weapon, Sabre);
    Pass(6);
    HearNotices();
    Open();
    const Ids first = Slots();
    ASSERT_EQ(first, Kept());
    NotePicture("deck");

    Drag(Slot(1), Slot(2), 0.1);
    Pass(1);
    EXPECT_EQ(Slots(), first) << "a swipe picks nothing up";
    Carry(Stock(Bow), Slot(0));
    EXPECT_EQ(notice, NotAsMain);
    NotePicture("deck: not as the main weapon", 0);

    // While one finger holds the Sabre, a second swipes the stock and taps the sort button. The
    // carried card must still follow the first finger to slot 5, within a distance of 2, and land
    // in slot 1.
    const int64_t finger = PickUp(Stock(Sabre));
    Drag(Stock(Staff), Slot(2), 0.1);
    Tap(PlaceOf("SortButton"));
    Input::Move(finger, Slot(5));
    Step();
    EXPECT_LT(glm::distance(Middle(WaitFor("DraggingCardView")), Slot(5)), 2)
        << "a second finger changes nothing";
    NotePicture("deck: a card is carried");
    PutDown(finger, Slot(1));
    EXPECT_EQ(Slots()[1], Sabre);
    EXPECT_FALSE(Shows("DraggingCardView"));

    NotePicture("deck: the undo badge");
    // One confirmed undo takes back the only change so far, so the deck equals the first one and
    // the button goes away.
    Tap("UndoButton");
    NotePicture("deck: undo");
    Tap("OkButton");
    WaitUntilGone("UndoConfirm");
    EXPECT_EQ(Slots(), first);
    EXPECT_FALSE(Shows("UndoButton"));

    // Declining the undo selects that card, which is still selected behind its description.
    PlaceOf("RecommendButton");
    // Slot 1 gets the Sabre from the stock. As the declined undo leaves that card selected, the
    // later touch on slot 0 swaps the two: Sword, Sabre becomes Sabre, Sword.
    Carry(Slot(1), Stock(Sabre));
    Tap("UndoButton");
    Tap("CancelButton");
    NotePicture("deck: a card is chosen");
    Tap("DetailButton");
    WaitFor("WeaponDescription");
    Pass(1);
    Back();
    PlaceOf("DetailButton");
    Touch(Slot(0));
    EXPECT_THAT(std::vector({Slots()[0], Slots()[1]}), ElementsAre(Sabre, Sword));

    // With slot 4 emptied, Back is refused with a notice and the screen stays open. Two touches,
    // first the stock card and then the slot, fill it again just as a carry would.
    const int64_t remover = PickUp(Slot(4));
    PutDown(remover, PlaceOf("RemoveArea"));
    Back();
    Pass(0.4);
    EXPECT_EQ(notice, Incomplete);
    NotePicture("deck: an empty slot", 0);
    Touch(Stock(Shield));
    Touch(Slot(4));
    const Ids made = Slots();
    EXPECT_EQ(made[4], Shield);
    Leave();
    EXPECT_EQ(Kept(), made);
    EXPECT_THAT(InBattle(), testing::UnorderedElementsAreArray(made));

    // Both sides start anew, so the deck shown afterwards can only come from what was stored. The
    // new game also needs its own subscription to notices.
    RestartServers();
    RestartGame();
    Enter();
    HearNotices();
    Open();
    EXPECT_EQ(Slots(), made);

    // The server is told to refuse the update. The screen still closes, the player hears of the
    // failure, and the stored deck stays as it was.
    Carry(Slot(2), Slot(3));
    servers->Tell("Character.DeckUpdate error 1000");
    Leave();
    EXPECT_EQ(notice, NotSaved);
    EXPECT_EQ(Kept(), made);
}

// Covers a quick tap, one just short of the 0.4 seconds that PickUp waits, and one well beyond.
// The two slower ones also move by one and a half drag thresholds before the release, and must
// still open the weapon's details instead of ending as a drag.
TEST_F(DeckEditScreen, ACardIsSelectedByATapHoweverSlow) {
    Enter();
    Open();
    Pass(1);
    for (const double seconds : {0.05, 0.3, 1.0}) {
        const int64_t finger = Input::Press(Stock(Bow));
        Pass(seconds);
        // It trembles.
        if (seconds > 0.1) Input::Move(finger, Stock(Bow) + 1.5f * Pointers::DragThreshold());
        Step();
        Input::Release(finger);
        Pass(0.6);
        EXPECT_TRUE(Shows("武器の詳細")) << seconds;
        Back();
        Pass(0.6);
    }
}

// Goes to the wizard and back after an edit. Changing the job saves the deck being left, so the
// edit is found both on the screen and on the server.
TEST_F(DeckEditScreen, ALookAtAnotherJobsDeckLosesNothing) {
    Enter();
    servers->Stage.GiveAllJobs(Player());
    Open();
    Pass(1);
    const Ids first = Slots();
    Carry(Slot(1), Slot(2));
    const Ids edited = Slots();
    ASSERT_NE(edited, first);

    for (const char* const job : {"ウィザード", "ソードマン"}) {
        Tap("JobChangeButton");
        Tap(job);
        // The name of the other job vanishes when the list closes. The comparison goes through
        // std::string because comparing two char pointers would compare addresses.
        WaitUntilGone(job == std::string("ウィザード") ? "ソードマン" : "ウィザード");
        PlaceOf("RecommendButton");
        Pass(1);
    }
    EXPECT_EQ(Slots(), edited);
    EXPECT_EQ(Kept(), edited);
}

// Three kinds of deck meet a change of job: one whose save fails keeps the player where he is, a
// full one is saved first, and one with an empty slot is dropped without a notice.
TEST_F(DeckEditScreen, AnotherJobComesWhateverTheDeckIsLike) {
    Enter();
    servers->Stage.GiveAllJobs(Player());
    HearNotices();
    Open();
    Pass(1);
    // Waits for the model to report the new job, because the deck read before that would still be
    // the old job's.
    const auto choose = [this](const char* name, int32_t job) {
        Tap(name);
        WaitUntil([job] { return Screen().EditDeckModel().CurrentJobId() == job; }, name);
        PlaceOf("RecommendButton");
        Pass(1);
    };
    Carry(Slot(1), Slot(2));
    const Ids edited = Slots();
    servers->Tell("Character.DeckUpdate error 1000");
    Tap("JobChangeButton");
    PlaceOf("ウィザード");
    EXPECT_EQ(notice, NotSaved);
    EXPECT_EQ(Slots(), edited);
    // From here on the server accepts updates again, so the same change of job now goes through
    // and stores the edit.
    servers->Forget();
    Back();
    PlaceOf("RecommendButton");
    Pass(1);
    Tap("JobChangeButton");
    choose("ウィザード", Wizard);
    EXPECT_EQ(Kept(), edited);

    // A favourite changes the job, too.
    Carry(Slot(1), Slot(2));
    const Ids wizards = Slots();
    ASSERT_NE(wizards, Kept(Wizard));
    // Loads the swordsman's favourite while the wizard's deck is open, then returns from the
    // favourites to the deck screen.
    const auto load = [this] {
        Tap("FavoriteButton");
        Tap("デッキ1");
        Tap("LoadFavoriteDeckButton");
        Tap("Dialog/呼び出す");
        WaitUntil([] { return Screen().EditDeckModel().CurrentJobId() == Swordsman; }, "the swordsman");
        PlaceOf("LoadFavoriteDeckButton");
        Back();
        PlaceOf("RecommendButton");
        Pass(1);
    };
    load();
    EXPECT_EQ(Kept(Wizard), wizards);

    // A deck with an empty slot is let go.
    const auto empty = [this] { PutDown(PickUp(Slot(4)), PlaceOf("RemoveArea")); };
    // Cleared so that the check for Incomplete further down covers just the two job changes made
    // with an empty slot.
    notice = 0;
    const Ids kept = Kept();
    empty();
    Tap("JobChangeButton");
    choose("ウィザード", Wizard);
    EXPECT_EQ(Kept(), kept);
    empty();
    load();
    EXPECT_EQ(Kept(Wizard), wizards);
    EXPECT_NE(notice, Incomplete);

    // Unlike a change of job, saving a favourite with an empty slot is refused, and the favourites
    // stay open.
    empty();
    Tap("FavoriteButton");
    Tap("デッキ2");
    Tap("SaveFavoriteDeckButton");
    Tap("Dialog/保存する");
    WaitUntil([&] { return notice == Incomplete; }, "the notice");
    PlaceOf("SaveFavoriteDeckButton");
}

TEST_F(DeckEditScreen, WhoHasTooFewWeaponsForTheAnimaIsTold) {
    constexpr int32_t DragonsDream = 1202;
    Enter();
    servers->Stage.SetJob(Player(), Wizard);
    servers->Stage.Give(Player(), Types::ItemCategory::Weapon, DragonsDream);
    Pass(6);
    Open();
    Carry(Stock(DragonsDream), Slot(0));
    Tap("RecommendButton");
    Tap("OkButton");
    WaitFor("おすすめの武器が足りません");
}

TOUR(DeckEditScreen, AWeaponWithExperienceToSpareGrowsOnToItsLastLevel) {
    constexpr int32_t FlameSword = 103, DragonStone = 3;
    Enter();
    servers->Stage.Give(Player(), Types::ItemCategory::Weapon, FlameSword);
    servers->Stage.Give(Player(), Types::ItemCategory::ExperienceMaterial, DragonStone, 20);
    Pass(6);
    // The condition itself does the tapping: every time it is checked it taps the reveal once
    // more, until the effect has gone.
    const auto buildUp = [] {
        Tap("WeaponBuildup/BuildupButton");
        WaitFor("UniversalRewardEffect");
        NotePicture("build-up: the reveal", 2.5);
        WaitUntil(
            [] {
                Tap(glm::vec2(540, 200));
                return !Shows("UniversalRewardEffect");
            },
            "the reveal", 20);
    };
    // Looks the weapon up again at each call, so the level is that of the present stock and not of
    // a card held since before the build-up.
    const auto level = [] {
        return Screen().Editor().StockModel().SearchWeapon(FlameSword)->WeaponInfo()->Level();
    };
    Open();
    Carry(Stock(FlameSword), Slot(0));
    Touch(Slot(0));
    Tap("DetailButton");
    WaitFor("EpCost/0");
    NotePicture("weapon");
    const auto look = [](const char* button, const char* window) {
        Tap(button);
        WaitFor(window);
        NotePicture(window);
        Wait(0.4);
        Back();
        WaitUntilGone(window);
    };
    look("AllTextButton", "TextDescription");
    look("FatalSkillButton", "SkillEnchant");
    // The bonus button is looked for after this drag has brought the lower end of the description
    // into view; the opposite drag later brings the upper part back.
    Drag({540, 600}, {540, 1500});
    NotePicture("weapon: the lower end");
    look("BonusDescriptionButton", "BonusDescription");
    Drag({540, 1300}, {540, 400});

    Tap("WeaponDescription/BuildupButton");
    NotePicture("build-up");
    buildUp();
    EXPECT_EQ(level(), 2);
    Tap("WeaponBuildup/CloseButton");
    WaitFor("次の経験値でレベルアップ");

    Tap("WeaponDescription/BuildupButton");
    buildUp();
    EXPECT_EQ(level(), 4) << "one for the piece, one for what it held to spare";
    EXPECT_TRUE(Shows("LvexpBefore/4")) << "it has risen no further yet";
    const glm::vec2 plus = PlaceOf("PlusButton");
    for (int i = 0; i < 15; ++i) Touch(plus);
    NotePicture("build-up: to the last level");
    buildUp();
    EXPECT_EQ(level(), 10);
    NotePicture("build-up: at the last level");
    EXPECT_FALSE(WaitFor("WeaponBuildup/BuildupButton").Get<UIButton>()->IsInteractable());
    // Each Back closes just the topmost layer, so the order runs from the inside out: build-up,
    // description, then the selection that shows the detail button.
    for (const char* window : {"WeaponBuildup", "WeaponDescription", "DetailButton"}) {
        Pass(0.6);
        Back();
        WaitUntilGone(window);
    }
    EXPECT_TRUE(Shows("MainCard/10"));
    Leave();
    EXPECT_EQ(Kept()[0], FlameSword) << "the edit has outlasted the build-up";

    RestartServers();
    RestartGame();
    Enter();
    Open();
    EXPECT_EQ(level(), 10);
}

TOUR(DeckEditScreen, AFavouriteBringsItsJobAndDeckBack) {
    Enter();
    servers->Stage.GiveAllJobs(Player());
    Open();
    const Ids first = Slots();
    Tap("RecommendButton");
    NotePicture("deck: recommend");
    Tap("OkButton");
    WaitUntilGone("Recommend");
    const Ids recommended = Slots();
    EXPECT_NE(recommended, first);
    EXPECT_EQ(recommended[0], Sword);

    Tap("FavoriteButton");
    NotePicture("favourites");
    Tap("デッキ1");
    NotePicture("a favourite");
    // The forbidden name is refused and the field falls back to the old one, whereas a name that
    // the server fails to store stays in the field.
    Tap("FavoriteDeckListButton");
    Tap("デッキ2");
    Tap("DeckNameInputField");
    Type("ばか");
    Tap("SaveFavoriteDeckButton");
    WaitFor("この名前は使えません");
    WaitFor("DeckNameInputField/デッキ2");
    servers->Tell("CharacterDeck.FavoriteDeckNameUpdate error 1000");
    Tap("DeckNameInputField");
    Type("よい名前");
    Tap("SaveFavoriteDeckButton");
    WaitFor("保存できませんでした");
    // The first Back leaves the favourite on the screen with the typed name; the second leads out
    // to the deck, where the next tap needs the favourites button.
    for (int i = 0; i < 2; ++i) {
        PlaceOf("SaveFavoriteDeckButton");
        EXPECT_TRUE(Shows("DeckNameInputField/よい名前")) << "what was typed is still there";
        Back();
    }
    Tap("FavoriteButton");
    Tap("デッキ2");
    servers->Forget();
    Tap("DeckNameInputField");
    // Ten characters are typed and the first eight are kept, so the name ends after デ.
    Type("はじまりの冒険デッキ");
    Return();
    Tap("SaveFavoriteDeckButton");
    NotePicture("favourite: save");
    Tap("保存する");
    WaitFor("「はじまりの冒険デ」を保存しました");
    PlaceOf("SaveFavoriteDeckButton");
    // A reference into the server's own state, so the wait below sees the favourite change. Saving
    // it stores the edited deck of the job as well, hence the check of Kept.
    const auto& favorite = servers->Stage.Of(Player()).Favorites[1];
    StepUntil([&] { return favorite.Deck.Sub == servers->Stage.Of(Player()).DeckOf(Swordsman).Sub; });
    EXPECT_EQ(Kept(), recommended);
    const std::string name = "はじまりの冒険デ";
    EXPECT_EQ(favorite.Name, name) << "eight characters at most";
    EXPECT_EQ(servers->Stage.Of(Player()).Favorites[0].Deck.Job, Swordsman)
        << "none leads back to the novice";
    PlaceOf("SaveFavoriteDeckButton");
    Back();

    Tap("JobChangeButton");
    NotePicture("deck: jobs");
    Tap("ウィザード");
    StepUntil([&] { return Slots() == Kept(Wizard); });
    NotePicture("deck: a wizard's");
    Tap("FavoriteButton");
    Tap(name);
    Tap("LoadFavoriteDeckButton");
    WaitFor("ジョブは" + Data::Master().JobTable->Find(Swordsman)->Name);
    NotePicture("favourite: load");
    Tap("Dialog/呼び出す");
    StepUntil([&] { return Screen().EditDeckModel().CurrentJobId() == Swordsman; });
    EXPECT_EQ(Slots(), recommended);
    PlaceOf("LoadFavoriteDeckButton");
    Back();

    // The list is held by reference and its first card by a pointer of its own, so after the
    // direction is turned round the same card must be found at the back.
    const DeckCards& shown = Screen().Editor().StockModel().FilteredWeaponCardModels();
    const DeckCard::Ptr top = shown.front();
    Tap("DirectionButton");
    EXPECT_EQ(shown.back(), top);
    Tap("FilterButton");
    NotePicture("deck: filter");
    Pass(1);
    Back();
    PlaceOf("RecommendButton");
    Tap("MenuButton");
    PlaceOf("WeaponDeckEditCard/Title");
}

}
