#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

struct AvatarData;
struct Data3;

/// One of the things that a player has received, on the last page of ReceiveGiftPanel.
class ReceiveGiftItem : public Component {
public:
    Ref<ReceiveGiftItem> SetData(const Shared<Data3>& item);

private:
    void SetAvatar(const Data3& item);
    void SetItem(Data3& item);
    static std::string AmountOf(Data3& item);

    Ref<GradeLook> background;

    Ref<Object> avatar;
    Ref<AvatarPicture> avatarIcon;
    Ref<GradeLook> avatarTitle;

    Ref<Object> otherItem;
    Ref<Text> itemNameText;
    Ref<Text> itemAmountText;
    Ref<Image> itemIcon;
    std::vector<Shared<Texture>> goldSprites;  // heaps, by the packs of the shop
    std::vector<Shared<Texture>> gemSprites;
};
