/*
 * Runs the window around the quest tabs, with a header that holds the shared state and a hub that
 * decides where to go. The opening transition hands the lookup to the hub, which passes it to the
 * header. When the hub starts, it moves on to the current tab or, if the header is not ready or an
 * exit was requested, closes the window. Tabs therefore do not open each other: a change of tab or
 * an exit is noted in the header, and control goes back to the hub.
 */
#include "features/quest/information/QuestInformationWindow.h"

#include "features/quest/QuestUtility.h"
#include "features/quest/information/QuestInformationView.h"
#include "platform/core/Waits.h"
#include "platform/scene/ComponentFields.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/framework/windows/ModalWindowTransition.h"
#include "ui/framework/windows/ModalWindowViewBase.h"

namespace Tovanel::UI {

COMPONENT(QuestInformationHeaderView);

void QuestInformationHeaderView::OnCreated() {
    _tabGroup->OnSelect +=
        WhileAlive(*this, [this](RadioButton&, int32_t index) { SelectTab(QuestInformationTab(index)); });
}

// CurrentTab is set before SelectTab is called with it, so that call finds no change and starts no
// transition while the window is still being set up.
void QuestInformationHeaderView::Setup(const IQuestInformationLookup& lookup) {
    CurrentTab = lookup.CurrentTab;
    MasterQuestId = lookup.MasterQuestId();
    LottedMasterQuestId = lookup.LottedQuestMasterId();
    QuestMapJump = lookup.QuestMapJump();
    // A jump on the map to another quest makes this window out of date, so it asks to exit.
    if (QuestMapJump)
        QuestMapJump->NotifyJumpQuestMap += WhileAlive(*this, [this](int32_t) { RequestExit(); });
    SetTabActive(QuestInformationTab::Quest, true);
    SelectTab(CurrentTab);
    // The quest may have ended while its window was on the way.
    IsReady = MasterQuestId != 0;
}

void QuestInformationHeaderView::SetTabActive(QuestInformationTab tab, bool isActive) {
    _tabGroup->RadioButtons().at(size_t(tab))->Object().SetActive(isActive);
}

// The tab's value serves as the index of both its radio button and its view. Going from Quest to
// Drop, the exchange returns Quest, which differs, so the hub takes over; choosing Drop again
// changes nothing.
void QuestInformationHeaderView::SelectTab(QuestInformationTab tab) {
    _tabGroup->Select(int32_t(tab));
    for (size_t i = 0; i < _tabViews.size(); ++i) _tabViews[i]->SetActive(i == size_t(tab));
    if (std::exchange(CurrentTab, tab) != tab) TransitionToHub();
}

// The request comes first, so that the hub finds it and closes instead of opening the tab again.
void QuestInformationViewBase::Exit() const {
    GetHeaderView().RequestExit();
    GetHeaderView().TransitionToHub();
}

// Touches stay blocked from the pose to the end of the fade, so nothing can be pressed on the way
// out. It then closes everything down to the root and does not pass through the hub.
Routine<> QuestInformationViewBase::FadeExit() const {
    const TouchBlock block;
    co_await Seconds(QuestUtility::DeparturePoseSeconds);
    co_await UIManagerUtility::DoFadeOut(QuestUtility::FadeSeconds);
    GetHeaderView().RequestExit();
    GetHeaderView().GetUIParent().ForceCloseToRoot();
}

namespace {

// What it shows stands in the template, but for the window's title: a window may open with this tab.
class QuestInformationDropView final : public UIBehaviour, public QuestInformationViewBase {
  public:
    void OnStart() override {
        // This runs on each start, which does no harm, as it only sets texts again.
        _questInformationView->SetupQuestCaption(GetHeaderView().MasterQuestId,
                                                 GetHeaderView().LottedMasterQuestId);
    }
    FIELDS_AFTER(UIBehaviour, _questInformationView);

  private:
    QuestInformationHeaderView& GetHeaderView() const override {
        return Need(FindUIBehaviour<QuestInformationHeaderView>());
    }

    Ref<QuestInformationView> _questInformationView;
};

class QuestInformationHubView final : public ModalWindowViewBase, public ICloseTriggerReceiver {
  public:
    void Setup(IQuestInformationLookup& lookup) {
        _lookup = lookup;
        _headerView->Setup(lookup);
    }

    // Once a tab has filled it.
    bool IsInitialized() const override { return _hasShownTab; }
    void OnStart() override { Start(MoveOn()); }
    void OnEnd() override { _hasShownTab = true; }
    void OnCloseTriggered() override { CloseWindow(); }
    FIELDS_AFTER(ModalWindowViewBase, _headerView, _toQuest, _toDrop);

  private:
    Routine<> MoveOn() {
        co_await EndOfFrame();
        // Its edge has come by now, or has failed.
        if (_headerView->IsReady && !_headerView->IsRequestExit)
            co_return Transition(_headerView->CurrentTab == QuestInformationTab::Drop ? _toDrop : _toQuest);
        // Written back so that the next opening with the same lookup begins on this tab. The
        // lookup may be gone by now, hence the test.
        if (_lookup) _lookup->CurrentTab = _headerView->CurrentTab;
        CloseWindow();
    }

    Ref<QuestInformationHeaderView> _headerView;
    UITransitionDestination _toQuest, _toDrop;
    Ref<IQuestInformationLookup> _lookup;
    bool _hasShownTab = false;
};

// The hub gets its lookup only here, and with it the header gets the quest ids, the tab and the
// map jump.
class OpenQuestInformationTransitionBehaviour final : public ModalWindowWithArgTransition {
  public:
    void OnStart() override {
        ModalWindowTransition::OnStart();
        Need(ISet<QuestInformationHubView>()).Setup(Need(IGet<IQuestInformationLookup>()));
    }
};

COMPONENT(QuestInformationDropView);
COMPONENT(QuestInformationHubView);
COMPONENT(OpenQuestInformationTransitionBehaviour);

}

}
