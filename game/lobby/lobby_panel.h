#pragma once

class LobbyPanel {
public:
    static inline bool IsMailRefreshNeeded = false;
    static inline bool IsAutoMatching = false;  // a match is being searched
};
