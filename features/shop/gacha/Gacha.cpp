/*
 * Finds the dialog for a refused draw, turns a payment into a currency, writes rates as text and
 * keeps the shared gacha list and selection. The list and the selection hold separate copies, so a
 * caller that wants both changed has to set both.
 */
#include "features/shop/gacha/Gacha.h"

#include "data/records/RecordConverters.h"

namespace Tovanel::UI {

COMPONENT(GachaSharedValue);

int32_t Gacha::RefusalDialogId(Types::GachaResultCode code) {
    using Code = Types::GachaResultCode;
    constexpr int32_t firstDialogId = 150020000;
    if (code == Code::ContentStop) return ContentStopDialogId;
    // A value that has no name in the enum counts as Failure.
    return firstDialogId + int32_t(FromName<Code>(NameOf(code)) ? code : Code::Failure);
}

ItemValue Gacha::ItemValue(const Types::GachaPayment& self) {
    return {Data::ToItemCategory(self.GachaConsumedItemCategory),
            int32_t(self.GachaConsumedItemMasterId.value_or(-1))};
}

std::string Gacha::ProbabilityStr(int64_t value, int64_t percent, int32_t fractionDigitCount) {
    int64_t step = percent;
    for (int32_t i = 0; i < fractionDigitCount; ++i) step /= 10;
    // With 12350, 10000 and 2 digits the step is 100, the rest of 50 rounds up to 12400, and the
    // text is 1.24. Testing the step first also avoids a division by zero when more digits are
    // asked for than percent has.
    if (step >= 10 && value % step >= step / 2) value += step - value % step;
    // The leading 1 keeps the zeros behind it.
    const std::string decimals =
        std::to_string(percent + value % percent).substr(1, size_t(std::max(fractionDigitCount, 0)));
    return std::to_string(value / percent) + (decimals.empty() ? "" : "." + decimals);
}

void GachaSharedValue::UpdateGachaList(const Types::Gacha& gacha) {
    if (auto* const known = FirstWith(w_nowGachaList, &Types::Gacha::MasterGachaId, gacha.MasterGachaId))
        *known = gacha;
}

void GachaSharedValue::SelectGacha(std::optional<Types::Gacha> gacha,
                                   std::vector<Types::GachaPickup> pickups) {
    w_selectGacha = std::move(gacha);
    w_selectPickups = std::move(pickups);
}

}
