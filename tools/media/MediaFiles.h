#pragma once

#include <optional>
#include <string>

// What tools/fetch-media has brought: the work of others, which may be missing.
namespace Media {

std::string MediaPath(const std::string& file);
std::optional<std::string> ReadMedia(const std::string& file);

// Another number once there is more.
int MediaEdition();

}
