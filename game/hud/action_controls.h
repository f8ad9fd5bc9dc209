#pragma once

#include "engine/canvas/image.h"
#include "engine/time/routine.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/joystick_rotation.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay.h"

/// Fire, zoom, the view and the way: what the thumbs do all the time.
class ActionControls : public Component {
public:
    void Click_StartFire(int fireSide);
    void Click_EndFire(int fireSide);
    void OnFireButtonPressed(int fireSide);
    void OnFireButtonReleased(int fireSide);

    void Click_Zoom();
    void SetZoomMode(ZoomMode mode);
    /// For a roll. Whose thumb stays on the button aims again after it.
    Routine LeaveScopeForRoll();

    void SetAimPoint(bool visible, Vec2 position);
    void SetCrosshairStyle(HpBarStyle style);

    // The stick
    void BeginMovePlayer();
    void UpdatePlayerVelocity(Vec2 direction);
    void EndMovePlayer();

    // The finger that turns the view
    void PlayerStartRotate();
    void OnPlayerRotate(Vec2 movement);
    void PlayerEndRotate();

    /// Nothing is held any more.
    void LetGo();
    /// For a new life.
    void Reset();
    void ApplySettings();

private:
    void OnCreated() override { Reset(); }
    void Update() override;

    void Pause();  // while the connection is made anew
    Routine ShootAimed();
    void CountPress(int fireSide);
    static void SetFireButtonsHeld(int sum);
    void ShowZoom(ZoomMode mode);
    static SubItemType WeaponInHand();

    Ref<VariableJoystick> moveJoystick;
    Ref<JoystickRotation> fireRotation;  // of the right fire button
    Ref<Image> fireButtonLeft;
    Ref<Image> specialButton;  // zooms
    Shared<Texture> fireButtonNormalSprite, zoomButtonSprite, closeButtonSprite;
    Ref<Object> zoomCrossHair;
    Ref<Image> crosshairIcon, crosshairDot;
    std::vector<Color> crosshairIconColor;  // by HpBarStyle
    Ref<Object> hitIndicator;
    Ref<RectTransform> aimPoint;

    int zoomAndShootType = 0;
    bool isThumbOnFire = false;  // the right one
};
