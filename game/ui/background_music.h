#pragma once

#include "engine/object/object.h"

/// Repeats a piece. Of all that are there only the last one is heard: what a screen brings along takes the
/// place of the lobby's music for as long as the screen is open. Each piece goes on from where it was last
/// heard, in the next scene too.
class BackgroundMusic : public Component {
public:
    static bool IsHeard(const std::string& clip);

private:
    void OnEnabled() override;
    void Update() override;
    void OnDisabled() override;

    static inline std::vector<BackgroundMusic*> playing;

    std::string clip;  // its address
    float volume = 1;
};
