#pragma once

#include <string>

#include "platform/core/Result.h"

namespace Server {

struct Menus;

// Fails where the menus of that file name a picture that the packed content lacks. Only the build asks:
// whoever runs servers may have other content than this machine.
Platform::Result<> CheckPictures(const Menus& menus, const std::string& file);

}
