#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

struct ST_ChargeGamemoney {
    std::int16_t ssDailyStep = 0; // the n-th purchase of the day
    std::int16_t ssCrystal = 0;
    std::int32_t slGameMoney = 0;
    std::array<std::int16_t, 8> ssProbabilityx{}; // chance of receiving 2, 3 ... 9 times the money
};

struct ST_ChargeWing {
    std::int16_t ssDailyStep = 0;
    std::int16_t ssCrystal = 0;
    std::int16_t ssWing = 0;
};

// What game money and wings cost in crystals, by the number of purchases of the day.
class ChargeInfoMgr {
public:
    virtual ~ChargeInfoMgr() = default;

    bool load(const char* gamemoneyFile, const char* wingFile);

    // Beyond the table the last step answers; null for step 0 or an empty table.
    const ST_ChargeGamemoney* GetChargeGamemoneyInfo(std::int16_t step) const;
    // Beyond the table the last step but one answers: the server charges by the same rule.
    const ST_ChargeWing* GetChargeWingInfo(std::int16_t step) const;

    std::uint16_t GetChargeGamemoneyInfoCount() const { return static_cast<std::uint16_t>(m_gamemoney.size()); }
    const std::vector<ST_ChargeGamemoney>& GetChargeGamemoneyInfoList() const { return m_gamemoney; }
    std::uint16_t GetChargeWingInfoCount() const { return static_cast<std::uint16_t>(m_wings.size()); }
    const std::vector<ST_ChargeWing>& GetChargeWingInfoList() const { return m_wings; }

private:
    std::vector<ST_ChargeGamemoney> m_gamemoney;
    std::map<std::int16_t, std::size_t> m_gamemoneyByStep;
    std::vector<ST_ChargeWing> m_wings;
    std::map<std::int16_t, std::size_t> m_wingByStep;
};
