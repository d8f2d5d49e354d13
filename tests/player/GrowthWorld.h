/*
 * Sets up a small game world in which a player's growth can be checked against numbers known in
 * advance. The constructor fixes the clock and the random seed and calls enter(), which packs the
 * XML tables, loads them as data version 1 and starts a player with a known level and purse. Tests
 * then add heroes with own() and items with give(), and read the holdings back with bag(). The
 * item constants and the table rows describe the same things, so they have to be changed together.
 */
#pragma once

#include "Monday.h"
#include "data/InfoMgr.h"
#include "data/TableFixture.h"
#include "lib/CLocalTimer.h"
#include "player/Player.h"

// A player in a world whose hero, item and account tables are small enough to work every number out by hand.
// A test may replace more tables by handing them to enter().
class GrowthWorld : public TableFixture {
protected:
    GrowthWorld()
    {
        // The clock reads the member now at each call, so a test moves time by assigning to it.
        // With both offsets at 0 no difference between server and device is added.
        CLocalTimer::setDeviceClock([this] { return now; });
        CLocalTimer::s_diffTimeSrvVsLocal = CLocalTimer::s_diffTimeZoneSrvVsLocal = 0;
        srand48(1);
        enter();
    }
    ~GrowthWorld() override
    {
        // The clock function holds a pointer to this fixture and must not outlive it. The tables
        // sit in a singleton, so they are cleared to keep them out of the next test.
        CLocalTimer::setDeviceClock(nullptr);
        CInfoMgr::GetInstance()->ClearAll();
    }

    void enter(Files changes = {})
    {
        // insert keeps entries that are already there, so a table handed in by the test wins over
        // the default of the same name.
        changes.insert(tables().begin(), tables().end());
        packWorld(changes);
        ASSERT_TRUE(CInfoMgr::GetInstance()->Req_Load(1)) << CInfoMgr::GetInstance()->failure();
        // A second call to enter() starts the player afresh, so heroes and items are to be granted
        // after it.
        player.init();
        player.SetDataVersion(1);
        player.purse.level = 10;
        player.purse.gameMoney = 1000000;
        player.purse.crystals = 1000;
    }

    void give(std::initializer_list<std::pair<int, int>> stacks)
    {
        // Stops at the first stack that is refused; the stacks before it stay granted.
        for (const auto& [id, count] : stacks)
            ASSERT_TRUE(player.grant(POINT_ITEM, count, id));
    }

    // Grants the hero, then writes star and rank straight into the record, past any cost or
    // condition of the game. The result refers to the player's own record, so a test can set
    // further fields through it.
    ST_Character& own(int id, int star = 3, int rank = 0)
    {
        EXPECT_TRUE(player.grant(POINT_HERO, 1, id));
        ST_Character& hero = *player.GetCharacter(id);
        hero.star = static_cast<std::uint8_t>(star);
        hero.reinforcementRank = static_cast<std::uint8_t>(rank);
        return hero;
    }

    // Items by id; an item left out is not held.
    std::map<int, int> bag() const
    {
        std::map<int, int> held;
        // Relies on one list entry per id: a second entry would replace the count of the first,
        // not add to it.
        for (int i = 0; i < player.items().GetItemListCount(); ++i)
            held[int{player.items().GetItemList()[i].itemId}] = player.items().GetItemList()[i].count;
        return held;
    }

    std::time_t now = monday(12);
    Player player;

    // Gear of the heroes' rank 0
    static constexpr int kSword = 101; // needs level 3; up to 3 stars at 10, 30 and 60
    // From raw material a shield takes 6 ores and 1 strap: 2 plates of 3 ores each. The money is 2
    // x 50 for the plates and 100 for the shield, 200 in all.
    static constexpr int kShield = 102; // made of 2 plates and 1 strap, for 100
    static constexpr int kPlate = 111; // made of 3 ores, for 50
    static constexpr int kOre = 112;
    static constexpr int kStrap = 113;
    static constexpr int kPowder = 120; // 7 as reinforcement material
    static constexpr int kSmallPotion = 131; // 10 experience
    static constexpr int kBigPotion = 132; // 100
    // Linked both ways: its row carries the hero's number 5 in slItemImageUniqueNumber, and the
    // row of hero 5 names 141 in slSoulUniqueNumber.
    static constexpr int kSoulStone = 141; // of the hero
    static constexpr int kUniversalStone = 142;
    // The five ids follow ucRank from 0 to 4, so kPowernite + rank is the piece of that rank.
    static constexpr int kPowernite = 150; // to 154: 10 weapon power each, by rank
    static constexpr int kBox = 160;
    static constexpr int kHero = 5;

private:
    // Built on the first call and shared by all later ones, so it is const and enter() copies from
    // it.
    static const Files& tables()
    {
        // The number of parts stands in the row of the part, as ucNeedCount, not in the row of
        // what is made: 2 at the plate, 3 at the ore. Item 114 names itself as its own part, a
        // recipe that loops. The sword's stars cost 10, 20 and 30 more each time, which sum to the
        // 10, 30 and 60 noted at kSword. Adjacent literals are joined without a gap, so a row that
        // continues needs a space on one side of the break.
        static const Files files{
            {"item.xml",
                "<root>"
                "<i slItemUniqueNumber='101' ucRank='1' ucMaxReinforcementRank='3' slEquipMinLevel='3' "
                "slSellMoney='7'/>"
                "<i slItemUniqueNumber='102' ucRank='1' ucPartCount='2' slItemUniqueNumberPart1='111'"
                " slItemUniqueNumberPart2='113' sl64CompositeUseGameMoney='100'/>"
                "<i slItemUniqueNumber='111' ucNeedCount='2' ucPartCount='1' slItemUniqueNumberPart1='112'"
                " sl64CompositeUseGameMoney='50'/>"
                "<i slItemUniqueNumber='112' ucNeedCount='3'/><i slItemUniqueNumber='113' ucNeedCount='1'/>"
                "<i slItemUniqueNumber='114' ucNeedCount='1' ucPartCount='1' slItemUniqueNumberPart1='114'/>"
                "<i slItemUniqueNumber='120' ucType='8' ssReinforcementGage='7'/>"
                "<i slItemUniqueNumber='131' ucType='6' slExp='10'/><i slItemUniqueNumber='132' ucType='6' "
                "slExp='100'/>"
                "<i slItemUniqueNumber='141' ucType='9' slItemImageUniqueNumber='5'/>"
                "<i slItemUniqueNumber='142' ucType='14'/>"
                "<i slItemUniqueNumber='150' ucType='13' ucRank='0' ssReinforcementGage='10'/>"
                "<i slItemUniqueNumber='151' ucType='13' ucRank='1' ssReinforcementGage='10'/>"
                "<i slItemUniqueNumber='152' ucType='13' ucRank='2' ssReinforcementGage='10'/>"
                "<i slItemUniqueNumber='153' ucType='13' ucRank='3' ssReinforcementGage='10'/>"
                "<i slItemUniqueNumber='154' ucType='13' ucRank='4' ssReinforcementGage='10'/>"
                "<i slItemUniqueNumber='160' ucType='15'/></root>"},
            {"item_reinforcement.xml",
                "<root><r ucRank='1' ssNeedExp1='10' ssNeedExp2='20' ssNeedExp3='30' ssPerGameMoney='2'"
                " ucPerCrystal='1'/></root>"},
            {"item_randomboxdata.xml", "<root/>"},
            {"character.xml",
                "<root><h slCharacterUniqueNumber='5' slSoulUniqueNumber='141' ucStartStarRank='3' ucpremium='1'"
                " ucExtraSkillCount='3' exSkill1='50' exSkill2='51' exSkill3='52' exSkill4='53'/>"
                "<h slCharacterUniqueNumber='6' ucStartStarRank='1'/></root>"},
            {"character_equip.xml", equipment()},
            {"character_level.xml", levels("")},
            {"player_level.xml", levels(" ssCharacterLevelMax='8' ssStaminaMax='60'")},
            {"character_evolution.xml", evolutions()},
            {"character_upgradereward.xml",
                "<Root><r ssEqiupItemExpSumMin='1' ssEqiupItemExpSumMax='0' ucUpgradeReward_PointType='1'"
                " ssUpgradeReward_PointValue='4' siUpgradeReward_PointParam='120'/></Root>"},
            {"skill_levelinfo.xml",
                "<root><s ucSkillIndex='1' ucSkillOpenReinforcementRank='1' ucSkillOpenEvolutionRank='4'/>"
                "<s ucSkillIndex='2' ucSkillOpenReinforcementRank='2' ucSkillOpenEvolutionRank='1'/></root>"},
            {"skill_levelup_priceinfo.xml",
                "<root><p ssSkillLevel='1' siLevelUpPrice1='10'/><p ssSkillLevel='2' siLevelUpPrice1='20'/></root>"},
            {"weapon_upgrade_info.xml", weaponUpgrades()},
            {"vip_info.xml",
                "<VIPINFO>"
                "<v ucVIPLevel='0' cstrEngScriptName='a' slChargeCrystalCount='0'/>"
                "<v ucVIPLevel='1' cstrEngScriptName='b' slChargeCrystalCount='100' usDailyPassTicketCount='5'"
                " ucIncreaseMaxSkillPoint='5' fCrystalBonusPercent='0.1' fStaminaChargeBonusPercent='0.1'"
                " fGameMoneyChargeBonusPercent='0.1'/>"
                "<v ucVIPLevel='2' cstrEngScriptName='c' slChargeCrystalCount='300' usDailyPassTicketCount='10'"
                " usDailySpecialPassTicketCount='2' ucIncreaseMaxSkillPoint='5'/></VIPINFO>"},
        };
        return files;
    }

    // Gives heroes 5 and 6 the same gear at each rank from 0 to 11, 24 rows in all: the sword in
    // slots 1 to 5 and the shield in slot 6. One full set is therefore five swords and one shield.
    static std::string equipment()
    {
        std::string rows;
        for (const char* hero : {"5", "6"})
            for (int rank = 0; rank < 12; ++rank) {
                rows += "<e slCharacterUniqueNumber='" + std::string(hero) + "' ucReinforcementRank='"
                    + std::to_string(rank) + "'";
                for (int slot = 1; slot <= 6; ++slot)
                    rows += " slItemUniqueNumber" + std::to_string(slot) + "='" + (slot < 6 ? "101'" : "102'");
                rows += "/>";
            }
        return "<root>" + rows + "</root>";
    }

    // Ten levels of 100 experience; the last one is full at once.
    static std::string levels(const std::string& more)
    {
        std::string rows;
        for (int level = 1; level <= 10; ++level)
            rows += "<l ssLevel='" + std::to_string(level) + "' slAccrueExp='" + std::to_string(100 * (level - 1))
                + "' slNeedExp='" + (level < 10 ? "100'" : "0'") + more + "/>";
        return "<root>" + rows + "</root>";
    }

    // Star n takes 10 n stones and 100 n money, or three steps of 5, 6 and 7 stones.
    static std::string evolutions()
    {
        std::string rows;
        for (int star = 1; star <= 7; ++star) {
            const std::string n = std::to_string(star);
            // The level cap is twice the star, so 6 at star 3. Only star 1 has the low
            // reinforcement cap of 2; from star 2 on it is 11.
            rows += "<r ucStartRank='" + n + "' ssMaxCharacterLevel='" + std::to_string(2 * star)
                + "' ucMaxCharacterReinforcement='" + (star > 1 ? "11" : "2")
                + "' ucMaxCharacterWeaponLevel='12' ssNeedSoulCount='" + n + "0' slEvolutionUseGameMoney='" + n
                + "00' slSummonsUseGameMoney='" + n
                + "1' ssCharacterConvertSoulstoneCount='7' ssGachaCharacterConvertSoulstoneCount='9'"
                  " ssSubNeedSoulCount1='5' ssSubNeedSoulCount2='6' ssSubNeedSoulCount3='7'/>";
        }
        return "<root>" + rows + "</root>";
    }

    // Four levels with equal demands: 500 money and 100 points, which is ten pieces at the 10
    // points that each powernite row carries.
    static std::string weaponUpgrades()
    {
        std::string rows;
        for (int level = 1; level <= 4; ++level)
            rows += "<w ucWeaponLevel='" + std::to_string(level)
                + "' siPowerMin='3' siPowerMax='5' ssOptionAddNeedCrystal='20' siUpgradeNeedGameMoney='500'"
                  " siUpgradeNeedPowernitePoint='100'/>";
        return "<root>" + rows + "</root>";
    }
};
