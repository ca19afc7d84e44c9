#pragma once

#include "features/equipment/deck/WeaponDeckEditCardModel.h"
#include "ui/cards/sorting/SortFilter.h"

namespace Tovanel::UI {

// How the player has the stock filtered and sorted, and what each choice means for its cards.
struct WeaponDeckEditSortFilterSetting {
    WeaponDeckEditSortFilterSetting();

    DeckCards Process(DeckCards cards) const;

    const std::shared_ptr<UI::SortFilterSetting> SortFilterSetting;
    const UI::FilterItemFuncs<DeckCard::Ptr> FilterItemFuncs;
    const UI::SortItemFuncs<DeckCard::Ptr> SortItemFuncs;
};

}
