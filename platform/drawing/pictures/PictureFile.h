/*
 * Encodes a picture as PNG in memory and writes it to a path; EncodePng's exceptions pass through,
 * beside the returned Result.
 */
#pragma once

#include <string>

#include "platform/core/Result.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/system/Files.h"

namespace Platform {

inline Result<> WritePng(const std::string& path, const Picture& picture) {
    const std::vector<uint8_t> png = EncodePng(picture);
    return Files::WriteAll(path, {reinterpret_cast<const char*>(png.data()), png.size()});
}

}
