#pragma once

#include <string>
#include <vector>

#include "platform/scene/DataAsset.h"
#include "platform/text/SpriteSheet.h"

// How each kind of list can be sorted and filtered. A name is its words, or a text's id as "10_002_0003".
namespace Tovanel::UI {

using namespace Platform;

struct FilterGroup {
    struct Item {
        int32_t id = -1;
        // "<icon=Sheet>" is a picture alone, "<sprite=Sheet>" one among the words.
        std::string Name;
        // For the screen's predicate.
        int32_t Value = 0;
        FIELDS(id, Name, Value);
    };

    std::string Name;
    int32_t id = 0;
    // The grid of its elements in the editor.
    float OffsetX = 0, SpaceY = 0, ItemW = 280, ItemH = 96;
    int32_t ColumnCount = 3;
    // Filters without being shown in the editor.
    bool Invisible = false;
    std::vector<Item> Elements;
    FIELDS(Name, id, OffsetX, SpaceY, ItemW, ItemH, ColumnCount, Invisible, Elements);
};

struct SortItem {
    std::string Name;
    int32_t id = 0;
    // An invisible one only breaks ties; a flipped one sorts from the greatest.
    bool Invisible = false, Flip = false;
    FIELDS(Name, id, Invisible, Flip);
};

struct SortValue {
    int32_t id = 0;
    bool Reverse = false;
    FIELDS(id, Reverse);
};

struct SortGroup {
    std::string Name;
    std::vector<SortItem> Items;
    // The items that break ties, in turn.
    std::vector<int32_t> Rule;
    SortValue Default;
    FIELDS(Name, Items, Rule, Default);
};

struct FilterGroups {
    std::string Name;
    std::vector<FilterGroup> Data;
    FIELDS(Name, Data);
};

class SortFilterTable : public DataAsset {
  public:
    std::vector<FilterGroups> filterGroups;
    std::vector<SortGroup> sortGroup;
    std::vector<Asset<SpriteSheet>> spriteAsset;
    FIELDS(filterGroups, sortGroup, spriteAsset);
};

}
