#include "game/startup/welcome_scene.h"

COMPONENT(WelcomeScene)
