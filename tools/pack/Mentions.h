#pragma once

#include <string>
#include <vector>

#include "tools/pack/Item.h"

namespace Data {
class MasterDataTable;
}

// What an asset names in a plain text, so that the game looks for it only when it is needed.
namespace Pack {

// The addresses in the rows.
void NoteMentions(Item& item, Data::MasterDataTable& master);

// What is sought and nobody offers, each with its file and line.
std::vector<std::string> CheckMentions(const std::vector<const Item*>& items);

}
