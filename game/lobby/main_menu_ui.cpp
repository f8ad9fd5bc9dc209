#include "game/lobby/main_menu_ui.h"

COMPONENT(MainMenuUi)
