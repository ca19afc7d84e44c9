#pragma once

#include <string>

#include "platform/core/Result.h"

// JSON that players would miss. It is written twice, each time with its digest, so that damage is noticed and
// costs nothing.
namespace Server::KeptFile {

// On disk when it returns.
Platform::Result<> Write(const std::string& path, const std::string& json);

// From the copy where the file is damaged or gone. What is damaged is kept beside it, as NAME.damaged.
Platform::Result<std::string> Read(const std::string& path);

}
