/*
 * Gives each new name the next number and finds the name again by it, both under one lock. A
 * number is a position in a list that only grows; position 0 is taken from the start, so names
 * begin at 1.
 */
#include "platform/core/Id.h"

#include <deque>
#include <mutex>
#include <unordered_map>

namespace Platform {

namespace {

struct Names {
    std::mutex Lock;
    // A deque, so that the map's keys and the references given out stay where they are.
    std::deque<std::string> ById{""};
    std::unordered_map<std::string_view, int32_t> ByName;
};

Names& All() {
    static Names names;
    return names;
}

}

int32_t Id(std::string_view name) {
    Names& names = All();
    const std::lock_guard hold(names.Lock);
    if (const auto found = names.ByName.find(name); found != names.ByName.end()) return found->second;
    const int32_t id = int32_t(names.ById.size());
    names.ByName.emplace(names.ById.emplace_back(name), id);
    return id;
}

const std::string& NameOfId(int32_t id) {
    Names& names = All();
    const std::lock_guard hold(names.Lock);
    // Numbers not given out, negative ones included, lead to position 0.
    return names.ById[id > 0 && size_t(id) < names.ById.size() ? size_t(id) : 0];
}

}
