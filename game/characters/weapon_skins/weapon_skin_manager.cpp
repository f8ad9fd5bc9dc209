/*
 * Runs the skin editor for one weapon, in which skin slots are chosen and equipped and owned
 * patterns are painted onto them. OpenForWeapon comes first: it binds the preview, builds both
 * lists of slots and starts in SELECT mode. SelectSlot sends a slot's look to the preview and, for
 * a pattern, also its colours and price to the colour editor. Creating and editing note their
 * target in editedSlot before they switch to EDIT, and cancelling goes back to SELECT. The buttons
 * and panels follow from the selected slot and the mode.
 */
#include "game/characters/weapon_skins/weapon_skin_manager.h"

#include "engine/canvas/grid_layout.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/net/network_manager.h"
#include "game/texts/network_error_code.h"
#include "game/texts/weapon_skin.h"
#include "game/ui/auto_rotation.h"
#include "game/ui/toast_manager.h"
#include "game/weapons/weapon_skin.h"
#include "rules/weapon_skins.h"

COMPONENT(WeaponSkinManager, skinColorEditor, title, rotateItem, selectWeaponSkinPanel, selectGroupButton,
          editBtn, removeBtn, equipBtn, createBtn, unequipBtn, selectSkinList, editWeaponSkinPanel,
          editGroupButton, contentEditColorPanel, colorPanel, skinPanel, editSkinList, requireGoldText,
          nothingToSave, ground, skinSlotTemplate, defaultColorR, defaultColorG, defaultColorB,
          Click_Create_WeaponSkin, Click_Edit, Click_Save, Click_Canncel, Click_Remove,
          Click_Color_SelectTitle, Click_Equip_WeaponSkin, Click_ChangeActionEdit, OnValueSliderChanged)

static auto LookIn(const WeaponSkinRecord& skin) {
    // Only what can be seen is compared, so WSID and IE are left out and a fresh paint can equal a
    // saved skin. The tuple holds references, so the record has to outlive it.
    return std::tie(skin.SSTID, skin.CO, skin.TI, skin.OF, skin.RO);
}

static Ref<AutoRotation> TurningOf(const Ref<ItemPreview>& preview) {
    // Null without a preview, so callers test the result.
    return preview ? preview->object->GetBelow<AutoRotation>() : nullptr;
}

void WeaponSkinManager::OnCreated() {
    // A second manager destroys itself and leaves the first one in Instance.
    if (Instance) return object->Destroy();
    if (!skinColorEditor) skinColorEditor = object->GetBelow<WeaponSkinColor>();
    Instance = this;
    onRequiredGold = {this, &WeaponSkinManager::ShowRequiredGold};
    // Only a pattern for Clone; AddTextureSlot and BuildSkinSlots decide for each copy whether it
    // is shown.
    skinSlotTemplate->object->SetActive(false);
}

/// The player may come back amid painting, with the gold that he had to buy.
void WeaponSkinManager::OnEnabled() {
    ground->SetActive(true);
    if (mode != WeaponSkinMode::EDIT) return;
    // The colours stay folded away as long as no pattern has been picked.
    ShowColorContent(!nothingToSave->IsSwitchedOn());
    if (const auto turning = TurningOf(Preview())) turning->SetPaused(true);
}

void WeaponSkinManager::OnDisabled() {
    if (ground) ground->SetActive(false);
    // Without a weapon nothing was opened, and at shutdown the network may be gone before this
    // object.
    if (!weaponItem || !NetworkManager::Instance) return;
    ShowColorContent(true);
    TellChoice();
    if (const auto turning = TurningOf(Preview())) turning->SetPaused(false);
}

/// The phone may end the program before the player leaves the editor.
void WeaponSkinManager::OnPauseChanged(bool isPaused) {
    if (isPaused) TellChoice();
}

void WeaponSkinManager::OpenForWeapon(const Ref<ItemPreview>& preview, const Shared<ItemRecord>& weapon) {
    weaponItem = weapon;
    skinColorEditor->BindPreview(preview);
    // A copy of its own, so that later changes to the preview's default material do not reach the
    // look that RestorePreviewMaterial puts back.
    plainMaterial = preview->defaultMaterial ? Share(Material(*preview->defaultMaterial)) : nullptr;
    // Needs weaponItem and the preview set above: the slots are counted by the weapon and reset
    // with the preview.
    RebuildSlots();
    mode = WeaponSkinMode::SELECT;
    RefreshMode();
    rotateItem->SetTarget(preview->object->Child(0));
}

// True if the player can paint on with the new record of the weapon. False outside EDIT mode, or
// if the weapon already has a skin that looks like pendingSkin.
bool WeaponSkinManager::GoOnPainting(const Shared<ItemRecord>& weapon) {
    if (!object->IsActive() || mode != WeaponSkinMode::EDIT) return false;
    const auto isSaved = [&](const auto& skin) {
        return pendingSkin && LookIn(*skin) == LookIn(*pendingSkin);
    };
    if (std::ranges::any_of(*weapon->WS, isSaved)) return false;  // only the answer was lost
    weaponItem = weapon;
    return true;
}

bool WeaponSkinManager::HasUnsavedPaint() const {
    // While nothingToSave is on, no pattern has been picked, so there is nothing to lose.
    if (!object->IsActive() || mode != WeaponSkinMode::EDIT || nothingToSave->IsSwitchedOn()) return false;
    const auto paint = Preview() ? Preview()->GetMaterial() : nullptr;
    if (!paint) return false;
    // Kept in a local because LookIn only refers to it.
    const auto look = LookOf(*paint);
    return LookIn(look) != LookIn(lookBefore);
}

// ---- Slots

void WeaponSkinManager::RebuildSlots() {
    for (const auto& slot : textureSlots) slot->object->Destroy();
    textureSlots.clear();
    for (const auto& owned : NetworkManager::PlayerData->ST) {
        // Patterns that have run out or that FindPattern does not know get no slot, so
        // AddTextureSlot can use its result unchecked.
        if (owned->QU >= 1 && FindPattern(owned->SSTID)) AddTextureSlot(*owned);
    }
    BuildSkinSlots();
    FillWeaponSkins();
}

void WeaponSkinManager::AddTextureSlot(const SkinTextureRecord& owned) {
    const auto slot = Clone(skinSlotTemplate, editSkinList);
    slot->kind = SkinSlotKind::EDIT;
    slot->SetMaterial(Material::Load(FindPattern(owned.SSTID)->material));
    slot->skin = Share(WeaponSkinRecord{.SSTID = owned.SSTID});
    slot->LoadDefaultColors();
    slot->UpdateCountVisibility();
    slot->SetCount(owned.QU);
    slot->Refresh();
    // A weapon with G 3 shows patterns with GR up to 3 and hides one with 4. ShowOwnedSkinTextures
    // applies the same rule when a skin is created.
    slot->object->SetActive(weaponItem->G >= owned.GR);
    textureSlots.push_back(slot);
}

void WeaponSkinManager::BuildSkinSlots() {
    // Skin slots are reused between weapons: missing ones are added, surplus ones only hidden.
    // After 12 slots for one weapon, another with 9 hides the last three.
    const auto count = static_cast<std::size_t>(SkinSlotsOf(weaponItem->G));
    while (skinSlots.size() < count) AddSkinSlot();
    const auto cells = selectSkinList->Get<GridLayout>();
    // Both grids are about equally wide without their gaps: 4 * 126 = 504 and 3 * 172 = 516.
    cells->columns = count > 9 ? 4 : 3;
    cells->cellSize = count > 9 ? Vec2{126, 126} : Vec2{172, 172};
    for (std::size_t i = 0; i < skinSlots.size(); ++i) {
        skinSlots[i]->object->SetActive(i < count);
        skinSlots[i]->ResetToEmpty(Preview());
    }
}

void WeaponSkinManager::AddSkinSlot() {
    const auto slot = Clone(skinSlotTemplate, selectSkinList);
    slot->isEmpty = true;
    slot->kind = SkinSlotKind::SELECT;
    slot->LoadDefaultColors();
    slot->UpdateCountVisibility();
    slot->Refresh();
    slot->SetMaterial(Preview()->GetMaterial());
    skinSlots.push_back(slot);
}

void WeaponSkinManager::FillWeaponSkins() {
    ++opening;
    hadEquippedSkin = false;
    openingEquippedSkin = nullptr;
    const auto count = static_cast<std::size_t>(SkinSlotsOf(weaponItem->G));
    std::size_t index = 0;
    // A weapon without a list counts as one without skins.
    for (const auto& skin :
         weaponItem->WS ? std::vector(*weaponItem->WS) : std::vector<Shared<WeaponSkinRecord>>()) {
        // Skins of another PIID are passed over without using up a slot, and so are those for
        // which no slot is left.
        if (skin->PIID != weaponItem->PIID || index >= count) continue;
        const auto& slot = skinSlots[index++];
        const auto pattern = FindPattern(skin->SSTID);
        slot->SetSkin(skin, pattern ? Material::Load(pattern->material) : Preview()->GetMaterial());
        if (!skin->IE) continue;
        Click_Equip_WeaponSkin(true);
        slot->Click_Select();
        openingEquippedSkin = skin;
        hadEquippedSkin = true;
    }
    if (!hadEquippedSkin && count > 0) skinSlots[0]->Click_Select();
    // Click_Equip_WeaponSkin sets this flag, so it is cleared before a lost choice is repeated,
    // which then counts as a change again.
    equipChanged = false;
    // Taken out before it is repeated, so that the next opening does not repeat it once more.
    if (const auto lost = std::exchange(lostChoice, nullptr)) ChooseAgain(*lost);
}

/// Unless the server has heard of it.
void WeaponSkinManager::ChooseAgain(const WeaponSkinRecord& lost) {
    // Searched by WSID, since the slots have just been filled anew and the skin may sit in another
    // one or be gone.
    const auto slot = std::ranges::find_if(
        skinSlots, [&](const auto& each) { return each->skin && each->skin->WSID == lost.WSID; });
    if (slot == skinSlots.end() || (*slot)->isEquipped == lost.IE) return;
    (*slot)->Click_Select();
    Click_Equip_WeaponSkin(lost.IE);
}

void WeaponSkinManager::ApplyDefaultColors(const Ref<SlotWeaponSkin>& slot) const {
    slot->colorR = defaultColorR;
    slot->colorG = defaultColorG;
    slot->colorB = defaultColorB;
}

void WeaponSkinManager::RestorePreviewMaterial() const {
    if (Preview() && plainMaterial) Preview()->SetMaterial(plainMaterial);
}

void WeaponSkinManager::SelectSlot(const Ref<SlotWeaponSkin>& slot) {
    slot->ApplyToPreview(Preview(), {skinColorEditor, &WeaponSkinColor::SetMaterial});
    slot->ApplyColorsToPreview(Preview());
    contentEditColorPanel->SetActive(true);
    // The highlight is a toggle, so the former slot is switched before the new one. Selecting the
    // same slot again switches it twice and leaves it as it was.
    if (selectedSlot) selectedSlot->ToggleHighlight();
    slot->ToggleHighlight();
    selectedSlot = slot;
    UpdateButtons(slot);
    // The rest concerns patterns only: the price and the colours to start painting from.
    if (slot->kind == SkinSlotKind::SELECT) return;

    // With a pattern picked there is something to save, and Click_Color_SelectTitle works again.
    nothingToSave->SetActive(false);
    const auto& editor = *skinColorEditor;
    if (const auto pattern = slot->skin ? FindPattern(slot->skin->SSTID) : nullptr) {
        const auto material = Material::Load(pattern->material);
        skinColorEditor->SetSlotColors(material->GetColor("_R_Color_Skin"),
                                       material->GetColor("_G_Color_Skin"),
                                       material->GetColor("_B_Color_Skin"));
        onRequiredGold(SkinPrice(pattern->grade));
    }
    // SetSlotColors also set the picker, which may have repainted the chosen swatch with the first
    // colour, so all three slots get their base colours back.
    editor.colorSlotR->SetColor(editor.baseColorR);
    editor.colorSlotG->SetColor(editor.baseColorG);
    editor.colorSlotB->SetColor(editor.baseColorB);
    editor.colorSlotR->Click_Select();
    slot->ApplyColorsToPreview(Preview());  // the picker has painted meanwhile
    ShowColorContent(true);
}

void WeaponSkinManager::OnColorSlotSelected() const {
    skinColorEditor->selectedColorImage = ColorSlot::currentSlot->Swatch();
    skinColorEditor->SetPickerColor(ColorSlot::currentSlot->GetColor());
}

// ---- What is shown

void WeaponSkinManager::RefreshMode() {
    const bool isEdit = mode == WeaponSkinMode::EDIT;
    title->text = LocalizeSystem::GetText(isEdit ? StringKey::title_edit_weapon_skin
                                                 : StringKey::title_select_weapon_skin);
    const auto turning = TurningOf(Preview());
    if (turning) turning->SetPaused(isEdit);
    selectWeaponSkinPanel->SetActive(!isEdit);
    editWeaponSkinPanel->SetActive(isEdit);
    selectGroupButton->SetActive(!isEdit);
    editGroupButton->SetActive(isEdit);
    if (!isEdit) return;
    // Painting starts with the colours folded away; Click_Edit, which already has a pattern,
    // unfolds them after this call.
    contentEditColorPanel->SetActive(false);
    ShowColorContent(false);
    // The weapon is held still and unturned while it is painted.
    if (turning) turning->object->SetLocalRotation({});
}

void WeaponSkinManager::ShowColorContent(bool show) {
    contentEditColorPanel->SetActive(show);
    struct Places {
        float color, size, skins;
    };
    // Each skins position is half its size with the sign turned: 470 / 2 = 235 and 95 / 2 = 47.5.
    // Change the two together.
    const auto [color, size, skins] =
        contentEditColorPanel->IsActive() ? Places{100, -470, 235} : Places{-275, -95, 47.5f};
    const TweenOptions options{.seconds = 0.5f, .ease = Ease::OutQuart};
    // Quick toggling would otherwise leave old and new tweens pulling at the same panels.
    for (auto& tween : panelTweens) tween.Kill();
    const Vec3 place = colorPanel->LocalPosition();
    panelTweens = {Tween::To(skinPanel, &RectTransform::size, {skinPanel->size.x, size}, options),
                   Tween::To(skinPanel, &RectTransform::anchoredPosition,
                             {skinPanel->anchoredPosition.x, skins}, options),
                   Tween::Move(colorPanel, {place.x, color, place.z}, options)};
}

void WeaponSkinManager::ShowSlotColors(const Ref<SlotWeaponSkin>& slot) const {
    if (!slot) return;
    // The picker goes first, because its change paints whichever swatch is chosen; the slots set
    // afterwards then hold the right colours.
    skinColorEditor->SetPickerColor(slot->colorR);
    skinColorEditor->colorSlotR->SetColor(slot->colorR);
    skinColorEditor->colorSlotG->SetColor(slot->colorG);
    skinColorEditor->colorSlotB->SetColor(slot->colorB);
}

void WeaponSkinManager::UpdateButtons(const Ref<SlotWeaponSkin>& slot) const {
    slot->isEmpty ? ShowButtonsForEmptySlot() : ShowButtonsForSkin(slot->isEquipped);
}

void WeaponSkinManager::ShowButtonsForEmptySlot() const {
    for (const auto& button : {editBtn, removeBtn, equipBtn, unequipBtn}) button->SetActive(false);
    createBtn->SetActive(true);
}

void WeaponSkinManager::ShowButtonsForSkin(bool isEquipped) const {
    // An equipped skin can only be taken off; editing and removing are offered again after that.
    for (const auto& button : {editBtn, removeBtn, equipBtn}) button->SetActive(!isEquipped);
    unequipBtn->SetActive(isEquipped);
    createBtn->SetActive(false);
}

void WeaponSkinManager::ShowRequiredGold(std::int64_t gold) const {
    requireGoldText->text = CommonUtils::FormatAmount(gold);
}

Shared<SkinTextureRecord> WeaponSkinManager::OwnedTexture(std::int64_t id) const {
    const auto owned = std::ranges::find(NetworkManager::PlayerData->ST, id,
                                         [](const auto& texture) { return texture->SSTID; });
    return owned == NetworkManager::PlayerData->ST.end() ? nullptr : *owned;
}

// Shows the patterns that can be painted now and tells whether there are any. Editing allows just
// the pattern that the skin already has, creating any that suits the weapon. The callers set
// editedSlot first, as it is read here for an edit.
bool WeaponSkinManager::ShowOwnedSkinTextures(bool forEdit) {
    int count = 0;
    for (const auto& slot : textureSlots) {
        const auto owned = OwnedTexture(slot->skin->SSTID);
        const bool fits = forEdit ? editedSlot->skin && editedSlot->skin->SSTID == slot->skin->SSTID
                                  : owned && weaponItem->G >= owned->GR;
        // Ownership is looked up afresh, since the amounts may have changed after the slots were
        // built.
        const bool isShown = owned && owned->QU > 0 && fits;
        slot->object->SetActive(isShown);
        if (!isShown) continue;
        slot->SetCount(owned->QU);
        ++count;
    }
    // The callers stay in their mode on false, so the toast is the player's only answer.
    if (count == 0) ToastManager::Say(forEdit ? StringKey::Error_Code_55 : StringKey::Error_Code_58);
    return count > 0;
}

// ---- Buttons

void WeaponSkinManager::Click_Create_WeaponSkin() {
    if (!selectedSlot) return;
    editedSlot = selectedSlot;
    if (!ShowOwnedSkinTextures(false)) return;
    mode = WeaponSkinMode::EDIT;
    // A new skin has no earlier look, so its paint is compared with an empty record.
    lookBefore = {};
    // Stays on until SelectSlot gets a pattern.
    nothingToSave->SetActive(true);
    ShowSlotColors(selectedSlot);
    RefreshMode();
}

void WeaponSkinManager::Click_Edit() {
    if (!selectedSlot) return;
    editedSlot = selectedSlot;
    // Success also proves that editedSlot has a skin, which the lines below rely on.
    if (!ShowOwnedSkinTextures(true)) return;
    mode = WeaponSkinMode::EDIT;
    nothingToSave->SetActive(false);
    ShowSlotColors(editedSlot);
    RefreshMode();
    skinColorEditor->SetSlotColors(editedSlot->colorR, editedSlot->colorG, editedSlot->colorB);
    if (const auto pattern = FindPattern(editedSlot->skin->SSTID)) onRequiredGold(SkinPrice(pattern->grade));
    // Must come after RefreshMode, which folds the colours away.
    ShowColorContent(true);
    editedSlot->ApplyColorsToPreview(Preview());  // the picker has painted meanwhile
    // Taken last, when the preview wears the skin's own colours; taken earlier, HasUnsavedPaint
    // could report a change that the player never made.
    if (const auto paint = Preview()->GetMaterial()) lookBefore = LookOf(*paint);
}

void WeaponSkinManager::Click_Canncel() {
    // Selecting a skin slot again puts its own look back on the preview. If a pattern was
    // selected, the first skin slot takes its place.
    const bool isSkin = selectedSlot && selectedSlot->kind == SkinSlotKind::SELECT;
    if (isSkin) {
        selectedSlot->Click_Select();
    } else if (!skinSlots.empty()) {
        skinSlots[0]->Click_Select();
    }
    mode = WeaponSkinMode::SELECT;
    RefreshMode();
}

void WeaponSkinManager::Click_Color_SelectTitle() {
    if (!nothingToSave->IsSwitchedOn()) ShowColorContent(!contentEditColorPanel->IsActive());
}

void WeaponSkinManager::Click_Equip_WeaponSkin(bool isEquip) {
    // With a pattern selected, the choice concerns the skin slot that is being painted.
    const auto chosen = selectedSlot && selectedSlot->kind == SkinSlotKind::EDIT ? editedSlot : selectedSlot;
    if (!chosen || !chosen->skin || isEquipSent) return;
    equipChanged = true;
    for (const auto& slot : skinSlots) {
        // Only the chosen slot and those equipped so far are touched, so putting on one skin takes
        // off the other.
        if (slot != chosen && !slot->isEquipped) continue;
        slot->SetEquipped(isEquip && slot == chosen);
        slot->skin->IE = slot->isEquipped;
        slot->Refresh();
    }
    editedSlot = equippedSlot = chosen;
    lastEquipChoice = chosen->skin;
    if (hadEquippedSkin && openingEquippedSkin) SendEquipToggle(openingEquippedSkin->WSID);
    ShowButtonsForSkin(isEquip);
}
