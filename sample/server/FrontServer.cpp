/*
 * Answers the packets a client sends before it enters a game server. A request id is looked up in
 * one table, which gives the reply id and the method that answers; a row without a method gets a
 * plain 1, and an unknown id gets no answer here. Signing in stores the account in the client, and
 * the server list later uses it to find that account's players, so sign-in has to come first for
 * them to appear. Longer answers are framed by an opening and a closing packet. The game servers
 * are a fixed table that the list, the suggestion and the entry check share.
 */
#include "FrontServer.h"

#include "BannerBoard.h"

#include <algorithm>
#include <filesystem>

namespace server {
namespace {

constexpr std::int64_t kBuildVersion = 17090600; // older clients must be updated

// The second server is full with 1000 of 1000, so hasRoom is false for it: canEnter reports no
// room and suggestServer passes it over.
constexpr GameServerEntry kGameServers[] = {
    {1, "Lantern", 120, 1000, true},
    {2, "Harbour", 1000, 1000, false},
};

enum VersionResult : std::uint8_t { UpToDate = 1, ClientTooOld = 2, PatchesAvailable = 3 };

const GameServerEntry* findServer(int number)
{
    // Iterators of an array are plain pointers, so the result can be returned as it is. It points
    // into the constant table and stays valid.
    const auto found = std::find_if(std::begin(kGameServers), std::end(kGameServers),
        [number](const GameServerEntry& entry) { return entry.number == number; });
    return found == std::end(kGameServers) ? nullptr : found;
}

}

// A null answer stands for a request that only needs a confirmation.
struct FrontServer::Row {
    std::uint16_t request;
    std::uint16_t reply; // 0: none
    void (FrontServer::*answer)(Client&, const PacketReader&);
};

const FrontServer::Row FrontServer::kRows[] = {
    {4, 5, &FrontServer::versionCheck},
    {7, 8, &FrontServer::patchList},
    {13, 14, nullptr}, // agreement
    {15, 16, &FrontServer::migrate},
    {17, 18, nullptr}, // push device
    {19, 20, &FrontServer::serverList},
    {26, 27, &FrontServer::suggestServer},
    {28, 29, &FrontServer::canEnter},
    {37, 12, &FrontServer::signIn},
    {47, 48, &FrontServer::bannerList},
    {73, 0, &FrontServer::track},
};

const FrontServer::Row* FrontServer::findRow(std::uint16_t request)
{
    const auto found =
        std::find_if(std::begin(kRows), std::end(kRows), [request](const Row& row) { return row.request == request; });
    return found == std::end(kRows) ? nullptr : found;
}

std::uint16_t FrontServer::replyTo(std::uint16_t request) const
{
    const Row* row = findRow(request);
    // Most replies have the id after their request, and that is also the guess for an unknown one.
    // The table is needed for exceptions such as 37, which is answered with 12.
    return row ? row->reply : static_cast<std::uint16_t>(request + 1);
}

void FrontServer::answer(Client& client, const LQuindle::ST_Packet& request)
{
    const Row* row = findRow(request.id);
    if (!row)
        return;
    if (row->answer)
        (this->*row->answer)(client, request.payloadReader());
    else
        client.send(row->reply, PacketWriter().i32(1));
}

void FrontServer::versionCheck(Client& client, const PacketReader& in)
{
    const std::int64_t build = in.i64(1);
    // The age of the build goes first, so an old client isn't told about patches. A build of 0 or
    // below skips that test and is judged by its patches alone.
    const VersionResult result = build > 0 && build < kBuildVersion ? ClientTooOld
        : patchesAfter(in.i64(9)).empty()                           ? UpToDate
                                                                    : PatchesAvailable;
    const std::string address = downloads_.address();
    client.send(5, PacketWriter().u8(result).i64(kBuildVersion).i64(0).text(address, address.size() + 1));
}

std::vector<std::int64_t> FrontServer::patchesAfter(std::int64_t version) const
{
    std::vector<std::int64_t> patches;
    std::error_code none;
    // With the error code a missing folder yields no entries instead of an exception, which means
    // that there are no patches.
    for (const auto& file : std::filesystem::directory_iterator(downloads_.folder() + "/patch", none)) {
        // The file name is the version: 12.zip counts as 12. A name that doesn't begin with a
        // number gives 0 and drops out for any version from 0 up.
        const std::int64_t number = std::strtoll(file.path().stem().c_str(), nullptr, 10);
        if (file.path().extension() == ".zip" && number > version)
            patches.push_back(number);
    }
    // A folder is read in no fixed order, so the versions are sorted to go out in ascending order.
    std::sort(patches.begin(), patches.end());
    return patches;
}

void FrontServer::patchList(Client& client, const PacketReader& in)
{
    const std::vector<std::int64_t> patches = patchesAfter(in.i64(9));
    client.send(8);
    sendList<std::int64_t>(client, 9, patches);
    client.send(10);
}

void FrontServer::signIn(Client& client, const PacketReader& in)
{
    const auto request = in.at<ST_LFrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN>(0);
    IssuedGuest issued;
    const bool isNew = request.signInKind == 1 && request.account.guest.type == ACCOUNT_NEW_GUEST;
    const bool namesAccount = request.signInKind == 1 || request.signInKind == 3;
    // Kind 1 either creates a guest or signs in an existing one, kind 3 only signs in, and any
    // other kind leaves the account at 0, which is refused below. The id and password in the reply
    // are filled only for a new guest.
    client.account = isNew ? accounts_.createGuest(issued) : namesAccount ? accounts_.signIn(request.account) : 0;
    if (client.account == 0)
        return client.send(12, PacketWriter().i32(2));
    accounts_.setKorean(client.account, isKorean_);
    client.send(12,
        PacketWriter()
            .i32(1)
            .i64(client.account)
            .i64(accounts_.keyOf(client.account))
            .u8(isNew)
            .u8(0) // no special permission
            .text(issued.id, 10)
            .text(issued.password, 64));
}

void FrontServer::migrate(Client& client, const PacketReader& in)
{
    // The two logins lie one behind the other from offset 2: first the account to move from, then
    // the one to move to.
    const auto from = in.at<U_Account_Req_Login_Data>(2);
    const auto to = in.at<U_Account_Req_Login_Data>(2 + sizeof(U_Account_Req_Login_Data));
    client.send(16, PacketWriter().i32(accounts_.move(from, to)));
}

PacketWriter FrontServer::serverRecord(const GameServerEntry& entry) const
{
    // The record is 147 bytes long: 10 up to the capacity, 4 flags, 32 for the name, 65 for the
    // address, 2 for the port and 34 zeros. suggestServer sends as many zeros when no server is
    // open, so both must change together.
    PacketWriter out;
    out.u8(0).u16(entry.number).zeros(3).u16(entry.players).u16(entry.capacity);
    out.u8(1).u8(0).u8(0).u8(entry.isRecommended); // open, no maintenance
    return out.text(entry.name, 32).text("127.0.0.1", 65).u16(gamePort_).zeros(4 + 4 + 1 + 25);
}

void FrontServer::serverList(Client& client, const PacketReader&)
{
    client.send(20);
    const std::vector<PlayerEntry> players = playersOf_(client.account);
    PacketWriter characters;
    characters.u8(static_cast<std::uint8_t>(players.size()));
    for (const PlayerEntry& player : players)
        characters.i16(player.server).i64(player.uniqueNumber).text(player.nickName, 32).i16(player.level).zeros(16);
    // Packet 21 is left out for an account without players; the packets around it are sent in any
    // case.
    if (!players.empty())
        client.send(21, characters);
    client.send(22);
    client.send(23);
    PacketWriter list;
    list.u8(std::size(kGameServers));
    for (const GameServerEntry& entry : kGameServers) {
        const PacketWriter record = serverRecord(entry);
        list.raw(record.data(), record.size());
    }
    client.send(24, list);
    client.send(25);
}

void FrontServer::suggestServer(Client& client, const PacketReader&)
{
    const auto open = std::find_if(std::begin(kGameServers), std::end(kGameServers),
        [](const GameServerEntry& entry) { return entry.isRecommended && entry.hasRoom(); });
    client.send(27, open == std::end(kGameServers) ? PacketWriter().zeros(147) : serverRecord(*open));
}

void FrontServer::canEnter(Client& client, const PacketReader& in)
{
    const GameServerEntry* entry = findServer(in.u16(1));
    PacketWriter out;
    // The number asked for is sent back even if no such server exists; the flags and the player
    // count are then 0.
    out.u8(entry && entry->hasRoom()).u8(0).u16(in.u16(1)).zeros(3).u8(entry != nullptr);
    client.send(29, out.u16(entry ? entry->players : std::uint16_t{0}));
}

void FrontServer::bannerList(Client& client, const PacketReader&)
{
    client.send(48);
    for (const ST_Banner& banner : bannerBoard(downloads_.address()))
        client.send(49, PacketWriter().put(banner));
    client.send(50);
}

void FrontServer::track(Client&, const PacketReader& in)
{
    trackingSteps.push_back(in.u8(0));
}

}
