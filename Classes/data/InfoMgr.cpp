#include "data/InfoMgr.h"

#include "data/TableReader.h"

#include <cstdio>

#define TABLE(file) "Kelda/data/" file

namespace {

using Step = bool (*)(CInfos&);

// In loading order: a table may use what the ones above it hold.
const Step kLoadTable[] = {
    [](CInfos&) { return true; },

// ---- TO BE MOVED UP, in this order, as the managers land (then this block goes) ----------------------------------
#if 0
    [](CInfos& set) {
        set.players = std::make_shared<PlayerInfoMgr>();
        return set.players->load(TABLE("player_level.xml"))
            && set.players->loadBattleLoadingInfo(TABLE("battle_loading_info.xml"));
    },
    [](CInfos& set) {
        set.items = std::make_shared<ItemInfoMgr>();
        set.characters = std::make_shared<CharacterInfoMgr>(*set.items);
        return set.items->load(
            TABLE("item.xml"), TABLE("item_reinforcement.xml"), TABLE("item_randomboxdata.xml"));
    },
    [](CInfos& set) {
        CharacterInfoMgr& heroes = *set.characters;
        return heroes.load(TABLE("character.xml"), TABLE("character_equip.xml"))
            && heroes.load_character_level(TABLE("character_level.xml"))
            && heroes.load_character_reinforcement_rank_battle_power(TABLE("gradeTeamPower.xml"))
            && heroes.load_character_evolutioninfo(TABLE("character_evolution.xml"))
            && heroes.load_character_upgrade_reward(TABLE("character_upgradereward.xml"))
            && heroes.load_character_substarrankinfo(TABLE("character_substarrank.xml"))
            && heroes.loadAvatarXml(TABLE("avatar.xml"));
    },
    [](CInfos& set) {
        set.weapons = std::make_shared<WeaponInfoMgr>();
        return set.weapons->load(
            TABLE("weapon_info.xml"), TABLE("weapon_upgrade_info.xml"), TABLE("weapon_upgrade_stat_battlepower.xml"));
    },
    // chapters and maps (steps 11 to 18), shops, charges (19 to 22): tables-b
    [](CInfos& set) {
        set.skills = std::make_shared<SkillInfoMgr>();
        return set.skills->load(
                   TABLE("skill.xml"), TABLE("skill_levelinfo.xml"), TABLE("skill_levelup_priceinfo.xml"))
            && set.skills->load_skillpoint_chargeInfo(TABLE("skillpoint_charge_info.xml"));
    },
    // VIP to trials tower (steps 24 to 38): tables-b
    [](CInfos& set) {
        set.soulStoneDivide = std::make_shared<CSoulStoneDivideInfoMgr>();
        return set.soulStoneDivide->load(TABLE("soulstoneDivideInfo.xml"));
    },
    // PVP3 grades, chapter clear rewards (steps 40, 41): tables-b
#endif
};

}

bool CInfos::Load(std::int64_t dataVersion)
{
    if (dataVersion <= 0)
        return false;
    for (const Step load : kLoadTable)
        if (!load(*this))
            return false;
    version = dataVersion;
    return true;
}

CInfoMgr* CInfoMgr::GetInstance()
{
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
    auto set = std::make_shared<CInfos>();
    if (!set->Load(dataVersion)) {
        m_failure = "game tables " + std::to_string(dataVersion) + " refused at " + table::lastEntry();
        std::fprintf(stderr, "%s\n", m_failure.c_str());
        return false;
    }
    m_failure.clear();
    m_infos.push_back(std::move(set));
    m_lastVersion = dataVersion;
    return true;
}

void CInfoMgr::ClearAll()
{
    m_infos.clear();
}

std::shared_ptr<const CInfos> CInfoMgr::GetInfos(std::int64_t dataVersion) const
{
    if (dataVersion <= 0)
        return nullptr;
    for (auto set = m_infos.rbegin(); set != m_infos.rend(); ++set)
        if ((*set)->version == dataVersion)
            return *set;
    return GetLastInfos();
}

std::shared_ptr<const CInfos> CInfoMgr::GetLastInfos() const
{
    return m_infos.empty() ? nullptr : m_infos.back();
}

const CInfos* CInfoMgr::current(std::int64_t dataVersion) const
{
    return dataVersion > 0 ? GetInfos(m_lastVersion).get() : nullptr;
}

#define ACCESSOR(name, Manager, member)                                                                                \
    const Manager* CInfoMgr::name(std::int64_t dataVersion) const                                                      \
    {                                                                                                                  \
        const CInfos* set = current(dataVersion);                                                                      \
        return set ? set->member.get() : nullptr;                                                                      \
    }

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
