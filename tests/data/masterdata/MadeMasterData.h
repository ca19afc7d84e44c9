/*
 * Builds a full set of master tables with predictable contents for tests that write and read them.
 * Fill chooses a branch by the type of the value, and for types with fields it hands this object
 * to EachField, which comes back through operator() with each field. A running count supplies the
 * values, so the same arguments give the same data.
 */
#pragma once

#include "data/masterdata/AllTables.h"
#include "platform/scene/Authored.h"

namespace Data {

// Puts something different into every field, and a number of rows into every table.
class MadeMasterData {
  public:
    // Some tables have texts for keys, and complain of a second empty one.
    enum class Texts { SomeEmpty, NoneEmpty };
    explicit MadeMasterData(int rows, Texts texts = Texts::SomeEmpty) : _rows(rows), _texts(texts) {
        Fill(*Master);
    }

    const std::shared_ptr<MasterDataTable> Master = std::make_shared<MasterDataTable>();

    template <class T>
    void operator()(const char*, T& field) {
        Fill(field);
    }

  private:
    template <class T>
    void Fill(Table<T>& table) {
        Fill(*table);
    }
    template <class T>
    void Fill(T& value) {
        namespace Kind = Platform::Details;
        ++_count;
        if constexpr (std::is_same_v<T, bool>) {
            value = _count % 2;
        } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
            // Each fifth count turns negative, so 4 stays 4 and 5 becomes -5. An enum may thus get
            // a number that has no name.
            value = T(_count % 5 ? _count : -_count);
        } else if constexpr (std::is_same_v<T, std::string>) {
            value = _count % 3 || _texts == Texts::NoneEmpty ? "冒険の書 " + std::to_string(_count) : "";
        } else if constexpr (Kind::IsAuthoredList<T>::value) {
            // Lists within rows are short.
            const int rows = std::exchange(_rows, 2);
            // The first list reached has the requested length. While its elements are filled _rows
            // is 2, and it is restored afterwards for the next table.
            value.resize(size_t(rows));
            for (auto& element : value) Fill(element);
            _rows = rows;
        } else if constexpr (Kind::IsAuthoredOptional<T>::value) {
            // Optionals are filled on odd counts and stay empty on even ones, so both states
            // occur.
            if (_count % 2) Fill(value.emplace());
        } else if constexpr (Platform::HasFields<T>) {
            EachField(value, *this);
        } else if constexpr (requires { value[0] = 1.0f; }) {
            for (int i = 0; i < int(sizeof(value) / sizeof(float)); ++i) value[i] = float(_count + i);
        }
        // This comes after the fields are filled and replaces the ID they were given, so that IDs
        // rise without repeating across tables.
        if constexpr (requires { value.ID; }) value.ID = ++_lastId;
    }

    int _rows;
    const Texts _texts;
    int32_t _count = 0, _lastId = 0;
};

}
