/*
 * Calls the hub's front server requests and compares the packets that go out, byte by byte, with
 * ones built by hand. What a request holds depends on state set beforehand: the data version, the
 * account, region and locale, the stored credentials and the shared bridges for push messages and
 * social accounts. Sign-in takes most of the room: which account is chosen, where its id and
 * password are kept, and what a sign-out or a move to another account changes.
 */
#include "net/HubFixture.h"

#include "engine/app/Services.h"
#include "engine/storage/Settings.h"
#include "net/StoredText.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"

namespace {

// Every test starts connected to the front server. The bridges are shared by the whole process, so
// the destructor puts them back to empty; otherwise a token set in one test would change the
// packets of the next.
class FrontRequest : public HubTest {
protected:
    FrontRequest() { connectToFront(); }
    ~FrontRequest() override
    {
        PushNotificationBridge::sharedPNS() = {};
        FaceBookBridge::sharedFB() = {};
        TwitterBridge::sharedTwitter() = {};
        NaverBridge::sharedNaver() = {};
        GoogleBridge::sharedGoogle() = {};
    }

    // The id and the payload of the one packet that a call sends.
    template <class Call>
    std::string sentBy(const Call& call)
    {
        // The packets are joined without a separator. A second, unexpected packet therefore makes
        // the comparison with packet() fail, and a call that sends nothing gives an empty string.
        call(*hub);
        std::string out;
        for (const auto& packet : sent())
            out += std::to_string(packet.id) + ": " + hex(payloadOf(packet));
        return out;
    }
    static std::string packet(int id, const PacketWriter& payload) { return std::to_string(id) + ": " + hex(payload); }
};

TEST_F(FrontRequest, SendsTheBytesOfItsRow)
{
    constexpr std::int64_t build = 17090600;
    // Before a data version is set, both version numbers go out as zeros, the build number too.
    // After SetDataVersion the same request, first among the cases below, carries both.
    EXPECT_EQ(sentBy([](auto& h) { h.FrontPlayer_PACKET_REQ_VERSIONCHECK(); }),
        packet(4, PacketWriter().u8(1).zeros(16).u8(1)));
    hub->SetDataVersion(17090601);
    GameContext::SetAccountInfo(7, 8);

    const struct {
        int id;
        void (*call)(GameContext&);
        PacketWriter payload;
    } cases[] = {
        {4, [](auto& h) { h.FrontPlayer_PACKET_REQ_VERSIONCHECK(); },
            PacketWriter().u8(1).i64(build).i64(17090601).u8(1)},
        {7, [](auto& h) { h.FrontPlayer_PACKET_REQ_PATCHVERSIONLIST(); },
            PacketWriter().u8(1).i64(build).i64(17090601)},
        {13, [](auto& h) { h.FrontPlayer_PACKET_REQ_AUTH_AGREEMENT_SET(2); }, PacketWriter().u8(2).i64(7).i64(8)},
        {19, [](auto& h) { h.FrontPlayer_PACKET_REQ_GAMESERVER_LIST(); }, PacketWriter().u16(1)},
        {28, [](auto& h) { h.FrontPlayer_PACKET_REQ_GAMESERVER_CANENTER(258); },
            PacketWriter().u8(7).u16(258).zeros(3)},
        {47, [](auto& h) { h.FrontPlayer_PACKET_REQ_BANNER_LIST(); }, PacketWriter().u8(1)},
    };
    for (const auto& c : cases)
        EXPECT_EQ(sentBy(c.call), packet(c.id, c.payload));
    // Server number 0 makes no request at all, unlike 258 above, which also shows that the number
    // takes two bytes.
    EXPECT_EQ(sentBy([](auto& h) { h.FrontPlayer_PACKET_REQ_GAMESERVER_CANENTER(0); }), "");
}

TEST_F(FrontRequest, TrackingStepsGoOutOnceAndRising)
{
    const auto track = [](int step) {
        return
            [step](GameContext& h) { h.FrontPlayer_PACKET_REQ_PLAYER_TRACKING_DATA(static_cast<std::uint8_t>(step)); };
    };
    // A step that could not be sent does not count as done: 41 still goes out once the advertising
    // id is there. After that neither 41 again nor a lower step is sent.
    EXPECT_EQ(sentBy(track(41)), "") << "the device has no advertising id yet";
    PushNotificationBridge::sharedPNS().setAdvertisingID("ad");
    EXPECT_EQ(sentBy(track(41)), packet(73, PacketWriter().u8(41).text("ad", 256)));
    EXPECT_EQ(sentBy(track(41)) + sentBy(track(40)) + sentBy(track(0)), "");
}

TEST_F(FrontRequest, RegistersADeviceOnlyWithAToken)
{
    const auto registerDevice = [](GameContext& h) { h.FrontPlayer_PACKET_REQ_PUSHDEVICE_REGISTER(); };
    // Five characters are too few for a token, six are enough.
    PushNotificationBridge::sharedPNS().setToken("12345");
    EXPECT_EQ(sentBy(registerDevice), "");
    PushNotificationBridge::sharedPNS().setToken("123456");
    // With a token but no account the packet still goes out, blank: 8 + 1 + 1 + 1 + 8 + 255 = 274
    // zeros, the size of the filled one below.
    EXPECT_EQ(sentBy(registerDevice), packet(17, PacketWriter().zeros(274)));
    GameContext::SetAccountInfo(7, 8);
    hub->setLocaleString("tw");
    EXPECT_EQ(
        sentBy(registerDevice), packet(17, PacketWriter().i64(7).u8(1).u8(1).u8(6).i64(INT64_MAX).text("123456", 255)));
}

// A sign-in: kind, then the account record, then what the device tells about itself.
PacketWriter loginBytes(int kind, const PacketWriter& account, const char* contactKo = "", const char* contact = "")
{
    // The account record is padded to 773 bytes so that what follows keeps its place; it must not
    // be longer, as the padding is the difference. An 11 byte record would get 762 zeros. The
    // contact has two places, one of 32 bytes before the record and one of 128 behind it.
    PacketWriter out;
    out.u8(static_cast<std::uint8_t>(kind)).u8(1).text(contactKo, 32).raw(account.data(), account.size());
    return out.zeros(773 - account.size()).u8(1).text(contact, 128).zeros(256 + 260 + 260);
}

TEST_F(FrontRequest, SignsInWithTheChosenAccount)
{
    const auto login = [this](const char* id, const char* password) {
        return sentBy([=](GameContext& h) { h.FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(id, password); });
    };
    const PacketWriter newGuest = PacketWriter().u8(1);
    EXPECT_EQ(login(nullptr, nullptr), packet(37, loginBytes(1, newGuest)));
    EXPECT_EQ(login("abc", "pw"), packet(37, loginBytes(1, newGuest))) << "too short an id";
    EXPECT_EQ(login("abcd", "pw"), packet(37, loginBytes(1, PacketWriter().u8(0).text("abcd", 10).text("pw", 64))));
    // The password waits under its temporary name until the server accepts the sign-in. It must be
    // found in the credentials and not in the settings.
    EXPECT_EQ(engine::credentials().get("strTempAccountEncodedPW"), "pw");
    EXPECT_FALSE(engine::settings().has("strTempAccountEncodedPW")) << "never in the clear";

    PushNotificationBridge::sharedPNS().setContactInformation("me@x");
    engine::settings().setInt("strAccountType", 8);
    // Account type 8 signs in with kind 0 and an empty record. The contact goes into the long
    // field here and, once the region is "ko", into the short one at the front.
    EXPECT_EQ(login(nullptr, nullptr), packet(37, loginBytes(0, PacketWriter(), "", "me@x")));
    hub->setRegionString("ko");
    EXPECT_EQ(login(nullptr, nullptr), packet(37, loginBytes(0, PacketWriter(), "me@x", "")));

    engine::settings().setInt("strAccountType", 2);
    FaceBookBridge::sharedFB().setupAccessToken("token", "123", "Ann");
    // Type 2 takes its record from the Facebook bridge: the type, the id as a number, 64 empty
    // bytes and the token. Type 4 has no token below, so the record stays empty although the kind
    // is still 3.
    EXPECT_EQ(login(nullptr, nullptr),
        packet(37, loginBytes(3, PacketWriter().u8(2).i64(123).zeros(64).text("token", 350), "me@x", "")));
    engine::settings().setInt("strAccountType", 4);
    EXPECT_EQ(login(nullptr, nullptr), packet(37, loginBytes(3, PacketWriter(), "me@x", ""))) << "no token, no record";
}

TEST_F(FrontRequest, AGuestOutlivesDamagedSettings)
{
    const auto login = [this] {
        hub->setRegionString("us"); // as the player chooses again
        return sentBy([](GameContext& h) { h.FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr); });
    };
    const std::string same = packet(37, loginBytes(1, PacketWriter().u8(0).text("abcd", 10).text("pw", 64)));
    // The id lies in the settings and the password in the credentials. The first sign-in has to
    // carry the id over, because the loop then ruins the settings file in three ways: empty, cut
    // off in the middle of a tag, and no markup at all.
    engine::settings().setText("us.strAccountID", "abcd"); // where earlier versions kept it
    engine::credentials().set("us.strAccountEncodedPW", "pw");
    EXPECT_EQ(login(), same);
    for (const char* content : {"", "<settings><value key=\"us.strAccountID\" te", "garbage"}) {
        folder.write("writable/settings.xml", content);
        // Both stores are reset so that nothing held in memory can stand in for what was written
        // to disk.
        engine::resetSettings();
        engine::resetCredentials();
        EXPECT_EQ(login(), same) << content;
    }
}

TEST_F(FrontRequest, ARefusedAccountIsNotKeptByTheNextSignIn)
{
    // No region is set, so the stored names begin with a bare dot.
    engine::credentials().set({{".strAccountID", "mine"}, {".strAccountEncodedPW", "pw"}});
    hub->FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN("other", "wrong");
    // The refused pair "other" and "wrong" is still waiting under the temporary names. Signing in
    // with a social account must drop it, or the success below, which has issued at 0, would store
    // it over "mine".
    engine::settings().setInt("strAccountType", 2);
    hub->FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_LOGIN(nullptr, nullptr);
    hub->Network_Process_Packet({12, PacketWriter().i32(1).i64(77).i64(88).zeros(80)});
    EXPECT_EQ(hub->storedGuestId(), "mine");
    EXPECT_EQ(engine::credentials().get(".strAccountEncodedPW"), "pw");
}

TEST_F(FrontRequest, MovesAGuestToASocialAccount)
{
    const auto move = [this](std::uint8_t from, std::uint8_t to) {
        const auto call = [from, to](GameContext& h) { h.FrontPlayer_PACKET_REQ_AUTH_ACCOUNT_MIGRATION(from, to); };
        return sentBy(call);
    };
    GoogleBridge::sharedGoogle().setupAccessToken("token", "ann@g", "Ann");
    EXPECT_EQ(move(0, 4), "") << "no stored guest";
    engine::settings().setText(".strAccountID", "abc");
    engine::credentials().set(".strAccountEncodedPW", "pwd");
    // Behind the two leading bytes stand two account records of 773 bytes each. The guest's is 1 +
    // 10 + 64 + 698, the Google one 1 + 8 + 64 + 350 + 350.
    EXPECT_EQ(move(0, 4),
        packet(15,
            PacketWriter()
                .u8(1)
                .u8(1)
                .u8(0)
                .text("abc", 10)
                .text("pwd", 64)
                .zeros(698)
                .u8(4)
                .i64(0)
                .text("ann@g", 64)
                .text("token", 350)
                .zeros(350)));
    // Neither a move to type 8 nor one that starts from type 1 sends anything, although guest and
    // token are both there.
    EXPECT_EQ(move(0, 8) + move(1, 4), "");
}

TEST_F(FrontRequest, ASignOutGoesOnWithAnotherLinkedAccount)
{
    const auto nextType = [] { return engine::settings().getInt("strAccountType"); };
    // A failed sign-out tells the screens nothing. Each successful one below takes the next
    // account that is still linked: 2 while the Facebook name is stored, then 3 for Twitter, then
    // 8 when no name is left. With a stored guest id the choice falls on 0 instead.
    hub->FBLogout(false, 0, "");
    EXPECT_EQ(screens.told(), "");
    engine::settings().setText("strFaceBookAccountName", "Ann");
    engine::settings().setText("strTwitterAccountName", "ann");
    screens.topScene = 4;
    hub->NaverLogout(true, 0, "");
    EXPECT_EQ(nextType(), 2);
    EXPECT_EQ(screens.told(), "main scene, scene 2");
    hub->FBLogout(true, 0, "");
    EXPECT_EQ(nextType(), 3);
    hub->TwitterLogout(true, 0, "");
    EXPECT_EQ(nextType(), 8);
    engine::settings().setText(".strAccountID", "abcd");
    hub->GoogleLogout(true, 0, "");
    EXPECT_EQ(nextType(), 0);
}

}
