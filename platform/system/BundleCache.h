#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Delegate.h"
#include "platform/system/Web.h"

namespace Platform {

class BundleFile;

// Downloaded bundles on disk, one folder for each name with one below it for each version: name/hash/.
namespace BundleCache {

std::string Folder();

// The name of a bundle's folder: the last part of its URL or path without its last extension.
std::string NameOf(std::string_view url);
// A version's folder, in lower case; none unless the text is a 128-bit number in 32 hexadecimal digits.
std::optional<std::string> HashOf(std::string_view text);

// By the disk. Names and hashes from outside may be given as they are.
bool Has(std::string_view name, std::string_view hash);
std::vector<std::string> Versions(std::string_view name);
void Clear();

}

// A bundle on its way from the cache or the network. Dropped untaken, it is freed.
class WebBundle {
  public:
    WebBundle() = default;

    bool Done() const;
    bool Ready() const { return Done(); }
    float Progress() const;
    // Empty exactly when there is a bundle to take.
    const std::string& Error() const;
    const std::string& Url() const;
    void Cancel();

    // The bundle, once.
    std::shared_ptr<const BundleFile> Take();

    explicit operator bool() const { return _state != nullptr; }

    struct State;
    explicit WebBundle(std::shared_ptr<State> state) : _state(std::move(state)) {}

  private:
    std::shared_ptr<State> _state;
};

namespace Web {

// With a valid hash the bundle is kept on disk and later served from there without network. With
// the CRC-32 of its file, a damaged download fails and a damaged copy on disk is fetched anew.
WebBundle GetBundle(WebRequest request, std::string_view hash = {},
                    Delegate<void(const WebBundle&)> whenDone = {}, uint32_t crc = 0);

}

}
