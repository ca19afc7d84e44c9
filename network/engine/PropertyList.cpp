/*
 * Reads typed properties from XML and keeps resources in one map for the whole program. Load takes
 * the entries below the root one by one; the type name of each picks a parser from a table, and
 * the result is stored under the entry's name. The resource map has a lock, the properties within
 * a list have none.
 */
#include "network/engine/PropertyList.h"

#include <mutex>
#include <pugixml.hpp>
#include <strings.h>

#include "platform/core/ParseNumber.h"

namespace ixengine::foundation {

namespace {

// The result points into the given text. For " 12 " the first kept character is at 1 and the last
// at 2, which makes 2 - 1 + 1 = 2 characters; a blank text gives an empty view.
std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view space = " \t\r\n";
    const size_t first = text.find_first_not_of(space);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(space) - first + 1);
}

template <class T>
Property Parse(std::string_view value) {
    const std::string_view text = Trimmed(value);
    T parsed{};
    if constexpr (std::is_same_v<T, std::string>) {
        // A string keeps the spaces around it; the other types are read from the trimmed text.
        parsed = value;
    } else if constexpr (std::is_same_v<T, bool>) {
        const std::string word(text);
        // Case does not matter, so "True" is true. The copy is there because strcasecmp needs a
        // terminated string.
        parsed = strcasecmp(word.c_str(), "true") == 0;
        if (!parsed && strcasecmp(word.c_str(), "false") != 0)
            throw Platform::ArgumentError("Neither true nor false: " + word, "value");
    } else {
        // A leading plus is cut off before parsing, so "+5" is read as "5".
        const auto number = Platform::ParseNumber<T>(text.substr(text.starts_with('+') ? 1 : 0));
        if (!number) throw Platform::ArgumentError("No such number: " + std::string(value), "value");
        parsed = *number;
    }
    return Property::Create(std::move(parsed));
}

constexpr std::pair<std::string_view, Property (*)(std::string_view)> Types[] = {
    {"u8", &Parse<uint8_t>},    {"s8", &Parse<int8_t>},    {"u16", &Parse<uint16_t>},
    {"s16", &Parse<int16_t>},   {"u32", &Parse<uint32_t>}, {"s32", &Parse<int32_t>},
    {"u64", &Parse<uint64_t>},  {"s64", &Parse<int64_t>},  {"float", &Parse<float>},
    {"double", &Parse<double>}, {"bool", &Parse<bool>},    {"string", &Parse<std::string>}};

// Only a missing attribute throws, an empty one does not. The view points into the document and
// must not outlive it.
std::string_view Need(const pugi::xml_node& entry, const char* name) {
    const pugi::xml_attribute attribute = entry.attribute(name);
    if (!attribute) throw Platform::ArgumentError(std::string("A property without ") + name, name);
    return attribute.value();
}

// Guards the map alone. Whoever shares a resource between threads has to guard its contents.
std::mutex s_lock;
std::map<std::string, std::shared_ptr<Resource>> s_resources;

}

Property::Property(std::string_view type, std::string_view value) {
    for (const auto& [name, parse] : Types) {
        if (name == type) *this = parse(value);
    }
}

bool PropertyList::Load(std::string_view text) {
    pugi::xml_document document;
    const pugi::xml_parse_result result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    const pugi::xml_node root = document.child("PropertyList");
    if (!result || !root) throw Platform::ArgumentError("No property list", "text");
    // The element names of the entries are not looked at: whatever stands below the root must have
    // all three attributes.
    for (const pugi::xml_node entry : root.children())
        AddProperty(std::string(Need(entry, "Name")), Property(Need(entry, "Type"), Need(entry, "Value")));
    return true;
}

void PropertyList::AddProperty(const std::string& key, Property property) {
    // emplace leaves an existing entry as it was, so a duplicate changes nothing before the throw.
    if (!_properties.emplace(key, std::move(property)).second)
        throw Platform::ArgumentError("There is a property " + key, key);
}

// The pointer stays good as long as the list does: entries of a map do not move, and none is ever
// taken out.
const Property* PropertyList::FindProperty(const std::string& key) const {
    const auto found = _properties.find(key);
    return found == _properties.end() ? nullptr : &found->second;
}

bool ResourceLoader::AddResource(const std::string& key, std::shared_ptr<Resource> resource) {
    const std::lock_guard hold(s_lock);
    return s_resources.emplace(key, std::move(resource)).second;
}

std::shared_ptr<Resource> ResourceLoader::FindResource(const std::string& key) {
    const std::lock_guard hold(s_lock);
    const auto found = s_resources.find(key);
    return found == s_resources.end() ? nullptr : found->second;
}

}
