/*
 * Holds the rules for news: which articles are current, what size a picture's address announces,
 * and which addresses count as web addresses.
 */
#include "features/profile/news/NewsRules.h"

#include <charconv>

#include "platform/system/Url.h"

namespace Tovanel::UI {

std::vector<Types::NewsArticle> PublishedArticles(std::vector<Types::NewsArticle> articles, int64_t now) {
    std::erase_if(articles, [now](const Types::NewsArticle& article) {
        // The start is included and the end is not: 1000 to 2000 shows from 1000 to 1999.
        return now < article.PublishedAt || (article.PublishedEndAt && now >= *article.PublishedEndAt);
    });
    return articles;
}

// "?nasz=640x360" gives 640 by 360. A number too big for 16 bits, such as 70000, leaves its side 0
// and so gives no size.
std::optional<glm::vec2> AnnouncedPictureSize(std::string_view url) {
    constexpr std::string_view key = "nasz=";
    const size_t query = url.find('?'), place = url.rfind(key);
    if (place == url.npos || query > place) return {};
    const char* const end = url.data() + url.size();
    uint16_t width = 0, height = 0;
    const char* const cross = std::from_chars(url.data() + place + key.size(), end, width).ptr;
    if (cross != end && *cross == 'x') std::from_chars(cross + 1, end, height);
    if (!width || !height) return {};
    return glm::vec2(width, height);
}

bool IsWebUrl(std::string_view url) {
    const auto parsed = Platform::Url::Parse(url);
    return parsed && (parsed->Scheme == "http" || parsed->Scheme == "https");
}

}
