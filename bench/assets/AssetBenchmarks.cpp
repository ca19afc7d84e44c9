/*
 * Measures the asset system against an HTTP server in the same process: asking again for a loaded
 * asset, downloading one large bundle or a thousand small ones, and, for comparison, a plain
 * download of the large file. Content writes the files and starts the server once; each LiveGame
 * then points the global asset system at them and steps the frame loop while it waits. Its
 * destructor resets those globals, so that the next benchmark can begin anew. The catalog
 * benchmark needs neither and works on text in memory.
 */
#include <algorithm>
#include <benchmark/benchmark.h>
#include <thread>

#include "assets/AssetSystem.h"
#include "assets/catalog/ResourceCatalogData.h"
#include "bench/platform/system/PlainDownload.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Loop.h"
#include "platform/system/BundleCache.h"
#include "platform/system/BundleFile.h"
#include "platform/system/Files.h"
#include "platform/system/Folders.h"
#include "platform/system/Resources.h"
#include "platform/system/System.h"
#include "server/HttpServer.h"
#include "tools/pack/CatalogWriter.h"

using namespace Foundation;

namespace {

const std::string Folder = "/tmp/dravik-asset-benchmark";
// 209,715,200 bytes of text, before whatever the bundle format adds.
constexpr int64_t LargeSize = 200 << 20;
constexpr int SmallFiles = 1000;

Pack::CatalogEntry BundleAt(const std::string& name, int64_t size) {
    AssetBundleRequestOptions options;
    options.Size = size;
    options.Hash = "0123456789abcdef0123456789abcdef";
    return {.Key = name,
            .LoadPath = "remote://" + name + ".bundle",
            .Provider = "AssetBundleProvider",
            .Type = "AssetBundleResource",
            .Data = options};
}

// One large bundle and many small ones on a server of its own thread.
struct Content {
    // Settings and an empty built-in catalog go to the local content, the bundles and the catalog
    // that lists them to the server's folder. The server starts after the files are written, so it
    // has them from its first request on.
    Content() {
        const std::string local = Folder + "/content/Android/", remote = Folder + "/server/Android/";
        std::vector<Pack::CatalogEntry> entries{BundleAt("large", LargeSize)};
        std::vector<std::string> small;
        (void)WriteBundle(remote + "large.bundle", {{"text", "Text", std::string(LargeSize, 'x')}});
        for (int i = 0; i < SmallFiles; ++i) {
            small.push_back("small" + std::to_string(i));
            entries.push_back(BundleAt(small.back(), 4000));
            (void)WriteBundle(remote + small.back() + ".bundle", {{"text", "Text", std::string(4000, 'x')}});
        }
        // These two have no path or provider of their own and exist for their dependencies. The
        // key "small" stands for the list of the thousand names given to WriteCatalog below, so
        // "many" leads to all the small bundles and "one" to the large one.
        entries.push_back({.Key = "many", .DependenciesKey = "small"});
        entries.push_back({.Key = "one", .DependenciesKey = "large"});
        // An asset inside a bundle: its load needs small0 and no other bundle.
        entries.push_back({.Key = "text",
                           .LoadPath = "text",
                           .Provider = "BundledAssetProvider",
                           .Type = "Text",
                           .DependenciesKey = "small0"});
        (void)Files::WriteAll(local + "Settings.json", Pack::WriteSettings("1"));
        (void)Files::WriteAll(local + "Catalog_BuiltIn.json", Pack::WriteCatalog({}));
        (void)Files::WriteAll(remote + "Catalog_Bundled.json",
                              Pack::WriteCatalog(entries, {{"small", small}}));
        (void)Files::WriteAll(remote + "Catalog_Bundled.hash", "1");
        server.Handle("/", Server::FilesOf("/", Folder + "/server"));
        server.Start();
        std::atexit([] { (void)Files::RemoveTree(Folder); });
    }
    Server::HttpServer server;
};

// A game at sixty frames a second, that counts the frames which took longer.
class LiveGame {
  public:
    LiveGame() {
        // Made by the first game and shared by the later ones. It is never destroyed, so the
        // server outlives each game and its files stay until the process exits.
        static Content& content = *new Content;
        url = content.server.Url();
        Folders::SetContent(Folder + "/content");
        Folders::SetCache(Folder + "/cache");
        System::SetPaused(true);  // draws nothing
        Clock::RunLive();
        AssetSystem::SetRemoteLoadPath(url);
        // Comes last, as initialization needs the folders and the remote path set above.
        Wait(AssetSystem::InitializeAsync(InitializationMode::Default, true));
    }
    ~LiveGame() {
        AssetSystem::ResetForTests();
        Resources::ResetForTests();
        Web::ResetForTests();
        Loop::ResetForTests();
        Folders::ResetForTests();
    }
    // Steps the loop at a fixed pace until the handle completes. The deadline moves on by one
    // sixtieth of a second whatever a step took, so a late frame is caught up: after a step of 20
    // ms the sleep is negative and returns at once, and the next deadline is then 13.3 ms away.
    template <class Handle>
    void Wait(const Handle& handle) {
        constexpr double frame = 1.0 / 60;
        double next = Clock::RealTime();
        while (!handle.IsCompleted()) {
            const double start = Clock::RealTime();
            Loop::Step(frame);
            // Taken before the sleep, so that only the work of the frame counts.
            const double took = Clock::RealTime() - start;
            longest = std::max(longest, took);
            next += frame;
            std::this_thread::sleep_for(std::chrono::duration<double>(next - Clock::RealTime()));
        }
        // Timing a failed operation would give a figure that means nothing, so the whole run ends
        // here.
        if (handle.Status() != AsyncOperationStatus::Succeeded) std::abort();
    }
    // In seconds, over every Wait of this game, the one for initialization in the constructor
    // included.
    double longest = 0;
    std::string url;
};

void AssetThatIsThere(benchmark::State& state) {
    LiveGame game;
    const std::string key = "text";
    // This handle is not released, while the loop releases its own, so that each round asks for an
    // asset which is already loaded.
    game.Wait(AssetSystem::LoadAssetAsync<std::string>(key));
    for (auto _ : state) {
        auto again = AssetSystem::LoadAssetAsync<std::string>(key);
        // Read without a Wait: the result has to be there when the call returns.
        benchmark::DoNotOptimize(again.Result().Get());
        again.Release();
    }
}

void Download(benchmark::State& state, const char* key) {
    LiveGame game;
    for (auto _ : state) {
        state.PauseTiming();
        // Without this, rounds after the first would find the bundles in the cache. Clearing is
        // kept out of the time.
        BundleCache::Clear();
        state.ResumeTiming();
        auto download = AssetSystem::DownloadResourcesAsync(key, 4);
        game.Wait(download);
        download.Release();
    }
    state.counters["longest frame (ms)"] = game.longest * 1000;
}

void LargeBundle(benchmark::State& state) {
    Download(state, "one");
    state.SetBytesProcessed(state.iterations() * LargeSize);
}
void ThousandBundles(benchmark::State& state) { Download(state, "many"); }

void LargeBundlePlain(benchmark::State& state) {
    // The temporary game makes sure that the content exists and gives the server's address. It is
    // gone at the end of this statement, but the server runs on.
    const std::string url = LiveGame().url + "/Android/large.bundle";
    for (auto _ : state) DownloadPlain(url, Folder + "/plain");
    state.SetBytesProcessed(state.iterations() * LargeSize);
}

// The catalog of a full game.
void CatalogOf50000(benchmark::State& state) {
    std::vector<Pack::CatalogEntry> entries;
    for (int i = 0; i < 50'000; ++i) {
        const std::string key = "Assets/UI/Icons/Weapon/" + std::to_string(i) + ".png";
        entries.push_back({.Key = key,
                           .LoadPath = key,
                           .Provider = "BundledAssetProvider",
                           .Type = "Texture",
                           .DependenciesKey = "Assets/UI/Icons/Weapon/1.png"});
    }
    // Written once, outside the loop: what is timed is parsing the text and building the locator,
    // into fresh data each round.
    const std::string text = Pack::WriteCatalog(entries);
    for (auto _ : state) {
        ResourceCatalogData data;
        benchmark::DoNotOptimize(FromJson(text, data));
        benchmark::DoNotOptimize(data.CreateLocator(&AssetSystem::ResolvePath));
    }
}

BENCHMARK(AssetThatIsThere);
BENCHMARK(CatalogOf50000)->Unit(benchmark::kMillisecond);
// Real time, because the downloads mostly wait for sleeps and other threads, which the CPU time of
// this thread would leave out.
BENCHMARK(LargeBundlePlain)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(LargeBundle)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(ThousandBundles)->UseRealTime()->Unit(benchmark::kMillisecond);

}
