/*
 * Follows master data from a packed bundle into the global table, through a first load, a
 * replacement and a load that fails. Each round packs new bytes, initializes the asset system and
 * then starts the load, in that order.
 */
#include <gtest/gtest.h>

#include "app/session/ErrorHandler.h"
#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/MasterDataLoader.h"
#include "tests/assets/AssetFixture.h"

using namespace Data;
using namespace Foundation;

namespace {

struct MasterDataLoadTest : AssetTest {
    // The loaded data is global, so it is cleared here; otherwise the next test would begin with
    // IsLoaded already true.
    ~MasterDataLoadTest() override { MasterDataTable::Set(nullptr); }

    // A game with one text, in the content that came with it.
    void PackText(const std::string& text) {
        MasterDataTable master;
        master.ExcelUiCommonTextTable->items = {{1, text}};
        Pack(WriteMasterData(master));
    }
    // Takes raw bytes rather than a table, so a damaged file goes the same way as a good one.
    void Pack(const std::string& bytes) {
        WriteRemote({BundleAt("remote://other.bundle", "other")});
        WriteBuiltIn({BundleAt("local://master.bundle", "master"),
                      AssetIn("master", MasterDataTable::AssetName, "MasterData")});
        ASSERT_TRUE(
            WriteBundle(local + "/master.bundle", {{MasterDataTable::AssetName, "MasterData", bytes}}));
    }
    static std::string Text() { return Master().ExcelUiCommonTextTable->FindOrDefault(1).Text; }
};

TEST_F(MasterDataLoadTest, TheFormerDataHoldsUntilTheNewIsThere) {
    EXPECT_FALSE(MasterDataTable::IsLoaded());
    PackText("はじめまして");
    Create("Loader")->Add<MasterDataLoader>();
    // Loading takes several frames. The limit of 2000 turns a load that never ends into a failed
    // assertion instead of a hang.
    for (int i = 0; i < 2000 && !MasterDataTable::IsLoaded(); ++i) Step(1, 0.01);
    ASSERT_TRUE(MasterDataTable::IsLoaded());
    EXPECT_EQ(Text(), "はじめまして");

    PackText("おかえりなさい");
    Initialize(InitializationMode::BuiltInOnly);
    const auto again = MasterDataTable::Initialize();
    // The load has been started but no frame has passed, so the former text must still answer.
    EXPECT_EQ(Text(), "はじめまして");
    Wait(again);
    EXPECT_EQ(Text(), "おかえりなさい");

    Pack("damaged");
    Initialize(InitializationMode::BuiltInOnly);
    std::string reported;
    // The handler writes to a local variable, so it is declared after that variable and destroyed
    // before it.
    const auto listening =
        App::ErrorHandler::Error.Add([&](const App::ErrorParams& error) { reported = error.Message; });
    Wait(MasterDataTable::Initialize());
    EXPECT_EQ(Text(), "おかえりなさい");
    EXPECT_EQ(reported, "Could not load the master data");
}

}
