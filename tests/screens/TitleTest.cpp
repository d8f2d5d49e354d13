/*
 * Plays the title screen from the first questions to the scene behind it: signing in, moving an
 * account to another service, choosing server, character and region, and entering the game. Most
 * tests open the title, press buttons by their numbers, read the ids of the packets that went out
 * and answer with tell. Asking for sent packets also takes them, so each check sees just what was
 * sent since the one before. The last test swaps the handmade answers for a running LocalServer.
 */
#include "screens/TitleKit.h"

#include "game/system/start/MigrationPopups.h"
#include "net/AccountPassword.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"
#include "sample/server/LocalServer.h"

namespace {

class EmptyLayer : public AbsLayer { };

class Title : public TitleKit {
protected:
    Title()
    {
        // Empty scenes take the place of the real ones, so a test can tell where the title led by
        // the scene tag alone.
        registerScenes({{SCENE_INIT, ScreenScene<EmptyLayer, SCENE_INIT>::create},
            {SCENE_SYSTEM, ScreenScene<EmptyLayer, SCENE_SYSTEM>::create},
            {SCENE_PROLOG, ScreenScene<EmptyLayer, SCENE_PROLOG>::create}});
        GameContext::SetAccountInfo(77, 1);
    }
    // The bridges are shared by the whole process. Without this reset, a callback or token left by
    // one test would reach the next.
    ~Title() override
    {
        FaceBookBridge::sharedFB() = {};
        NaverBridge::sharedNaver() = {};
        PushNotificationBridge::sharedPNS() = {};
    }

    // Signed in, with Lantern as the server of last time.
    void signInAgain()
    {
        kept().setText("strGameServerName", "Lantern");
        kept().setText("strGameServerIP", "127.0.0.1");
        kept().setInt("usGameServerPort", server.port);
        kept().setInt("strGameServerNumber", 1);
        openTitleAgain();
        tell(12, PacketWriter().i32(1));
    }
    void type(int box, const char* text) { ui::setText(view(), {30000, 30000, box}, text); }
};

}

// --- The first minutes

TEST_F(Title, AsksForThePictureQualityOnce)
{
    struct Case {
        const char* name;
        int memory;
        bool isHighBetter;
    };
    // The two cases sit on either side of the limit: 249 suggests low quality, 250 high.
    for (const Case& c : {Case{"tight", 249, false}, Case{"enough", 250, true}}) {
        SCOPED_TRACE(c.name);
        PushNotificationBridge::sharedPNS().setFirstMemAvail(c.memory);
        // The round before has left an answer behind, and with one the popup would not open again.
        kept().setInt("mode_agreement", 0);
        openTitle();
        ASSERT_EQ(popupName(), "StartSettingPopup.xml");
        EXPECT_EQ(isShown({10000, 8001}), !c.isHighBetter);
        EXPECT_EQ(isShown({10000, 8005}), c.isHighBetter);
        EXPECT_EQ(isShown({10000, 8006}), c.isHighBetter);
        EXPECT_EQ(kept().getInt("mode_agreement"), 1) << "low until the player has answered";

        // The same button confirms whichever quality was suggested, so it stores 1 in the first
        // round and 2 in the second.
        press(22007004);
        EXPECT_EQ(kept().getInt("mode_agreement"), c.isHighBetter ? 2 : 1);
        EXPECT_EQ(kept().getBool("BGEffectSetting"), c.isHighBetter);
        EXPECT_EQ(popupName(), "");
    }
    EXPECT_TRUE(isViewShown({30000, 10000})) << "nobody has signed in here yet";
}

TEST_F(Title, SignsAGuestInAfterTheTerms)
{
    // Only the picture quality is settled here. The terms stay unanswered, so they must come up
    // before a guest is signed in.
    kept().setInt("mode_agreement", 1);
    openTitle();
    connectToFront();
    press(2007003);
    press(22007001);
    EXPECT_EQ(popupName(), "") << "not as a guest after all";
    press(2007003);
    press(22007002);
    ASSERT_EQ(popupName(), "TYPE_NONE_AgreementPopup.xml");
    EXPECT_FALSE(isShown({40000}));

    // 22007003 agrees to the first document only. The confirming button sends nothing until
    // 22007008 has agreed to the second as well.
    press(22007003);
    press(22007007);
    EXPECT_EQ(sentIds(), "") << "the privacy policy is still to be agreed to";
    step(2);
    press(22007008);
    EXPECT_TRUE(isShown({30000, 8002}));
    press(22007007);
    EXPECT_EQ(sentIds(), "37 ");
    // The fallbacks 8 and -1 differ from the expected 0, so a setting that was never written fails
    // the check.
    EXPECT_EQ(kept().getInt("strAccountType", 8), 0);
    EXPECT_EQ(kept().getInt("sns_send_agreement", -1), 0) << "what was not shown was not agreed to";
}

TEST_F(Title, SignsInWithAnAccountIdAndItsPassword)
{
    openTitleAgain();
    connectToFront();
    press(2007015);
    type(6000, "lamp");
    type(6001, "abc");
    press(2007012);
    EXPECT_EQ(sentIds(), "") << "too short";
    step(2);
    type(6001, "abcd");
    press(2007012);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    // The id fills 10 bytes from offset 35, so the password field begins at 45. It is encoded with
    // the account id, which is why decoding needs "lamp" too.
    const PacketReader in = packets[0].payloadReader();
    EXPECT_EQ(in.text(35, 10), "lamp");
    EXPECT_EQ(LQuindle::decodePassword("lamp", in.text(45, 64)), "abcd");

    tell(12, PacketWriter().i32(2));
    EXPECT_EQ(viewText({30000, 30000, 10000, 9000}), "Wrong account or password.");
    step(2);
    press(2007013);
    EXPECT_TRUE(isViewShown({40000, 2007015})) << "one can change one's mind again";
    // The first back key only closes the account form. The second, pressed among the sign-in
    // choices, asks whether to close the game.
    press(2007015);
    pressBack();
    EXPECT_TRUE(isViewShown({40000, 2007015})) << "the back key leads there too";
    EXPECT_EQ(popupName(), "");
    pressBack();
    EXPECT_EQ(popupName(), "AppClosePopup.xml");
}

TEST_F(Title, ShowsTheAccountOfLastTime)
{
    kept().setText("us.strAccountID", "lantern7");
    // A single blank stands for a name that can't be shown, so the label falls back to the e-mail
    // address.
    kept().setText("strFaceBookAccountName", " ");
    kept().setText("strFaceBookEmail", "ann@example.com");
    kept().setText("strNaverAccountName", "Bora");
    openTitleAgain();
    struct Case {
        int type;
        const char* label;
        int button;
    };
    for (const Case& c :
        {Case{0, "lantern7", 2007007}, Case{2, "ann@example.com", 2007008}, Case{5, "Bora", 2007010}}) {
        SCOPED_TRACE(c.label);
        kept().setInt("strAccountType", c.type);
        // Called directly so that one open title can be redrawn for each account type.
        layer<StartLayer>().showStartLogin();
        EXPECT_EQ(viewText({30000, 20000, 9000}), c.label);
        // Every button is checked, so one left visible from the round before would be noticed.
        for (const int button : {2007007, 2007008, 2007009, 2007010, 2007018})
            EXPECT_EQ(isViewShown({30000, 20000, button}), button == c.button) << button;
    }
}

TEST_F(Title, ClosedAccountsLeaveOnlyByTheirButton)
{
    kept().setInt("strAccountType", 0);
    openTitleAgain();
    // The answer 20 leaves a popup with the closing message. Its button forgets the account type,
    // which becomes 8, and goes back to the first scene.
    tell(12, PacketWriter().i32(20));
    EXPECT_EQ(textAt({9000}), "This account has been closed.");
    press(22007002);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_INIT);
    EXPECT_EQ(kept().getInt("strAccountType"), 8);
}

// --- Moving an account

TEST_F(Title, MovesAGuestToAService)
{
    kept().setInt("strAccountType", 0);
    kept().setText("us.strAccountID", "lantern7");
    engine::credentials().set("us.strAccountEncodedPW", "secretsecret");
    openTitleAgain();
    connectToFront();
    press(2007004);
    ASSERT_EQ(popupName(), "FacebookCaution_MigrationPopup.xml");
    press(22007002);
    // Null values mean that the sign-in at the service came to nothing. The popup stays open, so
    // the same button can try again.
    FaceBookBridge::sharedFB().setupAccessToken(nullptr, nullptr, nullptr);
    EXPECT_EQ(sentIds(), "") << "the player has not signed in there";
    press(22007002);
    FaceBookBridge::sharedFB().setupAccessToken("token", "123", "Ann");
    EXPECT_EQ(sentIds(), "15 ");

    tell(16, PacketWriter().i32(55));
    EXPECT_EQ(popupName(), "FacebookError_MigrationPopup.xml");
    EXPECT_EQ(textAt({9000}), "This Facebook account belongs to another player.");
    // After the refusal the button asks for a Facebook sign-in once more. This time the token goes
    // into an ordinary sign-in, packet 37, and no longer into a move, packet 15.
    press(22007002);
    FaceBookBridge::sharedFB().setupAccessToken("token", "123", "Ann");
    EXPECT_EQ(sentIds(), "37 ") << "then the player plays with that one";
    EXPECT_EQ(popupName(), "");
}

TEST_F(Title, MovesFromOneServiceToAnotherWithBothSignedIn)
{
    kept().setInt("strAccountType", 5);
    kept().setText("strNaverAccountName", "Bora");
    openTitleAgain();
    connectToFront();
    press(2007004);
    ASSERT_EQ(popupName(), "FacebookCaution_Naver_MigrationPopup.xml");
    press(22007002);
    // A name the font can't draw is stored as one blank, the value that makes the title show the
    // e-mail address instead.
    FaceBookBridge::sharedFB().setupAccessToken("token", "123", "\xF0\x9F\x98\x80");
    EXPECT_EQ(kept().getText("strFaceBookAccountName"), " ") << "the font has no such letters";
    // One token is not enough here. The move is requested only when the old service, Naver, has
    // confirmed the player too.
    EXPECT_EQ(sentIds(), "");
    NaverBridge::sharedNaver().setupAccessToken(
        "token", "<data><response><email>bora@b.kr</email><id>42</id></response></data>");
    EXPECT_EQ(sentIds(), "15 ");
    // The account type changes as soon as the request goes out, before the answer 16 arrives.
    EXPECT_EQ(kept().getInt("strAccountType"), 2);

    tell(16, PacketWriter().i32(1));
    EXPECT_EQ(popupName(), "MigrationSuccess_PopupOk.xml");
    press(22007003);
    EXPECT_EQ(popupName(), "");
    EXPECT_TRUE(isViewShown({30000, 20000, 2007008}));
}

TEST_F(Title, KnowsMigrationPopupsByTheirNames)
{
    // The popup's name is taken apart: "Google" is the new service, "Facebook" the old one, and
    // "Error" sets isError. Together with the suffix they give the text key
    // GoogleFacebookMigration_From.
    const auto refused = findMigrationPopup("GoogleError_Facebook_MigrationPopup.xml");
    ASSERT_TRUE(refused && refused->isError);
    EXPECT_EQ(refused->errorKey("_From"), "ui.PopupText.Error.GoogleFacebookMigration_From");
    // None of these is a move: two lack the services, one names the same service twice and one is
    // an ordinary popup.
    for (const char* other : {"", "MigrationPopup.xml", "GoogleCaution_Google_MigrationPopup.xml", "PopupOkCancel.xml"})
        EXPECT_FALSE(findMigrationPopup(other)) << other;
}

// --- Servers

TEST_F(Title, TellsHowBusyAServerIs)
{
    struct Case {
        const char* name;
        int players;
        bool isOpen, isRecommended;
        int state;
        const char* text;
    };
    // The order of the checks matters. Closed or looked after wins over everything, then full from
    // 90 of 100 players, then recommended, then busy above 50. So 95 players are full even on a
    // recommended server, while 89 there still show the recommendation.
    for (const Case& c :
        {Case{"closed", 0, false, true, 0, "maintenance"}, Case{"looked after", 0, true, true, 1, "maintenance"},
            Case{"full before recommended", 95, true, true, 0, "full"}, Case{"just full", 90, true, false, 0, "full"},
            Case{"nearly full", 89, true, false, 0, "busy"}, Case{"recommended", 89, true, true, 0, "recomman"},
            Case{"more than half", 51, true, false, 0, "busy"}, Case{"half", 50, true, false, 0, "good"}}) {
        SCOPED_TRACE(c.name);
        ST_ServerInfo info{};
        info.capacity = 100;
        info.players = static_cast<std::uint16_t>(c.players);
        info.isOpen = c.isOpen;
        info.isRecommended = c.isRecommended;
        info.state = static_cast<std::uint8_t>(c.state);
        EXPECT_EQ(serverState(info).text, std::string("ui.server.state.") + c.text);
    }
}

TEST_F(Title, KeepsTheListOfServersFresh)
{
    setEdition("ko");
    signInAgain();
    connectToFront();
    tellServers({serverRecord(1, "Lantern", 60)});
    // The second list must restart the wait and not add another one, or two requests would go out
    // below.
    tellServers({serverRecord(1, "Lantern", 60)});
    EXPECT_EQ(viewText({30000, 40000, 9000}), "Lantern  [Busy]");
    // Nothing is asked 9 seconds after the last list, and by 11 seconds exactly one request has
    // gone out.
    step(9);
    EXPECT_EQ(sentIds(), "");
    step(2);
    EXPECT_EQ(sentIds(), "19 ") << "once, however many lists came";

    // The remembered server is missing from this list. The old name stays for one more list while
    // the state is already that of Harbour, and the next list brings both into line.
    tellServers({serverRecord(2, "Harbour", 5, true)});
    EXPECT_EQ(viewText({30000, 40000, 9000}), "Lantern  [New]")
        << "its server is gone; the next list names the new one";
    tellServers({serverRecord(2, "Harbour", 5, true)});
    EXPECT_EQ(viewText({30000, 40000, 9000}), "Harbour  [New]");
}

TEST_F(Title, ChoosesAServerWithRoom)
{
    signInAgain();
    connectToFront();
    // Lantern is full at 100 of 100. All three characters live on Harbour, so the title has no
    // character to show for Lantern, and Harbour's row names the first one and counts the other
    // two.
    tellServers({serverRecord(1, "Lantern", 100), serverRecord(2, "Harbour", 5)},
        {characterRecord(2, 8, "Ann", 3), characterRecord(2, 9, "Bora", 4), characterRecord(2, 10, "Cho", 5)});
    EXPECT_FALSE(isViewShown({30000, 50000}));
    press(2007014);
    press(22007003);
    auto* table = ui::find<engine::TableView>(at({}), {30000, 550000});
    ASSERT_TRUE(table);
    // Touches the middle of the row in world coordinates, as a finger would, so that scrolling and
    // nesting are taken into account.
    const auto touchRow = [&](int row) {
        Node* cell = table->cell(row);
        touch(cell->toWorld({cell->width() / 2, cell->height() / 2}));
    };
    EXPECT_EQ(ui::textAt(ui::rowContent(table->cell(1)), {9001}), "Lv.3  Ann and 2 more");
    touchRow(0);
    EXPECT_EQ(sentIds(), "") << "full";
    touchRow(1);
    EXPECT_EQ(sentIds(), "28 ");
    // The choice counts only once the server has agreed with a 1. Then the popup closes, the title
    // takes the new name and asks for a fresh list.
    tell(29, PacketWriter().u8(1));
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(viewText({30000, 40000, 9000}), "Harbour");
    EXPECT_EQ(sentIds(), "19 ");
}

TEST_F(Title, RemembersTheCharacterOfEachServer)
{
    signInAgain();
    const std::vector<PacketWriter> characters = {characterRecord(1, 8, "Ann", 3), characterRecord(1, 9, "Bora", 4)};
    tellServers({serverRecord(1, "Lantern", 5)}, characters);
    EXPECT_EQ(viewText({30000, 50000, 9000}), "Lv.3  Ann");
    // The key joins server number 1 and account 77, so each account remembers a character for each
    // server. With nothing remembered the first of the list is taken, number 8.
    EXPECT_EQ(kept().getText("strGameServer1.77.PN"), "8");
    press(2007016);
    auto* table = ui::find<engine::TableView>(at({}), {560000});
    ASSERT_TRUE(table);
    touch(table->cell(1)->toWorld({50, 20}));
    EXPECT_EQ(popupName(), "");
    EXPECT_EQ(kept().getText("strGameServer1.77.PN"), "9");
    // The same list again must not fall back to its first character, as number 9 is remembered by
    // now.
    tellServers({serverRecord(1, "Lantern", 5)}, characters);
    EXPECT_EQ(viewText({30000, 50000, 9000}), "Lv.4  Bora");
}

TEST_F(Title, SurvivesListsThatPromiseMoreThanTheyHold)
{
    signInAgain();
    PacketWriter promised;
    // Announces 200 records but brings one whole record of 147 bytes and 30 bytes of a second.
    // Only the whole one may become a row.
    promised.u8(200).raw(serverRecord(1, "Lantern", 5).data(), 147).zeros(30);
    tell(23);
    tell(24, promised);
    // Packets without content, or with a count and nothing behind it, must neither crash the title
    // nor remove the row already read.
    tell(24);
    tell(21, PacketWriter().u8(255));
    tell(25);
    tell(27);
    tell(29);
    press(2007014);
    press(22007003);
    EXPECT_EQ(ui::find<engine::TableView>(at({}), {30000, 550000})->cells().size(), 1u);
}

TEST_F(Title, AnotherRegionStartsTheGameAgain)
{
    folder.write("writable/UserGameData.xml",
        R"(<ROOT><REGIONE_ARRAY value="us:ko"/><Server_us name="West"/><Server_ko name="Korea"/></ROOT>)");
    // The test's folder comes first in the search order, so its list of regions is found before
    // the sample's.
    engine::files().setSearchPaths({folder / "writable", sampleFolder() + "/res"});
    kept().setInt("strAccountType", 0);
    signInAgain();
    tellServers({serverRecord(1, "Lantern", 5)});
    press(2007014);
    press(22007005);
    press(22007002);
    press(22007021);
    EXPECT_EQ(popupName(), "SelectServerPopup.xml") << "no region is chosen";
    step(2);
    press(22007003);
    press(22007021);
    // Region and edition change as soon as the choice is confirmed. The restart waits until the
    // player has closed the next popup.
    EXPECT_EQ(kept().getText("Region"), "ko");
    EXPECT_FALSE(IS_GLOBAL_VERSION);
    press(22007002);
    settle();
    EXPECT_EQ(layouts().topSceneTag(), SCENE_INIT);
    EXPECT_EQ(kept().getText("strGameServerIP", "-"), "");
}

// --- Into the game

TEST_F(Title, CallsTheGameServerOnceAndGivesUpVisibly)
{
    signInAgain();
    tellServers({serverRecord(1, "Lantern", 5)});
    press(2007002);
    // The second press falls while the call is already under way and must not open another
    // connection. The server sees one login, packet 2.
    press(2007002);
    press(2007014);
    EXPECT_EQ(popupName(), "") << "nothing else while the server is called";
    accept();
    EXPECT_EQ(sentIds(), "2 ");

    // Any answer that refuses the login has to free the buttons again, or the player would be
    // stuck on the title.
    tell(3, PacketWriter().u8(2));
    step(0.5);
    press(2007014);
    EXPECT_EQ(popupName(), "ChangeServerPopup.xml") << "another server may be kinder";
    layer().popPopup(false);

    press(2007002);
    // A network error in the middle of a call must free the buttons in the same way, once its
    // popup is closed.
    layouts().showNetworkErrorPopup(true);
    press(22007002);
    press(2007014);
    EXPECT_EQ(popupName(), "ChangeServerPopup.xml");
}

TEST_F(Title, StaysOutsideDuringMaintenance)
{
    signInAgain();
    tellServers({serverRecord(1, "Lantern", 5, false, 1)});
    press(2007002);
    EXPECT_EQ(popupName(), "login_maintenance_popup.xml");
    press(22007002);
    // With account permission 1 the same server lets the player through, although its state still
    // says maintenance.
    hub->setAccountPermission(1);
    press(2007002);
    accept();
    hub->setAccountPermission(0);
}

TEST_F(Title, LeadsNewcomersToThePrologueAndOthersToTown)
{
    // Records the group it is asked to resume. A value still at 0 shows that the title never
    // called it.
    struct Guide : TutorialGuide {
        void resume(AbsLayer*, int groupType, int, int) override { group = groupType; }
        int getCurGroupType() override { return group; }
        int group = 0;
    } guide;
    install(&guide);
    struct Case {
        const char* name;
        bool isNew;
        int group, scene;
    };
    // A new account goes to the prologue whatever its group says, and the guide is left alone.
    // Otherwise group 1 resumes in the prologue and group 7 in town.
    for (const Case& c : {Case{"new", true, 7, SCENE_PROLOG}, Case{"in the opening", false, 1, SCENE_PROLOG},
             Case{"settled", false, 7, SCENE_SYSTEM}}) {
        SCOPED_TRACE(c.name);
        guide.group = 0;
        signInAgain();
        connectToGame();
        tell(3, PacketWriter().u8(1));
        hub->setIsNewAccount(c.isNew);
        hub->GetPlayer()->gacha.tutorialStep = c.group;
        tell(31);
        EXPECT_EQ(layouts().topSceneTag(), c.scene);
        EXPECT_EQ(guide.group, c.isNew ? 0 : c.group);
        EXPECT_EQ(hub->GetPlayer()->alarms.size(), 6u);
        // The alarms belong to the player, who outlives the round. Left in place they would blur
        // the count of the next one.
        hub->GetPlayer()->alarms.clear();
        settle();
    }
    // The guide lives on this test's stack, so it is taken out before it goes out of scope. The
    // cast picks the right overload for a null pointer.
    install(static_cast<TutorialGuide*>(nullptr));
}

TEST_F(Title, WalksANewGuestFromTheTitleIntoTheGame)
{
    server::LocalServer local(server::Ports{}, downloadFolder(), server::Beginning::Newcomer);
    // Server and game share one thread and take turns, one step each. Waiting without stepping the
    // server would never bring an answer.
    const auto until = [&](const char* what, const auto& isDone) {
        EXPECT_TRUE(eventually([&] {
            local.step();
            frame(0.01f);
            return isDone();
        })) << what;
    };
    openTitleAgain();
    hub->setFrontServerIP("127.0.0.1");
    // The port is read from the running server, so the test doesn't depend on a fixed number.
    hub->setFrontServerPort(local.front.port());
    hub->Network_ConnectTry();
    until("connected", [] { return session().isConnected; });
    press(2007003);
    press(22007002);
    until("servers", [this] { return isViewShown({10000, 2007002}) && viewText({30000, 40000, 9000}) == "Lantern"; });
    press(2007002);
    until("in the game", [] { return layouts().topSceneTag() == SCENE_PROLOG; });
    EXPECT_GT(hub->GetPlayer()->profile.uniqueNumber, 0);
    EXPECT_EQ(kept().getText("strGameServerName"), "Lantern");
}
