#pragma once

#include <cstdint>
#include <string>

namespace server {

// One of the account's players, as the list of servers shows it.
struct PlayerEntry {
    std::int16_t server;
    std::int64_t uniqueNumber;
    std::string nickName;
    std::int16_t level;
};

}
