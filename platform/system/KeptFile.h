#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/core/Result.h"

// JSON that players would miss. It is written twice, each time with its digest: damage is noticed and costs
// nothing, also where a full disk or a kill comes on top of it.
namespace Platform::KeptFile {

// Whether anything was kept there, be it damaged by now.
bool Exists(const std::string& path);

// From the copy where the file is damaged or gone; both are whole again afterwards. None where there is
// nothing, or nothing whole: what was damaged is kept beside it, as NAME.damaged. It fails where a file can't
// be read now, and must not be written over.
Result<std::optional<std::string>> Read(const std::string& path);

// For whoever can use what has no digest, or a part of what is damaged: the text of the file, or of the copy
// where that is gone. Empty where there is none.
std::string Remains(const std::string& path);

// On disk when it returns.
Result<> Write(const std::string& path, const std::string& json);

// For whoever can't wait for the disk. It outlives the game when it returns, and a power cut once what it
// gives back has run, on any thread.
Result<std::function<void()>> WriteSoon(const std::string& path, const std::string& json);

// Nothing is kept there any more. What was stays beside it, as NAME.former.
Result<> GiveUp(const std::string& path);

}
