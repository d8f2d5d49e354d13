-- A little scene of the story: two heroes meet and talk. A touch goes on, the button skips the rest.
local actors = require("battle.actors")
local stage = require("battle.stage")

local episode = {}

-- By map: the ground, who stands left and right, and who says which line.
local SCENES = {
    [7] = {ground = "meadow", left = 9, right = 104, lines = {"left", "right", "left", "right", "left"}},
}
local CENTER = 1
local ANY = {ground = "meadow", left = 9, right = 2, lines = {"left", "right"}}

local function actor(id, side)
    local standing = actors.new({id = id, side = side, place = 0, order = 1, life = 1, full = 1, energy = 0}, 0)
    standing.bars:setVisible(false)
    standing:walkIn()
    return standing
end

local function bubble(text, x, tip)
    local node = NineSlice:create("Kelda/image/ui/bubble.png")
    node:setContentSize(560, 120)
    node:setAnchor(0.5, 0)
    node:setPosition(x, tip)
    local words = Label:create(text, g_cd.strDefaultFontName, 26)
    words:setColor({r = 60, g = 46, b = 30})
    words:setBox({width = 510, height = 100})
    words:setAlign(CENTER, CENTER)
    words:setAnchor(0.5, 0.5)
    words:setPosition(280, 60)
    node:add(words, 1)
    return node
end

function episode.start(map, after)
    local scene = SCENES[map] or ANY
    local key = SCENES[map] and "ui.episode." .. map .. "." or "ui.episode.any."
    stage.open(scene.ground, "ZYR_SOUND_BGM_EP1")
    local talking = {left = actor(scene.left, 1), right = actor(scene.right, 2)}
    local line, shown = 0, nil

    local function finish()
        stage.scene:cancel("begin")
        after()
    end
    local function goOn()
        line = line + 1
        if shown then
            shown:detach()
        end
        if line > #scene.lines then
            return finish()
        end
        local speaker = talking[scene.lines[line]]
        speaker:playOnce("attack")
        shown = bubble(Texts:get(key .. line), speaker.homeX - speaker.way * 40, speaker.homeY + 190)
        stage.front:add(shown, 10)
    end

    local skip = stage.button("blue_small", Texts:get("ui.fight.skip"), finish)
    skip:setPosition(1200, 670)
    stage.front:add(skip, 20)
    stage.ground:onTouch(true, function(kind)
        if kind == "ended" and line > 0 then
            goOn()
        end
        return true
    end)
    stage.scene:once("begin", 1.4, goOn)
end

return episode
