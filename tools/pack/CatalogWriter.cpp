/*
 * Turns entries and lists into the JSON of a catalog, whose tables are packed as bytes in Base64.
 * MakeCatalog goes over the entries once, giving repeated texts a number in place of the text, and
 * then writes the tables that these numbers point into. Both public functions go through it; the
 * settings hold a small catalog of their own.
 */
#include "tools/pack/CatalogWriter.h"

#include <algorithm>
#include <map>

#include "assets/catalog/InitializationData.h"
#include "foundation/bytes/ByteBuffer.h"

namespace Pack {

using namespace Foundation;

namespace {

// Gives each text its number, from 0, in the order in which they turn up.
class Numbers {
  public:
    // A text seen before gets its old number: "a", "b", "a" give 0, 1, 0. The number is also the
    // index in Texts, which must therefore be written in its own order.
    int32_t Of(const std::string& text) {
        const auto [known, isNew] = _known.try_emplace(text, int32_t(Texts.size()));
        if (isNew) Texts.push_back(text);
        return known->second;
    }
    std::vector<std::string> Texts;

  private:
    std::map<std::string, int32_t> _known;
};

// A value with its type in front, as ObjectSerializationUtil reads it. Empty for none.
std::string Packed(const CatalogEntry& entry) {
    // The string holds raw bytes rather than text, so that Numbers can find equal values and store
    // them once. A list without paths still has its type and count, and so differs from none.
    constexpr uint8_t text = 1, list = 21, record = 22;
    ByteBuffer to(256);
    const auto writeRecord = [&](const char* type, const RequestOptions& options) {
        to.WriteByte(record);
        to.WriteUtf8String("");
        to.WriteUtf8String(type);
        to.WriteUtf8String(ToJson(options));
    };
    if (const auto* bundle = std::get_if<AssetBundleRequestOptions>(&entry.Data)) {
        writeRecord("AssetBundleRequestOptions", *bundle);
    } else if (const auto* file = std::get_if<UnbundledAssetRequestOptions>(&entry.Data)) {
        writeRecord("UnbundledAssetRequestOptions", *file);
    } else if (const auto* paths = std::get_if<std::vector<std::string>>(&entry.Data)) {
        to.WriteByte(list);
        to.WriteCompressedInt32(int32_t(paths->size()));
        for (const std::string& path : *paths) {
            to.WriteByte(text);
            to.WriteUtf8String(path);
        }
    }
    const std::vector<uint8_t> bytes = to.ToArray();
    return {bytes.begin(), bytes.end()};
}

ResourceCatalogData MakeCatalog(const std::vector<CatalogEntry>& entries,
                                const std::vector<CatalogList>& lists) {
    // Entry keys must be unique, since the number of a key then equals the index of its entry. A
    // list may name only keys of entries.
    Numbers keys, providers, types, data;
    ByteBuffer packed(4096);
    packed.WriteInt32(int32_t(entries.size()));
    for (const CatalogEntry& entry : entries) {
        const std::string own = Packed(entry);
        packed.WriteUtf8String(entry.LoadPath);
        packed.WriteUtf8String(entry.DependenciesKey);
        packed.WriteInt32(entry.DependenciesHash);
        packed.WriteCompressedInt32(providers.Of(entry.Provider));
        // 0 stands for no data, so the numbers are moved up by one. Types start at 0 and use -1
        // for none.
        packed.WriteCompressedInt32(own.empty() ? 0 : data.Of(own) + 1);
        packed.WriteCompressedInt32(keys.Of(entry.Key));
        packed.WriteCompressedInt32(entry.Type.empty() ? -1 : types.Of(entry.Type));
    }
    ResourceCatalogData catalog;
    catalog.Entries = packed.ToBase64();

    // Each entry's key has its own number, and those of the lists follow.
    packed.Reset();
    // For each key, how many entries it has and which. The settings have four entries and one list
    // of the last two, which gives 1 0, 1 1, 1 2, 1 3 and then 2 2 3. Keys below must follow the
    // same order.
    for (int32_t i = 0; i < int32_t(entries.size()); ++i) {
        packed.WriteCompressedInt32(1);
        packed.WriteCompressedInt32(i);
    }
    for (const CatalogList& list : lists) {
        packed.WriteCompressedInt32(int32_t(list.Entries.size()));
        for (const std::string& key : list.Entries) packed.WriteCompressedInt32(keys.Of(key));
    }
    catalog.KeyToEntries = packed.ToBase64();

    packed.Reset();
    packed.WriteInt32(int32_t(entries.size() + lists.size()));
    for (const CatalogEntry& entry : entries) packed.WriteUtf8String(entry.Key);
    for (const CatalogList& list : lists) packed.WriteUtf8String(list.Key);
    catalog.Keys = packed.ToBase64();

    packed.Reset();
    packed.WriteInt32(int32_t(data.Texts.size()));
    // Joined without a length in between; each value shows by its own type and counts where it
    // ends.
    for (const std::string& bytes : data.Texts) {
        for (const char byte : bytes) packed.WriteByte(uint8_t(byte));
    }
    catalog.ProviderData = packed.ToBase64();
    catalog.Providers = providers.Texts;
    for (const std::string& type : types.Texts) catalog.Types.push_back({"", type});
    return catalog;
}

}

std::string WriteCatalog(const std::vector<CatalogEntry>& entries, const std::vector<CatalogList>& lists) {
    return ToJson(MakeCatalog(entries, lists));
}

std::string WriteSettings(std::string_view version) {
    // Offline, and while the server says nothing, the copy that was fetched last counts.
    const std::string copy = "persistent://Catalog_Bundled.json",
                      copyOfHash = "persistent://Catalog_Bundled.hash",
                      hash = "remote://Catalog_Bundled.hash", hashes = "Hashes";
    InitializationData settings;
    settings.PlayerVersion = version;
    // The catalog depends on the key of the list, and so on both hashes, the copied and the remote
    // one. Its data names the copy, the remote catalog and the copy's hash, in this order.
    settings.Catalog = MakeCatalog(
        {
            {.Key = InitializationData::BuiltInCatalogKey,
             .LoadPath = "local://Catalog_BuiltIn.json",
             .Provider = "CatalogDataProvider",
             .Type = "ResourceCatalogData"},
            {.Key = InitializationData::NotBuiltInCatalogKey,
             .LoadPath = copy,
             .Provider = "CatalogDataProvider",
             .Type = "ResourceCatalogData",
             .DependenciesKey = hashes,
             .Data = std::vector<std::string>{copy, "remote://Catalog_Bundled.json", copyOfHash}},
            {.Key = copyOfHash, .LoadPath = copyOfHash, .Provider = "TextDataProvider", .Type = "Text"},
            {.Key = hash, .LoadPath = hash, .Provider = "TextDataProvider", .Type = "Text"},
        },
        {{hashes, {copyOfHash, hash}}});
    return ToJson(settings);
}

}
