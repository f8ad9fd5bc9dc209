/*
 * Drives a group of three tabs through code calls and taps, and compares a compact text after each
 * step. The fixture opens a scene whose third tab starts inactive, then hooks two listeners into
 * the group: one may veto a change, the other hears of it. Both append to the same log, so its
 * text also shows that the veto is asked before the news is told. State() empties that log, so
 * each expectation covers what happened since the one before.
 */
#include "game/ui/tab_group.h"

#include "engine/log/log.h"
#include "tests/engine/canvas/canvas_test.h"
#include "tests/player.h"

class TabGroupTest : public CanvasTest {
protected:
    TabGroupTest() {
        Open(R"(
Interface:
    Canvas
    Tabs:
        RectTransform
        TabGroup
        First:
            RectTransform  anchoredPosition = -200 0
            Image
            TabElement
            Normal:
            Selected:
        Second:
            RectTransform
            Image
            TabElement
            Normal:
            Selected:
        Third:
            active = false
            RectTransform  anchoredPosition = 200 0
            Image
            TabElement
            Normal:
            Selected:
)");
        group = Find<TabGroup>("Interface/Tabs");
        group->SetListeners({group, [this](int index) { told += "tab " + std::to_string(index) + " "; }},
                            [this](int index) {
                                told += "may " + std::to_string(index) + " ";
                                return !isVetoed;
                            });
    }

    // What was told, then the tabs that are there: a capital for one that looks selected.
    std::string State() {
        std::string state = std::exchange(told, {}) + "|";
        group->object->ForEachChild([&](const Object& tab) {
            if (tab.IsActive())
                state += tab.Find("Selected")->IsActive() ? tab.name[0] : char(tab.name[0] + 32);
        });
        return state + std::to_string(group->CurrentIndex());
    }

    Player player;
    Ref<TabGroup> group;
    std::string told;
    bool isVetoed = false;
};

TEST_F(TabGroupTest, SelectsOneTabAndTellsOfIt) {
    EXPECT_EQ(State(), "|fs0");
    group->SelectTab(0, false);
    EXPECT_EQ(State(), "may 0 |fs0") << "it counts as selected, but does not look so";
    group->SelectDefaultTab();
    EXPECT_EQ(State(), "may 0 tab 0 |Fs0");
    player.Tap("Second");
    EXPECT_EQ(State(), "may 1 tab 1 |fS1");
    player.Tap("Second");
    EXPECT_EQ(State(), "may 1 |fS1");
    isVetoed = true;
    group->SelectTab(0, true);
    EXPECT_EQ(State(), "may 0 |fS1");
    group->SetCurrentTab(0, false);
    EXPECT_EQ(State(), "|Fs0");
    isVetoed = false;
    // Index -1 selects no tab, yet it passes through both listeners like a real one.
    group->SelectTab(-1, true);
    EXPECT_EQ(State(), "may -1 tab -1 |fs-1");
    // An index past the last tab reaches neither listener and leaves the selection at -1.
    group->SelectTab(3, true);
    EXPECT_EQ(State(), "|fs-1");
    EXPECT_EQ(TakeLoggedErrors(), "there is no tab 3 in Interface/Tabs\n");
}

TEST_F(TabGroupTest, ShowsSomeOfItsTabs) {
    // Showing tabs 1 and 2 hides the current tab 0, so the index moves to the first one shown
    // without telling anybody.
    group->ShowTabs({1, 2});
    EXPECT_EQ(State(), "|st1");
    group->SelectDefaultTab();
    EXPECT_EQ(State(), "may 1 tab 1 |St1");
    // With no tab left to show, the index stays at 1.
    group->ShowTabs({});
    EXPECT_EQ(State(), "|1");
}

TEST_F(TabGroupTest, FindsNoDefaultTabWhileItIsHidden) {
    const auto copy = Clone(group->object);
    copy->SetActive(false);
    const auto hidden = Object::Create("hidden");
    hidden->SetActive(false);
    const auto late = Clone(group, hidden);
    late->SelectDefaultTab();
    EXPECT_EQ(late->CurrentIndex(), -1);
}
