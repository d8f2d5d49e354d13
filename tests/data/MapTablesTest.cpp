/*
 * Builds map, raid, price, bonus, episode and chapter tables as XML text and checks what their
 * managers make of them. The helpers enemy and mapElement produce the map elements, packMaps adds
 * the item table that drops are looked up in, and MapTablesTest shares that item manager with the
 * map manager. ChapterTablesTest does the same for chapters and supplies fixed times for the
 * weekday rules. Files must be packed before they are added or loaded, and several tests rely on
 * what an earlier call left in the manager.
 */
#include "data/BattleChapterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapClearEventBonusInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/TableFixture.h"
#include "lib/NodeTags.h"

namespace {

// Creates an enemy whose character id is ten times its own id, so that the two can't be mixed up
// unnoticed. All candidates sit in a single drop group and share its rate; a rate of 1000 makes
// the group drop for certain and 0 rules it out.
std::string enemy(int id, const std::string& item, int rate = 1000, int drops = 1)
{
    std::string candidates;
    for (int i = 0; i < drops; ++i)
        candidates += "<ItemCandidate itemId='" + item + "' count='2'/>";
    return "<Enemy id='" + std::to_string(id) + "' charId='" + std::to_string(id * 10)
        + "' life='1000003'><DropItem rate='" + std::to_string(rate) + "'>" + candidates + "</DropItem></Enemy>";
}

// The boss is always enemy 2, so a test decides who the boss is by the ids it gives its enemies.
// The attributes are inserted as they stand and have to be valid XML.
std::string mapElement(int id, const std::string& attributes, const std::string& enemies)
{
    return "<Map id='" + std::to_string(id) + "' bossEnemyId='2' " + attributes + "><Stage>" + enemies
        + "</Stage></Map>";
}

class MapTablesTest : public TableFixture {
protected:
    void packMaps(const std::map<std::string, std::string>& maps)
    {
        // Item 7 is an ordinary item and item 9 has the type that counts as a soul stone. Any
        // other number is unknown to the item manager.
        Files files = {{"items.xml",
                           "<root><i slItemUniqueNumber='7' ucType='1'/><i slItemUniqueNumber='9' "
                           "ucType='9'/></root>"},
            {"none.xml", "<root/>"}};
        for (const auto& [name, elements] : maps)
            files[name] = "<Root>" + elements + "</Root>";
        pack(files);
        // The items can only be read after packing. Adding the maps comes later still, in the
        // tests themselves.
        m_items->load("Kelda/data/items.xml", "Kelda/data/none.xml", "Kelda/data/none.xml");
    }
    const CMapInfo* add(const char* file) { return m_maps.add(std::string("Kelda/data/") + file); }

    // Must stay above m_maps, whose initializer uses it; members are initialized in the order of
    // their declaration.
    std::shared_ptr<ItemInfoMgr> m_items = std::make_shared<ItemInfoMgr>();
    CMapInfoMgr m_maps{m_items};
};

TEST_F(MapTablesTest, AMapFileIsReadOnceAndGivesItsLastMap)
{
    packMaps({{"two.xml", mapElement(1, "type='10'", "") + mapElement(2, "", enemy(5, "7"))},
        {"twin.xml", mapElement(2, "", "")}, {"kind.xml", mapElement(3, "type='12'", "")}, {"empty.xml", ""}});
    const CMapInfo* map = add("two.xml");
    ASSERT_NE(map, nullptr);
    EXPECT_EQ(map->getId(), 2);
    // The same pointer shows that the second call finds the file already read. Reading it again
    // would meet its own map ids as duplicates.
    EXPECT_EQ(add("two.xml"), map);
    EXPECT_EQ(m_maps.findMapInfo(1)->getType(), CMapInfo::TYPE_STORY_DIFFICULTY1);
    EXPECT_EQ(map->getStageInfo(0)->getEnemyInfo(0)->getCharId(), 50);
    EXPECT_EQ(map->getStageInfo(0)->getEnemyInfo(-1), nullptr);
    // The first file repeats map id 2, which two.xml has already taken, so it is refused only
    // because two.xml was added before. The others have a type that isn't accepted, no map at all,
    // or no file.
    for (const char* refused : {"twin.xml", "kind.xml", "empty.xml", "missing.xml"})
        EXPECT_EQ(add(refused), nullptr) << refused;
}

TEST_F(MapTablesTest, OnlyBossesOfOrdinaryMapsTellWhereAnItemDrops)
{
    // Enemy 1 is not the boss, so its item 9 must not be listed. The boss appears twice to show
    // that a map is still listed only once for item 7.
    const std::string boss = enemy(1, "9") + enemy(2, "7") + enemy(2, "7");
    packMaps({{"a.xml", mapElement(30, "type='1'", boss)}, {"b.xml", mapElement(10, "", boss)},
        {"c.xml", mapElement(20, "type='9'", boss)}, {"d.xml", mapElement(5, "isSmallMap='1'", boss)},
        {"e.xml", mapElement(6, "type='8'", boss)}});
    for (const char* file : {"a.xml", "b.xml", "c.xml", "d.xml", "e.xml"})
        ASSERT_NE(add(file), nullptr);
    // Maps 10, 20 and 30 remain and come in ascending order, although 30 was added first. The
    // small map 5 and map 6 of type 8 are left out. An index past the end gives 0, which is why
    // the loop goes one step further than the size.
    ASSERT_EQ(m_maps.GetItemDropedMapSize(7), 3);
    for (int i = 0; i < 4; ++i)
        EXPECT_EQ(m_maps.GetItemDropedMap(7, i), i < 3 ? (i + 1) * 10 : 0);
    EXPECT_EQ(m_maps.GetItemDropedMapSize(9), 0);
}

TEST_F(MapTablesTest, DropsComeInGroupsAndMayOverflow)
{
    packMaps(
        {{"m.xml", mapElement(1, "", enemy(1, "7", 1000, 25) + enemy(2, "7", 0) + enemy(3, "9") + enemy(4, "8"))}});
    const CStageInfo* stage = add("m.xml")->getStageInfo(0);
    ST_EnemyDropItem drops;
    // The return value counts all 25 candidates, but the record has room for 20 and keeps the
    // first ones that fit. Callers must therefore go by drops.count when they read the items. Each
    // count is the 2 from the table times the ordinary factor 3.
    EXPECT_EQ(stage->getEnemyInfo(0)->getEnemyDropItemList(drops, 3, 5, m_items.get()), 25);
    EXPECT_EQ(drops.count, 20);
    EXPECT_EQ(int{drops.items[19].count}, 6);
    // Repeated because a drop is a matter of chance: a rate of 0 has to fail every time. The count
    // of 0 afterwards also shows that the 20 items of the call before were cleared.
    for (int i = 0; i < 50; ++i)
        EXPECT_EQ(stage->getEnemyInfo(1)->getEnemyDropItemList(drops, 1, 1, m_items.get()), 0);
    EXPECT_EQ(drops.count, 0);
    EXPECT_EQ(stage->getEnemyInfo(2)->getEnemyDropItemList(drops, 3, 5, m_items.get()), 1);
    // Item 9 uses the second factor, so 2 times 5 gives 10 and not 6.
    EXPECT_EQ(int{drops.items[0].count}, 10) << "soul stones have a factor of their own";
    EXPECT_EQ(stage->getEnemyInfo(3)->getEnemyDropItemList(drops, 1, 1, m_items.get()), 0) << "unknown item";
}

TEST_F(MapTablesTest, ARaidBossLosesItsLifePhaseByPhase)
{
    std::string phases;
    // All four phases list the same guild item 7 next to an item 0, yet the guild drop count
    // expected below is 1.
    for (int id = 1; id <= 4; ++id)
        phases += "<Phase id='" + std::to_string(id)
            + "'><Guild><DropItem rate='1000'><ItemCandidate itemId='7'/>"
              "<ItemCandidate itemId='0'/></DropItem></Guild></Phase>";
    const auto raidMap = [&](int id, const std::string& elements) {
        return "<Map id='" + std::to_string(id) + "' bossEnemyId='2'><Stage>" + enemy(2, "7") + "</Stage>" + elements
            + "</Map>";
    };
    packMaps({{"raid.xml", raidMap(1, phases)}, {"flat.xml", raidMap(2, "")}});
    // The second argument is the spot under which the raid map is found again; it is independent
    // of the map id, here 1.
    const CRaidMapInfo* raid = m_maps.addRaidMap("Kelda/data/raid.xml", 3);
    ASSERT_NE(raid, nullptr);
    EXPECT_EQ(m_maps.findRaidMapInfoBySpotID(3), raid);
    EXPECT_EQ(raid->getBossEnemyCharacterID(), 20);
    EXPECT_EQ(raid->getRaidBossLife(), 1000003);
    EXPECT_EQ(raid->getGuildDropItemCount(), 1);
    const struct {
        std::int64_t life;
        int phase, lines;
        std::int64_t lineTop;
    } cases[] = {{1000003, 1, 10, 1000000}, {990000, 1, 10, 1000000}, {750001, 1, 1, 775000}, {750000, 2, 10, 750000},
        {1, 4, 1, 25000}, {0, 99, 99, 0}};
    for (const auto& c : cases) {
        // With 99 as a start value the case of a dead boss can show that CalPhase leaves both
        // outputs untouched at life 0. Callers have to set them beforehand.
        std::uint8_t phase = 99;
        std::uint8_t lines = 99;
        raid->CalPhase(c.life, phase, lines);
        EXPECT_EQ(phase, c.phase) << c.life;
        EXPECT_EQ(lines, c.lines) << c.life;
        EXPECT_EQ(raid->CalCurrentPhaseLineMaxLife(c.life), c.lineTop) << c.life;
    }
    // The argument counts from 0 here, whereas CalPhase reports phases from 1, so 0 asks for the
    // lower end of phase 1.
    EXPECT_EQ(raid->CalPhaseMinLife(0), 750000);
    // Without phases in the file there is nothing to divide by, and the phase number is 0.
    EXPECT_EQ(m_maps.addRaidMap("Kelda/data/flat.xml", 4)->CalPhaseNum(5), 0);
}

TEST_F(MapTablesTest, ClearsBoughtBeyondTheTableCostAsMuchAsTheLast)
{
    // The element named other would make the fourth clear cost 1 if it were read. As it is
    // skipped, the fifth clear costs the 50 of the third.
    pack({{"h.xml",
              "<root><init_hero ssInitCount='1' ssCrystal='10'/><init_hero ssInitCount='2' ssCrystal='20'/>"
              "<init_hero ssInitCount='3' ssCrystal='50'/><other ssInitCount='4' ssCrystal='1'/></root>"},
        {"r.xml", "<root><init_Raid ssInitCount='2' ssCrystal='20'/></root>"},
        {"t.xml", "<root><init_Training ssInitCount='1' Easy='30' Hard='90'/></root>"}});
    ASSERT_TRUE(m_maps.add_initInfo(CMapInfoMgr::INIT_HERO, "Kelda/data/h.xml"));
    ASSERT_TRUE(m_maps.add_initInfo(CMapInfoMgr::INIT_RAID, "Kelda/data/r.xml"));
    ASSERT_TRUE(m_maps.add_specialMapInitInfo(CMapInfoMgr::INIT_TRAINING, "Kelda/data/t.xml"));
    const std::pair<int, int> heroPrices[] = {{0, 0}, {1, 10}, {3, 50}, {5, 50}};
    for (const auto& [n, price] : heroPrices)
        EXPECT_EQ(m_maps.get_initPriceCrystalByCount(CMapInfoMgr::INIT_HERO, n), price) << n;
    EXPECT_EQ(m_maps.get_initPriceCrystalByCount(CMapInfoMgr::INIT_RAID, 3), 0) << "the first price is missing";
    // The row has prices for Easy and Hard only, which are difficulties 0 and 2; the rest cost 0.
    // Asking for the second clear of a table with one row gives that row's price.
    const int byDifficulty[] = {30, 0, 90, 0, 0, 0};
    for (int difficulty = 0; difficulty < 6; ++difficulty)
        EXPECT_EQ(m_maps.get_initSpecialPriceCrystalByCount(difficulty, CMapInfoMgr::INIT_TRAINING, 2),
            byDifficulty[difficulty]);
}

TEST_F(MapTablesTest, EventBonusesListTheirItems)
{
    // Returns null when the table is refused. Only the middle one of the three points gets a
    // parameter attribute, and the table loads without the other two.
    const auto load = [&](const std::string& params) {
        std::string points;
        for (const char* n : {"0", "1", "2"})
            points += std::string(" ucPointType") + n + "='1' siPointValue" + n + "='3'";
        pack({{"b.xml", "<root><item map_id='8' siPointParam1='" + params + "'" + points + "/></root>"}});
        auto bonuses = std::make_unique<CMapClearEventBonusInfoMgr>();
        return bonuses->Init("Kelda/data/b.xml") ? std::move(bonuses) : nullptr;
    };
    const auto bonuses = load("1201:1202:0:1203");
    ASSERT_NE(bonuses, nullptr);
    const ST_MapClearEventBonusInfo* info = bonuses->GetMapClearEventBonusInfo(8);
    EXPECT_EQ(info->count, 3);
    // The list is split at the colons and a 0 is dropped from it. An empty part is an error,
    // though, both after a trailing colon and when the whole text is empty.
    EXPECT_EQ(info->points[1].params, (std::vector<std::int32_t>{1201, 1202, 1203}));
    EXPECT_EQ(load("1201:"), nullptr);
    EXPECT_EQ(load(""), nullptr);
}

TEST_F(MapTablesTest, EpisodesAreFoundByMapAndChapter)
{
    pack({{"e.xml", "<Root><e chapterID='1' mapID='10'/><e chapterID='1' mapID='11' zipFile='b'/></Root>"}});
    ASSERT_TRUE(m_maps.load_episodeInfo("Kelda/data/e.xml"));
    // A missing file name reads as an empty text and not as null, which EXPECT_STREQ tells apart.
    EXPECT_STREQ(m_maps.GetMapEpisodeInfoByMapID(10)->zipFile, "");
    // Both rows belong to chapter 1, and the lookup by chapter gives the later one.
    EXPECT_STREQ(m_maps.GetMapEpisodeInfoByChapterID(1)->zipFile, "b");
    // A missing file counts as a world without episodes: the load succeeds and the episodes read
    // before are gone.
    EXPECT_TRUE(m_maps.load_episodeInfo("Kelda/data/missing.xml"));
    EXPECT_FALSE(m_maps.IsEpisodeMap(10));
}

class ChapterTablesTest : public TableFixture {
protected:
    // 2 January 2017 was a Monday.
    static std::time_t monday(int hour, int minute)
    {
        std::tm time{};
        // Years count from 1900 and months from 0, so 117 and the zeroed month mean January 2017.
        // A negative tm_isdst leaves it to mktime to find out about daylight saving time.
        time.tm_year = 117;
        time.tm_mday = 2;
        time.tm_hour = hour;
        time.tm_min = minute;
        time.tm_isdst = -1;
        return std::mktime(&time);
    }

    CBattleChapterInfoMgr m_chapters;
};

TEST_F(ChapterTablesTest, ButtonsAreFoundByTheirTag)
{
    pack({{"c.xml",
              "<root><review mapId='4' rewardCrystal='30'/><chapter id='1' ssEnterMinLevel='5'>"
              "<mapLink fileName='n' adFileName='a' btnTag='TAG_DLG_3'/><mapLink btnTag='nonsense'/><mapLink/>"
              "</chapter><chapter id='2' ssEnterMinLevel='5'/><chapter id='3' ssEnterMinLevel='0'/></root>"},
        {"none.xml", "<root/>"}});
    ASSERT_TRUE(m_chapters.load("Kelda/data/c.xml"));
    EXPECT_EQ(m_chapters.getReviewRewardCrystal(), 30);
    // TAG_DLG_3 stands for 30000, ten thousand for each dialog number.
    const CMapLinkInfo* link = m_chapters.findMapLinkInfoByBtnId(1, 30000);
    ASSERT_NE(link, nullptr);
    EXPECT_EQ(link->getMapXmlFileName(CMapLinkInfo::LINK_DIFFICULTY2), "a");
    EXPECT_EQ(link->getMapXmlFileName(5), "");
    // A tag that isn't known becomes 0, while a link without any tag gets -1, so the two cases
    // stay distinguishable.
    EXPECT_EQ(m_chapters.getBattleChapterInfoByIndex(0)->getMapLinkInfo(1)->getBtnTag(), 0);
    EXPECT_EQ(m_chapters.getBattleChapterInfoByIndex(0)->getMapLinkInfo(2)->getBtnTag(), -1);
    // Chapters 1 and 2 both open at level 5 and the later one wins. Chapter 3 has level 0, which
    // does not mean open from the start, or the answer would be 3.
    EXPECT_EQ(m_chapters.getOpenChapterID_ByLevel(5), 2);
    EXPECT_EQ(m_chapters.getOpenLevel_ByChapterID(1), 5);
    EXPECT_EQ(m_chapters.getOpenLevel_ByChapterID(3), 0);
    // The second call repeats a map and the third passes 0; neither may lengthen the list.
    m_chapters.addMapID(0, CHAPTER_DIFFICULTY_1, 8);
    m_chapters.addMapID(0, CHAPTER_DIFFICULTY_1, 8);
    m_chapters.addMapID(0, CHAPTER_DIFFICULTY_1, 0);
    EXPECT_EQ(m_chapters.getBattleChapterInfoByIndex(0)->getMapIDList(CHAPTER_DIFFICULTY_1)->size(), 1u);
    EXPECT_FALSE(CBattleChapterInfoMgr().load("Kelda/data/none.xml")) << "a world needs a chapter";
}

TEST_F(ChapterTablesTest, SpecialMapsOpenByWeekdayLevelAndClears)
{
    pack({{"s.xml",
        "<root><category type='1' level='10' maxClear='3' openDay1='1'><map difficulty='1' level='20'/>"
        "<map difficulty='2'/></category><category type='2' level='10' maxClear='3' openDay2='1'/></root>"}});
    ASSERT_TRUE(m_chapters.loadSpecialMapInfo("Kelda/data/s.xml"));
    const std::time_t early = monday(4, 59);
    const std::time_t late = monday(5, 0);
    // A day lasts from five to five, so Monday 4:59 still belongs to Sunday, which is openDay1.
    // The limit is maxClear times the multiplier: with 3 and 2 it is 6, so 5 clears leave room and
    // 6 don't. Runs added must fit as a whole: 4 + 2 = 6 is allowed, 5 + 2 = 7 is not.
    const struct {
        const char* name;
        int category;
        std::time_t now;
        int level, clears, multiplier, added;
        bool anyDay, open;
    } cases[] = {
        {"Sunday's map before five", 0, early, 10, 0, 1, 0, false, true},
        {"Sunday's map from five on", 0, late, 10, 0, 1, 0, false, false},
        {"Monday's map before five", 1, early, 10, 0, 1, 0, false, false},
        {"Monday's map from five on", 1, late, 10, 0, 1, 0, false, true},
        {"level too low", 1, late, 9, 0, 1, 0, false, false},
        {"limit reached", 1, late, 10, 3, 1, 0, false, false},
        {"doubled limit", 1, late, 10, 5, 2, 0, false, true},
        {"doubled limit reached", 1, late, 10, 6, 2, 0, false, false},
        {"two runs fit", 1, late, 10, 4, 2, 2, false, true},
        {"two runs don't fit", 1, late, 10, 5, 2, 2, false, false},
        {"any day", 0, late, 10, 0, 1, 0, true, true},
        {"no clears at all", 0, late, 10, 0, 0, 0, true, false},
        {"category without a record", 3, late, 0, 99, 1, 0, false, true},
        {"unknown category", 5, late, 99, 0, 1, 0, true, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(m_chapters.queryEnterCategory(c.category, c.now, c.level, c.clears, c.multiplier, c.added, c.anyDay),
            c.open)
            << c.name;
    // The map's own level 20 decides here, not the 10 of its category. Difficulties count from 0
    // in the call and from 1 in the table.
    EXPECT_TRUE(m_chapters.queryEnterMap(0, 0, late, 20, 0, true));
    EXPECT_FALSE(m_chapters.queryEnterMap(0, 0, late, 19, 0, true));
    EXPECT_FALSE(m_chapters.queryEnterMap(0, 1, late, 99, 0, true)) << "a difficulty without a level is closed";
    EXPECT_FALSE(m_chapters.queryEnterMap(0, 6, late, 99, 0, true));
}

TEST_F(ChapterTablesTest, ClearRewardsThatMakeNoSenseAreEmpty)
{
    const auto row = [](int difficulty, int stars, int type) {
        return "<c ucChapter='1' ucDifficulty='" + std::to_string(difficulty) + "' ucMaxStar='" + std::to_string(stars)
            + "' ucRewardType='" + std::to_string(type) + "' siRewardValue='5' siRewardParam='0' ssOpenLevel='7'/>";
    };
    pack({{"r.xml", "<root>" + row(0, 30, 3) + row(1, 30, 51) + row(2, 0, 3) + row(3, 30, 3) + "</root>"},
        {"bad.xml", "<root><c ucChapter='1'/></root>"}});
    ASSERT_TRUE(m_chapters.loadChapterClearReward("Kelda/data/r.xml"));
    EXPECT_EQ(m_chapters.GetChapterDifficultyInfo(1, 0)->reward, (ST_Point{POINT_CRYSTAL, 5, 0}));
    // An unknown reward type empties only the reward, and the open level stays. A star count of 0
    // in the next row empties the whole record, open level included.
    EXPECT_EQ(m_chapters.GetChapterDifficultyInfo(1, 1)->reward, ST_Point{});
    EXPECT_EQ(m_chapters.GetChapterDifficultyInfo(1, 1)->ssOpenLevel, 7);
    EXPECT_EQ(m_chapters.GetChapterDifficultyInfo(1, 2)->ssOpenLevel, 0);
    // The row with difficulty 3 is left out without failing the load, whereas a row that lacks its
    // attributes makes the load fail.
    EXPECT_EQ(m_chapters.GetChapterDifficultyInfo(1, 3), nullptr);
    EXPECT_FALSE(m_chapters.loadChapterClearReward("Kelda/data/bad.xml"));
}

TEST(NodeTagsTest, NamesBecomeNumbers)
{
    // Numbered dialogs run from 1 to 30 in steps of 10000. The name has to match exactly: a
    // leading zero, a trailing space, lower case or a missing number all give 0, the same as an
    // unknown name.
    const std::pair<const char*, int> cases[] = {{"TAG_DLG_30", 300000}, {"TAG_DLG_31", 0}, {"TAG_DLG_0", 0},
        {"TAG_DLG_01", 0}, {"TAG_DLG_POPUP", 310000}, {"TAG_BUTTON20", 7021}, {"TAG_BUTTON_CLOSE", 7001},
        {"TAG_MENU_20", 21000000}, {"TAG_MENU_TOP", 1000000}, {"TAG_PARALLAXNODE", 26000001}, {"tag_dlg_1", 0},
        {"TAG_DLG_1 ", 0}, {"TAG_DLG_", 0}, {"", 0}};
    for (const auto& [name, tag] : cases)
        EXPECT_EQ(String2TAG(name), tag) << name;
}

}
