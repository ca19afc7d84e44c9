/*
 * Turns an authored JSON file into a record in steps, each of which ends the reading if it fails:
 * file, syntax, fields, then the record's own Check. That last step collects its complaints in
 * Faults instead of stopping at the first.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/core/Format.h"
#include "platform/core/Result.h"
#include "platform/scene/Authored.h"
#include "platform/scene/NoAssets.h"
#include "platform/system/Files.h"
#include "server/content/Rows.h"

namespace Server {

// Collects where one of the servers' files and the master rows disagree.
class Faults {
  public:
    // The message is built before the call even if the condition holds, so it must not reach
    // through a pointer that the condition tests.
    void Expect(bool holds, const std::string& otherwise) {
        if (!holds) _text += "\n  " + otherwise;
    }
    template <class Table>
    void ExpectRow(const Data::Table<Table>& table, const char* what, int64_t id) {
        Expect(RowOf(table, id), Platform::Format("the master rows have no {0} {1}", what, id));
    }
    void ExpectItems(const std::vector<Item>& items, const std::string& place = "") {
        // An amount of 0 or less is reported just like an unknown item.
        for (const Item& item : items) {
            Expect(Exists(item) && item.Amount > 0,
                   place + Platform::Format("there is no such item: {0} {1} × {2}", item.Category, item.Id,
                                            item.Amount));
        }
    }
    const std::string& Text() const { return _text; }

  private:
    std::string _text;
};

// Reads an authored file into a record, which then checks itself.
template <class Record>
Platform::Result<Record> ReadChecked(const std::string& file) {
    using namespace Platform;
    const auto text = Files::ReadAll(file);
    if (!text) return Failure{text.Error()};
    const JsonText json(*text);
    if (!json.Error().empty()) return Failure{file + ", " + json.Error()};
    Record record;
    NoAssets noAssets;
    AuthoredReader reader(file, noAssets, nullptr);
    reader.ReadFields(json.Root(), record);
    // Check runs after this, so it can count on fields that were read without error.
    if (!reader.Error().empty()) return Failure{reader.Error()};
    Faults faults;
    record.Check(faults);
    if (!faults.Text().empty()) return Failure{file + ":" + faults.Text()};
    return record;
}

}
