#include "GameServer.h"

#include "Families.h"
#include "Raids.h"
#include "Wars.h"
#include "lib/CLocalTimer.h"
#include "lib/Edition.h"
#include "net/LSecurity.h"

namespace server {
namespace {

enum PacketId : std::uint16_t {
    Heartbeat = 1,
    Login = 2,
    LoggedIn = 3,
    CreatePlayer = 4,
    PlayerCreated = 5,
    MaintenanceNow = 7,
    DataLoad = 8,
};

// The two numbers that identify somebody travel obscured: the first by the cipher key, the second by the first.
struct Identity {
    std::int64_t number;
    std::int64_t key;
};

Identity readObscured(const PacketReader& in)
{
    using LQuindle::LSecurity;
    char bytes[16] = {};
    for (std::size_t i = 0; i < sizeof bytes; ++i)
        bytes[i] = static_cast<char>(in.u8(i));
    const auto data = reinterpret_cast<unsigned char*>(bytes);
    LSecurity::LSecuirty_EncryptDecrypt(data + 8, 8, bytes, 8);
    LSecurity::LSecuirty_EncryptDecrypt(data, 8, LSecurity::key().data(), 8);
    const PacketReader plain(bytes, sizeof bytes);
    return {plain.i64(0), plain.i64(8)};
}

// Some rules differ by edition. In a test the client runs in this program as well, and has its own.
class EditionOf {
public:
    explicit EditionOf(const Save& save) { setEdition(save.isKorean ? "ko" : "us"); }
    ~EditionOf()
    {
        IS_GLOBAL_VERSION = wasGlobal_;
        IS_JAPAN_VERSION = wasJapan_;
    }
    EditionOf(const EditionOf&) = delete;
    EditionOf& operator=(const EditionOf&) = delete;

private:
    const bool wasGlobal_ = IS_GLOBAL_VERSION;
    const bool wasJapan_ = IS_JAPAN_VERSION;
};

const RequestRow* findRow(std::uint16_t request)
{
    static const auto rows = [] {
        std::map<std::uint16_t, const RequestRow*> all;
        for (const RequestRows& family : {heroRequests(), shopRequests(), mapRequests(), rewardRequests(),
                 accountRequests(), friendRequests(), restaurantRequests(), arenaRequests(), towerRequests(),
                 forestRequests(), guildRequests(), raidRequests(), guildWarRequests()})
            for (const RequestRow& row : family)
                all[row.request] = &row;
        return all;
    }();
    const auto found = rows.find(request);
    return found == rows.end() ? nullptr : found->second;
}

}

std::uint16_t GameServer::replyTo(std::uint16_t request) const
{
    const RequestRow* row = findRow(request);
    return row ? row->reply : static_cast<std::uint16_t>(request + 1);
}

void GameServer::answer(Client& client, const LQuindle::ST_Packet& request)
{
    dispatch(client, request.id, request.payloadReader());
    deliverPushes();
    world_.forgetNow();
}

void GameServer::dispatch(Client& client, std::uint16_t id, const PacketReader& in)
{
    switch (id) {
    case Heartbeat:
        return;
    case Login:
        return login(client, in);
    case CreatePlayer:
        return createPlayer(client, in);
    case DataLoad:
        return loadData(client, in);
    default:
        return serveRequest(client, id, in);
    }
}

void GameServer::login(Client& client, const PacketReader& in)
{
    const Identity who = readObscured(in);
    if (!accounts_.isSignedIn(who.number, who.key))
        return client.send(LoggedIn, PacketWriter().u8(0));

    client.account = who.number;
    client.gameKey = randomKey();
    const Save* save = world_.findOnArrival(who.number);
    PacketWriter out;
    out.u8(1).i64(client.gameKey).u8(save != nullptr).i64(save ? save->player.profile.uniqueNumber : 0).zeros(152);
    const std::time_t now = Player::getCurrentTimeT();
    std::tm clock{};
    localtime_r(&now, &clock);
    out.i32(static_cast<std::int32_t>(now)).u8(0).u8(save && (save->usedCoupons & kReviewCoupon) != 0);
    client.send(LoggedIn, out.i32(static_cast<std::int32_t>(-clock.tm_gmtoff)));
}

void GameServer::createPlayer(Client& client, const PacketReader& in)
{
    const bool isExpected = client.gameKey > 0 && in.i64(0) == client.gameKey && !world_.findByAccount(client.account);
    if (!isExpected)
        return client.send(PlayerCreated, PacketWriter().i32(0));
    const Save& save = world_.create(client.account, in.text(8, 32));
    client.send(PlayerCreated, PacketWriter().i32(1).i64(save.player.profile.uniqueNumber));
}

// The first load after a login binds the connection to the player that was chosen.
void GameServer::loadData(Client& client, const PacketReader& in)
{
    const Identity who = readObscured(in);
    Save* save = world_.find(who.number);
    if (save && client.gameKey > 0 && save->account == client.account)
        save->gameKey = client.gameKey;
    if (!save || who.key <= 0 || save->gameKey != who.key)
        return client.stream.close();
    if (client.gameKey > 0)
        save->isKorean = accounts_.isKorean(client.account);
    const EditionOf edition(*save);
    client.player = who.number;
    world_.catchUp(*save);
    payForgottenLoot(*save);
    sendPlayerData({world_, *save, save->player, client, in, 9, downloads_});
}

// A connection that was lost comes back without a login: the identity in the request is what counts.
void GameServer::serveRequest(Client& client, std::uint16_t id, const PacketReader& in)
{
    const RequestRow* row = findRow(id);
    if (!row)
        return;
    Save* save = world_.find(in.i64(row->playerAt));
    const std::int64_t key = in.i64(row->keyAt);
    if (!save || key <= 0 || save->gameKey != key)
        return row->reply ? client.send(row->reply, PacketWriter().i32(0)) : void();
    const EditionOf edition(*save);
    client.player = save->player.profile.uniqueNumber;
    world_.catchUp(*save);
    row->serve({world_, *save, save->player, client, in, row->reply, downloads_});
}

void GameServer::deliverPushes()
{
    for (const Push& push : std::exchange(world_.pushes, {}))
        for (Client& client : clients())
            if (client.player == push.player)
                client.send(push.id, push.payload);
}

void GameServer::passTime()
{
    passWarTime(world_);
    passRaidTime(world_);
    for (const Client& client : clients())
        if (Save* save = world_.find(client.player)) {
            const EditionOf edition(*save);
            world_.catchUp(*save); // a day begins for those, too, who only look on
        }
    deliverPushes();
}

void GameServer::closeForMaintenance(std::time_t end)
{
    for (Client& client : clients()) {
        client.send(MaintenanceNow, PacketWriter().u8(1).i32(static_cast<std::int32_t>(end)));
        client.stream.flush();
    }
}

}
