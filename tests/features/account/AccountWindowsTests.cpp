/*
 * Plays through buying, restoring purchases and moving an account to another device, by tapping
 * the real windows against servers run by the test. A test usually enters the game, tells the
 * servers how to misbehave, taps, and answers the dialogs in the order of their ids. Results are
 * read from the screen and, where that is not enough, from the server's own account. Those
 * accounts outlive a restart of the game, which is what the tests of lost purchases and of
 * restoring build on.
 */
#include "account/sdk/LinkAuth.h"
#include "app/session/AccountAgent.h"
#include "features/menus/currency/CurrencyHeader.h"
#include "platform/frame/Clock.h"
#include "platform/system/Files.h"
#include "server/belongings/Character.h"
#include "tests/app/scenes/SceneTest.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/OpenContent.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/input/InputField.h"

using namespace Platform;
using App::AccountAgent;

namespace {

class AccountWindows : public SceneTest {
  protected:
    // Empties the field directly first, since typing adds to what is there. The short wait lets
    // the tap take effect before the keys come.
    static void Fill(std::string_view field, std::string_view text) {
        Need(Fingers::WaitFor(field).Get<Tovanel::UI::Utility::InputField>()).SetText("");
        Fingers::Tap(field);
        Fingers::Wait(0.1);
        Fingers::Type(text);
        Fingers::Return();
    }

    // The caption is a child of the button, so the button is looked for above it.
    static bool CanBeTapped(std::string_view caption) {
        return Need(Fingers::WaitFor(caption).GetAbove<Tovanel::UI::UIButton>()).IsInteractable();
    }

    // Old enough to buy without a question.
    Server::Account& EnterAsAdult() {
        Enter();
        Server::Account& account = *servers->Accounts.OfCharacter(AccountAgent::CurrentCharacterId());
        // Entering comes first because it provides the character whose account is changed here.
        // With a birth month known to the server, no age dialog comes between the tap and the
        // store.
        EXPECT_TRUE(servers->Accounts.Change(account, [&] {
            account.Link.BirthYear = 1990;
            account.Link.BirthMonth = 1;
        }));
        return account;
    }

    static void OpenBackup() {
        OpenContent("SubMenu");
        Fingers::Tap("BackupButton");
    }

    // From the only letter that the servers have written.
    std::string Passcode() const {
        const std::filesystem::directory_iterator mail(folder + "/players/mail");
        const std::string letter = *Files::ReadAll(mail->path()), label = "パスコード: ";
        return letter.substr(letter.find(label) + label.size(), 8);
    }
};

TOUR(AccountWindows, AChildGivesItsAgeBuysAndMeetsTheLimitOfTheMonth) {
    constexpr int32_t birthMonth = 180010000, parents = 180010002, store = 180050000;
    Enter();
    Fingers::Tap("プレゼント");
    Fingers::WaitFor("プレゼント履歴");
    Pass(1);
    Fingers::Back();
    Fingers::WaitUntilGone("GiftButton");
    Fingers::Tap("CurrencySwitch");
    NotePicture("panel: currencies");
    Fingers::Tap("CurrencyHeader/RozizIvuvo");
    Fingers::WaitFor("Balance/300");
    EXPECT_TRUE(Fingers::Shows("SalesPeriod"));
    NotePicture("store");
    for (const char* notice : {"ShikinButton", "TokusyoButton"}) {
        Fingers::Tap(notice);
        Fingers::WaitFor("WebView");
        Pass(1);
        NotePicture("store: a notice");
        Fingers::Back();
        Fingers::WaitUntilGone("WebView");
    }

    Fingers::Tap("Purchase/PurchaseButton", 0);
    ASSERT_EQ(NextDialog(), birthMonth);
    // Reckoned from the current year, so the player is twelve whenever the test runs. The year
    // alone does not yet free the button.
    Fill("YearInputField", std::to_string(Clock::LocalTime(Clock::UtcMilliseconds()).Year - 12));
    EXPECT_FALSE(CanBeTapped("決定"));
    NotePicture("store: birth month");
    Fill("MonthInputField", "4");
    Fingers::Tap("決定");
    NotePicture("store: a child is asked", 1.5);
    Answer(parents, "はい");
    NotePicture("store: pay", 1.5);
    Answer(store, "購入する");
    Fingers::WaitFor("Balance/800");
    Fingers::WaitFor("竜晶石 500個を購入しました");
    NotePicture("store: bought");
    const auto& gifts = servers->Stage.Of(AccountAgent::CurrentCharacterId()).Gifts;
    // The first purchase brings exactly one gift with this ending.
    EXPECT_EQ(
        std::ranges::count_if(gifts, [](const auto& gift) { return gift.Message.ends_with("おまけです。"); }),
        1);

    Fingers::Tap("PurchaseButton", 1);
    Answer(parents, "はい");
    Answer(store, "キャンセル");
    Answer(180020003, "OK");
    Fingers::Tap("PurchaseButton", 2);
    Answer(parents, "はい");
    NotePicture("store: the month's limit", 1.5);
    Answer(180020009, "OK");

    // What was paid but has not arrived comes by the window's own button, also one thing without the other.
    std::string missing = ":gems";
    // Orders whose body contains the text fail, and others pass through untouched. The text is
    // captured by reference, so changing it below narrows the failure without a new handler.
    servers->Http.Instead([&](const Server::HttpRequest& request) -> std::optional<Server::HttpAnswer> {
        if (request.Path != "/purchase/orders" || request.Body.find(missing) == std::string::npos)
            return std::nullopt;
        return Server::HttpAnswer{.Status = 500};
    });
    for (const size_t product : {0, 1}) {
        Fingers::Tap("PurchaseButton", product);
        Answer(parents, "はい");
        Answer(store, "購入する");
        Answer(180020015, "OK");
    }
    // Now just one of the two paid orders keeps failing. The other brings 2,200, from 800 to
    // 3,000.
    missing = ":gems1";
    Fingers::Tap("RestoreButton");
    Fingers::WaitFor("購入を復元しました");
    Answer(180030003, "OK", "store: one purchase is still missing");
    Fingers::WaitFor("Balance/3,000");
    // With the handler gone, the last order arrives and adds its 500. A further try then finds
    // nothing left to restore.
    servers->Http.Instead({});
    Fingers::Tap("RestoreButton");
    Fingers::WaitFor("Balance/3,500");
    Fingers::Tap("RestoreButton");
    Fingers::WaitFor("復元する購入はありませんでした");

    Fingers::Tap("Purchase/Close");
    Fingers::WaitUntilGone("RestoreButton");
    Fingers::WaitFor("GiftButton");
    OpenContent("SubMenu");
    Fingers::Tap("RozizIvuvoButton");
    // Paid and free add up to the 3,500 shown in the store.
    Fingers::WaitFor("Paid/2,960");
    NotePicture("balance");
    EXPECT_TRUE(Fingers::Shows("Free/540"));
}

TEST_F(AccountWindows, ALateBalanceStandsOverNoPurchaseAndWhatIsPaidArrivesWithTheNextLogin) {
    constexpr int32_t store = 180050000;
    Server::Account& account = EnterAsAdult();
    // Holds back the answer to the balance request while a purchase goes through. When the old
    // balance comes at last, it must not replace the 500 already shown.
    servers->Tell("/purchase/balance late 12");
    Tovanel::UI::OpenPurchaseWindow(Types::PurchaseRoute::Shop);
    Fingers::Tap("Purchase/PurchaseButton", 0);
    Answer(store, "購入する");
    Fingers::WaitFor("Balance/500");
    Pass(12);
    EXPECT_TRUE(Fingers::Shows("Balance/500"));

    // Leaves a purchase paid but undelivered. Forgetting the instructions afterwards lets the next
    // login deliver it.
    const auto loseAPurchase = [&] {
        servers->Tell("/purchase/orders hang-up\n/purchase/orders/identifier late 0");
        Fingers::Tap("PurchaseButton", 1);
        Answer(store, "購入する");
        Answer(180020015, "OK");
        servers->Forget();
    };
    loseAPurchase();
    RestartGame();
    Enter();
    Fingers::WaitFor("購入を復元しました");
    // The wallet counts the paid part alone: 480 of the first product's 500 and 2,000 of the
    // second's 2,200.
    EXPECT_EQ(account.Wallet.HardPoint, 2480);

    // It is his also when somebody else brings it, who hears nothing of it.
    WatchDialogs();
    Tovanel::UI::OpenPurchaseWindow(Types::PurchaseRoute::Shop);
    loseAPurchase();
    // Without its token the device enters as somebody else, while the undelivered purchase is
    // still stored on it.
    QuelorLink::LinkAuth::Get().ClearLinkDeviceToken();
    RestartGame();
    Enter();
    // Nothing on the screen tells of this delivery, so the server's wallet is watched instead, for
    // at most a hundred short steps.
    for (int tenths = 0; account.Wallet.HardPoint == 2480 && tenths < 100; ++tenths) Step(0.1);
    EXPECT_GT(account.Wallet.HardPoint, 2480);
    Pass(1);
    EXPECT_FALSE(Fingers::Shows("購入を復元しました"));
}

TEST_F(AccountWindows, WhoRestoresAPurchaseWhoseDeliveryWasNotToldReadsThatItHasArrived) {
    EnterAsAdult();
    Tovanel::UI::OpenPurchaseWindow(Types::PurchaseRoute::Shop);
    servers->Http.Spoil([](const Server::HttpRequest& request, Server::HttpAnswer& answer) {
        // The server has handled the order by now and just its answer is lost. The game must
        // therefore take an order that was already delivered for a success.
        if (request.Path == "/purchase/orders") answer.Trouble = Server::HttpAnswer::Trouble::Close;
    });
    Fingers::Tap("Purchase/PurchaseButton", 0);
    Answer(180050000, "購入する");
    Answer(180020015, "OK");
    servers->Http.Spoil({});
    Fingers::Tap("RestoreButton");
    Fingers::WaitFor("購入を復元しました");
}

TEST_F(AccountWindows, AStoreWithoutItsListSaysSoAndCloses) {
    Enter();
    servers->Tell("/purchase/product/list error 1");
    Tovanel::UI::OpenPurchaseWindow(Types::PurchaseRoute::Shop);
    Answer(180040000, "OK");
    Fingers::WaitUntilGone("RestoreButton");
}

TEST_F(AccountWindows, ASilentServerEndsThePurchaseAndNotTheGame) {
    Enter();
    Tovanel::UI::OpenPurchaseWindow(Types::PurchaseRoute::Shop);
    Fingers::WaitFor("PurchaseButton");
    servers->Tell("/purchase/account_status silent");
    Fingers::Tap("PurchaseButton");
    Answer(180000000, "OK");
    // The window must still respond after the failed request, so closing it is part of the test.
    Fingers::Tap("Purchase/Close");
}

TEST_F(AccountWindows, ABackupThatCannotBeAskedForLeadsBackToTheMenu) {
    Enter();
    servers->Tell("/auth/registration error 1");
    OpenBackup();
    Answer(190010000, "OK");
    // The same button works once the server answers again, so the failure has left nothing behind.
    servers->Forget();
    Fingers::Tap("BackupButton");
    EXPECT_EQ(NextDialog(), 190000001);
}

TOUR(AccountWindows, ABackupByMailBringsTheCharacterToAnotherDevice) {
    Enter();
    const int64_t character = AccountAgent::CurrentCharacterId();
    OpenBackup();
    ASSERT_EQ(NextDialog(), 190000001);
    EXPECT_FALSE(CanBeTapped("登録する"));
    NotePicture("backup");
    Fill("EmailInputField", "mina@luluca.example");
    Fingers::Tap("登録する");
    ASSERT_EQ(NextDialog(), 190020000);
    Fingers::WaitFor("mina@luluca.example");
    NotePicture("backup: made");
    Fingers::Tap("DismissButton");
    const std::string first = Passcode();
    // Passcode() needs a folder with a single letter, and reissuing below writes a second one.
    std::filesystem::remove_all(folder + "/players/mail");

    Fingers::Tap("BackupButton");
    NotePicture("backup: there is one", 1.5);
    Answer(190000002, "削除する");
    Answer(190030001, "いいえ");
    Fingers::Tap("BackupButton");
    Answer(190000002, "パスコード再発行");
    Answer(190030000, "はい");
    Answer(190040000, "OK");

    ChangeDevice();
    WatchDialogs();
    EnterTitle();
    Fingers::Tap("SupportMenuButton");
    Fingers::Tap("RestoreButton");
    Fill("EmailInputField", "mina@luluca.example");
    Fill("PassCodeInputField", first);
    // Who taps beside the window has written enough, and no more.
    Fingers::Tap("PassCodeInputField");
    Fingers::Wait(0.1);
    Fingers::Tap({540, 1800});
    Fingers::Wait(0.5);
    Fingers::Tap("Restore/RestoreButton");
    // The id 190060000 reports success and higher ones a failure. The first passcode has been
    // replaced and must no longer work.
    EXPECT_GT(NextDialog(), 190060000);
    Fingers::Tap("OK");
    // As a Japanese input method writes it.
    std::string wide;
    for (const char digit : Passcode())
        wide += std::string("\uff10").replace(2, 1, 1, char(0x90 + digit - '0'));
    Fill("EmailInputField", "Mina@Luluca.example");
    Fill("PassCodeInputField", wide);
    Fingers::Tap("Restore/RestoreButton");
    Answer(190060000, "OK");
    Fingers::WaitUntilGone("PassCodeInputField");
    Fingers::Tap("Close");
    Enter();
    EXPECT_EQ(AccountAgent::CurrentCharacterId(), character);
    // The restored device joins the old account and leaves no second one on the server.
    EXPECT_EQ(CountAccounts(), 1);

    OpenBackup();
    Answer(190000002, "削除する");
    Answer(190030001, "はい");
    Answer(190050000, "OK");
    // Deleting the backup also has to clear the passcode on the server, not just in the window.
    EXPECT_EQ(servers->Accounts.OfCharacter(character)->Link.PasscodeDigest, "");
}

TEST_F(AccountWindows, ARestoreReplacesNoAccountWithoutAQuestion) {
    constexpr int32_t Replace = 700010004;
    Enter();
    const std::string token = QuelorLink::LinkAuth::Get().GetLinkDeviceToken();
    RestartGame();
    WatchDialogs();
    EnterTitle();
    Fingers::Tap("SupportMenuButton");
    Fingers::Tap("RestoreButton");
    Fill("EmailInputField", "mina@luluca.example");
    Fill("PassCodeInputField", "123456");
    Fingers::Tap("Restore/RestoreButton");
    // This device already holds an account, so the game asks before it sends anything. Declining
    // leaves the form open for another try.
    Answer(Replace, "引き継がない");
    Fingers::Wait(1);
    EXPECT_FALSE(HasDialogs()) << "nothing is asked of the servers";
    Fingers::Tap("Restore/RestoreButton");
    Answer(Replace, "引き継ぐ");
    EXPECT_GT(NextDialog(), 190060000) << "nobody has that address";
    // Agreeing alone gives nothing up: the restore failed, so the device keeps the account it had.
    EXPECT_EQ(QuelorLink::LinkAuth::Get().GetLinkDeviceToken(), token);
}

}
