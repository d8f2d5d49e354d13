// The world map: a page for each chapter with its spots, seen as the road of the story, of the hero maps or of the food
// maps. The next map to play on each road is its frontier.
#pragma once

#include "AbsScene.h"
#include "game/system/adventure/MapInfoEntry.h"
#include "game/system/adventure/MapRoad.h"

#include <map>

class CBattleChapterInfo;
class CMapLinkInfo;
struct ST_MapClear;

class MapLayer : public AbsLayer {
public:
    static int s_idxTargetChapter; // chosen on the chapter screen, to be shown next; -1: none

    void initData(const char* param) override; // "hero", "restaurant", or the story as it was shown last
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    void drawPageviewAtIndex(int index) override;

private:
    struct Road {
        Frontier frontier;
        int page = 0;
        int openChapters() const { return frontier.hasBegun ? frontier.stop.chapter + 1 : 0; }
    };

    Road& road() { return roads_[mapType_]; }
    int page() { return road().page; }
    bool isStory() const;
    const CBattleChapterInfo* chapter(int index) const; // null where the road of this kind doesn't lead
    const CMapInfo* mapBehind(const CMapLinkInfo& button, int mapType) const;

    void readProgress();
    void showMap(float scrollSeconds); // all of it anew
    void showMapType(int mapType);
    void turnTo(int page);
    void scrollToPage(float seconds);
    void showPageDots();
    void showStarReward();
    void comeBack();

    // A big spot is held by a boss and can be played again; a small one is only passed.
    void fillSpot(Node& spot, const CMapLinkInfo& button);
    void fillBigSpot(Node& spot, const CMapInfo* map, const ST_MapClear* clear, bool isOpen);
    void showMissions(Node& marks, const CMapInfo& map);
    void showEventGift(Node& marks, const CMapInfo& map, bool isCleared);
    void markFrontier();

    void pressSpot(Node& button);
    std::string refusal(const CMapInfo& map, const CMapLinkInfo& button); // why its battle can't begin; empty: it can
    void playEpisode();
    void claimStarReward();
    void openChapterScreen(const char* param);

    int mapType_ = CMapInfo::TYPE_STORY;
    std::map<int, Road> roads_; // by map type
    std::vector<engine::RefPtr<Node>> pages_; // of all chapters; the page view holds those of the shown road
    engine::RefPtr<Node> frontierSpot_, arrow_; // stand on the page of the frontier
    MapInfoEnterParam entered_;
};

using MapScene = ScreenScene<MapLayer, SCENE_MAP>;
