/*
 * Builds and sends the requests about items, equipment, hero growth, charges, shops and summons.
 * Simple ones are a single chain that sets a kind, a size and a Rule, writes fields at fixed
 * offsets and sends. Longer lists go as a batch, which has to run in the order begin, add, end.
 * Materials and soul stones aren't passed as arguments: they are read from the selections of the
 * current Player, so these must be filled before the call, and without a player the methods that
 * read them do nothing.
 */
#include "net/RequestsHero.h"

#include "GameContext.h"
#include "data/GachaInfoMgr.h"
#include "net/RequestBuilder.h"
#include "net/Screens.h"
#include "player/FirstTeam.h"
#include "player/Player.h"

namespace {

// Can be null, so callers test it before they read selections or count missing heroes.
const Player* player()
{
    return GameContext::getCtx()->GetPlayer();
}

// Relies on GACHA_1 to GACHA_10 standing in a row in the enum; a type outside them is turned away
// by both summon methods.
bool isSummon(E_GACHA_TYPE type)
{
    return type >= GACHA_1 && type <= GACHA_10;
}

}

// --- Items

void RequestsHero::ZYRPlayer_PACKET_REQ_ITEM_SELL(int item, std::int16_t count)
{
    // The one request here that places the identity itself, at 8; its own fields start at 24
    // instead of 16.
    Request(request::SellItem, 34, Rule::Zeros, item > 0 && count > 0)
        .identityAt(8)
        .i32(24, item)
        .i16(28, count)
        .send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_ITEMS_SELL(const std::vector<SellItem>& items, std::int8_t shop)
{
    constexpr std::size_t most = 10;
    // A copy, because the list is cut to ten: of 13 items the first ten are sent and the last
    // three dropped. A shorter list keeps its length.
    std::vector<SellItem> sold = items;
    sold.resize(std::min(sold.size(), most));
    // Keeps the cut list, not the caller's, so that it matches the IDs in the request.
    NS_GAME_CTX::vectItemsToSell = sold;

    Request request(request::SellJunk, 62, Rule::IfKnown, shop >= 0);
    if (request.isValid())
        request.i8(16, shop);
    request.u8(17, static_cast<std::uint8_t>(sold.size()));
    // Item i lands at 18 + 4 * i: the third at 26, the tenth at 54 to 57, and four more bytes make
    // 62. A higher limit needs a larger size as well.
    for (std::size_t i = 0; i < sold.size(); ++i)
        request.i32(18 + 4 * i, sold[i].itemId);
    request.send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_ITEM_USE_FOR_CHARACTEREXP(int hero, int item, int count)
{
    // count travels in 16 bits, so callers have to stay within 32767.
    Request(request::GiveExperience, 30, Rule::Plain)
        .i32(16, hero)
        .i32(20, item)
        .i16(24, static_cast<std::int16_t>(count))
        .send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_ITEM_COMPOSITE(int item)
{
    Request(request::ComposeItem, 24, Rule::Plain).i32(16, item).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_ITEM_QUICK_COMPOSITE(int item)
{
    Request(request::ComposeItemQuickly, 24, Rule::Plain).i32(16, item).send();
}

void RequestsHero::ZYRplayer_ZYRPlayer_PACKET_REQ_ITEM_RANDOMBOX_USE(int item, std::uint8_t count)
{
    // count goes first, at 16, and the item after it at 17, the reverse of the parameters.
    Request(request::OpenRandomBox, 25, Rule::Zeros, item > 0 && count >= 1 && count <= 100)
        .u8(16, count)
        .i32(17, item)
        .send();
}

// --- Equipment

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_EQUIP_ITEM(int hero, std::uint8_t slot)
{
    Request(request::EquipItem, 25, Rule::Plain).i32(16, hero).u8(20, slot).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_BEGIN(int hero, std::uint8_t slot)
{
    // Opens the batch with hero and slot; the materials follow in REINFORCEMENT_ADD, and
    // REINFORCEMENT_END closes it.
    beginBatch(Request(request::ReinforceEquipmentBegin, 25, Rule::Zeros, hero > 0 && slot < kEquipSlots)
                   .i32(16, hero)
                   .u8(20, slot),
        request::ReinforceEquipmentEnd);
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_ADD()
{
    // The materials are read when this runs, not at the beginning of the batch, so the selection
    // must still stand.
    if (player())
        addToBatch<ST_Item>(request::ReinforceEquipmentAdd, 128, player()->selections.reinforcementMaterials);
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_END()
{
    endBatch(Request(request::ReinforceEquipmentEnd, 20, Rule::Zeros));
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_EQUIPITEM_REINFORCEMENT_VIP(int hero, std::uint8_t slot)
{
    // A single request in place of the batch: it names hero and slot but no materials.
    Request(request::ReinforceEquipmentForCrystals, 25, Rule::Zeros, hero > 0 && slot < kEquipSlots)
        .i32(16, hero)
        .u8(20, slot)
        .send();
}

// --- Growth

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_REINFORCEMENT(int hero)
{
    Request(request::ReinforceHero, 24, Rule::Plain).i32(16, hero).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_QUICK_REINFORCEMENT(int hero)
{
    Request(request::ReinforceHeroQuickly, 24, Rule::Plain).i32(16, hero).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_EVOLUTION(int hero)
{
    Request(request::EvolveHero, 24, Rule::Plain).i32(16, hero).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_SKILLLEVEL_INCREASE(
    int hero, const std::array<std::uint8_t, kSkillSlots>& steps)
{
    // The steps are one byte per skill slot, starting at 20; a size of 34 fits ten of them and the
    // four bytes after.
    Request(request::RaiseSkills, 34, Rule::Zeros, hero > 0).i32(16, hero).put(20, steps).send();
}

// --- Soul stones and weapons

void RequestsHero::ZYRPlayer_PACKET_REQ_ITEM_CHANGE_CHANGEABLESOULSTONE_TO_SOULSTONE(int soulStone, std::int16_t count)
{
    Request(request::ChangeSoulStones, 26, Rule::Zeros, soulStone > 0 && count > 0)
        .i32(16, soulStone)
        .i16(20, count)
        .send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_SOULSTONE_DIVIDE(std::uint8_t divideType)
{
    // Tested before the batch is begun, since returning any later would leave it without an end.
    if (!player())
        return;
    beginBatch(Request(request::DivideSoulStonesBegin, 20, Rule::Zeros), request::DivideSoulStonesEnd);
    addToBatch<ST_Item>(request::DivideSoulStonesAdd, 50, player()->selections.soulStones);
    // divideType travels with the end of the batch, not with its beginning.
    endBatch(Request(request::DivideSoulStonesEnd, 21, Rule::IfKnown).u8(16, divideType));
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_UPGRADE(int hero)
{
    constexpr std::size_t most = 5;
    if (!player())
        return;
    // The same selection that feeds the equipment reinforcement, so it has to be filled for the
    // weapon before this call.
    const std::vector<ST_Item>& materials = player()->selections.reinforcementMaterials;
    // With eight selected, count is 5 and the first five are sent; with none, count is 0 and raw()
    // gets a length of 0.
    const std::size_t count = std::min(materials.size(), most);
    Request request(request::UpgradeWeapon, 55, Rule::IfKnown);
    if (request.isValid())
        request.i32(16, hero);
    // The records go out as they lie in memory, which makes the layout of ST_Item part of the
    // message.
    request.u8(20, static_cast<std::uint8_t>(count)).raw(21, materials.data(), count * sizeof(ST_Item)).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_UPGRADE(int hero, std::uint8_t optionLevel)
{
    Request(request::AddWeaponOption, 25, Rule::Zeros).i32(16, hero).u8(20, optionLevel).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_DELETE(int hero, std::uint8_t optionLevel)
{
    Request(request::DeleteWeaponOption, 25, Rule::Zeros).i32(16, hero).u8(20, optionLevel).send();
}

// --- Charges

void RequestsHero::ZYRPlayer_PACKET_REQ_SKILLPOINT_CHARGE()
{
    Request(request::BuySkillPoints, 20, Rule::Zeros).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_GAMEMONEY_CHARGE(std::uint8_t kind)
{
    Request(request::BuyGold, 21, Rule::Zeros).u8(16, kind).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_STAMINA_CHARGE()
{
    Request(request::BuyStamina, 20, Rule::Zeros).send();
}

// --- Shops

void RequestsHero::ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST(E_SHOP_TYPE shop)
{
    // A type at or beyond SHOP_TYPE_COUNT sends nothing; the other shop requests keep the same
    // limit.
    if (shop < SHOP_TYPE_COUNT)
        Request(request::ListShop, 21, Rule::Plain).u8(16, shop).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM_LIST_REFRESH(E_SHOP_TYPE shop)
{
    if (shop < SHOP_TYPE_COUNT)
        Request(request::RefreshShop, 21, Rule::Plain).u8(16, shop).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_SHOP_PURCHASE_ITEM(E_SHOP_TYPE shop, int slot, int item)
{
    if (shop < SHOP_TYPE_COUNT)
        Request(request::BuyGoods, 26, Rule::Plain)
            .u8(16, shop)
            .u8(17, static_cast<std::uint8_t>(slot))
            .i32(18, item)
            .send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_SHOP_VIP_SECRETSHOP_OPEN(std::uint8_t shop)
{
    if (shop < SHOP_TYPE_COUNT)
        Request(request::OpenSecretShop, 21, Rule::Plain).u8(16, shop).send();
}

// --- Store products

void RequestsHero::ZYRPlayer_PACKET_REQ_CASHITEMINFO_LIST()
{
    Request(request::ListProducts, 21, Rule::Zeros).u8(16, 1).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_CASHITEM_PURCHASE(
    std::uint8_t store, const char* productId, const char* proof1, const char* proof2, const char*)
{
    constexpr std::size_t proofs = 81;
    constexpr std::uint8_t storeByPlayerNumber = 3;
    constexpr struct {
        std::uint8_t store;
        // Widths of the two proofs in bytes; a width2 of 0 means that the store has one proof
        // only.
        std::size_t width1, width2;
    } layouts[] = {{1, 512, 512}, {2, 7500, 0}, {storeByPlayerNumber, 64, 64}, {4, 64, 3072}};

    // Declared outside the if because proof2 points into it until the request is written. For that
    // store the player's number replaces the second proof passed in.
    const std::string number = std::to_string(PlayerIdentity::current().unique);
    if (store == storeByPlayerNumber)
        proof2 = number.c_str();
    // Sized for the widest row, 81 + 7500 + 4 = 7585, and used for every store.
    Request request(request::ReportPurchase, 7585, Rule::Zeros, hasText(productId));
    request.text(16, 64, productId).u8(80, store);
    for (const auto& layout : layouts) {
        // Passes over the rows of other stores, and the store's own row when a proof it needs is
        // null.
        if (layout.store != store || !proof1 || (layout.width2 > 0 && !proof2))
            continue;
        request.text(proofs, layout.width1, proof1);
        // The second proof starts after the full width of the first, however short its text is:
        // for store 4 at 81 + 64 = 145.
        if (layout.width2 > 0)
            request.text(proofs + layout.width1, layout.width2, proof2);
    }
    request.send();
}

// --- Summons

void RequestsHero::ZYRPlayer_PACKET_REQ_GACHA_RUN(E_GACHA_TYPE type, bool isTenDraws)
{
    constexpr std::uint8_t summonLesson = 15;
    if (!isSummon(type) || !player())
        return;
    Request request(request::Summon, 26, Rule::Plain);
    // For GACHA_VIP the ten-draw flag is 0 whatever the caller asks for.
    request.u8(16, type).u8(17, isTenDraws && type != GACHA_VIP);
    // While heroes are missing, the lesson and the current step of the guidance go along at 18 and
    // 19; otherwise neither is written here.
    if (missingHeroes(*player()) > 0)
        request.u8(18, summonLesson).u8(19, static_cast<std::uint8_t>(guidance().getIdxCurStep()));
    request.send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_GACHA_VIPGACHADATA_GET()
{
    Request(request::PreviewVipSummon, 20, Rule::Zeros).send();
}

void RequestsHero::ZYRPlayer_PACKET_REQ_TUTORIAL_GACHA_RUN(E_GACHA_TYPE type, int step, int value)
{
    // step comes from the caller, where GACHA_RUN reads it from guidance(). value may be 0; it has
    // to fit in 16 bits, and step in 8.
    if (isSummon(type) && value >= 0)
        Request(request::SummonForTutorial, 25, Rule::IfKnown)
            .u8(16, type)
            .u8(17, static_cast<std::uint8_t>(step))
            .i16(18, static_cast<std::int16_t>(value))
            .send();
}
