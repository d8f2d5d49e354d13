// What both servers share: clients that speak in enciphered packets.
#pragma once

#include "Faults.h"
#include "Stream.h"
#include "lib/PacketWriter.h"
#include "net/ST_Packet.h"

#include <list>
#include <poll.h>
#include <span>
#include <vector>

namespace server {

class Client {
public:
    explicit Client(Socket socket)
        : stream(std::move(socket))
    {
    }

    void send(std::uint16_t id, const PacketWriter& payload = {});

    Stream stream;
    std::int64_t account = 0; // once signed in
    std::int64_t player = 0; // at the game server, once his data was loaded
    std::int64_t gameKey = 0; // issued by the login
};

class PacketServer {
public:
    explicit PacketServer(std::uint16_t port)
        : listener_(port)
    {
    }
    virtual ~PacketServer() = default;

    std::uint16_t port() const { return listener_.port(); }
    void watch(std::vector<pollfd>& handles) const;
    void serve(); // everything that can be done without waiting
    void hangUp(); // on everyone

    Faults faults;

protected:
    virtual void answer(Client& client, const LQuindle::ST_Packet& request) = 0;
    virtual std::uint16_t replyTo(std::uint16_t request) const = 0;

    std::list<Client>& clients() { return clients_; }

private:
    void serve(Client& client);
    void meetFault(Client& client, const LQuindle::ST_Packet& request);

    Listener listener_;
    std::list<Client> clients_;
};

// Lists travel as a count byte and as many records as a packet holds.
template <class Record>
void sendList(Client& client, std::uint16_t id, std::span<const Record> records, std::size_t atMost = 255)
{
    const std::size_t perPacket = std::min(atMost, (LQuindle::ST_Packet::kMaxPayload - 1) / sizeof(Record));
    while (!records.empty()) {
        const auto part = records.first(std::min(perPacket, records.size()));
        client.send(id, PacketWriter().u8(static_cast<std::uint8_t>(part.size())).raw(part.data(), part.size_bytes()));
        records = records.subspan(part.size());
    }
}

}
