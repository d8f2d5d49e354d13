/*
 * Packs and loads one linked set of tables around hero 5, for tests of heroes, items, skills and
 * weapons. The record texts sit in a map from file name to XML; load wraps each in a root element,
 * packs them together and fills the four managers, with the hero manager built on the shared item
 * manager. A change to the texts takes effect only at the next load.
 */
#pragma once

#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "data/TableFixture.h"
#include "data/WeaponInfoMgr.h"

// The tables behind one hero, small enough to work every number out by hand.
// A test changes the records it is about and loads.
class HeroTables : public TableFixture {
protected:
    // Returns false at the first table that refuses, and this call then doesn't read the tables
    // after it in the chain. Items and heroes are new objects each time, so a record pointer taken
    // before must not be used afterwards. Skills and weapons are loaded again in place.
    bool load()
    {
        Files files;
        for (const auto& [name, records] : texts)
            files[name + ".xml"] = "<root>" + records + "</root>";
        pack(files);
        // items points to a const manager, so loading goes through this second, non-const pointer
        // to the same object. The hero manager gets its pointer before the item table is read, so
        // the item load has to come first in the chain below.
        const auto table = std::make_shared<ItemInfoMgr>();
        items = table;
        heroes = std::make_shared<CharacterInfoMgr>(items);
        const auto file = [](const char* name) { return std::string("Kelda/data/") + name + ".xml"; };
        return table->load(file("item").c_str(), file("step").c_str(), file("box").c_str())
            && heroes->load(file("hero").c_str(), file("equip").c_str())
            && heroes->load_character_level(file("level").c_str())
            && heroes->load_character_reinforcement_rank_battle_power(file("power").c_str())
            && heroes->load_character_evolutioninfo(file("evolution").c_str())
            && heroes->load_character_substarrankinfo(file("substar").c_str())
            && skills.load(file("skill").c_str(), file("slot").c_str(), file("price").c_str())
            && weapons.load(file("weapon").c_str(), file("upgrade").c_str(), file("option").c_str());
    }

    // subNeeds goes into the record as raw attributes, so the caller decides which sub star costs
    // are present.
    static std::string evolution(int star, const std::string& subNeeds)
    {
        return "<r ucStartRank='" + std::to_string(star)
            + "' ssMaxCharacterLevel='20' ucMaxCharacterReinforcement='11' ucMaxCharacterWeaponLevel='12'"
              " ssNeedSoulCount='30' slEvolutionUseGameMoney='1' slSummonsUseGameMoney='2'"
              " ssCharacterConvertSoulstoneCount='7' ssGachaCharacterConvertSoulstoneCount='9' "
            + subNeeds + "/>";
    }

    // Keys are file names without the ending and must match those load asks for. The records refer
    // to each other by number: hero 5 wears item 2 at grade 0 and item 3 at grade 1, has skill 900
    // once and 901 twice, and owns both weapon levels. An empty text still becomes a file with an
    // empty root.
    std::map<std::string, std::string> texts{
        {"item",
            "<i slItemUniqueNumber='1' ucRank='1' ucMaxReinforcementRank='3' slPower='10' slPower2='2'"
            " slLifeForce='100' rlItemBattlePower='99'/>"
            "<i slItemUniqueNumber='2' slPower='7' rlItemBattlePower='4'/>"
            "<i slItemUniqueNumber='3' slLifeForce='30' rlItemBattlePower='6'/>"},
        {"step", "<s ucRank='1' ssNeedExp1='10' ssNeedExp2='20' ssNeedExp3='30'/>"},
        {"box", ""},
        {"hero",
            "<h slCharacterUniqueNumber='5' slSoulUniqueNumber='50' ucStartStarRank='3' slPower='100' slAgility='50'"
            " slIntelligence='40' slLifeForce='500' slPhysicalAttack='30' rlPlusP3='3' rlPlusP4='5' rlPlusP7='8'"
            " rlPlusA3='2' rlPlusA4='2' ucExtraSkillCount='3' exSkill1='900' exSkill2='901' exSkill3='901'/>"},
        {"equip",
            "<e slCharacterUniqueNumber='5' ucReinforcementRank='0' slItemUniqueNumber1='2'/>"
            "<e slCharacterUniqueNumber='5' ucReinforcementRank='1' slItemUniqueNumber6='3'/>"},
        {"level", "<l ssLevel='1' slNeedExp='100'/><l ssLevel='2' slAccrueExp='100' slNeedExp='200'/>"},
        {"power", "<p ucGrade='1' rlGradeTeamPower='20'/>"},
        {"evolution", evolution(3, "ssSubNeedSoulCount1='1' ssSubNeedSoulCount4='1'") + evolution(7, "")},
        {"substar",
            "<s ucStarRank='3' ucSubStarRank='2' siPower='6' siPhysicalAttack='5' ucRemedialValueProbability='4'"
            " rlLifeforcePlusPercent='10' siAgility='-1'/>"},
        {"skill",
            "<s slSkillUniqueNumber='900' ucSkillGrade='3' siSkillBattlePower='50' strValueType1='rlPower'"
            " rlDefaultValue1='100' strValueType2='rlPower' rlDefaultValue2='1' rlPlusValue2='0.5'"
            " ucPassiveSkill2='1'/>"
            "<s slSkillUniqueNumber='901' ucSkillGrade='1' siSkillBattlePower='10' strValueType1='rlPower'"
            " rlDefaultValue1='1000' ucPassiveSkill1='1'/>"},
        {"slot", ""},
        {"price", ""},
        {"weapon",
            "<w ucWeaponLevel='1' siOnwerCharacterUniqueNumber='5' siPower='1'/>"
            "<w ucWeaponLevel='2' siOnwerCharacterUniqueNumber='5' siPower='20' siWeaponBattlePower='40'/>"},
        {"upgrade", "<u ucWeaponLevel='1'/><u ucWeaponLevel='2'/>"},
        {"option", "<o ucStatType='0' rlStatBattlePower='0.5'/>"},
    };

    std::shared_ptr<const ItemInfoMgr> items;
    std::shared_ptr<CharacterInfoMgr> heroes;
    SkillInfoMgr skills;
    WeaponInfoMgr weapons;
};
