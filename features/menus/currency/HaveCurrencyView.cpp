/*
 * Keeps two currency labels up to date while the view is enabled: Follow waits until Initialize
 * succeeds, then asks for both amounts, and ApplyValue sets the matching label running, passing
 * over other categories.
 */
#include "features/menus/currency/HaveCurrencyView.h"

#include "platform/core/Waits.h"
#include "ui/widgets/Wire.h"

namespace Tovanel::UI {

using Types::ItemCategory;

COMPONENT(HaveCurrencyView);

void HaveCurrencyView::OnCreated() {
    Wire(_purchaseButton, WhileAlive(*this, [this] { OpenPurchaseWindow(_purchaseWindowFrom); }));
}

void HaveCurrencyView::OnDisabled() {
    // The wait may still be going on, and would otherwise poll Initialize on a disabled view.
    _following.Stop();
    CurrencyHeader::OnDisabled();
}

Routine<> HaveCurrencyView::Follow() {
    // A panel of the field is there before its world.
    co_await Until([this] { return Initialize(); });
    UpdateCurrency(ItemCategory::GuildCoin, NoMasterId);
    UpdateCurrency(ItemCategory::RozizIvuvo, NoMasterId);
}

void HaveCurrencyView::ApplyValue(ItemCategory category, int32_t, OwnedAmount amount) {
    if (category == ItemCategory::GuildCoin) RunAmount(*_textGuildCoin, amount);
    if (category == ItemCategory::RozizIvuvo) RunAmount(*_textRozizIvuvo, amount);
}

}
