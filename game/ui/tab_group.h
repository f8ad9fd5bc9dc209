#pragma once

#include <functional>

#include "game/ui/tab_element.h"

/// A row of tabs of which at most one is selected: the pages of a screen, or a choice whose value is
/// CurrentIndex(). No tab looks selected until one has been selected with force.
class TabGroup : public Component {
public:
    /// Whether this tab may be selected. Asked at every try, also for the tab that is selected already.
    using CanSelectTab = std::function<bool(int index)>;

    void SetListeners(Callback<int> onTabChanged, CanSelectTab canSelectTab = {});

    // Index -1 is no tab. With force the selected tab can be selected again.
    void SelectTab(int index, bool force);
    /// The first tab that is there, from the one on with which the group opens.
    void SelectDefaultTab();
    /// Without asking or telling anybody.
    void SetCurrentTab(int index, bool force);
    /// Hides the others. No tab looks selected then.
    void ShowTabs(const std::vector<int>& visibleIndices);

    int CurrentIndex() const { return currentIndex; }

private:
    void OnCreated() override { Initialize(); }
    void Initialize();
    bool IsTab(int index) const;
    void MoveSelection(int index);

    std::vector<Ref<TabElement>> tabElements;  // when not set, all tabs below
    int opensWith = 0;                         // the first tab to be the default one
    int currentIndex = -1;
    int defaultIndex = -1;
    int tabCount = 0;
    bool isInitialized = false;
    Callback<int> onTabChanged;
    CanSelectTab canSelectTab;
};
