#include "app/Entrance.h"
#include "app/FieldView.h"
#include "app/FirstScreen.h"
#include "platform/core/VectorRules.h"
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

    // The field is there, and a tap on it walks.
    FieldView& field = *screen.Object().GetBelow<FieldView>();
    const int64_t own = Entrance::Get(false)->CharacterId();
    StepUntil([&] { return field.UnitCount() > 1; });
    const glm::vec2 goal = field.PlaceOf(own) + glm::vec2(2, 1);
    field.WalkTo(goal);
    StepUntil([&] { return Same(field.PlaceOf(own), goal); });
}
