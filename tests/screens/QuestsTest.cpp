/*
 * Checks daily quests, missions and the hero collection: what is listed, what can be claimed, and
 * that a claim pays once. The screens read the player's record, so a test changes that record
 * first, opens the screen, presses a button in a row and then tells the server's answer. The clock
 * is the fixture's own variable, so the tests move the time of day without waiting.
 */
#include "data/DailyQuestInfoMgr.h"
#include "data/HistoricalArchiveInfoMgr.h"
#include "data/MissionInfoMgr.h"
#include "game/system/social/DailyQuestLayer.h"
#include "game/system/social/MissionLayer.h"
#include "lib/PacketWriter.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/ScreenKit.h"

class QuestsTest : public ScreenKit {
protected:
    QuestsTest()
    {
        // The clock reads the member each time, so a change to it is seen at once. It refers to
        // this fixture and has to be taken back in the destructor.
        CLocalTimer::setDeviceClock([this] { return now; });
        enterWorld();
        hub->setRegionString("us");
        signIn(77, 88);
        me().purse.level = 30;
        connectToGame();
    }
    ~QuestsTest() override { CLocalTimer::setDeviceClock(nullptr); }

    Player& me() { return *hub->GetPlayer(); }
    void at(int hour, int minute)
    {
        std::tm day{};
        // tm_year counts from 1900, and the month stays at zero, January. With tm_isdst at -1,
        // mktime() finds out about summer time itself, so the hour is the local one wherever the
        // test runs.
        day.tm_year = 123;
        day.tm_mday = 9;
        day.tm_hour = hour;
        day.tm_min = minute;
        day.tm_isdst = -1;
        now = std::mktime(&day);
    }
    bool isListed(int type)
    {
        // The list is built anew at each call and needs no open screen.
        std::vector<DailyQuestLayer::ST_DailyQuest_Display> quests;
        DailyQuestLayer::initDisplayData(quests);
        return std::any_of(quests.begin(), quests.end(), [=](const auto& quest) { return quest.type == type; });
    }
    std::time_t now = 1700000000;
};

TEST_F(QuestsTest, MealsAreListedAroundTheirTime)
{
    struct Case {
        int hour, minute;
        bool noon, night;
    };
    // Pairs of minutes on either side of a border: noon runs from 10:00 to 13:59, and night is
    // still there at 22:59 but gone at 23:00.
    for (const Case& c : {Case{9, 59, false, false}, Case{10, 0, true, false}, Case{13, 59, true, false},
             Case{14, 0, false, false}, Case{22, 59, false, true}, Case{23, 0, false, false}}) {
        // Reads like a clock in a failure: 13:59 becomes 1359.
        SCOPED_TRACE(c.hour * 100 + c.minute);
        at(c.hour, c.minute);
        EXPECT_EQ(isListed(QUEST_NOON), c.noon);
        EXPECT_EQ(isListed(QUEST_NIGHT), c.night);
    }
}

TEST_F(QuestsTest, AFinishedQuestStandsFirstAndPaysOnce)
{
    // At this hour the noon meal is listed as well, so the finished summon quest has to get ahead
    // of it to stand in row 0.
    at(11, 59);
    // The count comes from the table, so the test holds when the quest's demands change.
    const int needed = me().GetDailyQuestInfoMgr()->GetDailyQuestInfo(QUEST_SUMMON)->ucDailyQuestClearCount;
    me().dailyQuests().IncreaseDailyQuestClearCount(QUEST_SUMMON, needed, now);
    open<DailyQuestLayer, SCENE_DAILY_QUEST>();
    look("daily");
    EXPECT_TRUE(DailyQuestLayer::hasUnReceivedReward());
    pressInRow({10000, 10000, 500000}, 0, 2007002);
    const auto packets = sent();
    ASSERT_EQ(packets.size(), 1u);
    EXPECT_EQ(packets[0].payloadReader().u8(16), QUEST_SUMMON);
    tell(reply::DailyQuestRewarded, PacketWriter().i32(1));
    look("daily_reward");
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    pressBack();
    EXPECT_FALSE(isListed(QUEST_SUMMON));
    tell(reply::DailyQuestRewarded, PacketWriter().i32(1)); // a late copy
    EXPECT_EQ(popupName(), "");
}

TEST_F(QuestsTest, ACrystalTicketPaysOnceADay)
{
    // The ticket has twenty days of 86400 seconds left, so it can't run out during the test.
    me().purchases.dailyCrystal.end = now + 20 * 86400;
    open<DailyQuestLayer, SCENE_DAILY_QUEST>();
    const auto mayTake = [this] {
        std::vector<DailyQuestLayer::ST_DailyQuest_Display> quests;
        DailyQuestLayer::initDisplayData(quests);
        const auto place = std::find_if(
            quests.begin(), quests.end(), [](const auto& quest) { return quest.type == QUEST_CRYSTAL_TICKET; });
        auto* list = dynamic_cast<engine::TableView*>(ScreenKit::at({10000, 10000, 500000}));
        // The scroll height divided by the number of rows is the height of one. Row 3 of 10 in a
        // list 1000 high lies 300 below the top. The offset grows from its minimum at the top and
        // is capped at 0, the bottom end, so the last rows don't scroll too far.
        const float below = static_cast<float>(place - quests.begin()) * list->scrollSize().height / quests.size();
        list->setOffset({0, std::min(list->minOffset().y + below, 0.0f)});
        return ui::find(ui::rowContent(list->cell(static_cast<int>(place - quests.begin()))), {2007002})->visible();
    };
    EXPECT_TRUE(mayTake());
    me().dailyQuests().SetDailyQuestCompleteStatus(QUEST_CRYSTAL_TICKET, now, 0);
    // The record was changed behind the screen's back. This message makes the open list read it
    // again.
    tell(reply::DataLoaded);
    EXPECT_FALSE(mayTake());
    look("ticket");
}

TEST_F(QuestsTest, AMissionIsPaidAndTheNextOneFollows)
{
    open<MissionLayer, SCENE_MISSION>();
    look("missions");
    std::vector<MissionLayer::ST_Mission_Display> missions;
    MissionLayer::initDisplayData(missions);
    ASSERT_TRUE(missions[0].isReceivable) << "thirty levels are worth something";
    auto* list = dynamic_cast<engine::TableView*>(ScreenKit::at({10000, 10000, 500000}));
    // Looks the cell up at each call, since the row may have been rebuilt after the payment.
    const auto firstRow = [&] { return ui::textAt(ui::rowContent(list->cell(0)), {9001}); };
    const std::string paid = firstRow();
    pressInRow({10000, 10000, 500000}, 0, 2007002);
    EXPECT_EQ(sentIds(), "115 ");
    tell(reply::MissionRewarded, PacketWriter().i32(1));
    EXPECT_EQ(popupName(), "PopupRewardItem.xml");
    // The answer says no more than yes. The step to the next mission is taken on the player's
    // side.
    EXPECT_EQ(me().missions().GetCurrentMissionIndex(missions[0].type), missions[0].index + 1);
    press(22007001);
    EXPECT_EQ(popupName(), "");
    EXPECT_NE(firstRow(), paid) << "it can still be taken";
}

TEST_F(QuestsTest, AFullCollectionIsClaimed)
{
    const auto* table = me().GetHistoricalArchiveInfoMgr();
    ASSERT_TRUE(table && table->GetHistoricalArchiveInfoTypeCount() > 0);
    me().HistoricalArchive_SetInitLevel();
    const int level = me().historicalArchive().GetHistoricalArchiveStatus(0)->level;
    const auto* record = table->GetHistoricalArchiveInfo(0, static_cast<std::uint8_t>(level));
    // A record has six slots for heroes, and a slot without a positive id is empty. The heroes get
    // seven stars, so the record is complete before the screen opens.
    for (int slot = 0; slot < 6; ++slot)
        if (record->char_id[slot] > 0) {
            me().grantUpToCap(POINT_HERO, 1, record->char_id[slot]);
            if (ST_Character* hero = me().GetCharacter(record->char_id[slot]))
                hero->star = 7;
        }
    open<MissionLayer, SCENE_MISSION>();
    press(3007003);
    look("collection");
    pressInRow({10000, 10000, 30000, 510000}, 0, 2007002);
    step(1);
    look("archive");
    EXPECT_EQ(sentIds(), "386 ");
    reply(reply::CollectionEnd, PacketWriter().i32(1).u8(0).u8(static_cast<std::uint8_t>(level)));
    // This answer goes through reply(), and its effect is waited for frame by frame, unlike that
    // of tell(), which is checked right away.
    EXPECT_TRUE(eventually([&] {
        frame();
        return me().historicalArchive().GetHistoricalArchiveStatus(0)->level == level + 1;
    }));
    press(22007004);
    look("stone");
    EXPECT_EQ(popupName(), "CharacterSoulInfoPopup.xml");
}
