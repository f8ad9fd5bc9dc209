#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

struct AvatarData;
struct Data3;

/// Something that comes with a mail.
class MailAttachmentElement : public Component {
public:
    void SetData(const Shared<Data3>& item, bool isReceived);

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

    Shared<Data3> shown;
};
