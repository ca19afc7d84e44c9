#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Color.h"
#include "platform/scene/Asset.h"
#include "platform/system/Json.h"

namespace Platform {

// The colours, measures and styles that templates name. There is one, among what is built into the game:
//
//     { "type": "StyleSheet",
//       "colors": { "ink": "2b3a48", "glass": "12293acc", "sea": "3fb6c6 1f8aa3" },
//       "measures": { "fontSize": { "note": 28 } },
//       "styles": { "note": { "PlainText": { "fontSize": "note", "color": "ink" } } } }
class StyleSheet {
  public:
    static constexpr const char* Address = "kit/Look";

    // For code that colours something by its state. Throws where there is no such colour.
    static std::vector<Color> ShadesOf(const std::string& name);
    static Color ColorOf(const std::string& name) { return ShadesOf(name).back(); }

    static Result<std::shared_ptr<void>> Read(const std::string& address, std::string_view text,
                                              AssetFinder& assets);
    explicit StyleSheet(std::string_view text) : _json(text) {}

    // One, or the steps of a gradient. None for an unknown name.
    std::vector<Color> Shades(const std::string& name) const;
    std::vector<std::string> ColorNames() const { return _json.Root().Member("colors").Names(); }

    // The numbers that have names, for the fields of this name.
    JsonValue Measures(std::string_view field) const { return _json.Root().Member("measures").Member(field); }

    // It is written like an object of a template.
    JsonValue Style(std::string_view name) const { return _json.Root().Member("styles").Member(name); }
    std::vector<std::string> StyleNames() const { return _json.Root().Member("styles").Names(); }

  private:
    const JsonText _json;
    std::map<std::string, std::vector<Color>> _colors;
};

}
