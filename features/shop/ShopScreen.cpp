/*
 * Holds the states of the shop screen that come before a single shop: one waits for the player's
 * bags and then moves on, the other lists the shops under tabs. The list state asks for the shops
 * on entry and again once the nearest schedule end has passed, sorts and groups them by master
 * data, and puts the shops of the selected tab into the shared value, from which the rows are
 * drawn. A click on an open shop stores it there too and then changes to the description page,
 * which relies on finding it.
 */
#include "features/shop/ShopScreen.h"

#include "app/session/ProcessingScreen.h"
#include "data/masterdata/EventScheduleExtensions.h"
#include "data/masterdata/MasterDataTable.h"
#include "features/shop/ShopViews.h"
#include "platform/core/Waits.h"
#include "platform/scene/Template.h"
#include "ui/framework/graph/SimplyToNextState.h"
#include "ui/widgets/lists/ScrollListExt.h"
#include "world/mediators/Asking.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"
#include "world/mediators/equipment/PlayerAvatarBagMediator.h"
#include "world/mediators/equipment/PlayerWeaponBagMediator.h"
#include "world/mediators/food/FoodOperationMediator.h"
#include "world/mediators/shops/ShopMediator.h"

namespace Tovanel::UI {

COMPONENT(ShopSharedValue);

void ShopSharedValue::UpdateShopList(const Types::Shop& shop) {
    // The record is replaced in place, so the order and the length of the list stay as they are.
    if (auto* const known = FirstWith(w_nowShopList, &Types::Shop::MasterShopId, shop.MasterShopId))
        *known = shop;
}

namespace {

using Types::ItemCategory;
using World::Receiver;

// Has the player's bags fetched before the first page shows, so that the shelves find them there.
class ShopStationaryState final : public OfferScreen {
  public:
    UI::MenuType MenuType() const override { return UI::MenuType::Shop; }
    bool IsInitialized() const override { return _isInitialized; }

    void OnStart() override { Start(Preload()); }

    FIELDS_AFTER(OfferScreen, _stateBase);

  private:
    Routine<> Preload() {
        // Reset on each start, so that a second entry reports itself as not ready until its own
        // wait is over.
        _isInitialized = false;
        Busy busy;
        // The receivers are locals of the routine and so stay registered until the wait below has
        // ended.
        Receiver<World::FoodOperationMediator> food;
        Receiver<World::PlayerAvatarBagMediator> avatar;
        Receiver<World::PlayerCurrencyBagMediator> currency;
        Receiver<World::PlayerWeaponBagMediator> weapon;
        Register(food, avatar, currency, weapon);
        // All six questions go out before the first wait, so they run side by side: the wait lasts
        // as long as the slowest, not as long as their sum. Each has a time limit, and the answers
        // are not read here, just whether they are ready.
        auto foods = Ask(food->RequestFoodOperationInformation).Within(World::AnswerSeconds);
        auto clothes = Ask(avatar->RequestPlayerAvatarBag).Within(World::AnswerSeconds);
        auto coins =
            Ask(currency->RequestPlayerCurrencyItem, ItemCategory::GuildCoin, 0).Within(World::AnswerSeconds);
        auto tickets =
            Ask(currency->RequestPlayerCurrencyItem, ItemCategory::Ticket, 0).Within(World::AnswerSeconds);
        auto materials = Ask(currency->RequestPlayerCurrencyItem, ItemCategory::ExperienceMaterial, 0)
                             .Within(World::AnswerSeconds);
        auto weapons = Ask(weapon->RequestPlayerWeaponBag).Within(World::AnswerSeconds);
        co_await Until([&] {
            return foods.Ready() && clothes.Ready() && coins.Ready() && tickets.Ready() &&
                   materials.Ready() && weapons.Ready();
        });
        busy.Hide();
        _stateBase->RequestTransition();
        // Set last, so whoever polls IsInitialized sees true once the transition has been
        // requested and not before.
        _isInitialized = true;
    }

    Ref<SimplyToNextState> _stateBase;
    bool _isInitialized = false;
};
COMPONENT(ShopStationaryState);

// The banners of the shops, with a tab for each group of them. It asks for them whenever it is entered.
class ShopListState final : public OfferPage, public IUpdatableBehaviour {
  public:
    void OnCreated() override {
        _radioGroup->OnSelect += WhileAlive(*this, [this](RadioButton&, int32_t index) { SetupList(index); });
        Wire(_historyButton, WhileAlive(*this, [this] { Transition(_toHistory); }));
    }

    void OnStart() override {
        // Coming back from a shop drops the choice; OnClickItem sets a new one.
        _sharedValue->SelectShop({});
        _loading.Start(*this, Load());
    }
    void OnUpdate() override {
        if (_nextEnd.HasPassed()) _loading.Start(*this, Load());
    }

    FIELDS_AFTER(OfferPage, _sharedValue, _toDescription, _toHistory, _viewList, _empty, _notLoaded,
                 _radioGroup, _tabTemplate, _historyButton);

  private:
    // A tab and its shops. The record belongs to the master table and is compared by address, so
    // shops share a tab when the table gives the same record for both.
    struct ShopInfo {
        const Data::ShopTable::ShopGroupRecord* ShopGroupRecord;
        std::vector<Types::Shop> Shops = {};
    };

    Routine<> Load() {
        Waiting waiting;
        _shop.Register();
        // Cleared before the wait, because OnUpdate goes on running meanwhile and an end that has
        // passed would start the load again and again.
        _nextEnd.Clear();
        const auto shops = co_await World::Loaded(Ask(_shop->RequestShopListHandler), [&] {
            // Show sets both signs itself, for no shops the empty one, so they are corrected after
            // it.
            Show({});
            _empty->SetActive(false);
            _notLoaded->SetActive(true);
            waiting.Hide();
        });
        if (!shops) co_return;
        // Takes in the whole answer, including shops that Group leaves out for want of a master
        // row.
        for (const Types::Shop& shop : *shops) _nextEnd.Add(shop.EventSchedule);
        Show(*shops);
    }

    // The order matters: Group fills _shopByGroup, RebuildTabs makes one button for each entry,
    // and SetupList then selects one of them by index.
    void Show(std::vector<Types::Shop> shops) {
        Group(std::move(shops));
        RebuildTabs();
        // A reload keeps the tab by its position: index 2 stays with three groups and falls back
        // to 0 with two.
        SetupList(size_t(_currentTabIndex) < _shopByGroup.size() ? _currentTabIndex : 0);
        FadeIn();
    }

    void Group(std::vector<Types::Shop> shops) {
        const Data::ShopTable& table = *Data::Master().ShopTable;
        // Higher priorities come first, and equal ones keep the order of the answer. A shop
        // without a row still needs a key here, hence the default; the loop below drops it.
        std::ranges::stable_sort(shops, std::greater(), [&](const Types::Shop& shop) {
            return table.FindOrDefault(int32_t(shop.MasterShopId)).ViewPriority;
        });
        _shopByGroup.clear();
        // Shops A, B, C in this order with the groups x, y, x become x with A and C, then y with
        // B, so each group keeps the sorted order.
        for (const Types::Shop& shop : shops) {
            const auto* const record = table.Find(int32_t(shop.MasterShopId));
            const auto* const group = record ? table.TryFindShopGroup(record->ShopGroupId) : nullptr;
            if (!group) continue;
            // The pointer leads into _shopByGroup and is used up within the next statement, since
            // a later emplace_back may move the entries.
            auto* const info = FirstWith(_shopByGroup, &ShopInfo::ShopGroupRecord, group);
            (info ? *info : _shopByGroup.emplace_back(group)).Shops.push_back(shop);
        }
        // Groups of equal priority stay in the order of their first shops.
        std::ranges::stable_sort(_shopByGroup, std::greater(),
                                 [](const ShopInfo& info) { return info.ShopGroupRecord->ViewPriority; });
    }

    void RebuildTabs() {
        // Loops over a copy, because unregistering a button changes the group's own list.
        for (const Ref<RadioButton>& tab : std::vector(_radioGroup->RadioButtons())) {
            _radioGroup->UnregisterRadioButton(*tab);
            tab->Object().SetActive(false);
            Destroy(&tab->Object());
        }
        // First, or no tab's caption would be found below it.
        _radioGroup->Object().SetActive(!_shopByGroup.empty());
        for (const ShopInfo& info : _shopByGroup) {
            RadioButton& tab = *Instantiate(_tabTemplate, &_radioGroup->Object());
            if (auto* caption = tab.Object().GetBelow<TextElement>())
                caption->SetText(info.ShopGroupRecord->Name);
            // Registered in the order of _shopByGroup, since SetupList uses the index of a button
            // as the index of a group.
            _radioGroup->RegisterRadioButton(tab);
        }
    }

    // Reached from a click on a tab as well as from Show, where Select brings the buttons into
    // line. The index must lie within _shopByGroup unless that is empty; at() would throw
    // otherwise.
    void SetupList(int32_t index) {
        _currentTabIndex = index;
        _radioGroup->Select(index);
        _sharedValue->InitializeShopList(_shopByGroup.empty() ? std::vector<Types::Shop>()
                                                              : _shopByGroup.at(size_t(index)).Shops);
        _empty->SetActive(_shopByGroup.empty());
        _notLoaded->SetActive(false);
        // Has to follow InitializeShopList, as both the length and the rows come from
        // w_nowShopList.
        ScrollListExt::Initialize(*_viewList, int32_t(_sharedValue->w_nowShopList.size()),
                                  Bind<&ShopListState::OnGetItemByIndex>(this));
    }

    VirtualRow* OnGetItemByIndex(VirtualList& list, int index) {
        if (size_t(index) >= _sharedValue->w_nowShopList.size()) return nullptr;
        VirtualRow* const row = list.NewRow(0);
        ShopListItemView& view = Need(row->Object().Get<ShopListItemView>());
        view.Setup(_sharedValue->w_nowShopList[size_t(index)]);
        view.OnClickHandler = Bind<&ShopListState::OnClickItem>(this);
        return row;
    }

    void OnClickItem(const Types::Shop& shop) {
        // The stop is tested first, so a shop that is both stopped and out of its schedule gets
        // the notice for the stop.
        if (IsStopped(shop.ContentStop)) {
            Start(Shop::ContentStopNoticeDialogRoutine());
        } else if (!Data::EventScheduleExtensions::IsOpen(shop.EventSchedule)) {
            Start(Shop::ClosingNoticeDialogRoutine());
        } else {
            // Selected before the transition, because the description page needs the shop as soon
            // as it starts loading.
            _sharedValue->SelectShop(shop);
            Transition(_toDescription);
        }
    }

    Ref<ShopSharedValue> _sharedValue;
    UITransitionDestination _toDescription, _toHistory;
    Ref<VirtualList> _viewList;
    Ref<SceneObject> _empty, _notLoaded;
    Ref<RadioGroup> _radioGroup;
    Asset<RadioButton> _tabTemplate;
    Ref<UIButton> _historyButton;

    Receiver<World::ShopMediator> _shop;
    std::vector<ShopInfo> _shopByGroup;
    Data::EventScheduleExtensions::NextEnd _nextEnd;
    // Not reset by OnStart, so returning from a shop leads back to the same tab.
    int32_t _currentTabIndex = 0;
};
COMPONENT(ShopListState);

}

}
