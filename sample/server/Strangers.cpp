/*
 * Turns a number into a whole player; name, level and choice of heroes follow from the number and
 * the tables alone. get makes a stranger at first use and keeps it in made_. findByName goes
 * through get, while nearLevel needs only the level formula. All teams are trained on the one
 * shared workshop_ player and copied out of it.
 */
#include "Strangers.h"

#include "data/CharacterInfoMgr.h"
#include "data/CharacterStat.h"

#include <algorithm>

namespace server {
namespace {

constexpr int kTopLevel = 90;
constexpr int kBottomLevel = 5;

constexpr const char* kFirstNames[] = {"Amber", "Basil", "Clove", "Dusty", "Ember", "Fable", "Ginger", "Hazel",
    "Indigo", "Juniper", "Kestrel", "Linnet", "Maple", "Nettle", "Olive"};
constexpr const char* kLastNames[] = {"Baker", "Drummer", "Fisher", "Gardener", "Hatter", "Miller", "Piper", "Weaver"};

// Falls evenly in whole levels: 1 and 2 have 90, 3 has 89, 120 has 5.
int levelOf(std::int64_t number)
{
    return kTopLevel - static_cast<int>(number - 1) * (kTopLevel - kBottomLevel) / (Strangers::kCount - 1);
}

}

// The number must be within 1 to kCount, which is not checked here. References stay valid, as a
// map doesn't move its entries.
const Stranger& Strangers::get(std::int64_t number)
{
    const auto known = made_.find(number);
    return known != made_.end() ? known->second : made_[number] = make(static_cast<int>(number));
}

// Makes strangers as it goes, all of them if the name is unknown, which gives 0.
std::int64_t Strangers::findByName(const std::string& name)
{
    for (int number = 1; number <= kCount; ++number)
        if (get(number).basic.nickName == name)
            return number;
    return 0;
}

// Level 89 gives 3. A level below the lowest gives the last stranger.
std::int64_t Strangers::nearLevel(int level)
{
    std::int64_t number = 1;
    while (number < kCount && levelOf(number) > level)
        ++number;
    return number;
}

Stranger Strangers::make(int number)
{
    if (workshop_.GetDataVersion() == 0)
        workshop_.SetDataVersion(1);
    const int level = levelOf(number);
    const int heroLevel = level - 3; // as those of players who have come so far
    // Level 90 would give 10, hence the cap. Below level 9 it is 0, and the heroes go without
    // gear.
    const int grade = std::min(level / 9, 9);
    const std::string name = std::string(kFirstNames[number % std::size(kFirstNames)]) + " "
        + kLastNames[number / 2 % std::size(kLastNames)];
    Stranger stranger;

    std::vector<const ST_CharacterInfo*> heroes;
    for (const ST_CharacterInfo& hero : workshop_.GetCharacterInfoMgr()->GetCharacterInfoList())
        if (hero.slSoulUniqueNumber > 0)
            heroes.push_back(&hero);
    // Stranger 120 starts at 0, 119 at 11.
    const std::size_t first = static_cast<std::size_t>(kCount - number) * 11; // neighbours have different teams
    std::array<std::int16_t, kSkillSlots> skills;
    skills.fill(static_cast<std::int16_t>(std::max(heroLevel / 2, 1)));
    for (std::size_t i = 0; i < kDeckSize && !heroes.empty(); ++i) {
        const ST_CharacterInfo& hero = *heroes[(first + i * 5) % heroes.size()];
        const int star = std::max<int>(hero.ucStartStarRank, level / 18 + 1);
        bool isEquipChanged = false;
        // Gear counts in a fight before it counts in the shown power: it would make beginners stronger than they look.
        workshop_.DataSet_Character(
            hero.slCharacterUniqueNumber, heroLevel, star, grade, skills, grade > 0, 0, isEquipChanged);
        if (const ST_Character* trained = workshop_.GetCharacter(hero.slCharacterUniqueNumber)) {
            stranger.heroes[i] = *trained;
            stranger.power += GetCharacterBattlePower(*trained, workshop_.GetCharacterInfoMgr(),
                workshop_.GetItemInfoMgr(), workshop_.GetSkillInfoMgr(), workshop_.GetWeaponInfoMgr());
        }
    }
    stranger.basic.Set(number, name.c_str(), stranger.heroes[0].id, number % 3, level);
    return stranger;
}

}
