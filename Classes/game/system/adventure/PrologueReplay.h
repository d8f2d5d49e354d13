// The story before the first chapter once more, over the screen that starts it: the tutorial's picture book with its
// battle, without what a newcomer learns besides. It removes itself at the end.
#pragma once

#include "engine/armature/Armature.h"
#include "tutorial/TutorialData.h"

class AbsLayer;

class PrologueReplay : public engine::Node {
public:
    static PrologueReplay* start(AbsLayer& screen); // null: there is no story to tell

    void press(int button); // any button of the screen; it has two that skip a page
    void pressBack();
    void battleEnded(); // nothing when none was fought

protected:
    ~PrologueReplay() override;

private:
    using Step = CTutorialStep;

    Node* overlay() const;
    const Step* step() const; // null: the story is over
    void goOn(float seconds); // with the next step
    void play();
    void playPage(const Step& page);
    void fadeIn(int part, const Step& step);
    void fight();
    void offerSkip(); // again, after a first press that no second one has followed
    void skip();
    void close();

    AbsLayer* screen_ = nullptr; // its parent
    const CTutorialGroup* story_ = nullptr;
    int index_ = 0;
    int voice_ = -1;
    bool isFighting_ = false;
    engine::RefPtr<engine::Armature> before_, after_; // the battle
};
