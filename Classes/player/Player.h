/*
 * Declares the player as one object made of a resettable PlayerState, managers held by value, and
 * rules that read their numbers from a shared, versioned data set. A caller binds the data with
 * SetDataVersion, hands in the managers that the hub owns, then asks a check and, on success,
 * calls the apply, often with values the check has reported. Prices, plans and rewards travel
 * between the two in small structs and reference parameters. Table pointers are borrowed from the
 * bound set and are null without one.
 */
#pragma once

#include "data/InfoMgr.h"
#include "player/CAppLinkRewardMgr.h"
#include "player/CDailyQuestMgr.h"
#include "player/CExchangeMgr.h"
#include "player/CHistoricalArchiveMgr.h"
#include "player/CMailBoxMgr.h"
#include "player/CMapMgr.h"
#include "player/CMissionMgr.h"
#include "player/CRestaurantFoodMgr.h"
#include "player/CharacterMgr.h"
#include "player/GuildRecords.h"
#include "player/ItemMgr.h"
#include "player/PlayerState.h"
#include <functional>
#include <string>
#include <utility>

// These types appear below only behind pointers and references, so their names are enough here. A
// source file that reads their members has to include their headers itself.
class CEventMgr;
class CExchangeInfoMgr;
class CGachaInfoMgr;
class CGuildMgr;
struct ST_CashItemInfo;
struct ST_CashItemPackageInfo;
struct ST_RestaurantFoodInfo;
struct ST_ChargeGamemoney;
struct ST_ItemInfo;
struct ST_SoulStoneDivideInfo;
struct ST_VIPInfo;

// What there is for a place in a hero's gear.
enum E_EQUIP_STATE { EQUIP_MISSING = 1, EQUIP_COMPOSABLE, EQUIP_OWNED, EQUIP_WORN };

// Scoped, so it can't slip into the int codes that other rules return, where 1 means success: here
// the good answer is Open, whose value is 0.
enum class StoryGate : std::uint8_t { Open, NeedsLevel, NeedsStars }; // stars: all of the difficulty before

// Unscoped, so a value passes directly as the int useKind of Can_Guild_MercenaryUse and
// Guild_MercenaryUse: battle is 0, forest 1, tower 2.
enum E_MERCENARY_USE : std::uint8_t { MERCENARY_BATTLE, MERCENARY_FOREST, MERCENARY_TOWER };

// What one step of equipment reinforcement gives. Once applied, money is what changed: negative.
struct EquipReinforcement {
    int gained = 0; // experience of the selected materials
    int overflow = 0; // experience past the top star
    // Get_Item_ReinforcementGageExp fills this together with gaugeMax, overflow and star. It
    // returns false at the top star, so test its answer before showing a gauge.
    int gauge = 0;
    int gaugeMax = 0;
    int money = 0;
    int star = 0;
};

// The answer of Get_Character_Quick_Reinforcement_Info, meant for showing.
// Character_Quick_Reinforcement takes only the hero's id, so a changed copy of this plan has no
// effect on what is spent.
struct QuickReinforcement {
    ItemPlan parts;
    // 64 bits wide like the money that ItemMgr adds up over a composition. Don't narrow it to int
    // before it has been compared with what the player owns.
    std::int64_t money = 0;
    int levelsGained = 0;
    int exp = 0;
    ST_Point reward;
    int skillSlot = 0;
};

// What Can_CashItem_Purchase finds out about a product without buying it. The ticket times are
// points in time, not durations, and stay 0 until the check sets them.
struct CashItemCheck {
    bool isFirstPurchase = false;
    int skillPointRise = 0; // of the maximum
    // What the six tickets would end at, in the order of PlayerPurchases
    std::time_t dailyCrystalEnd = 0;
    std::time_t dailyStaminaEnd = 0;
    std::time_t dailyGoldEnd = 0;
    std::time_t expBoosterEnd = 0;
    std::time_t premiumCrystalEnd = 0;
    std::time_t standardCrystalEnd = 0;
};

struct PackageReward {
    // The array has a fixed size of five; count tells how many entries are in use, so loop to
    // count and not to the end of the array.
    std::array<ST_Point, 5> rewards{};
    int count = 0;
    int vipPoints = 0;
};

// Game money bought since the program started: one entry a step.
struct GameMoneyHistory {
    // The three lists run in parallel: index i of each belongs to the same purchase step. Whoever
    // appends to one has to append to the other two, or later steps pair the wrong numbers.
    std::vector<int> crystals;
    std::vector<int> gameMoney;
    std::vector<int> multipliers;
};

// One request serves Can_Map_Enter, Map_Enter, Make_EnemyDropItemList and Map_Clear_By_PassTicket.
// Hand the same values to the check and to what follows, since the answer holds only for the
// request that was tested.
struct MapEnterRequest {
    int mapId = 0;
    HeroIds characters{};
    // The owner is a 64-bit player number and the character an int hero id. Together they name one
    // hired hero, the same pair that Can_Guild_MercenaryUse takes.
    std::int64_t mercenaryOwner = 0;
    int mercenaryCharacter = 0;
    int repeat = 0; // 0 a battle, else passes of a sweep
    int ticketsBought = 0;
    // The values 5, 11 and 12 are those that ItemMgr::GetTicketItemUniqueNumber accepts as its
    // argument. The plain ticket belongs to the overload without one, so 0 should not be passed on
    // as a type.
    int ticketType = 0; // 0: the plain pass ticket; else 5, 11 or 12
};

// Filled for the caller by the map rules that take it. Both numbers start at 0 and that is the
// right result for a player without a guild, for whom growGuild has nothing to do.
struct GuildGain {
    int guildPoint = 0;
    int levels = 0;
};

// CanDivideSoulStone fills this and DivideSoulStone takes it as const, so the stones, the money
// and the crystals that were shown are those that get applied. Pass on only a division whose check
// returned 1.
struct SoulStoneDivision {
    std::array<ST_Item, 5> results{}; // one stack a weapon-material rank
    int money = 0;
    int crystals = 0;
};

// The signed-in player: state, managers and every rule of the game, as pairs of a check and an apply.
// A check changes nothing; an apply runs the check again and then spends and grants through ChangePoint.
// A bool says yes or no. An int is a code: 1 is success, 0 refused, others are named at the rule; never test it as
// bool. There is one Player, owned by the hub, on the engine's thread. Each section is implemented in the file it
// names.
class Player : public PlayerState {
public:
    // Player.cpp: life, binding, clock

    Player();
    // Virtual, so an object of a derived type can be deleted through a Player pointer.
    virtual ~Player();
    // With copying deleted there is no implicit move either. Pass a Player by reference; functions
    // that take one by value won't compile.
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    // PVP1 lives at index 0 of the leagues and PVP2 at index 1, while PVP3 keeps its stamina
    // charges in a field of its own. Don't reach for leagues[2] by analogy.
    virtual int getSiPVP1StaminaChargeCount() const { return pvp.leagues[0].staminaChargeCount; }
    // A plain store: no price is taken and no limit is tested here. The charge rules are
    // PVPStaminaCharge and its check.
    virtual void setSiPVP1StaminaChargeCount(int count) { pvp.leagues[0].staminaChargeCount = count; }
    virtual int getSiPVP2StaminaChargeCount() const { return pvp.leagues[1].staminaChargeCount; }
    virtual void setSiPVP2StaminaChargeCount(int count) { pvp.leagues[1].staminaChargeCount = count; }
    virtual int getSiPVP3StaminaChargeCount() const { return pvp.pvp3StaminaChargeCount; }
    virtual void setSiPVP3StaminaChargeCount(int count) { pvp.pvp3StaminaChargeCount = count; }
    virtual bool getIsPVP1ChampionTrophy_Has() const { return pvp.leagues[0].hasChampionTrophy; }
    virtual void setIsPVP1ChampionTrophy_Has(bool has) { pvp.leagues[0].hasChampionTrophy = has; }
    virtual std::time_t getMapEnterTimeT() const { return maps.enterTime; }
    virtual void setMapEnterTimeT(std::time_t time) { maps.enterTime = time; }
    // The position in refreshCounts is fixed by these accessors: 0 Normal, 1 Secret1, 2 Secret2, 3
    // PVP12, 4 Guild, 5 Tower, 6 PVP3. A new shop has to be added behind them, or the existing
    // counts change their meaning.
    virtual int getTodayShopDataRefreshCount_Normal() const { return shops.refreshCounts[0]; }
    virtual void setTodayShopDataRefreshCount_Normal(int count) { shops.refreshCounts[0] = count; }
    virtual int getTodayShopDataRefreshCount_Secret1() const { return shops.refreshCounts[1]; }
    virtual void setTodayShopDataRefreshCount_Secret1(int count) { shops.refreshCounts[1] = count; }
    virtual int getTodayShopDataRefreshCount_Secret2() const { return shops.refreshCounts[2]; }
    virtual void setTodayShopDataRefreshCount_Secret2(int count) { shops.refreshCounts[2] = count; }
    virtual int getTodayShopDataRefreshCount_PVP12() const { return shops.refreshCounts[3]; }
    virtual void setTodayShopDataRefreshCount_PVP12(int count) { shops.refreshCounts[3] = count; }
    virtual int getTodayShopDataRefreshCount_Guild() const { return shops.refreshCounts[4]; }
    virtual void setTodayShopDataRefreshCount_Guild(int count) { shops.refreshCounts[4] = count; }
    virtual int getTodayShopDataRefreshCount_Tower() const { return shops.refreshCounts[5]; }
    virtual void setTodayShopDataRefreshCount_Tower(int count) { shops.refreshCounts[5] = count; }
    virtual int getTodayShopDataRefreshCount_PVP3() const { return shops.refreshCounts[6]; }
    virtual void setTodayShopDataRefreshCount_PVP3(int count) { shops.refreshCounts[6] = count; }
    virtual bool getIsPVP2ChampionTrophy_Has() const { return pvp.leagues[1].hasChampionTrophy; }
    virtual void setIsPVP2ChampionTrophy_Has(bool has) { pvp.leagues[1].hasChampionTrophy = has; }

    // The constructor calls this too. It unbinds the data set but leaves the hub's three manager
    // pointers as they are, so the hub has to set them again whenever it replaces those managers.
    void init();
    // A positive version looks the set up and gives a share to the managers that need it. Zero or
    // less only drops the player's own share, and the table getters then return null. Managers
    // keep what they had until the next positive version.
    void SetDataVersion(std::int64_t version);
    // The number last passed in, stored before the set is looked up, and kept even when it is zero
    // or negative. To learn whether tables can be read, test a table getter for null.
    std::int64_t GetDataVersion() const { return dataVersion_; }

    // Use this one for comparisons with stored end times. The shifted time of the next function is
    // meant for breaking down into hours and days and would be off by the zone difference.
    static std::time_t getCurrentTimeT(); // the server's now
    static std::time_t getCurrentTimeT4ServerTM(); // broken down as local time, it shows the server's wall clock
    // Adds the zone difference valid at the given moment: a server wall clock of 10000 with a
    // difference of 3600 becomes 13600.
    static std::time_t getTimeT4DevTM(std::time_t serverWallClock);
    static std::time_t getTimeT4ServerTM(std::time_t time);

    // What the hub owns and makes anew with every init; null until it is set.
    void setGuildMgr(CGuildMgr* mgr) { guildMgr_ = mgr; }
    // The player stores the bare address and never deletes it. The hub must keep the manager alive
    // while it is set here, and rules that need it have to cope with null before that.
    void setEventMgr(CEventMgr* mgr) { eventMgr_ = mgr; }
    void setGachaInfoMgr(CGachaInfoMgr* mgr) { gachaInfoMgr_ = mgr; }
    // The map that opens the store, from the tutorial's data (0: none). Asked once.
    void setStoreMapLookup(std::function<int()> lookup) { storeMapLookup_ = std::move(lookup); }
    // Constness follows the player here: a const Player yields a const guild manager, so a check
    // can't change the guild by accident.
    CGuildMgr* GetGuildMgr() { return guildMgr_; }
    const CGuildMgr* GetGuildMgr() const { return guildMgr_; }
    // Unlike the guild manager, this one and the gacha manager come out changeable even from a
    // const Player. A check that calls them has to keep from changing them by itself.
    CEventMgr* getEventMgr() const { return eventMgr_; }
    CGachaInfoMgr* GetGachaInfoMgr() const { return gachaInfoMgr_; }

    // The managers are members and init resets them in place, so a reference stays good for the
    // life of the player. The records inside don't: item stacks move when others come and go.
    ItemMgr& items() { return items_; }
    const ItemMgr& items() const { return items_; }
    CharacterMgr& characters() { return characters_; }
    const CharacterMgr& characters() const { return characters_; }
    // There is no const version, so a const rule gets at the mail only through the member itself.
    CMailBoxMgr& mailBox() { return mailBox_; }
    CDailyQuestMgr& dailyQuests() { return dailyQuests_; }
    const CDailyQuestMgr& dailyQuests() const { return dailyQuests_; }
    CMissionMgr& missions() { return missions_; }
    const CMissionMgr& missions() const { return missions_; }
    CMapMgr& mapProgress() { return mapProgress_; }
    const CMapMgr& mapProgress() const { return mapProgress_; }
    CHistoricalArchiveMgr& historicalArchive() { return historicalArchive_; }
    const CHistoricalArchiveMgr& historicalArchive() const { return historicalArchive_; }
    CRestaurantFoodMgr& restaurantFood() { return restaurantFood_; }
    const CRestaurantFoodMgr& restaurantFood() const { return restaurantFood_; }
    CExchangeMgr& exchange() { return exchange_; }
    const CExchangeMgr& exchange() const { return exchange_; }
    CAppLinkRewardMgr& appLinkRewards() { return appLinkRewards_; }

    // The tables of the bound set; null while unbound.
    const PlayerInfoMgr* GetPlayerInfoMgr() const { return table(&CInfos::players); }
    // Borrowed from the bound set. SetDataVersion may release the last share and the table with
    // it, so fetch the pointer anew where it is needed instead of storing it.
    const CharacterInfoMgr* GetCharacterInfoMgr() const { return table(&CInfos::characters); }
    const ItemInfoMgr* GetItemInfoMgr() const { return table(&CInfos::items); }
    const SkillInfoMgr* GetSkillInfoMgr() const { return table(&CInfos::skills); }
    const WeaponInfoMgr* GetWeaponInfoMgr() const { return table(&CInfos::weapons); }
    const CMapInfoMgr* GetMapInfoMgr() const { return table(&CInfos::maps); }
    const CBattleChapterInfoMgr* GetBattleChapterInfoMgr() const { return table(&CInfos::battleChapters); }
    const CMapClearEventBonusInfoMgr* GetMapClearEventBonusInfoMgr() const
    {
        return table(&CInfos::mapClearEventBonus);
    }
    const CShopInfoMgr* GetShopInfoMgr() const { return table(&CInfos::shops); }
    const CShopSlotInfoMgr* GetShopSlotInfoMgr() const { return table(&CInfos::shopSlots); }
    const CShopRefreshInfoMgr* GetShopRefreshInfoMgr() const { return table(&CInfos::shopRefresh); }
    const CVIPInfoMgr* GetVIPInfoMgr() const { return table(&CInfos::vip); }
    const ChargeInfoMgr* GetChargeInfoMgr() const { return table(&CInfos::charges); }
    const CDailyBonusInfoMgr* GetDailyBonusInfoMgr() const { return table(&CInfos::dailyBonus); }
    const CDailyQuestInfoMgr* GetDailyQuestInfoMgr() const { return table(&CInfos::dailyQuests); }
    const CMissionInfoMgr* GetMissionInfoMgr() const { return table(&CInfos::missions); }
    const CPVPInfoMgr* GetPVPInfoMgr() const { return table(&CInfos::pvp); }
    const CMysteriousForestInfoMgr* GetMysteriousForestInfoMgr() const { return table(&CInfos::forest); }
    const CGuildInfoMgr* GetGuildInfoMgr() const { return table(&CInfos::guild); }
    const CHistoricalArchiveInfoMgr* GetHistoricalArchiveInfoMgr() const { return table(&CInfos::historicalArchive); }
    const CRestaurantFoodInfoMgr* GetRestaurantFoodInfoMgr() const { return table(&CInfos::restaurantFood); }
    const CGuildRaidInfoMgr* GetGuildRaidInfoMgr() const { return table(&CInfos::guildRaid); }
    const CPVPUnderGroundInfoMgr* GetPVPUnderGroundInfoMgr() const { return table(&CInfos::underGround); }
    const CDefineInformation* GetDefineInformation() const { return table(&CInfos::define); }
    const CSoulStoneDivideInfoMgr* GetSoulStoneDivideInfoMgr() const { return table(&CInfos::soulStoneDivide); }
    const PVP3GradeInfoMgr* GetPVP3GradeInfoMgr() const { return table(&CInfos::pvp3Grades); }
    const CGuildWarInfoMgr* GetGuildWarInfoMgr() const { return table(&CInfos::guildWar); }

    // Gives the same record as GetCharacter; both ask the character manager and nothing else.
    ST_Character* Get_Character(int id) { return characters_.GetCharacter(id); }
    ST_Character* GetCharacter(int id) { return characters_.GetCharacter(id); }
    const ST_Character* GetCharacter(int id) const { return characters_.GetCharacter(id); }
    // Null from GetCharacter means that the player doesn't own the hero, and this is the test to
    // make before a hero's record is used.
    bool HasCharacter(int id) const { return GetCharacter(id) != nullptr; }
    std::int64_t GetCharacterExp(int id) const { return characters_.GetExp(id); }
    // Null for a hero the player lacks and for a slot outside 0 to kEquipSlots - 1. Otherwise it
    // points into the hero's own record and is only as lasting as that record.
    const ST_EquipItem* GetCharacterEquipItem(int id, int slot) const;
    // Resets the heroes alone. The player's other state and the hero collection keep theirs; the
    // collection has its own reset in InitHistoricalArchiveMgr.
    void Init_Characters() { characters_.init(); }
    bool Add_Character(const ST_Character& record) { return characters_.addCharacterData(record); }
    int GetItemCount(int id) const { return items_.GetItemCount(id); }
    int GetTeamBattlePower() const { return characters_.GetCharactersBattlePower(); }
    int Get_FacebookInviteAccountCount() const { return profile.facebookInviteAccountCount; }
    void InitHistoricalArchiveMgr() { historicalArchive_.Init(); }
    void InitRestaurantFoodMgr() { restaurantFood_.Init(); }
    // Exchanges are counted twice, in a plain count and in a limit count, and each has its own
    // reset. Clearing one leaves the other standing, whereas init clears both.
    void InitExchangeCount() { exchange_.ExchangeCountClear(); }
    void InitExchangeLimitCount() { exchange_.ExchangeLimitCountClear(); }
    int GetExchangeCount(std::int64_t id) const { return exchange_.GetExchangeCount(id); }
    void SetExchangeCount(std::int64_t id, int count) { exchange_.SetExchangeCount(id, count); }
    int GetExchangeLimitCount(std::int64_t id) const { return exchange_.GetExchangeLimitCount(id); }
    void SetExchangeLimitCount(std::int64_t id, int count) { exchange_.SetExchangeLimitCount(id, count); }

    ST_PlayerBasic GetPlayerBasic() const; // all zero while the profile is incomplete
    // Writes the name without asking for length, waiting time or price, and a text that is too
    // long is cut. False means that the name is empty afterwards. A change by the player goes
    // through SetNickNameChange.
    bool SetNickName(const char* text);
    // The price is set in either case: 0 while no change has been made yet, 100 crystals after
    // that. A refusal can therefore still show what the change will cost later.
    bool CanNickNameChange(int& price) const; // false: the last change is too fresh
    // On success cost holds what was taken. A text refused for its length, its quotes or for being
    // the current name leaves cost as it was; later refusals have already reset it.
    bool SetNickNameChange(const char* text, ST_Point& cost);
    // Static, as it looks at nothing but the text: at most 31 bytes and at least 2 characters.
    // With three bytes a character, ten characters make 30 bytes and an eleventh is too much.
    static bool CanNickNameChangeByLength(const char* text);
    void SetPlayerProfileIntroduce(const char* text);

    // PlayerReset.cpp: the server's day, week and month notices, attendance

    bool SCHEDULE_EACH_05_AM_A_DAY();
    bool SCHEDULE_EACH_MONDAY_05_AM_A_WEEK();
    bool SCHEDULE_EACH_1DAY_05_AM_A_MONTH();
    void UpdateDailyBonus();
    bool CanReceiveDailyBonus(int type, int value, int param, int crystals) const;
    bool ReceiveDailyBonus(int day, int type, int value, int param, ST_Point& received, int todayFlag, int crystals);

    // PlayerDataSet.cpp: the server's test tool

    bool DataSet_Player(int playerLevel, int stamina, int gameMoney, int crystals);
    // The array type fixes the number of skill levels at kSkillSlots, one a slot, so a list of
    // another length is caught when compiling.
    bool DataSet_Character(int id, int level, int star, int rank, const std::array<std::int16_t, kSkillSlots>& skills,
        bool equip, int weaponLevel, bool& isEquipChanged);
    bool DataSet_Item(int id, int count);
    bool DataSet_MapClearAll(std::vector<int>& mapIds);

    // PlayerPoints.cpp: points, player level, VIP

    // Amounts are positive for the checks and signed for ChangePoint. "partial" cuts a gain to what fits.
    // An amount of 0 is refused by all of them: rules pay and grant through the helpers below.
    std::int64_t GetPointValue(std::int64_t type, int param = 0) const;
    bool HasPoint(int type, std::int64_t amount, int param = 0) const;
    // With room for 30, a gain of 100 is refused when partial is false, and is cut to a receivable
    // of 30 when it is true.
    bool CanReceivePoint(int type, std::int64_t amount, int param, int& receivable, bool partial) const;
    // The sign decides the direction: a price of 100 is passed as -100. Read applied for the real
    // change, because a partial gain can be smaller than what was asked. Zero is refused, so a
    // free rule has to branch around this or use pay and grant.
    bool ChangePoint(int type, std::int64_t amount, int param, ST_Point& applied, bool partial);

    // A rule's price or reward may be 0: nothing to do, and a success.
    bool canPay(int type, std::int64_t amount, int param = 0) const;
    // The place for a rule's price, because a free offer passes here, while ChangePoint would
    // refuse its amount of 0 and make the whole rule fail.
    bool pay(int type, std::int64_t amount, int param = 0);
    bool canGrant(int type, std::int64_t amount, int param = 0) const; // fits whole
    bool grant(int type, std::int64_t amount, int param = 0); // whole or not at all
    // Pass applied when the player is to see what was really gained, since the cap may have cut
    // it. Callers who don't care leave it null.
    bool grantUpToCap(int type, std::int64_t amount, int param = 0, int* applied = nullptr);
    // A plan has one entry for each item id, so two needs of the same item are tested as their
    // sum. With 5 units owned, needs of 3 and 4 would each pass alone, but the merged 7 is
    // refused.
    bool canPay(const ItemPlan& items) const;
    bool pay(const ItemPlan& items); // all or nothing

    // The stored amount as it stands, with no regard to the time gone by since it was written.
    // GetCurrentStamina is the one to ask for the amount of this moment.
    int GetStamina() const { return purse.stamina.stored; }
    struct StaminaTimes {
        // Test for 0 before dividing by it: without a table there is no pace to reckon with.
        int period = 0; // seconds from one point to the next; 0: no table tells
        std::time_t untilNext = 0;
        std::time_t untilFull = 0; // 0: it is full
    };
    StaminaTimes staminaTimes() const;
    int GetCurrentStamina() const;
    // The getters for the current amount are const and leave the store alone; this one may write
    // to it. Call it when the stored amount itself has to be up to date.
    bool UpdateStamina();
    int ChangeStamina(std::int64_t amount);
    int GetSkillPoint() const { return purse.skillPoint.stored; }
    int GetMaxSkillPoint() const;
    int GetCurrentSkillPoint() const;
    // The second form also reports a time through its parameter. Both are const, so a display can
    // call them as often as it likes without moving the clock.
    int GetCurrentSkillPoint(std::time_t& time) const;
    bool UpdateSkillPoint();
    int ChangeSkillPoint(std::int64_t amount);
    int GetMysteriousForestStamina() const { return purse.forestStamina.stored; }
    int GetCurrentMysteriousForestStamina() const;
    bool UpdateMysteriousForestStamina();
    int ChangeMysteriousForestStamina(std::int64_t amount);
    int GetCurrentPVP1Stamina() const;
    int GetCurrentPVP1Stamina(std::time_t& time) const;
    bool UpdatePVP1Stamina();
    int ChangePVP1Stamina(std::int64_t amount);
    int GetCurrentPVP2Stamina() const;
    int GetCurrentPVP2Stamina(std::time_t& time) const;
    bool UpdatePVP2Stamina();
    int ChangePVP2Stamina(std::int64_t amount);
    // Returns the stored amount directly. This stamina has no update function and no form with a
    // time, unlike those of the first two leagues.
    int GetCurrentPVP3Stamina() const { return purse.pvp3Stamina; }
    int ChangePVP3Stamina(std::int64_t amount);

    // Works out a change without making it: const, with the difference and the start of the clock
    // handed back. The version for PVP3 has no start to report.
    bool PredictChangePVP1Stamina(int change, int& delta, std::time_t& start) const;
    bool PredictChangePVP2Stamina(int change, int& delta, std::time_t& start) const;
    bool PredictChangePVP3Stamina(int change, int& delta) const;
    bool PredictChangePVP12Stamina(int league, int change, int& delta) const;

    int GetLevelByExp(std::int64_t exp) const;
    std::int64_t ChangePVEExp(std::int64_t amount);
    bool AddPlayerExp(int amount, int& added);
    // Asks about the player's own level. A hero's limit is a different question, answered by
    // Get_Character_MaxLevel.
    bool isAtTopLevel() const;
    // Several replies add experience outside a map: the battle record then holds nothing but that.
    void recordExpGain(int exp);

    int GetVIPLevel() const; // with the trial
    int GetVIPLevel(int chargedCrystals) const;
    void SetVIPExperienceData(std::time_t end, int level);
    // Experience in these names means the trial of a VIP level, not experience points: the value
    // is vipTrialEnd.
    std::time_t GetVIPExperienceEndDateTimeT() const { return purse.vipTrialEnd; }
    // The level as stored, not compared with the end of the trial. GetVIPLevel() is the one to ask
    // for the level that counts.
    int GetVIPExperienceLevel() const { return purse.vipTrialLevel; }
    bool UpdateVIP(int oldLevel, int newLevel, bool& isRaised);

    // PlayerCharacter.cpp: hero growth

    bool ZYRPlayer_GET_PARAM_CHARACTER_EQUIP_ITEM(int id, int slot, int& itemId) const;
    // The two arrays are parallel, one entry a slot, with the states taking the values of
    // E_EQUIP_STATE. They are passed by reference with their size, so a shorter array doesn't
    // compile.
    bool Get_character_equiped(int id, int (&items)[kEquipSlots], int (&states)[kEquipSlots]) const;
    bool ZYRPlayer_PACKET_RES_CHARACTER_EQUIP_ITEM(int id, int slot);
    // reward and skillSlot are what Character_Reinforcement wants back. Keep both from the check
    // to the apply rather than working them out a second time.
    bool Can_Character_Reinforcement(int id, ST_Point& reward, int& skillSlot) const;
    bool Character_Reinforcement(int id, int skillSlot, const ST_Point& reward);
    // 2 rank too high, 3 the star's limit, 4 a part is missing, 5 too few experience items, 6 player level too low,
    // 7 too little money
    int Get_Character_Quick_Reinforcement_Info(int id, QuickReinforcement& out) const;
    // Takes no plan: what the info function returned was for display, and the need is worked out
    // anew from the hero as it is now.
    bool Character_Quick_Reinforcement(int id);
    bool ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(int id, int& soulStone, int& owned, EvolutionParam& out) const;
    bool ZYRPlayer_PACKET_RES_CHARACTER_EVOLUTION(int id);
    // Raises several skills in one call, with steps holding one number for each slot.
    // update_character_skilllevel does the same for a single slot.
    bool CharacterSkillLevelIncrease(int id, const std::array<std::int16_t, kSkillSlots>& steps);
    bool update_character_skilllevel(int id, int slot, int steps);
    int Get_Item_Use_Exp(int id, int item, int count) const;
    // The return value and isGrantFailed are two answers. Look at the flag too when the call says
    // no, since a failed grant is not the same as a refused request.
    bool update_Item_Use_Exp(int id, int item, int count, bool& isGrantFailed);
    int Get_Character_MaxLevel(int id) const;
    int Get_PredictChangedLevel(int id, int& exp) const;
    int Get_character_skillUniqueNumber(int id, int slot) const;
    float Get_skillScriptValue(int skill, int level, int index) const;

    // PlayerItem.cpp: composition, selling, equipment reinforcement, soul stones

    bool update_Item_Composite(int id);
    // Hand in an empty plan and a money of 0. The planning in ItemMgr adds to what it is given and
    // may leave both half filled when it refuses, so drop them after a no.
    bool Can_Item_Composite_Quick(int id, ItemPlan& parts, std::int64_t& money) const;
    bool update_Item_Composite_Quick(int id);
    bool update_Item_Sell(int id, int count);
    bool CanUseItemRandomBox(int count, int id) const;

    int Get_Item_ReinforcementExp(int id, int count) const;
    int Get_Item_ReinforcementUseGameMoney(int id, int exp) const;
    // Fills gauge, gaugeMax, overflow and star; false at the top star.
    bool Get_Item_ReinforcementGageExp(int id, int exp, EquipReinforcement& out) const;
    bool Get_Character_EquipItem_Reinforcement_Info(int id, int slot, EquipReinforcement& out) const;
    // Reports in the same struct as the info function, but money has changed its sign: a price of
    // 500 there reads -500 here.
    bool Character_EquipItem_Reinforcement(int id, int slot, EquipReinforcement& out);
    // For a player who is short of materials: missingExp is the gap and crystals the price of
    // closing it.
    bool Get_Character_EquipItem_Reinforcement_Info_VIP(int id, int slot, int& missingExp, int& crystals) const;
    bool Character_EquipItem_Reinforcement_VIP(int id, int slot, int& missingExp, int& crystals);

    // Fills money and crystals; false when something else is among the stones.
    bool priceOfDivision(int divideType, std::span<const ST_Item> soulStones, SoulStoneDivision& out) const;
    // With 2 as an answer, a bare if would treat a player without enough money as allowed. Compare
    // with 1.
    int CanDivideSoulStone(int divideType, SoulStoneDivision& out) const; // 2 too little money or crystals
    // Takes the price and the results from the division, so it has to be one that
    // CanDivideSoulStone filled for the stones now selected.
    bool DivideSoulStone(const SoulStoneDivision& division);
    bool DivideSoulStoneRemoveItem();
    // Removes the stacks named by the caller, while the form without a parameter has to find them
    // in the player's own state.
    bool DivideSoulStoneRemoveItem(std::span<const ST_Item> stacks);
    int CanChangeSoulStone(int soulStone, int count) const; // 2 too few universal stones, 3 no room
    // Answers with a bool although its check answers with a code. To tell the player why it
    // failed, ask CanChangeSoulStone first.
    bool ChangeSoulStone(int soulStone, int count);

    // PlayerWeapon.cpp

    int CanWeaponUpgrade(int id, std::span<const ST_Item> materials, int& money, bool& isSuccess) const; // 2 money
    // money and isSuccess come from the check: the outcome is settled before this call, and a new
    // check for the same upgrade need not give the same one. Pass both on unchanged.
    bool WeaponUpgrade(int id, std::span<const ST_Item> materials, int money, bool isSuccess);
    // 2 not a level that may be filled, 3 too few crystals
    int CanWeaponOptionUpgrade(int id, int optionLevel, int& crystals, int& statType, int& value) const;
    // Mind the order: crystals comes before optionLevel here and after it in the check. Both are
    // int, so a swap compiles and would charge the level as a price.
    bool WeaponOptionUpgrade(int id, int crystals, int optionLevel, int statType, int value);
    int CanWeaponOptionDelete(int id, int optionLevel, int& crystals) const; // 2 too few crystals, 3 not the last one
    // Again crystals stands before optionLevel, the reverse of CanWeaponOptionDelete. The old stat
    // and its value are handed back because they are gone from the weapon afterwards.
    bool WeaponOptionDelete(int id, int crystals, int optionLevel, int& oldStatType, int& oldValue);

    // PlayerCharge.cpp: cash products, tickets, charges

    bool Can_CashItem_Purchase(const ST_CashItemInfo& product, CashItemCheck& out) const;
    // Overloaded with the package purchase below; the type of the first argument picks the rule.
    // Here the caller gets two flags, there a PackageReward.
    bool CashItem_Purchase(const ST_CashItemInfo& product, bool& isFirstPurchase, bool& isVipRaised);
    bool CashItem_Purchase(const ST_CashItemPackageInfo& package, PackageReward& out);
    int GetPurchasedCashItemPackageCount(int packageId) const;
    // The end itself no longer counts: with an end of 1000 the booster works at 999 and is over at
    // 1000.
    bool isExpBoosterActive() const { return getCurrentTimeT() < purchases.expBooster.end; }
    // Doubles while the booster runs, so 150 becomes 300. Apply it once to each gain; a second
    // pass would double it again.
    int boostedExp(int exp) const { return isExpBoosterActive() ? exp * 2 : exp; }

    bool CanPurcahseDailyCrystalTicketCashItem() const;
    bool CanPurcahseDailyStaminaTicketCashItem() const;
    bool CanPurcahseDailyGoldTicketCashItem() const;
    bool CanPurcahseEXPBoosterCashItem() const;
    bool CanPurcahseDailyPremiumCrystalTicketCashItem() const;
    bool CanPurcahseDailyStandardCrystalTicketCashItem() const;
    // Seconds until the ticket may be bought again; negative once it may.
    std::time_t CanPurcahseDailyCrystalTicketCashItemRestTime() const;
    // Like its neighbours, it counts down to a negative number. A result of 0 is not yet a yes, so
    // test for less than 0.
    std::time_t CanPurcahseDailyStaminaTicketCashItemRestTime() const;
    std::time_t CanPurcahseDailyGoldTicketCashItemRestTime() const;
    std::time_t CanPurcahseDailyPremiumCrystalTicketCashItemRestTime() const;
    std::time_t CanPurcahseDailyStandardCrystalTicketCashItemRestTime() const;

    bool Get_GameMoney_ChargeInfo(int& batch, int& crystals, int& gameMoney) const;
    bool GetMaxChargeGameMoney(int count, std::int64_t& gameMoney) const;
    bool GameMoney_Charge_Client(std::span<const std::int32_t> results, int& crystalChange, int& gameMoney);
    bool GameMoney_Charge_Common(int count, int& crystalChange, int& gameMoney);
    // A reference to the living lists: it shows later steps as well and is empty after
    // clearGameMoneyHistory. Copy the lists to keep them.
    const GameMoneyHistory& gameMoneyHistory() const { return gameMoneyHistory_; }
    void clearGameMoneyHistory() { gameMoneyHistory_ = {}; }
    bool Stamina_Charge(int& crystals, int& stamina);
    static constexpr int kSkillPointsPerCharge = 10;
    bool ChargeSkillPoint();

    // PlayerMap.cpp: clears, drops, extra entries, chapter rewards

    int Map_Clear(int mapId, std::int64_t battleKey, bool isWin, int stars, GuildGain& guildGain);
    // Expects a request whose repeat is the number of passes. With its default of 0 the request
    // describes a battle instead.
    int Map_Clear_By_PassTicket(const MapEnterRequest& sweep, GuildGain& guildGain); // 10: not allowed
    int Map_Clear_Reward_Receive(bool isWin, int stars, int repeat, GuildGain& guildGain);
    void InitMapClearData();
    bool AddEnemyDropItem(int slot, const ST_EnemyDropItem& drop);
    // Holds one drop only: a second call replaces the first, where AddEnemyDropItem sorts its
    // drops by slot.
    void AddGuildRaidDropItem(const ST_EnemyDropItem& drop) { battle.guildRaidDrop = drop; }
    bool AddDropItem(const ST_Item& stack);
    bool AddGuildDropItem(const ST_Item& stack);

    bool CanHeroMapTodayClearCountInit(int mapId, int& crystals) const;
    bool HeroMapTodayClearCountInit(int mapId, int& crystals);
    bool CanSpecialMapTodayClearCountAddition(int mapType, int& crystals) const;
    // Starts from a kind of map, not from a map, and so hands back the id of the one concerned in
    // mapId. The two rules beside it are given the id.
    bool SpecialMapTodayClearCountAddition(int mapType, int& crystals, int& mapId);
    bool CanGuildRaidMapTodayClearCountAddition(int mapId, int& crystals) const;
    bool GuildRaidMapTodayClearCountAddition(int mapId, int& crystals);
    bool CanChapterClearReward(int chapter, int difficulty, ST_Point& reward) const;
    // reward is what CanChapterClearReward reported for the same chapter and difficulty. Pass it
    // on as it came.
    bool ChapterClearReward(int chapter, int difficulty, const ST_Point& reward);

    int GetMapClear_TodayCount(int mapId) const;
    int GetHeroMapCanEnterCount(int mapId) const;
    int GetVIPHeroMapTodayInitCount(int mapId) const;
    int GetGuildRaidMapTodayInitCount(int mapId) const;
    int GetSpecialMapDifficult(int mapType, int playerLevel) const;
    int Get_ChapterID_byMapUniqueNumber(int mapId) const;
    // Tells two reasons for a closed difficulty apart, so compare with StoryGate::Open instead of
    // treating every other value alike in messages.
    StoryGate storyGate(int chapter, int difficulty) const; // whether that difficulty can be played
    bool isMapReachable(int mapId) const; // on the world map
    std::string Get_MapFileName_byMapUniqueNumber(int mapId) const;

    // PlayerMapEnter.cpp: entering maps and raid spots

    // 2 stamina, 3 pass tickets, 7 mercenary used already, 8 refused by the guild, 11 the event has no parameter,
    // 12 closed now
    int Can_Map_Enter(const MapEnterRequest& request, int& mercenaryFee) const;
    // As the check, or: 4 no room for tickets, 5 ticket crystals, 6 no reward list, 9, 10 and 14 an event without
    // parameter, 13 guild experience
    int Map_Enter(const MapEnterRequest& request, std::int64_t battleKey, int& mercenaryFee, GuildGain& guildGain);
    // Builds the drops from the same request the map is entered with, so heroes, ticket kind and
    // repeats agree with what was paid for.
    bool Make_EnemyDropItemList(const MapEnterRequest& request, int gameMoneyMultiplier);

    int Can_Guild_Raid_Map_EnterWait(int spot) const;
    int Can_Guild_Raid_Map_Enter(
        int spot, const HeroIds& heroes, std::int64_t mercenaryOwner, int mercenaryCharacter, int& mercenaryFee) const;
    // phase is needed here but is no part of the check, and todayCount hands back the number of
    // entries for the display.
    int Guild_Raid_Map_Enter(int phase, int spot, std::int64_t battleKey, const HeroIds& heroes,
        std::int64_t mercenaryOwner, int mercenaryCharacter, int& mercenaryFee, int& todayCount);
    bool Make_GuildRaidDropItemList(int phase, int spot, int dropMultiplier, int lifeLines);
    // Comparing the key keeps a late reply from ending a battle that has since been replaced by
    // another one. That case has its own code, 2.
    int Can_Guild_Raid_Map_End(int mapId, std::int64_t battleKey) const; // 2: another battle's key
    int Can_Guild_Raid_Map_End_Reward_Receive(int mapId, std::int64_t battleKey) const;
    // Money and items of a raid are received by separate calls, each with its own code. Success of
    // one says nothing about the other.
    int Guild_Raid_Map_End_Reward_GameMoney_Receive(int mapId, std::int64_t battleKey);
    int Guild_Raid_Map_End_Reward_Item_Receive(int mapId, std::int64_t battleKey);

    // PlayerPvp.cpp: the leagues and the underground tower

    static constexpr int GetChargePVP1Stamina() { return 6; }
    static constexpr int GetChargePVP2Stamina() { return 6; }
    bool CanPVPStaminaCharge(int league, int& crystals) const;
    // league selects the rule by number, and crystals reports the price. PVP1StaminaCharge offers
    // the same without a league to pass.
    bool PVPStaminaCharge(int league, int& crystals);
    bool CanPVP1StaminaCharge(int& crystals) const;
    bool PVP1StaminaCharge(int& crystals);
    bool Can_PVP1_DeckSetting(const HeroIds& ids) const;
    bool Can_PVP2_DeckSetting(const HeroIds& ids) const;
    bool Can_PVP3_DeckSetting(const HeroIds& ids) const;
    bool PVP1_Prepare(int rank, const HeroIds& ids);
    bool PVP2_Prepare(int rank, const HeroIds& ids);
    bool PVP3_Prepare(const HeroIds& ids);
    // countsQuest is an extra answer beside yes or no: whether the battle counts for a quest. The
    // start functions don't take it, so they can't be handed a wrong one.
    bool Can_PVP1_Start(
        std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank, bool& countsQuest) const;
    bool Can_PVP2_Start(
        std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank, bool& countsQuest) const;
    bool Can_PVP3_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, bool& countsQuest) const;
    bool PVP1_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank);
    bool PVP2_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent, int opponentRank);
    bool PVP3_Start(std::int64_t battleKey, const HeroIds& ids, std::int64_t opponent);
    bool PVP1_End(bool isWin, int newRank, ST_Point& reward, ST_Point& reward2);
    bool PVP2_End(bool isWin, int newRank, ST_Point& reward, ST_Point& reward2);
    // points and battlePointChange go on to PVP3_End, which no longer asks for isWin: the result
    // of the battle is already contained in them.
    bool CanPVP3_End(std::int64_t opponent, bool isWin, int& points, int& battlePointChange) const;
    bool PVP3_End(std::int64_t opponent, int points, int battlePointChange);
    int GetChangeBattlePoint(bool isWin, int opponentPoint) const; // the opponent's point / 100
    bool CanReceivePVPUnderGroundResult(int stage, int& playerExp, int& characterExp) const;
    // Returns copies, so changes to them don't reach the tower. Skip entries with an id of 0,
    // since the array has its full size even for a smaller team.
    std::array<ST_Character, kDeckSize> PVPUnderGroundTeam(int stage) const; // who guards it; an id of 0: nobody
    bool PVPUnderGroundGetReward(int stage, ST_Point& reward) const;
    // Wants the reward from PVPUnderGroundGetReward and both experience amounts from
    // CanReceivePVPUnderGroundResult, for the same stage.
    bool PVPUnderGroundResult(int stage, const ST_Point& reward, int playerExp, int characterExp, const HeroIds& ids);

    // PlayerShop.cpp

    ST_ShopData* GetShopData(int shopType); // null above 6
    // Null has to be tested here as well. The pointer leads into the player's own shop data, which
    // InitShopDatas and new records overwrite.
    const ST_ShopData* GetShopData(int shopType) const;
    int GetShopDiscount(int shopType, int slot) const; // percent
    bool CanPurcahseShopItem(int shopType, int slot, int item, ST_Point& price) const;
    bool PurcahseShopItem(int shopType, int slot, int item, ST_Point& price, ST_Point& goods);
    bool CanRefreshShopData(int shopType, ST_Point& price) const;
    // Reports a price and so is the refresh the player pays for. Client_SetShopData has none and
    // just takes over a record.
    bool Client_RefreshShopData(const ST_ShopData& record, ST_Point& price);
    bool Client_SetShopData(const ST_ShopData& record);
    // Empties the offers only. The refresh counts of the day lie in another field and stay.
    void InitShopDatas() { shops.data = {}; }
    bool CanSecretShopOpen(int shopType, int& crystals) const;
    bool SecretShopOpen(int shopType, int& crystals);
    bool GetShopCloseDateTimeT(
        int shopType, std::time_t oldClose, bool isVipOpen, bool isRefresh, std::time_t& close) const;
    bool MakeShopData(int shopType, bool isVipOpen, bool isRefresh, ST_Point& price, std::time_t& close);

    // PlayerGacha.cpp

    bool CanRunGacha(int type, bool isTenDraws, ST_Point& price) const;
    bool GachaTutorialCleared(int type, int character, int step, int value);

    // PlayerContents.cpp: what opens when

    bool Check_ContentsOpen_ByContentsType(int contentsType, int id = 0, ST_CONTENTS_INFO* out = nullptr) const;
    bool Get_ContentsOpenInfo_ByOpenType(int gateKind, int mapId, ST_CONTENTS_INFO& out) const;

    // PlayerTrialsTower.cpp

    bool Can_TrialsTower_Init() const;
    void InitTrialsTowerInfo(bool isReinit);
    bool IsTrialsTowerStepCleared(int floor) const;
    bool Can_TrialsTower_Attack(int difficulty, int floor, std::int64_t mercenaryOwner, int mercenaryCharacter) const;
    bool Can_TrialsTower_RewardReceive(int floor) const;
    // The first three amounts are what the reward is worth, the last three what the player really
    // got. Show the latter, since a cap can lie between them.
    bool TrialsTower_RewardReceive_Common(
        int gameMoney, const ST_Point& reward, int medals, int& receivedMoney, ST_Point& received, int& receivedMedals);
    // The repeated reward has a price, cost, that the first one lacks, and reports no received
    // medals.
    bool TrialsTower_RewardRepeatReceive_Common(int gameMoney, const ST_Point& reward, int& receivedMoney,
        ST_Point& received, const ST_Point& cost, int medals);
    void SetTrialsTower_MyUsedCharacterStatus(int id, const ST_CharacterBattleStatus& status);
    int GetTrialsTower_MyUsedCharacterDeadCount() const;
    void SetTrialsTower_MercenaryCharacterWithPlayerDataAndBattleStatus(
        const ST_MercenaryCharacterWithPlayerDataAndBattleStatus& record);
    void SetTrialsTower_MercenaryCharacterBattleStatus(const ST_CharacterBattleStatus& status);
    bool SetTrialsTower_EnemyPlayerInfo(int floor, const ST_TrialsTower_EnemyPlayerInfo& record);
    bool SetTrialsTower_EnemyCharacterStatus(int floor, int id, const ST_CharacterBattleStatus& status);
    void setTrialsTowerInitInfo(int floor, int kind, int value);
    // Test for -1 before using the result as a value.
    int getTrialsTowerInitInfo(int floor) const; // -1 outside the tower
    void SetTrialsTowerFixedInitCount(int difficulty, int count);
    int GetTrialsTowerFixedInitCount(int difficulty) const; // -1 but for difficulties 2 and 3

    // PlayerQuest.cpp: quests, missions, mail gifts, hero collection, connect requests

    bool DailyQuest_RewardReceive(int type, int& rewardedVipLevel, ST_Point& reward0, ST_Point& reward1);
    bool DailyQuest_UpdateStatus_MapClear(int mapId, int count); // false only for an unknown map or kind
    // Const in spite of its name: it only looks up the rewards and hands nothing out.
    // Mission_RewardReceive does the granting.
    bool Get_Mission_RewardReceive(int type, int index, int counter, ST_Point& reward0, ST_Point& reward1) const;
    bool Mission_RewardReceive(int type, ST_Point& reward0, ST_Point& reward1);
    void Mission_UpdateStatus_HeroMap_RetryClear(int mapId, int count);
    bool HasHeroMapMissionPassed(int mapId) const; // then "Once More" may ask for it
    // current is optional and reports how far the player has come, so one call can serve both the
    // test and a progress display. Leave it out when only yes or no matters.
    bool Get_checkGetCharacterMission(int count, int* current = nullptr) const;
    bool Get_CheckReinforcementCharacterMission(int rank, int count, int* current = nullptr) const;
    bool Get_CheckEvolutionCharacterMission(int star, int count, int* current = nullptr) const;
    bool Get_CheckPlayerLevelUpMission(int playerLevel, int* current = nullptr) const;
    bool Get_CheckClearMapMission(int mapId) const;
    bool CanReceiveLevelUpMissionReward(ST_Point& reward) const;
    bool ReceiveLevelUpMissionReward(ST_Point& received);
    // Compare with 1: an expired gift gives 2, which a bare if would take for success. Read only
    // the first count entries of received.
    int MailBox_GiftReceive(std::int64_t id, std::array<ST_Point, 5>& received, int& count, int& kind); // 2 expired
    void HistoricalArchive_SetInitLevel();
    // Const as well: it fills in rewards and can't grant them, whatever the name suggests.
    bool HistoricalArchive_RewardReceive(int type, int level, std::array<ST_Point, 3>& rewards) const;
    bool CanReceiveTodayConnectRequestReward(int count, int& granted) const;
    bool ReceiveTodayConnectRequestReward(int count);

    // PlayerGuild.cpp: the player's side of guild membership

    bool isGuildMember() const { return guild.uniqueNumber > 0; }
    bool Can_Guild_Create(const char* name, int joinOption, int joinLevel, const EmblemIds& emblems) const;
    // The same arguments as the check plus guildId, which isn't known until the guild exists.
    bool Guild_Create(std::int64_t guildId, const char* name, int joinOption, int joinLevel, const EmblemIds& emblems);
    bool Can_Guild_Join(std::int64_t guildId, int joinLevel) const;
    bool Guild_Join(std::int64_t guildId, int position);
    // Membership is the only condition; the position in the guild is not looked at.
    bool Can_Guild_Withdrawal() const { return isGuildMember(); }
    bool Guild_Withdrawal();
    // Returns nothing because there is nothing to refuse: the decision was made elsewhere and the
    // player's side follows it.
    void Guild_KickOut();
    bool Can_Guild_MercenaryUse(std::int64_t owner, int characterId, int useKind, int& fee) const;
    // fee and useKind have changed places compared with the check. Both are int, so a swap
    // compiles unnoticed.
    bool Guild_MercenaryUse(std::int64_t owner, int characterId, int fee, int useKind);
    bool Can_Guild_Mercenary_Reward_Receive(int amount, int& receivable) const;
    bool Guild_Mercenary_Reward_Receive(int amount);
    int Get_Guild_Mercenary_Register_Available_Count() const;
    bool Can_Guild_Church_Bless(int blessType) const;
    bool Guild_Church_Bless(int blessType, int stamina);
    // Counts and does no more. No check runs here and nothing is granted; the reward has its own
    // function.
    void Guild_Church_Blessed() { ++guild.blessingsReceived; }
    bool Guild_Church_Blessed_Reward_Receive(int& gameMoney);

    // PlayerForest.cpp: the mysterious forest

    void InitMysteriousForest_GatherStatus();
    bool IsGatherStatus(int slot) const;
    bool CanGahterStart(int slot) const;
    void SetMysteriousForest_GatherStatus(const ST_MysteriousForest_GatherStatus& record);
    // Needs no player, so it also serves for teams of others. Its result is the yieldPerMinute
    // that SetMysteriousForest_GatherDeckAlter expects.
    static float forestYieldPerMinute(int gatherType, int battlePower); // of the whole team
    // The span has a fixed length, so a full deck must be given, empty places included. gathered
    // carries over what the earlier team brought in, for a new yield counts only from startTime.
    bool SetMysteriousForest_GatherDeckAlter(int slot, float yieldPerMinute, std::time_t startTime, float gathered,
        std::span<const ST_Character, kDeckSize> characters);
    bool SetMysteriousForest_GatherEnd(int slot, int type, int amount, int multiplier, int crystalBonus,
        int summonStoneBonus, ST_Point& received, ST_Point& receivedCrystals, ST_Point& receivedStones);
    int GetMysteriousForest_EnemySearch_Fee() const;
    bool CanMysteriousForest_EnemySearch_Start(int& fee) const;
    // Takes the fee reported by CanMysteriousForest_EnemySearch_Start. Fetch it right before, so
    // that the amount shown and the amount paid agree.
    bool SetMysteriousForest_EnemySearch_Start(int fee);
    void SetMysteriousForest_EnemySearch_Init();
    bool SetMysteriousForest_EnemySearch_Result(
        int value, const char* text, const ST_MysteriousForest_GatherStatusWithPlayerData& enemy);
    bool SetMysteriousForest_SearchedDataBasic(int value, const char* text,
        const ST_MysteriousForest_GatherStatusWithPlayerData& enemy,
        std::span<const ST_CharacterBattleStatus, kDeckSize> statuses);
    // The spans are read side by side: status i belongs to hero i. Their lengths aren't fixed by
    // the type, so the caller has to keep them equal.
    bool SetMysteriousForest_SearchedDataOffenseUsedCharacters(bool isUsed, std::span<const ST_Character> characters,
        std::span<const ST_CharacterBattleStatus> statuses); // one status a hero
    // mercenary is a pointer because a robbery can do without a hired hero; null says so. Compare
    // the result with 1, since 2 is a refusal.
    int SetMysteriousForest_AttackStart(const HeroIds& ids,
        const ST_MercenaryCharacterWithPlayerDataAndBattleStatus* mercenary); // 2: no enemy was searched
    // What a robbery has left of both sides; of the hired hero, too, if one took part.
    using Fighter = ST_CharacterBattleStatusWithCharacterUniqueNumber;
    void SetMysteriousForest_AttackResult(
        bool isWin, std::span<const Fighter> own, std::span<const Fighter> enemies, int mercenary);
    bool MysteriousForestDefenseRewardReceive(int amount);
    bool IsMysteriousUseCharacter(int id) const;
    bool CanMysteriousForestStaminaCharge(int& crystals) const;
    bool MysteriousForestStaminaCharge(int& crystals);

    // PlayerRestaurant.cpp

    bool Can_UseItem_ForRestaurantFood(int food, int place, int& item, int& count) const;
    bool Use_Item_ForRestaurantFood(int food, int place);
    bool Can_TodayReceive_FoodStamina_Reward(int stamina) const;
    bool Can_CookingStart_RestaurantFood(int food) const;
    bool CookingStart_RestaurantFood(int food);
    bool Can_Quick_CookingStart_RestaurantFood(int food, ItemPlan& parts, std::int64_t& money) const;
    // Works out its own plan, so the parts and money of the check are for display and needn't be
    // kept.
    bool Quick_CookingStart_RestaurantFood(int food);
    bool Can_RestaurantFood_RewardReceive(int food, int pointType, int& amount) const;
    bool RestaurantFood_RewardReceive(int food, int pointType);
    bool Can_Revival_RestaurnatFood(int food, int& crystals, std::time_t& newStart) const;
    bool Revival_RestaurnatFood(int food);
    bool Can_Init_RestaurantFood(int food) const;
    bool Init_RestaurantFood(int food);
    bool Get_RestaurantFood_UsedItemState(int food, int (&states)[6]) const;
    std::time_t Get_RestaurantFood_CompleteLeftTime(int food) const;

    // PlayerExchange.cpp

    bool GetExchangeCost(std::int64_t id, CExchangeInfoMgr& offers, ST_Point& cost) const;
    // The offers belong to the caller and are passed in with each call. Use the same manager for
    // cost, reward, check and exchange, or the id may mean another offer.
    bool GetExchangeReward(std::int64_t id, CExchangeInfoMgr& offers, std::array<ST_Point, 5>& rewards) const;
    int GetExchangePointCount() const;
    // 2 outside its time, 3 materials or cost missing, 5 limit reached
    int CanExchange(std::int64_t id, CExchangeInfoMgr& offers, ST_Point& cost) const;
    // rewards has to be fetched beforehand with GetExchangeReward for the same id, whereas cost is
    // reported back. Compare the result with 1.
    int Exchange(std::int64_t id, CExchangeInfoMgr& offers, ST_Point& cost, const std::array<ST_Point, 5>& rewards);

private:
    // The getters above name a member of CInfos and the compiler derives the table type from it. A
    // new table needs just one more getter line, and the test for an unbound set stays in one
    // place.
    template <class Table>
    const Table* table(std::shared_ptr<Table> CInfos::*member) const
    {
        return infos_ ? ((*infos_).*member).get() : nullptr;
    }

    // Points: by type
    std::int64_t currentPoint(int type, int param) const;
    bool findRoom(int type, std::int64_t amount, int param, bool& isCapped, std::int64_t& room) const;
    // Empty for a point type that doesn't refill with time. Ask for the rule on each use instead
    // of keeping it, since it depends on the player's present state.
    std::optional<RegenRule> clockRule(int type) const; // as it is for the player now
    int currentClock(int type) const;
    int currentClock(int type, bool needsPeriod, std::time_t& time) const;
    bool updateClock(int type);
    int changeClock(int type, std::int64_t amount);
    // Const, and the common ground of the public predictions: a type in place of a league.
    bool predictClock(int type, int change, int& delta, std::time_t& start) const;
    bool spendPoint(int type, std::int64_t amount, int param, ST_Point& applied);
    bool gainPoint(int type, std::int64_t amount, int param, ST_Point& applied);
    bool grantCharacter(int id, ST_Point& applied, bool partial);

    void rankUpGain(const ST_Character& hero, int equipExp, ST_Point& reward, int& skillSlot) const;
    bool planHeroExp(const ST_Character& hero, int level, ItemPlan& parts, int& exp) const;
    bool canRaiseSkill(const ST_Character* hero, int slot) const;
    // Points into the bound set, so a null test is due and the pointer must not outlive the set.
    const ST_ItemInfo* findItemInfo(int id) const;
    void addEquipExp(int id, int slot, int exp); // counts as one reinforcement
    const ST_SoulStoneDivideInfo* findDivideRule(int divideType, int soulStone) const;
    bool hasRoomFor(const SoulStoneDivision& division) const;
    const ST_VIPInfo* vipInfo(int level) const;
    bool isNewPurchaseGroup(int group) const;
    void addVipPoints(int points, bool& isVipRaised);
    const ST_ChargeGamemoney* gameMoneyStep(int n) const;

    // Maps and leagues: what a battle gives besides its own rewards
    bool growGuild(int exp, GuildGain& gain); // nothing to do without a guild
    // A hero at the cap is passed over and doesn't make the call fail, so one finished hero can't
    // block the others' experience. The hired hero is named by id, with 0 for none.
    bool trainCharacters(const HeroIds& ids, int exp, int mercenary = 0); // heroes at their cap stay as they are

    bool endRankBattle(int league, bool isWin, int newRank, ST_Point& reward, ST_Point& reward2);

    const ST_RestaurantFoodInfo* recipeOf(int food) const;
    bool hasPlaceToCook(int food) const;
    bool isSpoiled(int food) const;
    void setSearchedEnemy(int value, const char* text, const ST_MysteriousForest_GatherStatusWithPlayerData& enemy);

    int storeMap() const;

    ItemMgr items_;
    CharacterMgr characters_;
    CMailBoxMgr mailBox_;
    CDailyQuestMgr dailyQuests_;
    CMissionMgr missions_;
    CMapMgr mapProgress_;
    // Built from characters_, which must therefore stay declared above it: members are constructed
    // in the order of declaration, whatever an initializer list says.
    CHistoricalArchiveMgr historicalArchive_{characters_};
    CRestaurantFoodMgr restaurantFood_;
    CExchangeMgr exchange_;
    CAppLinkRewardMgr appLinkRewards_;

    std::int64_t dataVersion_ = 0;
    // A share, not a copy: managers hold shares of their own, so a set lives on until the last of
    // them lets go. It is const, since several owners read the same tables.
    std::shared_ptr<const CInfos> infos_;
    // The three pointers are borrowed from the hub and not touched by init or the destructor.
    CGuildMgr* guildMgr_ = nullptr;
    CEventMgr* eventMgr_ = nullptr;
    CGachaInfoMgr* gachaInfoMgr_ = nullptr;
    std::function<int()> storeMapLookup_;
    // mutable so that the const storeMap can keep the answer. The optional tells not asked yet
    // apart from 0, which is a real answer and means no map.
    mutable std::optional<int> storeMap_;
    // Lies outside PlayerState, so init leaves it alone; only clearGameMoneyHistory is there to
    // empty it.
    GameMoneyHistory gameMoneyHistory_;
};
