/*
 * Finds the objects entered under a name or a tag through two separate indexes. An object must be
 * removed under the key it was added with, so before that key changes.
 */
#include "platform/scene/NameIndex.h"

#include <algorithm>

namespace Platform {

NameIndex& NameIndex::Names() {
    static NameIndex names;
    return names;
}

NameIndex& NameIndex::Tags() {
    static NameIndex tags;
    return tags;
}

void NameIndex::Add(const std::string& key, SceneObject& object) {
    if (!key.empty()) _objects[key].push_back(&object);
}

void NameIndex::Remove(const std::string& key, SceneObject& object) {
    const auto found = _objects.find(key);
    if (found == _objects.end()) return;
    auto& objects = found->second;
    // What goes is mostly what came last.
    for (size_t i = objects.size(); i-- > 0;) {
        if (objects[i] != &object) continue;
        // The last one fills the gap, so order is lost: A, B, C, D without B becomes A, D, C.
        objects[i] = objects.back();
        objects.pop_back();
        break;
    }
    // An emptied list stays for its next use until there are more than 4096 keys.
    if (objects.empty() && _objects.size() > 4096) _objects.erase(found);
}

const std::vector<SceneObject*>& NameIndex::Find(std::string_view key) const {
    static const std::vector<SceneObject*> none;
    const auto found = _objects.find(key);
    return found == _objects.end() ? none : found->second;
}

}
