#pragma once

#include <functional>
#include <memory>

#include "network/records/Items.h"
#include "ui/cards/CardModels.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/sorting/SortFilter.h"

namespace Tovanel::UI {

template <class Model>
using Listed = std::vector<std::shared_ptr<Model>>;

// How one list of items is filtered and sorted, by the ids that the table of sorts and filters has under its
// name. A key is a member of the model, or a function of it.
template <class Model>
struct ListRules {
    using Entry = std::shared_ptr<Model>;
    static constexpr int32_t OwnedItem = 1, NotOwnedItem = 2;

    explicit ListRules(std::string settingName) : SettingName(std::move(settingName)) {}

    template <class Key>
    void Sort(int32_t id, Key key) {
        Sorts[id] = [key](const Entry& a, const Entry& b) {
            return Compare(std::invoke(key, *a), std::invoke(key, *b));
        };
    }

    // One sort for each of the six stats in the row that the key gives, ten ids apart.
    template <class Key>
    void SortByStats(int32_t firstId, Key key) {
        using Row = std::remove_cvref_t<decltype(*std::invoke(key, std::declval<Model&>()))>;
        for (int32_t id = firstId; const auto stat : {&Row::Hp, &Row::Attack, &Row::MagicAttack,
                                                      &Row::Critical, &Row::DamageLimit, &Row::HealLimit}) {
            Sort(id, [=](const Model& model) {
                const Row* const row = std::invoke(key, model);
                return row ? row->*stat : 0;
            });
            id += 10;
        }
    }

    // Each item of the group takes the entries whose key is its value.
    template <class Key, class Value = std::remove_cvref_t<std::invoke_result_t<Key, const Model&>>>
    void Filter(int32_t group, Key key, std::type_identity_t<std::map<int32_t, Value>> items) {
        for (const auto& [id, value] : items)
            Filters[group][id] = [=](const Entry& entry) { return std::invoke(key, *entry) == value; };
    }

    // The items are those of the table: accepts(model, the item's value).
    template <class Accepts>
    void FilterByTable(int32_t group, Accepts accepts) {
        Filters[group] = FilterItemFuncCreate::ByFilterGroup<Entry>(
            SettingName, group, [=](const Entry& entry, int32_t value) { return accepts(*entry, value); });
    }

    // The key gives the TargetJobs.
    template <class Key>
    void FilterByJob(int32_t group, Key key) {
        FilterByTable(group, [=](const Model& model, int32_t jobId) {
            const TargetJobs jobs = std::invoke(key, model);
            return MasterDataTableUtility::ContainsCollectionBonusTargetJob(
                jobs.CollectionBonusTargetJob, jobs.AdditionalParameterTargetJob, jobId);
        });
    }

    template <class Key>
    void FilterByOwnership(int32_t group, Key isOwned) {
        OwnershipGroup = group;
        Filter(group, isOwned, {{OwnedItem, true}, {NotOwnedItem, false}});
    }

    // What all lists have, under the same ids.
    void ByIdAndRarity() {
        using enum Types::Rarity;
        Filter(10, &Model::Rarity, {{1, Common}, {2, Silver}, {3, Gold}, {4, Platinum}, {5, Rainbow}});
        Sort(10, &Model::MasterId);
        Sort(20, &Model::Rarity);
    }

    Listed<Model> Apply(Listed<Model> entries, const SortFilterSetting& setting) const {
        setting.Filter.Process(entries, Filters);
        setting.Sort2.Process(entries, Sorts);
        return entries;
    }

    std::string SettingName;
    FilterItemFuncs<Entry> Filters;
    SortItemFuncs<Entry> Sorts;
    // None in a list of only what is owned.
    std::optional<int32_t> OwnershipGroup;
};

}
