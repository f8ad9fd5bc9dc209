/*
 * Holds the state of the skin painter: the material being painted, its present tiling, offset and
 * turn, and the action that the strip drives. Input enters through the finger methods, the edit
 * buttons and the picker, while the private setters pass it on to the material. The public slots
 * and base colours are shared with the manager, which fills them when a pattern is selected.
 */
#pragma once

#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "engine/time/tween.h"
#include "game/characters/weapon_skins/color_picker.h"
#include "game/characters/weapon_skins/color_slot.h"
#include "game/characters/weapon_skins/strip_slider.h"
#include "game/inventory/item_preview.h"

ENUM(SkinEditType, Scale, Rotate)

/// Paints a skin on the weapon of a preview: its three colours, and how the pattern lies there. Everything
/// goes into the preview's material at once.
class WeaponSkinColor : public Component {
public:
    using EditType = SkinEditType;

    void BindPreview(const Ref<ItemPreview>& preview);
    /// The one that it paints from now on.
    void SetMaterial(const Shared<Material>& material);
    void SetSlotColors(Color r, Color g, Color b);
    void SetPickerColor(Color color) { picker->SetCurrentColor(color); }

    // Fingers on the weapon
    void PanSkin(float dx, float dy);
    void RotateSkin(float degreesDelta);
    void ScaleSkin(float factor);
    // One step slides the content by 20, so on a strip of 802 it changes the share by about 0.025.
    void MoveStrip(float steps) { strip->OnWheel({0, steps}); }

    void Click_ChangeActionEdit(int editType);
    void OnValueSliderChanged() { stripAction(); }

    Ref<ColorPicker> picker;
    Ref<ColorSlot> colorSlotR, colorSlotG, colorSlotB;
    Color baseColorR, baseColorG, baseColorB;
    Ref<ItemPreview> itemPreview;
    Ref<Graphic> selectedColorImage;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Update() override;

    void SwitchEditAction(EditType editType, float moveTime);
    Task<> PlaceStrip();
    void MoveEditButtons(float moveTime);
    // From 0 at the start to 1 at the far end, so -401 gives 0.5. It is not limited, and the
    // callers clamp it.
    float StripShare() const { return -sliderContent->anchoredPosition.x / sliderContentSize; }
    void OnScaleStripMoved();
    void OnRotateStripMoved();
    void SetSize(float size);
    void SetRotation(float degrees);
    void Lay(const char* property, Vec2 value);
    void ShowPaint() const;
    void OnPickerColorChanged(Color color);
    Vec2 TurnPanDelta(float dx, float dy) const;
    void DelayMoveHint();

    void GoOnWithGuide();
    void ShowNextHint();
    void OnScaleButtonHintClicked();
    void OnColorSlotHintClicked();

    Vec2 zoomMinMax{0.25f, 4};
    Vec2 rotateMinMax{-180, 180};
    float rotateSpeed = 1;
    Ref<Object> editSkinTexture;  // the controls on the weapon
    Ref<Text> actionNameText;
    Ref<StripSlider> strip;
    Ref<RectTransform> sliderContent;
    // Has to agree with the length of the StripSlider, or its end would not give share 1.
    float sliderContentSize = 802;
    Ref<RectTransform> editButtons;
    // Times the index of the action: 0 for Scale, -135 for Rotate.
    float editButtonPosition = -135;
    float editButtonMoveTime = 0.2f;
    std::vector<Ref<Shape>> buttonBackgrounds;  // by EditType
    std::vector<Paint> buttonBackgroundColors;  // not chosen, chosen
    Ref<Object> scaleWpSkinButton;
    Ref<Object> tutorialMoveSkin;
    Ref<Object> tutorialHandMove;
    Ref<Object> tutHandRotateScale;

    // Shared with whoever passed it in and written in place, so other holders see the paint too.
    Shared<Material> skinMaterial;
    Vec2 tiling{1, 1};
    Vec2 offset;
    // In degrees, and possibly beyond rotateMinMax after finger turns.
    float rotation = 0;
    EditType currentEditType = EditType::Scale;
    Callback<> stripAction;  // none while the strip is being placed
    Tween editButtonsTween;
    double nextMoveHintTime = 0;
    // Number of the latest PlaceStrip call; older ones stop when it differs from theirs.
    int placing = 0;
};
