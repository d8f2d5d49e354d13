// The mail box: gifts, what they are for, and taking them.
#include "GameContext.h"
#include "data/MapInfoMgr.h"
#include "engine/widget/ScrollView.h"
#include "game/system/social/MailBoxLayer.h"
#include "lib/CLocalTimer.h"
#include "manager/LayoutManager.h"
#include "net/RequestIds.h"
#include "player/Player.h"

#include <map>
#include <set>
#include <utility>

namespace {

constexpr int kTakeButton = 3007002;
constexpr int kExpiry = 9003;
constexpr std::int64_t kAllGifts = -1;
constexpr long kDay = 86400;
constexpr engine::Color3 kTooLate{255, 0, 0};

// What the server was asked for, by whichever mail box was open then.
struct Claim {
    bool isForAll = false;
    std::vector<ST_MailBoxGift> gifts;
    std::set<std::int64_t> credited; // these, and all that had been taken before
};
// One claim at a time. take fills it just before sending, and receiveItems empties it when the
// answer comes.
Claim asked;
std::vector<ST_Point> received; // by the last claim
std::set<std::int64_t> credited; // after it, until the list has shown whether there is more

// An expiry time of 0 or less means the gift doesn't expire. Otherwise it is too late from that
// very second on.
bool isExpired(const ST_MailBoxGift& gift)
{
    return gift.expiryTime > 0 && gift.expiryTime <= Player::getCurrentTimeT();
}

bool isTooLate(std::int64_t id)
{
    const auto& gifts = MailBoxLayer::s_oDataMgr.gifts();
    return std::any_of(gifts.begin(), gifts.end(), [id](const auto& gift) { return gift.id == id && isExpired(gift); });
}

// The gifts a claim would cover, as copies that outlive changes to the list. Expired ones are left
// out, so claiming all skips them silently while claiming a single one is refused in take.
std::vector<ST_MailBoxGift> openGifts(std::int64_t id)
{
    std::vector<ST_MailBoxGift> gifts = MailBoxLayer::s_oDataMgr.gifts();
    std::erase_if(gifts, [id](const auto& gift) { return (id != kAllGifts && gift.id != id) || isExpired(gift); });
    return gifts;
}

// --- What a gift is for

enum GiftKind {
    WITH_TEXT = 5,
    COLLECTION = 7,
    RAID_WON = 10,
    RAID_MOST_DAMAGE = 11,
    RAID_PLACE = 12,
    RAID_LAST_BLOW = 13,
    STAMINA_TICKET = 18,
    GOLD_TICKET = 30,
    PACKAGE = 31,
    CRYSTAL_TICKET = 34,
    GREAT_CRYSTAL_TICKET = 35,
};

std::string raidName(int spot)
{
    const CMapInfoMgr* maps = AbsLayer::player() ? AbsLayer::player()->GetMapInfoMgr() : nullptr;
    const CRaidMapInfo* raid = maps ? maps->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(spot)) : nullptr;
    return raid ? ui::localized(raid->getEngName()) : "";
}

std::string ticketName(const std::string& name, const TicketState& ticket)
{
    // Full days only: with 172799 seconds left it says 1, and on the last day the name stands
    // alone.
    const long days = (ticket.end - Player::getCurrentTimeT()) / kDay;
    return days > 0 ? name + ui::words("ui.mail.gift.pass.leftday", days) : name;
}

// Most kinds have a text of their own under their number; some also pack several values into
// kindParam, which are taken apart here.
std::string describe(const ST_MailBoxGift& gift)
{
    const int param = gift.kindParam;
    const std::string key = text::format("ui.mail.gift.type.%d", gift.kind);
    const PlayerPurchases& purchases = AbsLayer::player()->purchases;
    switch (gift.kind) {
    case WITH_TEXT:
        return gift.text;
    case COLLECTION:
        // The last digit is the step, counted from 0, and the rest is the record: 123 means record
        // 12, step 4.
        return text::format("%s %d%s - %s", ui::localized(text::format("historyRecord.%d", param / 10)), param % 10 + 1,
            ui::localized("ui.collection.title.step"), ui::localized(key));
    case RAID_WON:
        // The last two digits are the raid's spot and the rest is the time in seconds: 4507 means
        // spot 7 in 45 seconds.
        return ui::words(key, raidName(param % 100), AbsLayer::GetTimeString(param / 100, 3, false, 0));
    case RAID_MOST_DAMAGE:
    case RAID_LAST_BLOW:
        // Here the spot is the lowest byte, unlike the two raid kinds that use decimal digits.
        return ui::words(key, raidName(param & 255));
    case RAID_PLACE:
        // 312 means spot 12 and third place.
        return ui::words(key, raidName(param % 100), param / 100);
    case STAMINA_TICKET:
        return ticketName(ui::localized(key), purchases.dailyStamina);
    case GOLD_TICKET:
        return ticketName(ui::localized(key), purchases.dailyGold);
    case CRYSTAL_TICKET:
    case GREAT_CRYSTAL_TICKET:
        return ticketName(ui::localized(key), purchases.premiumCrystal);
    case PACKAGE:
        return ui::words(key, ui::localized(text::format("%s.param.%d", key, param)));
    default:
        return ui::localized(key);
    }
}

void _refreshGiftItemUI(engine::Node* box, const ST_Point& point)
{
    ui::showReward(box, point);
    ui::setText(box, {ui::kText}, text::format("x %d", std::int32_t{point.value}));
}

void showExpiry(engine::Node* row, const ST_MailBoxGift& gift)
{
    if (gift.expiryTime <= 0)
        return;
    if (isExpired(gift)) {
        ui::setColor(row, {kExpiry}, kTooLate);
        return ui::setText(row, {kExpiry}, ui::localized("ui.mail.gift.expiretime.not"));
    }
    ui::setText(row, {kExpiry},
        text::format("%s\n%s", ui::localized("ui.mail.gift.expiretime"),
            AbsLayer::GetTimeString(gift.expiryTime - Player::getCurrentTimeT(), 3, false, 0)));
}

// Heroes stay one by one.
void _insertPoint(std::vector<ST_Point>& list, const ST_Point& point)
{
    const auto same = std::find_if(list.begin(), list.end(), [&](const ST_Point& each) {
        return point.type != POINT_HERO && each.type == point.type && each.param == point.param;
    });
    if (same != list.end())
        same->value += point.value;
    else
        list.push_back(point);
}

// Books the gift's points one by one and collects for the popup what the player really got, which
// may differ from what the gift holds. Points that were refused or brought nothing aren't shown.
void grant(Player& player, const ST_MailBoxGift& gift)
{
    for (int i = 0; i < gift.pointCount; ++i) {
        const ST_Point point = gift.points[i];
        ST_Point applied;
        if (!player.ChangePoint(point.type, point.value, point.param, applied, true) || applied.value <= 0)
            continue;
        if (applied.type == POINT_HERO)
            applied.value = 1; // it holds his stars
        _insertPoint(received, applied);
    }
}

}

// --- The list

void MailBoxLayer::fillGift(Node& row, int index)
{
    // One table shows two lists, first the gifts still to be taken and then the taken ones. With 3
    // pending, row 4 is the second taken gift.
    const auto& pending = s_oDataMgr.gifts();
    const auto& taken = s_oDataMgr.receivedGifts();
    const auto place = static_cast<std::size_t>(index);
    const bool isTaken = place >= pending.size();
    if (isTaken && place - pending.size() >= taken.size())
        return;
    const ST_MailBoxGift& gift = isTaken ? taken[place - pending.size()] : pending[place];
    // All five places are hidden first, so a gift with two points doesn't leave pictures in the
    // other three from an earlier filling.
    for (int slot = 1; slot <= 5; ++slot)
        ui::hide(&row, {slot * 10000});
    ui::show(&row, {kTakeButton}, !isTaken);
    for (const int mark : {8004, 8005})
        ui::show(&row, {mark}, isTaken);
    if (gift.pointCount == 0)
        return;
    ui::setText(&row, {9000}, text::format("%s : %s", ui::localized("ui.mail.box.from"), ui::localized("ui.may.name")));
    ui::setText(&row, {9001},
        text::format("%s : %s", ui::localized("ui.mail.box.date"), CLocalTimer::converttime_t2String(gift.sendTime)));
    if (!isTaken)
        showExpiry(&row, gift);
    ui::setText(&row, {9002}, describe(gift));
    for (int i = 0; i < gift.pointCount; ++i)
        _refreshGiftItemUI(ui::find(&row, {(i + 1) * 10000}), gift.points[i]);
}

// Renews only the remaining times, without filling the rows again. Pending gifts stand first in
// the table, so their position is also the row, and rows without a cell at the moment are passed
// over.
void MailBoxLayer::schedule_mailBox()
{
    const auto* table = ui::find<engine::TableView>(panel(), {10000, 500000});
    if (!table || tab_ != GIFTS)
        return;
    const auto& pending = s_oDataMgr.gifts();
    for (std::size_t i = 0; i < pending.size(); ++i)
        if (auto* cell = table->cell(static_cast<int>(i)))
            showExpiry(ui::rowContent(cell), pending[i]);
}

// --- Taking

void MailBoxLayer::claim(std::int64_t id)
{
    // A gift that is too late goes straight on, because take tells the player so; asking about
    // full bags would be pointless. Only when the points don't fit does the player have to
    // confirm.
    if (isTooLate(id) || chaeck_canReceiveItems(id))
        return take(id);
    pushMessage("PopupOkCancel.xml", "pointover_PopupOkCancel.xml", ui::localized("ui.point.over.mailbox"),
        {ui::kPopupClose, ui::kPopupOk});
    onPopup(ui::kPopupOk, [this, id] { take(id); });
}

void MailBoxLayer::take(std::int64_t id)
{
    // Checked again here, as the gift may have expired while the question was open.
    if (isTooLate(id))
        return ui::toast(getView(), {100000}, ui::localized("ui.mail.gift.expiretime.err"));
    if (!hub().canSend(request::ReceiveGift)) // the answer doesn't say whose it is
        return;
    // Set only once the request can go out, so a refused press leaves an earlier claim as it was.
    asked = {id == kAllGifts, openGifts(id), {}};
    for (const auto* gifts : {&std::as_const(asked.gifts), &s_oDataMgr.receivedGifts()})
        for (const ST_MailBoxGift& gift : *gifts)
            asked.credited.insert(std::int64_t{gift.id});
    hub().ZYRPlayer_PACKET_REQ_MAILBOX_GIFT_RECEIVE(id);
}

// Points of the same kind are added up over all the gifts, since each may fit alone but not
// together: with room for 50, two gifts of 30 give sums of 30 and 60, and the second is refused.
bool MailBoxLayer::chaeck_canReceiveItems(std::int64_t id)
{
    std::map<std::pair<int, int>, std::int64_t> sums; // by type and parameter
    int receivable = 0;
    for (const ST_MailBoxGift& gift : openGifts(id))
        for (int i = 0; i < gift.pointCount; ++i) {
            const ST_Point& point = gift.points[i];
            std::int64_t& sum = sums[{point.type, int{point.param}}];
            sum += point.value;
            if (!player()->CanReceivePoint(point.type, sum, point.param, receivable, false))
                return false;
        }
    return true;
}

void MailBoxLayer::_displayGiftRecvPopup()
{
    if (received.empty())
        return;
    pushPopup("PopupGiftRecv.xml");
    ui::setText(popupRoot(), {ui::kText}, ui::localized("ui.mail.gift.received"));
    // The popup keeps its own copy, because the next answer clears received.
    ui::fillTable(popupRoot(), {550000}, received.size(), [points = received](Node& row, int index) {
        _refreshGiftItemUI(&row, points[static_cast<std::size_t>(index)]);
    });
}

void MailBoxLayer::receiveItems(bool isGranted)
{
    // Taken out at once, so an answer that comes twice finds an empty claim and loads the data
    // instead of booking the gifts again.
    const Claim claim = std::exchange(asked, {});
    received.clear();
    if (!player())
        return;
    if (!isGranted || claim.credited.empty()) // perhaps it was taken when nobody heard the answer
        return hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
    if (claim.isForAll)
        s_oDataMgr.deleteAllGifts(); // those that came too late are gone as well
    // Runs over the claim's own copies, as the lists change with every step. Each gift moves to
    // the taken ones and its points are booked.
    for (const ST_MailBoxGift& gift : claim.gifts) {
        s_oDataMgr.deleteGiftById(gift.id);
        s_oDataMgr.pushReceivedGift(gift);
        grant(*player(), gift);
    }
    credited = claim.credited;
    hub().ZYRPlayer_PACKET_REQ_MAILBOX_LIST(); // with what the bags had no room for
}

// With all gifts the server also gives one that came after the list.
void MailBoxLayer::checkGifts()
{
    // Emptied as it is read, so each claim is checked against one list only.
    const auto known = std::exchange(credited, {});
    const auto& taken = s_oDataMgr.receivedGifts();
    // A taken gift with an unknown id was credited by the server but not booked here: with 1 and 2
    // known and 1, 2 and 3 listed, the player's data has to be loaded again.
    if (!known.empty() && std::any_of(taken.begin(), taken.end(), [&](const auto& gift) {
            return !known.contains(std::int64_t{gift.id});
        }))
        hub().ZYRPlayer_PACKET_REQ_GAME_DATALOAD();
}
