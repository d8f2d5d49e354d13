/*
 * Fills a fresh save for one of two kinds of player. The veteran is a newcomer first, with the
 * same gift and notice, and is then raised on top of that. The level has to be set before the
 * clocks are filled and before friends are looked up, since both depend on it.
 */
#include "Beginnings.h"

#include "Mail.h"
#include "Strangers.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/PlayerInfoMgr.h"

namespace server {
namespace {

constexpr int kAlen = 9; // the hero of the tutorial
constexpr int kFreeSummons = 5;

enum TutorialGroup : std::uint8_t { FirstGroup = 1, Town = 19, LastGroup = 37 };

constexpr int kVeteranLevel = 60;
constexpr int kVeteranChapters = 6;
constexpr int kVeteranHeroes = 24;
constexpr int kVeteranVipPoints = 5000;

constexpr struct {
    int type;
    int amount;
} kVeteranPoints[] = {
    {POINT_TOWER_MEDAL, 5000},
    {POINT_PVP_MEDAL, 5000},
    {POINT_PVP3, 5000},
    {POINT_GUILD_MEDAL, 5000},
    {POINT_COLLECTION_MEDAL, 500},
    {POINT_SUMMON_STONE, 300},
    {POINT_GUILD_WAR, 3000},
};

// Reads the level from the purse, so it has to run again whenever the level changes.
void fillClocks(Player& player)
{
    PlayerPurse& purse = player.purse;
    const auto* level = player.GetPlayerInfoMgr()->GetPlayerLevelInfo(static_cast<std::int16_t>(purse.level));
    // A level without an entry in the table leaves the stamina at 0.
    purse.stamina.stored = level ? level->ssStaminaMax : 0;
    purse.skillPoint.stored = player.GetMaxSkillPoint();
    purse.forestStamina.stored = 30;
    purse.pvp1Stamina.stored = purse.pvp2Stamina.stored = purse.pvp3Stamina = 5;
}

// Records a clear for the normal and the hero map of each place in the first chapters. The count
// is capped by the chapters that exist, and places whose map file isn't found are passed over.
void passStory(Player& player, int chapters)
{
    const CBattleChapterInfoMgr& story = *player.GetBattleChapterInfoMgr();
    for (int i = 0; i < std::min(chapters, story.getCountChapter()); ++i)
        for (const CMapLinkInfo& place : story.getBattleChapterInfoByIndex(i)->getMapLinkInfos())
            for (const int kind : {CMapLinkInfo::LINK_NORMAL, CMapLinkInfo::LINK_HERO})
                if (const CMapInfo* map = player.GetMapInfoMgr()->findMapInfoByFileName(place.getMapXmlFileName(kind)))
                    player.mapProgress().pushMapClearInfo({map->getId(), 3, 0, 0});
}

// Makes a graded team: every second hero is one step further behind. The first gets level 60 and
// skills of 20; the tenth has trained = 9, so behind = 4, level 52, skills of 16 and 6 - 4 / 3 = 5
// for the next value. The last, with behind = 11, ends at level 38.
void trainHeroes(Player& player)
{
    int trained = 0;
    for (const ST_CharacterInfo& hero : player.GetCharacterInfoMgr()->GetCharacterInfoList()) {
        if (hero.slSoulUniqueNumber <= 0 || trained == kVeteranHeroes)
            continue; // monsters have no soul stones
        // The first eight get at least 5 stars, the others at least 3; a hero who starts higher
        // keeps that rank.
        const int star = std::max<int>(hero.ucStartStarRank, trained < 8 ? 5 : 3);
        const int behind = trained / 2;
        std::array<std::int16_t, kSkillSlots> skills;
        skills.fill(static_cast<std::int16_t>(20 - behind));
        bool isEquipChanged = false;
        // A hero who is turned down doesn't count, so the next one takes the same step.
        if (!player.DataSet_Character(hero.slCharacterUniqueNumber, kVeteranLevel - 2 * behind, star,
                std::max(6 - behind / 3, 0), skills, true, 0, isEquipChanged))
            continue;
        player.grant(POINT_HERO_EXP, 1, hero.slCharacterUniqueNumber); // so far the level below is just full
        ++trained;
    }
}

// Some friends, one of whom has a thank-you ready, and some who would like to be.
void meetPeople(Save& save)
{
    // Friends take the numbers 1 to 4 above this base and applicants 21 to 24, so nobody is both.
    const std::int64_t neighbour = Strangers::nearLevel(save.player.purse.level);
    for (int i = 1; i <= 4; ++i) {
        save.friends[neighbour + i] = {};
        save.applicants.push_back(neighbour + 20 + i);
    }
    // Comes after the loop, which puts a blank entry in this place.
    save.friends[neighbour + 1].reward = Friend::REWARD_WAITS;
}

}

void equipNewcomer(Save& save)
{
    Player& player = save.player;
    player.purse.level = 1;
    player.purse.gameMoney = 5000;
    player.purse.crystals = 300;
    player.grant(POINT_HERO, 1, kAlen);
    player.profile.profileImage = kAlen;
    player.gacha.freeCount = kFreeSummons;
    player.HistoricalArchive_SetInitLevel();
    fillClocks(player);
    sendGift(
        save, GIFT_WITH_TEXT, 0, {{POINT_CRYSTAL, 300, 0}, {POINT_ITEM, 20, 1203}}, "A small start. Spend it well!");
    sendNotice(save, "The gates are open", "Welcome to Kelda. The harvest fair has begun: look around in the town.");
}

void equipVeteran(Save& save)
{
    equipNewcomer(save);
    Player& player = save.player;
    player.DataSet_Player(kVeteranLevel, 0, 20000000, 50000);
    player.purse.chargedCrystals = kVeteranVipPoints;
    // The first filling was measured at level 1.
    fillClocks(player);
    trainHeroes(player);
    passStory(player, kVeteranChapters);
    for (const auto& [type, amount] : kVeteranPoints)
        player.grant(type, amount);
    for (const ST_ItemInfo& item : player.GetItemInfoMgr()->GetItemInfoList())
        player.grant(POINT_ITEM, 40, item.slItemUniqueNumber);
    meetPeople(save);
    // Finishes groups 1 to 37 except 19, 36 in all; the town is the step that the player stands at
    // instead.
    for (std::uint8_t group = FirstGroup; group <= LastGroup; ++group)
        if (group != Town)
            save.finishedTutorials.push_back(group);
    player.gacha.tutorialStep = Town;
    player.gacha.isTutorialDone1 = player.gacha.isTutorialDone3 = true;
}

}
