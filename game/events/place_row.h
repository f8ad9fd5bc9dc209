#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/events/place_rewards.h"

/// The base of the rows of boards: a player with his place, his points and what the place brings.
class PlaceRow : public Component {
protected:
    void ShowPlayer(const std::string& name, std::int64_t classId);
    /// The layouts are those of the whole board.
    void ShowScore(int score, int scoreLayout, int rewardLayout, const RewardList& rewards);
    void ShowScoreIcon(const Shared<Texture>& icon);
    void ShowPlace(const std::string& text);
    void ShowPlace(const Shared<Texture>& medal);
    virtual void ShowReward(const PrizeRecord& reward) = 0;
    void ShowReward(const PrizeRecord& reward, const std::string& amount);

    Ref<Object> Bg1;
    Ref<Object> Bg2;  // of the player's own row
    Ref<Image> iconClass;
    Shared<Texture> iconGuadiranClass, iconGunnerClass, iconAssasinClass;
    Ref<Text> characterName;
    Ref<Text> STT;
    Ref<Image> iconSTT;  // the medal of the first places
    Ref<Object> score1;  // beside a reward
    Ref<Object> score2;  // without one
    Ref<Text> score1Text, score2Text;
    Ref<Image> scoreIcon1, scoreIcon2, scoreIcon3;  // for short, middle and long scores
    Ref<Image> scoreIcon4, scoreIcon5, scoreIcon6;
    Ref<Object> reward;
    Ref<Image> rewardIcon1;  // beside long amounts
    Ref<Image> rewardIcon2;
    Ref<Text> numberReward;
    Shared<Texture> goldSprite, gemSprite;

private:
    std::array<Ref<Image>, 6> ScoreIcons() const {
        return {scoreIcon1, scoreIcon2, scoreIcon3, scoreIcon4, scoreIcon5, scoreIcon6};
    }
};
