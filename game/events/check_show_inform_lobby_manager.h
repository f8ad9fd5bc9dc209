#pragma once

/// The notices that await a player in the lobby, one after the other: so far the calendar of gifts.
class CheckShowInformLobbyManager {
public:
    static void StartNoticeChain();
};
