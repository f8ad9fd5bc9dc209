#include "game/lobby/lobby_camera.h"

#include "game/lobby/main_menu_ui.h"

COMPONENT(LobbyCamera, isOn)

void LobbyCamera::Switch(bool on) {
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetMainCameraVisible(on);
}
