#include "game/match/reconnect_popup.h"

COMPONENT(ReconnectPopup)
