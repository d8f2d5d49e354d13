// The products of the store, as the game server lists them, and the one that is being bought. A base of GameContext.
#pragma once

#include "data/StoreRecords.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

class StoreLists {
public:
    static constexpr std::size_t kMaxProducts = 11;
    static constexpr std::size_t kMaxPackages = 90;

    void SetCashItemInfoList(std::span<const ST_CashItemInfo> records);
    std::span<const ST_CashItemInfo> GetCashItemInfoList() const { return products_; }

    // Timed products and packages arrive one by one and are copied when the list has ended.
    void ClearTempDurationCashItemInfo() { incomingDurations_.clear(); }
    void AddTempDurationCashItemInfo(const ST_CashItemInfo& record);
    void CopyDurationCashItemInfo();
    std::span<const ST_CashItemInfo> GetDurationCashItemInfoList() const { return durations_; }
    void ClearTempCashItemPackageInfo() { incomingPackages_.clear(); }
    void AddTempCashItemPackageInfo(const ST_CashItemPackageInfo& record);
    void CopyCashItemPackageInfo();
    std::span<const ST_CashItemPackageInfo> GetCashItemPackageInfoList() const { return packages_; }

    // The sale end may be worked out from a condition; null for an unknown package byte.
    ST_CashItemPackageInfo* FindCashItemPackageInfo(int packageByte);

    std::string sentPrice(const std::string& productId) const; // as the server wrote it
    // As the platform's store writes it for the player's country.
    void SetDisplayPrice(const std::string& productId, const std::string& price);
    // Packages that are sold for some hours once a condition is met.
    void StartPackageSales(int conditionKind, int conditionValue, std::int64_t now);

    // What is being bought is a copy: the lists may be replaced before the store answers. Null: nothing.
    void SetPurchaseCashItemInfo(const ST_CashItemInfo* product);
    void SetPurchaseCashItemPackageInfo(const ST_CashItemPackageInfo* package);
    const ST_CashItemInfo* GetPurchaseCashItemInfo() const { return product_ ? &*product_ : nullptr; }
    const ST_CashItemPackageInfo* GetPurchaseCashItemPackageInfo() const { return package_ ? &*package_ : nullptr; }
    // Whether it is still to be credited here: once, and not when the player's data was loaded since.
    bool TakePurchase() { return std::exchange(isPurchaseOwed_, false); }
    void SetPurchaseProductId(const std::string& id) { productId_ = id; }
    const std::string& GetPurchaseProductId() const { return productId_; }

private:
    std::vector<ST_CashItemInfo> products_;
    std::vector<ST_CashItemInfo> durations_;
    std::vector<ST_CashItemInfo> incomingDurations_;
    std::vector<ST_CashItemPackageInfo> packages_;
    std::vector<ST_CashItemPackageInfo> incomingPackages_;
    std::optional<ST_CashItemInfo> product_;
    std::optional<ST_CashItemPackageInfo> package_;
    bool isPurchaseOwed_ = false;
    std::string productId_;
    std::map<std::string, std::string> sentPrices_; // by product

    template <class Record>
    std::vector<Record> received(std::span<const Record> records, std::size_t max);
};
