#include "game/offline/server_fake.h"

COMPONENT(ServerFake)
