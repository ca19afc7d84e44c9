/*
 * Tests the main menu, its sub menu and the parts they are built from, against a world made of
 * plain mediators. The fixture sets up an account past the tutorial, answers the world's requests
 * itself and builds the ContentsUI root on top of them. Tests then tap, drag and turn the wheel,
 * and check the root's current node, what is visible, and the string in which the fixture logs the
 * notifications reaching the world. State that reaches disk, such as thumbnails and the mark of a
 * new weapon, is checked by emptying the cache or rebuilding the root. The last two tests need no
 * fixture and check the scroll and gauge arithmetic by numbers.
 */
#include "app/session/AccountProvider.h"
#include "assets/AssetSystem.h"
#include "data/events/GameEvents.h"
#include "features/menus/contents/FieldView.h"
#include "features/menus/contents/FooterView.h"
#include "features/menus/contents/ThumbnailCache.h"
#include "features/menus/currency/HaveCurrencyMultiView.h"
#include "features/menus/gauges/CharacterParameterGaugeModel.h"
#include "features/menus/main/MenuList.h"
#include "foundation/EventBus.h"
#include "foundation/ServiceRegistry.h"
#include "platform/frame/Loop.h"
#include "platform/scene/Search.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/window/Input.h"
#include "tests/ui/UiTest.h"
#include "ui/framework/UIWindow.h"
#include "ui/framework/overlays/TouchBlocker.h"
#include "ui/widgets/UIPreloadResources.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/menus/ContentsUIMediator.h"
#include "world/mediators/menus/MentionInvokeMediator.h"
#include "world/mediators/quests/QuestBoardMediator.h"
#include "world/mediators/quests/QuestGroupSummaryMediator.h"

namespace Tovanel::UI {

namespace {

using Events::ContentType;
using Types::ItemCategory;

struct VeteranAccount : App::AccountProvider {
    // Succeeds within the call, so the fixture's constructor can report the tutorial as completed
    // and go straight on without stepping frames.
    void RequestUpdateTutorialProgress(Types::TutorialProgress, Success success, Answered<int64_t>) override {
        success();
    }
    void RegisterProtocolContract() override {}
    void RequestCharacterIds(Answered<const std::vector<int64_t>&> success,
                             Answered<Types::CharacterListResultCode>) override {
        success({});
    }
};

// The world as the menus meet it.
struct Mediators : World::IMediators, Alive {
    // Compares the exact dynamic type, so asking for a base class finds nothing. A mediator added
    // to the members below must join this list too, or the menus get null for it.
    World::Mediator* FindPublished(const std::type_info& type) override {
        for (World::Mediator* each :
             std::initializer_list<World::Mediator*>{&contents, &board, &currencies, &chapters, &guide})
            if (typeid(*each) == type) return each;
        return nullptr;
    }

    World::ContentsUIMediator contents;
    World::QuestBoardMediator board;
    World::PlayerCurrencyBagMediator currencies;
    World::QuestGroupSummaryMediator chapters;
    World::MentionInvokeMediator guide;
};

// Keeps a log of the traffic to the world in told: "showing " or "field " as the contents come and
// go, and the name of a menu as it opens. Comparing the whole string also catches a notification
// sent twice or out of order.
class Menus : public UiTest {
  protected:
    Menus() {
        auto provider = std::make_unique<VeteranAccount>();
        // Taken before the move hands the provider to the agent. Tests raise account notifications
        // through this pointer, which does not own it.
        account = provider.get();
        App::AccountAgent::Get().Initialize(std::move(provider));
        App::AccountAgent::Get().Startup();
        App::AccountAgent::Get().UpdateTutorialProgress(Types::TutorialProgress::Completed);

        world.contents.NotifyContentsUIShowingState = [this](bool isShowing) {
            told += isShowing ? "showing " : "field ";
            if (isShowing) {
                UIManager::Get()->SwitchToFullScreenCamera();
            } else {
                UIManager::Get()->SwitchToFieldCamera();
            }
        };
        world.contents.NotifyContentsUIOpenMenuState = [this](MenuType menu) { told += NameOf(menu) + ' '; };
        world.currencies.RequestPlayerCurrencyItem = [](ItemCategory category, int32_t,
                                                        World::PlayerCurrencyItemResponse success,
                                                        World::FailedResponse failed) {
            if (category == ItemCategory::GuildCoin) {
                success(38400, -1, -1);
            } else {
                // Only guild coins have an amount. The failure is the other half of the picture:
                // the sub menu is expected to show ― as well as 38,400.
                failed(-1);
            }
        };
        // The handlers are set before the world is registered, and it is registered before the
        // root is built, so the views find a world that already answers.
        Foundation::ServiceRegistry::RegisterService<World::IMediators>(&world);
        root = MakeRoot("ContentsUI");
        // Drops whatever was logged while the root was built, so that a test's expected string
        // starts with its own first action.
        told.clear();
    }

    // The list is absent until the menu has been opened, hence the null check. Waiting for
    // SelectMenu rather than for the list itself skips the fade-in, during which cards are not yet
    // to be chosen.
    void OpenMenu() {
        Fingers::Tap("MenuButton");
        Fingers::WaitUntil(
            [] { return Find<MenuList>() && Find<MenuList>()->State() == MenuList::StateType::SelectMenu; },
            "the cards");
    }
    void OpenSubMenu() {
        OpenMenu();
        // The sub menu's card is out of sight when the menu opens. A drag of 1400 in a fifth of a
        // second sends the stack towards it, and the pause lets the stack come to rest so that the
        // tap meets a card that stands still.
        Fingers::Drag({20, 1700}, {20, 300}, 0.2);
        Fingers::Wait(1.5);
        Fingers::Tap("SubMenuCard/Title");
        WaitForNode("SubMenu");
    }
    bool HasThumbnail(MenuType menu) {
        auto load = root->FindUIBehaviour<ThumbnailCache>()->GetThumbnail(menu);
        // The load is a routine that this wait drives itself: each check steps it once, and Step
        // returns false when it is done. A null result then means that there is no usable picture.
        Fingers::WaitUntil([&] { return !load.Step(); }, "a thumbnail");
        return load.Result() != nullptr;
    }
    void WaitForNode(const std::string& name) {
        // The node's name alone is not enough: while touches are blocked, a tap made right after
        // this wait would be lost.
        Fingers::WaitUntil([&] { return root->CurrentNode()->Name == name && !TouchBlocker::IsBlocking(); },
                           name);
    }

    Mediators world;
    App::IAccountProvider* account;
    Ref<UIRoot> root;
    std::string told;
};

TEST_F(Menus, ACardOpensItsContentAndShowsItAsItWasLeft) {
    OpenSubMenu();
    EXPECT_TRUE(Fingers::Shows("その他") && Fingers::Shows("38,400") && Fingers::Shows("―"));
    OpenMenu();
    EXPECT_TRUE(Fingers::WaitFor("SubMenuCard/ThumbnailImage").Get<RawImage>()->IsEnabled());

    Fingers::Tap("SubMenuCard/Title");
    WaitForNode("SubMenu");
    Fingers::Tap("Close");
    WaitForNode("Base");
    // The sub menu was opened twice and is named twice, but the visit counts as one: "showing" is
    // told at its start and "field" at its end, with nothing in between for going back to the main
    // menu.
    EXPECT_EQ(told, "showing SubMenu SubMenu field ");
    Fingers::Wait(0.3);
    EXPECT_FALSE(FindByName("MenuFader")->Get<RawImage>()->IsEnabled());
    EXPECT_FALSE(Fingers::Shows("Close") || Fingers::Shows("Header"));
}

TEST_F(Menus, TheWheelTurnedUpBringsTheCardsAbove) {
    OpenMenu();
    const float before = Fingers::PlaceOf("JobCard/Title").y;
    Fingers::TurnWheel(1);
    Fingers::Wait(1.5);
    // Cards from above come into view by moving down, and y grows upwards, so the title's y must
    // fall.
    EXPECT_LT(Fingers::PlaceOf("JobCard/Title").y, before - 100);
}

TEST_F(Menus, TheCardsThatAreUnseenAreCountedWithTheirMarkAndATouchBringsThem) {
    Foundation::EventBus::Post(Events::NewWeaponEvent{true});
    OpenMenu();
    Fingers::WaitFor("More");
    EXPECT_TRUE(Fingers::Shows("WeaponDeckEditCard/NewMark"));
    // The marked card is itself in view, so it is not among those that More counts. After
    // scrolling to the other end it is out of sight, and Earlier has to carry the mark instead.
    EXPECT_FALSE(Fingers::Shows("More/NewMark"));
    EXPECT_FALSE(Fingers::Shows("SubMenuCard/Title") || Fingers::Shows("Earlier"));
    // The limit of nine taps makes a button that never goes away fail the checks below instead of
    // hanging the test.
    for (int taps = 0; taps < 9 && Fingers::Shows("More"); ++taps) {
        Fingers::Tap("More");
        Fingers::Wait(1.5);
    }
    EXPECT_TRUE(Fingers::Shows("SubMenuCard/Title"));
    EXPECT_TRUE(Fingers::Shows("Earlier/NewMark"));
    for (int taps = 0; taps < 9 && Fingers::Shows("Earlier"); ++taps) {
        Fingers::Tap("Earlier");
        Fingers::Wait(1.5);
    }
    EXPECT_TRUE(Fingers::Shows("WeaponDeckEditCard/Title"));
}

TEST_F(Menus, AWideWindowSquashesNoCardsPicture) {
    Device::SetScreen({.Width = 1920, .Height = 1080});
    OpenMenu();
    const SceneObject& picture = Fingers::WaitFor("JobCard/DummyImage");
    const Rect seen = picture.Get<Image>()->GetSprite()->Rectangle();
    const glm::vec2 size = picture.Get<Rectangle>()->Size();
    // Compares the proportions of the sprite with those of the rectangle it is drawn in; they
    // differ once the picture is stretched in one direction.
    EXPECT_NEAR(seen.Width / seen.Height, size.x / size.y, 0.2);
}

TEST_F(Menus, ADragThatBeginsWhileTheCardsComeInOpensNone) {
    Fingers::Tap("MenuButton");
    Fingers::WaitUntil([] { return Find<MenuList>()->State() == MenuList::StateType::FadeIn; }, "the cards");
    // Starts during the fade-in and goes on for a second, so its release comes later than its
    // press was meant to count. Had the release been taken for a tap, the list would have left
    // SelectMenu.
    Fingers::Drag({540, 1000}, {540, 1300}, 1);
    Fingers::Wait(1);
    EXPECT_EQ(Find<MenuList>()->State(), MenuList::StateType::SelectMenu);
}

TEST_F(Menus, ASignLetsTheGuideSpeakUntilTheStoryIsFarEnough) {
    std::vector<Types::QuestGroupSummary> reached{{.MasterQuestGroupId = 1}};
    // Answers from reached by reference, so adding a group below changes the next answer without
    // another notification.
    world.chapters.RequestQuestGroupSummaries = [&](Types::QuestGroupCategory,
                                                    World::QuestGroupSummariesResponse success,
                                                    World::FailedResponse) { success(reached); };
    world.guide.RequestMentionInvokeShowHandler = [this](int32_t id) {
        told += Format("mention {0} ", id);
        return true;
    };
    Show(R"({"children": [{
        "template": "kit/Button", "name": "Sign", "size": [400, 120], "at": "MiddleCenter",
        "CallGacha": {"button": "#Sign", "tableMentionParam": [{"questGroupId": 1, "mentionId": 5}, {"questGroupId": 2}]}
    }]})");
    Fingers::Tap("Sign");
    Fingers::Wait(0.3);
    // With group 1 alone, its entry makes the guide say mention 5 and nothing opens. Once group 2
    // is reached as well, whose entry names no mention, the same tap goes on to Gacha.
    EXPECT_EQ(told, "mention 5 ");

    reached.push_back({.MasterQuestGroupId = 2});
    Fingers::Tap("Sign");
    WaitForNode("Gacha");
    EXPECT_EQ(told, "mention 5 showing ");
}

TEST_F(Menus, EveryWayOutOfTheMainMenuLeadsToTheField) {
    const std::function<void()> ways[] = {[] { Fingers::Tap("CloseButton"); },
                                          [] { Fingers::Tap({20, 1000}); }, &Fingers::Back};
    for (const auto& leave : ways) {
        OpenMenu();
        // The Ref is held past the closing so that the same image can be asked again: it must have
        // a sprite while the menu is open and have given it up afterwards.
        const Ref<Image> picture = Fingers::WaitFor("CookCard/DummyImage").Get<Image>();
        EXPECT_TRUE(picture->GetSprite());
        leave();
        WaitForNode("Base");
        EXPECT_FALSE(Fingers::Shows("MenuHeader") || picture->GetSprite());
    }
    // With the quest already won the menu does not stay: it reaches Menu and returns to Base
    // without a tap. That adds the fourth "showing field " to the three from the loop.
    world.board.RequestTryGetCurrentQuestState = [] {
        return World::CurrentQuestState{Types::QuestState::Success};
    };
    Fingers::Tap("MenuButton");
    WaitForNode("Menu");
    WaitForNode("Base");
    EXPECT_EQ(told, "showing field showing field showing field showing field ");
}

TEST_F(Menus, AContentThatCannotBeHadLeadsBackToTheField) {
    // Changes this root's own blueprint, and has to do so before the card is tapped, since the
    // window's path is read from the node.
    static_cast<SubWindowNode*>(root->Blueprint().GetNodeFromName("DeckEdit"))->Door.window = "ui/Nowhere";
    OpenMenu();
    Fingers::Tap("WeaponDeckEditCard/Title");
    WaitForNode("Base");
    EXPECT_FALSE(Fingers::Shows("WeaponDeckEditCard"));
}

TEST_F(Menus, ASealedShopHasNoCardAndAStoppedContentStaysShut) {
    // The two lists differ in effect: a sealed content loses its card, while a banned one keeps it
    // but the tap leads nowhere. Both are raised before the menu is opened.
    account->NotifySyncSealedContents.Raise({ContentType::ShopMenu});
    account->NotifyBannedContentsUpdate.Raise({ContentType::CollectionBonusWindow});
    OpenMenu();
    EXPECT_FALSE(FindByName("ShopCard"));
    Fingers::Tap("CollectionBonusCard/Title");
    // Leaves time for a wrong opening to show itself, as the node would still be Menu right after
    // the tap in either case.
    Fingers::Wait(1);
    EXPECT_EQ(root->CurrentNode()->Name, "Menu");
}

TEST_F(Menus, ACardStaysUnderTheFinger) {
    OpenMenu();
    const glm::vec2 from = Fingers::PlaceOf("CookCard/Title") - glm::vec2(0, 100);
    const auto height = [] { return FindByName("CookCard")->WorldPosition().y; };
    const int64_t finger = Input::Press(from);
    Loop::Step(1.0 / 60);
    Input::Move(finger, from - glm::vec2(0, 60));
    Loop::Step(1.0 / 60);
    // Measured only after the first move of 60, so that what is needed to recognise a drag does
    // not count. The ten moves of 30 that follow must then carry the card by 300, within 1.
    const float before = height();
    for (int step = 1; step <= 10; ++step) {
        Input::Move(finger, from - glm::vec2(0, 60 + 30 * step));
        Loop::Step(1.0 / 60);
    }
    EXPECT_NEAR(before - height(), 300, 1);
}

TEST_F(Menus, TheWorldDecidesAboutTheMenuButtonAndTheQuitDialog) {
    world.contents.NotifyBlockMainMenuAccess.Raise();
    Fingers::Tap(Fingers::PlaceOf("MenuButton"));
    Fingers::Back();
    Fingers::Wait(0.5);
    EXPECT_EQ(told, "");
    // Back brings up no quit dialog either: that stays shut until the world unblocks it below.
    EXPECT_TRUE(FindAll<UIWindow>().empty());

    world.contents.NotifyUnblockAppQuitDialogAccess.Raise();
    Fingers::Back();
    Fingers::WaitFor("DialogPrimaryButton");
    // The dialog is already open when it is blocked again, so its button must heed the state at
    // the moment of the tap and not the one in which the dialog appeared.
    world.contents.NotifyBlockAppQuitDialogAccess.Raise();
    Fingers::Tap("DialogPrimaryButton");
    Settle();
    EXPECT_FALSE(Loop::IsQuitting());

    world.contents.NotifyUnblockMainMenuAccess.Raise();
    Foundation::EventBus::Post(Events::NewWeaponEvent{true});
    EXPECT_TRUE(Fingers::Shows("NEW"));
    OpenMenu();
    EXPECT_TRUE(Fingers::Shows("WeaponDeckEditCard/NEW"));
    EXPECT_FALSE(Fingers::Shows("CookCard/NEW"));
}

TEST_F(Menus, TheSubMenuOpensItsWindowsAboveItsOwnWayOut) {
    OpenSubMenu();
    Fingers::Tap("GuildCoinButton");
    Fingers::WaitFor("Have/38,400");
    Fingers::Tap("UseButton");
    Fingers::WaitFor("Explanation");
    // Explanation lies above Have, and both close by a button of the same name. Waiting for each
    // to go keeps the next tap from landing on the one that is leaving. The last Close, after the
    // loop, is the sub menu's own.
    for (const char* closed : {"Explanation", "Have"}) {
        Fingers::Tap("Close");
        Fingers::WaitUntilGone(closed);
        Settle();
    }
    Fingers::Tap("TitleButton");
    Fingers::Tap("DialogQuietButton");
    Settle();
    Fingers::Tap("Close");
    WaitForNode("Base");
}

TEST_F(Menus, CurrenciesTakeTurnsOnPagesAndFollowTheirAmounts) {
    Finish([]() -> Routine<> { co_await UIPreloadResources::Initialize(); }());
    const auto load = Foundation::AssetSystem::InstantiateAsync("ui/menus/CurrencyPages", &root->Object());
    Fingers::WaitUntil([&] { return load.IsCompleted(); }, "the header");
    std::vector<ItemValue> items{
        {ItemCategory::Ticket, 1}, {ItemCategory::GuildCoin}, {ItemCategory::RozizIvuvo}};
    // Setup is given the items already in the order of ComesBefore, which decides the slots and
    // pages checked below.
    std::ranges::sort(items, &HaveCurrencyMultiView::ComesBefore);
    load.Result()->Get<HaveCurrencyMultiView>()->Setup(items);
    // A request for tickets fails in this fixture, so the 12 can only come from this notification.
    world.currencies.NotifyCurrencyItemHandler.Raise(ItemCategory::Ticket, 1, 12, -1, -1);

    Fingers::Wait(1);
    // Looks at about 1, 3.4 and 5.8 seconds, once per page: coins, tickets, and coins again after
    // the turn back to the start.
    for (const bool isFirstPage : {true, false, true}) {
        EXPECT_EQ(Fingers::Shows("Slot2/38,400"), isFirstPage);
        EXPECT_EQ(Fingers::Shows("Slot3/12"), !isFirstPage);
        Fingers::Wait(2.4);
    }
}

TEST_F(Menus, AStoredThumbnailIsTakenOnlyByItsCharacterAndWhileItIsWhole) {
    ThumbnailCache& cache = *root->FindUIBehaviour<ThumbnailCache>();
    const auto isFound = [&] {
        // Ends the cache first so that the picture is read from its file again. Otherwise one
        // still held in memory would hide the change of character or the damaged byte.
        cache.OnEnd();
        return HasThumbnail(MenuType::Shop);
    };
    EXPECT_FALSE(isFound());
    cache.Capture(MenuType::Shop);
    EXPECT_TRUE(isFound());
    // Another search code must neither see the picture nor share its place: the capture made under
    // it has to leave the first character's own intact.
    account->NotifySyncCharacterInfo.Raise({.SearchCode = "another's"});
    EXPECT_FALSE(isFound());
    cache.Capture(MenuType::Shop);
    account->NotifySyncCharacterInfo.Raise({});
    EXPECT_TRUE(isFound()) << "the other's has taken its place";

    const std::string path = ThumbnailCache::MakeThumbnailPath(MenuType::Shop, ".dat");
    std::string bytes = *Files::ReadAll(path);
    // 432 by 768 with three bytes each is 995,328 bytes, so the file holds nothing besides the
    // pixels.
    EXPECT_EQ(bytes.size(), 432u * 768 * 3);
    // Flips one bit and leaves the size as it was, so a check of the length alone would accept the
    // file.
    bytes[7] ^= 1;
    ASSERT_TRUE(Files::WriteAll(path, bytes));
    EXPECT_FALSE(isFound());
}

TEST_F(Menus, AThumbnailWaitsWhileTheWindowHasAnotherShape) {
    root->FindUIBehaviour<ThumbnailCache>()->Capture(MenuType::Shop);
    // The other shape comes first on purpose: finding the picture again at 1920 shows that it was
    // only passed over at 2400 and not deleted.
    for (const int height : {2400, 1920}) {
        Device::SetScreen({.Height = height});
        EXPECT_EQ(HasThumbnail(MenuType::Shop), height == 1920);
    }
}

TEST_F(Menus, TheMarkOfANewWeaponOutlastsARestartUntilTheDeckHasBeenOpened) {
    for (const bool isNew : {true, false}) {
        Foundation::EventBus::Post(Events::NewWeaponEvent{isNew});
        // The root must be gone before the new one is made. The event is not posted again, so the
        // new button can know of it only from what was stored.
        UIManager::Get()->DestroyUIRoot("ContentsUI");
        Fingers::Wait(0.1);
        root = MakeRoot("ContentsUI");
        EXPECT_EQ(Fingers::Shows("MenuButton/NEW"), isNew);
    }
}

TEST(MenuScroll, CardsFallFromThePileAndTheStackComesToRestWithinItsEnds) {
    const float origin = MenuScroll::CalcOriginOffset(1920);
    // The origin is where the card at 0 lies at -520 in full size. Five further on it is at -145,
    // and from ten on it stays at -20 with a scale of 0.9, which is the pile.
    for (const auto& [card, height, scale] :
         {std::tuple(0, -520, 1.0f), {1, -145, 0.9707f}, {2, -20, 0.9f}, {3, -20, 0.9f}}) {
        EXPECT_EQ(MenuScroll::HeightOf(0, origin + 5 * float(card)), height);
        EXPECT_NEAR(MenuScroll::ScaleAt(float(height)), scale, 1e-4);
    }
    // The stack rests between 0 and 45, so -3 returns to 0 and 70 to 45. A negative delta raises
    // Position: from 40, -500 runs into the end at 45, while 10 takes 20 down to 17.7.
    for (const auto& [from, delta, rest] :
         {std::tuple(-3.f, 0.f, 0.f), {70, 0, 45}, {40, -500, 45}, {20, 10, 17.7f}}) {
        MenuScroll scroll{from, delta};
        for (int step = 0; step < 400; ++step) {
            scroll.Coast(10);
            // Holds from the first step on: a start at 70 must be brought to 50 at once, and a
            // fast run may pass 45 by no more than 5.
            ASSERT_LE(scroll.Position, 50);
        }
        EXPECT_NEAR(scroll.Position, rest, 0.01) << from;
    }
}

TEST(GaugeParameter, WhatExceedsTheLimitIsCutFromTheWeaponFirst) {
    const struct {
        GaugeParameter parameter;
        std::array<float, 3> shares;
    } cases[] = {{{10, 20, 30, 100, 100, 100}, {0.1f, 0.2f, 0.3f}},
                 {{10, 20, 30, 40, 100, 100}, {0.1f, 0.2f, 0.1f}},
                 {{50, 20, 30, 40, 100, 100}, {0.4f, 0, 0}},
                 {{10, 20, 30, 100, 100, 0}, {}},
                 {{0, 0, 0, 100, 100, 100}, {}}};
    // The first three numbers are amounts and the fourth their limit. With 10, 20 and 30 against
    // 40, the third keeps only 10 and its share falls from 0.3 to 0.1. With 50 first, the first
    // alone fills the limit. A last number of 0 must give shares of zero.
    for (const auto& [parameter, shares] : cases)
        for (size_t i = 0; i < 3; ++i)
            EXPECT_NEAR(parameter.SharesAt(float(parameter.Total()))[i], shares[i], 1e-5);
}

}

}
