#include "app/session/ProcessingScreen.h"
#include "data/events/Notices.h"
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

struct HeldItem {
    ItemCategory Category{};
    int32_t MasterId = 0;
    int64_t Amount = 0;
};

class OtherItemListItemView final : public Component {
  public:
    Delegate<void(const HeldItem&)> OnClickAction;

    void Setup(const HeldItem& model) {
        _model = model;
        _textName->SetText(UiItem::ToName(model.Category, model.MasterId));
        _textAmount->SetText(std::to_string(model.Amount));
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
        World::Receiver<World::PlayerExperienceMaterialBagMediator> materialBag;
        World::Receiver<World::PlayerTicketBagMediator> ticketBag;
        Register(materialBag, ticketBag);
        const TouchBlock block;
        const BusyIfSlow slow;
        auto askedMaterials = Ask(materialBag->RequestExperienceMaterialBag).Within(World::AnswerSeconds);
        auto askedTickets = Ask(ticketBag->RequestTicketBag).Within(World::AnswerSeconds);
        const auto materials = co_await askedMaterials;
        if (materials)
            for (const Types::ExperienceMaterial& material : *materials)
                Add(ItemCategory::ExperienceMaterial, material.MasterExperienceMaterialId, material.Amount);
        const auto tickets = co_await askedTickets;
        if (tickets)
            for (const Types::Ticket& ticket : *tickets)
                Add(ItemCategory::Ticket, ticket.MasterTicketId, ticket.Amount);
        const bool isWhole = materials && tickets;
        if (_models.empty() && !isWhole) co_return ShowFailure();
        if (!isWhole) Events::NotifyNotLoaded();
        ShowRows(_models.size());
    }

    void Add(ItemCategory category, int64_t masterId, int64_t amount) {
        if (amount > 0) _models.push_back({category, int32_t(masterId), amount});
    }

    VirtualRow* BuildRow(VirtualList& list, int index) override {
        VirtualRow* const row = list.NewRow(0);
        OtherItemListItemView& view = Need(row->Object().Get<OtherItemListItemView>());
        view.Setup(_models.at(size_t(index)));
        view.OnClickAction = Bind<&Self::OnClickListItem>(this);
        return row;
    }

    void OnClickListItem(const HeldItem& model) {
        _order = {std::make_shared<OtherItemModel>(model.Category, model.MasterId, model.Amount, true)};
        Transition(_toDescription);
    }

    UITransitionDestination _toDescription;

    std::vector<HeldItem> _models;
    OtherItemOrder _order;
};

COMPONENT(OtherItemListItemView);
COMPONENT(OtherItemListStationaryState);

}

}
