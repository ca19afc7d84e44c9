#pragma once

#include <optional>
#include <vector>

#include "network/records/Obtained.h"

namespace Tovanel::UI {

// What a draw hands to its presentation, through GachaEffectOrderTransition.
struct GachaEffectOrder {
    static constexpr const char* WindowKey = "GachaEffectUI";

    // A row of GachaEffectSequenceTable, or -1.
    int32_t Id = -1;
    // The prize; the gacha's bonus items; what came with the payment.
    std::optional<Types::ObtainedItemSet> ObtainedDraw = {}, ObtainedOmake = {}, ObtainedAppendix = {};

    // The sets of a draw may come in several notifications.
    void Add(const Types::ObtainedItemSet* byGacha, const Types::ObtainedItemSet* byOmake,
             const Types::ObtainedItemSet* byAppendix);
    bool HasAny() const { return ObtainedDraw || ObtainedOmake || ObtainedAppendix; }
};
struct IGachaEffectOrderGet {
    virtual GachaEffectOrder GetGachaEffectOrder() = 0;
};

// One line below the card of a prize.
struct GachaObtainedItem {
    using Set = std::optional<Types::ObtainedItemSet>;

    Types::ObtainedReason Reason{};
    Types::ItemCategory Category{};
    int32_t Id = -1;
    int64_t Amount = 0;

    // What has the amount 0 is left out.
    static void AppendGachaObtainedItem(std::vector<GachaObtainedItem>& to, const Set& src);
    static std::vector<GachaObtainedItem> ToGachaObtainedItemList(const Set& first, const Set& second,
                                                                  const Set& third = {});
};

}
