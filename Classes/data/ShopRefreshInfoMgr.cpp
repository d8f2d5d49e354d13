/*
 * Answers three questions about a shop: what a manual refresh costs, when its current list
 * expires, and how likely a secret shop is to open. One file fills all three tables, each indexed
 * by shop type. The manager looks up the type's entry and, for the closing time, passes the
 * opening duration on to the entry that knows the refresh hours. Hours are taken on the server's
 * wall clock, while the times passed in and out are plain time_t values.
 */
#include "data/ShopRefreshInfoMgr.h"

#include "data/PropertyReader.h"
#include "lib/ServerWallClock.h"

using table::readInto;
using table::Record;

namespace {

CUnitRefreshInfo readPrice(const Record& r)
{
    CUnitRefreshInfo price;
    readInto(r, "count", price, &CUnitRefreshInfo::setCntRefresh);
    readInto(r, "point", price, &CUnitRefreshInfo::setPoint);
    readInto(r, "pointType", price, &CUnitRefreshInfo::setPointType);
    return price;
}

CUnitRefreshTimeInfo readHours(const Record& r)
{
    CUnitRefreshTimeInfo shop;
    readInto(r, "shopType", shop, &CUnitRefreshTimeInfo::setShopType);
    readInto(r, "vipAlways", shop, &CUnitRefreshTimeInfo::setVIPLevel);
    // The file counts the hours from 1, the array from 0.
    for (int i = 0; i < CUnitRefreshTimeInfo::kHours; ++i) {
        std::int8_t hour = 0;
        r.read(Record::numbered("time", i + 1).c_str(), hour);
        shop.setTime(i, hour);
    }
    return shop;
}

void readOpening(const Record& r, CShopOpenInfo& opening)
{
    readInto(r, "startPercent", opening, &CShopOpenInfo::setStartPercent);
    readInto(r, "maxPercent", opening, &CShopOpenInfo::setMaxPercent);
    readInto(r, "increaseRate", opening, &CShopOpenInfo::setIncreaseRate);
    readInto(r, "durationTime", opening, &CShopOpenInfo::setDurationTime);
    readInto(r, "vipOpenPrice", opening, &CShopOpenInfo::setVIPOpenPrice);
}

// Keeps the calendar day that the server's clock shows for the given time and replaces only the
// time of day.
std::time_t atHour(std::time_t day, int hour)
{
    std::tm parts = serverWallClock(day);
    parts.tm_hour = hour;
    parts.tm_min = 0;
    parts.tm_sec = 0;
    return fromServerWallClock(parts);
}

}

const CUnitRefreshInfo* CShopRefreshInfo::getURefreshInfo(int n) const
{
    if (n == 0 || m_prices.empty())
        return nullptr;
    const auto found =
        std::find_if(m_prices.begin(), m_prices.end(), [&](const auto& price) { return price.getCntRefresh() == n; });
    // A count that is not listed gets the last price: with prices for 1, 2 and 3, the seventh
    // refresh costs as much as the third. This also holds for a gap inside the list.
    return found != m_prices.end() ? &*found : &m_prices.back();
}

// An index out of range gives -1, which reads like an hour that is not set.
std::int8_t CUnitRefreshTimeInfo::getTime(int index) const
{
    const std::int8_t* hour = entryAt(m_hours, index);
    return hour ? *hour : -1;
}

void CUnitRefreshTimeInfo::setTime(int index, std::int8_t hour)
{
    if (std::int8_t* known = entryAt(m_hours, index))
        *known = hour;
}

// The cases are tried in order and the first that applies decides: keeping the old time, a shop
// opened just now, then the regular hours.
bool CUnitRefreshTimeInfo::GetShopCloseDateTimeT(int type, std::time_t closeTime, int vipLevel,
    std::int32_t openDuration, bool openedNow, bool keepClose, std::time_t now, std::time_t& outClose) const
{
    outClose = 0;
    if (keepClose) {
        outClose = closeTime;
        return true;
    }
    if (openedNow) {
        // Only the two secret shops can be opened for a limited time, and only with a positive
        // duration.
        if ((type != SHOP_SECRETE_1 && type != SHOP_SECRETE_2) || openDuration <= 0)
            return false;
        outClose = now + openDuration;
        return true;
    }
    // Level 0 in the table leaves the shop open to everyone.
    if (getVIPLevel() > 0 && getVIPLevel() > vipLevel)
        return false;
    // The present list has not expired yet, so there is nothing to draw.
    if (closeTime > 0 && now < closeTime)
        return false;
    // Takes the first hour in table order that is still ahead, so the hours must ascend. With 9,
    // 12 and 18, a call at 13:00 gives 18:00, while one at exactly 18:00 finds none and goes on to
    // 9:00 the next day.
    for (const std::int8_t hour : m_hours) {
        if (hour < 0)
            continue;
        const std::time_t refresh = atHour(now, hour);
        if (refresh > now) {
            outClose = refresh;
            return true;
        }
    }
    // The next day's refresh uses the first hour, so without one there is no further refresh.
    if (m_hours.front() < 0)
        return false;
    constexpr std::time_t kDay = 86400;
    outClose = atHour(now + kDay, m_hours.front());
    return closeTime < outClose;
}

void CRefreshTimeInfo::setURefreshTimeInfo(int type, const CUnitRefreshTimeInfo& info)
{
    if (CUnitRefreshTimeInfo* known = entryAt(m_shops, type))
        *known = info;
}

bool CShopRefreshInfoMgr::load(const char* fileName)
{
    pugi::xml_document document;
    if (!getDataFileDocument(document, fileName))
        return false;
    // Prices are appended while reading, so a second load would otherwise list them twice. Hours
    // and openings are overwritten by type instead. A file that cannot be read leaves the old
    // prices in place.
    clearAll();
    return table::forEachChild(document.child("root"), nullptr, [&](const Record& r) {
        const std::string_view element = r.name();
        if (element == "shopRefresh") {
            // Starts outside the valid types, so a record that sets no type is not taken for shop
            // 0.
            std::int32_t type = -1;
            r.read("shopType", type);
            CShopRefreshInfo* prices = entryAt(m_prices, type);
            if (!prices)
                return false;
            table::forEachChild(r, "refresh", [&](const Record& price) { prices->pushURefreshInfo(readPrice(price)); });
        } else if (element == "refreshTime") {
            table::forEachChild(r, "refresh", [&](const Record& shop) {
                const CUnitRefreshTimeInfo info = readHours(shop);
                // An unknown type is ignored here, whereas an unknown type among the prices above
                // makes the record fail.
                m_refreshTimes.setURefreshTimeInfo(info.getShopType(), info);
            });
        } else if (element == "shopOpen") {
            table::forEachChild(r, "open", [&](const Record& shop) {
                std::int32_t type = -1;
                shop.read("shopType", type);
                if (CShopOpenInfo* opening = entryAt(m_openings, type))
                    readOpening(shop, *opening);
            });
        }
        return true;
    });
}

void CShopRefreshInfoMgr::clearAll()
{
    for (CShopRefreshInfo& prices : m_prices)
        prices.clear();
}

std::int32_t CShopRefreshInfoMgr::GetShopOpenDurationSeconds(int type) const
{
    const CShopOpenInfo* opening = getShopOpenInfo(type);
    return opening ? opening->getDurationTime() : 0;
}

std::int16_t CShopRefreshInfoMgr::GetShopVIPOpenPriceCrystalFee(int type) const
{
    const CShopOpenInfo* opening = getShopOpenInfo(type);
    return opening ? opening->getVIPOpenPrice() : std::int16_t{0};
}

bool CShopRefreshInfoMgr::GetShopCloseDateTimeT(int type, std::time_t closeTime, int vipLevel, bool openedNow,
    bool keepClose, std::time_t now, std::time_t& outClose) const
{
    outClose = 0;
    const CUnitRefreshTimeInfo* hours = m_refreshTimes.getURefreshTimeInfo(type);
    return hours
        && hours->GetShopCloseDateTimeT(
            type, closeTime, vipLevel, GetShopOpenDurationSeconds(type), openedNow, keepClose, now, outClose);
}

// Each further try multiplies the chance by the increase rate up to the maximum. With start 10,
// rate 1.5 and maximum 30, the tries give 10, 15, 22.5 and then 30, since 33.75 is above the
// limit.
float CShopRefreshInfoMgr::getShopOpenPercent(int type, int n) const
{
    const CShopOpenInfo* opening = getShopOpenInfo(type);
    if (!opening || n < 1)
        return 0;
    float percent = opening->getStartPercent();
    for (int i = 1; i < n; ++i) {
        const float next = percent * opening->getIncreaseRate();
        if (next >= opening->getMaxPercent())
            return opening->getMaxPercent();
        // A rate that does not raise the chance would never reach the maximum, so the loop ends
        // early whatever n is.
        if (next <= percent)
            break;
        percent = next;
    }
    return percent;
}

// Goes one step on from the given chance without counting tries. A value below the start is raised
// to it first, so with the numbers 10, 1.5 and 30, an input of 0 gives 15 and 22.5 gives 30.
float CShopRefreshInfoMgr::GetShopOpenPercent(int type, float percent) const
{
    const CShopOpenInfo* opening = getShopOpenInfo(type);
    if (!opening || opening->getMaxPercent() <= 0)
        return 0;
    return std::min(
        std::max(percent, opening->getStartPercent()) * opening->getIncreaseRate(), opening->getMaxPercent());
}
