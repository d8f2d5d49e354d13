// The emblem, put together from a shape, a mark and an ornament.
#include "GameContext.h"
#include "data/GuildInfoMgr.h"
#include "game/system/guild/GuildMainLayer.h"
#include "game/system/guild/GuildParts.h"
#include "manager/LayoutManager.h"
#include "player/CGuildMgr.h"
#include "player/Player.h"

namespace {

// Lets the player put an emblem together, shows its price and sends the choice to the server.
// chosenEmblem_ holds one emblem id for each part and is a draft: presses change it and the
// preview, while the guild keeps its emblem until the server confirms. The table shows all emblems
// of the part picked by tab_, whether owned or not, once emblems_ is complete. Ownership is read
// from the guild model, so parts that the guild already has cost nothing.
constexpr const char* kPopup = "GuildMainSelectEmblemPopup.xml";
constexpr int kTable = 630000;
// Cells in a table row. The popup's buttons and the cell tags 10000 to 40000 follow this number.
constexpr int kInRow = 4;
constexpr int kApply = 22007006;
// The tabs of the three parts take 22007007 to 22007009. The next tag is the button that goes back
// to the current emblem, so there is no room for a fourth tab.
constexpr int kFirstPart = 22007007;

const CGuildInfoMgr* table()
{
    return AbsLayer::player()->GetGuildInfoMgr();
}

// False as well when the guild manager doesn't know the guild; its emblems are then priced as if
// none were owned.
bool isOwned(int emblem)
{
    const CGuildCommon* guild = AbsLayer::player()->GetGuildMgr()->FindGuild(AbsLayer::player()->guild.uniqueNumber);
    return guild && guild->emblems().contains(emblem);
}

// The order is that of ucEmblemPartsType, so a part's type can be used as index here and in
// chosenEmblem_.
EmblemIds partsOf(const ST_GuildData& guild)
{
    return {guild.emblems[0], guild.emblems[1], guild.emblems[2]};
}

}

void GuildMainLayer::showGuildMainSelectEmblemPopup()
{
    const auto own = guild::own();
    if (!own)
        return;
    pushPopup(kPopup);
    for (int column = 0; column < kInRow; ++column)
        onButton(ui::kPopupOk + column, [this](Node* sender) {
            const auto* emblem = table()->GetGuildEmblemInfoByUniqueNumber(static_cast<int>(sender->userWord()));
            // The type comes from the data table and is used as an index on the next line, so a
            // value outside the parts is ignored.
            if (!emblem || emblem->ucEmblemPartsType >= kEmblemParts)
                return;
            // Replaces one part and keeps the others. The table needs no redraw, since its cells
            // show what the guild uses and not what is chosen.
            chosenEmblem_[emblem->ucEmblemPartsType] = emblem->siEmblemUniqueNumber;
            updateGuildSelectEmblemPopup_LeftBox();
        });
    onButton(kApply, [this](Node*) { applyEmblem(); });
    for (int part = 0; part < kEmblemParts; ++part)
        onButton(kFirstPart + part, [this, part](Node*) {
            tab_ = part;
            updateGuildSelectEmblemPopup();
        });
    // Drops the draft and returns to what the guild uses now, read anew in case it has changed
    // since the popup opened.
    onButton(22007010, [this](Node*) {
        if (const auto current = guild::own())
            chosenEmblem_ = partsOf(*current);
        updateGuildSelectEmblemPopup_LeftBox();
    });

    tab_ = 0;
    // Starting from the current emblem means that there is nothing to apply at first, and the
    // button stays disabled until a part differs.
    chosenEmblem_ = partsOf(*own);
    ui::showSpinner(popupRoot(), {8001}, true);
    emblems_.await();
    hub().ZYRPlayer_PACKET_REQ_GUILD_EMBLEMLIST();
    updateGuildSelectEmblemPopup();
    updateGuildSelectEmblemPopup_LeftBox();
}

// --- All there are

void GuildMainLayer::updateGuildSelectEmblemPopup()
{
    Node* root = rootOf(kPopup);
    if (!root || !table())
        return;
    ui::chooseTab(root, {}, kFirstPart, kEmblemParts, tab_);
    // The tabs react while the list is on its way; the table waits for it.
    if (!emblems_.isComplete())
        return;
    ui::showSpinner(root, {8001}, false);
    std::vector<const ST_GuildEmblemInfo*> shown;
    for (const auto& [id, emblem] : table()->GetGuildEmblemInfoMap())
        if (emblem.ucEmblemPartsType == tab_)
            shown.push_back(&emblem);
    // Rounds up, so a last row that is not full still counts: 9 emblems make (9 + 3) / 4 = 3 rows,
    // and none make 0.
    const std::size_t rows = (shown.size() + kInRow - 1) / kInRow;
    ui::refillTable(root, {kTable}, rows, [this, shown](Node& row, int index) {
        for (int column = 0; column < kInRow; ++column) {
            // Numbers run on through the rows: row 2, column 1 is number 9. With 9 emblems the
            // last is number 8, so this cell is hidden along with those after it.
            const auto number = static_cast<std::size_t>(index * kInRow + column);
            Node* cell = ui::find(&row, {(column + 1) * 10000});
            ui::show(cell, {}, number < shown.size());
            if (!cell || number >= shown.size())
                continue;
            fillEmblem(*cell, *shown[number]);
            if (Node* button = ui::find(cell, {ui::kPopupOk + column}))
                button->setUserWord(shown[number]->siEmblemUniqueNumber);
        }
    });
}

// Expects a part from 0 to 2, which the filter by tab guarantees. A shape is drawn in the
// background picture 8000, a mark or ornament in 8001. An emblem that isn't owned shows its price
// and currency, an owned one whether it is in use.
void GuildMainLayer::fillEmblem(Node& cell, const ST_GuildEmblemInfo& emblem) const
{
    constexpr const char* pictures[] = {"shape", "mark", "submark"};
    const int part = emblem.ucEmblemPartsType;
    ui::setPicture(&cell, {part == 0 ? 8000 : 8001},
        text::format("Kelda/image/face/emb_%s_%d.png", pictures[part], emblem.siEmblemImageUniqueNumber));
    ui::setText(&cell, {9000}, ui::localized(emblem.cstrEngName));
    const bool owned = isOwned(emblem.siEmblemUniqueNumber);
    const bool isCrystals = emblem.ucEmblemPriceType == POINT_CRYSTAL;
    ui::show(&cell, {8003}, !owned && isCrystals);
    ui::show(&cell, {8002}, !owned && !isCrystals);
    ui::show(&cell, {9001}, !owned);
    ui::show(&cell, {9002}, owned);
    if (!owned)
        return ui::setNumber(&cell, {9001}, emblem.siEmblemPriceValue);
    const auto own = guild::own();
    // Compared with the guild's emblem and not with the draft, so a part that was merely chosen
    // doesn't count as in use.
    const bool inUse = own && own->emblems[part] == emblem.siEmblemUniqueNumber;
    ui::setText(&cell, {9002}, ui::words(inUse ? "ui.using" : "ui.have"));
    ui::setColor(&cell, {9002}, inUse ? engine::Color3{0, 237, 0} : engine::Color3{238, 237, 235});
}

// --- The chosen one

GuildMainLayer::EmblemPrice GuildMainLayer::emblemPrice() const
{
    // Adds up the parts that still have to be bought, apart by currency. With an owned shape, a
    // mark for 5000 game money and an ornament for 30 crystals the result is 5000 and 30.
    EmblemPrice price;
    for (const int part : chosenEmblem_) {
        const auto* emblem = table() ? table()->GetGuildEmblemInfoByUniqueNumber(part) : nullptr;
        if (!emblem || isOwned(part))
            continue;
        if (emblem->ucEmblemPriceType == POINT_GAME_MONEY)
            price.gameMoney += emblem->siEmblemPriceValue;
        else if (emblem->ucEmblemPriceType == POINT_CRYSTAL)
            price.crystals += emblem->siEmblemPriceValue;
    }
    return price;
}

void GuildMainLayer::updateGuildSelectEmblemPopup_LeftBox()
{
    const auto own = guild::own();
    Node* preview = ui::find(rootOf(kPopup), {20000});
    if (!own || !preview)
        return;
    makeEmblemBoxInfo(ui::find(preview, {10000}), chosenEmblem_.data());
    const EmblemPrice price = emblemPrice();
    const auto showPrice = [&](int label, int pointType, std::int64_t amount) {
        ui::setNumber(preview, {label}, amount);
        // An amount that the player can't pay turns red. The button stays usable all the same,
        // because applyEmblem then offers to charge.
        const bool isShort = !player()->canPay(pointType, amount);
        ui::setColor(preview, {label}, isShort ? engine::Color3{255, 0, 0} : ui::kWhite);
    };
    showPrice(9000, POINT_GAME_MONEY, price.gameMoney);
    showPrice(9001, POINT_CRYSTAL, price.crystals);
    // Enabled when at least one part differs from the guild's emblem, even if all parts are owned
    // and the price is 0.
    ui::enable(rootOf(kPopup), {kApply}, chosenEmblem_ != partsOf(*own));
}

void GuildMainLayer::applyEmblem()
{
    // Worked out again at the press, from the draft and the ownership of that moment. Game money
    // is checked first, so a player short of both gets that popup. The request carries the three
    // ids and no price.
    const EmblemPrice price = emblemPrice();
    if (!player()->canPay(POINT_GAME_MONEY, price.gameMoney))
        return makeGoChargeGamemoneyPopup();
    if (!player()->canPay(POINT_CRYSTAL, price.crystals))
        return makeGoChargeCrystalPopup();
    hub().ZYRPLAYER_PACKET_REQ_GUILD_EMBLEM_CHANGE(chosenEmblem_);
}

// Takes the parts from the reply, so the draft matches the server even if the player has chosen
// something else meanwhile. Both halves are redrawn, as ownership changes the cells as well as the
// price.
void GuildMainLayer::onEmblemChanged(const EmblemIds& parts)
{
    chosenEmblem_ = parts; // the guild model owns them by now
    updateGuildSelectEmblemPopup();
    updateGuildSelectEmblemPopup_LeftBox();
    ui::toast(rootOf(kPopup), {100000}, ui::words("ui.guild.setting.save"));
}
