// The castles: on each of them one member sets up five heroes.
#include "GameContext.h"
#include "game/system/guild/GuildParts.h"
#include "game/system/guild/GuildWarMenuLayer.h"
#include "net/ReplyIds.h"
#include "player/Player.h"

namespace {

constexpr const char* kPopup = "GuildWarDefenseDeckInfoPopup.xml";
constexpr war::LineStyle kPowerLine{{202, 201, 199}, {244, 244, 244}, 20};

}

// The pointer leads into decks_, so it must not be kept across a reply that changes the decks. The
// first match is enough, because setDeck leaves a member on one castle at most.
const ST_GuildWar_DefensePlayer_Deck* GuildWarMenuLayer::ownDeck() const
{
    const auto own = std::find_if(decks_.begin(), decks_.end(), [](const ST_GuildWar_DefensePlayer_Deck& deck) {
        return !deck.isEmpty() && deck.player.uniqueNumber == player()->profile.uniqueNumber;
    });
    return own == decks_.end() ? nullptr : &*own;
}

void GuildWarMenuLayer::fillCastle(Node* castle, int index) const
{
    const ST_GuildWar_DefensePlayer_Deck& deck = decks_[static_cast<std::size_t>(index)];
    war::showCastleName(castle, {8001}, index);
    Node* owner = ui::find(castle, {10000});
    ui::show(owner, {}, !deck.isEmpty());
    // Filled even for an empty castle, which does no harm as the whole node is hidden then.
    ui::showPlayer(owner, deck.player, {8000, 8001, 9001, 9000});
}

// --- One castle

void GuildWarMenuLayer::showGuildWarDefenseDeckInfoPopup(int castle)
{
    // Set before anything else, since the drawing and both button handlers read the castle from
    // this field and not from an argument.
    castle_ = castle;
    pushPopup(kPopup);
    war::showCastleName(popupRoot(), {8000}, castle);
    // One button belongs to the part for a held castle, the other to the part for an empty one.
    // Both lead to the choice of heroes.
    for (const int button : {22007002, 22007004})
        inPopup(button, [this](Node*) { pressRegister(); });
    inPopup(22007003, [this](Node*) { pressRemove(); });
    updateGuildWarDefenseDeckInfoPopup();
}

// Also called by replies when the popup is not open; content is null then and nothing is drawn.
void GuildWarMenuLayer::updateGuildWarDefenseDeckInfoPopup()
{
    const ST_GuildWar_DefensePlayer_Deck& deck = decks_[static_cast<std::size_t>(castle_)];
    Node* content = ui::find(getPopupByName(kPopup), {ui::kPopupRoot, 10000});
    ui::show(content, {10000}, !deck.isEmpty());
    ui::show(content, {20000}, deck.isEmpty());
    ui::show(content, {20000, 22007004}, deck.isEmpty());
    if (!content || deck.isEmpty())
        return;
    Node* held = ui::find(content, {10000});
    int power = 0;
    for (int slot = 0; slot < kDeckSize; ++slot) {
        const ST_Character& hero = deck.characters[slot];
        Node* box = ui::find(held, {10000, (slot + 1) * 10000});
        // A slot without a hero is hidden and adds nothing to the power. Slot 0 stands in node
        // 10000, slot 4 in node 50000.
        ui::show(box, {}, hero.id > 0);
        if (hero.id <= 0)
            continue;
        guild::showHero(box, hero);
        power += guild::battlePower(hero);
    }
    war::showFace(ui::find(held, {20000}), deck.player);
    ui::setText(held, {9000}, deck.player.nickName);
    ui::setRichText(held, {9001},
        {{ui::localized("ui.pvp.enemy.info.cur.force") + "  ", kPowerLine.color},
            {std::to_string(power), kPowerLine.valueColor}},
        kPowerLine.fontSize);
    const bool isOwn = deck.player.uniqueNumber == player()->profile.uniqueNumber;
    ui::show(held, {22007002}, isOwn);
    // Somebody else's heroes can be removed from here by a member whose position has the greater
    // value: with the holder at 1 and the player at 2 the button shows, with both at 1 it does
    // not.
    ui::show(held, {22007003}, isOwn || deck.position < player()->guild.position);
}

void GuildWarMenuLayer::pressRegister()
{
    const ST_GuildWar_DefensePlayer_Deck* own = ownDeck();
    // A member who holds another castle has to leave that one first, and the message names it. On
    // his own castle he goes on and chooses anew.
    if (own && own->castle != castle_)
        return toastInPopup(ui::words("ui.guild.war.castle.already.register", war::castleName(own->castle)));
    showGuildWarSelectDeckPopup();
}

void GuildWarMenuLayer::pressRemove()
{
    const ST_GuildWar_DefensePlayer_Deck& deck = decks_[static_cast<std::size_t>(castle_)];
    // The holder may be gone since the popup was drawn. Then there is nobody to ask about, and a
    // redraw shows the castle as empty.
    if (deck.isEmpty())
        return updateGuildWarDefenseDeckInfoPopup();
    const bool isOwn = deck.player.uniqueNumber == player()->profile.uniqueNumber;
    if (!isOwn && deck.position > player()->guild.position)
        return toastInPopup(ui::words("ui.guild.war.castle.unregister.err.position"));
    pushMessage("PopupOkCancel.xml", "GuildWar_Defense_Deck_Unregister.xml",
        isOwn ? ui::words("ui.guild.war.castle.unregister.myself")
              : ui::words("ui.guild.war.castle.unregister", deck.player.nickName));
    // Owner and castle are copied into the handler. The deck is a reference into decks_, which a
    // reply can empty or fill with another member while the question is open.
    onPopup(ui::kPopupOk, [owner = std::int64_t{deck.player.uniqueNumber}, castle = castle_] {
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_UNREGISTER(
            owner, static_cast<std::uint8_t>(castle));
    });
}

// --- Replies

bool GuildWarMenuLayer::takeDeckReply(const PacketReader& in, std::uint16_t id)
{
    switch (id) {
    case reply::WarDecksBegin:
        // The parts that follow add single decks, so castles that were given up would stay
        // occupied without this.
        decks_ = {};
        return true;
    case reply::WarDecks:
        for (const auto& deck : in.records<ST_GuildWar_DefensePlayer_Deck>(0, 1, 255))
            setDeck(deck);
        return true;
    case reply::WarDecksEnd:
        areDecksKnown_ = true;
        setting_MyDefenseDeckCharacterUniqueNumber();
        // An open castle popup is redrawn whatever the view is, but the page only if the player is
        // still on it, since updateUI would switch him over.
        updateGuildWarDefenseDeckInfoPopup();
        if (view_ == Defence)
            updateUI(Defence, false);
        return true;
    case reply::WarDeckRegistered:
        onDeckRegistered(in);
        return true;
    case reply::WarDeckRegisteredNotice:
        // The notice carries the whole deck, so the list need not be asked for again.
        setDeck(in.at<ST_GuildWar_DefensePlayer_Deck>(0));
        afterDecksChanged();
        return true;
    case reply::WarDeckRemoved:
        onDeckRemoved(in);
        return true;
    case reply::WarDeckRemovedNotice:
        removeDeckOf(in.i64(0));
        afterDecksChanged();
        return true;
    default:
        return false;
    }
}

// Puts a deck on its castle and replaces the one that stood there. The argument must not be an
// element of decks_: removeDeckOf would clear it before it is copied.
void GuildWarMenuLayer::setDeck(const ST_GuildWar_DefensePlayer_Deck& deck)
{
    // The castle comes from a packet and serves as an index, so a number outside the array is
    // dropped, as is a deck without an owner.
    if (deck.castle >= kWarCastles || deck.isEmpty())
        return;
    // If a member moves from castle 1 to castle 3, castle 1 is emptied here before castle 3 is
    // filled.
    removeDeckOf(deck.player.uniqueNumber); // a member has one castle
    ST_GuildWar_DefensePlayer_Deck& place = decks_[deck.castle];
    place = deck;
}

void GuildWarMenuLayer::removeDeckOf(std::int64_t owner)
{
    for (ST_GuildWar_DefensePlayer_Deck& deck : decks_)
        if (deck.player.uniqueNumber == owner)
            deck.Init();
}

void GuildWarMenuLayer::onDeckRegistered(const PacketReader& in)
{
    // Somebody else may have been faster: then only the list tells.
    if (in.i32(0) != 1)
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET();
    // The reply holds the castle at byte 4 and just the heroes' ids from byte 5. The deck is put
    // together from the player's own characters; an id he does not have leaves its slot at the
    // default.
    const auto ids = in.at<HeroIds>(5);
    ST_Character heroes[kDeckSize];
    for (std::size_t slot = 0; slot < ids.size(); ++slot)
        if (const ST_Character* hero = player()->GetCharacter(ids[slot]))
            heroes[slot] = *hero;
    ST_GuildWar_DefensePlayer_Deck deck;
    deck.Set(player()->GetPlayerBasic(), player()->guild.position, in.u8(4), heroes);
    setDeck(deck);
    setting_MyDefenseDeckCharacterUniqueNumber();
    // The message goes to the screen itself, not into a popup, so the popup is closed first.
    closePopupNamed(kPopup, true);
    toast(ui::words("ui.guild.war.ok.msg.defensedeck.register"));
    afterDecksChanged();
}

void GuildWarMenuLayer::onDeckRemoved(const PacketReader& in)
{
    if (in.i32(0) != 1)
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_GET();
    // The owner is taken from the reply and not from castle_, which may belong to another popup by
    // the time the answer comes.
    removeDeckOf(in.i64(4));
    closePopupNamed(kPopup, true);
    toast(ui::words("ui.guild.war.ok.msg.defensedeck.delete"));
    afterDecksChanged();
}

void GuildWarMenuLayer::afterDecksChanged()
{
    updateGuildWarDefenseDeckInfoPopup();
    // No reload, because decks_ already holds the change.
    updateUI(isAtWar_ ? War : Defence, false);
}
