/*
 * Decides which page of the talk is shown and which room each private kind has open. Tabs, clicks
 * on rooms and notices of leaving all end in ChangeViewTo, which records the page and moves the
 * node graph: a content page first returns to the hub, and the hub goes on to the recorded page.
 * Begin sets up the first view, and only then are changes of access heard.
 */
#include "features/chat/talk_tab/TalkState.h"

#include "app/session/AccountAgent.h"
#include "data/events/Notices.h"
#include "features/profile/panel/GeneralInformationTabView.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"
#include "ui/cards/RecordExtensions.h"
#include "ui/framework/graph/SimplyToNextState.h"
#include "ui/framework/overlays/BriefBlock.h"
#include "ui/framework/windows/OpenWindow.h"

namespace Tovanel::UI {

using App::AccountAgent;
using World::TalkValue;
namespace EventBus = Foundation::EventBus;

namespace {

// Leads on to the page that the tab names.
class TalkHubState final : public UIBehaviour {
  public:
    // The page's value is the index, so _to must list the destinations in the order of PageType.
    void TransitionTo(TalkState::PageType page) { Transition(_to.at(size_t(page))); }

    void OnStart() override { _request.Start(*this, RequestTransition()); }
    void OnEnd() override { _request.Stop(); }
    FIELDS_AFTER(UIBehaviour, _to);

  private:
    Routine<> RequestTransition() {
        co_await NextFrame();
        // The page is read after the wait, so the latest choice counts. If TransitionTo was
        // already called within that frame, a second transition is not begun.
        if (!HasTransitionProcess()) TransitionTo(Need(FindUIBehaviour<TalkState>()).Page());
    }

    std::vector<UITransitionDestination> _to;
    RoutineSlot _request;
};
COMPONENT(TalkHubState);

}

COMPONENT(TalkState);

void TalkState::OnCreated() {
    _radioGroup->OnSelect +=
        WhileAlive(*this, [this](RadioButton&, int32_t index) { ChangeViewTo(ToPageType(TabType(index))); });
    // Hidden tabs are included, so they can explain themselves too if shown later.
    for (RadioButton* tab : _radioGroup->Object().GetAllBelow<RadioButton>(Inactive::Include))
        tab->OnDisableButtonClick += &GeneralInformationTabView::TellWhyOff;
}

void TalkState::OnStart() {
    Register(_groups, _parties);
    _groups.Hear(&World::GroupCacheMediator::NotifyGroupLeave,
                 [this](const Types::Group& group) { OnLeft(GroupExt::TalkValue(&group)); });
    _parties.Hear(&World::PartyCacheMediator::NotifyPartyLeave,
                  [this](const Types::PartyGroup& party) { OnLeft(PartyGroupExt::TalkValue(&party)); });
    Start(Begin());
}

void TalkState::OnEnd() {
    StopRoutines();
    Unregister(_groups, _parties);
}

Routine<> TalkState::Begin() {
    co_await EndOfFrame();
    if (AccountAgent::Get().IsTutorialCompleted()) {
        // Once it has the answer, the cache tells at once where the party's tab leads. The tabs don't wait
        // for it.
        co_await Until([] { return AccountAgent::HasCharacterInfo(); });
        _parties->RequestPartyMyAffiliation({}, {});
    }
    Need(FindUIBehaviour<SimplyToNextState>()).RequestTransition();
    // The area's tab comes first because UpdateTabState never turns it off.
    ChangeView(TabType::Area);

    using namespace Events;
    EventBus::Subscribe<ReleaseSealedContentEvent>(
        Bind<&TalkState::OnAvailabilityEvent<ReleaseSealedContentEvent>>(this));
    EventBus::Subscribe<ContentAccessStatusUpdatedEvent>(
        Bind<&TalkState::OnAvailabilityEvent<ContentAccessStatusUpdatedEvent>>(this));
    EventBus::Subscribe<TutorialCompleteEvent>(
        Bind<&TalkState::OnAvailabilityEvent<TutorialCompleteEvent>>(this));
    // Called once by hand, because what changed before the subscriptions was not heard.
    UpdateTabState();
}

template <class Event>
bool TalkState::OnAvailabilityEvent(Event&) {
    if (IsEnable()) UpdateTabState();
    return IsEnable();
}

// In the tutorial, and while the panel's contents are stopped, there is only the area's talk.
void TalkState::UpdateTabState() {
    const bool available = AccountAgent::Get().IsTutorialCompleted() &&
                           !AccountAgent::IsContentStop(App::ContentType::GeneralInformation);
    for (const TabType tab : {TabType::Party, TabType::Group, TabType::Direct, TabType::World})
        _radioGroup->RadioButtons().at(size_t(tab))->SetInteractable(available);
    // Moves the player off a tab that has just been turned off.
    if (!available && GetVisibleTabTypeFlags().Selected != TabType::Area) ChangeView(TabType::Area);
}

TalkState::VisibleTabs TalkState::GetVisibleTabTypeFlags() const {
    // One bit per tab, all set: five tabs give (1 << 5) - 1 = 31.
    return {(1u << Count<TabType>()) - 1, TabType(_radioGroup->SelectedIndex())};
}

void TalkState::ChangeView(TabType tab) {
    // The input bar's selector must not lead where the tab itself does not.
    if (!_radioGroup->RadioButtons().at(size_t(tab))->Interactable()) return;
    _radioGroup->Select(int32_t(tab));
    // Called even if the tab was already selected, so that choosing it again still leads to its
    // page.
    ChangeViewTo(ToPageType(tab));
}

TalkState::PageType TalkState::ToPageType(TabType tab) {
    // A search begun for an earlier choice must not move the player after another tab was chosen.
    _partySearch.Stop();
    if (tab == TabType::World) return PageType::WorldChat;
    if (tab == TabType::Area) return PageType::AreaChat;
    // Relies on _private having the order of the tabs from Party on: Party is 0, the next one 1.
    PrivatePage& page = _private[int(tab) - int(TabType::Party)];
    if (tab == TabType::Party) {
        // The party is looked up anew each time, as it may have changed since. If the cache can
        // answer at once, FindParty has set Current again before the return below reads it, and
        // the party's talk opens without a detour over the list.
        page.Current.reset();
        _partySearch.Start(*this, FindParty(page));
    }
    return page.Current ? page.Page : page.List;
}

// Inside the call, but for a party that the cache could not have yet: then the offers stand until it comes.
Routine<> TalkState::FindParty(PrivatePage& page) {
    auto asked = Ask(_parties->RequestPartyMyAffiliation);
    const bool isKnown = asked.Ready();
    co_await BusyWhileSeen(_radioGroup->Object(), Until([&] { return asked.Ready(); }));
    const auto party = co_await std::move(asked);
    if (!party) co_return Events::NotifyNotLoaded();
    if (!*party) co_return;
    page.Current = PartyGroupExt::TalkValue(&**party);
    // If the answer came late, the player is moved on only while still on the list. An answer that
    // was ready needs no move, since ToPageType returns the right page itself.
    if (!isKnown && _page == page.List) ChangeViewTo(page.Page);
}

void TalkState::ChangeViewTo(PageType page) {
    _page = page;
    _flagChangeView = true;
    for (TalkContentState* content : Pages()) content->Show(content->Page() == page);
    // Only the hub has ways to all pages, so a content page goes there first, and the hub reads
    // _page when it starts. If the hub is already the current node, it is sent on directly.
    if (auto* const content = GetCurrentNodeUIBehaviour<TalkContentState>())
        return content->TransitionToHub();
    if (auto* const hub = GetCurrentNodeUIBehaviour<TalkHubState>()) hub->TransitionTo(page);
}

void TalkState::ChangeViewTo(std::optional<TalkValue> next) {
    PrivatePage* const shown = Private(_page);
    // Leaving a room, or changing from room A to room B, clears what the page holds of A. Opening
    // the room already shown keeps it.
    if (shown && (!next || next != shown->Current)) {
        for (TalkContentState* content : Pages())
            if (content->Page() == _page) content->Cleanup();
    }
    for (PrivatePage& page : _private) {
        if (!next || next->Type != page.Type) continue;
        // Set before the page is shown, because the stream reads its room from here when it
        // starts.
        page.Current = next;
        return ChangeViewTo(page.Page);
    }
    // Private finds rooms but not lists, so going back from a list or a public page leads to the
    // area's talk, and going back from a room leads to its list.
    if (!shown) return ChangeView(TabType::Area);
    shown->Current.reset();
    ChangeViewTo(shown->List);
}

void TalkState::OnLeft(TalkValue room) {
    // Only the room in view matters here. On other pages CurrentTalkOf gives nothing, which equals
    // no room.
    if (CurrentTalkOf(_page) == room) ChangeViewTo(std::nullopt);
}

std::optional<TalkValue> TalkState::CurrentTalkOf(PageType page) const {
    const PrivatePage* const found = FirstWith(_private, &PrivatePage::Page, page);
    return found ? found->Current : std::nullopt;
}

TalkState::PrivatePage* TalkState::Private(PageType page) {
    return FirstWith(_private, &PrivatePage::Page, page);
}

std::vector<TalkContentState*> TalkState::Pages() const { return Object().GetAll<TalkContentState>(); }

void TalkContentState::OnCreated() {
    // The key is copied into the handler, which outlives the loop variable.
    for (const WindowButton& it : _windowButtons) Wire(it.button, [key = it.key] { ShowWindow(key); });
}

}
