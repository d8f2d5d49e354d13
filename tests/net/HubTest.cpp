/*
 * Checks the hub without a server: what init keeps and renews, the answers to queries, the
 * planning of notifications and the delayed purge of caches. Tests that need a player call
 * enterWorld first, then change the player directly and run frames to let the hub react. Calls to
 * the Java side end in hearJava, which writes them to a list shared by the file. The store and
 * banner tests at the end use their classes alone, without a hub.
 */
#include "net/HubFixture.h"

#include "engine/event/Events.h"
#include "engine/storage/Settings.h"
#include "lib/CLocalTimer.h"
#include "net/Query.h"
#include "platform/JavaEvent.h"

#include <json/json.h>

namespace {

// Stands outside the fixture because hearJava is passed as a plain function and can capture
// nothing. The constructor of Hub empties it, so no test sees another's calls.
std::vector<std::string> toldToJava;

int hearJava(int event, const char* text, int number, int, const char*)
{
    // Event, number and text in this order, so a test can compare the beginning and leave the text
    // open.
    toldToJava.push_back(std::to_string(event) + " " + std::to_string(number) + " " + text);
    return 0;
}

class Hub : public HubTest {
protected:
    Hub() { toldToJava.clear(); }
    ~Hub() override { CLocalTimer::setDeviceClock(nullptr); }

    static ST_Character hero(int id, int level)
    {
        ST_Character record;
        record.id = id;
        record.level = static_cast<std::int16_t>(level);
        record.star = 2;
        // One worn item; together with the star and the level it gives the answers expected in the
        // query table.
        record.equips[3].itemId = 5;
        return record;
    }
};

TEST_F(Hub, KeepsThePlayerAndRenewsTheManagers)
{
    EXPECT_EQ(hub->sendJavaEvent(4, "", 0, 0, ""), -1) << "there is no Java side yet";
    enterWorld();
    const Player* player = hub->GetPlayer();
    hub->GetPlayer()->profile.uniqueNumber = 5;
    hub->setIsInLuaBattle(true);
    // The second init leaves the Player object at its address, so pointers to it stay valid, but
    // its contents start over: the number 5 is 0 again. The hub and the player must share the same
    // event manager afterwards.
    ASSERT_TRUE(hub->init());
    EXPECT_EQ(hub->GetPlayer(), player);
    EXPECT_EQ(player->profile.uniqueNumber, 0);
    EXPECT_EQ(player->getEventMgr(), hub->GetEventMgr());
    EXPECT_FALSE(hub->getIsInLuaBattle());
}

TEST_F(Hub, AnswersWhatTheTutorialAsks)
{
    EXPECT_EQ(ask("nc_qeury_have_char", 9)->number, 0) << "before there is a player";
    enterWorld();
    hub->GetPlayer()->Add_Character(hero(9, 30));
    hub->GetPlayer()->Add_Character(hero(2, 1));
    const struct {
        const char* question;
        int about;
        std::int64_t answer;
    } cases[] = {
        {"nc_qeury_have_char", 9, 1},
        {"nc_qeury_have_char", 8, 0},
        {"nc_qeury_char_level", 9, 30},
        {"nc_qeury_char_star", 9, 2},
        {"nc_qeury_char_upgrade", 9, 0},
        {"nc_qeury_char_put_item", 9, 1},
        {"nc_query_char_skill_upgrade", 2, 1},
        {"nc_query_char_skill_upgrade", 9, 0},
        {"nc_query_tutorial_is_on", 0, 0},
    };
    for (const auto& c : cases) {
        const auto query = ask(c.question, c.about);
        // An answer of 0 still counts as answered, as for hero 8, who was not added. That is how
        // it differs from a question nobody hears.
        EXPECT_TRUE(query->isAnswered) << c.question;
        EXPECT_EQ(query->number, c.answer) << c.question;
    }
    engine::settings().setInt("unique.0..1", 9);
    EXPECT_EQ(ask("nc_qeury_pve_normal_deck_set")->numbers, std::vector<int>{9});
    EXPECT_FALSE(ask("nc_nobody_hears_this")->isAnswered);
}

TEST_F(Hub, CountsTheTimeToAnHourOfTheDevice)
{
    // Half past seven in local time; the -1 leaves it to mktime whether summer time applies.
    std::tm clock{0, 30, 7, 10, 5, 118, 0, 0, -1, 0, nullptr};
    const std::time_t halfPastSeven = std::mktime(&clock);
    CLocalTimer::setDeviceClock([=] { return halfPastSeven; });
    // Eight o'clock is 30 minutes off, so 1800. Seven has passed by 1800 seconds and is meant for
    // tomorrow, 84600 away. At eight sharp the result is a whole day, not 0.
    EXPECT_EQ(GameContext::alarm_getDelayTimeInSec(8), 1800);
    EXPECT_EQ(GameContext::alarm_getDelayTimeInSec(7), 86400 - 1800);
    CLocalTimer::setDeviceClock([=] { return halfPastSeven + 1800; });
    EXPECT_EQ(GameContext::alarm_getDelayTimeInSec(8), 86400);
}

TEST_F(Hub, PlansTheNotificationsThatThePlayersRulesAskFor)
{
    enterWorld();
    hub->bindXXOSFuncPtr(hearJava);
    Player& player = *hub->GetPlayer();
    const std::time_t now = Player::getCurrentTimeT();
    // The clock stands still at the moment from which the times below are reckoned, so a slow run
    // cannot shift them.
    CLocalTimer::setDeviceClock([=] { return now; });
    ST_MysteriousForest_GatherStatus gathering;
    gathering.slot = 1;
    gathering.endTime = static_cast<std::int32_t>(now + 500);
    player.forest.gatherSlots = {{}, gathering, {}, {}};
    player.purse.level = 1;
    player.purse.stamina = {1, now - 60};
    player.alarms = {5, 7, 8, 6, 1};
    frame();
    // Must stop the test on failure, since the indexes 0 to 4 are read next. The calls are
    // expected in the order of the alarms: two removals, then three additions.
    ASSERT_EQ(toldToJava.size(), 5u);
    const int add = static_cast<int>(JavaEvent::AddNotification);
    const int remove = static_cast<int>(JavaEvent::RemoveNotification);
    // Four characters are a two-digit event, a blank and a one-digit number; an event code of
    // another length would need another cut.
    EXPECT_EQ(toldToJava[0].substr(0, 4), std::to_string(remove) + " 5");
    EXPECT_EQ(toldToJava[1].substr(0, 4), std::to_string(remove) + " 7");
    for (const int planned : {2, 3, 4})
        EXPECT_EQ(toldToJava[static_cast<std::size_t>(planned)].substr(0, 2), std::to_string(add));

    // With this setting off, alarm 8 leads to a removal.
    engine::settings().setBool("FinishMineAlarmSetting", false);
    player.alarms = {8};
    frame();
    EXPECT_EQ(toldToJava.back().substr(0, 4), std::to_string(remove) + " 8");
}

TEST_F(Hub, PurgesTheCachesOnceForScenesThatCloseTogether)
{
    GameContext::listenPurgeCachedData(nullptr);
    frame(0.3f);
    // The second request comes 0.3 seconds after the first, while the purge is still waiting.
    // Another 0.4 seconds later nothing is scheduled under that name, so the two requests left no
    // second purge behind.
    GameContext::listenPurgeCachedData(nullptr);
    EXPECT_TRUE(hub->isScheduled("schedule_PurgeCachedData"));
    frame(0.3f);
    frame(0.1f);
    EXPECT_FALSE(hub->isScheduled("schedule_PurgeCachedData"));
}

// --- Store and banners

TEST(StoreListsTest, KeepsAtMostWhatTheShopShows)
{
    StoreLists lists;
    // One record more than the list takes: 12 go in and 11 are kept.
    std::vector<ST_CashItemInfo> records(12, ST_CashItemInfo{});
    // Fills the field to its last byte and leaves no terminator. The 63 characters read back show
    // that the list puts one at the end.
    std::fill(std::begin(records[0].productId), std::end(records[0].productId), 'x');
    lists.SetCashItemInfoList(records);
    EXPECT_EQ(lists.GetCashItemInfoList().size(), 11u);
    EXPECT_EQ(std::string(lists.GetCashItemInfoList()[0].productId), std::string(63, 'x'));
    lists.SetPurchaseCashItemInfo(&lists.GetCashItemInfoList()[0]);
    lists.SetCashItemInfoList({});
    EXPECT_EQ(lists.GetCashItemInfoList().size(), 0u);
    EXPECT_NE(lists.GetPurchaseCashItemInfo(), nullptr) << "what is being bought outlives its list";
    lists.SetCashItemInfoList({records.data(), 2});
    EXPECT_EQ(lists.GetCashItemInfoList().size(), 2u) << "the same list again after an empty one";
}

TEST(BannersTest, AreListedByPositionAndOrder)
{
    const auto banner = [](int number, std::uint64_t positions, int order, int iconOrder = 0) {
        ST_Banner record;
        record.uniqueNumber = number;
        record.openPositions = positions;
        record.listOrder = static_cast<std::uint8_t>(order);
        record.iconOrder = static_cast<std::uint8_t>(iconOrder);
        return record;
    };
    // Position p is bit p - 1: 1 is position 1, 4 is position 3, bit 30 is position 31, and bit 31
    // lies one past it.
    constexpr std::uint64_t one = 1, three = 4, icons = std::uint64_t{1} << 30, beyond = std::uint64_t{1} << 31;
    Banners banners;
    banners.arrangeBanners();
    EXPECT_EQ(banners.getBannerByTypeNIndex(31, 0), nullptr);
    for (const ST_Banner& record : {banner(10, one | three | icons, 2, 1), banner(11, one | icons, 1, 5),
             banner(5, one | beyond, 2), banner(7, 0, 0)})
        banners.storeBanner(record);
    // Stored banners are arranged before they are asked for by position.
    banners.arrangeBanners();
    const auto numbers = [&](std::uint8_t position) {
        std::string list;
        // Walks the indexes from 0 until the first null, which marks the end of a position's list.
        for (int i = 0; const ST_Banner* found = banners.getBannerByTypeNIndex(position, i); ++i)
            list += std::to_string(std::int64_t{found->uniqueNumber}) + " ";
        return list;
    };
    // Banner 11 has order 1; 5 and 10 both have order 2, and the lower number goes first. Position
    // 31 sorts by iconOrder instead, so 10 with 1 comes before 11 with 5.
    EXPECT_EQ(numbers(1), "11 5 10 ");
    EXPECT_EQ(numbers(3), "10 ");
    EXPECT_EQ(numbers(31), "10 11 ");
    // Banner 7 opens at no position and is still found by its number.
    EXPECT_NE(banners.getBannerByUniqueNumber(7), nullptr);
    banners.removeBannerByTypeNUniqueNumber(1, 5);
    EXPECT_EQ(numbers(1), "11 10 ");
    EXPECT_FALSE(banners.IsBannerInPosition(1, 5));
    EXPECT_FALSE(banners.IsBannerInPosition(2, 10));
    EXPECT_EQ(banners.getBannerByTypeNIndex(1, -1), nullptr);
}

}
