/*
 * Checks the requests to the game server byte by byte. Most of them are rows in tables: a call,
 * the packet it must send, the reply it must wait for, and what it does when only half of the
 * identity is known. The fixture signs in, fixes the clock and fills in the state that requests
 * read; call() renews the part that requests change and ends the wait for a reply before each row.
 * Requests that place the identity differently, have variable length, split into several packets
 * or leave something behind for their reply have tests of their own after the tables.
 */
#include "net/HubFixture.h"

#include "data/GachaInfoMgr.h"
#include "lib/CLocalTimer.h"
#include "net/BattleEnterData.h"

#include <numeric>

using namespace NS_GAME_CTX;

namespace {

// The identity is an account number and a key. Both need more than 32 bits: cut to four bytes they
// would become 6 and 9, and the comparison would fail. kOther goes further, with eight different
// bytes, so that a wrong byte order shows as well.
constexpr std::int64_t kMe = 0x0500000006;
constexpr std::int64_t kKey = 0x0700000009;
constexpr std::int64_t kOther = 0x0102030405060708; // another player, a guild, a mail
// Never expected in a packet as it stands. At the end of a battle it is combined by exclusive or
// with the account number, 0x3000000040 ^ 0x0500000006 = 0x3500000046, and in an arena battle with
// the key as well, which gives 0x320000004f.
constexpr std::int64_t kBattleKey = 0x3000000040;
// call() moves the map entry time this far back, so a request that reports the length of a battle
// must send 30.
constexpr int kSecondsFought = 30;
// Five different heroes, so a wrong order is seen and a place in the team can be told from the
// number found there: place 2 holds 13.
constexpr HeroIds kTeam{11, 12, 13, 14, 15};
constexpr WarHeroIds kWarTeam{1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
constexpr ST_GuildWarKey kWar{0x0a00000001, 0x0b00000002};
// The second entry has a status but no hero. The forest result must send its 14 bytes as zeros,
// while the guild war result sends the entry as it is. The third has a negative life value, which
// both pass on unchanged.
const RequestsBattle::HeroEntries kOwn{{{11, {900, 50, 2}}, {0, {1, 1, 1}}, {13, {-3, 0, 1}}}};
const RequestsBattle::HeroEntries kEnemies{{{21, {70, 8, 3}}}};
const RequestsBattle::Statuses kLeft{{{70, 8, 3}, {60, 7, 2}}};

// What is sent while only half of the identity is known.
enum Unknown {
    Z, // zeros
    P, // the half, and the fields
    I, // the fields alone
};

using Call = void (*)(GameContext&);
// The variadic form lets arguments with commas inside braces through, such as {1, 2, 3}. The
// lambda captures nothing, which is what lets it convert to the plain function pointer Call;
// arguments must therefore be constants or globals.
#define WHOLE(...) [](GameContext& context) { context.__VA_ARGS__; }
// Puts the usual prefix before the name. Requests whose names begin in another way are written
// with WHOLE.
#define REQ(...) WHOLE(ZYRPlayer_PACKET_REQ_##__VA_ARGS__)

// The length counts the whole packet with its 4 byte header. A request with one 32 bit field has
// 24: 4 for the header, 16 for the identity and 4 for the field. The fields may be shorter than
// the room for them, since expect() fills up with zeros.
struct Row {
    Call call;
    int id, length;
    Unknown rule;
    int awaitedReply; // 0: none
    PacketWriter fields; // behind the identity; the rest is zero
};

// A new, empty writer for each row, so that the fields read as a chain and no two rows share one.
PacketWriter has()
{
    return {};
}

// clang-format off
const Row kHeroRows[] = {
    {REQ(ITEM_USE_FOR_CHARACTEREXP(7, 8, 9)), 51, 30, P, 0, has().i32(7).i32(8).i16(9)},
    {REQ(ITEM_COMPOSITE(7)), 53, 24, P, 54, has().i32(7)},
    {REQ(ITEM_QUICK_COMPOSITE(7)), 55, 24, P, 56, has().i32(7)},
    {REQ(CHARACTER_EQUIP_ITEM(7, 5)), 57, 25, P, 58, has().i32(7).u8(5)},
    {WHOLE(ZYRplayer_ZYRPlayer_PACKET_REQ_ITEM_RANDOMBOX_USE(7, 100)), 59, 25, Z, 60, has().u8(100).i32(7)},
    {REQ(CHARACTER_EQUIPITEM_REINFORCEMENT_VIP(7, 5)), 65, 25, Z, 66, has().i32(7).u8(5)},
    {REQ(CHARACTER_REINFORCEMENT(7)), 67, 24, P, 68, has().i32(7)},
    {REQ(CHARACTER_QUICK_REINFORCEMENT(7)), 69, 24, P, 70, has().i32(7)},
    {REQ(CHARACTER_EVOLUTION(7)), 71, 24, P, 72, has().i32(7)},
    {REQ(CHARACTER_SKILLLEVEL_INCREASE(7, {1, 2, 0, 0, 0, 0, 0, 0, 0, 9})), 81, 34, Z, 82,
        has().i32(7).u8(1).u8(2).zeros(7).u8(9)},
    {REQ(ITEM_CHANGE_CHANGEABLESOULSTONE_TO_SOULSTONE(7, 8)), 596, 26, Z, 597, has().i32(7).i16(8)},
    {REQ(CHARACTER_WEAPON_OPTION_UPGRADE(7, 8)), 550, 25, Z, 551, has().i32(7).u8(8)},
    {REQ(CHARACTER_WEAPON_OPTION_DELETE(7, 8)), 552, 25, Z, 553, has().i32(7).u8(8)},
    {REQ(SKILLPOINT_CHARGE()), 83, 20, Z, 84, {}},
    {REQ(GAMEMONEY_CHARGE(3)), 85, 21, Z, 86, has().u8(3)},
    {REQ(STAMINA_CHARGE()), 87, 20, Z, 88, {}},
    {REQ(SHOP_PURCHASE_ITEM_LIST(SHOP_PVP3)), 73, 21, P, 74, has().u8(6)},
    {REQ(SHOP_PURCHASE_ITEM_LIST_REFRESH(SHOP_GUILD)), 75, 21, P, 76, has().u8(4)},
    {REQ(SHOP_PURCHASE_ITEM(SHOP_PVP3, 7, 8)), 77, 26, P, 78, has().u8(6).u8(7).i32(8)},
    {REQ(SHOP_VIP_SECRETSHOP_OPEN(2)), 79, 21, P, 80, has().u8(2)},
    {REQ(CASHITEMINFO_LIST()), 490, 21, Z, 0, has().u8(1)},
    {REQ(CASHITEM_PURCHASE(1, "gem", "receipt", "signature")), 121, 7585, Z, 122,
        has().text("gem", 64).u8(1).text("receipt", 512).text("signature", 512)},
    {REQ(CASHITEM_PURCHASE(1, "gem", "receipt")), 121, 7585, Z, 122, has().text("gem", 64).u8(1)},
    {REQ(CASHITEM_PURCHASE(2, "gem", "receipt")), 121, 7585, Z, 122, has().text("gem", 64).u8(2).text("receipt", 7500)},
    {REQ(CASHITEM_PURCHASE(3, "gem", "receipt")), 121, 7585, Z, 122,
        has().text("gem", 64).u8(3).text("receipt", 64).text("21474836486", 64)},
    {REQ(CASHITEM_PURCHASE(4, "gem", "order", "token")), 121, 7585, Z, 122,
        has().text("gem", 64).u8(4).text("order", 64).text("token", 3072)},
    {REQ(CASHITEM_PURCHASE(5, "gem", "order", "token")), 121, 7585, Z, 122, has().text("gem", 64).u8(5)},
    {REQ(GACHA_RUN(GACHA_3, true)), 157, 26, P, 158, has().u8(3).u8(1).u8(15).u8(6)},
    {REQ(GACHA_RUN(GACHA_VIP, true)), 157, 26, P, 158, has().u8(5).u8(0).u8(15).u8(6)},
    {REQ(GACHA_VIPGACHADATA_GET()), 159, 20, Z, 0, {}},
    {REQ(TUTORIAL_GACHA_RUN(GACHA_10, 7, 800)), 208, 25, I, 0, has().u8(10).u8(7).i16(800)},
};

// Some fields come from the fixture and not from the arguments: the forest rows send server 300,
// kOther and slot 2 of the searched enemy, and the arena result sends rank 17 and log number 98. A
// mercenary owner of -1 leaves owner and place at zero when a map is entered, but blanks all
// fields of a forest attack. A proof is cut to six characters and a zero, so "proof text" arrives
// as "proof ". The rank list turns its last argument round: 20 goes out as -20.
const Row kMapRows[] = {
    {REQ(MAP_ENTER(70000, kTeam, kOther, 4)), 37, 53, P, 40, has().i32(70000).put(kTeam).i64(kOther).u8(4)},
    {REQ(MAP_ENTER(70000, kTeam, -1, 4)), 37, 53, P, 40, has().i32(70000).put(kTeam)},
    {REQ(GUILD_RAID_MAP_ENTER(7, kTeam, kOther, 4)), 498, 50, P, 499, has().u8(7).put(kTeam).i64(kOther).u8(4)},
    {REQ(MAP_CLEAR(true, 3, 4, 5, 70000, 6)), 483, 41, P, 0,
        has().i32(70000).i64(kBattleKey ^ kMe).u8(1).u8(3).u8(4).u8(5).u8(6).i32(kSecondsFought)},
    {REQ(MAP_HEROMAP_TODAYCLEARCOUNT_INIT(7)), 45, 24, P, 46, has().i32(7)},
    {REQ(MAP_GUILDRAIDMAP_TODAYCLEARCOUNT_ADDITION(7)), 415, 24, P, 416, has().i32(7)},
    {REQ(MAP_SPECIALMAP_TODAYCLEARCOUNT_ADDITION(7)), 417, 22, P, 418, has().i16(7)},
    {REQ(SPECIALMAP_MAXCOUNT()), 381, 20, P, 382, {}},
    {WHOLE(LZYRPlayer_PACKET_REQ_MAP_CHAPTER_CLEAR(7, 2)), 554, 22, Z, 555, has().u8(7).u8(2)},
    {REQ(PROVEMAP_DATA_GET()), 379, 20, P, 380, {}},
    {REQ(PROVEMAP_DATA_SET(7, 5, 90)), 378, 28, P, 0, has().i32(7).i16(5).i16(90)},

    {REQ(TRIALSTOWER_STATUS_GET()), 161, 20, Z, 162, {}},
    {REQ(TRIALSTOWER_STATUS_INIT()), 165, 20, Z, 166, {}},
    {REQ(TRIALSTOWER_GUILD_MERCENARY_USE(kOther, 7)), 167, 32, Z, 168, has().i64(kOther).i32(7)},
    {REQ(TRIALSTOWER_REWARD_RECEIVE(14)), 171, 21, Z, 172, has().u8(14)},
    {REQ(TRIALSTOWER_LEVEL_SET(3)), 173, 21, Z, 174, has().u8(3)},
    {REQ(TRIALSTOWER_FIXED_REWARD_INIT(2)), 175, 21, Z, 176, has().u8(2)},
    {WHOLE(LZYRPlayer_PACKET_REQ_TRIALSTOWER_REPEAT_REWARD_RECEIVE(7)), 516, 21, P, 517, has().u8(7)},
    {WHOLE(LZYRPlayer_PACKET_REQ_TRIALSTOWER_DECK_INIT(7)), 518, 21, P, 519, has().u8(7)},

    {REQ(MYSTERIOUSFOREST_GATHER_STATUS_GET()), 177, 20, Z, 0, {}},
    {REQ(MYSTERIOUSFOREST_GATHER_START(kTeam, 1, 2, 3)), 183, 43, I, 184, has().u8(1).u8(2).u8(3).put(kTeam)},
    {WHOLE(ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_END(3)), 187, 21, I, 188, has().u8(3)},
    {WHOLE(ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_END(4)), 187, 21, I, 188, {}},
    {REQ(MYSTERIOUSFOREST_ENEMY_SEARCH()), 189, 20, Z, 190, {}},
    {REQ(MYSTERIOUSFOREST_ATTACK_START(kTeam, kOther, 4)), 191, 60, I, 192,
        has().i16(300).i64(kOther).u8(2).put(kTeam).i64(kOther).u8(4)},
    {REQ(MYSTERIOUSFOREST_ATTACK_START(kTeam, -1, 4)), 191, 60, I, 192, {}},
    {REQ(MYSTERIOUSFOREST_ATTACK_RESULT(true, kOwn, kLeft)), 193, 161, I, 194,
        has().i16(300).i64(kOther).u8(2).u8(1).put(kOwn[0]).zeros(14).put(kOwn[2]).zeros(28).i64(99).u8(3).put(kLeft)},
    {REQ(MYSTERIOUSFOREST_ATTACK_WIN_RESULT_RECEIVE()), 195, 20, Z, 196, {}},
    {REQ(MYSTERIOUSFOREST_STAMINA_CHARGE()), 198, 20, Z, 199, {}},
    {REQ(MYSTERIOUSFOREST_ATTACKED_RECORD_LIST()), 200, 20, Z, 0, {}},

    {REQ(PVP_STATUS_GET(4)), 123, 21, Z, 124, has().u8(4)},
    {REQ(PVP_DECK_SETTING(4, kTeam)), 455, 41, Z, 456, has().u8(4).put(kTeam)},
    {REQ(PVP_ENEMY_LIST(4)), 457, 21, Z, 0, has().u8(4)},
    {REQ(PVP_ATTACK_BEGIN(1, kTeam, kOther, 7)), 459, 53, Z, 460, has().u8(1).put(kTeam).i64(kOther).i32(7)},
    {REQ(PVP_STAMINA_CHARGE(2)), 474, 21, P, 475, has().u8(2)},
    {REQ(PVP12_ATTACK_END(2, true, "proof text")), 461, 61, Z, 462,
        has().u8(2).u8(1).i64(kBattleKey ^ kKey ^ kMe).i64(kOther).i32(17).i64(98).i32(kSecondsFought)
            .text("proof ", 7)},
    {REQ(PVP12_RECORD(2)), 464, 21, P, 0, has().u8(2)},
    {REQ(PVP12_RANK_PLAYERLIST(1, 3, 20)), 468, 26, P, 0, has().u8(1).u8(3).i32(-20)},
    {REQ(PVP12_RANK_PLAYER_DECKSETTING_GET(1, kOther, 7)), 472, 34, P, 0, has().u8(1).u8(3).i64(kOther).i32(7)},
    {REQ(PVP3_RANK_PLAYERLIST(7)), 506, 21, P, 0, has().u8(7)},
};

// Requests about a running war put the 16 bytes of kWar first, taken from the key that the fixture
// has set. The longest is the attack result: 4 + 16 + 16 + 1 + 1 + 8 + 8 + 70 + 70 = 194, the last
// two being five hero entries of 14 bytes for each side. An empty notice is a valid request and
// keeps its identity, as does waiting for raid map 0.
const Row kGuildRows[] = {
    {REQ(GUILD_DATA()), 214, 28, Z, 215, {}},
    {REQ(GUILD_EMBLEMLIST()), 216, 20, Z, 0, {}},
    {REQ(GUILD_CREATE(40, 1, "Owls", {1, 2, 3})), 220, 67, Z, 221,
        has().i16(40).u8(1).text("Owls", 32).i32(1).i32(2).i32(3)},
    {REQ(GUILD_LIST_FOR_JOIN()), 222, 20, Z, 0, {}},
    {REQ(GUILD_SEARCH("Owls")), 226, 52, Z, 0, has().text("Owls", 32)},
    {REQ(GUILD_JOIN(kOther)), 230, 28, Z, 231, has().i64(kOther)},
    {REQ(GUILD_JOIN_REQUEST(kOther)), 232, 28, Z, 0, has().i64(kOther)},
    {REQ(GUILD_JOIN_REQUEST_LIST()), 234, 20, Z, 0, {}},
    {REQ(GUILD_JOIN_ALLOW(kOther)), 238, 28, Z, 0, has().i64(kOther)},
    {REQ(GUILD_JOIN_REJECT(kOther)), 240, 28, Z, 0, has().i64(kOther)},
    {REQ(GUILD_WITHDRAWL()), 242, 20, Z, 0, {}},
    {REQ(GUILD_KICKOUT(kOther)), 244, 28, Z, 0, has().i64(kOther)},
    {REQ(GUILD_NOTICE_SET("Hello")), 246, 148, Z, 0, has().text("Hello", 128)},
    {REQ(GUILD_NOTICE_SET("")), 246, 148, Z, 0, {}},
    {REQ(GUILD_JOIN_OPTION_SETTING(1, 300)), 248, 23, Z, 0, has().u8(1).i16(300)},
    {REQ(GUILD_POSITION_CHANGE(kOther, 3)), 250, 29, Z, 0, has().i64(kOther).u8(3)},
    {WHOLE(ZYRPLAYER_PACKET_REQ_GUILD_EMBLEM_CHANGE({1, 2, 3})), 252, 32, Z, 253, has().i32(1).i32(2).i32(3)},
    {REQ(GUILD_MEMBER_LIST(kOther)), 254, 28, Z, 0, has().i64(kOther)},
    {REQ(GUILD_MERCENARY_REGISTER(7)), 258, 24, Z, 0, has().i32(7)},
    {REQ(GUILD_MERCENARY_REWARD_RECEIVE(7)), 260, 24, Z, 261, has().i32(7)},
    {REQ(GUILD_MERCENARY_CHARACTER_LIST()), 262, 20, Z, 0, {}},
    {REQ(GUILD_REINFORCEMENT(7)), 266, 21, Z, 267, has().u8(7)},
    {REQ(GUILD_CHURCH_BLESS(7, kOther)), 268, 29, Z, 269, has().u8(7).i64(kOther)},
    {REQ(GUILD_CHURCH_BLESSED_REWARD_RECEIVE()), 271, 20, Z, 272, {}},
    {REQ(GUILD_LOG_LIST()), 342, 20, Z, 0, {}},
    {REQ(GUILDCHATMSG_LIST()), 336, 20, Z, 0, {}},

    {REQ(GUILD_RAID_MAP_OPEN(7)), 422, 21, Z, 423, has().u8(7)},
    {REQ(GUILD_RAID_ORDER(7)), 420, 24, Z, 421, has().i32(7)},
    {REQ(GUILD_RAID_MAP_INFO_LIST()), 424, 20, Z, 446, {}},
    {REQ(GUILD_RAID_MAP_ENTER_WAIT(7)), 428, 21, P, 429, has().u8(7)},
    {REQ(GUILD_RAID_MAP_ENTER_WAIT(0)), 428, 21, P, 429, {}},
    {REQ(GUILD_RAID_MAP_END(7, kOther, "proof text")), 433, 48, Z, 434,
        has().u8(7).i64(kBattleKey ^ kMe).i64(kOther).i32(kSecondsFought).text("proof ", 7)},
    {REQ(GUILD_RAID_DAMAGE_RANK_LIST(7)), 435, 21, Z, 438, has().u8(7)},
    {REQ(GUILD_RAID_REWARD_LIST()), 439, 20, P, 0, {}},
    {REQ(GUILD_RAID_ORDER_LIST()), 443, 20, P, 0, {}},

    {REQ(GUILDWAR_STATUS_BASIC()), 274, 20, Z, 0, {}},
    {REQ(GUILDWAR_STATUS_DETAIL({3, 4})), 276, 36, Z, 277, has().i64(3).i64(4)},
    {REQ(GUILDWAR_FIND_ENEMY()), 288, 20, Z, 0, {}},
    {REQ(GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET()), 290, 20, Z, 0, {}},
    {REQ(GUILDWAR_DEFENSEPLAYER_DECK_SETTING_REGISTER(6, kTeam)), 294, 41, Z, 295, has().u8(6).put(kTeam)},
    {REQ(GUILDWAR_DEFENSEPLAYER_DECK_SETTING_UNREGISTER(kOther, 6)), 297, 29, Z, 298, has().i64(kOther).u8(6)},
    {REQ(GUILDWAR_STAMINA_BUY(7)), 300, 21, Z, 301, has().u8(7)},
    {REQ(GUILDWAR_START_CLICK(kOther, 7, 8)), 303, 36, Z, 304, has().i64(kOther).i32(7).i32(8)},
    {REQ(GUILDWAR_BUFF_BUY(4)), 305, 37, Z, 306, has().put(kWar).u8(4)},
    {REQ(GUILDWAR_USECHARACTER_SETTING(kWarTeam)), 308, 76, Z, 309, has().put(kWar).put(kWarTeam)},
    {REQ(GUILDWAR_CASTLE_DECK_SETTING_CHANGE(6, kTeam)), 311, 57, Z, 312, has().put(kWar).u8(6).put(kTeam)},
    {REQ(GUILDWAR_CHARACTERS_REBIRTH(kWarTeam)), 314, 76, Z, 315, has().put(kWar).put(kWarTeam)},
    {REQ(GUILDWAR_ATTACK_START(6, 0, kTeam)), 317, 65, Z, 318, has().put(kWar).u8(6).i64(0).put(kTeam)},
    {REQ(GUILDWAR_ATTACK_END(true, 6, kOther, kEnemies, kOwn)), 320, 194, Z, 321,
        has().put(kWar).u8(1).u8(6).i64(kOther).i64(kMe).put(kEnemies).put(kOwn)},
    {REQ(GUILDWAR_HISTORY_BASIC()), 328, 20, Z, 0, {}},
    {REQ(GUILDWAR_HISTORY_DETAIL(kOther)), 332, 28, Z, 335, has().i64(kOther)},
    {REQ(GUILDWAR_LASTWAR_RESULT()), 324, 36, Z, 327, has().put(kWar)},
};

// A daily bonus number is cut to one byte, so 300 goes out as 44. A gift number of -1 sets the
// extra byte behind it. A chat message of kind 2 carries 40 bytes for the receiver before its
// text, and the receiver's name is taken off the text: "Bob how are you" becomes "how are you". If
// the text is shorter than the name, just the kind is sent.
const Row kAccountRows[] = {
    {REQ(PUSHDEVICE_ONOFF_OPTION_SET(kOther)), 35, 28, Z, 0, has().i64(kOther)},
    {REQ(WITHDRAWAL()), 413, 20, Z, 414, {}},
    {REQ(TUTORIAL_INDEX_SET(7, 800, true)), 206, 24, I, 0, has().u8(7).i16(800).u8(1)},
    {REQ(APPREVIEW()), 360, 20, P, 0, {}},
    {REQ(BANNERLIST()), 591, 21, P, 0, has().u8(1)},
    {REQ(EVENTLIST()), 366, 20, P, 369, {}},
    {REQ(SUBSTANTIAL_ENDTIME()), 481, 20, P, 0, {}},
    {REQ(PROFILE_NICKNAME_CHANGE("Bob")), 147, 52, Z, 148, has().text("Bob", 32)},
    {REQ(PROFILE_IMAGE_CHANGE(7)), 149, 24, Z, 0, has().i32(7)},
    {REQ(PROFILE_IMAGEFRAME_CHANGE(7)), 151, 21, Z, 0, has().u8(7)},
    {WHOLE(LZYRPlayer_PACKET_REQ_PROFILE_INTRODUCE_CHANGE("Hi")), 153, 148, Z, 154, has().text("Hi", 128)},
    {WHOLE(LZYRPlayer_PACKET_REQ_PROFILE_TIME_UPDATE()), 155, 20, Z, 0, {}},
    {WHOLE(ZYRPlayer_PACKET_DATA_TRACKING(7)), 357, 21, P, 0, has().u8(7)},

    {REQ(MAILBOX_MESSAGE_DELETE(kOther)), 104, 29, P, 0, has().i64(kOther)},
    {REQ(MAILBOX_GIFT_RECEIVE(kOther)), 105, 29, Z, 106, has().i64(kOther)},
    {REQ(MAILBOX_GIFT_RECEIVE(-1)), 105, 29, Z, 106, has().i64(-1).u8(1)},
    {REQ(MAILBOX_MESSAGE_SEND(kOther, "Hi")), 107, 2228, Z, 0, has().i64(kOther).text(" ", 200).text("Hi", 2000)},
    {REQ(MAILBOX_SEND_PLAYER_LIST()), 109, 20, P, 0, {}},

    {REQ(DAILYBONUS_RECEIVE(300)), 89, 21, P, 90, has().u8(44)},
    {REQ(DAILYBONUS_FOR_BEGINNER_RECEIVE(7)), 91, 21, P, 92, has().u8(7)},
    {REQ(DAILY_SPECIAL_BONUS_RECEIVE(7)), 93, 21, P, 94, has().u8(7)},
    {REQ(DAILYCRYSTAL_FOR_BEGINNER_RECEIVE(7)), 479, 21, P, 480, has().u8(7)},
    {REQ(DAILYQUEST_REWARD_RECEIVE(7)), 113, 21, Z, 114, has().u8(7)},
    {REQ(MISSION_REWARD_RECEIVE(7)), 115, 21, Z, 116, has().u8(7)},
    {REQ(LEVELUP_MISSION_REWARD_RECEIVE()), 117, 20, Z, 118, {}},
    {REQ(HISTORICALARCHIVE_REWARD_RECEIVE(7, 8)), 386, 22, Z, 387, has().u8(7).u8(8)},
    {WHOLE(LZYRPlayer_PACKET_REQ_FBINVITE_STATE()), 598, 20, Z, 0, {}},
    {WHOLE(LZYRPlayer_PACKET_REQ_APPLINK_REWARD_RECEIVE(7)), 600, 24, Z, 601, has().i32(7)},

    {WHOLE(LZYRPlayer_PACKET_REQ_COMMUNITY_SEARCH_PLAYER("Bob")), 559, 52, Z, 562, has().text("Bob", 32)},
    {WHOLE(LZYRPlayer_PACKET_REQ_COMMUNITY_RELATIONSHIP_REQUEST_PLAYER_LIST()), 563, 20, Z, 566, {}},
    {WHOLE(LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_WITHDRAW(kOther)), 577, 28, Z, 578, has().i64(kOther)},
    {WHOLE(LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_PLAYER_LIST()), 573, 20, Z, 576, {}},
    {WHOLE(LZYRPlayer_PACKET_REQ_COMMUNITY_FRIENDS_SPECIFIC_INFO(kOther)), 579, 28, Z, 580, has().i64(kOther)},
    {WHOLE(LZYRPlayer_PACKET_REQ_COMMUNITY_SOCIAL_COUNT_INFO()), 585, 20, Z, 586, {}},

    {REQ(RESTAURANT_FOOD_ITEM_ADD(7, 5)), 399, 25, P, 400, has().i32(7).u8(5)},
    {REQ(RESTAURANT_FOOD_COOKING_START(7)), 401, 24, Z, 402, has().i32(7)},
    {REQ(RESTAURANT_FOOD_QUICK_COOKING_START(7)), 403, 24, Z, 404, has().i32(7)},
    {REQ(RESTAURANT_FOOD_COOKING_REWARD(7, 4)), 405, 25, Z, 406, has().i32(7).u8(4)},
    {REQ(RESTAURANT_FOOD_INIT(7)), 407, 24, Z, 408, has().i32(7)},
    {REQ(RESTAURANT_FOOD_REVIVAL(7)), 409, 24, Z, 410, has().i32(7)},
    {REQ(RESTAURANT_EXCHANGE_INFO()), 526, 21, Z, 0, has().u8(2)},
    {REQ(RESTAURANT_EXCHANGE_COST_INFO()), 530, 20, Z, 0, {}},

    {REQ(CHATMSG_SEND(1, "Hi", nullptr)), 340, 556, Z, 0,
        has().u8(1).zeros(4).i64(kMe).text("Ann", 32).text("Hi", 451)},
    {REQ(CHATMSG_SEND(2, "Bob how are you", "Bob")), 340, 556, Z, 0,
        has().u8(2).zeros(4).i64(kMe).text("Ann", 32).i64(0).text("Bob", 32).text("how are you", 451)},
    {REQ(CHATMSG_SEND(2, "Bo", "Bob")), 340, 556, Z, 0, has().u8(2)},
    {REQ(QA_REGISTER("Why?")), 349, 520, Z, 0, has().text("Why?", 500)},
    {REQ(QA_LIST()), 351, 20, Z, 0, {}},
    {REQ(REDEEMCODE_RECEIVE("ABC")), 355, 52, Z, 0, has().text("ABC", 32)},
    {REQ(RANKING(9, 7)), 210, 25, Z, 0, has().u8(9).i32(7)},
};

// Arguments that make no sense: zeros go out.
const struct { Call call; int id, length; } kRefused[] = {
    {REQ(ITEM_SELL(7, 0)), 47, 34},
    {WHOLE(ZYRplayer_ZYRPlayer_PACKET_REQ_ITEM_RANDOMBOX_USE(7, 101)), 59, 25},
    {REQ(CHARACTER_EQUIPITEM_REINFORCEMENT_VIP(7, 6)), 65, 25},
    {REQ(CASHITEM_PURCHASE(1, "", "receipt", "signature")), 121, 7585},
    {REQ(MAP_ENTER(7, kTeam, kOther, 5)), 37, 53},
    {REQ(GUILD_RAID_MAP_ENTER(7, kTeam, kOther, 5)), 498, 50},
    {REQ(TRIALSTOWER_REWARD_RECEIVE(15)), 171, 21},
    {REQ(TRIALSTOWER_LEVEL_SET(4)), 173, 21},
    {REQ(PVP_STATUS_GET(0)), 123, 21},
    {REQ(PVP12_RECORD(5)), 464, 21},
    {REQ(GUILD_CREATE(40, 1, "Owls", {1, 0, 3})), 220, 67},
    {REQ(GUILD_SEARCH(nullptr)), 226, 52},
    {REQ(GUILD_JOIN(-kOther)), 230, 28},
    {REQ(GUILD_POSITION_CHANGE(kOther, 4)), 250, 29},
    {REQ(GUILD_RAID_MAP_END(7, -1, "proof")), 433, 48},
    {REQ(GUILDWAR_START_CLICK(kOther, 7, 0)), 303, 36},
    {REQ(GUILDWAR_BUFF_BUY(5)), 305, 37},
    {REQ(GUILDWAR_ATTACK_START(7, kOther, kTeam)), 317, 65},
    {REQ(MAILBOX_MESSAGE_SEND(0, "Hi")), 107, 2228},
    {REQ(RESTAURANT_FOOD_INIT(0)), 407, 24},
    {REQ(RANKING(10, 7)), 210, 25},
};

// Arguments that make no request at all.
const Call kSilent[] = {
    REQ(SHOP_PURCHASE_ITEM_LIST(SHOP_TYPE_COUNT)),
    REQ(SHOP_PURCHASE_ITEM_LIST_REFRESH(SHOP_TYPE_COUNT)),
    REQ(SHOP_PURCHASE_ITEM(SHOP_TYPE_COUNT, 7, 8)),
    REQ(SHOP_VIP_SECRETSHOP_OPEN(7)),
    REQ(GACHA_RUN(static_cast<E_GACHA_TYPE>(11), false)),
    REQ(TUTORIAL_GACHA_RUN(GACHA_1, 7, -1)),
    REQ(MAP_ENTER(0, kTeam, 0, 0)),
    REQ(MAP_HEROMAP_TODAYCLEARCOUNT_INIT(0)),
    REQ(PROVEMAP_DATA_SET(7, 6, 90)),
    REQ(GUILD_RAID_MAP_ENTER(0, kTeam, 0, 0)),
    REQ(GUILD_RAID_MAP_OPEN(0)),
    REQ(GUILD_RAID_ORDER(0)),
    REQ(TUTORIAL_INDEX_SET(7, -1, true)),
    REQ(DAILYBONUS_RECEIVE(-1)),
    REQ(CHATMSG_SEND(2, "Bob hi", "")),
    REQ(CHATMSG_SEND(4, "Hi", nullptr)),
};
// clang-format on

class SixthStep : public Guidance {
public:
    // A fixed step of the guidance, so that the gacha rows can expect 6 in their fourth field
    // whatever the real guidance would say.
    int getIdxCurStep() override { return 6; }
};

// Holds everything that the tables take for granted. A value changed here, such as rank 17, server
// 300 or the name of the player, has to be changed in the rows that expect it too.
class GameRequest : public HubTest {
protected:
    GameRequest()
    {
        // With the device clock standing still, the time between entering a map and reporting its
        // end is exactly kSecondsFought, however long the test takes.
        CLocalTimer::setDeviceClock([] { return std::time_t{1500000000}; });
        install(&lesson);
        connectToGame();
        hub->setLocaleString("en");
        signIn(kMe, kKey);
        player().SetNickName("Ann");
        player().pvp.battleKey = kBattleKey;
        hub->SetGuildWarKey(kWar);
        hub->setPVPTargetPlayerUnique(kOther);
        hub->setPVPTargetPlayerRank(17);
        // The forest requests read their enemy from the last search, which is empty until it is
        // filled here. 300 does not fit into one byte, so the two bytes of the server number are
        // both checked.
        auto& enemy = player().forest.searched.emplace().enemy;
        enemy.serverNumber = 300;
        enemy.player.uniqueNumber = kOther;
        enemy.gather.slot = 2;
    }
    ~GameRequest() override
    {
        // The body of the destructor runs before the members are destroyed, so the guidance is
        // taken out while lesson still exists. The clock is put back for the tests that follow.
        install(static_cast<Guidance*>(nullptr));
        CLocalTimer::setDeviceClock(nullptr);
    }

    Player& player() { return *hub->GetPlayer(); }

    // Requests write to some of this state themselves, so it is renewed before each one. A forest
    // attack, for example, stores its own mercenary and place; without the reset the result row
    // behind it would send -1 and 4 instead of 99 and 3. Entering a map likewise sets the entry
    // time to now, which would turn 30 seconds into 0.
    void call(Call request)
    {
        sl64BattleClearKey = kBattleKey;
        sl64PVP1LogUniqueNumber = 98;
        sl64GuildMercenaryCharacter_PlayerUniqueNumber = 99;
        ucGuildMercenarayCharacterDeckIndex = 3;
        player().setMapEnterTimeT(Player::getCurrentTimeT() - kSecondsFought);
        // Ends the wait that the request before may have begun. While a reply is awaited, other
        // requests can be held back, and the next row would find no packet.
        hub->on_received_wait_packet();
        request(*hub);
    }

    // Builds the expected payload from the identity, the fields unless the row is to be blank, and
    // zeros up to the length. Identity and fields together must not exceed the length less 4, as
    // the difference is unsigned.
    void expect(const Row& row, const PacketWriter& identity, bool isBlank = false)
    {
        SCOPED_TRACE(row.id);
        PacketWriter payload = identity;
        if (!isBlank)
            payload.raw(row.fields.data(), row.fields.size());
        payload.zeros(static_cast<std::size_t>(row.length) - 4 - payload.size());
        call(row.call);
        const auto packets = sent();
        // A failed assertion leaves only this function, so the loops that call it go on with the
        // next row. The trace above names the packet.
        ASSERT_EQ(packets.size(), 1u);
        EXPECT_EQ(packets[0].id, row.id);
        EXPECT_EQ(hex(payloadOf(packets[0])), hex(payload));
        // Checked for blank packets as well: a request that sends zeros still waits for its reply.
        EXPECT_EQ(hub->getNetDelayedCmd(), row.awaitedReply);
    }

    // sent() hands over what has gone out since it was last asked, so ask for the payload once
    // after each request. at(0) throws if nothing was sent.
    std::string payload() { return hex(payloadOf(sent().at(0))); }

    SixthStep lesson;
};

// The 16 bytes that most payloads begin with: number first, then key.
PacketWriter identity()
{
    return PacketWriter().i64(kMe).i64(kKey);
}

TEST_F(GameRequest, WritesItsFieldsBehindTheIdentity)
{
    // Spans let the four tables, which differ in length, run through one loop. A new table has to
    // be added here and in the next test.
    for (const std::span<const Row> rows : {std::span<const Row>(kHeroRows), {kMapRows}, {kGuildRows}, {kAccountRows}})
        for (const Row& row : rows)
            expect(row, identity());
}

TEST_F(GameRequest, WithHalfAnIdentityFollowsItsRule)
{
    // The key is missing. Just the rows with rule P still show the account number, and those with
    // rule Z lose their fields too, while the length and the awaited reply stay the same.
    signIn(kMe, 0);
    for (const std::span<const Row> rows : {std::span<const Row>(kHeroRows), {kMapRows}, {kGuildRows}, {kAccountRows}})
        for (const Row& row : rows)
            expect(row, PacketWriter().i64(row.rule == P ? kMe : 0).i64(0), row.rule == Z);
}

TEST_F(GameRequest, WithSenselessArgumentsIsBlankOrNotSent)
{
    for (const auto& row : kRefused) {
        SCOPED_TRACE(row.id);
        call(row.call);
        const auto packets = sent();
        ASSERT_EQ(packets.size(), 1u);
        EXPECT_EQ(packets[0].id, row.id);
        // Not even the identity is sent. An arena status request for kind 0 has length 21 and so
        // must carry 17 zeros.
        EXPECT_EQ(payloadOf(packets[0]), std::string(static_cast<std::size_t>(row.length) - 4, '\0'));
    }
    for (std::size_t i = 0; i < std::size(kSilent); ++i) {
        // Here no packet may appear, not even a blank one. The trace is the index in the table, as
        // there is no packet number to name.
        call(kSilent[i]);
        EXPECT_EQ(sentIds(), "") << i;
    }
}

TEST_F(GameRequest, SomeKeepTheIdentityElsewhere)
{
    // These two do not fit the tables, where the identity comes first. A sale leaves eight zeros
    // before it, and the mailbox list puts a single byte there.
    hub->ZYRPlayer_PACKET_REQ_ITEM_SELL(7, 8);
    EXPECT_EQ(payload(), hex(PacketWriter().zeros(8).i64(kMe).i64(kKey).i32(7).i16(8)));
    hub->ZYRPlayer_PACKET_REQ_MAILBOX_LIST();
    EXPECT_EQ(payload(), hex(PacketWriter().u8(2).i64(kMe).i64(kKey)));
    signIn(kMe, 0);
    hub->ZYRPlayer_PACKET_REQ_MAILBOX_LIST();
    EXPECT_EQ(payload(), hex(PacketWriter().u8(2).i64(kMe).i64(0)));
    // For the mailbox list the account number decides: without the key it still sends 2 and the
    // number, but with the key alone all 17 bytes are zero.
    signIn(0, kKey);
    hub->ZYRPlayer_PACKET_REQ_MAILBOX_LIST();
    EXPECT_EQ(payload(), hex(PacketWriter().zeros(17)));
}

TEST_F(GameRequest, TheDataLoadHidesTheIdentity)
{
    hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    std::string expected(identity().data(), 16);
    // The number is combined with the cipher key by exclusive or, byte by byte. The account key is
    // then combined with the result and not with the plain number, so byte 8 depends on the
    // changed byte 0. The second loop must therefore come after the first.
    for (std::size_t i = 0; i < 8; ++i)
        expected[i] = static_cast<char>(expected[i] ^ LQuindle::LSecurity::key()[i]);
    for (std::size_t i = 8; i < 16; ++i)
        expected[i] = static_cast<char>(expected[i] ^ expected[i - 8]);
    EXPECT_EQ(payload(), hex(expected));
}

TEST_F(GameRequest, ASaleKeepsTheTenEntriesThatItSends)
{
    std::vector<GameContext::_SELL_ITEM> items;
    for (int i = 1; i <= 12; ++i)
        items.push_back({i, static_cast<std::int16_t>(10 * i)});
    // Twelve entries go in and ten are sent: the 2 from the call, the number of entries, then ten
    // item numbers of four bytes. The counts are not in the packet. They stay in vectItemsToSell,
    // which must be cut to the same ten; its last entry is item 10 with a count of 100.
    hub->ZYRPlayer_PACKET_REQ_ITEMS_SELL(items, 2);
    PacketWriter ten;
    for (int i = 1; i <= 10; ++i)
        ten.i32(i);
    EXPECT_EQ(payload(), hex(identity().u8(2).u8(10).raw(ten.data(), 40)));
    ASSERT_EQ(vectItemsToSell.size(), 10u);
    EXPECT_EQ(vectItemsToSell[9].count, 100);

    hub->on_received_wait_packet();
    signIn(kMe, 0);
    hub->ZYRPlayer_PACKET_REQ_ITEMS_SELL({{7, 1}}, 2);
    // With half an identity, the 16 bytes and the 2 behind them are zero, but the list is still
    // sent: one entry, item 7, and 36 bytes for the nine empty places.
    EXPECT_EQ(payload(), hex(PacketWriter().zeros(17).u8(1).i32(7).zeros(36)));
}

TEST_F(GameRequest, AWeaponTakesTheFirstFiveMaterials)
{
    // Six are selected, and the sixth, {11, 12}, must be missing from the packet. Each material
    // takes six bytes, four for its number and two for its count.
    player().selections.reinforcementMaterials = {{1, 2}, {3, 4}, {5, 6}, {7, 8}, {9, 10}, {11, 12}};
    PacketWriter materials;
    materials.u8(5).i32(1).i16(2).i32(3).i16(4).i32(5).i16(6).i32(7).i16(8).i32(9).i16(10);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_UPGRADE(7);
    EXPECT_EQ(payload(), hex(identity().i32(7).raw(materials.data(), materials.size())));
    hub->on_received_wait_packet();
    signIn(kMe, 0);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_UPGRADE(7);
    // Half an identity blanks the first 20 bytes, which include the weapon's hero number 7, but
    // the materials are written all the same.
    EXPECT_EQ(payload(), hex(PacketWriter().zeros(20).raw(materials.data(), materials.size())));
}

TEST_F(GameRequest, ARaidBuffNeedsASpotATimeAndAPlayer)
{
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_BUFF_USE(7, 3, 600);
    EXPECT_EQ(payload(), hex(identity().u8(7).u8(3).i32(600)));
    hub->on_received_wait_packet();
    // Spot 0 blanks the six bytes of the fields and keeps the identity. The duration of 500 is
    // stored nevertheless.
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_BUFF_USE(0, 3, 500);
    EXPECT_EQ(payload(), hex(identity().zeros(6)));
    EXPECT_EQ(siGuildRaidBuffDuration, 500);
    hub->on_received_wait_packet();
    signIn(kMe, 0);
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_BUFF_USE(7, 3, 600);
    // The account number stays and the rest is zero, 8 bytes for the key and 6 for the fields.
    // None of the three rules does this, which is why the request is not in a table.
    EXPECT_EQ(payload(), hex(PacketWriter().i64(kMe).zeros(14)));
}

TEST_F(GameRequest, OnlyABeginnerSummonsWithTheTutorial)
{
    // With five heroes the player no longer counts as a beginner. The summon sends its kind and
    // zeros where the gacha rows of the table, sent by a player without heroes, have 15 and 6.
    for (int id = 1; id <= 5; ++id) {
        ST_Character hero;
        hero.id = id;
        player().Add_Character(hero);
    }
    hub->ZYRPlayer_PACKET_REQ_GACHA_RUN(GACHA_1, false);
    EXPECT_EQ(payload(), hex(identity().u8(1).zeros(5)));
}

TEST_F(GameRequest, AForestDeckTravelsWhole)
{
    // The last hero of the deck and a late weapon option are filled, so a copy that stops early is
    // noticed. The 551 bytes are one for the slot and 550 for the deck.
    std::array<ST_Character, kDeckSize> deck;
    deck[4].id = 7;
    deck[4].weaponOptions[11].value = 8;
    hub->ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(deck, 3);
    EXPECT_EQ(payload(), hex(identity().u8(3).put(deck)));
    hub->on_received_wait_packet();
    // Slot 4 is refused: the identity goes out and the slot and the whole deck are zeros, at full
    // length.
    hub->ZYRPlayer_E_LZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_GATHER_DECK_ALTER(deck, 4);
    EXPECT_EQ(payload(), hex(identity().zeros(551)));
}

TEST_F(GameRequest, ListsAreAsLongAsTheirEntries)
{
    using Players = std::span<const std::int64_t>;
// Gives the community requests one signature so that they can stand in a table. The parameter is a
// span, which lets the test pass any number of players from one vector.
#define LIST(NAME) [](GameContext& context, Players list) { context.LZYRPlayer_PACKET_REQ_COMMUNITY_##NAME(list); }
    const struct {
        void (*send)(GameContext&, Players);
        // zeros is the number of empty bytes between the identity and the count; just the
        // rejection has them, eight.
        int id, reply, zeros;
    } cases[] = {
        {LIST(RELATIONSHIP_REQUEST), 567, 568, 0},
        {LIST(RELATIONSHIP_ACCEPT), 569, 570, 0},
        {LIST(RELATIONSHIP_REJECT), 571, 572, 8},
        {LIST(SOCIAL_REWARD_RECEIVE), 581, 582, 0},
        {LIST(SOCIAL_CONNECT_REQUEST), 583, 584, 0},
    };
    const std::vector<std::int64_t> players(60, kOther);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        const auto send = [&](std::size_t count) {
            // Each case sends several times, so the wait for the reply must be ended every time
            // before the next packet can be expected.
            hub->on_received_wait_packet();
            c.send(*hub, Players(players).first(count));
            EXPECT_EQ(hub->getNetDelayedCmd(), c.reply);
            const auto packets = sent();
            EXPECT_EQ(packets.at(0).id, c.id);
            return hex(payloadOf(packets.at(0)));
        };
        const auto zeros = static_cast<std::size_t>(c.zeros);
        // Nothing is padded here: two players make 16 + 1 + 16 bytes, or eight more for a
        // rejection. Sixty players are cut to fifty, which are 400 bytes, and the count says 50 as
        // well.
        EXPECT_EQ(send(2), hex(identity().zeros(zeros).u8(2).i64(kOther).i64(kOther)));
        EXPECT_EQ(send(60), hex(identity().zeros(zeros).u8(50).raw(players.data(), 400)));
        // An empty list is sent with its identity and a count of 0, except for the social reward,
        // which blanks the identity too.
        const bool needsPlayers = c.id == 581;
        EXPECT_EQ(send(0), hex((needsPlayers ? PacketWriter().zeros(16) : identity()).zeros(zeros + 1)));
        signIn(kMe, 0);
        // With half an identity the players are dropped and the packet shrinks to zeros for the
        // identity, the gap and the count. The full identity is then restored for the next case.
        EXPECT_EQ(send(2), hex(PacketWriter().zeros(17 + zeros)));
        signIn(kMe, kKey);
    }

    std::vector<std::int64_t> robberies(40);
    // Forty numbers that follow one another, so a wrong order or a wrong starting place is seen.
    // The limit is 32 here, which gives 32 * 8 = 256 bytes, and both requests must send the same
    // payload under their own numbers.
    std::iota(robberies.begin(), robberies.end(), kOther);
    const std::string all = hex(identity().u8(32).raw(robberies.data(), 256));
    hub->on_received_wait_packet();
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_RECEIVE(robberies);
    hub->on_received_wait_packet();
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACKED_RECORD_REWARD_ALL_RECEIVE(robberies);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 2u);
    EXPECT_EQ(packets[0].id, 204);
    EXPECT_EQ(packets[1].id, 514);
    EXPECT_EQ(hex(payloadOf(packets[0])), all);
    EXPECT_EQ(hex(payloadOf(packets[1])), all);
}

TEST_F(GameRequest, BatchesAreSplitAndAwaitedOnce)
{
    // 130 is two more than one packet holds, and 51 is one more than the soul stones' limit of 50,
    // so both must split. The 50 exchange materials fit exactly and must not bring an empty second
    // packet.
    player().selections.reinforcementMaterials.assign(130, {7, 8});
    player().selections.soulStones.assign(51, {9, 1});
    const std::vector<ST_Point> materials(50, {1, 2, 3});
    player().selections.exchangeMaterials = materials;

    hub->ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_BEGIN(7, 5);
    // The wait for 64 begins with the first packet of the batch, yet the parts and the end that
    // belong to it still go out. The soul stones are a different request and are held back until
    // that wait is over.
    EXPECT_EQ(hub->getNetDelayedCmd(), 64);
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_ADD();
    hub->ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_END();
    hub->ZYRPlayer_PACKET_REQ_SOULSTONE_DIVIDE(1); // while the other reply is awaited: nothing
    auto packets = sent();
    ASSERT_EQ(packets.size(), 4u);
    EXPECT_EQ(hex(payloadOf(packets[0])), hex(identity().i32(7).u8(5)));
    // A full part: 4 + 16 + 1 + 128 * 6 = 789. The next one holds the remaining two materials and
    // has the same length, with 126 empty places of six bytes.
    EXPECT_EQ(packets[1].length, 789);
    EXPECT_EQ(hex(payloadOf(packets[2])), hex(identity().u8(2).i32(7).i16(8).i32(7).i16(8).zeros(126 * 6)));
    EXPECT_EQ(packets[3].id, 63);
    EXPECT_EQ(hex(payloadOf(packets[3])), hex(identity()));

    hub->on_received_wait_packet();
    // One call sends the whole batch: a beginning, 50 stones, the one left over, and an end that
    // carries the argument.
    hub->ZYRPlayer_PACKET_REQ_SOULSTONE_DIVIDE(1);
    EXPECT_EQ(hub->getNetDelayedCmd(), 547);
    packets = sent();
    ASSERT_EQ(packets.size(), 4u);
    EXPECT_EQ(hex(payloadOf(packets[0])), hex(identity()));
    EXPECT_EQ(hex(payloadOf(packets[2])), hex(identity().u8(1).i32(9).i16(1).zeros(49 * 6)));
    EXPECT_EQ(hex(payloadOf(packets[3])), hex(identity().u8(1)));

    hub->on_received_wait_packet();
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_BEGIN(kOther);
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_ADD();
    hub->ZYRPlayer_PACKET_REQ_RESTAURANT_EXCHANGE_END();
    EXPECT_EQ(hub->getNetDelayedCmd(), 537);
    // The exchange is sent only in the first packet, but its number is also kept in the
    // selections.
    EXPECT_EQ(player().selections.exchangeId, kOther);
    packets = sent();
    ASSERT_EQ(packets.size(), 3u);
    EXPECT_EQ(hex(payloadOf(packets[0])), hex(identity().i64(kOther)));
    EXPECT_EQ(hex(payloadOf(packets[1])), hex(identity().u8(50).raw(materials.data(), 450)));
    EXPECT_EQ(packets[2].id, 536);
}

TEST_F(GameRequest, WhatTheReplyNeedsIsKeptEvenWhenNothingIsSent)
{
    // The wait is not ended between the calls of this test, so later ones can be held back. What
    // they store must be there regardless.
    hub->ZYRPlayer_PACKET_REQ_MAP_ENTER(12, kTeam, kOther, 2);
    EXPECT_EQ(slTryingMapUnique, 12);
    EXPECT_EQ(sl64MercenaryPlayerUniqueNumber, kOther);
    // Place 2 of the team is hero 13. Place 200 does not exist and must give 0 below, without
    // reading past the team.
    EXPECT_EQ(siMercenaryCharacterUniqueNumber, 13);
    EXPECT_EQ(player().getMapEnterTimeT(), Player::getCurrentTimeT());
    hub->ZYRPlayer_PACKET_REQ_MAP_ENTER(12, kTeam, kOther, 200);
    EXPECT_EQ(siMercenaryCharacterUniqueNumber, 0) << "no such place in the team";
    // Map 0 and the team are stored before the request gives up, but the mercenary is not: its
    // owner is still kOther from the call above and not the 0 passed here.
    hub->ZYRPlayer_PACKET_REQ_GUILD_RAID_MAP_ENTER(0, {1}, 0, 0);
    EXPECT_EQ(slTryingMapUnique, 0);
    EXPECT_EQ(slCharIdList[0], 1);
    EXPECT_EQ(sl64MercenaryPlayerUniqueNumber, kOther) << "map 0 ends there";

    for (const Call request : std::initializer_list<Call>{REQ(MAP_HEROMAP_TODAYCLEARCOUNT_INIT(21)),
             REQ(MAP_GUILDRAIDMAP_TODAYCLEARCOUNT_ADDITION(21)), REQ(MAP_SPECIALMAP_TODAYCLEARCOUNT_ADDITION(21))}) {
        // Cleared each time, or the 21 of the request before would make the next check pass by
        // itself.
        slTryingMapUnique = 0;
        request(*hub);
        EXPECT_EQ(slTryingMapUnique, 21);
    }
    // Kind 9, owner -7, castle 7 and the other odd values below are chosen to differ from what the
    // fixture has set, except the target, which is kOther in both.
    hub->ZYRPlayer_PACKET_REQ_PVP_ATTACK_BEGIN(9, kTeam, kOther, 0);
    EXPECT_EQ(siPVPTargetPlayerUnique, kOther);
    hub->ZYRPlayer_PACKET_REQ_MYSTERIOUSFOREST_ATTACK_START(kTeam, -7, 4);
    EXPECT_EQ(sl64GuildMercenaryCharacter_PlayerUniqueNumber, -7);
    EXPECT_EQ(ucGuildMercenarayCharacterDeckIndex, 4);
    hub->ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_START(7, -1, kTeam);
    EXPECT_EQ(ucGuildWarCastleIndex, 7);
    hub->ZYRPlayer_PACKET_REQ_GUILDWAR_STAMINA_BUY(8);
    EXPECT_EQ(ucGuildWarStamina_TodayBuyCount, 8);
    hub->ZYRPlayer_PACKET_REQ_MAILBOX_GIFT_RECEIVE(-1);
    EXPECT_EQ(slReceiveItemUnique, -1);
}

TEST_F(GameRequest, ALeagueBattleIsToldHeroByHero)
{
    // The own hero stands in the second place and the enemy in the first. Both are expected at the
    // start of the packet, so an empty place is passed over and not sent as a gap.
    BattleEnterData battle;
    battle.own[1].slCharacterUniqueNumber = 7;
    battle.own[1].CurLifeForce = 1;
    battle.enemies[0].slCharacterUniqueNumber = 8;
    battle.enemies[0].CurLifeForce = 0;
    const auto told = [&](bool isWin) {
        hub->ZYRPlayer_PACKET_REQ_DATASET_PVPBATTLE_RESULTDATA(&battle, isWin);
        return payload();
    };
    const auto outcome = [](int own, int ownAlive, int enemy) {
        const auto byte = [](int value) { return static_cast<std::uint8_t>(value); };
        // One own hero and one enemy take 12 bytes, each with its number, its outcome and whether
        // it lives. The 48 zeros are the other four pairs.
        return hex(identity().i32(7).u8(byte(own)).u8(byte(ownAlive)).i32(8).u8(byte(enemy)).u8(0).zeros(48));
    };
    // The own hero is alive and the battle won, so it gets 1 and the fallen enemy 0. If the battle
    // is lost while the hero lives, both get 2. If the hero has fallen too, it gets 0 and the
    // enemy 1, although the enemy has no life left either.
    EXPECT_EQ(told(true), outcome(1, 1, 0));
    EXPECT_EQ(told(false), outcome(2, 1, 2));
    battle.own[1].CurLifeForce = 0;
    EXPECT_EQ(told(false), outcome(0, 0, 1));
}

}
