#include "engine/application.h"
#include "engine/data/text.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/matches_today.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/friend_records.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/data/sign_in_records.h"
#include "game/net/message_parsing.h"
#include "game/net/session_host.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

/// The server tells them anew, but for those that it could not get before the last player signed out.
void ForgetSettings(SaveLoadData& saved) {
    const auto all = std::exchange(saved.SettingOfCharacter, {});
    for (const auto id : saved.UnsentSettings) {
        if (all.contains(id)) saved.SettingOfCharacter[id] = all.at(id);
    }
}

void BeginAccount(const SignInReply& credentials) {
    auto& saved = SaveLoadData::Data;
    const auto identity = SessionHost::Instance->GetIdentity();
    saved.LastPlayerId = identity.playerId;
    saved.LastFacebookId = identity.facebookId;
    saved.LastUsername = credentials.Un;
    saved.LastPassword = credentials.Pw;
    saved.LastCharacterNicknamePlay.clear();
    saved.CharacterData.clear();
    saved.IndicatorOfCharacter.clear();
    ForgetSettings(saved);
}

/// Makes the character current that was played last on this device. The server names first whom it has seen
/// last: he plays when this device knows none of them, and goes on with a match that he has begun.
void TakeCharacters(std::vector<Shared<CharacterRecord>> characters, bool isInMatch) {
    auto& saved = SaveLoadData::Data;
    saved.LastCharacterPlay = 0;
    if (characters.empty()) return saved.LastCharacterNicknamePlay.clear();
    const bool isKnown =
        std::ranges::count(characters, saved.LastCharacterNicknamePlay, &CharacterRecord::N) > 0;
    const auto played = isKnown && !isInMatch ? saved.LastCharacterNicknamePlay : characters[0]->N;
    std::ranges::sort(characters, {}, &CharacterRecord::Id);  // the oldest first, as always
    saved.CharacterData.clear();
    for (const auto& character : characters) {
        character->Initialize();
        saved.CharacterData.push_back(character);
        character->UpdateWeaponSkinList();
        if (character->N == played) {
            saved.LastCharacterPlay = static_cast<int>(saved.CharacterData.size()) - 1;
        }
        saved.Indicator(character->Id);
    }
    const auto& player = NetworkManager::PlayerData = saved.CharacterData[saved.LastCharacterPlay];
    const bool isNewHere = player->N != saved.LastCharacterNicknamePlay || saved.LastCharacterLevel < 0;
    if (isNewHere) {
        saved.LastCharacterLevel = player->CurrentCharacterLevel;  // only later ones are celebrated
        saved.LastIndexVarnokStarPassed = -1;                      // another one came so far
    }
    saved.LastCharacterNicknamePlay = player->N;
}

/// A match may have been paid while its player could not hear of it.
void TakeEarnings(CharacterRecord& playing, const CharacterRecord& kept) {
    playing.AddGold(kept.G - playing.G);
    playing.E = kept.E;
    playing.TotalSkillPointRemain += kept.SP - playing.SP;
    playing.SP = kept.SP;
    playing.CalculateCharacterLevel_BinarySearch();
}

std::vector<int> NumbersOf(const std::string& text) {
    std::vector<int> numbers;
    int number = 0;
    for (const auto part : Parts(text, ',')) {
        if (ReadNumber(part, number)) numbers.push_back(number);
    }
    return numbers;
}

}  // namespace

void NetworkManager::TakeLogin(const LoginReply& login) {
    auto& saved = SaveLoadData::Data;
    saved.SessionGetByLogin = sessionId = login.Ss;
    if (login.UId == 0) return;

    // A match goes on with the character as it is: in its team, with what it has used up since. Also one that
    // still loads, and would begin before the server has told the team anew.
    const bool isPlaying = SessionHost::Instance->IsInMatch() || AppState::MapIndex != -1;
    const auto playing = isPlaying ? PlayerData : nullptr;
    PlayerData = nullptr;
    if (!playing) SharedItems = nullptr;
    const bool isResultToCome = playing && MatchResultRespondData;  // it adds what the match has brought
    if (!isResultToCome) AppState::GemBalance = login.GM;
    TakeCharacters(login.P, login.TId != 0);
    if (playing && PlayerData && playing->Id == PlayerData->Id) {
        if (!isResultToCome) TakeEarnings(*playing, *PlayerData);
        saved.CharacterData[saved.LastCharacterPlay] = PlayerData = playing;
    }
    if (SharedItems)
        TakeSharedItems(SharedItemsReply{.Items = *SharedItems});  // into the new records of the others
    RebuildWeaponFireStats();
    NextDayStartTime = GetServerTime().Date() + TimeSpan::FromDays(1);
    DailyLoginDay = login.DN;
    DailyLoginReceivedDays = NumbersOf(login.DR);
    SessionHost::Instance->OnLogin(login);
    saved.IsLogOut = isKicked = false;
    SetMatchesToday(login.EF);
    GetUtcTime({}, 3);  // the device may have slept meanwhile, and its clock with it
    UserId = login.UId;
    FirebaseManager::SetCrashUserId();
    if (!UseFakeServer) MatchId = login.TId;  // bots wait longer for him than the server
}

void NetworkManager::TakeNewCharacter(const Shared<CharacterRecord>& character) {
    PlayerData = character;
    if (!character) return;
    auto& saved = SaveLoadData::Data;
    character->Initialize();
    if (SharedItems) character->InventoryItemDatas[InventoryTab::Share] = SharedItems;
    saved.CharacterData.push_back(character);
    saved.LastCharacterNicknamePlay = character->N;
    saved.LastCharacterPlay = static_cast<int>(saved.CharacterData.size()) - 1;
    saved.Indicator(character->Id);
    SaveLoadData::Save();
    RebuildWeaponFireStats();
}

void NetworkManager::TakeSelectedCharacter(const SelectCharacterReply& reply) {
    auto& saved = SaveLoadData::Data;
    if (PlayerData && PlayerData->N == selectedCharacterName) return;
    const auto selected = std::ranges::find_if(
        saved.CharacterData, [this](const auto& character) { return character->N == selectedCharacterName; });
    if (selected == saved.CharacterData.end())
        throw std::runtime_error("the account has no character " + selectedCharacterName);
    PlayerData = *selected;
    saved.LastCharacterLevel = PlayerData->CurrentCharacterLevel;
    saved.LastIndexVarnokStarPassed = -1;  // another one came so far
    saved.LastCharacterPlay = static_cast<int>(selected - saved.CharacterData.begin());
    for (const auto& skin : reply.ST) PlayerData->AddNewSkinText(skin);
    RebuildWeaponFireStats();
    saved.LastCharacterNicknamePlay = PlayerData->N;
    SetMatchesToday(reply.EF);
    SaveLoadData::Save();  // a match that outlives the program is his
}

void NetworkManager::TakePenance(const PenanceReply& penance) {
    PenanceEndTime = GetServerTime();
    for (const auto& text : {penance.TPA, penance.TPH}) {
        if (const auto end = DateTime::Parse(text)) PenanceEndTime = std::max(PenanceEndTime, *end);
    }
}

// The account was opened on another device.
void NetworkManager::EndTakenOverSession() {
    responseHandlers.ClearAll();
    isKicked = true;
    if (AppState::Current) AppState::Current->ShowLoading(false, 0, true);
    ShowTakenOver();
}

void NetworkManager::ShowTakenOver() {
    if (SessionHost::Instance->IsInMatch()) SessionHost::Instance->StopMatch();  // it may have loaded since
    if (!UiManager::isReady) return;
    const ConfirmPopupData notice{
        .content = LocalizeSystem::GetText(StringKey::Confirm_login_in_other_device),
        .onConfirm = &Application::Quit,
    };
    const auto question = UiManager::Instance->GetPopup<ConfirmPopup>();
    if (question && question->IsOpen()) question->CloseImmediately();  // nobody hears the answer any more
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
}

void NetworkManager::RegisterAccountParsers() {
    Parse(NetworkKey::DeviceSession, [](DeviceSessionReply& reply) {
        SaveLoadData::Data.SessionGetByConfig = reply.Ss;
        SaveLoadData::Data.RandomSeed = reply.SD;
    });
    for (const auto key : {NetworkKey::LoginGuest, NetworkKey::LoginGoogle, NetworkKey::LoginFacebook,
                           NetworkKey::LoginGameCenter, NetworkKey::LoginApple}) {
        Parse(key, BeginAccount);
    }
    Parse(
        NetworkKey::Login, [this](LoginReply& login) { TakeLogin(login); }, When::Succeeded, &LoginReply::EM);
    Parse(
        NetworkKey::Logout,
        [this](Respond& reply) {
            isLoggingOut = false;
            if (reply.EC != 0) return;
            sessionId.clear();
            PlayerData = nullptr;
            SharedItems = nullptr;
        },
        When::Always);
    Receive(NetworkKey::SessionTakenOver, [this](int, const std::string&) { EndTakenOverSession(); });
    Parse(
        NetworkKey::ServerTime, [this](ServerTimeReply& reply) { TakeServerTime(reply); }, When::Always);

    Parse(
        NetworkKey::CreateCharacter, [this](CreateCharacterReply& reply) { TakeNewCharacter(reply.P); },
        When::Succeeded, &CreateCharacterReply::EM);
    Parse(NetworkKey::SelectCharacter, [this](SelectCharacterReply& reply) { TakeSelectedCharacter(reply); });
    Parse(NetworkKey::Penance, [this](PenanceReply& penance) { TakePenance(penance); });

    Keep(NetworkKey::FriendList, &NetworkManager::FriendListRespondData);
    Keep(NetworkKey::FriendsById, &NetworkManager::FriendListRespondData);
    Lend(NetworkKey::FriendSearch, &NetworkManager::FriendSearchRespondData);
}
