#include "game/lobby/lobby_panel.h"

#include "engine/application.h"
#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/lobby/main_menu_ui.h"
#include "game/net/network_manager.h"
#include "game/player/take_avatar_controller.h"
#include "game/startup/firebase_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/setting_panel.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(LobbyPanel, avatarBg, avatarBgColors, avatarIcon, classIcon, nicknameText, levelText, expText,
          expSlider, rankIcon, goldText, gemText, giftCodeButton, environments, playerAvatar,
          loadingPlayerIcon, gameModeText, gameModeDetail, gameModeIcon, indicatorVarnokRoad,
          indicatorCharacter, indicatorGameMode, indicatorInventory, indicatorMailbox, indicatorMessage,
          indicatorFriend, indicatorShop, indicatorDailyLogin, indicatorQuest, indicatorNewDayQuest,
          indicatorRace, achiveImage, Click_AutoMatching, Click_CharacterRoom, Click_ChangeCharacter,
          Click_SelectGameMode, Click_Inventory, Click_Shop, Click_BuyGold, Click_BuyGem, Click_Quest,
          Click_DailyLogin, Click_OpenMailbox, Click_Chat, Click_Friend, Click_Rank, Click_Race,
          Click_VarnokRoad, Click_GiftCodeBox, Click_Setting)

namespace {

constexpr float replySeconds = 5;
constexpr float mailPauseSeconds = 60;  // before the first look at the mail, if nothing is known to be new
constexpr const char* dateFormat = "yyyy-MM-dd HH:mm:ss";

// A quest pays at one half, three quarters and all of its goal.
bool IsClaimable(const Data21& quest) {
    if (quest.Condition <= 0) return false;
    if (quest.S == 0 && quest.L == 0) return quest.Condition == quest.Parameter;
    return static_cast<float>(quest.Parameter) / quest.Condition >= (quest.S + 2) * 0.25f;
}

}  // namespace

void LobbyPanel::OnCreated() {
    GameEventHub::Register(GameEvent::Have_New_Friend, {this, &LobbyPanel::RefreshFriendDot});
    GameEventHub::Register(GameEvent::Have_New_Incoming_Friend_Request,
                           {this, &LobbyPanel::RefreshFriendDot});
    GameEventHub::Register(GameEvent::Language_Changed, {this, &LobbyPanel::Refresh});
    GameEventHub::Register(GameEvent::Firebase_Remote_Config_Changed, {this, &LobbyPanel::RefreshGiftCode});
    GameEventHub::Register(GameEvent::Have_New_Directed_Message, {this, &LobbyPanel::ShowMessageDot});
    GameEventHub::Register(GameEvent::Have_Directed_Message_Not_Read, {this, &LobbyPanel::ShowMessageDot});
    GameEventHub::Register(GameEvent::Receive_Close, {this, [this] { Hide(nullptr); }});
    GameEventHub::Register(GameEvent::Claim_Quest, {this, &LobbyPanel::RefreshQuestDots});
    GameEventHub::Register(GameEvent::Change_Character_Done, {this, [] { isQuestBadgeArmed = true; }});
    if (environments) UiManager::PlaceStage(environments);
    indicatorMailbox->SetActive(false);
    indicatorFriend->SetActive(false);
    indicatorMessage->SetActive(SaveLoadData::Data.HaveChatMessageNotRead);
}

void LobbyPanel::OnEnabled() {
    const auto& player = NetworkManager::PlayerData;
    const bool isNew = !characterData || !player || characterData->Id != player->Id;
    CallEvery(RemoteConfigManager::Config->TRGMD, IsMailRefreshNeeded || isNew ? 0 : mailPauseSeconds,
              {this, &LobbyPanel::CheckMail});
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {this, &LobbyPanel::RefreshBalances});
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetMainCameraVisible(false);
}

void LobbyPanel::OnDisabled() {
    CancelCalls({this, &LobbyPanel::CheckMail});
    GameEventHub::Unregister(GameEvent::Gold_Gem_Currency_Changed, {this, &LobbyPanel::RefreshBalances});
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetMainCameraVisible(true);
}

void LobbyPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    Refresh();
    StartEntryChain();
    RefreshQuestDots();
    ShowExpMultiplier();
    ShowPreviousRankMedals();
    RefreshGiftCode();
}

void LobbyPanel::OnRevealed(Any) {
    RefreshMailDots();
    Refresh();
    RefreshQuestDots();
}

// ---- What it shows

void LobbyPanel::Refresh() {
    if (!NetworkManager::PlayerData) return;
    Application::frameRate = UserSettingManager::Current->GraphicQuality > 1 ? 60 : 30;
    const bool isSameHero = characterData == NetworkManager::PlayerData;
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
    auto& indicators = SaveLoadData::Data.IndicatorOfCharacter[character.Id];
    if (!indicators) indicators = Share(IndicatorData{.PlayerId = character.Id});
    indicatorData = indicators;
    indicatorVarnokRoad->SetActive(indicatorData->IsShowIndicatorVarnokRoad);
    indicatorCharacter->SetActive(indicatorData->IsShowIndicatorCharacter);
    indicatorGameMode->SetActive(indicatorData->IsShowIndicatorGamemode);
    indicatorInventory->SetActive(indicatorData->IsShowIndicatorInventory);
    const auto& shop = NetworkManager::Instance->ShopRespondData;
    indicatorShop->SetActive(shop && shop->NumberItemFreeInShop > 0);
    if (!isSameHero) RefreshHero();
}

void LobbyPanel::RefreshHero() {
    avatarIcon->object->SetActive(false);
    const auto avatar =
        characterData->AV ? GameData::AvatarDatas.find(characterData->AV->SAI) : GameData::AvatarDatas.end();
    if (avatar != GameData::AvatarDatas.end()) LoadPlayerAvatarAsync(avatar->second);

    playerAvatar->ClearAvatarParts(true);
    loadingPlayerIcon->SetActive(true);
    playerAvatar->LoadCharacter(characterData, {this, [this] { loadingPlayerIcon->SetActive(false); }});
}

Task<> LobbyPanel::LoadPlayerAvatarAsync(Shared<AvatarData> avatar) {
    if (!TakeAvatarController::Instance) co_return;
    const auto taking = TakeAvatarController::Instance->GetAvatarTexture(avatar);
    const auto portrait = co_await taking;
    if (!portrait || !avatarIcon) co_return;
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

void LobbyPanel::RefreshGiftCode() { giftCodeButton->SetActive(FirebaseManager::Config.EnableGiftCode); }

void LobbyPanel::RefreshMailDots() {
    if (indicatorData) indicatorInventory->SetActive(indicatorData->IsShowIndicatorInventory);
}

void LobbyPanel::RefreshFriendDot() {
    const auto& saved = SaveLoadData::Data;
    indicatorFriend->SetActive(saved.IsShowIndicatorNewFriend || saved.IsShowIndicatorNewFriendRequest);
}

void LobbyPanel::ShowMessageDot() { indicatorMessage->SetActive(true); }

void LobbyPanel::RefreshQuestDots() {
    indicatorQuest->SetActive(false);
    indicatorNewDayQuest->SetActive(false);
    const auto& quests = NetworkManager::Instance->DailyQuestRespondData;
    if (!quests || quests->ITQ.empty()) return;
    const auto isUntouched = [](const auto& quest) { return quest->Parameter == 0; };
    if (isQuestBadgeArmed && std::ranges::all_of(quests->ITQ, isUntouched))
        return indicatorNewDayQuest->SetActive(true);
    indicatorQuest->SetActive(
        std::ranges::any_of(quests->ITQ, [](const auto& quest) { return IsClaimable(*quest); }));
}

void LobbyPanel::CheckMail() {
    NetworkManager::Instance->SendDataToServer(NetworkKey::MailList, nullptr,
                                               {this, &LobbyPanel::OnMailListReply}, replySeconds, 1);
}

void LobbyPanel::OnMailListReply(int key, int) {
    NetworkManager::Instance->RemoveResponseHandler(key, {this, &LobbyPanel::OnMailListReply});
    RefreshMailDots();
}

// ---- On entry

void LobbyPanel::StartEntryChain() {
    DateTime checked;
    const auto today = NetworkManager::GetServerTime().Date();
    CommonUtils::TryParseDate(SaveLoadData::Data.lastDateCheckRankingLobby, checked);
    if (RemoteConfigManager::Config->EFR && (today - checked).TotalDays() >= 1) CheckRankingDaily();
}

void LobbyPanel::CheckRankingDaily() {
    SaveLoadData::Data.lastDateCheckRankingLobby =
        NetworkManager::GetServerTime().Date().ToString(dateFormat);
    auto& network = *NetworkManager::Instance;
    network.SendDataToServer(NetworkKey::RankingConfig, nullptr, {}, replySeconds, 1);
    network.SendDataToServer(NetworkKey::PreviousRanks, nullptr, {this, &LobbyPanel::OnPreviousRankReply},
                             replySeconds, 1);
}

void LobbyPanel::OnPreviousRankReply(int key, int resultCode) {
    NetworkManager::Instance->RemoveResponseHandler(key, {this, &LobbyPanel::OnPreviousRankReply});
    if (resultCode == 0) ShowPreviousRankMedals();
}

void LobbyPanel::ShowPreviousRankMedals() {
    const auto& ranks = NetworkManager::Instance->PreviousRankRespondData;
    const std::size_t count = ranks && RemoteConfigManager::Config->EFR ? ranks->lstPreviousRank.size() : 0;
    for (std::size_t i = 0; i < achiveImage.size(); ++i) {
        achiveImage[i]->object->SetActive(i < count);
        if (i < count) achiveImage[i]->sprite = Texture::Load(ranks->lstPreviousRank[i]->achiveIcon);
    }
}

void LobbyPanel::ShowExpMultiplier() {
    const int matches = SaveLoadData::Data.TotalMatchInDay;
    expText->text = matches <= 10   ? "2x EXP"
                    : matches <= 20 ? "1.5x EXP"
                    : matches <= 30 ? "1x EXP"
                    : matches <= 40 ? "0.5x EXP"
                                    : "";
}

// ---- The doors

void LobbyPanel::SayComingSoon() {
    SoundManager::PlaySfx(SoundId::click_button);
    ToastManager::Show(LocalizeSystem::GetText(StringKey::Toast_coming_soon), 1.5f);
}

void LobbyPanel::Click_ChangeCharacter() { SayComingSoon(); }

void LobbyPanel::Click_Quest() {
    isQuestBadgeArmed = true;
    SayComingSoon();
}

void LobbyPanel::Click_DailyLogin() {
    indicatorDailyLogin->SetActive(false);
    SayComingSoon();
}

void LobbyPanel::Click_Chat() {
    indicatorMessage->SetActive(false);
    SaveLoadData::Data.HaveChatMessageNotRead = false;
    SayComingSoon();
}

void LobbyPanel::Click_VarnokRoad() {
    indicatorVarnokRoad->SetActive(false);
    if (indicatorData) indicatorData->IsShowIndicatorVarnokRoad = false;
    SayComingSoon();
}

void LobbyPanel::Click_Setting() {
    SoundManager::PlaySfx(SoundId::click_button);
    UiManager::Instance->ShowPopup<SettingPanel>();
}
