/*
 * Tests the guild's screens for a player without a guild, for a master at home, and from founding
 * to end on the local server. The first two fixtures write the server's packets by hand with
 * tell() and read what the client sent; the GuildKit tests at the end get real answers.
 * GuildHomeTest builds on GuildSearchTest and shares its clock, which reads `now`, so a test lets
 * time pass by adding to it. Reading sent() or sentIds() empties the record, so a bare sent()
 * throws away earlier requests before the press that counts.
 */
#include "data/CharacterStat.h"
#include "game/system/guild/GuildLayer.h"
#include "game/system/guild/GuildMainLayer.h"
#include "lib/Edition.h"
#include "lib/PacketWriter.h"
#include "player/CGuildMgr.h"
#include "screens/GuildKit.h"

// --- Without a guild

class GuildSearchTest : public ScreenKit {
protected:
    GuildSearchTest()
    {
        // `now` already has its value here, because member initialisers run before the
        // constructor's body.
        CLocalTimer::setDeviceClock([this] { return now; });
        enterWorld();
        signIn(77, 88);
        connectToGame();
        me().purse.level = 20;
        me().purse.crystals = 500;
        open<GuildLayer, SCENE_GUILD>();
    }
    // The clock's lambda holds this fixture's address. Left in place, it would read a destroyed
    // object in the next test.
    ~GuildSearchTest() override { CLocalTimer::setDeviceClock(nullptr); }

    Player& me() { return *hub->GetPlayer(); }
    static ST_GuildData guild(std::int64_t id, int option, int level = 1)
    {
        ST_GuildData data;
        data.uniqueNumber = id;
        copyText(data.name, "Larks");
        data.joinOption = static_cast<std::uint8_t>(option);
        data.joinLevel = static_cast<std::int16_t>(level);
        return data;
    }
    // A list comes as three packets with ids in a row: begin, content, end. list(223, ...) tells
    // 223, then 224 with a count of 1 and the guild, then 225.
    void list(int begin, const ST_GuildData& only)
    {
        tell(static_cast<std::uint16_t>(begin));
        tell(static_cast<std::uint16_t>(begin + 1), PacketWriter().u8(1).put(only));
        tell(static_cast<std::uint16_t>(begin + 2));
    }
    void type(const std::string& text)
    {
        auto* box = ui::find<engine::EditBox>(layer().popupRoot(), {6000});
        ASSERT_TRUE(box);
        // Typing adds to what is in the box, so it is emptied first; type("") therefore stands for
        // a player who clears the text.
        box->setText("");
        box->beginEditing();
        box->type(text);
        box->pressReturn();
    }

    std::time_t now = 1700000000;
};

TEST_F(GuildSearchTest, TellsWhyAGuildCanNotBeJoined)
{
    // The player's level is 20, so a demand of 20 lets him in and 21 does not. After leaving a
    // guild he has to wait 7200 seconds: at 7199 one second is missing, which the toast names, and
    // at 7200 the request goes out.
    const struct {
        const char* name;
        int option;
        int level;
        int secondsAway; // from an earlier guild; 0: there was none
        const char* sent;
        std::string toast;
    } cases[] = {
        {"open", GUILD_JOIN_OPEN, 20, 0, "230 ", ""},
        {"by request", GUILD_JOIN_BY_REQUEST, 20, 0, "232 ", ""},
        {"closed", GUILD_JOIN_CLOSED, 1, 0, "", ui::words("ui.guild.join.err.status")},
        {"level too low", GUILD_JOIN_OPEN, 21, 0, "", ui::words("ui.guild.join.err.rank")},
        {"too early", GUILD_JOIN_OPEN, 1, 7199, "",
            ui::words("ui.guild.join.err.wait", "1" + ui::words("ui.time.second"))},
        {"waited long enough", GUILD_JOIN_OPEN, 1, 7200, "230 ", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        me().guild.previousUniqueNumber = c.secondsAway > 0 ? 5 : 0;
        // Without an earlier guild this is the present moment, the longest wait there could be.
        // The first cases thus show that the time counts only together with a former guild's
        // number.
        me().guild.leaveTime = now - c.secondsAway;
        press(2007002);
        list(223, guild(9, c.option, c.level));
        // The same button id is pressed twice: in the list, where it opens the details, and then
        // in the details, where it asks to join.
        const int button = c.option == GUILD_JOIN_BY_REQUEST ? 22007003 : 22007002;
        press(button);
        EXPECT_EQ(popupName(), "GuildJoinDetailPopup.xml");
        sent();
        press(button);
        EXPECT_EQ(sentIds(), c.sent);
        EXPECT_EQ(textAt({40000, 9000}), c.toast);
        // The join request gets no answer here, so its wait is ended by hand. Otherwise it would
        // hang over the next case.
        hub->on_received_wait_packet();
        layer().clearPopup();
    }
}

TEST_F(GuildSearchTest, AsksTheSameListAgainWhenAGuildHasChanged)
{
    press(2007002);
    list(223, guild(9, GUILD_JOIN_OPEN));
    press(22007002);
    press(22007002);
    sent();
    // A result of 2 says that the guild is no longer as listed. The client tells the player and
    // asks for the list again by itself.
    tell(231, PacketWriter().i32(2));
    EXPECT_EQ(textAt({40000, 9000}), ui::words("ui.guild.join.err.statuschange"));
    EXPECT_EQ(sentIds(), "222 ");
    layer().clearPopup();

    press(2007006);
    press(22007004);
    EXPECT_EQ(sentIds(), "") << "nothing to look for";
    type("Lark");
    press(22007004);
    EXPECT_EQ(sentIds(), "226 ");
    list(227, guild(9, GUILD_JOIN_BY_REQUEST));
    press(22007003);
    press(22007003);
    sent();
    tell(233, PacketWriter().i32(5));
    EXPECT_EQ(textAt({40000, 9000}), ui::words("ui.guild.join.err.maxmember"));
    // What is repeated is the list last asked for: here the search, 226, and not the 222 of the
    // first half.
    EXPECT_EQ(sentIds(), "226 ");
}

TEST_F(GuildSearchTest, FoundsAGuildWithAGoodName)
{
    const std::string tooLong = ui::words("ui.profile.MessageText.NickName.Error.Length");
    const std::string bad = ui::words("ui.profile.MessageText.NickName.Error.BadWord");
    // The bounds from both sides: 31 characters pass and 32 do not, while an empty name and a
    // single letter get the same toast about length. The quotation mark is refused as a bad word.
    const struct {
        std::string name;
        std::string toast;
    } cases[] = {
        {"", tooLong}, {"x", tooLong}, {std::string(32, 'x'), tooLong}, {"Owls \"", bad}, {std::string(31, 'x'), ""}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        press(2007004);
        // Takes away the box's own limit, so that 32 characters reach the check of the name
        // instead of being cut short while typing.
        ui::find<engine::EditBox>(layer().popupRoot(), {6000})->setMaxLength(0);
        type(c.name);
        press(22007003);
        EXPECT_EQ(textAt({30000, 9000}), c.toast);
        EXPECT_EQ(sentIds(), c.toast.empty() ? "220 " : "");
        hub->on_received_wait_packet();
        layer().clearPopup();
    }

    // What the charter shows is what is founded, however the choice was left.
    press(2007004);
    type("Owls");
    press(22007002);
    press(22007003);
    pressBack();
    look("charter");
    press(22007003);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    // The emblem follows two 64-bit numbers, a 16-bit level, a byte for the way of joining and 32
    // bytes of name: 16 + 2 + 1 + 32 = 51.
    EXPECT_EQ(packets[0].payloadReader().at<EmblemIds>(51), (EmblemIds{20002, 21001, 22003}));
    hub->on_received_wait_packet();
    // These characters are refused as soon as return is pressed. The box must not fall back on
    // "Owls", or the next press would found a guild under a name that is not shown.
    type("\uE000\uE001");
    EXPECT_EQ(textAt({30000, 9000}), bad);
    press(22007003);
    EXPECT_EQ(sentIds(), "") << "the former name is no longer there";
    layer().clearPopup();

    // Founding costs 500 crystals, so the player is one short and is led to the shop instead.
    me().purse.crystals = 499;
    press(2007004);
    type("Owls");
    press(22007003);
    EXPECT_EQ(popupName(), "GoChargeCrystal_PopupOkCancel.xml");
}

// --- At home

class GuildHomeTest : public GuildSearchTest {
protected:
    static constexpr std::int64_t kOwn = 9;

    // The guild must be registered and the player made its master before the main layer opens,
    // since the layer shows both. Checking for 274 also empties the record, so each test starts
    // with nothing sent.
    GuildHomeTest()
    {
        ST_GuildData data = guild(kOwn, GUILD_JOIN_OPEN, 11);
        data.level = 1;
        hub->GetPlayer()->GetGuildMgr()->Guild_Data_Register_OR_Update(kOwn, data);
        me().guild.uniqueNumber = kOwn;
        me().guild.position = GUILD_MASTER;
        copyText(me().profile.nickName, "Owl");
        open<GuildMainLayer, SCENE_GUILD_MAIN>();
        EXPECT_EQ(sentIds(), "274 ");
    }

    // `away` is the number of seconds since the member was last here, counted back from the test's
    // clock. The name is made from the number, so member 77 appears as "m77".
    ST_GuildMember member(std::int64_t number, int level, int position, std::time_t away)
    {
        ST_GuildMember member;
        member.player.Set(number, ("m" + std::to_string(number)).c_str(), 9, 0, level);
        member.position = static_cast<std::uint8_t>(position);
        member.lastConnectionTime = static_cast<std::int32_t>(now - away);
        return member;
    }
    // The first `online` of them are here now.
    void listMembers(const std::vector<ST_GuildMember>& members, std::size_t online)
    {
        PacketWriter list;
        list.u8(static_cast<std::uint8_t>(members.size()));
        // There are 64 flags however many members follow: with `online` at 2 the first two are 1
        // and the other 62 are 0.
        for (std::size_t i = 0; i < 64; ++i)
            list.u8(i < online);
        for (const ST_GuildMember& each : members)
            list.put(each);
        tell(255);
        tell(256, list);
        tell(257);
    }
    // Reads the rows in the order shown, with a space after each name, so one comparison checks
    // both who is listed and how they are sorted.
    std::string names(int table)
    {
        std::string out;
        auto* view = ui::find<engine::TableView>(layer().popupRoot(), {table});
        for (int i = 0; i < view->source()->cellCount(view); ++i)
            out += ui::textAt(ui::rowContent(view->cell(i)), {9001}) + " ";
        return out;
    }
};

TEST_F(GuildHomeTest, SendsAwayWhomItShows)
{
    press(2007010);
    EXPECT_EQ(sentIds(), "254 ");
    // Members 1 and 77 are here and lead the list. Of the absent ones, 4 left 100 seconds ago and
    // so stands before 3, who left 5000 seconds ago.
    listMembers({member(1, 10, 1, 0), member(77, 20, 3, 0), member(3, 30, 1, 5000), member(4, 5, 1, 100)}, 2);
    EXPECT_EQ(names(560000), "m77 m1 m4 m3 ") << "who is here comes first";
    listMembers({member(8, 10, 1, 0)}, 0);
    EXPECT_EQ(names(560000), "m77 m1 m4 m3 ") << "nobody has asked for that list";

    auto* view = ui::find<engine::TableView>(layer().popupRoot(), {560000});
    // Row 2 shows m4, who was third in neither the packet nor the numbering: a mix-up of row and
    // member would send away somebody else.
    Node* button = ui::find(ui::rowContent(view->cell(2)), {22007005});
    touch(button->toWorld({button->width() / 2, button->height() / 2}));
    press(22007004);
    // Time passes between the question and the answer, and the request must still name the member
    // who was picked.
    now += 100000;
    press(22007002);
    const auto requests = this->sent();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].id, 244);
    // The two leading 64-bit numbers take up 16 bytes, so the member to send away stands right
    // behind them.
    EXPECT_EQ(requests[0].payloadReader().i64(16), 4);
    // A result of 0 is a refusal and takes nobody off the list. The same packet with 1 further
    // down removes m4.
    tell(245, PacketWriter().i32(0).i64(4));
    layer().closePopupNamed("GuildMainMemberListDetailPopup.xml");
    EXPECT_EQ(names(560000), "m77 m1 m4 m3 ") << "refused";
    tell(245, PacketWriter().i32(1).i64(4));
    EXPECT_EQ(names(560000), "m77 m1 m3 ");
    // There is one master at a time: when member 3 is raised, the player's own position drops to
    // member without a packet of its own.
    tell(251, PacketWriter().i32(1).i64(3).u8(GUILD_MASTER));
    EXPECT_EQ(me().guild.position, GUILD_MEMBER);
}

TEST_F(GuildHomeTest, CallsAHeroHomeAfterHalfAnHour)
{
    ST_GuildMercenaryDataWithPlayerData lent;
    ST_Character hero;
    ASSERT_TRUE(CreateNewCharacter(9, me().GetCharacterInfoMgr(), hero));
    me().Add_Character(hero);
    lent.Set(77, "Owl", {hero, static_cast<std::int32_t>(now), 0});
    me().purse.level = 1; // the forest is closed
    press(2007002);
    tell(263);
    tell(264, PacketWriter().u8(1).put(lent));
    tell(265);
    // Half an hour is 1800 seconds. At 1799 the hero has to stay and the toast says 1; one second
    // later the question to call him home appears.
    now += 1799;
    press(22007004);
    EXPECT_EQ(textAt({50000, 9000}), ui::words("ui.guild.mercenary.return.err", 1));
    now += 1;
    press(22007004);
    EXPECT_EQ(popupName(), "GuildMercenaryReturnPopup.xml");
    sent();
    press(22007002);
    EXPECT_EQ(sentIds(), "260 ");
    tell(261, PacketWriter().i32(1).i32(9).i32(700));
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    press(22007002);
    // The hero is off the list without a new one being asked for: none of the two places is taken.
    EXPECT_EQ(textAt({10000, 9000}), ui::words("ui.guild.mercenary.register.count", 0, 2));
}

TEST_F(GuildHomeTest, TakesAHeroOutOfTheForestOnlyFromATeam)
{
    setEdition("ko");
    me().purse.level = 60;
    ST_MysteriousForest_GatherStatus gather;
    gather.slot = 1;
    gather.type = 1;
    ASSERT_TRUE(CreateNewCharacter(9, me().GetCharacterInfoMgr(), gather.characters[0]));
    me().Add_Character(gather.characters[0]);
    press(2007002);
    tell(263);
    tell(265);
    // Other requests go out before this one, so just the end is compared.
    EXPECT_TRUE(sentIds().ends_with("177 "));
    // The first round has hero 9 alone in his team, which is refused with a toast and sends
    // nothing. The second adds hero 11, and the request goes out.
    for (const bool hasCompany : {false, true}) {
        if (hasCompany) {
            ASSERT_TRUE(CreateNewCharacter(11, me().GetCharacterInfoMgr(), gather.characters[1]));
        }
        // Handed over again in each round, because hero 11 is added to the local `gather` and not
        // to the player's data.
        me().SetMysteriousForest_GatherStatus(gather);
        me().forest.isOpen = true;
        tell(182);
        press(22007005);
        press(22007002);
        EXPECT_EQ(popupName(), "Guild_Mercenary_MysteriousUseCharacter_Ok_Cancel.xml");
        press(22007002);
        EXPECT_EQ(sentIds(), hasCompany ? "185 " : "");
        EXPECT_EQ(
            textAt({100000, 9000}), hasCompany ? "" : ui::words("ui.mysteryforest.popuptext.existinotherdeckonly"));
        // The refusal leaves a popup on top; it is taken off so that the next round can start from
        // the list below.
        if (!hasCompany)
            layer().popPopup(false);
    }
    reply(186, PacketWriter().i32(1).u8(1).i32(5).put(2.5f)); // buttons wait for it
    eventually([this] { return frame(0.1f), !me().IsMysteriousUseCharacter(9); });
    EXPECT_FALSE(me().IsMysteriousUseCharacter(9));
    // With hero 9 gone, hero 11 moves up from the second place to the first, so the team has no
    // gap at its head.
    EXPECT_EQ(int{me().forest.gatherSlots[1].characters[0].id}, 11);
    press(22007002);
    EXPECT_EQ(popupName(), "GuildMercenaryRegisterPopup.xml");
}

TEST_F(GuildHomeTest, CountsBlessings)
{
    me().guild.blessingsGiven = 2; // as a VIP, who is none any more
    me().guild.blessingsReceived = 3;
    press(2007008);
    listMembers({member(77, 20, 3, 0), member(5, 30, 1, 0)}, 0);
    press(22007003);
    EXPECT_EQ(textAt({9003}), "3600");
    press(22007001);
    press(22007002);
    sent();
    press(22007002);
    // The number given lies above what the player may give now, so the limit has to hold for
    // larger counts too and not just for an exact match.
    EXPECT_EQ(sentIds(), "");
    EXPECT_EQ(textAt({100000, 9000}), ui::words("ui.guild.bless.countover"));
}

TEST_F(GuildHomeTest, SavesOnlyWhatHasChanged)
{
    press(2007013);
    press(22007003);
    sent();
    press(22007004); // below the level that opens guilds
    press(22007010);
    // Saving unchanged settings reports success to the player but costs no request. After the way
    // of joining is changed below, the same button sends 248.
    EXPECT_EQ(sentIds(), "");
    EXPECT_EQ(textAt({50000, 9000}), ui::words("ui.guild.setting.save"));
    press(22007006);
    EXPECT_EQ(textAt({20000, 9001}), ui::words("ui.guild.jointype.2"));
    press(22007010);
    EXPECT_EQ(sentIds(), "248 ");
}

TEST_F(GuildHomeTest, ANoticeStandsUntilAnotherOneIsWritten)
{
    ST_GuildData data = guild(kOwn, GUILD_JOIN_OPEN);
    copyText(data.notice, "Raid tonight!");
    me().GetGuildMgr()->Guild_Data_Register_OR_Update(kOwn, data);
    // Each case edits the notice in its own way before the same button is pressed. An untouched or
    // a refused text sends the old notice again, so it is not wiped by accident; a cleared one is
    // sent empty, which takes it down.
    const struct {
        const char* name;
        std::function<void()> edit;
        const char* sent;
    } cases[] = {
        {"only read", [] {}, "Raid tonight!"},
        {"refused", [this] { type("\uE000"); }, "Raid tonight!"},
        {"rewritten", [this] { type("No raid"); }, "No raid"},
        {"taken down", [this] { type(""); }, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        press(2007014);
        look("guild_notice");
        c.edit();
        // Drops what opening and editing may have sent, so that exactly one packet is left to
        // count.
        sent();
        press(22007002);
        const auto packets = sent();
        ASSERT_EQ(packets.size(), 1u);
        EXPECT_EQ(packets[0].payloadReader().text(16, 128), c.sent);
    }
}

TEST_F(GuildHomeTest, LeavesWhenThePlayerWasSentAway)
{
    press(2007010);
    // Changes the player's data under an open popup, without any packet. The next press must
    // notice it and go back to the search for a guild.
    me().Guild_KickOut();
    press(22007003);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_GUILD);
}

TEST_F(GuildHomeTest, WritesAChronicle)
{
    const std::time_t time = 1700000000;
    std::tm clock{};
    // The expected time goes through the local time zone as well, so the test holds wherever it is
    // run.
    localtime_r(&time, &clock);
    const std::string prefix = text::format("%02d:%02d  ", clock.tm_hour, clock.tm_min);
    // Besides good entries this feeds in broken ones: a missing field, a number for a name, a list
    // instead of an object, cut-off text, an unknown type. These give the bare time and no error,
    // while an unknown building in type 7 gives an empty line.
    const struct {
        int type;
        const char* json;
        std::string text;
    } cases[] = {
        {1, R"({"strNickName":"Ann"})", prefix + "[Ann] joined."},
        {5, R"({"strNickName":"Ann","ucGuildPosition":2})", prefix + "[Ann] is now: [Elder]."},
        {6, R"({"ssGuildLevel":4})", prefix + "The guild reached level [4]."},
        {7, R"({"ucReinforcementType":1,"ssReinforcementLevel":2})", prefix + "[Church] reached level [2]."},
        {7, R"({"ucReinforcementType":9,"ssReinforcementLevel":2})", ""},
        {7, R"({"ucReinforcementType":1})", prefix},
        {16, R"({"ucIsWin":1,"strGuildName":"Larks"})", prefix + "The war against [Larks] is won!"},
        {16, R"({"ucIsWin":2,"strGuildName":"Larks"})", prefix + "The war against [Larks] is lost."},
        {17, R"({"strFromNickName":"Ann","strToNickName":"Bo","siUseCharacterUniqueNumber":-5})", prefix},
        {1, R"({"strNickName":7})", prefix},
        {1, R"([1])", prefix},
        {1, R"({"strNick)", prefix},
        {99, R"({})", prefix},
    };
    for (const auto& c : cases)
        EXPECT_EQ(getGuildLogString(static_cast<std::uint8_t>(c.type), time, c.json), c.text) << c.json;
}

// --- From the founding to the end, on the local server

TEST_F(GuildKit, AGuildFromItsFoundingToItsEnd)
{
    arrive();
    const int crystals = mine().purse.crystals;
    layouts().openScene(SCENE_GUILD, false, false);
    settle();
    press(2007004);
    auto* box = ui::find<engine::EditBox>(layer().popupRoot(), {6000});
    box->beginEditing();
    box->type("Night Owls");
    press(22007003); // without a return
    ASSERT_TRUE(comesTo(SCENE_GUILD_MAIN));
    EXPECT_EQ(mine().purse.crystals, crystals - 500);
    EXPECT_EQ(textAt({10000, 10000, 9000}), "Night Owls");

    hub->ZYRPlayer_PACKET_REQ_GUILD_DATA(); // as with every visit
    // Asks the server's copy of the player, not the client's, and looks it up at each call because
    // the guild changes meanwhile.
    const auto memberCount = [this] {
        return theirs().GetGuildMgr()->FindGuild(theirs().guild.uniqueNumber)->GetGuildMemberNum();
    };
    ASSERT_TRUE(playUntil([&] { return memberCount() > 1; })) << "nobody comes to an open guild";
    press(2007010);
    auto* list = ui::find<engine::TableView>(layer().popupRoot(), {560000});
    while (memberCount() > 1) {
        const int before = memberCount();
        // The client's list lags behind the server. Picking a row before both agree could hit a
        // member who has already gone.
        ASSERT_TRUE(playUntil([&] { return list->source() && list->source()->cellCount(list) == before; }));
        int row = 0;
        // Passes over the player's own row. It ends before the list does, because the loop around
        // it runs only while somebody else is left.
        while (ui::find(ui::rowContent(list->cell(row)), {22007005})->userWord() == mine().profile.uniqueNumber)
            ++row;
        pressRow(560000, row, 22007005);
        press(22007004);
        press(22007002);
        ASSERT_TRUE(playUntil([&] { return memberCount() < before; }));
        // The questions on top must have closed before the next round, or its press on a row would
        // not reach the list.
        ASSERT_TRUE(playUntil([&] { return popupName() == "GuildMainMemberListPopup.xml"; }));
        play(0.3);
    }
    // The player is alone by now, so row 0 is his own, and another button in the same details lets
    // him leave.
    pressRow(560000, 0, 22007005);
    press(22007005);
    press(22007002);
    ASSERT_TRUE(playUntil([this] { return !mine().isGuildMember(); }));
    play(0.5);
    EXPECT_NE(layouts().topSceneTag(), SCENE_GUILD_MAIN);
    EXPECT_FALSE(theirs().isGuildMember());
}

TEST_F(GuildKit, AnAcceptedApplicantCounts)
{
    foundGuild(GUILD_JOIN_BY_REQUEST);
    layouts().openScene(SCENE_GUILD_MAIN, false, false);
    settle();
    press(2007013);
    play(0.5);
    auto* applicants = ui::find<engine::TableView>(layer().popupRoot(), {10000, 570000});
    ASSERT_TRUE(applicants && applicants->cell(0));
    // The touch lands 20 units into the button, counted from its own corner and turned into a
    // place on the screen.
    touch(findButton(applicants->cell(0), 22007009)->toWorld({20, 20}));
    play(0.5);
    // The count is shown twice, in the view behind and in the open popup, and accepting one
    // applicant must raise both from 1 to 2.
    EXPECT_EQ(ui::textAt(layer().getView(), {10000, 10000, 9001}), "2/50");
    EXPECT_EQ(ui::textAt(layer().popupRoot(), {10000, 9000}), "Members: 2 / 50");
}

// Answers were lost: the lists that are open show what the server knows, and can be used.
TEST_F(GuildKit, OpenListsAreRenewedByADataLoad)
{
    foundGuild();
    layouts().openScene(SCENE_GUILD_MAIN, false, false);
    settle();
    // Stands in for the recovery after a lost answer: all of the player's data is asked for again
    // while a popup stays open.
    const auto load = [this] {
        hub->ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
        play(0.5);
    };

    press(2007010);
    play(0.3);
    load();
    // Row 1 must still lead to a member after the load. A list that was redrawn but lost its data
    // would fail here.
    pressRow(560000, 1, 22007005);
    press(22007002);
    EXPECT_EQ(popupName(), "Guild_Posittion_Elder_Ok_Cancel.xml");
    layer().clearPopup();

    press(2007002);
    play(0.3);
    // Registered behind the client's back, so the count of 1 can reach the open popup through the
    // load alone.
    ASSERT_TRUE(local->world.guilds.Guild_Mercenary_Register(theirs(), 9, Player::getCurrentTimeT()));
    load();
    EXPECT_EQ(textAt({10000, 9000}),
        ui::words("ui.guild.mercenary.register.count", 1, mine().Get_Guild_Mercenary_Register_Available_Count()));
    layer().clearPopup();

    // A reference into the server's own list: changing it here changes what the next request is
    // answered with.
    auto& waiting = local->world.guildApplicants[mine().guild.uniqueNumber];
    waiting = {1, 2};
    press(2007013);
    play(0.3);
    auto* applicants = dynamic_cast<engine::TableView*>(at({10000, 570000}));
    ASSERT_EQ(applicants->source()->cellCount(applicants), 2);
    // One of two applicants disappears on the server. The same table, found before the load, must
    // then go from 2 rows to 1.
    waiting.pop_back();
    load();
    EXPECT_EQ(applicants->source()->cellCount(applicants), 1);
}
