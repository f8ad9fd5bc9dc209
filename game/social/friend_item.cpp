/*
 * Shows one player as a row in a friends list and turns taps on its buttons into requests to
 * FriendManager. Init binds the row to a shared record and listens to it: a change of relation
 * runs RefreshButtons, a change of presence runs RefreshPresence. Tab and relation together choose
 * the buttons, and a player whose relation no longer fits the tab goes through Leave. A row may be
 * given another record while an answer is still on its way, so callbacks for pictures, replies and
 * the removal question compare the record they were made for with data before they touch the row.
 */
#include "game/social/friend_item.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "engine/input/touches.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/social/chat_popup.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/friend_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/time_ago.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(FriendItem, background, backgroundColors, highlight, loading, portrait, portraitPaints, avatarIcon,
          avatarIconDefaults, usernameText, characterIcons, characterIconColors, textOnOffColors, rankIcon,
          lastCharacterNameText, statusIcon, statusIconSprites, statusText, tabSearchButtons, addFriendButton,
          friendIcon, tabFriendButtons, favoriteStar, defaultTabFriendButtons, allTabFriendButtons,
          addFavoritesFriendButton, removeFavoritesFriendButton, tabRequestButtons, incomingRequestButtons,
          outgoingRequestButtons, Click_SendFriendRequest, Click_AcceptFriendRequest,
          Click_DeclineFriendRequest, Click_CancelFriendRequest, Click_ShowAllTabFriendButtons,
          Click_ViewFriend, Click_ChatFriend, Click_RemoveFriend, Click_AddFavoriteFriend,
          Click_RemoveFavoriteFriend)

namespace {

constexpr std::size_t mostCharacters = 5;

}  // namespace

FriendItem& FriendItem::Init(FriendTabType tab, const Shared<FriendRecord>& record, Callback<> whenGone) {
    StopListening();
    // Emptied until the row is filled: RefreshButtons below may call Leave, and then neither the
    // former caller nor the new one hears of it.
    onGone = {};
    data = record;
    tabType = tab;
    data->OnFriendTypeChanged.Add({this, &FriendItem::RefreshButtons});
    data->OnPresenceChanged.Add({this, &FriendItem::RefreshPresence});
    // A request for the former player may still be open. WhenDone ignores its answer once data has
    // changed, so nothing else would switch this off.
    loading->SetActive(false);
    // Comes before RefreshButtons, since it marks the signed-in player as Local_User, and before
    // RefreshPresence, whose activity may recolour the class icons set here.
    ShowProfile();
    ShowRankAndCharacter();
    RefreshPresence();
    RefreshButtons();
    object->SetActive(true);
    onGone = std::move(whenGone);
    return *this;
}

// Hides first and calls back second, so a callback that fills this row anew through Init is not
// undone.
void FriendItem::Leave() {
    object->SetActive(false);
    onGone();
}

void FriendItem::StopListening() {
    if (!data) return;
    data->OnFriendTypeChanged.Remove({this, &FriendItem::RefreshButtons});
    data->OnPresenceChanged.Remove({this, &FriendItem::RefreshPresence});
}

// ---- Who he is

Color FriendItem::ColorOfClass(std::string_view classId) const {
    // Text that is no number and a number past the end both give colour 0, the one for an empty
    // slot: with 6 colours, "4" gives colour 4 and "9" gives colour 0. There must be at least one
    // colour, or at() throws.
    std::size_t number = 0;
    const bool isClass = ReadNumber(classId, number) && number < characterIconColors.size();
    return characterIconColors.at(isClass ? number : 0);
}

void FriendItem::ShowProfile() {
    usernameText->text = data->FN;
    const auto classes = Parts(data->CL, ',');
    // Goes over the icons and not the classes, so slots used by a former player with more
    // characters are reset: with 5 icons and the list "2,4", the icons at 2, 3 and 4 get colour 0.
    for (std::size_t i = 0; i < characterIcons.size(); ++i)
        characterIcons[i]->color = ColorOfClass(i < classes.size() ? classes[i] : "");
    avatarIcon->SetEnabled(false);
    const auto show = [this, asked = data](std::int64_t index, const Shared<Texture>& picture) {
        if (asked == data) ShowPicture(index, picture);
    };
    FriendManager::Instance->GetProfilePicture(data->FI, FriendManager::PictureIdOf(*data), {this, show});
    // Local_User makes RefreshButtons stop before it shows any group of buttons. The type is
    // written into the shared record, so other rows with this record see it too.
    const bool isPlayer = data->FI == AuthenticationServiceManager::GetPlayerId();
    if (isPlayer) data->DataType = FriendRelationType::Local_User;
    highlight->SetActive(isPlayer);
}

void FriendItem::ShowPicture(std::int64_t index, const Shared<Texture>& picture) {
    avatarIcon->SetEnabled(true);
    const auto last = std::ssize(avatarIconDefaults) - 1;
    // A negative index means that the passed picture is used. Otherwise the index picks a default,
    // and one past the end falls back to the first: with 4 defaults, 2 takes the third and 6 the
    // first.
    avatarIcon->sprite = index < 0 ? picture : avatarIconDefaults.at(index > last ? 0 : index);
}

void FriendItem::ShowRankAndCharacter() {
    const auto medal = GameData::VarnokMedalIcons.find(GameData::GetMedalIndex(data->LS));
    rankIcon->SetEnabled(medal != GameData::VarnokMedalIcons.end());
    if (rankIcon->IsEnabled()) rankIcon->sprite = Texture::Load(medal->second);
    ShowLastCharacter();
}

void FriendItem::ShowLastCharacter() {
    // A PC outside the class colours means that no last character is known: paint 0 and an empty
    // name. portraitPaints must be at least as long as characterIconColors, or at() throws.
    const bool isClass = data->PC >= 0 && data->PC < std::ssize(characterIconColors);
    portrait->paint = portraitPaints.at(isClass ? data->PC : 0);
    lastCharacterNameText->text = isClass ? data->PN : "";
    if (isClass) lastCharacterNameText->color = characterIconColors[data->PC];
}

// ---- Where he is

void FriendItem::ShowStatus(bool isOnline, int icon, const std::string& text) {
    background->color = backgroundColors.at(isOnline);
    usernameText->color = statusText->color = statusIcon->color = textOnOffColors.at(isOnline);
    statusIcon->sprite = statusIconSprites.at(icon);
    statusText->text = text;
}

void FriendItem::RefreshPresence() {
    const auto showOffline = [this](DateTime lastSeen) {
        ShowStatus(false, 0, Format(LocalizeSystem::GetText(StringKey::Offline), TimeAgo(lastSeen)));
    };
    const auto showOnline = [this](int icon, TextKey text) {
        ShowStatus(true, icon, LocalizeSystem::GetText(text));
    };
    const auto& presence = data->CurrentPresence;
    // Without a presence, the record's own IsOnline and LO decide. An LO that cannot be parsed is
    // replaced by the server's current time.
    if (!presence && !data->IsOnline)
        return showOffline(DateTime::Parse(data->LO).value_or(NetworkManager::GetServerTime()));
    if (!presence) return showOnline(1, StringKey::Online_title);
    // Returns before ShowActivity, so an offline player keeps the classes and the last character
    // from his record.
    if (presence->Availability != Availability::Online) return showOffline(presence->LastSeen);
    if (!presence->Activity) return showOnline(1, StringKey::Online_title);
    const auto status = presence->Activity->Status;
    if (status == FriendActivity::Status_InGame) {
        showOnline(2, StringKey::InGame_title);
    } else if (status == FriendActivity::Status_InParty) {
        showOnline(2, StringKey::InParty_title);
    } else {
        showOnline(1, StringKey::Online_title);
    }
    ShowActivity(*presence->Activity);
}

void FriendItem::ShowActivity(const FriendActivity& activity) {
    if (!activity.ListCharacterId.empty()) data->CL = activity.ListCharacterId;
    const auto classes = Parts(data->CL, ',', Empty::Kept);
    // Two limits apply, this one and the number of icons: 7 classes and 6 icons colour the icons 0
    // to 4.
    const auto count = std::min(classes.size(), mostCharacters);
    for (std::size_t i = 0; i < std::min(count, characterIcons.size()); ++i)
        characterIcons[i]->color = ColorOfClass(classes[i]);
    if (activity.CharacterId == 0) return;
    if (activity.ListCharacterId.empty()) {
        const auto classId = std::to_string(activity.CharacterId);
        data->CL += "," + classId;
        if (count < characterIcons.size()) characterIcons[count]->color = ColorOfClass(classId);
    }
    if (activity.CharacterName.empty()) return;
    data->PN = activity.CharacterName;
    data->PC = activity.CharacterId;
    ShowLastCharacter();
}

// ---- What can be done

void FriendItem::RefreshButtons() {
    using enum FriendRelationType;
    // This also runs on a visible row when the relation changes, and the buttons of the former
    // relation would stay on.
    for (const auto& group : {tabSearchButtons, tabFriendButtons, tabRequestButtons, favoriteStar})
        group->SetActive(false);
    ShowAllFriendButtons(false);
    const auto type = data->DataType;
    if (type == Local_User) return;
    // A favourite is a friend too, so the Friend tab keeps him, while the Favorite tab wants the
    // type Favorite itself. A Favorite who becomes a Friend stays in the first and leaves the
    // second; an Incoming_Request that becomes a Friend leaves the Request tab. In the Search tab
    // nobody leaves.
    const bool isFriend = type == Friend || type == Favorite;
    const bool isRequest = type == Outgoing_Request || type == Incoming_Request;
    if (isRequest && (tabType == FriendTabType::Search || tabType == FriendTabType::Request)) {
        ShowRequestButtons(type == Incoming_Request);
    } else if (tabType == FriendTabType::Search) {
        tabSearchButtons->SetActive(true);
        friendIcon->SetActive(isFriend);
        addFriendButton->SetActive(!isFriend);
    } else if (tabType == FriendTabType::Favorite ? type == Favorite
                                                  : isFriend && tabType != FriendTabType::Request) {
        ShowFriendButtons(type == Favorite);
    } else {
        Leave();
    }
}

void FriendItem::ShowRequestButtons(bool isIncoming) {
    // Needed when the reply to Click_SendFriendRequest leads here, as the search buttons are then
    // still on.
    tabSearchButtons->SetActive(false);
    tabRequestButtons->SetActive(true);
    incomingRequestButtons->SetActive(isIncoming);
    outgoingRequestButtons->SetActive(!isIncoming);
}

void FriendItem::ShowFriendButtons(bool isFavorite) {
    tabFriendButtons->SetActive(true);
    favoriteStar->SetActive(isFavorite);
    removeFavoritesFriendButton->SetActive(isFavorite);
    addFavoritesFriendButton->SetActive(!isFavorite);
}

/// They take the place of the status.
void FriendItem::ShowAllFriendButtons(bool areShown) {
    defaultTabFriendButtons->SetActive(!areShown);
    allTabFriendButtons->SetActive(areShown);
    statusText->object->SetActive(!areShown);
}

/// A tap anywhere else puts the further buttons away.
void FriendItem::Update() {
    if (!allTabFriendButtons->IsActive()) return;
    for (const auto& touch : Touches::All()) {
        // A new touch clears the flag, and the clicks that keep the buttons open set it, so a lift
        // closes them unless such a click came first. Click_ShowAllTabFriendButtons sets it too,
        // or the lift of the tap that opened the buttons could close them.
        if (touch.isNew) isButtonClicked = false;
        if (touch.isLifted && !isButtonClicked) ShowAllFriendButtons(false);
    }
}

Callback<bool> FriendItem::WhenDone(std::function<void(bool)> rest) {
    loading->SetActive(true);
    return {this, [this, asked = data, rest](bool isDone) {
                // The row shows another player by now. Even loading is left alone, as it may stand
                // for a request about him.
                if (asked != data) return;
                loading->SetActive(false);
                if (isDone && rest) rest(isDone);
            }};
}

void FriendItem::Click_SendFriendRequest() {
    FriendManager::Instance->SendFriendRequest(data->FI,
                                               WhenDone([this](bool) { ShowRequestButtons(false); }), true);
}

void FriendItem::Click_AcceptFriendRequest() {
    // AcceptFriendRequest reports without a result, so true is passed on. WhenDone runs as the
    // capture is made, which shows loading at once.
    FriendManager::Instance->AcceptFriendRequest(data->FI, {this, [done = WhenDone()] { done(true); }});
}

void FriendItem::Click_DeclineFriendRequest() {
    FriendManager::Instance->DeclineFriendRequest(data->FI, WhenDone());
}

void FriendItem::Click_CancelFriendRequest() {
    FriendManager::Instance->CancelFriendRequest(data->FI, WhenDone());
}

void FriendItem::Click_ShowAllTabFriendButtons() {
    isButtonClicked = true;
    ShowAllFriendButtons(true);
}

void FriendItem::Click_ViewFriend() {
    isButtonClicked = true;
    ToastManager::Say(StringKey::Toast_coming_soon);
}

void FriendItem::Click_ChatFriend() {
    isButtonClicked = true;
    const ChatPopupData conversation{.tabIndex = ChatPopupData::Friends, .friendId = data->FI};
    UiManager::Instance->ShowPopup<ChatPopup>({.data = conversation});
}

void FriendItem::Click_RemoveFriend() {
    // Remove reads data when it runs, so without the comparison a late confirmation would remove
    // whoever the row shows by then.
    const auto remove = [this, asked = data] {
        if (asked == data) Remove();
    };
    const ConfirmPopupData question{
        .content = Format(LocalizeSystem::GetText(StringKey::Confirm_delete_friend), EscapeTags(data->FN)),
        .onConfirm = {this, remove},
        .showCancelButton = true,
        .cancelText = LocalizeSystem::GetText(StringKey::Button_cancel),
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void FriendItem::Remove() {
    FriendManager::Instance->RemoveFriend(data->FI, WhenDone([this](bool) { Leave(); }));
}

void FriendItem::Click_AddFavoriteFriend() {
    isButtonClicked = true;
    const auto show = [this](bool) {
        addFavoritesFriendButton->SetActive(false);
        removeFavoritesFriendButton->SetActive(true);
        favoriteStar->SetActive(true);
    };
    FriendManager::Instance->AddFavoriteFriend(data->FI, WhenDone(show));
}

void FriendItem::Click_RemoveFavoriteFriend() {
    isButtonClicked = true;
    const auto show = [this](bool) {
        // In the Favorite tab the player has lost his place; in another tab he is still a friend,
        // and just the star and the button change.
        if (tabType == FriendTabType::Favorite) return Leave();
        addFavoritesFriendButton->SetActive(true);
        removeFavoritesFriendButton->SetActive(false);
        favoriteStar->SetActive(false);
    };
    FriendManager::Instance->RemoveFavoriteFriend(data->FI, WhenDone(show));
}
