#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/data/shop_records.h"

/// An offer of the shop in the lobby. All icons appear together, once the last picture is there.
class MonetiIconLobby : public Component {
public:
    /// The offer keeps it, so that it is at hand when its turn comes.
    static Task<> FetchPicture(Shared<OfferRecord> offer);

    void UpdateIcon(const Shared<OfferRecord>& offer);
    /// After all of them have got their offers: some pictures may be at hand.
    Task<> Appear();
    /// There is no offer for it.
    void Clear();
    void Click_ShowMonetization();

    Shared<OfferRecord> shopItemData;

private:
    struct Download;
    Task<> DownloadBannerIconData();
    Task<> CountdownToItemExpired(CancelSource& cancel, Shared<OfferRecord> offer);

    static inline int pendingDownloads = 0;  // of all icons

    Ref<Text> timeRemainText;
    Ref<Object> timeExpire;
    Ref<Image> background;
    Ref<Object> content;
    Ref<Text> reductionText;
    CancelSource timeRemainCancel;
};
