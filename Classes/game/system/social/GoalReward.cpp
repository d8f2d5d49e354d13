/*
 * Shows the reward popup, with the level-up effect over it where one is due. It is meant to run
 * after the rewards are booked, because it takes the player's present level as the new one.
 */
#include "game/system/social/GoalReward.h"

#include "AbsLayer.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

void showGoalReward(AbsLayer& screen, const std::string& title, const ST_Point& first, const ST_Point& second,
    int levelBefore, std::function<void()> closed)
{
    screen.showRewardPopup(text::format("%s : %s", ui::words("ui.complete"), title).c_str(), first, second);
    // Shared by both buttons and the back key. The popup goes first, so closed finds the screen
    // without it.
    const auto close = [&screen, closed = std::move(closed)] {
        screen.popPopup(true);
        closed();
    };
    for (const int button : {ui::kPopupOk, ui::kPopupClose})
        screen.inPopup(button, [close](engine::Node*) { close(); });
    screen.onPopupBack(close);
    const int level = AbsLayer::player()->purse.level;
    // A levelBefore of 0 means unknown and shows no effect.
    if (levelBefore > 0 && level > levelBefore)
        screen.showTeamRankUPEffect(static_cast<short>(levelBefore), static_cast<short>(level));
    screen._refreshRightTopNoty();
}
