#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "game/events/place_rewards.h"
#include "game/player/avatar_picture.h"

struct AvatarData;

/// A lane of the race: who sails on it, how far he has come, and what his place brings.
class RaceItem : public Component {
public:
    void SetData(const Shared<RacerRecord>& entry, const RewardList& rewards);
    /// A place that nobody has taken.
    void SetEmpty(int rank, const RewardList& rewards);

private:
    float Progress() const;
    void ShowReward(const PrizeRecord& reward);
    Routine AnimateBoat();

    Ref<Text> stt;  // the place
    Ref<Text> nameCharacter;
    Ref<AvatarPicture> avatarIcon;
    Ref<Object> nullPlayer;  // an empty seat
    Ref<Image> iconClass;
    Shared<Texture> iconGuadiranClass, iconGunnerClass, iconAssasinClass;
    Ref<Text> point;
    Ref<Object> pointObj;
    Ref<Slider> slider;
    Ref<Image> boat;
    Shared<Texture> myBoard, theirBoard;
    Ref<Object> vFX;  // at the finish
    Ref<Image> rewardGoldIcon;
    Ref<Text> amountGold;
    Shared<Texture> goldSprite, gemSprite;
    Ref<Image> rewardBoxIcon;
    Ref<Text> amountBox;

    Shared<RacerRecord> data;
    float progress = 0;
    Routine boatRoutine;
};
