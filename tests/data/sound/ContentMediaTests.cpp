/*
 * Checks the packed content itself: that the asset keys named in master rows can be located, and
 * that the title music can be fetched from a server and played. The fixture serves the remote part
 * of the content over HTTP from within the test, points the asset system at that server and
 * initializes it before a test begins.
 */
#include <gtest/gtest.h>

#include "assets/AssetSystem.h"
#include "data/sound/SoundManager.h"
#include "platform/frame/Workers.h"
#include "platform/sound/Sound.h"
#include "platform/system/Files.h"
#include "platform/system/Resources.h"
#include "platform/system/Web.h"
#include "server/HttpServer.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/platform/system/TemporaryFolder.h"

namespace Tovanel::Sound {

namespace AssetSystem = Foundation::AssetSystem;

namespace {

// The content that this build has packed, a part of it on a server.
class ContentMediaTest : public SceneTest {
  protected:
    ContentMediaTest() {
        Resources::ResetForTests();
        server.Handle("/", Server::FilesOf("/", Folders::Content() + "-server"));
        // The path must be set before initialization starts, because the remote content is looked
        // for there.
        AssetSystem::SetRemoteLoadPath(server.Url());
        const auto start = AssetSystem::InitializeAsync(Foundation::InitializationMode::Default, true);
        // Initialization goes on while frames are stepped, so it is polled, with a limit that ends
        // a stalled start as a failed expectation.
        for (int i = 0; i < 1000 && !start.IsCompleted(); ++i) Step(1, 0.01);
        EXPECT_EQ(start.Status(), Foundation::AsyncOperationStatus::Succeeded);
    }
    ~ContentMediaTest() override {
        // These resets run before the server member is destroyed, so the asset system is taken
        // down while its server still exists.
        AssetSystem::ResetForTests();
        Resources::ResetForTests();
        Web::ResetForTests();
        Workers::ResetForTests();
        Platform::Sound::ResetForTests();
    }

    const TemporaryFolder folder;
    Server::HttpServer server;
};

}

TEST_F(ContentMediaTest, HasAllPicturesSoundsAndModelsThatMasterRowsName) {
    const std::string rows = "content/built-in/masterdata.asset";
    const auto files = Files::ListAll(rows);
    ASSERT_TRUE(files);
    int named = 0;
    for (const Files::Entry& file : *files) {
        const std::string text = *Files::ReadAll(rows + '/' + file.Name);
        for (const char* folder :
             {"\"icons/", "\"maps/", "\"effects/", "\"music/", "\"sounds/", "\"units/", "\"weapons/",
              "\"accessories/", "\"harvest/", "\"skills/", "\"emotes/", "\"enchantments/", "\"films/"}) {
            // The prefixes include the opening quotation mark, so a folder name in the middle of a
            // text does not match. Each match is counted, whether or not its key is found.
            for (size_t at = text.find(folder); at != text.npos; at = text.find(folder, at + 1), ++named) {
                // Here at is the opening quotation mark. With "icons/a" at 10 the closing mark is
                // at 18, and 18 - 10 - 1 gives the 7 characters of the key.
                const std::string key = text.substr(at + 1, text.find('"', at + 1) - at - 1);
                EXPECT_FALSE(AssetSystem::Locate(key).empty()) << file.Name << " names " << key;
            }
        }
    }
    // Without this the test would pass with nothing checked, for instance if the rows no longer
    // held such keys.
    EXPECT_GT(named, 100);
}

TEST_F(ContentMediaTest, TheMusicOfTheTitleComesFromTheServerAndPlays) {
    const MusicTrack title{
        .ID = 990000000, .Category = SoundCategory::Music, .ClipPath = "music/Title", .Volume = 1};
    SoundManager* const manager = SoundManager::Get(true);
    manager->PlayMusic(&title, -1);
    const auto isPlaying = [&] {
        const auto* const source = manager->Object().GetBelow<SoundSource>();
        // A source may not exist until the clip has arrived, so a missing one counts as not
        // playing.
        return source && source->IsPlaying();
    };
    for (int i = 0; i < 200 && !isPlaying(); ++i) Step(1, 0.01);
    EXPECT_TRUE(isPlaying());
}

}
