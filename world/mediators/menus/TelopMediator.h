#pragma once

#include <vector>

#include "network/records/News.h"
#include "world/mediators/Mediator.h"

namespace World {

using TelopArticleListResponse = Delegate<void(const std::vector<Types::TelopArticle>&)>;

// The messages that run across the field, for one ticker at a time. A failure without a code is the smallest
// number.
struct TelopMediator : NetworkMediator {
    Event<const std::vector<Types::TelopArticle>&> NotifyTelopArticleList;
    Query<void(TelopArticleListResponse, FailedResponse)> RequestTelopArticleHandler;
};

}
