#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "network/records/Groups.h"
#include "world/mediators/Mediator.h"

namespace World {

inline int64_t IdOf(const Types::Group& group) { return group.Id; }
inline int64_t IdOf(const Types::PartyGroup& party) { return party.Id; }
inline int64_t IdOf(const Types::PartyGroupInvitation& invitation) { return invitation.PartyGroup.Id; }

// What the servers have said, by id and in their order. Until it is filled it holds and takes nothing: "never
// asked" is not "there are none".
template <class Record>
class CachedList {
  public:
    bool IsLoaded() const { return _records.has_value(); }
    std::vector<Record> All() const { return _records.value_or(std::vector<Record>()); }
    bool Contains(int64_t id) const { return IndexOf(id).has_value(); }

    // A first load that comes late must not undo what has happened since another one came.
    void Fill(const std::vector<Record>& records) {
        if (!_records) _records = records;
    }
    // Gives what it held.
    std::vector<Record> Replace(const std::vector<Record>& records) {
        return std::exchange(_records, records).value_or(std::vector<Record>());
    }

    // In the place of the one with its id, if there is one.
    bool Refresh(const Record& record) {
        const auto index = IndexOf(IdOf(record));
        if (index) (*_records)[*index] = record;
        return index.has_value();
    }
    void Add(const Record& record) {
        if (_records && !Refresh(record)) _records->push_back(record);
    }
    std::optional<Record> Sub(int64_t id) {
        const auto index = IndexOf(id);
        if (!index) return {};
        Record removed = std::move((*_records)[*index]);
        _records->erase(_records->begin() + *index);
        return removed;
    }

  private:
    std::optional<size_t> IndexOf(int64_t id) const {
        for (size_t i = 0; _records && i < _records->size(); ++i)
            if (IdOf((*_records)[i]) == id) return i;
        return {};
    }

    std::optional<std::vector<Record>> _records;
};

// For the load that an operation needs first: its asker hears that it failed, under no code of the servers'.
template <class Code>
FailedResponse AsUnprepared(Delegate<void(Code)> failed) {
    return [failed](int64_t) { failed(Code(INT32_MIN)); };
}

}
