/*
 * Loads complete sets of game tables through one registry and checks when a set is accepted,
 * refused, replaced or dropped. Req_Load takes a version above 0 and either brings in a whole set
 * or leaves a reason in failure. The getters then answer from the newest set, and a caller that
 * holds a set from GetLastInfos can go on using it after ClearAll.
 */
#include "data/InfoMgr.h"

#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"
#include "data/ItemInfoMgr.h"
#include "data/TableFixture.h"
#include "data/VIPInfoMgr.h"

namespace {

constexpr std::int64_t kVersion = 17090600;

class InfoMgrTest : public TableFixture {
protected:
    CInfoMgr registry;
};

TEST_F(InfoMgrTest, TheWorldLoadsWhole)
{
    useWorld();
    ASSERT_TRUE(registry.Req_Load(kVersion)) << registry.failure();
    const CharacterInfoMgr* heroes = registry.GetCharacterInfoMgr(kVersion);
    EXPECT_EQ(registry.GetItemInfoMgr(1), registry.GetItemInfoMgr(kVersion)) << "any version asks for the last load";
    EXPECT_EQ(registry.GetItemInfoMgr(0), nullptr);
    EXPECT_EQ(registry.GetInfos(5), registry.GetLastInfos());

    // Checking the minimum covers each hero in the list: a single one with a power of 0 or less
    // fails the test.
    int weakest = std::numeric_limits<int>::max();
    for (const ST_CharacterInfo& info : heroes->GetCharacterInfoList()) {
        ST_Character hero;
        ASSERT_TRUE(CreateNewCharacter(info.slCharacterUniqueNumber, heroes, hero));
        weakest = std::min(weakest,
            GetCharacterBattlePower(
                hero, heroes, registry.GetItemInfoMgr(1), registry.GetSkillInfoMgr(1), registry.GetWeaponInfoMgr(1)));
    }
    EXPECT_GT(weakest, 0);
}

TEST_F(InfoMgrTest, OneBadTableRefusesTheWholeSet)
{
    const struct {
        const char* file;
        const char* text;
    } cases[] = {
        {"vip_info.xml", ""}, {"player_level.xml", "<root>"},
        {"chapterClearReward.xml", "<root><r ucChapter='1'/></root>"},
        {"specialmap_link_info.xml", "<root><category type='1'/></root>"}, // names no maps
    };
    // No load has succeeded in this registry yet, so a refused set must leave it with nothing to
    // hand out. failure has to name the file at fault.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.file);
        packWorld({{c.file, c.text}});
        EXPECT_FALSE(registry.Req_Load(kVersion));
        EXPECT_EQ(registry.GetLastInfos(), nullptr);
        EXPECT_EQ(registry.GetItemInfoMgr(kVersion), nullptr);
        EXPECT_NE(registry.failure().find(c.file), std::string::npos) << registry.failure();
    }
    packWorld({{"vip_info.xml", "<root><r ucVIPLevel='1'/></root>"}});
    EXPECT_TRUE(registry.Req_Load(kVersion)) << "an unknown document element is an empty table";
}

TEST_F(InfoMgrTest, ASetLivesAsLongAsItsHolders)
{
    useWorld();
    // Points the loader at a missing archive; the useWorld call after the failed load brings the
    // good tables back.
    table::setArchivePath([] { return std::string("no such archive"); });
    EXPECT_FALSE(registry.Req_Load(kVersion));
    useWorld();
    EXPECT_FALSE(registry.Req_Load(0));
    EXPECT_FALSE(registry.Req_Load(-5));
    ASSERT_TRUE(registry.Req_Load(kVersion));
    const auto held = registry.GetLastInfos();
    registry.ClearAll();
    EXPECT_EQ(registry.GetLastInfos(), nullptr);
    EXPECT_EQ(registry.GetItemInfoMgr(kVersion), nullptr);
    EXPECT_GT(held->items->GetItemInfoCount(), 0);

    ASSERT_TRUE(registry.Req_Load(kVersion + 1));
    // held keeps the old set alive, so the new one can't be given the same address and the
    // comparison means something.
    EXPECT_NE(registry.GetLastInfos(), held);
    EXPECT_EQ(registry.GetInfos(kVersion), registry.GetLastInfos()) << "a dropped version gives the newest set";
}

}
