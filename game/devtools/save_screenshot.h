#pragma once

#include "engine/object/object.h"

/// The key C writes what the screen shows into the folder of the program's data.
class SaveScreenshot : public Component {
public:
    std::string fileNamePrefix = "screenshot_";

private:
    void Update() override;

    int counter = 0;
};
