/*
 * Draws the lobby's home screen from the player's data and guards the ways out of it. Refresh
 * takes the current player record into characterData, on which most other methods rely, and passes
 * it on to the plate, the balances, the game mode and the hero. The Click methods open popups,
 * many of them only while no match is searched, and the way to the inventory or the character may
 * first wait for a server reply. The battle button goes through a tap filter, a penalty check and
 * an equipment check before the search is toggled. Dots, hints, offers, entry popups and the
 * search itself are left to helper components.
 */
#include "game/lobby/lobby_panel.h"

#include "engine/application.h"
#include "engine/data/format.h"
#include "engine/time/time.h"
#include "game/characters/change_character_panel.h"
#include "game/characters/character_information_panel.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/data/inventory_records.h"
#include "game/data/ranking_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_popup.h"
#include "game/events/race_system.h"
#include "game/events/ranking_popup.h"
#include "game/events/varnok_road_panel.h"
#include "game/inventory/inventory_panel.h"
#include "game/lobby/lobby_dots.h"
#include "game/lobby/lobby_entry.h"
#include "game/lobby/lobby_hints.h"
#include "game/lobby/lobby_offers.h"
#include "game/lobby/match_search.h"
#include "game/lobby/player_plate.h"
#include "game/net/network_manager.h"
#include "game/results/scoreboard_panel.h"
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
#include "game/startup/reconnect_popup.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/rewards.h"

COMPONENT(LobbyPanel, plate, dots, hints, entry, search, offers, goldText, gemText, giftCodeButton,
          environments, playerAvatar, loadingPlayerIcon, gameModeText, gameModeDetail, gameModeIcon,
          Click_AutoMatching, Click_CharacterRoom, Click_ChangeCharacter, Click_SelectGameMode,
          Click_Inventory, Click_Shop, Click_BuyGold, Click_BuyGem, Click_Quest, Click_DailyLogin,
          Click_OpenMailbox, Click_Chat, Click_Friend, Click_Rank, Click_Race, Click_VarnokRoad,
          Click_GiftCodeBox, Click_Setting)

namespace {

constexpr float replySeconds = 5;
constexpr int guestLogin = 2;  // SaveLoadData::LastLoginType
// Five milliseconds: a remainder this small, or below zero, already counts as run out.
constexpr auto expired = TimeSpan::FromMicroseconds(5000);

/// While a match is searched the doors stay closed and say so.
bool MayEnter(TextKey whileMatching = StringKey::Toast_cannot_go_character_while_find_match) {
    if (LobbyPanel::IsAutoMatching) ToastManager::Say(whileMatching);
    return !LobbyPanel::IsAutoMatching;
}

}  // namespace

void LobbyPanel::OnCreated() {
    GameEventHub::Register(GameEvent::Language_Changed, {this, &LobbyPanel::Refresh});
    GameEventHub::Register(GameEvent::Firebase_Remote_Config_Changed, {this, &LobbyPanel::RefreshGiftCode});
    // The race fee has its own handler because the new amount is read from the race reply, not
    // from characterData.
    GameEventHub::Register(GameEvent::Fee_Gold_Join_Race, {this, &LobbyPanel::ShowGoldAfterFee});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &LobbyPanel::Refresh});
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {this, &LobbyPanel::RefreshBalances});
    if (environments) UiManager::PlaceStage(environments);
}

void LobbyPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // The last argument of the caller is ignored; the base class is given false in every case.
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    // This comes first because it sets characterData, which is read further down and by the click
    // handlers.
    Refresh();
    search->ResetMatchmakingUi();
    search->RequestPenanceInfo();
    entry->Begin();
    dots->RefreshQuests();
    entry->ShowPostMatchPopups();
    if (GameManager::Instance) GameManager::Instance->LoadGameplayData();
    // The next match begins with what the last one has brought.
    if (characterData && characterData->IsNeedCheckInventoryDataFromServer)
        NetworkManager::Instance->SendDataToServer(NetworkKey::Inventory, nullptr, {}, replySeconds, 1);
    const auto& saved = SaveLoadData::Data;
    // Guests are left out, and whoever has signed up once is not signed up again.
    if (saved.LastLoginType != guestLogin && !saved.IsSignedUpFriendService)
        FriendManager::SignUpFriendService();
    offers->ChooseOffers();
    hints->Show();
    dots->RefreshRace();
    RefreshGiftCode();
}

/// Another hero may have been chosen above it, also with a dialog in between.
void LobbyPanel::OnEnabled() { Refresh(); }

// Runs when the lobby comes to the front again. Unlike Show it leaves the search and its penalty
// alone, starts the offers from the first one and lets the entry go on instead of beginning it
// anew.
void LobbyPanel::OnRevealed(Any) {
    dots->RefreshMail();
    dots->RefreshMessages();
    dots->RefreshQuests();
    dots->RefreshRace();
    entry->ShowPostMatchPopups();
    offers->BeginAgain();
    hints->Show();
    entry->GoOn();
}

// ---- What it shows of the player

void LobbyPanel::Refresh() {
    // Before a character exists there is nothing to draw, and characterData stays as it was.
    if (!NetworkManager::PlayerData) return;
    // Quality 0 and 1 run at 30 frames a second, 2 and above at 60.
    Application::frameRate = UserSettingManager::Current->GraphicQuality > 1 ? 60 : 30;
    // Has to be set before the calls below, as RefreshGameMode reads the level from it without a
    // null check.
    characterData = NetworkManager::PlayerData;
    plate->Show(*characterData);
    dots->Refresh();
    RefreshBalances();
    RefreshGameMode();
    RefreshHero();
    if (UserSettingManager::Current->IsTutorialInventoryDone) hints->ShowRoad();
}

void LobbyPanel::RefreshHero() {
    // The loading sign is for an empty stage only: while an avatar is already there, it stays in
    // view without the sign until the new one is loaded.
    loadingPlayerIcon->SetActive(!playerAvatar->CurrentAvatarData());
    playerAvatar->LoadCharacter(characterData, {this, [this] { loadingPlayerIcon->SetActive(false); }});
}

void LobbyPanel::RefreshGameMode() {
    // A reference, not a copy: the fallback below also overwrites the saved choice.
    auto& mode = SaveLoadData::Data.LastGameModePlay;
    auto found = GameData::GameModeDatas.find(mode);
    if (found == GameData::GameModeDatas.end() ||
        characterData->CurrentCharacterLevel < found->second->levelUnlock) {
        // A mode that is not in the table, or that the character's level does not reach, gives way
        // to TEAM_DEATH. With levelUnlock 10, a character of level 8 falls back and one of level
        // 10 keeps the mode.
        mode = GameMode::TEAM_DEATH;
        found = GameData::GameModeDatas.find(mode);
    }
    GameManager::CurrentGameMode = mode;
    gameModeText->text = LocalizeSystem::GetGameModeName(mode);
    gameModeDetail->text = LocalizeSystem::GetGameModeDescriptions(mode).brief;
    // The fallback may be absent from the table too; then the former icon stays.
    if (found != GameData::GameModeDatas.end()) gameModeIcon->sprite = Texture::Load(found->second->icon);
}

void LobbyPanel::RefreshBalances() {
    // The currency event can come before the first successful Refresh, when there is no record
    // yet.
    if (!characterData) return;
    goldText->text = CommonUtils::FormatAmount(characterData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

void LobbyPanel::ShowGoldAfterFee() {
    // Only the text changes here. The next RefreshBalances writes the amount of characterData
    // again.
    if (const auto& fee = NetworkManager::Instance->RaceRewardRespondData)
        goldText->text = CommonUtils::FormatAmount(fee->gold);
}

void LobbyPanel::RefreshGiftCode() { giftCodeButton->SetActive(FirebaseManager::Config.EnableGiftCode); }

// ---- The way into a match

void LobbyPanel::Click_AutoMatching() {
    constexpr double doubleTap = 0.6;  // it would end the search that it has begun, or begin it anew
    // Each tap stores its time, also one that is refused. Of taps at 10.0, 10.5 and 11.0 seconds
    // only the first gets through, because the third is measured from the second. The starting
    // value of -1 lets a tap pass even when the clock stands at 0.
    if (Time::RealNow() - std::exchange(lastBattleTap, Time::RealNow()) < doubleTap) return;
    // The penalty is asked before the equipment, so a penalized player is not sent to the
    // inventory for nothing.
    if (search->IsPenalized())
        return UiManager::Instance->ShowPopup<ConfirmPopup>(
            {.data =
                 ConfirmPopupData{.content = LocalizeSystem::GetText(StringKey::Player_penance_find_match)}});
    const auto check = CheckEquipmentForMatch(*characterData);
    check.code == 0 ? ToggleAutoMatch() : ShowUnfitEquipment(check);
}

// Goes through the items of WE and then AV, and collects the tab of each thing that is worn out or
// expired. No finding gives code 0 and an empty text. The record is const, yet the remaining time
// of its expiring items is brought up to date on the way.
LobbyPanel::EquipmentCheck LobbyPanel::CheckEquipmentForMatch(const CharacterRecord& character) {
    std::vector<InventoryTab> unfit;
    const auto note = [&](InventoryTab tab) {
        // Two bad items of one tab name that tab once in the message.
        if (std::ranges::find(unfit, tab) == unfit.end()) unfit.push_back(tab);
    };
    int weapons = 0;
    for (const auto& item : character.WE) {
        // A broken weapon counts as well. It leads to code 11, while code 10 means that there is
        // no weapon in WE at all.
        weapons += item->IsWeapon;
        // The remaining time is worked out anew before it is compared, since the stored value may
        // date from an earlier look.
        if (item->UT == UnitType::Expires) item->UpdateExpiredDayRemain();
        if ((item->UT == UnitType::WearsOut && item->DUR <= 0) ||
            (item->UT == UnitType::Expires && item->ExpiredDayRemain <= expired))
            note(item->InventoryTab);
    }
    // Returns before the list is used, so a missing weapon hides whatever else is worn out or
    // expired.
    if (weapons == 0) return {10, LocalizeSystem::GetTextByName("Error_Code_10")};
    if (const auto& avatar = character.AV; avatar && avatar->UT == UnitType::Expires) {
        avatar->UpdateExpiredDayRemain();
        if (avatar->ExpiredDayRemain <= expired) note(InventoryTab::Avatar);
    }
    if (unfit.empty()) return {};

    std::string names;
    for (const auto tab : unfit) {
        const auto name = LocalizeSystem::GetTextByName(Join("Main_Item_Type_", NameOf(tab)));
        // Each name gets its own colour tags and the comma stays outside them, so two tabs read as
        // two coloured names with a plain comma between.
        names += Join(names.empty() ? "" : ", ", "<color=#00A3FF>", name, "</color>");
    }
    return {11, Format(LocalizeSystem::GetTextByName("Error_Code_11"), names)};
}

/// Who sees a broken weapon for the first time is shown how.
void LobbyPanel::ShowUnfitEquipment(const EquipmentCheck& check) {
    // Only a weapon worn down to 0 or below sets the flag; one that has expired by date does not.
    // The test looks at characterData, not at the record that was checked, so Refresh must have
    // run before.
    const auto isBroken = [](const auto& item) {
        return item->IsWeapon && item->UT == UnitType::WearsOut && item->DUR <= 0;
    };
    if (std::ranges::any_of(characterData->WE, isBroken)) UserSettingManager::Current->IsWeaponExpired = true;
    // Confirming takes the same way as the inventory button but skips its check for a running
    // search.
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = check.text, .onConfirm = {this, &LobbyPanel::GoToInventory}}});
}

bool LobbyPanel::IsAboutToPlay() {
    // Any one of the three is enough: a running search, another battle asked for on the
    // scoreboard, or a match number above 0.
    return IsAutoMatching || ScoreboardPanel::isNextBattleRequested || NetworkManager::Instance->MatchId > 0;
}

void LobbyPanel::ToggleAutoMatch() { search->Toggle(); }

void LobbyPanel::CancelAutoMatch() { search->Cancel(); }

void LobbyPanel::CheckMail() { dots->CheckMail(); }

// In the Playing state the time kept by the network manager counts; before that it is worked out
// from the room's TS, read as Unix milliseconds.
DateTime LobbyPanel::StartOfMatch(const RoomRecord& room) {
    const auto& network = *NetworkManager::Instance;
    if (network.CurrentRoomState == RoomState::Playing) return network.MatchStartTime;
    return NetworkManager::UnixMsToDateTime(static_cast<double>(room.TS));
}

// ---- The doors

void LobbyPanel::SayComingSoon() { ToastManager::Say(StringKey::Toast_coming_soon); }

/// After a match the inventory is fetched anew first.
void LobbyPanel::EnterWithInventory(std::string door) {
    // The name is stored because the door may open only when the reply comes. It chooses the popup
    // in OpenDoor and is written to the log when the server stays silent.
    inventoryDoor = std::move(door);
    if (!characterData->IsNeedCheckInventoryDataFromServer) return OpenDoor();
    // Taken back in OnInventoryReply, whatever the result.
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::Inventory, nullptr,
                                               {this, &LobbyPanel::OnInventoryReply}, replySeconds, 1);
}

void LobbyPanel::OpenDoor() {
    // Any name other than GoToInventory leads to the character page, so a third door needs its own
    // case here.
    if (inventoryDoor != "GoToInventory") return CharacterInformationPanel::Open(CharacterInfoTab::Detail);
    dots->Clear(&IndicatorData::IsShowIndicatorInventory);
    UiManager::Instance->ShowPopup<InventoryPanel>();
}

void LobbyPanel::OnInventoryReply(int, int resultCode) {
    // Stands before the returns below, so that no result leaves the loading sign on.
    GameManager::ShowLoading(false);
    if (resultCode == 0) return OpenDoor();
    // Other failures end here without a message; only a silent server brings the reconnect popup,
    // and not a second one over the first.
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
    dots->Clear(&IndicatorData::IsShowIndicatorGamemode);
    UiManager::Instance->ShowPopup<SelectGameModePanel>();
}

void LobbyPanel::Click_Inventory() {
    if (MayEnter(StringKey::Toast_cannot_go_inventory_while_find_match)) GoToInventory();
}

void LobbyPanel::Click_Shop() {
    if (MayEnter()) UiManager::Instance->ShowPopup<ShopPanel>();
}

// Gold, gems, quests, mail, chat and the race do not ask MayEnter, so a running search does not
// keep the player out here.
void LobbyPanel::Click_BuyGold() { MonetizationPopup::Open(ShopTab::Gold_Pack); }

void LobbyPanel::Click_BuyGem() { MonetizationPopup::Open(ShopTab::Gem_Top_Up); }

void LobbyPanel::Click_Quest() {
    // Only the server's date is kept, without the time of day, so the mark holds for one day.
    LobbyDots::questsSeen = NetworkManager::GetServerTime().Date();
    UiManager::Instance->ShowPopup<DailyQuestPopup>();
}

void LobbyPanel::Click_DailyLogin() {
    if (MayEnter()) UiManager::Instance->ShowPopup<DailyLoginPanel>();
}

void LobbyPanel::Click_OpenMailbox() {
    // The callback goes straight to the dots, so the mail dot is brought up to date once the
    // mailbox closes.
    UiManager::Instance->ShowPopup<MailboxPopup>({.closeCallback = {dots, &LobbyDots::RefreshMail}});
}

void LobbyPanel::Click_Chat() {
    // The flag falls before the refresh, so that the dots are drawn from the new state.
    SaveLoadData::Data.HaveChatMessageNotRead = false;
    dots->RefreshMessages();
    UiManager::Instance->ShowPopup<ChatPopup>({.closeCallback = {dots, &LobbyDots::RefreshMessages}});
}

void LobbyPanel::Click_Friend() {
    if (MayEnter()) UiManager::Instance->ShowPopup<FriendPanel>();
}

void LobbyPanel::Click_Rank() {
    if (!MayEnter()) return;
    RemoteConfigManager::Config->EFR ? UiManager::Instance->ShowPopup<RankingPopup>() : SayComingSoon();
}

void LobbyPanel::Click_Race() {
    // What is known of the race is good enough while no refresh is due and the race has not ended.
    // Otherwise the server is asked first and EnterRace follows in the reply.
    auto& race = *RaceSystem::Instance;
    if (!RemoteConfigManager::Config->EFRACE) return SayComingSoon();
    // The next one can be joined by now. Who has just come back may have joined unheard.
    if (!race.needRefresh && !race.HasRaceEnded()) return EnterRace();
    const auto top = GetTop();  // an offer may hang over the lobby
    race.RequestRaceInfo({this, [this, top] {
                              if (GetTop() == top) EnterRace();  // else he did not wait for it
                          }});
}

// The order of the tests matters. Whoever has joined gets the race whatever the level, but only
// with the character that joined; the level counts just for those who have not joined yet.
void LobbyPanel::EnterRace() {
    auto& race = *RaceSystem::Instance;
    // The dot goes out even when the visit ends in a toast.
    race.showIndicator = false;
    dots->RefreshRace();
    if (race.isJoined && race.joinedName != characterData->N)
        return ToastManager::Say(StringKey::Toast_not_character_race);
    if (race.isJoined) return UiManager::Instance->ShowPopup<RacePopup>();
    if (characterData->CurrentCharacterLevel < RaceSystem::openingLevel)
        return ToastManager::Say(StringKey::Toast_level_open_feature_receive_item, RaceSystem::openingLevel);
    CheckShowInformLobbyManager::Instance->ShowRaceIsComing();
}

void LobbyPanel::Click_VarnokRoad() {
    if (!MayEnter()) return;
    hints->HideRoad();
    dots->Clear(&IndicatorData::IsShowIndicatorVarnokRoad);
    UiManager::Instance->ShowPopup<VarnokRoadPanel>();
}

void LobbyPanel::Click_GiftCodeBox() {
    if (MayEnter()) UiManager::Instance->ShowPopup<GiftCodePopup>();
}

void LobbyPanel::Click_Setting() {
    if (MayEnter()) UiManager::Instance->ShowPopup<SettingPanel>();
}
