/*
 * Turns one lucky card over, with a reward handed in by the owner or with a rolled one that the
 * player did not get. Both ways fill in the face first and then run the turn as a routine, at
 * whose end the state becomes Opened and onOpened tells the owner.
 */
#include "game/results/card_reward_element.h"

#include "engine/time/time.h"
#include "engine/time/tween.h"
#include "game/common/common_utils.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/match_result_records.h"
#include "game/net/network_manager.h"

COMPONENT(CardRewardElement, back, face, itemGrade, itemIcon, unitText, topBanner, veil)

void CardRewardElement::Open(const ItemRecord& item, bool showTopBanner) {
    itemIcon->sprite = Texture::Load(ItemLook(item.ResourceAssetId)->ItemIcon);
    itemGrade->SetGrade(item.G);
    ShowAmount(item);
    veil->SetActive(!showTopBanner);
    State = LuckyCardState::Opening;
    TurnOver(showTopBanner);
}

void CardRewardElement::ShowAmount(const ItemRecord& item) {
    // A single piece gets no number. For Expires, UN is a time in seconds.
    unitText->text = item.UT == UnitType::Counted && item.UN > 1 ? std::to_string(item.UN)
                     : item.UT == UnitType::Expires ? CommonUtils::FormatSecondsLeft(item.UN, true)
                                                    : "";
}

void CardRewardElement::RevealUnchosen() {
    const auto result = NetworkManager::Instance->MatchResultRespondData;
    const auto outcome = result ? result->GameOverResult : GameOverResult::Lose;
    const bool isWon = outcome == GameOverResult::Win || outcome == GameOverResult::Win_MVP;
    const auto card = isWon ? GameData::RollCardRewardWin() : GameData::RollCardRewardLose();
    // With nothing rolled the turn is skipped and onOpened runs at once, inside this call, so an
    // owner who counts the cards still gets its answer.
    if (!card) return OpenCardComplete();
    Open(ItemRecord(card->Siid, static_cast<std::uint8_t>(card->MainItemType), card->Grade, card->Amount,
                    card->UnitType, 0, card->Resource),
         false);
}

/// Lifts the card, turns it and shows the new face from the middle on.
Routine CardRewardElement::TurnOver(bool isWon) {
    constexpr float turnSeconds = 0.28f, settleSeconds = 0.18f;
    for (float passed = 0; passed < turnSeconds; passed += Time::Delta()) {
        const float share = passed / turnSeconds;
        const bool isTurned = share > 0.5f;
        back->SetActive(!isTurned);
        face->SetActive(isTurned);
        // The width runs from 1 to 0 and back: 0.5 at a share of 0.25, 0 at 0.5, where the sides
        // are swapped unseen, and 0.5 again at 0.75.
        object->SetLocalScale({std::abs(1 - 2 * share), 1, 1});
        co_await NextFrame();
    }
    // The loop stops short of the full turn, and a long frame may skip its second half, so the end
    // state is set outright.
    back->SetActive(false);
    face->SetActive(true);
    object->SetLocalScale({1, 1, 1});
    topBanner->SetActive(isWon);
    Tween::Scale(object, Vec3{1, 1, 1} * (isWon ? 1.1f : 0.86f),
                 {.seconds = settleSeconds, .ease = Ease::OutBack});
    co_await Seconds(settleSeconds);
    OpenCardComplete();
}

void CardRewardElement::OpenCardComplete() {
    State = LuckyCardState::Opened;
    onOpened();
}
