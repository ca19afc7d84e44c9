/*
 * Checks the asset system from loading by key down to the providers that fetch the bytes. Most
 * tests write or pack content, start the system, load through handles and then look at results,
 * exceptions or the number of live operations. Loads of the same place share one operation, which
 * lives until each load has been released, so a count of 1 at the end means that only the start-up
 * operation is left. Two tests use the sanitizer's allocator interface to show that repeated
 * loading neither allocates nor leaks.
 */
#include <sanitizer/allocator_interface.h>

#include "assets/manager/ResourceManager.h"
#include "assets/operations/AssetErrors.h"
#include "assets/providers/DataProviders.h"
#include "assets/providers/UnbundledAssetProvider.h"
#include "platform/scene/ComponentFields.h"
#include "platform/system/Bundle.h"
#include "tests/assets/AssetFixture.h"
#include "tests/data/LogLines.h"

using namespace Foundation;

namespace {

// A component with an asset field, so that loading an object which has it must also bring the text
// it names.
struct Sign : Component {
    Asset<std::string> text;
    FIELDS(text);
};
COMPONENT(Sign);

using Text = AsyncOperationHandle<Asset<std::string>>;

}

TEST_F(AssetTest, LoadsByKeyFromBothCatalogsAndForgetsWithTheLastHandle) {
    // The key title stands in both catalogs with different texts, which shows whose entry wins; ok
    // is only here.
    WriteBuiltIn(
        {BundleAt("local://texts.bundle", "texts"), AssetIn("texts", "title"), AssetIn("texts", "ok")});
    ASSERT_TRUE(WriteBundle(local + "/texts.bundle", {{"title", "Text", "竜"}, {"ok", "Text", "OK"}}));
    WriteRemote({BundleAt("remote://new.bundle", "new"), AssetIn("new", "title")});
    ASSERT_TRUE(WriteBundle(remote + "/Android/new.bundle", {{"title", "Text", "新しい竜"}}));
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);

    // The server's catalog is asked first.
    Text title = Wait(AssetSystem::LoadAssetAsync<std::string>("title"));
    EXPECT_EQ(*title.Result(), "新しい竜");
    Text ok = Wait(AssetSystem::LoadAssetAsync<std::string>("ok"));
    EXPECT_EQ(*ok.Result(), "OK");
    // No Wait is needed: the text is already loaded, and the handle equals the first because both
    // stand for one operation.
    const Text again = AssetSystem::LoadAssetAsync<std::string>("ok");
    EXPECT_EQ(again, ok);

    // A weak pointer watches the text without keeping it alive.
    const std::weak_ptr<std::string> held = ok.Result().Shared();
    // The key ok was loaded twice, so it takes two releases before the text can go.
    ok.Release();
    AssetSystem::Release(again.Result());  // by the thing itself
    title.Release();
    Step();
    EXPECT_TRUE(held.expired());
    EXPECT_EQ(AsyncOperation::Count(), 1u);  // the start
}

TEST_F(AssetTest, WhatCannotBeHadIsAFailedHandleAndNeverThrows) {
    Author("start-up/a.txt", "A");
    Author("start-up/sign.json", R"({"components": [{"type": "Sign"}]})");
    Begin();
    const auto unknown = AssetSystem::LoadAssetAsync<std::string>("none");
    // An unknown key fails at once, without a frame being stepped.
    EXPECT_EQ(unknown.Status(), AsyncOperationStatus::Failed);
    EXPECT_FALSE(unknown.Result());
    ASSERT_TRUE(ErrorAs<InvalidKeyException>(unknown.Exception()));
    EXPECT_EQ(Describe(unknown.Exception()), "InvalidKeyException: Invalid key, Key=none");
    const auto none = AssetSystem::LoadAssetsAsync<std::string>({"x", "y"});
    EXPECT_EQ(Describe(none.Exception()), "InvalidKeyException: Invalid key, Key=[x, y]");

    // Of another class than asked for.
    EXPECT_EQ(AssetSystem::LoadAssetAsync<SceneObject>("a.txt").Status(), AsyncOperationStatus::Failed);
    struct Other : Component {};
    // Here the object has to be loaded before it shows that it has no such component, hence the
    // Wait; the text asked for as a SceneObject above fails straight away.
    EXPECT_EQ(Wait(AssetSystem::LoadAssetAsync<Other>("sign")).Status(), AsyncOperationStatus::Failed);

    // Several: what is known comes.
    std::string told;
    // The unknown key is skipped and the repeated one counted once, so the callback runs once and
    // the list holds one text.
    const auto some = Wait(AssetSystem::LoadAssetsAsync<std::string>(
        {"a.txt", "none", "a.txt"}, [&](const Asset<std::string>& text) { told += *text; }));
    EXPECT_EQ(some.Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(some.Result().size(), 1u);
    EXPECT_EQ(told, "A");
    // An object that the system did not load is not released, and the answer is false.
    EXPECT_FALSE(AssetSystem::ReleaseAsset(std::make_shared<std::string>()));
}

TEST_F(AssetTest, APlaceThatTwoCatalogsKnowByTwoKeysComesOnce) {
    const Pack::CatalogEntry bundle = BundleAt("local://texts.bundle", "texts"),
                             title = AssetIn("texts", "title");
    // Only the key differs; path, provider and bundle stay the same, so both keys lead to one
    // place and the list has one entry.
    Pack::CatalogEntry heading = title;
    heading.Key = "heading";
    WriteBuiltIn({bundle, title});
    WriteRemote({bundle, heading});
    ASSERT_TRUE(WriteBundle(local + "/texts.bundle", {{"title", "Text", "竜"}}));
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Wait(AssetSystem::LoadAssetsAsync<std::string>({"title", "heading"})).Result().size(), 1u);
}

TEST_F(AssetTest, FailuresReachTheHandlerAndAFailedLoadCanBeTriedAgain) {
    WriteBuiltIn({});
    // The catalog names a bundle that is not on the server yet, which gives the 404.
    WriteRemote({BundleAt("remote://texts.bundle", "texts"), AssetIn("texts", "title")});
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    std::vector<std::string> failures;
    AssetSystem::SetExceptionHandler(
        [&](AsyncOperationHandle<>, std::exception_ptr error) { failures.push_back(Describe(error)); });
    const Text first = Wait(AssetSystem::LoadAssetAsync<std::string>("title"));
    EXPECT_EQ(first.Status(), AsyncOperationStatus::Failed);
    ASSERT_FALSE(failures.empty());
    // Only the first failure is compared: the bundle's own web error comes ahead of whatever the
    // load that depends on it reports.
    EXPECT_EQ(failures.front(),
              "Error: Web request " + server.Url() + "/Android/texts.bundle failed; error: HTTP error 404");

    ASSERT_TRUE(WriteBundle(remote + "/Android/texts.bundle", {{"title", "Text", "竜"}}));
    // The failed handle is still held, yet the same key starts a new load instead of handing back
    // the old failure.
    EXPECT_EQ(*Wait(AssetSystem::LoadAssetAsync<std::string>("title")).Result(), "竜");
}

TEST_F(AssetTest, AnAssetThatIsThereTakesNoMemoryToAskFor) {
    Author("start-up/icons/a-name-that-is-long.txt", "A");
    Begin();
    // At 29 characters the key is too long for the usual in-place string storage, so a copy of it
    // would allocate and be counted.
    const std::string key = "icons/a-name-that-is-long.txt";
    // This load is never released, so the text stays loaded and the loop below only asks for what
    // is there.
    Wait(AssetSystem::LoadAssetAsync<std::string>(key));
    // Static because the hook is a plain function pointer and its lambda cannot capture; atomic
    // because other threads may allocate too.
    static std::atomic<int> s_taken;
    s_taken = 0;
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { ++s_taken; },
                                              [](const volatile void*) {});
    for (int i = 0; i < 100; ++i) {
        Text again = AssetSystem::LoadAssetAsync<std::string>(key);
        // Checks the content by adding to the same counter, which keeps test macros out of the
        // measured loop.
        s_taken += again.Result()->size() != 1;
        again.Release();
    }
    EXPECT_EQ(s_taken, 0);
}

TEST_F(AssetTest, LoadingAndReleasingAThousandTimesLeavesTheMemoryAsItWas) {
    Author("built-in/texts/a.txt", std::string(10'000, 'a'));
    // The sign points to a text that is also loaded by itself below, so two owners share it and
    // must both let go.
    Author("start-up/ui/sign.json", R"({"components": [{"type": "Sign", "text": "texts/a.txt"}]})");
    Author("start-up/Field.scene.json", R"({"children": [{"template": "ui/sign"}]})");
    Author("start-up/film.mp4", std::string(10'000, 'f'));
    Begin();
    // All four loads are started before the first Wait, so they overlap and share what they have
    // in common.
    const auto loadAll = [&] {
        auto sign = AssetSystem::InstantiateAsync("ui/sign");
        auto text = AssetSystem::LoadAssetAsync<std::string>("texts/a.txt");
        auto film = AssetSystem::LoadAssetAsync<UnbundledAssetResource>("film.mp4");
        auto scene = AssetSystem::LoadSceneAsync("Field", LoadMode::Add);
        Wait(sign);
        Wait(text);
        Wait(film);
        Wait(scene);
        EXPECT_TRUE(sign.Result()->Get<Sign>()->text);
        EXPECT_EQ(film.Result()->GetBytes().size(), 10'000u);
        sign.Release();
        text.Release();
        film.Release();
        AssetSystem::UnloadSceneAsync(scene);
        // Unloading takes some frames, and the scene's handle turns invalid when it is done.
        for (int i = 0; i < 100 && scene.IsValid(); ++i) Step();
        ASSERT_FALSE(scene.IsValid());
        Step(2);
    };
    // Warm-up rounds: buffers and tables that grow once and then stay must not count as a leak.
    for (int i = 0; i < 3; ++i) loadAll();
    const size_t before = __sanitizer_get_current_allocated_bytes();
    for (int i = 0; i < 1000; ++i) loadAll();
    // The comparison is exact, so even one byte lost per round would show as 1000.
    EXPECT_EQ(__sanitizer_get_current_allocated_bytes(), before);
    EXPECT_EQ(AsyncOperation::Count(), 1u);
}

TEST_F(AssetTest, WhatWasBroughtCanBeReleasedByItself) {
    Author("start-up/a.txt", "A");
    Author("start-up/b.txt", "B");
    Author("start-up/film.mp4", "film");
    Begin();
    const Text text = Wait(AssetSystem::LoadAssetAsync<std::string>("a.txt"));
    // The system finds the operation by the address of its result. This was its only load, so the
    // handle becomes invalid.
    EXPECT_TRUE(AssetSystem::Release(text.Result().Get())) << "a plain pointer";
    EXPECT_FALSE(text.IsValid());
    const auto film = Wait(AssetSystem::LoadAssetAsync<UnbundledAssetResource>("film.mp4"));
    EXPECT_TRUE(AssetSystem::ReleaseAsset(film.Result()));
    EXPECT_FALSE(film.IsValid());

    auto list = Wait(AssetSystem::LoadAssetsAsync<std::string>({"a.txt", "b.txt"}));
    // The texts came through one operation for the whole list, so a single element cannot be
    // released; the list as a whole can.
    EXPECT_FALSE(AssetSystem::Release(list.Result()[0])) << "it belongs to the list";
    EXPECT_TRUE(AssetSystem::Release(list.Result()));
    list = Wait(AssetSystem::LoadAssetsAsync<std::string>({"a.txt", "b.txt"}));
    AssetSystem::ReleaseAllAssets();
    EXPECT_EQ(AsyncOperation::Count(), 1u);
}

TEST_F(AssetTest, AfterARebootNobodySharesABundleThatWasClosed) {
    Author("built-in/sign.json", R"({"name": "Sign"})");
    Author("built-in/a.txt", "A");
    Begin();
    // The object stays alive through ReleaseAllAssets, as the check of its handle below shows, and
    // so it still holds on to what it was loaded from.
    const auto untracked = Wait(AssetSystem::InstantiateAsync("sign", nullptr, false, false));
    AssetSystem::ReleaseAllAssets();
    // Closes the bundles under the surviving object. The load after the restart must open its
    // bundle again rather than join an operation whose bundle is closed.
    Bundle::CloseAll();
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    ASSERT_TRUE(untracked.IsValid());
    EXPECT_EQ(Wait(AssetSystem::LoadAssetAsync<std::string>("a.txt")).Status(),
              AsyncOperationStatus::Succeeded);
}

TEST_F(AssetTest, PlainFilesFailWithTheirReasonUnlessTheyMayBeMissing) {
    using Bytes = RawDataProvider::Bytes;
    ResourceManager& manager = ResourceManager::Get();
    const auto raw = std::make_shared<RawDataProvider>();
    manager.AddProvider(raw);
    // Adding the same provider twice has no further effect: one RemoveProvider below is enough to
    // leave its locations without a provider.
    manager.AddProvider(raw);
    manager.AddProvider(std::make_shared<JsonDataProvider>(true));
    const auto at = [](const char* provider, const std::string& path) {
        return std::make_shared<ResourceLocation>(
            ResourceLocation{.LoadPath = path, .ProviderName = provider});
    };
    const auto bytesAt = [&](const std::string& path) {
        return Wait(manager.ProvideResourceAsync<Bytes>(at("RawDataProvider", path), false));
    };
    const auto whyNoJsonAt = [&](const std::string& path) {
        return Wait(manager.ProvideResourceAsync<SceneObject>(at("JsonDataProvider", path))).Exception();
    };
    // A UTF-8 byte order mark and a lone brace: the raw provider must return all four bytes
    // unchanged, from the folder and from the server, while as JSON the text is incomplete.
    Write(remote + "/file", "\xEF\xBB\xBF{");
    for (const std::string& place : {remote, server.Url()})
        EXPECT_EQ(*bytesAt(place + "/file").Result(), (Bytes{0xEF, 0xBB, 0xBF, '{'}));
    EXPECT_EQ(Describe(bytesAt(server.Url() + "/none").Exception()),
              "Error: RawDataProvider unable to load from " + server.Url() + "/none, error: HTTP error 404");
    // Made with true, the JSON provider gives no exception for a file that is missing, but it does
    // for broken JSON read from the folder.
    EXPECT_FALSE(whyNoJsonAt(remote + "/none"));
    EXPECT_FALSE(whyNoJsonAt(server.Url() + "/file"));
    EXPECT_TRUE(whyNoJsonAt(remote + "/file"));

    manager.RemoveProvider(raw);
    // With its provider removed, the location fails with an exception that carries the location
    // itself, so the path can be read from it.
    const std::exception_ptr failure = bytesAt(remote + "/file").Exception();
    const auto error = ErrorAs<ResourceProviderException>(failure);
    ASSERT_TRUE(error);
    EXPECT_EQ(error->Location->LoadPath, remote + "/file");
}

TEST_F(AssetTest, TheKeyOfADownloadIsNothingToLoad) {
    Author("later/a.txt", "A");
    Begin();
    // Created after Begin, so that lines logged during the start are not counted.
    const LogLines log;
    const LocationPtr group = AssetSystem::Locate(AssetSystem::RemoteResourcesKey).at(0);
    const auto load = Wait(ResourceManager::Get().ProvideResourceAsync(group, WantedType::Of<AnyAsset>()));
    EXPECT_TRUE(Describe(load.Exception()).ends_with("is not implemented"));
    EXPECT_EQ(log.Count(), 1) << log.Text();
}

TEST_F(AssetTest, APlaceCanHaveAnotherKeyAndBeLoadedAnew) {
    Author("later/a.txt", "A");
    Begin();
    // A copy, so it can be registered under another key without touching the catalog's own entry.
    const ResourceLocation place = *AssetSystem::Locate("a.txt").at(0);
    const std::vector<std::pair<std::string, ResourceLocation>> named{{"first", place}};
    AssetSystem::AddLocator({.Locator = std::make_shared<ResourceLocator>(named)});
    const Text first = Wait(AssetSystem::LoadAssetAsync<std::string>("first"));
    EXPECT_EQ(*first.Result(), "A");
    // Operations are shared by place and not by key, so the old key gives the handle that the new
    // key loaded.
    EXPECT_EQ(AssetSystem::LoadAssetAsync<std::string>("a.txt"), first);

    ResourceManager& manager = ResourceManager::Get();
    // Takes the operation out of the cache without ending it: the second call finds nothing, the
    // next load makes a new operation, and the first handle keeps its text.
    EXPECT_TRUE(manager.RemoveCachedOperation(place, WantedType::Of<std::string>()));
    EXPECT_FALSE(manager.RemoveCachedOperation(place, WantedType::Of<std::string>()));
    const Text anew = Wait(AssetSystem::LoadAssetAsync<std::string>("a.txt"));
    EXPECT_FALSE(anew == first);
    EXPECT_EQ(*anew.Result(), "A");
    EXPECT_EQ(*first.Result(), "A");

    // Without a class it is the one that the provider gives by itself.
    const ResourceLocation& bundle = *place.Dependencies[0];
    // The bundle was never asked for directly, but loading the text cached it as a dependency.
    EXPECT_TRUE(manager.RemoveCachedOperation(bundle, WantedType::Of<AnyAsset>()));
}
