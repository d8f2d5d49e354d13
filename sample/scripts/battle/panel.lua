-- What lies over a battle: a card for each hero, the clock, the wave, what has been found, and the switches.
local stage = require("battle.stage")

local panel = {}

local BARS = "Kelda/image/lua/"
local CARD, FIRST_X, CARD_Y = 122, 90, 62
local AUTO, SPEED = "BattleAutoSetting", "BattleSpeedSetting"
local TOP_SPEED = 3
local GOLD = {r = 255, g = 217, b = 110}

local function card(hero, x, press)
    local node = Node:create()
    node:setPosition(x, 0)
    local back = Sprite:create(BARS .. "card.png")
    node:add(back)
    local face = Sprite:create(("Kelda/image/face/a%d.png"):format(hero.id))
    face:setPosition(0, 6)
    face:setScale(84 / math.max(1, face:width()))
    node:add(face, 1)
    local glow = Sprite:create(BARS .. "card_ready.png")
    glow:setVisible(false)
    glow:run(Action:forever(Action:sequence({Action:fadeTo(0.4, 110), Action:fadeTo(0.4, 255)})))
    node:add(glow, 2)
    local bars = {}
    for i, picture in ipairs({"fighter_life", "fighter_energy"}) do
        bars[i] = ProgressBar:create(BARS .. picture .. ".png")
        bars[i]:setPosition(0, -34 - 9 * i)
        node:add(bars[i], 3)
    end
    back:onTouch(true, function(kind, touchX, touchY)
        local place = back:fromWorld({x = touchX, y = touchY})
        local isInside = place.x >= 0 and place.y >= 0 and place.x <= back:width() and place.y <= back:height()
        if kind == "began" and isInside and not stage.popup then
            press()
            return true
        end
        return false
    end)
    return {node = node, glow = glow, life = bars[1], energy = bars[2], face = face}
end

local function switch(name, picture, text, x, y, press)
    local button = stage.button(picture, text, press)
    button:setPosition(x, y)
    stage.front:add(button, 5, name)
    return button
end

function panel.open(battle, entry, ask)
    panel.battle = battle
    panel.cards = {}
    panel.row = Node:create()
    panel.row:setPosition(FIRST_X, CARD_Y)
    stage.front:add(panel.row, 4)
    for i, hero in ipairs(battle.sides[1]) do
        panel.cards[i] = card(hero, (i - 1) * CARD, function()
            if battle:isReady(hero) then
                hero.wantsSkill = true
            end
        end)
        panel.row:add(panel.cards[i].node)
        if hero.id == entry.siMercenaryCharacterUnique then
            local hired = stage.title(Texts:get("ui.team.hired"), 20, GOLD, CARD)
            hired:setPosition(0, 42)
            panel.cards[i].node:add(hired, 4)
        end
    end

    panel.clock = stage.label("", 34)
    panel.clock:setPosition(640, 684)
    local back = Sprite:create(BARS .. "clock.png")
    back:setPosition(640, 684)
    stage.front:add(back, 3)
    stage.front:add(panel.clock, 4)
    panel.wave = stage.title("", 24, GOLD)
    stage.front:add(panel.wave, 4)
    panel.names(entry)

    battle.isAutomatic = Settings:getBool(AUTO, true)
    panel.auto = switch("auto", "blue_small", "", 1210, 42, function()
        battle.isAutomatic = not battle.isAutomatic
        Settings:setBool(AUTO, battle.isAutomatic)
        panel.showSwitches()
    end)
    stage.speed = math.max(1, math.min(TOP_SPEED, Settings:getInt(SPEED, 1)))
    panel.speed = switch("speed", "blue_small", "", 1072, 42, function()
        stage.speed = stage.speed % TOP_SPEED + 1
        Settings:setInt(SPEED, stage.speed)
        panel.showSwitches()
    end)
    switch("pause", "menu", "", 1240, 680, ask)
    panel.showSwitches()
    panel.update()
end

function panel.showSwitches()
    local function show(button, picture, text)
        button:load("Kelda/image/ui/button_" .. picture .. "_small.png")
        local label = button:childNamed("text")
        if not label then
            label = stage.label("", 24)
            label:setPosition(65, 28)
            button:add(label, 1, "text")
        end
        label:setText(text)
    end
    show(panel.auto, panel.battle.isAutomatic and "gold" or "blue", Texts:get("ui.fight.auto"))
    show(panel.speed, stage.speed > 1 and "gold" or "blue", "x" .. stage.speed)
end

-- Both players' names, where there is another player.
function panel.names(entry)
    if not entry.enemyNickName or entry.enemyNickName == "" then
        return
    end
    for _, side in ipairs({{entry.myNickName, 340}, {entry.enemyNickName, 960}}) do
        local name = stage.title(side[1], 26, nil, 390)
        name:setPosition(side[2], 684)
        stage.front:add(name, 4)
    end
end

function panel.showWave(wave, waves)
    if waves > 1 then
        panel.wave:detach()
        panel.wave = stage.title(Texts:get("ui.fight.wave") .. (" %d / %d"):format(wave, waves), 24, GOLD)
        panel.wave:setPosition(640, 640)
        stage.front:add(panel.wave, 4)
    end
end

-- The guild's boss has a life that all can read.
function panel.showBoss(boss)
    if panel.boss then
        panel.boss.node:detach()
        panel.boss = nil
    end
    if not boss or not boss.isBoss then
        return
    end
    local node, back = Node:create(), Sprite:create(BARS .. "boss_bar.png")
    node:setPosition(640, 596)
    node:add(back)
    local life = ProgressBar:create(BARS .. "boss_life.png")
    node:add(life, 1)
    local name = stage.title(Texts:get("character." .. boss.id), 24, nil, 300)
    name:setPosition(-150, 0)
    node:add(name, 2)
    local share = stage.label("", 24)
    share:setPosition(230, 0)
    node:add(share, 2)
    stage.front:add(node, 4)
    panel.boss = {fighter = boss, node = node, life = life, share = share}
end

-- Found things are counted beside a chest.
function panel.addFound(count)
    if not panel.chest then
        panel.chest = Sprite:create(BARS .. "chest.png")
        panel.chest:setPosition(60, 684)
        stage.front:add(panel.chest, 4)
        panel.found, panel.foundCount = stage.label("", 30), 0
        panel.found:setPosition(112, 684)
        stage.front:add(panel.found, 4)
    end
    panel.foundCount = panel.foundCount + count
    panel.found:setText(tostring(panel.foundCount))
    panel.chest:run(Action:sequence({Action:scaleTo(0.1, 1.3, 1.3), Action:scaleTo(0.15, 1, 1)}))
end

function panel.update()
    local battle = panel.battle
    for i, hero in ipairs(battle.sides[1]) do
        local shown = panel.cards[i]
        shown.life:setPercent(100 * hero.life / hero.full)
        shown.energy:setPercent(hero.energy / 10)
        shown.glow:setVisible(battle:isReady(hero))
        if hero.life <= 0 then
            shown.face:setColor({r = 90, g = 90, b = 100})
        end
    end
    if panel.boss then
        local percent = 100 * panel.boss.fighter.life / panel.boss.fighter.full
        panel.boss.life:setPercent(percent)
        panel.boss.share:setText(("%.2f%%"):format(percent))
    end
    local left = math.max(0, math.ceil(battle.left - battle.time))
    if left ~= panel.shownTime then
        panel.shownTime = left
        panel.clock:setText(("%d:%02d"):format(math.floor(left / 60), left % 60))
        panel.clock:setColor(left <= 10 and {r = 255, g = 110, b = 90} or {r = 255, g = 255, b = 255})
    end
end

function panel.liftCards(isLifted)
    if panel.row then
        panel.row:setPosition(FIRST_X, CARD_Y + (isLifted and 46 or 0))
    end
end

function panel.hide()
    stage.front:setVisible(false)
end

return panel
