/*
 * Holds the whole state of a guild by value: its record, members, lent heroes, defence decks,
 * emblems and raid managers. Rules often come in pairs: a Can_ method gives the verdict, at times
 * with a price or income through a reference, and the action of the same name makes the change.
 * For notice, reinforcement and emblems the action asks the check again itself. The member list
 * and data_.memberCount are two separate counts, which registering and unregistering a member have
 * to keep in step.
 */
#pragma once

#include "player/CGuildRaidMgr.h"
#include "player/CGuildRaidRewardMgr.h"
#include <array>
#include <map>
#include <set>
#include <span>

// Named only by reference and pointer below, so the full types aren't needed here.
class Player;
struct ST_GuildReinforcementInfo;

// One guild as the client knows it, and the rules of its members. Pooled: reached through CGuildMgr, which locks.
// The Player argument is always the one who acts; checks change nothing.
class CGuildCommon {
public:
    void Init();
    bool Create(const ST_GuildData& data, std::span<const std::int32_t> emblems);

    std::int64_t GetGuildUniqueNumber() const { return data_.uniqueNumber; }
    // Size of the list at hand, which the join limit goes by. data_.memberCount is a separate
    // number and can differ after Guild_Data_Update.
    int GetGuildMemberNum() const { return static_cast<int>(members_.size()); }
    const char* GetGuildName() const { return data_.name; }
    int GetGuildPoint() const { return data_.guildPoint; }
    const ST_GuildData& data() const { return data_; }
    bool GetGuildData(ST_GuildData& out) const;
    bool Guild_Data_Update(const ST_GuildData& data);
    const char* GetGuildMasterNickName() const; // null without a master
    bool GetGuildWar_GuildData_Basic(ST_GuildWar_GuildData_Basic& out) const;

    // Members
    void Init_GuildMember();
    // count says whether data_.memberCount rises too; pass false for a member whom the record
    // already counts. A player already listed is refused and keeps the old entry.
    bool Register_GuildMember(const ST_GuildMember& member, bool count);
    bool Unregister_GuildMember(std::int64_t member); // with deck and mercenaries
    // The pointer stays good while other members come and go, as map nodes don't move, but not
    // once this member is removed.
    const ST_GuildMember* GetGuildMember(std::int64_t member) const;
    const std::map<std::int64_t, ST_GuildMember>& members() const { return members_; }
    bool Guild_PlayerData_Update(const ST_PlayerBasic& player);
    // Also sets the last connection time, on which the absence rules rest.
    bool Guild_Member_Seen(const ST_PlayerBasic& player, std::time_t time);
    bool Guild_ContributionIn7Days_Set(std::int64_t member, int value);

    // Answers with a code: 2 level too low, 3 closed, 4 the guild takes requests instead, 5 full,
    // 0 unknown join option. For an open guild with room and a high enough level the player's own
    // check decides.
    int Can_Guild_Join(const Player& player) const;
    bool Guild_Join(Player& player);
    // Similar codes, but 1 means the request may be sent and 4 that the guild is open and needs
    // none.
    int Can_Guild_Join_Request(const Player& player) const;
    bool Can_Guild_Join_Allow(const Player& player, std::int64_t applicant) const;
    bool Guild_Join_Allow(const Player& player, const ST_PlayerBasic& applicant);

    // 0: not a member, 1: may leave, 2: a master with other members in the guild, who can't leave.
    int Can_Guild_Withdrawal(const Player& player, std::time_t time, int& income) const;
    bool Guild_Withdrawal(Player& player, std::time_t time);
    bool Can_Guild_KickOut(const Player& player, std::int64_t member, std::time_t time, int& income) const;
    bool Guild_KickOut(const Player& player, std::int64_t member, std::time_t time);
    // No acting player and so no rank check, unlike Can_Guild_KickOut.
    bool Can_GuildMember_KickOut(std::int64_t member, std::time_t time, int& income) const;
    bool GuildMember_KickOut(std::int64_t member, std::time_t time);
    // Reports one member at a time, the lowest id first; call again after handling him. position
    // shows whether he is the master and a successor is needed.
    bool Exist_GuildMember_KickOut_NotConnected(std::int64_t& member, int& position) const;

    bool Can_Guild_Position_Change(const Player& player, std::int64_t member, int position) const;
    bool Guild_Position_Change(Player& player, std::int64_t member, int position);
    // For a master who is only absent: he loses the rank but stays in the guild.
    bool Can_GuildMasterChange_NotConnected(std::int64_t& oldMaster, std::int64_t& newMaster) const;
    bool GuildMasterChange_NotConnected(std::int64_t oldMaster, std::int64_t newMaster);
    // For a master who is removed altogether; successor is 0 when nobody else can lead.
    bool Can_GuildMasterChange_KickOut(
        std::int64_t master, std::int64_t& successor, std::time_t time, int& income) const;
    bool GuildMasterChange_KickOut(std::int64_t master, std::int64_t successor, std::time_t time);

    // The guild's own affairs
    bool Can_Guild_Notice_Set(const Player& player) const;
    bool Guild_Notice_Set(const Player& player, const char* notice);
    bool Can_Guild_Join_Option_Setting(const Player& player, int option, int level) const;
    bool Guild_Join_Option_Setting(const Player& player, int option, int level);
    // guildPoint and levels receive what this experience brought, and both are zero on failure.
    bool Guild_Exp_Change(Player& player, int exp, int& guildPoint, int& levels);
    bool Can_Guild_Reinforcement(const Player& player, int type, int& cost) const;
    bool Guild_Reinforcement(const Player& player, int type);
    bool Can_Guild_Church_Bless(const Player& player, std::int64_t member, int blessType, int& stamina) const;
    bool Guild_Church_Bless(Player& player, std::int64_t member, int blessType);

    using EmblemPrices = std::array<ST_Point, kEmblemParts>;
    // prices holds one entry per emblem part, empty where nothing is due. After a refusal it may
    // be filled only partly.
    bool Can_Guild_Emblem_Change(const Player& player, const EmblemIds& emblems, EmblemPrices& prices) const;
    bool Guild_Emblem_Change(Player& player, const EmblemIds& emblems);
    void Init_GuildEmblemUniqueNumberList() { emblems_.clear(); }
    bool Guild_EmblemUniqueNumber_Set(std::span<const std::int32_t> emblems);
    // False for an id of zero or below and for one already owned.
    bool Guild_EmblemUniqueNumber_Add(int emblem);
    const std::set<int>& emblems() const { return emblems_; }

    // Mercenaries: heroes that members lend
    using Mercenaries = std::multimap<std::int64_t, ST_GuildMercenaryData, ST_GuildMercenaryData_Compare>;
    void Init_GuildMercenaryData() { mercenaries_.clear(); }
    const Mercenaries& mercenaries() const { return mercenaries_; }
    // One member can lend several heroes, so the owner alone doesn't name one.
    const ST_GuildMercenaryData* GetGuildMercenaryData(std::int64_t owner, int characterId) const;
    bool Register_GuildMercenaryData(std::int64_t owner, const ST_GuildMercenaryData& data);
    bool Unregister_GuildMercenaryData(std::int64_t owner, int characterId);
    bool Can_Guild_Mercenary_Register(const Player& player, int characterId) const;
    bool Guild_Mercenary_Register(Player& player, int characterId, std::time_t time);
    bool Can_Guild_MercenaryUse(
        const Player& player, std::int64_t owner, int characterId, int useKind, int& cost) const;
    bool Guild_MercenaryUse(Player& player, std::int64_t owner, int characterId, int useKind);
    bool Can_Guild_Mercenary_Reward_Receive(const Player& player, int characterId, std::time_t now, int& income) const;
    bool Guild_Mercenary_Reward_Receive(Player& player, int characterId, std::time_t time, int income);
    int GetGuildMercenary_Income(std::int64_t owner, std::time_t time) const;
    bool Update_GuildMercenaryCharacterEquipItem(
        std::int64_t owner, int characterId, int slot, const ST_CharacterEquipItem& item);
    bool Update_GuildMercenaryCharacterWeaponOption(
        std::int64_t owner, int characterId, int slot, const ST_CharacterWeaponOption& option);

    // Guild war: defence decks, stamina, result
    bool Can_Register_GuildWar_DefensePlayer_Deck_Setting(
        const Player& player, int castle, const HeroIds& heroes) const;
    bool Register_GuildWar_DefensePlayer_Deck_Setting(const Player& player, int castle, const HeroIds& heroes);
    bool Update_GuildWar_DefensePlayer_Deck_Setting(const Player& player);
    bool Can_Unregister_GuildWar_DefensePlayer_Deck_Setting(
        const Player& player, std::int64_t member, int castle) const;
    bool Unregister_GuildWar_DefensePlayer_Deck_Setting(std::int64_t member, int castle);
    bool Can_GuildWar_Start_Click(const Player& player, std::int64_t target) const;
    bool GuildWar_Start_Click(const Player& player, std::int64_t target);
    bool Can_GuildWar_Stamina_Buy(const Player& player, int purchases, int& fee) const;
    bool GuildWar_Stamina_Buy(Player& player, int fee);
    bool GuildWar_Stamina_Buy_Client();
    bool GuildWar_End(int guildPoint, int& applied);
    bool GetGuildWar_Increase_GuildPointReward_Percent(int& percent) const;

    // Guild raid: the rules that need the guild; the rest is asked of the two managers
    CGuildRaidMgr& raid() { return raid_; }
    const CGuildRaidMgr& raid() const { return raid_; }
    CGuildRaidRewardMgr& raidRewards() { return raidRewards_; }
    const CGuildRaidRewardMgr& raidRewards() const { return raidRewards_; }

    int Can_Guild_RaidMap_Open(const Player& player, int spot, std::time_t now, int& cost) const;
    bool Guild_Raid_Map_Open(const Player& player, int spot, std::time_t now);
    bool Guild_UpdateStatus_Open(std::int64_t bossLife, int spot, std::time_t openTime);
    int Can_Guild_Raid_Use_Buff(const Player& player, int spot, int buffType, int duration, int& crystals) const;
    bool Guild_Raid_Use_Buff(Player& player, int spot, int buffType, int duration);
    bool Register_Guild_Raid_JoinMember(
        int spot, std::int64_t player, std::int64_t damage, int enterCount, std::time_t enterTime);
    bool Guild_Raid_Order(const ST_PlayerBasic& player, int item, std::time_t time);
    bool Guild_Raid_Order_Insert(std::int64_t player, int item, std::time_t time);
    int Can_EndGuildRaid(std::int64_t player, int spot) const;
    // Changes nothing and hands isReceived back.
    bool Guild_Raid_Map_End_Reward_Receive(const Player&, bool isReceived) const { return isReceived; }
    int Get_Guild_Raid_SpotID(std::int64_t player) const { return raid_.GetGuildRaidSpotID(player); }
    int GetGuildItemCount(int item) const { return raidRewards_.GetItemCount(item); }

private:
    // The player's own record learns of a new rank first, and is there before the member list.
    bool isMember(const Player& player) const;
    int positionOf(const Player& player) const; // 0: not a member
    ST_GuildMember* findMember(std::int64_t member);
    // Enters the player as a plain member, joined and last seen now by the phone's clock.
    bool addMember(const ST_PlayerBasic& player);
    // Takes the member out of the guild raid too, which Unregister_GuildMember doesn't.
    void expel(std::int64_t member);
    void forget(std::int64_t member); // leaves the guild's count alone
    int countSubMasters() const;
    // What the guild has of a reinforcement now, and the price of its next level; null beyond the table.
    const ST_GuildReinforcementInfo* reinforcementInfo(int type) const;
    ST_GuildMercenaryData* findMercenary(std::int64_t owner, int characterId);
    int incomeOf(const ST_GuildMercenaryData& mercenary, std::time_t now) const;

    // Replaced as a whole by Guild_Data_Update, so changes made in between last only until the
    // next one.
    ST_GuildData data_;
    CGuildRaidMgr raid_;
    // By player id. Scans run in that order, which settles ties, such as between two equal join
    // times.
    std::map<std::int64_t, ST_GuildMember> members_;
    std::map<std::int64_t, ST_GuildWar_DefenseCharacters> defenseDecks_;
    Mercenaries mercenaries_;
    // Emblems the guild has already, which are put on again without paying.
    std::set<int> emblems_;
    CGuildRaidRewardMgr raidRewards_;
};
