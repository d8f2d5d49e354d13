-- A battle that can be watched: the rules decide, the actors show what they tell.
local actors = require("battle.actors")
local fighters = require("battle.fighters")
local outcome = require("battle.outcome")
local panel = require("battle.panel")
local rules = require("battle.rules")
local stage = require("battle.stage")
local tables = require("battle.tables")

local fight = {}

local TIME_LIMIT, RAID, IN_TURN = 90, 16, 18
local GROUNDS = {[8] = "castle", [11] = "forest", [17] = "cave", [22] = "castle"} -- the others meet in the arena
local YELLOW = {r = 255, g = 226, b = 120}

-- --- Who fights

local function heroesOf(list)
    local team = {}
    for slot, entry in ipairs(list or {}) do
        local fighter = fighters.fromEntry(entry, slot)
        if fighter.life > 0 then
            team[#team + 1] = fighter
        end
    end
    return team
end

-- Enemies are other players' heroes, or come in waves out of the map's file.
local function wavesOf(entry)
    if entry.mapFile == "" then
        local enemies = heroesOf(entry.enemy)
        fighters.strengthen(enemies, entry, "_Enemy")
        return {enemies}, GROUNDS[entry.battleType] or "arena"
    end
    local map = tables.map(entry.mapFile)
    local waves = {}
    for i, wave in ipairs(map.waves) do
        waves[i] = {}
        for j, enemy in ipairs(wave) do
            waves[i][j] = fighters.fromMap(enemy, enemy.id == map.bossEnemyId)
        end
    end
    -- The guild's boss keeps the wounds of earlier fights, and is the enemy that the outcome tells of.
    if entry.battleType == RAID and entry.enemy then
        for _, wave in ipairs(waves) do
            table.sort(wave, function(a, b) return a.isBoss and not b.isBoss end)
            if wave[1] and wave[1].isBoss and entry.enemy[1].m_curLife then
                wave[1].life = math.min(wave[1].full, entry.enemy[1].m_curLife)
            end
        end
    end
    return waves, map.bg
end

function fight.prepare(entry)
    local heroes = heroesOf(entry.char)
    fighters.strengthen(heroes, entry, "")
    local waves, ground = wavesOf(entry)
    local inTurn = entry.battleType == IN_TURN
    if inTurn then
        fighters.unite(heroes)
        fighters.unite(waves[1])
    end
    local seed = g_seed or Utils:share():get_milliseconds()
    return rules.new(heroes, waves, {seed = seed % 2147483647, limit = TIME_LIMIT, inTurn = inTurn}), ground or "meadow"
end

-- --- What is seen

local acting = {}

local function actorOf(fighter)
    return acting[fighter]
end

local function wordsOver(fighter, text, size)
    local actor = actorOf(fighter)
    stage.float(stage.title(text, size or 26, YELLOW), actor.node:x(), actor.node:y() + actor.height + 70, 30, 0.9)
end

-- Across the whole picture, for heroes that have such a strip and players who want it.
local function cutIn(fighter)
    if fighter.side ~= 1 or not Settings:getBool("BattleCutInOnOffSetting", true) then
        return
    end
    local effects = EffectManager:getEffectManager()
    effects:LoadXML("e/eff_active.xml")
    local strip = effects:startEffect("e/eff_active.xml", ("active_char%03d"):format(fighter.id), 0, false, false)
    if strip then
        strip:setPosition(640, 545)
        strip:setScale(1, 0.45)
        stage.front:add(strip, 2)
    end
end

local function showDrops(entry, fighter)
    local found = 0
    for _, list in ipairs({entry.di or {}, entry.gdi or {}}) do
        for _, drop in ipairs(list) do
            found = found + (drop.m_id == fighter.enemyId and drop.m_count or 0)
        end
    end
    if found == 0 or not fighter.enemyId then
        return
    end
    local actor = actorOf(fighter)
    local chest = Sprite:create("Kelda/image/lua/chest.png")
    chest:setPosition(actor.node:x(), actor.node:y() + 30)
    stage.world:add(chest, 850)
    chest:run(Action:sequence({
        Action:moveBy(stage.time(0.2), {x = 0, y = 70}), Action:moveBy(stage.time(0.2), {x = 0, y = -70}),
        Action:wait(stage.time(0.4)), Action:moveTo(stage.time(0.5), {x = 60, y = 684}),
        Action:call(function()
            panel.addFound(found)
            stage.sound("battle_coin")
        end),
        Action:removeSelf(),
    }))
end

-- Front fighters stand nearest to the others, a boss behind its company.
local function enter(side, inTurn)
    local row = {unpack(side)}
    local function depth(fighter)
        return inTurn and fighter.order or (fighter.isBoss and 100 or 0) + fighter.place * 10 + fighter.order
    end
    table.sort(row, function(a, b) return depth(a) < depth(b) end)
    for i, fighter in ipairs(row) do
        acting[fighter] = actors.new(fighter, i - 1)
        acting[fighter]:walkIn()
    end
end

local function listen(battle, entry)
    local on = battle.listener

    function on.wave(number)
        for fighter, actor in pairs(acting) do
            if fighter.side == 2 then
                actor.node:detach()
                acting[fighter] = nil
            elseif fighter.life > 0 then
                actor:showLife()
                actor:walkOn(1.2)
            end
        end
        enter(battle.sides[2], battle.inTurn)
        if number > 1 then
            stage.ground:run(Action:sequence({Action:moveBy(stage.time(0.6), {x = -16, y = 0}),
                Action:moveBy(stage.time(0.6), {x = 16, y = 0})}))
        end
        panel.showWave(number, #battle.waves)
        panel.showBoss(entry.battleType == RAID and battle.sides[2][1])
        if panel.boss then
            actorOf(panel.boss.fighter).bars:setVisible(false)
        end
    end

    function on.strike(from, to, delay)
        actorOf(from):strike(actorOf(to), delay)
    end

    function on.skill(from, to, skill, delay)
        actorOf(from):strike(actorOf(to), delay, "skill")
        cutIn(from)
        wordsOver(from, Texts:get("skill." .. skill.id))
        stage.sound("active_skill")
    end

    function on.help(from, _, skill)
        actorOf(from):playOnce("skill")
        wordsOver(from, Texts:get("skill." .. skill.id))
    end

    function on.hit(from, to, amount, how)
        actorOf(to):hurt(amount, how)
        stage.sound(rules.isMagic(from) and "battle_magic" or "battle_hit")
        if how == "skill" then
            stage.world:run(ShakeAction:create(0.25, 9, false))
        end
    end

    function on.missed(_, to)
        wordsOver(to, Texts:get("ui.fight.miss"), 22)
    end

    function on.healed(fighter, amount)
        local actor = actorOf(fighter)
        local x, y = actor:middle()
        actor:number("+" .. amount, "BM_White_Bold_28", 1)
        stage.effect("heal", x, y)
        actor:showLife()
    end

    function on.drained(fighter)
        actorOf(fighter):showLife()
    end

    function on.shielded(fighter)
        local x, y = actorOf(fighter):middle()
        stage.effect("shield", x, y)
        stage.sound("battle_shield")
    end

    function on.fell(fighter)
        actorOf(fighter):fall()
        showDrops(entry, fighter)
    end

    function on.finished(result)
        for fighter, actor in pairs(acting) do
            if fighter.life > 0 then
                actor:cheer()
            end
        end
        if result.reason == "late" then
            local late = stage.title(Texts:get("ui.fight.late"), 54, YELLOW)
            late:setPosition(640, 430)
            stage.front:add(late, 50)
        end
    end
end

-- --- The course of it

function fight.report()
    if fight.isReported then
        return
    end
    fight.isReported = true
    stage.scene:cancel("frame")
    stage.closePopup()
    panel.hide()
    stage.keepPicture()
    outcome.report(fight.entry, fight.battle)
end

function fight.hold()
    if not stage.popup and not fight.battle.outcome then
        stage.world:pauseTree()
        local leave = {"red_medium", Texts:get("ui.fight.leave"), fight.leave}
        local resume = {"green_medium", Texts:get("ui.fight.resume"), fight.goOn}
        -- The very first battle is a lesson: nobody leaves it.
        if fight.entry.isFirstTutorialMap == 1 then
            stage.openPopup(Texts:get("ui.fight.pause"), "", {resume})
        else
            stage.openPopup(Texts:get("ui.fight.pause"), Texts:get("ui.fight.leave.ask"), {leave, resume})
        end
    end
end

function fight.goOn()
    stage.closePopup()
    stage.world:resumeTree()
end

-- whenOver: what follows the end, instead of the report to the game.
function fight.show(battle, entry, ground, whenOver)
    fight.battle, fight.entry, fight.leave = battle, entry, whenOver or fight.report
    acting = {}
    stage.open(ground)
    enter(battle.sides[1], battle.inTurn)
    panel.open(battle, entry, fight.hold)
    listen(battle, entry)
    battle.listener.wave(battle.wave)
    local afterwards = 1.8
    stage.scene:every("frame", 0, function(dt)
        if stage.popup then
            return
        end
        if battle.outcome then
            afterwards = afterwards - dt
            if afterwards <= 0 then
                fight.leave()
            end
            return
        end
        battle:advance(math.min(dt, 0.1) * stage.speed)
        panel.update()
        for _, actor in pairs(acting) do
            actor:showEnergy()
        end
    end)
end

function fight.start(entry)
    local battle, ground = fight.prepare(entry)
    if #battle.sides[1] == 0 or #battle.waves == 0 then
        return Utils:share():sendErrorLog("a battle of kind " .. entry.battleType .. " without fighters", false)
    end
    local function begin()
        fight.show(battle, entry, ground)
    end
    if entry.isShowEpisode == 1 then
        require("battle.episode").start(entry.map, function()
            stage.leave()
            begin()
        end)
    else
        begin()
    end
end

-- --- What the game calls

function gameScene_PausePopup()
    if fight.battle then
        if stage.popup then
            fight.goOn()
        else
            fight.hold()
        end
    end
end

function gameScene_ShowPausePopup()
    if fight.battle then
        fight.hold()
    end
end

function gameScene_FacePositionUp()
    panel.liftCards(true)
end

function gameScene_FacePositionDown()
    panel.liftCards(false)
end

-- The whole battle at once, as it would have gone; for who can't watch.
function gameScene_Simulate()
    local battle = fight.battle
    if battle and not battle.outcome then
        battle.listener = {}
        while not battle.outcome do
            battle:advance(10)
        end
        fight.report()
    end
end

return fight
