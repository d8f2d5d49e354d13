// What can be done on the battlefield: looking at a castle, choosing a team, waking heroes.
#include "GameContext.h"
#include "data/CharacterStat.h"
#include "data/GuildWarInfoMgr.h"
#include "game/system/guild/GuildParts.h"
#include "game/system/guild/GuildWarLayer.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

namespace {

// Shows and answers the popups that open over the battlefield: a castle's state, the choice of a
// team and the choice of heroes to wake. Each show function pushes a layout and wires its buttons,
// and its update function fills the popup from the guild model, so it can run again after every
// press. The castle popup works on selectedCastle_ and leads to the team popup; confirming a team
// then depends on whether the castle popup is still open. playDeck_ and revived_ keep the chosen
// hero ids between presses. Changes to the war go out as requests to the server and aren't written
// into the model here.
constexpr const char* kCastle = "GuildWarCastleInfoPopup.xml";
constexpr const char* kDeck = "GuildWarSelectPlayDeckPopup.xml";
constexpr const char* kRebirth = "GuildWarRebirthSelectDeckPopup.xml";
constexpr int kConfirm = 22007011;
constexpr int kPerRow = 7;
// A life of -1 in a hero's status means unhurt, so it must not be taken for a number of points.
constexpr int kFullLife = -1;
constexpr int kFullEnergy = 1000;
constexpr war::LineStyle kPowerLine{{192, 201, 199}, {244, 244, 244}, 24};

int skillPips(int star)
{
    // Indexed by star: 3 gives one pip, 4 gives two, 5 to 7 give three. A star outside the table,
    // such as 8 or -1, gives none.
    constexpr int byStar[] = {0, 0, 0, 1, 2, 3, 3, 3};
    return star >= 0 && star < static_cast<int>(std::size(byStar)) ? byStar[star] : 0;
}

int fullLife(const ST_Character& hero)
{
    // Worked out from the hero and the player's item, skill and weapon tables, then cut to a whole
    // number so that it can be compared with status.life.
    const Player& player = *AbsLayer::player();
    return static_cast<int>(GetCharacterLifeForce(hero, player.GetCharacterInfoMgr(), player.GetItemInfoMgr(),
        player.GetSkillInfoMgr(), player.GetWeaponInfoMgr()));
}

// Slots with an id of 0 or less are empty and left out, so places in the popups count real heroes
// only. The pointers lead into the player's own record and are good only while that record stays
// as it is; no player gives an empty list.
std::vector<const ST_CharacterWithBattleStatus*> heroesOf(const ST_GuildWar_Player* player)
{
    std::vector<const ST_CharacterWithBattleStatus*> heroes;
    if (player)
        for (const ST_CharacterWithBattleStatus& hero : player->characters)
            if (hero.character.id > 0)
                heroes.push_back(&hero);
    return heroes;
}

std::size_t rowsFor(std::size_t heroes)
{
    // Rounds up: 15 heroes give (15 + 6) / 7 = 3 rows, 14 give 2, none give 0.
    return (heroes + kPerRow - 1) / kPerRow;
}

}

// --- Heroes with their wounds

void GuildWarLayer::makeCharacterBattleInfoBox(Node* node, const ST_CharacterWithBattleStatus& hero) const
{
    const int whole = fullLife(hero.character);
    // Negative life means full, and more than the computed maximum is cut to it. With a maximum of
    // 500, both -1 and 620 draw a full bar, while 120 stays 120.
    const int life = hero.status.life < 0 || hero.status.life > whole ? whole : int{hero.status.life};
    ui::setBar(node, {8001}, life, whole);
    ui::show(node, {8006}, hero.status.life == 0);
    ui::show(node, {8003}, life > 0);
    ui::setBar(node, {8003}, hero.status.skillEnergy, kFullEnergy);
    // A dead hero shows no pips, whatever its star.
    const int pips = life > 0 ? skillPips(hero.character.star) : 0;
    for (int pip = 0; pip < 3; ++pip) {
        ui::show(node, {10000, 8000 + pip}, pip < pips);
        // A pip is lit only if the hero has it and a use remains: with star 4 and one use left,
        // two pips stand and the first is lit.
        ui::show(node, {10000, 8004 + pip}, pip < pips && pip < hero.status.remainingCount);
    }
}

void GuildWarLayer::showWarHero(Node* box, const ST_CharacterWithBattleStatus& hero) const
{
    guild::showHero(box, hero.character);
    makeCharacterBattleInfoBox(ui::find(box, {10000}), hero);
}

void GuildWarLayer::fillHeroRow(Node& row, int index, const war::HeroList& chosen, bool marksDefenders) const
{
    const auto heroes = heroesOf(GetGuildWar_Player_Me());
    // Stays null unless marks are wanted and the player's own castle is under attack; then no hero
    // is marked as a defender.
    const ST_GuildWar_OccupationData* fought =
        marksDefenders && isOwnCastleFought() ? GetGuildWar_OccupationData_Me() : nullptr;
    for (int place = 0; place < kPerRow; ++place) {
        // Row 2, place 3 is hero 2 * 7 + 3 = 17 of the list. The table's row count comes from the
        // same list, so both must skip empty slots alike.
        const auto number = static_cast<std::size_t>(index * kPerRow + place);
        Node* box = ui::find(&row, {(place + 1) * 10000});
        // The last row may be part full: with 15 heroes it shows one box and hides six.
        ui::show(box, {}, number < heroes.size());
        if (!box || number >= heroes.size())
            continue;
        const int id = heroes[number]->character.id;
        showWarHero(box, *heroes[number]);
        ui::show(box, {8005}, war::isIn(chosen, id));
        ui::show(box, {8004},
            fought
                && std::find(std::begin(fought->characters), std::end(fought->characters), id)
                    != std::end(fought->characters));
        // The press handlers are wired by place, not by row, so the button itself has to carry the
        // hero's id.
        if (Node* button = ui::find(box, {ui::kPopupOk + place}))
            button->setUserWord(id);
    }
}

// --- A castle

void GuildWarLayer::showGuildWarCastleInfoPopup(int castle)
{
    pushPopup(kCastle);
    war::showCastleName(popupRoot(), {8000}, castle);
    inPopup(22007002, [this](Node*) { pressChangeDeck(); });
    inPopup(22007007, [this](Node*) { pressAttack(); });
    inPopup(22007012, [this](Node*) { pressTake(); });
    updateGuildWarCastleInfoPopup();
}

void GuildWarLayer::updateGuildWarCastleInfoPopup()
{
    // With the castle popup closed there is no body, and the call does nothing.
    Node* body = ui::find(getPopupByName(kCastle), {ui::kPopupRoot, 10000});
    if (!body)
        return;
    // No occupation data means that nobody holds the castle: the panel with the button for taking
    // it replaces the holder's.
    const ST_GuildWar_OccupationData* castle = GetGuildWar_OccupationData(selectedCastle_);
    ui::show(body, {10000}, castle);
    ui::show(body, {20000}, !castle);
    ui::show(body, {20000, 22007012}, !castle);
    if (castle)
        fillHolder(ui::find(body, {10000}), *castle);
}

void GuildWarLayer::fillHolder(Node* held, const ST_GuildWar_OccupationData& castle)
{
    const ST_GuildWar_Player* holder = GetGuildWar_Player(castle.occupier.uniqueNumber);
    if (!holder)
        return;
    int power = 0;
    for (int slot = 0; slot < kDeckSize; ++slot) {
        // The castle keeps only hero ids; wounds and strength come from the holder's record. An id
        // without a record hides its box and adds no power.
        const ST_CharacterWithBattleStatus* hero = holder->GetCharacterWithBattleStatus(castle.characters[slot]);
        Node* box = ui::find(held, {10000, (slot + 1) * 10000});
        ui::show(box, {}, hero);
        if (!hero)
            continue;
        showWarHero(box, *hero);
        // Counted from the hero alone, without its battle status, so wounds don't lower the power
        // shown.
        power += guild::battlePower(hero->character);
    }
    war::showFace(ui::find(held, {20000}), castle.occupier);
    ui::setText(held, {9000}, castle.occupier.nickName);
    war::showLine(held, {9001}, "ui.pvp.enemy.info.cur.force", std::to_string(power), kPowerLine);

    const bool isAttacked = isAttacker(castle.guildUniqueNumber);
    const ST_GuildWar_BuffUseData* buffs = war()->GetGuildWar_BuffUseData(castle.occupier.uniqueNumber);
    ui::show(held, {30000});
    // Cover 0 reads isBought[1] and cover 3 reads isBought[4]. The test for 4 comes first, so
    // isBought[5] is never read.
    for (int buff = 0; buff < 5; ++buff) // covered while it wasn't bought; the fifth can't be
        ui::show(held, {30000, 8000 + buff}, !buffs || buff == 4 || buffs->isBought[buff + 1] == 0);
    ui::show(held, {8000}, isAttacked);
    ui::show(held, {8001}, !isAttacked);

    const bool isFought = castle.IsBattleStatus(Player::getCurrentTimeT());
    const bool isMine = castle.occupier.uniqueNumber == player()->profile.uniqueNumber;
    // Without a fight exactly one of the two buttons shows: changing the team for the holder,
    // attacking for everybody else. During a fight neither does.
    ui::show(held, {22007002}, !isFought && isMine);
    ui::show(held, {22007007}, !isFought && !isMine);
    // A guild mate's castle keeps its attack button in sight, but it can't be pressed.
    ui::enable(held, {22007007}, castle.guildUniqueNumber != player()->guild.uniqueNumber);
    ui::show(held, {8002}, isFought);
    ui::show(held, {40000}, isFought);
    if (!isFought)
        return;
    war::playIn(ui::find(held, {8002}), "ui_ani_knife", "ui_ani_knife");
    if (const ST_GuildWar_Player* enemy = GetGuildWar_Player(castle.attacker)) {
        Node* panel = ui::find(held, {40000});
        war::showFace(panel, enemy->player);
        ui::setText(panel, {9000}, enemy->player.nickName);
        // The picture names the side of the one who attacks this castle, which is the opposite of
        // the holder's: a holder from the attacking guild is fought by a defender.
        ui::setPicture(
            panel, {8002}, isAttacked ? "Kelda/ko/image/mask/txt_defense.png" : "Kelda/ko/image/mask/txt_offense.png");
    }
}

void GuildWarLayer::pressChangeDeck()
{
    // Looked up again at the press, since the castle may have changed hands after the popup was
    // drawn; if so, the screen is only refreshed.
    const ST_GuildWar_OccupationData* castle = GetGuildWar_OccupationData(selectedCastle_);
    if (!castle || castle->occupier.uniqueNumber != player()->profile.uniqueNumber)
        return updateUI();
    if (castle->IsBattleStatus(Player::getCurrentTimeT()))
        return ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.deck.change.err"));
    showGuildWarSelectPlayDeckPopup();
}

void GuildWarLayer::refuseSecondCastle()
{
    ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.play.already.occupation", war::castleName(heldCastle_)));
}

void GuildWarLayer::pressAttack()
{
    // heldCastle_ is a castle's index, or kWarCastles when the player holds none, so a smaller
    // value means one is held already.
    if (heldCastle_ < kWarCastles)
        return refuseSecondCastle();
    const ST_GuildWar_OccupationData* castle = GetGuildWar_OccupationData(selectedCastle_);
    const bool isEnemy = castle && castle->guildUniqueNumber != player()->guild.uniqueNumber;
    if (isEnemy)
        return showGuildWarSelectPlayDeckPopup();
    // A castle held by a guild mate gets the message about the same guild; one that is empty or
    // the player's own gets the general one.
    ui::toast(popupRoot(), {100000},
        ui::words(castle && castle->occupier.uniqueNumber != player()->profile.uniqueNumber
                ? "ui.guild.war.play.sameguild"
                : "ui.guild.war.play.battle.err"));
    updateUI();
}

void GuildWarLayer::pressTake()
{
    // Both conditions are needed: the castle is still empty and the player holds no other. If both
    // fail, the message about the occupied castle wins.
    if (!GetGuildWar_OccupationData(selectedCastle_) && heldCastle_ >= kWarCastles)
        return showGuildWarSelectPlayDeckPopup();
    if (GetGuildWar_OccupationData(selectedCastle_))
        ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.play.battle.err"));
    else
        refuseSecondCastle();
    updateUI();
}

// --- The team

void GuildWarLayer::showGuildWarSelectPlayDeckPopup()
{
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    pushPopup(kDeck);
    // Presses change playDeck_ at once, so closing and going back both have to set the deck again
    // instead of merely leaving.
    const auto cancel = [this] {
        popPopup(true);
        setting_MyGuildWarDeckCharacterUniqueNumber();
    };
    inPopup(ui::kPopupClose, [cancel](Node*) { cancel(); });
    onPopupBack(cancel);
    if (!own)
        return;
    // Heroes who died or left the record since the last choice are dropped before drawing: {11,
    // 12, 13} with 12 at life 0 becomes {11, 13}.
    std::erase_if(playDeck_, [own](int id) {
        const auto* hero = own->GetCharacterWithBattleStatus(id);
        return !hero || hero->status.life == 0;
    });
    for (int place = 0; place < kPerRow; ++place)
        inPopup(ui::kPopupOk + place, [this](Node* sender) { chooseForDeck(static_cast<int>(sender->userWord())); });
    inPopup(kConfirm, [this](Node*) { confirmDeck(); });
    updateGuildWarSelectPlayDeckPopup();
}

void GuildWarLayer::updateGuildWarSelectPlayDeckPopup()
{
    Node* root = ui::find(getPopupByName(kDeck), {ui::kPopupRoot});
    ui::setText(root, {9000},
        text::format("%s(%d/%d)", ui::localized("ui.guild.war.castle.register.des"), playDeck_.size(), kDeckSize));
    ui::refillTable(root, {10000, 560000}, rowsFor(heroesOf(GetGuildWar_Player_Me()).size()),
        [this](Node& row, int index) { fillHeroRow(row, index, playDeck_, false); });
}

void GuildWarLayer::chooseForDeck(int hero)
{
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    const auto* record = own ? own->GetCharacterWithBattleStatus(hero) : nullptr;
    if (!record)
        return;
    // A press toggles: erase returns 0 only if the hero wasn't chosen yet. The limits below
    // therefore apply to adding, and a hero can be taken out of a full team.
    if (std::erase(playDeck_, hero) == 0) {
        if (playDeck_.size() >= kDeckSize)
            return ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.castle.register.full"));
        if (record->status.life == 0)
            return ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.rebirth.need"));
        playDeck_.push_back(hero);
    }
    updateGuildWarSelectPlayDeckPopup();
}

void GuildWarLayer::confirmDeck()
{
    if (playDeck_.empty())
        return;
    // The team popup goes before the message or the request, and the castle popup, if there was
    // one, stays to tell selectDeckPopup_OKButton what the team is for.
    popPopup(false);
    if (playDeck_.size() >= kDeckSize)
        return selectDeckPopup_OKButton();
    pushMessage("PopupOkCancel.xml", "GuildWar_PVP_Enter_Check_Popup.xml",
        ui::localized("ui.map.enter.not.enough.member") + "\n" + ui::localized("ui.tutorial.continue"));
    onPopup(ui::kPopupOk, [this] { selectDeckPopup_OKButton(); });
}

// From a castle's popup the team attacks it or stays to defend it; from the field it only gets ready.
void GuildWarLayer::selectDeckPopup_OKButton()
{
    const HeroIds team = war::filledUp<kDeckSize>(playDeck_);
    const auto changeDeckOf = [&](int castle) {
        // Remembered because onCastleDeckChanged is handed only a result, not the castle it
        // belongs to.
        changedCastle_ = castle;
        hub().ZYRPlayer_PACKET_REQ_GUILDWAR_CASTLE_DECK_SETTING_CHANGE(static_cast<std::uint8_t>(castle), team);
    };
    if (const Node* popup = getPopupByName(kCastle)) {
        const ST_GuildWar_OccupationData* castle = GetGuildWar_OccupationData(selectedCastle_);
        // An empty castle has holder 0 and is taken with the same request as an attack.
        const std::int64_t holder = castle ? std::int64_t{castle->occupier.uniqueNumber} : 0;
        if (castle && holder == player()->profile.uniqueNumber)
            return changeDeckOf(selectedCastle_);
        // Checked once more, as a guild mate may have taken the castle while the team was being
        // chosen.
        if (castle && castle->guildUniqueNumber == player()->guild.uniqueNumber)
            return ui::toast(ui::find(popup, {ui::kPopupRoot}), {100000}, ui::words("ui.guild.war.play.sameguild"));
        return hub().ZYRPlayer_PACKET_REQ_GUILDWAR_ATTACK_START(
            static_cast<std::uint8_t>(selectedCastle_), holder, team);
    }
    // With a castle held, its defenders are what changes, so the server is asked. Otherwise the
    // team is just saved, and no request is sent.
    if (heldCastle_ < kWarCastles)
        return changeDeckOf(heldCastle_);
    save_MyGuildWarDeckCharacterUniqueNumber();
    updateUI();
    toast(ui::words("ui.guild.war.ok.msg.attackdeck.change"));
}

// --- Waking heroes

void GuildWarLayer::showGuildWarRebirthSelectDeckPopup()
{
    pushPopup(kRebirth);
    // Each opening starts with nobody chosen, unlike the team, which keeps playDeck_.
    revived_.clear();
    for (int place = 0; place < kPerRow; ++place)
        inPopup(ui::kPopupOk + place, [this](Node* sender) { chooseForRebirth(static_cast<int>(sender->userWord())); });
    inPopup(kConfirm, [this](Node*) { askForRebirth(); });
    updateGuildWarRebirthSelectDeckPopup();
}

void GuildWarLayer::updateGuildWarRebirthSelectDeckPopup()
{
    Node* root = ui::find(getPopupByName(kRebirth), {ui::kPopupRoot});
    if (!root)
        return;
    ui::setText(root, {9000}, ui::words("ui.guild.war.character.rebirth.des"));
    // The -1 for "not for sale" is shown as 0; askForRebirth still refuses it.
    ui::setText(
        root, {9001}, ui::words("ui.guild.war.rebirth.fee", std::max(Get_GuildWar_Characters_RebirthInfo(), 0)));
    ui::refillTable(root, {10000, 570000}, rowsFor(heroesOf(GetGuildWar_Player_Me()).size()),
        [this](Node& row, int index) { fillHeroRow(row, index, revived_, true); });
}

void GuildWarLayer::chooseForRebirth(int hero)
{
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    const auto* record = own ? own->GetCharacterWithBattleStatus(hero) : nullptr;
    if (!record)
        return;
    const ST_GuildWar_OccupationData* held = GetGuildWar_OccupationData_Me();
    const bool isDefending =
        held && std::find(std::begin(held->characters), std::end(held->characters), hero) != std::end(held->characters);
    // Defenders can't be woken while their castle is fought over. This comes before the toggle, so
    // a press can't drop such a hero from the choice either.
    if (isDefending && isOwnCastleFought())
        return ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.rebirth.err.battle"));
    if (std::erase(revived_, hero) == 0) {
        // Full life is written either as -1 or as the computed maximum. Anyone below that may be
        // chosen, wounded or dead.
        if (record->status.life == kFullLife || record->status.life == fullLife(record->character))
            return ui::toast(popupRoot(), {100000}, ui::words("ui.guild.war.rebirth.full.hp"));
        revived_.push_back(hero);
    }
    updateGuildWarRebirthSelectDeckPopup();
}

int GuildWarLayer::Get_GuildWar_Characters_RebirthInfo() const
{
    const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
    const CGuildWarInfoMgr* table = player()->GetGuildWarInfoMgr();
    int total = 0;
    // Each hero is priced by its next rebirth: heroes woken 0 and 2 times cost the table's fees
    // for 1 and 3 added together. One missing hero or fee makes the whole choice -1; an empty
    // choice costs 0.
    for (const int id : revived_) {
        const auto* hero = own ? own->GetCharacterWithBattleStatus(id) : nullptr;
        std::int16_t fee = 0;
        // The hero's offset in characters is also its index in rebirthCounts. The count is capped
        // at 255 to fit the table's one-byte key.
        if (!hero || !table
            || !table->GetGuildWar_CharactersRebirth(
                static_cast<std::uint8_t>(std::min(own->rebirthCounts[hero - own->characters] + 1, 255)), fee))
            return -1;
        total += fee;
    }
    return total;
}

void GuildWarLayer::askForRebirth()
{
    const int fee = Get_GuildWar_Characters_RebirthInfo();
    // An empty choice costs 0, not -1, so it needs its own test. A fee of 0 or more with somebody
    // chosen also proves that the player's record and the hero exist, which the code below relies
    // on.
    if (revived_.empty() || fee < 0)
        return;
    std::string question = ui::words("ui.guild.war.rebirth.characters", fee);
    if (revived_.size() == 1) {
        const ST_GuildWar_Player* own = GetGuildWar_Player_Me();
        const auto* hero = own->GetCharacterWithBattleStatus(revived_[0]);
        const std::string name = ui::heroName(revived_[0]);
        question = ui::words(
            "ui.guild.war.rebirth.character", name, fee, name, int{own->rebirthCounts[hero - own->characters]});
    }
    pushMessage("PopupOkCancel.xml", "GuildWar_Caracter_Rebirth_Popup.xml", question);
    onPopup(ui::kPopupOk, [this, fee] {
        // The request goes out only if the crystals suffice for the fee named in the question.
        if (canPayOrOffer({POINT_CRYSTAL, fee, 0}))
            hub().ZYRPlayer_PACKET_REQ_GUILDWAR_CHARACTERS_REBIRTH(war::filledUp<kWarHeroes>(revived_));
    });
}
