/*
 * A press takes the number of children in the view as the index of the next picture and adds it
 * centred over the earlier ones, so no separate counter is kept.
 */
#include "game/system/start/TestLayer.h"

#include "GameContext.h"
#include "lib/TextFormat.h"
#include "manager/LayoutManager.h"

namespace {

// The 49 in order and the 5 of later: index 49 gives 51, and index 53, the last, gives 201.
constexpr int kIllustrations = 54;

// 1 to 49 and a few that came later.
int numberOf(int index)
{
    constexpr int inOrder = 49;
    constexpr int later[] = {51, 52, 53, 200, 201};
    return index < inOrder ? index + 1 : later[index - inOrder];
}

}

void TestLayer::initMenu(Sprite* view, Sprite*, Sprite*)
{
    layouts().createLayer(view, "TestUITest.xml");
}

bool TestLayer::menuCallback(Node*)
{
    constexpr int event = 7;
    hub().sendJavaEvent(event, "", 0, 0, "");
    const int next = static_cast<int>(getView()->childCount());
    if (next >= kIllustrations)
        return true;
    const auto picture = Sprite::create(text::format("Kelda/image/character/illust_char%03d.png", numberOf(next)));
    picture->setPosition(getView()->width() / 2, getView()->height() / 2);
    getView()->add(picture);
    return true;
}
