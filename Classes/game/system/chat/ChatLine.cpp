/*
 * Turns one raw chat record into coloured pieces of text, and its time into a short clock text.
 * lineOf goes by the kind of the record: what players write passes through talkLine, while other
 * kinds are looked up in kNewsTable, whose rows name a text key and the places in the record where
 * its values stand. Values that are ids are resolved through the tables of the current player, so
 * the same record can give an empty line as long as those tables lack the entry. No state is kept
 * between calls here.
 */
#include "game/system/chat/ChatLine.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/GuildInfoMgr.h"
#include "data/GuildRaidInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/RaidMapInfo.h"
#include "lib/ServerWallClock.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <optional>

using engine::Color3;

// Joins the pieces with nothing between them, so a blank between prefix, name and text has to come
// from the texts themselves.
std::string ChatLine::plainText() const
{
    std::string all;
    for (const ChatPart& part : parts)
        all += part.text;
    return all;
}

namespace {

constexpr Color3 kToAll{0, 176, 240};
constexpr Color3 kNews{255, 255, 0};
constexpr Color3 kOwn{255, 192, 0};
constexpr Color3 kBlack{0, 0, 0};
constexpr float kNameSize = 26;
constexpr float kTextSize = 24;

// Callers test the result for null, so that a line can be built without a player too.
const Player* player()
{
    return GameContext::getCtx()->GetPlayer();
}

PacketReader fieldsOf(const ST_ChatMsgData& message)
{
    // The reader begins at the first byte of the struct, so the offsets used below count from the
    // start of the record.
    return {&message, sizeof message};
}

// --- News: a text with values that stand somewhere in the record

enum class Value {
    None,
    Name,
    Position,
    Raid,
    Hero,
    Item,
    Buff,
    Reinforcement,
    Number8,
    Number16,
    Number32,
    LevelBefore
};

// Which sort of value to read, and the byte of the record at which it begins.
struct Field {
    Value value = Value::None;
    std::size_t offset = 0;
};

// The fields fill the arguments of the text in the order in which they stand here, so changing
// their order changes what the localized text says.
struct News {
    std::uint8_t kind;
    const char* key;
    Field fields[3];
    const char* otherKey = nullptr; // where the condition does not hold
    // Without a condition the first key is used. A row that sets one needs otherKey as well, since
    // tell takes that key when the condition fails.
    bool (*condition)(const PacketReader& record) = nullptr;
};

bool isFlagSet(const PacketReader& record)
{
    return record.u8(5) != 0;
}

// Without a player this is false, and the text for the defending side is told.
bool isOwnGuildAttacking(const PacketReader& record)
{
    return player() && record.i64(13) == player()->guild.uniqueNumber;
}

// The search takes the first row of a kind, so a second row for the same kind would have no
// effect. Offsets follow the width of the fields: in kind 8 the position fills byte 13 and the
// name starts at 14.
constexpr News kNewsTable[] = {
    {4, "ui.chat.guild.join", {{Value::Name, 13}}},
    {6, "ui.chat.guild.withdrawal", {{Value::Name, 13}}},
    {7, "ui.chat.guild.kickout", {{Value::Name, 5}, {Value::Name, 45}}},
    {8, "ui.chat.guild.position.change", {{Value::Name, 14}, {Value::Position, 13}}},
    {9, "ui.chat.guild.level.increase", {{Value::Name, 7}, {Value::LevelBefore, 5}, {Value::Number16, 5}}},
    {10, "ui.chat.guild.reinforcement.level.increase", {{Value::Reinforcement, 5}, {Value::Number16, 6}}},
    {11, "ui.chat.guild.notice.change", {{Value::Name, 5}}},
    {12, "ui.chat.guild.login", {{Value::Position, 13}, {Value::Name, 14}}},
    {13, "ui.chat.guild.logout", {{Value::Position, 13}, {Value::Name, 14}}},
    {14, "ui.chat.broadcast.gachagainthreestarcharacter", {{Value::Name, 17}, {Value::Hero, 13}}},
    {15, "ui.pvp.arena.rank.achievement", {{Value::Name, 17}, {Value::Number32, 13}}},
    {16, "ui.chat.guild.masterchange.notconnected", {{Value::Name, 53}}},
    {17, "ui.chat.guild.open", {{Value::Position, 5}, {Value::Name, 15}, {Value::Raid, 6}}},
    {18, "ui.chat.guild.mostdamage", {{Value::Name, 14}, {Value::Raid, 5}}},
    {19, "ui.chat.guild.lastattack", {{Value::Name, 14}, {Value::Raid, 5}}},
    {20, "ui.chat.guild.rewarditem", {{Value::Name, 17}, {Value::Item, 5}}},
    {21, "ui.chat.guild.enter", {{Value::Name, 14}, {Value::Raid, 5}}},
    {22, "ui.chat.guild.end", {{Value::Name, 14}, {Value::Raid, 5}}},
    {23, "ui.chat.guild.clear", {{Value::Name, 14}, {Value::Raid, 5}}},
    {24, "ui.pvp.arena.event.rank.achievement", {{Value::Name, 17}, {Value::Number32, 13}}},
    {25, "ui.chat.guild.buffuse", {{Value::Name, 15}, {Value::Raid, 5}, {Value::Buff, 6}}},
    {26, "ui.chat.guild.buffend", {{Value::Raid, 5}, {Value::Buff, 6}}},
    {CHAT_WAR_DECLARED, "ui.chat.guild.war.start.prepare.offense", {{Value::Name, 21}},
        "ui.chat.guild.war.start.prepare.defense", isOwnGuildAttacking},
    {CHAT_WAR_BEGUN, "ui.chat.guild.war.start.defense", {{Value::Name, 6}}, "ui.chat.guild.war.start.offense",
        isFlagSet},
    {29, "ui.chat.guild.war.attacked.win", {}, "ui.chat.guild.war.attacked.lose", isFlagSet},
    {CHAT_WAR_ENDED, "ui.chat.guild.war.end.win", {}, "ui.chat.guild.war.end.lose", isFlagSet},
    {31, "ui.chat.broadcast.character.weaponupgrade", {{Value::Name, 18}, {Value::Hero, 13}, {Value::Number8, 17}}},
    {CHAT_MERCENARY_HIRED, "ui.chat.guild.mercenary.use", {{Value::Name, 5}, {Value::Name, 41}, {Value::Hero, 37}}},
};

struct Words {
    std::string text;
    int number = 0;
    bool isNumber = false;

    text::Arg asArgument() const { return isNumber ? text::Arg(number) : text::Arg(text); }
};
using Found = std::optional<Words>; // nothing: the tables lack it

Found numberOf(int number)
{
    return Words{{}, number, true};
}

// The name that a table row gives, by its key.
template <class Row>
Found nameIn(const Row* row)
{
    // A missing row becomes "nothing" here, so callers can hand over the result of a lookup
    // without testing it.
    return row ? Found(Words{ui::localized(row->cstrEngName)}) : std::nullopt;
}

// Looks up an id in the matching table of the player. A missing table and a missing row both give
// nothing, which makes tell drop the whole sentence.
Found rowName(const Player& player, const PacketReader& record, const Field& field)
{
    const std::size_t at = field.offset;
    switch (field.value) {
    case Value::Raid: {
        const auto* table = player.GetMapInfoMgr();
        const CRaidMapInfo* raid = table ? table->findRaidMapInfoBySpotID(record.u8(at)) : nullptr;
        return raid ? Found(Words{ui::localized(raid->getEngName())}) : std::nullopt;
    }
    case Value::Hero: {
        const auto* table = player.GetCharacterInfoMgr();
        return nameIn(table ? table->GetCharacterInfo(record.i32(at)) : nullptr);
    }
    case Value::Item: {
        const auto* table = player.GetItemInfoMgr();
        return nameIn(table ? table->GetItemInfo(record.i32(at)) : nullptr);
    }
    case Value::Buff: {
        const auto* table = player.GetGuildRaidInfoMgr();
        return nameIn(table ? table->GetGuildRaidBuffInfo(record.u8(at)) : nullptr);
    }
    case Value::Reinforcement: {
        const auto* table = player.GetGuildInfoMgr();
        // The row is chosen by two values: the byte at the offset and the 16-bit number right
        // behind it. For kind 10 these stand at 5 and 6, and the second is shown as an argument of
        // its own.
        return nameIn(table ? table->GetGuildReinforcementInfo(record.u8(at), record.i16(at + 1)) : nullptr);
    }
    // A new Value without a case here or in valueOf ends up in this branch, and its news then has
    // no text.
    default:
        return std::nullopt;
    }
}

Found valueOf(const PacketReader& record, const Field& field)
{
    const std::size_t at = field.offset;
    switch (field.value) {
    case Value::None:
        // An unused field counts as found, with an empty text. Otherwise tell would refuse each
        // row that has fewer than three fields.
        return Words{};
    case Value::Name:
        return Words{record.text(at, 32)};
    case Value::Position: {
        const int position = record.u8(at);
        // The position is part of the text key: 2 gives "ui.guild.position.2".
        return Words{ui::words(text::format("ui.guild.position.%d", position), position)};
    }
    case Value::Number8:
        return numberOf(record.u8(at));
    case Value::Number16:
        return numberOf(record.i16(at));
    case Value::LevelBefore:
        // The record holds only the new level. A stored 5 gives 4 here, and Number16 on the same
        // offset gives the 5.
        return numberOf(record.i16(at) - 1);
    case Value::Number32:
        return numberOf(record.i32(at));
    default:
        return player() ? rowName(*player(), record, field) : std::nullopt;
    }
}

// Gives the whole sentence or nothing; one value that cannot be found is enough to drop it, so no
// half-filled text appears.
std::optional<std::string> tell(const News& news, const PacketReader& record)
{
    const Found first = valueOf(record, news.fields[0]);
    const Found second = valueOf(record, news.fields[1]);
    const Found third = valueOf(record, news.fields[2]);
    if (!first || !second || !third)
        return std::nullopt;
    const bool holds = !news.condition || news.condition(record);
    return text::formatArgs(ui::localized(holds ? news.key : news.otherKey),
        {first->asArgument(), second->asArgument(), third->asArgument()});
}

const News* findNews(std::uint8_t kind)
{
    const auto* row = std::find_if(
        std::begin(kNewsTable), std::end(kNewsTable), [kind](const News& news) { return news.kind == kind; });
    return row != std::end(kNewsTable) ? row : nullptr;
}

ChatLine newsLine(const News& news, const PacketReader& record)
{
    ChatLine line;
    line.color = kNews;
    // If nothing can be told, the line has no parts and loses its time as well, except for a hired
    // mercenary, where the time remains.
    if (const auto told = tell(news, record))
        line.parts = {{ui::localized("ui.chat.type.system"), kNews, kNameSize}, {*told, kNews, kTextSize}};
    else
        line.hasTime = news.kind == CHAT_MERCENARY_HIRED;
    return line;
}

// --- Talk

ChatPart nameOf(const ST_ChatMsgData& message, const chat::Talk& talk, Color3 color)
{
    const bool isOwn = player() && talk.sender == player()->profile.uniqueNumber;
    // Has to come before the test for own whispers, or an own whisper that did not arrive would be
    // shown as sent.
    if (message.kind == CHAT_WHISPER && talk.addressee == 0)
        return {ui::words("ui.chat.mag.personal.wrong", talk.addresseeName), color, kNameSize};
    if (message.kind == CHAT_WHISPER && isOwn)
        return {ui::words("ui.chat.mag.personal.sent", talk.addresseeName), kOwn, kNameSize};
    if (message.kind == CHAT_WHISPER)
        return {ui::words("ui.chat.mag.personal.received", talk.senderName), color, kNameSize};
    if (isOwn)
        return {ui::words("ui.chat.mag.sent", talk.senderName), kOwn, kNameSize};
    return {ui::words("ui.chat.mag.received", talk.senderName), color, kNameSize};
}

ChatLine talkLine(const ST_ChatMsgData& message, const char* prefix, Color3 color)
{
    const chat::Talk talk = chat::talkOf(message);
    ChatLine line;
    line.color = color;
    line.parts = {{ui::localized(prefix), color, kNameSize}, nameOf(message, talk, color)};
    // A whisper that did not arrive shows the notice alone, without the typed text. Other talk has
    // no addressee, so the zero there means nothing.
    if (message.kind != CHAT_WHISPER || talk.addressee != 0)
        line.parts.push_back({talk.text, chat::kWhite, kTextSize});
    return line;
}

}

namespace chat {

// Does not check the kind: the fields are laid out like this only for the three kinds of talk, and
// news keep other values at the same bytes.
Talk talkOf(const ST_ChatMsgData& message)
{
    const PacketReader record = fieldsOf(message);
    Talk talk;
    talk.sender = record.i64(5);
    talk.senderName = record.text(13, 32);
    if (message.kind == CHAT_WHISPER) {
        talk.addressee = record.i64(45);
        talk.addresseeName = record.text(53, 32);
    }
    // Sender and name end at 13 + 32 = 45, where ordinary talk begins its text. A whisper first
    // has the addressee's number and name, so its text begins at 45 + 8 + 32 = 85.
    talk.text = record.text(message.kind == CHAT_WHISPER ? 85 : 45, 451);
    return talk;
}

ChatLine lineOf(const ST_ChatMsgData& message)
{
    switch (message.kind) {
    case CHAT_TO_ALL:
        return talkLine(message, "ui.chat.type.all", kToAll);
    case CHAT_WHISPER:
        return talkLine(message, "ui.chat.type.personal", kWhisper);
    case CHAT_TO_GUILD:
        return talkLine(message, "ui.chat.type.guild", kGuild);
    default:
        break;
    }
    if (const News* news = findNews(message.kind))
        return newsLine(*news, fieldsOf(message));
    // A kind without a row in the table has no text but keeps its time.
    return {{}, kBlack, true};
}

std::string timeOf(const ST_ChatMsgData& message)
{
    std::tm clock{};
    GetTM(message.time, clock);
    const bool isMorning = clock.tm_hour < 12;
    // Only hours above 12 are reduced: 13:05 becomes 01:05 and 12:30 stays, both with the pm text,
    // while half past midnight reads 00:30 with the am text.
    const int hour = clock.tm_hour > 12 ? clock.tm_hour - 12 : clock.tm_hour;
    return text::format("%s %02d:%02d", ui::localized(isMorning ? "ui.chat.am" : "ui.chat.pm"), hour, clock.tm_min);
}

}
