// The restaurant. The chef cooks foods from ingredients: one is chosen, its six places are filled, it cooks, and it
// must be taken before it spoils. Beside him somebody trades: see RestaurantExchange.
#pragma once

#include "AbsScene.h"
#include "game/system/items/ItemGuide.h"
#include "game/system/social/RestaurantExchange.h"

class CustomActionButton;
struct ST_RestaurantFoodInfo;

class RestaurantLayer : public AbsLayer {
public:
    enum CookingState : std::uint8_t { IDLE, COOKING, READY, SPOILED };
    struct ST_RestaurantFood_Display {
        std::uint8_t food = 0;
        CookingState state = IDLE;
    };

    static void install();
    static bool hasNotiFood(); // something is ready, or spoiled

    RestaurantLayer();
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    bool onBackKey_released() override;

    static void initDisplayData(std::vector<ST_RestaurantFood_Display>& list);
    void reloadData();

protected:
    ~RestaurantLayer() override;

private:
    const ST_RestaurantFoodInfo* food() const; // the selected one

    // The chef and his list
    void showRestaurantChefPopup();
    void updateRestaurantChefPopup(bool resetOffset);
    void closeRestaurantChefPopup();
    void fillFood(Node& row, int index);
    void fillIngredients(Node& row, int foodId);
    CookingState update_timerText(const ST_RestaurantFoodInfo& info, Node& row, CookingState shown);
    void schedule_updateTimer();
    void pressFood(int row);
    void chefSays(int line);
    void showRevivalQuestion();
    void showGetRewardPopup();
    void takeReward(int kind, int amount);

    // One food and its ingredients
    void showRestaurantMakeFoodPopup();
    void updateRestaurantMakeFoodPopup();
    void fillPlace(Node& place, int slot);
    void showItemInfoPopup(int slot);
    void refreshUse();
    void refreshIngredient();
    void showUseItemForFoodEffect();
    void makeFood();
    void showQuickCookingStart(const std::map<int, int>& parts, std::int64_t money);
    void showQuickCookingStartNeedItemInfoPopup();
    std::vector<ST_Point> missingIngredients() const;

    void onCookingStarted();
    void onRewardReceived(const Packet& packet);
    void showEvent(int action);

    ItemGuide guide_;
    RestaurantExchange exchange_;
    std::vector<ST_RestaurantFood_Display> foods_;
    int food_ = 0; // selected
    int slot_ = 0; // of its ingredients, selected
    std::string event_;
};

using RestaurantScene = ScreenScene<RestaurantLayer, SCENE_RESTAURANT>;
