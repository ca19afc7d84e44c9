#pragma once

#include <string>
#include <string_view>
#include <vector>

// Makes readable words of identifiers.
namespace Platform {

// maxHTTPCount gives max_http_count.
std::string Underscore(std::string_view camelCaseWord);
// max_count gives Max count.
std::string Humanize(std::string_view lowercaseAndUnderscoredWord);
std::string Capitalize(std::string_view word);
// maxCount gives Max Count; iOS stays.
std::string Titleize(std::string_view word);
// For names that are compared whatever their case. Only A to Z change.
std::string LowerAscii(std::string_view text);
// For whoever has misspelt a name: there is no field "Nam"; the nearest is "Name".
std::string ThereIsNo(std::string_view kind, std::string_view name, const std::vector<std::string>& known);

}
