/*
 * Loads pictures in the background and puts them into nodes that show a placeholder until then.
 * waitsForPicture tells whether a file has to be waited for, _pushAsyncLoadFile notes the node
 * under its file and asks for that file once, and CB_asyncImageLoaded serves the noted nodes. Two
 * counters, requested and loaded, decide when the whole load is finished.
 */
#include "engine/widget/Widgets.h"
#include "manager/LayoutAttributes.h"
#include "manager/LayoutManager.h"
#include "manager/StringManager.h"
#include "ui/CustomScale9GridSprit.h"

#include <set>

using namespace layout;

namespace {

// What the screen has put in the placeholder's place meanwhile stays.
void showArrived(const LayoutManager::_ASYN_LOAD::_NODE& entry, const std::string& file, engine::Texture* texture)
{
    const auto width = static_cast<float>(entry.width);
    const auto height = static_cast<float>(entry.height);
    if (auto* view = dynamic_cast<engine::ImageView*>(entry.node.get()); view && view->file().empty()) {
        view->load(file);
        if (entry.pattern == NineSlice) {
            view->setNineSlice(true);
            view->setContentSize({width, height});
        }
    }
    auto* sprite = dynamic_cast<engine::Sprite*>(entry.node.get());
    if (!sprite || sprite->texture() != entry.placeholder.get())
        return;
    // The helper gets the size and corner of the element, so the whole-picture rectangle below
    // must not be set as well.
    if (entry.pattern == NineSlice)
        return CustomScale9GridSprit::setTexture(sprite, texture, width, height, static_cast<float>(entry.corner));
    sprite->setTexture(texture);
    if (entry.pattern == Tiled)
        texture->setRepeat(true);
    // A tiled rectangle is that of the element and may exceed the picture: 200 by 100 over a 64 by
    // 64 texture repeats it about three times across.
    sprite->setRect(entry.pattern == Tiled ? engine::Rect{0, 0, width, height}
                                           : engine::Rect{0, 0, texture->size().width, texture->size().height});
}

}

std::vector<std::string> LayoutManager::picturesOf(const std::string& file)
{
    struct Collector : pugi::xml_tree_walker {
        // A set, because a layout often names the same picture more than once; the result comes
        // out sorted and without duplicates.
        std::set<std::string> files;
        bool for_each(pugi::xml_node& element) override
        {
            for (const auto& attribute : element.attributes())
                if (const std::string value = attribute.value(); value.ends_with(".png") || value.ends_with(".jpg"))
                    files.insert(StringManager::getStringManager()->convertLocaleFilePath(value));
            return true;
        }
    } collector;
    preload_UIXml(file)->traverse(collector);
    return {collector.files.begin(), collector.files.end()};
}

bool LayoutManager::waitsForPicture(const std::string& file) const
{
    return isAsyncLoad_ && !file.empty() && !engine::textures().find(file);
}

void LayoutManager::_pushAsyncLoadFile(const std::string& file, _ASYN_LOAD::_NODE entry)
{
    // Asked before the next line, whose operator[] creates the entry. Three nodes with the same
    // file thus cause one request and count as one.
    const bool isNew = !asyncFiles_.contains(file);
    asyncFiles_[file].nodes.push_back(std::move(entry));
    if (!isNew)
        return;
    ++requestedPictures_;
    engine::textures().loadAsync(
        file, [this](const std::string& name, engine::Texture* texture) { CB_asyncImageLoaded(name, texture); }, this);
}

// A picture that can't be loaded leaves its placeholders and counts as well: the scene must not wait for ever.
void LayoutManager::CB_asyncImageLoaded(const std::string& file, engine::Texture* texture)
{
    ++loadedPictures_;
    // extract takes the record out of the map, so a later request for the same file starts a new
    // load.
    if (auto record = asyncFiles_.extract(file); record && texture)
        for (const auto& entry : record.mapped().nodes)
            showArrived(entry, file, texture);
    // While the layout is still being built more requests may follow, so two loaded of two
    // requested doesn't yet mean the end.
    if (isLayoutBuilt_ && loadedPictures_ >= requestedPictures_)
        _finalizeAsyncLoad();
}
