/*
 * Loads and copies the guild's own record and carries out what members do with it: notice, join
 * option, experience, reinforcements, blessing and emblems. Rank checks go through positionOf,
 * which reads the acting player's own record. The Can_ methods work out the verdict and the price,
 * and the matching actions call them again before they touch data_ or the player. Guild points are
 * taken from data_, other points from the player's purse.
 */
#include "player/CGuildCommon.h"

#include "data/GuildInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "lib/TextFormat.h"
#include "player/Player.h"

constexpr int kDailyContribution = 600; // experience of one member that also earns guild points

void CGuildCommon::Init()
{
    data_ = {};
    raid_.Init();
    members_.clear();
    defenseDecks_.clear();
    mercenaries_.clear();
    emblems_.clear();
    raidRewards_.Init();
}

// Emblems are added to the set already held, and members are left alone, so an object that held
// another guild needs Init first.
bool CGuildCommon::Create(const ST_GuildData& data, std::span<const std::int32_t> emblems)
{
    Guild_Data_Update(data);
    for (const int emblem : emblems)
        Guild_EmblemUniqueNumber_Add(emblem);
    return true;
}

bool CGuildCommon::GetGuildData(ST_GuildData& out) const
{
    out = data_;
    return true;
}

// The whole record is replaced, memberCount included, while members_ stays as it is. The texts get
// their end mark here because later readers take them as C strings.
bool CGuildCommon::Guild_Data_Update(const ST_GuildData& data)
{
    data_ = data;
    terminate(data_.name);
    terminate(data_.notice);
    return true;
}

// The answer doesn't tell whether out was filled: while the id, member count, points, level or
// name is missing, out stays as it was passed in.
bool CGuildCommon::GetGuildWar_GuildData_Basic(ST_GuildWar_GuildData_Basic& out) const
{
    const bool isComplete = data_.uniqueNumber > 0 && data_.memberCount > 0 && data_.guildPoint > 0 && data_.level > 0
        && data_.name[0] != '\0';
    if (!isComplete)
        return true;
    out.uniqueNumber = data_.uniqueNumber;
    out.memberCount = data_.memberCount;
    copyText(out.name, data_.name);
    for (int part = 0; part < kEmblemParts; ++part)
        out.emblems[part] = data_.emblems[part];
    out.guildPoint = data_.guildPoint;
    copyText(out.masterNickName, GetGuildMasterNickName());
    out.level = data_.level;
    out.warWins = data_.warWins;
    out.warLosses = data_.warLosses;
    return true;
}

bool CGuildCommon::isMember(const Player& player) const
{
    return player.isGuildMember() && player.guild.uniqueNumber == data_.uniqueNumber;
}

int CGuildCommon::positionOf(const Player& player) const
{
    return isMember(player) ? player.guild.position : 0;
}

const ST_GuildReinforcementInfo* CGuildCommon::reinforcementInfo(int type) const
{
    const auto infos = CInfoMgr::GetInstance()->GetLastInfos();
    const bool isType = type >= 0 && type < kGuildReinforcementTypes;
    return infos && isType
        ? infos->guild->GetGuildReinforcementInfo(static_cast<std::uint8_t>(type), data_.reinforcementLevels[type])
        : nullptr;
}

bool CGuildCommon::Can_Guild_Notice_Set(const Player& player) const
{
    return positionOf(player) == GUILD_MASTER;
}

bool CGuildCommon::Guild_Notice_Set(const Player& player, const char* notice)
{
    if (!Can_Guild_Notice_Set(player))
        return false;
    // One byte stays free for the closing zero. A null notice clears the text.
    copyText(data_.notice, text::cut(notice ? notice : "", sizeof(data_.notice) - 1).c_str());
    return true;
}

bool CGuildCommon::Can_Guild_Join_Option_Setting(const Player& player, int option, int level) const
{
    const PlayerInfoMgr* levels = player.GetPlayerInfoMgr();
    return positionOf(player) == GUILD_MASTER && option >= GUILD_JOIN_OPEN && option <= GUILD_JOIN_CLOSED && level > 0
        && levels && level <= levels->GetMaxLevel();
}

bool CGuildCommon::Guild_Join_Option_Setting(const Player& player, int option, int level)
{
    if (!Can_Guild_Join_Option_Setting(player, option, level))
        return false;
    data_.joinOption = static_cast<std::uint8_t>(option);
    data_.joinLevel = static_cast<std::int16_t>(level);
    return true;
}

// All of exp counts for the guild and for the member's tally, but only the part below
// kDailyContribution earns points. With 550 contributed and exp 100, 50 earn points and the tally
// becomes 650; from there on the remainder is negative and nothing is earned. levels is how many
// levels the guild rose, which can be more than one.
bool CGuildCommon::Guild_Exp_Change(Player& player, int exp, int& guildPoint, int& levels)
{
    guildPoint = levels = 0;
    const CGuildInfoMgr* tables = player.GetGuildInfoMgr();
    if (exp <= 0 || !tables)
        return false;

    data_.exp += exp;
    const int contributed = player.guild.expContribution;
    player.guild.expContribution += exp;
    const int earned = std::min(exp, kDailyContribution - contributed);
    if (earned > 0)
        data_.ChangeGuildPoint(earned, guildPoint);

    const int level = tables->GetGuildLevel_ByExp(data_.exp);
    // The level only rises here, even if the table gives a lower one for this experience.
    if (level > data_.level) {
        levels = level - data_.level;
        data_.level = static_cast<std::int16_t>(level);
    }
    return true;
}

// cost is filled in even when the answer is no. A cost of zero stands for an unknown type or a
// level without a price, and is refused.
bool CGuildCommon::Can_Guild_Reinforcement(const Player& player, int type, int& cost) const
{
    const ST_GuildReinforcementInfo* info = reinforcementInfo(type);
    cost = info ? info->siNeedGuildPoint : 0;
    return positionOf(player) == GUILD_MASTER && cost > 0 && data_.guildPoint >= cost;
}

bool CGuildCommon::Guild_Reinforcement(const Player& player, int type)
{
    int cost = 0;
    int applied = 0;
    if (!Can_Guild_Reinforcement(player, type, cost) || !data_.ChangeGuildPoint(-cost, applied))
        return false;
    // The check has already bounded type, as only a valid one has a cost above zero.
    ++data_.reinforcementLevels[type];
    return true;
}

bool CGuildCommon::Can_Guild_Church_Bless(const Player& player, std::int64_t member, int blessType, int& stamina) const
{
    stamina = 0;
    const CGuildInfoMgr* tables = player.GetGuildInfoMgr();
    const ST_GuildBlessInfo* bless = tables && blessType >= 0 && blessType <= 2
        ? tables->GetGuildBlessInfo(static_cast<std::uint8_t>(blessType))
        : nullptr;
    const ST_GuildMember* target = GetGuildMember(member);
    if (!bless || !target || !isMember(player) || !player.Can_Guild_Church_Bless(blessType))
        return false;

    // Type 0 goes only to members of a higher level, type 1 only to those of a lower one, and type
    // 2 to either. Between two players of level 30 only type 2 passes.
    const int level = player.purse.level;
    if ((blessType == 0 && level >= target->player.level) || (blessType == 1 && level <= target->player.level))
        return false;

    const ST_GuildReinforcementInfo* church = reinforcementInfo(CGuildInfoMgr::REINFORCEMENT_BLESS_STAMINA);
    // The base value grows with the guild's reinforcement for this blessing; without a table entry
    // the base stands alone.
    const int amount = bless->ssRewardStaminaValue + (church ? church->ucGrowValue[blessType] : 0);
    return player.CanReceivePoint(POINT_STAMINA, amount, 0, stamina, true);
}

bool CGuildCommon::Guild_Church_Bless(Player& player, std::int64_t member, int blessType)
{
    int stamina = 0;
    return Can_Guild_Church_Bless(player, member, blessType, stamina) && player.Guild_Church_Bless(blessType, stamina);
}

bool CGuildCommon::Can_Guild_Emblem_Change(const Player& player, const EmblemIds& emblems, EmblemPrices& prices) const
{
    prices = {};
    const CGuildInfoMgr* tables = player.GetGuildInfoMgr();
    std::map<int, std::int64_t> totals; // by point type: three prices are paid out of one purse
    // An emblem must belong to the part it is put on. One the guild owns, or one without a price
    // type, costs nothing and keeps its empty price.
    for (int part = 0; part < kEmblemParts; ++part) {
        const ST_GuildEmblemInfo* emblem = tables ? tables->GetGuildEmblemInfoByUniqueNumber(emblems[part]) : nullptr;
        if (emblems[part] <= 0 || !emblem || emblem->ucEmblemPartsType != part)
            return false;
        if (emblems_.contains(emblems[part]) || emblem->ucEmblemPriceType == POINT_NONE)
            continue;
        if (emblem->ucEmblemPriceType > POINT_TYPE_MAX || emblem->siEmblemPriceValue <= 0)
            return false;
        prices[part] = {emblem->ucEmblemPriceType, emblem->siEmblemPriceValue, 0};
        totals[emblem->ucEmblemPriceType] += emblem->siEmblemPriceValue;
    }
    // The sums are compared, not the single prices: two emblems at 300 guild points each would
    // pass one by one with 500 in hand, but together need 600.
    return std::all_of(totals.begin(), totals.end(), [&](const auto& total) {
        const auto [type, amount] = total;
        return type == POINT_GUILD ? data_.guildPoint >= amount : player.canPay(type, amount);
    });
}

bool CGuildCommon::Guild_Emblem_Change(Player& player, const EmblemIds& emblems)
{
    EmblemPrices prices;
    if (!Can_Guild_Emblem_Change(player, emblems, prices))
        return false;
    for (const ST_Point& price : prices) {
        int applied = 0;
        if (price.type == POINT_GUILD)
            data_.ChangeGuildPoint(-price.value, applied);
        else
            player.pay(price.type, price.value);
    }
    for (int part = 0; part < kEmblemParts; ++part) {
        emblems_.insert(emblems[part]);
        data_.emblems[part] = emblems[part];
    }
    return true;
}

// Replaces the whole set; an empty list is refused and the old set stays.
bool CGuildCommon::Guild_EmblemUniqueNumber_Set(std::span<const std::int32_t> emblems)
{
    if (emblems.empty())
        return false;
    emblems_ = {emblems.begin(), emblems.end()};
    return true;
}

bool CGuildCommon::Guild_EmblemUniqueNumber_Add(int emblem)
{
    return emblem > 0 && emblems_.insert(emblem).second;
}
