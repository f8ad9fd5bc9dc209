#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/draw/camera.h"
#include "game/data/data3.h"
#include "game/data/item_icon_data.h"
#include "game/inventory/item_preview.h"
#include "game/ui/grade_look.h"
#include "game/ui/rotate_ui_component.h"

/// Shows an item's model on a picture of the interface, where the thumb turns it: inventory/ItemStage.
class ItemStage : public Component {
public:
    /// Loads the model when it is not there yet. Items without one leave the stage empty.
    void Show(const Shared<ItemRecord>& item);
    /// On narrow places it stands upright.
    void LeanForward(bool leans) { ground->object->Get<Shape>()->lean = leans ? 8 : 0; }
    void ShowGround(bool isShown);
    /// While a card lies on it.
    void Cover(bool isCovered);
    /// The look of its level, and the skin that it wears.
    void ShowEnhancement(const ItemRecord& shown);
    /// None until it is loaded.
    Ref<ItemPreview> itemPreview;

private:
    void OnCreated() override;
    void LateUpdate() override;
    void FitModel();
    void ShowParts();
    void OnPreviewLoaded(const Shared<ItemIconData>& look, const Shared<ItemRecord>& item);
    void OnPreviewProgress(const std::string& progress) { loadPreviewProgressText->text = progress; }

    Ref<GradeLook> ground;
    Ref<Object> previewCamera;  // the model stands below it
    Ref<Camera> eye;
    Ref<Image> picture;
    Ref<RotateUiComponent> rotateItem;
    Ref<Object> loadPreview;
    Ref<Text> loadPreviewProgressText;
    float filledShare = 0.75f;  // of the picture, by the model
    int layer = 6;

    Shared<ItemRecord> item;
    bool hasGround = true;
    bool isCovered = false;
};
