#pragma once

#include <string>

#include "network/records/Shops.h"

namespace Tovanel::UI {

// What became of a gift that could not simply be received; else empty.
std::string GiftNote(const Types::GiftReceipt& receipt);

}
