#include "game/lobby/lobby_panel.h"

#include "engine/application.h"
#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/characters/change_character_panel.h"
#include "game/characters/character_information_panel.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_popup.h"
#include "game/events/race_system.h"
#include "game/events/ranking_popup.h"
#include "game/events/varnok_road_panel.h"
#include "game/inventory/inventory_panel.h"
#include "game/lobby/lobby_offers.h"
#include "game/lobby/main_menu_ui.h"
#include "game/lobby/match_search.h"
#include "game/match/reconnect_popup.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/player/take_avatar_controller.h"
#include "game/rewards/daily_login_panel.h"
#include "game/rewards/daily_quest_popup.h"
#include "game/rewards/gift_code_popup.h"
#include "game/rewards/mailbox_popup.h"
#include "game/rooms/select_game_mode_panel.h"
#include "game/settings/setting_panel.h"
#include "game/shop/monetization_popup.h"
#include "game/shop/shop_panel.h"
#include "game/social/chat_popup.h"
#include "game/social/friend_manager.h"
#include "game/social/friend_panel.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/rewards.h"

COMPONENT(LobbyPanel, avatarBg, avatarBgColors, avatarIcon, classIcon, nicknameText, levelText, expText,
          expSlider, rankIcon, goldText, gemText, giftCodeButton, environments, playerAvatar,
          loadingPlayerIcon, gameModeText, gameModeDetail, gameModeIcon, buttonAutoMatch, buttonInventory,
          search, indicatorVarnokRoad, indicatorCharacter, indicatorGameMode, indicatorInventory,
          indicatorMailbox, indicatorMessage, indicatorFriend, indicatorShop, indicatorDailyLogin,
          indicatorQuest, indicatorNewDayQuest, indicatorRace, achiveImage, offers, Click_AutoMatching,
          Click_CharacterRoom, Click_ChangeCharacter, Click_SelectGameMode, Click_Inventory, Click_Shop,
          Click_BuyGold, Click_BuyGem, Click_Quest, Click_DailyLogin, Click_OpenMailbox, Click_Chat,
          Click_Friend, Click_Rank, Click_Race, Click_VarnokRoad, Click_GiftCodeBox, Click_Setting)

namespace {

constexpr float replySeconds = 5;
constexpr float mailPauseSeconds = 60;  // before the first look at the mail, if nothing is known to be new
constexpr int guestLogin = 2;           // SaveLoadData::LastLoginType

void Say(const std::string& text) { ToastManager::Show(text, 1.5f); }

/// While a match is searched the doors stay closed and say so.
bool MayEnter(StringKey whileMatching = StringKey::Toast_cannot_go_character_while_find_match) {
    if (LobbyPanel::IsAutoMatching) Say(LocalizeSystem::GetText(whileMatching));
    return !LobbyPanel::IsAutoMatching;
}

}  // namespace

void LobbyPanel::OnCreated() {
    GameEventHub::Register(GameEvent::Have_New_Friend, {this, &LobbyPanel::RefreshFriendDot});
    GameEventHub::Register(GameEvent::Have_New_Incoming_Friend_Request,
                           {this, &LobbyPanel::RefreshFriendDot});
    GameEventHub::Register(GameEvent::Language_Changed, {this, &LobbyPanel::Refresh});
    GameEventHub::Register(GameEvent::Firebase_Remote_Config_Changed, {this, &LobbyPanel::RefreshGiftCode});
    GameEventHub::Register(GameEvent::Have_Directed_Message_Not_Read, {this, &LobbyPanel::RefreshMessageDot});
    GameEventHub::Register(GameEvent::Fee_Gold_Join_Race, {this, &LobbyPanel::ShowGoldAfterFee});
    GameEventHub::Register(GameEvent::Number_Item_Free_Changed, {this, &LobbyPanel::RefreshIndicators});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &LobbyPanel::Refresh});
    GameEventHub::Register(GameEvent::Claim_Quest, {this, &LobbyPanel::RefreshQuestDots});
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {this, &LobbyPanel::RefreshBalances});
    GameEventHub::Register(GameEvent::Change_Character_Done, {this, [] { isQuestBadgeArmed = true; }});
    if (environments) UiManager::PlaceStage(environments);
    indicatorMailbox->SetActive(false);
    RefreshFriendDot();
    RefreshMessageDot();
}

void LobbyPanel::OnEnabled() {
    const auto& player = NetworkManager::PlayerData;
    const bool isNew = !characterData || !player || characterData->Id != player->Id;
    CallEvery(RemoteConfigManager::Config->TRGMD, IsMailRefreshNeeded || isNew ? 0 : mailPauseSeconds,
              {this, &LobbyPanel::CheckMail});
}

void LobbyPanel::OnDisabled() {
    CancelCalls({this, &LobbyPanel::CheckMail});
    if (TutorialController::isLobbyVarnokRoadHintShown)
        TutorialController::Instance->HideLobbyVarnokRoadHint();
}

void LobbyPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    Refresh();
    search->ResetMatchmakingUi();
    search->RequestPenanceInfo();
    StartEntryChain();
    RefreshQuestDots();
    ShowPostMatchPopups();
    if (GameManager::Instance) GameManager::Instance->LoadGameplayData();
    const auto& saved = SaveLoadData::Data;
    if (saved.LastLoginType != guestLogin && !saved.IsSignedUpFriendService)
        FriendManager::SignUpFriendService();
    ShowExpMultiplier();
    offers->ChooseOffers();
    ShowTutorialHints();
    ShowPreviousRankMedals();
    RefreshRaceDot();
    RefreshGiftCode();
}

void LobbyPanel::OnRevealed(Any) {
    RefreshMailDots();
    RefreshMessageDot();
    Refresh();
    ShowPostMatchPopups();
    RefreshQuestDots();
    offers->BeginAgain();
    ShowTutorialHints();
    RefreshRaceDot();
    CheckRaceOnReveal();
}

// ---- What it shows of the player

void LobbyPanel::Refresh() {
    if (!NetworkManager::PlayerData) return;
    Application::frameRate = UserSettingManager::Current->GraphicQuality > 1 ? 60 : 30;
    characterData = NetworkManager::PlayerData;
    const auto& character = *characterData;

    nicknameText->text = character.N;
    levelText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level), character.CurrentCharacterLevel);
    expSlider->SetValue(character.IsMaxCharacterLevel || character.TargetExpNextLevel <= 0
                            ? 1
                            : static_cast<float>(character.CurrentExp) / character.TargetExpNextLevel);
    if (const auto look = GameData::ClassDatas.find(character.CID); look != GameData::ClassDatas.end())
        classIcon->sprite = Texture::Load(look->second->classIconSprite);
    if (character.CID >= 1 && character.CID <= avatarBgColors.size())
        avatarBg->color = avatarBgColors[character.CID - 1];
    const auto medal = GameData::VarnokMedalIcons.find(GameData::GetMedalIndex(character.VarnokStarPoint));
    rankIcon->SetEnabled(medal != GameData::VarnokMedalIcons.end());
    if (rankIcon->IsEnabled()) rankIcon->sprite = Texture::Load(medal->second);

    RefreshBalances();
    RefreshGameMode();
    RefreshIndicators();
    RefreshHero();
    if (UserSettingManager::Current->IsTutorialInventoryDone) ShowRoadHint();
}

void LobbyPanel::RefreshIndicators() {
    const auto& indicators = Indicators();
    indicatorVarnokRoad->SetActive(indicators.IsShowIndicatorVarnokRoad);
    indicatorCharacter->SetActive(indicators.IsShowIndicatorCharacter);
    indicatorGameMode->SetActive(indicators.IsShowIndicatorGamemode);
    indicatorInventory->SetActive(indicators.IsShowIndicatorInventory);
    const auto& network = *NetworkManager::Instance;
    indicatorShop->SetActive(network.ShopRespondData && network.ShopRespondData->NumberItemFreeInShop > 0);
    indicatorDailyLogin->SetActive(std::ssize(network.DailyLoginReceivedDays) < network.DailyLoginDay);
}

void LobbyPanel::RefreshHero() {
    const auto avatar =
        characterData->AV ? GameData::AvatarDatas.find(characterData->AV->SAI) : GameData::AvatarDatas.end();
    if (avatar == GameData::AvatarDatas.end()) {
        avatarIcon->object->SetActive(false);
    } else {
        LoadPlayerAvatarAsync(avatar->second);
    }
    loadingPlayerIcon->SetActive(!playerAvatar->CurrentAvatarData());
    playerAvatar->LoadCharacter(characterData, {this, [this] { loadingPlayerIcon->SetActive(false); }});
}

Task<> LobbyPanel::LoadPlayerAvatarAsync(Shared<AvatarData> avatar) {
    if (!TakeAvatarController::Instance) co_return;
    avatarIcon->object->SetActive(false);
    const auto taking = TakeAvatarController::Instance->GetAvatarTexture(avatar);
    const auto portrait = co_await taking;
    if (!portrait || characterData->AV->SAI != avatar->Id) co_return;
    avatarIcon->sprite = portrait;
    avatarIcon->object->SetActive(true);
}

void LobbyPanel::RefreshGameMode() {
    auto& mode = SaveLoadData::Data.LastGameModePlay;
    auto found = GameData::GameModeDatas.find(mode);
    if (found == GameData::GameModeDatas.end() ||
        characterData->CurrentCharacterLevel < found->second->levelUnlock) {
        mode = GameMode::TEAM_DEATH;
        found = GameData::GameModeDatas.find(mode);
    }
    GameManager::CurrentGameMode = mode;
    gameModeText->text = LocalizeSystem::GetGameModeName(mode);
    gameModeDetail->text = LocalizeSystem::GetGameModeDescriptions(mode).brief;
    if (found != GameData::GameModeDatas.end()) gameModeIcon->sprite = Texture::Load(found->second->icon);
}

void LobbyPanel::RefreshBalances() {
    if (!characterData) return;
    goldText->text = CommonUtils::FormatAmount(characterData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

void LobbyPanel::ShowGoldAfterFee() {
    if (const auto& fee = NetworkManager::Instance->RaceRewardRespondData)
        goldText->text = CommonUtils::FormatAmount(fee->gold);
}

void LobbyPanel::ShowExpMultiplier() {
    const auto factor = ExperienceFactorText(SaveLoadData::Data.TotalMatchInDay);
    expText->text = factor.empty() ? "" : factor + "x EXP";
}

void LobbyPanel::RefreshGiftCode() { giftCodeButton->SetActive(FirebaseManager::Config.EnableGiftCode); }

// ---- The way into a match

void LobbyPanel::Click_AutoMatching() {
    if (search->IsPenalized())
        return UiManager::Instance->ShowPopup<ConfirmPopup>(
            {.data =
                 ConfirmPopupData{.content = LocalizeSystem::GetText(StringKey::Player_penance_find_match)}});
    const auto check = CheckEquipmentForMatch(*characterData);
    check.code == 0 ? ToggleAutoMatch() : ShowUnfitEquipment(check);
}

void LobbyPanel::ToggleAutoMatch() { search->Toggle(); }

void LobbyPanel::CancelAutoMatch() { search->Cancel(); }

DateTime LobbyPanel::StartOfMatch(const Respond29& room) {
    const auto& network = *NetworkManager::Instance;
    if (network.CurrentRoomState == RoomState::Playing) return network.MatchStartTime;
    return NetworkManager::UnixMsToDateTime(static_cast<double>(room.TS));
}

// ---- The doors

void LobbyPanel::SayComingSoon() { Say(LocalizeSystem::GetText(StringKey::Toast_coming_soon)); }

/// After a match the inventory is fetched anew first.
void LobbyPanel::EnterWithInventory(std::string door) {
    inventoryDoor = std::move(door);
    if (!characterData->IsNeedCheckInventoryDataFromServer) return OpenDoor();
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Inventory, nullptr,
                                               {this, &LobbyPanel::OnInventoryReply}, replySeconds, 1);
}

void LobbyPanel::OpenDoor() {
    if (inventoryDoor != "GoToInventory") return CharacterInformationPanel::Open(CharacterInfoTab::Detail);
    indicatorInventory->SetActive(false);
    Indicators().IsShowIndicatorInventory = false;
    UiManager::Instance->ShowPopup<InventoryPanel>();
}

void LobbyPanel::OnInventoryReply(int, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode == 0) return OpenDoor();
    if (resultCode != NetworkManager::ServerNotRespondCode) return;
    if (UiManager::Instance->IsShowing<ReconnectPopup>()) return;
    FirebaseManager::LogEvent("reconnect_show", "reconnect_show", "LobbyPanel " + inventoryDoor);
    UiManager::Instance->ShowPopup<ReconnectPopup>();
}

void LobbyPanel::Click_CharacterRoom() {
    if (MayEnter()) EnterWithInventory("GoToCharacterRoom");
}

void LobbyPanel::Click_ChangeCharacter() {
    if (MayEnter(StringKey::Toast_cannot_change_character_while_find_match))
        UiManager::Instance->ShowPopup<ChangeCharacterPanel>();
}

void LobbyPanel::Click_SelectGameMode() {
    if (!MayEnter(StringKey::Toast_cannot_change_character_while_find_match)) return;
    indicatorGameMode->SetActive(false);
    Indicators().IsShowIndicatorGamemode = false;
    UiManager::Instance->ShowPopup<SelectGameModePanel>();
}

void LobbyPanel::Click_Inventory() {
    if (MayEnter(StringKey::Toast_cannot_go_inventory_while_find_match)) GoToInventory();
}

void LobbyPanel::Click_Shop() {
    if (MayEnter()) UiManager::Instance->ShowPopup<ShopPanel>();
}

void LobbyPanel::Click_BuyGold() { MonetizationPopup::Open(ShopTab::Gold_Pack); }

void LobbyPanel::Click_BuyGem() { MonetizationPopup::Open(ShopTab::Gem_Top_Up); }

void LobbyPanel::Click_Quest() {
    isQuestBadgeArmed = true;
    UiManager::Instance->ShowPopup<DailyQuestPopup>();
}

void LobbyPanel::Click_DailyLogin() {
    if (!MayEnter()) return;
    indicatorDailyLogin->SetActive(false);
    UiManager::Instance->ShowPopup<DailyLoginPanel>();
}

void LobbyPanel::Click_OpenMailbox() {
    UiManager::Instance->ShowPopup<MailboxPopup>({.closeCallback = {this, &LobbyPanel::RefreshMailDots}});
}

void LobbyPanel::Click_Chat() {
    SaveLoadData::Data.HaveChatMessageNotRead = false;
    RefreshMessageDot();
    UiManager::Instance->ShowPopup<ChatPopup>({.closeCallback = {this, &LobbyPanel::RefreshMessageDot}});
}

void LobbyPanel::Click_Friend() {
    if (MayEnter()) UiManager::Instance->ShowPopup<FriendPanel>();
}

void LobbyPanel::Click_Rank() {
    if (!MayEnter()) return;
    RemoteConfigManager::Config->EFR ? UiManager::Instance->ShowPopup<RankingPopup>() : SayComingSoon();
}

void LobbyPanel::Click_Race() {
    auto& race = *RaceSystem::Instance;
    race.showIndicator = false;
    RefreshRaceDot();
    if (!RemoteConfigManager::Config->EFRACE) return SayComingSoon();
    if (race.isJoined && race.joinedName != characterData->N)
        return Say(LocalizeSystem::GetText(StringKey::Toast_not_character_race));
    if (race.isJoined) return UiManager::Instance->ShowPopup<RacePopup>();
    if (characterData->CurrentCharacterLevel < raceLevel)
        return Say(
            Format(LocalizeSystem::GetText(StringKey::Toast_level_open_feature_receive_item), raceLevel));
    CheckShowInformLobbyManager::Instance->ShowRaceIsComing();
}

void LobbyPanel::Click_VarnokRoad() {
    if (!MayEnter()) return;
    if (TutorialController::isLobbyVarnokRoadHintShown)
        TutorialController::Instance->HideLobbyVarnokRoadHint();
    indicatorVarnokRoad->SetActive(false);
    UiManager::Instance->ShowPopup<VarnokRoadPanel>(
        {.loadPopupDone = {this, [this] { Indicators().IsShowIndicatorVarnokRoad = false; }}});
}

void LobbyPanel::Click_GiftCodeBox() {
    if (MayEnter()) UiManager::Instance->ShowPopup<GiftCodePopup>();
}

void LobbyPanel::Click_Setting() {
    if (MayEnter()) UiManager::Instance->ShowPopup<SettingPanel>();
}
