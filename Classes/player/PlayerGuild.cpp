/*
 * Moves the player into and out of a guild and handles what membership brings: hired mercenaries,
 * blessings and their rewards. The Can_ methods test without changing the player, and the methods
 * that charge a fee pay it before they write to the guild state. Leaving records the old guild and
 * the time, which the next join looks at. The lists and counters kept in guild decide whether a
 * later hire or blessing is allowed.
 */
#include "data/GuildInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "lib/Edition.h"
#include "player/Player.h"

constexpr int kFoundingCrystals = 500;
// In seconds: a player who leaves at 10:00 can join again from 12:00 on.
constexpr std::time_t kRejoinWait = 7200;
constexpr int kBasicMercenaries = 2;

static bool isFoundingEmblem(int id)
{
    return std::find(std::begin(kFoundingEmblems), std::end(kFoundingEmblems), id) != std::end(kFoundingEmblems);
}

bool Player::Can_Guild_Create(const char* name, int joinOption, int joinLevel, const EmblemIds& emblems) const
{
    return name && *name && GetPlayerInfoMgr() && !isGuildMember() && HasPoint(POINT_CRYSTAL, kFoundingCrystals)
        && joinOption >= GUILD_JOIN_OPEN && joinOption <= GUILD_JOIN_CLOSED && joinLevel >= 1
        && joinLevel <= GetPlayerInfoMgr()->GetMaxLevel()
        && std::all_of(emblems.begin(), emblems.end(), isFoundingEmblem);
}

bool Player::Guild_Create(
    std::int64_t guildId, const char* name, int joinOption, int joinLevel, const EmblemIds& emblems)
{
    // Crystals are paid only after every check has passed, and Guild_Join can't refuse afterwards:
    // the id is positive and GUILD_MASTER lies within its range.
    return guildId > 0 && Can_Guild_Create(name, joinOption, joinLevel, emblems)
        && pay(POINT_CRYSTAL, kFoundingCrystals) && Guild_Join(guildId, GUILD_MASTER);
}

bool Player::Can_Guild_Join(std::int64_t guildId, int joinLevel) const
{
    const bool hasWaited = guild.previousUniqueNumber <= 0 || getCurrentTimeT() >= guild.leaveTime + kRejoinWait;
    return guildId > 0 && !isGuildMember() && purse.level >= joinLevel && hasWaited;
}

// Tests only the id and the position. Membership, level and waiting time are up to the caller,
// through Can_Guild_Join or Can_Guild_Create.
bool Player::Guild_Join(std::int64_t guildId, int position)
{
    if (guildId <= 0 || position < GUILD_MEMBER || position > GUILD_MASTER)
        return false;
    guild.uniqueNumber = guildId;
    guild.position = position;
    guild.expContribution = 0;
    guild.blessingsReceived = 0;
    return true;
}

bool Player::Guild_Withdrawal()
{
    // Without this test a second withdrawal would overwrite previousUniqueNumber with 0, and
    // Can_Guild_Join would then stop asking for the wait.
    if (!isGuildMember())
        return false;
    Guild_KickOut();
    return true;
}

void Player::Guild_KickOut()
{
    // The used mercenaries and the blessings given are left as they are, so changing guilds
    // doesn't renew either allowance.
    guild.previousUniqueNumber = std::exchange(guild.uniqueNumber, 0);
    guild.leaveTime = getCurrentTimeT();
    guild.position = 0;
    guild.expContribution = 0;
    guild.blessingsReceived = 0;
}

// The fee goes in as the asking price and comes out as 0 when the forest or tower already has this
// mercenary. A battle instead refuses an owner who is listed under any kind.
bool Player::Can_Guild_MercenaryUse(std::int64_t owner, int characterId, int useKind, int& fee) const
{
    if (owner <= 0 || characterId <= 0 || fee < 0 || !isGuildMember())
        return false;
    for (const ST_UsedGuildMercenary& used : guild.usedMercenaries) {
        if (useKind == MERCENARY_BATTLE) {
            if (used.ownerUniqueNumber == owner)
                return false;
        } else if (used.kind == useKind) {
            // The forest and the tower keep theirs: the same one again, and for nothing.
            if (used.ownerUniqueNumber != owner || used.characterId != characterId)
                return false;
            fee = 0;
        }
    }
    return canPay(POINT_GAME_MONEY, fee);
}

bool Player::Guild_MercenaryUse(std::int64_t owner, int characterId, int fee, int useKind)
{
    // Where a free hire is possible a fee of 0 is accepted; otherwise it must be at least 1.
    const bool isFree = useKind != MERCENARY_BATTLE || IS_JAPAN_VERSION;
    if (owner <= 0 || characterId <= 0 || useKind < MERCENARY_BATTLE || useKind > MERCENARY_TOWER
        || fee < (isFree ? 0 : 1) || !pay(POINT_GAME_MONEY, fee))
        return false;
    auto& list = guild.usedMercenaries;
    // A repeated hire from the same owner for the same kind adds no second entry.
    const bool isListed = std::any_of(list.begin(), list.end(),
        [&](const auto& used) { return used.ownerUniqueNumber == owner && used.kind == useKind; });
    if (!isListed)
        list.push_back(
            {owner, characterId, static_cast<std::uint8_t>(useKind), static_cast<std::int32_t>(getCurrentTimeT())});
    return true;
}

bool Player::Can_Guild_Mercenary_Reward_Receive(int amount, int& receivable) const
{
    receivable = 0;
    return amount > 0 && CanReceivePoint(POINT_GAME_MONEY, amount, 0, receivable, true);
}

bool Player::Guild_Mercenary_Reward_Receive(int amount)
{
    return grantUpToCap(POINT_GAME_MONEY, amount);
}

int Player::Get_Guild_Mercenary_Register_Available_Count() const
{
    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    return kBasicMercenaries + (vip ? vip->ucGuildMercenaryIncreaseCount : 0);
}

bool Player::Can_Guild_Church_Bless(int blessType) const
{
    const CGuildInfoMgr* guilds = GetGuildInfoMgr();
    const ST_GuildBlessInfo* bless = guilds ? guilds->GetGuildBlessInfo(static_cast<std::uint8_t>(blessType)) : nullptr;
    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    // One blessing is basic and the VIP level adds more: with a ucGuildBlessCount of 2, the counts
    // 0, 1 and 2 pass and 3 is refused.
    if (!bless || guild.blessingsGiven >= 1 + (vip ? vip->ucGuildBlessCount : 0))
        return false;
    if (bless->ucFeePointType == POINT_NONE)
        return true;
    if (blessType == 2 && !(vip && vip->ucIsGuildCrystalBlessOpen))
        return false;
    return canPay(bless->ucFeePointType, bless->ssFeePointValue);
}

bool Player::Guild_Church_Bless(int blessType, int stamina)
{
    if (stamina < 0 || !Can_Guild_Church_Bless(blessType))
        return false;
    // The pointers need no test here because Can_Guild_Church_Bless has just found this entry.
    const ST_GuildBlessInfo& bless = *GetGuildInfoMgr()->GetGuildBlessInfo(static_cast<std::uint8_t>(blessType));
    if (bless.ucFeePointType != POINT_NONE && !pay(bless.ucFeePointType, bless.ssFeePointValue))
        return false;
    grantUpToCap(POINT_STAMINA, stamina);
    ++guild.blessingsGiven;
    return true;
}

bool Player::Guild_Church_Blessed_Reward_Receive(int& gameMoney)
{
    gameMoney = 0;
    // The closed form of that sum: 3 blessings give 100 * 3 * 12 = 3600, which is 1000 + 1200 +
    // 1400. The count is 64 bits wide so that the product is too.
    const std::int64_t count = guild.blessingsReceived;
    // Each blessing pays 200 more than the one before: 1000, 1200, 1400, ...
    if (count < 1 || !grantUpToCap(POINT_GAME_MONEY, 100 * count * (count + 9), 0, &gameMoney))
        return false;
    guild.blessingsReceived = 0;
    return true;
}
