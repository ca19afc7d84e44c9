/*
 * Turns the packed form of a catalog into a ResourceLocator. Keys, provider data and types are
 * read first, because the entries refer to them by index. The entries become locations, the key
 * lists then point at these, and last of all each location gets its dependencies from the list of
 * the key it names. Counts and indices are checked on the way, and a bad one throws.
 */
#include "assets/catalog/ResourceCatalogData.h"

#include <algorithm>

#include "foundation/bytes/ByteBuffer.h"
#include "foundation/bytes/ObjectSerialization.h"
#include "foundation/bytes/ToStringBuilder.h"
#include "platform/core/Error.h"

namespace Foundation {

namespace {

// No entry of any list takes less than a byte.
size_t ReadCount(ByteBuffer& from) {
    // Checked before anything is allocated: a damaged count of 1000000 with 12 bytes left throws
    // here instead of reserving memory for it.
    const int32_t count = from.ReadInt32();
    if (count < 0 || size_t(count) > from.Remaining()) throw Error("The catalog is cut short");
    return size_t(count);
}

template <class List>
const auto& At(const List& list, int64_t index) {
    // The sign is tested first, since a negative index would turn into a huge size_t.
    if (index < 0 || size_t(index) >= list.size()) throw Error("The catalog names what it does not hold");
    return list[size_t(index)];
}

using Data = decltype(ResourceLocation::ProviderData);

Data ReadData(const TaggedValue& value) {
    if (const auto* record = value.As<JsonRecord>()) {
        // Only the end of the name is compared, so a namespace before it does no harm. Any other
        // record is read as bundle options.
        if (record->TypeName.ends_with("UnbundledAssetRequestOptions")) {
            return value.Read<UnbundledAssetRequestOptions>();
        }
        return value.Read<AssetBundleRequestOptions>();
    }
    std::vector<std::string> paths;
    if (const auto* list = value.As<TaggedValue::List>()) {
        for (const TaggedValue& path : *list) {
            // Elements that are not text are passed over; a list without any text counts as no
            // data.
            if (const auto* text = path.As<std::string>()) paths.push_back(*text);
        }
    }
    return paths.empty() ? Data() : paths;
}

std::vector<const AssetType*> FindTypes(const std::vector<SerializedType>& types) {
    std::vector<const AssetType*> found;
    // One result for each name and in the same order, as entries choose their type by position.
    for (const SerializedType& type : types) found.push_back(AssetType::ByName(type.Name));
    return found;
}

}

std::vector<std::string> ResourceCatalogData::ReadKeys() const {
    ByteBuffer from = ByteBuffer::FromBase64(Keys);
    std::vector<std::string> keys(ReadCount(from));
    for (std::string& key : keys) key = from.ReadUtf8String().value_or("");
    return keys;
}

std::vector<Data> ResourceCatalogData::ReadProviderData() const {
    ByteBuffer from = ByteBuffer::FromBase64(ProviderData);
    std::vector<Data> data(ReadCount(from));
    for (Data& one : data) one = ReadData(ObjectSerializationUtil::ReadObject(from));
    return data;
}

std::string SerializedType::ToString() const {
    return ToStringBuilder(*this).Append("AssemblyName", AssemblyName).Append("Name", Name).ToString();
}

std::vector<std::string> ResourceCatalogData::ReadLocations() const {
    // Builds the whole locator, so damage outside the paths throws here too; the resolver leaves
    // each path as stored.
    const auto locator = CreateLocator([](const std::string& path) { return path; });
    std::vector<std::string> paths;
    for (const ResourceLocation& location : locator->_locations) paths.push_back(location.LoadPath);
    return paths;
}

std::shared_ptr<const ResourceLocator> ResourceCatalogData::CreateLocator(const ResolvePath& resolve) const {
    const std::vector<std::string> keys = ReadKeys();
    const std::vector<Data> data = ReadProviderData();
    const std::vector<const AssetType*> types = FindTypes(Types);

    const auto locator = std::make_shared<ResourceLocator>();
    ByteBuffer from = ByteBuffer::FromBase64(Entries);
    std::vector<ResourceLocation>& locations = locator->_locations;
    // Sized once and never grown afterwards, because keys and dependencies hold pointers into this
    // list.
    locations.resize(ReadCount(from));
    std::vector<std::string> needed(locations.size());
    for (size_t i = 0; i < locations.size(); ++i) {
        ResourceLocation& location = locations[i];
        location.LoadPath = resolve(from.ReadUtf8String().value_or(""));
        // Only the key can be noted now: the lists of locations by key are read further down.
        needed[i] = from.ReadAsciiString().value_or("");
        location.DependenciesHash = from.ReadInt32();
        location.ProviderName = At(Providers, from.ReadCompressedInt32());
        // Stored one higher, with 0 for none: a 3 means data[2].
        if (const int32_t index = from.ReadCompressedInt32()) location.ProviderData = At(data, index - 1);
        location.PrimaryKey = At(keys, from.ReadCompressedInt32());
        // Here 0 is a real index, the first type, and a negative number means none.
        if (const int32_t index = from.ReadCompressedInt32(); index >= 0) {
            location.ResourceType = At(types, index);
        }
    }

    from = ByteBuffer::FromBase64(KeyToEntries);
    locator->_keys.reserve(keys.size());
    // The blob holds no key names, only a count and indices for each key, so it must be read in
    // the order of Keys.
    for (const std::string& key : keys) {
        const auto [named, isNew] = locator->_keys.try_emplace(key);
        if (!isNew) throw Error("The catalog has the key " + key + " twice");
        for (int32_t left = from.ReadCompressedInt32(); left > 0; --left) {
            named->second.push_back(&At(locations, from.ReadCompressedInt32()));
        }
    }
    // Waits until all key lists are full, since Dependencies is a view of such a list and a later
    // push_back could move it. If "d" names locations 2 and 5, whoever needs "d" sees those two. A
    // name that is no key leaves the view empty.
    for (size_t i = 0; i < locations.size(); ++i) {
        const auto found = locator->_keys.find(needed[i]);
        if (found != locator->_keys.end()) locations[i].Dependencies = found->second;
    }
    return locator;
}

}
