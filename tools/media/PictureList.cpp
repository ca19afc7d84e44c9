/*
 * Turns a JSON list of short recipes into PNG textures for a bundle. MakePictures reads the size
 * and the flat switch for the whole list, then Paint splits each recipe into words and picks a way
 * to draw it, with ShapeOf finding the outline and ReadColor the colours. Errors are thrown inside
 * and become a Failure with the picture's name at the edge.
 */
#include <algorithm>
#include <charconv>
#include <map>
#include <sstream>

#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "tools/media/IconPainter.h"
#include "tools/media/MediaFiles.h"
#include "tools/media/MediaLists.h"

namespace Media {

using namespace Platform;

namespace {

// Of all icons that there are: the path data by name, read once.
const std::map<std::string, std::string>& Icons() {
    static const std::map<std::string, std::string> s_icons = [] {
        std::map<std::string, std::string> paths;
        const auto text = ReadMedia("icons.json");
        // Without the list the map stays empty, which ShapeOf takes as leave to draw letters
        // instead.
        if (!text) return paths;
        const JsonText json(*text);
        const JsonValue icons = json.Root().Member("icons");
        const std::vector<std::string> names = icons.Names();
        for (const std::string& name : names) {
            std::string body;
            icons.Member(name).Member("body").Get(body);
            // Takes the first path of the body alone: <path d="M1 2z"/> gives M1 2z.
            const size_t begin = body.find(" d=\"") + 4;
            paths[name] = body.substr(begin, body.find('"', begin) - begin);
        }
        return paths;
    }();
    return s_icons;
}

// "4a6a90"
Color ReadColor(const std::string& text) {
    uint32_t number = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), number, 16);
    // The end is checked too, since from_chars stops quietly at the first character that is no hex
    // digit: "4a6a9x" would pass as five digits.
    if (text.size() != 6 || read.ptr != text.data() + 6)
        throw Error('"' + text + "\" is no colour like 4a6a90");
    // 4a6a90 gives 74, 106 and 144, each divided by 255.
    const auto part = [number](int shift) { return float(number >> shift & 255) / 255; };
    return {part(16), part(8), part(0), 1};
}

// Path data is known by its leading M, so a name in the list that begins with M is never looked
// up. An unknown name is an error only where there is a list.
Coverage ShapeOf(const std::string& icon, const std::string& name, int size, float margin) {
    if (icon.starts_with('M')) return FillPath(icon, size, margin);
    const auto known = Icons().find(icon);
    if (known != Icons().end()) return FillPath(known->second, size, margin);
    if (!Icons().empty()) throw Error("there is no icon \"" + icon + '"');
    return FillLetter(char32_t(uint8_t(name[0])), size, margin);
}

// A recipe is "icon ink last". A word after a colon is written out: as the first it replaces the
// icon, as the last it makes a sticker. Any other last word is a second colour, which the flat
// style ignores.
Picture Paint(const std::string& name, const std::string& recipe, int size, bool isFlat) {
    std::istringstream words(recipe);
    std::string icon, ink = "ffffff", last;
    // A read past the end leaves its string alone, so a recipe of one word keeps the white ink.
    words >> icon >> ink >> last;
    const float whole = float(size);
    if (icon.starts_with(':')) {
        const float margin = whole * 0.05f;
        return PaintIcon(FillWords(icon.substr(1), size, margin, whole - 2 * margin), ReadColor(ink),
                         std::nullopt);
    }
    if (last.starts_with(':')) {
        // The icon moves up to make room.
        Coverage shape = ShapeOf(icon, name, size, whole * 0.16f);
        // The last tenth of the rows goes to the front. At size 192 that is 19 rows, fewer than
        // the margin of about 31 asked for above.
        std::ranges::rotate(shape.Values, shape.Values.end() - size * (size / 10));
        return PaintSticker(shape, ReadColor(ink),
                            FillWords(last.substr(1), size, whole * 0.04f, whole * 0.22f));
    }
    const Coverage shape = ShapeOf(icon, name, size, whole * (last.empty() ? 0.05f : 0.13f));
    if (isFlat) return PaintFlat(shape, ReadColor(ink));
    return PaintIcon(shape, ReadColor(ink), last.empty() ? std::nullopt : std::optional(ReadColor(last)));
}

}

Result<std::vector<BundleItem>> MakePictures(const std::string& file, const std::string& address) {
    const auto text = Files::ReadAll(file);
    if (!text) return Failure{text.Error()};
    const JsonText json(*text);
    if (!json.Error().empty()) return Failure{json.Error()};
    int32_t size = 192;
    json.Root().Member("size").Get(size);
    bool isFlat = false;
    json.Root().Member("flat").Get(isFlat);
    const JsonValue pictures = json.Root().Member("pictures");
    std::vector<BundleItem> made;
    for (const std::string& name : pictures.Names()) {
        try {
            std::string recipe;
            if (!pictures.Member(name).Get(recipe)) throw Error("a text was expected");
            const std::vector<uint8_t> png = EncodePng(Paint(name, recipe, size, isFlat));
            made.push_back({address + '/' + name, "Texture", {png.begin(), png.end()}});
        } catch (const Error& error) {
            // One bad recipe ends the whole list, and nothing of it is returned.
            return Failure{name + ": " + error.what()};
        }
    }
    return made;
}

}
