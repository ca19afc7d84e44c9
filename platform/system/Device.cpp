/*
 * Answers questions about the device from two sources: system files and the list of network
 * interfaces, read anew at each call, and one shared state that the setters fill. The screen's
 * values come from that state alone, while a network that has been set takes precedence over
 * looking for one. The wishes to stay awake and to show activity are only recorded here, for
 * others to ask.
 */
#include "platform/system/Device.h"

#include <ifaddrs.h>
#include <memory>
#include <net/if.h>
#include <optional>
#include <sstream>

#include "platform/system/Files.h"

namespace Platform::Device {

namespace {

struct State {
    std::optional<Network> network;
    Screen screen;
    bool awake = false;
    bool activity = false;
};
State s_state;

// The value of KEY="value" in a file of such lines.
std::string Named(const std::string& file, const std::string& key) {
    auto text = Files::ReadAll(file);
    std::istringstream lines(text ? *text : std::string());
    for (std::string line; std::getline(lines, line);) {
        // With the '=' included, a key does not match a longer one: VERSION passes over
        // VERSION_ID="12", from which VERSION_ID gets 12.
        if (!line.starts_with(key + '=')) continue;
        std::string value = line.substr(key.size() + 1);
        std::erase(value, '"');
        return value;
    }
    return {};
}

Network FindNetwork() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return Network::None;
    // Frees the list on each way out, including the early return in the loop.
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(first, freeifaddrs);
    Network found = Network::None;
    for (const ifaddrs* at = first; at; at = at->ifa_next) {
        // An interface may come without an address, so the pointer is tested first.
        const bool hasAddress =
            at->ifa_addr && (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6);
        const bool isUp = (at->ifa_flags & IFF_UP) && (at->ifa_flags & IFF_RUNNING);
        if (!hasAddress || !isUp || (at->ifa_flags & IFF_LOOPBACK)) continue;
        const std::string_view name = at->ifa_name;
        // Any other running interface settles the answer at once; a carrier's is only remembered,
        // so Local wins whatever the order of the list.
        if (!name.starts_with("ww") && !name.starts_with("ppp")) return Network::Local;
        found = Network::Carrier;
    }
    return found;
}

}

std::string PlatformName() { return "Android"; }

std::string Model() {
    auto name = Files::ReadAll("/sys/class/dmi/id/product_name");
    if (!name) return "PC";
    while (!name->empty() && uint8_t(name->back()) <= ' ') name->pop_back();
    return name->empty() ? "PC" : *name;
}

std::string System() {
    const std::string name = Named("/etc/os-release", "PRETTY_NAME");
    return name.empty() ? "Linux" : name;
}

std::string SystemVersion() { return Named("/etc/os-release", "VERSION_ID"); }

// Once a network is set, interfaces are not looked at again until the state is reset.
Network Reachability() { return s_state.network ? *s_state.network : FindNetwork(); }
void SetReachability(Network network) { s_state.network = network; }

int ScreenWidth() { return s_state.screen.Width; }
int ScreenHeight() { return s_state.screen.Height; }

Area SafeArea() {
    const Screen& s = s_state.screen;
    // The insets become edges: with a width of 1080 and a right inset of 40, xMax is 1040.
    return {float(s.Left), float(s.Top), float(s.Width - s.Right), float(s.Height - s.Bottom)};
}

float DotsPerInch() { return s_state.screen.Dpi > 0 ? s_state.screen.Dpi : 400; }
void SetScreen(const Screen& screen) { s_state.screen = screen; }
void SetDotsPerInch(float dpi) { s_state.screen.Dpi = dpi; }

void KeepAwake(bool awake) { s_state.awake = awake; }
bool IsKeptAwake() { return s_state.awake; }

void ShowActivityIndicator(bool shown) { s_state.activity = shown; }
bool IsActivityIndicatorShown() { return s_state.activity; }

void ResetForTests() { s_state = {}; }

}
