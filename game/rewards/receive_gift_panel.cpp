/*
 * Reveals gifts one by one and then shows them all as tiles. ShowItem prepares the stage and picks
 * a path by type: a flat icon, a model that flies in, or the dressed hero. Each path sets a timer
 * that allows the next tap, and Click_BackgroundPopup then moves currentIndex on until ShowSummary
 * takes over. Models and the hero arrive after waits, so isSummaryShown and currentIndex tell late
 * steps whether their thing still has the stage.
 */
#include "game/rewards/receive_gift_panel.h"

#include "engine/canvas/touch_router.h"
#include "engine/time/delayed_call.h"
#include "engine/time/tween.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/price_text.h"
#include "game/core/sound_manager.h"
#include "game/data/currency.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/inventory/item_preview.h"
#include "game/player/take_avatar_controller.h"
#include "game/rewards/currency_heap.h"
#include "game/rewards/gift_amount.h"
#include "game/rewards/switching.h"
#include "game/ui/auto_rotation.h"
#include "game/ui/rows.h"
#include "game/ui/ui_manager.h"

COMPONENT(ReceiveGiftPanel, previewCamera, item3DInstantiate, itemPreviewSizeMax, background,
          backgroundSprites, backgroundTet, colors, itemLight, itemSpawnPreview, playerAvatar,
          playerAvatarLocalPosition, playerAvatarLocalScale, sprayMaterials, sprayObject, itemDetail,
          itemNameText, itemIcon, amountText, goldSprites, gemSprites, loadPreview, loadPreviewProgressText,
          pips, confetti, summary, totalItemOpened, receiveGiftItem, tapToContinue, tapToContinueShowDelay,
          skip, Click_BackgroundPopup, Click_Skip)

namespace {

constexpr int bestGrade = 5;

// A model flies in from the moment it is placed until its name and its sound come.
constexpr float placingSeconds = 0.2f;
constexpr float flightSeconds = 0.555f;
constexpr float previewSeconds = 2;  // that its prompt comes later than that of a picture

}  // namespace

void ReceiveGiftPanel::OnStarted() {
    if (previewCamera) UiManager::PlaceStage(previewCamera);
}

// Runs with false when the panel is enabled and with true when it is disabled. Without a
// SoundManager it does nothing.
void ReceiveGiftPanel::SwitchMusic(bool on) {
    if (SoundManager::Instance) SoundManager::Instance->SetMusicEnabled(on);
}

void ReceiveGiftPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // The base gets false for dim, whatever the caller asked for.
    GamePopup::Show(hidePrevious, data, std::move(onClosed), false);
    // Starts over for each showing, so that a grade from an earlier one does not choose this
    // summary's ground. With showSummaryOnly nothing is revealed and it stays 1, unless
    // summaryGrade says otherwise.
    highestGrade = 1;
    receiveGiftData = data.As<ReceiveGiftData>();
    if (!HasItems()) return Close(true);
    ResetStage();
    if (receiveGiftData->showSummaryOnly) return ShowSummary(static_cast<float>(tapToContinueShowDelay));
    currentIndex = 0;
    ShowItem(Items()[0]);
}

// Guards the rest of the class, which reads receiveGiftData and its items unchecked. The report
// tells a missing data object from an empty list, and names the opener where it can.
bool ReceiveGiftPanel::HasItems() const {
    if (receiveGiftData && !Items().empty()) return true;
    FirebaseManager::LogError("ReceiveGiftPanel",
                              receiveGiftData
                                  ? receiveGiftData->sourceName + ": receiveGiftData.itemDatas.Count = 0"
                                  : "receiveGiftData null");
    return false;
}

// ---- One thing after the other

bool ReceiveGiftPanel::IsOnStage(const Shared<ItemRecord>& item) const {
    // Asked after a wait. The index is checked against the size before it is used, as it equals
    // the size once the last thing has been tapped away.
    return !isSummaryShown && currentIndex < Items().size() && Items()[currentIndex] == item;
}

// Switches off the effects of all grades, since a skip can come at any of them.
void ReceiveGiftPanel::ResetStage() {
    isSummaryShown = false;
    for (const auto* effects : {&itemSpawnPreview, &itemLight}) {
        for (const auto& effect : *effects) effect->SetActive(false);
    }
}

// currentPreview has to be null afterwards: the spawn routines take a null there as a sign that
// PlaceOnStage found no place.
void ReceiveGiftPanel::ClearPreview() {
    if (currentPreview) currentPreview->Destroy();
    currentPreview = nullptr;
    loadPreview->SetActive(false);
    playerAvatar->object->SetActive(false);
}

void ReceiveGiftPanel::ShowGround(const Shared<Texture>& ground, const Color& tint, bool isBest) {
    background->texture = ground;
    background->color = tint;
    confetti->SetActive(isBest);
}

void ReceiveGiftPanel::ShowItem(const Shared<ItemRecord>& item) {
    if (item->G >= 2) SwitchByGrade(itemLight, item->G, true);
    summary->SetActive(false);
    // The old effect goes off before BeginPreview or ShowAvatar switches on the new one. With two
    // things of grade 3 in a row, the other order would leave the second without its effect.
    if (currentIndex >= 1) SwitchByGrade(itemSpawnPreview, Items()[currentIndex - 1]->G, false);
    // Taps do not count from here until ShowTapToContinue runs.
    canContinue = false;
    item->GetItemNameAndDescription();
    itemNameText->text = item->ItemName;
    itemNameText->object->SetActive(true);
    // Without a ground for this grade, the last ground, tint and confetti stay as they are.
    if (const auto* ground = ByGrade(backgroundSprites, item->G))
        ShowGround(*ground, colors[item->G == 1 ? 0 : 1], item->G == bestGrade);
    highestGrade = std::max(highestGrade, item->G);
    // Has to come before the switch below, whose branches put the next model or the hero on the
    // stage.
    ClearPreview();
    ShowPips(0);

    switch (item->MainItemType) {
        case MainItemType::Currency:
            return ShowCurrency(*item);
        case MainItemType::SkinTexture:
            return ShowSkin(item);
        case MainItemType::Avatar:
            itemDetail->SetActive(false);
            // Not awaited: the dressing goes on after this method has returned.
            ShowAvatar(item);
            return;
        default:
            return ShowOther(item);
    }
}

/// Things with a model have them where others have their amount.
void ReceiveGiftPanel::ShowPips(int count) {
    // Goes through the children until there is none, so that surplus ones are switched off too.
    // With five pips and a count of 3, the first three are on and the last two off; 0 hides them
    // all.
    for (int i = 0; const auto pip = pips->Child(i); ++i) pip->SetActive(i < count);
}

void ReceiveGiftPanel::ShowCurrency(const ItemRecord& item) {
    const auto amount = CommonUtils::FormatNumber(item.UN);
    if (item.SIID == goldKind) {
        ShowIcon(CurrencyHeap(goldSprites, GameData::GoldIconIndexByAmount, item.UN),
                 PriceText::gold + amount);
    } else if (item.SIID == gemKind) {
        ShowIcon(CurrencyHeap(gemSprites, GameData::GemIconIndexByAmount, item.UN),
                 Join(PriceText::gem, " ", amount));
    } else {
        // A currency that is neither gold nor gems has no picture; ShowIcon then hides the image
        // and shows the bare number.
        ShowIcon(nullptr, amount);
    }
}

void ReceiveGiftPanel::ShowSkin(const Shared<ItemRecord>& item) {
    // The model needs both an icon entry and a skin entry that is not null. Otherwise the skin is
    // shown as a flat icon without an amount.
    const auto skin = GameData::WeaponSkinDatas.find(item->SIID);
    const bool isKnown = GameData::ItemIconDatas.contains(item->SIID);
    if (isKnown && skin != GameData::WeaponSkinDatas.end() && skin->second)
        return ShowSkinPreview(skin->second->material, item);
    ShowIcon(Texture::Load(ItemLook(item->SIID)->ItemIcon), "");
}

void ReceiveGiftPanel::ShowOther(const Shared<ItemRecord>& item) {
    const auto look = ItemLook(item->ResourceAssetId);
    if (!look->HavePreview) {
        return ShowIcon(Texture::Load(look->ItemIcon), GiftAmount(item->UT, item->UN));
    }
    skip->SetActive(false);
    itemDetail->SetActive(false);
    // A preview that is already loaded takes the same way as one that arrives later. The prompt is
    // timed in BeginPreview, so while loading goes on the player cannot tap further.
    if (look->IsLoadPreviewDone) return OnPreviewLoaded(look, item);
    loadPreview->SetActive(true);
    loadPreviewProgressText->text = "";
    itemNameText->object->SetActive(false);
    // Holds the item itself, as currentIndex may have moved on when the preview arrives.
    const auto show = [this, item](const Shared<ItemIconData>& entry) { OnPreviewLoaded(entry, item); };
    look->LoadPreview(item, false, {this, show}, {this, &ReceiveGiftPanel::OnPreviewProgress});
}

void ReceiveGiftPanel::ShowIcon(const Shared<Texture>& icon, const std::string& amount) {
    itemDetail->SetActive(true);
    itemIcon->sprite = icon;
    itemIcon->SetEnabled(icon != nullptr);
    amountText->text = amount;
    PlayRevealSound();
    // The prompt's delay starts with the picture here; models wait longer, see BeginPreview.
    CallAfter(static_cast<float>(tapToContinueShowDelay), {this, &ReceiveGiftPanel::ShowTapToContinue});
}

// ---- Things with a model

void ReceiveGiftPanel::OnPreviewLoaded(const Shared<ItemIconData>& entry, const Shared<ItemRecord>& item) {
    if (BeginPreview(*item)) SpawnItemPreview(entry, item);
}

void ReceiveGiftPanel::ShowSkinPreview(const std::string& skin, const Shared<ItemRecord>& item) {
    skip->SetActive(false);
    itemDetail->SetActive(false);
    const auto* plain = ByGrade(sprayMaterials, item->G);
    // BeginPreview stands first so that it runs even when the grade has no spray material. No can
    // appears then, but the prompt still comes and the player can go on.
    if (!BeginPreview(*item) || !plain) return;
    // A copy, because the colours set below would otherwise stay in the material that all skins of
    // this grade start from.
    const auto painted = Share(Material(**plain));
    const auto pattern = Material::Load(skin);
    for (const auto* color : {"_R_Color_Skin", "_G_Color_Skin", "_B_Color_Skin"})
        painted->Set(color, pattern->GetColor(color));
    painted->Set("_Skin_Map", pattern->GetTexture("_Skin_Map"));
    SpawnSkinPreview(painted, item);
}

/// False when nobody sees the stage any more.
bool ReceiveGiftPanel::BeginPreview(const ItemRecord& item) {
    loadPreview->SetActive(false);
    itemNameText->object->SetActive(false);
    ShowPips(item.G);
    SwitchByGrade(itemSpawnPreview, item.G, true);
    // With the default delay of 1, the model is placed at 0.2 s, flies for 1.555 s, gets its name
    // at about 1.76 s, and the prompt comes at 3 s.
    CallAfter(static_cast<float>(tapToContinueShowDelay) + previewSeconds,
              {this, &ReceiveGiftPanel::ShowTapToContinue});
    return !isSummaryShown && object->IsActive();
}

// Entry and item are taken by value: the routine outlives its caller across the wait, and
// references could dangle.
Routine ReceiveGiftPanel::SpawnItemPreview(Shared<ItemIconData> entry, Shared<ItemRecord> item) {
    co_await Seconds(placingSeconds);
    // Checked after the wait, so that no model lands on the summary or on another thing's turn.
    if (!IsOnStage(item) || !entry->Preview) co_return;
    PlaceOnStage(entry->Preview, item->G);
    if (!currentPreview) co_return;
    if (const auto preview = currentPreview->Get<ItemPreview>()) preview->FitToSize(itemPreviewSizeMax);
    // The flight turns the place under which the model hangs. A model that also turned by itself
    // would not stand still at the end.
    if (const auto turning = currentPreview->GetBelow<AutoRotation>()) turning->SetPaused(true);
    if (const auto model = currentPreview->Child(0)) model->SetLocalPosition({});
}

Routine ReceiveGiftPanel::SpawnSkinPreview(Shared<Material> material, Shared<ItemRecord> item) {
    co_await Seconds(placingSeconds);
    if (!IsOnStage(item)) co_return;
    PlaceOnStage(sprayObject, item->G);
    if (!currentPreview) co_return;
    // Painted on the clone, so sprayObject keeps its own material for the next skin.
    if (const auto can = currentPreview->GetBelow<MeshRenderer>()) can->SetMaterial(material);
    currentPreview->SetLocalPosition({});
}

/// It spins in and stands still when its name comes.
void ReceiveGiftPanel::PlaceOnStage(const Ref<Object>& original, int grade) {
    const auto* place = ByGrade(item3DInstantiate, grade);
    if (!place) return;
    currentPreview = Clone(original, *place);
    currentPreview->SetActive(true);
    const float seconds = static_cast<float>(tapToContinueShowDelay) + flightSeconds;
    // Moves the place and not the clone, so the size and position that the callers give the clone
    // hold during the flight. At share 0 the scale is 0.05 and the angle 900 degrees, two and a
    // half turns; at 0.5 they are 0.5 and 450; at 1 full size and 0.
    const auto fly = [stage = *place](float share) {
        stage->SetLocalScale(Vec3{1, 1, 1} * std::max(share, 0.05f));
        stage->SetLocalRotation(FromAngles({0, 900 * (1 - share), 0}));
    };
    // Sets the starting pose at once, without relying on when the tween takes its first step.
    fly(0);
    Tween::Run({*place, fly}, {.seconds = seconds, .ease = Ease::OutQuart});
    // The same seconds as the tween, so that name and sound come as the model stops.
    CallAfter(seconds, {this, &ReceiveGiftPanel::RevealPreviewName});
}

Task<> ReceiveGiftPanel::ShowAvatar(Shared<ItemRecord> item) {
    SwitchByGrade(itemSpawnPreview, item->G, true);
    ShowPips(item->G);
    const auto& hero = playerAvatar->object;
    // The place is the one that PlaceOnStage shrinks and spins, so it is set straight before the
    // hero hangs on it.
    if (const auto* place = ByGrade(item3DInstantiate, item->G)) {
        (*place)->SetLocalScale({1, 1, 1});
        (*place)->SetLocalRotation({});
        hero->SetParent(*place);
    }
    hero->SetLocalPosition(playerAvatarLocalPosition);
    hero->SetLocalScale(playerAvatarLocalScale);
    hero->SetActive(true);
    const auto dressing = playerAvatar->ApplyAvatar(std::int64_t(item->ResourceAssetId));
    // Pose, sound and prompt wait until the outfit is on.
    co_await dressing;
    const auto avatar = GameData::AvatarDatas.find(item->SIID);
    if (avatar != GameData::AvatarDatas.end() && avatar->second && TakeAvatarController::Instance)
        TakeAvatarController::Instance->GetAvatarTexture(avatar->second,
                                                         AvatarView::Outfit);  // for the summary
    // ClearPreview may have switched the hero off during the dressing, and the pose waits until he
    // is active.
    co_await Until([this] { return IsAvatarVisible(); });
    playerAvatar->AnimationController()->PlayScreenshotPose(item->ResourceAssetId);
    PlayRevealSound();
    CallAfter(static_cast<float>(tapToContinueShowDelay), {this, &ReceiveGiftPanel::ShowTapToContinue});
}

// ---- The player goes on

void ReceiveGiftPanel::PlayRevealSound() {
    // Relies on the gacha_item sounds following each other by grade. Grade 3 plays the one two
    // after the first; grades below 1 or above 5 take the nearest end.
    const int grade = std::clamp(Items()[currentIndex]->G, 1, bestGrade);
    SoundManager::PlaySfx(static_cast<SoundId>(static_cast<int>(SoundId::gacha_item_1) + grade - 1));
}

// BeginPreview hid the name; it returns here when the flight ends.
void ReceiveGiftPanel::RevealPreviewName() {
    itemNameText->object->SetActive(true);
    PlayRevealSound();
}

void ReceiveGiftPanel::ShowTapToContinue() {
    canContinue = true;
    skip->SetActive(true);
    tapToContinue->SetActive(true);
}

void ReceiveGiftPanel::Click_BackgroundPopup() {
    skip->SetActive(false);
    tapToContinue->SetActive(false);
    // A tap that comes too early ends here, with the skip button and the prompt already hidden;
    // ShowTapToContinue brings both back.
    if (!canContinue) return;
    SoundManager::PlaySfx(SoundId::click_button);
    if (isSummaryShown) return Close(true);
    SwitchAll({summary, itemDetail, itemNameText->object}, false);
    // The light goes off before the index moves, as afterwards the grade would be that of the next
    // thing. With two things, the first tap shows index 1, the second reaches 2 and opens the
    // summary, and the third closes the panel.
    SwitchByGrade(itemLight, Items()[currentIndex]->G, false);
    ++currentIndex;
    currentIndex < Items().size() ? ShowItem(Items()[currentIndex]) : ShowSummary(0);
}

// Things not yet revealed still get their tiles, but their grades do not count in highestGrade.
void ReceiveGiftPanel::Click_Skip() { ShowSummary(0); }

// ---- All together

void ReceiveGiftPanel::ShowSummary(float delay) {
    // Clears isSummaryShown too, which is why the flag is set further down. Once it is set,
    // IsOnStage turns away models that are still on their way.
    ResetStage();
    ClearPreview();
    SwitchAll({skip, itemDetail, tapToContinue, itemNameText->object}, false);
    const int grade = receiveGiftData->summaryGrade >= 1 ? receiveGiftData->summaryGrade : highestGrade;
    // The festival ground goes before any grade and brings the confetti with it.
    if (receiveGiftData->isTet) {
        ShowGround(backgroundTet, colors[1], true);
    } else if (const auto* ground = ByGrade(backgroundSprites, grade)) {
        ShowGround(*ground, colors[1], grade == bestGrade);
    }
    summary->SetActive(true);
    TouchRouter::HoldTaps(object);  // a double tap on the last thing would close it unseen
    isSummaryShown = true;
    canContinue = false;
    SoundManager::PlaySfx(SoundId::gacha_total_item);
    ArrangeTiles();
    CallAfter(delay, {this, &ReceiveGiftPanel::ShowSummaryTapToContinue});
}

void ReceiveGiftPanel::ArrangeTiles() {
    FillRows(summaryItems, receiveGiftItem, totalItemOpened->object, Items(),
             [](ReceiveGiftItem& tile, const auto& item) {
                 tile.object->SetActive(false);  // so that it comes in again
                 tile.SetData(item);
             });
    // Up to 4 things stand in one row at 1.4. 10 fill two rows of five at full size, 21 fill three
    // rows of seven at 0.75, and from 22 on there are eleven to a row at 0.48.
    const auto count = Items().size();  // the more there are, the smaller they get
    const float scale = count <= 4 ? 1.4f : count <= 10 ? 1 : count <= 21 ? 0.75f : 0.48f;
    totalItemOpened->columns = count <= 10 ? 5 : count <= 21 ? 7 : 11;
    totalItemOpened->object->SetLocalScale({scale, scale, scale});
}

// Unlike ShowTapToContinue, this leaves the skip button hidden, as nothing is left to skip. The
// next tap closes the panel.
void ReceiveGiftPanel::ShowSummaryTapToContinue() {
    canContinue = true;
    tapToContinue->SetActive(true);
}
