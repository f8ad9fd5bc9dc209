#pragma once

#include "engine/object/object.h"

/// What the server has not confirmed yet. What the player wants to do next waits for it.
class PendingChanges : public Component {
public:
    /// Before each request: a lost connection answers at once. The screen takes no taps while the player
    /// waits.
    void Begin(bool isWaitedFor);
    /// After a refusal nobody knows what the server has: the game begins anew.
    void OnAnswer(int key, int resultCode);
    void Forget();

    void SetNext(Callback<> action) { next = std::move(action); }
    /// Does what is next, once nothing is awaited any more.
    void GoOn();

    bool AreThere() const { return count > 0; }
    bool IsPlayerWaiting() const { return isLoadingHeld; }

private:
    void HoldLoading(bool hold);

    int count = 0;
    Callback<> next;
    bool isLoadingHeld = false;
};
