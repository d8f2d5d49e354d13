// The lobby of the guild war: opponents, defence decks, history. No war is ever declared here.
#include "Families.h"

#include "Guilds.h"

namespace server {
namespace {

constexpr int kNoWar = 0;

void tellStatus(const Request& r)
{
    r.reply(PacketWriter().u8(kNoWar).zeros(213));
}

void findOpponents(const Request& r)
{
    std::vector<ST_GuildWar_GuildData_Basic> guilds;
    forEachGuild(r.world, [&](const CGuildCommon& guild) {
        ST_GuildWar_GuildData_Basic basic;
        if (guild.GetGuildUniqueNumber() != r.player.guild.uniqueNumber && guild.GetGuildWar_GuildData_Basic(basic))
            guilds.push_back(basic);
    });
    PacketWriter out = r.result(1);
    out.u8(static_cast<std::uint8_t>(guilds.size())).raw(guilds.data(), guilds.size() * sizeof guilds[0]);
    r.reply(out);
}

void writeDeck(PacketWriter& out, const Request& r, std::uint8_t castle, const HeroIds& ids)
{
    out.put(r.player.GetPlayerBasic()).u8(static_cast<std::uint8_t>(r.player.guild.position)).u8(castle);
    for (const std::int32_t id : ids) {
        const ST_Character* hero = r.player.GetCharacter(id);
        out.put(hero ? *hero : ST_Character{});
    }
}

void listDecks(const Request& r)
{
    r.send(291);
    if (r.save.castle < kWarCastles) {
        PacketWriter out;
        out.u8(1);
        writeDeck(out, r, r.save.castle, r.save.castleDeck);
        r.send(292, out);
    }
    r.send(293);
}

void setDeck(const Request& r)
{
    const std::uint8_t castle = r.in.u8(16);
    const auto ids = r.in.at<HeroIds>(17);
    const bool isDone = r.world.guilds.Register_GuildWar_DefensePlayer_Deck_Setting(r.player, castle, ids);
    if (isDone) {
        r.save.castle = castle;
        r.save.castleDeck = ids;
    }
    r.reply(r.result(isDone).u8(castle).put(ids));
}

void removeDeck(const Request& r)
{
    const std::int64_t owner = r.in.i64(16);
    const bool isDone = owner == r.player.profile.uniqueNumber
        && r.world.guilds.Unregister_GuildWar_DefensePlayer_Deck_Setting(
            r.player.guild.uniqueNumber, owner, r.in.u8(24));
    if (isDone)
        r.save.castle = kWarCastles;
    r.reply(r.result(isDone).i64(owner));
}

template <std::uint16_t begin>
void listNothing(const Request& r)
{
    r.send(begin);
    r.send(begin + 2);
}

void refuse(const Request& r)
{
    r.refuse();
}

constexpr RequestRow kRows[] = {
    {274, 275, tellStatus},
    {276, 277, refuse},
    {288, 289, findOpponents},
    {290, 293, listDecks},
    {294, 295, setDeck},
    {297, 298, removeDeck},
    {300, 301, refuse},
    {303, 304, refuse},
    {305, 306, refuse},
    {308, 309, refuse},
    {311, 312, refuse},
    {314, 315, refuse},
    {317, 318, refuse},
    {320, 321, refuse},
    {324, 327, listNothing<325>},
    {328, 331, listNothing<329>},
    {332, 335, listNothing<333>},
};

}

RequestRows guildWarRequests()
{
    return kRows;
}

}
