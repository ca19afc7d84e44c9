/*
 * Runs the page inside one shop: it asks for the wares of the shop held in the shared value, puts
 * them on shelves by content group and opens a purchase window for the one that is clicked. A load
 * fills _modelsAll, the selected tab filters that into _modelsFiltered, and the grid reads the
 * latter by index. Balances and statuses come in later through routines of their own, which write
 * to the same map and models and then redraw the grid. How the window ends decides whether the
 * page stays, loads anew or goes back.
 */
#include "app/session/ProcessingScreen.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/menus/currency/HaveCurrencyMultiView.h"
#include "features/shop/ShopScreen.h"
#include "features/shop/ShopViews.h"
#include "foundation/collections/OrderedMap.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/ShopMediator.h"

namespace Tovanel::UI {

namespace {

using Types::ItemCategory;
using Types::ShopResultCode;
using World::PlayerCurrencyBagMediator;

// Those that have their master row, in the order of the shelves.
std::vector<ShopContentModelPtr> ToModels(const std::vector<Types::ShopContent>& contents) {
    // Wares without a master row are dropped here, because the sorting below and the tabs read
    // Record() of each model. The element statuses start as None, one for each element, until
    // CompareWithBags replaces them.
    const Data::ShopContentTable& table = *Data::Master().ShopContentTable;
    std::vector<ShopContentModelPtr> models;
    for (const Types::ShopContent& content : contents)
        if (table.Contains(int32_t(content.MasterShopContentId)))
            models.push_back(std::make_shared<ShopContentModel>(
                content, std::vector(Shop::ConvertToSetElements(content).size(), SetElementStatus::None)));
    std::ranges::stable_sort(models, {}, [](const ShopContentModelPtr& model) {
        // The priority is negated so that a higher one comes first while equal ones go by
        // ascending id: priorities 5, 9, 5 with the ids 1, 2, 3 give 2, 1, 3.
        return std::pair(-int64_t(model->Record().ViewPriority), model->Content.MasterShopContentId);
    });
    return models;
}

// Keeps the first occurrence of each value in the order of the models, so 3, 1, 3 becomes 3, 1.
// Member functions work as well as lambdas, since the call goes through std::invoke.
template <class Of>
auto Distinct(const std::vector<ShopContentModelPtr>& models, Of of) {
    std::vector<std::invoke_result_t<Of, const ShopContentModel&>> values;
    for (const ShopContentModelPtr& model : models)
        if (const auto value = std::invoke(of, *model); !std::ranges::count(values, value))
            values.push_back(value);
    return values;
}

// The inside of a shop: its wares by shelf, and what the player has to pay them with.
class ShopDescriptionState final : public OfferPage, public IShopContentDescriptionOrderGet {
  public:
    ShopContentDescriptionOrder GetShopContentDescriptionOrder() override { return {_currentModel}; }

    void OnStart() override {
        // OnClickItem starts nothing while a model is set, so one left from an earlier visit would
        // block the clicks of this one.
        _currentModel = nullptr;
        // Both have to be registered before the load starts, which asks through _shop and, by way
        // of LearnBalance, through _currencies.
        Register(_shop, _currencies);
        _currencies.Hear(&PlayerCurrencyBagMediator::NotifyCurrencyItemHandler,
                         Bind<&ShopDescriptionState::OnReceiveCurrencyItemNotify>(this));
        Screen().SetBackButton(ExitButtonType::Return, Bind<&ShopDescriptionState::OnButtonBack>(this));
        _loading.Start(*this, ContentListSetupRoutine());
    }

    FIELDS_AFTER(OfferPage, _sharedValue, _toBack, _caption, _viewBanner, _shopDescriptionView,
                 _contentsGridView, _empty, _notLoaded, _tabsContentGroup, _viewHaveCurrency);

  private:
    // Gives back what OnStart and Show changed outside the page: the back handler, which is bound
    // to this state, and the caption with the currencies beside it.
    void OnLeave() override {
        _currencies.Unregister();
        Screen().ResetBackButton();
        Screen().SetPresetCaption();
        _viewHaveCurrency->Object().SetActive(false);
    }

    // Also reached after a dialog or window has been awaited, by when the page may have been left
    // already; then nothing happens.
    void OnButtonBack() {
        if (IsEnable()) Transition(_toBack);
    }

    bool IsValidTerm() const {
        const auto& shop = _sharedValue->w_selectShop;
        return shop && Data::EventScheduleExtensions::IsOpen(shop->EventSchedule);
    }

    Routine<> ContentListSetupRoutine() {
        Waiting waiting;
        // A shop must have been selected before this page is entered. It is copied, so the routine
        // does not depend on the selection staying the same while it waits.
        const Types::Shop shop = Need(_sharedValue->w_selectShop);
        _shopDescriptionView->Setup(shop);
        _viewBanner->Setup(shop);

        const auto contents =
            co_await World::Loaded(Ask(_shop->RequestShopContentListHandler, shop.MasterShopId), [&] {
                // Show has to come first: without models it turns the empty sign on and the other
                // off, and the two lines after it reverse that.
                Show({});
                _empty->SetActive(false);
                _notLoaded->SetActive(true);
                waiting.Hide();
            });
        if (contents) Show(ToModels(*contents));
    }

    void Show(std::vector<ShopContentModelPtr> models) {
        _modelsAll = std::move(models);
        _balances.Clear();
        // Those that are late come to cells that stand already.
        for (const ItemValue& currency : Distinct(_modelsAll, &ShopContentModel::Currency))
            Start(LearnBalance(currency));
        // Must follow the assignment of _modelsAll, since the routine takes its copy of the list
        // from there.
        Start(CompareWithBags());

        // Its own currencies stand where the header has the usual two.
        Screen().SetCaption(_caption);
        _viewHaveCurrency->Object().SetActive(true);
        _tabsContentGroup->Setup(Distinct(
            _modelsAll, [](const ShopContentModel& model) { return model.Record().ContentGroupId; }));
        _tabsContentGroup->OnSelectGroupAction = Bind<&ShopDescriptionState::OnSelectContentGroup>(this);
        // Fills the grid for the first tab. Without any models the id is -1, and the page gets an
        // empty grid and its empty sign.
        OnSelectContentGroup(_tabsContentGroup->GetGroupId(0));
        FadeIn();
    }

    // Takes the currency by value, because the list it comes from is gone once Show has ended. The
    // answer goes through the same method as a notice, so both store and redraw alike; without an
    // answer the map is left alone.
    Routine<> LearnBalance(ItemValue currency) {
        auto held = co_await Ask(_currencies->RequestPlayerCurrencyItem, currency.Category, currency.Id);
        if (held) OnReceiveCurrencyItemNotify(currency.Category, currency.Id, held.Value(), {}, {});
    }

    Routine<> CompareWithBags() {
        ShopContentStatusCalculator calculator;
        // Walks a copy, as a new load can replace _modelsAll during a wait. The models themselves
        // are shared, so what is written here is also seen through _modelsFiltered.
        for (const ShopContentModelPtr& model : std::vector(_modelsAll)) {
            model->Statuses = co_await calculator.ShopContentStatuses(model->Content);
            model->Held = co_await calculator.HeldOf(model->Content);
        }
        _contentsGridView->RefreshAll();
    }

    void OnSelectContentGroup(int32_t groupId) {
        _modelsFiltered = _modelsAll;
        std::erase_if(_modelsFiltered, [&](const ShopContentModelPtr& model) {
            return model->Record().ContentGroupId != groupId;
        });
        // Narrows the header to what this shelf is paid with, although Show has asked for the
        // balances of all shelves.
        std::vector<ItemValue> currencies = Distinct(_modelsFiltered, &ShopContentModel::Currency);
        std::ranges::stable_sort(currencies, HaveCurrencyMultiView::ComesBefore);
        _viewHaveCurrency->Setup(currencies);
        _empty->SetActive(_modelsFiltered.empty());
        _notLoaded->SetActive(false);
        // The list is told its length after _modelsFiltered is filled, since its callback reads
        // from there.
        ScrollListExt::Initialize(*_contentsGridView, int32_t(_modelsFiltered.size()),
                                  Bind<&ShopDescriptionState::OnGetItemByIndex>(this));
        _contentsGridView->SetContentPosition({0, 0});
    }

    VirtualRow* OnGetItemByIndex(StaggeredGridView& grid, int index) {
        // The cast turns a negative index into a huge one, so -1 is refused just like an index
        // past the end.
        if (size_t(index) >= _modelsFiltered.size()) return nullptr;
        const ShopContentModelPtr& model = _modelsFiltered[size_t(index)];
        VirtualRow* const cell = grid.NewRow("ShopContentListItem");
        ShopContentListItemView& view = Need(cell->Object().Get<ShopContentListItemView>());
        view.Setup(model, _balances[model->Currency()]);
        view.OnClickHandler = Bind<&ShopDescriptionState::OnClickItem>(this);
        return cell;
    }

    void OnReceiveCurrencyItemNotify(ItemCategory category, int32_t masterId, int64_t num, int64_t, int64_t) {
        // The number is the new total and replaces the old one; it is not added to it.
        _balances[{category, masterId}] = num;
        _contentsGridView->RefreshAll();
    }

    void OnClickItem(ShopContentModelPtr model) {
        if (!_currentModel) Start(Offer(std::move(model)));
    }

    Routine<> Offer(ShopContentModelPtr model) {
        // Checked at the click, since the page can stay open beyond the end of the shop's
        // schedule.
        if (!IsValidTerm()) co_return co_await LeaveClosedShop();
        if (IsStopped(model->Content.ContentStop))
            co_return co_await Shop::ItemContentStopNoticeDialogRoutine();

        // Set before the window opens, as the window is given this page and can ask it for the
        // order. Until it is cleared, further clicks are ignored.
        _currentModel = model;
        const WindowExit exit = co_await OpenWindow(ShopContentDescriptionOrder::WindowKey, this);
        _currentModel = nullptr;
        // The page may have been left while the window was open, and what follows would act on a
        // screen that is no longer its own.
        if (!IsEnable()) co_return;
        const auto* const result = exit.Value<ShopContentDescriptionResultValue>();
        if (!result) {
            // Closed without a result: the schedule may have run out in the meantime, so it is
            // checked again.
            if (!IsValidTerm()) co_await LeaveClosedShop();
        } else if (result->Code == ShopResultCode::OutOfEventSchedule ||
                   result->Code == ShopResultCode::ContentStopShop) {
            OnButtonBack();
        } else if (result->Code == ShopResultCode::ContentStopShopContents) {
            // One ware has been stopped, not the shop, so the page stays and fetches its list
            // again.
            _loading.Start(*this, ContentListSetupRoutine());
        } else {
            // A set has brought what is also sold alone.
            co_await CompareWithBags();
        }
    }

    Routine<> LeaveClosedShop() {
        co_await Shop::ClosingNoticeDialogRoutine();
        OnButtonBack();
    }

    Ref<ShopSharedValue> _sharedValue;
    UITransitionDestination _toBack;
    Caption _caption;
    Ref<ShopListItemView> _viewBanner;
    Ref<ShopDescriptionView> _shopDescriptionView;
    Ref<StaggeredGridView> _contentsGridView;
    Ref<SceneObject> _empty, _notLoaded;
    Ref<ShopContentTabs> _tabsContentGroup;
    Ref<HaveCurrencyMultiView> _viewHaveCurrency;

    World::Receiver<World::ShopMediator> _shop;
    World::Receiver<PlayerCurrencyBagMediator> _currencies;
    // The first holds the whole shop in shelf order, the second the selected tab; both point to
    // the same models.
    std::vector<ShopContentModelPtr> _modelsAll, _modelsFiltered;
    Foundation::OrderedMap<ItemValue, OwnedAmount> _balances;
    // Whose purchase window is open.
    ShopContentModelPtr _currentModel;
};
COMPONENT(ShopDescriptionState);

}

}
