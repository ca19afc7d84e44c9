#pragma once

#include <vector>

#include "network/records/Items.h"

// Whether master data has the food, ingredient or recipe. The log tells of one that it lacks.
namespace World {

bool HasMasterRow(const Types::Food& food);
bool HasMasterRow(const Types::FoodMaterial& material);
bool HasMasterRow(const Types::FoodRecipe& recipe);

template <class Item>
std::vector<Item> WithMasterRows(std::vector<Item> items) {
    std::erase_if(items, [](const Item& item) { return !HasMasterRow(item); });
    return items;
}

}
