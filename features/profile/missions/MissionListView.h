#pragma once

#include "features/profile/missions/MissionRows.h"
#include "foundation/collections/OrderedMap.h"
#include "world/mediators/quests/MissionViewMediator.h"

namespace Tovanel::UI {

enum class MissionViewState { Group, Item };

// The page of one kind of missions: it lists the kind's groups, or the missions of one of them.
class MissionListView final : public Component {
  public:
    // It is seen without its first list.
    Delegate<void()> OnSeenUnfilled;
    // Handed to each new row.
    decltype(MissionListGroupView::OnClickEntry) OnClickEntry;
    decltype(MissionListItemView::OnClickReceiveRewardButton) OnClickReceiveRewardButton;
    decltype(MissionListItemView::OnClickRewardCard) OnClickRewardCard;

    // The group that it lists, or has last listed; no id before the first, and no rate before there is one.
    struct Heading {
        std::optional<int32_t> MasterMissionGroupId;
        std::string GroupName;
        std::optional<float> AcheivementRate;
        bool CanRewardRecieve = false;
    } Shown;

    Types::MissionKind Kind() const { return _kind; }
    const std::string& Title() const { return _title; }
    bool IsFilled() const { return _isFilled; }
    MissionViewState ViewState() const { return _viewState; }
    void SetState(MissionViewState state);

    void RefreshGroups(const World::MissionGroupRecordList& records);
    void RefreshItems(const World::MissionRecordList& records, bool isReceiveBlocked);
    // These leave the others as they are.
    void AddGroups(const World::MissionGroupRecordList& records);
    void AddItems(const World::MissionRecordList& records, bool isReceiveBlocked);
    // Makes no row.
    void UpdateItem(World::IMissionRecord& record, bool isReceiveBlocked);
    void ApplyReceiveBlock(bool isReceiveBlocked);
    // The missions that it lists count as seen from now on.
    void ClearItemNewMark();

    // For receiving everything at once: whether that is offered, would bring anything, and from which groups.
    bool IsRewardable() const { return _viewState == MissionViewState::Item || !_groups.empty(); }
    bool GetCanRewardRecive() const;
    std::vector<int32_t> GetCurrentMasterMissionGroupIds() const;

    void OnEnabled() override {
        if (!_isFilled) OnSeenUnfilled();
    }

    FIELDS(_kind, _title, AS(_groupViewTemplate, "groupTemplate"), AS(_itemViewTemplate, "itemTemplate"),
           _groupList, _itemList, _groupParent, _itemParent, AS(_emptyText, "empty"));

  private:
    void ApplyEmptyText();

    Types::MissionKind _kind{};
    std::string _title;
    Asset<MissionListGroupView> _groupViewTemplate;
    Asset<MissionListItemView> _itemViewTemplate;
    Ref<SceneObject> _groupList, _itemList, _groupParent, _itemParent, _emptyText;

    MissionViewState _viewState = MissionViewState::Group;
    Foundation::OrderedMap<int32_t, Ref<MissionListGroupView>> _groups;
    Foundation::OrderedMap<int64_t, Ref<MissionListItemView>> _items;
    // Before that it is not known that there are none.
    bool _isFilled = false;
};

}
