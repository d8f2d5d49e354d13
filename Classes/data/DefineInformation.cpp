/*
 * Copies named constants from a table into the fields of the class, one constant for each matching
 * record.
 */
#include "data/DefineInformation.h"

#include "data/TableReader.h"

bool CDefineInformation::load(const char* file)
{
    return table::forEachRecord(file, "root", [&](const table::Record& r) {
        const std::string_view name = r.name();
// The field's name is also the record name looked for, so renaming a field changes which record
// fills it. A match ends the callback with the result of reading "value"; a record that matches no
// field is passed over as a success.
#define READ_CONSTANT(field)                                                                                           \
    if (name == #field)                                                                                                \
        return r.require("value", field);
        READ_CONSTANT(pass_ticket_buy_fee)
        READ_CONSTANT(weapon_upgrade_enable_min_reinforcementLevel)
        READ_CONSTANT(trialstower_deckinit_maxcount)
        READ_CONSTANT(dailybonus_add_reward_price_crystal_value)
        READ_CONSTANT(max_daily_connectrequest_receive_count)
        READ_CONSTANT(daily_connectrequest_receive_type)
        READ_CONSTANT(daily_connectrequest_receive_value)
        READ_CONSTANT(daily_connectrequest_receive_param)
        READ_CONSTANT(max_levelup_mission_purchase_level)
#undef READ_CONSTANT
        return true;
    });
}
