#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "platform/system/Json.h"
#include "tools/pack/Item.h"

namespace Data {
class MasterDataTable;
struct RowType;
}
namespace Foundation::FieldMarks {
struct Mark;
struct MarkedClass;
}

namespace Pack {

// The IDs that a field can name.
class MasterIds {
  public:
    explicit MasterIds(Data::MasterDataTable& master);
    // As MasterId says of which; null where there is none of the name.
    const std::unordered_set<int32_t>* Of(std::string_view table) const;

  private:
    void AddColumns(const std::string& above, const Data::RowType& row, const void* rows, size_t count);

    std::map<std::string, std::unordered_set<int32_t>, std::less<>> _ids;
};

// An authored value whose field has a mark.
struct MarkedValue {
    const Foundation::FieldMarks::MarkedClass* Class;
    const Foundation::FieldMarks::Mark* Mark;
    Platform::JsonValue Value;
    std::string Place;  // in its file, such as children/0/Dial/turns

    // What the mark says against it; empty where it may be. Without IDs they are not looked at.
    std::string Wrong(const MasterIds* ids) const;
};

// Null where the fields of this record have none.
const Foundation::FieldMarks::MarkedClass* MarksOf(const std::type_info& record);

// Holds templates and data assets against the marks of their fields.
class MarkChecker {
  public:
    // Without master data ids are not looked at.
    explicit MarkChecker(Data::MasterDataTable* master);
    // Gives what is wrong, as "file:7: …". Warnings go to the log.
    std::vector<std::string> Check(const Item& item) const;

  private:
    struct Walk;

    std::optional<MasterIds> _ids;
    // By their names without their namespaces.
    std::unordered_multimap<std::string_view, const Foundation::FieldMarks::MarkedClass*> _classes;
};

// The marks of what is not there.
std::vector<std::string> MarksOfNothing();

}
