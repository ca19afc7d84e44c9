#pragma once

#include <string>
#include <string_view>

// Nothing uses it yet.
namespace Data::MessagePackDumper {

// For people: one value a line, what stands in another one below it.
std::string Dump(std::string_view bytes);

}
