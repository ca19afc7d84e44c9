/*
 * Matches rows to the records that come in, in one map for groups and one for missions, both by
 * id. A refresh drops the rows whose record is gone and then does the same as an addition: it
 * makes missing rows, updates those given and sorts them all. The view state decides which list is
 * visible and which one the questions about receiving everything look at.
 */
#include "features/profile/missions/MissionListView.h"

#include "data/savedata/MissionSaveData.h"
#include "data/savedata/SaveDataManager.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"

namespace Tovanel::UI {

using Foundation::OrderedMap;
using World::MissionGroupRecord, World::MissionRecord;

COMPONENT(MissionListView);

namespace {

Data::MissionSaveData& Seen() { return Need(Data::SaveDataManager::Get().TryGet<Data::MissionSaveData>()); }

template <class Key, class Row, class Records>
void DropRowsBut(OrderedMap<Key, Ref<Row>>& rows, const Records& records, auto keyOf) {
    // Goes through a copy, because rows are removed from the map itself on the way.
    for (const auto& [key, row] : OrderedMap(rows)) {
        if (std::ranges::count(records, key, keyOf)) continue;
        row->Object().SetActive(false);
        Destroy(&row->Object());
        rows.Remove(key);
    }
}

template <class Key, class Row>
void Sort(const OrderedMap<Key, Ref<Row>>& rows, auto rankOf) {
    std::vector<Row*> sorted;
    for (const auto& [key, row] : rows) sorted.push_back(row.Get());
    std::ranges::stable_sort(sorted, {}, rankOf);
    // Moving each row to the end in turn leaves them in sorted order. The map keeps its own order,
    // which also decides between equal ranks.
    for (Row* row : sorted) row->Object().MoveToLast();
}

}

void MissionListView::SetState(MissionViewState state) {
    _viewState = state;
    _groupList->SetActive(state == MissionViewState::Group);
    _itemList->SetActive(state == MissionViewState::Item);
    ApplyEmptyText();
}

void MissionListView::ApplyEmptyText() {
    const bool isEmpty = _viewState == MissionViewState::Item ? _items.empty() : _groups.empty();
    // Before the first refresh no rows only means that nothing has come yet.
    _emptyText->SetActive(_isFilled && isEmpty);
}

void MissionListView::RefreshGroups(const World::MissionGroupRecordList& records) {
    // Set first, because AddGroups ends by deciding on the empty text.
    _isFilled = true;
    DropRowsBut(_groups, records, &MissionGroupRecord::MasterMissionGroupId);
    AddGroups(records);
}

void MissionListView::AddGroups(const World::MissionGroupRecordList& records) {
    for (const auto& record : records) {
        Ref<MissionListGroupView>& row = _groups[record->MasterMissionGroupId];
        // Asking the map for an unknown id adds an empty entry, which marks a row still to be
        // made. The handler is copied only here, so it must be set before the first records come.
        if (!row) {
            row = Instantiate(_groupViewTemplate, _groupParent.Get());
            row->OnClickEntry = OnClickEntry;
        }
        row->SetInfo(*record);
    }
    // False sorts before true, so achieved groups go last. If group 3 is achieved and 5 and 7 are
    // not, the order is 5, 7, 3.
    Sort(_groups, [](const MissionListGroupView* row) {
        return std::pair(row->IsAchieved(), row->MasterMissionGroupId());
    });
    ApplyEmptyText();
}

void MissionListView::RefreshItems(const World::MissionRecordList& records, bool isReceiveBlocked) {
    _isFilled = true;
    DropRowsBut(_items, records, &MissionRecord::Id);
    AddItems(records, isReceiveBlocked);
}

void MissionListView::AddItems(const World::MissionRecordList& records, bool isReceiveBlocked) {
    for (const auto& record : records) {
        Ref<MissionListItemView>& row = _items[record->Id];
        if (!row) {
            row = Instantiate(_itemViewTemplate, _itemParent.Get());
            row->OnClickReceiveRewardButton = OnClickReceiveRewardButton;
            row->OnClickRewardCard = OnClickRewardCard;
        }
        row->SetNewMarkVisible(Seen().CheckNewIconDisplay(record->MissionKind, record->MasterMissionId));
        row->SetInfo(*record, isReceiveBlocked);
    }
    Sort(_items, [](const MissionListItemView* row) { return row->Record().MasterMissionId; });
    ApplyEmptyText();
}

void MissionListView::UpdateItem(World::IMissionRecord& record, bool isReceiveBlocked) {
    if (const auto* const row = _items.Find(record.Id)) (*row)->SetInfo(record, isReceiveBlocked);
}

void MissionListView::ApplyReceiveBlock(bool isReceiveBlocked) {
    for (const auto& [id, row] : _items) row->ApplyReceiveBlock(isReceiveBlocked);
}

// Each mission is noted as seen by its own kind, and the data is saved once after the loop.
void MissionListView::ClearItemNewMark() {
    for (const auto& [id, row] : _items) {
        Seen().SetNewIconDisplay(row->Record().MissionKind, row->Record().MasterMissionId);
        row->SetNewMarkVisible(false);
    }
    Seen().Save(_kind);
}

bool MissionListView::GetCanRewardRecive() const {
    if (_viewState == MissionViewState::Item) return Shown.CanRewardRecieve;
    // One group must meet both conditions: a waiting reward in a group that is not acceptable does
    // not count.
    return std::ranges::any_of(_groups, [](const auto& entry) {
        return entry.second->CanReceiveReward() && entry.second->IsAcceptable();
    });
}

std::vector<int32_t> MissionListView::GetCurrentMasterMissionGroupIds() const {
    // Needs the id in Shown to be set before missions are listed, since value() throws without
    // one.
    if (_viewState == MissionViewState::Item) return {Shown.MasterMissionGroupId.value()};
    std::vector<int32_t> ids;
    // Takes acceptable groups whether or not a reward is waiting in them.
    for (const auto& [id, row] : _groups)
        if (row->IsAcceptable()) ids.push_back(id);
    return ids;
}

}
