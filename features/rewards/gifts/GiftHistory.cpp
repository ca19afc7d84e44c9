/*
 * Lists the gifts a player has received and words the note for a gift that did not arrive whole.
 * On start the popup registers with the mediator, asks for the history and keeps the receipts. The
 * list then asks for rows by index, and a row is filled from the receipt at that index. GiftNote
 * works from the receipt and the text tables alone, so it can be called without the window.
 */
#include "features/rewards/gifts/GiftHistory.h"

#include "app/session/ProcessingScreen.h"
#include "features/rewards/RewardCardView.h"
#include "platform/frame/Clock.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"
#include "ui/framework/windows/ListPopup.h"
#include "world/mediators/Asking.h"
#include "world/mediators/shops/GiftMediator.h"

namespace Tovanel::UI {

namespace {

enum TextId : int32_t {
    NameAndAmount = 10061010,
    DatePattern = 10061030,
    Expired = 10061040,
    PartlyLost = 10061050,
    PartlyReplaced = 10061060,
    AllReplaced = 10061070,
    AllLost = 10061080,
};

class GiftHistoryListItemView final : public Component {
  public:
    Ref<RewardCardView> cardView;
    Ref<TextElement> nameText, dateText, commentText, noteText;
    FIELDS(cardView, nameText, dateText, commentText, noteText);

    void Setup(const Types::GiftReceipt& receipt) {
        const Types::DistributableObject& gift = receipt.GiftItem;
        nameText->SetText(UiCommunicationText::Format(NameAndAmount, UiItem::ToName(gift), gift.Amount));
        dateText->SetText(
            FormatDate(UiCommunicationText::Reference(DatePattern), Clock::LocalTime(receipt.ReceivedAt)));
        ShowIfAny(*commentText, receipt.GiftMessage);
        ShowIfAny(*noteText, GiftNote(receipt));
        // The row may have shown another gift, and this one may have no card.
        cardView->Release();
        // A gift without a master ID is passed on as -1. The card fills in a routine of its own,
        // and the texts do not wait for it.
        Start(cardView->SetupReward(gift.Category, int32_t(gift.MasterId.value_or(-1)), gift.Amount));
    }

  private:
    static void ShowIfAny(TextElement& label, const std::string& text) {
        label.SetText(text);
        // Set both ways, because a reused row may have hidden the label for its last gift.
        label.Object().SetActive(!text.empty());
    }
};
COMPONENT(GiftHistoryListItemView);

// Lists the gifts that were received, or says that the server has failed.
class GiftHistoryStationaryState final : public ListPopup {
  public:
    void OnStart() override { Start(Load()); }

  private:
    Routine<> Load() {
        World::Receiver<World::GiftMediator> gifts;
        gifts.Register();
        Busy busy;
        const auto history = co_await World::Loaded(Ask(gifts->RequestGiftHistory), [&] {
            ShowFailure();
            busy.Hide();
        });
        if (!history) co_return;
        // The receipts must be in place before the rows are shown: BuildRow indexes them with
        // at(), which throws when the index is out of range.
        _receipts = *history;
        ShowRows(_receipts.size());
    }

    VirtualRow* BuildRow(VirtualList& list, int index) override {
        VirtualRow* const row = list.NewRow(0);
        Need(row->Object().Get<GiftHistoryListItemView>()).Setup(_receipts.at(size_t(index)));
        return row;
    }

    std::vector<Types::GiftReceipt> _receipts;
};
COMPONENT(GiftHistoryStationaryState);

}

// Chooses the text by result first and by amounts after that. At the limit, 3 obtained and 2 lost
// gives PartlyLost with 3; 3 obtained and 2 replaced with none lost gives PartlyReplaced; 0
// obtained and 5 replaced gives AllReplaced; 0 of both gives AllLost.
std::string GiftNote(const Types::GiftReceipt& receipt) {
    using Text = UiCommunicationText;
    if (receipt.Result == Types::GiftReceiptResult::Expired) return Text::Reference(Expired);
    if (receipt.Result != Types::GiftReceiptResult::ReachLimit) return {};
    // A missing part counts as 0. An amount above 0 therefore proves that the optional holds a
    // value, and the dereferences below rely on that.
    const auto amountOf = [](const auto& item) { return item ? item->Amount : 0; };
    const int64_t obtained = amountOf(receipt.Obtained), replaced = amountOf(receipt.Replaced);
    // This comes before the look at replacements, so a gift that was partly lost and partly
    // replaced is described by its loss.
    if (obtained > 0 && amountOf(receipt.Lost) > 0)
        return Text::Format(PartlyLost, UiItem::ToName(*receipt.Obtained), obtained);
    if (replaced < 1) return Text::Reference(AllLost);
    const std::string replacement = UiItem::ToName(*receipt.Replaced);
    if (obtained < 1) return Text::Format(AllReplaced, replacement, replaced);
    return Text::Format(PartlyReplaced, UiItem::ToName(*receipt.Obtained), obtained, replacement, replaced);
}

}
