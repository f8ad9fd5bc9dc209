#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "game/core/string_key.h"
#include "game/hud/gameplay_ui_element.h"
#include "game/ui/drag_drop_ui_component.h"
#include "game/ui/game_popup.h"

/// Where a dragged control comes to rest beside another one.
struct ElementSnap {
    Ref<GameplayUiElement> element;
    Vec2 move;
    bool isXSnapped = false, isYSnapped = false;
};

/// Lets the player move, resize and fade the controls of a match. While one is dragged it snaps to the centre
/// lines of its neighbours.
class CustomGameplayUiPanel : public GamePopup, public DragHandler {
public:
    static inline bool IsOpen = false;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

    // A drag that begins on a button moves the control that lies below it.
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

    void Click_SelectUiElement(const Ref<RectTransform>& transformSelected);
    void OnSliderScaleChangeValue(float percent);
    void OnSliderOpacityChangeValue(float percent);
    void OnSelectedElementMoved();
    void Click_SaveAndUse();
    void Click_ResetAll();
    void Click_ExitCustomLayout();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    bool IsChanged() const;
    std::vector<GameplayUiElementData> Layout() const;
    void PlaceAll(const std::vector<GameplayUiElementData>& layout);
    void ShowSkills();
    void ShowSelection();
    void HideLines();
    ElementSnap SnapTo(const Ref<GameplayUiElement>& element) const;
    void Ask(TextKey question, Callback<> onConfirm);
    void ResetAllConfirmed();
    void Leave();

    std::vector<Ref<GameplayUiElement>> gameplayUiElements;
    std::string layout3fingerWheel;  // the built-in one that has all controls
    std::vector<GameplayUiElementData> designed;
    std::string layoutBefore;  // as the player has found it; empty once he has left
    Ref<GameplayUiElement> selectedElement;
    Ref<DragDropUiComponent> draggedBelow;
    Ref<Text> scaleText, opacityText;
    Ref<Slider> scaleSlider, opacitySlider;
    Ref<Object> editOpacity;
    Ref<RectTransform> wings;                                        // move with the button that jumps
    Ref<RectTransform> lineX, lineY;                                 // upright and level
    Ref<Object> gameplayItemsSelectType1, gameplayItemsSelectType2;  // the wheel and the bar
    std::vector<Ref<Image>> skillIcons;
    float snapCheckDistance = 200;  // between centres, in units of the canvas
    float snapRange = 10;
};
