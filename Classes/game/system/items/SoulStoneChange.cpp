/*
 * Moves universal soul stones to one hero on the screen first and in the player's data last. While
 * the popup is open, added_ is the sole record of the presses, and the shown numbers are the
 * inventory with added_ taken from one side and put on the other. close() turns added_ into sent_
 * and a single request, and hear() books sent_ once the server has agreed. So open() has to come
 * first, and a reply that isn't handed to hear() leaves the inventory as it was.
 */
#include "game/system/items/SoulStoneChange.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "game/system/items/ItemTrade.h"
#include "manager/EffectManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kAddOne = 22007002;
constexpr int kAddTen = 22007003;
constexpr int kToast = 40000;
constexpr int kUniversal = 10000; // the boxes of both kinds of stones
constexpr int kOwn = 20000;

Player& me()
{
    return *AbsLayer::player();
}

// A number of 0 or below means that there is no such stone; open() then shows no popup.
int universalStone()
{
    return me().items().GetChangeableSoulStoneUniqueNumber();
}

// Tells how long the spark takes.
float sparkle(engine::Node* box)
{
    // Stays 0 if startEffect() sets no length, and add() then waits no time before the hero's side
    // follows.
    float length = 0;
    const auto spark = effects().startEffect("e/gacha_spark0.xml", "gacha_spark0", length);
    if (engine::Node* holder = ui::find(box, {8004}); holder && spark)
        holder->add(spark);
    if (engine::Node* count = ui::find(box, {ui::kText}))
        count->run(engine::sequence({engine::scaleTo(0.2f, 0.8f, 1.3f), engine::scaleTo(0.1f, 0.8f, 0.8f)}));
    return length;
}

}

SoulStoneChange::SoulStoneChange(AbsLayer& screen, Preview preview)
    : screen_(screen)
    , preview_(std::move(preview))
{
}

engine::Node* SoulStoneChange::panel() const
{
    return ui::find(screen_.getPopupByName(kPopup), {ui::kPopupRoot, 10000});
}

int SoulStoneChange::left() const
{
    // The inventory still holds the stones that were moved, so they are taken off here: with 25
    // owned and 10 added, 15 are left.
    return me().GetItemCount(universalStone()) - added_;
}

void SoulStoneChange::open(int heroId)
{
    // me() doesn't look for a missing player, so this has to come before the first use of it. The
    // popup stays shut unless the hero is known and owned and both kinds of stones exist.
    const CharacterInfoMgr* heroes = AbsLayer::player() ? me().GetCharacterInfoMgr() : nullptr;
    const ST_CharacterInfo* hero = heroes ? heroes->GetCharacterInfo(heroId) : nullptr;
    if (!hero || !itemInfoOf(hero->slSoulUniqueNumber) || !me().HasCharacter(heroId) || universalStone() <= 0)
        return;
    heroId_ = heroId;
    soulStone_ = hero->slSoulUniqueNumber;
    // Has to be 0 before showLeft() and showHero(), which both reckon with it.
    added_ = 0;
    effects().LoadXML("e/gacha_spark0.xml");
    screen_.pushPopup(kPopup);
    ui::setText(panel(), {ui::kText}, ui::words("ui.change.soulstone.des"));
    ui::showItem(ui::find(panel(), {kUniversal}), universalStone());
    ui::showItem(ui::find(panel(), {kOwn}), soulStone_);
    screen_.inPopup(kAddOne, [this](engine::Node*) { add(1); });
    screen_.inPopup(kAddTen, [this](engine::Node*) { add(10); });
    screen_.inPopup(ui::kPopupClose, [this](engine::Node*) { close(); });
    screen_.onPopupBack([this] { close(); });
    showLeft();
    showHero(false);
}

void SoulStoneChange::showLeft()
{
    ui::setText(panel(), {kUniversal, ui::kText}, std::to_string(left()));
}

void SoulStoneChange::add(int count)
{
    engine::Node* toast = ui::find(screen_.popupRoot(), {kToast});
    // The check gets the sum of all presses, since none of them is in the inventory yet: after one
    // press of ten, the next asks about 20.
    if (!screen_.check_PointOver(POINT_ITEM, added_ + count, soulStone_, toast))
        return;
    // A press moves its full count or nothing: with 7 left, the button for ten only brings the
    // toast.
    if (left() < count)
        return ui::toast(toast, {}, ui::words("ui.change.soulstone.nothing"));
    added_ += count;
    showLeft();
    sounds().playEffect("s/ZYR_SOUND_EFFECT_CHARACTER_CHANGESOUL.mp3");
    const float length = sparkle(ui::find(panel(), {kUniversal}));

    constexpr const char* arrow = "effect_arrow";
    if (engine::Node* place = ui::find(panel(), {8003})) {
        // The arrow is added once and later found by its name, so further presses replay it
        // instead of piling up figures.
        if (!place->childNamed(arrow))
            if (const auto figure = ui::makeFigure("arrow"))
                place->add(figure, 0, arrow);
        if (auto* figure = dynamic_cast<engine::Armature*>(place->childNamed(arrow)))
            figure->play("arrow_play", static_cast<int>(length), 0);
    }
    // Both buttons rest until showHero(true) enables them again, so a second press can't start
    // while the spark still runs.
    for (const int button : {kAddOne, kAddTen})
        ui::enable(screen_.popupRoot(), {button}, false);
    panel()->run(engine::sequence({engine::wait(length), engine::call([this] { showHero(true); })}));
}

void SoulStoneChange::showHero(bool withEffect)
{
    if (!panel())
        return;
    // Stones owned plus those not sent yet: 30 and 10 against a total of 80 show "40/80". A total
    // below 1 means that no further star can be reached, and the text for the highest grade takes
    // the place of the total.
    const int stones = me().GetItemCount(soulStone_) + added_;
    EvolutionParam next;
    me().characters().GetCharacterEvolutionParam(heroId_, stones, next);
    const bool isTopStar = next.total < 1;
    ui::setBar(panel(), {8001}, stones, next.total);
    ui::setText(panel(), {9001}, isTopStar ? "" : text::format("%d/%d", stones, next.total));
    ui::setText(panel(), {9002}, isTopStar ? text::format("%d/%s", stones, ui::words("ui.max.grade")) : "");
    ui::setText(panel(), {kOwn, ui::kText}, std::to_string(stones));
    if (withEffect) {
        sparkle(ui::find(panel(), {kOwn}));
        for (const int button : {kAddOne, kAddTen})
            ui::enable(panel()->parent(), {button}, true);
    }
    // open() comes here with added_ at 0, so the screen behind hears nothing before the first
    // press.
    if (added_ > 0 && preview_)
        preview_(stones, next, left());
}

bool SoulStoneChange::close()
{
    if (!screen_.isTopPopup(kPopup))
        return false;
    screen_.popPopup(true);
    // heroId_ is emptied in the same step, so another call can't send the stones twice. sent_
    // keeps the amount for hear(), because added_ starts again at 0.
    if (std::exchange(heroId_, 0) > 0 && added_ > 0) {
        sent_ = {soulStone_, static_cast<std::int16_t>(added_)};
        AbsLayer::hub().ZYRPlayer_PACKET_REQ_ITEM_CHANGE_CHANGEABLESOULSTONE_TO_SOULSTONE(soulStone_, sent_.count);
    }
    added_ = 0;
    return true;
}

bool SoulStoneChange::hear(const AbsLayer::Packet& packet)
{
    if (packet.id != reply::SoulStonesChanged || packet.payloadReader().i32(0) != 1)
        return false;
    // Taken out before use: a second reply finds a count of 0 and books nothing.
    const ST_Item sent = std::exchange(sent_, {});
    return sent.count > 0 && me().ChangeSoulStone(sent.itemId, sent.count) == 1;
}
