#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "data/masterdata/RowType.h"
#include "platform/core/Result.h"

namespace Pack {

// Rows that were written as lines: the names of the fields in the first one, values between commas, in quotes
// where they hold a comma or a line break. Lists have semicolons between their elements.
struct CsvRows {
    std::string Json;        // the same as a list of rows
    std::vector<int> Lines;  // where each row begins, from 1
};
CsvRows ReadCsv(std::string_view text, const Data::RowType& row);

}
