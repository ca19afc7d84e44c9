#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/core/Result.h"
#include "platform/scene/Asset.h"
#include "platform/system/BundleFile.h"

namespace Pack {

struct Package;

// One asset, by its address.
struct Item {
    std::string Name;
    std::string Type;
    std::string Path;               // of the file that it was made from
    std::vector<std::string> Uses;  // the addresses that it names
    FIELDS(Name, Type, Path, Uses);

    // What stands in the bundle; that of the last time is read when somebody asks.
    const std::string& Bytes() const;

    const Package* In = nullptr;
    Platform::AssetType::Maker make;  // where it is decoded already
    mutable std::string bytes;
};

// When content comes. What comes later may name what is there already.
enum class Group { Resources, BuiltIn, StartUp, Later };

// What becomes one file: the assets of a folder, or a raw file.
struct Package {
    std::string Name;
    std::string Stamp;  // of the files that it is made from
    std::string File;   // where it is, below the folder of its group
    std::vector<Item> Items;
    int64_t Size = 0;
    uint32_t Crc = 0;
    std::string Hash;
    FIELDS(Name, Stamp, File, Items, Size, Crc, Hash);

    Group When = Group::Later;
    bool IsRaw = false;
    bool IsNew = false;
    std::shared_ptr<const Platform::BundleFile> Former;  // where it is not new
};

inline const std::string& Item::Bytes() const {
    if (bytes.empty() && In->Former) {
        const auto* const entry = In->Former->Find(Name);
        auto read = entry ? In->Former->Read(*entry) : Platform::Failure{Name + " is missing"};
        if (!read) throw Platform::Error(read.Error());
        bytes = std::move(*read);
    }
    return bytes;
}

}
