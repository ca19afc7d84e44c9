/*
 * Collects the addresses that rows of master data name, and finds what items seek but no item
 * offers. NoteMentions walks the tables of one item and adds to its Seeks; CheckMentions compares
 * the Seeks of the items handed to it with their names and Offers. So the mentions have to be
 * noted before the check, and all items that may offer something have to be handed over together.
 */
#include "tools/pack/Mentions.h"

#include <algorithm>
#include <map>
#include <set>

#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/RowType.h"
#include "platform/core/Words.h"
#include "platform/system/Files.h"
#include "tools/pack/JsonLine.h"

namespace Pack {

using namespace Platform;
using Data::RowType;

namespace {

// The fields of rows that hold an address, beside those whose names end in Path or Paths.
struct AddressField {
    std::string_view Name, Folder = "";
};
constexpr AddressField s_addressFields[] = {
    {"Icon"},
    {"Sprite"},
    {"Files"},
    {"Rarity"},
    {"Banner", "Assets/Tovanel/UI/Icons/Shop/Banner/"},
    {"Thumbnail", "Assets/Tovanel/UI/Icons/Shop/Thumbnail/"},
    {"BackgroundImage", "Assets/Tovanel/UI/Icons/LoginBonus/"},
};

// None where the text is no address.
std::optional<std::string> AddressIn(std::string_view field, const std::string& text) {
    // Among the films of a draw stand the ids of others, as 00_000_0001.
    if (field == "Files" && text.find_first_not_of("0123456789_") == text.npos) return {};
    // UrlPath has to be turned away before the endings are tested, for it ends in Path itself.
    if (text.empty() || field == "UrlPath") return {};
    if (field.ends_with("Path") || field.ends_with("Paths")) return text;
    const auto known = std::ranges::find(s_addressFields, field, &AddressField::Name);
    if (known == std::end(s_addressFields)) return {};
    return std::string(known->Folder) + text;
}

// Walks a value by the description of its type; value must point at memory laid out as that type
// says. A list hands its own field name down, so texts in a list called Files are judged as Files.
// The name at the top is empty and matches no address field.
void AddAddresses(const RowType& type, std::string_view field, const char* value, std::set<std::string>& to) {
    if (type.Holds == RowType::Text) {
        if (auto address = AddressIn(field, *reinterpret_cast<const std::string*>(value)))
            to.insert(*address);
    } else if (type.Holds == RowType::Named && !type.Address(value).empty()) {
        to.insert(type.Address(value));
    } else if (type.Holds == RowType::Record) {
        for (const RowType::Field& inner : type.Fields)
            AddAddresses(*inner.Type, inner.Name, value + inner.Offset, to);
    } else if (type.Holds == RowType::List) {
        for (size_t i = 0; i < type.Count(value); ++i) {
            const char* const first = static_cast<const char*>(type.First(value));
            AddAddresses(*type.Element, field, first + i * type.Element->Size, to);
        }
    }
}

// Sounds are found in whatever case.
std::pair<Sought, std::string> KeyOf(const Mention& mention) {
    return {mention.Kind, mention.Kind == Sought::Sound ? Platform::LowerAscii(mention.Name) : mention.Name};
}

std::string Lacking(const Mention& mention) {
    // Picked by the number of the kind, so these stand in the order of Sought, and a new kind
    // needs its words here.
    constexpr const char* Words[] = {"nothing at", "no window at", "no root at", "no window with the key",
                                     "no sound"};
    return std::string("there is ") + Words[size_t(mention.Kind)] + " \"" + mention.Name + '"';
}

std::string FileOf(const Item& item, const Mention& mention) {
    if (mention.Table.empty()) return item.Path;
    const std::string file = item.Path + '/' + mention.Table;
    return file + (Files::Exists(file + ".csv") ? ".csv" : ".json");
}

}

void NoteMentions(Item& item, Data::MasterDataTable& master) {
    for (const Data::TableOf& table : Data::TablesOf(master)) {
        // A set, so that an address in many rows of one table is sought once for that table.
        std::set<std::string> addresses;
        AddAddresses(*table.Type, "", static_cast<const char*>(table.Content), addresses);
        for (const std::string& address : addresses)
            item.Seeks.push_back({Sought::Asset, address, table.Name});
    }
}

std::vector<std::string> CheckMentions(const std::vector<const Item*>& items) {
    std::set<std::pair<Sought, std::string>> offered;
    for (const Item* item : items) {
        offered.emplace(Sought::Asset, item->Name);
        for (const Mention& mention : item->Offers) offered.insert(KeyOf(mention));
    }
    // A template also seeks what the parts in it do. It is told of only where no file writes the name.
    std::map<std::string, std::string> unwritten;
    std::set<std::string> written;
    std::vector<std::string> errors;
    for (const Item* item : items) {
        for (const Mention& mention : item->Seeks) {
            if (offered.contains(KeyOf(mention))) continue;
            const std::string file = FileOf(*item, mention), what = Lacking(mention);
            const auto text = Files::ReadAll(file);
            // A file that cannot be read counts as empty text.
            if (const std::optional<int> line = LineOfName(text ? *text : "", mention.Name)) {
                errors.push_back(file + ':' + std::to_string(*line) + ": " + what);
                written.insert(what);
            } else {
                // The map keeps the first file for each message, so the same lack in several items
                // is told of once.
                unwritten.emplace(what, file);
            }
        }
    }
    // Waits until all items are seen, for a later file may still write the name.
    for (const auto& [what, file] : unwritten)
        if (!written.contains(what)) errors.push_back(file + ":1: " + what);
    return errors;
}

}
