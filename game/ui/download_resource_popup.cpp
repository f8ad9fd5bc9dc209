#include "game/ui/download_resource_popup.h"

COMPONENT(DownloadResourcePopup)

void DownloadResourcePopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, data, onClosed, dim);
    DownloadSceneContent();
}

// All maps come with the program, so the answer is there with the next frame.
Routine DownloadResourcePopup::DownloadSceneContent() {
    co_await NextFrame();
    onClosed(nullptr);
}
