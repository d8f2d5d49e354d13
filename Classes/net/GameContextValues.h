// What a request leaves behind for its reply, and a few values of replies that later requests send back. The next
// request of the same kind replaces them; signing out does not.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

// One entry of a sale of several items.
struct SellItem {
    std::int32_t itemId = 0;
    std::int16_t count = 0;
};

namespace NS_GAME_CTX {

// Maps and guild raids
inline std::int32_t slTryingMapUnique = 0;
inline std::array<std::int32_t, 5> slCharIdList{};
inline std::int64_t sl64MercenaryPlayerUniqueNumber = 0;
inline std::int32_t siMercenaryCharacterUniqueNumber = 0;
inline std::int64_t sl64BattleClearKey = 0; // from the enter replies
inline bool isWin = false;
inline std::int32_t nCntSendMapClearStar = 0;
inline std::int32_t buyTicketMapClear = 0;
inline std::int32_t cntTicketMapClear = 0;
inline std::int32_t siGuildRaidBuffDuration = 0;
inline std::int64_t sl64SendGuildRaidBossCurrentLife = 0;

// Items and mail
inline std::int64_t slReceiveItemUnique = 0;
inline std::vector<SellItem> vectItemsToSell; // at most 10

// Guild war and forest
inline std::uint8_t ucGuildWarCastleIndex = 0;
inline std::uint8_t ucGuildWarStamina_TodayBuyCount = 0;
inline std::uint8_t ucGuildMercenarayCharacterDeckIndex = 0;
inline std::int64_t sl64GuildMercenaryCharacter_PlayerUniqueNumber = 0;

// Leagues
inline std::int64_t siPVPTargetPlayerUnique = 0;
inline std::int64_t sl64PVP1LogUniqueNumber = 0; // from the attack-begin reply
inline bool isPVPWin = false;

}
