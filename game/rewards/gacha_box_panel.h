#pragma once

#include "engine/animation/model_animator.h"
#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/ui/game_popup.h"

using ItemRecord = struct Data3;

/// A box to open, and what the server has put into it.
struct GachaBoxEntry {
    bool hideRemainingCount = false;  // of the first one counts for all
    Shared<ItemRecord> boxItem;
    std::vector<Shared<ItemRecord>> itemDatas;
};

struct GachaBoxPanelData {
    std::vector<GachaBoxEntry> entries;  // in the order in which they are opened
};

/// Opens boxes one after the other. What each one holds is shown by ReceiveGiftPanel.
class GachaBoxPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;

    void Click_TapToOpen();
    void Click_SKip();

    // The clips of the boxes call these.
    void StartOpenGachaBox();
    void IdleOpenGachaBox();
    void OpenGachaBoxDone();

private:
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override;

    Task<> PresentCurrentBox();
    void ShowStage(const ItemRecord& box);
    void ShowModel(const std::vector<Ref<Object>>& models, const std::vector<Ref<ModelAnimator>>& animators,
                   std::ptrdiff_t index);
    Routine RevealOnceOnTop();
    void RevealCurrentBox(const std::vector<Shared<ItemRecord>>& items, bool showSummaryOnly);
    void OnRevealClosed() { PresentCurrentBox(); }

    Ref<Object> environments;       // the stage
    std::vector<Ref<Object>> boxs;  // from grade 2
    std::vector<Ref<Object>> boxsTet;
    std::vector<Ref<Object>> boxsMoneti;
    std::vector<Ref<ModelAnimator>> boxAnimator;
    std::vector<Ref<ModelAnimator>> boxTetAnimator;
    std::vector<Ref<ModelAnimator>> boxMonetiAnimator;
    std::vector<int> idsBoxTet;     // boxes of festivals, with a stage of their own
    std::vector<int> idsBoxMoneti;  // boxes of offers
    Ref<Object> openingLight;       // bursts out of a box while it opens

    Ref<Object> tapToOpen;
    Ref<Object> skip;
    Ref<Text> textBoxName;
    Ref<Text> textNumberBoxRemain;
    Ref<Image> imageBoxRemain;

    Ref<SpriteRenderer> spriteRendererBg;
    std::vector<Shared<Texture>> imagesBg;  // from grade 2
    Ref<Object> TetBg;
    Ref<Object> directionalLightCommom;
    Ref<Object> directionalLightTet;
    Ref<Object> globalVolume;
    Ref<Camera> previewCamera;
    float festivalBlur = 8;
    Vec3 localPositionCameraBoxComom{0.05f, 2.05f, -1.44f};
    Vec3 localPositionCameraBoxSpecial{0.05f, 1.9f, -1.6f};

    Shared<GachaBoxPanelData> panelData;
    int nextIndex = 0;
    int currentIndex = 0;
    int remainingBoxes = 0;  // with the one on show
    bool isOpening = false;
    bool isTetBox = false;
    Ref<ModelAnimator> shownBox;
};
