#pragma once

#include <string>
#include <vector>

#include "platform/core/Fields.h"

namespace Pack {

// Changes whenever the file does.
std::string StampOf(const std::string& path);

// The code whose field lists the content must fit. Where each folder is a library, one of the game's upper
// folders matters only to the assets that hold its classes.
struct Program {
    struct Library {
        std::string Name, Stamp;
        FIELDS(Name, Stamp);
        bool operator==(const Library&) const = default;
    };

    std::string Ground;  // the stamp of all the rest
    std::vector<Library> Upper;
    FIELDS(Ground, Upper);
    bool operator==(const Program&) const = default;

    static Program Running();
    // The name of the upper library in which this lies; empty for the ground.
    static std::string LibraryAt(const void* address);
};

}
