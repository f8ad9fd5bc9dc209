#pragma once

class LobbyPanel {
public:
    static inline bool IsMailRefreshNeeded = false;
};
