// The hub with a server of the test's own at the other end, and screens that write down what they are told.
#pragma once

#include "GameContext.h"
#include "engine/app/Application.h"
#include "engine/base/Random.h"
#include "engine/storage/Files.h"
#include "lib/CLocalTimer.h"
#include "lib/Edition.h"
#include "manager/StringManager.h"
#include "net/LSecurity.h"
#include "net/Screens.h"
#include "net/Session.h"
#include "platform/WriteableFileSystem.h"
#include "player/Player.h"

#include "TemporaryFolder.h"
#include "net/LoopbackServer.h"

// Records the calls as text joined by ", ", so a test can compare both what was told and in which
// order. discardData is kept apart in discarded and adds no text, and a test sets topScene itself
// to choose the answer of topSceneTag.
class RecordingScreens : public Screens {
public:
    void updataData(const LQuindle::ST_Packet& packet) override { note("packet " + std::to_string(packet.id)); }
    void netwait_blockButtons(bool on) override { note(on ? "block" : "free"); }
    void netwait_displayLoading(bool on) override { note(on ? "loading" : "loaded"); }
    void netwait_show_msg(int kind) override { note("message " + std::to_string(kind)); }
    void discardData(std::uint16_t awaitedReply) override { discarded = awaitedReply; }
    void showNetworkErrorPopup(bool gameServer) override { note(gameServer ? "game error" : "front error"); }
    int topSceneTag() override { return topScene; }
    void openScene(int tag, bool, bool, const char*) override { note("scene " + std::to_string(tag)); }
    void GoMainScene() override { note("main scene"); }
    void moveResultScene(int mode, bool flag, int value) override
    {
        note("result " + std::to_string(mode) + " " + std::to_string(flag) + " " + std::to_string(value));
    }
    void set_RES_MAINSTATUS_CHANGE_CHECK(std::uint8_t kind, std::int32_t value) override
    {
        note("status " + std::to_string(kind) + " " + std::to_string(value));
    }

    void note(const std::string& line) { lines += (lines.empty() ? "" : ", ") + line; }
    // Taking the text also empties it, so a second call in a row gives "". Call it before an
    // action whose effect is to be read alone.
    std::string told() { return std::exchange(lines, {}); } // since the last time

    int topScene = 0;
    std::uint16_t discarded = 0;

private:
    std::string lines;
};

class HubTest : public testing::Test {
protected:
    HubTest()
    {
        // Services start anew before the host and folders are set, since those settings belong to
        // the fresh services. The hub is fetched at the end, when screens, files and application
        // are in place.
        engine::resetServices();
        engine::setHost(&device);
        folder.write("writable/.keep", "");
        engine::files().setWritableFolder(folder / "writable/");
        engine::files().setPackageRoot(folder / "package/");
        install(&screens);
        app = std::make_unique<engine::Application>();
        engine::seedRandom(1); // the same rolls in every run
        hub = GameContext::getCtx();
    }
    ~HubTest() override
    {
        // The body runs before the members are destroyed, so the hub goes first and the pointers
        // to screens and device are withdrawn while both still exist. Edition, account and clock
        // offsets outlive a hub and would leak into the next test.
        GameContext::removeCtx();
        GameContext::SetAccountInfo(0, 0);
        setEdition("ko"); // as a program begins
        CLocalTimer::setDeviceClock(nullptr);
        CLocalTimer::s_diffTimeSrvVsLocal = CLocalTimer::s_diffTimeZoneSrvVsLocal = 0;
        install(static_cast<Screens*>(nullptr));
        app.reset();
        engine::setHost(nullptr);
        engine::resetServices();
    }

    // One turn of the program: the hub first, then the application. With dt at 0 the network can
    // be served without moving scheduled work forward.
    void frame(float dt = 0)
    {
        hub->Update(dt);
        app->frame(dt);
    }

    void accept()
    {
        ASSERT_TRUE(server.accept());
        // The comma runs a frame and then yields isConnected. The server's side is accepted before
        // this, but the hub notices its connection while frames run.
        ASSERT_TRUE(eventually([this] { return frame(), session().isConnected; }));
    }
    void connectToFront()
    {
        hub->setFrontServerIP("127.0.0.1");
        hub->setFrontServerPort(server.port);
        hub->Network_ConnectTry();
        accept();
        // Whatever connecting made the hub send or tell the screens is dropped here, so a test
        // starts with both records empty.
        sent();
        screens.told();
    }
    void connectToGame()
    {
        hub->Network_ConnectTry("127.0.0.1", server.port);
        accept();
        sent();
        screens.told();
    }
    // The sample's tables and texts, with a player who owns nothing yet.
    void enterWorld()
    {
        // Replaces the package folder set in the constructor. The locale is named before its texts
        // are loaded, and both come before init.
        engine::files().setPackageRoot(sampleFolder());
        WriteableFileSystem::setSearchPath();
        hub->setLocaleString("en");
        StringManager::getStringManager()->loadLocale();
        hub->SetDataVersion(1);
        ASSERT_TRUE(hub->init());
    }
    void signIn(std::int64_t unique, std::int64_t key)
    {
        // A player made by enterWorld is kept; init runs here just when there is none.
        if (!hub->GetPlayer())
            hub->init();
        hub->GetPlayer()->profile.uniqueNumber = unique;
        hub->GetPlayer()->profile.gameKey = key;
    }

    // What has reached the server since the last time.
    std::vector<LQuindle::ST_Packet> sent()
    {
        std::vector<LQuindle::ST_Packet> packets;
        // The heartbeat serves as an end mark: TCP keeps the order, so whatever was sent earlier
        // is read first. Reading stops at the first id of 0 or 1, and that packet is taken off
        // again. Ids 40, 41 and then the mark give 40 and 41.
        for (hub->Network_Send_Heartbeat();; packets.push_back(receive()))
            if (!packets.empty() && packets.back().id <= 1)
                break;
        packets.pop_back();
        return packets;
    }
    std::string sentIds()
    {
        std::string ids;
        for (const auto& packet : sent())
            ids += std::to_string(packet.id) + " ";
        return ids;
    }

    void reply(std::uint16_t id, const PacketWriter& payload)
    {
        PacketWriter out;
        // The length counts itself and the id, two bytes each: a payload of 5 bytes is sent with
        // length 9.
        out.u16(static_cast<std::uint16_t>(payload.size() + 4)).u16(id).raw(payload.data(), payload.size());
        server.write(ciphered({out.data(), out.size()}));
    }
    // Runs frames until the screens were told something.
    std::string toldAfter(std::uint16_t id, const PacketWriter& payload)
    {
        reply(id, payload);
        std::string told;
        // Frames run until the text is not empty, so anything told earlier and not yet taken would
        // end the wait at once. After a vain wait the test fails and "" is returned.
        eventually([&] { return frame(), !(told = screens.told()).empty(); });
        return told;
    }

    // The same call ciphers replies and deciphers what the hub sent, and works on the copy passed
    // in. The two length bytes stay plain, since a reader needs them before it has the rest; the
    // packet must hold at least those two.
    static std::string ciphered(std::string packet)
    {
        LQuindle::LSecurity::LSecuirty_EncryptDecrypt(
            reinterpret_cast<unsigned char*>(packet.data()) + 2, static_cast<unsigned>(packet.size()) - 2, nullptr, 0);
        return packet;
    }

    TemporaryFolder folder;
    engine::RecordingHost device;
    RecordingScreens screens;
    LoopbackServer server;
    std::unique_ptr<engine::Application> app;
    GameContext* hub = nullptr;

private:
    LQuindle::ST_Packet receive()
    {
        LQuindle::ST_Packet packet;
        // The length is read alone, then size - 2 further bytes, so the next packet stays in the
        // socket. With fewer than two bytes an empty packet goes back to sent().
        const std::string length = server.read(2);
        if (length.size() < 2)
            return packet;
        const std::size_t size = PacketReader(length.data(), 2).u16(0);
        const std::string whole = ciphered(length + server.read(size - 2));
        packet.assign(whole.data(), static_cast<std::uint16_t>(whole.size()));
        return packet;
    }
};

inline std::string payloadOf(const LQuindle::ST_Packet& packet)
{
    const PacketReader in = packet.payloadReader();
    // Copies the bytes into a string, which stays valid after the packet is gone.
    return {in.data(), in.size()};
}

// Bytes as text that a failed test can show.
inline std::string hex(const std::string& bytes)
{
    std::string out;
    std::size_t zeros = 0;
    // A run of zeros is written as its length: the bytes 01 00 00 00 FF become "01 0x3 FF ". It is
    // called before each other byte and once after the loop, or zeros at the end would be lost.
    const auto flush = [&] {
        if (zeros > 0)
            out += "0x" + std::to_string(zeros) + " ";
        zeros = 0;
    };
    for (const char byte : bytes) {
        if (byte == 0) {
            ++zeros;
            continue;
        }
        flush();
        // Two digits, a blank and the terminator fill the four characters. The cast to unsigned
        // char keeps a negative char from printing as eight digits.
        char two[4];
        std::snprintf(two, sizeof two, "%02X ", static_cast<unsigned>(static_cast<unsigned char>(byte)));
        out += two;
    }
    flush();
    return out;
}

inline std::string hex(const PacketWriter& payload)
{
    return hex(std::string(payload.data(), payload.size()));
}
