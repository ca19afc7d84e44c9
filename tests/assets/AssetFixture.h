/*
 * Gives each asset test a game with its own content folder and a local HTTP server for the remote
 * part. Content comes in one of two ways: Author writes sources which Begin packs before starting
 * the asset system, or WriteBuiltIn and WriteRemote write catalogs by hand, after which the test
 * calls Initialize. Wait drives the frame loop until a handle completes. The asset system,
 * resources, web and workers hold static state, which is reset when the fixture goes.
 */
#pragma once

#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "assets/AssetSystem.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/system/BundleFile.h"
#include "platform/system/Resources.h"
#include "platform/system/Web.h"
#include "server/HttpServer.h"
#include "tests/platform/scene/SceneFixture.h"
#include "tests/platform/system/TemporaryFolder.h"
#include "tools/pack/CatalogWriter.h"
#include "tools/pack/Packer.h"

namespace Foundation {

// A game with content of its own, some of it on a server.
class AssetTest : public SceneTest {
  protected:
    AssetTest() {
        Resources::ResetForTests();
        Folders::SetContent(folder.Path + "/content");
        server.Handle("/", Server::FilesOf("/", remote));
        // Runs for the server's answers: it notes the file's name, so /Android/new.bundle is kept
        // as new.bundle, and then lets the test's own spoil change the answer.
        server.Spoil([this](const Server::HttpRequest& request, Server::HttpAnswer& answer) {
            asked.push_back(request.Path.substr(request.Path.rfind('/') + 1));
            // Empty unless a test sets it, and calling an empty std::function would throw.
            if (spoil) spoil(request, answer);
        });
        AssetSystem::SetRemoteLoadPath(server.Url());
    }
    // This body runs before the members are destroyed, so the server and the folder still exist
    // while the systems are reset.
    ~AssetTest() override {
        AssetSystem::ResetForTests();
        Resources::ResetForTests();
        Web::ResetForTests();
        Workers::ResetForTests();
    }

    // Packs what was authored, by its path below a content folder.
    void Author(const std::string& file, std::string_view text) {
        Write(folder.Path + "/sources/" + file, text);
    }
    std::vector<std::string> PackAll() { return Pack::PackContent({folder.Path + "/sources"}, folder.Path); }
    // A failed ASSERT leaves only Begin, not the test that called it. An empty list from PackAll
    // means that nothing went wrong.
    void Begin() {
        ASSERT_EQ(PackAll(), std::vector<std::string>());
        ASSERT_EQ(Initialize(), AsyncOperationStatus::Succeeded);
    }

    // Or catalogs written by hand.
    static constexpr const char* Hash = "0123456789abcdef0123456789abcdef";

    static Pack::CatalogEntry BundleAt(const std::string& path, const std::string& key, int64_t size = 1000,
                                       const std::string& hash = Hash, int32_t retries = 0) {
        AssetBundleRequestOptions options;
        options.Size = size;
        options.Hash = hash;
        options.RetryCount = retries;
        return {.Key = key,
                .LoadPath = path,
                .Provider = "AssetBundleProvider",
                .Type = "AssetBundleResource",
                .Data = options};
    }
    // The name serves as both the key to load by and the path inside the bundle, so it must match
    // a name given to WriteBundle.
    static Pack::CatalogEntry AssetIn(const std::string& bundle, const std::string& name,
                                      const std::string& type = "Text") {
        return {.Key = name,
                .LoadPath = name,
                .Provider = "BundledAssetProvider",
                .Type = type,
                .DependenciesKey = bundle,
                .DependenciesHash = 1};
    }

    void WriteBuiltIn(const std::vector<Pack::CatalogEntry>& entries) {
        Write(local + "/Settings.json", Pack::WriteSettings("1"));
        Write(local + "/Catalog_BuiltIn.json", Pack::WriteCatalog(entries));
    }
    // Write this before Initialize, and put the bundles themselves under remote + "/Android".
    void WriteRemote(const std::vector<Pack::CatalogEntry>& entries, const std::string& hash = "first",
                     const std::vector<Pack::CatalogList>& lists = {}) {
        Write(remote + "/Android/Catalog_Bundled.json", Pack::WriteCatalog(entries, lists));
        Write(remote + "/Android/Catalog_Bundled.hash", hash);
    }
    static void Write(const std::string& path, std::string_view bytes) {
        ASSERT_TRUE(Files::WriteAll(path, bytes));
    }

    // Steps at most 2000 times by 0.01, so 20 seconds of game time. A handle that is still open
    // then fails the test but is returned all the same.
    template <class Handle>
    Handle Wait(Handle handle) {
        for (int i = 0; i < 2000 && !handle.IsCompleted(); ++i) Step(1, 0.01);
        EXPECT_TRUE(handle.IsCompleted()) << handle.DebugName();
        return handle;
    }
    AsyncOperationStatus Initialize(InitializationMode mode = InitializationMode::Default) {
        return Wait(AssetSystem::InitializeAsync(mode, true)).Status();
    }

    // Declared first because the paths below are built from it, and so destroyed last, after the
    // server that reads from it.
    const TemporaryFolder folder;
    const std::string local = folder.Path + "/content/Android", remote = folder.Path + "/content-server";
    Server::HttpServer server;
    std::vector<std::string> asked;  // the files that the server was asked for
    std::function<void(const Server::HttpRequest&, Server::HttpAnswer&)> spoil;
};

}
