/*
 * Starts ContentDownload::Complete for the label "maps" once shown and active, and drops its
 * result. The first argument of Show is ignored: the base gets false.
 */
#include "game/startup/download_resource_popup.h"

#include "game/startup/content_download.h"

COMPONENT(DownloadResourcePopup)

void DownloadResourcePopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, data, onClosed, dim);
    if (object->IsActive()) DownloadSceneContent();  // not while the connection is lost
}

Task<> DownloadResourcePopup::DownloadSceneContent() {
    const auto fetching = ContentDownload::Complete(*this, {"maps"});
    co_await fetching;
    onClosed(nullptr);
}
