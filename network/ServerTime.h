#pragma once

#include <cstdint>
#include <optional>

// What GameTime says, in Unix milliseconds.
namespace App {

// Throws until the server has answered once.
int64_t ServerNow();

// For what also runs while a session begins or ends: none then.
std::optional<int64_t> TryServerNow();

}
