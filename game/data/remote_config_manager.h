#pragma once

#include "engine/object/object.h"
#include "engine/time/routine.h"
#include "game/data/data_load_state.h"
#include "game/data/rcd.h"

/// Fetches the gameplay configuration when the game starts.
class RemoteConfigManager : public Component {
public:
    /// The built-in values until the content host has sent its own, and when it fails.
    static Shared<RCD> Config;
    static inline DataLoadState LoadState = DataLoadState::None;
    static inline std::int64_t LastErrorResponseCode = 0;

    /// Start-up looks at LoadState until it is done.
    void Initialize();

    /// From what the content host sends; an empty key stands for plain text. Throws when it is malformed.
    static Shared<RCD> ReadConfig(const std::string& body, const std::string& key);

private:
    Routine InitializeRoutine();

    bool isUseEncryption = true;
};
