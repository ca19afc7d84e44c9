/*
 * Adds up point balances and renders purchase records as text. Balance::GetPoints filters the
 * entries by currency and wallet and sums them through MixedPoints, which keeps paid and free
 * points apart until a total is asked for. All sums go through Wrapped, and the records hold plain
 * values without shared state.
 */
#include "account/sdk/purchase/PurchaseRecords.h"

#include <algorithm>

#include "platform/core/Error.h"
#include "platform/core/Format.h"
#include "platform/system/Json.h"

namespace QuelorLink {

using namespace Platform;

namespace {

// Callers add in 64 bits first, so there is no signed overflow; 2147483647 + 1 comes out as
// -2147483648.
int32_t Wrapped(int64_t sum) { return int32_t(sum); }

}

std::string ProductInfo::ToString() const {
    // A PriceMicros of 1990000 prints as 1.99.
    return Format("ProductInfo[productId:{0} title:{1} price:{2} localizedPrice:{3} description:{4}]",
                  ProductId, Title, double(PriceMicros) / MicrosOfOne, LocalizedPrice, Description);
}

int32_t MixedPoints::TotalPoints() const { return Wrapped(int64_t(HardCurrency) + SoftCurrency); }

int32_t MixedPoints::ConsumablePoints() const {
    // With -50 paid and 30 free points this gives 30, where TotalPoints gives -20.
    return MixedPoints{std::max(HardCurrency, 0), std::max(SoftCurrency, 0)}.TotalPoints();
}

MixedPoints MixedPoints::operator+(const MixedPoints& other) const {
    return {Wrapped(int64_t(HardCurrency) + other.HardCurrency),
            Wrapped(int64_t(SoftCurrency) + other.SoftCurrency)};
}

MixedPoints MixedPoints::operator-(const MixedPoints& other) const {
    return {Wrapped(int64_t(HardCurrency) - other.HardCurrency),
            Wrapped(int64_t(SoftCurrency) - other.SoftCurrency)};
}

std::string MixedPoints::ToString() const { return Format("{0}({1})", HardCurrency, SoftCurrency); }

std::string PointEntry::ToString() const { return ToJson(*this); }

std::optional<Balance> Balance::FromJson(std::string_view json) {
    Balance balance;
    return Platform::FromJson(json, balance.points) ? std::optional(balance) : std::nullopt;
}

std::string Balance::ToString() const { return ToJson(*this); }

MixedPoints Balance::GetPoints(std::string_view currencyCode, std::string_view wallet) const {
    MixedPoints sum;
    for (const PointEntry& entry : points) {
        // A currency without entries leaves the sum at 0(0).
        if (entry.CurrencyCode == currencyCode && (entry.Wallet == wallet || entry.IsSoftCurrency))
            sum = sum + entry.Mixed();
    }
    return sum;
}

std::vector<std::string> Balance::Distinct(std::string PointEntry::* field) const {
    std::vector<std::string> distinct;
    for (const PointEntry& entry : points) {
        // Linear search keeps the order of first appearance, which suits short lists.
        if (std::ranges::find(distinct, entry.*field) == distinct.end()) distinct.push_back(entry.*field);
    }
    return distinct;
}

CalendarTime PurchaseRestriction::ResetAt() const {
    // Parts of a second and the zone may follow.
    const std::string_view text =
        std::string_view(ResetAtString).substr(0, std::size("yyyy-MM-dd HH:mm:ss") - 1);
    // The text is already cut to 19 characters, so a zone is dropped and not converted.
    for (const char* pattern : {"yyyy-MM-dd'T'HH:mm:ss", "yyyy-MM-dd HH:mm:ss", "yyyy-MM-dd"}) {
        if (const auto time = ParseDate(pattern, text)) return *time;
    }
    throw ArgumentError("This is no date and time: " + ResetAtString, "reset_at");
}

std::string PurchaseRestriction::ToString() const {
    // Throws as ResetAt does when reset_at cannot be read.
    return Format("age_name: {0} limit: {1} total: {2} balance: {3} reset_at: {4:yyyy/MM/dd HH:mm:ss}",
                  AgeName, Limit, Total, Balance, ResetAt());
}

std::string Delivery::ToString() const {
    const std::string text =
        Format("[Delivery {0} linkOrderId: {1} productId: {2}", StoreType, LinkOrderId, ProductId);
    return text + (StoreType == "app_store" ? " storeTransactionId: " + StoreTransactionId : "") + "]";
}

}
