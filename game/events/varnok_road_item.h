#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

struct AvatarData;
struct VarnokRoadRewardData;

/// A reward on the star road: still too far, ready to be taken, or taken.
class VarnokRoadItem : public Component {
public:
    /// As it is before the player has come so far.
    Ref<VarnokRoadItem> Setup(const Shared<VarnokRoadRewardData>& row);
    /// He has come so far.
    void SetReceivedState(bool isReceived);

    void Click_ShowPopupGift();

private:
    void ShowMedal();
    void ShowAvatar();
    void ShowThing();

    void Claim();
    void OnClaimReply(int key, int resultCode);
    void RevealAvatar() const;
    void RevealThing() const;
    void OpenGachaBox() const;

    Ref<GradeLook> contentBg;
    Ref<Image> rankIcon;
    Shared<Texture> rankIconSpriteDefault;
    std::vector<Color> rankIconColors;  // of the default picture: before, and once it is reached
    Ref<Text> varnokStarText;
    Ref<Object> received;
    Ref<Object> tapToClaim;
    Ref<Text> itemNameText;
    Ref<Image> itemIcon;
    Shared<Texture> goldSprite, gemSprite;
    Ref<Text> amountText;
    Ref<GradeLook> avatarTitle;
    Ref<AvatarPicture> avatarIcon;

    Shared<VarnokRoadRewardData> reward;
};
