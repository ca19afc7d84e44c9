/*
 * Gives the tests of bags and currencies a world with chosen engines and small master tables, and
 * sets what the server will answer. Begin comes first in a test, after any rows of its own. Grants
 * and Refuses then replace a mediator's request with one that answers at once, and a later call
 * replaces an earlier one.
 */
#pragma once

#include "data/masterdata/AllTables.h"
#include "data/masterdata/MasterDataTable.h"
#include "tests/Fixtures.h"
#include "tests/world/TestWorld.h"

namespace World {

using Fixtures::AnswerTo;

// A world whose test answers for the servers, with master rows of its own: weapons 1 to 4 and job 1.
class Belongings : public WorldTest {
  protected:
    static constexpr int32_t NoSuchRow = 404;

    // Weapon rows are appended, but the job rows are replaced, so jobs set before this call are
    // lost. Rows changed afterwards need another OnLoaded.
    void Begin(const std::vector<Member>& engines) {
        MakeWorld(engines);
        for (const int32_t id : {1, 2, 3, 4}) masters->WeaponTable->items.push_back({.ID = id});
        masters->JobTable->items = {{.ID = 1}};
        masters->OnLoaded();
        Data::MasterDataTable::Set(masters);
    }

    // Id and master id differ on purpose: weapon 2 has Id 102, so mixing them up shows.
    static Types::Weapon WeaponOf(int64_t masterId, int64_t level = 1) {
        return {.Id = 100 + masterId, .MasterWeaponId = masterId, .Level = level};
    }

    static Types::ObtainedWeapon NewWeapon(int64_t masterId) { return {.AfterWeapon = WeaponOf(masterId)}; }
    static Types::ObtainedWeapon RisenWeapon(int64_t masterId, int64_t level) {
        return {.BeforeWeapon = WeaponOf(masterId), .AfterWeapon = WeaponOf(masterId, level)};
    }

    // 0 for an empty slot.
    static std::vector<int32_t> IdsOf(const auto& weapons) {
        std::vector<int32_t> ids;
        for (const auto& weapon : weapons) ids.push_back(weapon ? weapon->MasterWeaponId() : 0);
        return ids;
    }

    // The request succeeds at once with these values from now on. Counts the calls.
    template <class... P, class... Values>
    static std::shared_ptr<int> Grants(Request<void(P...)>& request, Values... values) {
        // Shared, because the lambda lives on in the request after this returns.
        const auto calls = std::make_shared<int>();
        request = [=](P... arguments) {
            ++*calls;
            // A request ends with its success and failure callbacks, so success is the last but
            // one: index 1 of the three parameters of RequestWeaponBag.
            std::get<sizeof...(P) - 2>(std::tie(arguments...))(values...);
        };
        return calls;
    }

    // Calls the last parameter, the failure callback. Code may also be a result enum.
    template <class... P, class Code = int64_t>
    static void Refuses(Request<void(P...)>& request, Code code = 1000) {
        request = [=](P... arguments) { std::get<sizeof...(P) - 1>(std::tie(arguments...))(code); };
    }

    bool Logged(std::string_view line) const { return log->Text().find(line) != std::string::npos; }

    const std::shared_ptr<Data::MasterDataTable> masters = std::make_shared<Data::MasterDataTable>();
};

}
