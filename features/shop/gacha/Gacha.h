#pragma once

#include "features/shop/OfferScreen.h"
#include "network/records/Gachas.h"
#include "ui/cards/UiItem.h"

namespace Tovanel::UI {

namespace Gacha {

inline const std::string PictureFolder = "Assets/Tovanel/UI/Icons/Gacha/";
inline constexpr int32_t ContentStopDialogId = 150010010;

inline Routine<> ContentStopNoticeDialogRoutine() { return ShowOfferNotice(ContentStopDialogId); }
inline Routine<> ClosingNoticeDialogRoutine() { return ShowOfferNotice(150010020); }
int32_t RefusalDialogId(Types::GachaResultCode code);

// The currency of a payment.
UI::ItemValue ItemValue(const Types::GachaPayment& self);

// Writes value / percent, rounded half up to so many decimals at most. Percent is a power of ten.
std::string ProbabilityStr(int64_t value, int64_t percent, int32_t fractionDigitCount);
inline std::string ProbabilityStr10000(int64_t value, int32_t fractionDigit) {
    return ProbabilityStr(value, 10'000, fractionDigit);
}

}

// What the pages of the gacha screen share.
class GachaSharedValue final : public UIBehaviour {
  public:
    // The newest first.
    std::vector<Types::Gacha> w_nowGachaList;
    std::optional<Types::Gacha> w_selectGacha;
    std::vector<Types::GachaPickup> w_selectPickups;

    void InitializeGachaList(std::vector<Types::Gacha> gachas) { w_nowGachaList = std::move(gachas); }
    // One that is not in the list changes nothing.
    void UpdateGachaList(const Types::Gacha& gacha);
    void SelectGacha(std::optional<Types::Gacha> gacha, std::vector<Types::GachaPickup> pickups);

    FIELDS_AFTER(UIBehaviour);
};

// For GachaIdTransition, into the page of rates.
struct IGachaIdGet {
    virtual int64_t GetGachaId() = 0;
};

}
