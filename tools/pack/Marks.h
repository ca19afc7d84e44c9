#pragma once

#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "platform/system/Json.h"
#include "tools/pack/Item.h"

namespace Pack {

// What the mark of a field says against its authored value; empty where it may be.
std::string AgainstMarks(const std::type_info& record, std::string_view field,
                         const Platform::JsonValue& value);

// The same for all components of a template and for a data asset, as "file:7: …". Warnings go to the log.
std::vector<std::string> CheckMarks(const Item& item);

// The marks of fields and calls that are not there.
std::vector<std::string> MarksOfNothing();

}
