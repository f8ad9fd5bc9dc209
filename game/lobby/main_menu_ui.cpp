/*
 * Runs the lobby scene from its start until a match takes over. Enter waits for the UI, then opens
 * either character creation or the lobby, and offers the way back into an unfinished match. Server
 * messages start a match or bring a room invitation, which waits until the player is free to
 * answer. Rejoining is a small exchange of its own: RejoinMatch adds handlers and a timeout, and
 * both OnTeamAssigned and FailRejoin take them away through EndRejoin. Other screens switch the
 * camera, the light and the post-processing through this component.
 */
#include "game/lobby/main_menu_ui.h"

#include "engine/data/format.h"
#include "engine/input/touches.h"
#include "engine/text/rich_text.h"
#include "engine/time/delayed_call.h"
#include "game/characters/create_character_panel.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/reasons.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/inventory/confirm_buy_item_popup.h"
#include "game/inventory/confirm_equip_gem_popup.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/item_information_panel.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/player/take_avatar_controller.h"
#include "game/rewards/gift_code_popup.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/private_room.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/confirm_monetization_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/input_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(MainMenuUi, mainCamera, directionalLight, globalPostProcessing)

namespace {

constexpr float replySeconds = 5;
constexpr float rejoinSeconds = 10;  // until the match has to be there

// Puts a question with a cancel button. Without onCancel, declining just closes it as far as the
// caller is concerned.
void Ask(std::string title, std::string content, Callback<> onConfirm, Callback<> onCancel = {}) {
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.title = std::move(title),
                                                                           .content = std::move(content),
                                                                           .onConfirm = std::move(onConfirm),
                                                                           .showCancelButton = true,
                                                                           .onCancel = std::move(onCancel)}});
}

// True as soon as one of the given popup types is showing; the fold stops at the first hit.
template <class... Questions>
bool IsAnyShown() {
    return (UiManager::Instance->IsShowing<Questions>() || ...);
}

// An invitation waits for these popups. A new kind of question has to be added to the list, or the
// invitation may come up over it.
bool IsPlayerAsked() {
    return IsAnyShown<ConfirmPopup, ConfirmBuyItemPopup, ConfirmDeletePopup, ConfirmEquipGemPopup,
                      ConfirmMonetizationPopup, ConfirmSelectItemPopup, ConfirmUpgradeSkillPopup,
                      GiftCodePopup, InputPopup>();
}

}  // namespace

void MainMenuUi::OnCreated() {
    Instance = this;
    // The scene's own blur is remembered, so that OnUserSettingChanged can bring it back after it
    // was set to 0.
    if (mainCamera) blur = mainCamera->blur;
    Touches::allowsSeveral = false;
    FirebaseManager::LogScreen("lobby", "lobby");
    GameEventHub::Register(GameEvent::User_Setting_Data_Changed, {this, &MainMenuUi::OnUserSettingChanged});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &MainMenuUi::OnReconnected});
    TakeAvatarController::sceneLight.Add({this, &MainMenuUi::SetDirectionalLightVisible});
}

void MainMenuUi::OnDestroyed() {
    Instance = nullptr;
    // The light event is static and outlives this component, so the callback must not stay behind
    // in it.
    TakeAvatarController::sceneLight.Remove({this, &MainMenuUi::SetDirectionalLightVisible});
}

void MainMenuUi::OnStarted() { Enter(); }

Routine MainMenuUi::Enter() {
    GameManager::ShowLoading(true);
    auto& network = *NetworkManager::Instance;
    // Added before the wait below, so that a countdown or an invitation that arrives while the UI
    // loads finds its handler.
    network.AddResponseHandlers({{NetworkKey::MatchCountdown, {this, &MainMenuUi::OnMatchStart}},
                                 {NetworkKey::RoomInvitation, {this, &MainMenuUi::OnRoomInvitation}}});
    co_await Until([] { return UiManager::isReady; });
    ReportMatchesPerClass();

    // The loading sign from the start of Enter stays until the first popup has loaded, whichever
    // of the two it is.
    const PopupRequest request{.loadPopupDone = {this, [] { GameManager::ShowLoading(false); }}};
    if (!NetworkManager::PlayerData) {
        UiManager::Instance->ShowPopup<CreateCharacterPanel>(request);
        // Without a character there is neither a match to rejoin nor an invitation to show, so
        // Enter ends.
        co_return;
    }
    UiManager::Instance->ShowPopup<LobbyPanel>(request);
    if (network.MatchId > 0) OfferRejoin();
    // Called by hand as if the message had just come; when none is stored, it returns at once.
    OnRoomInvitation(NetworkKey::RoomInvitation, 0);  // that came while he read the result of his match
}

/// The connection may have broken on the way into a match. A search finds its way by itself.
void MainMenuUi::OnReconnected() {
    const auto& network = *NetworkManager::Instance;
    // A known match without room information means that the room was not reached.
    if (network.MatchId > 0 && !network.RoomInfoRespondData && !LobbyPanel::IsAutoMatching) OfferRejoin();
}

void MainMenuUi::ReportMatchesPerClass() {
    auto& saved = SaveLoadData::Data;
    const auto today = NetworkManager::GetServerTime().Date();
    // Both sides are dates without a time, so the counts go out at most once a day: a last report
    // on the 3rd gives 1 on the 4th and passes, while a second visit on the 4th gives 0 and
    // returns.
    if ((today - saved.LastTimeSaveTotalGamePlayedPerClass).TotalDays() < 1) return;
    for (int classId = 1; classId <= 3; ++classId) {
        // Classes 1 to 3 sit at places 0 to 2, and at() throws if the saved list is shorter.
        FirebaseManager::LogEvent("total_game_played_per_class", Format("Gameplay_class_{0}", classId),
                                  std::to_string(saved.TotalGamePlayedPerClass.at(classId - 1)));
    }
    saved.LastTimeSaveTotalGamePlayedPerClass = today;
    saved.TotalGamePlayedPerClass.assign(3, 0);
}

void MainMenuUi::OnUserSettingChanged() {
    if (mainCamera) mainCamera->blur = UserSettingManager::Current->PostProcessing != 0 ? blur : 0;
}

// ---- What screens switch

void MainMenuUi::SetMainCameraVisible(bool visible) {
    if (!mainCamera) return;
    // Screens can lie over each other, so each hide needs its own show. From a count of 0, two
    // hides give -2; the first show gives -1 and the camera stays off, the second gives 0 and it
    // is on again.
    mainCameraCounter += visible ? 1 : -1;
    mainCamera->object->SetActive(mainCameraCounter >= 0);
}

void MainMenuUi::SetDirectionalLightVisible(bool visible) {
    if (!directionalLight) return;
    // The count starts from what the scene has set: 1 for a lit light, 0 for a dark one. A lit
    // light goes out at the first hide and returns with the next show.
    if (!lightCounter) lightCounter = directionalLight->IsActive();
    *lightCounter += visible ? 1 : -1;
    directionalLight->SetActive(*lightCounter > 0);
}

void MainMenuUi::SetPostProcessingActive(bool active) {
    // There is no count here: the last call decides.
    if (globalPostProcessing) globalPostProcessing->SetActive(active);
}

// ---- A match begins

void MainMenuUi::ReportSkillLevels() {
    const auto& player = *NetworkManager::PlayerData;
    std::string levels;
    // Levels 3, 1 and 5 are sent as 3_1_5, in the order of SE.
    for (const auto& skill : player.SE) levels += (levels.empty() ? "" : "_") + std::to_string(skill->LV);
    FirebaseManager::LogEvent("skill_level", Format("skill_class_{0}", player.CID), levels);
}

void MainMenuUi::OnMatchStart(const MatchCountdownNews& countdown) {
    ReportSkillLevels();
    // The match begins CD milliseconds after TS: 1000000 and 5000 give 1005000.
    GameManager::Instance->StartNewGame(
        countdown.MI, NetworkManager::UnixMsToDateTime(static_cast<double>(countdown.TS + countdown.CD)));
}

// ---- An invitation

void MainMenuUi::OnRoomInvitation(int, int resultCode) {
    // Taking the invitation out of the network manager makes sure that it is asked about once,
    // even though Enter calls this method as well.
    const auto invitation = std::exchange(NetworkManager::Instance->RoomInvitationRespondData, nullptr);
    if (resultCode != 0 || !invitation) return;
    // A newer invitation replaces one that is still waiting for its turn.
    invitationRoutine.Stop();
    // The routine gets its own copy, because it may wait long after this pointer is gone.
    invitationRoutine = AskAbout(*invitation);
}

/// What the player is being asked comes first, and his thumb may be on its way to the answer. That may lead
/// him into a room.
Routine MainMenuUi::AskAbout(RoomInvitationNews invitation) {
    co_await Until(
        [] { return UiManager::isReady && !IsPlayerAsked() && GameManager::Instance->loadingCount == 0; });
    const auto isInRoom = [] { return bool(NetworkManager::Instance->RoomInfoRespondData); };
    // He may have entered a room during the wait.
    if (isInRoom()) co_return;
    // Asked once more, since the question can stay open while he gets into a room another way. The
    // invitation is captured by value, as the routine has ended by the time he answers.
    const auto join = [=] {
        if (!isInRoom())
            RoomEntrance::Instance->Enter(NetworkKey::JoinRoom,
                                          JoinRoomRequest{.RID = invitation.RID, .PS = invitation.PS});
    };
    // An open inventory is left first and calls join when it is done; otherwise join runs at once.
    const auto leaveFor = [this, join] {  // what he has just put on comes along
        const auto bag = UiManager::Instance->GetPopup<InventoryPanel>();
        bag && bag->IsOpen() ? bag->LeaveFor({this, join}) : join();
    };
    // The first link of the chain that a yes sets off: paint, then inventory, then the room. When
    // the item page has nothing to ask, the chain goes on directly.
    const auto askForPaint = [this, leaveFor] {  // the match would take it away
        const auto page = UiManager::Instance->GetPopup<ItemInformationPanel>();
        if (!page || !page->AskForPaint({this, leaveFor})) leaveFor();
    };
    // The inviter's name is escaped, so that tags in it show as text and do not format the
    // question.
    Ask(LocalizeSystem::GetText(StringKey::Private_room_title),
        Format(LocalizeSystem::GetText(StringKey::Confirm_invite_join_room), EscapeTags(invitation.N)),
        {this, askForPaint});
}

// ---- A match that was left unfinished

void MainMenuUi::OfferRejoin() {
    // Kept apart from the network's MatchId, so that another try after a failure asks for the same
    // match.
    matchToRejoin = NetworkManager::Instance->MatchId;
    Ask({}, LocalizeSystem::GetText(StringKey::Confirm_rejoin_previous_match),
        {this, &MainMenuUi::RejoinMatch}, {this, &MainMenuUi::DeclineRejoin});
}

void MainMenuUi::DeclineRejoin() {
    NetworkManager::Instance->LeaveRoom(LeaveRoomRequest::LeaveRoomType_PlayerLeave,
                                        {this, &MainMenuUi::OnRejoinDeclined});
}

/// What has waited for the answer follows now.
void MainMenuUi::OnRejoinDeclined(int, int resultCode) {
    if (resultCode == Reason::NoRoom) return ChangeSceneManager::BackToStart();  // as in FailRejoin
    // Any other result, a failure too, lets the notices begin.
    CheckShowInformLobbyManager::Instance->StartNoticeChain();
}

void MainMenuUi::RejoinMatch() {
    auto& network = *NetworkManager::Instance;
    RoomEntrance::Instance->Forget();
    // Room information from an earlier try must not let OnTeamAssigned start the match.
    rejoinRoomInfo = nullptr;
    GameManager::ShowLoading(true);
    // Three messages carry the rejoin: the reply to EnterRoom, the room information and the team.
    // The handlers are in place before the request goes out, so no answer can overtake them.
    network.AddResponseHandler(NetworkKey::Room, {this, &MainMenuUi::OnRejoinRoomInfo});
    network.AddResponseHandler(NetworkKey::TeamChanged, {this, &MainMenuUi::OnTeamAssigned});
    network.SendDataToServer(NetworkKey::EnterRoom, EnterRoomRequest{.TId = matchToRejoin},
                             {this, &MainMenuUi::OnRejoinReply}, replySeconds, 1);
    // Covers the whole exchange, also when the request is answered but the room or the team never
    // comes.
    CallAfter(rejoinSeconds, {this, &MainMenuUi::GiveUpRejoin});
}

void MainMenuUi::OnRejoinReply(int key, int resultCode) {
    // Success needs nothing here, as the room information carries on. A failure that arrives after
    // that information is passed over.
    if (!rejoinRoomInfo && resultCode != 0) FailRejoin(key, resultCode);
}

void MainMenuUi::OnRejoinRoomInfo(int key, int resultCode) {
    if (resultCode != 0) return FailRejoin(key, resultCode);
    // Only the first good room information is taken; later ones must not replace it during this
    // try.
    NetworkManager::Instance->RemoveResponseHandler(key, {this, &MainMenuUi::OnRejoinRoomInfo});
    rejoinRoomInfo = NetworkManager::Instance->RoomInfoRespondData;
}

void MainMenuUi::OnTeamAssigned(int, int resultCode) {
    // Until the room is known and TI is no longer 0, the message is ignored and the handler waits
    // for the next one or for the timeout.
    if (resultCode != 0 || !rejoinRoomInfo || NetworkManager::PlayerData->TI == 0) return;
    // Before the match starts, or the timeout would still report a failure during it.
    EndRejoin();
    GameManager::Instance->StartNewGame(rejoinRoomInfo->MId, LobbyPanel::StartOfMatch(*rejoinRoomInfo));
}

void MainMenuUi::GiveUpRejoin() { FailRejoin(NetworkKey::EnterRoom, NetworkManager::ServerNotRespondCode); }

// Undoes what RejoinMatch has set up, for success and failure alike: the timer, the handlers and
// the one loading sign. The room handler may already have removed itself.
void MainMenuUi::EndRejoin() {
    auto& network = *NetworkManager::Instance;
    CancelCalls({this, &MainMenuUi::GiveUpRejoin});
    network.RemoveResponseHandler(NetworkKey::EnterRoom, {this, &MainMenuUi::OnRejoinReply});
    network.RemoveResponseHandler(NetworkKey::Room, {this, &MainMenuUi::OnRejoinRoomInfo});
    network.RemoveResponseHandler(NetworkKey::TeamChanged, {this, &MainMenuUi::OnTeamAssigned});
    GameManager::ShowLoading(false);
}

void MainMenuUi::FailRejoin(int key, int resultCode) {
    // Comes before the popup, because confirming it may call RejoinMatch, which adds the same
    // handlers again.
    EndRejoin();
    NetworkManager::Instance->ResetRoomState();
    // What confirming does depends on the result: a silent server means another try, NoRoom leads
    // back to the start, and anything else goes on with the lobby's notices.
    ConfirmPopupData data{
        .onConfirm = {CheckShowInformLobbyManager::Instance, &CheckShowInformLobbyManager::StartNoticeChain}};
    if (resultCode == NetworkManager::ServerNotRespondCode) data.onConfirm = {this, &MainMenuUi::RejoinMatch};
    if (resultCode == Reason::NoRoom)  // it may have been paid since he signed in
        data.onConfirm = &ChangeSceneManager::BackToStart;
    NetworkManager::ShowErrorPopup(key, resultCode, data);
}
