/*
 * Fills one chat bubble from a log entry: look and placement by side, avatar, names, text and
 * time. SetEntry writes the content first and measures last, because the widths of the names and
 * the height of the bubble follow from the texts. ShowIfNotSent is the measuring half and can also
 * be called alone when the state of the entry has changed.
 */
#include "game/social/chat_message_element.h"

#include "engine/data/text.h"
#include "engine/text/inline_pictures.h"
#include "game/common/common_utils.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"

COMPONENT(ChatMessageElement, rectTransform, background, backgroundColors, backgroundPositions, avatar,
          avatarPositions, portrait, portraitPaints, avatarIcon, avatarIconDefaults, userNameText,
          userNameColors, characterNameText, characterNameColors, chatMessageText, messageFit, roomBesideText,
          chatMessageColors, dateTimeText, dateTimeColors, notSent)

static constexpr std::string_view pictureTag = R"(<sprite="chat_sprite_assets" index=)";

// Lets one background and one avatar serve both sides, by taking the placement from the sample for
// the side in question.
void ChatMessageElement::CopyRectLayout(RectTransform& target, const RectTransform& original) {
    target.anchorMin = original.anchorMin;
    target.anchorMax = original.anchorMax;
    target.pivot = original.pivot;
    target.anchoredPosition = original.anchoredPosition;
}

std::string ChatMessageElement::WithPictures(std::string_view message) {
    static const int pictureCount = CountInlinePictures("chat_sprite_assets");
    std::string shown;
    while (!message.empty()) {
        // Without a tag the rest counts as plain text: npos becomes the size, and the loop ends at
        // the break below.
        const auto begin = std::min(message.find(pictureTag), message.size());
        shown += EscapeTags(message.substr(0, begin));
        message.remove_prefix(begin);
        if (message.empty()) break;
        const auto end = message.find_first_not_of("0123456789", pictureTag.size());
        int number = 0;
        // With 20 pictures, a tag with 7 is let through and one with 25 is not. A tag that lacks
        // its closing bracket is refused too.
        const bool isPicture =
            end != message.npos && message[end] == '>' &&
            ReadNumber(message.substr(pictureTag.size(), end - pictureTag.size()), number) &&
            number < pictureCount;
        // A refused tag gives up just its first character, which is escaped. The search goes on
        // behind it, so a good tag further on is still found and each round shortens the message.
        const auto length = isPicture ? end + 1 : 1;
        shown += isPicture ? std::string(message.substr(0, length)) : EscapeTags(message.substr(0, length));
        message.remove_prefix(length);
    }
    return shown;
}

void ChatMessageElement::SetEntry(const Shared<ChatLogEntry>& entry) {
    this->entry = entry;
    ApplyBackground();
    ShowAvatar();
    ShowNames();
    ShowMessageAndTime();
    object->SetActive(true);
    ShowIfNotSent();
}

void ChatMessageElement::ShowIfNotSent() {
    notSent->SetActive(entry->IsNotSent);
    // Both width limits must be set before the bubble is refreshed, since they decide where the
    // text wraps and so how high the row becomes.
    messageFit->maxWidth = rectTransform->LocalRect().width - roomBesideText;
    FitNames();
    const auto bubble = background->object->Get<RectTransform>();
    bubble->Refresh();
    rectTransform->size.y = bubble->LocalRect().height;
}

void ChatMessageElement::FitNames() {
    constexpr float roomBesideNames = 192;  // for the portrait and the gaps
    const auto widthOf = [](const Ref<Text>& text) {
        return text->object->IsSwitchedOn() ? text->PreferredSize(std::numeric_limits<float>::max()).x : 0;
    };
    const float room = rectTransform->LocalRect().width - roomBesideNames - widthOf(dateTimeText);
    const auto fit = [&](const Ref<Text>& name, const Ref<Text>& other) {
        // With a room of 600 and names 100 and 550 wide, the first may take max(300, 50) = 300 and
        // the second max(300, 500) = 500, so the short one leaves its rest to the long one. A
        // hidden name counts as 0 and leaves the whole 600.
        name->object->Get<FitContent>()->maxWidth = std::max(room / 2, room - widthOf(other));
    };
    fit(userNameText, characterNameText);
    fit(characterNameText, userNameText);
}

void ChatMessageElement::ApplyBackground() {
    background->color = backgroundColors.at(Side());
    CopyRectLayout(*background->object->Get<RectTransform>(), *backgroundPositions.at(Side()));
}

void ChatMessageElement::ShowAvatar() {
    // ChatPopup hides the avatar within a row of messages by one sender, so a reused element has
    // to show it again.
    SetAvatarVisible(true);
    avatarIcon->SetEnabled(false);
    // The player's own messages show the avatar he has now, those of others the one that came with
    // the message.
    const auto& picture =
        entry->FromSelf ? AuthenticationServiceManager::AvatarType : entry->Message.AvatarType;
    const auto show = [this, asked = entry](std::int64_t index, const Shared<Texture>& picture) {
        // An avatar that arrives after the element got another entry is dropped.
        if (asked == entry) OnAvatarLoaded(index, picture);
    };
    FriendManager::Instance->GetProfilePicture(entry->SenderId, picture, {this, show});
    CopyRectLayout(*avatar, *avatarPositions.at(Side()));
}

// The number comes from the sender.
void ChatMessageElement::OnAvatarLoaded(std::int64_t index, const Shared<Texture>& picture) {
    avatarIcon->SetEnabled(true);
    // A number past the built-in pictures shows the first one; a negative one stands for the
    // loaded picture.
    const bool isBuiltIn = index >= 0 && index < std::ssize(avatarIconDefaults);
    avatarIcon->sprite = index < 0 ? picture : avatarIconDefaults.at(isBuiltIn ? index : 0);
}

void ChatMessageElement::ShowNames() {
    const auto& message = entry->Message;
    userNameText->text = message.UserName.empty() ? "Guest Account" : message.UserName;
    userNameText->color = userNameColors.at(Side());
    // Compares the names as they were sent: when both are empty the name is hidden, and "Guest
    // Account" does not appear.
    userNameText->object->SetActive(message.UserName != message.CharacterName);
    // The range is taken from the colours and used for the portraits as well, so portraitPaints
    // needs at least as many entries.
    const bool isClass = message.ClassId >= 0 && message.ClassId < std::ssize(characterNameColors);
    characterNameText->text = message.CharacterName;
    characterNameText->color = characterNameColors.at(isClass ? message.ClassId : 0);
    portrait->paint = portraitPaints.at(isClass ? message.ClassId : 0);
}

void ChatMessageElement::ShowMessageAndTime() {
    const auto& message = entry->Message.Message;
    // WithPictures escapes what the sender wrote, so tags of his own do not act on the text.
    chatMessageText->text = message.empty() ? " " : WithPictures(message);
    if (!message.empty()) {
        const bool hasPictures = message.find(pictureTag) != message.npos;
        chatMessageText->anchor = hasPictures ? TextAnchor::Middle : TextAnchor::Top;
        chatMessageText->color = chatMessageColors.at(Side());
    }
    dateTimeText->text = CommonUtils::FormatDate(entry->Time.ToLocal(), "dd/MM/yyyy HH:mm");
    dateTimeText->color = dateTimeColors.at(Side());
}
