/*
 * Reads a style sheet and hands out its colours. Read parses the JSON, turns each entry under
 * "colors" into shades and refuses the sheet if one is malformed; lookups then use the finished
 * map. Measures and styles are not checked here.
 */
#include "platform/scene/StyleSheet.h"

#include <charconv>
#include <sstream>

#include "platform/scene/Authored.h"
#include "platform/system/Resources.h"

namespace Platform {

namespace {

const RegisterAsset<StyleSheet> s_styleSheet("StyleSheet", &StyleSheet::Read);

// None where any of the words is no colour.
std::vector<Color> ShadesIn(const std::string& text) {
    std::vector<Color> shades;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        // Six digits get a full alpha: 3fb6c6 becomes 3fb6c6ff, so red is 63/255 and alpha 1.
        if (word.size() == 6) word += "ff";
        uint32_t rgba = 0;
        const char* const end = std::from_chars(word.data(), word.data() + word.size(), rgba, 16).ptr;
        // A character that is no hex digit stops the parse before the string's closing zero. Eight
        // digits fill the 32 bits exactly.
        if (word.size() != 8 || *end) return {};
        shades.push_back(Color(rgba >> 24, rgba >> 16 & 255, rgba >> 8 & 255, rgba & 255) / 255.0f);
    }
    return shades;
}

}

Result<std::shared_ptr<void>> StyleSheet::Read(const std::string& address, std::string_view text,
                                               AssetFinder& assets) {
    const auto sheet = std::make_shared<StyleSheet>(text);
    if (!sheet->_json.Error().empty()) return Failure{address + ", " + sheet->_json.Error()};
    AuthoredReader reader(address, assets, nullptr);
    for (const std::string& name : sheet->ColorNames()) {
        const AuthoredReader::Below below(reader, "colors/" + name);
        std::string written;
        sheet->_json.Root().Member("colors").Member(name).Get(written);
        sheet->_colors[name] = ShadesIn(written);
        // Text without words gives no shades either and is refused too.
        if (sheet->_colors[name].empty())
            reader.Fail("colours such as \"2b3a48\" or \"12293acc\" were expected");
    }
    if (!reader.Error().empty()) return Failure{reader.Error()};
    return std::shared_ptr<void>(sheet);
}

std::vector<Color> StyleSheet::Shades(const std::string& name) const {
    const auto found = _colors.find(name);
    return found == _colors.end() ? std::vector<Color>() : found->second;
}

std::vector<Color> StyleSheet::ShadesOf(const std::string& name) {
    std::vector<Color> shades = Resources::Load<StyleSheet>(Address)->Shades(name);
    // ColorOf takes the last shade, so an empty list must not get past here.
    if (shades.empty()) throw ArgumentError("There is no colour \"" + name + '"');
    return shades;
}

}
