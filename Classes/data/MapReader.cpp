/*
 * Builds normal and raid maps from the "Map" elements of a map file. Small readers return one
 * finished value each and are nested like the file: a map reads its stages, a stage its enemies,
 * an enemy its drop groups, a group its candidates. Both kinds of map share readCommon; normal
 * maps add entry costs, experience and tickets, raid maps add the boss and the phases. The raid
 * steps build on each other and must keep their order.
 */
#include "data/MapReader.h"

#include "data/PropertyReader.h"

using table::readInto;
using table::Record;

namespace {

// Serves both the candidates of a drop group and the ticket items of a normal map.
CItemCandidate readItemCandidate(const Record& r)
{
    CItemCandidate candidate;
    readInto(r, "id", candidate, &CItemCandidate::setId);
    readInto(r, "itemId", candidate, &CItemCandidate::setItemId);
    readInto(r, "count", candidate, &CItemCandidate::setCount);
    return candidate;
}

// The rate belongs to the group as a whole; the candidates carry their own item id and count.
CDropItem readDropItem(const Record& r)
{
    CDropItem group;
    readInto(r, "rate", group, &CDropItem::setRate);
    table::forEachChild(
        r, "ItemCandidate", [&](const Record& item) { group.pushItemCandidate(readItemCandidate(item)); });
    return group;
}

CAdditionalEffect readAdditionalEffect(const Record& r)
{
    CAdditionalEffect effect;
    // Positions count from 0 in the effect but from 1 in the file, so number 1 fills position 0
    // and number 3 fills position 2.
    for (int position = 0; position < 3; ++position) {
        std::int8_t value = 0;
        // A position is set only when its attribute was read. The same variable serves type and
        // effect, so without these checks a type could be stored as the effect.
        if (r.read(Record::numbered("type", position + 1).c_str(), value))
            effect.setType(value, position);
        if (r.read(Record::numbered("effect", position + 1).c_str(), value))
            effect.setEffect(value, position);
    }
    return effect;
}

// The quoted names are the keys looked up in the file, so spellings such as "phygicAttack" must
// stay as they are even where a setter is spelled differently.
CEnemyInfo readEnemy(const Record& r)
{
    CEnemyInfo enemy;
    readInto(r, "id", enemy, &CEnemyInfo::setId);
    readInto(r, "charId", enemy, &CEnemyInfo::setCharId);
    readInto(r, "name", enemy, &CEnemyInfo::setName);
    readInto(r, "grade", enemy, &CEnemyInfo::setGrade);
    readInto(r, "level", enemy, &CEnemyInfo::setLevel);
    readInto(r, "star", enemy, &CEnemyInfo::setStar);
    readInto(r, "power", enemy, &CEnemyInfo::setPower);
    readInto(r, "agility", enemy, &CEnemyInfo::setAgility);
    readInto(r, "intelligence", enemy, &CEnemyInfo::setInteligence);
    readInto(r, "life", enemy, &CEnemyInfo::setLife);
    readInto(r, "phygicAttack", enemy, &CEnemyInfo::setPhygicAttack);
    readInto(r, "magicAttack", enemy, &CEnemyInfo::setMagicAttack);
    readInto(r, "phygicDefence", enemy, &CEnemyInfo::setPhygicDefence);
    readInto(r, "magicDefence", enemy, &CEnemyInfo::setMagicDefence);
    readInto(r, "phygicCritical", enemy, &CEnemyInfo::setPhygicCritical);
    readInto(r, "skill", enemy, &CEnemyInfo::setSkill);
    readInto(r, "gameMoney", enemy, &CEnemyInfo::setGameMoney);
    table::forEachChild(
        r, "AdditionalEffect", [&](const Record& effect) { enemy.setAddEffect(readAdditionalEffect(effect)); });
    table::forEachChild(r, "DropItem", [&](const Record& group) { enemy.pushDropItem(readDropItem(group)); });
    return enemy;
}

// Enemies are read completely, drops included, before they are pushed into the stage.
CStageInfo readStage(const Record& r)
{
    CStageInfo stage;
    readInto(r, "id", stage, &CStageInfo::setId);
    readInto(r, "name", stage, &CStageInfo::setName);
    readInto(r, "enemyMinNum", stage, &CStageInfo::setEnemyMinNum);
    readInto(r, "enemyMaxNum", stage, &CStageInfo::setEnemyMaxNum);
    table::forEachChild(r, "Enemy", [&](const Record& enemy) { stage.pushEnemyInfo(readEnemy(enemy)); });
    return stage;
}

// What both kinds of maps carry.
template <class Map>
void readCommon(const Record& r, Map& map)
{
    // The setters are named through the template parameter, so CMapInfo and CRaidMapInfo must both
    // offer each one used here.
    readInto(r, "id", map, &Map::setId);
    table::readFlag(r, "isSmallMap", map, &Map::setIsSmallMap);
    readInto(r, "bg", map, &Map::setBGName);
    readInto(r, "name", map, &Map::setName);
    readInto(r, "cstrEngName", map, &Map::setEngName);
    readInto(r, "cstrEngScriptName", map, &Map::setEngScriptName);
    readInto(r, "usableCountPerDay", map, &Map::setUsableCountPerDay);
    // Matched against enemy ids later, by findRaidBoss for raid maps and by the drop index for
    // normal maps.
    readInto(r, "bossEnemyId", map, &Map::setBossEnemyId);
    table::forEachChild(r, "Stage", [&](const Record& stage) { map.pushStageInfo(readStage(stage)); });
}

// The last enemy is the boss whose life the raid wears down.
void findRaidBoss(CRaidMapInfo& map)
{
    for (const CStageInfo& stage : map.getStageInfos())
        for (const CEnemyInfo& enemy : stage.getEnemyInfos()) {
            // Overwritten for each enemy, so lives of 500, 800 and 1200 in file order leave 1200,
            // whichever enemy carries the boss id. The character id, in contrast, comes from an
            // enemy whose id matches.
            map.setRaidBossLife(enemy.getLife());
            if (enemy.getId() == map.getBossEnemyId())
                map.setBossEnemyCharacterID(enemy.getCharId());
        }
}

// Fills one phase with two separate sets of drops, those under "User" and those under "Guild", and
// hands it to the map once it is complete.
void readPhase(const Record& r, CRaidMapInfo& map)
{
    CPhaseInfo phase;
    readInto(r, "id", phase, &CPhaseInfo::setId);
    readInto(r, "maxDamage", phase, &CPhaseInfo::setMaxDamage);
    table::forEachChild(r, "User", [&](const Record& user) {
        table::forEachChild(user, "DropItem", [&](const Record& group) { phase.pushDropItem(readDropItem(group)); });
    });
    table::forEachChild(r, "Guild", [&](const Record& guild) {
        table::forEachChild(guild, "DropItem", [&](const Record& group) {
            CDropItem drops = readDropItem(group);
            // The item ids of guild drops are also noted on the map itself. This must happen
            // before the group is moved into the phase, which may leave it without candidates.
            for (const CItemCandidate& candidate : drops.getItemCandidates())
                map.AddGuildDropItemUniqueNumber(candidate.getItemId());
            phase.pushGuildDropItem(std::move(drops));
        });
    });
    map.pushPhaseInfo(std::move(phase));
}

}

bool readMap(const Record& r, CMapInfo& map)
{
    // A map without a type counts as a story map.
    std::int32_t type = CMapInfo::TYPE_STORY;
    r.read("type", type);
    // Checked before anything is written, so a refused map is left as it came in. The test is a
    // range, so it relies on TYPE_STORY being the lowest kind and TYPE_STORY_DIFFICULTY2 the
    // highest accepted one.
    if (type < CMapInfo::TYPE_STORY || type > CMapInfo::TYPE_STORY_DIFFICULTY2)
        return false;
    map.setType(type);
    readInto(r, "mapEnterMinLv", map, &CMapInfo::setMinLvForEnter);
    readInto(r, "costEnterEnergy", map, &CMapInfo::setCostEnterEnergy);
    readInto(r, "costClearEnergy", map, &CMapInfo::setCostClearEnergy);
    readInto(r, "userWinExp", map, &CMapInfo::setRewardWinExp);
    readInto(r, "userLoseExp", map, &CMapInfo::setRewardLoseExp);
    readInto(r, "characterExp", map, &CMapInfo::setRewardWinCharExp);
    // "TicketItem" is only a wrapper; the tickets are its "Item" children, and those of several
    // wrappers end up in the same map.
    table::forEachChild(r, "TicketItem", [&](const Record& tickets) {
        table::forEachChild(
            tickets, "Item", [&](const Record& item) { map.pushTicketItemInfo(readItemCandidate(item)); });
    });
    readCommon(r, map);
    return true;
}

void readRaidMap(const Record& r, CRaidMapInfo& map)
{
    // Comes first because findRaidBoss needs the stages and the boss id that it reads.
    readCommon(r, map);
    findRaidBoss(map);
    table::forEachChild(r, "Phase", [&](const Record& phase) { readPhase(phase, map); });
    // Last, when both the boss life and the phases are in the map.
    map.splitBossLife();
}
