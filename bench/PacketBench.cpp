// Packets received, cut, deciphered and dispatched a second, beside the plain decipher loop over the same bytes.
#include "GameContext.h"
#include "net/LSecurity.h"
#include "net/Screens.h"
#include "net/Session.h"

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <chrono>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr std::size_t kPacketsAtOnce = 100;

void decipher(std::string& packets, std::size_t length)
{
    for (std::size_t at = 0; at < packets.size(); at += length)
        LQuindle::LSecurity::LSecuirty_EncryptDecrypt(
            reinterpret_cast<unsigned char*>(packets.data()) + at + 2, static_cast<unsigned>(length - 2), nullptr, 0);
}

// Enciphered, of a kind that goes to the screens.
std::string makePackets(std::size_t length)
{
    PacketWriter one;
    one.u16(static_cast<std::uint16_t>(length)).u16(5).zeros(length - 4);
    std::string packets;
    for (std::size_t i = 0; i < kPacketsAtOnce; ++i)
        packets.append(one.data(), one.size());
    decipher(packets, length);
    return packets;
}

void packetsDecipheredOnly(benchmark::State& state)
{
    const auto length = static_cast<std::size_t>(state.range(0));
    std::string packets = makePackets(length);
    for (auto _ : state) {
        decipher(packets, length);
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(kPacketsAtOnce));
}
BENCHMARK(packetsDecipheredOnly)->Arg(64)->Arg(1024);

struct CountingScreens : Screens {
    void updataData(const LQuindle::ST_Packet&) override { ++count; }
    std::size_t count = 0;
};

// The hub's peer: a socket that the hub has connected to.
int connectHub(GameContext& hub)
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    if (bind(listener, generic, size) != 0 || listen(listener, 1) != 0 || getsockname(listener, generic, &size) != 0)
        return -1;
    hub.setFrontServerIP("127.0.0.1");
    hub.setFrontServerPort(ntohs(address.sin_port));
    hub.Network_ConnectTry();
    const int peer = accept(listener, nullptr, nullptr);
    close(listener);
    while (!session().isConnected)
        hub.Update(0);
    return peer;
}

void packetsDispatched(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    CountingScreens screens;
    install(&screens);
    GameContext& hub = *GameContext::getCtx();
    const int peer = connectHub(hub);
    const std::string packets = makePackets(static_cast<std::size_t>(state.range(0)));
    for (auto _ : state) {
        if (send(peer, packets.data(), packets.size(), 0) != static_cast<ssize_t>(packets.size()))
            state.SkipWithError("the peer is gone");
        const auto start = Clock::now();
        for (screens.count = 0; screens.count < kPacketsAtOnce;)
            hub.Update(0);
        state.SetIterationTime(std::chrono::duration<double>(Clock::now() - start).count());
    }
    state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(kPacketsAtOnce));
    close(peer);
    GameContext::removeCtx();
    install(static_cast<Screens*>(nullptr));
}
BENCHMARK(packetsDispatched)->Arg(64)->Arg(1024)->UseManualTime();

}
