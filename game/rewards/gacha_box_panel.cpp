/*
 * Opens a series of boxes one at a time and passes their contents to ReceiveGiftPanel.
 * PresentCurrentBox sets up the box at nextIndex with its stage and model. A tap plays the opening
 * and a skip leaves it out, but both end in RevealCurrentBox, which moves nextIndex on and picks
 * what follows when the gifts are closed: OnRevealClosed while boxes remain, Hide after the last.
 * In between, isOpening keeps a second tap or skip from opening the same box twice.
 */
#include "game/rewards/gacha_box_panel.h"

#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/data/data3.h"
#include "game/data/item_look.h"
#include "game/rewards/full_inventory.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/rewards/switching.h"
#include "game/texts/gacha_box_panel.h"
#include "game/ui/ui_manager.h"

COMPONENT(GachaBoxPanel, environments, boxs, boxsTet, boxsMoneti, boxAnimator, boxTetAnimator,
          boxMonetiAnimator, idsBoxTet, idsBoxMoneti, openingLight, tapToOpen, skip, textBoxName,
          textNumberBoxRemain, imageBoxRemain, spriteRendererBg, imagesBg, TetBg, directionalLightCommom,
          directionalLightTet, globalVolume, previewCamera, festivalBlur, localPositionCameraBoxComom,
          localPositionCameraBoxSpecial, Click_TapToOpen, Click_SKip, StartOpenGachaBox, IdleOpenGachaBox,
          OpenGachaBoxDone)

namespace {

constexpr int firstGrade = 2;  // that has a model

/// Where the box stands in the list; -1: it does not.
std::ptrdiff_t PlaceIn(const std::vector<int>& ids, const ItemRecord& box) {
    // The index found here also selects the model and its animator, so the three lists must keep
    // the same order.
    const auto found = std::ranges::find(ids, box.SIID);
    return found == ids.end() ? -1 : found - ids.begin();
}

}  // namespace

void GachaBoxPanel::OnStarted() {
    if (environments) UiManager::PlaceStage(environments);
}

void GachaBoxPanel::OnEnabled() {
    if (SoundManager::Instance) SoundManager::Instance->UseGachaSnapshot();
    // nextIndex moves only in RevealCurrentBox, so the same box is set up again and none is lost.
    if (isOpening) PresentCurrentBox();  // something else came over it, and the box has closed again
}

void GachaBoxPanel::OnDisabled() {
    if (SoundManager::Instance) SoundManager::Instance->UseLobbySnapshot();
}

void GachaBoxPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, data, std::move(onClosed), false);
    panelData = data.As<GachaBoxPanelData>();
    nextIndex = 0;  // the last opening may have been broken off
    // panelData is also null when the data passed in is of another type.
    if (panelData && !panelData->entries.empty()) {
        PresentCurrentBox();
    } else {
        FirebaseManager::LogError("GachaBoxPanel", "no box to open");
        Hide(nullptr);
    }
}

void GachaBoxPanel::Hide(Any result) {
    GamePopup::Hide(std::move(result));
    // Comes after the panel has closed, so the notice follows the last gifts instead of
    // interrupting them.
    TellOfFullInventory();
}

// ---- The box on show

Task<> GachaBoxPanel::PresentCurrentBox() {
    isOpening = false;
    currentIndex = nextIndex;
    // Counted afresh at the first box; from then on RevealCurrentBox keeps the number up to date.
    if (nextIndex == 0) remainingBoxes = static_cast<int>(panelData->entries.size());
    const auto box = panelData->entries[currentIndex].boxItem;
    box->GetItemNameAndDescription();
    textBoxName->text = box->ItemName;
    SwitchAll({tapToOpen, skip, textBoxName->object}, true);
    textNumberBoxRemain->text = Format(LocalizeSystem::GetText(StringKey::Remaining_box), remainingBoxes);
    imageBoxRemain->sprite = Texture::Load(ItemLook(box->ResourceAssetId)->ItemIcon);
    // The first entry decides about the counter for the whole series.
    textNumberBoxRemain->object->Parent()->SetActive(!panelData->entries[0].hideRemainingCount);
    openingLight->SetActive(false);
    ShowStage(*box);
    co_await NextFrame();
    // ShowModel leaves shownBox null when there is no model for the box.
    if (shownBox) shownBox->Play("Idle");
}

void GachaBoxPanel::ShowStage(const ItemRecord& box) {
    for (const auto* models : {&boxs, &boxsTet, &boxsMoneti}) {
        for (const auto& model : *models) model->SetActive(false);
    }
    // A box in both lists is treated as a festival box, since that case returns before the offer
    // is looked at.
    const auto festival = PlaceIn(idsBoxTet, box), offer = PlaceIn(idsBoxMoneti, box);
    isTetBox = festival >= 0;
    SwitchAll({globalVolume, directionalLightTet, TetBg}, isTetBox);
    directionalLightCommom->SetActive(!isTetBox);
    spriteRendererBg->object->SetActive(!isTetBox);
    previewCamera->object->SetLocalPosition(isTetBox ? localPositionCameraBoxSpecial
                                                     : localPositionCameraBoxComom);
    previewCamera->blur = isTetBox ? festivalBlur : 0;
    if (isTetBox) return ShowModel(boxsTet, boxTetAnimator, festival);

    const bool isOffer = offer >= 0;
    // An offer takes its background from the grade of the first box in the series, so it stays the
    // same from one offer box to the next; other boxes use their own grade.
    const int grade = isOffer ? panelData->entries[0].boxItem->G : box.G;
    // Grade 2 asks ByGrade for 2 - 2 + 1 = 1. If there is no picture for it, the previous
    // background stays.
    if (const auto* ground = ByGrade(imagesBg, grade - firstGrade + 1)) spriteRendererBg->texture = *ground;
    isOffer ? ShowModel(boxsMoneti, boxMonetiAnimator, offer)
            : ShowModel(boxs, boxAnimator, box.G - firstGrade);
}

void GachaBoxPanel::ShowModel(const std::vector<Ref<Object>>& models,
                              const std::vector<Ref<ModelAnimator>>& animators, std::ptrdiff_t index) {
    // Cleared first, so that a missing model does not leave the previous box's animator to be
    // played.
    shownBox = nullptr;
    if (index < 0 || index >= std::ssize(models) || index >= std::ssize(animators))
        return FirebaseManager::LogError("GachaBoxPanel", "no model " + std::to_string(index));
    models[index]->SetActive(true);
    shownBox = animators[index];
}

// ---- It opens

void GachaBoxPanel::Click_TapToOpen() {
    if (std::exchange(isOpening, true)) return;
    SwitchAll({tapToOpen, skip, textBoxName->object}, false);
    // Without a model no animation can run, so the opening counts as done at once and the player
    // still gets the contents.
    shownBox ? shownBox->Play("Open") : OpenGachaBoxDone();
}

void GachaBoxPanel::StartOpenGachaBox() {
    openingLight->SetActive(true);
    SoundManager::PlaySfx(SoundId::gacha_open_sound);
}

void GachaBoxPanel::IdleOpenGachaBox() { SoundManager::PlaySfx(SoundId::gacha_idle_sound_loop); }

void GachaBoxPanel::OpenGachaBoxDone() { RevealOnceOnTop(); }

/// A friend's invitation that came meanwhile would vanish under the player's thumb.
Routine GachaBoxPanel::RevealOnceOnTop() {
    co_await Until([this] { return GetTop() == this; });
    // currentIndex still points to this box after the wait, because isOpening blocks taps and
    // skips in the meantime.
    RevealCurrentBox(panelData->entries[currentIndex].itemDatas, false);
}

void GachaBoxPanel::Click_SKip() {
    if (std::exchange(isOpening, true)) return;
    RevealCurrentBox(panelData->entries[currentIndex].itemDatas, true);
}

void GachaBoxPanel::RevealCurrentBox(const std::vector<Shared<ItemRecord>>& items, bool showSummaryOnly) {
    isOpening = false;
    ++nextIndex;
    // With three boxes the first reveal makes nextIndex 1 and leaves 2. The third makes it 3 and
    // leaves 0, so it is the last and nextIndex returns to 0.
    remainingBoxes = static_cast<int>(panelData->entries.size()) - nextIndex;
    const bool isLast = remainingBoxes <= 0;
    if (isLast) nextIndex = 0;
    // The grade comes from currentIndex, which still means the box just opened; nextIndex has
    // already moved on.
    const ReceiveGiftData gifts{.itemDatas = items,
                                .showSummaryOnly = showSummaryOnly,
                                .summaryGrade = panelData->entries[currentIndex].boxItem->G,
                                .sourceName = "GachaBoxPanel",
                                .isTet = isTetBox};
    const Callback<Any> next{this, &GachaBoxPanel::OnRevealClosed}, end{this, &GachaBoxPanel::Hide};
    UiManager::Instance->ShowPopup<ReceiveGiftPanel>({.data = gifts, .closeCallback = isLast ? end : next});
}
