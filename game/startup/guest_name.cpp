/*
 * Writes the text once, at the start; without PlayerData it becomes "Guest " and the UserId, as in
 * "Guest 42".
 */
#include "game/startup/guest_name.h"

#include "engine/canvas/text.h"
#include "game/net/network_manager.h"

COMPONENT(GuestName)

void GuestName::OnStarted() {
    const auto& character = NetworkManager::PlayerData;
    object->Get<Text>()->text =
        character ? character->N : "Guest " + std::to_string(NetworkManager::Instance->UserId);
}
