-- Where every battle begins: the entry table says what kind it is.
Utils:share():getBattleEnterData("g_cd")

local STORY_EPISODE = 12

if g_cd.isPrologue == 1 then
    require("battle.prologue").start(g_cd)
elseif g_cd.battleType == STORY_EPISODE then
    require("battle.episode").start(g_cd.map, function() require("battle.stage").leave() end)
else
    require("battle.fight").start(g_cd)
end
