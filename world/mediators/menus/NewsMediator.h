#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "network/records/News.h"
#include "world/mediators/Mediator.h"

namespace World {

using NewsArticleListResponse =
    Delegate<void(const std::vector<Types::NewsArticle>&, std::optional<int64_t> nextReloadNewsArticlesAt)>;

// The game's notices. A failure without a code is the smallest number.
struct NewsMediator : UIMediator {
    Event<std::optional<int64_t> /*nextReloadNewsArticlesAt*/> NotifyNewsArticlePublish;
    Query<void(NewsArticleListResponse, FailedResponse)> RequestNewsArticleList;
};

}
