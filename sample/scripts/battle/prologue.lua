-- The battle inside the story before the game: five heroes of later days against two giants and their company.
local fight = require("battle.fight")
local fighters = require("battle.fighters")
local rules = require("battle.rules")
local stage = require("battle.stage")

local prologue = {}

local HEROES, COMPANY, GIANTS = {1, 4, 7, 16, 42}, {101, 110}, {201, 202}
local LEVEL, SEED = 60, 20

local function team(ids, force, isBoss)
    local found = {}
    for i, id in ipairs(ids) do
        found[i] = fighters.fromTable(id, LEVEL, force)
        found[i].isBoss = isBoss
        found[i].energy = isBoss and 0 or 500
    end
    return found
end

-- Always the same battle: it is part of the story.
function prologue.start(entry)
    local battle = rules.new(team(HEROES, 3), {team(COMPANY, 1), team(GIANTS, 3, true)}, {seed = SEED, limit = 120})
    fight.show(battle, entry, "volcano", stage.leave)
    if entry.bReplay == 1 then
        local skip = stage.button("blue_small", Texts:get("ui.fight.skip"), stage.leave)
        skip:setPosition(1130, 680)
        stage.front:add(skip, 20)
    end
end

return prologue
