/*
 * Reports the local player's fall into the collider to the server. TakePlayer marks him as waiting
 * to die, and the routine then repeats the request until his state changes or he is gone.
 */
#include "game/match/underground.h"

#include "engine/physics/body.h"
#include "game/data/match_records.h"
#include "game/match/player_in_gameplay.h"
#include "game/net/network_manager.h"

COMPONENT(Underground)

void Underground::OnCreated() { object->Get<Collider>()->entered.Add({this, &Underground::TakePlayer}); }

// Bots are found by their height.
void Underground::TakePlayer(const Ref<Collider>& collider) {
    const auto body = collider->AttachedBody();
    const auto player = body ? body->object->Get<IPlayerInGameplay>() : nullptr;
    if (!player || !player->IsLocal()) return;
    // Who waits to die already, or is dead, starts no second routine.
    if (player->LifeState != PlayerLifeState::Alive) return;
    player->MarkWaitToDie();  // the answer may come at once
    TellFallRoutine(player);
}

Routine Underground::TellFallRoutine(Ref<IPlayerInGameplay> player) {
    // The loop needs the state that TakePlayer has set before the call.
    while (player && player->LifeState == PlayerLifeState::Wait_To_Die) {
        NetworkManager::Instance->SendDataToServer(NetworkKey::Fall, FallRequest{.H = FallRequest::killZone},
                                                   {}, 5, 1);
        co_await Seconds(5);  // it may get lost
    }
}
