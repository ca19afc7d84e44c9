#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Color.h"

namespace Platform {

// Which tags a text obeys. What players wrote obeys none.
//   Plain: <color=red>, <color=#RRGGBB>, <color=#RRGGBBAA>, <size=26>, <b>
//   Rich:  these, <size=150%>, <cspace=-3>, <sprite=0>
// A tag holds until it is closed, at most to the end. What is no tag is shown as it stands.
enum class Markup { Off, Plain, Rich };

// How the characters from Start on look, up to the next of these.
struct MarkedStyle {
    int Start = 0;
    float Size = 0;
    float Spacing = 0;
    bool Bold = false;
    bool HasColor = false;  // else the colour of the whole text
    Color Color{};
    int Sprite = -1;  // a picture in place of the one character
};

struct MarkedText {
    static constexpr char16_t SpriteMark = 0xFFFC;

    std::u16string Shown;
    // Where each shown unit stands in the text as written, then that text's length. Empty: nowhere else.
    std::vector<int> Places;
    std::vector<MarkedStyle> Styles;  // at least one, the first from 0 on

    int PlaceOf(int shown) const { return Places.empty() ? shown : Places[size_t(shown)]; }
};

MarkedText ReadMarkup(std::u16string_view text, Markup markup, float size, float spacing);

}
