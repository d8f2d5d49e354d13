// What the result screen shows: the heroes and how they grow, gains, drops, the raid's boss, and who dealt how much.
#include "game/system/adventure/ResultLayer.h"

#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/MapInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/render/DrawingNodes.h"
#include "engine/scene/Director.h"
#include "game/system/adventure/InfoBubble.h"
#include "lua/Utils.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "player/Player.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

namespace {

// These numbers are looked up from the board, except kLevelUp, which lies inside one hero's slot.
constexpr int kFaces = 10000;
constexpr int kDrops = 20000;
constexpr int kRaidGains = 30000;
constexpr int kRaidBoss = 40000;
constexpr int kItemBubble = 200000;
constexpr int kLevelUp = 8004;
constexpr float kFill = 0.3f; // of a gauge, from one end to the other
// Serves twice: as the pause before a gauge starts to fill, and as extra time before the level-up
// mark is hidden.
constexpr float kBeforeGrowing = 0.8f;

// Slots are numbered from 10000 in steps of 10000, so index 0 finds 10000 and index 4 finds 50000.
// The result may be null, and callers skip such a place.
engine::Node* slotOf(engine::Node* row, int index)
{
    return ui::find(row, {(index + 1) * 10000});
}

// Centred, one beside the other.
float placeInRow(int index, int count, float width)
{
    // The halves need float arithmetic: with two slots of width 104 they stand 52 left and 52
    // right of the middle, with three at -104, 0 and 104.
    return engine::director().visibleSize().width / 2
        + (static_cast<float>(index) - (static_cast<float>(count) - 1) / 2) * width;
}

void popIn(engine::Node& node, float delay, float top)
{
    // Scale 0 keeps the node unseen during the delay; it then grows past its size to top and
    // settles at 1.
    node.setScale(0);
    node.run(engine::sequence({engine::wait(delay), engine::scaleTo(0.2f, top), engine::scaleTo(0.1f, 1)}));
}

// How far an experience lies within its level; the top level is full.
struct LevelPlace {
    int level = 0;
    float percent = 100;
};
// With a level that starts at 1000 and spans 400, an experience of 1100 gives 25 percent. A span
// of 0 would divide by zero, so percent then keeps its 100.
LevelPlace placeInLevel(const CharacterInfoMgr& heroes, std::int64_t exp)
{
    std::int64_t start = 0;
    std::int64_t range = 0;
    LevelPlace place;
    place.level = heroes.GetLevelInfoByExp(exp, start, range);
    if (range > 0)
        place.percent = static_cast<float>(exp - start) * 100 / static_cast<float>(range);
    return place;
}

// The picture is stretched to the wanted size by scaling: one 178 wide, asked to be 89, gets a
// horizontal scale of 0.5. A picture without width keeps its scale, as there is nothing to divide
// by.
engine::RefPtr<engine::ProgressBar> makeGauge(const std::string& file, engine::Size size)
{
    const auto gauge = engine::ProgressBar::create(file);
    if (gauge->width() > 0)
        gauge->setScale(size.width / gauge->width(), size.height / gauge->height());
    return gauge;
}

// The children are faded one by one, not the group itself. A null group yields an empty list, so
// the loop does nothing.
void fadeInParts(engine::Node* group)
{
    ui::show(group, {});
    for (const auto& part : group ? group->children() : std::vector<engine::RefPtr<engine::Node>>{}) {
        part->setOpacity(0);
        part->run(engine::fadeIn(0.2f));
    }
}

}

// --- Heroes

void ResultLayer::_createFaceView()
{
    const auto& team = Utils::share()->battle().own;
    const auto isThere = [](const BattleEnterCharacterData& hero) { return hero.slCharacterUniqueNumber > 0; };
    // The heroes are counted before any is placed, because the middle of the row depends on their
    // number.
    const auto count = static_cast<int>(std::count_if(team.begin(), team.end(), isThere));
    Node* row = ui::find(board(), {kFaces});
    bool isAnyoneGrowing = false;
    int index = 0;
    for (const auto& hero : team) {
        // The index moves on only when a slot was used, so empty places in the team leave no gap:
        // heroes in places 0 and 3 take the first two slots.
        Node* slot = isThere(hero) ? slotOf(row, index) : nullptr;
        if (!slot)
            continue;
        slot->setVisible(true);
        slot->setPosition(placeInRow(index++, count, 104), slot->position().y);
        // The operator |= calls fillFace for every hero shown; a short-circuiting || would stop
        // filling faces after the first one that grows.
        isAnyoneGrowing |= fillFace(*slot, hero);
        popIn(*slot, 0.5f, 1.3f);
    }
    // Played once for the whole row, however many heroes grow.
    if (isAnyoneGrowing)
        sounds().playEffect("s/common_exp_up.mp3");
}

// Compares two records of one hero: the battle's copy holds the experience from before, the
// player's own record holds the present one. The difference is the gain.
bool ResultLayer::fillFace(Node& slot, const BattleEnterCharacterData& hero)
{
    const int id = hero.slCharacterUniqueNumber;
    LayoutManager::makeCharacterBoxUI(&slot, id, hero.ucReinforcementRank, hero.ucStarRank, 0, 8000, 8001, 8002, 0);
    // Cleared first, because a mercenary or a hero the player doesn't own leaves early and must
    // show neither gain nor mark.
    ui::setText(&slot, {9000}, "");
    ui::setText(&slot, {9001}, std::to_string(hero.ssAvatarLevel));
    ui::hide(&slot, {kLevelUp});
    const bool isMercenary = id == Utils::share()->battle().siMercenaryCharacterUniqueNumber;
    ui::show(&slot, {8005}, isMercenary);
    const ST_Character* own = player()->GetCharacter(id);
    // A mercenary stops here even if the player owns a hero of the same number, whose experience
    // would otherwise be shown as the mercenary's.
    if (isMercenary || !own)
        return false;

    // Replaces the level from the battle's copy with the one reached now.
    ui::setText(&slot, {9001}, std::to_string(own->level));
    const std::int64_t now = own->exp;
    const auto before = static_cast<std::int64_t>(hero.rl64Exp);
    const int gained = static_cast<int>(now - before);
    growExperience(slot, before, now);

    const auto* levels = player()->GetPlayerInfoMgr();
    const auto* level = levels ? levels->GetPlayerLevelInfo(static_cast<std::int16_t>(player()->purse.level)) : nullptr;
    // Only tells apart two reasons for a gain of 0. If the battle had experience to give, the hero
    // is at its highest level; if it had none, a plain 0 is written. In BATTLE_PVP1 that amount
    // depends on the player's level, elsewhere it comes with the battle's data.
    const int reward = kind_ == BATTLE_PVP1 ? (level ? level->ssPVPWinExp : 0) : player()->battle.characterExp;
    const std::string unit = ui::words("ui.point.type.15");
    ui::setText(&slot, {9000},
        gained > 0       ? text::format("+%d %s", gained, unit)
            : reward > 0 ? ui::words("ui.maxLevel")
                         : text::format("0 %s", unit));
    return gained > 0;
}

// Lays a gauge under the face and, if there is a gain, fills it level by level. The gauge is also
// there for heroes that gained nothing, standing still at their place.
void ResultLayer::growExperience(Node& slot, std::int64_t before, std::int64_t now)
{
    const auto* heroes = player()->GetCharacterInfoMgr();
    if (!heroes)
        return;
    const LevelPlace start = placeInLevel(*heroes, before);
    const LevelPlace end = placeInLevel(*heroes, now);
    const engine::Point place{slot.width() / 2, -10};
    const auto back = engine::NineSlice::create("Kelda/image/lua/hpBG.png");
    back->setContentSize({93, 13});
    const auto gauge = makeGauge("Kelda/image/lua/BR_expBar.png", {89, 9});
    for (Node* node : {static_cast<Node*>(back), static_cast<Node*>(gauge)}) {
        node->setAnchor(0.5f, 0.5f);
        node->setPosition(place);
        slot.add(node, 1);
    }
    gauge->setPercent(start.percent);
    if (now <= before)
        return;

    // Growing from level 4 at 60 percent to level 6 at 20 makes three fills after the pause: 60 to
    // 100, 0 to 100, 0 to 20. With 0.8 for the pause and 0.3 for each fill, the gauge rests after
    // 1.7 seconds.
    engine::ActionList steps{engine::wait(kBeforeGrowing)};
    Node* mark = ui::find(&slot, {kLevelUp});
    ui::show(mark, {});
    const int levels = end.level - start.level;
    float length = 0;
    float from = start.percent;
    for (int i = 1; i <= levels; ++i) {
        steps.push_back(engine::progressFromTo(kFill, from, 100));
        // After the first full gauge each further level starts empty.
        from = 0;
        // The effect gets the filling time up to its level, 0.3 for the first and 0.6 for the
        // second, and is told which one is the last. The returned lengths are summed for hiding
        // the mark below.
        length += showCharacterLevelUpEffect(mark, kFill * static_cast<float>(i), i == levels);
    }
    // Runs without a new level too; then it is the only fill and goes from the old percentage to
    // the new one.
    steps.push_back(engine::progressFromTo(kFill, from, end.percent));
    gauge->run(engine::sequence(steps));
    // The mark has to outlast its effects. Two levels whose effects return 1 each keep it for 2 +
    // 0.6 + 0.8 = 3.4 seconds.
    if (mark)
        mark->run(engine::sequence(
            {engine::wait(length + kFill * static_cast<float>(levels) + kBeforeGrowing), engine::hide()}));
}

// The move is relative, so each call lowers the row by another 320.
void ResultLayer::_createFaceMoveDown()
{
    if (Node* row = ui::find(board(), {kFaces}))
        row->run(engine::easeElasticOut(engine::moveBy(1.3f, {0, -320}), 0.6f));
}

// --- Gains of the player

void ResultLayer::_createRewardBoxView()
{
    float length = 0;
    const auto bar = effects().startEffect(
        "e/effect_battle_result.xml", "eff_result_win_rewardbar", length, false, false, 0, false, true);
    Node* stage = ui::find(board(), {8000});
    if (!stage || !bar)
        return;
    stage->add(bar);
    // Puts a label into a numbered node of the effect, anchored at its left edge so that longer
    // numbers grow to the right. The label is returned so that another can be placed behind it.
    const auto write = [&](int place, const std::string& words) {
        const auto label = engine::BitmapLabel::create("res/f/BM_Orange_Bold_28.fnt", words);
        Node* holder = ui::find(bar, {place});
        if (label && holder) {
            label->setAnchor(0, 0.5f);
            holder->add(label);
        }
        return label;
    };
    const int level = player()->purse.level;
    const PlayerBattle& battle = player()->battle;
    write(1, std::to_string(level));
    const auto exp = write(2, text::format("+%d", battle.playerExp));
    // Money from a raid takes precedence over the battle's own amount when there is some.
    write(3, text::format("+%d", raid_.money > 0 ? static_cast<int>(raid_.money) : battle.gameMoney));
    const auto* levels = player()->GetPlayerInfoMgr();
    const auto* info = levels ? levels->GetPlayerLevelInfo(static_cast<std::int16_t>(level)) : nullptr;
    // Without a record for this level the gains stay as written, and only the progress within the
    // level is left out.
    if (!exp || !info)
        return;
    // The player's experience is a running total, so the sum at which the level began is taken
    // off: 1250 in a level that begins at 1000 and needs 400 reads (250/400).
    const auto within =
        write(2, text::format("(%d/%d)", player()->purse.exp - info->slAccrueExp, int{info->slNeedExp}));
    within->setScale(0.8f);
    // Both labels share holder 2; the shift by the first one's width keeps them from overlapping.
    within->setPosition(exp->width(), 0);
}

// --- Drops

void ResultLayer::_createItemView()
{
    showDrops(true);
}

void ResultLayer::_createRaidItemView()
{
    if (raid_.hasDrops)
        showDrops(false);
}

// The screen for ordinary battles breaks after five drops, the one for raids keeps them all in a
// single row.
void ResultLayer::showDrops(bool inTwoRows)
{
    constexpr int inRow = 5;
    const std::vector<ST_Item>& drops = player()->battle.drops;
    const auto count = static_cast<int>(drops.size());
    Node* rows = ui::find(board(), {kDrops});
    for (int i = 0; i < count; ++i) {
        Node* slot = slotOf(rows, i);
        // Slots go by the position in the list, so a skipped drop leaves its place empty, unlike a
        // missing hero.
        if (!slot || drops[i].itemId <= 0)
            continue;
        const bool isSecond = inTwoRows && i >= inRow;
        const int first = isSecond ? inRow : 0;
        // Seven drops in two rows give five at height 50 and two at -70, each row centred by its
        // own count. Up to five stand alone at height 0.
        const int row = !inTwoRows || isSecond ? count - first : std::min(count, inRow);
        const float y = !inTwoRows ? 50 : count <= inRow ? 0 : isSecond ? -70 : 50;
        slot->setPosition(placeInRow(i - first, row, 100), y);
        slot->setVisible(true);
        fillDrop(*slot, drops[i]);
        popIn(*slot, 0, 1.5f);
    }
}

void ResultLayer::fillDrop(Node& slot, const ST_Item& drop)
{
    const int id = drop.itemId;
    ui::showItem(&slot, id, {.icon = 0, .back = 0});
    ui::setText(&slot, {9000}, std::to_string(drop.count));
    // All drops share one bubble on the board, shown while a button is held and hidden on release.
    if (auto* button = ui::find<CustomActionButton>(&slot, {3007002}))
        button->setActionData(id, this, [this](int event, int item, CustomActionButton* sender) {
            if (event == CustomActionButton::Pressed)
                showItemBubble(ui::find(board(), {kItemBubble}), item, *sender);
            else if (event == CustomActionButton::Released)
                ui::hide(board(), {kItemBubble});
        });

    const ItemInfoMgr* items = player()->GetItemInfoMgr();
    const ST_ItemInfo* item = items ? items->GetItemInfo(id) : nullptr;
    if (!item)
        return;
    // While needed stays 0 the item isn't collected towards anything, and no bar is made.
    int owned = 0;
    int needed = 0;
    constexpr int part = 3;
    // Items of type 3 are counted just like pieces: what the player has against what the item's
    // record asks for.
    if (item->ucType == ITEM_PIECE || item->ucType == part) {
        owned = player()->GetItemCount(id);
        needed = item->ucNeedCount;
    } else if (item->ucType == ITEM_SOUL_STONE) {
        int stone = 0;
        EvolutionParam evolution;
        // Here owned is filled by the call, along with the evolution record that holds the needed
        // number; stone isn't read afterwards.
        player()->ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(item->slItemImageUniqueNumber, stone, owned, evolution);
        needed = evolution.needed;
    }
    if (needed <= 0)
        return;
    ui::show(&slot, {8003});
    const auto bar = makeGauge("Kelda/image/result_pieceitem_bar.png", {88, 11});
    bar->setAnchor(0, 0.5f);
    // Only the bar is capped: 30 of 20 fills it to 100 percent, while the text still says 30/20.
    bar->setPercent(std::min(100.f, static_cast<float>(owned) * 100 / static_cast<float>(needed)));
    if (const Node* place = ui::find(&slot, {8004}))
        bar->setPosition(place->position());
    slot.add(bar, 2, "expBar");
    ui::setText(&slot, {9001}, text::format("%d/%d", owned, needed));
}

// --- Raids

void ResultLayer::_createRaidRewardView()
{
    Node* gains = ui::find(board(), {kRaidGains});
    ui::setNumber(gains, {9000}, raid_.damage);
    ui::setNumber(gains, {9001}, raid_.money);
    fadeInParts(gains);

    const auto* maps = player()->GetMapInfoMgr();
    const CRaidMapInfo* map = maps ? maps->findRaidMapInfoBySpotID(static_cast<std::uint8_t>(raid_.spot)) : nullptr;
    // The boss's full life is the divisor below, so a map without one shows only the gains.
    if (!map || map->getRaidBossLife() <= 0)
        return;
    const auto whole = static_cast<double>(map->getRaidBossLife());
    // With a full life of 1000000, 250000 left and 50000 dealt now, the text reads 75.00%(+5.00%)
    // and the bar stands at 0.75 of 1.
    const double lost = 1 - static_cast<double>(raid_.bossLife) / whole;
    Node* boss = ui::find(board(), {kRaidBoss});
    ui::setBar(boss, {8002}, lost, 1);
    ui::setText(
        boss, {9000}, text::format("%0.2f%%(+%0.2f%%)", lost * 100, static_cast<double>(raid_.damage) / whole * 100));
    fadeInParts(boss);
}

void ResultLayer::showGuildRaidRewarPopup()
{
    if (!raid_.hasGuildRewards)
        return;
    pushPopup("ResultGuildRaidRewardPopup.xml");
    Node* root = popupRoot();
    ui::setText(root, {9000}, ui::words("ui.guild.raid.reward.guild.title"));
    ui::setText(root, {9001}, ui::words("ui.guild.raid.reward.guild"));
    // The rows read the player's list when they are filled, not a copy, so it must not shrink
    // while the popup is open.
    ui::fillTable(root, {560000}, player()->battle.guildDrops.size(), [](Node& row, int index) {
        const ST_Item item = player()->battle.guildDrops.at(index);
        ui::showItem(&row, item.itemId);
        ui::setText(&row, {9000}, text::format("%s x%d", ui::itemName(item.itemId), int{item.count}));
    });
    onPopup(ui::kPopupOk, nullptr);
}

// --- Who dealt how much

namespace {

// Enemies of a map have left their number in its file where others have a skill's count.
void nameMapEnemies(BattleEnterData::Team& enemies, const CMapInfo* map)
{
    // An id of -1 in the first place marks enemies that still need naming; other teams are left as
    // they are.
    if (enemies[0].slCharacterUniqueNumber != -1 || !map)
        return;
    for (auto& enemy : enemies) {
        // The low byte alone is the number: 0x0203 gives 3, and a negative -56 gives 200. Zero
        // means an empty place.
        const int number = enemy.ssSkillRemainCount & 0xff;
        if (number == 0)
            continue;
        for (const CStageInfo& stage : map->getStageInfos())
            for (const CEnemyInfo& known : stage.getEnemyInfos())
                if (enemy.slCharacterUniqueNumber <= 0 && known.getId() == number) {
                    enemy.slCharacterUniqueNumber = known.getCharId();
                    enemy.ssAvatarLevel = static_cast<std::int16_t>(known.getLevel());
                    enemy.ucReinforcementRank = static_cast<std::uint8_t>(known.getGrade());
                    enemy.ucStarRank = static_cast<std::uint8_t>(known.getStar());
                }
    }
}

// Fills one side of a row; most is the highest damage on either side, so that all bars share one
// scale.
void showFighter(engine::Node* side, const BattleEnterCharacterData& hero, double most)
{
    const bool isThere = hero.slCharacterUniqueNumber > 0;
    ui::show(side, {}, isThere);
    if (!isThere)
        return;
    // An unknown level becomes -1, and its label 8004 is hidden.
    const int level = hero.ssAvatarLevel > 0 ? hero.ssAvatarLevel : -1;
    LayoutManager::makeCharacterBoxUI(
        side, hero.slCharacterUniqueNumber, hero.ucReinforcementRank, hero.ucStarRank, level);
    ui::show(side, {8004}, level > 0);
    ui::setNumber(side, {9000}, static_cast<std::int64_t>(hero.rlSumDamage));
    // If nobody dealt damage, the bar gets 0 of 1 instead of a maximum of 0.
    ui::setBar(side, {8003}, most > 0 ? hero.rlSumDamage : 0, most > 0 ? most : 1);
}

}

void ResultLayer::showResultDetailPopup()
{
    const BattleEnterData& battle = Utils::share()->battle();
    const auto* maps = player()->GetMapInfoMgr();
    // A copy, since naming writes into the team and the shared battle data must stay unchanged.
    auto enemies = battle.enemies;
    nameMapEnemies(enemies, maps ? maps->findMapInfo(player()->battle.mapId) : nullptr);
    // Must follow the naming: enemies still at id -1 would be passed over, and their damage would
    // be missing from the scale.
    double most = 0;
    for (const BattleEnterData::Team* team : {&battle.own, &std::as_const(enemies)})
        for (const auto& hero : *team)
            if (hero.slCharacterUniqueNumber > 0)
                most = std::max(most, std::floor(double{hero.rlSumDamage}));

    pushPopup("ResultDetailInfoPopup.xml");
    const bool isInOrder = kind_ == BATTLE_PVP2; // one fights after the other
    // The teams are captured by value, so filling a row never depends on this method's local
    // variables.
    ui::fillTable(
        popupRoot(), {550000}, enemies.size(), [own = battle.own, enemies, most, isInOrder](Node& row, int index) {
            showFighter(ui::find(&row, {10000}), own.at(index), most);
            showFighter(ui::find(&row, {20000}), enemies.at(index), most);
            // A row can show only the mark of its own index, 8011 for row 2, and only if that
            // enemy still has life.
            for (int mark = 0; mark < kDeckSize; ++mark)
                ui::show(&row, {8009 + mark}, isInOrder && mark == index && enemies.at(index).CurLifeForce > 0);
        });
}
