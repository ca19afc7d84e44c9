/*
 * Turns comma-separated lines into a JSON list that the reader of authored rows can take like any
 * other. ReadCsv cuts one line after the other off the text with TakeLine, keeps the first as the
 * field names and hands the others to WriteRow. WriteRow looks up the type of each column by its
 * name, and WriteCell writes the cell as that type wants it. The line breaks that were taken are
 * written out again behind each row, so a line counted in the JSON is also the line in the text.
 */
#include "tools/pack/CsvRows.h"

#include <algorithm>

#include "platform/system/Json.h"

namespace Pack {

using namespace Platform;
using Data::RowType;

namespace {

// The cells of the line at the start of the text, which it then leaves.
std::vector<std::string> TakeLine(std::string_view& text) {
    // A line has one cell from the start, so an empty line gives one empty cell and not none.
    // ReadCsv tells blank lines by that.
    std::vector<std::string> cells(1);
    bool quoted = false;
    size_t at = 0;
    for (; at < text.size() && (quoted || text[at] != '\n'); ++at) {
        const char c = text[at];
        if (c == '"') {
            // Two of them are one within quotes.
            if (quoted && text.substr(at + 1, 1) == "\"") {
                cells.back() += text[++at];
            } else {
                quoted = !quoted;
            }
        } else if (c == ',' && !quoted) {
            cells.emplace_back();
        } else if (c != '\r') {
            cells.back() += c;
        }
    }
    // The line break goes too, but the last line may have none, and then the text just becomes
    // empty.
    text.remove_prefix(std::min(at + 1, text.size()));
    return cells;
}

// "007" is a text.
bool IsNumber(std::string_view text) {
    double number;
    return text.find_first_not_of("+-.0123456789eE") == text.npos && JsonText(text).Root().Get(number);
}

// Lists, vectors and rotations are split at semicolons and each part is written by this method
// again: "1;2;3" becomes [1,2,3]. A semicolon at the end adds no element, so "1;2;" gives [1,2].
void WriteCell(std::string& json, const RowType* type, std::string_view cell) {
    const bool isVector = type && type->Holds == RowType::Float && type->Size > sizeof(float);
    if (type && (isVector || type->Holds == RowType::List || type->Holds == RowType::Rotation)) {
        json += '[';
        while (!cell.empty()) {
            const size_t end = std::min(cell.find(';'), cell.size());
            WriteCell(json, type->Element, cell.substr(0, end));
            cell.remove_prefix(std::min(end + 1, cell.size()));
            if (!cell.empty()) json += ',';
        }
        json += ']';
        return;
    }
    const bool isText = type && (type->Holds == RowType::Text || type->Holds == RowType::Named);
    // Fields of text keep their quotes even for "12" or "true". In others, and in unknown columns,
    // such cells go in bare, and what is left, such as names or dates, becomes a JSON text.
    if (!isText && (IsNumber(cell) || cell == "true" || cell == "false")) {
        json += cell;
    } else {
        JsonWriter writer;
        writer.Put(cell);
        json += writer.Take();
    }
}

void WriteRow(std::string& json, const RowType& row, const std::vector<std::string>& names,
              const std::vector<std::string>& cells) {
    json += '{';
    for (size_t i = 0; i < cells.size(); ++i) {
        // An empty cell leaves the usual value.
        if (cells[i].empty()) continue;
        // A cell beyond the names gets a name that is no field, such as "(column 4)", so that the
        // row reader complains of it instead of losing the value.
        const std::string name = i < names.size() ? names[i] : "(column " + std::to_string(i + 1) + ")";
        const auto field = std::ranges::find(row.Fields, name, &RowType::Field::Name);
        JsonWriter writer;
        writer.Put(std::string_view(name));
        // The last character tells whether a member stands there already. The index can't, because
        // empty cells are skipped.
        json += (json.back() == '{' ? "" : ",") + writer.Take() + ':';
        WriteCell(json, field == row.Fields.end() ? nullptr : field->Type, cells[i]);
    }
    json += '}';
}

}

std::string ReadCsv(std::string_view text, const RowType& row) {
    std::string json = "[";
    std::vector<std::string> names;
    const char* between = "";
    while (!text.empty()) {
        const std::string_view before = text;
        const std::vector<std::string> cells = TakeLine(text);
        if (names.empty()) {
            names = cells;
        } else if (cells.size() > 1 || !cells[0].empty()) {
            json += std::exchange(between, ",");
            WriteRow(json, row, names, cells);
        }
        // The next row is to begin on its line here too.
        json.append(size_t(std::ranges::count(before.substr(0, before.size() - text.size()), '\n')), '\n');
    }
    return json + ']';
}

}
