// The first page of the result: who has won, and what it brings the player.
#include "engine/data/format.h"
#include "game/characters/character_level_up_panel.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/events/race_notice.h"
#include "game/net/network_manager.h"
#include "game/results/scoreboard_panel.h"
#include "game/texts/change_character_panel.h"
#include "game/texts/gameplay_over_popup.h"
#include "game/texts/scoreboard_panel.h"
#include "game/ui/ui_manager.h"
#include "rules/rewards.h"

namespace {

// The outcome is an index into matchResultPaints and matchResultColors, so both need three entries
// in the order won, drawn, lost.
struct OutcomeLook {
    TextKey title;
    std::size_t outcome;  // won, drawn, lost
    const char* name;     // in the statistics
    bool isMvp = false, isSvp = false;
};

OutcomeLook LookOf(GameOverResult outcome) {
    switch (outcome) {
        case GameOverResult::Win:
            return {StringKey::Game_over_win, 0, "win"};
        case GameOverResult::Win_MVP:
            return {StringKey::Game_over_win, 0, "win", true};
        case GameOverResult::Lose:
            return {StringKey::Game_over_lose, 2, "lose"};
        case GameOverResult::Lose_SVP:
            return {StringKey::Game_over_lose, 2, "lose", false, true};
        case GameOverResult::Draw_MVP:
            return {StringKey::Game_over_draw, 1, "draw", true};
        case GameOverResult::Draw_SVP:
            return {StringKey::Game_over_draw, 1, "draw", false, true};
        // A plain draw ends here, as does any value not named above.
        default:
            return {StringKey::Game_over_draw, 1, "draw"};
    }
}

}  // namespace

void ScoreboardPanel::ShowOutcome() {
    const auto look = LookOf(Outcome());
    matchResultText->text = LocalizeSystem::GetText(look.title);
    matchResultText->color = matchResultColors.at(look.outcome);
    matchResultPlate->paint = matchResultPaints.at(look.outcome);
    // A draw gets the day scene like a win, but no confetti.
    const bool isLost = look.outcome == 2;
    day->SetActive(!isLost);
    evening->SetActive(isLost);
    mvpBackground->SetActive(look.isMvp || look.isSvp);
    mvpText->SetActive(look.isMvp);
    svpText->SetActive(look.isSvp);
    confetti->SetActive(HasWon());
    // Character 3 after a win is logged as "character_3_win", with or without MVP.
    const auto value = Format("character_{0}_{1}", int{NetworkManager::PlayerData->CID}, look.name);
    FirebaseManager::LogEvent("win_lose_rate", "win_lose_rate", value);
}

void ScoreboardPanel::LogEnd() const {
    const int played = UserSettingManager::Current->TotalGamePlayed;
    // Only totals from 2 to 6 are logged by number, as end_match_1 to end_match_5.
    if (played >= 2 && played <= 6) FirebaseManager::LogEvent(Format("end_match_{0}", played - 1));
    FirebaseManager::LogEvent("end_game");
}

/// Of the quests and the race.
void ScoreboardPanel::AskForNews() const {
    const auto session = NetworkManager::Instance;
    // A fake server is not asked for quests; the race is followed either way.
    if (!session->UseFakeServer) session->SendDataToServer(NetworkKey::DailyQuests, nullptr, {}, 5, 1);
    RaceSystem::FollowOwnRace();
}

// Runs from Show and again from TakeLateReward when the totals have changed, so it only displays
// values and must not add anything to the player. Without a score of his own an empty record is
// shown.
void ScoreboardPanel::ShowAchievement() {
    ShowPage(achievementObj);
    nextButtonText->text = LocalizeSystem::GetText(StringKey::Button_next);
    const auto& player = *NetworkManager::PlayerData;
    const auto score = matchResult->LocalPlayerScore ? *matchResult->LocalPlayerScore : ScoreRecord();
    nameText->text = player.N;
    goldReceived->SetAmount(static_cast<int>(score.G));
    // LG is what is left of the limit: with a limit of 1000 and 300 left, the text reads
    // "700/1000".
    const int mostGold = RemoteConfigManager::Config->GLRFB, goldToday = mostGold - score.LG;
    goldReceivedLimitText->text = Format("{0}/{1}", goldToday, mostGold);
    goldReceived->FillBar(goldToday, mostGold);

    expReceived->SetAmount(score.EXP);
    levelText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level_full), player.CurrentCharacterLevel);
    const bool isMax = player.IsMaxCharacterLevel;
    expText->text = isMax ? "MAX" : Format("{0}/{1}", player.CurrentExp, player.TargetExpNextLevel);
    // The added 1 makes it 1 of 1 even when the match brought no experience.
    isMax ? expReceived->FillBar(score.EXP + 1, 1)  // full from the start
          : expReceived->FillBar(player.CurrentExp, player.TargetExpNextLevel);
    // Takes one match off the day's count, so a count of 1 asks for the factor after 0 matches.
    const int matchesBefore = SaveLoadData::Data.TotalMatchInDay - 1;
    const auto factor = ExperienceFactorText(matchesBefore);
    expBonusText->text = "x" + factor;
    // An empty factor would leave a lone "x", so the badge is hidden then.
    expBonus->SetActive(!factor.empty());

    const int lastLevel = SaveLoadData::Data.LastCharacterLevel;
    // A rise from 4 to 5 opens the panel. A remembered level of -1 opens nothing, however high the
    // current one is.
    if (lastLevel != -1 && lastLevel < player.CurrentCharacterLevel)
        UiManager::Instance->ShowPopup<CharacterLevelUpPanel>();
}

// Show does not wait for this, so the page is up while the hero is still being put together. The
// pose comes last, after the body and the weapons are ready. The outcome is handed over as a
// number.
Task<> ScoreboardPanel::ShowResultAvatarAsync() {
    const auto assembling = playerAvatar->ApplyAvatar(NetworkManager::PlayerData);
    co_await assembling;
    playerAvatar->SetLobbyMode(true);
    const auto arming = playerAvatar->ShowWeapons(NetworkManager::PlayerData->WE, false);
    co_await arming;
    playerAvatar->PlayGameOverPose(static_cast<float>(Outcome()));
}

void ScoreboardPanel::OnRankChanged(const Any& payload) {
    const auto notice = payload.As<RankChangeNotice>();
    const auto text = notice ? TakeRaceNotice(*notice) : "";
    // A payload of another type or a notice without text leaves the banner as it was.
    if (text.empty()) return;
    changeRaceText->text = text;
    raceInform->SetActive(true);
}
