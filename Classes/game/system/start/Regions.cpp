/*
 * Reads the offered regions from the build's data, shows them as popup rows and stores the chosen
 * one for settings, context and edition.
 */
#include "game/system/start/Regions.h"

#include "GameContext.h"
#include "GameUserData.h"
#include "engine/storage/Settings.h"
#include "lib/Edition.h"
#include "ui/NodeTools.h"

namespace regions {

std::vector<std::string> offered()
{
    return GameUserData().list("REGIONE_ARRAY");
}

void fillRows(engine::Node* list, const std::string& marked)
{
    const GameUserData build;
    int rowTag = 0;
    for (const std::string& region : build.list("REGIONE_ARRAY")) {
        // Rows have the tags 10000, 20000 and so on. A nameless region uses up its tag too, so row
        // numbers match offered().
        engine::Node* row = ui::find(list, {rowTag += 10000});
        if (!row)
            return;
        const std::string name = build.regionName(region);
        row->setVisible(!name.empty());
        ui::setText(row, {ui::kText}, name);
        ui::show(row, {8000}, region == marked && !name.empty());
    }
}

void choose(const std::string& region)
{
    engine::settings().setText("Region", region);
    GameContext::getCtx()->setRegionString(region);
    setEdition(region);
}

}
