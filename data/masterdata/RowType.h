#pragma once

#include <cstddef>
#include <string>
#include <typeinfo>
#include <vector>

#include "data/masterdata/MasterDataTable.h"
#include "platform/core/Enum.h"

namespace Platform {
class AssetFinder;
}

namespace Data {

// What a field holds and where, so that one piece of code reads or writes the rows of all tables.
struct RowType {
    enum Kind { Flag, Whole, Float, Double, Rotation, Text, Record, List, Named };

    Kind Holds = Record;
    size_t Size = 0;  // in bytes; several floats are a vector

    // Whether a whole number has a sign.
    bool IsSigned = true;
    Platform::EnumMembers Names{};

    // A field of a record.
    struct Field {
        const char* Name;
        size_t Offset;
        const RowType* Type;
    };
    std::vector<Field> Fields;
    const std::type_info* Class = nullptr;

    // What a list consists of; what may be absent is a list of at most one element.
    const RowType* Element = nullptr;
    bool IsOptional = false;
    void* (*Resize)(void* list, size_t count) = nullptr;  // gives the first element
    size_t (*Count)(const void* list) = nullptr;
    const void* (*First)(const void* list) = nullptr;

    // Of a picture or template that is named by its address. Without a finder only the address is set.
    const std::string& (*Address)(const void* named) = nullptr;
    void (*Fetch)(void* named, const std::string& address, Platform::AssetFinder* assets) = nullptr;
};

struct TableOf {
    const char* Name;
    const RowType* Type;
    void* Content;
};
// All tables, in the order in which they are stored.
std::vector<TableOf> TablesOf(MasterDataTable& master);

}
