/*
 * Decides whether a player may enter a map or a guild raid, then takes the price and notes the
 * battle in `battle`. The Can_ methods are const and answer with a result code. Map_Enter and
 * Guild_Raid_Map_Enter run the matching Can_ method first and rely on what it has proved, such as
 * that the map exists. Small static checks do the work, split by kind of map and steered by event
 * tables whose row order is the priority. The map id and battle key noted on entry are what the
 * raid end methods compare with later.
 */
#include "data/BattleChapterInfoMgr.h"
#include "data/DefineInformation.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "player/CEventMgr.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

// The values are handed out as plain int and follow from position, so a code inserted in the
// middle renumbers those after it. ENTER_NO_GUILD_EXP differs from the other failures: Map_Enter
// returns it after the entry has been paid and recorded.
enum E_ENTER_RESULT {
    ENTER_REFUSED,
    ENTER_OK,
    ENTER_NO_STAMINA,
    ENTER_NO_TICKETS,
    ENTER_NO_ROOM_FOR_TICKETS,
    ENTER_NO_CRYSTALS,
    ENTER_NO_REWARD_LIST,
    ENTER_MERCENARY_USED,
    ENTER_MERCENARY_REFUSED,
    ENTER_EVENT_WITHOUT_PARAM,
    ENTER_MONEY_EVENT_WITHOUT_PARAM,
    ENTER_OPENING_WITHOUT_PARAM,
    ENTER_CLOSED,
    ENTER_NO_GUILD_EXP,
    ENTER_HERO_EVENT_WITHOUT_PARAM,
};

// Raid methods mix these with ENTER_REFUSED (0), ENTER_OK (1) and codes that come straight from
// the guild rule. A number can't be read with the other enum: 3 is a used mercenary here, but
// ENTER_NO_TICKETS for a map.
enum E_RAID_ENTER_RESULT {
    RAID_ENTER_MERCENARY_USED = 3,
    RAID_ENTER_MERCENARY_REFUSED = 4,
    RAID_ENTER_NO_ENTRIES_LEFT = 5,
    RAID_ENTER_NO_REWARD_LIST = 7,
    RAID_ENTER_LEVEL_TOO_LOW = 8,
};

constexpr int kMaxSweeps = 10;
constexpr int kMaxFreeHeroSweeps = 3;
constexpr int kPlainTicket = 0; // the pass ticket of old, without a type of its own
constexpr int kTicketPass = 5;
constexpr int kTicketSpecial = 11;
constexpr int kTicketStory = 12;
// Upper bound that Make_GuildRaidDropItemList accepts. Guild_Raid_Map_Enter cuts its own count
// down to it first.
constexpr int kMaxRaidLifeLines = 10;
constexpr int kEventRaidDrops = 29;

// Groups of map kinds as bits.
constexpr unsigned kStoryMaps =
    1U << CMapInfo::TYPE_STORY | 1U << CMapInfo::TYPE_STORY_DIFFICULTY1 | 1U << CMapInfo::TYPE_STORY_DIFFICULTY2;
constexpr unsigned kHeroMaps = 1U << CMapInfo::TYPE_HERO;
constexpr unsigned kFoodMaps = 1U << CMapInfo::TYPE_FOOD;
constexpr unsigned kGoblinMaps = 1U << 2 | 1U << 3;
constexpr unsigned kTrainingMaps = 1U << 4 | 1U << 5 | 1U << 6;
// The raw map types 2 to 6 together: 4 + 8 for the goblin maps and 16 + 32 + 64 for training make
// 124.
constexpr unsigned kSpecialMaps = kGoblinMaps | kTrainingMaps;
constexpr unsigned kProvingMaps = 1U << CMapInfo::TYPE_PROVE;

// Turns the map's type into a bit and looks for it in the group: type 5 gives 32, which is part of
// the 124 of kSpecialMaps. A type must stay below the number of bits in an unsigned.
static bool isOneOf(const CMapInfo& map, unsigned kinds)
{
    // The shift binds tighter than &, so the bit is made first. A negative type has to be sorted
    // out before it, because a shift by a negative count is undefined.
    return map.getType() >= 0 && (1U << map.getType() & kinds) != 0;
}

// Events that multiply a special map's daily limit.
static constexpr struct {
    // The first row that fits the map and is active wins. With events 3 and 2 both running, a
    // goblin map takes its factor from 3.
    int event;
    unsigned maps;
} kLimitEvents[] = {{3, kSpecialMaps}, {2, kGoblinMaps}, {1, kTrainingMaps}};

// Events that open special maps on every weekday, the first active one decides; 33 also multiplies the limit.
constexpr int kEventOpenWithLimit = 33;
static constexpr struct {
    int event;
    unsigned maps;
} kOpeningEvents[] = {
    {32, kSpecialMaps},
    {kEventOpenWithLimit, kSpecialMaps},
    {34, kSpecialMaps},
    {30, kTrainingMaps},
    {31, kGoblinMaps},
};

// Events that change what a map gives: the first active one for its kind decides. Only some multiply the money here,
// the others work on the server.
enum E_REWARD_EVENT { ON_SERVER, TIMES_MONEY };
constexpr int kEventSpecialAll = 34;
// Within one kind of map the upper row has priority: on a story map 10 comes before 8, and 8
// before 9. `codeWithoutParam` is the result of the whole entry when the deciding event is active
// but its parameter is 0.
static constexpr struct {
    unsigned maps;
    int event;
    E_REWARD_EVENT effect;
    int codeWithoutParam;
} kRewardEvents[] = {
    {kStoryMaps, 10, TIMES_MONEY, ENTER_EVENT_WITHOUT_PARAM},
    {kStoryMaps, 8, ON_SERVER, ENTER_EVENT_WITHOUT_PARAM},
    {kStoryMaps, 9, TIMES_MONEY, ENTER_MONEY_EVENT_WITHOUT_PARAM},
    {kHeroMaps, 13, TIMES_MONEY, ENTER_EVENT_WITHOUT_PARAM},
    {kHeroMaps, 11, ON_SERVER, ENTER_EVENT_WITHOUT_PARAM},
    {kHeroMaps, 12, TIMES_MONEY, ENTER_MONEY_EVENT_WITHOUT_PARAM},
    {kHeroMaps, 14, ON_SERVER, ENTER_HERO_EVENT_WITHOUT_PARAM},
    {kHeroMaps, 15, TIMES_MONEY, ENTER_NO_REWARD_LIST},
    {kHeroMaps, 16, ON_SERVER, ENTER_HERO_EVENT_WITHOUT_PARAM},
    {kSpecialMaps, 5, ON_SERVER, ENTER_EVENT_WITHOUT_PARAM},
    {kSpecialMaps, kEventSpecialAll, ON_SERVER, ENTER_EVENT_WITHOUT_PARAM},
    {kGoblinMaps, 7, ON_SERVER, ENTER_EVENT_WITHOUT_PARAM},
    {kTrainingMaps, 6, ON_SERVER, ENTER_EVENT_WITHOUT_PARAM},
};

// Item id of the ticket that a sweep uses up. Callers take 0 or less as "no such ticket" and
// refuse.
static int passTicket(const Player& player, const MapEnterRequest& request)
{
    return request.ticketType == kPlainTicket ? player.items().GetTicketItemUniqueNumber()
                                              : player.items().GetTicketItemUniqueNumber(request.ticketType);
}

// An owner lends one hero for one battle a day. No owner: no mercenary, and nothing to refuse.
static int checkMercenary(
    const Player& player, std::int64_t owner, int character, int usedCode, int refusedCode, int& fee)
{
    // Cleared first, so a return before the guild is asked leaves no fee from an earlier call.
    fee = 0;
    if (owner < 1)
        return ENTER_OK;
    // Reached only with an owner given: then the hero's id must be real and there must be a guild
    // manager to ask. Map_Enter and Guild_Raid_Map_Enter count on this when they use guildMgr_ for
    // a mercenary.
    if (character < 1 || !player.GetGuildMgr())
        return ENTER_REFUSED;
    // The search goes by owner alone, so a second hero of the same owner is turned away as well.
    const auto& used = player.guild.usedMercenaries;
    if (std::any_of(used.begin(), used.end(), [&](const auto& entry) { return entry.ownerUniqueNumber == owner; }))
        return usedCode;
    // The guild manager has the last word and receives `fee` to fill. The caller supplies both
    // refusal codes, since maps use 7 and 8 for what raids call 3 and 4.
    return player.GetGuildMgr()->Can_Guild_MercenaryUse(player, owner, character, MERCENARY_BATTLE, fee) ? ENTER_OK
                                                                                                         : refusedCode;
}

// Each slot must be empty, hold a hero of the player, or hold the mercenary, whose id counts only
// together with an owner. Ids of 0 or less are empty slots, and because empty slots pass the first
// test, a team of nothing but zeros needs the second one to fail.
static bool isTeam(const Player& player, const HeroIds& heroes, std::int64_t owner, int mercenary)
{
    const auto isEmpty = [](int id) { return id <= 0; };
    const auto fights = [&](int id) {
        return isEmpty(id) || player.HasCharacter(id) || (owner > 0 && id == mercenary);
    };
    return std::all_of(heroes.begin(), heroes.end(), fights) && !std::all_of(heroes.begin(), heroes.end(), isEmpty);
}

// Story, hero and food maps take ticket types 0, 12 and 5, special and proving maps only 11. Other
// kinds of map take none, so they can't be swept.
static bool isTicketFor(int ticketType, const CMapInfo& map)
{
    if (isOneOf(map, kStoryMaps | kHeroMaps | kFoodMaps))
        return ticketType == kPlainTicket || ticketType == kTicketStory || ticketType == kTicketPass;
    return isOneOf(map, kSpecialMaps | kProvingMaps) && ticketType == kTicketSpecial;
}

// Rules for a request with repeat above 0, where tickets replace the fight. Can_Map_Enter has
// tested the stamina by then, and the daily limits follow in checkMapKind.
static int checkSweep(const Player& player, const CMapInfo& map, const MapEnterRequest& request)
{
    const ST_MapClear* clear = player.mapProgress().findMapClearInfo(map.getId());
    // A special ticket works without three stars, and even on a map with no clear record. `clear`
    // may therefore be null below this point.
    const bool needsStars = request.ticketType != kTicketSpecial;
    const int ticket = passTicket(player, request);
    if (map.getIsSmallMap() || !isTicketFor(request.ticketType, map) || (needsStars && (!clear || clear->stars != 3))
        || request.repeat > kMaxSweeps || ticket <= 0)
        return ENTER_REFUSED;

    const bool isSold = request.ticketType != kTicketSpecial && request.ticketType != kTicketStory;
    // Types 11 and 12 can't be bought along with the entry. For the others the next test compares
    // whole amounts: with repeat 5 and 3 bought, the player must still hold 5, while with 5 bought
    // the stock isn't looked at.
    if (request.ticketsBought > 0 && !isSold)
        return ENTER_NO_TICKETS;
    // Held and bought tickets don't add up: the screen buys all of them or none.
    if (request.ticketsBought < request.repeat && !player.HasPoint(POINT_ITEM, request.repeat, ticket))
        return ENTER_NO_TICKETS;

    // A single sweep is open to everyone. Two or more need a VIP level whose row allows them, and
    // a level without a row counts as not allowed.
    const ST_VIPInfo* vip = player.GetVIPInfoMgr()->GetVIPInfo(static_cast<std::uint8_t>(player.GetVIPLevel()));
    if (request.repeat > 1 && (!vip || !vip->ucIsTenPassTicketUseAvailable))
        return ENTER_REFUSED;
    if (request.repeat > kMaxFreeHeroSweeps && isOneOf(map, kHeroMaps)) {
        // `clear` can't be null here: hero maps don't accept the special ticket, and with the
        // remaining types checkSweep has already demanded a record with three stars. This applies
        // to 4 to 10 sweeps in one request, and the ticket type picks the counter that must be
        // above 0.
        const int needed = request.ticketType == kPlainTicket ? clear->todayClearCount : clear->todayAdditionCount;
        return needed > 0 ? ENTER_OK : ENTER_REFUSED;
    }
    return ENTER_OK;
}

// Collects from the running events a factor for the daily limit and whether the weekday matters,
// then lets the chapter tables decide with the level and today's clears.
static int checkSpecialMap(const Player& player, const CMapInfo& map, const MapEnterRequest& request)
{
    const CEventMgr& events = *player.getEventMgr();
    // Stays 1, which leaves the limit as it is, when no event applies.
    int limitFactor = 1;
    for (const auto& row : kLimitEvents)
        if (isOneOf(map, row.maps) && events.IsEventStatus(row.event)) {
            limitFactor = events.GetEventSatusParam(row.event);
            // An active event with parameter 0 would multiply the limit by nothing, so it ends the
            // check with a code of its own.
            if (limitFactor == 0)
                return ENTER_OPENING_WITHOUT_PARAM;
            break;
        }

    bool isOpenEveryDay = false;
    for (const auto& row : kOpeningEvents)
        if (events.IsEventStatus(row.event)) {
            // Unlike the loop above, this one stops at the first active event even if it doesn't
            // cover the map. Event 30 stands before 31, so while both run a goblin map keeps its
            // weekdays.
            isOpenEveryDay = isOneOf(map, row.maps);
            // Replaces the factor found above and doesn't multiply it: 2 from event 3 and 3 from
            // event 33 make 3, not 6.
            if (row.event == kEventOpenWithLimit)
                limitFactor = events.GetEventSatusParam(row.event);
            break;
        }

    const CBattleChapterInfoMgr& chapters = *player.GetBattleChapterInfoMgr();
    const int category = CMapMgr::mapType2category(map.getType());
    const int clears = player.GetMapClear_TodayCount(map.getId());
    const std::time_t now = Player::getCurrentTimeT();
    // checkSweep refuses a plain ticket on special maps, so a plain request that gets here is a
    // single fight and needs no count. Other ticket types pass `repeat` on.
    const bool isOpen = request.ticketType == kPlainTicket
        ? chapters.queryEnterCategory(category, now, player.purse.level, clears, limitFactor, isOpenEveryDay)
        : chapters.queryEnterCategory(
            category, now, player.purse.level, clears, limitFactor, request.repeat, isOpenEveryDay);
    return isOpen ? ENTER_OK : ENTER_CLOSED;
}

// A proving ground is recognised by its boss, the first enemy of the first stage. Its difficulties
// are separate maps that share one daily count.
static int checkProvingMap(const Player& player, const CMapInfo& map, int repeat)
{
    const CStageInfo* stage = map.getStageInfo(0);
    // Each lookup yields null when the one before it did, so the single test of `ground` covers
    // them all, and `boss` can be used after it.
    const CEnemyInfo* boss = stage ? stage->getEnemyInfo(0) : nullptr;
    const CBattleChapterInfoMgr& chapters = *player.GetBattleChapterInfoMgr();
    const CProveMapInfo* ground = boss ? chapters.getProveMapInfoByCharUnique(boss->getCharId()) : nullptr;
    if (!ground)
        return ENTER_REFUSED;

    // Adds up today's clears over the difficulties: 1 on the first and 2 on the second count as 3,
    // whichever of them is entered now. A difficulty whose file name has no map is skipped.
    int clears = 0;
    for (int difficulty = 0; difficulty < CSpecialMapInfo::DIFFICULTY_COUNT; ++difficulty)
        if (const CMapInfo* sibling =
                player.GetMapInfoMgr()->findMapInfoByFileName(ground->getMapInfo(difficulty).fileName))
            clears += player.GetMapClear_TodayCount(sibling->getId());
    // The last digit of the map id, counted from 1, gives the difficulty: an id ending in 3 is
    // difficulty 2. This ties the numbering of the map table to the code.
    return chapters.CanEnterBattleFieldOfProofMap(map.getId() % 10 - 1, boss->getCharId(), player.purse.level,
        static_cast<std::int16_t>(clears), static_cast<std::uint8_t>(repeat));
}

// Limits that depend on the kind of map. Story and food maps have none here and pass.
static int checkMapKind(const Player& player, const CMapInfo& map, const MapEnterRequest& request)
{
    if (isOneOf(map, kHeroMaps)) {
        const bool isCleared = player.mapProgress().findMapClearInfo(map.getId()) != nullptr;
        // With a limit of 5 and 3 clears today, 2 sweeps pass (2 + 3) and 3 don't. A map never
        // cleared can't be swept, so repeat is 0 there and the 1 asks for a limit of at least one.
        const int clears = isCleared ? player.GetMapClear_TodayCount(map.getId()) : 1;
        return player.GetHeroMapCanEnterCount(map.getId()) >= request.repeat + clears ? ENTER_OK : ENTER_REFUSED;
    }
    if (isOneOf(map, kSpecialMaps))
        return checkSpecialMap(player, map, request);
    if (isOneOf(map, kProvingMaps))
        return checkProvingMap(player, map, request.repeat);
    return ENTER_OK;
}

// Changes nothing but the fee. The order of the tests decides which code the caller sees when
// several things are wrong: mercenary, stamina, sweep or team, then the kind of map. `repeat` 0
// means one fight, above 0 the number of sweeps.
int Player::Can_Map_Enter(const MapEnterRequest& request, int& mercenaryFee) const
{
    mercenaryFee = 0;
    const CMapInfo* map = GetMapInfoMgr() ? GetMapInfoMgr()->findMapInfo(request.mapId) : nullptr;
    // Negative counts have to stop here, because further down they would turn prices into gains.
    if (!map || !eventMgr_ || request.repeat < 0 || request.ticketsBought < 0)
        return ENTER_REFUSED;

    const int mercenary = checkMercenary(*this, request.mercenaryOwner, request.mercenaryCharacter,
        ENTER_MERCENARY_USED, ENTER_MERCENARY_REFUSED, mercenaryFee);
    if (mercenary != ENTER_OK)
        return mercenary;

    const int runs = std::max(request.repeat, 1);
    // Stamina for entering and for clearing must both be in hand, though Map_Enter takes only the
    // first: with costs 2 and 8, three sweeps ask for 30 and take 6. The product is made in 64
    // bits because checkSweep hasn't limited `repeat` yet.
    if (!canPay(POINT_STAMINA, std::int64_t{map->getCostEnterEnergy() + map->getCostClearEnergy()} * runs))
        return ENTER_NO_STAMINA;

    // Nobody fights in a sweep, so the team is tested only for a real battle.
    if (request.repeat > 0) {
        const int sweep = checkSweep(*this, *map, request);
        if (sweep != ENTER_OK)
            return sweep;
    } else if (!isTeam(*this, request.characters, request.mercenaryOwner, request.mercenaryCharacter)) {
        return ENTER_REFUSED;
    }
    return checkMapKind(*this, *map, request);
}

// The first active row for the map's kind ends the search. `moneyMultiplier` keeps the caller's
// value unless that row multiplies money, so the caller has to set it to 1 beforehand.
static int applyRewardEvent(
    const CEventMgr& events, const CMapInfo& map, const MapEnterRequest& request, int& moneyMultiplier)
{
    for (const auto& row : kRewardEvents) {
        // With a ticket the row of event 34 is passed over, and the goblin and training rows below
        // it get their turn.
        const bool isLeftOut = row.event == kEventSpecialAll && request.ticketType != kPlainTicket;
        if (isLeftOut || !isOneOf(map, row.maps) || !events.IsEventStatus(row.event))
            continue;
        const int param = events.GetEventSatusParam(row.event);
        if (param == 0)
            return row.codeWithoutParam;
        if (row.effect == TIMES_MONEY)
            moneyMultiplier = param;
        return ENTER_OK;
    }
    return ENTER_OK;
}

// Empties the drop slots and works out the money for the whole request. It refuses a multiplier of
// 0 or less, and story tickets on maps that don't take them, before it touches `battle`.
bool Player::Make_EnemyDropItemList(const MapEnterRequest& request, int gameMoneyMultiplier)
{
    const CMapInfo* map = GetMapInfoMgr() ? GetMapInfoMgr()->findMapInfo(request.mapId) : nullptr;
    if (!map || gameMoneyMultiplier <= 0
        || (request.ticketType == kTicketStory && isOneOf(*map, kSpecialMaps | kProvingMaps)))
        return false;
    for (auto& slot : battle.enemyDrops)
        slot.clear();

    std::int64_t money = 0;
    for (const CStageInfo& stage : map->getStageInfos())
        for (const CEnemyInfo& enemy : stage.getEnemyInfos())
            money += enemy.getGameMoney();
    // Enemies worth 100 together, a multiplier of 2 and 3 sweeps give 600. The total is kept in 64
    // bits and cut to the largest int, so a big one can't wrap to a negative amount.
    money *= std::int64_t{gameMoneyMultiplier} * std::max(request.repeat, 1);
    battle.gameMoney = static_cast<int>(std::min<std::int64_t>(money, std::numeric_limits<int>::max()));
    return true;
}

// Shared by map and raid entry. An owner below 1 is stored as 0, so `mercenaryOwner` above 0 is
// the one sign of a mercenary.
static void recordFighters(
    PlayerBattle& battle, std::int64_t key, const HeroIds& heroes, std::int64_t mercenaryOwner, int mercenary)
{
    battle.battleKey = key;
    battle.characters = heroes;
    battle.mercenaryOwner = std::max<std::int64_t>(mercenaryOwner, 0);
    // Without an owner the id is a leftover, and the player's own hero of that id must be paid.
    battle.mercenaryCharacter = mercenaryOwner > 0 ? mercenary : 0;
}

// Runs in three steps: test, pay, record. Up to the first pay() a refusal costs the player no
// points. The payments after it repeat tests that have already passed, so their error returns are
// a second guard.
int Player::Map_Enter(const MapEnterRequest& request, std::int64_t battleKey, int& mercenaryFee, GuildGain& guildGain)
{
    guildGain = {};
    const int allowed = Can_Map_Enter(request, mercenaryFee);
    if (allowed != ENTER_OK)
        return allowed;
    // Can be dereferenced without a test because Can_Map_Enter has just found the same map, and it
    // has checked eventMgr_ too.
    const CMapInfo& map = *GetMapInfoMgr()->findMapInfo(request.mapId);
    int moneyMultiplier = 1;
    const int event = applyRewardEvent(*eventMgr_, map, request, moneyMultiplier);
    if (event != ENTER_OK)
        return event;

    InitMapClearData();
    if (!Make_EnemyDropItemList(request, moneyMultiplier))
        return ENTER_NO_REWARD_LIST;

    // Whatever can be refused is tested before the first thing is spent.
    const int ticket = passTicket(*this, request);
    const int ticketPrice = GetDefineInformation()->pass_ticket_buy_fee * request.ticketsBought;
    if (ticket <= 0)
        return ENTER_REFUSED;
    // All bought tickets must fit into the stack, or none are sold. A request that buys nothing
    // passes.
    if (!canGrant(POINT_ITEM, request.ticketsBought, ticket))
        return ENTER_NO_ROOM_FOR_TICKETS;
    if (!canPay(POINT_CRYSTAL, ticketPrice))
        return ENTER_NO_CRYSTALS;

    const int runs = std::max(request.repeat, 1);
    // Plain int will do here: a sweep of more than 10 has been refused by now.
    const int stamina = map.getCostEnterEnergy() * runs;
    if (!pay(POINT_STAMINA, stamina))
        return ENTER_NO_STAMINA;
    // The guild's refusal must not undo an entry that is paid for: it is only reported.
    const int entered = growGuild(stamina, guildGain) ? ENTER_OK : ENTER_NO_GUILD_EXP;
    // Bought tickets must arrive before the sweep's tickets are taken: a player who holds none and
    // buys 5 for 5 sweeps goes to 5 and back to 0. The other way round the payment would fail.
    if (!grant(POINT_ITEM, request.ticketsBought, ticket))
        return ENTER_NO_ROOM_FOR_TICKETS;
    if (!pay(POINT_CRYSTAL, ticketPrice))
        return ENTER_NO_CRYSTALS;
    if (!pay(POINT_ITEM, request.repeat, ticket))
        return ENTER_NO_TICKETS;
    if (request.mercenaryOwner > 0
        && !guildMgr_->Guild_MercenaryUse(*this, request.mercenaryOwner, request.mercenaryCharacter, MERCENARY_BATTLE))
        return ENTER_MERCENARY_REFUSED;

    battle.mapId = request.mapId;
    battle.playerExp = map.getRewardWinExp() * runs;
    // Player experience counts every run, but heroes earn theirs only by fighting: a map worth 10
    // swept three times gives the player 30 and the heroes 0.
    battle.characterExp = request.repeat > 0 ? 0 : map.getRewardWinCharExp();
    recordFighters(battle, battleKey, request.characters, request.mercenaryOwner, request.mercenaryCharacter);
    // Entering is enough to raise the mark, and max keeps a replay of an earlier map from lowering
    // it.
    if (GetMapInfoMgr()->IsEpisodeMap(request.mapId))
        maps.highestEpisodeMap = std::max(maps.highestEpisodeMap, request.mapId);
    // May be ENTER_NO_GUILD_EXP although everything above is done, so a caller must not treat that
    // code as a refusal.
    return entered;
}

// The guild decides first, then the player's level.
static int checkRaidSpot(
    const Player& player, int spot, int (CGuildMgr::*guildRule)(std::int64_t, std::int64_t, int) const)
{
    // Waiting for a raid and entering it share these tests and differ only in the guild rule
    // passed in as a member pointer.
    const CMapInfoMgr* maps = player.GetMapInfoMgr();
    const auto spotId = static_cast<std::uint8_t>(spot);
    const ST_GuildRaidSpotInfo* info =
        maps ? player.GetGuildRaidInfoMgr()->GetGuildRaidSpotInfoBySpotID(spotId) : nullptr;
    // `info` is null whenever `maps` is, so testing it first protects the call through `maps`. A
    // spot without a positive minimum level can't be entered.
    if (!info || !maps->findRaidMapInfoBySpotID(spotId) || !player.GetGuildMgr() || info->enterPlayerMinLevel <= 0)
        return ENTER_REFUSED;
    // A code other than ENTER_OK leaves here unchanged, so the guild's numbers reach the caller
    // beside those of E_RAID_ENTER_RESULT.
    const int guildCode =
        (player.GetGuildMgr()->*guildRule)(player.guild.uniqueNumber, player.profile.uniqueNumber, spot);
    if (guildCode != ENTER_OK)
        return guildCode;
    return player.purse.level < info->enterPlayerMinLevel ? int{RAID_ENTER_LEVEL_TOO_LOW} : int{ENTER_OK};
}

// Looks at the spot alone; the team, the mercenary and the daily limit are left to
// Can_Guild_Raid_Map_Enter.
int Player::Can_Guild_Raid_Map_EnterWait(int spot) const
{
    return checkRaidSpot(*this, spot, &CGuildMgr::Can_EnterWaitGuildRaid);
}

int Player::Can_Guild_Raid_Map_Enter(
    int spot, const HeroIds& heroes, std::int64_t mercenaryOwner, int mercenaryCharacter, int& mercenaryFee) const
{
    mercenaryFee = 0;
    const int allowed = checkRaidSpot(*this, spot, &CGuildMgr::Can_EnterGuildRaid);
    if (allowed != ENTER_OK)
        return allowed;
    const int mercenary = checkMercenary(*this, mercenaryOwner, mercenaryCharacter, RAID_ENTER_MERCENARY_USED,
        RAID_ENTER_MERCENARY_REFUSED, mercenaryFee);
    if (mercenary != ENTER_OK)
        return mercenary;
    if (!isTeam(*this, heroes, mercenaryOwner, mercenaryCharacter))
        return ENTER_REFUSED;
    const CRaidMapInfo& map = *GetMapInfoMgr()->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot));
    // A limit of 0 or less means no limit. With a limit of 2 the third entry of the day is
    // refused, because the count is already 2.
    const int limit = map.getUsableCountPerDay();
    return limit > 0 && GetMapClear_TodayCount(map.getId()) >= limit ? int{RAID_ENTER_NO_ENTRIES_LEFT} : int{ENTER_OK};
}

// Gives null when the map has no such phase. The callers use the result just for that test.
static const CPhaseInfo* findPhase(const CRaidMapInfo& map, int phase)
{
    const auto& phases = map.getPhaseInfos();
    const auto found =
        std::find_if(phases.begin(), phases.end(), [&](const auto& info) { return info.getId() == phase; });
    return found == phases.end() ? nullptr : &*found;
}

// Checks first, then registers the entry with the guild, and fills `battle` last. `todayCount`
// stays 0 on any refusal.
int Player::Guild_Raid_Map_Enter(int phase, int spot, std::int64_t battleKey, const HeroIds& heroes,
    std::int64_t mercenaryOwner, int mercenaryCharacter, int& mercenaryFee, int& todayCount)
{
    todayCount = 0;
    const int allowed = Can_Guild_Raid_Map_Enter(spot, heroes, mercenaryOwner, mercenaryCharacter, mercenaryFee);
    if (allowed != ENTER_OK)
        return allowed;
    const CRaidMapInfo& map = *GetMapInfoMgr()->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot));
    const std::int64_t bossLife = guildMgr_->Guild_Raid_Get_Boss_Life(guild.uniqueNumber, spot);
    std::uint8_t currentPhase = 0;
    std::uint8_t lifeLines = 0;
    map.CalPhase(bossLife, currentPhase, lifeLines);
    lifeLines = std::min<std::uint8_t>(lifeLines, kMaxRaidLifeLines); // a share that isn't even has a crumb more
    // These tests stand before Enter_GuildRaid so that a bad phase or a beaten boss is turned away
    // before the guild hears of the entry.
    if (!findPhase(map, phase) || !eventMgr_ || bossLife <= 0 || lifeLines == 0)
        return ENTER_REFUSED;
    const std::time_t now = getCurrentTimeT();
    if (!guildMgr_->Enter_GuildRaid(guild.uniqueNumber, spot, profile.uniqueNumber, now))
        return ENTER_REFUSED;

    InitMapClearData();
    // The drop list refuses a multiplier below 1, so a missing event parameter is raised to 1,
    // which means normal drops.
    if (!Make_GuildRaidDropItemList(
            phase, spot, std::max(eventMgr_->GetEventSatusParam(kEventRaidDrops), 1), lifeLines))
        return RAID_ENTER_NO_REWARD_LIST;
    if (mercenaryOwner > 0
        && !guildMgr_->Guild_MercenaryUse(*this, mercenaryOwner, mercenaryCharacter, MERCENARY_BATTLE))
        return RAID_ENTER_MERCENARY_REFUSED;

    battle.mapId = map.getId();
    battle.gameMoney = battle.playerExp = battle.characterExp = 0;
    recordFighters(battle, battleKey, heroes, mercenaryOwner, mercenaryCharacter);
    // The raid is booked when it is entered, however the battle ends. The count is read
    // afterwards, so the caller gets the state including this entry.
    mapProgress_.Map_Clear(battle.mapId, 0, 1);
    todayCount = GetMapClear_TodayCount(battle.mapId);
    dailyQuests_.IncreaseDailyQuestClearCount(QUEST_GUILD_RAID, 1, now);
    return ENTER_OK;
}

bool Player::Make_GuildRaidDropItemList(int phase, int spot, int dropMultiplier, int lifeLines)
{
    const CRaidMapInfo* map =
        GetMapInfoMgr() ? GetMapInfoMgr()->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot)) : nullptr;
    // The order matters: `!map` has to come before findPhase, which dereferences it.
    if (phase <= 0 || spot <= 0 || dropMultiplier <= 0 || lifeLines < 1 || lifeLines > kMaxRaidLifeLines || !map
        || !findPhase(*map, phase))
        return false;
    for (auto& slot : battle.enemyDrops)
        slot.clear();
    return true;
}

// 0 is another map, 1 the noted battle, 2 the right map with a different key. Since 2 isn't zero,
// callers have to compare with 1 and can't use the result as a bool.
int Player::Can_Guild_Raid_Map_End(int mapId, std::int64_t battleKey) const
{
    if (mapId != battle.mapId)
        return 0;
    return battleKey == battle.battleKey ? 1 : 2;
}

// What a raid gives comes from the server: these only tell whether it is this battle's end.
int Player::Can_Guild_Raid_Map_End_Reward_Receive(int mapId, std::int64_t battleKey) const
{
    return Can_Guild_Raid_Map_End(mapId, battleKey);
}

int Player::Guild_Raid_Map_End_Reward_GameMoney_Receive(int mapId, std::int64_t battleKey)
{
    return Can_Guild_Raid_Map_End(mapId, battleKey);
}

// A 1 says that the battle matches, not that an item was added. Nothing changes here, so asking
// again gives the same answer.
int Player::Guild_Raid_Map_End_Reward_Item_Receive(int mapId, std::int64_t battleKey)
{
    return Can_Guild_Raid_Map_End(mapId, battleKey);
}
