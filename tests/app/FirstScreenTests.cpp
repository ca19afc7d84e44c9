#include "app/Entrance.h"
#include "app/FirstScreen.h"
#include "platform/scene/Template.h"
#include "platform/system/Files.h"
#include "tests/TestGame.h"

using namespace App;
using namespace Platform;

namespace {

// The template names no other asset.
struct NoAssets : AssetFinder {
    std::shared_ptr<void> Find(const std::type_info&, const std::string&) override { return nullptr; }
};

}

TEST_F(TestGame, TheFirstScreenTellsOfTroubleAndItsButtonLeadsOn) {
    NoAssets none;
    const std::string file = "content/resources/app/FirstScreen.json";
    auto read = ReadTemplate(file, *Files::ReadAll(file), none);
    ASSERT_TRUE(read) << read.Error();
    servers->Tell("/guide/ hang-up");
    FirstScreen& screen = *Instantiate(*(*read)->Get<FirstScreen>());
    StepUntil([&] { return screen.retry->Object().IsActive(); });
    EXPECT_EQ(screen.message->Text(), "サーバーに接続できませんでした。");
    servers->Forget();
    screen.retry->OnClick.Raise();
    StepUntil([] { return Entrance::Get(false)->IsInside(); });
    EXPECT_FALSE(screen.retry->Object().IsActive());
    EXPECT_EQ(screen.message->Text(), "たびびと、ようこそ！");
}
