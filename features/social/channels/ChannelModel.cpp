/*
 * Derives a channel's fullness from its connections and the capacity, and filters and sorts
 * channel lists.
 */
#include "features/social/channels/ChannelModel.h"

#include <algorithm>

namespace Tovanel::UI {

using enum ChannelModel::ChannelStatus;

namespace {

constexpr double CrowdedFrom = 0.3;

}

ChannelModel::ChannelModel(const Types::Channel& channel, int64_t capacity)
    : ChannelNumber(int32_t(channel.Source.Number)),
      GameServerId(int32_t(channel.Source.GameServerId)),
      Population(channel.NumberOfConnections) {
    // Testing this first also keeps a capacity of 0 out of the division below. With a capacity of
    // 50, 50 is Full, 15 gives 0.3 and is Crowded, 14 gives 0.28 and is Vacant.
    if (Population >= capacity) {
        Status = Full;
    } else {
        Status = double(Population) / double(capacity) >= CrowdedFrom ? Crowded : Vacant;
    }
}

std::vector<ChannelModel> Listed(std::vector<ChannelModel> channels, ChannelFilter filter) {
    std::erase_if(channels, [&](const ChannelModel& it) {
        const bool isWanted =
            (filter.ShowFollow && !it.Follows.empty()) || (filter.ShowRecommends && !it.Recommends.empty()) ||
            (filter.ShowCrowded && it.Status == Crowded) || (filter.ShowVacant && it.Status == Vacant);
        // A full channel goes even if a followed player is in it. With every switch off nothing is
        // wanted.
        return !isWanted || it.Status == Full;
    });
    std::ranges::stable_sort(channels, {}, &ChannelModel::ChannelNumber);
    return channels;
}

}
