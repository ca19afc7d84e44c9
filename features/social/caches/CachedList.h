#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "foundation/Chronicle.h"
#include "network/records/Groups.h"
#include "world/mediators/Mediator.h"

namespace World {

inline int64_t IdOf(const Types::Group& group) { return group.Id; }
inline int64_t IdOf(const Types::PartyGroup& party) { return party.Id; }
inline int64_t IdOf(const Types::PartyGroupInvitation& invitation) { return invitation.PartyGroup.Id; }

// What the servers have said, by id and in their order. Until it is filled it holds nothing: "never asked" is
// not "there are none". What comes while it is asked for is there once the answer is.
template <class Record>
class CachedList {
  public:
    bool IsLoaded() const { return _records.has_value(); }
    std::vector<Record> All() const { return _records.value_or(std::vector<Record>()); }
    bool Contains(int64_t id) const { return IndexOf(id).has_value(); }
    std::optional<Record> Find(int64_t id) const {
        const auto index = IndexOf(id);
        return index ? std::optional((*_records)[*index]) : std::nullopt;
    }

    // To be taken as the question goes out, and given with its answer.
    Foundation::Chronicle::Question Ask() { return _news.Ask(); }
    // Gives what it held.
    std::vector<Record> Fill(const Foundation::Chronicle::Question& asked,
                             const std::vector<Record>& records) {
        std::vector<Record> former = All();
        _news.Answer(asked, [=, this] { _records = records; });
        return former;
    }

    // In the place of the one with its id, if there is one; the first as the answer to a question for it.
    void Refresh(const Foundation::Chronicle::Question& asked, const Record& record) {
        _news.Answer(asked, [=, this] { Put(record); });
    }
    void Refresh(const Record& record) {
        _news.Tell([=, this] { Put(record); });
    }
    void Add(const Record& record) {
        _news.Tell([=, this] {
            if (_records && !Put(record)) _records->push_back(record);
        });
    }
    std::optional<Record> Sub(int64_t id) {
        const auto removed = Find(id);
        _news.Tell([=, this] {
            if (const auto index = IndexOf(id)) _records->erase(_records->begin() + *index);
        });
        return removed;
    }

  private:
    bool Put(const Record& record) {
        const auto index = IndexOf(IdOf(record));
        if (index) (*_records)[*index] = record;
        return index.has_value();
    }
    std::optional<size_t> IndexOf(int64_t id) const {
        for (size_t i = 0; _records && i < _records->size(); ++i)
            if (IdOf((*_records)[i]) == id) return i;
        return {};
    }

    std::optional<std::vector<Record>> _records;
    Foundation::Chronicle _news;
};

// For the load that an operation needs first: its asker hears that it failed, under no code of the servers'.
template <class Code>
FailedResponse AsUnprepared(Delegate<void(Code)> failed) {
    return [failed](int64_t) { failed(Code(INT32_MIN)); };
}

}
