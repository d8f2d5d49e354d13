// Maps: entering, clearing, sweeping, extra entries and the proving ground.
#include "Families.h"

#include "Accounts.h"
#include "Guilds.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "net/LSecurity.h"
#include "player/GameDay.h"

namespace server {
namespace {

// Two codes mean that the player is in. The client is told 1 for both, so a new success code must
// be added to the checks in enterMap and sweep.
constexpr int kEntered = 1;
constexpr int kEnteredWithoutGuildExp = 13;
constexpr int kClearedWithoutGuildExp = 11;
constexpr int kShopChance = 8; // of a hundred clears
constexpr int kShopSeconds = 3600;

constexpr int kEventStoryDrops = 8;

// Gives one entry for each enemy that drops something; the others are left out. The event
// multiplies drops on story maps only, elsewhere the factor stays 1.
std::vector<ST_EnemyDropItem> rollDrops(const Request& r, const CMapInfo& map)
{
    const bool isStory = CMapMgr::IsNormalMapType(map.getType());
    const CEventMgr& events = r.world.events;
    const auto factor = static_cast<std::int16_t>(
        isStory && events.IsEventStatus(kEventStoryDrops) ? events.GetEventSatusParam(kEventStoryDrops) : 1);
    std::vector<ST_EnemyDropItem> drops;
    for (const CStageInfo& stage : map.getStageInfos())
        for (const CEnemyInfo& enemy : stage.getEnemyInfos()) {
            ST_EnemyDropItem drop;
            enemy.getEnemyDropItemList(drop, factor, factor, r.player.GetItemInfoMgr());
            if (drop.count > 0)
                drops.push_back(drop);
        }
    return drops;
}

// Starts a battle: the player's Map_Enter decides, and only on success are the hired hero noted
// and the drops rolled. The client gets the reply, then the drops in packets 39 and at the end
// packet 40, which is sent after a refusal too.
void enterMap(const Request& r)
{
    MapEnterRequest battle;
    battle.mapId = r.in.i32(16);
    battle.characters = r.in.at<HeroIds>(20);
    battle.mercenaryOwner = r.in.i64(40);
    const std::size_t slot = r.in.u8(48);
    // The hired hero is named by his slot in the deck. Without an owner, or with a slot outside
    // the deck, there is none and the id is 0.
    battle.mercenaryCharacter = battle.mercenaryOwner > 0 && slot < kDeckSize ? battle.characters[slot] : 0;
    const std::int64_t key = randomKey();
    int fee = 0;
    GuildGain guildGain;
    const int code = r.player.Map_Enter(battle, key, fee, guildGain);
    const bool isIn = code == kEntered || code == kEnteredWithoutGuildExp;
    r.reply(r.result(isIn ? kEntered : code).i32(0).i64(isIn ? key : 0).zeros(25));
    if (isIn) {
        writeHired(r.world, r.player.profile.uniqueNumber, battle.mercenaryOwner, battle.mercenaryCharacter);
        const CMapInfo& map = *r.player.GetMapInfoMgr()->findMapInfo(battle.mapId);
        // Drops are settled on entry, not at the end. The client sees them now and the player gets
        // them through AddDropItem; finishBattle rolls nothing and grants what battle.drops holds.
        const auto drops = rollDrops(r, map);
        for (const ST_EnemyDropItem& drop : drops)
            for (int i = 0; i < drop.count; ++i)
                r.player.AddDropItem(drop.items[i]);
        sendList<ST_EnemyDropItem>(r.client, 39, drops, 32);
    }
    r.send(40);
}

using ShopEnds = std::array<std::int32_t, 2>;

// Now and then one of the travelling shops appears, unless it is there already.
ShopEnds maybeFindShop(Save& save)
{
    ShopEnds found{};
    // The values 0 to 7 of a hundred go on, which makes eight in a hundred.
    if (lrand48() % 100 >= kShopChance)
        return found;
    const auto which = static_cast<std::size_t>(lrand48() % 2);
    const std::time_t now = Player::getCurrentTimeT();
    if (save.player.shops.isSecretShopOpened[which] || now < save.foundShopEnds[which])
        return found;
    // Only the shop that has just appeared gets a time, the other stays 0. If shop 1 is found at
    // second 1000, the result is {0, 4600}.
    found[which] = save.foundShopEnds[which] = static_cast<std::int32_t>(now + kShopSeconds);
    return found;
}

// Shops that are named are news to the player.
void replyCleared(const Request& r, int code, const ShopEnds& found = {})
{
    r.reply(r.result(code).i32(found[0]).i32(found[1]).zeros(2 + 3 * sizeof(ST_Point)).u8(r.in.u8(32)));
}

// Ends a fought battle, won or lost. Map id and key must be those of the battle that is under way,
// else the reply is code 0 and nothing changes. Map_Clear hears of a defeat too, but drops and a
// travelling shop come only with a win.
void finishBattle(const Request& r)
{
    const bool isWin = r.in.u8(28) != 0;
    const std::int64_t key = battleKeyOf(r, 20);
    GuildGain guildGain;
    // The stored key is 0 after a battle has ended, so a key of 0 has to be turned away before the
    // comparison, or it would match.
    if (key <= 0 || r.in.i32(16) != r.player.battle.mapId || key != r.player.battle.battleKey)
        return replyCleared(r, 0);
    r.player.Map_Clear(r.in.i32(16), key, isWin, isWin ? r.in.u8(29) : 0, guildGain);
    r.player.battle.battleKey = 0; // a battle ends once
    ShopEnds found{};
    if (isWin) {
        for (const ST_Item& item : r.player.battle.drops)
            r.player.grantUpToCap(POINT_ITEM, item.count, item.itemId);
        found = maybeFindShop(r.save);
    }
    replyCleared(r, 1, found);
}

// Each pass brings what the enemies of one battle drop.
void sendSweptItems(const Request& r, const CMapInfo& map, int passes)
{
    for (int pass = 0; pass < passes; ++pass) {
        std::vector<ST_Item> items;
        for (const ST_EnemyDropItem& drop : rollDrops(r, map))
            items.insert(items.end(), drop.items, drop.items + drop.count);
        // The number of items travels in one byte. The list is cut before anything is granted, so
        // the player receives just what the client is shown: of 300 items, the first 255.
        items.resize(std::min<std::size_t>(items.size(), 255));
        for (const ST_Item& item : items)
            r.player.grantUpToCap(POINT_ITEM, item.count, item.itemId);
        r.send(43,
            PacketWriter()
                .u8(0)
                .u8(static_cast<std::uint8_t>(items.size()))
                .raw(items.data(), items.size() * sizeof(ST_Item)));
    }
    // Tells the client that no more passes follow.
    r.send(44);
}

// Clears a map with tickets instead of a battle. Can_Map_Enter is asked first, and its code goes
// back if it is not 1; only then does Map_Clear_By_PassTicket do the clearing. The reply precedes
// the items, which are rolled anew for each pass.
void sweep(const Request& r)
{
    MapEnterRequest passes;
    passes.mapId = r.in.i32(16);
    passes.ticketsBought = r.in.u8(30);
    passes.repeat = r.in.u8(31);
    passes.ticketType = r.in.u8(32);
    int fee = 0;
    GuildGain guildGain;
    const int code = r.player.Can_Map_Enter(passes, fee);
    if (code != kEntered)
        return replyCleared(r, code);
    const int swept = r.player.Map_Clear_By_PassTicket(passes, guildGain);
    // Codes 13 and 11 are successes as well, and the client is told 1 for all three.
    if (swept != kEntered && swept != kEnteredWithoutGuildExp && swept != kClearedWithoutGuildExp)
        return replyCleared(r, swept);
    replyCleared(r, 1);
    sendSweptItems(r, *r.player.GetMapInfoMgr()->findMapInfo(passes.mapId), passes.repeat);
}

void clearMap(const Request& r)
{
    // Byte 31 is the number of passes; 0 means that the battle was really fought.
    r.in.u8(31) > 0 ? sweep(r) : finishBattle(r);
}

void reopenHeroMap(const Request& r)
{
    int crystals = 0;
    r.replyIf(r.player.HeroMapTodayClearCountInit(r.in.i32(16), crystals));
}

void extendSpecialMap(const Request& r)
{
    int crystals = 0;
    int mapId = 0;
    r.replyIf(r.player.SpecialMapTodayClearCountAddition(r.in.i16(16), crystals, mapId));
}

void extendRaidMap(const Request& r)
{
    int crystals = 0;
    r.replyIf(r.player.GuildRaidMapTodayClearCountAddition(r.in.i32(16), crystals));
}

void specialMapLimits(const Request& r)
{
    PacketWriter limits;
    // Categories without a map still send a 0, as the client can tell a category only by its place
    // in the row.
    for (int category = 0; category < CSpecialMapInfo::CATEGORY_COUNT; ++category) {
        const auto* info = r.player.GetBattleChapterInfoMgr()->getSpecialMapInfoByCategory(category);
        limits.u8(info ? info->getMaxClearCount() : std::uint8_t{0});
    }
    r.reply(limits);
}

void rewardChapter(const Request& r)
{
    const std::uint8_t chapter = r.in.u8(16);
    const std::uint8_t difficulty = r.in.u8(17);
    ST_Point reward;
    // The order matters: the reward is given last, and only if the chapter isn't marked as done
    // and the player may have it.
    const bool isDone = !r.player.mapProgress().IsClearChpaterDifficulty(chapter, difficulty)
        && r.player.CanChapterClearReward(chapter, difficulty, reward)
        && r.player.ChapterClearReward(chapter, difficulty, reward);
    r.reply(r.result(isDone).u8(chapter).u8(difficulty).put(reward));
}

// Another boss every day.
void provingGround(const Request& r)
{
    const CBattleChapterInfoMgr& maps = *r.player.GetBattleChapterInfoMgr();
    if (maps.getCountProveMap() == 0)
        return r.refuse();
    // Whole days are counted and wrapped round the number of maps, so the boss is the same for
    // everyone during a game day. With 5 maps, day 20000 takes map 0 and day 20001 takes map 1.
    const std::int64_t day = gameDayStart(Player::getCurrentTimeT()) / kDaySeconds;
    const std::int32_t boss =
        maps.getProveMapInfo(static_cast<int>(day % maps.getCountProveMap()))->getBossCharUnique();
    r.reply(PacketWriter().i32(boss).put(r.save.provingTimes[boss]));
}

void keepProvingTime(const Request& r)
{
    auto& times = r.save.provingTimes[r.in.i32(16)];
    const auto difficulty = static_cast<std::size_t>(r.in.i16(20));
    // A negative difficulty has become a huge number by the cast, so this one comparison turns
    // away both ends. Nothing is answered in either case.
    if (difficulty < times.size())
        times[difficulty] = r.in.i16(22);
}

// Each row joins a request to the id of its reply and its handler. The 0 belongs to
// keepProvingTime, which sends no reply.
constexpr RequestRow kRows[] = {
    {request::EnterMap, reply::MapEntered, enterMap},
    {request::ReopenHeroMap, reply::HeroMapReopened, reopenHeroMap},
    {request::KeepProveRecord, 0, keepProvingTime},
    {request::LoadProveMap, reply::ProveMapData, provingGround},
    {request::LoadSpecialMapLimits, reply::SpecialMapLimits, specialMapLimits},
    {request::ExtendRaidMap, reply::RaidMapExtended, extendRaidMap},
    {request::ExtendSpecialMap, reply::SpecialMapExtended, extendSpecialMap},
    {request::ClearMap, reply::MapCleared, clearMap},
    {request::RewardChapter, reply::ChapterRewarded, rewardChapter},
};

}

// Reads the battle key at the given offset and deciphers it with the player's unique number, so a
// key sent under another player's number comes out different. It works on a copy and leaves the
// request as it was. Raids use it too, with another offset.
std::int64_t battleKeyOf(const Request& r, std::size_t offset)
{
    std::int64_t key = r.in.i64(offset);
    const std::int64_t number = r.player.profile.uniqueNumber;
    LQuindle::LSecurity::LSecuirty_EncryptDecrypt(
        reinterpret_cast<unsigned char*>(&key), sizeof key, reinterpret_cast<const char*>(&number), sizeof number);
    return key;
}

RequestRows mapRequests()
{
    return kRows;
}

}
