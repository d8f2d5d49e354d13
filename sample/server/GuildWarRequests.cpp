// The guild war: opponents, defence decks, the battlefield, history.
#include "Families.h"

#include "Guilds.h"
#include "Wars.h"
#include "data/GuildWarInfoMgr.h"

namespace server {
namespace {

CGuildWarCommon* modelOf(const Request& r)
{
    const War* war = warOf(r.world, r.player.guild.uniqueNumber);
    return war ? r.world.guilds.GetGuildWarCommon(war->guilds) : nullptr;
}

void tellFighters(const Request& r, std::uint16_t id, const PacketWriter& payload)
{
    if (const War* war = warOf(r.world, r.player.guild.uniqueNumber))
        tellFighters(r.world, war->guilds, id, payload);
}

void tellStatus(const Request& r)
{
    const War* war = warOf(r.world, r.player.guild.uniqueNumber);
    if (!war)
        return r.reply(PacketWriter().u8(0).zeros(213));
    PacketWriter out;
    out.u8(1).put(summaryOf(r.world, war->guilds.first)).put(summaryOf(r.world, war->guilds.second));
    out.i32(war->start).i32(war->end).u8(0);
    for (int buff = 1; buff <= 4; ++buff)
        out.u8(r.world.guilds.Has_GuildWar_BuffType(r.player.profile.uniqueNumber, war->guilds, buff));
    r.reply(out);
}

// --- On the battlefield

void enter(const Request& r)
{
    const War* war = warOf(r.world, r.player.guild.uniqueNumber);
    CGuildWarCommon* model = modelOf(r);
    constexpr int newMember = 2;
    if (!war || !war->isBegun || !model)
        return r.reply(r.result(0).zeros(26));
    if (!model->GetGuildWar_Player(r.player.profile.uniqueNumber))
        return r.reply(r.result(newMember).zeros(26));
    const GuildWarTerms& terms = model->terms();
    r.reply(r.result(1)
                .i32(terms.firstGuildPoint)
                .i32(terms.secondGuildPoint)
                .i32(war->start)
                .i32(war->end)
                .i32(terms.winPoint)
                .i32(terms.losePoint)
                .zeros(2));

    const WarRecord record = recordsOfWars(r.world)[war->id];
    r.send(278);
    sendList<ST_GuildWar_Player>(r.client, 279, record.players);
    r.send(280);
    r.send(281);
    sendList<ST_GuildWar_OccupationData>(r.client, 282, record.castles);
    r.send(283);
    r.send(284);
    sendList<ST_GuildWar_BuffUseDataWithPlayerUniqueNumber>(r.client, 285, record.buffs);
    r.send(286);
    r.send(287);
}

void chooseHeroes(const Request& r)
{
    const auto ids = r.in.at<WarHeroIds>(32);
    CGuildWarCommon* model = modelOf(r);
    if (!model || !model->Can_GuildWar_UseCharacter_Setting(r.player, ids))
        return r.refuse();
    const std::int64_t player = r.player.profile.uniqueNumber;
    std::array<ST_CharacterWithBattleStatus, kWarHeroes> heroes;
    for (std::size_t slot = 0; slot < heroes.size(); ++slot)
        if (const ST_Character* hero = r.player.GetCharacter(ids[slot]))
            heroes[slot] = {*hero, {-1, 0, 0}};
    model->GuildWar_UseCharacter_Setting(player, heroes);
    r.reply(r.result(1));
    tellFighters(r, 310, PacketWriter().i64(player).put(heroes));
}

void buyBuff(const Request& r)
{
    const std::uint8_t buff = r.in.u8(32);
    CGuildWarCommon* model = modelOf(r);
    const bool isDone = model && model->GuildWar_Buff_Buy(r.player, buff);
    r.reply(r.result(isDone).u8(buff));
    if (isDone)
        tellFighters(r, 307,
            PacketWriter()
                .i64(r.player.guild.uniqueNumber)
                .i64(r.player.profile.uniqueNumber)
                .text(r.player.GetPlayerBasic().nickName, 32)
                .u8(buff));
}

void changeCastleDeck(const Request& r)
{
    const std::int64_t player = r.player.profile.uniqueNumber;
    const std::uint8_t castle = r.in.u8(32);
    const auto ids = r.in.at<HeroIds>(33);
    CGuildWarCommon* model = modelOf(r);
    const bool isDone = model && model->Can_GuildWar_Castle_Deck_Setting_Change(player, castle, ids)
        && !model->GetGuildWar_OccupationData(castle)->IsBattleStatus(now())
        && model->GuildWar_Castle_Deck_Setting_Change(player, castle, ids);
    r.replyIf(isDone);
    if (!isDone)
        return;
    PacketWriter news;
    news.i64(player).u8(castle);
    for (const std::int32_t id : ids) {
        const auto* hero = model->GetGuildWar_Player(player)->GetCharacterWithBattleStatus(id);
        news.put(hero ? *hero : ST_CharacterWithBattleStatus{});
    }
    tellFighters(r, 313, news);
}

void revive(const Request& r)
{
    const auto ids = r.in.at<WarHeroIds>(32);
    CGuildWarCommon* model = modelOf(r);
    int fee = 0;
    const bool isDone = model && model->Can_GuildWar_Characters_Rebirth(r.player, fee, ids)
        && model->GuildWar_Characters_Rebirth(r.player, fee, ids);
    r.reply(r.result(isDone).i16(static_cast<std::int16_t>(fee)));
    if (isDone)
        tellFighters(r, 316, PacketWriter().i64(r.player.profile.uniqueNumber).put(ids));
}

void attack(const Request& r)
{
    const std::int64_t player = r.player.profile.uniqueNumber;
    const std::uint8_t castle = r.in.u8(32);
    const std::int64_t defender = r.in.i64(33);
    const auto ids = r.in.at<HeroIds>(41);
    CGuildWarCommon* model = modelOf(r);
    const int code = model ? model->Can_GuildWar_Attack_Start(castle, player, defender, now(), ids) : 0;
    PacketWriter out = r.result(code);
    out.i64(defender).u8(castle);
    if (code != 1)
        return r.reply(out.zeros(kDeckSize * sizeof(ST_CharacterWithBattleStatus)));
    const ST_GuildWar_OccupationData before = *model->GetGuildWar_OccupationData(castle);
    const ST_GuildWar_Player* holder = model->GetGuildWar_Player(defender);
    for (const std::int32_t id : before.characters) {
        const auto* hero = holder ? holder->GetCharacterWithBattleStatus(id) : nullptr;
        out.put(hero ? *hero : ST_CharacterWithBattleStatus{});
    }
    model->GuildWar_Attack_Start(castle, player, defender, now(), ids);
    r.reply(out);
    tellFighters(r, 319,
        PacketWriter()
            .u8(castle)
            .put(r.player.GetPlayerBasic())
            .zeros(1)
            .put(before.occupier)
            .zeros(1)
            .i32(now())
            .put(ids));
}

void finishAttack(const Request& r)
{
    const War* war = warOf(r.world, r.player.guild.uniqueNumber);
    const std::uint8_t castle = r.in.u8(33);
    const bool isDone = war
        && endAttack(r.world, war->guilds, castle, r.in.u8(32) != 0,
            {r.player.profile.uniqueNumber, r.in.at<WarHeroes>(120), 0}, {r.in.i64(34), r.in.at<WarHeroes>(50), 0});
    r.reply(r.result(isDone ? 1 : -1));
}

// --- Declaring a war

void declare(const Request& r)
{
    enum Result { Refused, Declared, NoStamina, AtWar = 3 };
    const std::int64_t enemy = r.in.i64(16);
    const std::int64_t own = r.player.guild.uniqueNumber;
    CGuildCommon* guild = r.world.guilds.FindGuild(own);
    if (!guild || !r.world.guilds.FindGuild(enemy))
        return r.refuse();
    if (warOf(r.world, own))
        return r.reply(r.result(AtWar));
    if (guild->data().warStamina == 0)
        return r.reply(r.result(NoStamina));
    if (!guild->Can_GuildWar_Start_Click(r.player, enemy) || !declareWar(r.world, own, enemy))
        return r.refuse();
    guild->GuildWar_Start_Click(r.player, enemy);
    r.send(215, r.result(1).u8(static_cast<std::uint8_t>(r.player.guild.position)).put(guild->data()));
    r.reply(r.result(Declared));
}

void buyStamina(const Request& r)
{
    CGuildCommon* guild = r.world.guilds.FindGuild(r.player.guild.uniqueNumber);
    int fee = 0;
    const bool isDone = guild && guild->Can_GuildWar_Stamina_Buy(r.player, r.in.u8(16), fee)
        && guild->GuildWar_Stamina_Buy(r.player, fee);
    r.replyIf(isDone);
    if (isDone)
        r.send(302);
}

void findOpponents(const Request& r)
{
    std::vector<ST_GuildWar_GuildData_Basic> guilds;
    forEachGuild(r.world, [&](const CGuildCommon& guild) {
        ST_GuildWar_GuildData_Basic basic;
        if (guild.GetGuildUniqueNumber() != r.player.guild.uniqueNumber && guild.GetGuildWar_GuildData_Basic(basic)
            && basic.uniqueNumber > 0 && !warOf(r.world, basic.uniqueNumber))
            guilds.push_back(basic);
    });
    PacketWriter out = r.result(1);
    out.u8(static_cast<std::uint8_t>(guilds.size())).raw(guilds.data(), guilds.size() * sizeof guilds[0]);
    r.reply(out);
}

void writeDeck(PacketWriter& out, const Save& save)
{
    const Player& owner = save.player;
    out.put(owner.GetPlayerBasic()).u8(static_cast<std::uint8_t>(owner.guild.position)).u8(save.castle);
    for (const std::int32_t id : save.castleDeck) {
        const ST_Character* hero = owner.GetCharacter(id);
        out.put(hero ? *hero : ST_Character{});
    }
}

void listDecks(const Request& r)
{
    r.send(291);
    PacketWriter out;
    out.u8(0);
    std::uint8_t count = 0;
    for (const auto& [number, save] : r.world.saves())
        if (save.player.guild.uniqueNumber == r.player.guild.uniqueNumber && save.castle < kWarCastles) {
            writeDeck(out, save);
            ++count;
        }
    r.send(292, out.set(0, count));
    r.send(293);
}

void tellGuild(const Request& r, std::uint16_t id, const PacketWriter& payload)
{
    tellGuild(r.world, r.player.guild.uniqueNumber, id, payload, r.player.profile.uniqueNumber);
}

void setDeck(const Request& r)
{
    const std::uint8_t castle = r.in.u8(16);
    const auto ids = r.in.at<HeroIds>(17);
    const bool isDone = r.world.guilds.Register_GuildWar_DefensePlayer_Deck_Setting(r.player, castle, ids);
    if (isDone) {
        r.save.castle = castle;
        r.save.castleDeck = ids;
        PacketWriter deck;
        writeDeck(deck, r.save);
        tellGuild(r, 296, deck);
    }
    r.reply(r.result(isDone).u8(castle).put(ids));
}

void removeDeck(const Request& r)
{
    const std::int64_t owner = r.in.i64(16);
    const std::uint8_t castle = r.in.u8(24);
    const CGuildCommon* guild = r.world.guilds.FindGuild(r.player.guild.uniqueNumber);
    Save* save = r.world.find(owner);
    const bool isDone = guild && save
        && guild->Can_Unregister_GuildWar_DefensePlayer_Deck_Setting(r.player, owner, castle)
        && r.world.guilds.Unregister_GuildWar_DefensePlayer_Deck_Setting(guild->GetGuildUniqueNumber(), owner, castle);
    if (isDone) {
        save->castle = kWarCastles;
        tellGuild(r, 299, PacketWriter().i64(owner).u8(castle));
    }
    r.reply(r.result(isDone).i64(owner));
}

// --- Finished wars

const FinishedWar* lastWarOf(const Request& r)
{
    const std::int64_t own = r.player.guild.uniqueNumber;
    for (auto it = r.world.finishedWars.rbegin(); it != r.world.finishedWars.rend(); ++it)
        if (own > 0 && (it->war.guilds.first == own || it->war.guilds.second == own))
            return &*it;
    return nullptr;
}

void tellLastWar(const Request& r)
{
    const FinishedWar* last = lastWarOf(r);
    const auto history = last ? historyFor(r.world, *last, r.player.guild.uniqueNumber) : ST_GuildWar_History_Basic{};
    r.send(325, r.result(last != nullptr).put(history));
    if (last)
        sendList<ST_GuildWar_History_Detail>(r.client, 326, r.world.warScores[last->war.id]);
    r.send(327);
}

void listHistory(const Request& r)
{
    const std::int64_t own = r.player.guild.uniqueNumber;
    std::vector<ST_GuildWar_History_Basic> all;
    for (auto it = r.world.finishedWars.rbegin(); it != r.world.finishedWars.rend(); ++it)
        if (own > 0 && (it->war.guilds.first == own || it->war.guilds.second == own))
            all.push_back(historyFor(r.world, *it, own));
    r.send(329);
    sendList<ST_GuildWar_History_Basic>(r.client, 330, all);
    r.send(331);
}

void listScores(const Request& r)
{
    r.send(333);
    if (const auto found = r.world.warScores.find(r.in.i64(16)); found != r.world.warScores.end())
        sendList<ST_GuildWar_History_Detail>(r.client, 334, found->second);
    r.send(335);
}

constexpr RequestRow kRows[] = {
    {request::LoadWarStatus, reply::WarStatus, tellStatus},
    {request::EnterWar, reply::WarEntered, enter},
    {request::FindWarEnemies, reply::WarEnemies, findOpponents},
    {request::LoadWarDecks, reply::WarDecksEnd, listDecks},
    {request::RegisterWarDeck, reply::WarDeckRegistered, setDeck},
    {request::RemoveWarDeck, reply::WarDeckRemoved, removeDeck},
    {request::BuyWarStamina, 301, buyStamina},
    {request::DeclareWar, reply::WarDeclared, declare},
    {request::BuyWarBuff, reply::WarBuffBought, buyBuff},
    {request::ChooseWarHeroes, reply::WarHeroesChosen, chooseHeroes},
    {request::ChangeCastleDeck, reply::WarCastleDeckChanged, changeCastleDeck},
    {request::ReviveWarHeroes, reply::WarHeroesRevived, revive},
    {request::BeginWarAttack, reply::WarAttackBegun, attack},
    {request::EndWarAttack, reply::WarAttackEnded, finishAttack},
    {request::LoadLastWar, reply::LastWarEnd, tellLastWar},
    {request::ListWarHistory, reply::WarHistoryEnd, listHistory},
    {request::LoadWarHistoryDetail, reply::WarHistoryDetailEnd, listScores},
};

}

RequestRows guildWarRequests()
{
    return kRows;
}

}
