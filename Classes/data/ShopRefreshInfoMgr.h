#pragma once

#include "data/ShopRecords.h"
#include "data/TableProperty.h"

#include <array>
#include <cstdint>
#include <ctime>
#include <vector>

// The price of one manual refresh.
class CUnitRefreshInfo : public TableRecord {
    TABLE_PROPERTY(std::int16_t, getCntRefresh, setCntRefresh, m_cntRefresh, 0)
    TABLE_PROPERTY(std::int32_t, getPoint, setPoint, m_point, 0)
    TABLE_PROPERTY(std::uint8_t, getPointType, setPointType, m_pointType, 0)
};

// The prices of one shop's manual refreshes.
class CShopRefreshInfo {
public:
    // The price of the n-th refresh of the day; beyond the list the last one.
    const CUnitRefreshInfo* getURefreshInfo(int n) const;
    void pushURefreshInfo(const CUnitRefreshInfo& info) { m_prices.push_back(info); }
    void clear() { m_prices.clear(); }

private:
    std::vector<CUnitRefreshInfo> m_prices;
};

// The hours at which one shop refreshes itself.
class CUnitRefreshTimeInfo : public TableRecord {
public:
    static constexpr int kHours = 10;

    TABLE_PROPERTY(std::uint8_t, getShopType, setShopType, m_shopType, 255)
    TABLE_PROPERTY(std::int16_t, getVIPLevel, setVIPLevel, m_vipLevel, 0) // lowest level that has the shop

    // A negative hour marks none.
    std::int8_t getTime(int index) const;
    void setTime(int index, std::int8_t hour);

    // When the list that is drawn now expires. False when there is no new list to draw.
    bool GetShopCloseDateTimeT(int type, std::time_t closeTime, int vipLevel, std::int32_t openDuration, bool openedNow,
        bool keepClose, std::time_t now, std::time_t& outClose) const;

private:
    std::array<std::int8_t, kHours> m_hours{};
};

class CRefreshTimeInfo {
public:
    const CUnitRefreshTimeInfo* getURefreshTimeInfo(int type) const { return entryAt(m_shops, type); }
    void setURefreshTimeInfo(int type, const CUnitRefreshTimeInfo& info);

private:
    std::array<CUnitRefreshTimeInfo, SHOP_TYPE_COUNT> m_shops;
};

// When and for how long a secret shop opens.
class CShopOpenInfo : public TableRecord {
    TABLE_PROPERTY(float, getStartPercent, setStartPercent, m_startPercent, 0)
    TABLE_PROPERTY(float, getMaxPercent, setMaxPercent, m_maxPercent, 0)
    TABLE_PROPERTY(float, getIncreaseRate, setIncreaseRate, m_increaseRate, 0)
    TABLE_PROPERTY(std::int32_t, getDurationTime, setDurationTime, m_durationTime, 0) // seconds
    TABLE_PROPERTY(std::int16_t, getVIPOpenPrice, setVIPOpenPrice, m_vipOpenPrice, 0) // crystals
};

// Refreshing and opening the shops.
class CShopRefreshInfoMgr {
public:
    virtual ~CShopRefreshInfoMgr() = default;

    bool load(const char* fileName);
    void clearAll();

    const CShopRefreshInfo* getShopRefreshInfo(int type) const { return entryAt(m_prices, type); }
    const CShopOpenInfo* getShopOpenInfo(int type) const { return entryAt(m_openings, type); }
    std::int32_t GetShopOpenDurationSeconds(int type) const;
    std::int16_t GetShopVIPOpenPriceCrystalFee(int type) const;
    bool GetShopCloseDateTimeT(int type, std::time_t closeTime, int vipLevel, bool openedNow, bool keepClose,
        std::time_t now, std::time_t& outClose) const;

    // The chance that a secret shop opens: at the n-th try, or after one that had this chance.
    float getShopOpenPercent(int type, int n) const;
    float GetShopOpenPercent(int type, float percent) const;

private:
    std::array<CShopRefreshInfo, SHOP_TYPE_COUNT> m_prices;
    CRefreshTimeInfo m_refreshTimes;
    std::array<CShopOpenInfo, SHOP_TYPE_COUNT> m_openings;
};
