#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "game/player/avatar_picture.h"
#include "game/ui/grade_look.h"

struct AvatarData;
struct DailyLoginRewardData;

/// A day of the calendar and its gift: still to come, ready to be taken, or taken.
class DailyLoginItem : public Component {
public:
    void SetData(const Shared<DailyLoginRewardData>& reward);
    void ShowTapToClaim() { SetClaimable(true); }
    void HideTapToClaim() { SetClaimable(false); }

    void Click_ReceiveReward();

private:
    void ShowState();
    void SetClaimable(bool on);
    void ShowAvatar();
    void ShowItem();
    void SetSize(Vec3 scale);

    void RequestReceiveReward();
    void OnReceiveRewardReply(int key, int resultCode);
    void TakeReward();
    void NoteReceived();
    void ShowGachaBoxReward(const std::vector<Shared<ItemRecord>>& contents);

    Ref<RectTransform> content;  // as large as a big day
    Vec3 scaleSmallSize{0.75f, 0.75f, 0.75f};
    float claimHeight = 56;  // that a gift stands higher while it can be taken
    Ref<GradeLook> contentBg;
    Ref<Object> received;
    Ref<Object> tapToClaim;
    Ref<Text> countDay;
    Ref<Image> itemIcon;
    Shared<Texture> goldSprite;
    Shared<Texture> gemSprite;
    Ref<Text> amountText;
    Ref<GradeLook> avatarTitle;
    Ref<AvatarPicture> avatarIcon;

    Shared<DailyLoginRewardData> rewardData;
    bool isReplyLate = false;  // it may still come, and the gift with it
};
