// The heroes of the game: those whom the player has, with their growth, and those who can be won with soul stones. A
// tap opens the hero's info popup, where all growth begins. What a growth action asks, sends and shows stands in a
// class of its own: see HeroGrowth.h.
// Each section is implemented in the file it names.
#pragma once

#include "AbsScene.h"
#include "game/system/heroes/HeroCollection.h"
#include "game/system/heroes/HeroGrowth.h"
#include "game/system/items/ItemGuide.h"

class Query;
struct EvolutionParam;

class CharacterListLayer : public AbsLayer {
public:
    // CharacterListLayerServices.cpp: for who doesn't know this screen
    static void install();
    static void loadEffects(bool load);
    static bool hasNotice(); // a hero can put something on, rise or be summoned

    CharacterListLayer();
    void initData(const char* purpose) override; // "result": opens with the experience items
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;
    bool onBackKey_released() override;

    // --- For the growth classes

    static constexpr const char* kInfoPopup = "CharacterInfoPopup.xml";

    int heroId() const { return heroId_; } // the one whom the player chose last
    const ST_Character* hero() const; // null: not the player's yet
    void heroesChanged(); // someone has joined or grown: the list is sorted again
    void refreshList(); // the same heroes, drawn anew where the list is scrolled
    void settle(const std::function<void()>& goOn); // pays first what was chosen: whatever follows may need the gold

    ItemGuide& guide() { return guide_; } // tells how to get an item, or a list of missing ones

    // CharacterListLayerInfo.cpp: the info popup
    void showCharacterInfoPopup(int heroId);
    void updateCharacterInfoPopup(); // after every change of the hero or the purse; nothing while it is closed
    void closeCharacterInfoPopup(); // once nothing holds it back
    Node* infoPopup() const; // null while it is closed
    bool showsSkills() const { return showsSkills_; } // in its right pane, else the stat sheet
    void say(const std::string& text); // a toast on the info popup
    Node* subStarRow() const; // its buttons 7007002 and on are the steps to the next star; null without steps
    void showStones(int owned, const EvolutionParam& next); // also for a preview
    void showWildStones(int count);
    int gearItem(int slot) const; // what belongs there at the hero's grade

private:
    // The list
    void setList(const std::vector<int>& ids);
    void fillHeader();
    void fillTable(bool fromTop);
    void fillCard(Node& card, int heroId);
    void fillOwned(Node& card, const ST_Character& hero);
    void fillStranger(Node& card, int heroId);
    void fillGear(Node& card, const ST_Character& hero);
    bool pressTab(int tag);
    void showTab(int open);
    const std::vector<int>& heroesOf(int tab) const;
    void tapCard(const Node& button);

    // CharacterListLayerInfo.cpp
    bool pressInInfo(int tag);
    void showNextHero(int step);
    void fillPortrait(Node& info);
    void fillBasics(Node& info);
    void fillGrade(Node& info);
    void fillSubStars(Node& info);
    void fillEvolution(Node& info);
    void fillEquipment(Node& info);
    void fillGearPlace(Node& place, int slot, int itemId, int state, bool isShort);
    void fillRightPane(Node& info);
    void fillStatSheet(Node& pane);

    // CharacterListLayerGuide.cpp: what the tutorial asks
    void answerTutorial();
    Node* cardButton(int heroId) const;
    int heroOfButton(const Node& button) const;
    Node* gearButton(int itemId) const;
    Node* skillButton(int skillId) const;

    ItemGuide guide_;
    std::vector<std::unique_ptr<HeroGrowth>> growth_;
    HeroCollection heroes_;
    std::vector<int> list_; // as shown: one of the collection's
    int tab_ = 0;
    std::string purpose_;
    int heroId_ = 0;
    bool showsSkills_ = true;
};

using CharacterListScene = ScreenScene<CharacterListLayer, SCENE_CHARACTER_LIST>;
