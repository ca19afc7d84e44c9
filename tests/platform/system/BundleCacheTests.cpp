/*
 * Checks that bundles are read back item by item, and that bundles from the web are kept on disk
 * under their hash. The fixture serves its temporary folder over HTTP and counts the requests, and
 * the count tells whether a bundle came from the server or from the disk. Get starts a load and
 * steps the loop until it is done. Tests damage either the kept copy or the served file, and
 * expect a new download for the one and an error for the other.
 */
#include <gtest/gtest.h>

#include "foundation/bytes/Hashing.h"
#include "platform/frame/Loop.h"
#include "platform/frame/Workers.h"
#include "platform/system/BundleCache.h"
#include "platform/system/BundleFile.h"
#include "server/HttpServer.h"
#include "tests/platform/system/TemporaryFolder.h"

using namespace Platform;

namespace {

const std::string Hash = "0123456789abcdef0123456789abcdef";

// Gives a text for a missing item too, so that a failed comparison shows what was there.
std::string ReadItem(const BundleFile& bundle, std::string_view name) {
    const auto* entry = bundle.Find(name);
    return entry ? *bundle.Read(*entry) : "(none)";
}

struct BundleCacheTest : testing::Test {
    BundleCacheTest() {
        Loop::ResetForTests();
        EXPECT_TRUE(WriteBundle(folder.Path + "/ui.bundle", {{"a", "Text", "first"}}));
        server.Handle("/", [this](const Server::HttpRequest& request) {
            ++requests;
            return Server::HttpAnswer{.File = folder.Path + request.Path};
        });
    }
    // This body runs before the members go, so the loads are reset while the server and the folder
    // still exist.
    ~BundleCacheTest() override {
        Web::ResetForTests();
        Workers::ResetForTests();
        Loop::ResetForTests();
    }

    WebBundle Get(const std::string& file, std::string_view hash, uint32_t crc = 0) {
        // The tests that leave crc at 0 load the same file without an error, so 0 asks for no
        // check.
        WebBundle got = Web::GetBundle({.Url = server.Url() + file}, hash, {}, crc);
        // Also a bundle from the disk is not there at once, so callers can count on having to
        // wait.
        EXPECT_FALSE(got.Done());
        for (int i = 0; i < 1000 && !got.Done(); ++i) Loop::Step(0.01);
        return got;
    }

    TemporaryFolder folder;
    Server::HttpServer server;
    int requests = 0;
};

}

TEST(BundleFile, GivesEachItemByNameAndNothingOfADamagedFile) {
    const TemporaryFolder folder;
    const std::string path = folder.Path + "/x.bundle";
    const std::string large(100'000, 'x');
    std::vector<BundleItem> items{
        {"ui/窓", "Template", "{}"}, {"empty", "Text", ""}, {"large", "Picture", large}};
    for (int i = 0; i < 1000; ++i) items.push_back({"row" + std::to_string(i), "Text", std::to_string(i)});
    ASSERT_TRUE(WriteBundle(path, items));

    const auto bundle = *BundleFile::Open(path);
    // The open bundle must go on reading from its file after the name is gone from the folder.
    ASSERT_TRUE(Files::Remove(path));
    EXPECT_EQ(bundle->Entries().size(), items.size());
    EXPECT_EQ(bundle->Find("large")->Type, "Picture");
    for (const BundleItem& item : items) EXPECT_EQ(ReadItem(*bundle, item.Name), item.Bytes);
    EXPECT_EQ(bundle->Find("none"), nullptr);

    ASSERT_TRUE(WriteBundle(path, items));
    const std::string whole = *Files::ReadAll(path);
    // Nothing, a cut within the list of items, one byte too few, no bundle at all, an offset below
    // zero, and an offset so large that adding the length 2 overflows 64 bits. Each has to fail at
    // opening, before an item is read.
    for (const std::string& bad :
         {std::string(), whole.substr(0, 100), whole.substr(0, whole.size() - 1), std::string("<html>\n"),
          std::string("[{\"Name\":\"x\",\"Offset\":-1,\"Length\":1}]\n12345"),
          std::string("[{\"Name\":\"x\",\"Offset\":9223372036854775807,\"Length\":2}]\n12345")}) {
        ASSERT_TRUE(Files::WriteAll(path, bad));
        EXPECT_FALSE(BundleFile::Open(path)) << bad.substr(0, 80);
    }
}

TEST_F(BundleCacheTest, ABundleWithAHashIsLoadedOnceAndThenComesFromTheDisk) {
    // The same hash as Hash but partly in capitals: it is kept under the small letters, as the
    // next checks show.
    WebBundle first = Get("/ui.bundle", "0123456789ABCDEF0123456789abcdef");
    EXPECT_EQ(first.Error(), "");
    EXPECT_EQ(ReadItem(*first.Take(), "a"), "first");
    // Take hands the bundle over, so a second call has nothing left to give.
    EXPECT_EQ(first.Take(), nullptr);
    EXPECT_TRUE(BundleCache::Has("ui", Hash));
    EXPECT_EQ(BundleCache::Versions("ui"), std::vector<std::string>{Hash});
    EXPECT_TRUE(Files::FolderExists(BundleCache::Folder() + "/ui/" + Hash));

    EXPECT_EQ(ReadItem(*Get("/ui.bundle", Hash).Take(), "a"), "first");
    EXPECT_EQ(requests, 1);

    BundleCache::Clear();
    EXPECT_FALSE(BundleCache::Has("ui", Hash));
    EXPECT_EQ(ReadItem(*Get("/ui.bundle", Hash).Take(), "a"), "first");
    EXPECT_EQ(requests, 2);
}

TEST_F(BundleCacheTest, WithoutAValidHashNothingIsKept) {
    // A hash becomes the name of a folder in the cache, so what is not of its form must not be
    // used as one. The bundle itself is still delivered.
    for (const char* hash :
         {"", "0123", "00000000000000000000000000000000", "../../../../../../../../../../abc"}) {
        EXPECT_EQ(ReadItem(*Get("/ui.bundle", hash).Take(), "a"), "first") << hash;
    }
    // One request for each of the four, as none could come from the disk.
    EXPECT_EQ(requests, 4);
    EXPECT_FALSE(Files::FolderExists(BundleCache::Folder()));
    // Nor may a load leave other files behind in the cache.
    EXPECT_TRUE(Files::ListAll(Folders::Cache())->empty());
}

TEST_F(BundleCacheTest, WhatIsNoBundleIsAnErrorAndADamagedOneIsLoadedAnew) {
    ASSERT_TRUE(Files::WriteAll(folder.Path + "/bad.bundle", "<html>sorry</html>"));
    for (const char* file : {"/bad.bundle", "/missing.bundle"}) {
        WebBundle failed = Get(file, Hash);
        EXPECT_NE(failed.Error(), "");
        EXPECT_EQ(failed.Take(), nullptr);
    }
    EXPECT_FALSE(Files::FolderExists(BundleCache::Folder()));

    (void)Get("/ui.bundle", Hash);
    const std::string place = BundleCache::Folder() + "/ui/" + Hash + "/bundle";
    ASSERT_TRUE(Files::WriteAll(place, "damaged"));
    EXPECT_EQ(ReadItem(*Get("/ui.bundle", Hash).Take(), "a"), "first");
    ASSERT_TRUE(Files::Remove(place));
    // Writing a file below it turns the place of the bundle into a folder, which can be neither
    // opened nor simply overwritten as a file.
    ASSERT_TRUE(Files::WriteAll(place + "/a-folder-in-its-place", ""));
    EXPECT_EQ(ReadItem(*Get("/ui.bundle", Hash).Take(), "a"), "first");
}

TEST_F(BundleCacheTest, ADamagedCopyIsFetchedAnewAndADamagedDownloadIsNotKept) {
    const std::string hash(32, 'a'), other(32, 'b');
    std::string bytes = *Files::ReadAll(folder.Path + "/ui.bundle");
    const uint32_t crc = Foundation::CRC32::GetCrc32(bytes);
    ASSERT_TRUE(Get("/ui.bundle", hash, crc).Take());

    // Only the last byte changes, so the length still fits the list of items and it is left to the
    // checksum to notice.
    bytes.back() = '!';
    ASSERT_TRUE(Files::WriteAll(BundleCache::Folder() + "/ui/" + hash + "/bundle", bytes));
    EXPECT_EQ(ReadItem(*Get("/ui.bundle", hash, crc).Take(), "a"), "first");
    // The first load and the one that replaced the damaged copy.
    EXPECT_EQ(requests, 2);

    ASSERT_TRUE(Files::WriteAll(folder.Path + "/ui.bundle", bytes));
    // Another hash, so that the good copy on the disk cannot answer in place of the server.
    EXPECT_FALSE(Get("/ui.bundle", other, crc).Error().empty());
    EXPECT_FALSE(BundleCache::Has("ui", other));
}
