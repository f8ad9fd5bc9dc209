#pragma once

#include "engine/canvas/fit_content.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/chat/chat_message.h"

/// A message in a conversation. Lists have the player's own look first, then that of others.
class ChatMessageElement : public Component {
public:
    void SetEntry(const Shared<ChatLogEntry>& entry);
    void SetAvatarVisible(bool isVisible) { avatar->object->SetActive(isVisible); }
    void ShowIfNotSent();
    const Shared<ChatLogEntry>& Entry() const { return entry; }

    /// All but its size.
    static void CopyRectLayout(RectTransform& target, const RectTransform& original);
    /// What a player wrote, for a text with tags: only the pictures of the chat are shown as such.
    static std::string WithPictures(std::string_view message);

private:
    void ApplyBackground();
    void ShowAvatar();
    void OnAvatarLoaded(std::int64_t index, const Shared<Texture>& picture);
    void ShowNames();
    void ShowMessageAndTime();
    /// The two names share what the time leaves them; a short one leaves more to the other.
    void FitNames();
    std::size_t Side() const { return entry->FromSelf ? 0 : 1; }

    Ref<RectTransform> rectTransform;
    Ref<Graphic> background;
    std::vector<Color> backgroundColors;
    std::vector<Ref<RectTransform>> backgroundPositions;
    Ref<RectTransform> avatar;
    std::vector<Ref<RectTransform>> avatarPositions;
    Ref<Shape> portrait;
    std::vector<Paint> portraitPaints;  // by class
    Ref<Image> avatarIcon;
    std::vector<Shared<Texture>> avatarIconDefaults;
    Ref<Text> userNameText;
    std::vector<Color> userNameColors;
    Ref<Text> characterNameText;
    std::vector<Color> characterNameColors;  // by class
    Ref<Text> chatMessageText;
    Ref<FitContent> messageFit;
    float roomBesideText = 260;
    std::vector<Color> chatMessageColors;
    Ref<Text> dateTimeText;
    std::vector<Color> dateTimeColors;
    Ref<Object> notSent;

    Shared<ChatLogEntry> entry;
};
