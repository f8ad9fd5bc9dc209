#pragma once

/// The notices that await a player in the lobby, one after the other. There are none yet.
class CheckShowInformLobbyManager {
public:
    static void StartNoticeChain() {}
};
