/*
 * Keeps what the server lists for sale and a copy of what is being bought. Whole lists go straight
 * through received(), while timed products and packages gather in an incoming list until their
 * Copy call publishes them. received() also notes each server price by product id, so sentPrice()
 * still gives it after SetDisplayPrice() has overwritten the shown one.
 */
#include "net/StoreLists.h"

#include "lib/TextFormat.h"

#include <algorithm>

namespace {

// The texts of a record from the wire may lack their end.
template <class Record>
Record withEndedTexts(Record record)
{
    // The last byte is given up for the terminator, so a text that fills its whole field loses its
    // final character.
    record.productId[sizeof record.productId - 1] = '\0';
    record.priceText[sizeof record.priceText - 1] = '\0';
    return record;
}

}

template <class Record>
std::vector<Record> StoreLists::received(std::span<const Record> records, std::size_t max)
{
    // first() must not be asked for more than the span holds, hence the smaller of the two;
    // records beyond max are dropped.
    const auto kept = records.first(std::min(records.size(), max));
    std::vector<Record> list(kept.size());
    std::transform(kept.begin(), kept.end(), list.begin(), withEndedTexts<Record>);
    for (const Record& record : list)
        sentPrices_[record.productId] = record.priceText;
    return list;
}

std::string StoreLists::sentPrice(const std::string& productId) const
{
    const auto found = sentPrices_.find(productId);
    return found == sentPrices_.end() ? "" : found->second;
}

void StoreLists::SetCashItemInfoList(std::span<const ST_CashItemInfo> records)
{
    products_ = received(records, kMaxProducts);
}

void StoreLists::AddTempDurationCashItemInfo(const ST_CashItemInfo& record)
{
    incomingDurations_.push_back(record);
}

void StoreLists::CopyDurationCashItemInfo()
{
    // The record type is spelled out because a vector argument does not let the compiler deduce
    // the span's type.
    durations_ = received<ST_CashItemInfo>(incomingDurations_, kMaxProducts);
}

void StoreLists::AddTempCashItemPackageInfo(const ST_CashItemPackageInfo& record)
{
    incomingPackages_.push_back(record);
}

void StoreLists::CopyCashItemPackageInfo()
{
    packages_ = received<ST_CashItemPackageInfo>(incomingPackages_, kMaxPackages);
}

ST_CashItemPackageInfo* StoreLists::FindCashItemPackageInfo(int packageByte)
{
    const auto found = std::find_if(
        packages_.begin(), packages_.end(), [&](const auto& package) { return package.packageByte == packageByte; });
    // Points into packages_, so it dangles once CopyCashItemPackageInfo() replaces the list.
    return found == packages_.end() ? nullptr : &*found;
}

void StoreLists::SetPurchaseCashItemInfo(const ST_CashItemInfo* product)
{
    // Product and package exclude each other: setting one clears the other, and null clears both
    // along with the owed mark.
    product_ = product ? std::optional(*product) : std::nullopt;
    package_.reset();
    isPurchaseOwed_ = product;
}

void StoreLists::SetPurchaseCashItemPackageInfo(const ST_CashItemPackageInfo* package)
{
    package_ = package ? std::optional(*package) : std::nullopt;
    product_.reset();
    isPurchaseOwed_ = package;
}

void StoreLists::SetDisplayPrice(const std::string& productId, const std::string& price)
{
    const auto update = [&](auto& list) {
        for (auto& product : list)
            if (productId == product.productId) {
                const std::string fitting = text::cut(price, sizeof product.priceText - 1);
                // Zeros clear the tail of a longer old price and end the new one, since copy()
                // writes no terminator.
                std::fill(std::begin(product.priceText), std::end(product.priceText), '\0');
                fitting.copy(product.priceText, fitting.size());
            }
    };
    update(products_);
    update(packages_);
    update(durations_);
}

// With now 1000 and 2 hours, the sale ends at 1000 + 7200 = 8200. Packages with negative hours
// keep their end.
void StoreLists::StartPackageSales(int conditionKind, int conditionValue, std::int64_t now)
{
    for (ST_CashItemPackageInfo& package : packages_)
        if (package.endConditionKind == conditionKind && package.endConditionValue == conditionValue
            && package.hoursAfterCondition >= 0)
            package.saleEnd = static_cast<std::int32_t>(now + std::int64_t{package.hoursAfterCondition} * 3600);
}
