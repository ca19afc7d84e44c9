/*
 * Runs the screens of the quest board as nodes that hand over to one another. The entry view waits
 * until the footer view is ready and moves on to the page of the current tab, or straight to a map
 * if a quest was named; the return view makes the footer load again and goes back to the entry. A
 * page turns the footer's lists into banners, and a tap leads to a dialog, the release condition
 * or the quest map. The lists live in the footer view, which the nodes look up when they need it.
 */
#include "features/quest/board/QuestBoardViews.h"

#include "app/session/AccountAgent.h"
#include "app/session/ProcessingScreen.h"
#include "data/masterdata/MasterDataTable.h"
#include "data/masterdata/Parameters.h"
#include "features/menus/contents/FieldView.h"
#include "features/quest/board/QuestBoardBannerView.h"
#include "platform/core/Log.h"
#include "platform/scene/Calls.h"
#include "platform/scene/ComponentFields.h"
#include "platform/scene/Template.h"
#include "ui/framework/overlays/FadeView.h"
#include "ui/widgets/Wire.h"

// The nodes of the quest board.
namespace Tovanel::UI {

namespace Schedules = Data::EventScheduleExtensions;
using QuestUtility::FadeSeconds;

QuestBoardFooterView& QuestBoardSummaryViewBase::Board() const {
    return Need(FindUIBehaviour<QuestBoardFooterView>());
}

void QuestBoardSummaryViewBase::OnStart() {
    // TransitionToEntry and TransitionToQuestMap leave this set from the last visit.
    _hideView = false;
    _rootView->SetActive(true);
    Board().QuestBoardPartsDisplay(true);
    const QuestBoardFooterView::Page& page = Board().PageOf(QuestGroupCategory());
    OnSetup(page);
    // Only after OnSetup, which reads NewAnimationIds: this call empties that list, and the other
    // way round no banner would play its animation.
    Board().RemoveNewQuestGroupIds(QuestGroupCategory());
    // Back from a map, or from one that could not be shown.
    Start(UIManagerUtility::DoFadeIn(FadeSeconds));
}

void QuestBoardSummaryViewBase::OnEnd() {
    // The root stays visible after TransitionToExit and under the release condition, which leave
    // _hideView false.
    if (_hideView && _rootView) _rootView->SetActive(false);
}

void QuestBoardSummaryViewBase::TransitionToEntry() {
    _hideView = true;
    Transition(_toEntry);
}

void QuestBoardSummaryViewBase::TransitionToExit() {
    CaptureThumbnail();
    Transition(_toExit);
}

// Taken by value, because the routine waits on dialogs while the list it came from may be
// replaced. Closed is tested first, so a stopped group tells of the stop even when its schedule is
// over too.
Routine<> QuestBoardSummaryViewBase::OnClickBanner(Types::QuestGroupSummary summary) {
    if (summary.ContentStop.ContentStopState == Types::ContentStopState::Closed) {
        co_await QuestUtility::ContentStopQuestDialogOpen();
    } else if (!Schedules::IsOpen(summary.EventSchedule)) {
        co_await QuestUtility::NotPlayableQuestDialogOpen();
    } else if (summary.IsReleased) {
        co_await TransitionToQuestMap(int32_t(summary.MasterQuestGroupId));
    } else {
        TransitionToGroupReleaseCondition(int32_t(summary.MasterQuestGroupId));
    }
}

Routine<> QuestBoardSummaryViewBase::TransitionToQuestMap(int32_t masterQuestGroupId) {
    _hideView = true;
    Board().RemoveNewIconQuestGroupId(masterQuestGroupId);
    // Set before the transition, so that they are in place when the map starts.
    MasterQuestGroupId = masterQuestGroupId;
    RandomQuestLot = true;
    co_await UIManagerUtility::DoFadeOut(FadeSeconds);
    Board().QuestBoardPartsDisplay(false);
    Transition(_toQuestMap);
}

void QuestBoardSummaryViewBase::TransitionToGroupReleaseCondition(int32_t masterQuestGroupId) {
    auto condition = GroupReleaseCondition(masterQuestGroupId);
    if (!condition) return;
    Condition = std::move(*condition);
    Transition(_toGroupReleaseCondition);
}

namespace {

// A banner for each chapter, the latest on top.
class QuestBoardSummaryStandardView final : public QuestBoardSummaryViewBase {
  public:
    FIELDS_AFTER(QuestBoardSummaryViewBase, AS(_questGroupCategory, "category"),
                 AS(_bannerViewTemplate, "bannerTemplate"), _bannerParent, _empty, _failed);

  private:
    Types::QuestGroupCategory QuestGroupCategory() const override { return _questGroupCategory; }

    void OnSetup(const QuestBoardFooterView::Page& page) override {
        _bannerParent->DestroyChildren();
        // A copy, since sorting must not reorder the master table. Priorities 10, 30, 10 become
        // 30, 10, 10, with the two tens in table order.
        std::vector<QuestGroupRow> groups = Data::Master().ExcelQuestGroupTable->items;
        std::ranges::stable_sort(groups, std::greater(), &QuestGroupRow::QuestBoardThumbnailViewPriority);
        if (page.Summaries)
            for (const QuestGroupRow& group : groups) AddBanner(group, page);
        // Counted after the loop, so a list whose groups were all turned away by AddBanner shows
        // as empty too; no list at all shows _failed instead.
        _empty->SetActive(page.Summaries && _bannerParent->ChildCount() == 0);
        _failed->SetActive(!page.Summaries);
    }

    void AddBanner(const QuestGroupRow& group, const QuestBoardFooterView::Page& page) {
        const auto* const summary =
            FirstWith(*page.Summaries, &Types::QuestGroupSummary::MasterQuestGroupId, group.ID);
        const bool isOutgrown =
            App::AccountAgent::Get().IsTutorialCompleted() &&
            group.ID == Data::Master().TutorialParameterTable->TutorialMasterQuestGroupId();
        // Groups the servers did not name, the tutorial once it is completed, and closed schedules
        // get no banner.
        if (!summary || isOutgrown || Schedules::IsClose(summary->EventSchedule)) return;

        QuestBoardBannerView& banner = *Instantiate(_bannerViewTemplate, _bannerParent.Get());
        banner.Setup(group, *summary);
        // summary points into the footer's page, which Setup replaces, so the button keeps its own
        // copy.
        UI::WireRoutine(*this, banner.Button(), [this, shown = *summary] { return OnClickBanner(shown); });
        if (std::ranges::count(page.NewAnimationIds, group.ID)) {
            banner.PlayNewScenarioAnimation();
        } else if (std::ranges::count(page.NewIconIds, group.ID)) {
            banner.DispNewIconScenarioAnimation();
        }
    }

    Types::QuestGroupCategory _questGroupCategory{};
    Asset<QuestBoardBannerView> _bannerViewTemplate;
    Ref<SceneObject> _bannerParent, _empty, _failed;
};

// Where the board opens: it waits for the chapters, and goes on to a page, or to the map of a quest.
class QuestBoardEntryView final : public UIBehaviour, public IQuestMapLookup, public IQuestMapOpener {
  public:
    void OpenQuestMap(int32_t masterQuestId) override {
        const QuestRow* const quest = Data::Master().QuestTable->Find(masterQuestId);
        // An unknown id leaves MasterQuestId at the -1 from OnStart, and MoveOn then goes on to a
        // page instead of a map.
        if (!quest) {
            return Log::Error(
                Format("クエストデータ<{0}>が見つからないため、クエストマップを開く処理を中断しました。"
                       "Quest.xlsxを確認してください。",
                       masterQuestId));
        }
        MasterQuestGroupId = quest->QuestGroupId;
        MasterQuestId = masterQuestId;
        RandomQuestLot = true;
    }

    void OnStart() override {
        // Keeps a quest from an earlier opening from sending the player to its map again.
        MasterQuestId = -1;
        Start(MoveOn());
    }

    FIELDS_AFTER(UIBehaviour, _toScenario, _toAreaSearch, _toSpecial, _toQuestMap);

  private:
    Routine<> MoveOn() {
        const TouchBlock block;
        QuestBoardFooterView& board = Need(FindUIBehaviour<QuestBoardFooterView>());
        board.QuestBoardPartsDisplay(true);
        // The edge that has opened the board may name a quest, whose map needs none of the chapters.
        co_await EndOfFrame();
        if (MasterQuestId >= 0) {
            board.QuestBoardPartsDisplay(false);
            co_return Transition(_toQuestMap);
        }
        BusyIfSlow slow;
        // Bounded, since IsReady turns true at the latest when _patienceEnds is reached.
        co_await Until([&] { return board.IsReady(); });
        slow.Hide();
        using enum Types::QuestGroupCategory;
        const Types::QuestGroupCategory category = board.CurrentQuestGroupCategory();
        // Categories other than Special and Hunter go to the scenario page.
        Transition(category == Special ? _toSpecial : category == Hunter ? _toAreaSearch : _toScenario);
    }

    UITransitionDestination _toScenario, _toAreaSearch, _toSpecial, _toQuestMap;
};

// On the way back from a map, where much may have changed.
class QuestBoardReturnView final : public UIBehaviour {
  public:
    void OnStart() override { Start(MoveOn()); }
    FIELDS_AFTER(UIBehaviour, _toEntry);

  private:
    Routine<> MoveOn() {
        const TouchBlock block;
        co_await EndOfFrame();
        // Before the transition, so that the entry view waits for the new load and does not find
        // the old lists ready.
        Need(FindUIBehaviour<QuestBoardFooterView>()).Setup();
        Transition(_toEntry);
    }

    UITransitionDestination _toEntry;
};

// Lets the board's paper cover the room between header and footer on any screen.
class QuestBoardBackgroundView final : public UIBehaviour {
  public:
    void OnStart() override { Cover(); }

    void Cover() {
        const glm::vec2 room =
            Need(Object().Get<Rectangle>()).Size() - glm::vec2(0, _headerHeight + _footerHeight);
        const glm::vec2 size = _background->Size();
        // A background larger on both axes already covers the room, and then its position stays
        // too.
        if (size.x > room.x && size.y > room.y) return;
        // The larger ratio covers both axes and keeps the shape: 800x1000 in a room of 1000x1500
        // gives 1.25 and 1.5, so it becomes 1200x1500.
        _background->SetSize(glm::ceil(size * std::max(room.x / size.x, room.y / size.y)));
        // Half the difference of the two heights: a footer of 100 and a header of 200 give -50.
        _background->SetAnchoredPosition(
            {_background->AnchoredPosition().x, (_footerHeight - _headerHeight) / 2});
    }

    FIELDS_AFTER(UIBehaviour, _background, _headerHeight, _footerHeight);
    CALLS(Cover);

  private:
    Ref<Rectangle> _background;
    float _headerHeight = 0, _footerHeight = 0;
};

COMPONENT(QuestBoardSummaryStandardView);
COMPONENT(QuestBoardEntryView);
COMPONENT(QuestBoardReturnView);
COMPONENT(QuestBoardBackgroundView);

}

}
