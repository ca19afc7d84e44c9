#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Date.h"
#include "platform/core/Fields.h"

namespace QuelorLink {

// A product as the device's store describes it.
struct ProductInfo {
    static constexpr int64_t MicrosOfOne = 1'000'000;

    std::string ProductId;
    std::string Title;
    std::string LocalizedPrice;
    int64_t PriceMicros = 0;
    std::string Description;
    FIELDS(ProductId, Title, LocalizedPrice, PriceMicros, Description);

    bool IsValid() const { return !ProductId.empty() && PriceMicros >= 0; }
    std::string ToString() const;
};

struct ProductsInfo {
    std::vector<ProductInfo> Products;
    FIELDS(AS(Products, "products"));
};
using FetchedProductInfo = ProductsInfo;

// Paid and free points. Sums wrap around at 32 bits.
struct MixedPoints {
    int32_t HardCurrency = 0;
    int32_t SoftCurrency = 0;

    int32_t TotalPoints() const;
    // Debts in one part take nothing from the other.
    int32_t ConsumablePoints() const;
    MixedPoints operator+(const MixedPoints& other) const;
    MixedPoints operator-(const MixedPoints& other) const;
    bool operator==(const MixedPoints&) const = default;
    int32_t GetHashCode() const { return SoftCurrency ^ int32_t(uint32_t(HardCurrency) * 397u); }
    std::string ToString() const;
};

struct PointEntry {
    int32_t Points = 0;
    std::string Wallet;
    std::string CurrencyCode;
    bool IsSoftCurrency = false;
    FIELDS(AS(Points, "points"), AS(Wallet, "wallet"), AS(CurrencyCode, "currency_code"),
           AS(IsSoftCurrency, "soft_currency"));

    MixedPoints Mixed() const { return IsSoftCurrency ? MixedPoints{0, Points} : MixedPoints{Points, 0}; }
    std::string ToString() const;
};

struct Balance {
    std::vector<PointEntry> points;
    FIELDS(points);

    // The text is a list of entries; any other gives none.
    static std::optional<Balance> FromJson(std::string_view json);
    std::string ToString() const;

    // Paid points count from the named wallet, free ones from every wallet of the currency.
    MixedPoints GetPoints(std::string_view currencyCode, std::string_view wallet) const;
    // Each once, in the order of their first entries.
    std::vector<std::string> CurrencyCodes() const { return Distinct(&PointEntry::CurrencyCode); }
    std::vector<std::string> Wallets() const { return Distinct(&PointEntry::Wallet); }

  private:
    std::vector<std::string> Distinct(std::string PointEntry::* field) const;
};

// What a player of this age may spend in a month, and has spent.
struct PurchaseRestriction {
    std::string AgeName = "?";
    int32_t Limit = 0;
    int32_t Total = 0;
    int32_t Balance = 0;
    std::string ResetAtString;
    FIELDS(AS(AgeName, "age_name"), AS(Limit, "limit"), AS(Total, "total"), AS(Balance, "balance"),
           AS(ResetAtString, "reset_at"));

    // Throws where the server's text is no date and time.
    Platform::CalendarTime ResetAt() const;
    std::string ToString() const;
};

// One purchase, from its order to the store's receipt.
struct Delivery {
    std::string LinkOrderId;
    std::string ProductId;
    std::string StoreType;
    std::string Receipt;
    std::string StoreTransactionId;
    std::string AndroidItemType;
    std::string Signature;
    std::string PurchaseToken;
    std::string LinkOrderIdStoredType;
    FIELDS(LinkOrderId, ProductId, StoreType, Receipt, StoreTransactionId, AndroidItemType, Signature,
           PurchaseToken, LinkOrderIdStoredType);

    // Without what proves the payment.
    std::string ToString() const;
};

}
