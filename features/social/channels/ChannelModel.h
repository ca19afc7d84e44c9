#pragma once

#include <vector>

#include "network/records/Channels.h"
#include "network/records/Profiles.h"

namespace Tovanel::UI {

// A channel as the player sees it: how full it is, and whom one would meet there.
struct ChannelModel {
    enum class ChannelStatus { Full, Crowded, Vacant };

    ChannelModel() = default;
    ChannelModel(const Types::Channel& channel, int64_t capacity);

    ChannelStatus Status{};
    int32_t ChannelNumber = 0;
    // Nothing uses these yet.
    int32_t GameServerId = 0;
    int64_t Population = 0;
    std::vector<Types::SimpleProfile> Follows, Recommends;
};

// A channel is listed when any of these that is on holds for it.
struct ChannelFilter {
    bool ShowFollow = false, ShowRecommends = false, ShowCrowded = false, ShowVacant = false;
};

// By their numbers. Full ones are never listed.
std::vector<ChannelModel> Listed(std::vector<ChannelModel> channels, ChannelFilter filter);

}
