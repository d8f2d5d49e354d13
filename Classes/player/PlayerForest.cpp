/*
 * Runs the forest: gathering in slots, the paid search for an enemy, the attack on him and the
 * refill of forest stamina. Gathering lives in forest.gatherSlots, while the search and attack
 * share forest.searched, an optional record of the enemy, the heroes already used and the
 * mercenary. A search fills that record, SetMysteriousForest_AttackStart adds the heroes sent out,
 * and SetMysteriousForest_AttackResult writes back what is left of both sides. Wounds stay in the
 * record until the next search or reset replaces it.
 */
#include "data/Lookup.h"
#include "data/MysteriousForestInfoMgr.h"
#include "data/VIPInfoMgr.h"
#include "lib/Edition.h"
#include "player/Player.h"

constexpr int kBasicForestSlots = 2;
constexpr int kForestItem = 1203;
constexpr int kAttackStamina = 2;
constexpr int kRefill = 10;

// A life of -1 marks a hero who hasn't fought yet, as opposed to 0 for one who has fallen.
static const ST_CharacterBattleStatus kUntouched{-1, 0, -1};

static ST_MysteriousForest_SearchedData& clear(std::optional<ST_MysteriousForest_SearchedData>& searched)
{
    // Builds a fresh record in place, so the optional holds a value afterwards even if it was
    // empty before.
    return searched.emplace();
}

void Player::InitMysteriousForest_GatherStatus()
{
    std::fill(forest.gatherSlots.begin(), forest.gatherSlots.end(), ST_MysteriousForest_GatherStatus{});
    // A record that was never created stays absent, which the attack methods take as no search.
    if (forest.searched)
        clear(forest.searched);
    forest.isOpen = false;
}

bool Player::IsGatherStatus(int slot) const
{
    const ST_MysteriousForest_GatherStatus* gather = entryAt(forest.gatherSlots, slot);
    return gather && gather->endTime > 0;
}

bool Player::CanGahterStart(int slot) const
{
    if (!GetVIPInfoMgr() || slot < 0 || slot >= kForestSlots || IsGatherStatus(slot))
        return false;
    const ST_VIPInfo* vip = vipInfo(GetVIPLevel());
    // With a VIP increase of 1, slots 0 to 2 can be used; without a VIP row just 0 and 1.
    return slot < kBasicForestSlots + (vip ? vip->ucMysteryForestIncreaseCount : 0);
}

void Player::SetMysteriousForest_GatherStatus(const ST_MysteriousForest_GatherStatus& record)
{
    if (record.slot >= kForestSlots)
        return;
    // Brings the list to its full length first, so that the index below exists even before any
    // slot was filled.
    forest.gatherSlots.resize(kForestSlots);
    forest.gatherSlots[record.slot] = record;
}

float Player::forestYieldPerMinute(int gatherType, int battlePower)
{
    if (battlePower < 1)
        return 0;
    const auto power = static_cast<float>(battlePower);
    switch (gatherType) {
    case 1:
        // The formula gives an hourly yield, divided by 60 for minutes. At a power of 10000 the
        // global edition gets (2500 + 2500) / 60, about 83 a minute, and the other (10194 + 4900)
        // / 60, about 252.
        return (IS_GLOBAL_VERSION ? 2500 + power * 0.25F : 10194 + power * 0.49F) / 60;
    case 2:
        return (IS_GLOBAL_VERSION ? 1.6F + power * 0.00008F : 3.3F + power * 0.00013513514F) / 60;
    default:
        return 0;
    }
}

bool Player::SetMysteriousForest_GatherDeckAlter(int slot, float yieldPerMinute, std::time_t startTime, float gathered,
    std::span<const ST_Character, kDeckSize> characters)
{
    ST_MysteriousForest_GatherStatus* gather = entryAt(forest.gatherSlots, slot);
    if (!gather)
        return false;
    gather->yieldPerMinute = yieldPerMinute;
    gather->startTime = static_cast<std::int32_t>(startTime);
    // The caller passes in what has been gathered so far along with the new rate and start. Type
    // and end time of the gathering stay as they are.
    gather->gathered = gathered;
    std::copy(characters.begin(), characters.end(), gather->characters);
    return true;
}

bool Player::SetMysteriousForest_GatherEnd(int slot, int type, int amount, int multiplier, int crystalBonus,
    int summonStoneBonus, ST_Point& received, ST_Point& receivedCrystals, ST_Point& receivedStones)
{
    ST_MysteriousForest_GatherStatus* gather = entryAt(forest.gatherSlots, slot);
    if (!GetMysteriousForestInfoMgr() || !gather || gather->type != type || amount <= 0)
        return false;
    // What doesn't fit is lost, the rest of the harvest isn't.
    const auto harvest = [&](int pointType, int units, int param, ST_Point& out) {
        out.Init();
        // The multiplier applies to the bonuses as well as to the main harvest, in 64 bits. A
        // total of 0 counts as success without touching the balance.
        const std::int64_t total = std::int64_t{units} * multiplier;
        return total == 0 || (total > 0 && ChangePoint(pointType, total, param, out, true));
    };
    // The results of the two bonuses are ignored; the return value speaks for the main harvest
    // alone. The slot is emptied before that harvest is paid, so it is free again even if the
    // payment fails.
    harvest(POINT_CRYSTAL, crystalBonus, 0, receivedCrystals);
    harvest(POINT_SUMMON_STONE, summonStoneBonus, 0, receivedStones);
    *gather = {};
    if (type == 1)
        return harvest(POINT_GAME_MONEY, amount, 0, received);
    return type == 2 && harvest(POINT_ITEM, amount, kForestItem, received);
}

int Player::GetMysteriousForest_EnemySearch_Fee() const
{
    const CMysteriousForestInfoMgr* tables = GetMysteriousForestInfoMgr();
    if (!tables)
        return 0;
    // Beyond the last step the fee stays at its maximum. This is tested before the count is
    // narrowed to the 8-bit key of the table.
    if (forest.searchCount >= tables->GetMaxSearchStep())
        return tables->GetMaxSearchFee();
    const std::uint16_t* fee = entryOf(tables->GetSearchFees(), static_cast<std::uint8_t>(forest.searchCount));
    return fee ? *fee : 0;
}

bool Player::CanMysteriousForest_EnemySearch_Start(int& fee) const
{
    fee = GetMysteriousForest_EnemySearch_Fee();
    return HasPoint(POINT_GAME_MONEY, fee);
}

bool Player::SetMysteriousForest_EnemySearch_Start(int fee)
{
    if (!pay(POINT_GAME_MONEY, fee))
        return false;
    // Raised after payment, so a refused search doesn't move the player to the next fee.
    ++forest.searchCount;
    return true;
}

void Player::SetMysteriousForest_EnemySearch_Init()
{
    clear(forest.searched);
}

void Player::setSearchedEnemy(int value, const char* text, const ST_MysteriousForest_GatherStatusWithPlayerData& enemy)
{
    // Starts from an empty record, which drops the used heroes, the mercenary and the robbed
    // amount. With no enemy, or no valid player data, it stays empty but present.
    ST_MysteriousForest_SearchedData& searched = clear(forest.searched);
    forest.mayHaveLoot = false;
    const ST_PlayerBasic self = GetPlayerBasic();
    if (value <= 0 || !self.isValid())
        return;
    searched.value = static_cast<std::int16_t>(value);
    copyText(searched.text, text);
    searched.self = self;
    searched.enemy = enemy;
    // The names arrive in fixed character arrays, so they are terminated here before anything
    // reads them as strings.
    terminate(searched.enemy.player.nickName);
    terminate(searched.enemy.serverName);
}

bool Player::SetMysteriousForest_EnemySearch_Result(
    int value, const char* text, const ST_MysteriousForest_GatherStatusWithPlayerData& enemy)
{
    if (value <= 0 || !text || !*text)
        return false;
    setSearchedEnemy(value, text, enemy);
    for (ST_CharacterBattleStatus& status : forest.searched->enemyStatuses) {
        status = kUntouched;
        // A fresh enemy starts with a random skill energy from 100 to 399.
        status.skillEnergy = static_cast<std::int32_t>(lrand48() % 300 + 100);
    }
    return true;
}

bool Player::SetMysteriousForest_SearchedDataBasic(int value, const char* text,
    const ST_MysteriousForest_GatherStatusWithPlayerData& enemy,
    std::span<const ST_CharacterBattleStatus, kDeckSize> statuses)
{
    if (!text || !*text)
        return false;
    // The old record is saved first because setSearchedEnemy wipes it, and parts of it may be
    // needed again below.
    const std::optional<ST_MysteriousForest_SearchedData> before = std::move(forest.searched);
    setSearchedEnemy(value, text, enemy);
    if (value <= 0)
        return true;
    ST_MysteriousForest_SearchedData& searched = *forest.searched;
    std::copy(statuses.begin(), statuses.end(), searched.enemyStatuses);
    // The same player with the same gathering start is the same enemy as before. If he began
    // another gathering, he counts as new.
    const bool isKnown = before && before->value > 0 && before->enemy.player.uniqueNumber == enemy.player.uniqueNumber
        && before->enemy.gather.startTime == enemy.gather.startTime;
    // A known enemy who has already been robbed has no more loot; a new one may have some.
    forest.mayHaveLoot = !isKnown || before->robbedAmount == 0;
    if (isKnown) { // what the server doesn't tell
        searched.robbedAmount = before->robbedAmount;
        searched.bonusKind = before->bonusKind;
        searched.bonusValue = before->bonusValue;
        searched.mercenary = before->mercenary;
    }
    return true;
}

static void addUsed(
    ST_MysteriousForest_SearchedData& searched, const ST_Character& hero, const ST_CharacterBattleStatus& status)
{
    if (hero.id <= 0 || searched.usedCount >= kMaxOwnedHeroes)
        return;
    // Heroes and statuses are parallel arrays, so both entries must go to the same index before
    // the count rises.
    searched.usedCharacters[searched.usedCount] = hero;
    searched.usedStatuses[searched.usedCount] = status;
    ++searched.usedCount;
}

bool Player::SetMysteriousForest_SearchedDataOffenseUsedCharacters(
    bool isUsed, std::span<const ST_Character> characters, std::span<const ST_CharacterBattleStatus> statuses)
{
    if (!forest.searched || !forest.searched->enemy.player.isValid())
        return false;
    // Entries are appended, so this has to follow SetMysteriousForest_SearchedDataBasic, which
    // empties the list. If the spans differ in length, the surplus is ignored.
    for (std::size_t slot = 0; isUsed && slot < std::min(characters.size(), statuses.size()); ++slot)
        addUsed(*forest.searched, characters[slot], statuses[slot]);
    return true;
}

using Mercenary = ST_MercenaryCharacterWithPlayerDataAndBattleStatus;

// One enemy is fought with one mercenary.
static bool canHire(const ST_MysteriousForest_SearchedData& searched, const Mercenary* mercenary)
{
    // No mercenary is always allowed. A second hire passes only if it is the same hero of the same
    // owner.
    if (!mercenary || mercenary->ownerUniqueNumber <= 0)
        return true;
    const Mercenary& hired = searched.mercenary;
    return mercenary->character.id > 0
        && (hired.ownerUniqueNumber <= 0
            || (hired.ownerUniqueNumber == mercenary->ownerUniqueNumber
                && hired.character.id == mercenary->character.id));
}

// Returns 2 without a searched enemy and 0 for a deck or mercenary that isn't accepted. Otherwise
// the result of the stamina payment becomes 1 or 0.
int Player::SetMysteriousForest_AttackStart(const HeroIds& ids, const Mercenary* mercenary)
{
    if (!forest.searched)
        return 2;
    ST_MysteriousForest_SearchedData& searched = *forest.searched;
    const bool isDeckKnown = std::all_of(ids.begin(), ids.end(),
        [&](int id) { return id <= 0 || HasCharacter(id) || (mercenary && mercenary->character.id == id); });
    if (!isDeckKnown || !canHire(searched, mercenary))
        return 0;

    searched.self = GetPlayerBasic();
    const bool isHired = mercenary && mercenary->ownerUniqueNumber > 0;
    for (const int id : ids) {
        const ST_Character* hero = GetCharacter(id);
        if (!hero || (isHired && mercenary->character.id == id)) // his own hero of that name stays at home
            continue;
        const auto end = searched.usedCharacters + searched.usedCount;
        const auto used = std::find_if(searched.usedCharacters, end, [&](const auto& other) { return other.id == id; });
        // The hero's data is refreshed but his status isn't, so wounds from an earlier attack on
        // this enemy carry over. A hero sent for the first time is added as untouched.
        if (used != end)
            *used = *hero;
        else
            addUsed(searched, *hero, kUntouched);
    }
    // Hired already, he keeps his wounds too.
    if (isHired && searched.mercenary.ownerUniqueNumber <= 0)
        searched.mercenary = *mercenary;
    return pay(POINT_FOREST_STAMINA, kAttackStamina);
}

void Player::SetMysteriousForest_AttackResult(
    bool isWin, std::span<const Fighter> own, std::span<const Fighter> enemies, int mercenary)
{
    if (!forest.searched)
        return;
    ST_MysteriousForest_SearchedData& searched = *forest.searched;
    // The winning side keeps the life and energy it ended with, and the losing side is set to 0
    // throughout.
    const auto leftOf = [](const Fighter& hero, bool isStanding) {
        return isStanding ? ST_CharacterBattleStatus{hero.status.life, hero.status.skillEnergy, -1}
                          : ST_CharacterBattleStatus{0, 0, -1};
    };
    const auto keep = [](const Fighter& hero, const ST_CharacterBattleStatus& left,
                          std::span<const ST_Character> heroes, ST_CharacterBattleStatus* statuses) {
        // The position in the hero list is also the index of the status. A fighter who isn't in
        // the list is skipped.
        const auto found =
            std::find_if(heroes.begin(), heroes.end(), [&](const auto& other) { return other.id == hero.characterId; });
        if (hero.characterId > 0 && found != heroes.end())
            statuses[found - heroes.begin()] = left;
    };
    const std::span used(
        searched.usedCharacters, std::min(std::size_t{searched.usedCount}, std::size_t{kMaxOwnedHeroes}));
    for (const Fighter& hero : own)
        if (mercenary > 0 && hero.characterId == mercenary)
            searched.mercenary.status = leftOf(hero, isWin);
        else
            keep(hero, leftOf(hero, isWin), used, searched.usedStatuses);
    // The enemies stand exactly when the player has lost, hence the inverted flag.
    for (const Fighter& enemy : enemies)
        keep(enemy, leftOf(enemy, !isWin), searched.enemy.gather.characters, searched.enemyStatuses);
}

bool Player::MysteriousForestDefenseRewardReceive(int amount)
{
    return amount > 0 && grantUpToCap(POINT_FOREST_STAMINA, amount);
}

bool Player::IsMysteriousUseCharacter(int id) const
{
    // Ids of 0 or less name no hero and are ruled out first, so they can't match an empty place in
    // a deck.
    return id > 0 && forest.isOpen
        && std::any_of(forest.gatherSlots.begin(), forest.gatherSlots.end(), [&](const auto& gather) {
               return std::any_of(std::begin(gather.characters), std::end(gather.characters),
                   [&](const ST_Character& hero) { return hero.id == id; });
           });
}

bool Player::CanMysteriousForestStaminaCharge(int& crystals) const
{
    crystals = 0;
    const CMysteriousForestInfoMgr* tables = GetMysteriousForestInfoMgr();
    // A refill is refused unless all 10 units fit, so the fee isn't paid for a part of them.
    if (!tables || forest.staminaChargeCount >= tables->GetMaxStaminaRefillStep()
        || !canGrant(POINT_FOREST_STAMINA, kRefill))
        return false;
    const std::uint16_t* fee =
        entryOf(tables->GetStaminaRefillFees(), static_cast<std::uint8_t>(forest.staminaChargeCount));
    crystals = fee ? *fee : 0;
    // A missing fee row refuses the refill, whereas a missing search fee counts as 0.
    return fee != nullptr;
}

bool Player::MysteriousForestStaminaCharge(int& crystals)
{
    // The check also sets the price that is paid here, and it has confirmed the room for the grant
    // that follows.
    if (!CanMysteriousForestStaminaCharge(crystals) || !pay(POINT_CRYSTAL, crystals))
        return false;
    grant(POINT_FOREST_STAMINA, kRefill);
    ++forest.staminaChargeCount;
    return true;
}
