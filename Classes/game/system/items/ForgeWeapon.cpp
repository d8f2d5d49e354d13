// A hero's weapon: its level rises with luck and the stones put in, and each level holds one extra power.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/DefineInformation.h"
#include "data/ItemInfoMgr.h"
#include "data/WeaponInfoMgr.h"
#include "engine/text/RichText.h"
#include "game/system/heroes/HeroStats.h"
#include "game/system/items/ForgeLayer.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/ReplyIds.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

// Button tags. press() switches on all three, and selectionChanged() uses the first two again to
// show or hide those buttons.
constexpr int kOptions = 2007010;
constexpr int kUpgrade = 2007011;
constexpr int kRules = 2007012;
constexpr int kWeaponStone = 13; // an item's type
// showWeaponOptionManage() pushes the popup under this name and updateWeaponOptionManage() finds
// it again by it, so both have to use the same constant.
constexpr const char* kOptionsPopup = "ForgeWeaponOptionPopup.xml";
// Marks the highest value a power can have at its level, both on a power that has reached it and
// as the upper end of a range.
constexpr engine::Color3 kBest{255, 200, 39};

// Needs a player: the pointer is dereferenced without a test.
Player& me()
{
    return *AbsLayer::player();
}

const WeaponInfoMgr& weapons()
{
    return *me().GetWeaponInfoMgr();
}

std::string weaponPicture(int hero)
{
    return text::format("Kelda/image/face/icon_weapon_%d.jpg", hero);
}

std::string weaponName(int hero)
{
    return ui::localized(text::format("weapon.%d", hero));
}

std::string statLine(int stat, int value)
{
    return text::format("%s + %d", statName(stat), value);
}

// "Power + 12", one line for each stat that the weapon itself gives.
std::vector<std::string> basicStats(const ST_Character& hero, int level)
{
    // Stats with a value of 0 are left out. So the list can be empty, and a line's index is not
    // the number of its stat.
    std::vector<std::string> lines;
    for (int stat = 0; stat < STAT_COUNT; ++stat)
        if (const int value = weapons().GetWeaponBasicStatValue(
                hero.id, static_cast<std::uint8_t>(level), static_cast<std::uint8_t>(stat)))
            lines.push_back(statLine(stat, value));
    return lines;
}

// Options are numbered from 0; the first belongs to level 1.
void showOption(engine::Node* root, ui::Path label, const ST_WeaponOption& option, int number, engine::Color3 plain)
{
    // A value of 0 or a stat number out of range means that there is no power. The label is then
    // emptied, not skipped, because the same label may still hold the text of another hero or an
    // earlier state.
    const bool isKnown = option.value != 0 && option.statType < STAT_COUNT;
    ui::setText(root, label, isKnown ? statLine(option.statType, option.value) : "");
    if (!isKnown)
        return;
    // The manager counts levels from 1, so option 0 is compared with the maximum of level 1.
    const int best = weapons().GetWeaponOptionAddStatValueMax(static_cast<std::uint8_t>(number + 1), option.statType);
    ui::setColor(root, label, option.value == best ? kBest : plain);
}

// Fills a box that has the picture at 8000, the level at 9000 and the name at 9001. A weapon at
// level 0 gets an empty level text instead of "+0".
void showWeapon(engine::Node* box, const ST_Character& hero)
{
    ui::setPicture(box, {8000}, weaponPicture(hero.id));
    ui::setText(box, {9000}, hero.weaponLevel > 0 ? text::format("+%d", int{hero.weaponLevel}) : "");
    ui::setText(box, {9001}, weaponName(hero.id));
}

// The weapon mode of the forge. The chosen stones become points, the points become a chance, and
// upgrade() asks the server; hear() takes the answer, shows the result and restarts the forge. The
// extra powers run beside this in a popup of their own, which show() and hear() redraw while it is
// open. The hero is asked from the forge each time and may be null, so nearly every step tests for
// it.
class ForgeWeapon : public ForgeMode {
public:
    using ForgeMode::ForgeMode;

    // Clears the gauge of the last visit, since selectionChanged() works out its movement from the
    // value held there.
    void begin() override { gauge_ = {}; }
    // The choice lives in the player's data, not in this object, and the caller gets a reference
    // through which it can change it.
    std::vector<ST_Item>& selected() const override { return me().selections.reinforcementMaterials; }
    std::vector<ST_Item> materials() const override
    {
        // These are copies of the player's stacks. A stack whose item has no info is passed over.
        std::vector<ST_Item> list;
        for (int i = 0; i < me().items().GetItemListCount(); ++i) {
            const ST_Item& stack = me().items().GetItemList()[i];
            const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(stack.itemId);
            if (item && item->ucType == kWeaponStone)
                list.push_back(stack);
        }
        return list;
    }

    bool isHeroLocked(const ST_Character& hero) const override
    {
        // Without the rules every hero counts as locked. A hero whose rank equals the minimum is
        // already allowed.
        const auto* rules = me().GetDefineInformation();
        return !rules || hero.reinforcementRank < rules->weapon_upgrade_enable_min_reinforcementLevel;
    }
    std::string heroNote(const ST_Character& hero) const override
    {
        return text::format("%s+%d", ui::words("ui.forge.weapon.level"), int{hero.weaponLevel});
    }

    // Redraws everything for the current hero. selectionChanged() redraws only what depends on the
    // chosen stones, so it is enough on its own after a stone is added or removed.
    void show() override
    {
        const ST_Character* hero = forge.hero();
        // With no hero these three panels are hidden and showDetails() is skipped, so their old
        // contents stay out of sight.
        for (const int tag : {10000, 20000, 30000})
            ui::show(panel(), {tag}, hero);
        if (hero)
            showDetails(*hero);
        showWhyNot(hero);
        selectionChanged();
        updateWeaponOptionManage(false);
    }

    void selectionChanged() override
    {
        // needed() is 0 both without a hero and when the next level has no info. So this one flag
        // also covers the calls of nextLevel() below, which need a hero.
        const bool canGrow = forge.hero() && needed() > 0;
        for (const int tag : {8001, 8002, 9004, 9005})
            ui::show(panel(), {tag}, canGrow);
        if (canGrow) {
            // Points above the need are cut off: 120 points for a need of 100 show as 100/100.
            const int points = std::min(selectedPoints(), needed());
            // The last argument is the change from the value that the gauge holds. It is negative
            // when stones have been taken out.
            ForgeLayer::moveGauge(panel(), gauge_, points, needed(), points - gauge_.value);
            ui::setText(panel(), {9004}, text::format("%d/%d", points, needed()));
            ui::setText(
                panel(), {9005}, text::format("%s %d%%", ui::words("ui.forge.weapon.upgrade.success.rate"), chance()));
        }
        for (const int tag : {8003, 9006, kUpgrade})
            ui::show(panel(), {tag}, canGrow);
        if (canGrow)
            ui::setNumber(panel(), {9006}, weapons().GetWeaponUpgradeNeedGameMoney(nextLevel()));
        // The powers can be opened for any hero, even when the weapon can't grow further, so this
        // button doesn't depend on canGrow.
        ui::show(panel(), {kOptions}, forge.hero());
    }
    // Only the points so far are compared, so the last stone may overshoot. With 90 of 100 points
    // a stone worth 30 is still accepted, and the next one is refused. When needed() is 0 nothing
    // can be added.
    bool mayAdd() override { return selectedPoints() < needed(); }

    bool press(Node& button) override
    {
        switch (button.tag()) {
        case kOptions:
            showWeaponOptionManage();
            return true;
        case kUpgrade:
            upgrade();
            return true;
        case kRules:
            forge.pushPopup("ForgeWeaponUpgradeRulePopup.xml");
            ui::setText(forge.popupRoot(), {9000}, ui::words("ui.forge.weapon.upgrade.info"));
            return true;
        default:
            return false;
        }
    }

    void hear(const Packet& packet) override
    {
        // The first four bytes hold 1 when the request was carried out. For an upgrade, byte 4
        // tells whether the level rose, so a request can be done and the weapon still not grow.
        // For an added power, byte 8 is its level, byte 9 its stat and the two bytes from 10 its
        // value.
        const PacketReader in = packet.payloadReader();
        const bool isDone = in.i32(0) == 1;
        if (packet.id == reply::WeaponUpgraded && isDone && forge.hero()) {
            const bool hasGrown = in.u8(4) == 1;
            // The hero is looked up again inside showWeaponUpgradeResult(), because the callback
            // may find another state than the one in which the effect started.
            forge.playEffect(weaponPicture(forge.hero()->id), "Kelda/image/mask/frame_weapon.png", [this, hasGrown] {
                showWeaponUpgradeResult(hasGrown);
                forge.restart();
            });
        } else if (packet.id == reply::WeaponOptionAdded || packet.id == reply::WeaponOptionDeleted) {
            // Both views are redrawn after a refused request too. Only the result popup needs
            // success and a stat number in range.
            updateWeaponOptionManage(false);
            forge.updateUI();
            if (packet.id == reply::WeaponOptionAdded && isDone && in.u8(9) < STAT_COUNT)
                showWeaponOptionUpgradeResultPopup({in.u8(9), in.i16(10)}, in.u8(8));
        }
    }

private:
    // Dereferences the hero, so each caller makes sure first that there is one.
    std::uint8_t nextLevel() const { return static_cast<std::uint8_t>(forge.hero()->weaponLevel + 1); }
    // The points for the next level, or 0 when there is no hero or no next level. The callers read
    // 0 as "can't grow".
    int needed() const
    {
        return forge.hero() && weapons().GetWeaponUpgradeInfo(nextLevel())
            ? weapons().GetWeaponUpgradeNeedPowernite(nextLevel())
            : 0;
    }
    int selectedPoints() const
    {
        int points = 0;
        // A whole stack counts: 3 stones worth 20 and 1 worth 50 give 110 points. Stones without
        // info add nothing.
        for (const ST_Item& stone : selected())
            if (const ST_ItemInfo* item = me().GetItemInfoMgr()->GetItemInfo(stone.itemId))
                points += stone.count * item->ssReinforcementGage;
        return points;
    }
    // A percentage rounded down: 50 of 120 points give 41. The test for a need above 0 also keeps
    // the division from dividing by zero.
    int chance() const { return needed() > 0 ? std::min(selectedPoints(), needed()) * 100 / needed() : 0; }

    void showDetails(const ST_Character& hero)
    {
        Node* box = ui::find(panel(), {10000});
        ui::showHero(box, hero);
        ui::setText(box, {9000}, ui::heroName(hero.id));
        showWeapon(ui::find(panel(), {20000}), hero);
        // Used as the number of powers that the weapon has. It goes in front of the weapon's
        // level, so 2 powers at level 5 read "(2/5)".
        const int count = hero.GetMaxWeaponOptionLevel();
        const auto basics = basicStats(hero, hero.weaponLevel);
        Node* stats = ui::find(panel(), {30000});
        ui::setText(stats, {9000}, ui::words("ui.forge.weapon.upgrade.stat.basic"));
        // Only the first basic stat has room here; the powers popup lists them all.
        ui::setText(stats, {9001}, basics.empty() ? "" : basics[0]);
        ui::setText(stats, {9002},
            text::format(
                "%s\n(%d/%d)", ui::words("ui.forge.weapon.upgrade.stat.option"), count, int{hero.weaponLevel}));
        // The row asks the forge for the hero again instead of keeping the reference, so a row
        // that is filled after the hero has gone is left alone.
        ui::refillTable(stats, {510000}, count, [this](Node& row, int option) {
            if (forge.hero())
                showOption(&row, {9000}, forge.hero()->weaponOptions[option], option, ui::kWhite);
        });
    }

    // The materials, or why none can be put in.
    void showWhyNot(const ST_Character* hero)
    {
        // The first reason that fits wins, so the order matters. The missing hero comes first
        // because nextLevel() needs one. The limit of the star comes last: with a limit of 5, a
        // weapon at level 5 is stopped even though there are stones to use.
        const char* reason = nullptr;
        const auto* star = hero ? me().GetCharacterInfoMgr()->GetCharacterEvolutionInfo(hero->star) : nullptr;
        if (!hero)
            reason = "ui.forge.weapon.upgrade.info.select.hero";
        else if (hero->weaponLevel > 0 && !weapons().GetWeaponUpgradeInfo(nextLevel()))
            reason = "ui.forge.weapon.upgrade.info.max.level";
        else if (materials().empty())
            reason = "ui.forge.weapon.upgrade.info.no.powernite";
        else if (!star || hero->weaponLevel >= star->ucMaxCharacterWeaponLevel)
            reason = "ui.forge.weapon.upgrade.info.no.star";
        ui::show(panel(), {40000, 9000}, reason);
        ui::setText(panel(), {40000, 9000}, reason ? ui::words(reason) : "");
        // The list of stones and the reason exclude each other: the list is shown only when
        // nothing stands in the way.
        forge.showMaterials(!reason);
    }

    // --- The weapon's level

    void upgrade()
    {
        // The checks run from hero to stones to money, and the question is only asked when all
        // three pass. Each failure ends with its own answer, or silently without a hero.
        if (!forge.hero())
            return;
        if (forge.selectedCount() == 0)
            return forge.toast(ui::words("ui.forge.weapon.upgrade.select.powernite"));
        if (!ForgeLayer::canPay(weapons().GetWeaponUpgradeNeedGameMoney(nextLevel()), me().purse.gameMoney))
            return forge.makeGoChargeGamemoneyPopup();
        forge.pushPopup("ForgeWeaponUpgradeOkCancelPopup.xml");
        Node* root = forge.popupRoot();
        ui::setText(root, {9000}, ui::words("ui.forge.weapon.upgrade.ask"));
        ui::setText(root, {9001}, ui::words("ui.forge.weapon.upgrade.success.rate"));
        ui::setText(root, {9002}, text::format("%d%%", chance()));
        LayoutManager::makeRichTextUI(ui::find<engine::RichText>(root, {9003}),
            ui::words("ui.forge.weapon.upgrade.warning"), nullptr, {248, 255, 185}, {255, 127, 23}, 20);
        // The id is taken when the popup opens, so OK asks for the hero the question was about.
        // The chosen stones are not passed along, which is why their list is tested at the last
        // moment.
        forge.onPopup(ui::kPopupOk, [this, id = forge.hero()->id] {
            if (!selected().empty()) // a data load has put them back
                AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_UPGRADE(id);
        });
    }

    void showWeaponUpgradeResult(bool hasGrown)
    {
        const ST_Character* hero = forge.hero();
        if (!hero)
            return;
        forge.pushPopup("ForgeWeaponUpgradeResultPopup.xml");
        Node* root = forge.popupRoot();
        // The two child nodes are the faces of success and failure; one is shown and the other
        // hidden.
        ui::showOnly(root, {}, hasGrown ? 20000 : 30000, {20000, 30000});
        sounds().playEffect(hasGrown ? "s/pvp_rank_new_record.mp3" : "s/ZYR_SOUND_EFFECT_WEAPON_UPGRADE_FAIL.mp3");
        showWeapon(ui::find(root, {10000}), *hero);
        ui::setText(root, {9000}, hasGrown ? ui::words("ui.forge.weapon.upgrade.result") : "");
        const auto valueAt = [hero](int level, int stat) {
            return weapons().GetWeaponBasicStatValue(
                hero->id, static_cast<std::uint8_t>(level), static_cast<std::uint8_t>(stat));
        };
        // Only the first stat that the weapon gives is compared, hence the break.
        for (int stat = 0; stat < STAT_COUNT; ++stat)
            if (const int now = valueAt(hero->weaponLevel, stat)) {
                // The hero's data is read as already holding the new level, and hasGrown counts as
                // 1 or 0. After a rise from 4 to 5 this line shows level 4 and the next one level
                // 5; after a failure both show the same value.
                ui::setText(root, {9001}, statLine(stat, valueAt(hero->weaponLevel - hasGrown, stat)));
                ui::setText(root, {9002}, statLine(stat, now));
                break;
            }
    }

    // --- Extra powers

    void showWeaponOptionManage()
    {
        if (!forge.hero())
            return;
        forge.pushPopup(kOptionsPopup);
        Node* root = forge.popupRoot();
        ui::setText(root, {20000, 9000}, ui::words("ui.forge.weapon.upgrade.stat.basic"));
        ui::setText(root, {20000, 9002}, ui::words("ui.forge.weapon.upgrade.stat.option"));
        forge.inPopup(22007002, [this](Node*) { askToDelete(); });
        forge.inPopup(22007003, [this](Node*) { showWeaponOptionUpgradeOkCancelPopup(); });
        // Rows count from 0 and levels from 1, so the first row asks for the ranges of level 1.
        forge.inPopup(22007004, [this](Node* sender) { showWeaponOptionUpgradeInfoPopup(ui::rowOf(sender) + 1); });
        updateWeaponOptionManage(true);
    }

    // Does nothing when the popup isn't open, so show() and hear() can call it at any time. The
    // popup is looked up by name because another one may lie on top of it. The flag is true only
    // for the first filling of the table; later calls refill it.
    void updateWeaponOptionManage(bool first)
    {
        Node* root = ui::find(forge.getPopupByName(kOptionsPopup), {ui::kPopupRoot});
        const ST_Character* hero = forge.hero();
        if (!root || !hero)
            return;
        showWeapon(ui::find(root, {10000}), *hero);
        std::string basics;
        for (const std::string& line : basicStats(*hero, hero->weaponLevel))
            basics += (basics.empty() ? "" : "\n") + line;
        ui::setText(root, {20000, 9001}, basics);
        // Limited to the size of weaponOptions, so that neither the labels nor the table rows read
        // past its end.
        const int levels = std::min<int>(weapons().GetMaxWeaponLevel(), kWeaponOptions);
        // Labels beyond the last level get an empty option, which makes showOption() clear them.
        for (int option = 0; option < kWeaponOptions; ++option)
            showOption(root, {20000, 10000, 9000 + option},
                option < levels ? hero->weaponOptions[option] : ST_WeaponOption{}, option, {248, 255, 248});
        (first ? ui::fillTable : ui::refillTable)(
            root, {30000, 560000}, levels, [this](Node& row, int option) { fillOption(row, option); });
    }

    void fillOption(Node& row, int option)
    {
        const ST_Character* hero = forge.hero();
        if (!hero)
            return;
        const int count = hero->GetMaxWeaponOptionLevel();
        enum { THERE = 10000, NEXT = 20000, WEAPON_TOO_LOW = 30000, LATER = 40000 };
        // The state's number is also the tag of the box to show. With 2 powers and a weapon at
        // level 4, rows 0 and 1 are THERE, row 2 is NEXT, row 3 is LATER and row 4 is
        // WEAPON_TOO_LOW. The weapon's level is tested before NEXT, so at weapon level 2 row 2
        // can't be bought yet.
        const int state = option < count  ? THERE
            : hero->weaponLevel <= option ? WEAPON_TOO_LOW
            : option == count             ? NEXT
                                          : LATER;
        ui::showOnly(&row, {}, state, {THERE, NEXT, WEAPON_TOO_LOW, LATER});
        showOption(&row, {THERE, 9000}, hero->weaponOptions[option], option, ui::kWhite);
        ui::enable(&row, {THERE, 22007002}, option == count - 1); // only the last one
        ui::setText(&row, {NEXT, 9000}, std::to_string(priceOf(option + 1)));
        ui::enable(&row, {LATER, 22007005}, false);
    }

    // One price serves both ways: adding the power of a level costs as many crystals as deleting
    // it.
    static int priceOf(int level) { return weapons().GetWeaponOptionAddNeedCrystal(static_cast<std::uint8_t>(level)); }
    // Not a mere test: when the crystals don't suffice, it also opens the popup for buying more.
    bool hasCrystals(int level)
    {
        const bool has = ForgeLayer::canPay(priceOf(level), me().purse.crystals);
        if (!has)
            forge.makeGoChargeCrystalPopup();
        return has;
    }

    void askToDelete()
    {
        // Powers are removed from the top down, so the count is also the level to delete. It is 0
        // without a hero or without powers, and then there is nothing to ask.
        const int last = forge.hero() ? forge.hero()->GetMaxWeaponOptionLevel() : 0;
        if (last == 0)
            return;
        forge.pushMessage("PopupOkCancel.xml", "ForgeWeaponOoptionDeletePopup.xml",
            ui::words("ui.forge.weapon.upgrade.option.delete", priceOf(last)), {ui::kPopupClose, ui::kPopupOk});
        // The level and the hero are fixed when the question opens. The crystals are only checked
        // on OK, so the player can read the price without having enough.
        forge.onPopup(ui::kPopupOk, [this, last, id = forge.hero()->id] {
            if (hasCrystals(last))
                AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_DELETE(
                    id, static_cast<std::uint8_t>(last));
        });
    }

    void showWeaponOptionUpgradeOkCancelPopup()
    {
        // The new power goes right after the last one: with 2 powers it is level 3. If that level
        // has no info, no popup opens.
        const int next = forge.hero() ? forge.hero()->GetMaxWeaponOptionLevel() + 1 : 0;
        if (!weapons().GetWeaponUpgradeInfo(static_cast<std::uint8_t>(next)))
            return;
        forge.pushPopup("ForgeWeaponOptionUpgradeOkCancelPopup.xml");
        ui::setText(forge.popupRoot(), {9001}, ui::words("ui.forge.weapon.upgrade.option.add.des", priceOf(next)));
        showRanges(next);
        forge.onPopup(ui::kPopupOk, [this, next, id = forge.hero()->id] {
            if (hasCrystals(next))
                AbsLayer::hub().ZYRPlayer_PACKET_REQ_CHARACTER_WEAPON_OPTION_UPGRADE(
                    id, static_cast<std::uint8_t>(next));
        });
    }

    void showWeaponOptionUpgradeInfoPopup(int level)
    {
        forge.pushPopup("ForgeWeaponOptionUpgradeInfoPopup.xml");
        showRanges(level);
    }

    // What a power of this level can be.
    void showRanges(int level)
    {
        // Writes into the popup on top, so the caller has to push its popup first.
        static constexpr engine::Color3 grey{200, 200, 200};
        const ST_WeaponUpgradeInfo* info = weapons().GetWeaponUpgradeInfo(static_cast<std::uint8_t>(level));
        ui::setText(forge.popupRoot(), {9000}, ui::words("ui.forge.weapon.upgrade.option.add.title"));
        std::vector<int> stats;
        // A stat is possible at this level when its maximum isn't 0. Without info the loop ends at
        // once and the table stays empty.
        for (int stat = 0; info && stat < STAT_COUNT; ++stat)
            if (info->optionMax[stat] != 0)
                stats.push_back(stat);
        // The list turns a row back into a stat: if only stats 1 and 4 are possible, row 1 shows
        // stat 4. It is captured by value, so the rows don't depend on this call's local list.
        ui::fillTable(forge.popupRoot(), {10000, 570000}, stats.size(), [stats, info](Node& row, int index) {
            const int stat = stats[index];
            ui::setRichText(&row, {9000},
                {{statName(stat) + " : ", grey}, {std::to_string(info->optionMin[stat]), ui::kWhite},
                    {" ~ ", ui::kWhite}, {std::to_string(info->optionMax[stat]), kBest}},
                20);
        });
    }

    void showWeaponOptionUpgradeResultPopup(const ST_WeaponOption& added, int level)
    {
        sounds().playEffect("s/pvp_rank_new_record.mp3");
        forge.pushPopup("ForgeWeaponOptionUpgradeResultPopup.xml");
        ui::setText(forge.popupRoot(), {9000}, ui::words("ui.forge.weapon.upgrade.option.result"));
        // The power comes from the server's answer, not from the hero. Its level counts from 1 and
        // showOption() from 0.
        showOption(forge.popupRoot(), {9001}, added, level - 1, ui::kWhite);
    }

    ForgeLayer::Gauge gauge_;
};

}

std::unique_ptr<ForgeMode> makeForgeWeapon(ForgeLayer& forge)
{
    return std::make_unique<ForgeWeapon>(forge);
}
