#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Platform {

// A paragraph of a web page.
struct HtmlBlock {
    std::string Text;
    int Heading = 0;   // 1 is the largest, 0 is none
    std::string Link;  // as written
    bool operator==(const HtmlBlock&) const = default;
};

// The text of a page with its headings and links, whatever else it holds and however damaged it is.
std::vector<HtmlBlock> ReadHtml(std::string_view html);

// Where a link of a page leads, or nothing when that is no web page.
std::string ResolveLink(const std::string& page, const std::string& link);

}
