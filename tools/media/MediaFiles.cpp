#include "tools/media/MediaFiles.h"

#include <cstdlib>

#include "platform/system/Files.h"

namespace Media {

using namespace Platform;

namespace {

// As in tools/fetch-media.
std::string Folder() {
    const auto variable = [](const char* name) -> std::string {
        const char* const value = std::getenv(name);
        return value ? value : "";
    };
    if (const std::string set = variable("DRAVIK_MEDIA"); !set.empty()) return set;
    const std::string home = variable("HOME"), caches = variable("XDG_CACHE_HOME");
    return (!caches.empty() ? caches : (home.empty() ? "/tmp" : home) + "/.cache") + "/dravik/media";
}

}

std::string MediaPath(const std::string& file) { return Folder() + '/' + file; }

std::optional<std::string> ReadMedia(const std::string& file) {
    auto bytes = Files::ReadAll(MediaPath(file));
    return bytes ? std::optional(std::move(*bytes)) : std::nullopt;
}

int MediaEdition() {
    return Files::Exists(Folder() + "/icons.json") + 2 * Files::FolderExists(Folder() + "/music");
}

}
