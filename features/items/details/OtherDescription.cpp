/*
 * Fills a description window in two steps. SetOtherItemOrder starts the routine Tell, which first
 * sets the name, the text and the card from what the order holds, then asks the currency bag and
 * writes the held amount when the answer comes. The text is the first one found in a fixed chain
 * of sources.
 */
#include "data/masterdata/MasterDataTable.h"
#include "features/items/details/DescriptionWindow.h"
#include "ui/cards/CardViews.h"
#include "ui/cards/ItemOrders.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"

namespace Tovanel::UI {

namespace {

constexpr int32_t HaveAmountFormat = 10221000, UnknownAmountText = 10221001;

// A currency, a ticket or the like, with how much of it the player holds.
class OtherDescriptionMainState final : public DescriptionWindow, public IOtherItemOrderSet {
  public:
    struct ItemCategoryTextReference {
        Types::ItemCategory ItemCategory{};
        int32_t TextId = 0;
        FIELDS(ItemCategory, TextId);
    };

    void SetOtherItemOrder(const OtherItemOrder& order) override { OpenWith(Tell(Need(order.ItemModel))); }

    FIELDS_AFTER(DescriptionWindow, _descriptions, _card, _textItem, _textHaveAmount);

  private:
    // Takes the item by value because the routine can go on after its caller has returned; a
    // reference could dangle across the co_await.
    Routine<> Tell(OtherItemModel item) {
        _title->SetText(UiItem::ToName(item.ItemCategory(), item.MasterId));
        _textItem->SetText(DescriptionOf(item));
        _card->Setup(item.ItemCategory(), item.MasterId, item.Amount);

        World::Receiver<World::PlayerCurrencyBagMediator> bag;
        bag.Register();
        _textHaveAmount->Object().SetActive(item.IsViewAmoutText);
        // Stands there while the bag is being asked, and stays if the request fails.
        _textHaveAmount->SetText(UiCommunicationText::Reference(UnknownAmountText));
        if (auto held = co_await Ask(bag->RequestPlayerCurrencyItem, item.ItemCategory(), item.MasterId))
            _textHaveAmount->SetText(UiCommunicationText::Format(HaveAmountFormat, held.Value()));
    }

    std::string DescriptionOf(const OtherItemModel& item) const {
        using enum Types::ItemCategory;
        const auto textOf = [this](Types::ItemCategory category) {
            const auto* const entry =
                FirstWith(_descriptions, &ItemCategoryTextReference::ItemCategory, category);
            return entry ? UiCommonText::Reference(entry->TextId) : "";
        };
        const Data::MasterDataTable& master = Data::Master();
        // An entry with an empty text counts as none. A ticket without a common text gets its own
        // description from the master data and, if that is empty too, the text of None.
        std::string text = textOf(item.ItemCategory());
        if (text.empty() && item.ItemCategory() == Ticket)
            text = master.TicketTable->FindOrDefault(item.MasterId).Description;
        if (text.empty() && item.ItemCategory() == ExperienceMaterial)
            text = UiItem::ToDescription(ExperienceMaterial, item.MasterId);
        return text.empty() ? textOf(None) : text;
    }

    // Common texts; that of None is for whatever has no other.
    std::vector<ItemCategoryTextReference> _descriptions;
    Ref<ItemCardView> _card;
    Ref<TextElement> _textItem, _textHaveAmount;
};
COMPONENT(OtherDescriptionMainState);

}

}
