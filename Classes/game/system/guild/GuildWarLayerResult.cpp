// The war is over: triumph or defeat, then what everybody did.
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "game/system/guild/GuildWarLayer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"

namespace {

// Plays the triumph or defeat, lays the detailed account over it once the main effect has run, and
// finally lets the player leave the scene. It draws on result_ and members_, which must be filled
// before showGuildWarResultPopup is called. The OK button that closes the scene stays hidden until
// the account has been closed.
constexpr const char* kPopup = "GuildWarResultEffectPopup.xml";
constexpr const char* kEffects = "e/effect_battle_result.xml";

float play(engine::Node* stage, const char* motion, float delay = 0)
{
    float length = 0;
    const auto effect = effects().startEffect(kEffects, motion, length, false, false, delay, false, true);
    // Without a stage or an effect the length is 0, so whatever waits for it follows at once.
    if (!stage || !effect)
        return 0;
    stage->add(effect);
    return length;
}

void loop(engine::Node* stage, const char* motion, float delay = 0)
{
    if (const auto effect = effects().startLoop(kEffects, motion, delay); stage && effect)
        stage->add(effect);
}

}

void GuildWarLayer::showGuildWarResultPopup()
{
    if (result_.war == 0) // the server knows of no war: there is nothing left to do here
        return layouts().CloseScene(true, 1);
    for (const int part : {2007002, 2007003, 100000})
        ui::hide(field({part}), {});
    effects().LoadXML(kEffects);
    pushPopup(kPopup);
    ui::hide(popupRoot(), {ui::kPopupOk});
    inPopup(ui::kPopupClose, [](Node*) {}); // the account comes first
    onPopupBack(nullptr);
    inPopup(ui::kPopupOk, [](Node*) { layouts().CloseScene(true, 1); });

    float length = 0;
    if (war::outcomeOf(result_).isLost) {
        sounds().playBGM(SoundManager::BGM_BATTLE_LOSE, 0.5f, false);
        Node* stage = ui::find(popupRoot(), {8002});
        length = play(stage, "eff_result_lose", 1);
        // Starts 0.949 after the reported length, so the loop sets in behind the falling title.
        loop(stage, "eff_result_lose_crow", length + 0.949f);
    } else {
        sounds().playBGM(SoundManager::BGM_BATTLE_WIN, 0.5f, false);
        if (auto* rays = ui::find<Sprite>(popupRoot(), {8001})) {
            rays->setVisible(true);
            rays->setBlend(engine::Blend::additive());
            rays->run(engine::forever(engine::rotateBy(0.5f, 30)));
        }
        Node* stage = ui::find(popupRoot(), {8000});
        play(stage, "eff_result_win_bg_once");
        for (const char* motion : {"eff_result_win_bg3", "eff_result_win_bg", "eff_result_win_bg2"})
            loop(stage, motion);
        length = play(stage, "eff_result_win_text");
    }
    // Waits for the title effect alone; the win's one-time background doesn't count towards the
    // length.
    getPopup()->run(
        engine::sequence({engine::wait(length), engine::call([this] { showGuildWarResultDetailPopup(); })}));
}

void GuildWarLayer::showGuildWarResultDetailPopup()
{
    war::showGuildWarHistoryDetailPopup(*this, result_, members_);
    // The account has to go first; then the button appears in the result popup beneath. Closing
    // and going back share this, or the player could be left without a way out.
    const auto close = [this] {
        popPopup(true);
        ui::show(getPopupByName(kPopup), {ui::kPopupRoot, ui::kPopupOk});
    };
    inPopup(ui::kPopupClose, [close](Node*) { close(); });
    onPopupBack(close);
}
