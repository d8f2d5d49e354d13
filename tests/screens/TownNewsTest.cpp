/*
 * Drives the news side of the town screen: banner popups and their countdown icon, travelling
 * shops, the event list, the questions and answers, and the contents that open by level. The
 * fixture signs a player in and ties the device clock to now, so a test moves time by assigning to
 * it. Banners, shop times and events are put into the hub before the call that reads them; town()
 * then opens the screen, and press() and tell() play the parts of the player and the server.
 */
#include "ui/ScreenKit.h"

#include "data/InfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/armature/Armature.h"
#include "game/system/town/SystemLayer.h"
#include "lib/ServerWallClock.h"
#include "player/CEventMgr.h"

#include <fstream>

namespace {

class TownNewsTest : public ScreenKit {
protected:
    TownNewsTest()
    {
        enterWorld();
        hub->setRegionString("us");
        signIn(7, 1);
        player().purse.level = 60;
        CLocalTimer::setDeviceClock([this] { return now; });
    }
    // The clock lambda holds this, so it is taken out before the fixture's members are gone.
    ~TownNewsTest() override { CLocalTimer::setDeviceClock(nullptr); }

    Player& player() { return *hub->GetPlayer(); }
    SystemLayer& town() { return open<SystemLayer, SCENE_SYSTEM>(); }
    Node* building(int tag) { return ui::find(layer().getView(), {26000001, 20000, tag}); }
    Node* menu(ui::Path path) { return ui::find(ui::find(layer().getMenu(), {10000, 10000}), path); }

    // Adds a banner to the fixture's list and loads the whole list into the hub again. Without a
    // picture the banner is still listed and counted, but has no files to show, which is how the
    // tests make a broken one.
    void hang(std::int64_t number, std::uint8_t position, std::uint8_t displayKind = 0, bool hasPicture = true)
    {
        ST_Banner banner;
        banner.uniqueNumber = number;
        // Positions count from 1 and become single bits: position 3 sets 1 << 2 = 4, and position
        // 31 sets 1 << 30.
        banner.openPositions = std::uint64_t{1} << (position - 1);
        banner.displayKind = displayKind;
        banner.endTime = static_cast<int>(now) + 3600000;
        copyText(banner.image, text::format("http://host/banner/b%d/", number).c_str());
        banners.push_back(banner);
        // The hub is emptied first because banners holds the earlier ones too; storing the list on
        // top would hand them over twice.
        hub->clearBanners();
        for (const ST_Banner& each : banners)
            hub->storeBanner(each);
        hub->arrangeBanners();
        if (!hasPicture)
            return;
        std::ifstream picture(sampleFolder() + "/res/icon.png", std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(picture), {});
        // One picture serves all four uses. Banner 1 gets b1_usbig.jpg, b1_usicon.png and so on,
        // where "us" is the region set in the constructor.
        for (const char* use : {"big.jpg", "icon.png", "mini_top.jpg", "mini_town.jpg"})
            folder.write(text::format("writable/banner/en/b%d_us%s", number, use), bytes);
        // The files were written behind the engine's back, so what it remembers of earlier lookups
        // is dropped.
        engine::files().purgeLookup();
    }

    std::time_t now = 1500000000;
    std::vector<ST_Banner> banners;
};

TEST_F(TownNewsTest, BannersAreLeafedThroughPastBrokenOnes)
{
    // Banners 2 and 4 have no pictures. They still count in the total of four, but paging must
    // step over them.
    hang(1, 3);
    hang(2, 3, 0, false);
    hang(3, 3);
    hang(4, 3, 0, false);
    town().ShowBannerListPopup(BANNER_TOWN_BAR, 0);
    EXPECT_EQ(textAt({10000, 9001}), "(1/4)");
    EXPECT_FALSE(isShown({22007005}));
    EXPECT_FALSE(isShown({10000, 22007004})) << "nobody can hide the bar's banners";
    // Forward goes from 1 straight to 3. A second press stays there, as only the broken 4 follows,
    // and the way back skips 2 again.
    press(22007006);
    EXPECT_EQ(textAt({10000, 9001}), "(3/4)");
    press(22007006);
    EXPECT_EQ(textAt({10000, 9001}), "(3/4)") << "nothing behind it can be shown";
    press(22007005);
    EXPECT_EQ(textAt({10000, 9001}), "(1/4)");
    press(22007002);
    EXPECT_FALSE(layer().getPopup());

    // This empties only the fixture's list; the next hang() clears the hub as well. With one
    // broken banner left there is no page to show, so no popup may open.
    banners.clear();
    hang(5, 3, 0, false);
    layer<SystemLayer>().ShowBannerListPopup(BANNER_TOWN_BAR, 0);
    EXPECT_FALSE(layer().getPopup());
}

TEST_F(TownNewsTest, HiddenBannersComeBack)
{
    // Opens the popup afresh and returns its page label, so the total tells how many banners are
    // not hidden at the moment. The popup is closed again to leave the next call a clean start.
    const auto pages = [this] {
        layer<SystemLayer>().ShowBannerListPopup(BANNER_TOWN, 0);
        const std::string page = textAt({10000, 9001});
        layer().popPopup(false);
        return page;
    };
    std::tm monday{};
    monday.tm_hour = 10;
    monday.tm_mday = 4;
    monday.tm_mon = 8;
    monday.tm_year = 117;
    // The clock is set before hang(), which counts a banner's end from now. The fixture's first
    // time plus 3,600,000 seconds falls in August 2017, so banners hung before this line would
    // have ended by 4 September.
    now = fromServerWallClock(monday);
    hang(1, 1, 0);
    hang(2, 1, 2);
    hang(3, 1, 1);
    town().ShowBannerListPopup(BANNER_TOWN, 0);
    // Hides the first banner, goes on to the next, hides that too and closes the popup. One of the
    // three is left.
    press(22007004);
    press(22007006);
    press(22007004);
    press(22007002);
    EXPECT_EQ(pages(), "(1/1)");
    // From 10:00 on Monday, 19 hours less a second is 04:59:59 on Tuesday. The second added below
    // makes it 05:00, when one of the hidden banners returns.
    now += 19 * 3600 - 1;
    EXPECT_EQ(pages(), "(1/1)");
    now += 1;
    EXPECT_EQ(pages(), "(1/2)") << "five in the morning";
    // Tuesday 05:00 plus six days is Monday 05:00, which brings back the banner hidden for the
    // week.
    now += 6 * 86400;
    EXPECT_EQ(pages(), "(1/3)") << "next Monday";
}

TEST_F(TownNewsTest, IconCountsDownWhenItsEndIsNear)
{
    hang(1, 31);
    town()._updateIconBanner();
    EXPECT_TRUE(menu({60000})->visible());
    EXPECT_TRUE(menu({60000, 9000})->visible());
    // hang() leaves exactly 3,600,000 seconds, and the countdown shows. Setting the clock back a
    // second makes it 3,600,001, one too many, while the banner's icon can stay.
    now -= 1;
    layer<SystemLayer>()._updateIconBanner();
    EXPECT_FALSE(menu({60000, 9000})->visible());
    press(1007018);
    EXPECT_EQ(popupName(), "BannerListPopup.xml");
}

TEST_F(TownNewsTest, TravellingShopsComeGoAndStay)
{
    connectToGame();
    town();
    hub->on_received_wait_packet(); // the guild's data: buttons wait for it
    const int needed = SystemLayer::_findOpenShopVIPLevel(1);
    // The visits below go down to needed - 3, which must not become negative.
    ASSERT_GT(needed, 2);
    const auto enterShop = [this] {
        layer<SystemLayer>().pressSecretShop(1);
        step(0.5); // the question grows
        return popupName();
    };
    // Sets the VIP level through a trial that lasts another day, and the time the shop leaves,
    // with 0 for no visit. Returns the building's opacity, or 0 if it is hidden.
    const auto visitAs = [&](int vipLevel, int leaves) {
        player().purse.vipTrialLevel = vipLevel;
        player().purse.vipTrialEnd = now + 86400;
        hub->setSecret1ShopCloseDateTimeT(leaves);
        layer<SystemLayer>()._handleSpecialShopButtonOpen();
        return building(2007012)->visible() ? int{building(2007012)->opacity()} : 0;
    };
    // Three levels short, the building is hidden unless the trader is there, and a single second
    // left is enough for full opacity. From two levels short it stands there faintly even without
    // him.
    EXPECT_EQ(visitAs(needed - 3, 0), 0);
    EXPECT_EQ(visitAs(needed - 3, static_cast<int>(now) + 1), 255);
    EXPECT_EQ(visitAs(needed - 2, 0), 130);

    EXPECT_EQ(enterShop(), "buy_crystal");
    press(22007001);
    EXPECT_FALSE(layer().getPopup());

    visitAs(needed, 0);
    player().purse.crystals = 30000;
    EXPECT_EQ(enterShop(), "open_secrete_shop_1");
    // Empties the record of sent packets, so that the next check sees just what the press sends.
    sent();
    press(22007002);
    EXPECT_EQ(sentIds(), "79 ");
    player().purse.crystals = 0;
    enterShop();
    press(22007002);
    EXPECT_EQ(sentIds(), "");
}

TEST_F(TownNewsTest, EventsAreListedNewestFirst)
{
    CEventMgr& events = *hub->GetEventMgr();
    // Only 36 and 27 pass: each of the other three fails for one reason of its own, hence the two
    // rows expected below.
    events.AddEvent(36, now - 10, now + 10, 0, 50, 0);
    events.AddEvent(17, now - 10, now + 10, 0, 1, -5); // an item that nobody knows
    events.AddEvent(4, now + 5, now + 10, 0, 2, 0); // not yet
    events.AddEvent(27, now - 10, now + 10, 0, 20, 0);
    events.AddEvent(45, now - 10, now + 10, 0, 2, 0); // without a title
    town();
    tell(369);
    auto* list = dynamic_cast<engine::TableView*>(at({20000, 550000}));
    ASSERT_TRUE(list);
    EXPECT_EQ(list->cells().size(), 2u);
    // Events 36 and 27 begin at the same moment, yet the text is that of 27, which was added
    // later. Its value isn't printed as it is: 20 reads as 5%, and 0 further down as 0%.
    EXPECT_EQ(textAt({9000}), "Raid bosses at 5%");
    EXPECT_TRUE(isShown({22007003}));

    events.EventClear();
    events.AddEvent(27, now - 10, now + 10, 0, 0, 0);
    layer().popPopup(false);
    tell(369);
    EXPECT_EQ(textAt({9000}), "Raid bosses at 0%");
}

TEST_F(TownNewsTest, SaleOfTheBoatLeadsToTheBoat)
{
    hub->GetEventMgr()->AddEvent(37, now - 10, now + 10, 0, 50, 0);
    hub->setSecret2ShopCloseDateTimeT(static_cast<int>(now) + 100);
    town();
    tell(369);
    ScreenKit::layout("PopupOkCancel.xml", ""); // the wagon would ask
    // Stands in for the real store and keeps the parameter it is opened with, which is how the
    // test learns which shop was chosen.
    struct Store : AbsLayer {
        void initData(const char* param) override { kind = param ? param : ""; }
        std::string kind;
    };
    registerScenes({{SCENE_STORE, ScreenScene<Store, SCENE_STORE>::create}});
    press(22007003);
    settle();
    EXPECT_EQ(layer<Store>().kind, "2");
}

TEST_F(TownNewsTest, AnswersWithoutTextLeaveNoGap)
{
    // Answer 2 is empty and number 4 is missing altogether. Question 3 has to move up into the
    // second place, and 5 must not appear in the third.
    folder.write("writable/faq.xml", R"(<Root>
        <a n="faq.title.1" v="One?"/><a n="faq.des.1" v="Yes."/>
        <a n="faq.title.2" v="Two?"/><a n="faq.des.2" v=""/>
        <a n="faq.title.3" v="Three?"/><a n="faq.des.3" v="No."/>
        <a n="faq.title.5" v="Five?"/><a n="faq.des.5" v="No."/></Root>)");
    engine::files().purgeLookup();
    town();
    StringManager::getStringManager()->initData("nothing.xml", false);
    StringManager::getStringManager()->initData("faq.xml", true);
    layer<SystemLayer>().showFAQPopup();
    EXPECT_EQ(textAt({20000, 10000, 10000, 8000}), "One?");
    EXPECT_EQ(textAt({20000, 10000, 10000, 8001}), "Three?");
    EXPECT_EQ(textAt({20000, 10000, 10000, 8002}), "");
    EXPECT_GT(at({20000, 10000, 10000, 8000})->y(), at({20000, 10000, 20000, 8000})->y());
    press(22007002);
    EXPECT_TRUE(device.urls.empty()) << "no address is known";
}

TEST_F(TownNewsTest, ContentsOpenByLevel)
{
    const auto& opens = player().GetPlayerInfoMgr()->GetOpenContentsTypes();
    // Taking the second key of the table as the player's level opens rows 0 and 1 and leaves row 2
    // as the first locked one.
    player().purse.level = std::next(opens.begin())->first;
    town().showOpenContentsLvPopup();
    const auto* list = dynamic_cast<engine::TableView*>(at({550000}));
    ASSERT_TRUE(list);
    const auto isLocked = [list](int row) { return ui::find(list->cell(row), {10000, 8002})->visible(); };
    EXPECT_FALSE(isLocked(1));
    EXPECT_TRUE(isLocked(2));
    step(0.2);
    pressInRow({550000}, 2, ui::kPopupSecond);
    // What opens a row depends on the data, so either the lock popup or a notice on the screen
    // will do.
    EXPECT_TRUE(popupName() == "ContentsLockPopup.xml" || !textAt({100000, 9000}).empty()) << "it tells what opens it";
}

}
