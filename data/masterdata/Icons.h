#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/masterdata/DataTable.h"

namespace Data {

// Icons of one kind of things: relics, tools, enchantments, packs of the bought currency and what comes with
// them.
struct IconTable : DataTable<IconTable> {
    struct IconRow {
        int32_t ID = 0;
        std::string IconPath;
        FIELDS(ID, IconPath);
    };

    std::vector<IconRow> items;
    FIELDS(items);
};

}
