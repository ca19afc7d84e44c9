#pragma once

#include "features/profile/missions/MissionListView.h"
#include "ui/widgets/RadioGroup.h"

namespace Tovanel::UI {

// Above the missions: the kinds with their marks, what is listed, the way back and receiving all at once.
class MissionHeaderView final : public Component {
  public:
    // In the order of MissionKind.
    Ref<RadioGroup> tabGroup;
    Ref<UIButton> badgeReceiveButton, groupListButton;

    void VisibleTabBadge(Types::MissionKind kind, bool visible);
    void UpdateMenuInfo(const MissionListView& page, bool isReceiveBlocked);

    FIELDS(tabGroup, badgeReceiveButton, groupListButton, _menuRoot, _groupNameText, _achievementRateText,
           _tabBadges);

  private:
    Ref<SceneObject> _menuRoot;
    Ref<TextElement> _groupNameText, _achievementRateText;
    std::vector<Ref<SceneObject>> _tabBadges;
};

}
