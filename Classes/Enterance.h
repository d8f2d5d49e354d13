// The first scene: the logos of the game and its publisher, while the device answers what start-up asks it.
#pragma once

#include "engine/scene/Layer.h"

class Enterance : public engine::Layer {
public:
    static engine::RefPtr<engine::Scene> createScene();
    bool init() override;

protected:
    ~Enterance() override;

private:
    void schedule_checkPermissions();
    void Start_UI();
    void cb_goPublisherLogo();
    void CB_playLogoEffSound();
    void schedule_delayRunScene();

    engine::Node* screen() const { return childNamed("viewScreen"); }
    float showFigure(
        const std::string& file, const std::string& figure, const std::string& motion, int z, const std::string& name);
    void addRatingMark(const char* picture, engine::Point position, float delay);
};
