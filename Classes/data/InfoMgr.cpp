/*
 * Builds complete sets of game tables and keeps them in a registry by data version.
 * CInfoMgr::Loading creates a CInfos, whose Load runs the steps of kLoadTable in order; each step
 * creates managers or adds to those of earlier steps. The set joins the registry only if no step
 * fails, so a failed load leaves the earlier sets in use. Readers get a whole set through GetInfos
 * or GetLastInfos, or a single manager through the accessors at the end, which use the set loaded
 * last.
 */
#include "data/InfoMgr.h"

#include "data/BattleChapterInfoMgr.h"
#include "data/CharacterInfoMgr.h"
#include "data/ChargeInfoMgr.h"
#include "data/ContentsHideInfoMgr.h"
#include "data/DailyBonusInfoMgr.h"
#include "data/DailyQuestInfoMgr.h"
#include "data/DefineInformation.h"
#include "data/GuildInfoMgr.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/GuildWarInfoMgr.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapClearEventBonusInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "data/MysteriousForestInfoMgr.h"
#include "data/PVP3GradeInfoMgr.h"
#include "data/PVPInfoMgr.h"
#include "data/PVPUnderGroundInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "data/RestaurantFoodInfoMgr.h"
#include "data/ShopInfoMgr.h"
#include "data/ShopRefreshInfoMgr.h"
#include "data/ShopSlotInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "data/SoulStoneDivideInfoMgr.h"
#include "data/TrialsTowerInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "data/WeaponInfoMgr.h"

#include <cstdio>

// Joins two string literals at compile time, so the argument must itself be a literal and not a
// variable.
#define TABLE(file) "Kelda/data/" file

namespace {

// An empty name means that the link has no such map and counts as success; only a named file that
// cannot be added fails.
bool addMap(CInfos& set, const std::string& file)
{
    return file.empty() || set.maps->add(file);
}

// A map that counts for the stars of its chapter.
bool addChapterMap(CInfos& set, int chapter, int difficulty, const std::string& file)
{
    if (file.empty())
        return true;
    // The map is added first because the chapter is given the id held by the loaded map, not one
    // from the link.
    const CMapInfo* map = set.maps->add(file);
    if (map)
        set.battleChapters->addMapID(chapter, difficulty, map->getId());
    return map != nullptr;
}

// Needs the chapters already loaded into set.battleChapters. It stops at the first map that fails,
// and the maps added until then stay in set.maps.
bool addChapterMaps(CInfos& set)
{
    for (int chapter = 0; chapter < set.battleChapters->getCountChapter(); ++chapter) {
        for (const CMapLinkInfo& link : set.battleChapters->getBattleChapterInfoByIndex(chapter)->getMapLinkInfos()) {
            const auto file = [&link](int type) { return link.getMapXmlFileName(type); };
            // The pair is registered before the empty names are sorted out below, so a link
            // without a hero map passes an empty name here.
            set.maps->SetPairMapFileName(file(CMapLinkInfo::LINK_NORMAL), file(CMapLinkInfo::LINK_HERO));
            // The three chapter difficulties are added with their chapter, so that they count for
            // its stars. Hero and food maps go through addMap and are not assigned to a chapter.
            if (!addChapterMap(set, chapter, CHAPTER_DIFFICULTY_0, file(CMapLinkInfo::LINK_NORMAL))
                || !addChapterMap(set, chapter, CHAPTER_DIFFICULTY_1, file(CMapLinkInfo::LINK_DIFFICULTY1))
                || !addChapterMap(set, chapter, CHAPTER_DIFFICULTY_2, file(CMapLinkInfo::LINK_DIFFICULTY2))
                || !addMap(set, file(CMapLinkInfo::LINK_HERO)) || !addMap(set, file(CMapLinkInfo::LINK_FOOD)))
                return false;
        }
    }
    return true;
}

// Special and proving-ground maps come in six difficulties, each a file that must be there.
bool addDifficulties(CInfos& set, const DifficultyMaps* map)
{
    // A null map skips the loop and counts as success. Unlike addMap, an empty name gets no
    // exception here.
    for (int difficulty = 0; map && difficulty < DifficultyMaps::DIFFICULTY_COUNT; ++difficulty)
        if (!set.maps->add(map->getMapInfo(difficulty).fileName))
            return false;
    return true;
}

bool addSpecialMaps(CInfos& set)
{
    for (int i = 0; i < set.battleChapters->getCountSpecialMap(); ++i)
        if (!addDifficulties(set, set.battleChapters->getSpecialMapInfo(i)))
            return false;
    return true;
}

bool addProveMaps(CInfos& set)
{
    for (int i = 0; i < set.battleChapters->getCountProveMap(); ++i)
        if (!addDifficulties(set, set.battleChapters->getProveMapInfo(i)))
            return false;
    return true;
}

// Runs as a step of its own in kLoadTable, since it needs both the maps from loadChapters and the
// spots from loadGuildRaid. The spot id is passed along with the file name, which ties the map to
// its spot.
bool addRaidMaps(CInfos& set)
{
    for (int i = 0; i < set.guildRaid->GetGuildRaidSpotInfoSize(); ++i) {
        const ST_GuildRaidSpotInfo* spot = set.guildRaid->GetGuildRaidSpotInfo(i);
        if (!spot || !set.maps->addRaidMap(spot->fileName, spot->spotID))
            return false;
    }
    return true;
}

// The loaders from here on mostly share one shape: create the manager, put it into the set, then
// chain the load calls with && so that the first failure skips the rest. A manager whose load
// failed stays in the set, which is harmless to readers because Loading discards such a set as a
// whole.
bool loadAccount(CInfos& set)
{
    set.players = std::make_shared<PlayerInfoMgr>();
    return set.players->load(TABLE("player_level.xml"))
        && set.players->loadBattleLoadingInfo(TABLE("battle_loading_info.xml"));
}

bool loadItems(CInfos& set)
{
    // Must exist before loadHeroes and loadChapters, which hand this pointer to the managers they
    // create.
    set.items = std::make_shared<ItemInfoMgr>();
    return set.items->load(TABLE("item.xml"), TABLE("item_reinforcement.xml"), TABLE("item_randomboxdata.xml"));
}

bool loadHeroes(CInfos& set)
{
    // The character manager receives the items at construction, so moving this step above
    // loadItems would give it a null pointer.
    set.characters = std::make_shared<CharacterInfoMgr>(set.items);
    return set.characters->load(TABLE("character.xml"), TABLE("character_equip.xml"))
        && set.characters->load_character_level(TABLE("character_level.xml"))
        && set.characters->load_character_reinforcement_rank_battle_power(TABLE("gradeTeamPower.xml"))
        && set.characters->load_character_evolutioninfo(TABLE("character_evolution.xml"))
        && set.characters->load_character_upgrade_reward(TABLE("character_upgradereward.xml"))
        && set.characters->load_character_substarrankinfo(TABLE("character_substarrank.xml"))
        && set.characters->loadAvatarXml(TABLE("avatar.xml"));
}

bool loadWeapons(CInfos& set)
{
    set.weapons = std::make_shared<WeaponInfoMgr>();
    return set.weapons->load(
        TABLE("weapon_info.xml"), TABLE("weapon_upgrade_info.xml"), TABLE("weapon_upgrade_stat_battlepower.xml"));
}

// Creates both the map and the chapter manager. The steps for reset prices, special maps, proving
// grounds, episodes, raid maps and chapter rewards use them without creating them, so they must
// come later.
bool loadChapters(CInfos& set)
{
    set.maps = std::make_shared<CMapInfoMgr>(set.items);
    set.battleChapters = std::make_shared<CBattleChapterInfoMgr>();
    return set.battleChapters->load(TABLE("battle_chapter_info.xml")) && addChapterMaps(set);
}

bool loadMapResetPrices(CInfos& set)
{
    // Adds to the map manager that loadChapters created. Each price file is bound to its own INIT_
    // constant, so file and constant must be moved as a pair.
    return set.maps->add_initInfo(CMapInfoMgr::INIT_HERO, TABLE("init_heromap.xml"))
        && set.maps->add_initInfo(CMapInfoMgr::INIT_RAID, TABLE("Raid_Add.xml"))
        && set.maps->add_specialMapInitInfo(CMapInfoMgr::INIT_TRAINING, TABLE("Training_Add.xml"))
        && set.maps->add_specialMapInitInfo(CMapInfoMgr::INIT_GOBLIN_LAB, TABLE("Goblin1_Add.xml"))
        && set.maps->add_specialMapInitInfo(CMapInfoMgr::INIT_GOBLIN_TREASURE, TABLE("Goblin2_Add.xml"));
}

bool loadMapClearEventBonus(CInfos& set)
{
    set.mapClearEventBonus = std::make_shared<CMapClearEventBonusInfoMgr>();
    return set.mapClearEventBonus->Init(TABLE("mapclear_eventbonusinfo.xml"));
}

bool loadSpecialMaps(CInfos& set)
{
    // The links must be read first, because addSpecialMaps walks over what they put into
    // battleChapters; a failed read skips the walk.
    return set.battleChapters->loadSpecialMapInfo(TABLE("specialmap_link_info.xml")) && addSpecialMaps(set);
}

bool loadContentsHide(CInfos& set)
{
    set.contentsHide = std::make_shared<CContentsHideInfoMgr>();
    return set.contentsHide->load(TABLE("contents_hide.xml"));
}

bool loadProveMaps(CInfos& set)
{
    // Same order as for the special maps: first the links, then the six files of each map.
    return set.battleChapters->loadProveMapInfo(TABLE("provemap_link_info.xml")) && addProveMaps(set);
}

bool loadEpisodes(CInfos& set)
{
    return set.maps->load_episodeInfo(TABLE("episode_Info.xml"));
}

bool loadShopSlots(CInfos& set)
{
    set.shopSlots = std::make_shared<CShopSlotInfoMgr>();
    // The shop type is the position in the list below, from 0 for the normal shop to 6 for pvp3;
    // guild, for instance, is 4. Inserting or reordering a file shifts the types of those after
    // it, so new files belong at the end.
    int shopType = 0;
    for (const char* file : {TABLE("shop_slot_info_normal.xml"), TABLE("shop_slot_info_secret1.xml"),
             TABLE("shop_slot_info_secret2.xml"), TABLE("shop_slot_info_pvp1.xml"), TABLE("shop_slot_info_guild.xml"),
             TABLE("shop_slot_info_top.xml"), TABLE("shop_slot_info_pvp3.xml")})
        if (!set.shopSlots->load(file, shopType++))
            return false;
    return true;
}

bool loadShops(CInfos& set)
{
    set.shops = std::make_shared<CShopInfoMgr>();
    // No type is passed here, unlike for the slots, so the place in this list is not handed to the
    // manager. The refresh table is reached only after the seven files have loaded.
    for (const char* file : {TABLE("shop_info_normal.xml"), TABLE("shop_info_pvp.xml"),
             TABLE("shop_info_secrete_1.xml"), TABLE("shop_info_secrete_2.xml"), TABLE("shop_info_guild.xml"),
             TABLE("shop_info_tower.xml"), TABLE("shop_info_pvp3.xml")})
        if (!set.shops->load(file))
            return false;
    set.shopRefresh = std::make_shared<CShopRefreshInfoMgr>();
    return set.shopRefresh->load(TABLE("shop_refresh_info.xml"));
}

bool loadCharges(CInfos& set)
{
    set.charges = std::make_shared<ChargeInfoMgr>();
    return set.charges->load(TABLE("charge_gamemoney.xml"), TABLE("charge_wing.xml"));
}

bool loadSkills(CInfos& set)
{
    set.skills = std::make_shared<SkillInfoMgr>();
    return set.skills->load(TABLE("skill.xml"), TABLE("skill_levelinfo.xml"), TABLE("skill_levelup_priceinfo.xml"))
        && set.skills->load_skillpoint_chargeInfo(TABLE("skillpoint_charge_info.xml"));
}

bool loadVIP(CInfos& set)
{
    set.vip = std::make_shared<CVIPInfoMgr>();
    return set.vip->load(TABLE("vip_info.xml"));
}

bool loadDailyBonus(CInfos& set)
{
    set.dailyBonus = std::make_shared<CDailyBonusInfoMgr>();
    return set.dailyBonus->load(TABLE("dailybonus"), TABLE("dailybonus_beginner.xml"), TABLE("dailybonus_special.xml"))
        && set.dailyBonus->crystal_beginner_load(TABLE("dailycrystal_beginner.xml"))
        && set.dailyBonus->new_crystal_beginner_load(TABLE("dailycrystal_beginner_new.xml"));
}

bool loadQuests(CInfos& set)
{
    set.dailyQuests = std::make_shared<CDailyQuestInfoMgr>();
    // The mission manager is created only if the daily quests load, so after a failure here
    // set.missions has not been filled.
    if (!set.dailyQuests->load(TABLE("dailyquest.xml")))
        return false;
    set.missions = std::make_shared<CMissionInfoMgr>();
    return set.missions->load(TABLE("mission.xml")) && set.missions->levelUpMissionLoad(TABLE("mission_levelup.xml"));
}

bool loadPVP(CInfos& set)
{
    set.pvp = std::make_shared<CPVPInfoMgr>();
    // Takes no file name, so the tables it reads are chosen inside the manager; the same goes for
    // the forest and the trials tower.
    return set.pvp->load();
}

bool loadForest(CInfos& set)
{
    set.forest = std::make_shared<CMysteriousForestInfoMgr>();
    return set.forest->load();
}

bool loadGuild(CInfos& set)
{
    set.guild = std::make_shared<CGuildInfoMgr>();
    return set.guild->guildEmblemInfoLoad(TABLE("guild_emblem.xml"))
        && set.guild->guildReinforcementInfoLoad(TABLE("guild_reinforcement.xml"))
        && set.guild->guildLevelInfoLoad(TABLE("guild_level.xml"))
        && set.guild->guildBlessInfoLoad(TABLE("guild_bless.xml"));
}

bool loadHistoricalArchive(CInfos& set)
{
    set.historicalArchive = std::make_shared<CHistoricalArchiveInfoMgr>();
    return set.historicalArchive->load(TABLE("historyRecord.xml"));
}

bool loadRestaurant(CInfos& set)
{
    set.restaurantFood = std::make_shared<CRestaurantFoodInfoMgr>();
    return set.restaurantFood->load(TABLE("restaurantfood.xml"))
        && set.restaurantFood->load_defineInfo(TABLE("restaurantdefine.xml"));
}

bool loadGuildRaid(CInfos& set)
{
    // Fills the spot list that addRaidMaps walks later; that step must stay below this one in
    // kLoadTable.
    set.guildRaid = std::make_shared<CGuildRaidInfoMgr>();
    return set.guildRaid->loadEarlyClearBonusInfo(TABLE("guildraid_earlyBonus.xml"))
        && set.guildRaid->loadGuildRaidMapInfo(TABLE("raidmap_link_info.xml"))
        && set.guildRaid->loadGuildRaidBuffInfo(TABLE("guildraid_buff_info.xml"), TABLE("guildraid_buff_price.xml"));
}

bool loadGuildWar(CInfos& set)
{
    set.guildWar = std::make_shared<CGuildWarInfoMgr>();
    return set.guildWar->LoadGuildWarBuffInfo(TABLE("guildwar_buff_info.xml"))
        && set.guildWar->LoadGuildWar_StaminaChargeFee(TABLE("guildwar_stamina_chargefee.xml"))
        && set.guildWar->LoadGuildWar_CharactersRebirth(TABLE("guildwar_characters_rebirth.xml"));
}

bool loadUnderGround(CInfos& set)
{
    set.underGround = std::make_shared<CPVPUnderGroundInfoMgr>();
    return set.underGround->load(TABLE("dark_dungeon.xml"));
}

bool loadDefines(CInfos& set)
{
    set.define = std::make_shared<CDefineInformation>();
    return set.define->load(TABLE("define_information.xml"));
}

bool loadTrialsTower(CInfos& set)
{
    set.trialsTower = std::make_shared<CTrialsTowerInfoMgr>();
    return set.trialsTower->load();
}

bool loadSoulStoneDivide(CInfos& set)
{
    set.soulStoneDivide = std::make_shared<CSoulStoneDivideInfoMgr>();
    return set.soulStoneDivide->load(TABLE("soulstoneDivideInfo.xml"));
}

bool loadPVP3Grades(CInfos& set)
{
    set.pvp3Grades = std::make_shared<PVP3GradeInfoMgr>();
    return set.pvp3Grades->load(TABLE("pvp3_grade_info.xml"), TABLE("pvp3_constparam_info.xml"));
}

bool loadChapterRewards(CInfos& set)
{
    // Adds to the chapter manager from loadChapters instead of creating one.
    return set.battleChapters->loadChapterClearReward(TABLE("chapterClearReward.xml"));
}

// A table may use what the ones above it hold.
constexpr bool (*kLoadTable[])(CInfos&) = {
    loadAccount,
    loadItems,
    loadHeroes,
    loadWeapons,
    loadChapters,
    loadMapResetPrices,
    loadMapClearEventBonus,
    loadSpecialMaps,
    loadContentsHide,
    loadProveMaps,
    loadEpisodes,
    loadShopSlots,
    loadShops,
    loadCharges,
    loadSkills,
    loadVIP,
    loadDailyBonus,
    loadQuests,
    loadPVP,
    loadForest,
    loadGuild,
    loadHistoricalArchive,
    loadRestaurant,
    loadGuildRaid,
    loadGuildWar,
    loadUnderGround,
    addRaidMaps,
    loadDefines,
    loadTrialsTower,
    loadSoulStoneDivide,
    loadPVP3Grades,
    loadChapterRewards,
};

}

// Runs the steps in the order of kLoadTable and gives up at the first that returns false, so the
// managers of later steps are not created. Such a set is incomplete and must not be handed to
// readers.
bool CInfos::Load(std::int64_t dataVersion)
{
    if (dataVersion <= 0)
        return false;
    // The object needs a name to live until Load returns; an unnamed temporary would be destroyed
    // before the first step runs.
    const table::OpenArchive archive;
    for (const auto load : kLoadTable)
        if (!load(*this))
            return false;
    // Set last, so a set that failed on the way is never marked with the requested version.
    version = dataVersion;
    return true;
}

CInfoMgr* CInfoMgr::GetInstance()
{
    // Created on the first call and kept until the program ends; the language makes this first
    // creation happen once even with several threads. It does not guard later calls on the
    // registry against each other.
    static CInfoMgr registry;
    return &registry;
}

bool CInfoMgr::Req_Load(std::int64_t dataVersion)
{
    return dataVersion > 0 && Loading(dataVersion);
}

bool CInfoMgr::Loading(std::int64_t dataVersion)
{
    if (dataVersion <= 0)
        return false;
    // The new set is built outside the registry. Until the load has succeeded, infos and
    // lastVersion are not touched, so readers go on with the previous set.
    auto set = std::make_shared<CInfos>();
    if (!set->Load(dataVersion)) {
        // Keeps the version and the entry that the table reader reports last, for callers and for
        // the error stream. Version 12 starts the text with "game tables 12 refused at".
        lastFailure = "game tables " + std::to_string(dataVersion) + " refused at " + table::lastEntry();
        std::fprintf(stderr, "%s\n", lastFailure.c_str());
        return false;
    }
    // A success wipes the message of an earlier failure, so a text in lastFailure belongs to the
    // latest attempt that got as far as loading.
    lastFailure.clear();
    // Older sets are kept, so their versions can still be asked for. Loading the same version
    // again appends a second set, and GetInfos then finds the newer one.
    infos.push_back(std::move(set));
    lastVersion = dataVersion;
    return true;
}

void CInfoMgr::ClearAll()
{
    // Drops the registry's share of each set. Whoever holds a shared pointer from GetInfos keeps
    // that set alive, but plain pointers from the accessors become invalid once no owner is left.
    // lastVersion stays, which does no harm as lookups in the empty list give null.
    infos.clear();
}

std::shared_ptr<const CInfos> CInfoMgr::GetInfos(std::int64_t dataVersion) const
{
    if (dataVersion <= 0)
        return nullptr;
    // Searches from the newest set backwards. With versions 5 and 7 loaded, 5 gives the set of 5,
    // while 6 matches none and falls back to the last one, 7. A version of 0 or less gets null and
    // no fallback.
    for (auto set = infos.rbegin(); set != infos.rend(); ++set)
        if ((*set)->version == dataVersion)
            return *set;
    return GetLastInfos();
}

std::shared_ptr<const CInfos> CInfoMgr::GetLastInfos() const
{
    // The caller shares ownership, so the set stays valid even if the registry is cleared
    // meanwhile; null when nothing has been loaded.
    return infos.empty() ? nullptr : infos.back();
}

const CInfos* CInfoMgr::current(std::int64_t dataVersion) const
{
    // The argument only has to be positive; the set is that of lastVersion. After loading 5 and
    // then 6, asking with 5 gives the set of 6. The shared pointer is a temporary here, so the
    // plain pointer stays valid only as long as the registry or another owner holds the set.
    return dataVersion > 0 ? GetInfos(lastVersion).get() : nullptr;
}

// Generates one getter that returns null when no set is available and otherwise a plain pointer
// owned by the set. The caller must not delete it or keep it beyond the life of the set.
#define ACCESSOR(name, Manager, member)                                                                                \
    const Manager* CInfoMgr::name(std::int64_t dataVersion) const                                                      \
    {                                                                                                                  \
        const CInfos* set = current(dataVersion);                                                                      \
        return set ? set->member.get() : nullptr;                                                                      \
    }

// Each line names the getter, the manager class and the CInfos member it reads. A new table needs
// a line here as well as a step in kLoadTable that fills the member, or its getter has nothing to
// return.
ACCESSOR(GetBattleChapterInfoMgr, CBattleChapterInfoMgr, battleChapters)
ACCESSOR(GetCharacterInfoMgr, CharacterInfoMgr, characters)
ACCESSOR(GetWeaponInfoMgr, WeaponInfoMgr, weapons)
ACCESSOR(GetItemInfoMgr, ItemInfoMgr, items)
ACCESSOR(GetMapInfoMgr, CMapInfoMgr, maps)
ACCESSOR(GetPlayerInfoMgr, PlayerInfoMgr, players)
ACCESSOR(GetShopRefreshInfoMgr, CShopRefreshInfoMgr, shopRefresh)
ACCESSOR(GetChargeInfoMgr, ChargeInfoMgr, charges)
ACCESSOR(GetSkillInfoMgr, SkillInfoMgr, skills)
ACCESSOR(GetVIPInfoMgr, CVIPInfoMgr, vip)
ACCESSOR(GetDailyBonusInfoMgr, CDailyBonusInfoMgr, dailyBonus)
ACCESSOR(GetDailyQuestInfoMgr, CDailyQuestInfoMgr, dailyQuests)
ACCESSOR(GetMissionInfoMgr, CMissionInfoMgr, missions)
ACCESSOR(GetPVPInfoMgr, CPVPInfoMgr, pvp)
ACCESSOR(GetGuildInfoMgr, CGuildInfoMgr, guild)
ACCESSOR(GetHistoricalArchiveInfoMgr, CHistoricalArchiveInfoMgr, historicalArchive)
ACCESSOR(GetRestaurantFoodInfoMgr, CRestaurantFoodInfoMgr, restaurantFood)
ACCESSOR(GetGuildRaidInfoMgr, CGuildRaidInfoMgr, guildRaid)
ACCESSOR(GetGuildWarInfoMgr, CGuildWarInfoMgr, guildWar)
ACCESSOR(GetPVPUnderGroundInfoMgr, CPVPUnderGroundInfoMgr, underGround)
ACCESSOR(GetContentsHideInfoMgr, CContentsHideInfoMgr, contentsHide)
ACCESSOR(GetTrialsTowerInfoMgr, CTrialsTowerInfoMgr, trialsTower)
ACCESSOR(GetSoulStoneDivideInfoMgr, CSoulStoneDivideInfoMgr, soulStoneDivide)
ACCESSOR(GetPVP3GradeInfoMgr, PVP3GradeInfoMgr, pvp3Grades)

#undef ACCESSOR
