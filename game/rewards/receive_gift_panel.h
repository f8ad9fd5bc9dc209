#pragma once

#include "engine/canvas/grid_layout.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/time/routine.h"
#include "game/player/player_avatar_controller.h"
#include "game/rewards/receive_gift_item.h"
#include "game/ui/game_popup.h"

class ItemIconData;

/// What a player has received, for ReceiveGiftPanel.
struct ReceiveGiftData {
    std::vector<Shared<ItemRecord>> itemDatas;  // at least one, in the order in which they are revealed
    bool showSummaryOnly = false;
    int summaryGrade = 0;    // whose ground the summary shows; 0: that of the best thing revealed
    std::string sourceName;  // who opens the panel, for reports
    bool isTet = false;      // for a festival
};

/// Every reward ends here: each thing is revealed alone on a stage, then all of them are shown together.
///     UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
///         {.data = ReceiveGiftData{.itemDatas = reply.I, .sourceName = "ConfirmBuyItemPopup"}});
class ReceiveGiftPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override;
    void Click_Skip();

private:
    void OnStarted() override;
    void OnEnabled() override { SwitchMusic(false); }
    void OnDisabled() override { SwitchMusic(true); }
    static void SwitchMusic(bool on);

    bool HasItems() const;
    const std::vector<Shared<ItemRecord>>& Items() const { return receiveGiftData->itemDatas; }
    bool IsOnStage(const Shared<ItemRecord>& item) const;

    void ResetStage();
    void ClearPreview();
    void ShowGround(const Shared<Texture>& ground, const Color& tint, bool isBest);
    void ShowItem(const Shared<ItemRecord>& item);
    void ShowCurrency(const ItemRecord& item);
    void ShowSkin(const Shared<ItemRecord>& item);
    void ShowOther(const Shared<ItemRecord>& item);
    void ShowPips(int count);
    void ShowIcon(const Shared<Texture>& icon, const std::string& amount);

    void OnPreviewLoaded(const Shared<ItemIconData>& entry, const Shared<ItemRecord>& item);
    void OnPreviewProgress(const std::string& text) { loadPreviewProgressText->text = text; }
    void ShowSkinPreview(const std::string& skin, const Shared<ItemRecord>& item);
    bool BeginPreview(const ItemRecord& item);
    Routine SpawnItemPreview(Shared<ItemIconData> entry, Shared<ItemRecord> item);
    Routine SpawnSkinPreview(Shared<Material> material, Shared<ItemRecord> item);
    void PlaceOnStage(const Ref<Object>& original, int grade);
    Task<> ShowAvatar(Shared<ItemRecord> item);
    bool IsAvatarVisible() const { return playerAvatar->IsActive(); }

    void PlayRevealSound();
    void RevealPreviewName();
    void ShowTapToContinue();

    void ShowSummary(float delay);
    void ArrangeTiles();
    void ShowSummaryTapToContinue();

    // The stage. What is listed, is listed by grade.
    Ref<Object> previewCamera;  // with all that it looks at
    std::vector<Ref<Object>> item3DInstantiate;
    Vec2 itemPreviewSizeMax{1, 1};
    Ref<SpriteRenderer> background;
    std::vector<Shared<Texture>> backgroundSprites;
    Shared<Texture> backgroundTet;
    std::vector<Color> colors;  // tints of the ground: for grade 1, for all others
    std::vector<Ref<Object>> itemLight;
    std::vector<Ref<Object>> itemSpawnPreview;
    Ref<PlayerAvatarController> playerAvatar;
    Vec3 playerAvatarLocalPosition;
    Vec3 playerAvatarLocalScale{1, 1, 1};
    std::vector<Shared<Material>> sprayMaterials;
    Ref<Object> sprayObject;

    Ref<Object> itemDetail;
    Ref<Text> itemNameText;
    Ref<Image> itemIcon;
    Ref<Text> amountText;
    std::vector<Shared<Texture>> goldSprites;  // heaps, by the packs of the shop
    std::vector<Shared<Texture>> gemSprites;
    Ref<Object> loadPreview;
    Ref<Text> loadPreviewProgressText;
    Ref<Object> pips;      // below the name: as many as the grade
    Ref<Object> confetti;  // for things of the best grade

    Ref<Object> summary;
    Ref<GridLayout> totalItemOpened;
    Ref<ReceiveGiftItem> receiveGiftItem;  // copied for each thing
    Ref<Object> tapToContinue;
    int tapToContinueShowDelay = 1;
    Ref<Object> skip;

    Shared<ReceiveGiftData> receiveGiftData;
    std::size_t currentIndex = 0;
    bool canContinue = false;
    bool isSummaryShown = false;
    Ref<Object> currentPreview;
    int highestGrade = 1;
    std::vector<Ref<ReceiveGiftItem>> summaryItems;
};
