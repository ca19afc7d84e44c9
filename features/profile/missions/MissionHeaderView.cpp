#include "features/profile/missions/MissionHeaderView.h"

#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

COMPONENT(MissionHeaderView);

void MissionHeaderView::VisibleTabBadge(Types::MissionKind kind, bool visible) {
    _tabBadges.at(size_t(kind))->SetActive(visible);
}

void MissionHeaderView::UpdateMenuInfo(const MissionListView& page, bool isReceiveBlocked) {
    const bool listsMissions = page.ViewState() == MissionViewState::Item;
    _menuRoot->SetActive(page.IsRewardable());
    _groupNameText->SetText(listsMissions ? page.Shown.GroupName : page.Title());
    _achievementRateText->SetText(listsMissions ? AchievementRateText(page.Shown.AcheivementRate) : "");
    groupListButton->Object().SetActive(listsMissions && page.Shown.MasterMissionGroupId);
    badgeReceiveButton->SetInteractable(page.GetCanRewardRecive() && !isReceiveBlocked);
}

}
