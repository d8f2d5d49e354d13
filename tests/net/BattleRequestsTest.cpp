/*
 * Checks the bytes that requests put on the wire, above all the results of battles. The fixture
 * signs a player in and holds one BattleEnterData; report() passes it to the hub and returns the
 * packets this caused. Expected payloads are built with PacketWriter and compared as hex text,
 * where a run of zero bytes is shortened to its length. The hub also reads battle state from the
 * NS_GAME_CTX globals, so a test sets these before it reports.
 */
#include "net/HubFixture.h"

#include "engine/storage/Settings.h"
#include "net/BattleEnterData.h"
#include "net/RequestBuilder.h"
#include "net/ST_ChatMsgData.h"
#include "net/ScreenServices.h"
#include "player/CEventMgr.h"

namespace {

constexpr std::int64_t kMe = 5;
constexpr std::int64_t kKey = 6;

// Takes up 16 bytes, so the next field of an expected payload lands at offset 16, where u8(16, 7)
// writes below.
PacketWriter identity()
{
    return PacketWriter().i64(kMe).i64(kKey);
}

// Life is capped at 1000 and recovery fixed at 200 life and 100 energy, so the tower's results can
// be worked out by hand.
BattleEnterCharacterData fighter(int id, std::int64_t life, float energy = 0)
{
    BattleEnterCharacterData hero;
    hero.slCharacterUniqueNumber = id;
    hero.CurLifeForce = life;
    hero.rlLifeForce = 1000;
    hero.rlSkillEnegy = energy;
    hero.rlLifeForceAfterBattle = 200;
    hero.rlEnergyAfterBattle = 100;
    hero.ssSkillRemainCount = 2;
    return hero;
}

class BattleRequest : public HubTest {
protected:
    BattleRequest()
    {
        connectToGame();
        signIn(kMe, kKey);
    }
    // The services are shared and may hold lambdas that refer to a test's local variables.
    ~BattleRequest() override { screenServices() = {}; }

    std::vector<LQuindle::ST_Packet> report(int kind, bool isWin, const std::string& proof = "proof")
    {
        battle.ucBattleType = static_cast<std::uint8_t>(kind);
        hub->ZYRPlayer_PACKET_REQ_BATTLECLEAR(&battle, isWin, 3, 9, 77, proof);
        return sent();
    }

    BattleEnterData battle;
};

TEST(RequestRules, DecideWhatIsSentWithoutIdentityOrArguments)
{
    // The length 21 counts a header of 4 bytes, which leaves 17 of payload: "0x17 " is nothing but
    // zeros, "0x16 07 " an empty identity before the argument.
    const auto bytes = [](Rule rule, bool holds) {
        return hex(payloadOf(Request(9, 21, rule, holds).u8(16, 7).packet()));
    };
    EXPECT_EQ(bytes(Rule::Zeros, true), "0x17 ");
    for (const Rule rule : {Rule::Plain, Rule::IfKnown, Rule::IfArguments})
        EXPECT_EQ(bytes(rule, true), "0x16 07 ");
    EXPECT_EQ(bytes(Rule::IfArguments, false), "0x17 ");
}

TEST_F(BattleRequest, RulesWithAKnownPlayer)
{
    const auto bytes = [](Rule rule, bool holds) {
        return hex(payloadOf(Request(9, 21, rule, holds).u8(16, 7).packet()));
    };
    const std::string whole = hex(identity().u8(7));
    // With holds false, Plain still sends everything, IfKnown drops only the identity, and the
    // other two blank the whole payload.
    const struct {
        Rule rule;
        std::string good, bad;
    } cases[] = {{Rule::Zeros, whole, "0x17 "}, {Rule::Plain, whole, whole}, {Rule::IfKnown, whole, "0x16 07 "},
        {Rule::IfArguments, whole, "0x17 "}};
    for (const auto& c : cases) {
        EXPECT_EQ(bytes(c.rule, true), c.good);
        EXPECT_EQ(bytes(c.rule, false), c.bad);
    }
    // The key goes to offset 10, leaving bytes 8 and 9 for the i16 between the two numbers.
    EXPECT_EQ(hex(payloadOf(Request(453, 24, Rule::Plain).identityAt(0, 10).i16(8, 1).packet())),
        hex(PacketWriter().i64(kMe).i16(1).i64(kKey).zeros(2)));
}

TEST_F(BattleRequest, AMapIsClearedWithItsObscuredKey)
{
    NS_GAME_CTX::slTryingMapUnique = 0;
    EXPECT_TRUE(report(0, true).empty()) << "no map was entered";
    NS_GAME_CTX::slTryingMapUnique = 12;
    NS_GAME_CTX::sl64BattleClearKey = 0x100;
    hub->GetPlayer()->setMapEnterTimeT(Player::getCurrentTimeT());
    // Reading empties the record, so the next reading holds only what follows.
    screens.told();
    const auto packets = report(3, true);
    EXPECT_EQ(screens.told(), "result 3 1 3");
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].id, 483);
    // The key is mixed with the player number: 0x100 ^ 5 is sent as 0x105.
    EXPECT_EQ(hex(payloadOf(packets[0])).substr(0, 70),
        hex(identity().i32(12).i64(0x100 ^ kMe).u8(1).u8(3).zeros(7)).substr(0, 70));
    EXPECT_EQ(NS_GAME_CTX::nCntSendMapClearStar, 3);
    EXPECT_TRUE(report(2, true).empty()) << "a defence deck has no outcome";
    EXPECT_EQ(screens.told(), "result 2 1 3");
}

TEST_F(BattleRequest, HeroesRecoverBetweenTheFloorsOfTheTower)
{
    // Hero 1 rises from 900 to the cap of 1000, and hero 3's energy from 950.7 to 1000 instead of
    // 1050.7. The fallen heroes 2 and 4 get no life and lose their energy, and the slot numbered
    // -1 is sent as zeros.
    battle.own = {fighter(1, 900), fighter(2, 0, 500), fighter(3, 100, 950.7f), fighter(-1, 50), fighter(4, -3, 9)};
    battle.enemies[0] = fighter(9, 70, 40);
    battle.siMercenaryCharacterUniqueNumber = 3;
    battle.sl64MercenaryPlayerUniqueNumber = 88;
    screenServices().getCurFloor = [] { return 4; };
    int shown = 0;
    screenServices().setBattleResInfo = [&](const TowerBattleResult& result) { shown = result.ownIds[2]; };
    const auto packets = report(8, true);
    ASSERT_EQ(packets.size(), 1u);
    PacketWriter expected = identity().u8(4).u8(1).i32(1).i32(2).i32(3).i32(0).i32(4);
    for (const ST_CharacterBattleStatus& status :
        {ST_CharacterBattleStatus{1000, 100, 2}, {0, 0, 2}, {300, 1000, 2}, {}, {-3, 0, 2}})
        expected.put(status);
    // Enemies don't recover: 70 and 40 go out as they are.
    expected.i32(9).zeros(16).put(ST_CharacterBattleStatus{70, 40, 2}).zeros(40).i64(88).u8(2);
    EXPECT_EQ(hex(payloadOf(packets[0])), hex(expected));
    EXPECT_EQ(shown, 3);
}

TEST_F(BattleRequest, AWarThatIsOverIsRefusedWithoutTheServer)
{
    battle.own[0] = fighter(1, -3, 9);
    screens.told();
    // Nothing is sent, yet the screen is told of packet 321 as if an answer had come.
    EXPECT_TRUE(report(22, true).empty());
    EXPECT_EQ(screens.told(), "result 22 1 3, packet 321");
    EXPECT_TRUE(NS_GAME_CTX::isPVPWin);
}

TEST_F(BattleRequest, LeaguesSendTheirKeyAndTheProof)
{
    NS_GAME_CTX::sl64PVP1LogUniqueNumber = 0;
    EXPECT_EQ(hex(payloadOf(report(20, false).at(0))), "0x48 ") << "no battle was begun";
    NS_GAME_CTX::sl64PVP1LogUniqueNumber = 99;
    hub->GetPlayer()->pvp.battleKey = 0x1000;
    hub->setPVPTargetPlayerUnique(std::int64_t{3} << 32);
    // The key becomes 0x1000 ^ 6 ^ 5 = 0x1003, the target keeps its upper 32 bits, and the proof
    // is cut to 7 bytes.
    EXPECT_EQ(hex(payloadOf(report(20, false, "longer than it").at(0))),
        hex(identity().u8(0).i64(0x1000 ^ kKey ^ kMe).i64(std::int64_t{3} << 32).i64(99).text("longer than it", 7)));

    hub->GetPlayer()->pvp.underGroundStage = 4;
    EXPECT_TRUE(report(17, false).empty());
    battle.own[1] = fighter(7, 1);
    // Stage 4 was the last one, so a victory reports 5; the defeat above sends nothing.
    EXPECT_EQ(
        hex(payloadOf(report(17, true).at(0))), hex(PacketWriter().i64(kMe).i16(5).i64(kKey).i32(0).i32(7).zeros(12)));
}

TEST_F(BattleRequest, RedDotsAskSinceTheLastLook)
{
    hub->ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(13);
    EXPECT_EQ(sentIds(), "");
    hub->ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(4);
    EXPECT_EQ(hex(payloadOf(sent().at(0))), hex(identity().u8(4).i32(1)));

    const int now = static_cast<int>(Player::getCurrentTimeT());
    hub->GetEventMgr()->AddEvent(3, now - 100, now + 100, 0, 0, 0);
    screens.told();
    // Kind 12 is answered from the running event, without the server, until the look is recorded.
    hub->ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(12);
    hub->Record_MAINSTATUS_CHANGE_CHECK(12);
    hub->ZYRPlayer_PACKET_REQ_MAINSTATUS_CHANGE_CHECK(12);
    EXPECT_EQ(screens.told(), "status 12 1, status 12 0");
    EXPECT_EQ(sentIds(), "");
}

TEST(ChatMessage, TakesUpItsTextAndItsEnd)
{
    const struct {
        // Offsets count from the start of the message and the body begins at 5. For kind 1 the
        // size is 45 + 2 letters + the closing zero = 48, while kind 10 leaves the zero out.
        int kind, textOffset, size;
    } cases[] = {{0, 6, 0}, {1, 45, 48}, {2, 85, 88}, {10, 6, 8}, {27, 6, 71}, {28, 6, 9}, {32, 41, 44}, {33, 6, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.kind);
        ST_ChatMsgData message;
        message.kind = static_cast<std::uint8_t>(c.kind);
        std::copy_n("hi", 2, message.body + c.textOffset - 5);
        EXPECT_EQ(message.GetSize(), c.size);
    }
    ST_ChatMsgData endless;
    endless.kind = 1;
    std::fill(std::begin(endless.body), std::end(endless.body), 'x');
    // Without a closing zero the search has to stop at the end of the struct.
    EXPECT_EQ(endless.GetSize(), sizeof endless);
}

}
