// What the player is shown for a new level or a newly opened part of the game, and why something can't be had yet.
#include "AbsLayer.h"
#include "GameContext.h"
#include "GameUserData.h"
#include "data/BattleChapterInfoMgr.h"
#include "data/CharacterInfoMgr.h"
#include "data/Contents.h"
#include "data/MapInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "engine/text/RichText.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "platform/AdjustSDK.h"
#include "platform/GameAnalyticsBridge.h"
#include "player/Player.h"
#include "ui/CustomRichText.h"
#include "ui/NodeTools.h"

using engine::Node;

namespace {

constexpr const char* kEffects = "e/effect_team_rankup.xml";
constexpr const char* kRankPopup = "PopupEffectTeamRank.xml";
constexpr const char* kUnlockPopup = "PopupEffectUnlockContents.xml";

// Stretches sprite 8001 over the whole visible area, each axis on its own: a 64 by 64 sprite on a
// 1280 by 720 screen gets the scales 20 and 11.25. Both sizes are checked first because they are
// divisors.
void showDimmer(Node* root, std::uint8_t opacity)
{
    auto* dimmer = ui::find<engine::Sprite>(root, {8001});
    if (!dimmer || dimmer->width() <= 0 || dimmer->height() <= 0)
        return;
    const engine::Size visible = engine::director().visibleSize();
    dimmer->setScale(visible.width / dimmer->width(), visible.height / dimmer->height());
    dimmer->setOpacity(opacity);
}

}

// --- A higher level

namespace {

// The event name is what GameUserData looks the token up by; the function next to it takes that
// token. A new milestone needs both to match.
constexpr struct {
    int level;
    const char* event;
    void (*send)(const char* token);
} kLevelMilestones[] = {
    {6, "LevelUp6", AdjustSDK::TrackEvent_LevelUp6},
    {15, "LevelUp15", AdjustSDK::TrackEvent_LevelUp15},
    {30, "LevelUp30", AdjustSDK::TrackEvent_LevelUp30},
    {40, "LevelUp40", AdjustSDK::TrackEvent_LevelUp40},
    {50, "LevelUp50", AdjustSDK::TrackEvent_LevelUp50},
    {60, "LevelUp60", AdjustSDK::TrackEvent_LevelUp60},
    {70, "LevelUp70", AdjustSDK::TrackEvent_LevelUp70},
    {80, "LevelUp80", AdjustSDK::TrackEvent_LevelUp80},
    {90, "LevelUp90", AdjustSDK::TrackEvent_LevelUp90},
};

// Reports the level-up once, however many levels were gained, then sends each milestone that was
// crossed. The old level is excluded and the new one included: 5 to 15 sends LevelUp6 and
// LevelUp15, and a later 15 to 16 does not send LevelUp15 again. A milestone without a token in
// the build's data is skipped.
void trackLevels(int oldLevel, int newLevel)
{
    GameAnalyticsBridge::shareds_psharedGameAnalytics().traceLevelUp();
    const GameUserData build;
    for (const auto& milestone : kLevelMilestones)
        if (oldLevel < milestone.level && milestone.level <= newLevel)
            if (const std::string token = build.attributionToken(milestone.event); !token.empty())
                milestone.send(token.c_str());
}

// Into the places that the effect keeps free for them.
void showNumbers(Node* effect, std::initializer_list<int> numbers)
{
    // The place goes up for each number, even when its node is missing, so a gap in the effect
    // does not shift the numbers after it.
    int place = 0;
    for (const int number : numbers)
        if (Node* node = ui::find(effect, {++place}))
            if (const auto label = engine::BitmapLabel::create("res/f/BM_Gold_36.fnt", std::to_string(number))) {
                label->setAnchor(0.5f, 0.5f);
                node->add(label);
            }
}

}

// Starts the chain that a new level sets off: this popup, its OK button after a wait, then in
// presentMenuCallback the popup for opened contents or the end of the chain. Tracking comes first
// so that it does not depend on the level table or on the effects being there.
void AbsLayer::showTeamRankUPEffect(short oldLevel, short newLevel)
{
    trackLevels(oldLevel, newLevel);
    pushPopup(kRankPopup);
    const auto* table = player() ? player()->GetPlayerInfoMgr() : nullptr;
    const auto* before = table ? table->GetPlayerLevelInfo(oldLevel) : nullptr;
    const auto* now = table ? table->GetPlayerLevelInfo(newLevel) : nullptr;
    if (!before || !now)
        return;
    int stamina = 0;
    // Starts one above the old level, because that bonus belongs to an earlier call. Going from 9
    // to 11 adds the bonuses of 10 and 11 and sets the package times for both. The sum ends at the
    // first level that the table lacks.
    for (auto level = static_cast<std::int16_t>(oldLevel + 1); level <= newLevel; ++level) {
        const auto* info = table->GetPlayerLevelInfo(level);
        if (!info)
            break;
        stamina += info->ssLevelUpBonusStamina;
        SetPackageEndTimeByCondition(1, static_cast<std::uint8_t>(level));
    }

    // Filled in by startEffect below; the wait for the button is worked out from it.
    float length = 0;
    const auto light = effects().startLoop(kEffects, "effect_team_rankup_bglight");
    const auto effect = effects().startEffect(kEffects, "effect_team_rankup", length, false, false, 0, false, true);
    Node* root = popupRoot();
    if (!light || !effect || !root)
        return;
    // Kept so that presentMenuCallback can stop the sound when the popup is closed before it has
    // run out.
    rankUpSound_ = sounds().playEffect(SoundManager::PLAYER_RANKUP);
    if (Node* stage = ui::find(root, {8000})) {
        stage->add(light);
        stage->add(effect);
    }
    showDimmer(root, 220);
    // The position in the list is the tag of the place in the effect, so the order must follow the
    // effect's layout. Going from 9 to 10 puts 10 into places 1 and 3 and 9 into place 2; the
    // limits for characters and stamina follow as pairs of old and new, and the summed bonus goes
    // to place 8.
    showNumbers(effect,
        {newLevel, oldLevel, newLevel, before->ssCharacterLevelMax, now->ssCharacterLevelMax, before->ssStaminaMax,
            now->ssStaminaMax, stamina});
    // The button comes half a second before the effect ends: after 1.5 seconds for a length of 2.
    // For effects shorter than half a second the wait is held at 0 instead of going negative.
    root->run(engine::sequence({engine::wait(std::max(length - 0.5f, 0.0f)),
        engine::call([this] { callFuncShowAllButtonRankUpEffectEnd(); })}));
    onPopupBack([this] { pressShownOk(); });
}

// Finds the popup by its name and not as the top one, so the button also appears when something
// else has been opened above it in the meantime.
void AbsLayer::callFuncShowAllButtonRankUpEffectEnd()
{
    ui::show(getPopupByName(kRankPopup), {ui::kPopupRoot, ui::kPopupOk});
    ShowMultiBannerPopup(BANNER_LEVEL_UP, 0, player() ? player()->purse.level : 0);
}

// The back key's way to the OK button. It does nothing while the button is hidden, so the key
// can't skip the wait that the popup imposes; after that it takes the same path as a press.
void AbsLayer::pressShownOk()
{
    Node* button = ui::find(popupRoot(), {ui::kPopupOk});
    if (button && button->visible())
        presentMenuCallback(button);
}

// Handles OK for both popups of the chain and returns false for other buttons. The unlock popup is
// tested for by name; whatever else is on top is taken to be the rank popup, so this must not be
// given an OK from elsewhere.
bool AbsLayer::presentMenuCallback(Node* sender)
{
    if (sender->tag() != ui::kPopupOk)
        return false;
    if (isTopPopup(kUnlockPopup)) {
        // Drops the call that would still show the button, since the popup it is meant for is
        // about to close.
        popupRoot()->stopAll();
        effectEndCallback();
        return true;
    }
    // The old popup has to go before the next one is pushed, or this would close the new one.
    popPopup(true);
    if (rankUpSound_ > 0)
        sounds().stopEffect(rankUpSound_);
    // True means that the unlock popup is now open, and effectEndCallback will end the chain when
    // it closes. Otherwise the chain ends here, so the end is called on one of the two paths and
    // not on both.
    if (!showTeamRankUPUnlockEffect())
        callFuncRankUpORUnlockEffectEnd();
    return true;
}

// --- What has opened

// A chapter waits for the end of the one before it as well.
static bool isChapterReachable(const Player& player, int id)
{
    const CBattleChapterInfo* chapter = player.GetBattleChapterInfoMgr()->findBattleChapterInfo(id);
    // Checked here because front() below must not be called on an empty list.
    if (!chapter || chapter->getMapLinkInfos().empty())
        return false;
    // The first map of the normal route stands for the whole chapter: the chapter counts as
    // reachable when the player can get to that map.
    const CMapInfo* first = player.GetMapInfoMgr()->findMapInfoByFileName(
        chapter->getMapLinkInfos().front().getMapXmlFileName(CMapLinkInfo::LINK_NORMAL));
    return first && player.isMapReachable(first->getId());
}

// Looks for something opened by the level and shows it. False means that no popup was pushed, and
// the caller then has to finish the chain itself.
bool AbsLayer::showTeamRankUPUnlockEffect()
{
    constexpr int byLevel = 1;
    constexpr int gradeLeague = 18;
    ST_CONTENTS_INFO info;
    if (!player() || !player()->Get_ContentsOpenInfo_ByOpenType(byLevel, 0, info))
        return false;
    // The level alone is not enough for a chapter. If its first map is still out of reach, nothing
    // is announced.
    if (info.contentsType == CONTENTS_CHAPTER && !isChapterReachable(*player(), info.id))
        return false;
    // The deck is requested before the announcement, so it does not depend on the popup or the
    // effect being available.
    if (info.contentsType == gradeLeague)
        ABS_LAYER::try_PVP3_DeckSet_AsBestHero();
    return showUnlockEffect(info);
}

// Sends a starting deck made of the player's strongest heroes. Heroes without an entry in the
// character table are left out.
void ABS_LAYER::try_PVP3_DeckSet_AsBestHero()
{
    const Player* player = AbsLayer::player();
    const auto* known = player ? player->GetCharacterInfoMgr() : nullptr;
    if (!known)
        return;
    // Copies, because the sort below must not change the order of the player's own list.
    std::vector<ST_Character> heroes;
    for (int i = 0; i < player->characters().GetCharacterCount(); ++i)
        if (const ST_Character& hero = player->characters().GetCharacterList()[i]; known->GetCharacterInfo(hero.id))
            heroes.push_back(hero);
    // The values are negated so that an ascending sort puts the highest first. Level decides
    // before star, and star before reinforcement: level 50 with 3 stars beats level 49 with 5. The
    // lower id wins a tie, which keeps the result the same from call to call.
    const auto strength = [](const ST_Character& hero) {
        return std::make_tuple(-hero.level, -hero.star, -hero.reinforcementRank, int{hero.id});
    };
    std::sort(heroes.begin(), heroes.end(),
        [&](const ST_Character& a, const ST_Character& b) { return strength(a) < strength(b); });

    constexpr int gradeLeagueDeck = 3;
    // Starts out as zeros, so a player with fewer heroes than places sends 0 for the rest.
    HeroIds deck{};
    for (std::size_t i = 0; i < deck.size() && i < heroes.size(); ++i)
        deck[i] = heroes[i].id;
    AbsLayer::hub().ZYRPlayer_PACKET_REQ_PVP_DECK_SETTING(gradeLeagueDeck, deck);
}

namespace {

// By content type, from 1.
constexpr const char* kUnlockIcons[] = {"icon_dailyquest_1", "icon_contents_shop", "icon_dailyquest_4",
    "icon_dailyquest_8", "icon_dailyquest_2", "icon_dailyquest_6", "icon_dailyquest_9", "icon_dailyquest_10",
    "icon_dailyquest_3", "icon_dailyquest_5", "icon_dailyquest_12", "icon_dailyquest_13", "icon_dailyquest_19",
    "icon_restaurant", "icon_contents_guildraid_1", "icon_contents_event_battle", "icon_contents_dark_ruins",
    "icon_contents_special_league", "icon_contents_shop_secret1", "icon_contents_shop_secret2", "icon_contents_event",
    "icon_contents_weaponupgrade", "icon_dailyquest_5", "icon_dailyquest_5", "icon_contents_guildraid_2",
    "icon_contents_guildraid_3", "icon_contents_guildraid_4", "icon_contents_guildraid_5", "icon_contents_guildraid_6",
    "icon_contents_guildraid_7", "icon_contents_guildraid_8", "icon_contents_guildwar", nullptr, "icon_dailyquest_7"};
// The position of icon_contents_event in the table above, counted from 1. showLockedPlace leaves
// out the line about the level for it.
constexpr int kEvents = 21;

// A chapter's name is a picture, that of anything else a text.
engine::RefPtr<Node> nameOf(const ST_CONTENTS_INFO& info, const engine::Label* style)
{
    if (info.contentsType == CONTENTS_CHAPTER) {
        const auto picture = engine::Sprite::create();
        // The id is padded to two digits: chapter 3 uses text_ch03.
        LayoutManager::setTextureMaskImage(
            picture, text::format("Kelda/ko/image/mask/text_ch%02d", int{info.id}), {0, 0}, true);
        return picture;
    }
    // The text is found by the type's number. Font and size come from the popup's own label where
    // there is one, else the default font at size 30.
    const std::string name = ui::words(text::format("ui.unlock.contents.type.%d", info.contentsType));
    const auto label =
        engine::Label::create(name, style ? style->font() : ui::defaultFont(), style ? style->fontSize() : 30);
    label->setAnchor(0.5f, 0.5f);
    return label;
}

// The type must already lie within the table, which showUnlockEffect checks. Type 1 gives the
// first entry; type 33 has no icon there and gets the crystal.
std::string iconOf(int contentsType)
{
    const char* icon = kUnlockIcons[contentsType - 1];
    return icon ? std::string("Kelda/image/mask/") + icon : "Kelda/image/icon_reward_crystal";
}

}

// The result says whether the popup was pushed, not whether the effect could be played. Once it is
// open, true is returned even without an effect, so that the caller does not end the chain
// underneath it.
bool AbsLayer::showUnlockEffect(const ST_CONTENTS_INFO& info)
{
    // Keeps iconOf inside its table of 34 icons: types 0 and 35 are both turned away, before
    // anything is pushed.
    if (info.contentsType < 1 || info.contentsType > std::size(kUnlockIcons))
        return false;
    pushPopup(kUnlockPopup);
    Node* root = popupRoot();
    float length = 0;
    const auto effect = effects().startEffectStop(kEffects, "effect_team_rankup_unlock_stop", length);
    if (!root || !effect)
        return true;
    sounds().playEffect(SoundManager::CONTENTS_OPEN);
    if (Node* stage = ui::find(root, {8000}))
        stage->add(effect);
    showDimmer(root, 120);

    // The popup's own icon node is moved into the effect. This reference keeps it alive between
    // detach(), when the old parent lets go of it, and the add below.
    const engine::RefPtr<Node> icon(ui::find(root, {8002}));
    Node* iconPlace = ui::find(effect, {1});
    if (icon && iconPlace) {
        icon->detach();
        // The old position was relative to the former parent; in the effect the icon has to sit on
        // the place itself.
        icon->setPosition(0, 0);
        iconPlace->add(icon);
        icon->setVisible(true);
        LayoutManager::setTextureMaskImage(icon, iconOf(info.contentsType), {0, 0}, true);
    }
    if (Node* namePlace = ui::find(effect, {2}))
        namePlace->add(nameOf(info, ui::find<engine::Label>(root, {ui::kText})));
    // Here OK comes halfway through the effect, after 1.5 seconds for a length of 3. The action
    // runs on the popup's root, which is where presentMenuCallback cancels it.
    root->run(
        engine::sequence({engine::wait(length / 2), engine::call([this] { callFuncShowAllButtonUnlockEffectEnd(); })}));
    onPopupBack([this] { pressShownOk(); });
    return true;
}

void AbsLayer::callFuncShowAllButtonUnlockEffectEnd()
{
    ui::show(getPopupByName(kUnlockPopup), {ui::kPopupRoot, ui::kPopupOk});
}

// Closes the unlock popup and ends the chain. If another popup is on top nothing happens, so a
// late call can't close the wrong one.
void AbsLayer::effectEndCallback()
{
    if (!isTopPopup(kUnlockPopup))
        return;
    popPopup(true);
    callFuncRankUpORUnlockEffectEnd();
}

// Returns the effect's length so that the caller can time what follows; 0 without a node.
float AbsLayer::showCharacterLevelUpEffect(Node* node, float delay, bool flag)
{
    if (!node)
        return 0;
    float length = 0;
    const auto effect =
        effects().startEffect(kEffects, "eff_character_levelup", length, false, false, delay, false, flag);
    if (effect) {
        sounds().playEffect(SoundManager::CHARACTER_LEVELUP);
        node->add(effect);
    }
    return length;
}

// --- Why not yet

namespace {

// Needs a player, which check_OpenContents has made sure of. An unknown map gives an empty text,
// and the caller then shows no toast.
std::string mapLock(const ST_CONTENTS_INFO& info)
{
    const Player& player = *AbsLayer::player();
    const CMapInfo* map = player.GetMapInfoMgr() ? player.GetMapInfoMgr()->findMapInfo(info.id) : nullptr;
    return map ? ui::words("ui.ContentsUnlock.Type.2", player.Get_ChapterID_byMapUniqueNumber(info.id),
               ui::localized(map->getEngName()))
               : "";
}

// False when there is no picture of the place.
bool showLockedPlace(AbsLayer& layer, int contentsType, int level)
{
    const std::string picture =
        text::format("Kelda/%s/image/mask/bg_contents_lock_%d.png", AbsLayer::hub().getLocaleString(), contentsType);
    // Tried before the popup is pushed: on failure nothing has been opened, and the caller can
    // fall back on a toast.
    if (!engine::textures().load(picture))
        return false;
    layer.pushPopup("ContentsLockPopup.xml");
    auto* place = ui::find<engine::Sprite>(layer.popupRoot(), {8000});
    if (!place)
        return true;
    LayoutManager::setTextureImage(place, picture);
    // Brings the picture to 1220 by 700 whatever its own size: one 610 wide is scaled by 2. The
    // picture has to be set before its size is asked for.
    place->setScale(1220 / place->width(), 700 / place->height());
    if (contentsType == kEvents)
        return true;
    const auto words = CustomRichText::create();
    words->setAnchor(0.5f, 0.5f);
    words->setPosition(place->width() / 2, 64); // above the line of the chat
    place->add(words);
    LayoutManager::makeRichTextUI(words,
        ui::words("ui.ContentsOpen.BattleLoading", ui::words(text::format("ui.unlock.contents.type.%d", contentsType)),
            level),
        ui::find<engine::Label>(layer.popupRoot(), {ui::kText}), {213, 207, 207}, {228, 135, 42}, 30, '(', ')');
    return true;
}

}

// True when the content is open. Otherwise the player is told why, by a toast or by the popup of
// the locked place. Passing no toast node turns this into a silent question.
bool AbsLayer::check_OpenContents(std::uint8_t contentType, int param, Node* toast)
{
    constexpr int map = 2;
    ST_CONTENTS_INFO info;
    // One return for two cases: without a player the null pointer becomes false, and with one the
    // content is open and the answer is true.
    if (!player() || player()->Check_ContentsOpen_ByContentsType(contentType, param, &info))
        return player();
    if (!toast || info.gateKind == 0)
        return false;
    const int level = info.level;
    std::string reason;
    if (contentType == CONTENTS_CHAPTER)
        reason = ui::words("ui.ContentsUnlock.Type.1", level);
    else if (contentType == map)
        reason = mapLock(info);
    else if (!showLockedPlace(*this, contentType, level))
        reason = ui::words("ui.ContentsUnlock.Type.Other", level);
    // Empty when the popup has already explained the lock, or when the map is unknown.
    if (!reason.empty())
        ui::toast(toast, {}, reason);
    return false;
}

// True when the player has room for the amount. Otherwise a toast names what is full, unless no
// toast node was given or the name is empty. Without a player the answer is false.
bool AbsLayer::check_PointOver(std::uint8_t pointType, int amount, int itemId, Node* toast)
{
    int receivable = 0;
    if (player() && player()->CanReceivePoint(pointType, amount, itemId, receivable, false))
        return true;
    // Items share one point type, so their name has to come from the item id.
    const std::string name =
        pointType == POINT_ITEM ? ui::itemName(itemId) : ui::words(text::format("ui.point.type.%d", pointType));
    if (toast && !name.empty())
        ui::toast(toast, {}, ui::words("ui.point.over", name));
    return false;
}

// --- Rewards

void AbsLayer::showRewardPopup(const char* text, const ST_Point& first, const ST_Point& second)
{
    pushPopup("PopupRewardItem.xml");
    Node* root = popupRoot();
    // The second reward decides the layout: alone, the first goes into box 20000, while a pair
    // uses 30000 and 40000.
    const bool two = second.type != POINT_NONE;
    // Text may be null, which stands for no text.
    ui::setText(root, {ui::kText}, text ? text : "");
    for (const int box : {20000, 30000, 40000})
        ui::hide(root, {box});
    ui::showReward(ui::find(root, {two ? 30000 : 20000}), first);
    ui::showReward(ui::find(root, {40000}), second);
}
