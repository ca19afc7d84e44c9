#pragma once

#include <algorithm>
#include <memory>

namespace Platform {

// The first element of a list whose field has that value, or null: FirstWith(rows, &Row::Id, id). The field
// may also be a function of the element.
template <class List, class Field, class Value>
auto* FirstWith(List& list, Field field, const Value& value) {
    const auto found = std::ranges::find(list, value, field);
    return found == std::end(list) ? nullptr : std::addressof(*found);
}

}
