#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Pack {

// The line, from 1, where the value at a path such as children/0/name begins; where the path ends early, that
// of its last step.
int LineOf(std::string_view json, std::string_view path);

// What a reader says, "at children/0/icon: …" or "line 7: …", as "FILE:7: …", on which editors can jump.
std::string WithLine(const std::string& file, std::string_view json, const std::string& error);

// The first line with a text that ends in this name, or else in the last step of this address.
std::optional<int> LineOfName(std::string_view text, std::string_view name);

struct WrittenName {
    std::string Name;
    int Line = 0;
};
// The first member that an object has for the second time: a reader would drop one of the two.
std::optional<WrittenName> DoubledMember(std::string_view json);

}
