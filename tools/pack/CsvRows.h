#pragma once

#include <string>
#include <string_view>

#include "data/masterdata/RowType.h"
#include "platform/core/Result.h"

namespace Pack {

// Rows that were written as lines, as a JSON list in which each begins on the same line as here. The names of
// the fields are in the first one, values stand between commas, in quotes where they hold a comma or a line
// break. Lists have semicolons between their elements.
std::string ReadCsv(std::string_view text, const Data::RowType& row);

}
