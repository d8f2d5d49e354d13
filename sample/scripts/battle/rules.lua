-- A battle as numbers: who strikes whom, when and how hard. It knows no pictures and no clock; the same fighters and
-- the same seed always give the same battle. Who shows it listens:
--
--     local battle = rules.new(heroes, waves, {seed = 7, limit = 90})
--     battle.listener = {hit = function(from, to, amount, how) ... end}
--     battle:advance(dt)                       -- until battle.outcome is there
--
-- With {inTurn = true} one of each side fights at a time, in the order of the team.
local rules = {}

local Battle = {}
Battle.__index = Battle

local TICK = 0.05
local WALK = 1.6 -- seconds until a wave has come
local BLOW, SHOT, CAST = 0.32, 0.5, 0.66 -- from the start of an attack until it lands, by place and for skills
local SECOND_SKILL_REST = 12
local FULL_ENERGY = 1000
local PACE = 0.55 -- the share of an attack that a plain blow takes
local IN_TURN_FORCE = 3 -- pairs that meet one after the other must come to an end in the same time
local COUNTERS = {[0] = 2, [2] = 1, [1] = 0} -- power beats agility beats mind beats power

-- What a rating is worth against somebody of a level: it never reaches 1.
local function share(rating, level, base)
    rating = math.max(0, rating)
    return rating / (rating + base + 8 * level)
end

local function isAlive(fighter)
    return fighter.life > 0
end

function rules.isMagic(fighter)
    return fighter.magic > fighter.attack
end

function rules.isNear(fighter)
    return fighter.place == 0
end

-- heroes: the player's side. waves: lists of enemies that come one after the other.
function rules.new(heroes, waves, options)
    local battle = setmetatable({
        sides = {heroes, {}}, waves = waves, wave = 0, time = 0, left = options.limit or 90, rest = 0, walking = 0,
        inTurn = options.inTurn,
        seed = math.floor(options.seed or 1) % 2147483646 + 1, isAutomatic = true, pending = {}, listener = {},
    }, Battle)
    for slot, hero in ipairs(heroes) do
        hero.side, hero.order = 1, slot
        battle:prepare(hero)
    end
    battle:nextWave()
    return battle
end

function Battle:random()
    self.seed = self.seed * 16807 % 2147483647
    return self.seed / 2147483647
end

function Battle:tell(event, ...)
    local hear = self.listener[event]
    if hear then
        hear(...)
    end
end

function Battle:prepare(fighter)
    fighter.pause = self:random() * rules.interval(fighter)
    fighter.secondRest = SECOND_SKILL_REST / 3
end

function rules.interval(fighter)
    return 2.3 - 1.4 * share(fighter.agility, 0.4 * fighter.level, 12)
end

-- --- Waves

function Battle:nextWave()
    self.wave = self.wave + 1
    self.sides[2] = self.waves[self.wave]
    self.pending = {}
    self.walking = WALK
    for order, enemy in ipairs(self.sides[2]) do
        enemy.side, enemy.order = 2, order
        self:prepare(enemy)
    end
    self:tell("wave", self.wave)
end

-- Who stands after a wave recovers as far as the own stats say.
function Battle:recover()
    for _, hero in ipairs(self.sides[1]) do
        if isAlive(hero) then
            hero.life = math.min(hero.full, hero.life + hero.lifeAfter)
            hero.energy = math.min(FULL_ENERGY, hero.energy + hero.energyAfter)
        end
    end
end

function Battle:anyAlive(side)
    for _, fighter in ipairs(self.sides[side]) do
        if isAlive(fighter) then
            return true
        end
    end
    return false
end

function Battle:isFighting(fighter)
    if self.inTurn then
        for _, other in ipairs(self.sides[fighter.side]) do
            if isAlive(other) then
                return other == fighter
            end
        end
    end
    return isAlive(fighter)
end

function Battle:finish(isWon, reason)
    self.outcome = {isWon = isWon, reason = reason, time = self.time}
    self:tell("finished", self.outcome)
end

-- --- Time

function Battle:advance(seconds)
    self.rest = self.rest + seconds
    while self.rest >= TICK and not self.outcome do
        self.rest = self.rest - TICK
        self:tick()
    end
end

function Battle:tick()
    if self.walking > 0 then
        self.walking = self.walking - TICK
        return
    end
    self.time = self.time + TICK
    self:land()
    -- Neither side may always be the first.
    local first = self:random() < 0.5 and 1 or 2
    for _, side in ipairs({first, 3 - first}) do
        for _, fighter in ipairs(self.sides[side]) do
            if self:isFighting(fighter) then
                self:act(fighter)
            end
        end
    end
    if not self:anyAlive(1) then
        self:finish(false, "fallen")
    elseif not self:anyAlive(2) then
        if self.wave == #self.waves then
            return self:finish(true, "won")
        end
        self:recover()
        self:nextWave()
    elseif self.time >= self.left then
        self:finish(false, "late")
    end
end

function Battle:after(seconds, what)
    self.pending[#self.pending + 1] = {time = self.time + seconds, what = what}
end

function Battle:land()
    local due, later = {}, {}
    for _, entry in ipairs(self.pending) do
        table.insert(entry.time <= self.time and due or later, entry)
    end
    self.pending = later
    for _, entry in ipairs(due) do
        entry.what()
    end
end

-- --- Acting

function Battle:act(fighter)
    fighter.pause = fighter.pause - TICK
    fighter.secondRest = fighter.secondRest - TICK
    if fighter.pause > 0 then
        return
    end
    local wants = fighter.wantsSkill or fighter.side == 2 or self.isAutomatic
    if wants and self:isReady(fighter) then
        return self:useFirst(fighter)
    end
    if fighter.skills[2] and self:useSecond(fighter) then
        return
    end
    self:strike(fighter)
end

function Battle:isReady(fighter)
    return self:isFighting(fighter) and fighter.energy >= FULL_ENERGY and fighter.skills[1] ~= nil
end

-- Near fighters take who stands in front; the others shoot at anybody.
function Battle:target(fighter)
    local chosen, best
    for _, enemy in ipairs(self.sides[3 - fighter.side]) do
        if self:isFighting(enemy) then
            local rank = fighter.place == 2 and self:random() or enemy.place * 10 + math.abs(enemy.order - fighter.order)
            if not best or rank < best then
                chosen, best = enemy, rank
            end
        end
    end
    return chosen
end

function Battle:strike(fighter)
    local target = self:target(fighter)
    if not target then
        return
    end
    fighter.pause = rules.interval(fighter)
    local delay = rules.isNear(fighter) and BLOW or SHOT
    self:tell("strike", fighter, target, delay)
    self:after(delay, function()
        self:hit(fighter, target, PACE, 0)
        self:charge(fighter, 110)
    end)
end

-- The first skill strikes for more than a blow, and for what its level adds.
function Battle:useFirst(fighter)
    local target = self:target(fighter)
    if not target then
        return
    end
    fighter.wantsSkill = false
    fighter.energy = FULL_ENERGY * math.min(0.5, fighter.energyKept / 100)
    fighter.pause = rules.interval(fighter) + CAST / 2
    self:tell("skill", fighter, target, fighter.skills[1], CAST)
    self:after(CAST, function() self:hit(fighter, target, 1.5, fighter.skills[1].value, true) end)
end

local function weakest(side)
    local found
    for _, fighter in ipairs(side) do
        if isAlive(fighter) and (not found or fighter.life / fighter.full < found.life / found.full) then
            found = fighter
        end
    end
    return found
end

-- The second skill heals who needs it or protects its owner. In an emergency it comes out of turn, for a charge.
function Battle:useSecond(fighter)
    local skill = fighter.skills[2]
    local heals = skill.effect == "rlRecoverHP"
    local friend = heals and weakest(self.sides[fighter.side]) or fighter
    local need = friend.life / friend.full
    if need > 0.8 or friend.shield > 0 then
        return false
    elseif fighter.secondRest > 0 then
        if need > 0.3 or fighter.charges <= 0 then
            return false
        end
        fighter.charges = fighter.charges - 1
    end
    fighter.secondRest = SECOND_SKILL_REST
    fighter.pause = rules.interval(fighter)
    self:tell("help", fighter, friend, skill, CAST)
    self:after(CAST, function()
        if not isAlive(friend) then
            return
        elseif heals then
            self:heal(friend, skill.value * (1 + fighter.healing / 100))
        else
            friend.shield = skill.value
            self:tell("shielded", friend)
        end
    end)
    return true
end

function Battle:heal(fighter, amount, isDrained)
    amount = math.floor(math.min(amount, fighter.full - fighter.life))
    if amount > 0 then
        fighter.life = fighter.life + amount
        self:tell(isDrained and "drained" or "healed", fighter, amount)
    end
end

function Battle:charge(fighter, energy)
    if isAlive(fighter) then
        fighter.energy = math.min(FULL_ENERGY, fighter.energy + energy)
    end
end

-- --- Damage

function Battle:damage(from, to, force, extra)
    local isMagic = rules.isMagic(from)
    local attack = isMagic and from.magic or from.attack
    local guard = isMagic and to.ward - from.pierceMagic or to.guard - from.pierce
    local bonus, resistance = from.bonus, to.resistance
    if COUNTERS[from.kind] == to.kind then
        bonus = bonus + from.counterBonus
        resistance = resistance + to.counterResistance
    end
    local amount = (attack * force + extra) * (1 - share(guard, from.level, 100))
    amount = self.inTurn and amount * IN_TURN_FORCE or amount
    amount = amount * (1 + bonus / 100) * math.max(0.1, 1 - resistance / 100) * (0.9 + 0.2 * self:random())
    local critical = share(isMagic and from.magicCritical or from.critical, to.level, 150)
    local isCritical = self:random() < critical
    return math.max(1, math.floor(isCritical and amount * 1.6 or amount)), isCritical
end

function Battle:hit(from, to, force, extra, isSkill)
    if not isAlive(to) then
        return
    end
    if not isSkill and self:random() < share(to.dodge, from.level, 100) then
        return self:tell("missed", from, to)
    end
    local amount, isCritical = self:damage(from, to, force, extra)
    local kept = math.min(to.shield, amount)
    to.shield = to.shield - kept
    local lost = math.min(to.life, amount - kept)
    to.life = to.life - lost
    from.damage = from.damage + lost
    self:charge(to, 600 * lost / to.full)
    self:tell("hit", from, to, amount, isSkill and "skill" or isCritical and "critical" or "plain")
    if isAlive(from) then
        self:heal(from, lost * share(from.drain, to.level, 100), true)
    end
    if not isAlive(to) then
        to.energy = 0
        self:charge(from, 150)
        self:tell("fell", to)
    end
end

return rules
