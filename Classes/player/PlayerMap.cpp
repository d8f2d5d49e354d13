/*
 * Settles finished battles and sweeps, sells extra runs, pays chapter rewards and decides which
 * maps are open. Map_Clear and Map_Clear_By_PassTicket both end in Map_Clear_Reward_Receive, which
 * works from the state in battle and returns a code for the step that stopped it. Drops are
 * collected in battle too, until InitMapClearData empties them. Runs and stars are kept in
 * mapProgress_, which the limits, the prices of extra runs and the reachability test read back.
 * The order of the maps comes from the buttons of the world map, not from the maps.
 */
#include "data/BattleChapterInfoMgr.h"
#include "data/Contents.h"
#include "data/MapInfoMgr.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

// The gaps are deliberate in effect: 5 and 8 aren't used, and the names without a number count on
// from the one above, so inserting a name shifts those that follow.
enum E_CLEAR_RESULT {
    CLEAR_REFUSED,
    CLEAR_OK,
    CLEAR_OTHER_BATTLE,
    CLEAR_NO_STAMINA,
    CLEAR_NO_PLAYER_EXP = 4,
    CLEAR_NO_GAME_MONEY = 6,
    CLEAR_NO_CHARACTER_EXP,
    CLEAR_NO_SWEEP_REWARD = 9,
    CLEAR_SWEEP_NOT_ALLOWED,
    CLEAR_NO_GUILD_EXP,
    CLEAR_NO_DAILY_QUEST,
};

// Differs from CLEAR_NO_GUILD_EXP, which is 11 and reports the same trouble at the clearing step.
constexpr int kEnterNoGuildExp = 13; // Map_Enter

bool Player::growGuild(int exp, GuildGain& gain)
{
    // No experience or no guild counts as success, so players without a guild don't get an error
    // code.
    if (exp <= 0 || !isGuildMember())
        return true;
    // The gain is taken separately and then added, because a sweep calls this more than once with
    // the same total. A failed call leaves the total as it was.
    GuildGain step;
    if (!guildMgr_ || !guildMgr_->Guild_Exp_Change(guild.uniqueNumber, *this, exp, step.guildPoint, step.levels))
        return false;
    gain.guildPoint += step.guildPoint;
    gain.levels += step.levels;
    return true;
}

bool Player::trainCharacters(const HeroIds& ids, int exp, int mercenary)
{
    for (const int id : ids) {
        int receivable = 0;
        // Empty slots have no positive id, and a hired mercenary belongs to someone else, so
        // neither is trained. A hero who can't take experience is passed over without failing the
        // rest.
        const bool isOwnFighter = id > 0 && id != mercenary;
        if (isOwnFighter && CanReceivePoint(POINT_HERO_EXP, exp, id, receivable, true)
            && !grantUpToCap(POINT_HERO_EXP, exp, id))
            return false;
    }
    return true;
}

int Player::Map_Clear(int mapId, std::int64_t battleKey, bool isWin, int stars, GuildGain& guildGain)
{
    guildGain = {};
    if (mapId != battle.mapId)
        return CLEAR_REFUSED;
    // The key ties the result to the battle in progress, so a result from another battle on the
    // same map is turned away.
    if (battleKey != battle.battleKey)
        return CLEAR_OTHER_BATTLE;
    return Map_Clear_Reward_Receive(isWin, stars, 0, guildGain);
}

int Player::Map_Clear_By_PassTicket(const MapEnterRequest& sweep, GuildGain& guildGain)
{
    guildGain = {};
    // Leftovers would do harm here: old sweep rewards would be added to, and a hero with the id of
    // the last mercenary would get no experience.
    InitMapClearData();
    int fee = 0;
    if (sweep.repeat < 1 || Can_Map_Enter(sweep, fee) != CLEAR_OK)
        return CLEAR_SWEEP_NOT_ALLOWED;
    const int entered = Map_Enter(sweep, 0, fee, guildGain);
    // Trouble with guild experience on entering doesn't stop the sweep. Its code is kept and
    // returned once the rewards have been handled.
    if (entered != CLEAR_OK && entered != kEnterNoGuildExp)
        return entered;
    const int cleared = Map_Clear_Reward_Receive(true, 3, sweep.repeat, guildGain);
    return entered == CLEAR_OK ? cleared : entered;
}

// A repeat of 0 means a fought battle, which counts as one run but gets no ticket items; a sweep
// passes 1 or more.
int Player::Map_Clear_Reward_Receive(bool isWin, int stars, int repeat, GuildGain& guildGain)
{
    const CMapInfo* map = GetMapInfoMgr() ? GetMapInfoMgr()->findMapInfo(battle.mapId) : nullptr;
    if (!map)
        return CLEAR_REFUSED;

    const int runs = std::max(repeat, 1);
    // Paid for a lost battle as well, since the test for a win comes later. A cost of 6 swept 5
    // times takes 30, and the guild grows by the same amount.
    const int stamina = map->getCostClearEnergy() * runs;
    if (!pay(POINT_STAMINA, stamina))
        return CLEAR_NO_STAMINA;
    // A guild that takes no experience must not cost the player the rewards.
    const int done = growGuild(stamina, guildGain) ? CLEAR_OK : CLEAR_NO_GUILD_EXP;
    if (!isWin)
        return done;

    // Has to be read before the next line records the clear, after which no map would count as
    // new.
    battle.isFirstClear = !mapProgress_.findMapClearInfo(battle.mapId);
    mapProgress_.Map_Clear(battle.mapId, stars, runs);
    if (!DailyQuest_UpdateStatus_MapClear(battle.mapId, runs))
        return CLEAR_NO_DAILY_QUEST;
    Mission_UpdateStatus_HeroMap_RetryClear(battle.mapId, runs);

    // The stored amount is replaced by the one actually received, so battle then holds what the
    // player got. Player experience is treated the same way, after the boost.
    if (!grantUpToCap(POINT_GAME_MONEY, battle.gameMoney, 0, &battle.gameMoney))
        return CLEAR_NO_GAME_MONEY;
    if (!grantUpToCap(POINT_PLAYER_EXP, boostedExp(battle.playerExp), 0, &battle.playerExp))
        return CLEAR_NO_PLAYER_EXP;
    if (!trainCharacters(battle.characters, boostedExp(battle.characterExp), battle.mercenaryCharacter))
        return CLEAR_NO_CHARACTER_EXP;
    if (repeat == 0)
        return done;

    for (const CItemCandidate& item : map->getTicketItemInfos()) {
        const int count = item.getCount() * repeat;
        int received = 0;
        // An item that finds no room is left out and the sweep goes on; only a grant that fails
        // after this test ends it.
        if (!CanReceivePoint(POINT_ITEM, count, item.getItemId(), received, true) || received == 0)
            continue;
        if (!grantUpToCap(POINT_ITEM, count, item.getItemId(), &received))
            return CLEAR_NO_SWEEP_REWARD;
        battle.sweepRewards.push_back({item.getItemId(), static_cast<std::int16_t>(received)});
    }
    return done;
}

// The map, the battle key, the fighters and the amounts of money and experience aren't touched
// here, only drops, sweep rewards and the mercenary.
void Player::InitMapClearData()
{
    for (auto& slot : battle.enemyDrops)
        slot.clear();
    battle.guildRaidDrop = {};
    battle.drops.clear();
    battle.guildDrops.clear();
    battle.sweepRewards.clear();
    battle.mercenaryOwner = 0;
    battle.mercenaryCharacter = 0;
}

bool Player::AddEnemyDropItem(int slot, const ST_EnemyDropItem& drop)
{
    if (slot < 0 || slot >= PlayerBattle::kDropSlots || battle.enemyDrops[slot].size() >= PlayerBattle::kMaxEnemyDrops)
        return false;
    battle.enemyDrops[slot].push_back(drop);
    return true;
}

static bool addStack(std::vector<ST_Item>& drops, const ST_Item& stack)
{
    if (stack.itemId <= 0 || stack.count <= 0 || stack.count > ItemMgr::kMaxCount)
        return false;
    const auto known =
        std::find_if(drops.begin(), drops.end(), [&](const ST_Item& drop) { return drop.itemId == stack.itemId; });
    // A known item grows its stack even when the list is full, because the limit on entries
    // applies to new items. What exceeds kMaxCount is dropped, and the call still returns true.
    if (known != drops.end()) {
        known->count = static_cast<std::int16_t>(std::min(known->count + stack.count, ItemMgr::kMaxCount));
        return true;
    }
    if (drops.size() >= PlayerBattle::kMaxDrops)
        return false;
    drops.push_back(stack);
    return true;
}

bool Player::AddDropItem(const ST_Item& stack)
{
    return addStack(battle.drops, stack);
}

bool Player::AddGuildDropItem(const ST_Item& stack)
{
    return addStack(battle.guildDrops, stack);
}

static const CMapInfo* findMap(const Player& player, int mapId)
{
    return player.GetMapInfoMgr() ? player.GetMapInfoMgr()->findMapInfo(mapId) : nullptr;
}

static const CRaidMapInfo* findRaidMap(const Player& player, int mapId)
{
    return player.GetMapInfoMgr() ? player.GetMapInfoMgr()->findRaidMapInfo(mapId) : nullptr;
}

bool Player::CanHeroMapTodayClearCountInit(int mapId, int& crystals) const
{
    crystals = 0;
    const CMapInfo* map = findMap(*this, mapId);
    const ST_MapClear* clear = mapProgress_.findMapClearInfo(mapId);
    if (!map || !clear || (map->getType() != CMapInfo::TYPE_HERO && map->getType() != CMapInfo::TYPE_FOOD))
        return false;
    // A hero map allows one run more once it has been extended today, while a food map keeps its
    // plain limit.
    const int allowed =
        map->getType() == CMapInfo::TYPE_HERO ? GetHeroMapCanEnterCount(mapId) : map->getUsableCountPerDay();
    if (clear->todayClearCount != allowed)
        return false;
    // Priced as the next extension: after 2 today, the price of the third is looked up.
    crystals = GetMapInfoMgr()->get_initPriceCrystalByCount(CMapInfoMgr::INIT_HERO, clear->todayAdditionCount + 1);
    return HasPoint(POINT_CRYSTAL, crystals);
}

bool Player::HeroMapTodayClearCountInit(int mapId, int& crystals)
{
    return CanHeroMapTodayClearCountInit(mapId, crystals) && pay(POINT_CRYSTAL, crystals)
        && mapProgress_.InitTodayClearCount(mapId);
}

static int specialMapPriceBase(int mapType)
{
    // Types 2 and 3 have price lists of their own, and every other type shares the training list.
    switch (mapType) {
    case 2:
        return CMapInfoMgr::INIT_GOBLIN_LAB;
    case 3:
        return CMapInfoMgr::INIT_GOBLIN_TREASURE;
    default:
        return CMapInfoMgr::INIT_TRAINING;
    }
}

bool Player::CanSpecialMapTodayClearCountAddition(int mapType, int& crystals) const
{
    crystals = 0;
    const CBattleChapterInfoMgr* chapters = GetBattleChapterInfoMgr();
    const int category = CMapMgr::mapType2category(mapType);
    const CSpecialMapInfo* rule = chapters && category >= 0 ? chapters->getSpecialMapInfoByCategory(category) : nullptr;
    // More runs are sold only when today's are used up; with a maximum of 3, a count of 2 is
    // refused.
    if (!rule || mapProgress_.getTodayClearCount(mapType) < rule->getMaxClearCount())
        return false;
    crystals = GetMapInfoMgr()->get_initSpecialPriceCrystalByCount(GetSpecialMapDifficult(mapType, purse.level),
        specialMapPriceBase(mapType), mapProgress_.getTodaySpecialMapAdditionCount(mapType) + 1);
    return HasPoint(POINT_CRYSTAL, crystals);
}

bool Player::SpecialMapTodayClearCountAddition(int mapType, int& crystals, int& mapId)
{
    mapId = 0;
    // The price was fixed by the test before the addition is recorded. Looked up afterwards, it
    // could already be that of the following extension.
    return CanSpecialMapTodayClearCountAddition(mapType, crystals)
        && mapProgress_.AdditionSpecialTodayClearCount(mapType, mapId) && pay(POINT_CRYSTAL, crystals);
}

bool Player::CanGuildRaidMapTodayClearCountAddition(int mapId, int& crystals) const
{
    crystals = 0;
    const CRaidMapInfo* map = findRaidMap(*this, mapId);
    const ST_MapClear* clear = mapProgress_.findMapClearInfo(mapId);
    // A raid map with a limit of 1 can't be extended: its count would have to equal 1 and also
    // exceed 1. With a limit of 2 it can, after the second clear.
    if (!map || !clear || clear->todayClearCount <= 1 || clear->todayClearCount != map->getUsableCountPerDay())
        return false;
    crystals = GetMapInfoMgr()->get_initPriceCrystalByCount(CMapInfoMgr::INIT_RAID, clear->todayAdditionCount + 1);
    return HasPoint(POINT_CRYSTAL, crystals);
}

bool Player::GuildRaidMapTodayClearCountAddition(int mapId, int& crystals)
{
    return CanGuildRaidMapTodayClearCountAddition(mapId, crystals) && pay(POINT_CRYSTAL, crystals)
        && mapProgress_.AdditionTodayClearCount(mapId);
}

bool Player::CanChapterClearReward(int chapter, int difficulty, ST_Point& reward) const
{
    reward.Init();
    const auto* rule = GetBattleChapterInfoMgr() ? GetBattleChapterInfoMgr()->GetChapterDifficultyInfo(
                           static_cast<std::uint8_t>(chapter), static_cast<std::uint8_t>(difficulty))
                                                 : nullptr;
    if (!rule || !mapProgress_.isChapterMaxStarCount(chapter, difficulty))
        return false;
    // Filled in before room is tested, so the caller can show the reward even if the answer is no.
    reward = rule->reward;
    int receivable = 0;
    return CanReceivePoint(reward.type, reward.value, reward.param, receivable, false);
}

// The stars aren't tested again here, so CanChapterClearReward has to come first and supply the
// reward.
bool Player::ChapterClearReward(int chapter, int difficulty, const ST_Point& reward)
{
    // A chapter counts as rewarded only once the reward has found room.
    if (!grant(reward.type, reward.value, reward.param))
        return false;
    mapProgress_.Chapter_Clear(chapter, difficulty);
    return true;
}

int Player::GetMapClear_TodayCount(int mapId) const
{
    return mapProgress_.GetTodayClearCountFromMapUniqueNumber(mapId);
}

static int additionCount(const CMapMgr& progress, int mapId)
{
    const ST_MapClear* clear = progress.findMapClearInfo(mapId);
    return clear ? clear->todayAdditionCount : 0;
}

int Player::GetHeroMapCanEnterCount(int mapId) const
{
    const CMapInfo* map = findMap(*this, mapId);
    // The comparison adds 1 at most, however many extensions there were: a limit of 3 becomes 4
    // after one and stays 4 after five.
    return map ? map->getUsableCountPerDay() + (additionCount(mapProgress_, mapId) > 0) : 0;
}

int Player::GetVIPHeroMapTodayInitCount(int mapId) const
{
    const CMapInfo* map = findMap(*this, mapId);
    const bool isLimited = map && (map->getType() == CMapInfo::TYPE_HERO || map->getType() == CMapInfo::TYPE_FOOD);
    return isLimited ? additionCount(mapProgress_, mapId) : 0;
}

int Player::GetGuildRaidMapTodayInitCount(int mapId) const
{
    return findRaidMap(*this, mapId) ? additionCount(mapProgress_, mapId) : 0;
}

// Looks from the hardest difficulty down for the first one the level allows. A required level of 0
// marks an entry to skip. With levels 10, 20 and 0, a player at 25 gets difficulty 1 and one at 5
// gets -1, which also stands for an unknown type.
int Player::GetSpecialMapDifficult(int mapType, int playerLevel) const
{
    const int category = CMapMgr::mapType2category(mapType);
    if (category < 0 || !GetBattleChapterInfoMgr())
        return -1;
    int difficulty = CSpecialMapInfo::DIFFICULTY_COUNT - 1;
    for (; difficulty >= 0; --difficulty) {
        const int level = GetBattleChapterInfoMgr()->findSpecialMapInfo(category, difficulty).level;
        if (level != 0 && level <= playerLevel)
            break;
    }
    return difficulty;
}

struct MapPlace {
    // Chapter ids are returned as found, and 0 is what remains when no button leads to the map.
    int chapter = 0;
    std::string fileName;
};

// Maps don't know where they are: the buttons of the world map name their files.
static MapPlace findPlace(const Player& player, int mapId)
{
    // Tries each link of each button in each chapter and takes the first that leads to the same
    // map object, together with the file name that led there.
    const CMapInfo* map = findMap(player, mapId);
    if (!map)
        return {};
    const CBattleChapterInfoMgr& chapters = *player.GetBattleChapterInfoMgr();
    for (int i = 0; i < chapters.getCountChapter(); ++i) {
        const CBattleChapterInfo& chapter = *chapters.getBattleChapterInfoByIndex(i);
        for (const CMapLinkInfo& button : chapter.getMapLinkInfos())
            for (int link = 0; link < CMapLinkInfo::LINK_COUNT; ++link)
                if (player.GetMapInfoMgr()->findMapInfoByFileName(button.getMapXmlFileName(link)) == map)
                    return {chapter.getId(), button.getMapXmlFileName(link)};
    }
    return {};
}

int Player::Get_ChapterID_byMapUniqueNumber(int mapId) const
{
    return findPlace(*this, mapId).chapter;
}

std::string Player::Get_MapFileName_byMapUniqueNumber(int mapId) const
{
    return findPlace(*this, mapId).fileName;
}

StoryGate Player::storyGate(int chapter, int difficulty) const
{
    // The lowest difficulty has nothing before it. Above that, the level is tested before the
    // stars, so a player short of both is told about the level. Difficulty 2 needs all the stars
    // of difficulty 1.
    if (difficulty <= 0)
        return StoryGate::Open;
    const auto* rule = GetBattleChapterInfoMgr()->GetChapterDifficultyInfo(
        static_cast<std::uint8_t>(chapter), static_cast<std::uint8_t>(difficulty));
    if (rule && purse.level < rule->ssOpenLevel)
        return StoryGate::NeedsLevel;
    return mapProgress_.isChapterMaxStarCount(chapter, difficulty - 1) ? StoryGate::Open : StoryGate::NeedsStars;
}

// A map opens when the one before it has been cleared, along the buttons of the world map.
bool Player::isMapReachable(int mapId) const
{
    const CMapInfo* map = findMap(*this, mapId);
    if (!map || !GetBattleChapterInfoMgr())
        return false;
    // A cleared map stays open, even if a condition below no longer holds.
    if (mapProgress_.findMapClearInfo(mapId))
        return true;
    const int type = map->getType();
    const int link = CMapMgr::MapInfoType2MapLinkType(type);
    if (link < 0 || (type == CMapInfo::TYPE_HERO && !Check_ContentsOpen_ByContentsType(CONTENTS_HERO_MAPS)))
        return false;
    if (CMapMgr::IsNormalMapType(type)
        && storyGate(findPlace(*this, mapId).chapter, CMapMgr::MapInfoType2ChapterDifficultyType(type))
            != StoryGate::Open)
        return false;

    const auto mapOf = [this](const CMapLinkInfo& button, int linkType) {
        return GetMapInfoMgr()->findMapInfoByFileName(button.getMapXmlFileName(linkType));
    };
    // The walk looks for the last cleared map of this type and then judges the next button that
    // has one. With A, B, C and D in a row and B cleared last, C is the candidate and D is
    // refused. If nothing has been cleared, the first map found is the candidate.
    const ST_MapClear* last = mapProgress_.findLastMapClearInfo(type);
    bool isNext = !last;
    for (int i = 0; i < GetBattleChapterInfoMgr()->getCountChapter(); ++i) {
        const CBattleChapterInfo& chapter = *GetBattleChapterInfoMgr()->getBattleChapterInfoByIndex(i);
        for (const CMapLinkInfo& button : chapter.getMapLinkInfos()) {
            const CMapInfo* here = mapOf(button, link);
            // A button without a map of this type doesn't break the chain.
            if (!here)
                continue;
            if (!isNext) {
                isNext = here->getId() == last->mapId;
                continue;
            }
            // Settles each request for a map that isn't the candidate. The very first map of a
            // type opens here, without the chapter and normal map tests below.
            if (here != map || !last)
                return here == map;
            // Other types than story also need the normal map on the same button cleared, if there
            // is one.
            const CMapInfo* normal = mapOf(button, CMapLinkInfo::LINK_NORMAL);
            return Check_ContentsOpen_ByContentsType(CONTENTS_CHAPTER, chapter.getId())
                && (type == CMapInfo::TYPE_STORY || !normal || mapProgress_.findMapClearInfo(normal->getId()));
        }
    }
    return false;
}
