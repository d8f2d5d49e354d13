-- The scene of a battle: its ground, a world that the fighters stand in, and what lies over it. Everything that moves
-- asks here how fast time runs.
local stage = {speed = 1}

local WIDTH, HEIGHT = 1280, 720
local UI = "Kelda/image/ui/"
local WHITE = {r = 255, g = 255, b = 255}

local function sound(name)
    if Settings:getBool("SoundFxOnOffSetting", true) then
        Audio:playEffect("s/" .. name .. ".mp3")
    end
end
stage.sound = sound

-- A modest device keeps it at half its size.
local function groundOf(name, scale)
    local ground = Sprite:create("Kelda/image/battle/" .. name .. ".jpg")
    if g_cd.bEnableBGRes50 == 1 then
        local small = RenderTarget:create({width = WIDTH / 2, height = HEIGHT / 2})
        ground:setAnchor(0, 0)
        ground:setScale(WIDTH / 2 / ground:width(), HEIGHT / 2 / ground:height())
        small:draw(ground)
        small:keepAs("battleGround")
        ground:load("battleGround")
        ground:setAnchor(0.5, 0.5)
    end
    ground:setPosition(WIDTH / 2, HEIGHT / 2)
    ground:setScale(scale * WIDTH / ground:width(), scale * HEIGHT / ground:height())
    return ground
end

-- Over everything until the fighters have come.
local function showLoading()
    local cover, mark = ColorLayer:create({r = 0, g = 0, b = 0}, 255), Sprite:create("Kelda/image/loading.png")
    mark:setPosition(WIDTH / 2, HEIGHT / 2)
    mark:run(Action:forever(Action:rotateBy(0.5, 180)))
    cover:add(mark)
    cover:setCascadeOpacity(true)
    cover:run(Action:sequence({Action:wait(0.8), Action:fadeOut(0.3), Action:removeSelf()}))
    stage.front:add(cover, 2000)
end

-- For one picture: the scene lies in the middle of screens that are higher than the design.
function stage.open(ground, music)
    local size = Director:visibleSize()
    stage.scene = Scene:create()
    stage.world, stage.front = Node:create(), Node:create()
    for z, layer in ipairs({stage.world, stage.front}) do
        layer:setPosition((size.width - WIDTH) / 2, (size.height - HEIGHT) / 2)
        stage.scene:add(layer, z)
    end
    stage.ground = groundOf(ground, math.max(1.03, size.height / HEIGHT))
    stage.world:add(stage.ground, -1000)
    if g_cd.bEnableBGEffect == 1 then
        stage.addMotes()
    end
    if g_cd.bDisplayLoading == 1 then
        showLoading()
    end
    stage.scene:onTouch(true, function() return true end) -- nothing below hears
    if Settings:getBool("SoundOnOffSetting", true) then
        Audio:playMusic("s/" .. (music or "battle_music") .. ".mp3", true)
    end
    Director:push(stage.scene, 0.3)
end

-- Light that drifts over the ground.
function stage.addMotes()
    for i = 1, 9 do
        local mote = Sprite:create("Kelda/image/effect/spark.png")
        mote:setAdditive(true)
        mote:setScale(0.15 + 0.05 * (i % 4))
        mote:setOpacity(0)
        mote:setPosition(i * 137 % WIDTH, 170 + i * 61 % 160)
        local rise, seconds = 90 + i * 7, 3 + i % 3
        mote:run(Action:forever(Action:sequence({
            Action:wait(i * 0.4), Action:fadeTo(0.5, 170), Action:moveBy(seconds, {x = 30, y = rise}),
            Action:fadeTo(0.6, 0), Action:moveBy(0, {x = -30, y = -rise}),
        })))
        stage.world:add(mote, -999)
    end
end

-- Back to the screen below, without an outcome. Two presses in a frame leave once.
function stage.leave()
    if stage.scene then
        stage.scene:cancel("frame")
        stage.scene = nil
        Director:pop()
    end
end

-- The result screen shows the last moment of the battle behind its panels.
function stage.keepPicture()
    local picture = RenderTarget:create(Director:visibleSize())
    picture:draw(stage.world)
    picture:keepAs("battleBG")
end

function stage.time(seconds)
    return seconds / stage.speed
end

-- --- Small pieces

function stage.label(text, size, color)
    local label = Label:create(text, g_cd.strDefaultFontName, size)
    label:setColor(color or WHITE)
    label:setAnchor(0.5, 0.5)
    return label
end

-- A text with a dark edge behind it, readable on any ground; longer ones are made smaller.
function stage.title(text, size, color, width)
    local title = Node:create()
    title:setScale(math.min(1, (width or WIDTH) / math.max(1, stage.label(text, size):width())))
    for _, place in ipairs({{-2, 0}, {2, 0}, {0, -2}, {0, 2}}) do
        local edge = stage.label(text, size, {r = 24, g = 18, b = 36})
        edge:setPosition(place[1], place[2])
        title:add(edge)
    end
    title:add(stage.label(text, size, color), 1)
    title:setCascadeOpacity(true)
    return title
end

function stage.button(picture, text, pressed)
    local button = Sprite:create(UI .. "button_" .. picture .. ".png")
    if text ~= "" then
        local label = stage.label(text, 26)
        label:setPosition(button:width() / 2, button:height() / 2 + 2)
        button:add(label, 1, "text")
    end
    local scale = 1
    button:onTouch(true, function(kind, x, y)
        local place = button:fromWorld({x = x, y = y})
        local isInside = place.x >= 0 and place.y >= 0 and place.x <= button:width() and place.y <= button:height()
        if kind == "began" then
            if isInside and stage.isShown(button) then
                scale = button:scaleX()
                button:setScale(scale * 0.94)
                return true
            end
            return false
        end
        if kind == "ended" or kind == "cancelled" then
            button:setScale(scale)
        end
        if kind == "ended" and isInside then
            sound("ZYR_SOUND_EFFECT_BUTTON_TOUCH")
            pressed(button)
        end
        return false
    end)
    return button
end

function stage.isShown(node)
    while node do
        if not node:visible() then
            return false
        end
        node = node:parent()
    end
    return true
end

-- A picture that flies off and fades.
function stage.float(node, x, y, rise, seconds)
    node:setPosition(x, y)
    stage.world:add(node, 900)
    node:run(Action:sequence({
        Action:scaleTo(stage.time(0.08), 1.25, 1.25), Action:scaleTo(stage.time(0.1), 1, 1),
        Action:together({
            Action:moveBy(stage.time(seconds), {x = 0, y = rise}),
            Action:sequence({Action:wait(stage.time(seconds * 0.6)), Action:fadeOut(stage.time(seconds * 0.4))}),
        }),
        Action:removeSelf(),
    }))
end

-- An effect file's motion, which takes itself away.
function stage.effect(name, x, y, scale)
    local effects = EffectManager:getEffectManager()
    effects:LoadXML("e/effect_battle.xml")
    local node = effects:startEffect("e/effect_battle.xml", name, 0, false, false)
    if node then
        node:setPosition(x, y)
        node:setScale(scale or 1)
        stage.world:add(node, 800)
    end
end

-- --- Questions

function stage.closePopup()
    if stage.popup then
        stage.popup:detach()
        stage.popup = nil
    end
end

-- buttons: {picture, text, action} each.
function stage.openPopup(title, text, buttons)
    stage.closePopup()
    local popup = ColorLayer:create({r = 0, g = 0, b = 0}, 150)
    popup:onTouch(true, function() return true end)
    local panel = NineSlice:create(UI .. "panel.png")
    panel:setContentSize(620, 330)
    panel:setAnchor(0.5, 0.5)
    panel:setPosition(WIDTH / 2, HEIGHT / 2)
    popup:add(panel)
    local head = stage.label(title, 36, {r = 255, g = 217, b = 110})
    head:setPosition(310, 275)
    panel:add(head, 1)
    local words = stage.label(text, 26)
    words:setPosition(310, 190)
    panel:add(words, 1)
    for i, entry in ipairs(buttons) do
        local button = stage.button(entry[1], entry[2], entry[3])
        button:setPosition(310 + (i - (#buttons + 1) / 2) * 290, 75)
        panel:add(button, 1)
    end
    stage.front:add(popup, 1000)
    stage.popup = popup
end

return stage
