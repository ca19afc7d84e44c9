#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "network/records/Items.h"
#include "platform/core/Fields.h"
#include "platform/core/FirstWith.h"

namespace Server {

using namespace Types;
using Platform::FirstWith;
using Ids = std::vector<int64_t>;

// The master rows that the game comes with, read once for all servers of the process. Throws where they
// can't be.
const Data::MasterDataTable& Rows();

// Null for an id that names no row, however large it is.
template <class Table>
auto RowOf(const Data::Table<Table>& table, int64_t id) {
    return table->Find(id == int32_t(id) ? int32_t(id) : -1);
}

inline const Data::CommonParametersTable& Parameters() { return *Rows().CommonParametersTable; }

template <class List, class Value>
bool Contains(const List& list, const Value& value) {
    for (const auto& element : list) {
        if (element == value) return true;
    }
    return false;
}

// So much of one thing: a reward, a drop or a price.
struct Item {
    ItemCategory Category{};
    int64_t Id = 0;
    int64_t Amount = 1;
    int32_t Percent = 100;  // its chance, where it is rolled
    FIELDS(Category, Id, Amount, Percent);
};

// Whether it is a currency, or a row of its category.
bool Exists(const Item& item);
Rarity RarityOf(const Item& item);
DistributableObject Distributable(const Item& item);

// The rows that name rewards do so in the same three fields.
Item ItemOfReward(const auto& reward) {
    return {reward.RewardCategory, reward.RewardId, reward.RewardAmount};
}

bool Roll(int32_t chance, int32_t of = 100);

// What only the servers know: world.json, menus.json and pages/.
std::string DataFolder();

// Unix milliseconds. Days begin at midnight in Japan.
int64_t Now();
int64_t DayOf(int64_t moment);
int64_t Today();
// Whether a date of the master rows is today or past.
bool HasCome(int64_t ticks);

}
