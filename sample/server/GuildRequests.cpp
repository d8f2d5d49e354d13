// Guilds: joining and founding, members, settings, mercenaries, church, log.
#include "Families.h"

#include "Guilds.h"
#include "Words.h"
#include "data/GuildInfoMgr.h"

namespace server {
namespace {

constexpr int kNameTaken = 10;
constexpr int kOtherGuild = 11;
constexpr int kFounderPoints = 5000; // enough to wake a raid boss and to declare a war

CGuildCommon* guildOf(const Request& r)
{
    return r.world.guilds.FindGuild(r.player.guild.uniqueNumber);
}

using Fields = std::initializer_list<std::pair<const char*, Json::Value>>;

void chronicle(const Request& r, std::uint8_t type, Fields data)
{
    Json::Value fields;
    for (const auto& [name, value] : data)
        fields[name] = value;
    writeChronicle(r.world, r.player.guild.uniqueNumber, type, fields);
}

Json::Value nameOf(const Request& r, std::int64_t player)
{
    return r.world.basicOf(player).nickName;
}

Json::Value ownName(const Request& r)
{
    return nameOf(r, r.player.profile.uniqueNumber);
}

void tellOthers(const Request& r, const PacketWriter& news)
{
    tellGuild(r.world, r.player.guild.uniqueNumber, reply::ChatMessage, news, r.player.profile.uniqueNumber);
}

// To the new member too: his guild waits for him.
void tellOfNewcomer(const Request& r, std::int64_t member)
{
    tellGuild(r.world, r.player.guild.uniqueNumber, reply::ChatMessage,
        chatNews(MEMBER_JOINED).i64(member).text(r.world.basicOf(member).nickName, 32));
}

// The master of a guild of strangers has read the requests by the next visit.
void answerRequest(const Request& r)
{
    for (auto& [id, waiting] : r.world.guildApplicants) {
        if (id > kOldGuilds || std::erase(waiting, r.player.profile.uniqueNumber) == 0 || r.player.isGuildMember())
            continue;
        if (r.world.guilds.Guild_Join(r.player, id))
            chronicle(r, 2, {{"strToNickName", ownName(r)}});
    }
}

ST_GuildData inOwnLanguage(const Request& r, ST_GuildData data)
{
    translate(r.save.isKorean ? kKorean : 0, data.notice);
    return data;
}

void showGuild(const Request& r)
{
    answerRequest(r);
    receiveStrangers(r.world, r.player.guild.uniqueNumber);
    const CGuildCommon* guild = guildOf(r);
    if (!guild)
        return r.refuse();
    r.reply(r.result(1).u8(static_cast<std::uint8_t>(r.player.guild.position)).put(inOwnLanguage(r, guild->data())));
}

void listEmblems(const Request& r)
{
    const CGuildCommon* guild = guildOf(r);
    r.send(217);
    if (guild)
        sendList<std::int32_t>(
            r.client, 218, std::vector<std::int32_t>(guild->emblems().begin(), guild->emblems().end()));
    r.send(219);
}

void found(const Request& r)
{
    ST_GuildData data;
    const std::string name = r.in.text(19, 32);
    if (findGuildByName(r.world, name))
        return r.reply(r.result(kNameTaken));
    if (r.player.isGuildMember())
        return r.reply(r.result(kOtherGuild));
    data.uniqueNumber = ++r.world.lastGuild;
    copyText(data.name, name.c_str());
    data.level = 1;
    data.joinLevel = 1;
    data.joinOption = r.in.u8(18);
    data.warStamina = 1;
    data.guildPoint = kFounderPoints;
    for (std::size_t part = 0; part < kEmblemParts; ++part)
        data.emblems[part] = r.in.i32(51 + 4 * part);
    if (!r.world.guilds.Guild_Create(r.player, data))
        return r.refuse();
    r.reply(r.result(1).put(data));
}

template <class Matches>
void sendGuilds(const Request& r, std::uint16_t begin, Matches matches)
{
    std::vector<ST_GuildData> found;
    forEachGuild(r.world, [&](const CGuildCommon& guild) {
        if (matches(guild.data()))
            found.push_back(inOwnLanguage(r, guild.data()));
    });
    r.send(begin);
    sendList<ST_GuildData>(r.client, begin + 1, found);
    r.send(begin + 2);
}

void listGuilds(const Request& r)
{
    sendGuilds(r, 223, [&](const ST_GuildData& guild) {
        return guild.joinLevel <= r.player.purse.level && guild.memberCount < kGuildMemberLimit;
    });
}

void searchGuild(const Request& r)
{
    sendGuilds(r, 227, [name = r.in.text(16, 32)](const ST_GuildData& guild) {
        return std::string(guild.name).find(name) != std::string::npos;
    });
}

void join(const Request& r)
{
    const std::int64_t id = r.in.i64(16);
    ST_GuildData data;
    const CGuildCommon* guild = r.world.guilds.FindGuild(id);
    const int code = guild ? guild->Can_Guild_Join(r.player) : 0;
    if (guild)
        guild->GetGuildData(data); // as it was: the client counts itself in
    if (code != 1 || !r.world.guilds.Guild_Join(r.player, id))
        return r.reply(r.result(code == 1 ? 0 : code).put(data));
    chronicle(r, 1, {{"strNickName", ownName(r)}});
    tellOfNewcomer(r, r.player.profile.uniqueNumber);
    r.reply(r.result(1).put(inOwnLanguage(r, data)));
}

void askToJoin(const Request& r)
{
    const std::int64_t id = r.in.i64(16);
    const CGuildCommon* guild = r.world.guilds.FindGuild(id);
    const int code = guild && !r.player.isGuildMember() ? guild->Can_Guild_Join_Request(r.player) : 0;
    if (code != 1)
        return r.reply(r.result(code));
    auto& waiting = r.world.guildApplicants[id];
    std::erase(waiting, r.player.profile.uniqueNumber);
    waiting.push_back(std::int64_t{r.player.profile.uniqueNumber});
    r.replyIf(true);
}

void listApplicants(const Request& r)
{
    PacketWriter list;
    const auto& waiting = r.world.guildApplicants[r.player.guild.uniqueNumber];
    list.u8(static_cast<std::uint8_t>(waiting.size()));
    for (const std::int64_t number : waiting)
        list.put(r.world.basicOf(number)).i32(0);
    r.send(235);
    r.send(236, list);
    r.send(237);
}

void allow(const Request& r)
{
    const std::int64_t number = r.in.i64(16);
    auto& waiting = r.world.guildApplicants[r.player.guild.uniqueNumber];
    const bool hasAsked = std::erase(waiting, number) > 0;
    constexpr int isFull = 50;
    const CGuildCommon* guild = guildOf(r);
    if (guild && guild->GetGuildMemberNum() >= kGuildMemberLimit)
        return r.reply(r.result(isFull));
    Save* applicant = r.world.find(number);
    bool isIn = false;
    if (hasAsked && guild && Strangers::isStranger(number))
        isIn = guild->Can_Guild_Join_Allow(r.player, number) && takeIn(r.world, r.player.guild.uniqueNumber, number);
    else if (hasAsked && applicant && !applicant->player.isGuildMember())
        isIn = r.world.guilds.Guild_Join_Allow(r.player, applicant->player.GetPlayerBasic())
            && applicant->player.Guild_Join(r.player.guild.uniqueNumber, GUILD_MEMBER);
    if (isIn) {
        chronicle(r, 2, {{"strToNickName", nameOf(r, number)}});
        tellOfNewcomer(r, number);
    }
    r.replyIf(isIn);
}

void reject(const Request& r)
{
    r.replyIf(std::erase(r.world.guildApplicants[r.player.guild.uniqueNumber], r.in.i64(16)) > 0);
}

void leave(const Request& r)
{
    const CGuildCommon* guild = guildOf(r);
    const std::int64_t id = r.player.guild.uniqueNumber;
    const std::int64_t self = r.player.profile.uniqueNumber;
    int income = 0;
    const int code = guild ? guild->Can_Guild_Withdrawal(r.player, now(), income) : 0;
    if (code == 1) {
        chronicle(r, 3, {{"strNickName", ownName(r)}});
        tellOthers(r, chatNews(MEMBER_LEFT).i64(self).text(r.world.basicOf(self).nickName, 32));
        r.world.guilds.Guild_Withdrawal(r.player);
        settleWithLeaver(r.world, id, self, income);
    }
    r.reply(r.result(code));
}

void expel(const Request& r)
{
    const std::int64_t member = r.in.i64(16);
    const CGuildCommon* guild = guildOf(r);
    int income = 0;
    const bool isDone = guild && guild->Can_Guild_KickOut(r.player, member, now(), income)
        && r.world.guilds.Guild_KickOut(r.player, member);
    if (isDone) {
        chronicle(r, 4, {{"strFromNickName", ownName(r)}, {"strToNickName", nameOf(r, member)}});
        tellOthers(r,
            chatNews(MEMBER_EXPELLED)
                .text(r.world.basicOf(r.player.profile.uniqueNumber).nickName, 32)
                .i64(member)
                .text(r.world.basicOf(member).nickName, 32));
        if (Save* expelled = r.world.find(member))
            expelled->player.Guild_KickOut();
        settleWithLeaver(r.world, r.player.guild.uniqueNumber, member, income);
    }
    r.reply(r.result(isDone).i64(member));
}

void changePosition(const Request& r)
{
    const std::int64_t member = r.in.i64(16);
    const std::uint8_t position = r.in.u8(24);
    const bool isDone = r.world.guilds.Guild_Position_Change(r.player, member, position);
    if (isDone && position == GUILD_MASTER)
        chronicle(
            r, 9, {{"strBeforeGuildMasterNickName", ownName(r)}, {"strAfterGuildMasterNickName", nameOf(r, member)}});
    else if (isDone)
        chronicle(r, 5, {{"strNickName", nameOf(r, member)}, {"ucGuildPosition", position}});
    if (Save* other = isDone ? r.world.find(member) : nullptr)
        other->player.guild.position = position;
    if (isDone)
        tellOthers(r, chatNews(POSITION_CHANGED).i64(member).u8(position).text(r.world.basicOf(member).nickName, 32));
    r.reply(r.result(isDone).i64(member).u8(position));
}

void changeNotice(const Request& r)
{
    const std::string notice = r.in.text(16, 128);
    const bool isDone = r.world.guilds.Guild_Notice_Set(r.player, notice.c_str());
    if (isDone)
        chronicle(r, 8, {{"strNotice", notice}});
    r.reply(r.result(isDone).text(notice, 128));
}

void changeJoining(const Request& r)
{
    const bool isDone = r.world.guilds.Guild_Join_Option_Setting(r.player, r.in.u8(16), r.in.i16(17));
    r.reply(r.result(isDone).u8(r.in.u8(16)).i16(r.in.i16(17)));
}

void changeEmblem(const Request& r)
{
    const auto emblems = r.in.at<EmblemIds>(16);
    r.reply(r.result(r.world.guilds.Guild_Emblem_Change(r.player, emblems)).put(emblems));
}

// Strangers come and go, so that the list has somebody of each kind.
std::int32_t awayFor(std::int64_t stranger)
{
    constexpr std::int32_t hour = 3600;
    return stranger % 4 == 0 ? 0 : static_cast<std::int32_t>(stranger * stranger % 300) * hour;
}

void listMembers(const Request& r)
{
    constexpr std::size_t flags = 64;
    r.send(255);
    if (const CGuildCommon* guild = r.world.guilds.FindGuild(r.in.i64(16))) {
        PacketWriter list;
        list.u8(static_cast<std::uint8_t>(guild->members().size())).zeros(flags);
        std::size_t place = 1;
        for (auto [number, member] : guild->members()) {
            const bool isStranger = Strangers::isStranger(number);
            if (isStranger)
                member.lastConnectionTime = static_cast<std::int32_t>(now()) - awayFor(number);
            const bool isHere = isStranger ? awayFor(number) == 0 : r.world.isHere(number);
            list.put(member);
            list.set(place++, static_cast<std::uint8_t>(isHere));
        }
        r.send(256, list);
    }
    r.send(257);
}

// --- Services

void lendHero(const Request& r)
{
    r.reply(r.result(r.world.guilds.Guild_Mercenary_Register(r.player, r.in.i32(16), now())).i32(r.in.i32(16)));
}

void takeHeroBack(const Request& r)
{
    const std::int32_t hero = r.in.i32(16);
    const CGuildCommon* guild = guildOf(r);
    int income = 0;
    const bool isDone = guild && guild->Can_Guild_Mercenary_Reward_Receive(r.player, hero, now(), income)
        && r.world.guilds.Guild_Mercenary_Reward_Receive(r.player, hero, now(), income);
    r.reply(r.result(isDone).i32(hero).i32(income));
}

void listMercenaries(const Request& r)
{
    std::vector<ST_GuildMercenaryDataWithPlayerData> heroes;
    if (const CGuildCommon* guild = guildOf(r))
        for (const auto& [owner, data] : guild->mercenaries())
            heroes.emplace_back().Set(owner, r.world.basicOf(owner).nickName, data);
    r.send(263);
    sendList<ST_GuildMercenaryDataWithPlayerData>(r.client, 264, heroes);
    r.send(265);
}

void reinforce(const Request& r)
{
    const std::uint8_t type = r.in.u8(16);
    const bool isDone = r.world.guilds.Guild_Reinforcement(r.player, type);
    if (isDone)
        chronicle(r, 7,
            {{"ucReinforcementType", type},
                {"ssReinforcementLevel", int{guildOf(r)->data().reinforcementLevels[type]}}});
    r.reply(r.result(isDone).u8(type));
}

void bless(const Request& r)
{
    const std::int64_t member = r.in.i64(17);
    const bool isDone = r.world.guilds.Guild_Church_Bless(r.player, member, r.in.u8(16));
    if (Save* blessed = isDone ? r.world.find(member) : nullptr) {
        blessed->player.Guild_Church_Blessed();
        r.world.push(member, 270);
    }
    if (isDone && Strangers::isStranger(member)) { // who bless back
        r.player.Guild_Church_Blessed();
        r.world.push(r.player.profile.uniqueNumber, 270);
    }
    r.reply(r.result(isDone).u8(r.in.u8(16)).i64(member));
}

void takeBlessings(const Request& r)
{
    int money = 0;
    r.reply(r.result(r.player.Guild_Church_Blessed_Reward_Receive(money)).i32(money));
}

void listLog(const Request& r)
{
    constexpr std::size_t textSize = 2048;
    r.send(343);
    for (const GuildLogEntry& entry : r.world.guildLogs[r.player.guild.uniqueNumber])
        r.send(344, PacketWriter().u8(entry.type).i32(entry.time).text(entry.json, textSize));
    r.send(345);
}

// --- Ranking of guilds

std::string masterOf(const CGuildCommon& guild)
{
    const char* name = guild.GetGuildMasterNickName();
    return name ? name : "";
}

void listRaidRanking(const Request& r, int spot)
{
    std::vector<std::pair<std::int32_t, std::int64_t>> times;
    for (const auto& [guild, best] : r.world.raidTimes)
        if (spot >= 1 && spot <= kRaidSpots && best[static_cast<std::size_t>(spot - 1)] > 0)
            times.emplace_back(best[static_cast<std::size_t>(spot - 1)], guild);
    std::sort(times.begin(), times.end());
    std::int32_t rank = 0;
    for (const auto& [seconds, number] : times)
        if (const CGuildCommon* guild = r.world.guilds.FindGuild(number)) {
            const ST_GuildData& data = guild->data();
            PacketWriter row;
            row.zeros(2).i32(seconds).i32(++rank).i64(number).i16(data.memberCount).raw(data.name, sizeof data.name);
            row.i16(data.level).raw(data.emblems, sizeof data.emblems);
            r.send(212, row.text(masterOf(*guild), 32).zeros(11));
        }
}

void listRanking(const Request& r)
{
    enum Kind { BY_LEVEL = 6, BY_RAID = 7, BY_WAR = 9 };
    const int kind = r.in.u8(16);
    r.send(211);
    if (kind == BY_RAID) {
        listRaidRanking(r, r.in.i32(17));
        return r.send(213);
    }
    std::vector<const CGuildCommon*> guilds;
    forEachGuild(r.world, [&](const CGuildCommon& guild) { guilds.push_back(&guild); });
    std::stable_sort(guilds.begin(), guilds.end(), [&](const CGuildCommon* a, const CGuildCommon* b) {
        return kind == BY_WAR ? a->data().warWins > b->data().warWins : a->data().exp > b->data().exp;
    });
    std::int32_t rank = 0;
    for (const CGuildCommon* guild : guilds) {
        const ST_GuildData& data = guild->data();
        PacketWriter row;
        row.u8(0).i32(++rank).i64(data.uniqueNumber).i16(data.memberCount).raw(data.name, sizeof data.name);
        row.i64(data.exp).i16(data.level).raw(data.emblems, sizeof data.emblems);
        if (kind == BY_WAR)
            row.i32(data.warWins).i32(data.warLosses);
        r.send(212, row.text(masterOf(*guild), 32).zeros(kind == BY_WAR ? 0 : 8));
    }
    r.send(213);
}

constexpr RequestRow kRows[] = {
    {request::ListRankings, reply::RankingsEnd, listRanking},
    {request::LoadGuild, reply::GuildLoaded, showGuild},
    {request::ListGuildEmblems, reply::GuildEmblemsEnd, listEmblems},
    {request::CreateGuild, reply::GuildCreated, found},
    {request::ListGuildsToJoin, reply::GuildsToJoinEnd, listGuilds},
    {request::FindGuilds, reply::GuildsFoundEnd, searchGuild},
    {request::JoinGuild, reply::GuildJoined, join},
    {request::AskToJoinGuild, reply::GuildJoinRequested, askToJoin},
    {request::ListGuildApplicants, reply::GuildApplicantsEnd, listApplicants},
    {request::AcceptGuildApplicant, reply::GuildApplicantAccepted, allow},
    {request::RejectGuildApplicant, reply::GuildApplicantRejected, reject},
    {request::LeaveGuild, reply::GuildLeft, leave},
    {request::ExpelGuildMember, reply::GuildMemberExpelled, expel},
    {request::SetGuildNotice, reply::GuildNoticeSet, changeNotice},
    {request::SetGuildJoinOption, reply::GuildJoinOptionSet, changeJoining},
    {request::ChangeGuildPosition, reply::GuildPositionChanged, changePosition},
    {request::ChangeGuildEmblem, reply::GuildEmblemChanged, changeEmblem},
    {request::ListGuildMembers, reply::GuildMembersEnd, listMembers},
    {request::LendMercenary, reply::GuildMercenaryLent, lendHero},
    {request::RewardMercenary, reply::GuildMercenaryRewarded, takeHeroBack},
    {request::ListMercenaries, reply::GuildMercenariesEnd, listMercenaries},
    {request::ReinforceGuild, reply::GuildReinforced, reinforce},
    {request::BlessGuildMember, reply::GuildMemberBlessed, bless},
    {request::RewardBlessings, reply::GuildBlessingsRewarded, takeBlessings},
    {request::ListGuildLog, reply::GuildLogEnd, listLog},
};

}

RequestRows guildRequests()
{
    return kRows;
}

}
