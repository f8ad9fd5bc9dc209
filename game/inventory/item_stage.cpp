/*
 * Draws an item's model with a camera of its own into a texture and shows that texture as a
 * picture of the interface. Show starts the loading, OnPreviewLoaded puts a copy of the model
 * below the camera, and FitModel sizes it to the picture. Either the texture or the model can be
 * there first, so both LateUpdate and OnPreviewLoaded ask for the fitting.
 */
#include "game/inventory/item_stage.h"

#include <numbers>

#include "game/data/item_look.h"
#include "game/ui/auto_rotation.h"
#include "game/ui/ui_manager.h"

COMPONENT(ItemStage, ground, previewCamera, eye, picture, rotateItem, loadPreview, loadPreviewProgressText,
          filledShare, layer)

void ItemStage::OnCreated() { UiManager::PlaceStage(previewCamera); }

// The camera's picture is as large as the place where it is shown.
void ItemStage::LateUpdate() {
    const Rect place = picture->object->Get<RectTransform>()->ScreenRect();
    const int width = static_cast<int>(place.width), height = static_cast<int>(place.height);
    const auto& target = eye->Target();
    // A place that has no size yet gets no texture; the one from before stays.
    if (width < 1 || height < 1) return;
    if (target && target->texture->Width() == width && target->texture->Height() == height) return;
    eye->SetTarget(std::make_shared<RenderTarget>(width, height));
    picture->sprite = eye->Target()->texture;
    FitModel();
}

void ItemStage::FitModel() {
    if (!itemPreview || !eye->Target()) return;
    const float distance = Length(eye->object->LocalPosition());
    // The height that the camera sees at the distance of its parent's origin. fieldOfView is the
    // whole angle in degrees, so pi / 360 both halves it and turns it into radians: 60 degrees at
    // distance 5 give 2 * 5 * tan(30°), about 5.77.
    const float height = 2 * distance * std::tan(eye->fieldOfView * std::numbers::pi_v<float> / 360);
    const Vec2 size = eye->Target()->texture->Size();
    // The width follows the picture's shape: at 800 by 400 it is twice the height. filledShare
    // leaves a margin on both.
    itemPreview->FitToSize(Vec2{height * size.x / size.y, height} * filledShare);
}

void ItemStage::ShowGround(bool isShown) {
    hasGround = isShown;
    ShowParts();
}

void ItemStage::Cover(bool covered) {
    isCovered = covered;
    ShowParts();
}

/// Cards are not as high as the stage: nothing may look out below them.
void ItemStage::ShowParts() {
    picture->SetEnabled(!isCovered);
    ground->object->SetActive(hasGround && !isCovered);
}

void ItemStage::Show(const Shared<ItemRecord>& newItem) {
    item = newItem;
    ground->SetGrade(item->G);
    if (itemPreview) itemPreview->object->Destroy();
    // Has to be empty before LoadPreview, since OnPreviewLoaded ignores an answer while a model
    // stands here.
    itemPreview = nullptr;
    loadPreview->SetActive(false);
    const auto& look = ItemLook(item->ResourceAssetId);
    if (!look->HavePreview) return;
    loadPreview->SetActive(!look->IsLoadPreviewDone);
    loadPreviewProgressText->text = "";
    look->LoadPreview(item, false, {this, &ItemStage::OnPreviewLoaded},
                      {this, &ItemStage::OnPreviewProgress});
}

void ItemStage::OnPreviewLoaded(const Shared<ItemIconData>& look, const Shared<ItemRecord>&) {
    if (look != ItemLook(item->ResourceAssetId) || itemPreview) return;  // it is another one's by now
    loadPreview->SetActive(false);
    if (!look->Preview) return;
    const auto model = Clone(look->Preview, previewCamera);
    model->SetActive(true);
    for (const auto& renderer : model->GetAllBelow<Renderer>()) renderer->layer = layer;
    itemPreview = model->Get<ItemPreview>();
    // Does nothing while there is no texture; LateUpdate then fits the model when it makes one.
    FitModel();
    rotateItem->SetTarget(model->Child(0));
    if (const auto turning = model->GetBelow<AutoRotation>()) turning->SetPaused(true);
    ShowEnhancement(*item);
}

void ItemStage::ShowEnhancement(const ItemRecord& shown) {
    if (!itemPreview) return;
    const auto worn = std::ranges::find_if(*shown.WS, [](const auto& skin) { return skin->IE; });
    if (worn != shown.WS->end()) {
        const auto& skin = **worn;
        itemPreview->ApplySkinColors(skin.SSTID, skin.CO, skin.TI, skin.OF, skin.RO);
    } else if (itemPreview->defaultMaterial) {
        // The same model can be drawn again after its skin was taken off, so the plain material is
        // put back.
        itemPreview->SetMaterial(itemPreview->defaultMaterial);
    }
    itemPreview->ShowEnhanceEffect(shown.CurrentEnhanceLevel);
}
