#pragma once

#include "features/menus/currency/CurrencyHeader.h"
#include "ui/widgets/UIButton.h"
#include "ui/widgets/UITextReference.h"

namespace Tovanel::UI {

// The bought currency and the guild coins, and the way to the store: the template ui/menus/Currencies.
class HaveCurrencyView final : public CurrencyHeader {
  public:
    void OnCreated() override;
    void OnEnabled() override { _following.Start(*this, Follow()); }
    void OnDisabled() override;

    FIELDS_AFTER(CurrencyHeader, _textRozizIvuvo, _textGuildCoin, _purchaseButton);

  private:
    Routine<> Follow();
    void ApplyValue(Types::ItemCategory category, int32_t masterId, OwnedAmount amount) override;

    Ref<UITextReference> _textRozizIvuvo, _textGuildCoin;
    Ref<UIButton> _purchaseButton;

    RoutineSlot _following;
};

}
