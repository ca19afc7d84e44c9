/*
 * Fills one row of the store from a product and then keeps it current. Setup copies what later
 * calls need, writes the texts and ends in UpdateDisplay, which runs again on each update because
 * the time left in a sale moves on. A tap hands the stored product id to the delegate given to
 * Setup. The remaining count and the sales term together decide whether the row is greyed out and
 * with what reason.
 */
#include "features/account/PurchaseProductView.h"

#include "data/masterdata/Icons.h"
#include "data/masterdata/Items.h"
#include "data/masterdata/MasterDataTable.h"
#include "network/ServerTime.h"
#include "platform/scene/ComponentFields.h"
#include "ui/widgets/ScheduleTexts.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

COMPONENT(PurchaseProductView);

namespace {

constexpr int32_t PriceTextId = 10010000, RemainTextId = 10010001, DaysLeftTextId = 10010010,
                  BonusTextId = 10010030;
constexpr int32_t SaleEndedTextId = 10010020, SoldOutTextId = 10010021, GuildCoinTextId = 10030014;

std::string Text(int32_t id, const auto&... arguments) {
    return UiText::Format(UiTextType::UiPurchaseText, id, arguments...);
}

std::string NameOfBonus(const Types::DistributableObject& item) {
    const auto& tables = Data::Master();
    const int32_t id = int32_t(item.MasterId.value_or(-1));
    if (item.Category == Types::ItemCategory::ExperienceMaterial)
        return tables.ExperienceMaterialTable->FindOrDefault(id).Name;
    if (item.Category == Types::ItemCategory::Ticket) return tables.TicketTable->FindOrDefault(id).Name;
    return item.Category == Types::ItemCategory::GuildCoin
               ? UiText::Format(UiTextType::UiCommonText, GuildCoinTextId)
               : "";
}

}

void PurchaseProductView::OnCreated() {
    Wire(_purchaseButton, WhileAlive(*this, [this] { _onClick(_productId); }));
}

void PurchaseProductView::Setup(const Types::Product& product, Delegate<void(const std::string&)> onClick) {
    const auto& tables = Data::Master();
    const auto& limit = product.PurchaseCountLimit;
    _productId = product.Id;
    _name = product.Name;
    _priceAmount = product.Price;
    // A limit of 5 with 3 bought leaves 2. The difference is held at 0 because a count past the
    // limit, say 6 of 5, would give -1, which means Unlimited.
    _remainCount = limit ? std::max<int64_t>(limit->MaxCount - limit->Count, 0) : Unlimited;
    _productSalesTerm = product.SalesTerm;
    _onClick = std::move(onClick);

    _productName->SetText(product.Name);
    _price->SetText(Text(PriceTextId, product.Price));
    if (const auto* icon = tables.PurchaseIconTable->Find(int32_t(product.IconVisualKitId)))
        _icon->Setup(icon->IconPath);

    std::string description = product.Description;
    const auto& bonus = product.PurchaseBonus;
    // The list must not be empty, since its first item is read below. Only that item is named in
    // the description.
    const bool hasBonus = bonus && bonus->IconVisualKitId > 0 && !bonus->Items.empty();
    _omakeParent->SetActive(hasBonus);
    if (hasBonus) {
        if (const auto* icon = tables.PurchaseOmakeIconTable->Find(int32_t(bonus->IconVisualKitId)))
            _omakeImage->Setup(icon->IconPath);
        description += Text(BonusTextId, NameOfBonus(bonus->Items.front()), bonus->Items.front().Amount);
    }
    _description->SetText(std::move(description));
    _remainParent->SetActive(_remainCount > 0);
    _remain->SetText(Text(RemainTextId, _remainCount));
    UpdateDisplay();
}

void PurchaseProductView::ConsumeRemainCount() {
    // Unlimited and sold out both stay as they are. The count falls before it is written, so 3
    // becomes a text with 2; the greying out at 0 is left to the next UpdateDisplay.
    if (_remainCount > 0) _remain->SetText(Text(RemainTextId, --_remainCount));
}

void PurchaseProductView::UpdateListOrder() {
    if (_remainCount == 0) Object().MoveToLast();
}

void PurchaseProductView::UpdateDisplay() {
    // Without a sales term left is 0 too, which hides the period. That is why the test for an
    // ended sale asks for the term as well.
    const int64_t left = _productSalesTerm ? _productSalesTerm->EndAt - App::ServerNow() : 0;
    _campaignBadge->SetActive(_productSalesTerm.has_value());
    _salesPeriodParent->SetActive(left > 0);
    if (left > 0)
        _salesPeriod->SetText(ScheduleTexts::TimeLeft(left, UiTextType::UiPurchaseText, DaysLeftTextId));
    // An ended sale goes before sold out: a row that is both gives the end of the sale as its
    // reason.
    if (_productSalesTerm && left <= 0) return Disable(SaleEndedTextId);

    _remainParent->SetActive(_remainCount > 0);
    if (_remainCount == 0) {
        Disable(SoldOutTextId);
    } else {
        _disableParent->SetActive(false);
    }
}

void PurchaseProductView::Disable(int32_t reasonTextId) {
    _disableReason->SetText(Text(reasonTextId));
    _disableParent->SetActive(true);
}

}
