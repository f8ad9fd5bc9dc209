/*
 * Runs two views of the map: a small one that moves and turns around the local player, and a full
 * one that stays still while the player's icon moves on it. LateUpdate spreads the work over
 * frames and updates the full map only while it is open. Zone owners and alerts go to both views,
 * so that they agree whenever the full one is opened.
 */
#include "game/hud/minimap_controller.h"

#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "rules/game_modes.h"

COMPONENT(MinimapController, miniMap, miniMapView, fullMapView, miniMapBorder, miniMapBorderColors,
          indicatorOccupyZoneInMaps, indicatorOccupyZoneRange, fullMap, localPlayerIcon2, Click_ShowFullMap,
          Click_HideFullMap)

void MinimapController::OnDestroyed() {
    // A newer instance may have taken the place already and must not be cleared.
    if (Instance == this) Instance = nullptr;
}

void MinimapController::OnEnabled() {
    miniMapView->Open();
    fullMapView->Open();
    fullMap->SetActive(false);
    for (const auto& arrow : indicatorOccupyZoneInMaps) arrow->object->SetActive(false);
    const int team = NetworkManager::PlayerData ? NetworkManager::PlayerData->TI : 0;
    const bool isKnown = team >= 1 && team <= std::ssize(miniMapBorderColors);
    // An unknown team gets the first colour.
    miniMapBorder->color = miniMapBorderColors.at(isKnown ? static_cast<std::size_t>(team - 1) : 0);
    // Places the map at once, without waiting for a match that is being played.
    if (Gameplay::Current->LocalPlayer) FollowPlayer();
}

// Not all of it in each frame: nobody sees the difference.
void MinimapController::LateUpdate() {
    if (!IsMatchPlaying() || !Gameplay::Current->LocalPlayer) return;
    const auto frame = Time::Frame();
    if (frame % 2 == 0) FollowPlayer();
    miniMapView->SetUpright();  // always, or they would tremble while it turns
    if (frame % 5 == 0) {
        miniMapView->ShowPlaced();
        if (GoalOf(AppState::CurrentGameMode) == Goal::Flags) ShowFarZones();
    }
    if (fullMap->IsActive()) UpdateFullMap();
}

void MinimapController::FollowPlayer() {
    const auto player = Gameplay::Current->LocalPlayer->RootTransform();
    const Vec2 center = miniMapView->OnMap(player->Position());
    // Moves the ground the opposite way, so that the player is at the middle: at (40, 10) on the
    // map, the ground goes to (-40, -10).
    miniMapView->ground->object->Get<RectTransform>()->anchoredPosition = center * -1;
    // A new turn of 0.1 s starts every second frame, often before the last has ended; two at once
    // would pull against each other.
    rotateTween.Kill();
    // The map turns by the yaw and friends' icons by minus their yaw, so a friend who looks the
    // same way as the player points straight up.
    rotateTween =
        Tween::Turn(miniMap->object, FromAngles({0, 0, ToAngles(player->Rotation()).y}), {.seconds = 0.1f});
    miniMapView->ShowFriends(center, indicatorOccupyZoneRange);
}

void MinimapController::ShowFarZones() {
    const auto ground = miniMapView->ground->object->Get<RectTransform>()->anchoredPosition;
    const auto& zones = miniMapView->OccupyZones();
    for (std::size_t i = 0; i < std::min(zones.size(), indicatorOccupyZoneInMaps.size()); ++i) {
        const auto& arrow = indicatorOccupyZoneInMaps[i];
        // The ground's place is minus the player's, so this sum is the way from the player to the
        // zone. It relies on FollowPlayer having moved the ground.
        const Vec2 way = ground + zones[i]->object->Get<RectTransform>()->anchoredPosition;
        const float distance = Length(way);
        arrow->object->SetActive(distance > indicatorOccupyZoneRange);
        if (distance <= indicatorOccupyZoneRange) continue;
        // Shortens the way to the rim: with a range of 50, a zone at (0, 200) gets its arrow at
        // (0, 50).
        arrow->anchoredPosition = way * (indicatorOccupyZoneRange / distance);
        // In degrees, 0 is up and a zone straight to the right gives -90.
        arrow->object->SetLocalRotation(FromAngles({0, 0, std::atan2(-way.x, way.y) * 57.29578f}));
    }
}

void MinimapController::UpdateFullMap() {
    // Closes the full map as soon as the player can no longer act.
    if (!CanPlayerAct()) return fullMap->SetActive(false);
    const auto frame = Time::Frame();
    if (frame % 2 == 0) {
        const auto player = Gameplay::Current->LocalPlayer->RootTransform();
        localPlayerIcon2->anchoredPosition = fullMapView->OnMap(player->Position());
        localPlayerIcon2->object->SetLocalRotation(FromAngles({0, 0, -ToAngles(player->Rotation()).y}));
        // A radius of 0 means no rim, so fighting friends stay at their true places.
        fullMapView->ShowFriends({}, 0);
    }
    if (frame % 5 == 0) fullMapView->ShowPlaced();
}

void MinimapController::SetContentionPointState(int owner) {
    miniMapView->SetContentionOwner(owner);
    fullMapView->SetContentionOwner(owner);
}

void MinimapController::SetOccupyPointState(int zoneIndex, int owner) {
    miniMapView->SetOccupyOwner(zoneIndex, owner);
    fullMapView->SetOccupyOwner(zoneIndex, owner);
}

void MinimapController::ShowOccupyZoneAlert(int zoneIndex) {
    miniMapView->ShowAlert(zoneIndex);
    fullMapView->ShowAlert(zoneIndex);
    const auto& arrow = indicatorOccupyZoneInMaps.at(static_cast<std::size_t>(zoneIndex))->object;
    // The arrow is active only while the zone is out of range, so it flashes just when the zone's
    // own icon is far off.
    if (arrow->IsActive()) Flash(arrow->Child(0));
}

void MinimapController::Click_ShowFullMap() { fullMap->SetActive(true); }

void MinimapController::Click_HideFullMap() { fullMap->SetActive(false); }
