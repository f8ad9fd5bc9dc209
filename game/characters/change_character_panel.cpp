/*
 * Shows the heroes of the account on a stage, moves the camera between all of them and a single
 * one, and carries out the switch to another hero and the deletions. The alpha of the roster's
 * canvas group tells which of the two views is shown. Plaques, avatars and saved characters belong
 * together by their place, so the plaques are refilled when the list has changed. A switch runs
 * through two replies, the selection and then the player data, before the panel closes. Deletions
 * wait in a queue that moves on with each reply.
 */
#include "game/characters/change_character_panel.h"

#include <numbers>

#include "engine/data/format.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/data/remote_config_manager.h"
#include "game/events/race_system.h"
#include "game/net/network_manager.h"
#include "game/social/friend_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/confirm_delete_character_popup.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/bag.h"

COMPONENT(ChangeCharacterPanel, m_camera, cameraZoomOffset, cameraZoomEase, cameraZoomTime, canvasFadeDelay,
          canvasFadeTime, environments, background, playerAvatarControllers, characterItemsCanvasGroup,
          characterItems, selectCharacterCanvasGroup, characterInformationSubPopup, deleteButton,
          Click_SelectCharacter, Click_DeleteCharacter, Click_Back)

namespace {

using Characters = std::vector<Shared<CharacterRecord>>;

/// None when the account has none.
template <class Value>
Shared<CharacterRecord> Find(const Value& value, Value CharacterRecord::*field) {
    const Characters& all = SaveLoadData::Data.CharacterData;
    // The value must have exactly the type of the field, as both settle the same template
    // parameter.
    const auto found =
        std::ranges::find(all, value, [field](const auto& character) { return (*character).*field; });
    return found == all.end() ? nullptr : *found;
}

int PlaceOf(const Shared<CharacterRecord>& character) {
    const Characters& all = SaveLoadData::Data.CharacterData;
    // Compares the pointers, not what the records hold. One that is not in the list gives the size
    // of the list, a place past its end.
    return static_cast<int>(std::ranges::find(all, character) - all.begin());
}

/// Also if the program ends before the player goes back to the lobby.
void PlayNextTime(const Shared<CharacterRecord>& character) {
    SaveLoadData::Data.LastCharacterPlay = PlaceOf(character);
    SaveLoadData::Data.LastCharacterNicknamePlay = character->N;
    SaveLoadData::Data.LastCharacterLevel = -1;  // it was that of another one
}

void Use(CanvasGroup& group, bool on) { group.interactable = group.blocksTouches = on; }

void Switch(CanvasGroup& group, bool on) {
    // True becomes 1 and false 0, which IsRosterShown reads back as the current view.
    group.alpha = on;
    Use(group, on);
}

}  // namespace

// ---- Opening and closing

void ChangeCharacterPanel::OnCreated() {
    // Zooming and fitting start from these two values and not from the current ones, so that
    // repeated changes of the screen do not add up.
    cameraHomePosition = m_camera->object->LocalPosition();
    fieldOfView = m_camera->fieldOfView;
    if (environments) UiManager::PlaceStage(environments);
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &ChangeCharacterPanel::OnReconnected});
}

/// A hero may have been deleted in the moment when the connection broke. Whoever was not is asked for again.
/// The one who is looked at stays so: a question about him may be open.
void ChangeCharacterPanel::OnReconnected() {
    if (!object->IsActive()) return;
    ChangeCharacterElement::refusedDeleteIds.clear();
    // Kept aside because ShowRosterAtOnce resets it. The place is searched again after the refill,
    // since the list may have become shorter.
    const auto lookedAt = selectedId;
    ShowRosterAtOnce();
    RefreshRows(true);
    const Characters& all = SaveLoadData::Data.CharacterData;
    const auto place = std::ranges::find(all, lookedAt, &CharacterRecord::Id);
    if (place != all.end()) FocusCharacter(static_cast<int>(place - all.begin()));
}

void ChangeCharacterPanel::LateUpdate() {
    if (m_camera->PictureSize() != fittedScreen) FitScreen();
}

/// A narrow screen shows as many heroes as a wide one, and each plaque stands before its hero.
void ChangeCharacterPanel::FitScreen() {
    // Turns a full angle in degrees into half of it in radians, as the tangent needs it; dividing
    // by it turns the result back.
    constexpr float halfDegrees = std::numbers::pi_v<float> / 360, widest = 16 / 9.f;
    fittedScreen = m_camera->PictureSize();
    // The size has been noted already, so an empty picture is not tried again until it changes.
    if (fittedScreen.x <= 0 || fittedScreen.y <= 0) return;
    const float aspect = fittedScreen.x / fittedScreen.y;
    // Keeps the width in view. With 60 degrees and a 4:3 screen, the tangent of 30 degrees, 0.577,
    // grows by 4/3 to 0.770, which gives about 75 degrees. On a screen wider than 16:9 the result
    // is smaller than 60, and the maximum below keeps 60.
    const float fitting = std::atan(std::tan(fieldOfView * halfDegrees) * widest / aspect) / halfDegrees;
    m_camera->fieldOfView = std::max(fieldOfView, fitting);
    if (environments) UiManager::PlaceStage(environments);

    const auto place = m_camera->object->LocalPosition();
    // The plaques belong to the view of all heroes, so they are measured from the home place even
    // while the camera is close to one. It is put back after the loop.
    m_camera->object->SetLocalPosition(cameraHomePosition);
    for (std::size_t i = 0; i < std::min(characterItems.size(), playerAvatarControllers.size()); ++i) {
        const auto point = m_camera->WorldToScreen(playerAvatarControllers[i]->object->Position());
        characterItems[i]->rootRectTransform->anchoredPosition = Vec2{point.x, point.y} * UiManager::uiScale;
    }
    m_camera->object->SetLocalPosition(place);
}

void ChangeCharacterPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    // This has to come before the refill. An id left here would hold back the plaque's own
    // request, and RequestDeletion would send nothing, since the queue would never have just one
    // entry.
    ChangeCharacterElement::pendingDeleteIds.clear();  // their replies were lost with the connection
    ShowRosterAtOnce();
    RefreshRows(true);
    for (const auto& row : characterItems) row->FaceCamera(m_camera->object->Position());
    FirebaseManager::LogScreen("Character", "Character_Change");
}

void ChangeCharacterPanel::Hide(Any result) {
    // This also replaces the -1 that PlayNextTime leaves. Without player data the saved level
    // stays as it is.
    if (NetworkManager::PlayerData)
        SaveLoadData::Data.LastCharacterLevel = NetworkManager::PlayerData->CurrentCharacterLevel;
    GamePopup::Hide(std::move(result));
}

void ChangeCharacterPanel::RefreshRows(bool force) {
    // The view of a single hero is left alone; ZoomOut makes up for it when the number of heroes
    // has changed.
    if (!force && !IsRosterShown()) return;
    const Characters& all = SaveLoadData::Data.CharacterData;
    const int before = std::exchange(characterCount, static_cast<int>(all.size()));
    for (int i = 0; i < std::ssize(characterItems); ++i) {
        // Places beyond the last character get none and become free.
        characterItems[i]->Setup(this, i, i < characterCount ? all[i] : nullptr,
                                 playerAvatarControllers.at(i));
        // Needed after each Setup, which makes the plaque visible again.
        characterItems[i]->Show(IsRosterShown() || i == selectedIndex);
        // Turns the heroes again only if their number has changed since an earlier fill. They look
        // at the camera's home place, as the camera itself may be close to somebody or on its way.
        if (before != 0 && before != characterCount)
            characterItems[i]->FaceCamera(m_camera->object->Parent()->ToWorld(cameraHomePosition));
    }
}

// ---- One hero or all of them

void ChangeCharacterPanel::ShowRosterAtOnce() {
    // Both must stop first: a fade that ran on would change the alpha set below and make its group
    // touchable at its end, and the camera would leave home again.
    fadeTween.Kill();
    cameraTween.Kill();
    Switch(*characterItemsCanvasGroup, true);
    Switch(*selectCharacterCanvasGroup, false);
    selectedIndex = -1;
    selectedId = 0;
    PlaceCamera(cameraHomePosition);
    for (const auto& row : characterItems) row->Show(true);
}

void ChangeCharacterPanel::FocusCharacter(int index) {
    const Characters& all = SaveLoadData::Data.CharacterData;
    if (index < 0 || index >= std::ssize(all)) return;
    selectedIndex = index;
    selectedId = all[index]->Id;
    // Both groups are off until the fade ends, so no tap reaches either of them on the way.
    // IsRosterShown is false from here on.
    Switch(*characterItemsCanvasGroup, false);
    Switch(*selectCharacterCanvasGroup, false);
    FadeIn(selectCharacterCanvasGroup);
    for (int i = 0; i < std::ssize(characterItems); ++i) characterItems[i]->Show(i == index);
    // The hero in view is counted along with those whose countdown runs. With three heroes and one
    // leaving, 2 < 3 shows the button; with two and one leaving, 2 < 2 hides it.
    const auto leaving =
        std::ranges::count_if(characterItems, [](const auto& row) { return row->IsDeleting; });
    deleteButton->SetActive(1 + leaving < characterCount);  // somebody must stay
    characterInformationSubPopup->SetData(all[index]);
    MoveCamera(playerAvatarControllers.at(index)->object->LocalPosition() + cameraZoomOffset);
}

/// Somebody may have been deleted while the player looked at another one.
void ChangeCharacterPanel::ZoomOut() {
    if (std::ssize(SaveLoadData::Data.CharacterData) != characterCount) RefreshRows(true);
    // The index stays, so that MoveCamera keeps this hero turned to the camera while it draws
    // back.
    selectedId = 0;
    Switch(*characterItemsCanvasGroup, false);
    Switch(*selectCharacterCanvasGroup, false);
    FadeIn(characterItemsCanvasGroup);
    MoveCamera(cameraHomePosition);
    for (const auto& row : characterItems) row->Show(true);
}

void ChangeCharacterPanel::FadeIn(const Ref<CanvasGroup>& group) {
    fadeTween.Kill();
    // The group takes touches only at the end of the fade, not while it is still appearing.
    fadeTween = Tween::To(group, &CanvasGroup::alpha, 1,
                          {.seconds = canvasFadeTime,
                           .delay = canvasFadeDelay,
                           .onEnd = {this, [group] { Use(*group, true); }}});
}

void ChangeCharacterPanel::MoveCamera(Vec3 place) {
    cameraTween.Kill();
    // The start is fixed here, so each step mixes between the same two ends. A move that
    // interrupts another begins where the camera is at that moment.
    const auto step = [this, from = m_camera->object->LocalPosition(), place](float share) {
        PlaceCamera(Mix(from, place, share));
        if (selectedIndex >= 0) characterItems[selectedIndex]->FaceCamera(m_camera->object->Position());
    };
    cameraTween = Tween::Run({this, step}, {.seconds = cameraZoomTime, .ease = cameraZoomEase});
}

void ChangeCharacterPanel::PlaceCamera(Vec3 place) {
    m_camera->object->SetLocalPosition(place);
    if (!background) return;
    auto behind = background->LocalPosition();
    // Only sideways; the background keeps its own height and depth.
    behind.x = place.x;
    background->SetLocalPosition(behind);
}

bool ChangeCharacterPanel::IsDeleting(const CharacterRecord& character) const {
    const auto& settings = SaveLoadData::Data.SettingOfCharacter;
    const auto found = settings.find(character.Id);
    // Judged by the saved settings and not by the plaques, so it also holds before they are
    // refilled.
    return found != settings.end() && found->second && !found->second->TimeStartDeleteCharacter.empty();
}

void ChangeCharacterPanel::Click_Back() {
    if (IsRosterShown()) {
        // Without any hero there is nobody to go on with, so going back means logging out.
        return characterCount > 0 ? ConfirmSelection() : NetworkManager::Instance->Logout({});
    }
    ZoomOut();
}

// ---- Playing another one

void ChangeCharacterPanel::Click_SelectCharacter() { ConfirmSelection(); }

/// Leaves with the hero that is looked at, or else with the one who was played.
void ChangeCharacterPanel::ConfirmSelection() {
    const auto selected = Find(selectedId, &CharacterRecord::Id);
    const auto next = selected ? selected : NextToPlay();
    if (!next) return;
    // The saved name alone is not enough: after a failed switch, or when the played hero is being
    // deleted, it may differ from what the server has. The flag then forces a real selection.
    const bool isPlayed = next->N == SaveLoadData::Data.LastCharacterNicknamePlay && !isOutOfStep;
    isPlayed ? CloseRoster() : SelectCharacter(*next);
    // Silent only if the hero in view is the one already played. For a switch it is triggered
    // along with the request, without waiting for the replies.
    if (!selected || !isPlayed) GameEventHub::Trigger(GameEvent::Change_Character_Done);
}

Shared<CharacterRecord> ChangeCharacterPanel::NextToPlay() const {
    const auto played = Find(SaveLoadData::Data.LastCharacterNicknamePlay, &CharacterRecord::N);
    if (played && !IsDeleting(*played)) return played;
    const Characters& all = SaveLoadData::Data.CharacterData;
    const auto stays = std::ranges::find_if(all, [this](const auto& each) { return !IsDeleting(*each); });
    // The first one who stays. If all are being deleted, the played one is taken nevertheless; the
    // result is null if he is not found either.
    return stays != all.end() ? *stays : played;
}

void ChangeCharacterPanel::SelectCharacter(const CharacterRecord& character) {
    GameManager::ShowLoading(true);
    // Set before the request and cleared only when the player data has arrived. If either step
    // fails, the next confirmation asks the server again.
    isOutOfStep = true;
    NetworkManager::Instance->SelectCharacter(character.N,
                                              {this, &ChangeCharacterPanel::OnSelectCharacterReply});
}

void ChangeCharacterPanel::OnSelectCharacterReply(int key, int resultCode) {
    if (resultCode != 0) {
        GameManager::ShowLoading(false);
        return NetworkManager::ShowErrorPopup(key, resultCode);
    }
    NetworkManager::Instance->LoadPlayerData({this, &ChangeCharacterPanel::OnPlayerDataLoaded});
}

void ChangeCharacterPanel::OnPlayerDataLoaded(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) {
        const auto text = LocalizeSystem::GetText(StringKey::Confirm_get_inventory_failed_1);
        // Confirming goes through the whole selection again, not just the loading, because the
        // flag is still set.
        return UiManager::Instance->ShowPopup<ConfirmPopup>(
            {.data = ConfirmPopupData{.content = Format("{0}({1})", text, key),
                                      .onConfirm = {this, &ChangeCharacterPanel::ConfirmSelection},
                                      .showCancelButton = true}});
    }
    isOutOfStep = false;
    CloseRoster();
    FriendManager::SetPresence(Availability::Online);
}

void ChangeCharacterPanel::CloseRoster() {
    // Stops a running zoom and brings the camera home before the panel closes.
    if (!IsRosterShown()) ShowRosterAtOnce();
    Hide(nullptr);
}

// ---- Deleting one

void ChangeCharacterPanel::Click_DeleteCharacter() {
    const auto character = Find(selectedId, &CharacterRecord::Id);
    if (!character) return;
    const auto shares = character->InventoryItemDatas.find(InventoryTab::Share);
    const auto isHis = [&](const auto& item) { return item->PI == character->Id; };
    // A missing tab or an empty pointer counts as no shared items. With one or more, the player is
    // first warned with their number and confirms the deletion after that.
    const auto shared = shares == character->InventoryItemDatas.end() || !shares->second
                            ? 0
                            : std::ranges::count_if(*shares->second, isHis);
    if (shared < 1) return ShowDeleteConfirmation();
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{
             .title = LocalizeSystem::GetText(StringKey::Confirm_delete_character_title),
             .content =
                 Format(LocalizeSystem::GetText(StringKey::Warning_character_have_item_shared), shared),
             .onConfirm = {this, &ChangeCharacterPanel::ShowDeleteConfirmation},
             .showCancelButton = true}});
}

void ChangeCharacterPanel::ShowDeleteConfirmation() {
    // Looked up again at each step, as the list or the selection may have changed while a popup
    // was open.
    const auto character = Find(selectedId, &CharacterRecord::Id);
    if (!character) return;
    UiManager::Instance->ShowPopup<ConfirmDeletePopup>(
        {.data = ConfirmDeletePopupData{
             .title = LocalizeSystem::GetText(StringKey::Confirm_delete_character_title),
             .content =
                 Format(LocalizeSystem::GetText(StringKey::Confirm_delete_character_content), character->N),
             .confirmName = character->N,
             .onDelete = {this, &ChangeCharacterPanel::DeleteSelectedCharacter}}});
}

/// Who has not played yet goes at once; others after a while.
void ChangeCharacterPanel::DeleteSelectedCharacter() {
    const auto character = Find(selectedId, &CharacterRecord::Id);
    if (!character) return;
    // With an ECDI of 3, a hero whose E is 3 goes at once and one whose E is 4 gets a countdown.
    if (RemoteConfigManager::Config->ECDI >= character->E) {
        // Lets the reply tell this deletion from one that a countdown has asked for: only this one
        // reports its success and leads back to all heroes.
        deletedAtOnce = character->Id;
        return RequestDeletion(character->Id);
    }
    // This may refill the plaques, so it comes before one is picked by its place.
    if (!IsRosterShown()) ZoomOut();
    characterItems.at(PlaceOf(character))->StartDeleteCountdown();
    if (character->N != SaveLoadData::Data.LastCharacterNicknamePlay) return;
    // His start time is set by now, so NextToPlay prefers somebody who stays. It cannot return
    // null here, because the played hero himself is its last resort. The server is not told yet,
    // hence the flag below.
    PlayNextTime(NextToPlay());
    isOutOfStep = true;
}

/// The server still has him as the played one.
void ChangeCharacterPanel::OnCharacterKept(const Shared<CharacterRecord>& character) {
    // Takes back the change that DeleteSelectedCharacter made to the saved choice. The flag stays
    // set, so the next confirmation still selects him on the server.
    if (character == NetworkManager::PlayerData) PlayNextTime(character);
}

void ChangeCharacterPanel::RequestDeletion(std::int64_t id) {
    GameManager::ShowLoading(true);
    auto& pending = ChangeCharacterElement::pendingDeleteIds;
    pending.push_back(id);
    // Only the first entry sends at once. If three heroes are due together, the second and third
    // wait until OnDeleteCharacterReply sends them in turn.
    if (pending.size() == 1) SendNextDeletion();
}

void ChangeCharacterPanel::SendNextDeletion() {
    // The request goes out even if he is no longer in the list, as only a reply takes his id off
    // the queue and lets the next one follow.
    const auto character = Find(ChangeCharacterElement::pendingDeleteIds.front(), &CharacterRecord::Id);
    NetworkManager::Instance->SendDataToServer(NetworkKey::DeleteCharacter,
                                               DeleteCharacterRequest{.N = character ? character->N : ""},
                                               {this, &ChangeCharacterPanel::OnDeleteCharacterReply}, 5, 1);
}

void ChangeCharacterPanel::OnDeleteCharacterReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    auto& pending = ChangeCharacterElement::pendingDeleteIds;
    // Show may have emptied the queue in the meantime; such a late reply belongs to nobody.
    if (pending.empty()) return;
    const auto id = pending.front();
    pending.erase(pending.begin());
    const bool isAtOnce = id == deletedAtOnce, isDone = resultCode == 0;
    if (isAtOnce) deletedAtOnce = 0;
    if (isDone) {
        // The pointer held here keeps the record alive while Forget takes it out of the list.
        if (const auto character = Find(id, &CharacterRecord::Id)) Forget(*character);
        if (isAtOnce && !IsRosterShown()) ZoomOut();
        if (isAtOnce) ToastManager::SayDone(StringKey::Toast_delete_character_success);
        FriendManager::SetPresence(Availability::Online);
    } else {
        // Noted before the refill below, which starts his countdown again; it would end at once
        // and send the same request over and over.
        if (!isAtOnce) ChangeCharacterElement::refusedDeleteIds.push_back(id);
        NetworkManager::ShowErrorPopup(key, resultCode, ReadAnewIfLost(resultCode));
    }
    // The plaques are refilled after the last reply only, not between two deletions.
    pending.empty() ? RefreshRows(false) : SendNextDeletion();
}

void ChangeCharacterPanel::Forget(const CharacterRecord& character) {
    FirebaseManager::LogEvent("character", "delete", Format("character_{0}", character.CID));
    if (const auto race = RaceSystem::Instance; race && race->joinedName == character.N)
        race->needRefresh = true;  // another one may join it now
    if (const auto& shared = NetworkManager::Instance->SharedItems) {
        std::erase_if(*shared, [&](const auto& item) { return item->PI == character.Id; });
        CloseGaps(*shared);
    }
    auto& saved = SaveLoadData::Data;
    saved.IndicatorOfCharacter.erase(character.Id);
    saved.SettingOfCharacter.erase(character.Id);
    // He must be in the list, because the entry is erased without a check; the caller has just
    // found him there.
    const auto entry = std::ranges::find(saved.CharacterData, character.Id, &CharacterRecord::Id);
    const int index = static_cast<int>(entry - saved.CharacterData.begin());
    saved.CharacterData.erase(entry);
    // The played hero is saved by place, so the place has to follow the list. If he was at 2 and
    // the one at 0 goes, he is now at 1. If he goes himself, nobody is noted as played; if a later
    // one goes, nothing changes.
    if (index == saved.LastCharacterPlay) {
        saved.LastCharacterPlay = -1;
        saved.LastCharacterNicknamePlay.clear();
    } else if (index < saved.LastCharacterPlay) {
        --saved.LastCharacterPlay;
        saved.LastCharacterNicknamePlay = saved.CharacterData[saved.LastCharacterPlay]->N;
    }
}
