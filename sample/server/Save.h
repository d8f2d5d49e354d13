// One saved game.
#pragma once

#include "player/ForestRecords.h"
#include "player/Player.h"

#include <array>
#include <map>
#include <string>
#include <vector>

namespace server {

// As records and packets have the time.
inline std::int32_t now()
{
    return static_cast<std::int32_t>(Player::getCurrentTimeT());
}

// These go into the state file as they are, so without gaps.
#pragma pack(push, 1)

struct Friend {
    enum Reward : std::uint8_t { NO_REWARD, REWARD_WAITS, REWARD_TAKEN };
    std::int32_t lastCall = 0;
    std::uint8_t reward = NO_REWARD; // for the last call
};

// Before and after the attack.
struct RankChange {
    std::int32_t attacker[2] = {};
    std::int32_t defender[2] = {};
};

// A finished attack, for all three leagues.
struct ArenaRecord {
    std::uint8_t isAttack = 0;
    ST_PlayerBasic opponent;
    char guild[32] = {};
    std::uint8_t isWon = 0;
    float pointChange = 0; // grade league
    RankChange ranks; // rank leagues
    std::int32_t time = 0;
    ST_Character attackers[kDeckSize];
    ST_Character defenders[kDeckSize];
};

// Won in the forest, not taken yet.
struct Loot {
    int amount = 0;
    std::uint8_t bonusType = 0;
    std::uint8_t bonus = 0;
    std::uint8_t kind = 0; // of the robbed gathering
};

#pragma pack(pop)

constexpr std::uint32_t kReviewCoupon = 1U << 31; // the reward for a review of the game is given out once, too

struct Save {
    std::int64_t account = 0;
    std::int64_t gameKey = 0; // of the last login; requests must name it
    bool isKorean = false; // the edition that the player plays
    Player player;
    std::vector<std::uint8_t> finishedTutorials; // groups
    std::int64_t day = 0; // the beginning of the last game day that was reckoned with
    std::array<std::int32_t, 2> foundShopEnds{}; // secret shops that appeared after a battle
    std::map<std::int32_t, std::array<std::int16_t, 6>> provingTimes; // by boss: best seconds by difficulty

    std::int64_t lastMail = 0;
    std::vector<ST_MailBoxGift> gifts; // those that were taken stay for a while
    std::vector<ST_MailBoxMessage> messages;
    std::map<std::int64_t, Friend> friends;
    std::vector<std::int64_t> applicants;
    std::vector<std::int64_t> askedFriends;
    std::vector<std::string> questions;
    std::uint32_t usedCoupons = 0; // bits
    std::map<std::int64_t, std::string> receipts; // of the last purchases, numbered

    std::uint8_t towerLevel = 0; // 0: not chosen
    std::array<std::vector<ArenaRecord>, 3> arenaRecords; // by league
    std::int64_t arenaTarget = 0;
    Loot loot;
    std::vector<ST_MysteriousForest_DefenseLog> forestAttacks; // on the player's own gatherers, the latest last

    std::uint8_t castle = kWarCastles; // that the player defends in the guild war; kWarCastles: none
    HeroIds castleDeck{};

    // The equipment that a batch of requests is going to reinforce
    std::int32_t batchHero = 0;
    std::uint8_t batchSlot = 0;
};

}
