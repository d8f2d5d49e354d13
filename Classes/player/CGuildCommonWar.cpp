/*
 * Manages a guild's own side of guild wars: the decks defending its castles, the stamina spent to
 * start a war, and the win and loss counts. defenseDecks_ maps a member to one castle and copies
 * of the chosen characters. Stamina and its purchase count sit in data_, where starting a war
 * takes one point and a purchase raises both. Permission and conflict checks are in the Can_
 * methods and come before the matching action.
 */
#include "data/GuildInfoMgr.h"
#include "data/GuildWarInfoMgr.h"
#include "player/CGuildCommon.h"
#include "player/Player.h"

#include <limits>

static bool isCastle(int castle)
{
    return castle >= 0 && castle < kWarCastles;
}

// Ids of 0 or less stand for empty slots and pass, so a partly or wholly empty deck is accepted.
static bool ownsAll(const Player& player, const HeroIds& heroes)
{
    return std::all_of(heroes.begin(), heroes.end(), [&](int id) { return id <= 0 || player.HasCharacter(id); });
}

static void countUp(std::uint8_t& counter)
{
    // Stops at 255; without this the byte would wrap to 0 and wipe out the count.
    if (counter < std::numeric_limits<std::uint8_t>::max())
        ++counter;
}

// A castle has one defender, a member one castle.
bool CGuildCommon::Can_Register_GuildWar_DefensePlayer_Deck_Setting(
    const Player& player, int castle, const HeroIds& heroes) const
{
    // The two comparisons must agree for each entry. If player 7 holds castle 2, asking again for
    // 2 passes but asking for 3 fails, and player 8 is refused castle 2.
    return isCastle(castle) && isMember(player) && ownsAll(player, heroes)
        && std::all_of(defenseDecks_.begin(), defenseDecks_.end(), [&](const auto& entry) {
               return (entry.first == player.profile.uniqueNumber) == (entry.second.castle == castle);
           });
}

bool CGuildCommon::Register_GuildWar_DefensePlayer_Deck_Setting(const Player& player, int castle, const HeroIds& heroes)
{
    if (!isCastle(castle) || !ownsAll(player, heroes) || player.profile.uniqueNumber <= 0)
        return false;
    ST_GuildWar_DefenseCharacters deck;
    deck.castle = static_cast<std::uint8_t>(castle);
    // A slot for which the player has no character keeps its default value, which is how empty
    // slots are stored.
    for (int slot = 0; slot < kDeckSize; ++slot)
        if (const ST_Character* hero = player.GetCharacter(heroes[slot]))
            deck.characters[slot] = *hero;
    // A member's earlier deck is replaced, so the map never holds two for one member.
    defenseDecks_[player.profile.uniqueNumber] = deck;
    return true;
}

// The deck holds copies, so later changes to a hero do not show in it until it is refreshed here
// or registered again.
bool CGuildCommon::Update_GuildWar_DefensePlayer_Deck_Setting(const Player& player)
{
    const auto deck = defenseDecks_.find(std::int64_t{player.profile.uniqueNumber});
    if (deck == defenseDecks_.end())
        return false;
    for (ST_Character& copy : deck->second.characters) {
        if (copy.id <= 0)
            continue;
        const ST_Character* hero = player.GetCharacter(copy.id);
        if (!hero)
            break;
        copy = *hero;
    }
    return true;
}

bool CGuildCommon::Can_Unregister_GuildWar_DefensePlayer_Deck_Setting(
    const Player& player, std::int64_t member, int castle) const
{
    const auto deck = defenseDecks_.find(member);
    if (!isMember(player) || deck == defenseDecks_.end() || deck->second.castle != castle)
        return false;
    // Members may withdraw their own deck whatever their rank.
    if (member == player.profile.uniqueNumber)
        return true;
    const ST_GuildMember* target = GetGuildMember(member);
    const int position = positionOf(player);
    // A master may remove anyone's deck. A sub master may remove only that of a plain member who
    // is still on the member list.
    return position == GUILD_MASTER || (position == GUILD_SUB_MASTER && target && target->position == GUILD_MEMBER);
}

bool CGuildCommon::Unregister_GuildWar_DefensePlayer_Deck_Setting(std::int64_t member, int castle)
{
    const auto deck = defenseDecks_.find(member);
    // The castle must match the stored one, so a request for a castle the member has since left
    // removes nothing.
    if (deck == defenseDecks_.end() || deck->second.castle != castle)
        return false;
    defenseDecks_.erase(deck);
    return true;
}

bool CGuildCommon::Can_GuildWar_Start_Click(const Player& player, std::int64_t target) const
{
    return target > 0 && target != data_.uniqueNumber && data_.warStamina > 0 && positionOf(player) >= GUILD_SUB_MASTER;
}

bool CGuildCommon::GuildWar_Start_Click(const Player& player, std::int64_t target)
{
    // The stamina is an unsigned byte, so taking one from 0 would give 255.
    if (target == player.guild.uniqueNumber || data_.warStamina == 0)
        return false;
    --data_.warStamina;
    return true;
}

// The caller says how many purchases it believes were made. If another purchase has changed the
// count since, the request is refused rather than charged at a different fee.
bool CGuildCommon::Can_GuildWar_Stamina_Buy(const Player& player, int purchases, int& fee) const
{
    fee = 0;
    const CGuildWarInfoMgr* tables = player.GetGuildWarInfoMgr();
    // After 3 purchases the fee for number 4 is looked up. The cap keeps the number within a byte,
    // so from 255 on the last fee applies.
    const int next = std::min(data_.warStaminaPurchases + 1, 255);
    std::int16_t crystals = 0;
    if (purchases != data_.warStaminaPurchases || !tables
        || !tables->GetGuildWar_StaminaChargeFee(static_cast<std::uint8_t>(next), crystals))
        return false;
    fee = crystals;
    return player.canPay(POINT_CRYSTAL, fee);
}

bool CGuildCommon::GuildWar_Stamina_Buy(Player& player, int fee)
{
    // The counters move only after the payment succeeds.
    return player.pay(POINT_CRYSTAL, fee) && GuildWar_Stamina_Buy_Client();
}

// Also called on its own through CGuildMgr, where no payment is taken.
bool CGuildCommon::GuildWar_Stamina_Buy_Client()
{
    countUp(data_.warStamina);
    countUp(data_.warStaminaPurchases);
    return true;
}

bool CGuildCommon::GuildWar_End(int guildPoint, int& applied)
{
    applied = 0;
    // A result of 0 points counts as neither a win nor a loss. Otherwise the sign decides: 50 adds
    // a win, -20 adds a loss.
    if (guildPoint == 0)
        return false;
    data_.ChangeGuildPoint(guildPoint, applied);
    if (guildPoint > 0)
        ++data_.warWins;
    else
        ++data_.warLosses;
    return true;
}

bool CGuildCommon::GetGuildWar_Increase_GuildPointReward_Percent(int& percent) const
{
    const ST_GuildReinforcementInfo* academy = reinforcementInfo(CGuildInfoMgr::REINFORCEMENT_WAR_REWARD);
    // Without the reinforcement the percentage is 0 and the result false, so callers can use the
    // number either way.
    percent = academy ? academy->ucGrowValue[0] : 0;
    return academy != nullptr;
}
