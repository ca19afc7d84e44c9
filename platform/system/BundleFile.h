#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/core/Result.h"

namespace Platform {

// One asset on its way into a bundle. The type is the name under which its reader is registered.
struct BundleItem {
    std::string Name;
    std::string Type;
    std::string Bytes;
    std::vector<std::string> Uses = {};  // what it names, so that it can be read ahead
};

// A bundle is one file: a line with the JSON list of names, types, offsets and lengths, then the bytes. The
// same items give the same file.
Result<> WriteBundle(const std::string& path, const std::vector<BundleItem>& items);

// Reads a bundle. The file may be renamed or removed meanwhile; any thread may read from it.
class BundleFile {
  public:
    struct Entry {
        std::string Name;
        std::string Type;
        int64_t Offset = 0;
        int64_t Length = 0;
        std::vector<std::string> Uses;
        FIELDS(Name, Type, Offset, Length, Uses);
    };

    // Fails for a file that is cut short or no bundle.
    static Result<std::shared_ptr<const BundleFile>> Open(const std::string& path);
    ~BundleFile();
    BundleFile(const BundleFile&) = delete;

    const std::vector<Entry>& Entries() const { return _entries; }
    const Entry* Find(std::string_view name) const;
    Result<std::string> Read(const Entry& entry) const;
    // From a place in the entry on. Answers how many bytes there were: fewer than asked for only at its end.
    Result<size_t> Read(const Entry& entry, int64_t from, std::span<char> to) const;

  private:
    BundleFile(std::string path, int file) : _path(std::move(path)), _file(file) {}
    Result<> ReadList();

    const std::string _path;
    const int _file;
    std::vector<Entry> _entries;
    std::unordered_map<std::string_view, const Entry*> _byName;
};

// Where an asset lies. An AssetFinder is this too while it helps to make an asset of a bundle, for what is
// then read piece by piece as it is used.
struct BundlePlace {
    std::shared_ptr<const BundleFile> File;
    const BundleFile::Entry& Entry;
};

}
