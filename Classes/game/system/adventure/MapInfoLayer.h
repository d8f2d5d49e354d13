// One stage before the player commits to it: whom he meets, what falls, how often he may fight today. From here he
// chooses a team, or sweeps a stage of three stars with pass tickets (MapInfoLayerPass.cpp).
#pragma once

#include "AbsScene.h"
#include "data/ItemInfoMgr.h"
#include "game/system/adventure/InfoBubble.h"
#include "game/system/adventure/MapInfoEntry.h"

#include <vector>

class CMapInfo;

class MapInfoLayer : public AbsLayer {
public:
    ~MapInfoLayer() override;
    void initData(const char* param) override; // a MapInfoEnterParam
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    void notifyEnter(bool returning) override;
    bool onBackKey_released() override;
    void callFuncRankUpORUnlockEffectEnd() override;
    int numberOfCellsInTableView(engine::TableView* view) override; // of the sweep's result
    engine::Size tableCellSizeForIndex(engine::TableView* view, int index) override;
    engine::RefPtr<engine::TableCell> tableCellAtIndex(engine::TableView* view, int index) override;
    void cellPressed(engine::TableView* view, engine::TableCell* cell) override;
    void cellReleased(engine::TableView* view, engine::TableCell* cell) override;

private:
    enum Button {
        Reset = 2007002,
        PassMany,
        PassOnce,
        Enter,
        FirstDifficulty, // three buttons: the one of the map's difficulty is shown
        AdvancedTicket = 2007011,
        NormalTicket,
    };
    struct Clears {
        int limit = 0; // a day; 0: none
        int left = 0; // today, at most kMostPasses
    };

    void openStage(); // what depends on the map alone
    const CMapInfo* map() const;
    int mapType() const;
    bool isProvingGround() const;
    Clears clears() const;
    int stamina() const; // for one fight

    void listEnemies();
    void listDrops();
    void fillStage();
    void _refreshUI();
    void showPasses(const Clears& clears);

    Node* ask(const std::string& name, const std::string& title, const std::string& text, const std::string& note = {});
    bool offersMoreClears(); // none are left today
    void enter();
    void askForReset();
    void _selectNormalMapType(int mapType);
    std::string fileOfType(int mapType) const; // of this stage in another difficulty; empty: there is none

    // Sweeping
    int ticketCount(int ticketType) const;
    void passMany();
    void pass(int count);
    void offerTickets(int count);
    bool _eventTicketWarnningCheck(int count); // true: the player is asked first
    void sendPass(int bought, int count);
    void _enable_btn_pass_n_go(bool enable);

    // Its result shows one pass after the other, and what the tickets bring besides.
    void showPassResult();
    void revealNextPass();
    std::vector<ST_Item> itemsOfSection(int section) const;
    void fillPassRow(Node& row, int index);
    void closePassResult();

    MapInfoEnterParam stage_;
    std::vector<MetEnemy> enemies_;
    std::vector<int> drops_; // item ids
    int ticketType_ = ITEM_TICKET;
    int multiPassVipLevel_ = 4;

    struct PassRow {
        enum Kind { Title, Gains, Items }; // and the number of its template
        Kind kind = Title;
        int section = 0;
        int firstItem = 0;
    };
    std::vector<std::vector<ST_Item>> obtained_; // one list a pass
    std::vector<PassRow> passRows_; // of the sections that are shown
    int sentPasses_ = 0; // 0: none is under way
    int levelBeforePass_ = 0;
    int shownSections_ = 0;
    bool isRevealing_ = false;
};

using MapInfoScene = ScreenScene<MapInfoLayer, SCENE_MAP_INFO>;
