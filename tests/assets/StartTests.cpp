/*
 * Starts the asset system against a catalog built into the game and one published on a test
 * server, then checks which of the two is in use. Both hold the key "title" with different texts,
 * so the text that comes back from a load tells which catalog answered. The fixture writes the
 * built-in catalog before each test; the test publishes its own, initializes, and reads the title.
 * The requests the server saw, the stored copy of the catalog and the saved preferences serve as
 * further evidence. Two tests at the top need no server and read packed catalog data directly.
 */
#include "assets/catalog/InitializationData.h"
#include "assets/operations/AssetErrors.h"
#include "foundation/bytes/ByteBuffer.h"
#include "platform/core/Format.h"
#include "platform/system/Preferences.h"
#include "tests/assets/AssetFixture.h"

using namespace Foundation;

namespace {

struct StartTest : AssetTest {
    StartTest() {
        WriteBuiltIn({BundleAt("local://texts.bundle", "texts"), AssetIn("texts", "title")});
        EXPECT_TRUE(WriteBundle(local + "/texts.bundle", {{"title", "Text", "built in"}}));
    }
    // A catalog whose bundle has the title and comes under a hash of its own.
    void Publish(const std::string& title) {
        // The hash follows from the title, so publishing another title also changes the bundle's
        // hash. The remainder has at most six digits, and the format fills it up with zeros to 32.
        const std::string hash = Format("{0:D32}", std::hash<std::string>()(title) % 1'000'000);
        WriteRemote({BundleAt("remote://texts.bundle", "texts", 100, hash), AssetIn("texts", "title")},
                    title);
        // Remote paths resolve to the server's "/Android" folder, so the bundle has to lie there.
        // The built-in one has the same file name in another folder.
        EXPECT_TRUE(WriteBundle(remote + "/Android/texts.bundle", {{"title", "Text", title}}));
    }
    // Loads through whichever catalog is current. A failed load gives "(none)", so a test compares
    // texts and does not follow a null result.
    std::string Title() {
        auto load = Wait(AssetSystem::LoadAssetAsync<std::string>("title"));
        // The text is copied before the release, since the result belongs to the load and may go
        // with it.
        const std::string title = load.Result() ? *load.Result() : "(none)";
        load.Release();
        return title;
    }
    // Where the catalog fetched from the server is kept between starts. It is built from the base
    // fixture's folder, which exists before this member is initialized.
    const std::string copy = folder.Path + "/cache/AA/Catalog_Bundled.json";
};

}

TEST(ResourceCatalogData, ReadsItsPackedLists) {
    // Three keys, two entries: an asset that needs the list "needed-set" and its bundle.
    ResourceCatalogData data;
    data.Providers = {"BundledAssetProvider", "AssetBundleProvider"};
    data.Types = {{"", "AssetBundleResource"}, {"Game", "Some.Where.Text"}};
    data.Keys = "AwAAABBpY29uLnBuZwR1aRRuZWVkZWQtc2V0";
    data.Entries = "AgAAABBpY29uLnBuZxRuZWVkZWQtc2V0TQAAAAAAAAISdWkuYnVuZGxlAQAAAAACAgIA";
    data.KeyToEntries = "AgACAgIC";
    data.ProviderData =
        "AQAAABYIR2FtZTJBc3NldEJ1bmRsZVJlcXVlc3RPcHRpb25zPHsiX3NpemUiOjUwMDAwMDAsIl9oYXNoIjoiYWIifQ==";
    // The list "needed-set" is a key but no location, so three keys give only two paths.
    EXPECT_EQ(data.ReadLocations(), (std::vector<std::string>{"icon.png", "ui.bundle"}));
    // The function may rewrite each path. Here it returns it as it is, so the load paths below are
    // those of the data.
    const auto locator = data.CreateLocator([](const std::string& path) { return path; });
    const LocationPtr icon = locator->LocateFirst("icon.png", WantedType::Of<std::string>());
    ASSERT_TRUE(icon);
    EXPECT_EQ(icon->LoadPath, "icon.png");
    EXPECT_EQ(icon->DependenciesHash, 77);
    ASSERT_EQ(icon->Dependencies.size(), 1u);
    EXPECT_EQ(icon->Dependencies[0]->LoadPath, "ui.bundle");
    EXPECT_EQ(icon->Dependencies[0]->Options()->Size, 5'000'000);
    // A key alone is not enough: the wanted type has to fit as well. Keys also differ by case, so
    // "Icon.png" finds nothing even when any type will do.
    EXPECT_FALSE(locator->LocateFirst("icon.png", WantedType::Of<SceneObject>()));
    EXPECT_FALSE(locator->LocateFirst("Icon.png", WantedType::Of<AnyAsset>()));
}

TEST(ResourceCatalogData, ThrowsForWhatIsDamaged) {
    const ResourceCatalogData whole = [] {
        ResourceCatalogData data;
        EXPECT_TRUE(FromJson(Pack::WriteCatalog({{.Key = "a", .Provider = "P", .Type = "Text"}}), data));
        return data;
    }();
    // Only whether the reading throws matters, so the locator is dropped.
    const auto read = [](const ResourceCatalogData& data) {
        (void)data.CreateLocator([](auto& p) { return p; });
    };
    // The undamaged data must pass first, else the exceptions below would prove nothing about the
    // damage.
    read(whole);
    // The member pointer picks the one list to replace. The change is made in a copy, so each case
    // has a single fault and the others stay whole.
    const auto with = [&](std::string ResourceCatalogData::* blob, const char* text) {
        ResourceCatalogData data = whole;
        data.*blob = text;
        return data;
    };
    for (const ResourceCatalogData& damaged : {
             with(&ResourceCatalogData::Keys, "/////w=="),          // -1 keys
             with(&ResourceCatalogData::Keys, "////fw=="),          // two thousand million
             with(&ResourceCatalogData::Keys, "no Base64"),         //
             with(&ResourceCatalogData::Entries, "AQAAAA=="),       // cut short
             with(&ResourceCatalogData::KeyToEntries, "Ahg="),      // an entry that is not there
             with(&ResourceCatalogData::ProviderData, "AQAAAGM="),  // a value of no known kind
         }) {
        EXPECT_THROW(read(damaged), std::exception);
    }
}

TEST_F(StartTest, LoadsTheCatalogsThatTheModeAsksFor) {
    Publish("published");
    EXPECT_FALSE(AssetSystem::IsInitialized());
    EXPECT_EQ(Initialize(InitializationMode::BuiltInOnly), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Title(), "built in");
    // A start with the built-in catalog alone makes titles loadable but does not count as
    // initialized.
    EXPECT_FALSE(AssetSystem::IsInitialized());
    EXPECT_TRUE(asked.empty());

    const auto start = Wait(AssetSystem::InitializeAsync());
    EXPECT_TRUE(AssetSystem::IsInitialized());
    EXPECT_EQ(Title(), "published");
    // Once the full start is done, a further call returns the same operation. Passing true makes a
    // new one.
    EXPECT_EQ(AssetSystem::InitializeAsync(), start);
    EXPECT_NE(AssetSystem::InitializeAsync(InitializationMode::Default, true), start);
    // The wrong mode throws from the call itself and does not come back as a failed operation.
    EXPECT_THROW(AssetSystem::InitializeAsync(InitializationMode::None), ArgumentError);
}

TEST_F(StartTest, ANewerStartTakesThePlaceOfOneUnderWay) {
    Publish("published");
    auto first = AssetSystem::InitializeAsync();
    // The test takes a reference of its own, so that the status can still be read after the newer
    // start has replaced this one. The release below gives it back.
    first = first.Acquire();
    // One step gets the first start going without letting it finish.
    Step();
    Wait(AssetSystem::InitializeAsync(InitializationMode::BuiltInOnly));
    EXPECT_EQ(first.Status(), AsyncOperationStatus::Failed);
    first.Release();
    // Gives anything left of the first start time to arrive. It must not put the published catalog
    // in place of the built-in one.
    Step(20);
    EXPECT_EQ(Title(), "built in");
}

TEST_F(StartTest, KeepsTheServersCatalogUntilItsHashChanges) {
    Publish("old");
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Title(), "old");
    asked.clear();
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    // Only the hash is asked for. As it equals the stored one, the catalog is read from the copy.
    EXPECT_EQ(asked, std::vector<std::string>{"Catalog_Bundled.hash"});

    const auto isChanged = [&] { return Wait(AssetSystem::CheckForCatalogUpdates()).Result(); };
    EXPECT_FALSE(isChanged());
    Publish("new");
    EXPECT_TRUE(isChanged());
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Title(), "new");
    EXPECT_FALSE(isChanged());
    // The forced change is told once: the next check says true, and the one after it compares the
    // hashes again.
    AssetSystem::ForceCatalogChange();
    EXPECT_TRUE(isChanged());
    EXPECT_FALSE(isChanged());

    // Without the server the copies serve: the catalog's and the bundle's.
    spoil = [](const auto&, Server::HttpAnswer& answer) { answer.Status = 500; };
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Title(), "new");
    // A start can fall back on its copies, but a check for updates cannot answer without the
    // server and fails.
    EXPECT_EQ(Wait(AssetSystem::CheckForCatalogUpdates()).Status(), AsyncOperationStatus::Failed);
    AssetSystem::SetOffline(true);
    asked.clear();
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Title(), "new");
    // Offline, not even the hash is requested.
    EXPECT_TRUE(asked.empty());
}

TEST_F(StartTest, ADamagedCopyOfTheCatalogIsFetchedAnew) {
    Publish("published");
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    const std::string whole = *Files::ReadAll(copy);
    // Four kinds of damage: an empty file, one cut after 100 bytes, JSON with nothing in it, and
    // JSON that is a list where an object belongs.
    for (const std::string& damaged :
         {std::string(), whole.substr(0, 100), std::string("{}"), std::string("[1]")}) {
        Write(copy, damaged);
        ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded) << damaged;
        EXPECT_EQ(Title(), "published");
        // The damaged file has to be replaced byte for byte, not just passed over, or the next
        // start would meet it again.
        EXPECT_EQ(*Files::ReadAll(copy), whole);
    }
}

TEST_F(StartTest, ACatalogThatCannotBeHadEndsTheStartAndLeavesNothingBehind) {
    // Nothing was published, so the server has no catalog to give.
    EXPECT_EQ(Initialize(), AsyncOperationStatus::Failed);
    // Being initialized says that a full start has ended, not that it went well: no title can be
    // loaded here.
    EXPECT_TRUE(AssetSystem::IsInitialized());
    EXPECT_EQ(Title(), "(none)");
    // The first text is no JSON at all, the second is JSON that names no catalog. Both fail in the
    // built-in mode too, as it reads the same settings.
    for (const char* settings : {"{", "{}"}) {
        Write(local + "/Settings.json", settings);
        EXPECT_EQ(Initialize(InitializationMode::BuiltInOnly), AsyncOperationStatus::Failed) << settings;
    }
    (void)Files::Remove(local + "/Settings.json");
    const auto start = Wait(AssetSystem::InitializeAsync(InitializationMode::BuiltInOnly, true));
    EXPECT_TRUE(ErrorAs<DependencyFailedException>(start.Exception()));
}

TEST_F(StartTest, ThePreferencesCanNameOtherSettingsAndAnotherServer) {
    Publish("published");
    // With the usual settings file gone, the start can only succeed through the path in the
    // preferences.
    ASSERT_EQ(std::rename((local + "/Settings.json").c_str(), (local + "/Other.json").c_str()), 0);
    // Nothing is expected to answer at this address, so success shows that the preference took its
    // place.
    AssetSystem::SetRemoteLoadPath("http://127.0.0.1:1");
    Preferences::SetText(AssetSystem::InitializationDataPathKey, local + "/Other.json");
    Preferences::SetText(AssetSystem::RemotePathKey, server.Url());
    AssetSystem::InitializePaths();
    // The preferences are emptied before the start, which therefore runs on what InitializePaths
    // has already taken from them.
    Preferences::ResetForTests();
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Title(), "published");
}

TEST_F(StartTest, NoCatalogLeadsOutOfTheGamesOwnFolders) {
    const std::string outside = folder.Path + "/outside";
    // The content is known, so any write to the file shows up in the comparison below.
    Write(outside, "mine");
    // The settings say where the copy of the catalog is kept.
    for (const std::string& place :
         {std::string("persistent://../../outside"), outside, "file://" + outside}) {
        std::string settings = Pack::WriteSettings("1");
        InitializationData data;
        ASSERT_TRUE(FromJson(settings, data));
        ResourceCatalogData& catalog = data.Catalog;
        ByteBuffer packed(100);
        packed.WriteInt32(1);
        packed.WriteByte(21);
        packed.WriteCompressedInt32(3);
        // The forbidden place stands before and after the server's path; all else in the settings
        // stays as the packer wrote it.
        for (const std::string& path : {place, std::string("remote://Catalog_Bundled.json"), place}) {
            packed.WriteByte(1);
            packed.WriteUtf8String(path);
        }
        catalog.ProviderData = packed.ToBase64();
        Write(local + "/Settings.json", ToJson(data));
        Publish("published");
        // A forbidden place does not stop the start. It only keeps the copy from being written
        // there.
        EXPECT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
        EXPECT_EQ(*Files::ReadAll(outside), "mine") << place;
    }
    // A path that climbs out of its folder comes back unresolved. Two dots inside a name, as in
    // "a..b", are no climb and resolve as usual.
    EXPECT_EQ(AssetSystem::ResolvePath("local://a/../../x"), "local://a/../../x");
    EXPECT_EQ(AssetSystem::ResolvePath("local://a..b/x"), local + "/a..b/x");
    EXPECT_EQ(AssetSystem::ResolvePath("remote://a/b.bundle"), server.Url() + "/Android/a/b.bundle");
}

TEST_F(StartTest, WhatNeedsItselfFails) {
    // Each entry names the other as what it needs. Reading such a catalog succeeds; only the load
    // fails, where it could otherwise wait for itself without end.
    WriteRemote({{.Key = "a",
                  .LoadPath = "a",
                  .Provider = "BundledAssetProvider",
                  .Type = "Text",
                  .DependenciesKey = "b"},
                 {.Key = "b",
                  .LoadPath = "b",
                  .Provider = "BundledAssetProvider",
                  .Type = "Text",
                  .DependenciesKey = "a"}});
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Wait(AssetSystem::LoadAssetAsync<std::string>("a")).Status(), AsyncOperationStatus::Failed);
}
