/*
 * Declares the cell that shows one attachment's picture, count, grade border and received mark.
 */
#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

struct AvatarData;
using ItemRecord = struct Data3;

/// Something that comes with a mail.
class MailAttachmentElement : public Component {
public:
    void SetData(const Shared<ItemRecord>& item, bool isReceived);

private:
    void ShowAvatar();
    void ShowCurrency();
    void ShowItem();

    Ref<GradeLook> border;
    Ref<Image> itemIcon;
    Ref<AvatarPicture> avatarIcon;
    Shared<Texture> goldSprite;
    Shared<Texture> gemSprite;
    Ref<Text> countText;
    Ref<Object> received;

    // The mail's own record, not a copy: a grade that ShowAvatar or ShowItem finds is written into
    // it.
    Shared<ItemRecord> shown;
};
