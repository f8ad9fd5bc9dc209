#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

struct AvatarData;
using ItemRecord = struct Data3;

/// One of the things that a player has received, on the last page of ReceiveGiftPanel.
class ReceiveGiftItem : public Component {
public:
    Ref<ReceiveGiftItem> SetData(const Shared<ItemRecord>& item);

private:
    void SetAvatar(const ItemRecord& item);
    void SetItem(ItemRecord& item);
    static std::string AmountOf(ItemRecord& item);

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
