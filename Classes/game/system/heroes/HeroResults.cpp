/*
 * Shows what has changed after a hero has grown, by setting stats taken before the request against
 * those of now. Small gains float over the info popup. A new grade or star gets a popup in which
 * an effect carries the hero's picture and the panel with the numbers. Both start with openStage,
 * find the panel through panelOf, and then blank or replace parts of the effect by their tags. The
 * player's data must already be up to date when these functions are called.
 */
#include "game/system/heroes/HeroResults.h"

#include "data/CharacterInfoMgr.h"
#include "data/ItemInfoMgr.h"
#include "data/SkillInfoMgr.h"
#include "engine/action/Actions.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

namespace {

using engine::Node;

constexpr const char* kGlowFile = "e/effect_char_upgrade.xml";
constexpr const char* kEmptyPicture = "zeropoint.png";
constexpr const char* kTopGrade = "Kelda/image/effect/char_grade_main_7.png";
constexpr int kPanelPlace = 1; // in both effects
constexpr int kStarsBeforeTop = 5;

void setPart(Node* effect, int tag, const std::string& file)
{
    if (auto* picture = ui::find<engine::Sprite>(effect, {tag}))
        picture->load(file);
}

// What openStage hands on. The effect stays null if it couldn't start or has no place in the
// popup; the length is used to delay the gains until it has played.
struct Stage {
    Node* root = nullptr;
    Node* effect = nullptr;
    float length = 0;
};

// The hero's picture with its glow; the popup's panel moves along with the effect.
Stage openStage(CharacterListLayer& screen, const char* popup, const char* file, const char* motion, int picture,
    int behind, int inFront)
{
    screen.pushPopup(popup);
    Stage stage;
    stage.root = screen.popupRoot();
    effects().LoadXML(file);
    effects().LoadXML(kGlowFile);
    const auto effect = effects().startEffect(file, motion, stage.length, false, false, 0, false, true);
    Node* place = ui::find(stage.root, {8000});
    if (!effect || !place)
        return stage;
    place->add(effect);
    stage.effect = effect;
    setPart(effect, picture, text::format("Kelda/image/character/illust_char%03d.png", screen.heroId()));
    if (Node* node = ui::find(effect, {behind}))
        node->add(effects().startLoop(kGlowFile, "effect_loop_back"));
    if (Node* node = ui::find(effect, {inFront}))
        node->add(effects().startLoop(kGlowFile, "effect_loop_front"));
    // The counted reference keeps the panel alive between leaving its old parent and joining the
    // effect. Its position is cleared because it now counts from the effect's part.
    if (const engine::RefPtr<Node> panel = ui::find(stage.root, {10000}); panel && ui::find(effect, {kPanelPlace})) {
        panel->detach();
        panel->setPosition(0, 0);
        ui::find(effect, {kPanelPlace})->add(panel);
    }
    return stage;
}

// The panel has two possible homes: inside the effect if openStage moved it, otherwise still in
// the popup. Callers must not search the popup alone.
Node* panelOf(const Stage& stage)
{
    Node* moved = ui::find(stage.effect, {kPanelPlace, 10000});
    return moved ? moved : ui::find(stage.root, {10000});
}

void floatOverPicture(const Stage& stage, int picture, const HeroStats& before, const HeroStats& after)
{
    auto* anchor = ui::find<engine::Label>(stage.root, {9000});
    const Node* hero = ui::find(stage.effect, {picture});
    // The anchor goes up by half the picture's height before floatGains reads its position, so the
    // words start higher on a tall picture.
    if (anchor && hero)
        anchor->setY(anchor->y() + hero->height() / 2);
    floatGains(anchor, before, after, stage.length);
}

std::string decimals(float value)
{
    return withoutZeros(text::format("%0.2f", value));
}

std::string gradeName(int rank)
{
    return ui::localized(text::format("reinforcement.%d", rank));
}

// The skill that a new grade or star has opened; 0: none.
void showNewSkill(Node* box, const CharacterListLayer& screen, int slot)
{
    const Player& player = *AbsLayer::player();
    const ST_SkillInfo* skill = slot > 0
        ? player.GetSkillInfoMgr()->GetSkillInfo(player.Get_character_skillUniqueNumber(screen.heroId(), slot))
        : nullptr;
    // Runs even without a skill, since that is what hides the box.
    ui::show(box, {}, skill);
    if (!skill)
        return;
    ui::setPicture(box, {8000}, text::format("Kelda/image/face/skill_%d.jpg", skill->slSkillUniqueNumber));
    ui::setText(box, {9000}, ui::words("ui.Characterinfo.newSkill") + ui::localized(skill->cstrEngName));
    ui::setText(box, {9001}, ui::localized(skill->cstrEngScriptName));
}

}

// Each gain is a pair of labels that waits unseen for its turn, rises by 70 while in sight and
// then removes itself, so nobody has to keep or clear them. Losses and unchanged stats are left
// out.
void floatGains(const engine::Label* anchor, const HeroStats& before, const HeroStats& after, float delay)
{
    if (!anchor || !anchor->parent())
        return;
    int place = 0;
    for (int stat = 0; stat < STAT_COUNT; ++stat) {
        const float gain = after.stats[stat] - before.stats[stat];
        if (gain <= 0)
            continue;
        const std::string words = withoutZeros(text::format("%s+%0.2f", statName(stat), gain));
        // Only gains take a turn, so skipped stats leave no pause. With a delay of 2 the third
        // gain starts at 2 + 0.6 seconds.
        const float turn = 0.3f * static_cast<float>(place++);
        // The dark copy is added first and at the same depth, so the green one is drawn over it.
        for (const bool isShadow : {true, false}) {
            const auto label = engine::Label::create(words, anchor->font(), anchor->fontSize());
            label->setColor(isShadow ? engine::Color3{20, 20, 20} : engine::Color3{20, 205, 20});
            label->setPosition(anchor->position() + (isShadow ? engine::Point{1, -1} : engine::Point{}));
            // Without this the label would appear at full strength before its fade begins.
            label->setOpacity(0);
            anchor->parent()->add(label, 50);
            label->run(engine::sequence({engine::hide(), engine::wait(delay + turn), engine::show(),
                engine::fadeIn(0.1f), engine::moveBy(0.4f, {0, 70}), engine::fadeOut(0.1f), engine::removeSelf()}));
        }
    }
}

void showGains(CharacterListLayer& screen, const HeroStats& before)
{
    constexpr float above = 50;
    Node* panel = ui::find(screen.infoPopup(), {10000});
    auto* anchor = ui::find<engine::Label>(panel, {9000});
    // Places the words 50 above the picture's upper edge, but at least 90 below the top of the
    // panel. A picture at 300 with a height of 200 asks for 450; in a panel of 500 it gets 410.
    if (const Node* picture = ui::find(panel, {8012}); picture && anchor)
        anchor->setPosition(picture->x(), std::min(picture->y() + picture->height() / 2 + above, panel->height() - 90));
    floatGains(anchor, before, heroStats(screen.heroId()));
}

// --- A new grade

void showNewGrade(CharacterListLayer& screen, const HeroStats& before, const std::vector<int>& usedItems,
    const std::function<void()>& closed)
{
    constexpr int firstStar = 2;
    constexpr int firstItem = 20;
    constexpr int picture = 26;
    const Stage stage = openStage(
        screen, "PopupEffectUpgrade.xml", kGlowFile, "effect_char_upgrade", picture, picture + 1, picture + 2);
    sounds().playEffect(SoundManager::CHARACTER_UPGRADE);
    // Holds its own copy of the callback, which is needed long after this function has returned.
    // The popup goes first, because the callback may open another one.
    const auto close = [&screen, closed] {
        screen.popPopup(true);
        closed();
    };
    // Wired before the hero is looked up, so the popup can be closed even if there is nothing to
    // fill in.
    screen.inPopup(ui::kPopupOk, [close](Node*) { close(); });
    screen.onPopupBack(nullptr);

    const ST_Character* hero = screen.hero();
    if (!hero)
        return;
    const HeroStats after = heroStats(screen.heroId(), true);
    floatOverPicture(stage, picture, before, after);

    Node* rows = ui::find(panelOf(stage), {10000});
    int line = 0;
    // Names, old and new values lie in three runs of tags, each five long. The last line, 4, uses
    // 9014, 9004 and 9009; a sixth would write its old value into 9005, the first new one.
    const auto compare = [&](const std::string& name, const std::string& old, const std::string& now) {
        ui::setText(rows, {9010 + line}, name);
        ui::setText(rows, {9000 + line}, old);
        ui::setText(rows, {9005 + line}, now);
        ++line;
    };
    for (const E_STAT stat : {STAT_LIFE_FORCE, STAT_POWER, STAT_AGILITY, STAT_INTELLIGENCE})
        compare(statName(stat), decimals(before.stats[stat]), decimals(after.stats[stat]));
    compare(ui::words("ui.pvp.enemy.info.cur.force"), std::to_string(before.battlePower),
        std::to_string(after.battlePower));

    const SkillInfoMgr& skills = *AbsLayer::player()->GetSkillInfoMgr();
    // A skill may need a star as well as a grade. The grade finds the slot, and the box appears
    // only if the hero's star is high enough too.
    const std::uint8_t slot = skills.getOpenSkillIndexByReinforcementRank(hero->reinforcementRank);
    const auto* rule = skills.GetSkillLevelInfo(slot);
    showNewSkill(
        ui::find(panelOf(stage), {20000}), screen, rule && hero->star >= rule->ucSkillOpenEvolutionRank ? slot : 0);

    for (std::size_t i = 0; i < usedItems.size(); ++i) {
        const ST_ItemInfo* item = AbsLayer::player()->GetItemInfoMgr()->GetItemInfo(usedItems[i]);
        // Six pieces take parts 20 to 25, right before the hero's picture at 26. More would run
        // into it.
        const int part = firstItem + static_cast<int>(i);
        if (!item || !ui::find(stage.effect, {part}))
            continue;
        setPart(stage.effect, part, text::format("Kelda/image/face/item_%d.jpg", item->slItemImageUniqueNumber));
        const auto frame = ui::container({0, 0});
        frame->setPosition(-4, -4);
        ui::find(stage.effect, {part})->add(frame);
        // Frames go up in threes: rank 1 gives 1, rank 2 gives 4. Rank 0 would give -2 and is held
        // at 0.
        LayoutManager::setTextureMaskImage(
            frame, text::format("Kelda/image/mask/frame_reinforcement_%d", std::max(0, 3 * item->ucRank - 2)));
    }
    // The effect comes with all stars, so those not reached are blanked. A hero with 3 stars keeps
    // parts 2 to 4 and loses those from 5 on.
    for (int star = hero->star; star < kHeroStars; ++star)
        setPart(stage.effect, firstStar + star, kEmptyPicture);
    // Replaces two pictures only when the game's data has more than five star entries.
    if (AbsLayer::player()->GetCharacterInfoMgr()->GetCharacterEvolutionInfoCount() > kStarsBeforeTop)
        for (const int part : {100, 101})
            setPart(stage.effect, part, kTopGrade);
}

// --- A new star

void showNewStar(CharacterListLayer& screen, const HeroStats& before)
{
    constexpr int picture = 3;
    constexpr int firstStar = 4;
    constexpr int firstSparkle = 16; // four for each star
    const Stage stage = openStage(screen, "PopupEffectEvolution.xml", "e/effect_char_evolution.xml",
        "effect_char_evolution_star5", picture, 15, 16);
    sounds().playEffect(SoundManager::CHARACTER_EVOLUTION);
    screen.onPopup(ui::kPopupOk, nullptr);
    screen.onPopupBack(nullptr);

    const ST_Character* hero = screen.hero();
    const CharacterInfoMgr& heroes = *AbsLayer::player()->GetCharacterInfoMgr();
    const auto* now = hero ? heroes.GetCharacterEvolutionInfo(hero->star) : nullptr;
    // Without an entry for the star there are no limits to show; the popup stays open with its
    // button already wired.
    if (!now)
        return;
    const HeroStats after = heroStats(screen.heroId());
    floatOverPicture(stage, picture, before, after);

    Node* rows = ui::find(panelOf(stage), {10000});
    int line = 0;
    const auto compare = [&](const std::string& name, const std::string& old, const std::string& current,
                             const std::string& gain) {
        // Counted up before use: the first row is 10000, the second 20000. Rows are shown as they
        // are filled, so one that is left out leaves no gap.
        Node* row = ui::find(rows, {++line * 10000});
        ui::show(row, {});
        ui::setText(row, {9000}, name);
        ui::setText(row, {9001}, old);
        ui::setText(row, {9002}, current);
        ui::setText(row, {9003}, gain);
    };
    for (int stat = 0; stat < 3; ++stat) {
        const float gain = after.stats[stat] - before.stats[stat];
        compare(statName(STAT_COUNT + stat), text::format("%0.1f", before.growth[stat]),
            text::format("%0.1f", after.growth[stat]),
            gain > 0 ? "(+" + withoutZeros(text::format("%0.1f", gain), ".0") + ")" : "");
    }
    // The limits are compared with those of the star before. Without such an entry these three
    // rows are skipped. A rise from 40 to 50 adds "(+10)", an equal limit adds nothing.
    if (const auto* old = heroes.GetCharacterEvolutionInfo(static_cast<std::uint8_t>(hero->star - 1))) {
        const auto risen = [](int from, int to) { return to > from ? text::format("(+%d)", to - from) : ""; };
        compare(ui::words("ui.evolution.condition.level"), std::to_string(old->ssMaxCharacterLevel),
            std::to_string(now->ssMaxCharacterLevel), risen(old->ssMaxCharacterLevel, now->ssMaxCharacterLevel));
        compare(ui::words("ui.evolution.condition.weapon.level"), std::to_string(old->ucMaxCharacterWeaponLevel),
            std::to_string(now->ucMaxCharacterWeaponLevel),
            risen(old->ucMaxCharacterWeaponLevel, now->ucMaxCharacterWeaponLevel));
        compare(ui::words("ui.evolution.condition.reinforcement"), gradeName(old->ucMaxCharacterReinforcement),
            gradeName(now->ucMaxCharacterReinforcement),
            risen(old->ucMaxCharacterReinforcement, now->ucMaxCharacterReinforcement));
    }
    const SkillInfoMgr& skills = *AbsLayer::player()->GetSkillInfoMgr();
    // The star serves as an index below, so one beyond the table's range gets no row.
    const auto* limits = hero->star <= kHeroStars ? skills.GetSkillLevelInfo(0) : nullptr;
    if (const int plus = limits ? limits->ssSkillLevelLimitPlus_Star[hero->star - 1] : 0; plus > 0) {
        // The entry for star 3 is at index 2, the one before at 1. The first star has none before
        // it and counts from 0.
        const int old = hero->star > 1 ? limits->ssSkillLevelLimitPlus_Star[hero->star - 2] : 0;
        compare(ui::words("ui.evolution.condition.skilllevel.limitplus"), text::format("+%d", old),
            text::format("+%d", plus), plus > old ? text::format("(+%d)", plus - old) : "");
    }

    // The effect is for a hero who has just gained a star, so 2 is the least it shows, both for
    // the skill and for the stars left standing.
    const int known = std::max<int>(hero->star, 2);
    const std::uint8_t slot = skills.getOpenSkillIndexByEvolutionRank(static_cast<std::uint8_t>(known));
    const auto* rule = skills.GetSkillLevelInfo(slot);
    // The mirror of the check for a new grade: here the star finds the slot, and the hero's grade
    // must be high enough as well.
    showNewSkill(ui::find(panelOf(stage), {100000}), screen,
        rule && hero->reinforcementRank >= rule->ucSkillOpenReinforcementRank ? slot : 0);

    // Every star has four sparkles that must go with it. With 3 stars reached, the first to be
    // blanked is part 7 with sparkles 28 to 31.
    for (int star = known; star < kHeroStars; ++star) {
        setPart(stage.effect, firstStar + star, kEmptyPicture);
        for (int sparkle = 0; sparkle < 4; ++sparkle)
            setPart(stage.effect, firstSparkle + 4 * star + sparkle, kEmptyPicture);
    }
    if (heroes.GetCharacterEvolutionInfoCount() > kStarsBeforeTop)
        for (int part = 100; part <= 103; ++part)
            setPart(stage.effect, part, kTopGrade);
}

void showNewSubStars(CharacterListLayer& screen, const HeroStats& before, int steps)
{
    showGains(screen, before);
    Node* row = screen.subStarRow();
    const int reached = screen.hero() ? screen.hero()->subStar : 0;
    // Only the steps just gained are animated: 5 reached after 2 steps gives 3 and 4, tags 7007005
    // and 7007006. More steps than stars start at 0, and without a hero nothing runs.
    for (int step = std::max(0, reached - steps); step < reached; ++step)
        if (Node* star = ui::find(row, {7007002 + step}))
            star->run(engine::sequence({engine::together({engine::scaleTo(0.3f, 1.2f), engine::fadeTo(0.2f, 255)}),
                engine::together({engine::scaleTo(0.1f, 1.7f), engine::fadeTo(0.06f, 200)}),
                engine::together({engine::scaleTo(0.04f, 1), engine::fadeTo(0.05f, 255)})}));
    sounds().playEffect("s/ZYR_SOUND_EFFECT_CHARACTER_SUBEVOLUTION.mp3");
}
