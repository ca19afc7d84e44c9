/*
 * Keeps a currency display in step with the player's bag. Initialize registers with the bag and
 * listens for changes, UpdateCurrency asks for one amount, and the results of both reach the
 * derived class through ApplyValue. Guild coins that are due to expire also start a watch, which
 * tells the bag when their time has passed. OnDisabled ends both the listening and the watch.
 */
#include "features/menus/currency/CurrencyHeader.h"

#include "network/ServerTime.h"
#include "platform/core/Log.h"
#include "platform/core/Waits.h"
#include "ui/cards/UiCommonText.h"
#include "ui/framework/windows/OpenWindow.h"
#include "ui/widgets/Gauge.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

using Types::ItemCategory;

namespace {

constexpr int32_t AmountFormat = 10000062;

}

std::string AmountText(OwnedAmount amount) { return UiCommonText::Format(AmountFormat, amount); }

void RunAmount(UITextReference& text, OwnedAmount amount) {
    // The text's object must carry a RunningNumber, even for an unknown amount.
    RunningNumber& number = Need(text.Object().Get<RunningNumber>());
    if (const int64_t* const known = amount.IfKnown())
        return number.RunTo(*known, [](int64_t shown) { return AmountText(shown); });
    number.Forget();
    text.SetText(AmountText(amount));
}

void OpenPurchaseWindow(Types::PurchaseRoute route) {
    Log::Info(Format("Open purchase window : {0}", route));
    ShowWindow("PurchaseUI", nullptr, route);
}

bool CurrencyHeader::Initialize() {
    if (!_bag.Register()) return false;
    _bag.Hear(&World::PlayerCurrencyBagMediator::NotifyCurrencyItemHandler,
              Bind<&CurrencyHeader::OnReceiveCurrencyItemNotify>(this));
    return true;
}

void CurrencyHeader::OnDisabled() {
    _bag.Unregister();
    _expiryWatch.Stop();
}

void CurrencyHeader::UpdateCurrency(ItemCategory category, int32_t masterId) {
    _bag->RequestPlayerCurrencyItem(
        category, masterId,
        WhileAlive(*this,
                   [=, this](int64_t num, int64_t nextRevokingNum, int64_t nextExpireAt) {
                       OnReceiveCurrencyItemNotify(category, masterId, num, nextRevokingNum, nextExpireAt);
                   }),
        WhileAlive(*this, [=, this](int64_t) { ApplyValue(category, masterId, {}); }));
}

void CurrencyHeader::OnReceiveCurrencyItemNotify(ItemCategory category, int32_t masterId, int64_t num,
                                                 int64_t nextRevokingNum, int64_t nextExpireAt) {
    ApplyValue(category, masterId, num);
    // An answer to UpdateCurrency may arrive after OnDisabled has stopped the watch; the last test
    // keeps it from starting one again.
    if (category == ItemCategory::GuildCoin && nextRevokingNum > 0 && IsActiveAndEnabled())
        _expiryWatch.Start(*this, WatchExpiry(nextExpireAt));
}

Routine<> CurrencyHeader::WatchExpiry(int64_t nextExpireAt) {
    // Never inside the notification, which the answer to this one would repeat.
    co_await NextFrame();
    // The time must be past, not just reached: for 1000 the wait goes on at 1000 and ends at 1001.
    co_await Until([nextExpireAt] { return App::TryServerNow() > nextExpireAt; });
    _bag->NotifyPlayerCurrencyExpire(ItemCategory::GuildCoin);
}

}
