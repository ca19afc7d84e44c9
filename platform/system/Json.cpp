#include "platform/system/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <concepts>
#include <limits>
#include <nlohmann/json.hpp>

namespace Platform {

namespace {

using Json = nlohmann::ordered_json;

constexpr int DeepestNesting = 100;

const Json s_missing;

const Json& At(const void* value) { return *static_cast<const Json*>(value); }

bool IsTooDeep(std::string_view text) {
    int depth = 0;
    bool quoted = false;
    for (size_t i = 0; i < text.size() && depth <= DeepestNesting; ++i) {
        const char c = text[i];
        if (c == '"') quoted = !quoted;
        if (quoted) {
            i += c == '\\';
        } else if (c == '{' || c == '[') {
            ++depth;
        } else if (c == '}' || c == ']') {
            --depth;
        }
    }
    return depth > DeepestNesting;
}

template <std::integral Int>
bool GetWhole(const Json& value, Int& to) {
    if (value.is_number_unsigned()) {
        const auto number = value.get<uint64_t>();
        if (!std::in_range<Int>(number)) return false;
        to = Int(number);
        return true;
    }
    if (value.is_number_integer()) {
        const auto number = value.get<int64_t>();
        if (!std::in_range<Int>(number)) return false;
        to = Int(number);
        return true;
    }
    // 5.0 and 1e3 are whole numbers too.
    if (!value.is_number_float()) return false;
    const auto number = value.get<double>();
    if (std::trunc(number) != number || std::abs(number) > 9e15) return false;
    return GetWhole(Json(int64_t(number)), to);
}

template <class Real>
void WriteReal(std::string& to, Real value) {
    // JSON has no word for these.
    if (!std::isfinite(value)) value = 0;
    char text[32];
    to.append(text, std::to_chars(text, std::end(text), value).ptr);
}

}

struct JsonText::Document {
    Json root;
    std::string error;
};

JsonText::JsonText(std::string_view text) : _document(std::make_unique<Document>()) {
    if (IsTooDeep(text)) {
        _document->error = "it is nested too deeply";
        return;
    }
    try {
        _document->root = Json::parse(text);
    } catch (const Json::parse_error& error) {
        const size_t at = std::min(error.byte, text.size());
        _document->error = "line " + std::to_string(1 + std::ranges::count(text.substr(0, at), '\n')) + ": " +
                           std::string(error.what());
    } catch (const Json::exception& error) {
        // A number beyond all numbers.
        _document->error = error.what();
    }
}

JsonText::~JsonText() = default;

JsonValue JsonText::Root() const { return JsonValue(&_document->root); }
const std::string& JsonText::Error() const { return _document->error; }

bool JsonValue::IsMissing() const { return At(_value).is_null(); }
bool JsonValue::IsObject() const { return At(_value).is_object(); }
bool JsonValue::IsList() const { return At(_value).is_array(); }

JsonValue JsonValue::Member(std::string_view name) const {
    const Json& value = At(_value);
    if (!value.is_object()) return JsonValue(&s_missing);
    const auto found = value.find(name);
    return JsonValue(found == value.end() ? &s_missing : &*found);
}

std::vector<std::string> JsonValue::Names() const {
    std::vector<std::string> names;
    if (IsObject()) {
        for (const auto& member : At(_value).items()) names.push_back(member.key());
    }
    return names;
}

size_t JsonValue::Size() const { return At(_value).size(); }
JsonValue JsonValue::Element(size_t index) const { return JsonValue(&At(_value).at(index)); }

bool JsonValue::Get(bool& to) const {
    if (!At(_value).is_boolean()) return false;
    to = At(_value).get<bool>();
    return true;
}
bool JsonValue::Get(int32_t& to) const { return GetWhole(At(_value), to); }
bool JsonValue::Get(int64_t& to) const { return GetWhole(At(_value), to); }
bool JsonValue::Get(uint32_t& to) const { return GetWhole(At(_value), to); }
bool JsonValue::Get(uint64_t& to) const { return GetWhole(At(_value), to); }
bool JsonValue::Get(float& to) const {
    if (!At(_value).is_number()) return false;
    to = At(_value).get<float>();
    return true;
}
bool JsonValue::Get(double& to) const {
    if (!At(_value).is_number()) return false;
    to = At(_value).get<double>();
    return true;
}
bool JsonValue::Get(std::string& to) const {
    if (!At(_value).is_string()) return false;
    to = At(_value).get_ref<const std::string&>();
    return true;
}

void JsonWriter::Put(bool value) { _text += value ? "true" : "false"; }
void JsonWriter::Put(int64_t value) { _text += std::to_string(value); }
void JsonWriter::Put(uint64_t value) { _text += std::to_string(value); }
void JsonWriter::Put(float value) { WriteReal(_text, value); }
void JsonWriter::Put(double value) { WriteReal(_text, value); }
void JsonWriter::Put(std::string_view value) {
    _text += Json(value).dump(-1, ' ', false, Json::error_handler_t::replace);
}

}
