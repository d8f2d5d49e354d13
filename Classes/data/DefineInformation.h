#pragma once

#include <cstdint>

// Constants of the game rules; the fields are named as the elements of their file.
class CDefineInformation {
public:
    bool load(const char* file);

    std::uint8_t pass_ticket_buy_fee = 0;
    std::uint8_t weapon_upgrade_enable_min_reinforcementLevel = 0;
    std::uint8_t trialstower_deckinit_maxcount = 0;
    std::int16_t dailybonus_add_reward_price_crystal_value = 0;
    std::uint8_t max_daily_connectrequest_receive_count = 0;
    std::uint8_t daily_connectrequest_receive_type = 0;
    std::int32_t daily_connectrequest_receive_value = 0;
    std::int32_t daily_connectrequest_receive_param = 0;
    std::int16_t max_levelup_mission_purchase_level = 0;
};
