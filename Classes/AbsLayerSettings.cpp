// Settings, the choice of a language, coupons, and the pages on the web.
#include "AbsLayer.h"
#include "AbsScene.h"
#include "GameContext.h"
#include "GameUserData.h"
#include "engine/app/Application.h"
#include "engine/render/Texture.h"
#include "engine/storage/Settings.h"
#include "engine/text/RichText.h"
#include "engine/widget/Widgets.h"
#include "lib/CLocalTimer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "manager/StringManager.h"
#include "platform/PushNotificationBridge.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

constexpr const char* kPopup = "ChangeSettingsPopup.xml";
constexpr const char* kLanguagePopup = "SelectLanguagePopup.xml";
constexpr int kToast = 100000;
// Has to agree with kShowPage, the page numbers in pressSetting and the four tabs from tag
// 22007003.
constexpr int kPages = 4;

// The alarms, as ABS_LAYER::alramKeys names them. Those with a push bit are sent by the server.
constexpr struct {
    // Used while the player has not yet saved a choice. The entries match alramKeys by position,
    // so both tables must be changed together.
    bool isOnAtFirst;
    // Cleared from the mask for the server when the alarm is off. 0 leaves the mask unchanged.
    std::int64_t pushBit;
} kAlarms[AbsLayer::_SETTING::kAlarms] = {
    {true, 0}, {true, 0}, {true, 0}, {true, 0}, // stamina at 8, 12, 18 and 21 o'clock
    {true, 1}, // news
    {false, 0}, {true, 2}, // attacks in the arena
    {true, 4}, // attacks in the forest
    {true, 8}, // letters
    {true, 0}, {true, 0}, {true, 32}, // "come back"
    {true, 16}, // guild war
};
// The first four entries; alarmName puts an hour into their names.
constexpr int kStaminaAlarms = 4;

}

// Each name is both the key under which the choice is kept and the end of a text key in alarmName.
// Renaming one loses the kept choice and needs a new text.
const char* const ABS_LAYER::alramKeys[AbsLayer::_SETTING::kAlarms] = {"Get8StaminaAlarmSetting",
    "Get12StaminaAlarmSetting", "Get18StaminaAlarmSetting", "Get21StaminaAlarmSetting", "NotiMessagePushSetting",
    "FullSkillPointAlarmSetting", "PVPAttackPushSetting", "MineAttackPushSetting", "MessagePushSetting",
    "FinishMineAlarmSetting", "FullStaminaAlarmSetting", "PleaseLoginPushSetting", "GuildWarPushSetting"};

// --- Kept values

void ABS_LAYER::_loadSettingsFromFile(AbsLayer::_SETTING& setting)
{
    const auto& kept = engine::settings();
    setting.music = kept.getBool("SoundOnOffSetting", true);
    setting.effects = kept.getBool("SoundFxOnOffSetting", true);
    setting.highResolution = kept.getBool("BGResolutionHighSetting", true);
    setting.movement = kept.getBool("BGEffectSetting", true);
    // An index into the three values that showGraphics lists, from 0; the default 2 is the last,
    // "high".
    setting.frameRate = kept.getInt("FrameRate", 2);
    for (std::size_t i = 0; i < setting.alarms.size(); ++i)
        setting.alarms[i] = kept.getBool(alramKeys[i], kAlarms[i].isOnAtFirst);
}

void ABS_LAYER::_flushSettinsToFile(const AbsLayer::_SETTING& setting)
{
    auto& kept = engine::settings();
    kept.setBool("SoundOnOffSetting", setting.music);
    kept.setBool("SoundFxOnOffSetting", setting.effects);
    kept.setBool("BGResolutionHighSetting", setting.highResolution);
    kept.setBool("BGEffectSetting", setting.movement);
    // Follows the movement switch. It has no switch of its own and is not read back when loading.
    kept.setBool("BattleCutInOnOffSetting", setting.movement);
    kept.setInt("FrameRate", setting.frameRate);
    for (std::size_t i = 0; i < setting.alarms.size(); ++i)
        kept.setBool(alramKeys[i], setting.alarms[i]);
}

void AbsLayer::_applyAlrams()
{
    constexpr int localAlarms = 10;
    if (player())
        for (int id = 1; id <= localAlarms; ++id)
            player()->alarms.push_back(id);
    // Starts with every bit but the sign set and clears those of the alarms that are off. With
    // news (1) and letters (8) off, the last four bits go from 1111 to 0110. Bits that belong to
    // no alarm stay set.
    std::int64_t wanted = std::numeric_limits<std::int64_t>::max();
    for (std::size_t i = 0; i < setting_.alarms.size(); ++i)
        if (!setting_.alarms[i])
            wanted &= ~kAlarms[i].pushBit;
    // Kept as text so that the full 64-bit value survives.
    engine::settings().setText("pushOnOffOption", std::to_string(wanted));
    hub().ZYRPlayer_PACKET_REQ_PUSHDEVICE_ONOFF_OPTION_SET(wanted);
}

// --- The popup

void AbsLayer::makeSettingPopup()
{
    if (isTopPopup(kPopup))
        return;
    pushPopup(kPopup);
    if (auto* coupon = ui::find<engine::EditBox>(popupRoot(), {10000, 20000, 6000}))
        coupon->setDelegate(&editBox_);
    // Shared with other boxes, so an older text must not be left to pass for a coupon.
    lastEditText_.clear();
    // The popup works on this copy. Presses change only setting_, and saveSettings writes it;
    // opening the popup again reads the kept values and drops changes that were not saved.
    ABS_LAYER::_loadSettingsFromFile(setting_);
    settingPage_ = 0;
    _refreshSettingPopup();
}

void ABS_LAYER::_set_settingBtn(bool on, Node* half, const std::string& text)
{
    ui::setText(half, {9000}, text);
    ui::setColor(half, {9000}, on ? ui::kGreen : ui::kWhite);
    ui::show(half, {8001}, on);
}

namespace {

// A switch shows its values side by side, in halves tagged 10000, 20000 and so on.
void showSwitch(Node* group, int chosen, std::initializer_list<const char*> values)
{
    // Two-valued settings arrive as a bool, so false picks the first value and true the second.
    // That is why the callers list "off" or "low" first.
    int index = 0;
    for (const char* value : values) {
        ABS_LAYER::_set_settingBtn(index == chosen, ui::find(group, {(index + 1) * 10000}), ui::words(value));
        ++index;
    }
}

// The display name of the current language; empty when this build offers no choice.
std::string languageName()
{
    const GameUserData build;
    const auto languages = build.list("LOCALE_ARRAY");
    const auto names = build.list("LOCALENAME_ARRAY");
    const auto current = std::find(languages.begin(), languages.end(), AbsLayer::hub().getLocaleString());
    const auto index = static_cast<std::size_t>(current - languages.begin());
    // Both lists belong together by position. A current language that is not listed, or has no
    // name at its position, gives an empty text, and showSounds then hides the language row.
    return current != languages.end() && index < names.size() ? names[index] : "";
}

void showSounds(Node* page, const AbsLayer::_SETTING& setting)
{
    ui::setText(page, {10000, 9000}, ui::words("ui.setting.sound_bgm"));
    showSwitch(ui::find(page, {10000}), setting.music, {"ui.setting.not.have", "ui.setting.have"});
    ui::setText(page, {40000, 9000}, ui::words("ui.setting.sound_fx"));
    showSwitch(ui::find(page, {40000}), setting.effects, {"ui.setting.not.have", "ui.setting.have"});
    ui::setText(page, {20000, 9000}, ui::words("ui.setting.coupon"));
    ui::show(page, {20000}, !ui::isFeatureOff("ios_review_mode"));
    ui::setText(page, {30000, 9000}, ui::words("ui.setting.block"));
    const std::string language = languageName();
    ui::show(page, {50000}, !language.empty());
    ui::setText(page, {50000, 9003}, language);
}

void showGraphics(Node* page, const AbsLayer::_SETTING& setting)
{
    ui::setText(page, {10000, 9000}, ui::words("ui.setting.bg.resolution"));
    showSwitch(ui::find(page, {10000}), setting.highResolution, {"ui.setting.low", "ui.setting.high"});
    ui::setText(page, {20000, 9000}, ui::words("ui.setting.bg.movement"));
    showSwitch(ui::find(page, {20000}), setting.movement, {"ui.setting.not.have", "ui.setting.have"});
    ui::setText(page, {30000, 9000}, ui::words("ui.setting.frame.rate"));
    showSwitch(ui::find(page, {30000}), setting.frameRate, {"ui.setting.low", "ui.setting.normal", "ui.setting.high"});
    LayoutManager::makeRichTextUI(ui::find<engine::RichText>(page, {9000}), ui::words("ui.setting.graphic.notice"),
        nullptr, {248, 255, 185}, {255, 127, 23}, 20);
}

std::string alarmName(int alarm)
{
    const std::string key = std::string("ui.settings.") + ABS_LAYER::alramKeys[alarm];
    if (alarm >= kStaminaAlarms)
        return ui::words(key);
    // For a stamina alarm the text under the key plus ".H" holds the hour in server time. The
    // player is shown the hour on the device's clock instead.
    const int serverHour = std::atoi(ui::localized(key + ".H").c_str());
    return ui::words(key, CLocalTimer::getCurrentDeviceDisplayHourfromServerHour(serverHour, nullptr));
}

void showAlarms(Node* page, const AbsLayer::_SETTING& setting)
{
    for (int alarm = 0; alarm < AbsLayer::_SETTING::kAlarms; ++alarm) {
        Node* row = ui::find(page, {(alarm + 1) * 10000});
        const bool on = setting.alarms[static_cast<std::size_t>(alarm)];
        ui::setText(row, {9000}, alarmName(alarm));
        // Two buttons share one spot and just one is visible: 22007011 while the alarm is on,
        // 22007012 while it is off. A press on the visible one asks for the opposite, which is how
        // pressSetting reads it.
        ui::show(row, {22007011}, on);
        ui::show(row, {22007012}, !on);
    }
}

void showSupport(Node* page, const AbsLayer::_SETTING&)
{
    for (const int community : {22007012, 22007013})
        ui::show(page, {community}, !ui::isFeatureOff("ios_review_mode"));
}

// Rows are tagged 10000, 20000 and so on.
int alarmOf(const Node& button)
{
    // Climbs from the button to the nearest row: a row tagged 30000 gives alarm 2. The button's
    // own tag, such as 22007011, is no multiple of 10000 and is passed over. The nearest match has
    // to win, because the pages further up carry tags of the same kind.
    for (const Node* node = &button; node; node = node->parent())
        if (node->tag() >= 10000 && node->tag() % 10000 == 0)
            return node->tag() / 10000 - 1;
    return -1;
}

// Indexed by settingPage_, in the same order as the pages in pressSetting. The shared signature is
// why showSupport takes a setting it does not use.
constexpr void (*kShowPage[kPages])(Node*, const AbsLayer::_SETTING&) = {
    showSounds, showGraphics, showAlarms, showSupport};

}

// Redraws from setting_ alone, so it can be called after any change. The tab of the current page
// is disabled, the other pages are hidden, and just the visible page is filled.
void AbsLayer::_refreshSettingPopup()
{
    Node* root = popupRoot();
    for (int page = 0; page < kPages; ++page) {
        ui::enable(root, {22007003 + page}, page != settingPage_);
        ui::show(root, {(page + 1) * 10000}, page == settingPage_);
    }
    kShowPage[settingPage_](ui::find(root, {(settingPage_ + 1) * 10000}), setting_);
}

// --- Its buttons

void AbsLayer::sendCoupon()
{
    // Whoever presses the button at once has not confirmed the text.
    if (const auto* box = ui::find<engine::EditBox>(popupRoot(), {10000, 20000, 6000}))
        lastEditText_ = box->text();
    // Tested after the box has been read, so text that was typed but not confirmed counts too.
    if (lastEditText_.empty())
        ui::toast(popupRoot(), {kToast}, ui::words("ui.setting.coupon.inputcoupon"));
    else
        hub().ZYRPlayer_PACKET_REQ_REDEEMCODE_RECEIVE(lastEditText_.c_str());
}

// Applies a press to setting_ or opens what the button stands for; false means that the page has
// no such button. The page has to be looked at first because tags repeat: 22007013 sends the
// coupon on the first page, turns movement off on the second and opens the fan page on the last.
bool AbsLayer::pressSetting(const Node& sender)
{
    const int button = sender.tag();
    // The order of kShowPage and of the tabs.
    enum { Sounds, Graphics, Alarms, Support };
    switch (settingPage_) {
    case Sounds:
        // In a pair of buttons the higher tag switches on and the lower one off.
        if (button == 22007011 || button == 22007012)
            setting_.music = button == 22007012;
        else if (button == 22007015 || button == 22007016)
            setting_.effects = button == 22007016;
        else if (button == 22007013)
            sendCoupon();
        else if (button == 22007014)
            ui::toast(popupRoot(), {kToast}, ui::words("ui.not.yet.support"));
        else if (button == 22007018)
            makeLanguagePopup();
        else
            return false;
        return true;
    case Graphics:
        if (button == 22007011 || button == 22007012)
            setting_.highResolution = button == 22007012;
        else if (button == 22007013 || button == 22007014)
            setting_.movement = button == 22007014;
        else if (button >= 22007015 && button <= 22007017)
            setting_.frameRate = button - 22007015;
        else
            return false;
        return true;
    case Alarms: {
        const int alarm = alarmOf(sender);
        // The row number is checked here because alarmOf gives -1 outside a row and knows no upper
        // limit.
        if ((button != 22007011 && button != 22007012) || alarm < 0 || alarm >= _SETTING::kAlarms)
            return false;
        setting_.alarms[static_cast<std::size_t>(alarm)] = button == 22007012;
        return true;
    }
    default:
        if (button == 22007011)
            makeRequestQnAPopup();
        else if (button == 22007012)
            openCommunity();
        else if (button == 22007013)
            openFanPage();
        else
            return false;
        return true;
    }
}

bool AbsLayer::settingMenuCallback(Node* sender)
{
    const int button = sender->tag();
    // Without the current page in it, the popup on top can't be worked with as the settings, so it
    // is just closed.
    if (!ui::find(popupRoot(), {(settingPage_ + 1) * 10000})) {
        popPopup(true);
        return true;
    }
    if (button == ui::kPopupOk) {
        saveSettings();
        return true;
    }
    // Tabs 22007003 to 22007006 select pages 0 to 3. They are tested before the page's own
    // buttons, whose tags start higher.
    if (button >= 22007003 && button < 22007003 + kPages)
        settingPage_ = button - 22007003;
    else if (!pressSetting(*sender))
        return false;
    // The press may have opened the languages or the question form. popupRoot() then belongs to
    // that popup, and a redraw would go to the wrong nodes.
    if (isTopPopup(kPopup))
        _refreshSettingPopup();
    return true;
}

void AbsLayer::saveSettings()
{
    _SETTING before;
    // Has to come before the flush, which overwrites the old values that the sound is compared
    // with below.
    ABS_LAYER::_loadSettingsFromFile(before);
    ABS_LAYER::_flushSettinsToFile(setting_);
    engine::Texture::setDefaultFormat(
        setting_.highResolution ? engine::PixelFormat::RGBA8888 : engine::PixelFormat::RGBA4444);
    _applyAlrams();

    SoundManager& sounds = *SoundManager::getSoundManager();
    // Acting only on a change keeps music that is already playing from starting over each time the
    // settings are saved.
    if (setting_.music != before.music) {
        sounds.soundBGMOnOff(setting_.music);
        if (setting_.music)
            sounds.playBGM(SoundManager::BGM_MAIN, 0.5f, true);
        else
            sounds.stopBGM();
    }
    if (setting_.effects != before.effects) {
        sounds.soundEFFOnOff(setting_.effects);
        if (!setting_.effects)
            sounds.stopAllEffects();
    }
    if (layouts().topSceneTag() == SCENE_SYSTEM)
        updateDataOnTop(nullptr);
    popPopup(true);
}

// --- Pages on the web

void AbsLayer::openCommunity()
{
    const std::string region = hub().getRegionString();
    if (region == "jp")
        PushNotificationBridge::sharedPNS().OpenOfficialCommunity();
    else if (region == "ko" && NaverBridge::sharedNaver().getNaverCafeEnable())
        NaverBridge::sharedNaver().naverCafeHome(nullptr, nullptr);
    else
        engine::openUrl(ui::words("ui.url.community_site"));
}

void AbsLayer::openFanPage()
{
    engine::openUrl(ui::words("ui.url.facebook_fanpage"));
}

// --- Language

void AbsLayer::makeLanguagePopup()
{
    const GameUserData build;
    // Both lists are required, since languageName needs the second one to put a name to the
    // choice.
    if (!build.has("LOCALE_ARRAY") || !build.has("LOCALENAME_ARRAY"))
        return;
    // Kept beyond this call: the row number of a pressed button is looked up in it later.
    languages_ = build.list("LOCALE_ARRAY");
    pushPopup(kLanguagePopup);
    Node* list = ui::find(popupRoot(), {10000});
    for (int i = 0; const std::string& language : languages_) {
        Node* row = ui::choiceRow(list, i++);
        ui::show(row, {});
        ui::setPicture(row, {8002}, text::format("Kelda/image/mask/txt_%s.png", language));
        // The language in use starts out marked, so confirming at once keeps it.
        ui::show(row, {8000}, language == hub().getLocaleString());
    }
}

// Row buttons are numbered from ui::kPopupOk. Choosing a row only moves the mark; the language
// changes on the confirm button.
bool AbsLayer::languageMenuCallback(Node* sender)
{
    constexpr int nothing = 22007020;
    constexpr int confirm = 22007021;
    const int button = sender->tag();
    if (button == nothing)
        return true;
    if (button == confirm) {
        chooseMarkedLanguage();
        return true;
    }
    // The third row has the tag kPopupOk + 2 and gives 2. The two fixed buttons have to be dealt
    // with before this, so that they are not taken for rows.
    const int chosen = button - ui::kPopupOk;
    if (chosen < 0 || chosen >= static_cast<int>(languages_.size()))
        return false;
    ui::toggleChoice(ui::find(popupRoot(), {10000}), chosen);
    return true;
}

void AbsLayer::chooseMarkedLanguage()
{
    // A negative row becomes a huge number in the cast, so the test below catches it along with
    // rows past the end.
    const auto marked = static_cast<std::size_t>(ui::chosenRow(ui::find(popupRoot(), {10000})));
    if (marked >= languages_.size())
        return ui::toast(popupRoot(), {kToast}, ui::words("ui.select.language.please"));
    const std::string language = languages_[marked];
    popPopup(false);
    // Confirming the current language just closes the popup, with no restart message and no
    // download.
    if (language != hub().getLocaleString())
        changeLanguage(language);
}

// Tells the player to restart, then switches. The texts are fetched before useLanguage, while the
// old language is still set.
void AbsLayer::changeLanguage(const std::string& language)
{
    std::string words = ui::words("ui.select.language.restart");
    // A language for which nothing has been kept yet counts as needing its download, and the
    // message then says so.
    if (engine::settings().getBool(language + ".IsNeedFirstZipFileDownload_ObbCancel", true))
        words += "\n\n" + ui::words("ui.select.language.download");
    pushMessage("PopupOk_NotClose.xml", "change_language_popup.xml", words);
    useLanguage(language);
}

// Keeps the choice for the next start and passes it on to the running game. The hub must have the
// language before it sets the font, as that call is not told which one.
void AbsLayer::useLanguage(const std::string& language)
{
    engine::settings().setText("Locale", language);
    hub().setLocaleString(language);
    hub().setLocale_DefaultFontName();
    effects().init("Kelda/image/effect/", text::format("Kelda/%s/image/effect/", language), "s/");
}

// --- Coupons

void AbsLayer::onCouponAnswered(const Packet& packet)
{
    constexpr int accepted = 1;
    const PacketReader in = packet.payloadReader();
    const int result = in.i32(0);
    if (result == accepted) {
        giftRewards_ = in.records<ST_Point>(4, 5, 255);
        // Empty entries have to go before the popup opens, because each one left would take up a
        // row in the table.
        std::erase_if(giftRewards_, [](const ST_Point& gift) { return gift.type == POINT_NONE || gift.value <= 0; });
        updateTopMenuData(nullptr);
        return showRedeemcodeRewardPopup();
    }
    constexpr const char* refusals[] = {
        "ui.setting.coupon.notexist", "ui.setting.coupon.noteventtime", "ui.setting.coupon.already.received"};
    // Results 2 to 4 pick the three texts: 3 gives index 1, not the time of the event. 0 gives -2
    // and 5 gives 3, both outside the list, so other results show nothing.
    const int refusal = result - 2;
    // The toast belongs to the settings popup. If the player has closed it before the answer
    // arrives, the refusal is dropped.
    if (isTopPopup(kPopup) && refusal >= 0 && refusal < static_cast<int>(std::size(refusals)))
        ui::toast(popupRoot(), {kToast}, ui::words(refusals[refusal]));
}

// Shows what is in giftRewards_, so that list must be filled first.
void AbsLayer::showRedeemcodeRewardPopup()
{
    pushPopup("PopupGiftRecv.xml");
    ui::setText(popupRoot(), {ui::kText}, ui::words("ui.mail.gift.received"));
    if (auto* table = ui::find<engine::TableView>(popupRoot(), {550000})) {
        table->setSource(&tableView_);
        table->setDelegate(&tableView_);
        table->reload();
    }
}

void AbsLayer::fillGiftRow(Node& row, int index)
{
    // As in fillQuestionRow, the cast lets one test turn away negative rows as well.
    if (static_cast<std::size_t>(index) >= giftRewards_.size())
        return;
    const ST_Point& gift = giftRewards_[static_cast<std::size_t>(index)];
    ui::showReward(&row, gift);
    // A hero is always shown as "x 1", whatever its value says; for other gifts the value is the
    // amount, so 5 gives "x 5".
    ui::setText(&row, {ui::kText}, text::format("x %d", gift.type == POINT_HERO ? 1 : int{gift.value}));
}
