-- A fighter as it is seen: figure, shadow and the bars above. It moves where the stage's time says.
local stage = require("battle.stage")
local rules = require("battle.rules")

local Actor = {}
Actor.__index = Actor

local BARS = "Kelda/image/lua/"
-- Where somebody stands, from the middle of the picture outwards.
local FIRST_X, STEP_X = 130, 88
local LANES = {200, 142, 252, 165, 225}
local OUTSIDE = 900

local function figureOf(id)
    local name = ("char%03d"):format(id)
    Armature:load("a/" .. name .. ".csb")
    local figure = Armature:create(name)
    if not figure then
        Armature:load("a/char001.csb")
        figure = Armature:create("char001")
    end
    return figure
end

local function bar(picture, y, parent)
    local back = Sprite:create(BARS .. "fighter_bar.png")
    back:setPosition(0, y)
    parent:add(back)
    local progress = ProgressBar:create(BARS .. picture .. ".png")
    progress:setPosition(0, y)
    progress:setPercent(100)
    parent:add(progress, 1)
    return progress
end

-- rank: how many of the side stand before this one.
function Actor.new(fighter, rank)
    local actor = setmetatable({fighter = fighter}, Actor)
    local way = fighter.side == 1 and 1 or -1
    local size = fighter.isBoss and (fighter.id > 200 and 2.1 or 1.5) or 1
    actor.way, actor.size = way, size
    actor.homeX = 640 - way * (FIRST_X + STEP_X * rank + 50 * (size - 1))
    actor.homeY = fighter.isBoss and 160 or LANES[rank % #LANES + 1]
    actor.node = Node:create()
    actor.node:setPosition(actor.homeX - way * OUTSIDE, actor.homeY)
    actor.node:setCascadeOpacity(true)
    stage.world:add(actor.node, 720 - actor.homeY)

    local shadow = Sprite:create("Kelda/image/ui/shadow.png")
    shadow:setScale(0.9 * size)
    actor.node:add(shadow, -1)
    actor.figure = figureOf(fighter.id)
    actor.figure:setScale(way * size, size)
    actor.figure:setCascadeOpacity(true)
    actor.node:add(actor.figure)

    actor.height = 150 * size
    actor.bars = Node:create()
    actor.bars:setPosition(0, actor.height + 14)
    actor.node:add(actor.bars, 2)
    actor.life = bar(fighter.side == 1 and "fighter_life" or "fighter_foe", 0, actor.bars)
    if fighter.side == 1 then
        actor.energy = bar("fighter_energy", -9, actor.bars)
    end
    actor:play("run")
    return actor
end

function Actor:play(motion)
    self.figure:setSpeed(stage.speed)
    self.figure:play(motion)
end

-- Back to waiting once a single motion is over; a later motion wins.
function Actor:playOnce(motion)
    self:play(motion)
    self.figure:onMotionEnded(function(figure, ended, loops)
        if not loops and ended == motion and self.fighter.life > 0 and not self.isOver then
            self:play("wait")
        end
    end)
end

function Actor:glide(x, y, seconds, after)
    self.node:stopTagged(1)
    local way = Action:sequence({Action:moveTo(stage.time(seconds), {x = x, y = y}), Action:call(after or function() end)})
    way:setTag(1)
    self.node:run(way)
end

function Actor:walkIn()
    self:play("run")
    self:glide(self.homeX, self.homeY, 1.3, function() self:play("wait") end)
end

function Actor:walkOn(seconds)
    self:play("run")
    self.node:run(Action:sequence({Action:wait(stage.time(seconds)), Action:call(function()
        if self.fighter.life > 0 and not self.isOver then
            self:play("wait")
        end
    end)}))
end

function Actor:middle()
    return self.node:x(), self.node:y() + self.height * 0.5
end

-- A near fighter runs up to the other and back; the rest send something over.
function Actor:strike(target, delay, motion)
    self:playOnce(motion or "attack")
    if rules.isNear(self.fighter) then
        local x = target.node:x() - self.way * (20 + 40 * (self.size + target.size))
        self:glide(x, target.node:y() - 4, delay * 0.8, function()
            self.node:run(Action:sequence({Action:wait(stage.time(0.25)), Action:call(function()
                if self.fighter.life > 0 then
                    self:glide(self.homeX, self.homeY, 0.35)
                end
            end)}))
        end)
        return
    end
    local shot = Sprite:create(BARS .. (rules.isMagic(self.fighter) and "shot_magic" or "shot_arrow") .. ".png")
    local x, y = self:middle()
    local toX, toY = target:middle()
    shot:setPosition(x + self.way * 50, y)
    shot:setScale(self.way * 0.8, 0.8)
    shot:setVisible(false)
    stage.world:add(shot, 790)
    shot:run(Action:sequence({
        Action:wait(stage.time(delay * 0.55)), Action:show(),
        Action:moveTo(stage.time(delay * 0.45), {x = toX, y = toY}), Action:removeSelf(),
    }))
end

function Actor:number(text, font, size)
    local number = BitmapLabel:create("f/" .. font .. ".fnt", text)
    if not number then
        return
    end
    number:setAnchor(0.5, 0.5)
    local holder = Node:create()
    holder:setCascadeOpacity(true)
    number:setScale(size)
    holder:add(number)
    stage.float(holder, self.node:x() + math.random(-26, 26), self.node:y() + self.height + 20, 60, 0.7)
end

function Actor:showLife()
    self.life:run(Action:progressTo(stage.time(0.2), 100 * self.fighter.life / self.fighter.full))
end

function Actor:showEnergy()
    if self.energy then
        self.energy:setPercent(self.fighter.energy / 10)
    end
end

function Actor:hurt(amount, how)
    local fonts = {plain = "BM_White_Bold_28", critical = "BM_Orange_Bold_28", skill = "BM_Gold_36"}
    self:number(tostring(amount), fonts[how], how == "plain" and 1 or 1.3)
    self:showLife()
    local x, y = self:middle()
    stage.effect(how == "skill" and "burst" or "hit", x, y, math.min(1.3, self.size))
    if self.fighter.life > 0 and not self.fighter.isBoss then
        self:playOnce("hurt")
    end
end

function Actor:fall()
    self.node:stopTagged(1)
    self.isOver = true
    self.bars:setVisible(false)
    self:play("die")
    self.node:run(Action:sequence({Action:wait(stage.time(0.7)), Action:fadeOut(stage.time(0.4)), Action:hide()}))
end

function Actor:cheer()
    self.isOver = true
    self.node:stopTagged(1)
    self:glide(self.homeX, self.homeY, 0.3)
    self:play("win")
end

return Actor
