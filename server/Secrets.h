#pragma once

#include <string>
#include <string_view>

namespace Server {

// 32 hexadecimal digits that nobody can guess.
std::string Secret();

// 64 hexadecimal digits that tell this text from any other, and do not give it away.
std::string Digest(std::string_view text);

}
