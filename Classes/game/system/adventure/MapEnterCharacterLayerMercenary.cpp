// One hero of another guild member may join for a fee. In the tower and the forest he stays until its end.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/text/RichText.h"
#include "game/system/adventure/CTeamSetMgr.h"
#include "game/system/adventure/MapEnterCharacterLayer.h"
#include "lib/Edition.h"
#include "manager/LayoutManager.h"
#include "net/ReplyIds.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

// Offers heroes of other guild members and lets one join as mercenary_. askForMercenaries fills
// offers_ from the one already hired, or sends a request whose packets onMercenaries collects;
// pressMercenary then puts one into the team or takes him out, and confirmMercenary asks before
// going on to _goBattle. The result of this method steers much of that: non-null means that he is
// already hired, so there is no list request, no fee and no question. An owner number of 0 or less
// counts as nobody stored.
const MapEnterCharacterLayer::StoredMercenary* MapEnterCharacterLayer::storedMercenary() const
{
    const StoredMercenary* stored = nullptr;
    if (entry_.kind == BATTLE_TOWER)
        stored = &player()->tower.mercenary;
    else if (entry_.kind == BATTLE_ROBBERY && player()->forest.searched)
        stored = &player()->forest.searched->mercenary;
    return stored && stored->ownerUniqueNumber > 0 ? stored : nullptr;
}

void MapEnterCharacterLayer::askForMercenaries()
{
    // Both kinds of request are answered by the same packets, so a new one waits until the running
    // list is complete.
    if (awaitsOffers_ || awaitsLent_)
        return;
    offers_.clear();
    if (!player()->isGuildMember())
        return;
    const StoredMercenary* stored = storedMercenary();
    if (!stored) {
        awaitsOffers_ = true;
        return hub().ZYRPlayer_PACKET_REQ_GUILD_MERCENARY_CHARACTER_LIST();
    }
    // The hired hero is put into the form of a normal offer and becomes the only row, so that
    // drawing and pressing need no special case.
    ST_GuildMercenaryDataWithPlayerData offer;
    offer.ownerUniqueNumber = stored->ownerUniqueNumber;
    copyText(offer.ownerNickName, stored->ownerNickName);
    offer.mercenary.character = stored->character;
    offer.mercenary.registerTime = static_cast<std::int32_t>(Player::getCurrentTimeT());
    offers_.push_back(offer);
}

void MapEnterCharacterLayer::onMercenaries(const Packet& packet)
{
    CGuildMgr& guilds = *player()->GetGuildMgr();
    const std::int64_t guild = player()->guild.uniqueNumber;
    if (!awaitsOffers_ && !awaitsLent_)
        return;
    // The list comes in several packets. This one empties the old data, so that the following ones
    // can simply add to it.
    if (packet.id == reply::GuildMercenariesBegin) {
        offers_.clear();
        lent_.clear();
        if (awaitsOffers_)
            guilds.Init_GuildMercenaryData(guild);
        return;
    }
    if (packet.id == reply::GuildMercenaries) {
        for (const auto& offer : packet.payloadReader().records<ST_GuildMercenaryDataWithPlayerData>(0, 1, 255)) {
            // The player's own entries show which heroes he has lent out; isOnOffer keeps them
            // from being offered back to him.
            if (awaitsLent_ && offer.ownerUniqueNumber == player()->profile.uniqueNumber)
                lent_.insert(int{offer.mercenary.character.id});
            if (!awaitsOffers_ || !isOnOffer(offer))
                continue;
            // Registered before the check for used owners: an owner who has already helped stays
            // known to the guild data but is not offered again.
            guilds.Register_GuildMercenaryData(guild, offer.ownerUniqueNumber, offer.mercenary);
            const auto& used = player()->guild.usedMercenaries;
            if (std::none_of(used.begin(), used.end(),
                    [&](const auto& use) { return use.ownerUniqueNumber == offer.ownerUniqueNumber; }))
                offers_.push_back(offer);
        }
        return;
    }
    // Reached by the packet that closes the list. The strongest come first, and equals keep the
    // order in which they arrived.
    std::stable_sort(offers_.begin(), offers_.end(), [](const auto& one, const auto& other) {
        return ui::battlePower(one.mercenary.character) > ui::battlePower(other.mercenary.character);
    });
    awaitsOffers_ = awaitsLent_ = false;
    showList();
}

bool MapEnterCharacterLayer::isOnOffer(const ST_GuildMercenaryDataWithPlayerData& offer) const
{
    // A hero may be at most as high as the player: at level 20 one of level 20 passes and one of
    // 21 does not.
    const ST_Character& hero = offer.mercenary.character;
    return offer.ownerUniqueNumber != player()->profile.uniqueNumber && hero.level <= player()->purse.level
        && mayJoin(hero);
}

void MapEnterCharacterLayer::restoreMercenary()
{
    const StoredMercenary* stored = storedMercenary();
    const SavedTeam saved = CTeamSetMgr::load(entry_.kind);
    // Hero and owner must both match the saved team, as different members can lend the same hero.
    const bool isSaved = stored && saved.mercenary == stored->character.id && saved.isOwner(stored->ownerUniqueNumber);
    if (!isSaved || stored->status.life == 0)
        return;
    // Outside a guild he cannot come along; the team is saved again with its own heroes only, so
    // that he is no longer part of it.
    if (!player()->isGuildMember())
        return CTeamSetMgr::save(entry_.kind, saved.heroes);
    if (team_.size() >= kDeckSize || isInTeam(stored->character.id))
        return;
    mercenary_ = {stored->ownerUniqueNumber, stored->ownerNickName, stored->character};
    team_.push_back(int{stored->character.id});
}

void MapEnterCharacterLayer::fillMercenary(Node& row, int index)
{
    if (index < 0 || index >= static_cast<int>(offers_.size()))
        return;
    const auto& offer = offers_[static_cast<std::size_t>(index)];
    const ST_Character& hero = offer.mercenary.character;
    Node* card = ui::find(&row, {40000});
    if (Node* box = ui::find(card, {10000})) {
        ui::showHero(box, hero);
        markBox(*box, hero, offer.ownerUniqueNumber);
    }
    const bool isFree = storedMercenary() != nullptr;
    // The name field has a fixed size and may be filled to the end without a closing zero.
    ui::setText(
        card, {9000}, std::string(offer.ownerNickName, strnlen(offer.ownerNickName, sizeof offer.ownerNickName)));
    // The Japanese edition shows the hero's power in place of the price. Elsewhere either the fee
    // or the word for free appears, depending on whether he is already hired.
    ui::show(card, {8001}, !IS_JAPAN_VERSION && !isFree);
    ui::show(card, {8002}, !IS_JAPAN_VERSION && !isFree);
    ui::show(card, {9001}, !IS_JAPAN_VERSION && !isFree);
    ui::show(card, {9002}, !IS_JAPAN_VERSION && isFree);
    ui::show(card, {9003}, IS_JAPAN_VERSION);
    ui::setNumber(card, {9001}, feeOf(offer.ownerUniqueNumber, hero.id));
    ui::setText(card, {9002}, ui::words("ui.free"));
    ui::setText(card, {9003}, text::format("%s : %d", ui::words("ui.pvp.enemy.info.cur.force"), ui::battlePower(hero)));
}

int MapEnterCharacterLayer::feeOf(std::int64_t owner, int hero) const
{
    const int use = entry_.kind == BATTLE_TOWER ? MERCENARY_TOWER
        : entry_.kind == BATTLE_ROBBERY         ? MERCENARY_FOREST
                                                : MERCENARY_BATTLE;
    // Stays 0 for a hired mercenary; otherwise Can_Guild_MercenaryUse receives it to fill in.
    int fee = 0;
    if (!storedMercenary())
        player()->GetGuildMgr()->Can_Guild_MercenaryUse(*player(), owner, hero, use, fee);
    return fee;
}

void MapEnterCharacterLayer::pressMercenary(int index)
{
    if (index < 0 || index >= static_cast<int>(offers_.size()))
        return;
    const auto& offer = offers_[static_cast<std::size_t>(index)];
    const ST_Character& hero = offer.mercenary.character;
    // There is one mercenary at a time. Pressing his own row takes him out, and any other row is
    // refused until that is done.
    if (mercenary_) {
        if (mercenary_->hero.id != hero.id || mercenary_->owner != offer.ownerUniqueNumber)
            return toast("ui.battle.enter.deck.err2");
        leaveTeam(hero.id);
        return teamChanged();
    }
    // team_ knows heroes by id alone, so the same hero cannot stand in it twice, whoever owns him.
    if (isInTeam(hero.id))
        return toast("ui.battle.enter.deck.err");
    if (isDead(hero.id, offer.ownerUniqueNumber) || team_.size() >= kDeckSize)
        return;
    mercenary_ = {offer.ownerUniqueNumber,
        std::string(offer.ownerNickName, strnlen(offer.ownerNickName, sizeof offer.ownerNickName)), hero};
    joinTeam(hero.id);
    teamChanged();
}

void MapEnterCharacterLayer::confirmMercenary()
{
    // Without a mercenary, or with one already hired, there is nothing to confirm.
    if (!mercenary_ || storedMercenary())
        return _goBattle();
    const std::string& owner = mercenary_->ownerName;
    const std::string hero = ui::heroName(mercenary_->hero.id);
    const std::string onceADay = ui::words("ui.battle.enter.deck.mercenaryuse2", owner);
    constexpr const char* name = "GuildMercenaryUsePopup.xml";
    // This edition puts both texts into one plain message and names no fee.
    if (IS_JAPAN_VERSION) {
        pushMessage("PopupOkCancel.xml", name,
            ui::words("ui.battle.enter.deck.mercenaryuse3", owner, hero) + "\n\n" + onceADay);
        return onPopup(ui::kPopupOk, [this] { _goBattle(); });
    }

    // Read once and captured below, so the amount shown is also the one checked on confirming.
    const int fee = feeOf(mercenary_->owner, mercenary_->hero.id);
    pushPopup(name);
    const auto write = [this](int tag, const std::string& text) {
        LayoutManager::makeRichTextUI(ui::find<engine::RichText>(popupRoot(), {tag}), text,
            ui::find<engine::Label>(popupRoot(), {9003}), {248, 255, 185}, {255, 127, 23}, 20);
    };
    write(9000, ui::words("ui.battle.enter.deck.mercenaryuse1", owner, hero));
    write(9001, onceADay);
    ui::setText(popupRoot(), {9002}, std::to_string(fee));
    onPopup(ui::kPopupOk, [this, fee] {
        // Too little money leads to the charge popup, and no request for the battle is sent. A fee
        // of 0 skips the check.
        if (fee > 0 && !player()->HasPoint(POINT_GAME_MONEY, fee))
            return makeGoChargeGamemoneyPopup();
        _goBattle();
    });
}

// As he is when the battle begins for the first time.
MapEnterCharacterLayer::StoredMercenary MapEnterCharacterLayer::hiredNow() const
{
    // Without a mercenary the record stays as constructed; onRobberyBegun then passes null in its
    // place.
    StoredMercenary hired;
    if (mercenary_)
        hired.Set(mercenary_->owner, mercenary_->ownerName.c_str(), mercenary_->hero, {-1, 0, -1});
    return hired;
}
