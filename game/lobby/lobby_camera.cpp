/*
 * Passes the switch to the main menu, if there is one, and the light's only with hasLight.
 */
#include "game/lobby/lobby_camera.h"

#include "game/lobby/main_menu_ui.h"

COMPONENT(LobbyCamera, isOn, hasLight)

void LobbyCamera::Switch(bool on) const {
    if (!MainMenuUi::Instance) return;
    MainMenuUi::Instance->SetMainCameraVisible(on);
    if (hasLight) MainMenuUi::Instance->SetDirectionalLightVisible(on);
}
