// The popup that turns universal soul stones into those of one hero. Each press moves some; they are sent together when
// the popup closes. Keep one for each screen, and hand it the replies.
#pragma once

#include "AbsLayer.h"

#include <functional>

struct EvolutionParam;

class SoulStoneChange {
public:
    static constexpr const char* kPopup = "ChangeSoulStonePopup.xml";

    // What the screen behind the popup may show after each press: the hero's stones with those added, what they are
    // enough for, and the universal ones that are left.
    using Preview = std::function<void(int stones, const EvolutionParam& next, int left)>;

    explicit SoulStoneChange(AbsLayer& screen, Preview preview = {});
    void open(int heroId);
    bool close(); // false: it isn't on top
    int added() const { return added_; } // not sent yet
    bool hear(const AbsLayer::Packet& reply); // true: the hero has more stones now

private:
    void add(int count);
    void showHero(bool withEffect);
    void showLeft();
    engine::Node* panel() const;
    int left() const;

    AbsLayer& screen_;
    Preview preview_;
    int heroId_ = 0;
    int soulStone_ = 0;
    int added_ = 0;
    ST_Item sent_;
};
