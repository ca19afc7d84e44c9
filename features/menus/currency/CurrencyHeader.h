#pragma once

#include "network/records/Shops.h"
#include "platform/scene/ComponentFields.h"
#include "ui/cards/OwnedAmount.h"
#include "world/mediators/currency/PlayerCurrencyBagMediator.h"

namespace Tovanel::UI {

using namespace Platform;

class UITextReference;

// With its separators.
std::string AmountText(OwnedAmount amount);
// Shows the amount in a text with a RunningNumber, which runs there from the former one.
void RunAmount(UITextReference& text, OwnedAmount amount);

void OpenPurchaseWindow(Types::PurchaseRoute route);

// What the headers of currencies share: while active they follow the player's amounts, and tell the world
// when guild coins have expired.
class CurrencyHeader : public Component {
  public:
    // Stands for the master id that a currency lacks.
    static constexpr int32_t NoMasterId = -1;

    void OnDisabled() override;

    FIELDS(_purchaseWindowFrom);

  protected:
    // False while there is no world. A second time changes nothing.
    bool Initialize();
    void UpdateCurrency(Types::ItemCategory category, int32_t masterId);
    virtual void ApplyValue(Types::ItemCategory category, int32_t masterId, OwnedAmount amount) = 0;

    Types::PurchaseRoute _purchaseWindowFrom = Types::PurchaseRoute::GeneralInformation;

  private:
    void OnReceiveCurrencyItemNotify(Types::ItemCategory category, int32_t masterId, int64_t num,
                                     int64_t nextRevokingNum, int64_t nextExpireAt);
    Routine<> WatchExpiry(int64_t nextExpireAt);

    World::Receiver<World::PlayerCurrencyBagMediator> _bag;
    RoutineSlot _expiryWatch;
};

}
