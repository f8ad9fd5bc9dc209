#pragma once

#include "engine/time/task.h"
#include "game/ui/game_popup.h"

/// Makes sure that the maps are on this device, then calls its close callback, also after a failure. It stays
/// open.
class DownloadResourcePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

private:
    Task<> DownloadSceneContent();
};
