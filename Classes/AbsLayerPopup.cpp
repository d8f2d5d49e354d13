/*
 * Keeps a screen's stack of popups: pushPopup builds one from a layout file and puts it on top,
 * popPopup takes the top one off and can let it shrink away, and cb_popPopup detaches it for both.
 * Button actions are stored on the popup's own container by onPopup, inPopup and onPopupBack,
 * where runPopupAction and onKeyReleased find them. They go to whichever popup is on top, so they
 * have to be registered right after the push. The rest fills the popup for leaving the game with
 * tomorrow's rewards and one reminder.
 */
#include "AbsLayer.h"
#include "AbsScene.h"
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/DailyBonusInfoMgr.h"
#include "data/InfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/widget/Menu.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ScreenServices.h"
#include "player/GameDay.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kFirstPopupZ = 3; // above view, menu and bars
constexpr const char* kAppClose = "AppClosePopup.xml";

// What the buttons of a popup do, kept by its container.
struct PopupActions : engine::Object {
    struct Action {
        std::function<void(engine::Node* sender)> run;
        // onPopup sets it and so closes the popup before the action; with inPopup the popup stays
        // open.
        bool closesFirst;
    };
    static PopupActions* of(const engine::Node* popup)
    {
        return popup ? dynamic_cast<PopupActions*>(popup->userObject()) : nullptr;
    }
    static void add(engine::Node* popup, int button, Action action)
    {
        if (!popup)
            return;
        // The first action creates the holder as the container's user object, so the actions are
        // kept with the popup itself. A second action for the same button replaces the first.
        if (!of(popup))
            popup->setUserObject(engine::make<PopupActions>());
        of(popup)->byButton[button] = std::move(action);
    }
    // Shares the map with the button tags, so no button may have the tag -1.
    static constexpr int kBackKey = -1;

    std::map<int, Action> byButton;
};

}

// --- The stack

pugi::xml_document* AbsLayer::pushPopup(const std::string& file, bool flag)
{
    stopTagged(SYSTEM_UI::nTagPlaySysMsg);
    // A popup still marked as closing is finished first: otherwise it could count in the depth
    // below, and menu events would stay ignored.
    if (closingPopup_) {
        std::erase(popups_, closingPopup_);
        if (Node* root = closingPopup_->childByTag(ui::kPopupRoot))
            root->stopAll();
        cb_popPopup();
    }

    const auto container = ui::container(engine::director().visibleSize());
    container->setAnchor(0, 0);
    // Depth follows the number of open popups: the first gets 3, and with two open the next gets
    // 5, above the one at 4.
    add(container, static_cast<int>(popups_.size()) + kFirstPopupZ);
    popups_.emplace_back(container);
    pugi::xml_document* document = layouts().createLayer(container, file, flag);
    engine::director().drawNow(this); // a long handler may follow
    return document;
}

void AbsLayer::popPopup(bool animate)
{
    if (popups_.empty())
        return;
    tutorial().setIsPauseSearchTarget(false);
    layouts().setIsIgnoreMenuEvent(true);
    // This reference keeps the node alive once the stack and the layer let go of it, so that it
    // can still be animated below.
    const engine::RefPtr<Node> popup = popups_.back();
    popups_.pop_back();
    closingPopup_ = popup;
    if (auto* menu = popup->childAs<engine::Menu>({ui::kPopupClose}))
        menu->setEnabled(false);
    // Detaches the popup from this layer, which has to happen before it gets a new parent below,
    // and lets menu events through again.
    cb_popPopup();
    refreshOutdatedShop();

    // What shrinks away takes no input: the popup below is on top already.
    Node* above = engine::director().notificationNode();
    if (!animate || !above)
        return;
    above->add(popup, 10);
    if (Node* root = popup->childByTag(ui::kPopupRoot))
        root->run(engine::scaleTo(0.1f, 0.01f));
    // The root shrinks within 0.1 seconds and the container removes itself after 0.2, so the
    // animation is over before the node goes.
    popup->run(engine::sequence({engine::wait(0.2f), engine::removeSelf()}));
}

void AbsLayer::cb_popPopup()
{
    const engine::RefPtr<Node> popup = std::exchange(closingPopup_, nullptr);
    if (!popup)
        return;
    layouts().setIsIgnoreMenuEvent(false);
    screenServices().restartSystemMessage(*this);
    LayoutManager::enableAllEvent(popup, false);
    remove(popup);
}

void AbsLayer::clearPopup()
{
    cb_popPopup();
    while (!popups_.empty())
        popPopup(false);
}

AbsLayer::Node* AbsLayer::getPopup() const
{
    return popups_.empty() ? nullptr : popups_.back().get();
}

AbsLayer::Node* AbsLayer::getPopupByName(const std::string& name) const
{
    for (const auto& popup : popups_)
        if (popup->name() == name)
            return popup;
    return nullptr;
}

AbsLayer::Node* AbsLayer::popupRoot() const
{
    return ui::find(getPopup(), {ui::kPopupRoot});
}

bool AbsLayer::isTopPopup(const std::string& name) const
{
    return !popups_.empty() && popups_.back()->name() == name;
}

void AbsLayer::closePopupNamed(const std::string& name, bool animate)
{
    if (isTopPopup(name))
        return popPopup(animate);
    // Below the top there is no animation and no change to menu events, only removal. The
    // reference keeps the node valid between erase and remove.
    const engine::RefPtr<Node> popup = getPopupByName(name);
    if (!popup)
        return;
    std::erase(popups_, popup);
    remove(popup);
}

// --- Popups that need no handler of their own

AbsLayer::Node* AbsLayer::pushMessage(
    const std::string& file, const std::string& name, const std::string& text, const std::vector<int>& buttons)
{
    // Null tells that this message is on top already and nothing was pushed, so repeated errors do
    // not pile up.
    if (isTopPopup(name))
        return nullptr;
    pushPopup(file);
    getPopup()->setName(name);
    Node* root = popupRoot();
    ui::setText(root, {ui::kText}, text);
    // An empty list leaves the buttons as the layout has them. Otherwise each child whose tag
    // marks it as a button of the root is shown only if it is listed.
    if (root && !buttons.empty())
        for (const auto& child : root->children())
            if (child->tag() >= ui::kPopupClose && ui::menuPart(child->tag()) == ui::kPopupRoot)
                child->setVisible(std::find(buttons.begin(), buttons.end(), child->tag()) != buttons.end());
    return root;
}

void AbsLayer::onPopup(int buttonTag, std::function<void()> action)
{
    const auto run = [action = std::move(action)](Node*) {
        if (action)
            action();
    };
    PopupActions::add(getPopup(), buttonTag, {run, true});
}

void AbsLayer::inPopup(int buttonTag, std::function<void(Node* sender)> action)
{
    PopupActions::add(getPopup(), buttonTag, {std::move(action), false});
}

void AbsLayer::onPopupBack(std::function<void()> action)
{
    const auto run = [action = std::move(action)](Node*) {
        if (action)
            action();
    };
    // The flag has no effect for this entry, as onKeyReleased runs the action without reading it;
    // the popup stays open unless the action closes it.
    PopupActions::add(getPopup(), PopupActions::kBackKey, {run, false});
}

bool AbsLayer::runPopupAction(Node* sender)
{
    Node* popup = getPopup();
    const auto* known = PopupActions::of(popup);
    // Only a press from inside the top popup counts, so the same tag in the menu or in a popup
    // further down does not trigger the action.
    if (!known || !sender || !sender->isInside(popup))
        return false;
    const auto found = known->byButton.find(sender->tag());
    if (found == known->byButton.end())
        return false;
    // Copied, because popPopup can destroy the container together with the map that holds the
    // action.
    const auto action = found->second;
    if (action.closesFirst)
        popPopup(false);
    if (action.run)
        action.run(sender);
    return true;
}

// --- Back key

void AbsLayer::onKeyReleased(int key)
{
    if ((key != engine::KeyBack && key != engine::KeyBackspace) || !s_bEnableDeviceBackBtn)
        return;
    if (tutorial().IsForcePlaying() || tutorial().isPresentingHero() || layouts().getIsAsyncLoad() || isStoreBusy())
        return;
    if (layouts().isChatModeFull() && layouts().topSceneTag() != SCENE_INIT) // it lies over everything
        return layouts().nextChatMode();
    const engine::RefPtr<AbsLayer> self(this);
    if (onBackKey_released())
        return;

    const Node* foldSideMenu = ui::find(getRightTopMenu(), {23007001});
    if (popups_.empty() && foldSideMenu && foldSideMenu->visible())
        return spreadRightTopMenu(false, 0.01f);

    AbsScene* scene = layouts().getScene();
    // Asked a second time, as the hook may have started loading a scene.
    if (layouts().getIsAsyncLoad() || (scene && scene->childNamed("net_delay_menu_enable")))
        return;
    const int sceneTag = scene ? scene->getSceneTag() : 0;
    // These popups swallow the key. The check comes before the stored back actions, so one
    // registered on them would not run.
    for (const char* name : {"popup_net_error", "popup_net_force_logout", "EquipmentUsePopup.xml",
             "change_region_popup.xml", "change_language_popup.xml", "SelectLanguagePopup.xml"})
        if (isTopPopup(name))
            return;
    if (const auto* known = PopupActions::of(getPopup()); known && known->byButton.count(PopupActions::kBackKey)) {
        const auto back = known->byButton.at(PopupActions::kBackKey).run;
        return back(nullptr);
    }
    if (sceneTag == SCENE_INIT)
        return;
    if (getPopup() && getPopup()->childCount() > 0) {
        if (!isTopPopup("PopupGacha.xml"))
            popPopup(true);
        return;
    }
    // With no popup open the key leaves the scene; only in SCENE_START and SCENE_SYSTEM does it
    // ask whether to quit.
    if (sceneTag != SCENE_START && sceneTag != SCENE_SYSTEM)
        return layouts().CloseScene(true, 1);
    makeAppClosePopup();
}

// --- Leaving the game

namespace {

std::tm gameDay(int daysFromNow)
{
    return gameDate(Player::getCurrentTimeT() + std::time_t{daysFromNow} * kDaySeconds);
}

int attendedToday(const Player& player)
{
    // A reward still waiting counts as attended: day 4 with one waiting gives 5.
    return player.attendance.day + (screenServices().attendanceHasReward() ? 1 : 0);
}

// What the monthly attendance gives tomorrow; type 0 for nothing.
ST_Point attendanceOfTomorrow(const Player& player)
{
    const auto* table = player.GetDailyBonusInfoMgr();
    const std::tm tomorrow = gameDay(1);
    // Counting starts over with the month: on its last day 0 is passed on, otherwise the days
    // attended, such as 5 after five days.
    const bool sameMonth = gameDay(0).tm_mon == tomorrow.tm_mon;
    const auto* bonus = !table ? nullptr
                               : table->GetDailyBonusInfo(static_cast<std::uint8_t>(tomorrow.tm_mon),
                                   static_cast<std::uint8_t>(sameMonth ? attendedToday(player) : 0));
    if (!bonus)
        return {};
    // A level of 0 means no doubling. With a condition of 2 and a value of 50, VIP level 3 gets
    // 100 and VIP level 1 gets 50.
    const int vipLevel = bonus->ucVIPLevelConditionForDoublePointValue;
    const bool isDoubled = vipLevel > 0 && player.GetVIPLevel() >= vipLevel;
    return {bonus->ucPointType, bonus->ssPointValue * (isDoubled ? 2 : 1), bonus->slPointParam};
}

// Seven days for beginners; the day after tomorrow's reward can be the next while today's is still to be taken.
const ST_DailyBonusForBeginnerInfo* beginnerBonusOfTomorrow(const Player& player)
{
    constexpr int days = 7;
    const bool takenToday = screenServices().beginnerRewardTaken(5);
    // With 3 days counted, tomorrow is day 4 if today's reward is taken, and day 5 if it is still
    // open; the table is read from 0, so that asks for 3 or 4. With 6 counted and today's open,
    // day 8 is past the end and there is no reward.
    const int next = player.attendance.beginnerDays + (takenToday ? 1 : 2);
    const auto* table = player.GetDailyBonusInfoMgr();
    if (!table || next > days)
        return nullptr;
    return table->GetDailyBonusForBeginnerInfo(static_cast<std::uint8_t>(next - 1));
}

}

void AbsLayer::fillAttendanceBox(Node* dialog)
{
    const ST_Point reward = attendanceOfTomorrow(*player());
    switch (reward.type) {
    case POINT_ITEM:
    case POINT_STAMINA:
    case POINT_CRYSTAL:
    case POINT_GAME_MONEY:
    case POINT_PLAYER_EXP:
    case POINT_HERO:
        break;
    default:
        return;
    }
    ui::showReward(ui::find(dialog, {10000}), reward);
    const std::string what = text::format("%s %d%s ", ui::pointName(reward), int{reward.value}, ui::words("ui.count"));
    ui::setRichText(dialog, {30000, 9000}, {{what, ui::kGreen}, {ui::words("ui.tomorrow.give"), ui::kWhite}}, 26);
}

void AbsLayer::fillBeginnerBox(Node* dialog)
{
    const auto* bonus = beginnerBonusOfTomorrow(*player());
    Node* box = ui::find(dialog, {20000});
    ui::show(box, {}, bonus);
    if (!bonus)
        return;
    ST_Point reward;
    if (bonus->ucPointType <= POINT_TYPE_MAX && bonus->siPointValue != 0)
        reward = {bonus->ucPointType, bonus->siPointValue, bonus->siPointParam.empty() ? 0 : bonus->siPointParam[0]};
    const std::string what = _makeRewardBox(box, reward, bonus->ucResType);
    ui::setRichText(dialog, {40000, 9000}, {{what + " ", ui::kGreen}, {ui::words("ui.tomorrow.give"), ui::kWhite}}, 24);
}

void AbsLayer::makeAppClosePopup()
{
    if (isTopPopup(kAppClose))
        return;
    pushPopup(kAppClose);
    Node* root = popupRoot();
    if (ui::isFeatureOff("ios_review_mode"))
        for (const int community : {22007003, 22007004})
            ui::hide(root, {community});
    std::string reminder;
    getClosingment(reminder);
    ui::setText(root, {10000, 10000, 9000}, reminder);
    if (!player() || player()->profile.uniqueNumber == 0)
        return;
    // On the 1st with 30 days attended, 1 < 30 stops here.
    if (gameDay(0).tm_mday < attendedToday(*player()))
        return; // last month's count: tomorrow's reward is not known yet
    Node* rewards = ui::find(root, {10000, 20000});
    fillAttendanceBox(rewards);
    fillBeginnerBox(rewards);
}

namespace {

std::string teamLevelReminder(const Player& player)
{
    const auto* table = player.GetPlayerInfoMgr();
    const auto* level = table ? table->GetPlayerLevelInfo(static_cast<std::int16_t>(player.purse.level)) : nullptr;
    if (!level || player.purse.level >= table->GetMaxLevel() || level->slNeedExp <= 0)
        return {};
    const std::int64_t gained = player.purse.exp - level->slAccrueExp;
    // Compares in whole numbers for 80 percent: with 500 needed, 400 gained gives 4000 >= 4000 and
    // a reminder that 100 are missing.
    return gained * 10 >= std::int64_t{level->slNeedExp} * 8
        ? ui::words("ui.AppClose.teamexp", level->slNeedExp - gained)
        : "";
}

// The first hero who lacks one piece only.
std::string equipmentReminder(const Player& player)
{
    constexpr int equipped = 4;
    const CharacterMgr& heroes = player.characters();
    for (int i = 0; i < heroes.GetCharacterCount(); ++i) {
        const ST_Character& hero = heroes.GetCharacterList()[i];
        int items[kEquipSlots] = {};
        int states[kEquipSlots] = {};
        if (!player.Get_character_equiped(hero.id, items, states)
            || std::count(states, std::end(states), equipped) != kEquipSlots - 1)
            continue;
        const auto slot = std::find_if(states, std::end(states), [](int state) { return state != equipped; }) - states;
        const std::string item = ui::itemName(items[slot]);
        const std::string name = ui::heroName(hero.id);
        // An unknown item or hero name ends the search with an empty text, and getClosingment goes
        // on to the next reminder.
        return item.empty() || name.empty() ? "" : ui::words("ui.AppClose.heroitem", item, name);
    }
    return {};
}

// The first hero who can be summoned with up to three more soul stones.
std::string soulStoneReminder(const Player& player)
{
    const auto* heroes = player.GetCharacterInfoMgr();
    if (!heroes)
        return {};
    for (const ST_CharacterInfo& hero : heroes->GetCharacterInfoList()) {
        if (hero.slSoulUniqueNumber == 0 || player.HasCharacter(hero.slCharacterUniqueNumber))
            continue;
        int stone = 0;
        int owned = 0;
        EvolutionParam param;
        player.ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(hero.slCharacterUniqueNumber, stone, owned, param);
        // With 10 needed, 7 to 9 owned qualify; with 10 the hero lacks none and is passed over.
        if (owned < param.needed && owned >= param.needed - 3)
            return ui::words("ui.AppClose.heroston", param.needed - owned, ui::heroName(hero.slCharacterUniqueNumber));
    }
    return {};
}

std::string skillPointReminder(const Player& player)
{
    const int points = player.GetCurrentSkillPoint();
    return points > 0 ? ui::words("ui.AppClose.skillpoint", points) : "";
}

}

void AbsLayer::getClosingment(std::string& out)
{
    out.clear();
    if (const Player* owner = player()) {
        // The list is in order of priority: the first reminder with a text wins and the later ones
        // are not worked out.
        for (const auto reminder : {teamLevelReminder, equipmentReminder, soulStoneReminder, skillPointReminder})
            if (out = reminder(*owner); !out.empty())
                return;
        if (screenServices().dailyQuestReminder(out) && !out.empty())
            return;
    }
    out = ui::words("ui.AppClose.normal");
}

std::string AbsLayer::_makeRewardBox(Node* box, const ST_Point& reward, int specialDay)
{
    std::string what;
    // A special day goes before a hero, and a hero before other rewards. 0 names none of the three
    // parts, so with nothing to give all are hidden.
    const int kind = specialDay > 0 ? 30000 : reward.type == POINT_HERO ? 20000 : reward.type != POINT_NONE ? 10000 : 0;
    ui::showOnly(box, {}, kind, {10000, 20000, 30000});
    if (specialDay > 0) {
        if (auto* picture = ui::find<Sprite>(box, {30000, 8000})) {
            LayoutManager::setTextureImage(
                picture, text::format("Kelda/ko/image/mask/icon_7days_reward%d.png", specialDay));
            what = ui::words(text::format("ui.7days_reward.%d", specialDay));
        }
    } else if (reward.type == POINT_HERO) {
        if (Node* hero = ui::find(box, {20000})) {
            ui::showReward(hero, reward);
            what = ui::heroName(reward.param);
        }
    } else if (reward.type != POINT_NONE) {
        if (Node* other = ui::find(box, {10000})) {
            ui::showReward(other, reward);
            what = text::format("%s x%d", ui::pointName(reward), int{reward.value});
        }
    }
    ui::setText(box, {ui::kText}, what);
    return what;
}
