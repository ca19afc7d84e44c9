/*
 * Turns receipts of purchases and of gacha draws into rows of one common kind and lists them in a
 * popup. One window template serves both: its arguments name the mediator and the request, and the
 * type of the answer picks the ToHistory overload. The texts are finished in EntryOf, so a row
 * merely copies them. The window keeps the entries, because rows are built from them by index
 * whenever the list asks.
 */
#include "features/shop/Histories.h"

#include "app/session/ProcessingScreen.h"
#include "features/rewards/RewardCardView.h"
#include "platform/frame/Clock.h"
#include "ui/cards/MasterDataTableUtility.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"
#include "ui/framework/windows/ListPopup.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/GachaMediator.h"
#include "world/mediators/shops/ShopMediator.h"

namespace Tovanel::UI {

namespace {

constexpr size_t MostPurchases = 100;

// Keys for UiShopText. The enum below belongs to UiCommunicationText, and the two must not be
// mixed.
enum ShopTextId : int32_t {
    Name = 10042010,
    NameAndAmount = 10042011,
    OutOfSet = 10043010,
    Lost = 10043020,
    LostAtLastLevel = 10043030,
    LostAtFullBag = 10043040,
    BoughtAt = 10060020,
};

enum CommunicationTextId : int32_t {
    // The same text as AllReplaced in the gift history, so a change of its wording shows in both
    // places.
    Replaced = 10061070,
    Prize = 10131010,
    DrawnAt = 10131020,
    DatePattern = 10131030,
    Bonus = 10131040,
    Coins = 10131050,
};

// The break goes before a line and is left out for the first, so a comment that starts empty gets
// no blank line on top.
void AddLine(std::string& text, const std::string& line) { text += (text.empty() ? "" : "\n") + line; }

// Describes one item of a purchase. The items of one receipt share its date and shop name and
// differ in title and in the lines added for sets and losses.
HistoryEntry EntryOf(const Types::ShopReceipt& receipt, const Types::ShopReceiptItem& item) {
    using Text = UiShopText;
    using enum Types::ItemLostReason;
    const auto& content = MasterShopContentTable::Find(int32_t(receipt.MasterShopContentId));
    HistoryEntry entry{.Item = {item.ItemCategory, item.MasterId, item.Amount},
                       .Date = Text::Format(BoughtAt, Clock::LocalTime(receipt.PurchasedAt)),
                       .Comment = MasterShopTable::Find(int32_t(receipt.MasterShopId)).Name};
    const std::string name = UiItem::ToName(entry.Item);
    // An item out of a set is titled by its own name, with the amount when there is more than one,
    // and the comment names the set it came in.
    if (content.ItemCategory == Types::ShopItemCategory::SetItem) {
        entry.Title = Text::Format(item.Amount > 1 ? NameAndAmount : Name, name, item.Amount);
        AddLine(entry.Comment, Text::Format(OutOfSet, content.Name));
    } else {
        // The name of the shop content goes first. The item's own name steps in only when that is
        // empty.
        entry.Title = Text::Format(Name, content.Name.empty() ? name : content.Name);
    }
    const bool isAtLastLevel = item.ItemLostReason == ReachCollectionBonusLevelMax;
    // These two reasons add two lines, first why something was lost and then how much. Any other
    // reason adds none.
    if (isAtLastLevel || item.ItemLostReason == ReachPossessionLimit) {
        AddLine(entry.Comment, Text::Reference(isAtLastLevel ? LostAtLastLevel : LostAtFullBag));
        AddLine(entry.Comment, Text::Format(Lost, name, item.LostAmount));
    }
    return entry;
}

HistoryEntry EntryOf(const Types::GachaReceipt& receipt) {
    using Text = UiCommunicationText;
    const auto describe = [](int32_t textId, const Types::DistributableObject& item) {
        return Text::Format(textId, UiItem::ToName(item), item.Amount);
    };
    // Filled by position: item, title, date, comment. Three of these are strings, so a changed
    // order of the members in HistoryEntry would swap texts without a compile error.
    HistoryEntry entry{receipt.GachaDrawItem, describe(Prize, receipt.GachaDrawItem),
                       Text::Reference(DrawnAt) + "　" +
                           FormatDate(Text::Reference(DatePattern), Clock::LocalTime(receipt.ReceivedAt)),
                       receipt.GachaName};
    for (const auto& item : receipt.ObtainedOmakeItems) AddLine(entry.Comment, describe(Bonus, item));
    // Coins arrive as a bare number. They are wrapped as an item without a master ID so that
    // describe can name them like the rest.
    if (receipt.ObtainedGuildCoin > 0)
        AddLine(entry.Comment,
                describe(Coins, {Types::ItemCategory::GuildCoin, {}, receipt.ObtainedGuildCoin}));
    // A replacement may be present with an amount of 0, which is not worth a line.
    if (receipt.Replaced && receipt.Replaced->Amount > 0)
        AddLine(entry.Comment, describe(Replaced, *receipt.Replaced));
    return entry;
}

// It grows with its comment.
class HistoryListItemView final : public Component {
  public:
    Ref<RewardCardView> cardView;
    Ref<TextElement> nameText, dateText, commentText;
    FIELDS(cardView, nameText, dateText, commentText);

    void Setup(const HistoryEntry& entry) {
        nameText->SetText(entry.Title);
        dateText->SetText(entry.Date);
        commentText->SetText(entry.Comment);
        // The row may have shown another item, and this one may have no card.
        cardView->Release();
        const Types::DistributableObject& item = entry.Item;
        Start(cardView->SetupReward(item.Category, int32_t(item.MasterId.value_or(-1)), item.Amount));
    }
};
COMPONENT(HistoryListItemView);

// Lists the receipts that this request of the mediator brings.
template <class Mediator, auto Request>
class HistoryWindow : public ListPopup {
  public:
    void OnStart() override { Start(Load()); }

  private:
    Routine<> Load() {
        Busy busy;
        World::Receiver<Mediator> receiver;
        receiver.Register();
        // Request is a pointer to a member, and the built-in ->* needs a plain pointer on its
        // left. Calling operator-> by name gets that pointer out of the receiver.
        const auto receipts = co_await World::Loaded(Ask(receiver.operator->()->*Request), [&] {
            ShowFailure();
            busy.Hide();
        });
        if (!receipts) co_return;
        // Must come before ShowRows, which is told the number of entries: BuildRow reads them with
        // at().
        _entries = ToHistory(*receipts);
        ShowRows(_entries.size());
    }

    VirtualRow* BuildRow(VirtualList& list, int index) override {
        VirtualRow* const row = list.NewRow(0);
        Need(row->Object().Get<HistoryListItemView>()).Setup(_entries.at(size_t(index)));
        return row;
    }

    std::vector<HistoryEntry> _entries;
};

struct ShopHistoryStationaryState final
    : HistoryWindow<World::ShopMediator, &World::ShopMediator::RequestShopHistoryHandler> {};
COMPONENT(ShopHistoryStationaryState);

struct GachaHistoryStationaryState final
    : HistoryWindow<World::GachaMediator, &World::GachaMediator::RequestGachaHistoryHandler> {};
COMPONENT(GachaHistoryStationaryState);

}

std::vector<HistoryEntry> ToHistory(const std::vector<Types::ShopReceipt>& receipts) {
    std::vector<HistoryEntry> entries;
    for (const Types::ShopReceipt& receipt : receipts) {
        for (const Types::ShopReceiptItem& item : receipt.ReceiptItems) {
            // The limit counts items, not receipts, so it can cut a receipt short: with 3 items in
            // each, 33 receipts make 99 rows and the 34th adds only its first item.
            if (entries.size() == MostPurchases) return entries;
            entries.push_back(EntryOf(receipt, item));
        }
    }
    return entries;
}

// One row for each draw receipt, in the order received and without the limit that purchases have.
std::vector<HistoryEntry> ToHistory(const std::vector<Types::GachaReceipt>& receipts) {
    std::vector<HistoryEntry> entries;
    for (const Types::GachaReceipt& receipt : receipts) entries.push_back(EntryOf(receipt));
    return entries;
}

}
