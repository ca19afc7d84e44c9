#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>

#include "platform/core/Enum.h"
#include "ui/cards/sorting/SortFilterTable.h"

// A list screen makes its setting once, and whenever its data or the choices change:
//
//     auto shown = _all;
//     _setting->Filter.Process(shown, _filterFuncs);
//     _setting->Sort2.Process(shown, _sortFuncs);
//     _bar->Apply(_setting);
namespace Tovanel::UI {

// By the ids of the table: of the element; of its group; of the sort item. A comparer gives a sign.
template <class T>
using FilterElementFuncs = std::map<int32_t, std::function<bool(const T&)>>;
template <class T>
using FilterItemFuncs = std::map<int32_t, FilterElementFuncs<T>>;
template <class T>
using SortItemFuncs = std::map<int32_t, std::function<int(const T&, const T&)>>;

// -1, 0 or 1.
template <class V>
int Compare(const V& a, const V& b) {
    return a < b ? -1 : b < a;
}

// Which elements of a group the player has switched off.
struct FilterValue {
    struct Item {
        int32_t id = 0;
        bool disable = false;
        FIELDS(id, disable);
    };

    int32_t id = 0;
    std::vector<Item> Items;
    FIELDS(id, Items);
};

class FilterSetting {
  public:
    // Side by side, down to their elements.
    const std::vector<FilterGroup>& Groups() const { return _groups; }
    const std::vector<FilterValue>& Values() const { return _values; }

    // Set keeps the choices that it has nothing to say about.
    void Set(std::vector<FilterGroup> groups);
    void Set(const std::vector<FilterValue>& values);

    // One that isn't there is off, and stays so.
    bool Enable(int32_t groupId, int32_t itemId) const;
    void Enable(int32_t groupId, int32_t itemId, bool enable);
    // Whether anything is switched off.
    bool IsActive() const;

    // Where a group has something switched off, only what one of its other elements accepts stays.
    template <class T>
    void Process(std::vector<T>& list, const FilterItemFuncs<T>& forItems) const;

  private:
    static void WarnOfGroup(int32_t groupId);
    static void WarnOfElement(int32_t groupId, int32_t itemId);

    std::vector<FilterGroup> _groups;
    std::vector<FilterValue> _values;
};

class SortSetting2 {
  public:
    const std::vector<SortItem>& Items() const { return _items; }
    const SortValue& Value() const { return _value; }
    // Null for an id that is none of them.
    const SortItem* Find(int32_t id) const;

    void Set(std::vector<SortItem> items) { _items = std::move(items); }
    // Takes no value but one of the items.
    void Set(SortValue value);
    std::vector<int32_t> Rules;

    template <class T>
    void Process(std::vector<T>& list, const SortItemFuncs<T>& forItems) const;

  private:
    // The chosen item, then those of the rules.
    std::vector<const SortItem*> Steps() const;
    static void WarnOfItem(int32_t id);

    std::vector<SortItem> _items;
    SortValue _value;
};

ENUM(EditType, (Sort, 0), (Filter, 1));

// The choices of one kind of list, which its screen shares with the bar and the editors.
struct SortFilterSetting {
    std::string Name;
    FilterSetting Filter;
    SortSetting2 Sort2;
    // The editor that the window is to open, and whether that has changed anything.
    UI::EditType EditType{};
    bool dirty = false;
};

namespace SortFilter {

// From the table and what the player chose last.
std::shared_ptr<SortFilterSetting> Create(const std::string& name);
void Save(const SortFilterSetting& setting);

// Empty for a kind that has none.
const std::vector<FilterGroup>& FilterGroups(const std::string& name);
const UI::SortGroup& SortGroup(const std::string& name);
std::shared_ptr<SpriteSheet> SpriteAsset(const std::string& name);

// What players read for a name of the table.
std::string DisplayText(const std::string& name);

}

// Binds a switch on the screen to one element.
struct FilterShortcut {
    std::shared_ptr<SortFilterSetting> Setting;
    int32_t Group = 0, Item = 0;

    bool Enable() const { return Setting->Filter.Enable(Group, Item); }
    // True, and saved, if that is a change.
    bool Apply(bool isOn) const;
};

namespace FilterItemFuncCreate {

// The elements of a kind's group; empty, and one with the id -1, where it is missing.
const std::vector<FilterGroup::Item>& Elements(const std::string& keyFilterGroups, int32_t idFilterGroup);
FilterGroup::Item GetFilterGroupItem(const std::string& keyFilterGroups, int32_t idFilterGroup,
                                     int32_t idItem);
std::vector<int32_t> JobIds();

// For each element: accepts(item, its Value).
template <class T, class Accepts>
FilterElementFuncs<T> ByFilterGroup(const std::string& keyFilterGroups, int32_t idFilterGroup,
                                    Accepts accepts) {
    FilterElementFuncs<T> funcs;
    for (const FilterGroup::Item& element : Elements(keyFilterGroups, idFilterGroup))
        funcs[element.id] = [accepts, value = element.Value](const T& item) { return accepts(item, value); };
    return funcs;
}

// For each job, under its id: accepts(item, that id).
template <class T, class Accepts>
FilterElementFuncs<T> Job(Accepts accepts) {
    FilterElementFuncs<T> funcs;
    for (const int32_t id : JobIds()) funcs[id] = [accepts, id](const T& item) { return accepts(item, id); };
    return funcs;
}

}

template <class T>
void FilterSetting::Process(std::vector<T>& list, const FilterItemFuncs<T>& forItems) const {
    for (const FilterValue& group : _values) {
        const auto forElements = forItems.find(group.id);
        if (forElements == forItems.end()) {
            WarnOfGroup(group.id);
            continue;
        }
        std::vector<const std::function<bool(const T&)>*> wanted;
        bool isAnyOff = false;
        for (const FilterValue::Item& element : group.Items) {
            const auto accepts = forElements->second.find(element.id);
            if (accepts == forElements->second.end()) {
                WarnOfElement(group.id, element.id);
            } else if (element.disable) {
                isAnyOff = true;
            } else {
                wanted.push_back(&accepts->second);
            }
        }
        if (!isAnyOff) continue;
        std::erase_if(list, [&](const T& item) {
            return std::none_of(wanted.begin(), wanted.end(),
                                [&](auto* accepts) { return (*accepts)(item); });
        });
    }
}

template <class T>
void SortSetting2::Process(std::vector<T>& list, const SortItemFuncs<T>& forItems) const {
    std::vector<std::pair<const std::function<int(const T&, const T&)>*, bool>> steps;
    for (const SortItem* item : Steps()) {
        const auto compare = forItems.find(item->id);
        if (compare == forItems.end()) {
            WarnOfItem(item->id);
        } else {
            steps.push_back({&compare->second, item->Flip});
        }
    }
    std::stable_sort(list.begin(), list.end(), [&](const T& a, const T& b) {
        for (const auto& [compare, flip] : steps)
            if (const int sign = (*compare)(a, b)) return (sign < 0) != flip;
        return false;
    });
    if (_value.Reverse) std::reverse(list.begin(), list.end());
}

}
