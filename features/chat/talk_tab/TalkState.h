#pragma once

#include <optional>

#include "data/events/GameEvents.h"
#include "ui/framework/UIBehaviour.h"
#include "ui/framework/windows/WindowKey.h"
#include "ui/widgets/RadioGroup.h"
#include "ui/widgets/helpers/Listeners.h"
#include "world/mediators/social/GroupCacheMediator.h"
#include "world/mediators/social/PartyCacheMediator.h"

namespace Tovanel::UI {

class TalkContentState;

// The talk tab of the information panel: its five channels, and which page and which private rooms are shown.
// Every change of page leads through the hub.
class TalkState final : public UIBehaviour {
  public:
    ENUM(TabType, (World, 0), (Area, 1), (Party, 2), (Group, 3), (Direct, 4));
    ENUM(PageType, (WorldChat, 0), (AreaChat, 1), (PartyOfferList, 2), (GroupList, 3), (DirectList, 4),
         (Party, 5), (Group, 6), (Direct, 7));

    struct VisibleTabs {
        uint32_t Flags;  // a bit for each TabType
        TabType Selected;
    };

    void ChangeView(TabType tab);
    void ChangeViewTo(PageType page);
    // Opens a private room; none is "back".
    void ChangeViewTo(std::optional<World::TalkValue> next);

    PageType Page() const { return _page; }
    // Nothing uses it yet.
    bool IsCurrentPage(PageType page) const { return page == _page; }
    // The room that the party's, the group's or the direct page shows.
    std::optional<World::TalkValue> CurrentTalkOf(PageType page) const;
    VisibleTabs GetVisibleTabTypeFlags() const;
    // Whether the page has changed since this was last asked.
    bool PopChangeViewFlag() { return std::exchange(_flagChangeView, false); }

    void OnCreated() override;
    void OnStart() override;
    void OnEnd() override;
    FIELDS_AFTER(UIBehaviour, AS(_radioGroup, "channels"));

  private:
    // A private page, the type of its rooms and the list that they are chosen from.
    struct PrivatePage {
        PageType Page;
        World::TalkType Type;
        PageType List;
        std::optional<World::TalkValue> Current{};
    };

    Routine<> Begin();
    PageType ToPageType(TabType tab);
    Routine<> FindParty(PrivatePage& page);
    PrivatePage* Private(PageType page);
    std::vector<TalkContentState*> Pages() const;
    void OnLeft(World::TalkValue room);
    void UpdateTabState();
    template <class Event>
    bool OnAvailabilityEvent(Event&);

    Ref<RadioGroup> _radioGroup;
    World::Receiver<World::GroupCacheMediator> _groups;
    World::Receiver<World::PartyCacheMediator> _parties;
    PageType _page = PageType::WorldChat;
    PrivatePage _private[3] = {{PageType::Party, World::TalkType::Party, PageType::PartyOfferList},
                               {PageType::Group, World::TalkType::Group, PageType::GroupList},
                               {PageType::Direct, World::TalkType::Direct, PageType::DirectList}};
    bool _flagChangeView = true;
    RoutineSlot _partySearch;
};

// A page of the talk tab. Its node is named after its page.
class TalkContentState : public UIBehaviour {
  public:
    // A button that only opens a window.
    struct WindowButton {
        Ref<UIButton> button;
        WindowKey key;
        FIELDS(button, key);
    };

    TalkState::PageType Page() const { return FromName<TalkState::PageType>(node).value(); }
    void TransitionToHub() { Transition(_toHub); }
    void Show(bool isShown) { _sheet->Object().SetActive(isShown); }
    // The player leaves the room that it shows.
    virtual void Cleanup() {}

    void OnCreated() override;
    FIELDS_AFTER(UIBehaviour, _toHub, _sheet, AS(_windowButtons, "windows"));

  protected:
    TalkState& Tab() const { return Need(FindUIBehaviour<TalkState>()); }
    // All that the page shows. It is also off while the panel shows another tab.
    EnableListener& Sheet() const { return *_sheet; }

  private:
    UITransitionDestination _toHub;
    Ref<EnableListener> _sheet;
    std::vector<WindowButton> _windowButtons;
};

}
