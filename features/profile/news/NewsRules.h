#pragma once

#include <glm/vec2.hpp>
#include <optional>
#include <string_view>
#include <vector>

#include "network/records/News.h"

namespace Tovanel::UI {

// Those that are out and not over, in the order given.
std::vector<Types::NewsArticle> PublishedArticles(std::vector<Types::NewsArticle> articles, int64_t now);

// What "nasz=640x360" in a picture's address announces.
std::optional<glm::vec2> AnnouncedPictureSize(std::string_view url);

// Articles reach nothing but the web: no file, and no other application.
bool IsWebUrl(std::string_view url);

}
