// The top bar, the buttons that mean the same on every screen, and the popups of a lost connection.
#include "AbsLayer.h"
#include "GameContext.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/text/RichText.h"
#include "lib/CLocalTimer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "platform/JavaEvent.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

constexpr int kStaminaButton = 1007005;
constexpr const char* kRechargeClock = "schedule_updateWingChargeTime";
// The popup gets this name in tellKickOut; showNetworkErrorPopup searches for it and a row of
// kAnswers matches its button by it, so all three have to use this constant.
constexpr const char* kKickOut = "kickout_popup.xml";

const ST_PlayerLevelInfo* levelOf(const Player& player)
{
    const auto* table = player.GetPlayerInfoMgr();
    return table ? table->GetPlayerLevelInfo(static_cast<std::int16_t>(player.purse.level)) : nullptr;
}

// --- Top bar

// Whether a value differs from the one shown last, on whatever screen; from now on it is the one shown last.
template <class Value>
bool isNews(Value now, Value (GameContext::*shown)() const, void (GameContext::*remember)(Value))
{
    GameContext& hub = AbsLayer::hub();
    if ((hub.*shown)() == now)
        return false;
    (hub.*remember)(now);
    return true;
}

void pop(Node* label)
{
    if (label)
        label->run(engine::sequence({engine::scaleTo(0.2f, 1, 1.5f), engine::scaleTo(0.1f, 1, 1)}));
}

// The name marks the running effect: updateTopMenuData comes here at every refresh, and without
// the check on the child each refresh would lay one more loop over the icon.
void glint(Node* icon, const char* motion, const char* name)
{
    if (!icon || icon->childNamed(name))
        return;
    if (const auto effect = effects().startLoop("e/effect_main_ui.xml", motion))
        icon->add(effect, 0, name);
}

// More than the maximum stands out in blue.
void showSurplus(Node* group, int stamina, int maximum)
{
    constexpr const char* font = "f/NanumGothicBold.ttf";
    constexpr float size = 26;
    auto* rich = ui::find<engine::RichText>(group, {9001});
    auto* measure = ui::find<engine::Label>(group, {9004});
    if (!rich || !measure)
        return;
    const std::string whole = text::format("/%d", maximum);
    rich->removeAllElements();
    rich->append(engine::make<engine::RichTextElement>(
        1, engine::Color3{0, 162, 232}, 255, std::to_string(stamina), font, size));
    rich->append(engine::make<engine::RichTextElement>(2, ui::kWhite, 255, whole, font, size));
    // Label 9004 gets the same text to supply the width. With its x at 100 and a width of 80 the
    // coloured text is put at 100 - 0.65 * 80 = 48.
    measure->setText(std::to_string(stamina) + whole);
    rich->setX(measure->x() - 0.65f * measure->width());
    rich->setVisible(true);
}

// Expects labels 9000 and 9001 both hidden, as updateTopMenuData leaves them, and shows one of the
// two: with a maximum of 120, a stamina of 120 goes to the plain label and 121 to the coloured
// one.
void showStamina(Node* group, const Player& player, int maximum)
{
    const int stamina = player.GetCurrentStamina();
    const bool isSurplus = stamina > maximum;
    if (isSurplus) {
        showSurplus(group, stamina, maximum);
    } else {
        ui::setText(group, {9000}, text::format("%d/%d", stamina, maximum));
        ui::show(group, {9000});
    }
    glint(ui::find(group, {8000}), "wing", "wing");

    // Screens that count medals instead show their mark beside the number.
    const auto isShown = [group](int mark) {
        const Node* node = ui::find(group, {mark});
        return node && node->visible();
    };
    // Each isNews call also stores its value, so the results are joined with |=, which evaluates
    // the right side every time. A short-circuiting || would skip the later calls and let the
    // number jump at the next refresh for an old change.
    bool changed = isNews(stamina, &GameContext::getOldWing, &GameContext::setOldWing);
    if (isShown(8002))
        changed |= isNews(player.purse.towerMedals, &GameContext::getOldTowerPoint, &GameContext::setOldTowerPoint);
    if (isShown(8001))
        changed |= isNews(player.purse.pvpMedals, &GameContext::getOldPVP1Point, &GameContext::setOldPVP1Point);
    if (changed)
        pop(ui::find(group, {isSurplus ? 9001 : 9000}));
}

// Needs a player with a level table, which is dereferenced below without a check; the level row
// passed in comes from levelOf, which finds none when the table is missing.
void showProfile(Node* group, const Player& player, const ST_PlayerLevelInfo& level)
{
    const int vipLevel = player.GetVIPLevel();
    ui::show(group, {8004}, vipLevel > 0);
    ui::setText(group, {9001}, vipLevel > 0 ? std::to_string(vipLevel) : "");
    ui::setText(group, {9003}, std::to_string(player.purse.level));
    ui::setLine(group, {9004}, player.profile.nickName);
    ui::setPicture(group, {8002}, text::format("Kelda/image/face/a%d.png", player.profile.profileImage));
    ui::setMaskPicture(group, {8003}, text::format("Kelda/image/mask/frame_profile_%d", player.profile.frameIndex));

    // Experience is a running total, so what earlier levels took is subtracted: a total of 1250
    // with 1000 accrued and 500 needed fills the bar to 250 of 500 and reads 250/500.
    const std::int64_t gained = player.purse.exp - level.slAccrueExp;
    ui::setBar(group, {10000, 8001}, static_cast<double>(gained), level.slNeedExp);
    if (player.purse.level >= 1 && player.purse.level <= player.GetPlayerInfoMgr()->GetMaxLevel())
        ui::setText(group, {10000, 9000}, text::format("%lld/%d", gained, level.slNeedExp));
}

}

// Ignores its argument, so a call with a packet and a plain call with null have the same effect.
// Gold and crystals come first because they need no level table; stamina and profile are left out
// when there is no row for the player's level.
void AbsLayer::updateTopMenuData(const Packet*)
{
    Node* bar = ui::find(getMenu(), {10000});
    const Player* owner = player();
    if (!bar || !owner)
        return;
    Node* gold = ui::find(bar, {30000, 10000, 10000});
    ui::setNumber(gold, {9000}, owner->purse.gameMoney);
    if (isNews(owner->purse.gameMoney, &GameContext::getOldGameMoney, &GameContext::setOldGameMoney))
        pop(ui::find(gold, {9000}));
    glint(ui::find(gold, {8000}), "coin", "gold");

    Node* crystals = ui::find(bar, {30000, 20000, 10000});
    ui::setNumber(crystals, {9000}, owner->purse.crystals);
    if (isNews(owner->purse.crystals, &GameContext::getOldCrystal, &GameContext::setOldCrystal))
        pop(ui::find(crystals, {9000}));
    glint(ui::find(crystals, {8000}), "crystal", "crystal");

    Node* stamina = ui::find(bar, {30000, 30000, 10000});
    // Both stamina labels are hidden before the level is looked up, so without a level row no old
    // number stays on the bar, and showStamina has to show just the one it fills.
    ui::hide(stamina, {9000});
    ui::hide(stamina, {9001});
    const ST_PlayerLevelInfo* level = levelOf(*owner);
    if (!level)
        return;
    showStamina(stamina, *owner, level->ssStaminaMax);
    if (auto* button = ui::find<CustomActionButton>(stamina, {kStaminaButton})) {
        button->setRepeatTimes(0.3f, 0.06f);
        button->setActionData(
            0, this,
            [this](int event, int value, CustomActionButton* sender) { actionCallback_Wing(event, value, sender); },
            true);
    }
    showProfile(ui::find(bar, {10000, 10000}), *owner, *level);
}

// Turns the stamina group into a counter for another amount: gold and crystals disappear, and so
// does the stamina button. The base refresh writes stamina into the same label 9000, so the amount
// has to be set after it.
void AbsLayer::showOnlyPurse(int icon, std::int64_t amount)
{
    Node* bar = ui::find(getMenu(), {10000, 30000});
    for (const int other : {10000, 20000})
        ui::hide(bar, {other});
    Node* purse = ui::find(bar, {30000, 10000});
    for (const int part : {kStaminaButton, 8006, 8000, 9001})
        ui::hide(purse, {part});
    for (const int part : {icon, 9000})
        ui::show(purse, {part});
    ui::setNumber(purse, {9000}, amount);
}

// --- Stamina button: a press buys, holding it tells when the next point comes

void AbsLayer::actionCallback_Wing(int action, int, Node*)
{
    if (tutorial().IsForcePlaying())
        return;
    switch (action) {
    case CustomActionButton::Released:
        if (ignoresMenuEvents_)
            return; // another screen took over while the finger was down
        makeChargeWingPopup();
        return ShowMultiBannerPopup(BANNER_STAMINA_CHARGE, 0, 0);
    // The long press and its release form a pair that opens and closes the bubble; a release after
    // holding has its own code and so does not open the charge popup.
    case CustomActionButton::LongPress:
        return _showWingChargeInfoPopup(true);
    case CustomActionButton::ReleasedAfterLongPress:
        return _showWingChargeInfoPopup(false);
    default:
        return;
    }
}

void AbsLayer::_showWingChargeInfoPopup(bool show)
{
    if (tutorial().IsForcePlaying())
        return;
    ui::show(getMenu(), {10000, 40000}, show);
    // Cancelled before the check on show, so closing ends the clock and a second opening does not
    // start another beside it.
    cancel(kRechargeClock);
    if (!show)
        return;
    every(kRechargeClock, 1, [this](float dt) { schedule_updateWingChargeTime(dt); });
    schedule_updateWingChargeTime(0);
}

void AbsLayer::schedule_updateWingChargeTime(float)
{
    Node* bubble = ui::find(getMenu(), {10000, 40000});
    const Player* owner = player();
    const ST_PlayerLevelInfo* level = owner ? levelOf(*owner) : nullptr;
    // Ends its own timer when the bubble, the player or the level row is gone. A level row exists
    // only with a player, so owner needs no check further down.
    if (!bubble || !level)
        return cancel(kRechargeClock);

    std::tm clock{};
    CLocalTimer::getTM_DeviceTimeTsync2ServerTM(clock);
    const auto setLine = [bubble](int label, const char* key, const std::string& value) {
        ui::setText(bubble, {label}, ui::localized(key) + ": " + value);
    };
    setLine(9000, "ui.main.wing.current", text::format("%02d:%02d:%02d", clock.tm_hour, clock.tm_min, clock.tm_sec));

    const auto [period, untilNext, untilFull] = owner->staminaTimes();
    // Times are in seconds: 125 until the next point is shown as 02:05.
    setLine(9001, "ui.main.wing.remain.time", text::format("%02d:%02d", untilNext / 60, untilNext % 60));
    setLine(9002, "ui.main.wing.charge.time", GetTimeString(untilFull, 3, true, 0));
    setLine(9003, "ui.main.wing.charge.gap",
        text::format("%d%s %d%s", period / 60, ui::localized("ui.time.minute"), 0, ui::localized("ui.time.second")));
    updateTopMenuData(nullptr);
}

// --- Buttons of the top bar and of the side menu

bool AbsLayer::topMenuCallback(Node* sender)
{
    switch (sender->tag()) {
    case 1007003:
        goChargeGamemoneyPopup();
        ShowMultiBannerPopup(BANNER_GOLD_CHARGE, 0, 0);
        return true;
    case 1007004:
        makeChargeCrystalPopup("Normal");
        ShowMultiBannerPopup(BANNER_CRYSTAL_CHARGE, 0, 0);
        return true;
    case 1007006:
        layouts().nextChatMode();
        return true;
    default:
        return false;
    }
}

bool AbsLayer::righttopMenuCallback(Node* sender)
{
    constexpr float quick = 0.01f;
    constexpr int firstScreen = 23007004;
    // The order has to follow the tags from firstScreen on: 23007006 gives index 2,
    // SCENE_DAILY_QUEST. A new case below needs an entry here, or the index runs past the end.
    constexpr int screens[] = {SCENE_CHARACTER_LIST, SCENE_EQUIPMENT, SCENE_DAILY_QUEST, SCENE_MISSION};
    switch (const int tag = sender->tag()) {
    case 23007001:
    case 23007003:
        spreadRightTopMenu(false, quick);
        return true;
    case 23007002:
        spreadRightTopMenu(true, quick);
        return true;
    case 23007004:
    case 23007005:
    case 23007006:
    case 23007007:
        layouts().RunSideMenu(screens[tag - firstScreen]);
        return true;
    case 23007008:
        spreadRightTopMenu(false, quick);
        makeSettingPopup();
        return true;
    default:
        return false;
    }
}

// --- Lost connection, kick-out

void AbsLayer::showNetworkErrorPopup(bool gameServer)
{
    if (getPopupByName(kKickOut)) // its button starts the game anew
        return;
    pushMessage("PopupNetworkError.xml", gameServer ? "gameserver_ConnectFail.xml" : "frontserver_ConnectFail.xml",
        ui::words(gameServer ? "ui.network.ConnectFail.GameServer" : "ui.network.ConnectFail.FrontServer"));
    // Registers an empty action for the back key, which onKeyReleased finds and runs instead of
    // closing the popup. If pushMessage found the same message on top already, this sets the same
    // entry on it again.
    onPopupBack(nullptr); // without its button the game would stay cut off
}

static void tellKickOut(AbsLayer& layer, std::uint8_t kind)
{
    constexpr const char* reasons[] = {"", "ui.app.update.kickout", "ui.patch.kickout", "ui.maintenance.kickout"};
    // Cleared first, so checkAppOrPatchKickOut does not raise the same kick-out a second time.
    AbsLayer::hub().setKickOutType(0);
    tutorial().onNetworkConnectFail();
    // Kinds 1 to 3 have a text of their own; from 4 on the message opens with an empty text, so
    // the player still gets the button to start again.
    layer.pushMessage(
        "PopupNetworkError.xml", kKickOut, kind < std::size(reasons) ? ui::words(reasons[kind]) : "");
    layer.onPopupBack(nullptr);
}

void AbsLayer::showKickOutPopup(std::uint8_t kind)
{
    constexpr int openingOfNewAccounts = 1;
    // An account with any other permission than 0 is left alone: nothing is shown and nothing is
    // kept for later.
    if (hub().getAccountPermission() != 0)
        return;
    // During a battle or tutorial group 1 the kind is only stored; checkAppOrPatchKickOut raises
    // the message once it is called outside a battle.
    if (hub().getIsInLuaBattle() || tutorial().getCurGroupType() == openingOfNewAccounts)
        return hub().setKickOutType(kind);
    tellKickOut(*this, kind);
}

// True when a waiting kick-out was raised now; 0 means that none waits, and in a battle it stays
// stored for a later call.
bool AbsLayer::checkAppOrPatchKickOut()
{
    const std::uint8_t kind = hub().getKickOutType();
    if (kind == 0 || hub().getIsInLuaBattle())
        return false;
    tellKickOut(*this, kind);
    return true;
}

// --- Buttons of the popups that every screen can open

namespace {

void startAgain(AbsLayer&)
{
    layouts().GoInitScene(false);
}

void reconnect(AbsLayer& layer)
{
    if (tutorial().getIsStopedWithError())
        startAgain(layer);
    else
        AbsLayer::hub().Network_Connect_Retry();
}

void openTickets(AbsLayer& layer)
{
    layer.makeChargeCrystalPopup("Duration");
}

// The popup closes before its button acts.
constexpr struct {
    const char* popup;
    // A row applies only if popup name and tag both match, so one tag can mean different things in
    // different popups, and one popup can have several rows.
    int button;
    void (*act)(AbsLayer& layer);
} kAnswers[] = {
    {"frontserver_ConnectFail.xml", 22007002, startAgain},
    {kKickOut, 22007002, startAgain},
    {"change_language_popup.xml", 22007002, startAgain},
    {"gameserver_ConnectFail.xml", 22007002, reconnect},
    {"GoChargeGamemoney_PopupOkCancel.xml", 22007002, [](AbsLayer& layer) { layer.chargeGoldOrOfferCrystals(); }},
    {"GoChargeGamemoney_PopupOkCancel.xml", 22007009, openTickets},
    {"GoChargeCrystal_PopupOkCancel.xml", 22007002, [](AbsLayer& layer) { layer.makeChargeCrystalPopup("Normal"); }},
    {"GoChargeCrystal_PopupOkCancel.xml", 22007010, openTickets},
    {"GoChargeWing_PopupOkCancel.xml", 22007002, [](AbsLayer& layer) { layer.makeChargeWingPopup(); }},
    {"GoChargeWing_PopupOkCancel.xml", 22007008, openTickets},
    {"AppClosePopup.xml", 22007002, [](AbsLayer&) { tellJava(JavaEvent::Quit); }},
    {"PurchaseNotice_PopupOkCancel.xml", 22007002, [](AbsLayer& layer) { layer.buyCrystal(); }},
    {"PopupRewardItem.xml", 22007002, [](AbsLayer&) {}},
};

// Popups with many buttons; what a handler leaves alone may still be the close button.
constexpr struct {
    const char* popup;
    bool (AbsLayer::*press)(Node* sender);
} kHandlers[] = {
    {"AppClosePopup.xml", &AbsLayer::farewellMenuCallback},
    {"ChangeSettingsPopup.xml", &AbsLayer::settingMenuCallback},
    {"SelectLanguagePopup.xml", &AbsLayer::languageMenuCallback},
    {"ChargeGameMoneyPopup.xml", &AbsLayer::chargeMenuCallback},
    {"ChargeGameMoneyMorePopup.xml", &AbsLayer::chargeMenuCallback},
    {"ChargeWingPopup.xml", &AbsLayer::chargeMenuCallback},
    {"ChargeCrystalPopup_Normal.xml", &AbsLayer::storeMenuCallback},
    {"ChargeCrystalPopup_Package.xml", &AbsLayer::storeMenuCallback},
    {"ChargeCrystalPopup_Duration.xml", &AbsLayer::storeMenuCallback},
    {"ChargeCrystalPopup_VIPInfo.xml", &AbsLayer::storeMenuCallback},
    {"BannerUITest_Multi.xml", &AbsLayer::_menucallback_multibanner},
    {"BannerUITest.xml", &AbsLayer::_menucallback_banner},
    {"ChargeCrystalPopup_Package_BannerUITest.xml", &AbsLayer::_menucallback_package},
    {"ChargeCrystalPopup_Duration_BannerUITest.xml", &AbsLayer::_menucallback_duration},
    {"PopupEffectTeamRank.xml", &AbsLayer::presentMenuCallback},
    {"PopupEffectUnlockContents.xml", &AbsLayer::presentMenuCallback},
    {"RequestQnAPopup.xml", &AbsLayer::questionMenuCallback},
    {"QnAListPopup.xml", &AbsLayer::questionMenuCallback},
    {"MyInfoPopup.xml", &AbsLayer::questionMenuCallback},
    {"QnAWithDrawalPopup.xml", &AbsLayer::questionMenuCallback},
};

}

// Tries the simple answers, then the handler of the popup, then the common close button. The order
// matters for a popup in both tables: in AppClosePopup.xml tag 22007002 quits through kAnswers,
// while the other buttons reach farewellMenuCallback.
bool AbsLayer::popupMenuCallback(Node* sender)
{
    const Node* popup = getPopup();
    if (!popup || popup->childCount() == 0)
        return false;
    // Copied because a handler below may close the popup, and the name is still compared after
    // that.
    const std::string name = popup->name();
    const int tag = sender->tag();
    for (const auto& row : kAnswers)
        if (name == row.popup && tag == row.button) {
            // Several actions push a popup of their own; popping afterwards would take that one
            // off instead of this.
            popPopup(false);
            row.act(*this);
            return true;
        }
    for (const auto& row : kHandlers)
        if (name == row.popup && (this->*row.press)(sender))
            return true;
    if (tag != ui::kPopupClose)
        return false;
    if (isShopTab(name))
        updateDataOnTop(nullptr);
    popPopup(true);
    return true;
}

bool AbsLayer::farewellMenuCallback(Node* sender)
{
    switch (sender->tag()) {
    case 22007003:
        openCommunity();
        return true;
    case 22007004:
        openFanPage();
        return true;
    default:
        // Every other button, the close button among them, brings the chat back and is then left
        // to popupMenuCallback, which closes the popup on the close tag.
        layouts().showChat();
        return false;
    }
}
