// Choosing heroes: five who defend a castle, or five to ten who go to war.
#include "GameContext.h"
#include "engine/storage/Settings.h"
#include "game/system/guild/GuildParts.h"
#include "game/system/guild/GuildWarMenuLayer.h"
#include "player/Player.h"

namespace {

// Lets the player pick heroes in two popups that share one layout: the defenders of a castle and
// the heroes taken to war. showHeroes wires a popup, a tap goes to chooseDefender or chooseForWar,
// which changes defenders_ or warHeroes_, and updateHeroes redraws title and marks from that list.
// Confirming stores the war list or sends the choice to the server; backing out calls the matching
// setting_ method, which puts the stored choice back. Those methods leave their list alone while
// its popup is open.
constexpr const char* kDefenders = "GuildWarSelectDeckPopup.xml";
constexpr const char* kWarHeroesPopup = "GuildWarUseCharacterSettingPopup.xml"; // looks the same
constexpr const char* kCastle = "GuildWarDefenseDeckInfoPopup.xml";
constexpr const char* kDefenceSetting = "defenseDeck";
constexpr const char* kWarSetting = "useDeck";
constexpr const char* kSavedForSetting = "useDeck.save"; // the start of the war that the list was saved for
constexpr int kEnter = 22007010;
constexpr int kSave = 22007011;
constexpr int kPerRow = 7;

// A stored list can name heroes the player doesn't have, and they are taken out here. What is left
// may be shorter than a full deck, so registerDeck and useHeroes check the size again.
void dropStrangers(war::HeroList& heroes)
{
    std::erase_if(heroes, [](int id) { return !AbsLayer::player()->HasCharacter(id); });
}

}

void GuildWarMenuLayer::showHeroes(
    const char* name, void (GuildWarMenuLayer::*choose)(int hero), std::function<void()> cancel)
{
    pushPopup(kDefenders);
    // Both popups come from the same layout, so the name is what tells them apart for updateHeroes
    // and the setting_ methods.
    getPopup()->setName(name);
    // One handler for each place in a row serves all rows, because the hero's id is read from the
    // userWord of the pressed button.
    for (int place = 0; place < kPerRow; ++place)
        inPopup(ui::kPopupOk + place,
            [this, choose](Node* sender) { (this->*choose)(static_cast<int>(sender->userWord())); });
    onPopup(ui::kPopupClose, cancel);
    // Close first, then cancel: while the popup can still be found by name, the setting_ method
    // behind cancel returns at once and the abandoned choice would stay.
    onPopupBack([this, cancel] {
        popPopup(true);
        cancel();
    });
}

void GuildWarMenuLayer::updateHeroes(const char* name)
{
    Node* root = ui::find(getPopupByName(name), {ui::kPopupRoot});
    const bool isForWar = std::string_view(name) == kWarHeroesPopup;
    const war::HeroList& chosen = isForWar ? warHeroes_ : defenders_;
    ui::setText(root, {9000},
        text::format("%s(%d/%d)",
            ui::localized(isForWar ? "ui.guild.war.use.character.setting.err.min" : "ui.guild.war.castle.register.des"),
            chosen.size(), isForWar ? kWarHeroes : kDeckSize));
    guild::HeroGrid grid;
    grid.heroes = guild::heroesByRank();
    grid.perRow = kPerRow;
    grid.mark = 8005;
    grid.isMarked = [&chosen](int hero) { return war::isIn(chosen, hero); };
    ui::refillTable(root, {10000, 560000}, grid.rows(), [this, grid, isForWar](Node& row, int index) {
        grid.fillRow(row, index);
        for (int place = 0; place < kPerRow; ++place) {
            Node* box = ui::find(&row, {(place + 1) * 10000});
            const Node* button = ui::find(box, {ui::kPopupOk + place});
            // In the war popup this marks the heroes on the player's own castle, the ones that
            // chooseForWar refuses to change.
            ui::show(box, {8004},
                isForWar && isDefending() && button && isOwnDefender(static_cast<int>(button->userWord())));
        }
    });
}

// --- For a castle

void GuildWarMenuLayer::showGuildWarSelectDeckPopup()
{
    showHeroes(
        kDefenders, &GuildWarMenuLayer::chooseDefender, [this] { setting_MyDefenseDeckCharacterUniqueNumber(); });
    ui::hide(popupRoot(), {kEnter});
    inPopup(kSave, [this](Node*) { registerDeck(); });
    updateHeroes(kDefenders);
}

// A tap toggles: erase returns 0 when the hero wasn't chosen, and then he is added if there is
// room. Taking one out works with a full deck too.
void GuildWarMenuLayer::chooseDefender(int hero)
{
    if (std::erase(defenders_, hero) == 0) {
        if (defenders_.size() >= kDeckSize)
            return toastInPopup(ui::words("ui.guild.war.castle.register.full"));
        defenders_.push_back(hero);
    }
    updateHeroes(kDefenders);
}

void GuildWarMenuLayer::registerDeck()
{
    if (defenders_.size() != kDeckSize)
        return toastInPopup(ui::words("ui.pvp2.deck.set.error.5"));
    // The choice is closed before the castle is checked, so the refusal below appears in the
    // castle's popup. A deck of the player's own may be replaced, another player's may not.
    popPopup(false);
    const ST_GuildWar_DefensePlayer_Deck& deck = decks_[static_cast<std::size_t>(castle_)];
    if (!deck.isEmpty() && deck.player.uniqueNumber != player()->profile.uniqueNumber)
        return ui::toast(ui::find(getPopupByName(kCastle), {ui::kPopupRoot}), {100000},
            ui::words("ui.guild.war.castle.register.otherdeck"));
    hub().ZYRPlayer_PACKET_REQ_GUILDWAR_DEFENSEPLAYER_DECK_SETTING_REGISTER(
        static_cast<std::uint8_t>(castle_), war::filledUp<kDeckSize>(defenders_));
}

void GuildWarMenuLayer::setting_MyDefenseDeckCharacterUniqueNumber()
{
    if (getPopupByName(kDefenders)) // news of others must not take the choice away
        return;
    // A deck that stands on a castle outranks the saved list. Places without a hero hold no
    // positive id and are skipped; without such a deck the last saved choice is offered.
    if (const ST_GuildWar_DefensePlayer_Deck* own = ownDeck()) {
        defenders_.clear();
        for (const int id : own->heroIds())
            if (id > 0)
                defenders_.push_back(id);
        save_MyDefenseDeckCharacterUniqueNumber();
    } else {
        defenders_ = war::loadHeroes(kDefenceSetting, kDeckSize);
    }
    dropStrangers(defenders_);
}

// A list shorter than a deck isn't stored, so it can't replace the last full one.
void GuildWarMenuLayer::save_MyDefenseDeckCharacterUniqueNumber() const
{
    if (defenders_.size() >= kDeckSize)
        war::saveHeroes(kDefenceSetting, defenders_);
}

// --- For the war

void GuildWarMenuLayer::showGuildWarUseCharacterSettingPopup(HeroChoice choice)
{
    if (isTopPopup(kWarHeroesPopup))
        return;
    showHeroes(kWarHeroesPopup, &GuildWarMenuLayer::chooseForWar,
        [this] { setting_MyDeckGuildWarUseCharacterUniqueNumber(); });
    ui::show(popupRoot(), {kSave}, choice == HeroChoice::Setting);
    ui::show(popupRoot(), {kEnter}, choice == HeroChoice::Entry);
    // Both buttons get the same handler; which one is visible depends on choice, and useHeroes
    // gets that choice.
    for (const int button : {kSave, kEnter})
        inPopup(button, [this, choice](Node*) { useHeroes(choice); });
    updateHeroes(kWarHeroesPopup);
}

bool GuildWarMenuLayer::isDefending() const
{
    return status_.guilds[0].uniqueNumber == player()->guild.uniqueNumber && player()->isGuildMember();
}

bool GuildWarMenuLayer::isOwnDefender(int hero) const
{
    const ST_GuildWar_DefensePlayer_Deck* own = ownDeck();
    const HeroIds ids = own ? own->heroIds() : HeroIds{};
    return hero > 0 && std::find(ids.begin(), ids.end(), hero) != ids.end();
}

// For a defending guild the player's castle heroes are locked: they can be neither removed nor
// added by a tap. The others toggle as in chooseDefender.
void GuildWarMenuLayer::chooseForWar(int hero)
{
    if (isDefending() && isOwnDefender(hero))
        return toastInPopup(ui::words("ui.guild.war.use.character.setting.err.defense"));
    if (std::erase(warHeroes_, hero) == 0) {
        if (warHeroes_.size() >= kWarHeroes)
            return toastInPopup(ui::words("ui.guild.war.use.character.setting.err.max"));
        warHeroes_.push_back(hero);
    }
    updateHeroes(kWarHeroesPopup);
}

// Too few heroes leave the popup open. Otherwise the list is stored and stamped with the current
// war before choice is looked at, so both buttons save. On entry the server gets the list during
// the battle, with 0 in the free places.
void GuildWarMenuLayer::useHeroes(HeroChoice choice)
{
    if (warHeroes_.size() < kDeckSize)
        return toastInPopup(ui::words("ui.guild.war.use.character.setting.err.min"));
    popPopup(false);
    war::saveHeroes(kWarSetting, warHeroes_);
    save_CurGuildWarUseDeckSaved();
    if (choice == HeroChoice::Setting)
        return toast(ui::words("ui.guild.war.ok.msg.useCharacter.save"));
    if (!isAtWar_)
        updateUI(Defence, false);
    else if (status_.GetGuildWarStatus(Player::getCurrentTimeT()) == Battle)
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_USECHARACTER_SETTING(war::filledUp<kWarHeroes>(warHeroes_));
}

// Who defends has to bring the heroes that stand on his castle.
void GuildWarMenuLayer::setting_MyDeckGuildWarUseCharacterUniqueNumber()
{
    if (getPopupByName(kWarHeroesPopup))
        return;
    warHeroes_ = war::loadHeroes(kWarSetting, kWarHeroes);
    dropStrangers(warHeroes_);
    const ST_GuildWar_DefensePlayer_Deck* own = ownDeck();
    if (!own || hub().GetGuildWarKey().first != player()->guild.uniqueNumber)
        return;
    war::HeroList defenders;
    for (const int id : own->heroIds())
        if (id > 0)
            defenders.push_back(id);
    // If even one castle hero is missing, the whole list gives way to the defenders. With 1 to 5
    // on the castle, a saved 1, 2, 3, 4, 9, 10 lacks 5 and becomes 1 to 5; 9 and 10 are lost.
    if (std::all_of(defenders.begin(), defenders.end(), [this](int id) { return war::isIn(warHeroes_, id); }))
        return;
    warHeroes_ = defenders;
    war::saveHeroes(kWarSetting, warHeroes_);
}

// The stamp holds the start of the war the list was saved for, so a choice from an earlier war
// doesn't count for this one.
bool GuildWarMenuLayer::is_Saved_CurGuildWarUseDeck() const
{
    return isAtWar_ && warHeroes_.size() >= kDeckSize
        && engine::settings().getInt(war::settingName(kSavedForSetting)) == status_.start;
}

void GuildWarMenuLayer::save_CurGuildWarUseDeckSaved() const
{
    if (isAtWar_)
        engine::settings().setInt(war::settingName(kSavedForSetting), status_.start);
}
