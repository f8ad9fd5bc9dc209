#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/data/any.h"
#include "game/data/friend_records.h"

/// A friend with whom the player can talk.
class ChatFriendElement : public Component {
public:
    using SelectCallback = Callback<Ref<ChatFriendElement>, bool>;

    /// Without a record it hides.
    void Init(const Shared<FriendRecord>& record, SelectCallback onSelect);
    void SetSelected(bool isSelected);
    const Shared<FriendRecord>& FriendData() const { return friendData; }
    const std::string& DirectChannelName() const { return directChannelName; }
    /// The same for both players.
    static std::string ChannelNameOf(const std::string& one, const std::string& other);

    void Click_ReadMessage();

private:
    void OnDestroyed() override { StopListening(); }
    void StopListening();
    void RefreshPresence();
    void HandleDirectMessage(const Any& payload);
    void ShowNewMessage();
    void ShowPicture(std::int64_t index, const Shared<Texture>& picture);

    Ref<Graphic> background;
    std::vector<Color> backgroundColors;  // selected the second one
    Ref<Shape> portrait;
    std::vector<Paint> portraitPaints;  // by class
    Ref<Image> avatarIcon;
    std::vector<Shared<Texture>> avatarIconDefaults;  // by account type
    Ref<Text> userName;
    std::vector<Color> userNameColors;  // selected the second one
    Ref<Text> characterName;
    std::vector<Color> characterColors;  // by class; the first one for those who are away
    Ref<Object> offline;
    Ref<Text> offlineText;
    Ref<Object> newMessage;

    Shared<FriendRecord> friendData;
    SelectCallback onSelect;
    std::string directChannelName;
};
