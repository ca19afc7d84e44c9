#include "tools/pack/CatalogWriter.h"

#include <algorithm>
#include <map>

#include "assets/catalog/InitializationData.h"
#include "foundation/ByteBuffer.h"

namespace Pack {

using namespace Foundation;

namespace {

// Gives each text its number, from 0, in the order in which they turn up.
class Numbers {
  public:
    int32_t Of(const std::string& text) {
        const auto [known, isNew] = _numbers.try_emplace(text, int32_t(Texts.size()));
        if (isNew) Texts.push_back(text);
        return known->second;
    }
    std::vector<std::string> Texts;

  private:
    std::map<std::string, int32_t> _numbers;
};

// A value with its type in front, as ObjectSerializationUtil reads it. Empty for none.
std::string Packed(const CatalogEntry& entry) {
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

ResourceCatalogData MakeCatalog(const std::vector<CatalogEntry>& entries) {
    Numbers keys, providers, types, data;
    std::map<int32_t, std::vector<int32_t>> keyToEntries;
    ByteBuffer packed(4096);
    packed.WriteInt32(int32_t(entries.size()));
    for (size_t i = 0; i < entries.size(); ++i) {
        const CatalogEntry& entry = entries[i];
        for (const std::string& key : entry.Keys) keyToEntries[keys.Of(key)].push_back(int32_t(i));
        const std::string own = Packed(entry);
        packed.WriteUtf8String(entry.LoadPath);
        packed.WriteUtf8String(entry.DependenciesKey.empty() ? std::nullopt
                                                             : std::optional(entry.DependenciesKey));
        packed.WriteInt32(entry.DependenciesHash);
        packed.WriteCompressedInt32(providers.Of(entry.Provider));
        packed.WriteCompressedInt32(own.empty() ? 0 : data.Of(own) + 1);
        packed.WriteCompressedInt32(keys.Of(entry.Keys.front()));
        packed.WriteCompressedInt32(entry.Type.empty() ? -1 : types.Of(entry.Type));
    }

    ResourceCatalogData catalog;
    catalog.Entries = packed.ToBase64();
    packed.Reset();
    packed.WriteInt32(int32_t(keys.Texts.size()));
    for (const std::string& key : keys.Texts) packed.WriteUtf8String(key);
    catalog.Keys = packed.ToBase64();
    packed.Reset();
    for (const auto& [key, named] : keyToEntries) {
        packed.WriteCompressedInt32(int32_t(named.size()));
        for (const int32_t entry : named) packed.WriteCompressedInt32(entry);
    }
    catalog.KeyToEntries = packed.ToBase64();
    packed.Reset();
    packed.WriteInt32(int32_t(data.Texts.size()));
    for (const std::string& bytes : data.Texts) {
        for (const char byte : bytes) packed.WriteByte(uint8_t(byte));
    }
    catalog.ProviderData = packed.ToBase64();
    catalog.Providers = providers.Texts;
    for (const std::string& type : types.Texts) catalog.Types.push_back({"", type});
    return catalog;
}

}

std::string WriteCatalog(const std::vector<CatalogEntry>& entries) { return ToJson(MakeCatalog(entries)); }

std::string WriteSettings(std::string_view version) {
    // Offline, and while the server says nothing, the copy that was fetched last counts.
    const std::string copy = "persistent://Catalog_Bundled.json",
                      copyOfHash = "persistent://Catalog_Bundled.hash";
    const std::string needed = "Bundled hashes";
    InitializationData settings;
    settings.PlayerVersion = version;
    settings.Catalog = MakeCatalog({
        {.Keys = {InitializationData::BuiltInCatalogKey},
         .LoadPath = "local://Catalog_BuiltIn.json",
         .Provider = "CatalogDataProvider",
         .Type = "ResourceCatalogData"},
        {.Keys = {InitializationData::NotBuiltInCatalogKey},
         .LoadPath = copy,
         .Provider = "CatalogDataProvider",
         .Type = "ResourceCatalogData",
         .DependenciesKey = needed,
         .Data = std::vector<std::string>{copy, "remote://Catalog_Bundled.json", copyOfHash}},
        {.Keys = {needed}, .LoadPath = copyOfHash, .Provider = "TextDataProvider", .Type = "Text"},
        {.Keys = {needed},
         .LoadPath = "remote://Catalog_Bundled.hash",
         .Provider = "TextDataProvider",
         .Type = "Text"},
    });
    return ToJson(settings);
}

}
