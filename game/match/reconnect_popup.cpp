#include "game/match/reconnect_popup.h"

#include "game/startup/change_scene_manager.h"

COMPONENT(ReconnectPopup)

// The scene change takes it away.
void ReconnectPopup::Hide(Any) { ChangeSceneManager::BackToStart(); }
