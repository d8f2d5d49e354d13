// The living town: clouds, flags, smoke and lights; and what is made ready here for the screens that open next.
#include "GameContext.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/render/DrawingNodes.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "game/system/town/SystemLayer.h"
#include "manager/EffectManager.h"
#include "manager/LayoutManager.h"
#include "manager/SoundManager.h"
#include "net/Query.h"
#include "player/FirstTeam.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <set>

namespace {

// _initBGArmature moves the town here on each call, so initBG has to put the remembered position
// back after it.
constexpr engine::Point kTownStart{-574, 0}; // its middle
constexpr const char* kAnimations = "Kelda/image/animation/";
constexpr std::size_t kKeptHeroes = 10;

// One row ties an armature to the place it hangs at. Several rows may share a place: the flag, the
// light, the sunshine and the lamp all hang at 8003.
struct Figure {
    const char* name; // of the file and of the armature in it
    const char* motion;
    int place; // a picture among the buildings
};
// The row number is also the index into figures_. setBGOnOffArmature runs to the size of figures_,
// so this table must not have fewer rows than that array has elements.
constexpr Figure kFigures[] = {
    {"goteff", "Animation2", 8009},
    {"examtop", "Animation2", 8007},
    {"bg_maintown_flag", "bg_maintown_flag", 8003},
    {"bg_maintown_light", "bg_maintown_light", 8003},
    {"bg_build_big", "bg_build_big", 8030},
    {"bg_build_small", "bg_build_small", 8029},
    {"forge", "forge", 8008},
    {"fall1", "fall1", 8002},
    {"battlearena", "battlearena", 8005},
    {"adventure", "adventure", 8006},
    {"stream2", "stream2", 8001},
    {"stream1", "stream1", 8000},
};
constexpr Figure kSunshine{"bg_maintown_sunshine", "bg_maintown_sunshine", 8003};
constexpr Figure kLamp{"bg_maintown_lamp", "bg_maintown_lamp", 8003};

// The file is looked for and loaded only when the armature is not known yet. A missing file or a
// failed load gives null, so callers have to test the result.
engine::RefPtr<engine::Armature> makeArmature(const std::string& file, const std::string& name)
{
    if (!engine::armatures().has(name) && (!engine::files().exists(file) || !engine::armatures().load(file)))
        return nullptr;
    return engine::Armature::create(name);
}

// The place is looked up first, so a layout without it costs no loading. The caller keeps the
// returned reference in order to detach the figure later; null means that nothing was added.
engine::RefPtr<engine::Armature> addFigure(engine::Node* buildings, const Figure& figure)
{
    engine::Node* place = ui::find(buildings, {figure.place});
    const auto armature =
        place ? makeArmature(text::format("%s%s.csb", kAnimations, figure.name), figure.name) : nullptr;
    if (armature)
        place->add(armature);
    return armature;
}

// Pairs of the same cloud that follow each other without end.
void driftClouds(engine::Node* town)
{
    // In each pair the first cloud ends where the second starts: 8001 goes from -256 by 1365 to
    // 1109, which is the start of 8002. Both need the same way and time, or a gap opens or a jump
    // shows when they are set back. The first round begins where the layout puts the clouds,
    // because start is applied only after a move.
    constexpr struct {
        int layer;
        int cloud;
        float way;
        float seconds;
        float start;
    } clouds[] = {{50000, 8001, 1365, 200, -256}, {50000, 8002, 1365, 200, 1109}, {10000, 8004, 1588, 100, -479},
        {10000, 8005, 1588, 100, 1109}, {10000, 8006, 1621, 60, -512}, {10000, 8007, 1621, 60, 1109}};
    // The lambda takes a copy of start, since it still runs long after this table and row are
    // gone.
    for (const auto& row : clouds)
        if (engine::Node* cloud = ui::find(town, {row.layer, row.cloud}))
            cloud->run(engine::forever(engine::sequence({engine::moveBy(row.seconds, {row.way, 0}),
                engine::callWithNode([start = row.start](engine::Node* node) { node->setX(start); })})));
}

// Only slots of type 1 or 2 whose end lies strictly after now count, so a slot that ends in this
// very second is already over. Without a player nobody gathers.
bool isGathering(const Player* player)
{
    const auto now = Player::getCurrentTimeT();
    return player
        && std::any_of(player->forest.gatherSlots.begin(), player->forest.gatherSlots.end(),
            [now](auto& slot) { return (slot.type == 1 || slot.type == 2) && slot.endTime > now; });
}

}

// --- The town

void SystemLayer::buildTown(Sprite* view)
{
    layouts().createLayer(view, "MainUITest.xml");
    if (Node* built = town()) {
        built->setAnchor(0, 0);
        built->setPosition(0, 0);
    }
    driftClouds(town());
}

// Builds the town anew after RemoveBG. It counts on the figure references being cleared there: if
// sunshine_ and lamp_ were still set, setBGOnOffArmature would take the figures for present and
// add none to the new town.
void SystemLayer::initBG()
{
    getView()->removeAll();
    snapshot_ = nullptr;
    engine::director().purgeCaches();
    buildTown(getView());
    _initBGArmature();
    // This must follow _initBGArmature, which has just moved the town to kTownStart. It brings
    // back the place that RemoveBG saved.
    if (town())
        town()->setPosition(townPosition_);
}

// Swaps the living town for a still picture of itself. The layer has to be drawn into the target
// before the view is emptied, or the picture would lack the town.
void SystemLayer::RemoveBG()
{
    const engine::Size size = contentSize();
    const auto target = engine::RenderTarget::create(size);
    target->begin();
    target->draw(this);
    target->end();
    snapshot_ = target->copyTexture();

    // The members hold references of their own, so emptying the view alone would keep the figures
    // alive.
    clearOnOffArm();
    if (town())
        townPosition_ = town()->position();
    getView()->removeAll();
    engine::director().purgeCaches();
    const auto picture = Sprite::create(snapshot_);
    picture->setPosition(size.width / 2, size.height / 2);
    getView()->add(picture);
}

void SystemLayer::_initBGArmature()
{
    if (town())
        town()->setPosition(kTownStart);
    setBGOnOffArmature();
    useEffects("e/effect_main_ui.xml");
    const auto ship = effects().startLoop("e/effect_main_ui.xml", "ship");
    Node* pier = ui::find(buildings(), {2007011});
    if (!ship || !pier)
        return;
    // The pier is also the button of the second travelling shop. _handleSpecialShopButtonOpen dims
    // that button, and cascading hands the opacity on to the parts of the ship.
    ship->setCascadeOpacity(true);
    ship->setPosition(180, 210);
    pier->add(ship);
}

// Players with slow phones switch the movement off.
void SystemLayer::setBGOnOffArmature()
{
    // Brings the figures in line with the setting and does nothing when they agree already. The
    // sunshine and the lamp stand for the whole set, so if one of them could not be loaded, the
    // next call builds everything again.
    const bool isWanted = engine::settings().getBool("BGEffectSetting");
    const bool isThere = sunshine_ && lamp_;
    if (isWanted == isThere)
        return;
    // This is needed before building too: a set that is only half there would otherwise get a
    // second copy of its figures.
    clearOnOffArm();
    if (!isWanted) {
        // The figures are detached by now, so first the armature data goes, then the textures that
        // nothing uses any more.
        engine::armatures().clear();
        engine::textures().removeUnused();
        return engine::director().purgeCaches();
    }
    for (std::size_t i = 0; i < figures_.size(); ++i) {
        figures_[i] = addFigure(buildings(), kFigures[i]);
        if (figures_[i])
            figures_[i]->play(kFigures[i].motion);
    }
    // These two are not started here like the others, because followGatherers decides whether they
    // are seen and play.
    sunshine_ = addFigure(buildings(), kSunshine);
    lamp_ = addFigure(buildings(), kLamp);
    followGatherers();
}

// The sun comes out and the lamps burn while somebody gathers in the forest.
void SystemLayer::followGatherers()
{
    if (!sunshine_ || !lamp_)
        return;
    const bool areOut = isGathering(player());
    // A motion that runs already is not started again, so repeated calls do not make it jump back
    // to its beginning. Hidden armatures are stopped as well.
    for (const auto& [armature, motion] : {std::pair{sunshine_, kSunshine.motion}, std::pair{lamp_, kLamp.motion}}) {
        armature->setVisible(areOut);
        if (!areOut)
            armature->stop();
        else if (armature->currentMotion() != motion)
            armature->play(motion);
    }
}

void SystemLayer::clearOnOffArm()
{
    // Takes the armature out of its parent and gives up the reference. Empty references are passed
    // over, so clearing twice does no harm.
    const auto drop = [](engine::RefPtr<engine::Armature>& armature) {
        if (armature)
            armature->detach();
        armature = nullptr;
    };
    for (auto& figure : figures_)
        drop(figure);
    drop(sunshine_);
    drop(lamp_);
}

// --- Ready for the next screens

namespace {

// Pads to three digits: hero 7 becomes "char007". The same string is file name, armature name and
// key in s_mapArmatureChar, so preloading and clearing up must both use this function.
std::string armatureName(int hero)
{
    return text::format("char%03d", hero);
}

std::vector<int> storyTeam()
{
    return ask("nc_qeury_pve_normal_deck_set")->numbers;
}

}

// Keeps the picture in memory as long as the node lives.
void preloadTexture(const std::string& path, engine::Node* node)
{
    if (path.empty() || !node || !engine::files().exists(path))
        return;
    engine::textures().loadAsync(
        path,
        [node](const std::string&, engine::Texture* texture) {
            if (!texture)
                return;
            // An invisible child sprite holds the texture, so the texture stays in use until the
            // node drops its children. A failed load arrives as null and leaves no sprite.
            const auto keeper = engine::Sprite::create(texture);
            keeper->setVisible(false);
            node->add(keeper, -10);
        },
        node);
}

void SystemLayer::useEffects(const std::string& file)
{
    if (engine::files().exists(file))
        effects().LoadXML(file);
}

void SystemLayer::_preloadPVEArmature()
{
    // A hero already in the map has the entry replaced, not doubled. One whose armature cannot be
    // made is left out, so users of the map have to expect gaps.
    for (const int hero : storyTeam()) {
        const std::string name = armatureName(hero);
        if (const auto armature = makeArmature(text::format("a/%s.csb", name), name))
            s_mapArmatureChar[name] = armature;
    }
    s_pBGMapEnterArm = makeArmature(text::format("%sdoor.csb", kAnimations), "door");
}

void SystemLayer::_managePVEArmature()
{
    std::set<std::string> team;
    for (const int hero : storyTeam())
        team.insert(armatureName(hero));
    // Drops heroes outside the team until kKeptHeroes are left: of 13 entries with 5 in the team,
    // 3 of the other 8 go. The team itself is kept even if it is larger than the limit. The loop
    // head has no step because erase already returns the next entry.
    for (auto hero = s_mapArmatureChar.begin();
         hero != s_mapArmatureChar.end() && s_mapArmatureChar.size() > kKeptHeroes;)
        hero = team.contains(hero->first) ? std::next(hero) : s_mapArmatureChar.erase(hero);
}

void SystemLayer::_preloadEtcResource()
{
    // The keepers become children of the view. initBG and RemoveBG empty the view and take them
    // away, so this has to run again afterwards.
    Sprite* view = getView();
    for (int map = 0; map <= 13; ++map)
        preloadTexture(text::format("Kelda/image/worldmap/%02d_map.jpg", map), view);
    for (int picture = 0; picture <= 6; ++picture)
        preloadTexture(text::format("Kelda/%s/image/battle_loading%d.jpg", hub().getLocaleString(), picture), view);
    for (const char* file :
        {"Kelda/image/bg_pattern_deco_1022x594.png", "Kelda/image/bg_pattern_deco_innerbg_1022x594.png",
            "Kelda/image/bg_dailyquest.jpg", "Kelda/image/bg_gacha.jpg", "Kelda/image/bg_mission.jpg",
            "Kelda/image/bg_shop.jpg", "Kelda/image/bg_special_map.jpg", "viewScreen.jpg"})
        preloadTexture(file, view);
    for (const char* layout : {"MapUITest.xml", "MapChapterUI.xml", "MapEnterCharacterUITest.xml", "MapInfoUITest.xml"})
        if (engine::files().exists(layout))
            layouts().preload_UIXml(layout);
    _preloadSummonEffectResource();
}

void SystemLayer::_preloadSummonEffectResource()
{
    // The effect files are read before single motions from them are preloaded below.
    for (const char* file : {"e/effect_char_summons.xml", "e/effect_char_upgrade.xml", "e/eff_active.xml"})
        useEffects(file);
    EffectManager* effects = EffectManager::getEffectManager();
    // Does nothing on arrival, because the calls below only want the pictures loaded ahead of
    // time.
    const auto inBackground = [](const std::string&, engine::Texture*) {};
    effects->preloadEffect("e/effect_char_summons.xml", "effect_char_summons_star5", inBackground, this);
    for (const char* motion : {"effect_loop_back", "effect_loop_front"})
        effects->preloadEffect("e/effect_char_upgrade.xml", motion, inBackground, this);
    for (const char* sound : {"s/ZYR_SOUND_EFFECT_CHARACTER_SUMMON.mp3", "s/active_skill.mp3"})
        if (engine::files().exists(sound))
            sounds().preloadEffect(sound);
    if (player() && missingHeroes(*player()) > 0)
        effects->preloadEffect("e/eff_active.xml", "active_char009", inBackground, ui::find(getView(), {8009}));
}
