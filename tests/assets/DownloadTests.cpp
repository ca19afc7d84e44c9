/*
 * Runs the asset system against a local server and a cache folder, and checks what is fetched,
 * what is kept and what happens when either side misbehaves. PublishGroup writes the catalogs and
 * the served files and starts the system; Download then fetches everything behind the key "both"
 * and records the progress. The tests compare the list of requested files, the remaining download
 * size and the files on disk. Several of them damage the server's answers, the cache or the
 * permissions between two downloads, and then expect the next one to recover. The last two tests
 * use the plain asset fixture and write catalogs of their own.
 */
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include "assets/cache/UnbundledAssetCache.h"
#include "assets/providers/UnbundledAssetProvider.h"
#include "foundation/bytes/Hashing.h"
#include "platform/frame/Clock.h"
#include "platform/system/BundleCache.h"
#include "tests/assets/AssetFixture.h"
#include "tests/data/LogLines.h"

using namespace Foundation;

namespace {

struct DownloadTest : AssetTest {
    // Three bundles of a group, and a film.
    void PublishGroup(int32_t retries = 0) {
        // Size and checksum must match the served text "film", as a download is checked against
        // them. The sizes of the bundles are merely numbers for the sums in the tests and need not
        // fit the real files.
        UnbundledAssetRequestOptions film;
        film.Size = 4;
        film.Crc = CRC32::GetCrc32("film");
        WriteBuiltIn({});
        WriteRemote({BundleAt("remote://a.bundle", "a", 100, Hash, retries),
                     BundleAt("remote://b.bundle", "b", 20, Hash, retries),
                     BundleAt("remote://c.bundle", "c", 3, "", retries),  // which no cache can keep
                     {.Key = "film",
                      .LoadPath = "remote://film-1.mp4",
                      .Provider = "UnbundledAssetProvider",
                      .Type = "UnbundledAssetResource",
                      .Data = film},
                     {.Key = "group", .DependenciesKey = "files"},
                     {.Key = "text",
                      .LoadPath = "text",
                      .Provider = "BundledAssetProvider",
                      .Type = "Text",
                      .DependenciesKey = "a"}},
                    "1", {{"files", {"a", "b", "c", "film"}}, {"both", {"group", "text"}}});
        for (const char* name : {"a", "b", "c"}) {
            ASSERT_TRUE(WriteBundle(remote + "/Android/" + name + ".bundle", {{"text", "Text", name}}));
        }
        Write(remote + "/Android/film-1.mp4", "film");
        ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
        // Starting up asks the server for files too, and the tests want to see only the requests
        // that come after it.
        asked.clear();
    }
    AsyncOperationHandle<> Download(int concurrency = 1) {
        return Wait(AssetSystem::DownloadResourcesAsync(
            "both", concurrency,
            [this](float fraction, int64_t all, int64_t one) { progress.push_back({fraction, all, one}); }));
    }
    // One call of the progress callback: the share of files that are done, the bytes so far, and
    // the bytes of the file just finished.
    struct Progress {
        float fraction;
        int64_t all, one;
        bool operator==(const Progress&) const = default;
    };
    std::vector<Progress> progress;
};

}

TEST_F(DownloadTest, FetchesWhatIsMissingOnceAndTellsHowFarItIs) {
    PublishGroup();
    // 100 + 20 + 3 + 4. Bundle a is reached through the group and through "text", but counts once.
    EXPECT_EQ(AssetSystem::GetDownloadSize("both"), 127);
    EXPECT_EQ(Wait(AssetSystem::GetDownloadSizeAsync("both")).Result(), 127);
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
    // The fraction counts files and not bytes: after bundle a it is one of four, .25, although 100
    // of the 127 bytes are there.
    EXPECT_EQ(progress, (std::vector<Progress>{{.25, 100, 100}, {.5, 120, 20}, {.75, 123, 3}, {1, 127, 4}}));
    EXPECT_EQ(asked, (std::vector<std::string>{"a.bundle", "b.bundle", "c.bundle", "film-1.mp4"}));
    EXPECT_EQ(*Files::ReadAll(AssetSystem::GetCachedAssetPath("film")), "film");

    // All but the one without a version.
    EXPECT_EQ(AssetSystem::GetDownloadSize("both"), 3);
    asked.clear();
    EXPECT_EQ(Download(4).Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(asked, std::vector<std::string>{"c.bundle"});
    // Bundle a comes out of the cache, so the list of requests still holds only c.
    EXPECT_EQ(*Wait(AssetSystem::LoadAssetAsync<std::string>("text")).Result(), "a");
    EXPECT_EQ(asked.size(), 1u);

    // An unknown key gives -1, which keeps it apart from 0 for nothing left to fetch; an empty key
    // throws instead.
    EXPECT_EQ(AssetSystem::GetDownloadSize("none"), -1);
    EXPECT_EQ(Wait(AssetSystem::GetDownloadSizeAsync("none")).Result(), -1);
    EXPECT_THROW(AssetSystem::GetDownloadSize(""), ArgumentNull);
}

TEST_F(DownloadTest, AsksAgainAsOftenAsTheCatalogAllowsAndGoesOnLater) {
    PublishGroup(2);
    int refused = 0;
    spoil = [&](const Server::HttpRequest& request, Server::HttpAnswer& answer) {
        // Only requests for b are counted. The first is cut off at once, the second in the middle
        // of the answer, and the third goes through, which two retries just allow.
        if (!request.Path.ends_with("b.bundle") || ++refused > 2) return;
        answer.Trouble =
            refused == 1 ? Server::HttpAnswer::Trouble::Close : Server::HttpAnswer::Trouble::CloseInTheMiddle;
    };
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(refused, 3);

    // This empties the cache of bundles only. The film from the first download stays, which is why
    // it is missing from the requests expected at the end.
    BundleCache::Clear();
    asked.clear();
    spoil = [](const Server::HttpRequest& request, Server::HttpAnswer& answer) {
        if (request.Path.ends_with("b.bundle")) answer.Status = 503;
    };
    const auto failed = Download();
    EXPECT_EQ(failed.Status(), AsyncOperationStatus::Failed);
    EXPECT_EQ(Describe(failed.Exception()), "Error: RemoteResourcesOperation: web request " + server.Url() +
                                                "/Android/b.bundle failed with error 'HTTP error 503'");
    // One request and two retries, all answered with 503.
    EXPECT_EQ(std::ranges::count(asked, "b.bundle"), 3);
    spoil = {};
    asked.clear();
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
    // Bundle a was stored before b failed and is not fetched again, so the second attempt goes on
    // from b.
    EXPECT_EQ(asked, (std::vector<std::string>{"b.bundle", "c.bundle"}));
}

TEST_F(DownloadTest, AFullDiskIsAFailureAndLeavesNoHalfFile) {
    PublishGroup();
    Write(remote + "/Android/film-1.mp4", std::string(300'000, 'f'));
    // No file may grow beyond this.
    rlimit former;
    getrlimit(RLIMIT_FSIZE, &former);
    // Writing beyond the limit raises this signal, which would end the whole test program.
    // Ignored, it leaves the write to fail with an error, much as on a full disk.
    signal(SIGXFSZ, SIG_IGN);
    rlimit full = former;
    full.rlim_cur = 100'000;
    setrlimit(RLIMIT_FSIZE, &full);
    const auto failed = Download();
    // The limit holds for the whole process, so it is lifted before anything else has to write.
    setrlimit(RLIMIT_FSIZE, &former);
    EXPECT_EQ(failed.Status(), AsyncOperationStatus::Failed);
    EXPECT_NE(Describe(failed.Exception()).find("Cannot write"), std::string::npos);
    // The film is still to be fetched with its 4 bytes, and c with its 3 as ever; a and b were
    // stored before the film failed.
    EXPECT_EQ(AssetSystem::GetDownloadSize("both"), 4 + 3);
    for (const auto& file : *Files::ListAll(folder.Path + "/cache"))
        EXPECT_EQ(file.Name.find(".new"), std::string::npos);
    Write(remote + "/Android/film-1.mp4", "film");
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
}

TEST_F(DownloadTest, AGameThatWasKilledMeanwhileBeginsThatFileAnew) {
    PublishGroup();
    Download();
    const std::string film = AssetSystem::GetCachedAssetPath("film");
    ASSERT_TRUE(Files::Remove(film));
    // Files are written under a name ending in .new first. These two stand for what a killed game
    // leaves behind, one for the film and one for a catalog.
    const std::string halves[] = {film + ".new", folder.Path + "/cache/AA/Catalog_Bundled.json.new"};
    for (const std::string& half : halves) Write(half, "fi");
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(*Files::ReadAll(film), "film");
    for (const std::string& half : halves) EXPECT_FALSE(Files::Exists(half)) << half;
}

TEST_F(DownloadTest, ASpoiltFilmIsNeitherKeptNorGiven) {
    PublishGroup();
    const std::string served = remote + "/Android/film-1.mp4", kept = AssetSystem::GetCachedAssetPath("film");
    const auto load = [&] { return Wait(AssetSystem::LoadAssetAsync<UnbundledAssetResource>("film")); };
    // "firm" is as long as "film", so the size cannot give it away and only the checksum can.
    Write(served, "firm");
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Failed);
    EXPECT_EQ(load().Status(), AsyncOperationStatus::Failed);
    EXPECT_FALSE(Files::Exists(kept));

    Write(served, "film");
    // A kept file that is too short counts as missing and is replaced by the next download.
    Write(kept, "fi");
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(*Files::ReadAll(kept), "film");
    // Here the length is right and the content wrong. Loading notices it and still gives the right
    // bytes, because the server has them.
    Write(kept, "firm");
    EXPECT_EQ(load().Result()->GetBytes(), "film");

    ASSERT_TRUE(Files::Remove(kept));
    // Writing a file below this path makes a folder where the film should be, and the download has
    // to clear it away.
    Write(kept + "/a-folder-in-its-place", "");
    EXPECT_EQ(Download().Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(*Files::ReadAll(kept), "film");
}

TEST_F(DownloadTest, OldVersionsOfBundlesGoWhenNoCatalogNamesThem) {
    PublishGroup();
    Download();
    // A cached bundle lies at name/version/bundle. The first planted file is another version of a
    // bundle the catalog knows, the second belongs to a name it does not know, whose folder must
    // go entirely.
    const std::string folderOfA = BundleCache::Folder() + "/a/", old = "ffffffffffffffffffffffffffffffff";
    Write(folderOfA + old + "/bundle", "old");
    Write(BundleCache::Folder() + "/gone/" + old + "/bundle", "old");
    EXPECT_EQ(Wait(AssetSystem::PruneCachedBundles()).Status(), AsyncOperationStatus::Succeeded);
    EXPECT_EQ(BundleCache::Versions("a"), std::vector<std::string>{Hash});
    EXPECT_FALSE(Files::FolderExists(BundleCache::Folder() + "/gone"));
    EXPECT_EQ(AssetSystem::GetDownloadSize("both"), 3);
    EXPECT_EQ(Wait(AssetSystem::ClearCachedBundles()).Status(), AsyncOperationStatus::Succeeded);
    // 100 + 20 + 3: clearing the bundles leaves the film in place, so its 4 bytes are not asked
    // for.
    EXPECT_EQ(AssetSystem::GetDownloadSize("both"), 123);
}

TEST_F(DownloadTest, EndsAlsoWhenWhoeverFollowsItThrows) {
    PublishGroup();
    const auto download =
        AssetSystem::DownloadResourcesAsync("both", 1, [](auto...) { throw InvalidOperation("no gauge"); });
    EXPECT_EQ(Wait(download).Status(), AsyncOperationStatus::Succeeded);
}

TEST_F(DownloadTest, AnOldVersionThatCannotBeRemovedIsOnlyWarnedOf) {
    PublishGroup();
    const std::string stuck = BundleCache::Folder() + "/a/ffffffffffffffffffffffffffffffff";
    Write(stuck + "/bundle", "old");
    // The test may go on as another user, who must be able to pass through the outer folders and
    // to write in the two inner ones. That leaves the folder below as the only obstacle.
    for (const std::string& path : {folder.Path, folder.Path + "/cache"}) chmod(path.c_str(), 0755);
    for (const std::string& path : {BundleCache::Folder(), BundleCache::Folder() + "/a"})
        chmod(path.c_str(), 0777);
    // Removing a file needs write permission on the folder around it, and 0555 takes that away.
    chmod(stuck.c_str(), 0555);
    const LogLines log;
    // Root may remove anything.
    const bool wasRoot = geteuid() == 0 && seteuid(65534) == 0;
    const auto prune = Wait(AssetSystem::PruneCachedBundles());
    // The former user has to be back before the permissions are restored, as the other one does
    // not own the folder.
    ASSERT_TRUE(!wasRoot || seteuid(0) == 0);
    chmod(stuck.c_str(), 0755);
    EXPECT_EQ(prune.Status(), AsyncOperationStatus::Succeeded);
    EXPECT_TRUE(log.Text().ends_with("[CacheContent] Failed to remove " + stuck + ".\n")) << log.Text();
}

TEST_F(AssetTest, RawFilesOfTheGameAreCheckedAndThenKept) {
    const auto file = [](const char* name, uint32_t crc) {
        UnbundledAssetRequestOptions options;
        options.Crc = crc;
        return Pack::CatalogEntry{.Key = name,
                                  .LoadPath = std::string("local://") + name,
                                  .Provider = "UnbundledAssetProvider",
                                  .Type = "UnbundledAssetResource",
                                  .Data = options};
    };
    // The first number is the CRC32 of "123456789". Both files get that content, so "whole" passes
    // and "damaged", which expects 1, does not. The key ".." names a folder and has to fail like a
    // missing file.
    WriteBuiltIn({file("whole", 0xCBF43926), file("damaged", 1), file("missing", 1), file("..", 1)});
    for (const char* name : {"whole", "damaged"}) Write(local + "/" + name, "123456789");
    ASSERT_EQ(Initialize(InitializationMode::BuiltInOnly), AsyncOperationStatus::Succeeded);
    const auto load = [&](const char* key) {
        return Wait(AssetSystem::LoadAssetAsync<UnbundledAssetResource>(key));
    };
    auto whole = load("whole");
    EXPECT_EQ(whole.Result()->GetBytes(), "123456789");
    EXPECT_EQ(Describe(load("damaged").Exception()), "Error: Checksum error");
    EXPECT_EQ(load("missing").Status(), AsyncOperationStatus::Failed);
    EXPECT_EQ(load("..").Status(), AsyncOperationStatus::Failed);
    // Only the copy of "whole" is there; the three failures have left nothing.
    EXPECT_EQ(Files::ListAll(folder.Path + "/cache/AA")->size(), 1u);

    // Served from there from now on, until it is old.
    whole.Release();
    Write(local + "/whole", "changed");
    EXPECT_EQ(load("whole").Result()->GetBytes(), "123456789");
    Clock::SetUtcMilliseconds(std::time(nullptr) * 1000);  // as the file's age is
    UnbundledAssetCache::PruneCache(1);
    EXPECT_NE(AssetSystem::GetCachedAssetPath("whole"), "");
    EXPECT_TRUE(Files::Exists(AssetSystem::GetCachedAssetPath("whole")));
    // The copy was fresh a moment ago and outlived the same call. Now it is 25 hours old, an hour
    // more than a day, and goes.
    Clock::SetUtcMilliseconds(Clock::UtcMilliseconds() + 25 * 60 * 60 * 1000);
    UnbundledAssetCache::PruneCache(1);
    EXPECT_FALSE(Files::Exists(AssetSystem::GetCachedAssetPath("whole")));
}

TEST_F(AssetTest, ABundleIsAskedForAsOftenAsItsCatalogSays) {
    WriteBuiltIn({});
    WriteRemote({BundleAt("remote://a.bundle", "a", 1, Hash, 2), AssetIn("a", "text")});
    ASSERT_TRUE(WriteBundle(remote + "/Android/a.bundle", {{"text", "Text", "A"}}));
    ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    asked.clear();
    // The request is already in the list when this runs, so the first three get 500 and the fourth
    // gets 200.
    spoil = [&](const auto&, Server::HttpAnswer& answer) { answer.Status = asked.size() < 4 ? 500 : 200; };
    EXPECT_EQ(Wait(AssetSystem::LoadAssetAsync<std::string>("text")).Status(), AsyncOperationStatus::Failed);
    // The 2 in the catalog means two requests in all here, while DownloadResourcesAsync makes
    // three with the same number. The second load uses up the third and fourth request and
    // succeeds with the last.
    EXPECT_EQ(asked.size(), 2u);
    EXPECT_EQ(Wait(AssetSystem::LoadAssetAsync<std::string>("text")).Status(),
              AsyncOperationStatus::Succeeded);
    EXPECT_EQ(asked.size(), 4u);
}
