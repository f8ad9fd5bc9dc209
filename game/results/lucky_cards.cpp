// The last page of the result: the player turns over as many cards as he has won things.
#include "engine/data/format.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/data/currency.h"
#include "game/data/game_data.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/net/network_manager.h"
#include "game/results/scoreboard_panel.h"
#include "game/startup/game_manager.h"
#include "game/texts/scoreboard_panel.h"
#include "game/ui/ui_manager.h"

namespace {

/// "kind,type,units,unit type,to claim" of each card; there may be more in between.
struct Reward {
    int kind = 0, type = 0, units = 0, unitType = 0, claim = 0;
};

// Reads entries parted by '/' with fields parted by ','. From "5,2,100,1,7,0" come kind 5, type 2,
// 100 units, unit type 1 and claim 0: the claim is the last field, whatever stands before it. An
// entry with fewer than five fields or an unreadable number is logged and dropped, and the others
// still count.
std::vector<Reward> ReadRewards(std::string_view text) {
    std::vector<Reward> rewards;
    for (const auto entry : Parts(text, '/')) {
        const auto parts = Parts(entry, ',');
        Reward reward;
        if (parts.size() >= 5 && ReadNumber(parts[0], reward.kind) && ReadNumber(parts[1], reward.type) &&
            ReadNumber(parts[2], reward.units) && ReadNumber(parts[3], reward.unitType) &&
            ReadNumber(parts.back(), reward.claim))
            rewards.push_back(reward);
        else
            LogWarning(Join("the reward of a match cannot be read: ", entry));
    }
    return rewards;
}

}  // namespace

// OnCreated adds with times 1, and TakeLateReward takes the same sums back with -1. Other kinds
// are passed over.
void ScoreboardPanel::CountMoney(std::string_view cards, int times) {
    for (const auto& reward : ReadRewards(cards)) {
        if (reward.kind == goldKind) NetworkManager::PlayerData->AddGold(reward.units * times);
        if (reward.kind == gemKind) GameManager::GemBalance += reward.units * times;
    }
}

// Brings the balance in line with a reply that may come before, during or after the result screen.
// If the screen is still to come, it will add the score itself in OnCreated, so here the balance
// must end up without the reward. Otherwise the totals of the reply are taken over, and an open
// screen is refreshed.
void ScoreboardPanel::TakeLateReward(const OfflineResultReply& reward) {
    const auto screen = UiManager::Instance ? UiManager::Instance->GetPopup<ScoreboardPanel>() : nullptr;
    const bool isOpen = screen && screen->IsOpen();
    const auto scene = SceneState::CurrentSceneType;  // the player may have begun anew instead
    const bool isOnItsWay = scene == SceneType::Gameplay || scene == SceneType::Scoreboard;
    const bool willBeAdded = NetworkManager::Instance->MatchResultRespondData && !isOpen && isOnItsWay;
    const auto& player = NetworkManager::PlayerData;
    if (!player) return;
    if (willBeAdded) {
        const bool isInBalance = reward.EXP > 0 && player->E == reward.Experience;  // he has signed in since
        // The balance does not hold the reward yet, so the screen can add it as it is.
        if (!isInBalance) return;
        // Takes the reward out again, to be added by the screen: with 500 experience, 40 of it
        // from this match, 460 remain until OnCreated brings back the 40.
        player->UpdateStats({.EXP = static_cast<std::int16_t>(-reward.EXP),
                             .G = -reward.G,
                             .SP = static_cast<std::int16_t>(-reward.SP),
                             .LS = reward.LS});
        return CountMoney(reward.RW, -1);
    }
    // The reply holds totals, while UpdateStats is given differences: 480 here and 500 in the
    // reply make 20.
    player->UpdateStats({.EXP = static_cast<std::int16_t>(reward.Experience - player->E),
                         .G = reward.Gold - player->G,
                         .SP = static_cast<std::int16_t>(reward.SkillPoints - player->SP),
                         .LS = reward.LS});
    GameManager::GemBalance = reward.Gems;
    if (isOpen && screen->stage == ResultScreenStage::Count_achievement) screen->ShowAchievement();
    // TakeRewards appends to the player's cards, so it runs again only if the first run left no
    // card to open.
    if (isOpen && screen->stage == ResultScreenStage::Scoreboard && screen->cardsToOpen < 1)
        screen->TakeRewards();
    GameEventHub::Trigger(GameEvent::Gold_Gem_Currency_Changed);
    player->IsNeedCheckInventoryDataFromServer = true;  // his bag may be open
}

// Turns the reward text of the score into card records and claims them if the server wants that.
// Five rewards on three cards give 3 cards to open, yet all five are recorded and claimed.
void ScoreboardPanel::TakeRewards() {
    const auto score = matchResult->LocalPlayerScore;
    const auto rewards = ReadRewards(score ? score->RW : "");
    cardsToOpen = static_cast<int>(std::min(rewards.size(), luckyCardElements.size()));
    if (rewards.empty()) return;
    std::string claim;
    for (const auto& reward : rewards) {
        // The grade comes from the table of won or lost matches. A kind that is not in it gets
        // grade 1.
        const auto card =
            HasWon() ? GameData::FindCardRewardWin(reward.kind) : GameData::FindCardRewardLose(reward.kind);
        score->LuckyCardDatas.push_back(
            std::make_shared<ItemRecord>(reward.kind, static_cast<std::uint8_t>(reward.type),
                                         card ? card->Grade : 1, reward.units, reward.unitType, 0, ""));
        // The request has its own order, kind, claim, type, with ';' between entries:
        // "5,0,2;8,3,1".
        claim += Join(claim.empty() ? "" : ";", std::to_string(reward.kind), ",",
                      std::to_string(reward.claim), ",", std::to_string(reward.type));
    }
    const auto& last = rewards.back();
    // The last reward decides for the whole list whether a claim is sent.
    if (last.type != static_cast<int>(MainItemType::SkinTexture) && last.claim == 0) {
        // The server has given them already, what did not fit by mail.
        NetworkManager::Instance->IsMailRefreshNeeded = true;
        NetworkManager::PlayerData->IsNeedCheckInventoryDataFromServer = true;
        return MarkNewItems();
    }
    // Keeps LeaveScoreboard from turning to the cards until the reply has come.
    isClaimingRewards = true;
    NetworkManager::Instance->SendDataToServer(NetworkKey::ResultReward, ResultRewardRequest{.IT = claim},
                                               {this, &ScoreboardPanel::OnClaimLuckyCardRewardsReply}, 5, 1);
}

// The flag falls on failure too, or the next button would stay dead on the scoreboard. A missing
// reply counts as failure: the tabs are then marked and the inventory is asked for again.
void ScoreboardPanel::OnClaimLuckyCardRewardsReply(int, int resultCode) {
    isClaimingRewards = false;
    auto& player = *NetworkManager::PlayerData;
    const auto reply = NetworkManager::Instance->ResultRewardRespondData;
    if (resultCode == 0 && reply) {
        player.AddNewItemsToInventory(reply->Items, true);
        player.AddNewsSkinText(reply->LST);
    } else {
        MarkNewItems();
        player.IsNeedCheckInventoryDataFromServer = true;
    }
}

/// They come with the next inventory.
void ScoreboardPanel::MarkNewItems() const {
    auto& indicator = SaveLoadData::Data.Indicator(NetworkManager::PlayerData->Id);
    for (const auto& item : matchResult->LocalPlayerScore->LuckyCardDatas) {
        const auto tab = item->GetInventoryTab();
        if (tab == InventoryTab::None || tab == InventoryTab::Avatar) continue;
        indicator.IsShowIndicatorInventory = true;
        auto& tabs = indicator.IsShowIndicatorInventoryTab;
        // Several items may belong to one tab, which is listed once.
        if (std::ranges::find(tabs, tab) == tabs.end()) tabs.push_back(tab);
    }
}

void ScoreboardPanel::UpdateOpenRewardButtonText() {
    nextButtonText->text =
        Format("{0} (x{1})", LocalizeSystem::GetText(StringKey::Button_open_reward), cardsToOpen);
}

void ScoreboardPanel::OpenRandomCard() {
    std::vector<int> idle;
    for (int i = 0; i < std::ssize(luckyCardElements); ++i) {
        if (luckyCardElements[i]->State == LuckyCardState::Idle) idle.push_back(i);
    }
    if (idle.empty()) return ShowExits();
    OpenCard(idle[Random::Between(0, static_cast<int>(idle.size()))]);
}

void ScoreboardPanel::Click_SelectCard(int index) {
    // True outside the two stages in which cards may be chosen, so a late tap does nothing.
    const bool isOpen =
        stage != ResultScreenStage::Open_card_reward_1 && stage != ResultScreenStage::Open_card_reward_2;
    if (isOpen || luckyCardElements.at(index)->State != LuckyCardState::Idle) return;
    SoundManager::PlaySfx(SoundId::click_button);
    OpenCard(index);
}

/// The rewards are handed out from the last one on.
void ScoreboardPanel::OpenCard(int index) {
    const auto& rewards = matchResult->LocalPlayerScore->LuckyCardDatas;
    nextButton->SetActive(false);
    // The lowered count is also the index of the reward: with three cards to open they show
    // rewards 2, 1 and 0. The list must not be empty, which holds because the card page opens only
    // with a card to open.
    cardsToOpen = std::clamp(cardsToOpen - 1, 0, static_cast<int>(rewards.size()) - 1);
    // Locked while the card turns. OnCardOpened frees those that are still face down.
    for (const auto& box : luckyCardBoxes) box->interactable = false;
    luckyCardElements[index]->Open(*rewards[cardsToOpen], true);
}

// Called by chosen and by revealed cards alike; the stage tells them apart. Revealed cards are
// counted down, and the last one brings the exits.
void ScoreboardPanel::OnCardOpened() {
    if (stage == ResultScreenStage::Open_card_reward_done) {
        if (--cardsToReveal < 1) ShowExits();
        return;
    }
    if (cardsToOpen < 1) return RevealRemainingCards();
    for (std::size_t i = 0; i < luckyCardBoxes.size(); ++i)
        luckyCardBoxes[i]->interactable = luckyCardElements[i]->State == LuckyCardState::Idle;
    nextButton->SetActive(true);
    stage = ResultScreenStage::Open_card_reward_2;
    UpdateOpenRewardButtonText();
}

void ScoreboardPanel::RevealRemainingCards() {
    // Set before the cards are revealed, as a card with nothing to roll calls OnCardOpened at
    // once, which would otherwise take it for a chosen one.
    stage = ResultScreenStage::Open_card_reward_done;
    cardHint->SetActive(false);
    nextButton->SetActive(false);
    std::vector<Ref<CardRewardElement>> rest;
    for (const auto& card : luckyCardElements) {
        if (card->State == LuckyCardState::Idle) rest.push_back(card);
    }
    // The full count has to stand before the first reveal, for the same reason. Six cards with two
    // opened leave 4.
    cardsToReveal = static_cast<int>(rest.size());
    for (const auto& card : rest) card->RevealUnchosen();
    // With no card left nothing would call OnCardOpened, so the exits are shown from here.
    if (rest.empty()) ShowExits();
}

void ScoreboardPanel::ShowExits() {
    // From this stage on Click_Next leaves for the next match.
    stage = ResultScreenStage::Open_card_reward_done;
    nextButton->SetActive(false);
    lobbyButton->SetActive(true);
    nextBattleButton->SetActive(true);
    NetworkManager::Instance->ResetRoomState();
}
