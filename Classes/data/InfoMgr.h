#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class CBattleChapterInfoMgr;
class CContentsHideInfoMgr;
class CDailyBonusInfoMgr;
class CDailyQuestInfoMgr;
class CDefineInformation;
class CGuildInfoMgr;
class CGuildRaidInfoMgr;
class CGuildWarInfoMgr;
class CHistoricalArchiveInfoMgr;
class CMapClearEventBonusInfoMgr;
class CMapInfoMgr;
class CMissionInfoMgr;
class CMysteriousForestInfoMgr;
class CPVPInfoMgr;
class CPVPUnderGroundInfoMgr;
class CRestaurantFoodInfoMgr;
class CShopInfoMgr;
class CShopRefreshInfoMgr;
class CShopSlotInfoMgr;
class CSoulStoneDivideInfoMgr;
class CTrialsTowerInfoMgr;
class CVIPInfoMgr;
class CharacterInfoMgr;
class ChargeInfoMgr;
class ItemInfoMgr;
class PVP3GradeInfoMgr;
class PlayerInfoMgr;
class SkillInfoMgr;
class WeaponInfoMgr;

// One whole set of game tables. It is never changed after loading; whoever keeps using its records
// (the player and its managers) keeps a shared pointer to the set.
class CInfos {
public:
    // Runs the load table; false at the first table that is refused.
    bool Load(std::int64_t dataVersion);

    std::int64_t version = 0;

    std::shared_ptr<CBattleChapterInfoMgr> battleChapters;
    std::shared_ptr<CharacterInfoMgr> characters;
    std::shared_ptr<WeaponInfoMgr> weapons;
    std::shared_ptr<ItemInfoMgr> items;
    std::shared_ptr<CMapInfoMgr> maps;
    std::shared_ptr<PlayerInfoMgr> players;
    std::shared_ptr<CShopInfoMgr> shops;
    std::shared_ptr<CShopSlotInfoMgr> shopSlots;
    std::shared_ptr<CShopRefreshInfoMgr> shopRefresh;
    std::shared_ptr<ChargeInfoMgr> charges;
    std::shared_ptr<SkillInfoMgr> skills;
    std::shared_ptr<CVIPInfoMgr> vip;
    std::shared_ptr<CDailyBonusInfoMgr> dailyBonus;
    std::shared_ptr<CDailyQuestInfoMgr> dailyQuests;
    std::shared_ptr<CMissionInfoMgr> missions;
    std::shared_ptr<CPVPInfoMgr> pvp;
    std::shared_ptr<CMysteriousForestInfoMgr> forest;
    std::shared_ptr<CGuildInfoMgr> guild;
    std::shared_ptr<CMapClearEventBonusInfoMgr> mapClearEventBonus;
    std::shared_ptr<CHistoricalArchiveInfoMgr> historicalArchive;
    std::shared_ptr<CRestaurantFoodInfoMgr> restaurantFood;
    std::shared_ptr<CGuildRaidInfoMgr> guildRaid;
    std::shared_ptr<CGuildWarInfoMgr> guildWar;
    std::shared_ptr<CPVPUnderGroundInfoMgr> underGround;
    std::shared_ptr<CContentsHideInfoMgr> contentsHide;
    std::shared_ptr<CDefineInformation> define;
    std::shared_ptr<CTrialsTowerInfoMgr> trialsTower;
    std::shared_ptr<CSoulStoneDivideInfoMgr> soulStoneDivide;
    std::shared_ptr<PVP3GradeInfoMgr> pvp3Grades;
};

// The registry through which the rest of the game reaches the tables.
class CInfoMgr {
public:
    static CInfoMgr* GetInstance();

    // Loads a new set whole or not at all. A refused one leaves a line in the log that names the entry.
    bool Req_Load(std::int64_t dataVersion);
    bool Loading(std::int64_t dataVersion);
    void ClearAll();

    // The set of that version, else the newest one.
    std::shared_ptr<const CInfos> GetInfos(std::int64_t dataVersion) const;
    std::shared_ptr<const CInfos> GetLastInfos() const;

    // Why the last load failed; empty after a good one.
    const std::string& failure() const { return lastFailure; }

    // The managers of the last good load. The version only has to be positive.
    const CBattleChapterInfoMgr* GetBattleChapterInfoMgr(std::int64_t dataVersion) const;
    const CharacterInfoMgr* GetCharacterInfoMgr(std::int64_t dataVersion) const;
    const WeaponInfoMgr* GetWeaponInfoMgr(std::int64_t dataVersion) const;
    const ItemInfoMgr* GetItemInfoMgr(std::int64_t dataVersion) const;
    const CMapInfoMgr* GetMapInfoMgr(std::int64_t dataVersion) const;
    const PlayerInfoMgr* GetPlayerInfoMgr(std::int64_t dataVersion) const;
    const CShopRefreshInfoMgr* GetShopRefreshInfoMgr(std::int64_t dataVersion) const;
    const ChargeInfoMgr* GetChargeInfoMgr(std::int64_t dataVersion) const;
    const SkillInfoMgr* GetSkillInfoMgr(std::int64_t dataVersion) const;
    const CVIPInfoMgr* GetVIPInfoMgr(std::int64_t dataVersion) const;
    const CDailyBonusInfoMgr* GetDailyBonusInfoMgr(std::int64_t dataVersion) const;
    const CDailyQuestInfoMgr* GetDailyQuestInfoMgr(std::int64_t dataVersion) const;
    const CMissionInfoMgr* GetMissionInfoMgr(std::int64_t dataVersion) const;
    const CPVPInfoMgr* GetPVPInfoMgr(std::int64_t dataVersion) const;
    const CGuildInfoMgr* GetGuildInfoMgr(std::int64_t dataVersion) const;
    const CHistoricalArchiveInfoMgr* GetHistoricalArchiveInfoMgr(std::int64_t dataVersion) const;
    const CRestaurantFoodInfoMgr* GetRestaurantFoodInfoMgr(std::int64_t dataVersion) const;
    const CGuildRaidInfoMgr* GetGuildRaidInfoMgr(std::int64_t dataVersion) const;
    const CGuildWarInfoMgr* GetGuildWarInfoMgr(std::int64_t dataVersion) const;
    const CPVPUnderGroundInfoMgr* GetPVPUnderGroundInfoMgr(std::int64_t dataVersion) const;
    const CContentsHideInfoMgr* GetContentsHideInfoMgr(std::int64_t dataVersion) const;
    const CTrialsTowerInfoMgr* GetTrialsTowerInfoMgr(std::int64_t dataVersion) const;
    const CSoulStoneDivideInfoMgr* GetSoulStoneDivideInfoMgr(std::int64_t dataVersion) const;
    const PVP3GradeInfoMgr* GetPVP3GradeInfoMgr(std::int64_t dataVersion) const;

private:
    const CInfos* current(std::int64_t dataVersion) const;

    std::vector<std::shared_ptr<const CInfos>> infos; // oldest first
    std::int64_t lastVersion = 0;
    std::string lastFailure;
};
