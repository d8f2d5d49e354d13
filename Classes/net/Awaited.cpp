/*
 * Pairs a request with the reply that ends its wait and with what to do when that reply is lost,
 * and answers two questions about a request id. A caller looks up one row with findAwaited or goes
 * through them all with awaitedRequests; nothing here sends, waits or keeps state. isBattleReport
 * reads a list of its own and not the table, so the two have to be kept up separately. The table
 * is constant and lives as long as the program, so the pointers and spans handed out stay valid.
 */
#include "net/Awaited.h"

#include "net/ReplyIds.h"
#include "net/RequestIds.h"

#include <algorithm>

namespace {

// Short names for the last column. A row written without it would still compile and get AskAgain,
// the enum's first value, so an order left that way could go out twice.
constexpr IfLost AskAgain = IfLost::AskAgain, LoadAnew = IfLost::LoadAnew;

// The rows down to CountFriends may be sent again, as a second ListShop only asks the same
// question. The rows after the gap are treated as orders: when the answer to BuyGoods is lost,
// only freshly loaded data can tell whether it was carried out. Before adding a row, ask what a
// second copy of the request would do. A list must be paired with its closing reply, as
// ListFriends is with FriendsEnd, or the wait would end while records are still coming. A request
// should have one row, since a search stops at the first.
constexpr AwaitedRequest kAwaited[] = {
    {request::DataLoad, reply::DataLoad, AskAgain}, // awaited only when something was lost
    {request::ListShop, reply::ShopListed, AskAgain},
    {request::LoadLeague, reply::LeagueStatus, AskAgain},
    {request::LoadTower, reply::TowerOwnHeroes, AskAgain},
    {request::ReceiveForestLoot, reply::ForestLootReceived, AskAgain},
    {request::LoadGuild, reply::GuildLoaded, AskAgain},
    {request::EnterWar, reply::WarEntered, AskAgain},
    {request::LoadLastWar, reply::LastWarEnd, AskAgain},
    {request::LoadWarHistoryDetail, reply::WarHistoryDetailEnd, AskAgain},
    {request::ListEvents, reply::EventsEnd, AskAgain},
    {request::LoadProveMap, reply::ProveMapData, AskAgain},
    {request::LoadSpecialMapLimits, reply::SpecialMapLimits, AskAgain},
    {request::LoadRaidSpots, reply::RaidSpotsLoaded, AskAgain},
    {request::ListRaidDamage, reply::RaidRankingEnd, AskAgain},
    {request::FindStrangers, reply::StrangersEnd, AskAgain},
    {request::ListFriendRequests, reply::FriendRequestsEnd, AskAgain},
    {request::ListFriends, reply::FriendsEnd, AskAgain},
    {request::LoadFriendInfo, reply::FriendInfo, AskAgain},
    {request::CountFriends, reply::FriendCounts, AskAgain},

    {request::EnterMap, reply::MapEnterEnd, LoadAnew},
    {request::ReopenHeroMap, reply::HeroMapReopened, LoadAnew},
    {request::SellJunk, reply::JunkSold, LoadAnew},
    {request::ComposeItem, reply::ItemComposed, LoadAnew},
    {request::ComposeItemQuickly, reply::ItemComposedQuickly, LoadAnew},
    {request::EquipItem, reply::ItemEquipped, LoadAnew},
    {request::OpenRandomBox, reply::RandomBoxOpened, LoadAnew},
    {request::ReinforceEquipmentBegin, reply::EquipmentReinforced, LoadAnew},
    {request::ReinforceEquipmentForCrystals, reply::EquipmentReinforcedForCrystals, LoadAnew},
    {request::ReinforceHero, reply::HeroReinforced, LoadAnew},
    {request::ReinforceHeroQuickly, reply::HeroReinforcedQuickly, LoadAnew},
    {request::EvolveHero, reply::HeroEvolved, LoadAnew},
    {request::RefreshShop, reply::ShopRefreshed, LoadAnew},
    {request::BuyGoods, reply::GoodsBought, LoadAnew},
    {request::OpenSecretShop, reply::SecretShopOpened, LoadAnew},
    {request::RaiseSkills, reply::SkillsRaised, LoadAnew},
    {request::BuySkillPoints, reply::SkillPointsBought, LoadAnew},
    {request::ReportPurchase, reply::PurchaseReported, LoadAnew},
    {request::BuyGold, reply::GoldBought, LoadAnew},
    {request::BuyStamina, reply::StaminaBought, LoadAnew},
    {request::RewardAttendance, reply::AttendanceRewarded, LoadAnew},
    {request::RewardBeginner, reply::BeginnerRewarded, LoadAnew},
    {request::RewardSpecialBonus, reply::SpecialBonusRewarded, LoadAnew},
    {request::ReceiveGift, reply::GiftReceived, LoadAnew},
    {request::RewardDailyQuest, reply::DailyQuestRewarded, LoadAnew},
    {request::RewardMission, reply::MissionRewarded, LoadAnew},
    {request::RewardLevelUpMission, reply::LevelUpMissionRewarded, LoadAnew},
    {request::ChangeNickName, reply::NickNameChanged, LoadAnew},
    {request::ChangeIntroduction, reply::IntroductionChanged, LoadAnew},
    {request::Summon, reply::Summoned, LoadAnew},
    {request::BeginTowerAnew, reply::TowerBegunAnew, LoadAnew},
    {request::HireForTower, reply::TowerEntered, LoadAnew},
    {request::EndTowerBattle, reply::TowerFought, LoadAnew},
    {request::RewardTower, reply::TowerRewarded, LoadAnew},
    {request::SetTowerDifficulty, reply::TowerDifficultySet, LoadAnew},
    {request::RenewTowerReward, reply::TowerRewardRenewed, LoadAnew},
    {request::BeginGathering, reply::ForestGatherBegun, LoadAnew},
    {request::ChangeGatherers, reply::ForestDeckChanged, LoadAnew},
    {request::EndGathering, reply::ForestGatherEnded, LoadAnew},
    {request::SearchForestEnemy, reply::ForestEnemyFound, LoadAnew},
    {request::BeginRobbery, reply::ForestAttackBegun, LoadAnew},
    {request::EndRobbery, reply::ForestAttackEnded, LoadAnew},
    {request::BuyForestStamina, reply::ForestStaminaBought, LoadAnew},
    {request::RewardForestDefence, reply::ForestDefenceRewarded, LoadAnew},
    {request::CreateGuild, reply::GuildCreated, LoadAnew},
    {request::JoinGuild, reply::GuildJoined, LoadAnew},
    {request::ChangeGuildEmblem, reply::GuildEmblemChanged, LoadAnew},
    {request::RewardMercenary, reply::GuildMercenaryRewarded, LoadAnew},
    {request::ReinforceGuild, reply::GuildReinforced, LoadAnew},
    {request::BlessGuildMember, reply::GuildMemberBlessed, LoadAnew},
    {request::RewardBlessings, reply::GuildBlessingsRewarded, LoadAnew},
    {request::RegisterWarDeck, reply::WarDeckRegistered, LoadAnew},
    {request::RemoveWarDeck, reply::WarDeckRemoved, LoadAnew},
    {request::BuyWarStamina, 301, LoadAnew},
    {request::DeclareWar, reply::WarDeclared, LoadAnew},
    {request::BuyWarBuff, reply::WarBuffBought, LoadAnew},
    {request::ChooseWarHeroes, reply::WarHeroesChosen, LoadAnew},
    {request::ChangeCastleDeck, reply::WarCastleDeckChanged, LoadAnew},
    {request::ReviveWarHeroes, reply::WarHeroesRevived, LoadAnew},
    {request::BeginWarAttack, reply::WarAttackBegun, LoadAnew},
    {request::EndWarAttack, reply::WarAttackEnded, LoadAnew},
    {request::RewardCollection, reply::CollectionEnd, LoadAnew},
    {request::AddIngredient, reply::FoodIngredientUsed, LoadAnew},
    {request::BeginCooking, reply::FoodCookingBegun, LoadAnew},
    {request::CookQuickly, reply::FoodCookedQuickly, LoadAnew},
    {request::ReceiveFood, reply::FoodReceived, LoadAnew},
    {request::ClearFoodSlot, reply::FoodSlotCleared, LoadAnew},
    {request::ReviveFood, reply::FoodRevived, LoadAnew},
    {request::CloseAccount, reply::AccountClosed, LoadAnew},
    {request::ExtendRaidMap, reply::RaidMapExtended, LoadAnew},
    {request::ExtendSpecialMap, reply::SpecialMapExtended, LoadAnew},
    {request::OrderRaidItem, reply::RaidOrdered, LoadAnew},
    {request::OpenRaidSpot, reply::RaidSpotOpened, LoadAnew},
    {request::WaitForRaid, reply::RaidWaiting, LoadAnew},
    {request::EndRaid, reply::RaidEnded, LoadAnew},
    {request::SetLeagueDeck, reply::LeagueDeckSet, LoadAnew},
    {request::BeginLeagueAttack, reply::LeagueAttackBegun, LoadAnew},
    {request::EndLeagueAttack, reply::LeagueAttackEnded, LoadAnew},
    {request::BuyLeagueStamina, reply::LeagueStaminaBought, LoadAnew},
    {request::ReceiveCrystalGift, reply::CrystalGift, LoadAnew},
    {request::UseRaidHelp, 493, LoadAnew},
    {request::EnterRaid, reply::RaidEntered, LoadAnew},
    {request::RewardForestDefences, reply::ForestDefencesRewarded, LoadAnew},
    {request::RewardTowerRepeatedly, reply::TowerRepeatRewarded, LoadAnew},
    {request::ChangeTowerEnemy, reply::TowerEnemyChanged, LoadAnew},
    {request::ExchangeEnd, reply::Exchanged, LoadAnew},
    {request::DivideSoulStonesEnd, reply::SoulStonesDivided, LoadAnew},
    {request::UpgradeWeapon, reply::WeaponUpgraded, LoadAnew},
    {request::AddWeaponOption, reply::WeaponOptionAdded, LoadAnew},
    {request::DeleteWeaponOption, reply::WeaponOptionDeleted, LoadAnew},
    {request::RewardChapter, reply::ChapterRewarded, LoadAnew},
    {request::RequestFriend, reply::FriendRequested, LoadAnew},
    {request::AcceptFriend, reply::FriendAccepted, LoadAnew},
    {request::RejectFriend, reply::FriendRejected, LoadAnew},
    {request::RemoveFriend, reply::FriendRemoved, LoadAnew},
    {request::RewardFriend, reply::FriendRewarded, LoadAnew},
    {request::AskFriendToConnect, reply::FriendConnectAsked, LoadAnew},
    {request::ChangeSoulStones, reply::SoulStonesChanged, LoadAnew},
    {request::RewardInvitation, reply::InvitationRewarded, LoadAnew},
    {41, 42, LoadAnew}, // these two are sent by nothing here
    {411, 412, LoadAnew},
};

}

// Gives the whole table to callers that have to go through the rows, for example to get from a
// reply back to its request, which findAwaited can't do. The span takes its length from the array,
// so a new row needs no change here.
std::span<const AwaitedRequest> awaitedRequests()
{
    return kAwaited;
}

// Searches by request id alone. Reply ids aren't compared, so the id of a received packet is the
// wrong thing to pass. The result must be checked for null before reply or ifLost is read, and it
// points into the table, so the caller doesn't own it.
const AwaitedRequest* findAwaited(std::uint16_t request)
{
    // The projection compares the request member of a row and nothing else. The search runs from
    // the top and needs no sorting, which leaves the rows free to be grouped by ifLost.
    const auto row = std::ranges::find(kAwaited, request, &AwaitedRequest::request);
    // On a plain array the iterator is a pointer and can be returned as it is. The end position
    // has no row behind it, so it has to become null.
    return row == std::end(kAwaited) ? nullptr : row;
}

// Independent of findAwaited, so a caller that needs both facts has to ask both. EndWarAttack is a
// report and has a LoadAnew row, EndSpecialAttack is a report without a row, and BeginWarAttack
// has a row but is no report.
bool isBattleReport(std::uint16_t request)
{
    // A new kind of battle needs the request that reports its outcome in this list, or it is
    // treated like any other request.
    constexpr std::uint16_t reports[] = {request::ClearMap, request::KeepProveRecord, request::EndRaid,
        request::EndTowerBattle, request::EndRobbery, request::EndWarAttack, request::EndLeagueAttack,
        request::EndSpecialAttack, request::EndUndergroundBattle};
    // Tests for membership: an id that isn't listed counts 0, and one listed twice by mistake
    // would still give true.
    return std::ranges::count(reports, request) > 0;
}
