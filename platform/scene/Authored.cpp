/*
 * Holds the parts of the reader that need no template: errors, the search for objects by name, and
 * the reading of assets, colours and measures. Failures are not thrown; the first one is kept and
 * reading goes on, so callers check for null or empty results. Objects are sought level by level
 * below a starting one, and named colours and measures come from the style sheet that the asset
 * finder supplies.
 */
#include "platform/scene/Authored.h"

#include <charconv>
#include <glm/vec4.hpp>

#include "platform/core/Log.h"
#include "platform/core/Words.h"
#include "platform/scene/StyleSheet.h"

namespace Platform {

namespace {

// The casts matter: std::tolower is undefined for a negative char, which a byte beyond ASCII may
// be.
bool SameLetter(char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); }

// All that fit, of the first depth at which any does.
template <class Fits>
std::vector<SceneObject*> Nearest(const SceneObject& top, const Fits& fits) {
    std::vector<SceneObject*> level = top.Children(), found;
    while (!level.empty()) {
        std::vector<SceneObject*> next;
        for (SceneObject* object : level) {
            if (fits(object->Name())) found.push_back(object);
            for (int i = 0; i < object->ChildCount(); ++i) next.push_back(object->Child(i));
        }
        // Stops only after a whole level, so that callers see when a name is ambiguous at that
        // depth.
        if (!found.empty()) break;
        level = std::move(next);
    }
    return found;
}

}

void AuthoredReader::Fail(const std::string& what) {
    // Later errors are dropped, as they often only follow from the first.
    if (_error.empty()) _error = Place() + ": " + what;
}

void AuthoredReader::Complain(const std::string& what) {
    // An open template is never strict, so what it lacks ends up neither as an error nor in the
    // log.
    if (IsStrict()) return Fail(what);
    if (!_isOpen) Log::Warning(Place() + ": " + what);
}

void AuthoredReader::FailUnknown(std::string_view kind, std::string_view name,
                                 const std::vector<std::string>& known) {
    Fail(ThereIsNo(kind, name, known));
}

void AuthoredReader::FailUnset(const Component& component, std::string_view field) {
    const SceneObject* const part = PartNamed(component, field);
    Fail("\"" + std::string(field) + "\" of " + component.Type().name + " on " + component.Object().Path() +
         " is not set" + (part ? ", and " + part->Path() + " is not of its kind" : "") +
         " (one that may stay empty is an OptionalRef)");
}

// Ignores case and one leading underscore, so the field "_door" finds an object "Door". Two at the
// same depth give null, since neither can be preferred.
SceneObject* AuthoredReader::PartNamed(const Component& component, std::string_view field) {
    if (field.starts_with('_')) field.remove_prefix(1);
    const auto found = Nearest(component.Object(), [&](const std::string& name) {
        return std::ranges::equal(name, field, SameLetter);
    });
    return found.size() == 1 ? found.front() : nullptr;
}

SceneObject* AuthoredReader::FindBelow(SceneObject& top, std::string_view path) {
    SceneObject* at = &top;
    while (!path.empty()) {
        const std::string_view step = path.substr(0, path.find('/'));
        // Takes the slash along, if there is one. Of "Door/Handle" the first step removes 5
        // characters; the last has 6 left and removes just those, which ends the loop.
        path.remove_prefix(std::min(step.size() + 1, path.size()));
        const auto found = Nearest(*at, [&](const std::string& name) { return name == step; });
        if (found.empty()) {
            std::vector<std::string> known;
            for (const SceneObject* object : at->Children(true)) known.push_back(object->Name());
            FailUnknown("object", step, known);
            return nullptr;
        }
        if (found.size() > 1) {
            Fail('"' + std::string(step) + "\" may be " + found[0]->Path() + " or " + found[1]->Path());
            return nullptr;
        }
        at = found.front();
    }
    return at;
}

SceneObject* AuthoredReader::FindObject(const JsonValue& from) {
    std::string path;
    if (!from.Get(path) || !path.starts_with('#')) {
        Fail("an object of this tree was expected, written \"#Name\"");
        return nullptr;
    }
    if (!_tree) {
        Fail("there is no tree here");
        return nullptr;
    }
    // A lone "#" leaves an empty path, which is the top of the tree itself.
    return FindBelow(*_tree, std::string_view(path).substr(1));
}

std::shared_ptr<void> AuthoredReader::FindAsset(const std::type_info& type, const JsonValue& from,
                                                std::string& address) {
    if (!from.Get(address) || address.empty()) {
        Fail("an address was expected");
        return nullptr;
    }
    std::shared_ptr<void> found = _assets.Find(type, address);
    if (!found) Fail("there is no " + ShortTypeName(type) + " at \"" + address + "\"");
    return found;
}

const StyleSheet* AuthoredReader::Styles() {
    // Sought on first need and then kept, so the returned pointer holds as long as the reader
    // keeps it. A failed search is repeated at the next call.
    if (!_styles)
        _styles = std::static_pointer_cast<StyleSheet>(_assets.Find(typeid(StyleSheet), StyleSheet::Address));
    if (!_styles) Fail(std::string("there are no styles and colours at \"") + StyleSheet::Address + '"');
    return _styles.get();
}

std::vector<glm::vec4> AuthoredReader::ReadShades(const JsonValue& from) {
    std::string text;
    if (!from.Get(text)) {
        glm::vec4 color;
        if (ReadJson(from, color)) return {color};
        Fail("the name of a colour, or four numbers, were expected");
        return {};
    }
    const StyleSheet* const styles = Styles();
    if (!styles) return {};
    const std::string name = text.substr(0, text.find(' '));
    std::vector<glm::vec4> shades = styles->Shades(name);
    if (shades.empty()) FailUnknown("colour", name, styles->ColorNames());
    // Without a space the name is the whole text, and there is no percentage to read.
    if (name.size() == text.size()) return shades;

    int percent = 0;
    const char* const end = std::from_chars(&text[name.size() + 1], text.data() + text.size(), percent).ptr;
    // Only a whole number directly followed by the closing "%" passes: "white 40.5%" stops at
    // ".5%" and fails.
    if (std::string_view(end) != "%") Fail("a colour such as \"white 40%\" was expected");
    // Scales the opacity that the shade already has: 0.5 at 40% becomes 0.2.
    for (glm::vec4& shade : shades) shade.a *= float(percent) / 100;
    return shades;
}

// Of a gradient its deep end.
void AuthoredReader::ReadColor(const JsonValue& from, glm::vec4& to) {
    const std::vector<glm::vec4> shades = ReadShades(from);
    if (!shades.empty()) to = shades.back();
}

void AuthoredReader::ReadMeasure(const JsonValue& from, float& to) {
    if (from.Get(to)) return;
    // Not through Styles(), which would report the missing sheet: here that counts as a value of
    // the wrong kind.
    const auto styles =
        std::static_pointer_cast<StyleSheet>(_assets.Find(typeid(StyleSheet), StyleSheet::Address));
    // The last step of the path is the field's name, so "/Title/size" looks among the measures for
    // "size".
    const std::string field = _path.substr(_path.rfind('/') + 1);
    std::string name;
    if (!from.Get(name) || !styles || styles->Measures(field).IsMissing())
        return Fail("a value of another kind was expected");
    if (!styles->Measures(field).Member(name).Get(to))
        FailUnknown(field, name, styles->Measures(field).Names());
}

}
