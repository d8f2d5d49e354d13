/*
 * Runs the popup for choosing a difficulty and reads a place's maps for it. showDifficulties opens
 * the popup and reports a press through the caller's choose; the other popup functions change or
 * close it later. mapOf turns a difficulty into its map through the file name, and staminaOf and
 * dropsOf build on it.
 */
#include "game/system/challenge/Difficulties.h"

#include "AbsLayer.h"
#include "data/MapInfoMgr.h"
#include "game/system/adventure/DropList.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kPopup = "PopupHistoricSiteUI.xml";
constexpr int kFirstDifficulty = 22007006;
constexpr int kToast = 20000;

}

void showDifficulties(AbsLayer& screen, const DifficultyPopup& popup)
{
    constexpr int stamina = 9001;
    constexpr engine::Color3 closed{100, 100, 100};
    screen.pushPopup(kPopup);
    engine::Node* root = screen.popupRoot();
    for (int i = 0; i < DifficultyMaps::DIFFICULTY_COUNT; ++i) {
        const bool isOpen = popup.isOpen[static_cast<std::size_t>(i)];
        if (auto* button = ui::find<CustomActionButton>(root, {kFirstDifficulty + i})) {
            button->setColor(isOpen ? ui::kWhite : closed);
            button->setApplyClickAction(isOpen);
        }
        // The handler copies choose and i, since popup is a reference that may be gone by the time
        // a button is pressed.
        screen.inPopup(kFirstDifficulty + i, [choose = popup.choose, i](engine::Node*) { choose(i); });
    }
    ui::setText(root, {stamina}, text::format("%s : %d", ui::words("ui.special.need.wing"), popup.stamina));
    updateTriesLeft(screen, popup.triesLeft);
}

void closeDifficulties(AbsLayer& screen)
{
    screen.closePopupNamed(kPopup, true);
}

// Looked up by name rather than as the top popup, as another one may lie above it.
void updateTriesLeft(AbsLayer& screen, int tries)
{
    ui::setText(screen.getPopupByName(kPopup), {ui::kPopupRoot, ui::kText},
        text::format("%s : %d%s", ui::words("ui.special.remain.count"), tries, ui::words("ui.times")));
}

void refuseDifficulty(AbsLayer& screen, const std::string& reason)
{
    ui::toast(screen.popupRoot(), {kToast}, reason);
}

// Null without map data or when the difficulty names no file, so callers must check.
const CMapInfo* mapOf(const DifficultyMaps& maps, int difficulty)
{
    const std::string file = maps.getMapInfo(difficulty).fileName;
    const auto* all = AbsLayer::player()->GetMapInfoMgr();
    return all && !file.empty() ? all->findMapInfoByFileName(file) : nullptr;
}

int staminaOf(const DifficultyMaps& maps)
{
    const CMapInfo* easiest = mapOf(maps, 0);
    return easiest ? easiest->getCostEnterEnergy() + easiest->getCostClearEnergy() : 0;
}

std::vector<int> dropsOf(const DifficultyMaps& maps, bool lastStageOnly)
{
    // Makes one number of difficulty and stage for the sorting: difficulty 2, stage index 3 gives
    // 23. More than ten stages would run into the next difficulty.
    constexpr int perDifficulty = 10; // stages at most
    DropList list;
    for (int difficulty = 0; difficulty < DifficultyMaps::DIFFICULTY_COUNT; ++difficulty) {
        const CMapInfo* map = mapOf(maps, difficulty);
        if (!map)
            continue;
        const auto& stages = map->getStageInfos();
        // The test for empty matters: 0 - 1 would wrap to a huge index.
        for (std::size_t i = lastStageOnly && !stages.empty() ? stages.size() - 1 : 0; i < stages.size(); ++i)
            for (const CEnemyInfo& enemy : stages[i].getEnemyInfos())
                for (const CDropItem& group : enemy.getDropItems())
                    for (const CItemCandidate& item : group.getItemCandidates())
                        list.meet(item.getItemId(), difficulty * perDifficulty + static_cast<int>(i));
    }
    const ItemInfoMgr* items = AbsLayer::player()->GetItemInfoMgr();
    return items ? list.sorted(*items) : std::vector<int>();
}
