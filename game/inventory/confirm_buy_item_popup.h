#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/inventory/box_preview.h"
#include "game/ui/game_popup.h"
#include "game/ui/grade_look.h"

using ItemRecord = struct Data3;
using OfferRecord = struct Data7;

/// An offer of the shop before it is bought for gold or gems: what it is, or what its box holds. Free ones
/// are taken at once, without a question.
///     UiManager::Instance->ShowPopup<ConfirmBuyItemPopup>({.data = offer, .closeCallback = ...});
class ConfirmBuyItemPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override;
    void Click_BuyItem();
    void Click_ClosePopup();

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnReconnected();
    void ShowOffer();
    void ShowBody();

    void ShowDescription();
    std::string GetDescription() const;
    static std::string GetBonusText(const ItemRecord& item);

    void BuyItem();
    void OnBuyItemReply(int key, int result);
    void OnRewardsClosed();

    Ref<Object> content;
    Ref<GradeLook> ground;
    Ref<Text> titleText;
    Ref<Text> amountText;
    Ref<Image> itemIcon;
    std::vector<Shared<Texture>> goldIconSprites;  // by the size of the pack
    std::vector<Shared<Texture>> gemIconSprites;
    Ref<Object> buyButton;
    Ref<Text> priceText;
    Ref<Object> itemInformation;
    Ref<Text> descriptionText;
    std::string defaultDescriptionFormat = "{0}";
    std::string ringGemDescriptionFormat = "{0}\n{1}\n{2}";
    std::string wingDescriptionFormat = "{0}\n{1}\n{2}";
    std::string itemDescriptionFormat = "{0}\n{1}\n{2}";

    Ref<BoxPreview> boxPreview;

    Shared<OfferRecord> shopItemData;
    bool isAsked = false;  // the server, and it has not answered yet
};
