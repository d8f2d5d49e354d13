// The right pane of the info popup: the stat sheet. The skill list is filled by the class for skills.
#include "data/CharacterInfoMgr.h"
#include "engine/text/RichText.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/heroes/HeroStats.h"
#include "manager/TutorialAndChat.h"
#include "player/Player.h"
#include "ui/HeroGrades.h"
#include "ui/NodeTools.h"

namespace {

constexpr int kStatTab = 5007005;
constexpr int kStatPane = 30000;
constexpr int kSkillPane = 40000;
constexpr float kSize = 20;
constexpr float kWidth = 370;

constexpr engine::Color3 kLabel{196, 187, 182};
constexpr engine::Color3 kName{251, 194, 79};
constexpr engine::Color3 kGrowthName{225, 20, 0};
constexpr engine::Color3 kValue{241, 230, 199};
constexpr engine::Color3 kBonus{35, 157, 74};

// Puts one part below the other, with its middle where it belongs.
class Column {
public:
    Column(engine::Node* sheet, float height)
        : sheet_(sheet)
        , top_(height)
    {
    }

    // y grows upwards. From a top of 500, a gap of 20 and a node 40 high give a new top of 440 and
    // the middle 460. A missing node takes no room and leaves the top as it was.
    float put(std::initializer_list<int> path, float gap)
    {
        engine::Node* node = ui::find(sheet_, path);
        if (!node)
            return top_;
        top_ -= gap + node->height();
        const float middle = top_ + node->height() / 2;
        node->setY(middle);
        return middle;
    }
    void decorate(float y, int left, int right)
    {
        for (const int tag : {left, right})
            if (engine::Node* node = ui::find(sheet_, {tag}))
                node->setY(y);
    }

private:
    engine::Node* sheet_;
    float top_;
};

float heightOf(const engine::Node* node)
{
    return node ? node->height() : 0;
}

}

void CharacterListLayer::fillRightPane(Node& info)
{
    ui::chooseTab(&info, {}, kStatTab, 2, showsSkills_ ? 1 : 0);
    // Locked until nc_force_tutorial_is_over arrives: see answerTutorial().
    if (tutorial().IsPlayingTutorial() && tutorial().IsForcePlaying())
        ui::enable(&info, {kStatTab}, false);
    ui::showOnly(&info, {}, showsSkills_ ? kSkillPane : kStatPane, {kStatPane, kSkillPane});
    // The sheet is filled just while it shows; a switch of tabs comes back here through
    // updateCharacterInfoPopup().
    if (Node* pane = ui::find(&info, {kStatPane}); pane && !showsSkills_)
        fillStatSheet(*pane);
}

void CharacterListLayer::fillStatSheet(Node& pane)
{
    auto* window = ui::find<engine::ScrollView>(&pane, {20000});
    Node* sheet = ui::find(window, {10000});
    const ST_CharacterInfo* definition = player()->GetCharacterInfoMgr()->GetCharacterInfo(heroId_);
    if (!sheet || !definition)
        return;
    const int rank = hero()->reinforcementRank;
    ui::setText(sheet, {9000}, ui::words("ui.Characterinfo.characterDes"));
    ui::setText(sheet, {9001}, ui::localized(definition->cstrEngScriptName));
    ui::setText(sheet, {9002}, ui::words("ui.Characterinfo.characterStat"));
    ui::setText(
        sheet, {9004}, text::format("%s : %d", ui::words("ui.forge.weapon.level"), int{hero()->weaponLevel}));
    ui::setRichText(sheet, {9003},
        {{ui::words("ui.CharacterInfo.UpgradeRank") + " : ", kLabel}, {ui::gradeName(rank), ui::gradeColor(rank)}},
        kSize);

    // Rows beyond the twentieth are left out, both here and where the column is laid.
    constexpr int places = 20;
    const std::vector<StatRow> rows = statRows(heroId_);
    // 120 is the sum of the gaps below: 20 + 20 + 40 + 20 + 0 for the texts, and 10 each before
    // rows 0 and 3. Whoever changes a gap must change this too.
    float height = 120;
    for (const int tag : {9000, 9001, 9002, 9003, 9004})
        height += heightOf(ui::find(sheet, {tag}));
    // Lines without a row get empty parts, which clears what an earlier fill left there.
    for (int row = 0; row < places; ++row) {
        std::vector<ui::ColoredText> parts;
        if (row < static_cast<int>(rows.size()))
            parts = {{rows[row].name, rows[row].isGrowth ? kGrowthName : kName}, {rows[row].value, kValue},
                {rows[row].bonus, kBonus}};
        ui::setRichText(sheet, {10000, 9000 + row}, parts, kSize);
        if (auto* line = ui::find<engine::RichText>(sheet, {10000, 9000 + row}); line && !parts.empty()) {
            // The height is right only after the text has been laid out.
            line->layout();
            height += line->height();
        }
    }

    // At least as high as the window: the column is laid from the top, so a short sheet would
    // otherwise not begin at the window's upper edge.
    height = std::max(height, window->viewSize().height);
    sheet->setContentSize({kWidth, height});
    window->setScrollSize({kWidth, height});
    Column column(sheet, height);
    // The order of the calls is the order on the sheet, since the column only goes down; 9004
    // stands above 9003.
    column.decorate(column.put({9000}, 20), 8000, 8001);
    column.put({9001}, 20);
    column.decorate(column.put({9002}, 40), 8002, 8003);
    column.put({9004}, 20);
    column.put({9003}, 0);
    // The gap of 10 before row 3 sets the first three rows apart from the rest.
    for (int row = 0; row < std::min<int>(places, static_cast<int>(rows.size())); ++row)
        column.put({10000, 9000 + row}, row == 0 || row == 3 ? 10 : 0);
}
