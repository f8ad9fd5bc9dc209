#pragma once

#include "game/data/respond.h"
#include "game/net/network_manager.h"

/// The way into a room where players wait for each other: asks the server, and opens the room when the server
/// has told what it is like.
class RoomEntrance : public Component {
public:
    static inline Ref<RoomEntrance> Instance;

    /// What goes along with a request. Without onRefused the player is told why he may not enter.
    struct Listeners {
        Callback<int> onRefused;
        Callback<> onOpening;  // just before the room is shown
    };

    /// CreateRoomRequest makes a room, JoinRoomRequest asks for one that is there. A search for a match ends.
    /// Who is not fit for a match is told so instead.
    template <class Request>
    void Enter(MessageKey<Request, Respond> key, const Request& request, Listeners listeners = {}) {
        if (!IsFitForMatch()) return;
        Begin(key, std::move(listeners));
        NetworkManager::Instance->SendDataToServer(key, request, {this, &RoomEntrance::OnReply}, replySeconds,
                                                   1);
    }

    /// The player goes another way: the room that he has asked for must not open any more.
    void Forget();

    static void TellRefusal(int key, int resultCode);

private:
    void OnCreated() override { Instance = this; }
    void OnDestroyed() override { Forget(); }

    static bool IsFitForMatch();
    void Begin(int key, Listeners listeners);
    void OnReply(int key, int resultCode);
    void GiveUp();
    void OnRoom(int key, int resultCode);

    static constexpr float replySeconds = 5;

    int askedKey = 0;  // 0: no room is awaited
    Listeners listeners;
};
