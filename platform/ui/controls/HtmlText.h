#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Platform {

// A paragraph of a web page, or a picture.
struct HtmlBlock {
    // What the text of a list's item begins with.
    static constexpr std::string_view Bullet = "・";

    std::string Text;
    int Heading = 0;      // 1 is the largest, 0 is none
    std::string Link;     // as written
    std::string Picture;  // the same
    int Width = 0;        // of the picture; 0 where the page doesn't say
    int Height = 0;
    bool operator==(const HtmlBlock&) const = default;
};

// The text of a page with its headings, links and pictures, whatever else it holds and however damaged it is.
std::vector<HtmlBlock> ReadHtml(std::string_view html);

// Where a link of a page leads, or nothing when that is no web page.
std::string ResolveLink(const std::string& page, const std::string& link);

}
