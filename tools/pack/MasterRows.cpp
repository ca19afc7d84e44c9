/*
 * Turns a folder of table files, JSON or CSV, into the one asset that holds the master data.
 * ConvertMasterData has a TableFile read each file into a shared MasterDataTable, and RowReader
 * fills its rows by the descriptions in RowType, straight into their memory. On the way it notes
 * the values whose fields have marks. These are judged in a second pass, when the rows of all
 * files are there, because a row may name one in another file. Errors are gathered over the files
 * of a pass, and any of them stops the asset from being written.
 */
#include "tools/pack/MasterRows.h"

#include <algorithm>
#include <deque>
#include <set>

#include "data/masterdata/MasterDataFile.h"
#include "data/masterdata/RowType.h"
#include "data/masterdata/ScheduleUtility.h"
#include "foundation/FieldMarks.h"
#include "platform/core/Date.h"
#include "platform/core/Format.h"
#include "platform/core/Words.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Authored.h"
#include "platform/scene/NoAssets.h"
#include "platform/scene/Rotation.h"
#include "platform/system/Files.h"
#include "platform/system/Json.h"
#include "tools/pack/CsvRows.h"
#include "tools/pack/JsonLine.h"
#include "tools/pack/Marks.h"

namespace Pack {

using namespace Platform;
using Data::RowType;
using Foundation::FieldMarks::Mark, Foundation::FieldMarks::MarkedClass;

namespace {

// Nothing checks the type here: the caller has to have looked at Holds and Size of the field
// first.
template <class T>
T& As(void* field) {
    return *static_cast<T*>(field);
}

// The names that an author may have meant.
template <class List>
std::vector<std::string> NamesOf(const List& list) {
    std::vector<std::string> names;
    for (const auto& named : list) names.emplace_back(named.Name);
    return names;
}

// Reads the rows of one file. Read chooses by the type of the field and comes back to itself
// through ReadRecord and ReadList, while the AuthoredReader keeps the path for errors and for
// noted marks.
class RowReader {
  public:
    explicit RowReader(const std::string& file) : _reader(file, _noAssets, nullptr) {}

    const std::string& Error() const { return _reader.Error(); }
    // What the marks of the fields are held against once all tables have been read.
    const std::vector<MarkedValue>& Marked() const { return _marked; }

    void ReadTable(const Data::TableOf& table, const JsonValue& json) {
        const auto& lists = table.Type->Fields;
        // A table with a single list may be written as that bare list. This is also how rows from
        // CSV arrive.
        if (json.IsList() && lists.size() == 1) {
            ReadField(lists[0], table.Content, json);
        } else {
            Read(*table.Type, table.Content, json);
        }
    }

  private:
    void ReadField(const RowType::Field& field, void* record, const JsonValue& from) {
        Read(*field.Type, static_cast<char*>(record) + field.Offset, from);
    }
    void Read(const RowType& type, void* to, const JsonValue& from);
    void ReadRecord(const RowType& type, void* to, const JsonValue& from);
    void NoteMarks(const RowType& type, const std::string& field, const JsonValue& value);
    void ReadList(const RowType& type, void* to, const JsonValue& from);
    void ReadWhole(const RowType& type, void* to, const JsonValue& from);
    void ReadNumbers(float* to, size_t count, const JsonValue& from);
    std::optional<CalendarTime> ReadDate(const JsonValue& from);
    std::vector<CalendarTime> DatesOfSeriesIn(const JsonValue& element);
    void NumberRow(const RowType& row, char* at, int32_t turn, std::set<int32_t>& known);

    // Stands before the reader, which gets it in its constructor: members are made in the order in
    // which they are declared.
    NoAssets _noAssets;
    AuthoredReader _reader;
    std::unordered_map<const RowType*, const MarkedClass*> _marks;
    std::vector<MarkedValue> _marked;
    // While one of the elements that a series stands for is being read.
    std::optional<CalendarTime> _dateOfSeries;
};

bool IsSeries(const JsonValue& value) { return value.IsObject() && !value.Member("EveryDays").IsMissing(); }

void RowReader::Read(const RowType& type, void* to, const JsonValue& from) {
    // What isn't written keeps the value that the record was made with.
    if (from.IsMissing()) return;
    switch (type.Holds) {
        case RowType::Record:
            return ReadRecord(type, to, from);
        case RowType::List:
            return ReadList(type, to, from);
        case RowType::Whole:
            return ReadWhole(type, to, from);
        case RowType::Float:
            // One case serves numbers and vectors: a field of 12 bytes takes three numbers.
            return ReadNumbers(static_cast<float*>(to), type.Size / sizeof(float), from);
        case RowType::Rotation: {
            glm::vec3 angles;
            ReadNumbers(&angles.x, 3, from);
            // Authors write three angles, and the field holds the quaternion made from them.
            As<glm::quat>(to) = FromEuler(angles);
            return;
        }
        case RowType::Flag:
            if (!from.Get(As<bool>(to))) _reader.Fail("true or false was expected");
            return;
        case RowType::Double:
            if (!from.Get(As<double>(to))) _reader.Fail("a number was expected");
            return;
        case RowType::Text:
            if (!from.Get(As<std::string>(to))) _reader.Fail("a text was expected");
            return;
        case RowType::Named: {
            std::string address;
            if (!from.Get(address)) return _reader.Fail("an address was expected");
            type.Fetch(to, address, nullptr);
        }
    }
}

void RowReader::ReadRecord(const RowType& type, void* to, const JsonValue& from) {
    if (!from.IsObject()) return _reader.Fail("fields were expected");
    for (const std::string& name : from.Names()) {
        // Belongs to the path until the end of this turn, so both the errors and the marks noted
        // below get the place of this member.
        const AuthoredReader::Below below(_reader, name);
        const auto field = std::ranges::find(type.Fields, name, &RowType::Field::Name);
        if (field == type.Fields.end()) return _reader.FailUnknown("field", name, NamesOf(type.Fields));
        ReadField(*field, to, from.Member(name));
        NoteMarks(type, name, from.Member(name));
    }
}

void RowReader::NoteMarks(const RowType& type, const std::string& field, const JsonValue& value) {
    // A class without marks is remembered as null, so the search through the marked classes
    // happens once for each type and not for each row.
    const auto [marked, isNew] = _marks.try_emplace(&type);
    if (isNew) marked->second = MarksOf(*type.Class);
    if (!marked->second) return;
    for (const Mark& mark : marked->second->Marks)
        if (mark.Field == field) _marked.push_back({marked->second, &mark, value, _reader.Path()});
}

void RowReader::ReadList(const RowType& type, void* to, const JsonValue& from) {
    // An optional is kept like a list of at most one element, but is written without brackets, so
    // room for one is made and the value is read into it.
    if (type.IsOptional) return Read(*type.Element, type.Resize(to, 1), from);
    if (!from.IsList()) return _reader.Fail("a list was expected");
    // An element to be made: where it is written, which turn of its series it is, and the date of
    // that turn. One that is no series has turn 0 and no date.
    struct Element {
        size_t Written;
        int32_t Turn;
        std::optional<CalendarTime> Date;
    };
    std::vector<Element> elements;
    // The number of elements has to be known before room is made, so series are counted out first.
    // One from 2026-01-01 to 2026-01-15 with EveryDays 7 gives three, with the turns 0, 1 and 2.
    for (size_t i = 0; i < from.Size(); ++i) {
        const AuthoredReader::Below below(_reader, std::to_string(i));
        const std::vector<CalendarTime> dates = DatesOfSeriesIn(from.Element(i));
        if (dates.empty()) elements.push_back({i, 0, std::nullopt});
        for (int32_t turn = 0; const CalendarTime& date : dates) elements.push_back({i, turn++, date});
    }

    // Room is made once for all elements. The pointer then goes from one to the next, so the list
    // must not be resized while they are read.
    char* at = static_cast<char*>(type.Resize(to, elements.size()));
    std::set<int32_t> ids;
    // An element may hold lists of its own, which set the date for their elements. It is put back
    // at the end so that the fields that follow in the outer row still see theirs.
    const std::optional<CalendarTime> outerDate = _dateOfSeries;
    for (const Element& element : elements) {
        const AuthoredReader::Below below(_reader, std::to_string(element.Written));
        _dateOfSeries = element.Date;
        const size_t marked = _marked.size();
        Read(*type.Element, at, from.Element(element.Written));
        // The rows of a series are written once.
        if (element.Turn > 0) _marked.erase(_marked.begin() + std::ptrdiff_t(marked), _marked.end());
        NumberRow(*type.Element, at, element.Turn, ids);
        at += type.Element->Size;
    }
    _dateOfSeries = outerDate;
}

// None where the element is no series and has none among its own fields.
std::vector<CalendarTime> RowReader::DatesOfSeriesIn(const JsonValue& element) {
    if (!element.IsObject()) return {};
    // The element may itself be the series, as in a list of dates, or have it in one of its
    // fields. Where several fields are series, the last one sets the dates.
    JsonValue series = element;
    for (const std::string& name : element.Names())
        if (IsSeries(element.Member(name))) series = element.Member(name);
    if (!IsSeries(series)) return {};

    const auto first = ReadDate(series.Member("From")), last = ReadDate(series.Member("To"));
    int32_t days = 0;
    if (!first || !last) return {};
    // Equal dates are allowed and give one element.
    if (!series.Member("EveryDays").Get(days) || days < 1 || *last < *first) {
        _reader.Fail("a series leads from its first date to a later one, in steps of whole days");
        return {};
    }
    // In milliseconds, as the clock counts.
    constexpr int64_t Day = 24 * 60 * 60'000;
    std::vector<CalendarTime> dates;
    // The last date is included when a step falls on it: from the 1st to the 31st by 10 days gives
    // the 1st, 11th, 21st and 31st, by 20 days the 1st and 21st.
    for (int64_t at = Clock::FromCalendar(*first); at <= Clock::FromCalendar(*last); at += days * Day)
        dates.push_back(Clock::UtcTime(at));
    return dates;
}

std::optional<CalendarTime> RowReader::ReadDate(const JsonValue& from) {
    std::string text;
    from.Get(text);
    std::optional<CalendarTime> date = ParseDate("yyyy-MM-dd", text);
    // The time of day may be left out, so the longer form is tried second.
    if (!date) date = ParseDate("yyyy-MM-dd HH:mm", text);
    if (!date) _reader.Fail("a date such as \"2026-01-31\" was expected");
    return date;
}

// What names a row stands first in it. Those of a series count on from the one that is written.
void RowReader::NumberRow(const RowType& row, char* at, int32_t turn, std::set<int32_t>& known) {
    // Rows whose first field isn't called exactly "ID" are neither counted on nor compared.
    if (row.Fields.empty() || std::string_view(row.Fields[0].Name) != "ID") return;
    // Adds the turn to the ID just read and keeps the sum in the row: 100 written on a series of
    // three gives 100, 101 and 102. A row written after it with 101 is then reported as doubled,
    // since the set spans the whole list.
    const int32_t id = As<int32_t>(at + row.Fields[0].Offset) += turn;
    if (id == -1) _reader.Fail("-1 can't be an ID");
    if (!known.insert(id).second) _reader.Fail("the ID " + std::to_string(id) + " is there twice");
}

void RowReader::ReadWhole(const RowType& type, void* to, const JsonValue& from) {
    std::string text;
    // This case has to come first: the value is an object here, which would fail as a number. It
    // becomes the date of the turn that ReadList is at.
    if (_dateOfSeries && type.Size == 8 && IsSeries(from)) {
        As<int64_t>(to) = Data::ScheduleUtility::DateTimeToTickTime(*_dateOfSeries);
    } else if (!from.Get(text)) {
        // The field is written directly, so Get has to be called with the type of its exact width
        // and sign.
        const bool fits = type.Size == 8  ? from.Get(As<int64_t>(to))
                          : type.IsSigned ? from.Get(As<int32_t>(to))
                                          : from.Get(As<uint32_t>(to));
        if (!fits) _reader.Fail("a whole number was expected");
    } else if (type.Names.Count > 0) {
        if (const EnumMember* const member = FindMember(type.Names, text)) {
            As<int32_t>(to) = member->Value;
        } else {
            _reader.FailUnknown("value", text, NamesOf(type.Names));
        }
    } else if (type.Size == 8) {
        if (const auto date = ReadDate(from))
            As<int64_t>(to) = Data::ScheduleUtility::DateTimeToTickTime(*date);
    } else {
        _reader.Fail("a number was expected");
    }
}

void RowReader::ReadNumbers(float* to, size_t count, const JsonValue& from) {
    // A single number stands bare, several stand in a list of exactly that length. A vector of
    // three refuses two numbers instead of leaving the third as it was.
    bool good = count == 1 ? from.Get(*to) : from.IsList() && from.Size() == count;
    for (size_t i = 0; good && count > 1 && i < count; ++i) good = from.Element(i).Get(to[i]);
    if (!good)
        _reader.Fail(count == 1 ? "a number was expected" : std::to_string(count) + " numbers were expected");
}

// One file with its text, which is kept after reading: the marks are judged later, and their lines
// are counted in it.
class TableFile {
  public:
    explicit TableFile(const std::string& path) : _path(path), _reader(path) {}

    // Gives what is wrong.
    std::string Read(const std::vector<Data::TableOf>& tables);
    std::string HoldAgainstMarks(const MasterIds& ids) const;

  private:
    const std::string _path;
    RowReader _reader;
    std::string _text;  // as JSON
    std::optional<JsonText> _json;
};

std::string TableFile::Read(const std::vector<Data::TableOf>& tables) {
    std::string name = _path.substr(_path.rfind('/') + 1);
    // The ending begins at the first dot, so "ShopTable.json" is for ShopTable, while
    // "ShopTable.old.json" has the ending ".old.json" and is refused.
    const std::string ending = name.substr(std::min(name.find('.'), name.size()));
    name.resize(name.size() - ending.size());
    if (ending != ".json" && ending != ".csv") return _path + ": tables are written as .json or .csv";

    const auto table = std::ranges::find(tables, name, &Data::TableOf::Name);
    if (table == tables.end()) return _path + ": " + ThereIsNo("table", name, NamesOf(tables));
    auto text = Files::ReadAll(_path);
    if (!text) return text.Error();
    // Cells are written by the row type of the table's first list. The JSON has its rows on the
    // lines of the CSV file, so lines counted in it fit that file too.
    _text = ending == ".csv" ? ReadCsv(*text, *table->Type->Fields[0].Type->Element) : std::move(*text);
    // Parsed from the member and not from a local text, as the values noted for their marks are
    // used after this method has ended.
    _json.emplace(_text);
    if (!_json->Error().empty()) return WithLine(_path, _text, _json->Error());
    _reader.ReadTable(*table, _json->Root());
    const std::string& error = _reader.Error();
    // The reader's message begins with the path and ": ", which are taken off here because
    // WithLine puts the path in front again, with the line.
    return error.empty() ? "" : WithLine(_path, _text, error.substr(_path.size() + 2));
}

std::string TableFile::HoldAgainstMarks(const MasterIds& ids) const {
    std::string errors;
    for (const MarkedValue& value : _reader.Marked()) {
        const std::string wrong = value.Wrong(&ids);
        if (wrong.empty()) continue;
        errors += (errors.empty() ? "" : "\n") +
                  Format("{0}:{1}: {2}: {3}", _path, LineOf(_text, value.Place), value.Mark->Field, wrong);
    }
    return errors;
}

}

Result<std::vector<BundleItem>> ConvertMasterData(const Source& source) {
    Data::MasterDataTable master;
    // The descriptions point into the master data, so what the files read lands there directly.
    const std::vector<Data::TableOf> tables = Data::TablesOf(master);
    std::string errors;
    const auto add = [&](const std::string& error) {
        if (!error.empty()) errors += (errors.empty() ? "" : "\n") + error;
    };
    // A deque doesn't move its elements as it grows, so each file stays where it was read until
    // its marks are judged.
    std::deque<TableFile> files;
    for (const std::string& path : source.Files) add(files.emplace_back(path).Read(tables));
    // The rows that could not be read would be missed.
    if (!errors.empty()) return Failure{errors};
    // Made only now, as it copies the IDs that the tables have at this moment.
    const MasterIds ids(master);
    for (const TableFile& file : files) add(file.HoldAgainstMarks(ids));
    if (!errors.empty()) return Failure{errors};
    return std::vector<BundleItem>{{source.Address, "MasterData", Data::WriteMasterData(master)}};
}

}
