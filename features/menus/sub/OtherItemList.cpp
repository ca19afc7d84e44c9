/*
 * Fetches two bags, turns them into one list of HeldItem and shows it as rows of a virtual list.
 * Load starts a Fetch for each bag and waits a limited time for both; Show then draws what _models
 * holds, and a Fetch that ends later draws again. _missing counts the bags without an answer and
 * decides between rows, failure and notice. A click on a row goes through OnClickListItem, which
 * keeps the item in _order for the window that opens next.
 */
#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
#include "features/menus/currency/CurrencyHeader.h"
#include "features/rewards/RewardCardView.h"
#include "ui/cards/ItemModel.h"
#include "ui/cards/UiItem.h"
#include "ui/framework/windows/ListPopup.h"
#include "ui/framework/windows/OtherItemOrder.h"
#include "world/mediators/Asking.h"
#include "world/mediators/currency/PlayerExperienceMaterialBagMediator.h"
#include "world/mediators/currency/PlayerTicketBagMediator.h"

namespace Tovanel::UI {

namespace {

using Types::ItemCategory;

// One row's worth of either bag; the category tells which master table the id belongs to.
struct HeldItem {
    ItemCategory Category{};
    int32_t MasterId = 0;
    int64_t Amount = 0;
};

class OtherItemListItemView final : public Component {
  public:
    Delegate<void(const HeldItem&)> OnClickAction;

    void Setup(const HeldItem& model) {
        // Kept for OnClick, which hands out the item that the row shows at that moment.
        _model = model;
        _textName->SetText(UiItem::ToName(model.Category, model.MasterId));
        _textAmount->SetText(AmountText(model.Amount));
        // The row may have shown another item, and this one may have no card.
        _viewCard->Release();
        Start(_viewCard->SetupReward(model.Category, model.MasterId, model.Amount));
    }

    void OnCreated() override {
        Wire(_button, Bind<&OtherItemListItemView::OnClick>(this));
        // The card takes the taps that land on it.
        _viewCard->OnClick +=
            WhileAlive(*this, [this](const std::shared_ptr<ItemModel>&) { _button->Press(); });
    }

    FIELDS(_button, _viewCard, _textName, _textAmount);

  private:
    void OnClick() { OnClickAction(_model); }

    Ref<UIButton> _button;
    Ref<RewardCardView> _viewCard;
    Ref<TextElement> _textName, _textAmount;
    HeldItem _model;
};

// Lists the experience materials and the tickets that the player holds as the window opens.
class OtherItemListStationaryState final : public ListPopup, public IOtherItemOrderGet {
    using Self = OtherItemListStationaryState;

  public:
    void OnStart() override { Start(Load()); }
    OtherItemOrder GetOtherItemOrder() override { return _order; }

    FIELDS_AFTER(ListPopup, _toDescription);

  private:
    Routine<> Load() {
        const Waiting waiting;
        World::Register(_materialBag, _ticketBag);
        // Both questions run side by side, so the time limit covers them together and not one
        // after the other.
        const RoutineHandle materials = Start(Fetch(Ask(_materialBag->RequestExperienceMaterialBag),
                                                    &Types::ExperienceMaterial::MasterExperienceMaterialId,
                                                    ItemCategory::ExperienceMaterial));
        const RoutineHandle tickets = Start(
            Fetch(Ask(_ticketBag->RequestTicketBag), &Types::Ticket::MasterTicketId, ItemCategory::Ticket));
        // Goes on when both routines have ended, answered or not, or when the time is up.
        co_await World::HappensInTime([&] { return materials.Ready() && tickets.Ready(); },
                                      World::AnswerSeconds);
        Show();
        // One bag came and the other did not: the rows are shown, and the notice says that
        // something is lacking. With no rows at all, Show has already reported the failure.
        if (_missing > 0 && !_models.empty()) Events::NotifyNotLoaded();
    }

    // What is late joins the list.
    template <class Question, class Item>
    Routine<> Fetch(Question question, int64_t Item::* id, ItemCategory category) {
        const auto items = co_await std::move(question);
        // Without an answer _missing is not lowered, so it stays above 0 and the bag counts as not
        // loaded.
        if (!items) co_return;
        std::vector<HeldItem> held;
        for (const Item& item : *items)
            if (item.Amount > 0) held.push_back({category, int32_t(item.*id), item.Amount});
        const bool isFirst = category == ItemCategory::ExperienceMaterial;
        // Materials go to the front and tickets to the end, so the order is the same whichever
        // answers first: with 3 tickets there already, 2 materials take places 0 and 1.
        _models.insert(isFirst ? _models.begin() : _models.end(), held.begin(), held.end());
        --_missing;
        // Before the first showing this is left to Load; afterwards the list is drawn anew with
        // the late items.
        if (IsInitialized()) Show();
    }

    void Show() {
        // An empty list is a failure while a bag is missing. When both have answered, it is a
        // player who holds nothing, and 0 rows are right.
        if (_models.empty() && _missing > 0) return ShowFailure();
        ShowRows(_models.size());
    }

    VirtualRow* BuildRow(VirtualList& list, int index) override {
        VirtualRow* const row = list.NewRow(0);
        OtherItemListItemView& view = Need(row->Object().Get<OtherItemListItemView>());
        view.Setup(_models.at(size_t(index)));
        // Assigned and not added, so a row that is used again has one handler.
        view.OnClickAction = Bind<&Self::OnClickListItem>(this);
        return row;
    }

    void OnClickListItem(const HeldItem& model) {
        // Set before the transition, so that GetOtherItemOrder already gives the clicked item when
        // the next window asks.
        _order = {std::make_shared<OtherItemModel>(model.Category, model.MasterId, model.Amount, true)};
        Transition(_toDescription);
    }

    UITransitionDestination _toDescription;

    World::Receiver<World::PlayerExperienceMaterialBagMediator> _materialBag;
    World::Receiver<World::PlayerTicketBagMediator> _ticketBag;
    std::vector<HeldItem> _models;
    int _missing = 2;  // bags
    OtherItemOrder _order;
};

COMPONENT(OtherItemListItemView);
COMPONENT(OtherItemListStationaryState);

}

}
