/*
 * Plays the reveal of a summon and offers to draw again. onSummoned takes the server's answer and
 * starts _triggerEffect, which hands s_vectItems to reveal_. When the show is over,
 * _endEffect_ShowUI opens the popup, from which drawAgain sends the next request behind a dark
 * sheet and closeResult ends the round. The request in UI_GACHA is read again at these steps, so
 * it has to last until closeResult clears it.
 */
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "game/system/heroes/GachaLayer.h"
#include "game/system/heroes/SummonKinds.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "platform/SocialBridges.h"
#include "player/Player.h"
#include "tutorial/NpcChatMgr.h"
#include "tutorial/TutorialProcMgr.h"
#include "ui/NodeTools.h"

namespace {

constexpr const char* kPopup = "PopupGacha.xml";
constexpr const char* kDarkness = "transiter"; // between two draws

// The amount comes before the id: 10 stones of item 501 go to revealedHero as {POINT_ITEM, 10,
// 501}.
Revealed revealed(const GachaLayer::Drawn& drawn)
{
    if (!drawn.isHero)
        return {{POINT_ITEM, drawn.count, drawn.id}};
    return revealedHero(
        drawn.isConverted ? ST_Point{POINT_ITEM, drawn.count, drawn.id} : ST_Point{POINT_HERO, 1, drawn.id});
}

}

void GachaLayer::onSummoned(bool isAccepted)
{
    isDrawing_ = false;
    if (!isAccepted || s_vectItems.empty())
        return giveUpDraw();
    if (Node* dark = childNamed(kDarkness)) {
        // The sheet lives on while it fades; without its name, childNamed can't take it for the
        // one a quick next draw adds.
        dark->setName("");
        dark->run(engine::sequence({engine::fadeOut(0.5f), engine::removeSelf()}));
    }
    keeperVoice().stopNpcSound();
    keeperVoice().stopSystemMsgSound();
    _triggerEffect();
    updateTopMenuData(nullptr);
    _refreshUI();
    if (!std::exchange(isLesson_, false))
        return;
    tutorial().resumeProc();
    const int heroes = player()->characters().GetCharacterCount();
    // Two heroes give 17, three 20, four 23 and five 26; other counts are not tracked.
    if (heroes >= 2 && heroes <= 5)
        hub().ZYRPlayer_PACKET_DATA_TRACKING(17 + 3 * (heroes - 2));
}

// Works from whichever step the draw had reached, so the sheet may be missing. A lesson has to
// begin anew, since it was waiting for this summon.
void GachaLayer::giveUpDraw()
{
    isDrawing_ = false;
    if (const engine::RefPtr<Node> dark = childNamed(kDarkness))
        dark->detach();
    closePopupNamed(kPopup);
    reveal_.leave();
    if (std::exchange(isLesson_, false)) {
        tutorial().resumeProc();
        tutorial().beginAnew();
    }
}

void GachaLayer::_triggerEffect()
{
    std::vector<Revealed> things;
    for (const Drawn& drawn : s_vectItems)
        things.push_back(revealed(drawn));
    reveal_.begin(std::move(things));

    const int kind = UI_GACHA::eCurRequstedGachaType;
    const bool isTen = UI_GACHA::ucTenTry == 1;
    // VIP is tested first because ucTenTry is 1 for it as well. The word completes names such as
    // gacha_10 and gacha_res_10, which loadEffects loads.
    const std::string size = kind == GACHA_VIP ? "6" : isTen ? "10" : "single";
    const auto done = [this, size] {
        reveal_.showAll("gacha_res_" + size);
        _endEffect_ShowUI();
    };
    if (IS_JAPAN_VERSION && isTen && (kind == GACHA_4 || kind == GACHA_6))
        reveal_.playOneByOne(done);
    else
        reveal_.playTogether("gacha_" + size, done);
}

// --- The popup that offers to draw again

void GachaLayer::_endEffect_ShowUI()
{
    const int kind = UI_GACHA::eCurRequstedGachaType;
    // Without a valid kind there is no row of kSummonKinds to read, so the reveal ends with no
    // popup.
    if (!isSummonKind(kind))
        return reveal_.leave();
    pushPopup(kPopup, true);
    const SummonKind& how = kSummonKinds[kind];
    ui::showOnly(popupRoot(), {}, how.icon, {8001, 8002, 8003, 8004});
    // The price is that of the paid kind, which drawAgain will request and which may differ from
    // the kind just drawn.
    const ST_GachaInfo* summon = hub().GetGachaInfoMgr()->GetGachaInfo(how.paid, true);
    ui::setText(popupRoot(), {9000}, std::to_string(summonPrice(summon, UI_GACHA::ucTenTry == 1)));
    inPopup(ui::kPopupClose, [](Node*) {});
    inPopup(ui::kPopupOk, [this](Node*) { drawAgain(); });
    for (const int button : {22007003, 22007005})
        inPopup(button, [this](Node*) { closeResult(); });
}

void GachaLayer::drawAgain()
{
    const E_GACHA_TYPE kind = kSummonKinds[UI_GACHA::eCurRequstedGachaType].paid;
    const bool isTen = UI_GACHA::ucTenTry == 1;
    const ST_GachaInfo* summon = hub().GetGachaInfoMgr()->GetGachaInfo(kind, true);
    if (!summon || isDrawing_)
        return;
    // Only a check: the amount is deducted in processRunGacha, once the server has accepted.
    if (!player()->canPay(kSummonKinds[kind].currency, summonPrice(summon, isTen))) {
        popPopup(false);
        reveal_.leave();
        return offerMissing(kind);
    }
    // Set before the fade, so a second call during its 0.2 seconds stops at the check above. The
    // request goes out when the sheet has faded in.
    isDrawing_ = true;
    popPopup(false);
    const auto dark = engine::Sprite::create("blackpoint.png");
    const engine::Size screen = GameContext::getVisibleSize();
    dark->setScale(screen.width, screen.height);
    dark->setPosition(640, 360);
    dark->setOpacity(0);
    add(dark, 2, kDarkness);
    dark->run(engine::sequence({engine::fadeIn(0.2f), engine::call([this, kind, isTen] { _runGacha(kind, isTen); })}));
}

void GachaLayer::closeResult()
{
    const int kind = UI_GACHA::eCurRequstedGachaType;
    // The line to speak depends on the request, so it is picked before the reset below.
    if (kind <= GACHA_6)
        speak(kind == GACHA_VIP           ? CNpcChatData::GACHA_VIP_RUN1
                : UI_GACHA::ucTenTry == 1 ? CNpcChatData::GACHA_10_RUN1
                                          : CNpcChatData::GACHA_1_RUN1,
            2);
    popPopup(false);
    UI_GACHA::eCurRequstedGachaType = 0;
    UI_GACHA::ucTenTry = 0;
    s_vectItems.clear();
    reveal_.leave();
}

void GachaLayer::boast()
{
    const std::string text = ui::words("ui.facebook.boast.gacha", ui::heroName(reveal_.presented()));
    // The callback ignores its arguments, so the summon effect is closed whatever result the
    // sharing reports.
    FaceBookBridge::sharedFB().fbShare_Boast(
        nullptr, text.c_str(), [](auto...) { CTutorialProcMgr::getInstance()->closeSummonEffect(); });
}
