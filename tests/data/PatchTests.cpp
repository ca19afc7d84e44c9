/*
 * Tests the download of the game's patch and the dialog that asks for it. The fixture publishes a
 * catalog whose one bundle claims a given size; the agent measures that size, asks or downloads,
 * and tells its listeners how it ended. Agent and event bus are shared between tests, so each test
 * ends with a reset.
 */
#include "data/events/DialogEvents.h"
#include "data/patch/PatchDownloadAgent.h"
#include "foundation/EventBus.h"
#include "tests/assets/AssetFixture.h"

using namespace Foundation;
using Tovanel::Events::DialogEvent;
using Tovanel::Network::PatchDownloadAgent;

namespace {

struct PatchTest : AssetTest {
    ~PatchTest() override { Foundation::ResetForTests(); }
    // The game's patch, of this size.
    void Publish(int64_t size) {
        WriteBuiltIn({});
        // The size is only stated in the catalog. The bundle itself is written without assets, so
        // a patch of any size costs nothing.
        WriteRemote({BundleAt("remote://a.bundle", "a", size),
                     {.Key = AssetSystem::RemoteResourcesKey, .DependenciesKey = "a"}},
                    std::to_string(size));
        ASSERT_TRUE(WriteBundle(remote + "/Android/a.bundle", {}));
        ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    }
};

}

TEST_F(PatchTest, OneDownloadRunsAndItsEndIsToldToThoseWhoWait) {
    PatchDownloadAgent& agent = PatchDownloadAgent::Get();
    Publish(5);
    Wait(agent.GetDownloadSizeAsync());
    EXPECT_TRUE(agent.HasPatch());
    std::string told;
    // This listener throws on purpose: the one added after it must still be told.
    agent.OnDownloadCompleted.Add([](bool) { throw Error("a faulty window"); }).Forever();
    agent.OnDownloadCompleted.Add([&](bool success) { told += success ? "done " : "failed "; }).Forever();

    spoil = [](const auto&, Server::HttpAnswer& answer) { answer.Status = 500; };
    const auto first = agent.StartLoadAsset();
    // A second call during the download joins the running one.
    EXPECT_EQ(agent.StartLoadAsset(), first);
    Wait(first);
    EXPECT_EQ(told, "failed ");
    EXPECT_FALSE(agent.IsLoading());

    spoil = {};
    Wait(agent.StartLoadAsset());
    EXPECT_EQ(told, "failed done ");
    // Everything is already there, so this call ends without telling the listeners again.
    Wait(agent.StartLoadAsset());
    EXPECT_EQ(told, "failed done ");
    Wait(agent.GetDownloadSizeAsync());
    EXPECT_FALSE(agent.HasPatch());
}

TEST_F(PatchTest, AsksWithTheSizeInMegabytesRoundedUpOrWithoutOne) {
    constexpr int64_t Unmeasured = -1;
    constexpr int32_t WithoutAFigure = 10000003;
    // A megabyte is a million bytes here and parts count as whole: 1 byte shows "1", 1'000'001
    // bytes show "2". With zero bytes no dialog appears and "nothing" is called. An unmeasured
    // size brings the dialog that has no figure. The third button calls none of the three
    // functions.
    const struct {
        int64_t bytes;
        const char* megabytes;
        int32_t button;
        const char* told;
    } cases[] = {{1, "1", 10010001, "confirm"},
                 {1'000'000, "1", 800000000, "cancel"},
                 {1'000'001, "2", 800000001, ""},
                 {0, "", 0, "nothing"},
                 {Unmeasured, "?", 10010001, "confirm"}};
    for (const auto& c : cases) {
        PatchDownloadAgent& agent = PatchDownloadAgent::Get();
        std::string megabytes, told;
        // The word is captured by value because the returned function outlives this call.
        const auto tell = [&](const char* what) { return [&told, what] { told = what; }; };
        Foundation::EventBus::Subscribe<DialogEvent>([&](DialogEvent& dialog) {
            megabytes = dialog.MasterDialogNotificationId == WithoutAFigure
                            ? "?"
                            : Format("{0}", dialog.CommentFormatParameter.at(0));
            dialog.OnClick(c.button);
            return false;
        });
        if (c.bytes != Unmeasured) Publish(c.bytes);
        agent.GetDownloadSizeAsync();
        const RoutineHandle asking = Tasks::Start(
            agent.ShowBackgroundDownloadConfirmDialog(tell("confirm"), tell("cancel"), tell("nothing")));
        // The limit makes a routine that never ends fail the checks below instead of hanging the
        // test.
        for (int i = 0; i < 100 && asking.Running(); ++i) Step();
        EXPECT_EQ(megabytes, c.megabytes);
        EXPECT_EQ(told, c.told);
        // The subscription refers to variables of this round, so it has to go before they do.
        // Folder and server are then set anew for the next round.
        Foundation::ResetForTests();
        Folders::SetContent(folder.Path + "/content");
        AssetSystem::SetRemoteLoadPath(server.Url());
    }
}
