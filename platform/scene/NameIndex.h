/*
 * Declares the lookup from a key to the objects entered under it, with one shared index for names
 * and one for tags.
 */
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Platform {

class SceneObject;

// Active objects by name or tag.
class NameIndex {
  public:
    static NameIndex& Names();
    static NameIndex& Tags();

    void Add(const std::string& key, SceneObject& object);
    void Remove(const std::string& key, SceneObject& object);
    // This is the index's own list, so copy it before doing anything that adds or removes objects.
    const std::vector<SceneObject*>& Find(std::string_view key) const;

  private:
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    std::unordered_map<std::string, std::vector<SceneObject*>, Hash, std::equal_to<>> _objects;
};

}
