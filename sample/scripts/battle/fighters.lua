-- Makes fighters out of the entry table, of map files and of the hero table. All have the same fields.
local tables = require("battle.tables")

local fighters = {}

local HEROES, SKILLS = "Kelda/data/character.xml", "Kelda/data/skill.xml"
local FIRST_PASSIVE = 3 -- the two skills before are used in the fight

-- What a skill that always helps adds to. The entry's numbers have the percentages already, but for what is added here.
local PASSIVES = {
    rlPower = "power", rlAgility = "agility", rlIntelligence = "mind", rlLifeForce = "full",
    rlPhysicalAttack = "attack", rlMagicAttack = "magic", rlPhysicalDefense = "guard", rlMagicDefense = "ward",
    rlPhysicalCritical = "critical", rlMagicCritical = "magicCritical", rlSideStepProbability = "dodge",
    rlBloodsucking = "drain",
}
local PASSIVE_PERCENTS = {
    rlPhysicalAttackPlusPercent = "attack", rlMagicAttackPlusPercent = "magic", rlLifeForcePlusPercent = "full",
}

local function skill(id, level)
    local row = tables.row(SKILLS, "slSkillUniqueNumber", id)
    return {
        id = id,
        effect = row.strValueType1,
        value = (row.rlDefaultValue1 or 0) + (row.rlPlusValue1 or 0) * level,
    }
end

local function learn(fighter, hero, levels)
    local added, shares = {}, {}
    for slot, level in ipairs(levels) do
        local id = hero["exSkill" .. slot]
        if not id or id == 0 then
            break
        elseif slot < FIRST_PASSIVE then
            fighter.skills[slot] = skill(id, level)
        else
            local help = skill(id, level)
            local stat, share = PASSIVES[help.effect], PASSIVE_PERCENTS[help.effect]
            if stat then
                added[stat] = (added[stat] or 0) + help.value
            elseif share then
                shares[share] = (shares[share] or 0) + help.value
            end
        end
    end
    for stat, value in pairs(added) do
        fighter[stat] = fighter[stat] + value * (1 + (shares[stat] or 0) / 100)
    end
end

local function complete(fighter, hero)
    fighter.kind, fighter.place = hero.ucType or 0, hero.ucPosition or 0
    fighter.damage, fighter.shield = 0, 0
    -- From three stars on a hero may use the second skill out of turn, up to three times.
    fighter.maxCharges = math.max(0, math.min(3, fighter.star - 2))
    return fighter
end

-- From a hero table of the entry: its slot is kept, for the outcome.
function fighters.fromEntry(entry, slot)
    local fighter = {
        id = entry.m_id, slot = slot, level = entry.m_level, star = entry.m_star,
        power = entry.m_power, agility = entry.m_agility, mind = entry.m_intelligence,
        full = entry.m_life, attack = entry.m_phygicAttack, magic = entry.m_magicAttack,
        guard = entry.m_phygicDefence, ward = entry.m_magicDefence,
        critical = entry.m_phygicCritical, magicCritical = entry.m_magicCritical,
        drain = entry.m_bs, dodge = entry.m_ssp, pierce = entry.m_apdp, pierceMagic = entry.m_amdp,
        lifeAfter = entry.m_lab, energyAfter = entry.m_eab, energyKept = entry.m_mep, healing = entry.m_mvp,
        bonus = entry.m_pdp, resistance = entry.m_medp, counterBonus = entry.m_pdpc, counterResistance = entry.m_medpc,
        skills = {},
    }
    local hero = tables.row(HEROES, "slCharacterUniqueNumber", fighter.id)
    local levels = {}
    for i = 2, #entry.m_sl do
        levels[i - 1] = entry.m_sl[i]
    end
    learn(fighter, hero, levels)
    fighter.full = math.max(1, math.floor(fighter.full))
    fighter.life = math.min(entry.m_curLife or fighter.full, fighter.full)
    fighter.energy = math.max(0, math.min(entry.m_skillEnergy, 1000))
    complete(fighter, hero)
    fighter.charges = entry.m_triggerRemainCount < 0 and fighter.maxCharges or entry.m_triggerRemainCount
    return fighter
end

-- From an enemy of a map file.
function fighters.fromMap(enemy, isBoss)
    local fighter = {
        id = enemy.charId, enemyId = enemy.id, isBoss = isBoss, level = enemy.level, star = enemy.star,
        power = enemy.power, agility = enemy.agility, mind = enemy.intelligence, full = enemy.life,
        attack = enemy.phygicAttack, magic = enemy.magicAttack, guard = enemy.phygicDefence, ward = enemy.magicDefence,
        critical = enemy.phygicCritical, magicCritical = enemy.phygicCritical,
        drain = 0, dodge = 0, pierce = 0, pierceMagic = 0, lifeAfter = 0, energyAfter = 0, energyKept = 0, healing = 0,
        bonus = 0, resistance = 0, counterBonus = 0, counterResistance = 0,
        energy = 0, charges = 0, skills = {},
    }
    fighter.life = fighter.full
    if enemy.skill and enemy.skill > 0 then
        fighter.skills[1] = skill(enemy.skill, enemy.level)
    end
    return complete(fighter, tables.row(HEROES, "slCharacterUniqueNumber", fighter.id))
end

-- Somebody out of the hero table at a level, for battles without a team.
function fighters.fromTable(id, level, force)
    local hero = tables.row(HEROES, "slCharacterUniqueNumber", id)
    local star, grown = 5, level - 1
    local function stat(name, letter)
        return (hero[name] or 10) + (hero["rlPlus" .. letter .. star] or 1) * grown
    end
    local power, agility, mind = stat("slPower", "P"), stat("slAgility", "A"), stat("slIntelligence", "I")
    local fighter = fighters.fromMap({
        charId = id, level = level, star = star, power = power, agility = agility, intelligence = mind,
        life = math.floor(((hero.slLifeForce or 800) + 18 * power) * force),
        phygicAttack = (hero.slPhysicalAttack or 40) + power + agility,
        magicAttack = (hero.slMagicAttack or 20) + 2.4 * mind,
        phygicDefence = 20 + power / 7, magicDefence = 20 + mind / 10, phygicCritical = 20 + 0.4 * agility,
    }, false)
    for slot = 1, 2 do
        fighter.skills[slot] = hero["exSkill" .. slot] and skill(hero["exSkill" .. slot], level)
    end
    return fighter
end

-- What a guild's help raises by a tenth, by its kind.
local HELP = 1.1
local BUFFS = {{"attack", "magic"}, {"guard", "ward"}, {"full", "life"}, {"agility"}, {"energy"}}

function fighters.strengthen(team, entry, side)
    for kind, stats in ipairs(BUFFS) do
        if entry["bOnBuffType" .. kind .. side] == 1 then
            for _, fighter in ipairs(team) do
                for _, stat in ipairs(stats) do
                    fighter[stat] = stat == "energy" and math.min(1000, fighter.energy + 100)
                        or math.floor(fighter[stat] * HELP)
                    fighter.lentLife = stat == "life" and HELP or fighter.lentLife
                end
            end
        end
    end
end

-- In the event battle heroes of one kind strengthen each other.
function fighters.unite(team)
    local count = {}
    for _, fighter in ipairs(team) do
        count[fighter.kind] = (count[fighter.kind] or 0) + 1
    end
    for _, fighter in ipairs(team) do
        local friends = count[fighter.kind]
        fighter.bonus = fighter.bonus + (friends >= 5 and 10 or friends >= 3 and 5 or 0)
    end
end

return fighters
