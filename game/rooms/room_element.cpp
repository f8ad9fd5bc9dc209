/*
 * Draws one room of the list and leads a tap into it. SetRoomData fills the row from a shared
 * record, and ShowState and ShowPlayers derive the colours, texts and join button from it. A tap
 * is checked against the record, asks for a password if the room has one, and goes to
 * RoomEntrance. A refusal comes back to OnJoinRefused, which writes what it learned into the
 * record before the player is told.
 */
#include "game/rooms/room_element.h"

#include "engine/data/format.h"
#include "engine/data/value_text.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/reasons.h"
#include "game/rooms/room_entrance.h"
#include "game/texts/input_popup.h"
#include "game/texts/private_room.h"
#include "game/texts/toast_manager.h"
#include "game/ui/input_popup.h"
#include "game/ui/map_look.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(RoomElement, background, backgroundPaints, modePlate, modeIcon, roomIdText, hostNameText,
          mapNameText, playerCountText, seats, seatColors, privateRoomIcon, roomStatusText, roomStatusIcon,
          roomStatusIconSprites, roomStatusColors, joinRoomButton, Click_JoinRoom)

namespace {

constexpr int mostPlayers = 10;

}  // namespace

bool RoomElement::CanShow(const ListedRoomRecord& room) {
    // RoomListPanel filters by this before it fills rows, as SetRoomData looks up the mode and the
    // map name without a check of its own.
    return IsForFriends(room.GameMode) && HasMap(room.GameMode, room.MID);
}

void RoomElement::SetRoomData(const Shared<ListedRoomRecord>& room) {
    roomData = room;
    const auto& mode = *GameData::GameModeDatas.at(room->GameMode);
    FromText(mode.paint, TypeOf<Paint>(), &modePlate->paint, nullptr);
    modeIcon->sprite = Texture::Load(mode.icon);
    roomIdText->text = "#" + std::to_string(room->RID);
    hostNameText->text = room->H;
    mapNameText->text = MapName(room->GameMode, room->MID);
    privateRoomIcon->SetActive(room->RP);
    ShowState();
    ShowPlayers();
    object->SetActive(true);
}

void RoomElement::ShowPlayers() {
    // The 10 is part of the text and must change together with mostPlayers.
    playerCountText->text = Format("{0}/10", roomData->NP);
    // The comparison is the index: with 3 players, seats 0 to 2 take colour 1 and the others
    // colour 0.
    for (int i = 0; i < seats->ChildCount(); ++i)
        seats->Child(i)->Get<Graphic>()->color = seatColors.at(i < roomData->NP);
    joinRoomButton->SetActive(roomData->ST < RoomState::Waiting && roomData->NP < mostPlayers);
}

void RoomElement::ShowState() {
    // This relies on the order of RoomState. From Waiting onward a room counts as in game, and
    // only the states before it can be joined; ShowPlayers and Click_JoinRoom draw the same
    // border.
    const bool isPlaying = roomData->ST >= RoomState::Waiting;
    background->paint = backgroundPaints.at(isPlaying);
    roomStatusText->text =
        LocalizeSystem::GetText(isPlaying ? StringKey::Room_in_game : StringKey::Room_waiting);
    roomStatusIcon->sprite = roomStatusIconSprites.at(isPlaying);
    roomStatusText->color = roomStatusIcon->color = roomStatusColors.at(isPlaying);
}

// ---- The way in

void RoomElement::Click_JoinRoom() {
    // Fullness is tested first, so a full room that is already playing is reported as full.
    if (roomData->NP >= mostPlayers) return ToastManager::Say(StringKey::Toast_room_is_full);
    if (roomData->ST >= RoomState::Waiting)
        return ToastManager::Say(StringKey::Toast_cannot_join_room_playing);
    roomData->RP ? AskForPassword(roomData) : JoinRoom(roomData, "");
}

void RoomElement::AskForPassword(const Shared<ListedRoomRecord>& room) {
    // The callback holds the record itself, so the password goes to the room that was tapped even
    // if the row has been filled anew.
    const InputPopupData question{
        .title = LocalizeSystem::GetText(StringKey::Input_password_title),
        .content = LocalizeSystem::GetText(StringKey::Input_password_content),
        .contentType = InputType::Digits,
        .onConfirm = {this, [this, room](const std::string& password) { JoinRoom(room, password); }}};
    UiManager::Instance->ShowPopup<InputPopup>({.data = question});
}

void RoomElement::JoinRoom(const Shared<ListedRoomRecord>& room, const std::string& password) {
    // With a listener of our own, RoomEntrance no longer tells the player why he was refused, so
    // OnJoinRefused has to do it.
    const auto tell = [this, room](int resultCode) { OnJoinRefused(room, resultCode); };
    RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = room->RID, .PS = password},
                                  {.onRefused = {this, tell}});
}

void RoomElement::OnJoinRefused(const Shared<ListedRoomRecord>& room, int resultCode) {
    // A wrong password for a room listed as open means that it has one by now: RP was false,
    // becomes true, and the player is asked. If RP was true already, he did type a password, and
    // the refusal is told below.
    if (resultCode == Reason::WrongRoomPassword && !std::exchange(room->RP, true)) {
        // The icon belongs to the room that the row shows now, which need not be the one that
        // refused.
        privateRoomIcon->SetActive(roomData->RP);
        return AskForPassword(room);
    }
    if (resultCode == Reason::RoomFull) {  // the row says it
        // The count is raised to the limit, so ShowPlayers writes 10/10 and takes the join button
        // away.
        room->NP = mostPlayers;
        return ShowPlayers();
    }
    if (resultCode == Reason::NoRoom || resultCode == Reason::RoomClosed) {
        // RoomListPanel leaves out rooms in this state, so the closed room stays away when the tab
        // changes, even before a new list arrives.
        room->ST = RoomState::Result;
        if (room == roomData) object->SetActive(false);
    }
    RoomEntrance::TellRefusal(NetworkKey::JoinRoom, resultCode);
}
