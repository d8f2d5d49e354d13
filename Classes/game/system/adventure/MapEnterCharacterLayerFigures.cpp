// The chosen heroes as figures. Their files are read in the background; figures stay for the whole run.
#include "data/CharacterInfoMgr.h"
#include "engine/action/Actions.h"
#include "engine/armature/Armature.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "game/system/adventure/MapEnterCharacterLayer.h"
#include "lib/TextFormat.h"
#include "manager/TutorialAndChat.h"
#include "player/Player.h"
#include "ui/NodeTools.h"
#include "ui/Opponents.h"

using engine::Armature;
using engine::armatures;

namespace {

// Shows the team on the stage while its figures load. showSelectedCharacter fills the slots, and
// showFigure places a loaded figure or starts a load that ends in _finishLoad. awaited names the
// figure a slot waits for; a slot that has changed meanwhile no longer matches and is left alone.
// s_mapArmatureChar keeps one figure per name across uses, so detachFigures must take them off and
// reset them before they are shown again.
constexpr int kStart = 4007002;
constexpr int kHolder = 8002;
constexpr int kSpinner = 8001;
constexpr int kMercenaryMark = 8003;
constexpr int kShadow = 8004;
constexpr int kOrderMarks = 10000;
constexpr const char* kDoorFile = "Kelda/image/animation/door.csb";

// Hero 7 becomes char007, and placeFigure reads the number back from behind the four letters.
std::string nameOf(int hero)
{
    return text::format("char%03d", hero);
}

std::string fileOf(const std::string& name)
{
    return text::format("a/%s.csb", name);
}

// A hero without a figure looks like the first one.
int figureOf(int hero)
{
    return engine::files().exists(fileOf(nameOf(hero))) ? hero : 1;
}

// Empty parts are kept, so positions stay reliable: "a::b" gives three parts, and an empty text
// gives one empty part.
std::vector<std::string> fields(const std::string& text, char separator)
{
    std::vector<std::string> out(1);
    for (const char letter : text)
        if (letter == separator)
            out.emplace_back();
        else
            out.back() += letter;
    return out;
}

// "..:..:first bone:..:anything=further bone:..."
void _unShowArmatureBone(Armature& figure, const std::string& hidden)
{
    const std::vector<std::string> parts = fields(hidden, ':');
    if (parts.size() < 4)
        return;
    // The index goes 2, 4, 5 and on. For "x:y:arm:z:k=leg" it hides arm, taken whole, and then
    // leg, taken from behind the equals sign. Without that sign, npos + 1 wraps to 0 and the whole
    // part is the name.
    for (std::size_t i = 2; i < parts.size(); i += i == 2 ? 2 : 1) {
        const std::size_t name = i == 2 ? 0 : parts[i].find('=') + 1;
        engine::Bone* bone = figure.bone(parts[i].substr(name));
        // A name that the figure does not know ends the work; bones listed after it stay visible.
        if (!bone)
            return;
        bone->setVisible(false);
    }
}

}

AbsLayer::Node* MapEnterCharacterLayer::slotNode(std::size_t slot) const
{
    // The places lie 10000 tags apart: slot 0 is 50000, slot 2 is 70000.
    return ui::find(getView(), {10000, 10000, 50000 + static_cast<int>(slot) * 10000});
}

void MapEnterCharacterLayer::showTeamSoon(float delay)
{
    once("showTeam", delay, [this](float) { showSelectedCharacter(); });
}

// By place in the fight: the front first.
std::vector<int> MapEnterCharacterLayer::displayOrder() const
{
    std::vector<int> shown = team_;
    if (rules().isInPickOrder)
        return shown;
    // Heroes busy in another gathering stay in team_ but get no place on the stage.
    std::erase_if(shown, [this](int hero) { return isGathering() && otherGatherSlot(hero) >= 0; });
    // The hero's number comes last to break ties, so std::sort gives the same order each time.
    const auto place = [](int hero) {
        return std::tuple(
            player()->characters().GetPosition(hero), player()->GetCharacterInfoMgr()->getAd_byUnique(hero), hero);
    };
    std::sort(shown.begin(), shown.end(), [&](int one, int other) { return place(one) < place(other); });
    return shown;
}

void MapEnterCharacterLayer::showSelectedCharacter()
{
    // A redraw during the entrance would take the running figures off the stage.
    if (!player() || isRunning_)
        return;
    detachFigures();
    Node* stage = ui::find(getView(), {10000, 10000});
    ui::enable(stage, {kStart}, !team_.empty() && !isAsked_ && !isEntering_);
    const std::vector<int> shown = displayOrder();
    int power = 0;
    for (std::size_t slot = 0; slot < slots_.size(); ++slot) {
        Node* place = slotNode(slot);
        // Slots beyond the shown heroes get null and are hidden below.
        const ST_Character* hero = slot < shown.size() ? heroOf(shown[slot]) : nullptr;
        ui::show(place, {}, hero != nullptr);
        if (!hero)
            continue;
        const int heroPower = ui::battlePower(*hero);
        power += heroPower;
        ui::setText(place, {9000}, ui::heroName(hero->id));
        ui::setText(place, {9001}, text::format("+%d", heroPower));
        ui::show(place, {kMercenaryMark}, mercenary_ && mercenary_->hero.id == hero->id);
        ui::show(place, {kOrderMarks}, rules().isInPickOrder);
        for (int order = 0; order < kDeckSize; ++order)
            ui::show(place, {kOrderMarks, 8000 + order}, order == static_cast<int>(slot));
        showFigure(slot, hero->id);
    }
    ui::setText(stage, {9003}, text::format("%d/%d", team_.size(), heroes_.size()));
    ui::setText(stage, {100000, 9000}, ui::words("ui.army.all.attack"));
    ui::setText(stage, {100000, 9001}, std::to_string(power));
}

void MapEnterCharacterLayer::showFigure(std::size_t slot, int hero)
{
    const std::string name = nameOf(figureOf(hero));
    // Set before the check, because placeFigure takes the name from here.
    slots_[slot].awaited = name;
    if (armatures().has(name))
        return placeFigure(slot);
    ui::hide(slotNode(slot), {kShadow});
    ui::showSpinner(slotNode(slot), {kSpinner}, true);
    // Two slots may wait for the same file, or the team may be redrawn during a load. The file is
    // requested once, and _finishLoad serves each slot that waits for it.
    if (!loading_.insert(name).second)
        return;
    tutorial().pauseProc(false);
    armatures().loadAsync(
        fileOf(name), [this, name](float) { _finishLoad(name); }, this);
}

void MapEnterCharacterLayer::_finishLoad(const std::string& name)
{
    loading_.erase(name);
    for (std::size_t slot = 0; slot < slots_.size(); ++slot)
        if (slots_[slot].awaited == name)
            placeFigure(slot);
    if (isLoadingFigures())
        return;
    tutorial().resumeProc();
    // The flag falls before the call, as pressStart may have to set it again.
    if (std::exchange(startsWhenLoaded_, false))
        pressStart();
}

void MapEnterCharacterLayer::placeFigure(std::size_t slot)
{
    const std::string name = std::exchange(slots_[slot].awaited, {});
    ui::showSpinner(slotNode(slot), {kSpinner}, false);
    // A reference into the map, so that a newly created figure is kept for later. If the kept one
    // already stands somewhere, this slot gets a figure of its own.
    engine::RefPtr<Armature>& kept = s_mapArmatureChar[name];
    if (!kept)
        kept = Armature::create(name);
    // Two heroes may look the same.
    const engine::RefPtr<Armature> figure = kept && kept->parent() ? Armature::create(name) : kept;
    Node* holder = ui::find(slotNode(slot), {kHolder});
    if (!figure || !holder)
        return;
    // This is the number of the figure, not always of the hero: a hero without a file has 1 here,
    // and scale and hidden bones then fit what is seen.
    const int hero = std::atoi(name.c_str() + std::strlen("char"));
    const CharacterInfoMgr* table = player()->GetCharacterInfoMgr();
    const ST_CharacterInfo* info = table->GetCharacterInfo(hero);
    figure->setPosition(0, 0);
    figure->setScale(info ? info->fReadyScale : 1);
    figure->play("wait");
    _unShowArmatureBone(*figure, table->getUnShowBoneName_byUnique(hero));
    holder->add(figure);
    slots_[slot].figure = figure;
    ui::show(slotNode(slot), {kShadow});
}

// The next screen finds them as if they were new.
void MapEnterCharacterLayer::detachFigures()
{
    for (Slot& slot : slots_) {
        if (slot.figure) {
            slot.figure->detach();
            slot.figure->stopAll();
            // The run and the table's scale must not carry over, since the kept figures are handed
            // out again.
            slot.figure->setPosition(0, 0);
            slot.figure->setScale(1);
        }
        slot = {};
    }
}

void MapEnterCharacterLayer::showDoor()
{
    Node* stage = ui::find(getView(), {10000, 10000});
    // Loaded once and then shared; after a failure the next call tries again.
    if (!s_pBGMapEnterArm && armatures().load(kDoorFile))
        s_pBGMapEnterArm = Armature::create("door");
    if (!stage || !s_pBGMapEnterArm)
        return;
    // The door may still hang on an earlier stage and must be free before it is added to this one.
    s_pBGMapEnterArm->detach();
    s_pBGMapEnterArm->stop();
    s_pBGMapEnterArm->play("door_loop");
    const Node* place = ui::find(stage, {8010});
    s_pBGMapEnterArm->setPosition(place ? place->position() : engine::Point{stage->width() / 2, stage->height() / 2});
    stage->add(s_pBGMapEnterArm, -1);
}
