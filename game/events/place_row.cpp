/*
 * Fills the parts that the rows of the race board and of the rankings share. A derived row calls
 * ShowPlayer, ShowScore and ShowPlace from its SetData; ShowScore calls back into the derived
 * ShowReward, which words the amount and passes it to the overload here that sets picture and
 * text.
 */
#include "game/events/place_row.h"

#include "game/common/big_number_formatter.h"
#include "game/data/ranking_records.h"
#include "game/events/class_mark.h"
#include "game/net/network_manager.h"

COMPONENT(PlaceRow, Bg1, Bg2, iconClass, iconGuadiranClass, iconGunnerClass, iconAssasinClass, characterName,
          STT, iconSTT, score1, score2, score1Text, score2Text, scoreIcon1, scoreIcon2, scoreIcon3,
          scoreIcon4, scoreIcon5, scoreIcon6, reward, rewardIcon1, rewardIcon2, numberReward, goldSprite,
          gemSprite)

void PlaceRow::ShowPlayer(const std::string& name, std::int64_t classId) {
    // The own row is told by the name alone, not by an id.
    const bool isOwn = name == NetworkManager::PlayerData->N;
    Bg1->SetActive(!isOwn);
    Bg2->SetActive(isOwn);
    ShowClass(*iconClass, classId, {iconGuadiranClass, iconGunnerClass, iconAssasinClass});
    characterName->text = name;
}

void PlaceRow::ShowScore(int score, int scoreLayout, int rewardLayout, const RewardList& rewards) {
    const bool hasReward = !rewards.empty();
    reward->SetActive(hasReward);
    score1->SetActive(hasReward);
    score2->SetActive(!hasReward);
    (hasReward ? score1Text : score2Text)->text = BigNumberFormatter::Format(score, 10000);
    // Icons 0 to 2 belong to score1, 3 to 5 to score2. A score layout of 1 without a reward gives
    // 4, so scoreIcon5 is the one left on.
    const int shown = scoreLayout + (hasReward ? 0 : 3);
    for (int i = 0; const auto& icon : ScoreIcons()) icon->object->SetActive(i++ == shown);
    // A reward layout of -1 leaves both icons off, even if this place has a reward.
    rewardIcon1->object->SetActive(hasReward && rewardLayout == 0);
    rewardIcon2->object->SetActive(hasReward && rewardLayout == 1);
    if (hasReward) ShowReward(*rewards[0]);
}

// All six get the picture, so this may come before or after ShowScore picks the visible one.
void PlaceRow::ShowScoreIcon(const Shared<Texture>& icon) {
    for (const auto& each : ScoreIcons()) each->sprite = icon;
}

void PlaceRow::ShowReward(const PrizeRecord& reward, const std::string& amount) {
    rewardIcon1->sprite = rewardIcon2->sprite = PictureOf(reward, goldSprite, gemSprite);
    numberReward->text = amount;
}

void PlaceRow::ShowPlace(const std::string& text) {
    iconSTT->object->SetActive(false);
    STT->object->SetActive(true);
    STT->text = text;
}

void PlaceRow::ShowPlace(const Shared<Texture>& medal) {
    STT->object->SetActive(false);
    iconSTT->object->SetActive(true);
    iconSTT->sprite = medal;
}
