/*
 * Draws the header from the page given to it: a page that lists missions shows the name and rate
 * of their group, one that lists groups shows its own title and no rate.
 */
#include "features/profile/missions/MissionHeaderView.h"

#include "platform/scene/ComponentFields.h"
#include "ui/cards/UiCommonText.h"

namespace Tovanel::UI {

COMPONENT(MissionHeaderView);

void MissionHeaderView::VisibleTabBadge(Types::MissionKind kind, bool visible) {
    _tabBadges.at(size_t(kind))->SetActive(visible);
}

void MissionHeaderView::UpdateMenuInfo(const MissionListView& page, bool isReceiveBlocked) {
    const bool listsMissions = page.ViewState() == MissionViewState::Item;
    _menuRoot->SetActive(page.IsRewardable());
    _groupNameText->SetText(listsMissions ? page.Shown.GroupName : page.Title());
    const std::optional<float> rate = page.Shown.AcheivementRate;
    _achievementRateText->SetText(!listsMissions ? "" : rate ? AchievementRateText(*rate) : UnknownText());
    // Offered only among missions whose group is known.
    groupListButton->Object().SetActive(listsMissions && page.Shown.MasterMissionGroupId);
    badgeReceiveButton->SetInteractable(page.GetCanRewardRecive() && !isReceiveBlocked);
}

}
