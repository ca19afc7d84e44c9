#include "assets/operations/AssetErrors.h"
#include "tests/assets/AssetFixture.h"

using namespace Foundation;

TEST_F(AssetTest, LoadsByKeyFromBothCatalogsAndForgetsWithTheLastHandle) {
    WriteBuiltIn(
        {BundleAt("local://texts.bundle", "texts"), AssetIn("texts", "title"), AssetIn("texts", "ok")});
    ASSERT_TRUE(WriteBundle(local + "/texts.bundle", {{"title", "Text", "竜"}, {"ok", "Text", "OK"}}));
    WriteRemote({BundleAt("remote://new.bundle", "new"), AssetIn("new", "title")});
    ASSERT_TRUE(WriteBundle(remote + "/Android/new.bundle", {{"title", "Text", "新しい竜"}}));
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);

    // The server's catalog is asked first.
    auto title = Wait(AssetSystem::LoadAssetAsync<std::string>("title"));
    EXPECT_EQ(*title.Result(), "新しい竜");
    auto ok = Wait(AssetSystem::LoadAssetAsync<std::string>("ok"));
    EXPECT_EQ(*ok.Result(), "OK");
    auto again = AssetSystem::LoadAssetAsync<std::string>("ok");
    EXPECT_EQ(again, ok);

    const std::weak_ptr<std::string> held = ok.Result().Shared();
    ok.Release();
    AssetSystem::Release(again.Result());  // by the thing itself
    title.Release();
    Step();
    EXPECT_TRUE(held.expired());
    EXPECT_EQ(AsyncOperation::Count(), 1u);  // the start
}
