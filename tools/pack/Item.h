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

enum class Sought { Asset, Window, Root, WindowKey, Sound };

// A name by which the game looks for something only when it is needed.
struct Mention {
    Sought Kind = Sought::Asset;
    std::string Name;
    std::string Table = {};  // where a master row has it
    FIELDS(Kind, Name, Table);
    bool operator==(const Mention&) const = default;
};

// One asset, by its address.
struct Item {
    std::string Name;
    std::string Type;
    std::string Path;               // of the file that it was made from
    std::string Stamp;              // of that file
    std::vector<std::string> Uses;  // the addresses of what is loaded with it
    std::vector<Mention> Seeks, Offers;
    std::vector<std::string> Libraries;  // the upper ones, that have its classes
    FIELDS(Name, Type, Path, Stamp, Uses, Seeks, Offers, Libraries);

    // What stands in the bundle; that of the last time is read when somebody asks.
    const std::string& Bytes() const;

    const Package* In = nullptr;
    bool IsNew = false;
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
    std::string FormerPath;  // of its bundle of the last time
    mutable std::shared_ptr<const Platform::BundleFile> former;
};

}
