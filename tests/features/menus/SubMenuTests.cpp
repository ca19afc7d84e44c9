/*
 * Tests the windows that open from the sub menu. SubMenuWindows opens them on their own and checks
 * what a window does with its input: options applied and stored, one answer per offer, an empty
 * window when its text cannot be had. SubMenuInTown enters the running game first, so that the
 * windows fill from the test servers, and shapes those answers by making one late or failing it.
 * The tours also take pictures on the way, and each window opened has to be closed again before
 * the next row can be tapped.
 */
#include "app/session/AccountAgent.h"
#include "data/patch/PatchDownloadAgent.h"
#include "data/savedata/HelpSaveData.h"
#include "data/savedata/OptionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "data/sound/SoundOptions.h"
#include "features/menus/pages/TextViewParam.h"
#include "platform/system/Apps.h"
#include "platform/system/System.h"
#include "tests/TestGame.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"
#include "tools/fingers/OpenContent.h"

namespace Tovanel::UI {

namespace {

using namespace Fingers;
using Data::SaveDataManager;

class SubMenuWindows : public UiTest {};

TEST_F(SubMenuWindows, VolumesAreHeardAtOnceAndOptionsStoredAtTheEnd) {
    const auto music = [] { return Sound::GetCategoryVolumeFromOption(Sound::SoundOptionCategory::Music); };
    Open("ui/menus/Options");
    const glm::vec2 middle = PlaceOf("BgmSlider/Slider");
    // Dragging to the left edge brings the volume to zero, which shows the same mark as muting. A
    // later tap on the middle sets it to about 0.5, and that value is the yardstick for the checks
    // below.
    Drag(middle, {1, middle.y});
    EXPECT_TRUE(Shows("BgmSlider/VolumeOff"));
    Tap(PlaceOf("BgmSlider/Mute"));
    EXPECT_TRUE(Shows("BgmSlider/VolumeOff")) << "at zero it stays muted";
    Tap(middle);
    EXPECT_NEAR(music(), 0.5, 0.05);

    Tap("BgmSlider/Mute");
    Drag(middle, middle + glm::vec2(60, 0));
    // While muted the slider ignores the drag of 60, so unmuting must bring back 0.5 and not a
    // higher volume.
    EXPECT_EQ(music(), 0);
    Tap("BgmSlider/Mute");
    EXPECT_NEAR(music(), 0.5, 0.05) << "the muted slider has not moved";

    Tap("VoiceSlider/Mute");
    Tap("最多");
    Tap("省電力");
    Tap("オフ");
    Back();
    WaitUntilGone("音量");
    Settle();

    // What was stored is preset, and so survives a visit without changes.
    Open("ui/menus/Options");
    Back();
    WaitUntilGone("音量");
    Settle();
    auto& saved = *SaveDataManager::Get().TryGet<Data::OptionSaveData>();
    // Load reads the stored data back, so the checks below see what was written and not what the
    // window had left in memory.
    saved.Load();
    EXPECT_NEAR(saved.VolumeConfig().Music, 0.5, 0.05);
    EXPECT_TRUE(saved.VolumeConfig().MuteVoice);
    EXPECT_EQ(saved.CharacterViewDisplayLevel(), 5);
    EXPECT_EQ(saved.FpsLevel(), 1);
    EXPECT_FALSE(saved.DitherEnable());

    // A game that is closed meanwhile stores them too.
    Open("ui/menus/Options");
    Tap("なめらか");
    // Called for its effect, with the answer ignored: the window is still open, and being asked is
    // what makes it store the new level.
    System::MayQuit();
    saved.Load();
    EXPECT_EQ(saved.FpsLevel(), 3);
}

TOUR(SubMenuWindows, TheDownloadOfferGivesExactlyOneAnswer) {
    for (const std::string expected : {"ダウンロード", "あとで", "cancel"}) {
        // The callbacks append, so a second answer would make the string longer and a wrong one
        // would change it. They hold this local by reference, which is why the window must be gone
        // and settled before the round ends.
        std::string answers;
        OpenByKey("DownloadConfirmUI", Network::DownloadConfirmOrder{[&] { answers += "ダウンロード"; },
                                                                     [&] { answers += "あとで"; },
                                                                     [&] { answers += "cancel"; }, 12});
        WaitFor("12MB");
        if (expected == "cancel") NotePicture("download offer");
        if (expected == "cancel") {
            Back();
        } else {
            Tap(expected);
        }
        WaitUntilGone("12MB");
        Settle();
        EXPECT_EQ(answers, expected);
    }
}

TEST_F(SubMenuWindows, WhatCannotBeFetchedLeavesAnEmptyWindowThatCloses) {
    OpenByKey("TextViewPopupUI",
              TextViewParam{.Url = "file:///no/such/text", .Strings = {"unused"}, .Caption = "Notes"});
    // The address takes precedence over Strings: when it cannot be read, the given text does not
    // step in.
    EXPECT_FALSE(Shows("unused"));
    Back();
    WaitUntilGone("Notes");
    Settle();

    OpenByKey("OtherItemListUI");
    EXPECT_TRUE(Shows("読み込めませんでした"));
}

class SubMenuInTown : public TestGame {};

TEST_F(SubMenuInTown, ABagThatIsMissingAmongTheOtherItemsIsToldOfAndJoinsThemLate) {
    Enter();
    servers->Stage.Give(App::AccountAgent::CurrentCharacterId(), Types::ItemCategory::ExperienceMaterial, 2,
                        3);
    servers->Tell("/character/experience_material/list late 12");
    OpenContent("SubMenu");
    Tap("その他のアイテム");
    WaitFor("復活の羽", 12);
    WaitFor("読み込めませんでした");
    // The late list must not hold up the rest: the other items and the message are already there,
    // and the missing item joins them in the open window.
    EXPECT_FALSE(Shows("青のといし"));
    WaitFor("青のといし");
}

TOUR(SubMenuInTown, TheSubMenusHelpComesOnceAndEachOfItsRowsOpens) {
    const auto look = [&](const char* button, const char* what) {
        Tap(button);
        WaitFor(what);
        Pass(1);
        NotePicture(button);
    };
    const auto close = [&] {
        Back();
        Pass(1);
    };
    Enter();
    SaveDataManager::Get().TryGet<Data::HelpSaveData>()->Write(1, -1);
    // One that could not be had is still to be read.
    servers->Http.Spoil(
        [isSpoilt = false](const Server::HttpRequest& request, Server::HttpAnswer& answer) mutable {
            // exchange returns the old flag and sets it, so only the first help request gets the
            // 500 and later ones are answered as usual. The lambda keeps the flag between
            // requests, hence mutable.
            if (request.Path.find("/help/") != request.Path.npos && !std::exchange(isSpoilt, true))
                answer = {.Status = 500};
        });
    OpenContent("SubMenu");
    WaitFor("ページを表示できませんでした");
    // The first closes the help with its message, the second the sub menu, so that it can be
    // opened afresh and try the help again.
    close();
    close();
    OpenContent("SubMenu");
    WaitFor("WebView");
    Pass(2);
    NotePicture("sub menu: help");
    close();
    EXPECT_FALSE(Shows("WebView"));
    NotePicture("sub menu");

    look("ギルドコイン", "Have/500");
    look("手に入れるには", "魔物を倒すと");
    // Closes only the explanation: the coin window beneath stays open for the next one, and the
    // second of the two closes further down leaves it.
    close();
    look("使いみち", "ショップやギルドガチャなど");
    close();
    close();
    look("その他のアイテム", "復活の羽");
    look("OtherItemRow", "OtherDescription");
    close();
    close();

    const std::pair<const char*, const char*> rows[] = {{"プレゼント履歴", "GiftHistory"},
                                                        {"設定", "音量"},
                                                        {"通知の設定", "CommunicationNoticeEdit"},
                                                        {"プライバシーポリシー", "WebView"},
                                                        {"ライセンス", "Libraries"},
                                                        {"Question", "WebView"}};
    for (const auto& [row, window] : rows) {
        look(row, window);
        close();
        EXPECT_FALSE(Shows(window)) << row;
    }
    for (const auto& [row, page] : {std::pair("お知らせ", "news"), {"お問い合わせ", "contact"}}) {
        Tap(row);
        // These rows lead out of the game, so there is no window to look for or close. The list
        // must hold something before its last entry is read.
        ASSERT_FALSE(Apps::Opened().empty());
        EXPECT_TRUE(Apps::Opened().back().find(page) != std::string::npos) << Apps::Opened().back();
    }
}

}

}
