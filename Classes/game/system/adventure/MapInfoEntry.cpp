/*
 * Fills the parameter that the stage screen starts from and hands it over as raw bytes, then
 * offers what the maps leading there share. The last chosen story difficulty is kept in the
 * settings under a key of its own for each player. Both popups only register what a press does: a
 * chosen difficulty goes back through the caller's callback, and a bought clear goes out as a
 * request whose reply reaches the screen later.
 */
#include "game/system/adventure/MapInfoEntry.h"

#include "AbsLayer.h"
#include "GameContext.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "engine/storage/Settings.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

void openMapInfo(const MapInfoEnterParam& stage)
{
    // The receiving MapInfoLayer::initData casts this pointer back to MapInfoEnterParam and copies
    // it, so the two ends must agree on the type; it is no C string.
    LayoutManager::getLayoutManager()->openScene(SCENE_MAP_INFO, false, false, reinterpret_cast<const char*>(&stage));
}

MapInfoEnterParam stageOfItemSource(int mapId)
{
    MapInfoEnterParam stage;
    const Player* player = AbsLayer::player();
    // An unknown map leaves the defaults, mapId 0 and chapterId -1, so callers can test mapId
    // before they open the screen.
    if (!player || !player->GetMapInfoMgr() || !player->GetMapInfoMgr()->findMapInfo(mapId))
        return stage;
    stage.mapId = mapId;
    stage.mapFile = player->Get_MapFileName_byMapUniqueNumber(mapId);
    stage.chapterId = player->Get_ChapterID_byMapUniqueNumber(mapId);
    return stage;
}

// --- Difficulties of the story

namespace {

std::string lastTypeKey()
{
    const std::string region = AbsLayer::hub().getRegionString();
    const std::string account = AbsLayer::hub().storedGuestId();
    const Player* player = AbsLayer::player();
    // Region, account and player number together keep players on one device apart; without a
    // player the number is 0.
    return text::format("lastSelectMapType.%s.%s.%lld", region, account, player ? player->profile.uniqueNumber : 0);
}

}

int lastStoryMapType()
{
    const int mapType = engine::settings().getInt(lastTypeKey());
    // A stored number that is no story kind falls back to the first difficulty, so callers need no
    // check of their own.
    return CMapMgr::IsNormalMapType(mapType) ? mapType : CMapInfo::TYPE_STORY;
}

void rememberStoryMapType(int mapType)
{
    engine::settings().setInt(lastTypeKey(), mapType);
}

std::string difficultyRefusal(int chapterId, int mapType)
{
    const Player& player = *AbsLayer::player();
    const int difficulty = CMapMgr::MapInfoType2ChapterDifficultyType(mapType);
    switch (player.storyGate(chapterId, difficulty)) {
    case StoryGate::NeedsLevel:
        return ui::words("ui.error.map.enter.1",
            player.GetBattleChapterInfoMgr()
                ->GetChapterDifficultyInfo(static_cast<std::uint8_t>(chapterId), static_cast<std::uint8_t>(difficulty))
                ->ssOpenLevel);
    case StoryGate::NeedsStars:
        return ui::words(difficulty == 1 ? "ui.error.map.enter.3" : "ui.error.map.enter.4");
    default:
        return {};
    }
}

void showDifficultyPopup(AbsLayer& screen, int chapterId, std::function<void(int mapType)> choose)
{
    constexpr int mapTypes[] = {
        CMapInfo::TYPE_STORY, CMapInfo::TYPE_STORY_DIFFICULTY1, CMapInfo::TYPE_STORY_DIFFICULTY2};
    constexpr engine::Color3 colors[] = {{62, 237, 12}, {242, 160, 32}, {255, 23, 23}};
    constexpr engine::Color3 closed{100, 100, 100};

    const Player* player = AbsLayer::player();
    const auto* chapters = player ? player->GetBattleChapterInfoMgr() : nullptr;
    if (!chapters)
        return;
    screen.pushPopup("MapDifficultySelectPopup.xml");
    engine::Node* root = screen.popupRoot();
    // The index serves as difficulty, as colour and as offset of the three tags: for i = 2 the
    // name is 9002, the condition 9005 and the button kPopupOk + 2.
    for (int i = 0; i < CHAPTER_DIFFICULTY_COUNT; ++i) {
        const int name = 9000 + i;
        const int condition = 9003 + i;
        const int button = ui::kPopupOk + i;
        const auto* info =
            chapters->GetChapterDifficultyInfo(static_cast<std::uint8_t>(chapterId), static_cast<std::uint8_t>(i));
        // Open here means that the table gives a level above 0, not that the player has reached
        // it; the callback has to ask difficultyRefusal for that.
        const bool isOpen = info && info->ssOpenLevel > 0;
        ui::setText(root, {name}, ui::words(text::format("ui.difficulty.%d", i)));
        ui::setText(root, {condition},
            isOpen ? ui::words("ui.guild.raid.view.minlevel", info->ssOpenLevel) : ui::words("ui.comingsoon"));
        for (const int label : {name, condition})
            ui::setColor(root, {label}, isOpen ? colors[i] : closed);
        ui::enable(root, {button}, isOpen);
        screen.onPopup(button, [choose, mapType = mapTypes[i]] { choose(mapType); });
    }
}

// --- Extra clears

void offerExtraClear(AbsLayer& screen, int mapType)
{
    const Player* player = AbsLayer::player();
    if (!player)
        return;
    // Asked again at the press, so that the crystals are compared with the price of that moment
    // and not with the one printed in the question.
    const auto price = [mapType] {
        int crystals = 0;
        AbsLayer::player()->CanSpecialMapTodayClearCountAddition(mapType, crystals);
        return crystals;
    };
    const int bought = player->mapProgress().getTodaySpecialMapAdditionCount(mapType);
    screen.pushMessage("PopupOkCancel.xml", "PopupClearCount_add.xml", ui::words("ui.battle.ask.add", price(), bought));
    screen.onPopup(ui::kPopupOk, [&screen, price, mapType] {
        if (!AbsLayer::player()->HasPoint(POINT_CRYSTAL, price()))
            return screen.makeGoChargeCrystalPopup();
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_MAP_SPECIALMAP_TODAYCLEARCOUNT_ADDITION(
            static_cast<std::int16_t>(mapType));
    });
}
