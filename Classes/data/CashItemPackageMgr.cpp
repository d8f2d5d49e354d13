/*
 * Stores packages in one ordered map for each category and finds them by number, by product id or
 * by the time of sale. Searches that don't use the number walk a map in ascending order, so the
 * lowest matching number wins. Pointers to a package stay valid while others are added or removed,
 * and end when it is deleted or its category is cleared.
 */
#include "data/CashItemPackageMgr.h"

#include "data/Lookup.h"

#include <cstring>

// The category argument picks the map, whatever package.category says. A number that is already
// there keeps its old package.
bool CCashItemPackageMgr::AddCashItemInfo(std::uint8_t category, const ST_CashItemPackageInfo& package)
{
    Packages* packages = entryAt(m_categories, category);
    return packages && packages->emplace(std::int64_t{package.uniqueNumber}, package).second;
}

// Adds the package when its number is new and overwrites it otherwise; false only means that the
// category has no map.
bool CCashItemPackageMgr::UpdateCashItemInfo(const ST_CashItemPackageInfo& package)
{
    Packages* packages = entryAt(m_categories, package.category);
    if (!packages)
        return false;
    (*packages)[std::int64_t{package.uniqueNumber}] = package;
    return true;
}

bool CCashItemPackageMgr::DeleteCashItemInfo(std::uint8_t category, std::int64_t number)
{
    Packages* packages = entryAt(m_categories, category);
    return packages && packages->erase(number) > 0;
}

bool CCashItemPackageMgr::IsExistCashItemInfo(std::uint8_t category, std::int64_t number) const
{
    return GetCashItemPackageInfo(category, number) != nullptr;
}

bool CCashItemPackageMgr::IsExistCashItemInfo(const ST_CashItemPackageInfo& package) const
{
    const ST_CashItemPackageInfo* known = GetCashItemPackageInfo(package.category, package.uniqueNumber);
    // Compares raw bytes, so the bytes behind the end of a text and any padding count as well. A
    // copy matches; a record with equal fields may not.
    return known && std::memcmp(known, &package, sizeof(package)) == 0;
}

const ST_CashItemPackageInfo* CCashItemPackageMgr::GetCashItemPackageInfo(
    std::uint8_t category, std::int64_t number) const
{
    const Packages* packages = entryAt(m_categories, category);
    return packages ? entryOf(*packages, number) : nullptr;
}

const ST_CashItemPackageInfo* CCashItemPackageMgr::GetCashItemPackageInfo(
    std::uint8_t category, const char* productId) const
{
    const Packages* packages = GetCashItemInfoList(category);
    if (!packages || !productId || !*productId)
        return nullptr;
    for (const auto& [number, package] : *packages)
        if (std::string_view(package.productId, strnlen(package.productId, sizeof(package.productId))) == productId)
            return &package;
    return nullptr;
}

const ST_CashItemPackageInfo* CCashItemPackageMgr::GetCashItemPackageInfo(
    std::uint8_t category, std::uint8_t packageByte, std::int32_t time) const
{
    const Packages* packages = entryAt(m_categories, category);
    if (!packages)
        return nullptr;
    // The start belongs to the sale and the end does not: with 100 to 200, a package is found at
    // 100 and 199 but not at 200.
    for (const auto& [number, package] : *packages)
        if (package.packageByte == packageByte && package.saleStart <= time && time < package.saleEnd)
            return &package;
    return nullptr;
}

const CCashItemPackageMgr::Packages* CCashItemPackageMgr::GetCashItemInfoList(std::uint8_t category) const
{
    // The array has slots 0 to 7; 0 and 7 give null here, and so does the search by product id.
    return category >= 1 && category <= 6 ? &m_categories[category] : nullptr;
}

std::vector<CCashItemPackageMgr::ShownPackage> CCashItemPackageMgr::GetShowConditionCashItemPackageUniqueNumberList(
    std::uint8_t kind, std::int32_t value) const
{
    std::vector<ShownPackage> shown;
    // Kind 0 and values below 1 stand for no condition; without this check they could match
    // packages that have none.
    if (kind == 0 || value <= 0)
        return shown;
    // Only category 1 is searched. A package without hours of sale after the condition is left
    // out.
    for (const auto& [number, package] : m_categories[1])
        if (package.endConditionKind == kind && package.endConditionValue == value && package.hoursAfterCondition > 0)
            shown.push_back({package.packageByte, package.hoursAfterCondition});
    return shown;
}

void CCashItemPackageMgr::CashItemPackageClear()
{
    for (std::size_t category = 0; category <= 6; ++category)
        m_categories[category].clear();
}
