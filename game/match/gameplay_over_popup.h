#pragma once

#include "game/ui/game_popup.h"

/// The banner that ends a match.
class GameplayOverPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

private:
    static void CountMatch();

    Ref<Object> gameOverDraw, gameOverLose, gameOverWin;
};
