/*
 * Lets one row at a time swap its score for the button that adds a friend. A tap first closes the
 * row that was open, then opens the tapped one, unless it was that same row or its player cannot
 * be befriended. The open row is a static reference shared by the rows, so it has to change
 * together with what is shown.
 */
#include "game/results/befriending.h"

#include "game/core/app_state.h"
#include "game/core/sound_manager.h"
#include "game/data/match_result_records.h"
#include "game/net/network_manager.h"
#include "game/social/friend_manager.h"

COMPONENT(Befriending, row, scoreDetail, buttons, Click_ShowButtons, Click_AddFriend)

void Befriending::OnCreated() {
    openRow = nullptr;
    ShowButtons(false);
    if (!NetworkManager::Instance) return;
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        if (player->IsBot) bots.insert(name);
    }
}

void Befriending::ShowButtons(bool show) {
    scoreDetail->SetActive(!show);
    buttons->SetActive(show);
}

/// Nobody befriends himself, a bot or a friend.
bool Befriending::HasButtons() const {
    const auto& score = row->Score();
    if (!score || score->IsScoreLocalPlayer || bots.contains(score->N)) return false;
    return !FriendManager::Instance || !FriendManager::Instance->IsFriendByName(score->N);
}

void Befriending::Click_ShowButtons() {
    if (SceneState::CurrentSceneType != SceneType::Scoreboard) return;
    // Cleared before the checks below, so a second tap on the open row just closes it and leaves
    // no row open.
    const auto last = std::exchange(openRow, nullptr);
    if (last) last->ShowButtons(false);
    if (last == this || !HasButtons()) return;
    SoundManager::PlaySfx(SoundId::click_button);
    openRow = this;
    ShowButtons(true);
}

void Befriending::Click_AddFriend() {
    if (FriendManager::Instance) FriendManager::Instance->AddFriendByName(row->Score()->N);
    openRow = nullptr;
    ShowButtons(false);
}
