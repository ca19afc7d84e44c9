#pragma once

#include <cstdint>
#include <glm/fwd.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/core/Fields.h"

namespace Platform {

// A record, or a list of them, as compact JSON: members in the order of the field list, enumerations as
// numbers. What is absent is left out; nothing is ever null.
template <class T>
std::string ToJson(const T& record);

// Unknown members are skipped, missing and null ones leave their field, a list is replaced. False for a
// text that is no JSON of this kind; the record is then as it was.
template <class T>
bool FromJson(std::string_view text, T& record);

// One value within a JSON text that has been read; it lives as long as that JsonText.
class JsonValue {
  public:
    explicit JsonValue(const void* value) : _value(value) {}

    // Not there, or null.
    bool IsMissing() const;
    bool IsObject() const;
    bool IsList() const;

    JsonValue Member(std::string_view name) const;
    // The names of an object's members, in their order.
    std::vector<std::string> Names() const;
    size_t Size() const;
    JsonValue Element(size_t index) const;

    // False, with the target untouched, where the value is of another kind or does not fit.
    bool Get(bool& to) const;
    bool Get(int32_t& to) const;
    bool Get(int64_t& to) const;
    bool Get(uint32_t& to) const;
    bool Get(uint64_t& to) const;
    bool Get(float& to) const;
    bool Get(double& to) const;
    bool Get(std::string& to) const;

  private:
    const void* _value;
};

class JsonText {
  public:
    explicit JsonText(std::string_view text);
    ~JsonText();

    // Missing where the text is no JSON, or nested beyond all reason.
    JsonValue Root() const;
    // For people who wrote the text: the line, and what is wrong there. Empty where nothing is.
    const std::string& Error() const;

  private:
    struct Document;
    std::unique_ptr<Document> _document;
};

class JsonWriter {
  public:
    // Braces, brackets, commas and colons.
    void Mark(char mark) { _text += mark; }

    void Put(bool value);
    void Put(int64_t value);
    void Put(uint64_t value);
    void Put(float value);
    void Put(double value);
    void Put(std::string_view value);

    std::string Take() { return std::move(_text); }

  private:
    std::string _text;
};

// Other kinds of fields join in with their own ReadJson and WriteJson.
template <class T>
bool ReadJson(const JsonValue& from, T& to) {
    if (from.IsMissing()) return true;
    if constexpr (std::is_enum_v<T>) {
        int32_t number;
        if (!from.Get(number)) return false;
        to = T(number);
        return true;
    } else if constexpr (HasFields<T>) {
        bool good = from.IsObject();
        EachField(to,
                  [&](const char* name, auto& field) { good = good && ReadJson(from.Member(name), field); });
        return good;
    } else {
        return from.Get(to);
    }
}

template <class T>
bool ReadJson(const JsonValue& from, std::optional<T>& to) {
    if (from.IsMissing()) return true;
    if (!to) to.emplace();
    return ReadJson(from, *to);
}

template <class T>
bool ReadJson(const JsonValue& from, std::shared_ptr<T>& to) {
    if (from.IsMissing()) return true;
    // Others may hold the former record.
    to = to ? std::make_shared<T>(*to) : std::make_shared<T>();
    return ReadJson(from, *to);
}

template <class T>
bool ReadJson(const JsonValue& from, std::vector<T>& to) {
    if (from.IsMissing()) return true;
    if (!from.IsList()) return false;
    to.clear();
    to.reserve(from.Size());
    for (size_t i = 0; i < from.Size(); ++i) {
        T element{};
        if (!ReadJson(from.Element(i), element)) return false;
        to.push_back(std::move(element));
    }
    return true;
}

// Vectors and colours are lists of their numbers.
template <int Length, class T, glm::qualifier Q>
bool ReadJson(const JsonValue& from, glm::vec<Length, T, Q>& to) {
    if (from.IsMissing()) return true;
    bool good = from.IsList() && from.Size() == Length;
    for (int i = 0; good && i < Length; ++i) good = from.Element(size_t(i)).Get(to[i]);
    return good;
}

template <class T>
bool IsAbsent(const T&) {
    return false;
}
template <class T>
bool IsAbsent(const std::optional<T>& value) {
    return !value;
}
template <class T>
bool IsAbsent(const std::shared_ptr<T>& value) {
    return !value;
}

template <class T>
void WriteJson(JsonWriter& to, const T& value) {
    if constexpr (HasFields<T>) {
        char before = '{';
        EachField(value, [&](const char* name, const auto& field) {
            if (IsAbsent(field)) return;
            to.Mark(before);
            before = ',';
            to.Put(std::string_view(name));
            to.Mark(':');
            WriteJson(to, field);
        });
        if (before == '{') to.Mark('{');
        to.Mark('}');
    } else if constexpr (std::is_enum_v<T> || std::is_same_v<T, int32_t>) {
        to.Put(int64_t(value));
    } else if constexpr (std::is_same_v<T, uint32_t>) {
        to.Put(uint64_t(value));
    } else {
        to.Put(value);
    }
}

template <class T>
void WriteJson(JsonWriter& to, const std::optional<T>& value) {
    WriteJson(to, value ? *value : T());
}

template <class T>
void WriteJson(JsonWriter& to, const std::shared_ptr<T>& value) {
    WriteJson(to, value ? *value : T());
}

template <class T>
void WriteJson(JsonWriter& to, const std::vector<T>& list) {
    char before = '[';
    for (const T& element : list) {
        to.Mark(before);
        before = ',';
        WriteJson(to, element);
    }
    if (before == '[') to.Mark('[');
    to.Mark(']');
}

template <int Length, class T, glm::qualifier Q>
void WriteJson(JsonWriter& to, const glm::vec<Length, T, Q>& value) {
    for (int i = 0; i < Length; ++i) {
        to.Mark(i ? ',' : '[');
        WriteJson(to, value[i]);
    }
    to.Mark(']');
}

template <class T>
std::string ToJson(const T& record) {
    JsonWriter writer;
    WriteJson(writer, record);
    return writer.Take();
}

template <class T>
bool FromJson(std::string_view text, T& record) {
    const JsonText json(text);
    T read = record;
    if (json.Root().IsMissing() || !ReadJson(json.Root(), read)) return false;
    record = std::move(read);
    return true;
}

}
