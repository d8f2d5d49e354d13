-- How a battle ended, as the game reads it: global tables by slot, then one call.
local tables = require("battle.tables")

local outcome = {}

local PROVING_GROUND = 13

-- Kinds that are won with stars: one is lost for each fallen hero.
local HAS_STARS = {[0] = true, [3] = true, [4] = true, [5] = true, [6] = true, [7] = true, [13] = true, [15] = true}

-- The life that a guild's help has lent goes back, or every fight would heal.
local function lifeLeft(fighter)
    local lent = fighter.lentLife
    return lent and math.ceil(fighter.life / lent - 0.0001) or fighter.life
end

local function write(fighters, life, energy, count, damage)
    for slot, fighter in ipairs(fighters) do
        slot = fighter.slot or slot
        life[slot] = ("%d"):format(math.max(0, lifeLeft(fighter)))
        energy[slot] = ("%d"):format(fighter.energy)
        -- Who comes from a map is known by the number there.
        count[slot] = tostring(fighter.enemyId or fighter.charges)
        damage[slot] = ("%.0f"):format(fighter.damage)
    end
end

-- The server's key comes back with every letter moved on.
local function answerKey(entry)
    local answer = {}
    for i = 1, math.min(6, #(entry.m_ssKey or "")) do
        answer[i] = string.char(33 + (entry.m_ssKey:byte(i) - 33 + entry.m_ssShiftKey) % 94)
    end
    return answer
end

local function stars(entry, heroes)
    if tables.map(entry.mapFile).isSmallMap == 1 then
        return 3 -- it can't be fought again for what is missing
    end
    local fallen = 0
    for _, hero in ipairs(heroes) do
        fallen = fallen + (hero.life <= 0 and 1 or 0)
    end
    return math.max(1, 3 - fallen)
end

function outcome.report(entry, battle)
    g_brcl, g_brce, g_brct, g_brcd = {}, {}, {}, {}
    g_brel, g_bree, g_bret, g_bred = {}, {}, {}, {}
    write(battle.sides[1], g_brcl, g_brce, g_brct, g_brcd)
    write(battle.sides[2], g_brel, g_bree, g_bret, g_bred)
    g_ssKey = answerKey(entry)
    g_provLT = entry.battleType == PROVING_GROUND and {math.floor(battle.time)} or {}
    local isWon = battle.outcome ~= nil and battle.outcome.isWon
    local value = 0
    if not isWon then
        value = battle.wave
    elseif HAS_STARS[entry.battleType] then
        value = stars(entry, battle.sides[1])
    end
    Utils:share():sendMapClearInfo(isWon, value)
end

return outcome
