#include "ui/cards/sorting/SortFilter.h"

#include "data/masterdata/Jobs.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/MasterIdUtility.h"
#include "data/savedata/SaveData.h"
#include "ui/widgets/UIPreloadResources.h"
#include "ui/widgets/UiText.h"

namespace Tovanel::UI {

DATA_ASSET(SortFilterTable);

namespace {

// As the choices of a filter are stored.
struct Sleeve {
    std::string Name;
    std::vector<FilterValue> Data;
    FIELDS(Name, Data);
};

const SortFilterTable& Table() { return *Need(UIPreloadResources::Get()).SortFilterTable; }

template <class T>
void Write(const std::string& key, T choices) {
    Data::StoredRecord<T> stored(key);
    *stored = std::move(choices);
    stored.Write();
}

}

void FilterSetting::Set(std::vector<FilterGroup> groups) {
    _groups = std::move(groups);
    const std::vector<FilterValue> before = std::exchange(_values, {});
    for (const FilterGroup& group : _groups) {
        _values.push_back({group.id, {}});
        for (const FilterGroup::Item& element : group.Elements) _values.back().Items.push_back({element.id});
    }
    Set(before);
}

void FilterSetting::Set(const std::vector<FilterValue>& values) {
    for (const FilterValue& group : values)
        for (const FilterValue::Item& element : group.Items) Enable(group.id, element.id, !element.disable);
}

bool FilterSetting::Enable(int32_t groupId, int32_t itemId) const {
    const FilterValue* const group = FirstWith(_values, &FilterValue::id, groupId);
    const FilterValue::Item* const element =
        group ? FirstWith(group->Items, &FilterValue::Item::id, itemId) : nullptr;
    return element && !element->disable;
}

void FilterSetting::Enable(int32_t groupId, int32_t itemId, bool enable) {
    FilterValue* const group = FirstWith(_values, &FilterValue::id, groupId);
    if (FilterValue::Item* element =
            group ? FirstWith(group->Items, &FilterValue::Item::id, itemId) : nullptr)
        element->disable = !enable;
}

bool FilterSetting::IsActive() const {
    return std::ranges::any_of(_values, [](const FilterValue& group) {
        return std::ranges::any_of(group.Items, &FilterValue::Item::disable);
    });
}

void FilterSetting::WarnOfGroup(int32_t groupId) {
    Log::Warning(Format("The item (group id:{0}) does not exist", groupId));
}

void FilterSetting::WarnOfElement(int32_t groupId, int32_t itemId) {
    Log::Warning(Format("The element (group id:{0}) (element id:{1}) does not exist", groupId, itemId));
}

const SortItem* SortSetting2::Find(int32_t id) const { return FirstWith(_items, &SortItem::id, id); }

void SortSetting2::Set(SortValue value) {
    if (Find(value.id)) _value = value;
}

std::vector<const SortItem*> SortSetting2::Steps() const {
    std::vector<const SortItem*> steps{Find(_value.id)};
    for (const int32_t id : Rules) steps.push_back(Find(id));
    std::erase(steps, nullptr);
    return steps;
}

void SortSetting2::WarnOfItem(int32_t id) { Log::Warning(Format("The item (id:{0}) does not exist", id)); }

std::shared_ptr<SortFilterSetting> SortFilter::Create(const std::string& name) {
    const auto setting = std::make_shared<SortFilterSetting>();
    setting->Name = name;
    setting->Filter.Set(FilterGroups(name));
    Data::StoredRecord<Sleeve> filter("Filter." + name);
    if (filter.Load()) setting->Filter.Set(filter->Data);

    const UI::SortGroup& group = SortGroup(name);
    setting->Sort2.Set(group.Items);
    setting->Sort2.Rules = group.Rule;
    // The default stays where the table no longer has what was saved.
    setting->Sort2.Set(group.Default);
    Data::StoredRecord<SortValue> sort("Sort2." + name);
    if (sort.Load()) setting->Sort2.Set(*sort);
    return setting;
}

void SortFilter::Save(const SortFilterSetting& setting) {
    Write("Filter." + setting.Name, Sleeve{"", setting.Filter.Values()});
    Write("Sort2." + setting.Name, setting.Sort2.Value());
    Preferences::Save();
}

const std::vector<FilterGroup>& SortFilter::FilterGroups(const std::string& name) {
    static const std::vector<FilterGroup> none;
    const auto* const found = FirstWith(Table().filterGroups, &UI::FilterGroups::Name, name);
    return found ? found->Data : none;
}

const SortGroup& SortFilter::SortGroup(const std::string& name) {
    static const UI::SortGroup none;
    const auto* const found = FirstWith(Table().sortGroup, &UI::SortGroup::Name, name);
    return found ? *found : none;
}

std::shared_ptr<SpriteSheet> SortFilter::SpriteAsset(const std::string& name) {
    for (const Asset<SpriteSheet>& sheet : Table().spriteAsset)
        if (sheet && sheet->Name == name) return sheet.Shared();
    return nullptr;
}

std::string SortFilter::DisplayText(const std::string& name) {
    const std::optional<int32_t> id = Data::MasterIdUtility::TryGetId(name);
    return id ? UiText::Reference(UiTextType::UiSortFilterText, *id).value_or(name) : name;
}

bool FilterShortcut::Apply(bool isOn) const {
    if (Enable() == isOn) return false;
    Setting->Filter.Enable(Group, Item, isOn);
    SortFilter::Save(*Setting);
    return true;
}

const std::vector<FilterGroup::Item>& FilterItemFuncCreate::Elements(const std::string& keyFilterGroups,
                                                                     int32_t idFilterGroup) {
    static const std::vector<FilterGroup::Item> none;
    const FilterGroup* const group =
        FirstWith(SortFilter::FilterGroups(keyFilterGroups), &FilterGroup::id, idFilterGroup);
    return group ? group->Elements : none;
}

FilterGroup::Item FilterItemFuncCreate::GetFilterGroupItem(const std::string& keyFilterGroups,
                                                           int32_t idFilterGroup, int32_t idItem) {
    const FilterGroup::Item* const element =
        FirstWith(Elements(keyFilterGroups, idFilterGroup), &FilterGroup::Item::id, idItem);
    return element ? *element : FilterGroup::Item();
}

std::vector<int32_t> FilterItemFuncCreate::JobIds() {
    std::vector<int32_t> ids;
    for (const auto& job : Data::Master().JobTable->items) ids.push_back(job.ID);
    return ids;
}

}
