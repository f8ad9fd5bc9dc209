/*
 * Picks an address or a label by its index, reduces it to a folder and has ContentDownload measure
 * that; an index outside the list throws.
 */
#include "game/devtools/test_addressable.h"

#include "game/startup/content_download.h"

COMPONENT(TestAddressable, assets, assetLabels, CheckAssetAt, CheckLabelAt)

// The host tells of whole folders only.
void TestAddressable::CheckAssetAt(int index) {
    const auto& address = assets.at(index);
    // "maps/a.mesh" gives "maps"; an address without a slash is passed on whole.
    CheckDownloadSize(address.substr(0, address.find('/')));
}

void TestAddressable::CheckLabelAt(int index) { CheckDownloadSize(assetLabels.at(index)); }

Routine TestAddressable::CheckDownloadSize(std::string label) {
    const auto measuring = ContentDownload::Measure(*this, {std::move(label)});
    co_await measuring;
}
