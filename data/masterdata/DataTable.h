#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "platform/core/Fields.h"
#include "platform/core/FirstWith.h"

namespace Data {

using Platform::FirstWith;

// Where the rows of a list stand, by their ID. -1 is no ID, whatever the rows say.
class DataCache {
  public:
    // Of two rows with one ID the log tells, and the later one is found.
    template <class Row>
    void Fill(const std::vector<Row>& rows) {
        Clear(rows.size());
        for (size_t i = rows.size(); i-- > 0;) Add(rows[i].ID, int32_t(i), typeid(Row));
    }

    // Among the rows that it was filled with.
    template <class Row>
    const Row* Find(const std::vector<Row>& rows, int32_t id) const {
        const int32_t at = Find(id);
        return at < 0 ? nullptr : &rows[size_t(at)];
    }

  private:
    struct Slot {
        int32_t id = -1;
        int32_t at = -1;
    };

    void Clear(size_t count);
    void Add(int32_t id, int32_t at, const std::type_info& row);
    size_t FirstSlot(int32_t id) const { return uint32_t(id) * 0x9E3779B9u >> _shift; }
    int32_t Find(int32_t id) const {
        size_t slot = FirstSlot(id);
        while (_slots[slot].id != id && _slots[slot].id != -1) slot = (slot + 1) & (_slots.size() - 1);
        return _slots[slot].at;
    }

    std::vector<Slot> _slots{2};
    int _shift = 31;
};

// Finds rows by a key that many may share, in their order.
template <class Key>
class KeyIndex {
  public:
    struct Entry {
        Key key;
        int32_t at;
    };

    bool IsMade() const { return _isMade; }
    void Make(std::vector<Entry> entries);
    std::span<const Entry> Find(Key key) const;
    void LogDuplicates(const std::type_info& row) const;

  private:
    std::vector<Entry> _entries;
    bool _isMade = false;
};
extern template class KeyIndex<int64_t>;
extern template class KeyIndex<std::string_view>;

// Rows that were found: for (const Quest& quest : found).
template <class Row, class Entry>
class FoundRows {
  public:
    FoundRows(const std::vector<Row>& rows, std::span<const Entry> found)
        : _rows(rows.data()), _found(found) {}

    bool empty() const { return _found.empty(); }
    size_t size() const { return _found.size(); }
    const Row& operator[](size_t i) const { return _rows[_found[i].at]; }

    struct Iterator {
        const Row* rows;
        const Entry* found;
        const Row& operator*() const { return rows[found->at]; }
        Iterator& operator++() {
            ++found;
            return *this;
        }
        bool operator==(const Iterator& other) const { return found == other.found; }
    };
    Iterator begin() const { return {_rows, _found.data()}; }
    Iterator end() const { return {_rows, _found.data() + _found.size()}; }

  private:
    const Row* _rows;
    std::span<const Entry> _found;
};

// Finds rows by another field than the ID. It looks at them on the first question; main thread only.
template <class Row, class Field>
class RowsBy {
  public:
    using Key = std::conditional_t<std::is_same_v<Field, std::string>, std::string_view, int64_t>;
    using Found = FoundRows<Row, typename KeyIndex<Key>::Entry>;

    explicit RowsBy(Field Row::* field) : _field(field) {}

    // In stored order.
    template <class Asked>
    Found All(const std::vector<Row>& rows, const Asked& asked) const {
        return Found(rows, Index(rows).Find(Key(asked)));
    }
    template <class Asked>
    const Row* First(const std::vector<Row>& rows, const Asked& asked) const {
        const Found all = All(rows, asked);
        return all.empty() ? nullptr : &all[0];
    }
    // For fields that name a row.
    void LogDuplicates(const std::vector<Row>& rows) const { Index(rows).LogDuplicates(typeid(Row)); }

  private:
    const KeyIndex<Key>& Index(const std::vector<Row>& rows) const {
        if (_index.IsMade()) return _index;
        std::vector<typename KeyIndex<Key>::Entry> entries;
        entries.reserve(rows.size());
        for (const Row& row : rows) entries.push_back({Key(row.*_field), int32_t(entries.size())});
        _index.Make(std::move(entries));
        return _index;
    }

    Field Row::* _field;
    mutable KeyIndex<Key> _index;
};

// The base of the tables: struct QuestTable : DataTable<QuestTable> holds its rows in `items`, in the order
// in which they were written. Nothing changes them while the game runs.
template <class Table>
class DataTable {
  public:
    DataTable() = default;
    DataTable(const DataTable&) = delete;

    // None for -1 and for what is not there.
    auto Find(int32_t id) const { return _cache.Find(Rows(), id); }
    auto Find(int32_t id, int32_t fallbackID) const {
        const auto* row = Find(id);
        return row ? row : Find(fallbackID);
    }
    // What stands in for a missing row is one with nothing set.
    const auto& FindOrDefault(int32_t id) const {
        using Row = std::remove_cvref_t<decltype(Rows().front())>;
        static const Row none{};
        const Row* const row = Find(id);
        return row ? *row : none;
    }
    bool Contains(int32_t id) const { return Find(id) != nullptr; }

    // After the rows have been set.
    void OnLoaded() { _cache.Fill(Rows()); }

  private:
    const auto& Rows() const { return static_cast<const Table&>(*this).items; }

    DataCache _cache;
};

}
