#include "AbsScene.h"
#include "GameContext.h"
#include "data/CharacterStat.h"
#include "data/ItemInfoMgr.h"
#include "engine/app/Application.h"
#include "engine/scene/Director.h"
#include "engine/storage/Files.h"
#include "game/system/heroes/CharacterListLayer.h"
#include "game/system/items/EquipmentLayer.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "platform/WriteableFileSystem.h"
#include "player/Player.h"
#include "ui/NodeTools.h"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <pugixml.hpp>

// A layout is parsed once and built often. Building the largest one, pictures cached, must fit well inside a frame of
// 33 ms, and a table of 500 rows must never hold more cells than fit. The hero list and the bag build only the rows in
// sight, however much there is.

namespace {

// Screens as large as the sample's largest, without a window.
struct House {
    House()
    {
        engine::files().setPackageRoot(SAMPLE_DIR);
        engine::files().setSearchPaths({SAMPLE_DIR "/res"});
        const auto folder =
            std::filesystem::temp_directory_path() / "screens-bench"; // of its own: files there may change
        std::filesystem::create_directories(folder);
        engine::files().setWritableFolder(folder.string() + "/");
        GameContext::getCtx()->setLocaleString("en");
        StringManager::getStringManager()->loadLocale();
        for (const auto& file : std::filesystem::directory_iterator(SAMPLE_DIR "/res"))
            if (file.path().extension() == ".xml" && file.file_size() > size && isLayout(file.path())) {
                size = file.file_size();
                layout = file.path().filename();
            }
    }
    static bool isLayout(const std::filesystem::path& path)
    {
        pugi::xml_document document;
        return document.load_file(path.c_str()) && document.child("ROOT");
    }

    engine::Application application;
    std::string layout;
    std::uintmax_t size = 0;
};

House& house()
{
    static House it;
    return it;
}

void parseLayoutOnly(benchmark::State& state)
{
    const std::string text = engine::files().readText(house().layout);
    for (auto _ : state) {
        pugi::xml_document document;
        benchmark::DoNotOptimize(document.load_buffer(text.data(), text.size()));
    }
    state.SetLabel(house().layout);
}
BENCHMARK(parseLayoutOnly)->Unit(benchmark::kMicrosecond);

void buildLayout(benchmark::State& state)
{
    for (auto _ : state) {
        const auto root = engine::Node::create();
        layouts().createLayer(root, house().layout);
        engine::Object::destroyDropped();
    }
}
BENCHMARK(buildLayout)->Unit(benchmark::kMicrosecond);

class LargeLayer : public AbsLayer {
public:
    void initMenu(Sprite* view, Sprite*, Sprite*) override { layouts().createLayer(view, house().layout); }
};

// From the press to the first frame on top, and back.
void openAndCloseScreen(benchmark::State& state)
{
    LayoutManager& screens = *LayoutManager::getLayoutManager();
    registerScenes({{SCENE_SYSTEM, ScreenScene<LargeLayer, SCENE_SYSTEM>::create},
        {SCENE_STORE, ScreenScene<LargeLayer, SCENE_STORE>::create}});
    house().application.frame(0);
    screens.openScene(SCENE_SYSTEM, false, false);
    house().application.frame(0);
    for (auto _ : state) {
        screens.openScene(SCENE_STORE, false, false);
        house().application.frame(1);
        screens.CloseScene(false, 1);
        house().application.frame(1);
    }
}
BENCHMARK(openAndCloseScreen)->Unit(benchmark::kMicrosecond);

void scrollLongTable(benchmark::State& state)
{
    pugi::xml_document layout;
    layout.load_string(R"(<TABLEVIEW tag="TAG_TABLEVIEW1" w="600" h="500" layout_direction="vertical">
        <DIALOG tag="TAG_DLG_1" w="600" h="100" filename="Kelda/image/black_edit.png"><LABEL tag="TAG_TEXT_1" fontSize="20"/>
        <SPRITE tag="TAG_SPRITE_1" filename="icon.png"/></DIALOG></TABLEVIEW>)");
    house();
    const auto root = engine::Node::create();
    layouts().addChilden(root, layout.first_child());
    std::size_t built = 0;
    engine::TableView* table = ui::fillTable(root, {500000}, 500, [&](engine::Node& row, int index) {
        ++built;
        ui::setText(&row, {9000}, std::to_string(index));
    });
    float y = table->minOffset().y;
    std::size_t most = 0;
    for (auto _ : state) {
        y = y > -20 ? table->minOffset().y : y + 20;
        table->setOffset({0, y});
        most = std::max(most, table->cells().size());
    }
    state.counters["cells"] = static_cast<double>(most);
    state.counters["rows built a step"] = static_cast<double>(built) / static_cast<double>(state.iterations());
}
BENCHMARK(scrollLongTable)->Unit(benchmark::kMicrosecond);

// From the town; tells how many rows of its list there are.
void openAgainAndAgain(benchmark::State& state, int scene, SceneMaker create)
{
    registerScenes({{SCENE_SYSTEM, ScreenScene<LargeLayer, SCENE_SYSTEM>::create}, {scene, create}});
    layouts().openScene(SCENE_SYSTEM, false, false);
    house().application.frame(1);
    std::size_t rows = 0;
    for (auto _ : state) {
        layouts().openScene(scene, false, false);
        house().application.frame(1);
        const AbsLayer& screen = *layouts().getScene()->getAbsLayer();
        if (const auto* table = ui::find<engine::TableView>(screen.getView(), {10000, 10000, 500000}))
            rows = table->cells().size();
        layouts().CloseScene(false, 1);
        house().application.frame(1);
    }
    state.counters["rows"] = static_cast<double>(rows);
}

void openHeroList(benchmark::State& state)
{
    house();
    GameContext& hub = *GameContext::getCtx();
    WriteableFileSystem::setSearchPath();
    hub.SetDataVersion(1);
    if (!hub.init()) {
        state.SkipWithError("the sample world can't be loaded");
        return;
    }
    CharacterMgr& owned = hub.GetPlayer()->characters();
    owned.init();
    for (int i = 0; i < state.range(0); ++i) { // the sample has fewer, so some come several times
        ST_Character hero;
        CreateNewCharacter(1 + i % 40, hub.GetPlayer()->GetCharacterInfoMgr(), hero);
        owned.addCharacterData(hero);
    }
    openAgainAndAgain(state, SCENE_CHARACTER_LIST, CharacterListScene::create);
}
BENCHMARK(openHeroList)->ArgName("heroes")->Arg(10)->Arg(300)->Unit(benchmark::kMicrosecond);

void openBag(benchmark::State& state)
{
    house();
    GameContext& hub = *GameContext::getCtx();
    WriteableFileSystem::setSearchPath();
    hub.SetDataVersion(1);
    if (!hub.init()) {
        state.SkipWithError("the sample world can't be loaded");
        return;
    }
    const auto& known = hub.GetPlayer()->GetItemInfoMgr()->GetItemInfoList();
    ItemMgr& owned = hub.GetPlayer()->items();
    owned.init();
    for (std::size_t i = 0; i < static_cast<std::size_t>(state.range(0)); ++i) // some come several times
        owned.addItemData({known[i % known.size()].slItemUniqueNumber, 3});
    openAgainAndAgain(state, SCENE_EQUIPMENT, EquipmentScene::create);
}
BENCHMARK(openBag)->ArgName("stacks")->Arg(10)->Arg(2000)->Unit(benchmark::kMicrosecond);

}
