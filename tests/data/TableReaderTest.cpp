/*
 * Pins down how table text becomes values and how weighted entries are drawn. The reader tests
 * pack small XML files and collect what the record callback sees: typed fields, refused documents
 * and lists of numbers. The remaining tests need no archive and call the helpers directly, with
 * fixed rolls in place of random ones, so each edge between two entries can be checked exactly.
 */
#include "data/TableFixture.h"

namespace {

class TableReaderTest : public TableFixture { };

// The fields start at 7 or "old" rather than 0, so an attribute that is absent can be told from
// one read as 0.
struct Thing {
    std::uint8_t ucRank = 7;
    std::int16_t ssCount = 7;
    std::int32_t slExp = 7;
    std::int64_t total = 7;
    float rlPower = 7;
    bool hide = false;
    char cstrName[5] = "old";
    std::int32_t slPart[3] = {7, 7, 7};
};

TEST_F(TableReaderTest, ValuesTakeTheWidthOfTheirField)
{
    // Each value strains its field: 300 keeps its low 8 bits, 300 - 256 = 44; 70000 wraps to 4464;
    // the blanks and the hex form still give -16; the x after 1.5 is ignored. The name is 5 bytes
    // long, but cstrName holds 4 and a zero, and a plain cut would split the last character.
    pack({{"a.xml",
        "<root><!-- no record --><r ucRank='300' ssCount='70000' slExp=' -0x10 ' total='5000000000' rlPower='1.5x'"
        " hide='yes' cstrName='abc\xC3\xA9' slPart1='4' slPart3='junk'/><r/></root>"}});
    std::vector<Thing> things;
    ASSERT_TRUE(table::forEachRecord("Kelda/data/a.xml", "root", [&](const table::Record& r) {
        // The reference is good only within this call, as the next emplace_back may move the
        // vector's elements.
        Thing& thing = things.emplace_back();
        // The numbers in the attribute names start at 1: slPart1 goes to slPart[0], slPart3 to
        // slPart[2].
        r.readFamily(FIELD(thing, slPart)); // not in the order of the file
        r.read(FIELD(thing, ucRank));
        r.read(FIELD(thing, ssCount));
        r.read(FIELD(thing, slExp));
        r.read(FIELD(thing, total));
        r.read(FIELD(thing, rlPower));
        r.read(FIELD(thing, hide));
        r.read(FIELD(thing, cstrName));
    }));
    ASSERT_EQ(things.size(), 2u);
    EXPECT_EQ(things[0].ucRank, 44);
    EXPECT_EQ(things[0].ssCount, 70000 - 65536);
    EXPECT_EQ(things[0].slExp, -16);
    EXPECT_EQ(things[0].total, 5000000000);
    EXPECT_EQ(things[0].rlPower, 1.5f);
    EXPECT_TRUE(things[0].hide);
    EXPECT_STREQ(things[0].cstrName, "abc") << "no half character at the cut";
    EXPECT_EQ(things[0].slPart[0], 4);
    EXPECT_EQ(things[0].slPart[1], 7) << "an absent attribute leaves its field";
    EXPECT_EQ(things[0].slPart[2], 0);
    EXPECT_EQ(things[1].ucRank, 7);
    EXPECT_STREQ(things[1].cstrName, "old");
}

TEST_F(TableReaderTest, OnlyAReadableDocumentCounts)
{
    pack({{"good.xml", "<root><r/><other/></root>"}, {"empty.xml", ""}, {"torn.xml", "<root><r></root>"}});
    int records = 0;
    const auto count = [&records](const table::Record&) { ++records; };
    // Element names are case-sensitive, so Root isn't found, and that counts as success without
    // records.
    EXPECT_TRUE(table::forEachRecord("Kelda/data/good.xml", "Root", count)) << "an unknown element is an empty table";
    EXPECT_EQ(records, 0);
    // With an element name given, only r is counted and other is passed over.
    EXPECT_TRUE(table::forEachRecord("Kelda/data/good.xml", "root", "r", count));
    EXPECT_EQ(records, 1);
    // The last name exists in the archive only under its folder, so without it the file isn't
    // found. None of these four may call back, or the count of 2 below would be off.
    for (const char* name : {"Kelda/data/empty.xml", "Kelda/data/torn.xml", "Kelda/data/missing.xml", "good.xml"})
        EXPECT_FALSE(table::forEachRecord(name, "root", count)) << name;
    // A callback returning false stops at the first record and makes the whole call fail; one
    // returning nothing accepts each record.
    EXPECT_FALSE(table::forEachRecord("Kelda/data/good.xml", "root", [&records](const table::Record&) {
        ++records;
        return false;
    }));
    EXPECT_EQ(records, 2) << "a refused record ends the reading";
}

TEST_F(TableReaderTest, ParameterLists)
{
    // Zero and negative parts are dropped without harm, whereas an empty part makes the call fail
    // but keeps what was read before it. The list ends at 16 values; the seventeenth is ignored
    // and the call still succeeds.
    const struct {
        const char* text;
        bool good;
        std::vector<std::int32_t> list;
    } cases[] = {
        {"1201:1202:0:-4:1203", true, {1201, 1202, 1203}},
        {"7", true, {7}},
        {"", false, {}},
        {"1201:", false, {1201}},
        {"1:2:3:4:5:6:7:8:9:10:11:12:13:14:15:16:17", true, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        pugi::xml_document document;
        document.append_child("r").append_attribute("list") = c.text;
        // The old 99 must be gone in every case, also when the call fails.
        std::vector<std::int32_t> list{99};
        EXPECT_EQ(table::Record(document.first_child()).readList("list", list), c.good);
        EXPECT_EQ(list, c.list);
    }
}

// total has a default so that entries can be written with their chance alone; runningSums fills it
// later.
struct Entry {
    std::int16_t chance;
    std::int16_t total = 0;
};

// The entry with chance 0 in the middle has no width, so no roll at an edge may land on it.
TEST(WeightedPicks, EachRollHasItsOwnEdges)
{
    std::vector<Entry> entries{{100}, {0}, {900}};
    // Turns the hit into its index, with -1 for no hit. It captures entries by reference, so it
    // still holds after the new assignment below.
    const auto index = [&entries](const Entry* hit) { return hit ? hit - entries.data() : -1; };
    const auto shop = [&](long roll) { return index(table::pickShopEntry(entries, &Entry::chance, roll)); };
    // Here an entry includes its upper edge: roll 100 still belongs to the first, and 101 starts
    // the next.
    EXPECT_EQ(shop(100), 0);
    EXPECT_EQ(shop(101), 2);
    EXPECT_EQ(shop(999), 2);
    const auto forest = [&](long roll) { return index(table::pickForestEntry(entries, &Entry::chance, roll)); };
    // Here the upper edge is excluded: 99 is the first entry's last roll and 100 is already past
    // it.
    EXPECT_EQ(forest(99), 0);
    EXPECT_EQ(forest(100), 2);
    EXPECT_EQ(forest(1999), 2);

    entries = {{2500}, {0}, {7000}};
    const auto tower = [&](long roll) { return index(table::pickTowerEntry(entries, &Entry::chance, roll)); };
    EXPECT_EQ(tower(2499), 0);
    EXPECT_EQ(tower(2500), 2);
    // The chances add up to 2500 + 7000 = 9500, so rolls from 9500 on hit nothing.
    EXPECT_EQ(tower(9500), -1) << "chances that miss 10000 may draw nothing";

    // Must run before the box rolls, which read total instead of chance. The totals become 2500,
    // 2500 and 9500.
    EXPECT_EQ(table::runningSums(entries, &Entry::chance, &Entry::total), 9500);
    const auto box = [&](long roll) { return index(table::pickByRunningSum(entries, &Entry::total, roll)); };
    EXPECT_EQ(box(2499), 0);
    EXPECT_EQ(box(2500), 2);
    EXPECT_EQ(box(9500), -1);
}

TEST(WeightedPicks, ChancesAreBroughtToAThousand)
{
    const auto rescaled = [](std::vector<Entry> entries) {
        table::rescaleTo1000(entries, &Entry::chance);
        std::vector<int> chances;
        for (const Entry& entry : entries)
            chances.push_back(entry.chance);
        return chances;
    };
    // 1000 / 3 is cut to 333, and the last entry makes up the sum.
    EXPECT_EQ(rescaled({{1}, {1}, {1}}), (std::vector<int>{333, 333, 334}));
    EXPECT_EQ(rescaled({{400}, {600}}), (std::vector<int>{400, 600}));
    EXPECT_EQ(rescaled({{0}, {0}}), (std::vector<int>{0, 0}));
}

TEST(PointRule, KeepsAPointWholeOrNotAtAll)
{
    // The first argument may go up to 50 and neither coordinate may be 0; breaking either rule
    // empties the whole point.
    EXPECT_EQ(table::makePoint(50, -3, 4), (ST_Point{50, -3, 4}));
    EXPECT_EQ(table::makePoint(51, 3, 4), ST_Point{});
    EXPECT_EQ(table::makePoint(1, 0, 4), ST_Point{});
}

}
