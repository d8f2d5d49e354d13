// The info popup: one hero with all that makes him grow.
#include "GameContext.h"
#include "data/CharacterInfoMgr.h"
#include "data/PlayerInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/text/RichText.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroStats.h"
#include "lib/Edition.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "player/Player.h"
#include "ui/HeroGrades.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kPortrait = 10000;
constexpr int kToast = 60000;
constexpr int kStatTab = 5007005;
constexpr int kSkillTab = 5007006;
constexpr int kPreviousHero = 5007009;
constexpr int kNextHero = 5007010;
constexpr int kEvolve = 5007004;
constexpr int kChangeStones = 5007011;

constexpr engine::Color3 kLabel{196, 187, 182};
constexpr engine::Color3 kNumber{227, 173, 61};

bool hasSubStars()
{
    return !ui::isFeatureOff("character_substar");
}

// Only there do heroes take steps between two stars.
bool hasSteps()
{
    return IS_JAPAN_VERSION && hasSubStars();
}

// The two panels use the same tags inside, so the rest of the code needs just this number.
int evolutionPanel()
{
    return hasSubStars() ? 120000 : 110000;
}

}

engine::Node* CharacterListLayer::infoPopup() const
{
    return ui::find(getPopupByName(kInfoPopup), {ui::kPopupRoot});
}

void CharacterListLayer::say(const std::string& text)
{
    ui::toast(infoPopup(), {kToast}, text);
}

void CharacterListLayer::showCharacterInfoPopup(int heroId)
{
    // Set before the tests, because hero() and all that fills the popup work on heroId_.
    heroId_ = heroId;
    if (!hero() || !player()->GetCharacterInfoMgr()->GetCharacterInfo(heroId))
        return;
    // What was chosen for the last hero must not be applied to this one.
    for (const auto& way : growth_)
        way->forget();
    pushPopup(kInfoPopup);
    Node* info = infoPopup();
    if (!info)
        return;
    // Done here and not in updateCharacterInfoPopup(): the portrait starts endless actions and
    // adds an effect, which would pile up with every refresh.
    fillPortrait(*info);
    updateCharacterInfoPopup();
}

// Draws anew what a growth action can change. The order counts: fillBasics() stores the level
// worked out from the experience, and the gear places then compare the hero's level with what
// their items ask.
void CharacterListLayer::updateCharacterInfoPopup()
{
    Node* info = infoPopup();
    if (!info || !hero())
        return;
    updateTopMenuData(nullptr);
    fillBasics(*info);
    fillEquipment(*info);
    fillRightPane(*info);
    for (const auto& way : growth_)
        way->showIn(*info);
}

// settle() may have something to pay first, so the list and the popup are touched only in its
// callback. The list is fresh before the popup uncovers it.
void CharacterListLayer::closeCharacterInfoPopup()
{
    settle([this] {
        refreshList();
        closePopupNamed(kInfoPopup, true);
    });
}

bool CharacterListLayer::pressInInfo(int tag)
{
    switch (tag) {
    case kStatTab:
    case kSkillTab:
        showsSkills_ = tag == kSkillTab;
        updateCharacterInfoPopup();
        return true;
    case kPreviousHero:
    case kNextHero:
        // The step is kept by value, as the callback can run after this call has returned.
        settle([this, step = tag == kNextHero ? 1 : -1] { showNextHero(step); });
        return true;
    default:
        return false;
    }
}

// Walks round the list to the next hero whom the player has. With 5 entries, place 0 and step -1,
// it goes to (0 - 1 + 5) % 5 = 4. The current hero ends the walk at the latest, so with nobody
// else he is simply shown again.
void CharacterListLayer::showNextHero(int step)
{
    const int count = static_cast<int>(list_.size());
    const auto current = std::find(list_.begin(), list_.end(), heroId_);
    // Tested here because settle() came in between: by now the popup may be closed or the list may
    // be another one.
    if (!infoPopup() || current == list_.end())
        return;
    int place = static_cast<int>(current - list_.begin());
    do
        place = (place + step + count) % count;
    while (!player()->HasCharacter(list_[place]) && list_[place] != heroId_);
    // A new popup instead of a refill, since the portrait is drawn just on opening.
    closePopupNamed(kInfoPopup);
    showCharacterInfoPopup(list_[place]);
}

// --- The picture and what hangs around it

void CharacterListLayer::fillPortrait(Node& info)
{
    Node* panel = ui::find(&info, {kPortrait});
    ui::setPicture(panel, {8012}, text::format("Kelda/image/character/illust_char%03d.png", heroId_));
    // Breathes in a circle of 3.1 seconds: 1.5 up, 1.6 back.
    if (Node* picture = ui::find(panel, {8012}))
        picture->run(engine::forever(engine::sequence({engine::scaleTo(1.5f, 1.008f), engine::scaleTo(1.6f, 1)})));

    Node* signs = ui::find(panel, {10000});
    ui::setMaskPicture(signs, {8000}, text::format("Kelda/ko/image/mask/name_character_eng_%d", heroId_));
    if (hub().getLocaleString() != "en")
        ui::setMaskPicture(signs, {8001}, text::format("Kelda/ko/image/mask/name_character_local_%d", heroId_));
    ui::setMaskPicture(signs, {8013},
        text::format("Kelda/ko/image/mask/txt_character_type%d", player()->characters().GetType(heroId_)));
    if (Node* glow = ui::find(signs, {8014})) {
        // A round takes 4.3 seconds. The light starts at 0 but falls back to 20, so it doesn't go
        // out again.
        glow->setOpacity(0);
        glow->run(engine::forever(engine::sequence(
            {engine::fadeTo(1.4f, 255), engine::wait(0.7f), engine::fadeTo(1.5f, 20), engine::wait(0.7f)})));
    }
    // The file is one of those that loadEffects() loads; without the effect the holder stays
    // empty.
    if (Node* holder = ui::find(signs, {8018}))
        if (const auto effect = effects().startLoop("e/effect_char_upgrade.xml", "effect_loop_characterinfo_back"))
            holder->add(effect);
}

void CharacterListLayer::fillBasics(Node& info)
{
    const ST_Character& hero = *this->hero();
    const CharacterInfoMgr& heroes = *player()->GetCharacterInfoMgr();
    Node* panel = ui::find(&info, {kPortrait});
    // For a hero with 3 stars and a table of 6, 8029 to 8031 are shown, and of the other row 8000
    // to 8005.
    for (int star = 0; star < kHeroStars; ++star) {
        ui::show(panel, {8029 + star}, star < hero.star);
        ui::show(panel, {8000 + star}, star < heroes.GetCharacterEvolutionInfoCount());
    }
    ui::setMaskPicture(
        panel, {8019}, text::format("Kelda/image/mask/frame_detail_reinforcement_%d", int{hero.reinforcementRank}));
    fillGrade(info);
    fillSubStars(info);
    fillEvolution(info);
}

void CharacterListLayer::fillGrade(Node& info)
{
    const ST_Character& hero = *this->hero();
    const int rank = hero.reinforcementRank;
    const CharacterInfoMgr& heroes = *player()->GetCharacterInfoMgr();

    // While stars still limit heroes, the highest grade of this star is told.
    Node* limit = ui::find(&info, {70000});
    // The line shows when the first star's level limit lies below the number of player levels: 40
    // against 90 shows it, 90 against 90 hides it.
    const auto* firstStar = heroes.GetCharacterEvolutionInfo(1);
    const auto* star = heroes.GetCharacterEvolutionInfo(hero.star);
    const PlayerInfoMgr* levels = player()->GetPlayerInfoMgr();
    const bool isLimited =
        firstStar && star && levels && firstStar->ssMaxCharacterLevel < levels->GetPlayerLevelInfoCount();
    ui::show(limit, {9000}, isLimited);
    if (isLimited) {
        const int top = star->ucMaxCharacterReinforcement;
        ui::setRichText(limit, {9000},
            {{ui::words("ui.evolution.condition.reinforcement") + " : ", kLabel},
                {ui::gradeName(top), ui::gradeColor(std::max(top, 1))}},
            18);
        if (auto* line = ui::find<engine::RichText>(limit, {9000}))
            line->insert(
                engine::make<engine::RichNodeElement>(0, ui::kWhite, 255,
                    engine::Sprite::create(text::format("Kelda/image/lua/icon_character_star%d.png", int{hero.star}))),
                0);
    }

    ui::showOnly(ui::find(&info, {kPortrait}), {}, hasSubStars() ? 30000 : 20000, {20000, 30000});
    Node* lines = ui::find(&info, {kPortrait, hasSubStars() ? 30000 : 20000});
    // The text size follows the label 9003 of the layout; without it, it is 20.
    const auto* sizing = ui::find<engine::Label>(lines, {9003});
    const float size = sizing ? sizing->fontSize() : 20;
    std::int64_t accrued = 0;
    std::int64_t needed = 0;
    // accrued is the experience that lies before this level, needed what the level asks: 1250 in
    // all with 1000 accrued and 400 needed reads 250/400.
    const int level = heroes.GetLevelInfoByExp(hero.exp, accrued, needed);
    player()->GetCharacter(heroId_)->level = static_cast<std::int16_t>(level); // the list agrees
    ui::setRichText(lines, {9000},
        {{ui::words("ui.CharacterInfo.UpgradeRank") + " :  ", kLabel}, {ui::gradeName(rank), ui::gradeColor(rank)}},
        size);
    ui::setRichText(lines, {9001},
        {{ui::words("ui.point.type.11") + " : ", kLabel},
            {text::format("%lld/%lld", hero.exp - accrued, needed), kNumber}},
        size);
    ui::setRichText(lines, {9002},
        {{ui::words("ui.guild.reinforcement.level") + " : ", kLabel}, {text::format("%d    ", level), kNumber},
            {ui::words("ui.pvp.enemy.info.cur.force") + " : ", kLabel},
            {std::to_string(heroStats(heroId_).battlePower), kNumber}},
        size);
}

// --- Stars

engine::Node* CharacterListLayer::subStarRow() const
{
    // There is a row for each number of steps: a star with 3 steps uses 30000 under 80000.
    const auto* star = hero() ? player()->GetCharacterInfoMgr()->GetCharacterEvolutionInfo(hero()->star) : nullptr;
    return star && hasSteps() ? ui::find(infoPopup(), {80000, star->subStarSteps * 10000}) : nullptr;
}

void CharacterListLayer::fillSubStars(Node& info)
{
    ui::show(&info, {80000}, hasSteps());
    // After an evolution the next star can have another number of steps, so all rows are hidden
    // before the right one is shown.
    for (int steps = 1; steps <= kSubStars; ++steps)
        ui::hide(&info, {80000, steps * 10000});
    Node* row = subStarRow();
    ui::show(row, {});
    // At subStar 3 the marks 8000 and 8001 are shown, the buttons of steps 0 to 2 are locked and
    // those from step 3 on can be pressed.
    for (int step = 0; step < kSubStars; ++step) {
        ui::show(row, {10000, 8000 + step}, step + 1 < hero()->subStar);
        ui::enable(row, {7007002 + step}, step >= hero()->subStar);
    }
}

void CharacterListLayer::fillEvolution(Node& info)
{
    int soulStone = 0;
    int owned = 0;
    EvolutionParam next;
    player()->ZYRPlayer_GET_PARAM_CHARACTER_EVOLUTION(heroId_, soulStone, owned, next);
    ui::showOnly(&info, {}, evolutionPanel(), {110000, 120000});
    Node* panel = ui::find(&info, {evolutionPanel()});
    const int subStar = hero()->subStar;
    // zeropoint.png replaces the icon of an earlier fill when subStar is 0 again.
    ui::setPicture(panel, {8013},
        subStar > 0 ? text::format("Kelda/image/mask/icon_substarrank_%d.png", subStar) : "zeropoint.png");
    showStones(owned, next);

    const bool canChange = !ui::isFeatureOff("change_soulstone");
    Node* change = ui::find(panel, {kChangeStones});
    ui::show(change, {}, canChange);
    if (!canChange || !change)
        return;
    // Placed from the change button and not moved from where they are, so a refill doesn't push
    // them further.
    for (const int tag : {kEvolve, 8008, 8010})
        if (Node* node = ui::find(panel, {tag}))
            node->setX(change->x() + 200);
    showWildStones(player()->GetItemCount(player()->items().GetChangeableSoulStoneUniqueNumber()));
}

// A total below 1 means that no star follows. The text and the bar count against total, the
// blinking against needed: 30 owned with 20 needed and 80 in total reads 30/80 and blinks.
void CharacterListLayer::showStones(int owned, const EvolutionParam& next)
{
    Node* panel = ui::find(infoPopup(), {evolutionPanel()});
    const bool isTopStar = next.total < 1;
    ui::setBar(panel, {8004}, owned, next.total);
    ui::show(panel, {9003}, !isTopStar);
    ui::setText(panel, {9003}, text::format("%d/%d", owned, next.total));
    ui::setText(panel, {9004}, isTopStar ? ui::words("ui.Characterinfo.MaxStarRank") : "");
    ui::enable(panel, {kEvolve}, !isTopStar);
    ui::blink(panel, {8008}, !isTopStar && owned >= next.needed, 20);
    ui::blink(panel, {8010}, !isTopStar && owned >= next.needed, 150);
}

void CharacterListLayer::showWildStones(int count)
{
    Node* panel = ui::find(infoPopup(), {evolutionPanel()});
    Node* badge = ui::find(panel, {8012});
    ui::show(badge, {}, count > 0);
    ui::setText(panel, {9005}, text::format("x%d", count));
    constexpr const char* name = "effect_soulstone";
    // The glow is found by its name, so repeated calls add it once; with a count of 0 it just
    // hides with the badge.
    if (!badge || count <= 0 || badge->childNamed(name))
        return;
    if (const auto glow = ui::makeFigure("button")) {
        badge->add(glow, 0, name);
        glow->play(name);
    }
}
