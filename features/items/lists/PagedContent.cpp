/*
 * Moves between tabbed pages by way of a hub node. ChangeViewTo records the wanted page first,
 * then sends the current page to the hub, or a hub that is already reached straight on. The hub
 * reads ViewType only after its wait, so the latest choice wins.
 */
#include "features/items/lists/PagedContent.h"

#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"

namespace Tovanel::UI {

namespace {

// Leads on to the page that is wanted, a frame later.
class HubState final : public UIBehaviour {
  public:
    void TransitionTo(int32_t type) {
        // A tab picked during the wait gets here first; without the stop, LeadOn would transition
        // a second time.
        _wait.Stop();
        Transition(_to.at(size_t(type)));
    }

    void OnStart() override { _wait.Start(*this, LeadOn()); }
    void OnEnd() override { _wait.Stop(); }

    FIELDS_AFTER(UIBehaviour, _to);

  private:
    Routine<> LeadOn() {
        co_await NextFrame();
        TransitionTo(Need(FindUIBehaviour<PagedContent>()).ViewType());
    }

    std::vector<UITransitionDestination> _to;
    RoutineSlot _wait;
};

COMPONENT(HubState);

}

void PagedContent::OnCreated() {
    _radioGroup->OnSelect += Bind<&PagedContent::OnSelectRadio>(this);
    _radioGroup->Select(_viewType);
    // No page has the index -1, so all stay hidden until one calls ShowPage.
    Visible(-1);
}

void PagedContent::MarkTab(int32_t viewType, bool hasNew) {
    // With page 2 open, MarkTab(2, true) leaves its tab unmarked.
    _tabMarks.at(size_t(viewType))->SetActive(hasNew && viewType != _viewType);
}

void PagedContent::ChangeViewTo(int32_t viewType) {
    _viewType = viewType;
    MarkTab(viewType, false);
    _flagChangeView = true;
    if (auto* const page = GetCurrentNodeUIBehaviour<ContentPage>()) return page->TransitionToHub();
    if (auto* const hub = GetCurrentNodeUIBehaviour<HubState>()) hub->TransitionTo(viewType);
}

void PagedContent::Visible(int32_t viewType) {
    for (int32_t type = 0; const Ref<SceneObject>& page : _pageGroup) page->SetActive(type++ == viewType);
}

}
