#include "tools/pack/CsvRows.h"

#include <algorithm>

#include "platform/system/Json.h"

namespace Pack {

using namespace Platform;
using Data::RowType;

namespace {

// The cells of the line at the start of the text, which it then leaves.
std::vector<std::string> TakeLine(std::string_view& text) {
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
    text.remove_prefix(std::min(at + 1, text.size()));
    return cells;
}

// "007" is a text.
bool IsNumber(std::string_view text) {
    double number;
    return text.find_first_not_of("+-.0123456789eE") == text.npos && JsonText(text).Root().Get(number);
}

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
    if (!isText && (IsNumber(cell) || cell == "true" || cell == "false")) {
        json += cell;
    } else {
        JsonWriter writer;
        writer.Put(cell);
        json += writer.Take();
    }
}

}

CsvRows ReadCsv(std::string_view text, const RowType& row) {
    CsvRows rows{"[", {}};
    const size_t length = text.size();
    const std::string_view whole = text;
    const std::vector<std::string> names = TakeLine(text);
    int line = 1;
    size_t counted = 0;
    while (!text.empty()) {
        const size_t at = length - text.size();
        line += int(std::ranges::count(whole.substr(counted, at - counted), '\n'));
        counted = at;
        const std::vector<std::string> cells = TakeLine(text);
        if (cells.size() == 1 && cells[0].empty()) continue;
        rows.Json += rows.Lines.empty() ? "{" : ",{";
        rows.Lines.push_back(line);
        bool isFirst = true;
        for (size_t i = 0; i < cells.size(); ++i) {
            // An empty cell leaves the usual value.
            if (cells[i].empty()) continue;
            const std::string name = i < names.size() ? names[i] : "(column " + std::to_string(i + 1) + ")";
            const auto field = std::ranges::find(row.Fields, name, &RowType::Field::Name);
            JsonWriter writer;
            writer.Put(std::string_view(name));
            rows.Json += (isFirst ? "" : ",") + writer.Take() + ':';
            WriteCell(rows.Json, field == row.Fields.end() ? nullptr : field->Type, cells[i]);
            isFirst = false;
        }
        rows.Json += '}';
    }
    rows.Json += ']';
    return rows;
}

}
