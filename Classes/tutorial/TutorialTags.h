// The nodes of "TutorialUI.xml", below its root.
#pragma once

namespace tag {

enum : int {
    Overlay = 10000, // the root itself
    MessageBox = 8000,
    NamePlate = 8001,
    LeftPerson = 8002,
    Finger = 8003,
    SecondFinger = 8004,
    Ring = 8005, // around the button to press
    Alen = 8006,
    RightPerson = 8007,
    Stage = 8008, // of the prologue's animations
    SkipHint = 8010,
    NicknameHint = 8012,
    Cover = 8013,
    NameText = 9000,
    MessageText = 9001,
    Loading = 9009,
    PrologueSkip = 21007019,
    PrologueSkipConfirm = 21007020,
    Next = 21007021,

    // In each speech bubble
    BubbleBox = 8000,
    BubbleText = 9000,
    SkipAnimation = 8014,
    SkipGroup = 21007015,
};
constexpr int Bubbles[] = {10000, 20000, 30000, 40000}; // upper left, upper right, lower left, lower right
constexpr int BubbleNext[] = {21007011, 21007012, 21007013, 21007014};

}
