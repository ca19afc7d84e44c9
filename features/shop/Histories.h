#pragma once

#include <string>
#include <vector>

#include "network/records/Gachas.h"
#include "network/records/Shops.h"

namespace Tovanel::UI {

// One row of the history of purchases, or of draws.
struct HistoryEntry {
    Types::DistributableObject Item;
    std::string Title, Date, Comment;
};

// One for each thing that was bought, and a hundred at most.
std::vector<HistoryEntry> ToHistory(const std::vector<Types::ShopReceipt>& receipts);
std::vector<HistoryEntry> ToHistory(const std::vector<Types::GachaReceipt>& receipts);

}
