/*
 * Lays out the star rewards of the character's class as a row of nodes and shows how far along it
 * the player has come. Show and a reconnect lead to Refresh, which rebuilds the nodes for another
 * character, updates their marks and, when the stars differ from those shown, moves the progress
 * and the road. The lists rewards and nodes run in parallel, and IndexVarnokStarPassed is an index
 * into both. UpdateProgress works out progressWidth, on which the bar and the scrolling depend.
 * Until the tutorial is done, Show also points at a reward that can be taken.
 */
#include "game/events/varnok_road_panel.h"

#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/character_records.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/rewards/switching.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/game_manager.h"
#include "game/texts/monetization_popup.h"
#include "game/texts/tutorial.h"
#include "game/ui/rows.h"
#include "game/ui/ui_manager.h"

COMPONENT(VarnokRoadPanel, safeArea, goldText, gemText, introduce, scrollRect, contentMoveSpeed,
          contentMoveTime, contentMoveEase, varnokRoadItem, progressSlider, paddingLeftSize, varnokStar,
          varnokStarText, goToCenterLeft, goToCenterRight, Click_BuyGold, Click_BuyGem, Click_Introduce,
          Click_MoveToCenter, StopMoveToCenter, OnScrollValueChange)

void VarnokRoadPanel::OnCreated() {
    varnokStar->SetActive(true);
    SwitchAll({goToCenterLeft, goToCenterRight, introduce}, false);
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {this, &VarnokRoadPanel::ShowBalances});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &VarnokRoadPanel::OnReconnected});
}

void VarnokRoadPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // Kept across the base call; Refresh may still move the road when the stars have changed.
    const auto place = scrollRect->content->anchoredPosition;
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    scrollRect->content->anchoredPosition = place;  // a traveller goes on where he was
    // A flag left from an earlier visit would make Hide ask for the avatar list again.
    refreshOnClose = false;
    // Measured before Refresh, since UpdateProgress places the road through CenteredX, which needs
    // it.
    halfViewWidth = safeArea->LocalRect().width * 0.5f;
    Refresh();
    if (UserSettingManager::Current->IsTutorialVarnokRoadDone || !FindClaimable()) return;
    if (GameManager::Instance) GameManager::Instance->ShowLoading(true, 1, false);
    TutorialController::Instance->ShowSkipVarnokRoad();
    // ShowClaimHint looks for the reward once more, as the panel may be closed or the reward taken
    // in the meantime.
    CallAfter(0.4f, {this, &VarnokRoadPanel::ShowClaimHint});
}

/// The character is a new record.
void VarnokRoadPanel::OnReconnected() {
    if (playerData && NetworkManager::PlayerData) Refresh();
}

void VarnokRoadPanel::ShowBalances() {
    // The event may come before the first Refresh has set the record.
    if (!playerData) return;
    goldText->text = CommonUtils::FormatAmount(playerData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

// ---- The road

void VarnokRoadPanel::Refresh() {
    playerData = NetworkManager::PlayerData;
    const auto road = GameData::VarnokRoadRewardDatas.find(playerData->CID);
    rewards.clear();
    // A class without a road leaves the list empty; the steps below then show no stars and no
    // progress.
    if (road != GameData::VarnokRoadRewardDatas.end()) rewards = road->second;
    ShowBalances();
    if (shownCharacterId != playerData->Id) {
        shownCharacterId = playerData->Id;
        // No longer the count of the former character, so that the comparison below finds a
        // difference even when the new one has just as many stars.
        shownStar = -100;
        shownIndex = -1;
        BuildNodes();
    }
    UpdateNodeStates();
    if (shownStar != playerData->VarnokStarPoint) UpdateProgress();
}

void VarnokRoadPanel::BuildNodes() {
    const auto& content = scrollRect->content;
    FillRows(nodes, varnokRoadItem, content->object, rewards,
             [](VarnokRoadItem& node, const auto& reward) { node.Setup(reward); });
    // Its place is that of the first reward.
    content->size.x = 2 * paddingLeftSize + static_cast<float>(rewards.size()) * nodeWidth;
    // With a padding of 600 and ten rewards the road is 2 * 600 + 10 * 322 = 4420 wide and the
    // pivot is 600 / 4420, about 0.136, which is the left edge of the first reward.
    content->pivot.x = paddingLeftSize / content->size.x;
}

bool VarnokRoadPanel::IsReceived(std::size_t node) const {
    // A reward is known by its star count alone. Two on one road with the same count would both be
    // taken as received after one claim.
    return std::ranges::count(playerData->VarnokStarRewardReceived, rewards[node]->VarnokStar) > 0;
}

/// What was taken stays so, even if its stars are lost again.
void VarnokRoadPanel::UpdateNodeStates() {
    for (int i = 0; i < std::ssize(rewards); ++i) {
        const bool isReceived = IsReceived(i);
        // Rewards that are reached but not taken become claimable; those further on keep the look
        // that Setup gave them.
        if (isReceived || i <= playerData->IndexVarnokStarPassed) nodes[i]->SetReceivedState(isReceived);
    }
}

void VarnokRoadPanel::UpdateProgress() {
    const int last = rewards.empty() ? 0 : rewards.back()->VarnokStar;
    // Held within the road: when the last reward asks for 500 stars, a player with 620 is shown
    // 500.
    shownStar = std::clamp(playerData->VarnokStarPoint, 0, last);
    varnokStarText->text = std::to_string(shownStar);
    varnokStar->SetActive(shownStar > 0);
    shownIndex = playerData->IndexVarnokStarPassed;
    progressWidth = ProgressWidth();
    // The bar also covers the stretch before the first reward, which progressWidth leaves out. At
    // a width of 1 or less it vanishes altogether.
    progressSlider->size.x = progressWidth > 1 ? progressWidth + paddingLeftSize : 0;
    // Brings the head of the way to the middle of the view: half a view of 960 and a progress of
    // 1127 give -167.
    scrollRect->content->anchoredPosition.x = CenteredX();
    SwitchAll({goToCenterLeft, goToCenterRight}, false);
}

/// From the first reward's edge to the head of the way: in the middle of a reward that has just been reached.
float VarnokRoadPanel::ProgressWidth() const {
    const int count = static_cast<int>(rewards.size());
    const auto stars = [&](int node) { return static_cast<float>(rewards[node]->VarnokStar); };
    const auto shown = static_cast<float>(shownStar);
    // Must come before the branches below, which read rewards by index.
    if (count == 0) return 0;
    // From the last reward on the head rests in its middle: with ten rewards that is 9.5 * 322 =
    // 3059.
    if (shownIndex >= count - 1) return (static_cast<float>(count) - 0.5f) * nodeWidth;
    // The first half node is shared out over the stars of the first reward: 50 of 100 stars give
    // 50 * 161 / 100 = 80.5.
    if (shownIndex < 0) return shown * (nodeWidth / 2) / stars(0);
    // Star counts have to rise from reward to reward, or this divides by zero. With index 2,
    // rewards at 300 and 500 stars and 350 shown, the share is 0.25 and the width 161 + 2.25 * 322
    // = 885.5.
    const float share = (shown - stars(shownIndex)) / (stars(shownIndex + 1) - stars(shownIndex));
    return nodeWidth / 2 + (static_cast<float>(shownIndex) + share) * nodeWidth;
}

// ---- Scrolling

void VarnokRoadPanel::OnScrollValueChange() {
    // Without stars there is no marker to go back to, and UpdateProgress has switched off the
    // marker and both arrows.
    if (shownStar == 0) return;
    const auto place = [](const Ref<Object>& object) {
        object->Get<RectTransform>()->Refresh();  // the way may just have grown
        return object->Position().x;
    };
    // The arrow on the side where the marker has left the view takes its place. The marker's
    // position is read even while it is hidden, so it can come back; the right side is tested
    // first, so at most one arrow shows.
    const bool isBeyond = place(varnokStar) >= place(goToCenterRight);
    const bool isBehind = !isBeyond && place(varnokStar) <= place(goToCenterLeft);
    goToCenterRight->SetActive(isBeyond);
    goToCenterLeft->SetActive(isBehind);
    varnokStar->SetActive(!isBeyond && !isBehind);
}

void VarnokRoadPanel::Click_MoveToCenter() {
    // An older move would go on pulling at the same position.
    StopMoveToCenter();
    const auto& content = scrollRect->content;
    const float way = std::abs(CenteredX() - content->anchoredPosition.x);
    const auto move = [this, begin = content->anchoredPosition.x](float share) {
        // The goal is asked for at each step, so the move still ends in the right place when the
        // progress changes on the way.
        scrollRect->content->anchoredPosition.x = Mix(begin, CenteredX(), share);
    };
    // With the default values a way of 960 takes 0.5 seconds, one of 100 is raised to 0.3 and one
    // of 5000 is cut to 1.
    moveTween = Tween::Run(
        {this, move}, {.seconds = std::clamp(way / contentMoveSpeed, contentMoveTime.x, contentMoveTime.y),
                       .ease = contentMoveEase,
                       .onEnd = {this, &VarnokRoadPanel::OnMoveToCenterDone}});
}

// ---- Buttons

static void OpenShop(ShopTab tab, TextKey reason) {
    UiManager::Instance->ShowPopup<MonetizationPopup>(
        {.data = MonetizationPopupData{.shopTab = tab, .content = LocalizeSystem::GetText(reason)}});
}

void VarnokRoadPanel::Click_BuyGold() { OpenShop(ShopTab::Gold_Pack, StringKey::Need_more_gold); }

void VarnokRoadPanel::Click_BuyGem() { OpenShop(ShopTab::Gem_Top_Up, StringKey::Need_more_gem); }

void VarnokRoadPanel::Click_Introduce() { introduce->SetActive(true); }

// ---- Closing

void VarnokRoadPanel::Hide(Any result) {
    // Only after an avatar was claimed does closing wait for the server; OnRefreshReply then
    // closes through the base class, without coming back here.
    if (!refreshOnClose) return GamePopup::Hide(std::move(result));
    GameManager::ShowLoading(true);
    SaveLoadData::RecordPlayerProgress();
    NetworkManager::Instance->SendDataToServer(NetworkKey::AvatarList, nullptr,
                                               {this, &VarnokRoadPanel::OnRefreshReply}, 5, 1);
}

void VarnokRoadPanel::OnRefreshReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) {
        // The panel stays open and refreshOnClose stays set, so the next attempt to close asks
        // again.
        PlayOpening();
        return NetworkManager::ShowErrorPopup(key, resultCode);
    }
    refreshOnClose = false;
    GamePopup::Hide(nullptr);
}

// ---- The first time

Ref<VarnokRoadItem> VarnokRoadPanel::FindClaimable() const {
    // Goes back from the last reward reached to the first one not taken: at index 4, with 3 and 4
    // taken, it finds node 2. The type is signed, so that an index of -1, an empty road or a road
    // taken to its start ends below zero and gives none.
    auto node = std::min<std::ptrdiff_t>(playerData->IndexVarnokStarPassed, std::ssize(rewards) - 1);
    while (node >= 0 && IsReceived(node)) --node;
    return node < 0 ? nullptr : nodes[node];
}

void VarnokRoadPanel::ShowClaimHint() {
    GameManager::ShowLoading(false);
    auto& tutorial = *TutorialController::Instance;
    hintedNode = FindClaimable();
    if (!hintedNode || !object->IsActive()) return tutorial.HideSkipVarnokRoad();
    tutorial.PointAt(hintedNode->object->Find("Card"), {420, 760}, StringKey::Click_receiveVarnokRoad, 6,
                     {this, &VarnokRoadPanel::OnClaimHintClicked}, 5);
}

void VarnokRoadPanel::OnClaimHintClicked() {
    // The hint counts as done with the click, whatever the server answers to the claim.
    UserSettingManager::Current->IsTutorialVarnokRoadDone = true;
    TutorialController::Instance->HideSkipVarnokRoad();
    hintedNode->Click_ShowPopupGift();
}
