#pragma once

#include "engine/time/routine.h"

/// Asks the content host how much this device lacks.
class TestAddressable : public Component {
public:
    void CheckAssetAt(int index);
    void CheckLabelAt(int index);

    std::vector<std::string> assets;       // addresses below content/
    std::vector<std::string> assetLabels;  // its folders

private:
    Routine CheckDownloadSize(std::string label);
};
