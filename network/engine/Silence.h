#pragma once

namespace ixengine::network::connection {

// Seconds after which a link is given up from which nothing comes, not even the answer to a ping.
inline constexpr int LongestSilence = 40;

}
