#pragma once

#include <cstdint>
#include <optional>

#include "platform/core/Format.h"
#include "platform/core/Routine.h"
#include "ui/cards/UiCommonText.h"
#include "ui/cards/UiItem.h"

namespace Tovanel::UI {

// How much the player has of something, as far as the servers have told. One that is unknown is never taken
// for none: texts show a dash, and it is short of nothing, since the servers judge what is enough.
class OwnedAmount {
  public:
    OwnedAmount() = default;
    OwnedAmount(int64_t amount) : _amount(amount) {}

    bool IsShortOf(int64_t needed) const { return _amount && *_amount < needed; }
    // Null while it is unknown.
    const int64_t* IfKnown() const { return _amount ? &*_amount : nullptr; }

    operator Platform::FormatArgument() const {
        return _amount ? Platform::FormatArgument(*_amount) : Platform::FormatArgument(UnknownText());
    }

  private:
    std::optional<int64_t> _amount;
};

// Of what is counted and not collected: coins, tickets, whetstones, gems.
Platform::Routine<OwnedAmount> AskOwnedAmount(ItemValue currency);

}
