/*
 * Shows one lane of the race and moves its boat from the start to the share of the target that the
 * score has reached. SetData and SetEmpty may follow each other on the same lane, so both first
 * stop the boat that is under way. The points stay hidden until the boat has arrived.
 */
#include "game/events/race_item.h"

#include <cmath>

#include "game/common/big_number_formatter.h"
#include "game/data/ranking_records.h"
#include "game/events/class_mark.h"
#include "game/events/race_system.h"
#include "game/net/network_manager.h"

COMPONENT(RaceItem, stt, nameCharacter, avatarIcon, nullPlayer, iconClass, iconGuadiranClass, iconGunnerClass,
          iconAssasinClass, point, pointObj, slider, boat, myBoard, theirBoard, vFX, rewardGoldIcon,
          amountGold, goldSprite, gemSprite, rewardBoxIcon, amountBox)

void RaceItem::SetData(const Shared<RacerRecord>& entry, const RewardList& rewards) {
    // The old routine reads data and progress and would go on with those of the new racer.
    boatRoutine.Stop();
    pointObj->SetActive(false);
    data = entry;
    ShowClass(*iconClass, entry->characterID, {iconGuadiranClass, iconGunnerClass, iconAssasinClass});
    nullPlayer->SetActive(false);
    vFX->SetActive(false);
    avatarIcon->Show(entry->sysAvatarId);
    nameCharacter->text = entry->characterName;
    nameCharacter->object->SetActive(true);
    point->text = BigNumberFormatter::Format(entry->score, 1000);
    slider->SetValue(0);
    const bool isOwn = entry->characterName == NetworkManager::PlayerData->N;
    boat->sprite = isOwn ? myBoard : theirBoard;
    nameCharacter->color = isOwn ? Color{1, 0.92156863f, 0.015686275f, 1} : Color();
    stt->text = std::to_string(entry->rank);
    if (!rewards.empty()) ShowReward(*rewards[0]);
    // The routine goes on from this field, so it is reset before each start.
    progress = 0;
    // With no points the boat stays at the start and the points stay hidden.
    if (entry->score > 0) boatRoutine = AnimateBoat();
}

void RaceItem::SetEmpty(int rank, const RewardList& rewards) {
    // Before data is cleared: a routine still running would reach through the null pointer in
    // Progress.
    boatRoutine.Stop();
    data = nullptr;
    nameCharacter->object->SetActive(false);
    point->text = "0";
    avatarIcon->Hide();
    nullPlayer->SetActive(true);
    pointObj->SetActive(false);
    vFX->SetActive(false);
    slider->SetValue(0);
    boat->sprite = theirBoard;
    if (!rewards.empty()) ShowReward(*rewards[0]);
    stt->text = std::to_string(rank);
}

/// The part of the way that lies behind the boat.
float RaceItem::Progress() const {
    // A target of 0 counts as no progress instead of dividing by zero. Data must be set; a score
    // beyond the target gives more than 1.
    const int target = RaceSystem::Instance->targetPoint;
    return target > 0 ? static_cast<float>(data->score) / static_cast<float>(target) : 0;
}

Routine RaceItem::AnimateBoat() {
    constexpr float step = 0.01f;
    // Rounded to the step of the slider: 337 of 1000 points give 0.34. The slider climbs by 0.01
    // at a time to about there, which takes at least a third of a second, and is then set to the
    // exact 0.337.
    const double goal = std::nearbyint(double{Progress()} * 100) / 100;
    do {
        co_await Seconds(step);
        slider->SetValue(progress);
        progress += step;
    } while (goal >= progress);
    slider->SetValue(Progress());
    pointObj->SetActive(true);
    if (data->score >= RaceSystem::Instance->targetPoint) vFX->SetActive(true);
}

// Money and things have an icon and a text each; the other pair is hidden, as the lane may have
// shown it before. Five counted things read "x5".
void RaceItem::ShowReward(const PrizeRecord& reward) {
    const bool isMoney = IsMoney(reward);
    rewardGoldIcon->object->SetActive(isMoney);
    amountGold->object->SetActive(isMoney);
    rewardBoxIcon->object->SetActive(!isMoney);
    amountBox->object->SetActive(!isMoney);
    (isMoney ? rewardGoldIcon : rewardBoxIcon)->sprite = PictureOf(reward, goldSprite, gemSprite);
    (isMoney ? amountGold : amountBox)->text = AmountOf(reward, "x{0}");
}
