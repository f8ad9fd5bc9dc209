#pragma once

#include "engine/object/object.h"

class WelcomeScene : public Component {
public:
    static inline int VersionCode = 1;  // the number of this build
};
