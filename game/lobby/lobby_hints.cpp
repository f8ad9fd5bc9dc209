/*
 * Chooses at most one hint at a time: the inventory if its tour is due, else the road for those
 * who have played or are above level 5, else the automatic match. The hints for the two buttons
 * hand PointAt a callback that does the button's work and hides the skip button again. The road's
 * hint has no callback here and goes away through HideRoad, also when the component is disabled.
 */
#include "game/lobby/lobby_hints.h"

#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/inventory/inventory_tour.h"
#include "game/lobby/lobby_panel.h"
#include "game/lobby/match_search.h"
#include "game/offline/tutorial_controller.h"
#include "game/texts/tutorial.h"

COMPONENT(LobbyHints, panel, search, buttonAutoMatch, buttonInventory)

namespace {

constexpr Vec2 highlightSize{508, 508};

}  // namespace

void LobbyHints::HideRoad() {
    if (TutorialController::isLobbyVarnokRoadHintShown)
        TutorialController::Instance->HideLobbyVarnokRoadHint();
}

void LobbyHints::Show() {
    if (!TutorialController::isLobbyTutorialAllowed || LobbyPanel::IsAboutToPlay()) return;
    const auto& done = *UserSettingManager::Current;
    const auto& player = *NetworkManager::PlayerData;
    const bool hasPlayed = done.IsTutorialIngameDone || done.IsTutorialLobbyAutoMatchDone;
    // Comes first, so that a due tour wins over the road even for experienced players.
    if (InventoryTour::IsDue(player)) {
        ShowInventory();
    } else if (hasPlayed || player.CurrentCharacterLevel > 5) {
        ShowRoad();
    } else if (!search->IsPenalized()) {
        // Whoever is penalized gets no hint at all, rather than one to a search.
        ShowAutoMatch();
    }
}

void LobbyHints::ShowAutoMatch() {
    TutorialController::Instance->ShowSkipLobbyAutoMatch();
    const auto start = [this] {
        panel->Click_AutoMatching();
        TutorialController::Instance->HideSkipLobbyAutoMatch();
    };
    TutorialController::Instance->PointAt(buttonAutoMatch, highlightSize, StringKey::Click_autoMatch, 3,
                                          {this, start}, 2);
}

void LobbyHints::ShowInventory() {
    TutorialController::Instance->ShowSkipLobbyInventory();
    const auto enter = [this] {
        TutorialController::Instance->HideSkipLobbyInventory();
        panel->Click_Inventory();
    };
    TutorialController::Instance->PointAt(buttonInventory, highlightSize, StringKey::Click_inventory, 3,
                                          {this, enter}, 3);
}

/// The lobby also becomes new behind other screens, which the hint must not cover.
void LobbyHints::ShowRoad() {
    // Only while the lobby itself lies on top.
    if (GamePopup::GetTop() != panel) return;
    const auto& done = *UserSettingManager::Current;
    const auto& player = *NetworkManager::PlayerData;
    // Tested again, as ShowRoad can also be called without Show. After three finished matches the
    // hint may come up to level 9; at level 10 it no longer does.
    if (!LobbyPanel::IsAboutToPlay() && !done.IsTutorialVarnokRoadDone &&
        SaveLoadData::Data.Indicator(player.Id).IsShowIndicatorVarnokRoad && done.CountFinishMatch >= 3 &&
        player.CurrentCharacterLevel <= 9)
        TutorialController::Instance->ShowLobbyVarnokRoadHint();
}
