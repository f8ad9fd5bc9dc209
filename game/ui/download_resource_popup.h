#pragma once

#include "engine/time/routine.h"
#include "game/ui/game_popup.h"

/// Makes sure that the map of the coming match is on this device, then calls its close callback. It stays
/// open.
class DownloadResourcePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

private:
    Routine DownloadSceneContent();
};
