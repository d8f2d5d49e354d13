#pragma once

#include "data/StoreRecords.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

// A catalogue of store packages by category, kept by their unique number.
class CCashItemPackageMgr {
public:
    using Packages = std::map<std::int64_t, ST_CashItemPackageInfo>;

    struct ShownPackage {
        std::uint8_t packageByte;
        std::int32_t hours; // of sale after the condition
    };

    // False when the category is unknown or already holds the number.
    bool AddCashItemInfo(std::uint8_t category, const ST_CashItemPackageInfo& package);
    bool AddCashItemInfo(const ST_CashItemPackageInfo& package) { return AddCashItemInfo(package.category, package); }
    bool UpdateCashItemInfo(const ST_CashItemPackageInfo& package);
    bool DeleteCashItemInfo(std::uint8_t category, std::int64_t number);

    bool IsExistCashItemInfo(std::uint8_t category, std::int64_t number) const;
    bool IsExistCashItemInfo(const ST_CashItemPackageInfo& package) const;

    const ST_CashItemPackageInfo* GetCashItemPackageInfo(std::uint8_t category, std::int64_t number) const;
    const ST_CashItemPackageInfo* GetCashItemPackageInfo(std::uint8_t category, const char* productId) const;
    const ST_CashItemPackageInfo* GetCashItemPackageInfo(
        std::uint8_t category, std::uint8_t packageByte, std::int32_t time) const;
    const Packages* GetCashItemInfoList(std::uint8_t category) const;

    // The packages that show themselves once a condition of this kind and value is met.
    std::vector<ShownPackage> GetShowConditionCashItemPackageUniqueNumberList(
        std::uint8_t kind, std::int32_t value) const;

    void CashItemPackageClear();

private:
    std::array<Packages, 8> m_categories;
};
