#pragma once

#include <string>

namespace Media {

// The first seconds of an Ogg file, not encoded anew. Throws where it can't be read or is no longer than
// that.
std::string ShortenMusic(const std::string& path, double seconds);

}
