/*
 * Keeps the strip of tabs, the graph of pages and the panel's height in step. A newly selected tab
 * reaches ChangeToState, which sends the graph from a page to the hub; the hub then reads the
 * current tab and goes on to its page, whose start makes it visible. _currentState is what both
 * sides compare with, so it must be set in the right order. Notices about the tutorial and stopped
 * contents turn some tabs off or on through UpdateTabState.
 */
#include "features/profile/panel/GeneralInformationTabView.h"

#include "app/session/AccountAgent.h"
#include "data/events/Notices.h"
#include "features/profile/panel/GeneralInformationAdjuster.h"
#include "foundation/EventBus.h"
#include "platform/core/Waits.h"

namespace Tovanel::UI {

using namespace Events;
using namespace Foundation;
using App::AccountAgent;
using TabView = GeneralInformationTabView;
using TabType = TabView::TabType;

namespace {

// The hub: it leads on to the page of the current tab.
class GeneralInfoJumpBehaviour final : public UIBehaviour {
  public:
    void OnStart() override { _jump.Start(*this, Jump()); }
    void OnEnd() override { _jump.Stop(); }

    void TransitionTo(TabType type) { Transition(_to.at(size_t(type))); }

    FIELDS_AFTER(UIBehaviour, _to);

  private:
    // The tab is read after the wait, so one chosen earlier in the same frame is the one that is
    // followed.
    Routine<> Jump() {
        co_await EndOfFrame();
        TransitionTo(Need(FindUIBehaviour<TabView>()).CurrentState());
    }

    // There must be an entry for each tab that can be reached, as a missing one makes at() throw.
    std::vector<UITransitionDestination> _to;  // by TabType
    RoutineSlot _jump;
};
COMPONENT(GeneralInfoJumpBehaviour);

// The node of one tab's page.
class GeneralInformationViewBehaviour final : public UIBehaviour {
  public:
    void OnStart() override { Need(FindUIBehaviour<TabView>()).Visible(_tabType); }

    void TransitionToHub() { Transition(_toHub); }

    FIELDS_AFTER(UIBehaviour, AS(_tabType, "tab"), _toHub);

  private:
    TabType _tabType{};
    UITransitionDestination _toHub;
};
COMPONENT(GeneralInformationViewBehaviour);

}

COMPONENT(GeneralInformationTabView);

bool TabView::IsEnableGeneralInformation() {
    return !AccountAgent::IsContentStop(ContentType::GeneralInformation);
}

void TabView::TellWhyOff() {
    constexpr int32_t afterTutorial = 140030001;
    if (AccountAgent::Get().IsTutorialCompleted()) return NotifyNotNow();
    SimpleNotificationEvent::Post(afterTutorial);
}

void TabView::OnCreated() {
    _tabGroup->NotifySelectedTabChanged += Bind<&TabView::OnSelectedTabChanged>(this);
    for (int32_t index = 0; index < _tabGroup->TabCount(); ++index) {
        _tabGroup->GetTab(index)->OnDisableTabClick += &TabView::TellWhyOff;
        // A tap on another tab goes through OpenForReading, which leaves a panel already taller
        // than its original height alone; just the tab that is on can push it back.
        _tabGroup->GetTab(index)->OnTabClicked += [](Tab& tab) {
            auto& adjuster = Need(GeneralInformationAdjuster::Get(false));
            if (tab.IsOn()) {
                adjuster.OpenOrPushBack();
            } else {
                adjuster.OpenForReading();
            }
        };
    }
}

void TabView::OnStart() {
    const bool hasCompletedTutorial = AccountAgent::Get().IsTutorialCompleted();
    // Set before the strip is initialized, so that a notice of this same selection would find
    // nothing to change in ChangeToState.
    _currentState = hasCompletedTutorial ? DefaultTabType_Game : DefaultTabType_Tutorial;
    _tabGroup->InitializeTabGroup(int32_t(_currentState));
    EventBus::Subscribe<ReleaseSealedContentEvent>(Bind<&TabView::OnReceiveReleaseSealedContentEvent>(this));
    EventBus::Subscribe<ContentAccessStatusUpdatedEvent>(
        Bind<&TabView::OnReceiveContentAccessStatusUpdatedEvent>(this));
    if (!hasCompletedTutorial) _tutorialWatch.Start(*this, FollowTutorial());
}

void TabView::OnEnd() {
    _tutorialWatch.Stop();
    EventBus::Unsubscribe<ReleaseSealedContentEvent>(
        Bind<&TabView::OnReceiveReleaseSealedContentEvent>(this));
    EventBus::Unsubscribe<ContentAccessStatusUpdatedEvent>(
        Bind<&TabView::OnReceiveContentAccessStatusUpdatedEvent>(this));
    EventBus::Unsubscribe<TutorialCompleteEvent>(Bind<&TabView::OnReceiveTutorialCompleteEvent>(this));
}

// Waits until the graph stands at a page or the hub, because from elsewhere ChangeToState records
// the new tab but can't lead to it.
Routine<> TabView::FollowTutorial() {
    co_await EndOfFrame();
    co_await Until([this] {
        return GetCurrentNodeUIBehaviour<GeneralInformationViewBehaviour>() ||
               GetCurrentNodeUIBehaviour<GeneralInfoJumpBehaviour>();
    });
    EventBus::Subscribe<TutorialCompleteEvent>(Bind<&TabView::OnReceiveTutorialCompleteEvent>(this));
    UpdateTabState();
}

bool TabView::OnReceiveContentAccessStatusUpdatedEvent(ContentAccessStatusUpdatedEvent&) {
    UpdateTabState();
    return true;
}

bool TabView::UpdateTabState() {
    const bool areOn = AccountAgent::Get().IsTutorialCompleted() && IsEnableGeneralInformation();
    // Acts on a change alone. The stored value starts as true, so a first call with the tabs on
    // does nothing, and one with them off turns them off. The result tells the present state, not
    // whether it changed.
    if (std::exchange(_previousEnableGeneralInformation, areOn) == areOn) return !areOn;
    // First, since a tab that is off can't be deselected.
    if (!areOn && std::ranges::count(_disableTabs, _currentState)) {
        // ChangeToState must come before SelectTab, which sets _currentState itself: in the
        // reverse order ChangeToState would see no change and the old page would stay. With the
        // default lists, a player on Friend is led to Talk before Friend and Mission are turned
        // off.
        ChangeToState(_candidateTabType);
        SelectTab(_candidateTabType);
    }
    for (const TabType type : _disableTabs)
        if (Tab* const tab = _tabGroup->GetTab(int32_t(type))) tab->SetEnable(areOn);
    return !areOn;
}

void TabView::SelectTab(TabType state) {
    _currentState = state;
    _tabGroup->SelectTab(int32_t(state));
}

// From Talk to Mission, the page leads to the hub and the hub's own routine goes on to Mission. If
// the hub is already current, it is sent there directly. The same tab again does nothing.
void TabView::ChangeToState(TabType state) {
    if (std::exchange(_currentState, state) == state) return;
    if (auto* const page = GetCurrentNodeUIBehaviour<GeneralInformationViewBehaviour>()) {
        page->TransitionToHub();
    } else if (auto* const hub = GetCurrentNodeUIBehaviour<GeneralInfoJumpBehaviour>()) {
        hub->TransitionTo(state);
    }
}

// One page at most is active afterwards. The background of the inner tabs shows if the type is
// listed for it.
void TabView::Visible(TabType type) {
    for (size_t index = 0; index < _pageSceneObject.size(); ++index)
        _pageSceneObject[index]->SetActive(index == size_t(type));
    _innerTabBg->SetEnabled(std::ranges::count(_pageVisibleInnerTabBg, type));
}

}
