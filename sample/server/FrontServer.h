// The server that a client meets first: versions, patches, sign-in, the list of game servers, banners.
#pragma once

#include "Accounts.h"
#include "HttpServer.h"
#include "PacketServer.h"
#include "PlayerEntry.h"

#include <functional>

namespace server {

struct GameServerEntry {
    std::uint16_t number;
    const char* name;
    std::uint16_t players;
    std::uint16_t capacity;
    bool isRecommended;

    // A server whose players equal its capacity is full.
    bool hasRoom() const { return players < capacity; }
};

class FrontServer : public PacketServer {
public:
    using PlayersOf = std::function<std::vector<PlayerEntry>(std::int64_t account)>;

    // Downloads come from the web server; every game server of the list is the one at that port.
    FrontServer(std::uint16_t port, const HttpServer& downloads, std::uint16_t gamePort, Accounts& accounts,
        PlayersOf playersOf, bool isKorean = false)
        : PacketServer(port)
        , downloads_(downloads)
        , gamePort_(gamePort)
        , accounts_(accounts)
        , playersOf_(std::move(playersOf))
        , isKorean_(isKorean)
    {
    }

    // Each tracking request adds one step, for all clients together and in order of arrival.
    std::vector<int> trackingSteps; // as they were reported

protected:
    // Requests that aren't in kRows are dropped here without a reply.
    void answer(Client& client, const LQuindle::ST_Packet& request) override;
    std::uint16_t replyTo(std::uint16_t request) const override;

private:
    // The row is only declared here, so the table and its layout can change without touching this
    // header.
    struct Row;
    static const Row kRows[];
    // Returns null for an unknown request, which both answer and replyTo must test.
    static const Row* findRow(std::uint16_t request);

    void versionCheck(Client& client, const PacketReader& in);
    void patchList(Client& client, const PacketReader& in);
    void signIn(Client& client, const PacketReader& in);
    void migrate(Client& client, const PacketReader& in);
    void serverList(Client& client, const PacketReader& in);
    void suggestServer(Client& client, const PacketReader& in);
    void canEnter(Client& client, const PacketReader& in);
    void bannerList(Client& client, const PacketReader& in);
    void track(Client& client, const PacketReader& in);

    // Versions above the given one, in ascending order. The folder is read anew at each call, so a
    // patch added while the server runs is found.
    std::vector<std::int64_t> patchesAfter(std::int64_t version) const;
    PacketWriter serverRecord(const GameServerEntry& entry) const;

    // This and accounts_ are references, so both objects must outlive the server.
    const HttpServer& downloads_;
    std::uint16_t gamePort_;
    Accounts& accounts_;
    // Asked again for every server list, with the account that signIn stored in the client.
    PlayersOf playersOf_;
    // Applied to an account at each successful sign-in.
    bool isKorean_;
};

}
