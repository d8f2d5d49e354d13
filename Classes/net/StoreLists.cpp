#include "net/StoreLists.h"

#include <algorithm>

namespace {

// The texts of a record from the wire may lack their end.
template <class Record>
Record withEndedTexts(Record record)
{
    record.productId[sizeof record.productId - 1] = '\0';
    record.priceText[sizeof record.priceText - 1] = '\0';
    return record;
}

template <class Record>
std::vector<Record> firstOf(std::span<const Record> records, std::size_t max)
{
    const auto kept = records.first(std::min(records.size(), max));
    std::vector<Record> list(kept.size());
    std::transform(kept.begin(), kept.end(), list.begin(), withEndedTexts<Record>);
    return list;
}

}

void StoreLists::SetCashItemInfoList(std::span<const ST_CashItemInfo> records)
{
    products_ = firstOf(records, kMaxProducts);
}

void StoreLists::AddTempDurationCashItemInfo(const ST_CashItemInfo& record)
{
    incomingDurations_.push_back(record);
}

void StoreLists::CopyDurationCashItemInfo()
{
    durations_ = firstOf<ST_CashItemInfo>(incomingDurations_, kMaxProducts);
}

void StoreLists::AddTempCashItemPackageInfo(const ST_CashItemPackageInfo& record)
{
    incomingPackages_.push_back(record);
}

void StoreLists::CopyCashItemPackageInfo()
{
    packages_ = firstOf<ST_CashItemPackageInfo>(incomingPackages_, kMaxPackages);
}

ST_CashItemPackageInfo* StoreLists::FindCashItemPackageInfo(int packageByte)
{
    const auto found = std::find_if(
        packages_.begin(), packages_.end(), [&](const auto& package) { return package.packageByte == packageByte; });
    return found == packages_.end() ? nullptr : &*found;
}

void StoreLists::SetPurchaseCashItemInfo(const ST_CashItemInfo* product)
{
    product_ = product ? std::optional(*product) : std::nullopt;
    package_.reset();
    isPurchasing_ = false;
}

void StoreLists::SetPurchaseCashItemPackageInfo(const ST_CashItemPackageInfo* package)
{
    package_ = package ? std::optional(*package) : std::nullopt;
    product_.reset();
    isPurchasing_ = false;
}
