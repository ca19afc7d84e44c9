/*
 * Holds authored values against the marks that the fields of classes carry, such as ranges, names
 * of an enum or IDs of master rows. MarkChecker walks over the JSON of an asset, finds the marked
 * classes by the names written there and makes a MarkedValue of each field that a mark leads to.
 * MarkedValue::Wrong lets Judge decide, which looks IDs up in MasterIds, collected from the master
 * data beforehand. The reader of master rows makes its own MarkedValues and asks them in the same
 * way. MarksOfNothing checks the marks themselves, without any asset.
 */
#include "tools/pack/Marks.h"

#include <algorithm>
#include <glm/vec2.hpp>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/masterdata/RowType.h"
#include "foundation/FieldMarks.h"
#include "platform/core/Format.h"
#include "platform/core/Log.h"
#include "platform/core/Words.h"
#include "tools/pack/JsonLine.h"

namespace Pack {

using namespace Platform;
using namespace Foundation::FieldMarks;
using Data::RowType;

namespace {

// Null where there is no such field or call.
const std::type_info* TypeOf(const MarkedClass& marked, std::string_view member) {
    const auto members = marked.Members();
    const auto found = std::ranges::find(members, member, &MarkedClass::Member::Name);
    return found == members.end() ? nullptr : found->Type;
}

// 0 where it names no row, as words do.
int32_t IdIn(const JsonValue& value) {
    int32_t id = 0;
    std::string text;
    if (!value.Get(id) && value.Get(text)) id = Data::MasterIdUtility::TryGetId(text).value_or(0);
    return id;
}

// What a mark says against a value. One of another kind is none of its business.
struct Judge {
    // Wrong visits the mark with this, so each kind of mark picks its overload by its type. The
    // last one takes the kinds that demand nothing of a value, such as Message.
    const MarkedClass& Class;
    std::string_view Field;
    const JsonValue& Value;
    const MasterIds* Ids;

    std::string operator()(const MasterId& mark) const {
        const std::unordered_set<int32_t>* const known = Ids ? Ids->Of(mark.Table) : nullptr;
        // Without IDs, or for a table that isn't known, any ID passes; a table name that doesn't
        // exist is reported by MarksOfNothing. IDs below 1 stand for no row and pass too.
        const auto isThere = [&](int32_t id) { return !known || id < 1 || known->contains(id); };
        int32_t id = IdIn(Value);
        // For a list the first element that isn't there ends the loop, and its ID is still in the
        // variable for the message.
        for (size_t i = 0; isThere(id) && Value.IsList() && i < Value.Size(); ++i)
            id = IdIn(Value.Element(i));
        return isThere(id) ? "" : Format("{0} has no row {1}", mark.Table, id);
    }
    std::string operator()(const ArrayElelmentNameByEnum& mark) const {
        return Value.IsList() && Value.Size() != mark.Names.size()
                   ? Format("{0} elements were expected, not {1}", mark.Names.size(), Value.Size())
                   : "";
    }
    std::string operator()(const ClampedValue& mark) const {
        const std::type_info* const type = TypeOf(Class, Field);
        // The bounds stand in Int for whole fields and in Float for the others, so the type of the
        // field has to choose which to read.
        const bool isWhole = type && *type != typeid(float);
        return Within(Value, isWhole ? float(mark.MinValue.Int) : mark.MinValue.Float,
                      isWhole ? float(mark.MaxValue.Int) : mark.MaxValue.Float);
    }
    std::string operator()(const MinMax& mark) const {
        glm::vec2 bounds;
        // The order of the two bounds is checked first, then each of them against the limits.
        if (ReadJson(Value, bounds) && bounds.x > bounds.y) return "the lower bound stands first";
        return EachWithin(mark.MinLimit, mark.MaxLimit);
    }
    std::string operator()(const VectorRange& mark) const { return EachWithin(mark.Left, mark.Right); }
    std::string operator()(const EnumField& mark) const {
        std::string name;
        // A number in place of the name passes here, as Get finds no text in it.
        return !Value.Get(name) || std::ranges::count(mark.Names, name) ? "" : "there is no \"" + name + '"';
    }
    std::string operator()(const auto&) const { return ""; }

  private:
    // Both ends belong to the range: with 0 to 1, the values 0 and 1 pass and 1.5 doesn't. What
    // isn't a number passes.
    static std::string Within(const JsonValue& value, float min, float max) {
        float number = min;
        return value.Get(number) && (number < min || number > max)
                   ? Format("{0} to {1} was expected, not {2}", min, max, number)
                   : "";
    }
    std::string EachWithin(float min, float max) const {
        std::string wrong;
        for (size_t i = 0; wrong.empty() && Value.IsList() && i < Value.Size(); ++i)
            wrong = Within(Value.Element(i), min, max);
        return wrong;
    }
};

// Without a colon rfind gives npos, and one more is 0, so the whole name stays.
std::string_view ShortName(std::string_view className) { return className.substr(className.rfind(':') + 1); }

}

MasterIds::MasterIds(Data::MasterDataTable& master) {
    for (const Data::TableOf& table : Data::TablesOf(master)) {
        // The table itself is taken as a single row, whose columns are its lists.
        AddColumns(table.Name, *table.Type, table.Content, 1);
        std::unordered_set<int32_t>& all = _ids[table.Name];
        for (const RowType::Field& list : table.Type->Fields) {
            // Only lists of records whose first field is the ID, in whatever case, give names to
            // rows.
            const RowType* const row = list.Type->Element;
            if (!row || row->Fields.empty() || LowerAscii(row->Fields[0].Name) != "id") continue;
            const std::string name = std::string(table.Name) + '.' + list.Name;
            // The same IDs are found under three names. For a list "items" with the first field
            // "ID" in ShopTable, these are "ShopTable.items.ID", which AddColumns has filled,
            // "ShopTable.items", and "ShopTable", which unites those of its lists. The references
            // stay valid while names are added, because a std::map doesn't move its entries.
            const auto& ids = _ids[name] = _ids[name + '.' + row->Fields[0].Name];
            all.insert(ids.begin(), ids.end());
        }
    }
}

// Each by its way there, such as ShopTable.items.ShopGroupId; lists that are empty have them too.
void MasterIds::AddColumns(const std::string& above, const RowType& row, const void* rows, size_t count) {
    for (const RowType::Field& column : row.Fields) {
        const RowType& type = *column.Type;
        const std::string name = above + '.' + column.Name;
        const bool isId = type.Holds == RowType::Whole && type.Size == sizeof(int32_t);
        std::unordered_set<int32_t>* const ids = isId ? &_ids[name] : nullptr;
        // This call with no rows only enters the names of the columns below. Without it a column
        // in an empty list would look like one that doesn't exist.
        if (type.Element) AddColumns(name, *type.Element, nullptr, 0);
        for (size_t i = 0; i < count; ++i) {
            // Rows lie one behind the other, row.Size bytes apart, and the column stands at its
            // offset in each: with a size of 24 and an offset of 8, row 2 has it at byte 56.
            const char* const at = static_cast<const char*>(rows) + i * row.Size + column.Offset;
            if (ids) ids->insert(*reinterpret_cast<const int32_t*>(at));
            // Each row has its own inner list, and the IDs of all of them gather under the one
            // name.
            if (type.Element) AddColumns(name, *type.Element, type.First(at), type.Count(at));
        }
    }
}

const std::unordered_set<int32_t>* MasterIds::Of(std::string_view table) const {
    const auto found = _ids.find(table);
    return found == _ids.end() ? nullptr : &found->second;
}

std::string MarkedValue::Wrong(const MasterIds* ids) const {
    return std::visit(Judge{*Class, Mark->Field, Value, ids}, Mark->Is);
}

const MarkedClass* MarksOf(const std::type_info& record) {
    const auto found = std::ranges::find_if(
        MarkedClass::All(), [&](const MarkedClass& marked) { return marked.Type && *marked.Type == record; });
    return found == MarkedClass::All().end() ? nullptr : &*found;
}

MarkChecker::MarkChecker(Data::MasterDataTable* master) {
    if (master) _ids.emplace(*master);
    for (const MarkedClass& marked : MarkedClass::All()) {
        // Other records stand in no text by their names.
        const bool isNamed =
            !marked.Type || AssetType::Of(*marked.Type) || ComponentType::ByName(marked.Name);
        // The map keeps views of the names and pointers to the classes, so what All() gives must
        // outlive the checker. Classes of one short name in several namespaces stand side by side.
        if (isNamed) _classes.emplace(ShortName(marked.Name), &marked);
    }
}

// Goes down through the whole JSON once. See visits each value, SeeFields finds the marked classes
// for an object, SeeField follows the name of the marked field to its value and Hold judges what
// it arrives at.
struct MarkChecker::Walk {
    const MarkChecker& Marks;
    const Item& Asset;
    std::vector<std::string> Errors;

    void See(const JsonValue& value, const std::string& path) {
        for (size_t i = 0; value.IsList() && i < value.Size(); ++i)
            See(value.Element(i), path + '/' + std::to_string(i));
        std::string type;
        // Fields belong to a class in two ways: the object says its "type", or it is the value of
        // a member that has the name of the class, as Dial in children/0/Dial/turns.
        if (value.Member("type").Get(type)) SeeFields(type, value, path);
        for (const std::string& name : value.Names()) {
            SeeFields(name, value.Member(name), path + '/' + name);
            See(value.Member(name), path + '/' + name);
        }
    }

  private:
    void SeeFields(const std::string& className, const JsonValue& fields, const std::string& path) {
        const auto [first, last] = Marks._classes.equal_range(ShortName(className));
        for (auto marked = first; marked != last && fields.IsObject(); ++marked) {
            // The short name finds the candidates, and the name as written has to fit the end of
            // the full one. For Game::Dial both "Dial" and "Game::Dial" fit, but "Other::Dial"
            // doesn't.
            if (!marked->second->Name.ends_with(className)) continue;
            for (const Mark& mark : marked->second->Marks)
                SeeField({marked->second, &mark, fields, path}, mark.Field);
        }
    }

    // The steps lead to it, also through lists.
    void SeeField(const MarkedValue& from, std::string_view steps) {
        // A field that isn't written keeps its usual value, and there is nothing to judge.
        if (from.Value.IsMissing()) return;
        // This stands before the loop over lists, so a mark on the list itself judges it as a
        // whole, which marks on the number of elements need.
        if (steps.empty()) return Hold(from);
        const auto below = [&](const JsonValue& value, std::string_view step, std::string_view rest) {
            SeeField({from.Class, from.Mark, value, from.Place + '/' + std::string(step)}, rest);
        };
        // A list uses up no step: for "items.Rate" each element of items is asked for its own
        // Rate, and its number goes into the place.
        for (size_t i = 0; from.Value.IsList() && i < from.Value.Size(); ++i)
            below(from.Value.Element(i), std::to_string(i), steps);
        const std::string_view step = steps.substr(0, steps.find('.'));
        // Cuts the first step off: "items.Rate" leaves "Rate", and the last step leaves nothing,
        // which is where Hold takes over.
        below(from.Value.Member(step), step, steps.substr(std::min(step.size() + 1, steps.size())));
    }

    void Hold(const MarkedValue& held) {
        const auto say = [&](std::string_view what) {
            // Places are put together with a slash before each step, and LineOf expects none at
            // the start.
            const int line = LineOf(Asset.Bytes(), held.Place.substr(held.Place.starts_with('/')));
            return Format("{0}:{1}: {2}.{3}: {4}", Asset.Path, line, ShortName(held.Class->Name),
                          held.Mark->Field, what);
        };
        const std::string wrong = held.Wrong(Marks._ids ? &*Marks._ids : nullptr);
        if (!wrong.empty()) Errors.push_back(say(wrong));
        const auto* const message = std::get_if<Message>(&held.Mark->Is);
        // A warning speaks of the field being used at all, so it is logged whatever the value is,
        // and it is no error.
        if (message && message->Type == Message::MessageType::Warning) Log::Warning(say(message->Text));
    }
};

std::vector<std::string> MarkChecker::Check(const Item& item) const {
    Walk walk{*this, item, {}};
    walk.See(JsonText(item.Bytes()).Root(), "");
    return std::move(walk.Errors);
}

std::vector<std::string> MarksOfNothing() {
    std::vector<std::string> errors;
    Data::MasterDataTable empty;
    // Tables without rows are enough here, since MasterIds enters the names of columns even where
    // lists are empty.
    const MasterIds tables(empty);
    for (const MarkedClass& marked : MarkedClass::All()) {
        const auto expect = [&](bool isThere, std::string_view member) {
            if (!isThere)
                errors.push_back(Format("{0} has no \"{1}\" that could be marked", marked.Name, member));
        };
        for (const Mark& mark : marked.Marks) {
            // A mark without a field belongs to the class itself and needs no member.
            expect(mark.Field.empty() || TypeOf(marked, mark.Field), mark.Field);
            if (const auto* changed = std::get_if<OnChangedField>(&mark.Is))
                expect(TypeOf(marked, changed->FunctionName), changed->FunctionName);
            const auto* const id = std::get_if<MasterId>(&mark.Is);
            if (id && !tables.Of(id->Table))
                errors.push_back(Format("{0}.{1} names rows of \"{2}\", and there is no such table",
                                        marked.Name, mark.Field, id->Table));
        }
    }
    return errors;
}

}
