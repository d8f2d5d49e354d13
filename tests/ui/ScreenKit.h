// Opens screens headlessly and uses them as a player does:
//
//     TEST_F(ScreenKit, LeavesTheGuild)
//     {
//         open<GuildMainLayer, SCENE_GUILD_MAIN>();
//         press(2007004);
//         press(22007002);
//         EXPECT_EQ(sentIds(), "234 ");
//         tell(235, PacketWriter().i32(1));
//         EXPECT_EQ(textAt({10000, 9000}), "Farewell");
//     }
//
// The sample's pictures and texts are there; `enterWorld()` adds its tables and a player. Layouts of a test's own come
// with `layout(name, elements)`. Requests reach a server of the test's own after `connectToGame()`, see HubFixture.h.
#pragma once

#include "AbsScene.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/widget/Menu.h"
#include "engine/widget/ScrollView.h"
#include "engine/widget/Widgets.h"
#include "manager/FxWordFilter.h"
#include "manager/LayoutManager.h"
#include "manager/TutorialAndChat.h"
#include "net/ScreenServices.h"
#include "ui/CustomActionButton.h"
#include "ui/NodeTools.h"

#include "net/HubFixture.h"

class ScreenKit : public HubTest {
protected:
    using Node = engine::Node;

    ScreenKit()
    {
        engine::files().setPackageRoot(sampleFolder());
        engine::files().setSearchPaths({folder / "writable", sampleFolder() + "/res"});
        hub->setLocaleString("en");
        StringManager::getStringManager()->loadLocale();
        LayoutManager::removeLayoutManager();
        layouts(); // takes the place of the recording screens
        layouts().initEffects("Kelda/image/effect/", "Kelda/en/image/effect/", "s/");
        above_->entered();
        engine::director().setNotificationNode(above_);
    }
    ~ScreenKit() override
    {
        engine::director().shutDown();
        engine::Object::destroyDropped();
        LayoutManager::removeLayoutManager();
        screenServices() = {};
        CFxWordFilter::instanceBadWordChat().initialize();
        CFxWordFilter::instanceBadWordNickName().initialize();
    }

    static LayoutManager& layouts() { return *LayoutManager::getLayoutManager(); }

    void layout(const std::string& name, const std::string& elements)
    {
        folder.write("writable/" + name, "<ROOT>" + elements + "</ROOT>");
        engine::files().purgeLookup();
    }

    // --- Opening

    template <class LayerType, int Tag>
    LayerType& open(const char* param = nullptr, bool showLoading = false)
    {
        registerScenes({{Tag, ScreenScene<LayerType, Tag>::create}});
        layouts().openScene(Tag, showLoading, false, param);
        settle();
        return layer<LayerType>();
    }
    template <class LayerType = AbsLayer>
    LayerType& layer() // the one on top
    {
        AbsScene* scene = layouts().getScene();
        auto* shown = scene ? dynamic_cast<LayerType*>(scene->getAbsLayer()) : nullptr;
        if (!shown)
            throw std::runtime_error("another screen is on top");
        return *shown;
    }

    void step(double seconds)
    {
        constexpr double frameTime = 1.0 / LayoutManager::UI_FPS;
        for (double passed = 0; passed < seconds - frameTime / 2; passed += frameTime)
            app->frame(frameTime);
    }
    // Until pictures have come and fades are over: then the screen takes touches.
    void settle()
    {
        eventually([this] {
            app->frame(0.1);
            return !layouts().getIsAsyncLoad() && !engine::director().isFading();
        });
    }

    // --- Doing

    // Touches the middle of the button with this tag, the topmost one where there are several.
    void press(int tag)
    {
        beforeTouch();
        Node* button = findButton(layouts().getScene(), tag);
        if (!button)
            button = findButton(above_, tag);
        ASSERT_TRUE(button) << "no button " << tag << " to be seen";
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    // The same in one row of a table, which is below the root of the top popup, or in the view where none is open.
    void pressInRow(ui::Path table, int row, int tag)
    {
        auto* list = dynamic_cast<engine::TableView*>(at(table));
        ASSERT_TRUE(list && list->cell(row)) << "no row " << row;
        Node* button = findButton(list->cell(row), tag);
        ASSERT_TRUE(button) << "no button " << tag << " in row " << row;
        touch(button->toWorld({button->width() / 2, button->height() / 2}));
    }
    void touch(engine::Point place)
    {
        beforeTouch();
        engine::dispatcher().touchBegan(1, place);
        app->frame(0);
        engine::dispatcher().touchEnded(1, place);
        app->frame(0);
    }
    virtual void beforeTouch() { } // whatever a player would wait for
    void pressBack()
    {
        engine::dispatcher().keyReleased(engine::KeyBack);
        app->frame(0);
    }
    // A reply as the screens get it, after the dispatcher has changed the player's state.
    void tell(std::uint16_t id, const PacketWriter& payload = {})
    {
        if (hub->getNetDelayedCmd() == id)
            hub->on_received_wait_packet();
        layouts().updataData(LQuindle::ST_Packet(id, payload));
        app->frame(0);
    }

    // --- Looking: below the root of the top popup, or the view where none is open

    Node* at(ui::Path path)
    {
        Node* popup = layer().popupRoot();
        return ui::find(popup ? popup : layer().getView(), path);
    }
    std::string textAt(ui::Path path) { return ui::textAt(at(path), {}); }
    bool isShown(ui::Path path)
    {
        const Node* node = at(path);
        return node && node->visibleInTree();
    }
    std::string popupName() { return layer().getPopup() ? layer().getPopup()->name() : ""; }

    // Keeps a picture where somebody wants to see them: PICTURES names the folder.
    void look(const std::string& name)
    {
        const char* album = std::getenv("PICTURES");
        if (!album)
            return;
        step(0.8); // fades are over
        savePicture(std::string(album) + "/" + name + ".png");
    }
    // Opens a window that nobody sees; before that nothing is drawn.
    void savePicture(const std::string& path)
    {
        if (!app->hasView())
            app->createView("test", {1280, 720}, false);
        app->frame(0);
        if (const auto picture = engine::renderer().readFrame())
            picture->savePng(path);
    }

    static Node* findButton(Node* root, int tag)
    {
        if (!root || !root->visible())
            return nullptr;
        const auto children = root->children();
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            if (Node* found = findButton(*child, tag))
                return found;
        const bool isButton = dynamic_cast<engine::MenuItem*>(root) || dynamic_cast<CustomActionButton*>(root)
            || dynamic_cast<engine::Button*>(root);
        return root->tag() == tag && isButton ? root : nullptr;
    }

private:
    engine::RefPtr<Node> above_ = Node::create();
};
