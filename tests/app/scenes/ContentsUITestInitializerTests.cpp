#include "app/session/ProcessingScreen.h"
#include "data/masterdata/MasterDataTable.h"
#include "foundation/Reset.h"
#include "platform/scene/Template.h"
#include "tests/ui/UiTest.h"
#include "tests/whole/Tour.h"

namespace Tovanel::UI {

namespace {

TOUR(UiTest, ADevelopersSceneMakesWhatMenusNeedWithoutTheGamesStart) {
    Foundation::ResetForTests();
    Instantiate(Author("Scene", R"({"ContentsUITestInitializer": {
        "earlyServices": ["ui/GestureRecognizer"], "uiManager": "ui/UIManager",
        "uiRoots": ["FadeView", "TouchBlocker"], "processingScreen": "ui/ProcessingScreen"
    }})"));
    Fingers::WaitUntil([] { return Data::MasterDataTable::Get() != nullptr; }, "the master data");
    EXPECT_TRUE(UIManager::Get()->HasUIRootInstance("TouchBlocker"));
    EXPECT_TRUE(ProcessingScreen::Get());
}

}

}
