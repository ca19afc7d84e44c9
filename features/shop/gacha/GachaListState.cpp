/*
 * Loads the list of gachas, stores it in the shared value and shows the part that belongs to one
 * tab. Load passes its answer to Show, which stores it before SetupList filters it into the rows
 * that the list builds by index. A tap on a banner is checked against the record at hand and then
 * asks for that gacha anew. A request that takes too long is kept in _late by Fetch, and a reload
 * of the list drops it.
 */
#include "app/session/ProcessingScreen.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "features/shop/gacha/Gacha.h"
#include "features/shop/gacha/GachaViews.h"
#include "ui/widgets/RadioGroup.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/GachaMediator.h"

namespace Tovanel::UI {

namespace {

class GachaStationaryState final : public OfferScreen {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::Gacha; }
};
COMPONENT(GachaStationaryState);

// The banners of the gachas, with a tab for each way to pay. It asks for them whenever it is entered.
class GachaListState final : public OfferPage, public IUpdatableBehaviour {
  public:
    // A tab's place in _tabParams must be that of its button in the radio group, because the index
    // from OnSelect is used for both.
    struct TabParam {
        Ref<RadioButton> radioButton;
        Types::GachaGroup gachaGroup{};
        FIELDS(radioButton, gachaGroup);
    };

    void OnCreated() override {
        _radioGroup->OnSelect += WhileAlive(*this, [this](RadioButton&, int32_t index) { SetupList(index); });
        Wire(_historyButton, WhileAlive(*this, [this] { Transition(_toHistory); }));
    }

    void OnStart() override {
        _gachas.Register();
        _sharedValue->SelectGacha({}, {});
        _loading.Start(*this, Load());
    }
    void OnUpdate() override {
        if (_nextEnd.HasPassed()) _loading.Start(*this, Load());
    }

    FIELDS_AFTER(OfferPage, _sharedValue, _toDescription, _toHistory, _viewList, _empty, _notLoaded,
                 _radioGroup, _tabParams, _historyButton);

  private:
    using GachaRecord = Inquiry<int64_t, std::optional<Types::Gacha>, std::vector<Types::GachaPickup>>;

    Routine<> Load() {
        BusyIfSlow slow;
        // Cleared before the request goes out, since OnUpdate goes on testing it while the answer
        // is awaited.
        _nextEnd.Clear();
        _late.reset();
        const auto gachas = co_await World::Loaded(Ask(_gachas->RequestGachaListHandler), [&] {
            // The empty list comes first: SetupList inside Show turns _notLoaded off and _empty
            // on, and the lines after it turn both round.
            Show({});
            _empty->SetActive(false);
            _radioGroup->Object().SetActive(false);
            _notLoaded->SetActive(true);
            slow.Hide();
        });
        if (!gachas) co_return;
        for (const Types::Gacha& gacha : *gachas) _nextEnd.Add(gacha.EventSchedule);
        Show(*gachas);
    }

    void Show(std::vector<Types::Gacha> gachas) {
        // Highest SequenceNumber first; equal ones keep the order of the answer: 5a, 9, 5b becomes
        // 9, 5a, 5b.
        std::ranges::stable_sort(gachas, std::greater(), &Types::Gacha::SequenceNumber);
        _sharedValue->InitializeGachaList(std::move(gachas));
        _radioGroup->Object().SetActive(true);
        SetupList(_currentTabIndex);
        FadeIn();
    }

    std::vector<Types::Gacha> GachasOf(const TabParam& tab) const {
        std::vector<Types::Gacha> gachas = _sharedValue->w_nowGachaList;
        std::erase_if(gachas, [&](const Types::Gacha& gacha) { return gacha.GachaGroup != tab.gachaGroup; });
        return gachas;
    }

    // An empty tab hands over to the next one that has something.
    void SetupList(int32_t requestTabIndex) {
        const size_t count = _tabParams.size();
        // With three tabs of which only tab 1 has gachas, a request for tab 2 goes to 0 and then
        // to 1. If all are empty, three steps lead back to 2 and _empty is shown.
        size_t index = size_t(requestTabIndex);
        for (size_t tried = 0; tried < count && GachasOf(_tabParams[index]).empty(); ++tried)
            index = (index + 1) % count;
        _filteredGachaList = GachasOf(_tabParams.at(index));
        if (!_filteredGachaList.empty()) _radioGroup->Select(int32_t(index));

        _empty->SetActive(_filteredGachaList.empty());
        _notLoaded->SetActive(false);
        ScrollListExt::Initialize(*_viewList, int32_t(_filteredGachaList.size()),
                                  Bind<&GachaListState::OnGetItemByIndex>(this));
        // Only a real change of tab scrolls to the top; a reload that ends on the same tab does
        // not reset the position here.
        if (std::exchange(_currentTabIndex, int32_t(index)) != int32_t(index))
            _viewList->SetContentPosition({0, 0});
        for (const TabParam& tab : _tabParams) tab.radioButton->SetInteractable(!GachasOf(tab).empty());
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        // A negative index becomes a huge size_t, so this one test covers both ends.
        if (size_t(index) >= _filteredGachaList.size()) return nullptr;
        VirtualRow* const row = list.NewRow(0);
        GachaListItemView& view = Need(row->Object().Get<GachaListItemView>());
        view.Setup(_filteredGachaList[size_t(index)]);
        view.OnClickHandler = Bind<&GachaListState::OnClickItem>(this);
        return row;
    }

    void OnClickItem(const Types::Gacha& gacha) {
        // The stop is tested first, so a gacha that is both stopped and closed shows the stop
        // notice.
        if (IsStopped(gacha.ContentStop)) {
            Start(Gacha::ContentStopNoticeDialogRoutine());
        } else if (!Data::EventScheduleExtensions::IsOpen(gacha.EventSchedule)) {
            Start(Gacha::ClosingNoticeDialogRoutine());
        } else {
            _fetching.Start(*this, Fetch(gacha.MasterGachaId));
        }
    }

    // An answer that takes longer than a player waits is there for his next tap.
    Routine<> Fetch(int64_t gachaId) {
        const Waiting waiting;
        // Taken out whatever its id: with a request for gacha 7 kept, a tap on 7 goes on waiting
        // for it, while a tap on 9 lets it go and asks afresh.
        auto late = std::exchange(_late, {});
        auto asked = late && late->first == gachaId ? std::move(late->second)
                                                    : Ask(_gachas->RequestGachaGetHandler, gachaId);
        if (!co_await World::EndsInTime(asked)) {
            _late.emplace(gachaId, std::move(asked));
            co_return Events::NotifyNotLoaded();
        }
        const auto answer = asked.Result();
        if (!answer) co_return Events::NotifyNotLoaded();
        // The page may have been left during the wait; then nothing is selected and no transition
        // starts.
        if (!IsEnable()) co_return;
        const auto& [gacha, pickups] = *answer;
        if (!gacha) {
            Start(Gacha::ClosingNoticeDialogRoutine());
            co_return;
        }
        _sharedValue->UpdateGachaList(*gacha);
        _sharedValue->SelectGacha(gacha, pickups);
        Transition(_toDescription);
    }

    Ref<GachaSharedValue> _sharedValue;
    UITransitionDestination _toDescription, _toHistory;
    Ref<VirtualList> _viewList;
    Ref<SceneObject> _empty, _notLoaded;
    Ref<RadioGroup> _radioGroup;
    std::vector<TabParam> _tabParams;
    Ref<UIButton> _historyButton;

    World::Receiver<World::GachaMediator> _gachas;
    std::vector<Types::Gacha> _filteredGachaList;
    Data::EventScheduleExtensions::NextEnd _nextEnd;
    // The tab last shown, which after a hand-over is not the one asked for; Show comes back to it
    // after a reload.
    int32_t _currentTabIndex = 0;
    RoutineSlot _fetching;
    std::optional<std::pair<int64_t, GachaRecord>> _late;
};
COMPONENT(GachaListState);

}

}
