#pragma once

#include <set>

#include "engine/data/math.h"
#include "engine/object/object.h"

/// Keyboard and mouse in place of thumbs, for those who play on a computer. They press what the HUD shows.
/// While the match is played the mouse is captured; Escape lets it go, and catches it again.
class DesktopControls : public Component {
public:
    static inline bool isLooking = false;  // the mouse turns the view

private:
    void Update() override;
    void OnFocusChanged(bool hasFocus) override { isFreed |= !hasFocus; }
    void OnDisabled() override {
        heldKeys.clear();
        Capture(false);
        isLooking = false;
    }

    void Capture(bool on);
    void LetGo();
    void HoldDirection(int key, bool isDown);
    void Press(int key, bool isDown);
    void Walk(bool canWalk);
    void Look(Vec2 movement);

    std::vector<Ref<Object>> keyLabels;  // on what the HUD shows
    bool isCaptured = false;
    bool isFreed = false;  // by the player
    std::set<int> heldKeys;
    bool up = false, down = false, left = false, right = false;
    Vec2 walking;
};
