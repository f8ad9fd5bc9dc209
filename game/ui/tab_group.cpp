/*
 * Keeps currentIndex and the looks of the tabs in step. SelectTab, which taps reach too, checks
 * the index, asks canSelectTab, then moves the selection and tells the listener; SetCurrentTab
 * only checks and moves. The methods that change the selection call Initialize first, which
 * numbers the tabs once.
 */
#include "game/ui/tab_group.h"

#include "engine/log/log.h"

COMPONENT(TabGroup, tabElements, opensWith)

// Screens may use the group before it is created.
void TabGroup::Initialize() {
    if (std::exchange(isInitialized, true)) return;
    if (tabElements.empty()) tabElements = object->GetAllBelow<TabElement>();
    for (const auto& tab : tabElements) {
        tab->Setup(tabCount, {this, &TabGroup::SelectTab});
        // With opensWith 1 and tab 1 switched off, tab 2 becomes the default. Its look stays
        // unselected.
        if (currentIndex == -1 && tabCount >= opensWith && tab->object->IsActive())
            defaultIndex = currentIndex = tabCount;
        ++tabCount;
    }
}

void TabGroup::SetListeners(Callback<int> onTabChanged, CanSelectTab canSelectTab) {
    this->onTabChanged = std::move(onTabChanged);
    this->canSelectTab = std::move(canSelectTab);
}

void TabGroup::SelectTab(int index, bool force) {
    Initialize();
    if (!IsTab(index)) return;
    if (canSelectTab && !canSelectTab(index)) return;
    if (index == currentIndex && !force) return;
    MoveSelection(index);
    // Comes after the move, so the listener already reads the new CurrentIndex().
    onTabChanged(index);
}

void TabGroup::SelectDefaultTab() {
    Initialize();
    // Needs force: after Initialize the default tab is the current one already, and SelectTab
    // would return early.
    if (defaultIndex != -1) SelectTab(defaultIndex, true);
}

void TabGroup::SetCurrentTab(int index, bool force) {
    Initialize();
    if (IsTab(index) && (index != currentIndex || force)) MoveSelection(index);
}

void TabGroup::ShowTabs(const std::vector<int>& visibleIndices) {
    Initialize();
    const auto isVisible = [&](int index) { return std::ranges::count(visibleIndices, index) > 0; };
    if (!visibleIndices.empty()) {
        // One wrong index leaves the whole group as it was. IsTab lets -1 pass, hence the test for
        // 0.
        if (!std::ranges::all_of(visibleIndices, [&](int index) { return index >= 0 && IsTab(index); }))
            return;
        defaultIndex = currentIndex = visibleIndices.front();
        for (const auto& tab : tabElements) tab->SetSelected(false);
    }
    for (int i = 0; i < tabCount; ++i) tabElements[i]->object->SetActive(isVisible(i));
}

bool TabGroup::IsTab(int index) const {
    const bool is = index >= -1 && index < tabCount;
    if (!is) LogError("there is no tab " + std::to_string(index) + " in " + object->Path());
    return is;
}

void TabGroup::MoveSelection(int index) {
    // Off before on, so a forced move to the same tab leaves it selected.
    if (currentIndex >= 0) tabElements[currentIndex]->SetSelected(false);
    if (index >= 0) tabElements[index]->SetSelected(true);
    currentIndex = index;
}
