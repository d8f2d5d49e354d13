// The toolbox of a screen's author: what a layout has built is found by its tags and filled in one line. Whatever a
// layout lacks is left out, so nothing here minds a null node or a missing tag.
//
//     ui::setText(popupRoot(), {10000, 9000}, ui::words("ui.guild.membercount", guild.memberCount));
//     ui::show(getView(), {10000, 8001}, isNew);
//     ui::fillTable(getView(), {10000, 500000}, quests_.size(), [this](Node& row, int i) { fillQuest(row, quests_[i]);
//     });
#pragma once

#include "data/Records.h"
#include "engine/action/Action.h"
#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widget/ScrollView.h"
#include "lib/TextFormat.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

struct ST_PlayerBasic;
namespace engine {
class Armature;
}

namespace ui {

using engine::Node;
using Path = std::initializer_list<int>;

// --- A button's tag is its menu's and its own: 22007002 is button 7002 of menu 22000000.

constexpr int menuPart(int tag)
{
    return tag / 1000000 * 1000000;
}

inline constexpr int kPopupRoot = 22000000;
inline constexpr int kPopupClose = 22007001;
inline constexpr int kPopupOk = 22007002;
inline constexpr int kPopupSecond = 22007003;
inline constexpr int kBackButton = 1007000;
inline constexpr int kText = 9000;
inline constexpr int kRowContent = 10000;

// --- Finding

Node* find(const Node* root, Path path); // an empty path is the root itself
template <class T>
T* find(const Node* root, Path path)
{
    return dynamic_cast<T*>(find(root, path));
}

// --- Filling

std::string defaultFont(); // of the locale
std::string localized(const std::string& key);
template <class... Args>
std::string words(const std::string& key, Args... args) // a text of the string table with its values
{
    return text::format(localized(key), args...);
}

void setText(Node* root, Path path, const std::string& text); // labels of every kind, and edit boxes
std::string textAt(const Node* root, Path path);
bool isFeatureOff(const std::string& feature); // "social", "ios_review_mode" ...: the data hides it
struct ColoredText {
    std::string text;
    engine::Color3 color;
};
inline constexpr engine::Color3 kWhite{255, 255, 255};
inline constexpr engine::Color3 kGreen{0, 255, 0};
// A rich text in the font of the locale.
void setRichText(Node* root, Path path, const std::vector<ColoredText>& parts, float fontSize);
void setLine(Node* root, Path path, const std::string& text); // what fits the label's box in one line
void setNumber(Node* root, Path path, std::int64_t number); // 1,234,567
void setColor(Node* root, Path path, engine::Color3 color);
void show(Node* root, Path path, bool visible = true);
inline void hide(Node* root, Path path)
{
    show(root, path, false);
}
void showOnly(Node* root, Path path, int tag, std::initializer_list<int> among); // one of several pages
void chooseTab(Node* root, Path path, int firstTag, int count, int open); // the open tab can't be pressed
void setPicture(Node* root, Path path, const std::string& file); // of the locale
void setMaskPicture(Node* root, Path path, const std::string& baseName);
void setGrey(Node* root, Path path, bool grey = true); // pictures that a layout calls EFFSPRITE
void setBar(Node* root, Path path, double value, double whole); // gauges grow from the left
void enable(Node* root, Path path, bool enabled); // action buttons and menus
void toast(Node* root, Path path, const std::string& text);

// --- A choice of one: row i of the list has the tag (i + 1) * 10000 and a check mark

Node* choiceRow(const Node* list, int index);
void toggleChoice(Node* list, int index); // marks it alone, or takes its mark away
int chosenRow(const Node* list); // -1: none

// --- Tables: rows come from the template in the layout

using FillRow = std::function<void(Node& row, int index)>;
engine::TableView* fillTable(Node* root, Path path, std::size_t count, FillRow fill); // anew, from the first row
engine::TableView* refillTable(Node* root, Path path, std::size_t count, FillRow fill); // stays where it is scrolled
int rowOf(const Node* sender); // the row that a pressed button stands in; -1: none
Node* rowContent(engine::TableCell* cell);

// --- Boxes

// Where a box keeps its pictures and its count. A tag of 0: it has none.
struct RewardTags {
    int face = 8000; // of an item or a hero
    int frame = 8001;
    int mark = 8002;
    int icon = 8003; // of any other point
    int back = 8004;
    int count = kText;
    bool large = false;
};
void showReward(Node* box, const ST_Point& reward, const RewardTags& tags = {}); // type 0 hides the box
std::string pointName(const ST_Point& point); // of the item, the hero or the kind of point
std::string itemName(int itemId);
std::string heroName(int heroId);
std::string vipName(int vipLevel);
void showItem(Node* box, int itemId, const RewardTags& tags = {});
void showHero(Node* box, const ST_Character& hero); // 8000 face, 8001 frame, 8002 stars, 9004 level

struct PlayerTags {
    int face = 8000;
    int frame = 8001;
    int level = 9000;
    int name = 9001;
};
void showPlayer(Node* row, const ST_PlayerBasic& player, const PlayerTags& tags = {});

// --- Moving, to be noticed

engine::RefPtr<engine::Action> shake(); // along x, once; ends where it began
engine::RefPtr<engine::Action> bob(); // down and up, forever
engine::RefPtr<engine::Armature> makeFigure(const std::string& name); // of Kelda/image/animation/; null: missing
void blink(Node* root, Path path, bool on, std::uint8_t from = 20); // glows between 20 and 150; off: hidden

// --- Waiting

void spin(Node* node); // forever
void stopSpinning(Node* node);
void showSpinner(Node* root, Path path, bool visible);
engine::RefPtr<engine::ColorLayer> dimmer(std::uint8_t opacity = 150); // as large as the window, with a spinner
engine::RefPtr<engine::Sprite> container(engine::Size size); // an empty picture that holds a screen's parts

} // namespace ui
