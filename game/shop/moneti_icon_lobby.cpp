#include "game/shop/moneti_icon_lobby.h"

COMPONENT(MonetiIconLobby)
