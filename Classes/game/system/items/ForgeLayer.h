// The forge. What is done there stands in a class for each work, see ForgeMode.h.
#pragma once

#include "AbsScene.h"
#include "game/system/items/ForgeMode.h"

#include <array>

class ForgeLayer : public AbsLayer {
public:
    enum Mode { REINFORCEMENT, DIVIDE, WEAPON, MODES };

    ForgeLayer();
    void initMenu(Sprite* view, Sprite* menu, Sprite* extra) override;
    bool menuCallback(Node* sender) override;
    void updateDataOnTop(const Packet* packet) override;
    bool netwait_do_proper_action(std::uint16_t awaitedReply) override;

    // --- For the works

    Node* panelOf(const ForgeMode& mode) const;
    const ST_Character* hero() const; // the chosen one; null: none yet
    int selectedCount() const; // of all materials together
    void restart(); // nothing is selected any more
    void updateUI();
    void showMaterials(bool visible);
    void say(int line);
    void toast(const std::string& text);
    // Plays over everything and keeps all buttons deaf; then `done`, shortly before it ends.
    void playEffect(const std::string& face, const std::string& frame, std::function<void()> done);
    static bool canPay(std::int64_t amount, std::int64_t owned) { return amount <= 0 || owned >= amount; }

    // A gauge that shows each step on the way to its new value, and what has changed as a number that floats away.
    struct Gauge {
        float shown = 0; // as a part of the whole
        int maximum = 0; // 0: nothing shown yet
        int value = 0;
    };
    static void moveGauge(Node* panel, Gauge& gauge, int value, int maximum, int change);

protected:
    ~ForgeLayer() override;

private:
    ForgeMode& mode() const { return *modes_[static_cast<std::size_t>(mode_)]; }
    void chooseMode(Mode mode);
    void refresh();
    void showHeroPicker();
    void fillMaterial(Node& box, int place, std::size_t index);
    void changeMaterial(std::size_t index, int step);

    std::array<std::unique_ptr<ForgeMode>, MODES> modes_;
    Mode mode_ = REINFORCEMENT;
    int heroId_ = 0;
    std::vector<ST_Item> materials_;
};

using ForgeScene = ScreenScene<ForgeLayer, SCENE_FORGE>;
