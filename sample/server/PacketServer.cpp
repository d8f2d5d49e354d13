/*
 * Takes in clients, cuts their byte streams into packets, deciphers these and passes each to the
 * answer of the derived server. Answers gather in the out buffer of a client and leave only after
 * all clients had their turn. Faults set by a test can replace an answer, spoil it or end the
 * connection.
 */
#include "PacketServer.h"

#include "net/LSecurity.h"

namespace server {

using LQuindle::LSecurity;
using LQuindle::ST_Packet;

namespace {

// The length stays readable.
void cipher(std::string& bytes, std::size_t begin, std::size_t size)
{
    LSecurity::LSecuirty_EncryptDecrypt(
        reinterpret_cast<unsigned char*>(bytes.data()) + begin + 2, static_cast<unsigned>(size) - 2, nullptr, 0);
}

}

void Client::send(std::uint16_t id, const PacketWriter& payload)
{
    const ST_Packet packet(id, payload);
    const std::size_t begin = stream.out.size();
    stream.out.append(reinterpret_cast<const char*>(&packet), packet.length);
    // An empty packet adds no bytes, and its size less two would wrap round in cipher.
    if (packet.length > 0)
        cipher(stream.out, begin, packet.length);
}

void PacketServer::watch(std::vector<pollfd>& handles) const
{
    handles.push_back({listener_.handle(), POLLIN, 0});
    for (const Client& client : clients_) {
        // Asks for room to write only while something waits, else poll would return at once every
        // time.
        const short events = client.stream.out.empty() ? POLLIN : POLLIN | POLLOUT;
        handles.push_back({client.stream.handle(), events, 0});
    }
}

void PacketServer::serve()
{
    while (auto socket = listener_.accept())
        clients_.emplace_back(std::move(*socket));
    for (Client& client : clients_)
        serve(client);
    // After the round, for an answer may have gone to another client as well.
    for (Client& client : clients_)
        client.stream.flush();
    clients_.remove_if([](const Client& client) { return !client.stream.isOpen(); });
}

void PacketServer::serve(Client& client)
{
    std::string& in = client.stream.in;
    client.stream.receive();
    while (in.size() >= ST_Packet::kHeaderSize) {
        const std::uint16_t length = PacketReader(in.data(), in.size()).u16(0);
        // A length of 0 would also take nothing from the buffer and repeat this loop for ever.
        if (length < ST_Packet::kHeaderSize || length > ST_Packet::kMaxSize)
            return client.stream.close();
        // The rest is still on its way. What has come stays enciphered until the packet is whole,
        // for deciphering it twice would garble it.
        if (in.size() < length)
            return;
        cipher(in, 0, length);
        ST_Packet request;
        request.assign(in.data(), length);
        in.erase(0, length);
        meetFault(client, request);
    }
}

void PacketServer::meetFault(Client& client, const ST_Packet& request)
{
    const Fault fault = faults.takeForPacket(request.id);
    // Marks where this answer begins, behind those that already wait.
    const std::size_t begin = client.stream.out.size();
    if (fault.kind == Fault::HangUp)
        return client.stream.close();
    if (fault.kind == Fault::Refuse)
        client.send(replyTo(request.id), PacketWriter().i32(fault.value));
    else
        answer(client, request);
    spoil(client.stream, begin, fault);
}

void PacketServer::hangUp()
{
    clients_.clear();
}

}
