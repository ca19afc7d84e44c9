#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Result.h"
#include "platform/system/BundleFile.h"

namespace Pack {

// A file of the content, or a folder that makes one thing together.
struct Source {
    std::string Path;
    std::string Address;             // by which the game knows it
    std::vector<std::string> Files;  // itself, or all below the folder
};

// What files of one ending become. More kinds are further rows of the table in Kinds.cpp.
struct Kind {
    std::string_view Ending;   // with a slash, of a folder
    std::string_view Dropped;  // how much of it the address leaves out
    // What it is in a bundle, as registered. A raw file stands beside the bundles instead.
    std::string Type;
    // Where the bytes do not go as they are. The version rises whenever the outcome changes.
    std::function<Platform::Result<std::vector<Platform::BundleItem>>(const Source&)> Convert = {};
    int Version = 1;
    // The outcome follows from the game's field lists too.
    bool FollowsCode = false;

    static constexpr const char* RawFile = "UnbundledAssetResource";
    bool IsRaw() const { return Type == RawFile; }
    // What content at that path below the group's folder is known by.
    std::string AddressOf(std::string path) const;
};

// None for what is no content.
const Kind* KindOf(std::string_view path);

}
