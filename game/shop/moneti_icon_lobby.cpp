#include "game/shop/moneti_icon_lobby.h"

#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/countdown.h"
#include "game/core/firebase_manager.h"
#include "game/core/picture_cache.h"
#include "game/core/price_text.h"
#include "game/shop/moneti_lobby_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(MonetiIconLobby, timeRemainText, timeExpire, background, content, reductionText,
          Click_ShowMonetization)

/// Counts while it is there, however its download ends.
struct MonetiIconLobby::Download {
    Download() { ++pendingDownloads; }
    ~Download() {
        --pendingDownloads;
        endedIn = Time::Frame();
    }
    /// From the frame after the last one on, so that all who wait see it in the same frame.
    static bool AreAllOver() { return pendingDownloads < 1 && endedIn < Time::Frame(); }

private:
    static inline long endedIn = -1;
};

void MonetiIconLobby::Clear() {
    shopItemData = nullptr;
    object->SetActive(false);
}

void MonetiIconLobby::UpdateIcon(const Shared<OfferRecord>& offer) {
    object->SetActive(false);
    shopItemData = offer;
    DownloadBannerIconData();
    timeRemainCancel.Cancel();
    CountdownToItemExpired(timeRemainCancel, offer);
    reductionText->text = PriceText::Discount(*offer, ShopItemLayout::Column_4);
}

Task<> MonetiIconLobby::Appear() {
    const auto offer = shopItemData;
    co_await Until(&Download::AreAllOver);
    if (offer && offer == shopItemData && offer->iconBackground) object->SetActive(true);
}

Task<> MonetiIconLobby::FetchPicture(Shared<OfferRecord> offer) {
    if (offer->iconBackground) co_return;
    const auto fetching = PictureCache::Get(
        Join(FirebaseManager::Config.ServerAsset, "/Banner/", std::to_string(offer->SID), "/icon.png"));
    offer->iconBackground = co_await fetching;
}

Task<> MonetiIconLobby::DownloadBannerIconData() {
    const auto offer = shopItemData;
    const auto fetching = FetchPicture(offer);
    std::optional<Download> download;
    if (fetching.IsRunning()) {  // else the picture is at hand
        content->SetActive(false);
        download.emplace();
    }
    co_await fetching;
    if (offer != shopItemData || !offer->iconBackground) co_return;
    content->SetActive(true);
    background->sprite = offer->iconBackground;
}

Task<> MonetiIconLobby::CountdownToItemExpired(CancelSource&, Shared<OfferRecord> offer) {
    timeExpire->SetActive(true);
    for (auto countdown = Countdown::ToMidnight(); countdown.Left() > TimeSpan();
         co_await countdown.NextSecond())
        timeRemainText->text = Trim(CommonUtils::FormatTimeLeft(countdown.Left(), false));
    timeExpire->SetActive(false);
    offer->QT = offer->AC;
}

void MonetiIconLobby::Click_ShowMonetization() {
    UiManager::Instance->ShowPopup<MonetiLobbyPopup>({.data = shopItemData});
}
