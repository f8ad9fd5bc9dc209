/*
 * Shows one weapon skin in a slot and puts it on the preview weapon. A new skin brings its record,
 * material and colours, and Refresh then sets the visible parts from the empty, equipped and
 * highlighted flags. An empty slot holds a blank record and default colours. What goes on the
 * weapon depends on the kind of slot: one for editing lends its material's settings, one for
 * selecting has its record painted.
 */
#include "game/characters/weapon_skins/slot_weapon_skin.h"

#include "engine/log/log.h"
#include "game/characters/weapon_skins/skin_icon.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/data/game_data.h"
#include "game/weapons/weapon_skin.h"

COMPONENT(SlotWeaponSkin, border, borderColors, pips, weaponSkinImage, selectedIcon, hightLight, countMark,
          count, emptySlot, Click_Select)

void SlotWeaponSkin::Click_Select() {
    if (!WeaponSkinManager::Instance) return;
    WeaponSkinManager::Instance->SelectSlot(this);
    Refresh();
}

void SlotWeaponSkin::SetSkin(const Shared<WeaponSkinRecord>& newSkin, const Shared<Material>& material) {
    // The record, which must not be null, is stored first, because SetMaterial loads the icon from
    // it.
    skin = newSkin;
    SetMaterial(material);
    LoadColorsFromSkin();
    // Cleared before any Refresh, also the one in Click_Select, since Refresh replaces the record
    // of an empty slot with a blank one.
    isEmpty = false;
    if (skin->IE) {
        isEquipped = true;
        Click_Select();
    }
    Refresh();
}

void SlotWeaponSkin::SetMaterial(const Shared<Material>& material) {
    slotMaterial = material;
    if (skin) LoadIcon();
}

void SlotWeaponSkin::LoadIcon() {
    const auto look = GameData::ItemIconDatas.find(skin->SSTID);
    // Pattern and colours together identify the picture, so repeated calls for an unchanged skin
    // do not load and paint it again.
    auto paint = std::to_string(skin->SSTID) + skin->CO;
    if (look == GameData::ItemIconDatas.end() || paint == shownPaint) return;
    // Noted before the painting, so that a skin that fails is not tried again on each Refresh.
    shownPaint = std::move(paint);
    // The plain icon goes in first and remains if the painting throws.
    SetIcon(Texture::Load(look->second->ItemIcon));
    if (skin->CO.empty()) return;  // a pattern, or nothing
    try {
        SetIcon(PaintIcon(*skin));
    } catch (const std::exception&) {
        LogException("painting the icon of weapon skin " + std::to_string(skin->WSID));
    }
}

void SlotWeaponSkin::ToggleHighlight() {
    isHighlighted = !isHighlighted;
    hightLight->SetActive(isHighlighted);
}

// ---- Colours

void SlotWeaponSkin::LoadColorsFromSkin() {
    try {
        // When reading throws, none of the three is assigned and the slot keeps its former
        // colours.
        const auto colors = ReadSkinColors(skin->CO);
        colorR = colors[0];
        colorG = colors[1];
        colorB = colors[2];
    } catch (const std::exception&) {
        LogException("reading the colours of weapon skin " + std::to_string(skin->WSID));
    }
}

void SlotWeaponSkin::LoadDefaultColors() {
    // A slot for selecting leaves its colours to the manager, which must exist here. Other slots
    // read them from the pattern's material, or from their own when no pattern is found.
    if (kind == SkinSlotKind::SELECT) {
        WeaponSkinManager::Instance->ApplyDefaultColors(this);
        return WeaponSkinManager::Instance->RestorePreviewMaterial();
    }
    const auto pattern = FindPattern(skin->SSTID);
    const auto material = pattern ? Material::Load(pattern->material) : slotMaterial;
    if (!material) return;
    colorR = material->GetColor("_R_Color_Skin");
    colorG = material->GetColor("_G_Color_Skin");
    colorB = material->GetColor("_B_Color_Skin");
}

void SlotWeaponSkin::ResetToEmpty(const Ref<ItemPreview>& preview) {
    // The material is set before the defaults are loaded, as they fall back on it when the blank
    // record has no pattern.
    SetMaterial(preview->GetMaterial());
    isEmpty = true;
    skin = Share<WeaponSkinRecord>();
    LoadDefaultColors();
    Refresh();
}

void SlotWeaponSkin::Refresh() {
    if (isEmpty) {
        skin = Share<WeaponSkinRecord>();
        isEquipped = false;
        LoadDefaultColors();
        border->object->SetActive(false);
    } else {
        LoadIcon();
        if (const auto pattern = FindPattern(skin->SSTID)) {
            // A grade past the end takes the last colour: with five colours, grade 7 gives index
            // 4. The list must not be empty, or size() - 1 would wrap round.
            const auto grade = std::clamp<std::size_t>(pattern->grade, 0, borderColors.size() - 1);
            border->object->SetActive(true);
            border->paint = borderColors[grade];
            // Grade 3 lights the pips 0, 1 and 2.
            for (int i = 0; i < pips->ChildCount(); ++i) pips->Child(i)->SetActive(i < pattern->grade);
        }
    }
    weaponSkinImage->object->SetActive(!isEmpty);
    emptySlot->SetActive(isEmpty);
    selectedIcon->SetActive(isEquipped);
    hightLight->SetActive(isHighlighted);
}

// ---- On the weapon

void SlotWeaponSkin::ApplyToPreview(const Ref<ItemPreview>& preview,
                                    const Callback<Shared<Material>>& onMaterial) {
    if (!preview) return;
    if (isEmpty || kind == SkinSlotKind::EDIT) WeaponSkinManager::Instance->RestorePreviewMaterial();
    if (kind == SkinSlotKind::EDIT && slotMaterial && preview->weaponSkin) {
        // Painted on a copy, so that the weapon's own skin material keeps its values for the next
        // slot.
        const auto paint = Share(Material(*preview->weaponSkin));
        for (const auto* property :
             {"_R_Color_Skin", "_G_Color_Skin", "_B_Color_Skin", "_Tiling_Skin", "_Offset_Skin", "_Rotation"})
            paint->Set(property, slotMaterial->GetVec4(property));
        paint->Set("_Skin_Map", slotMaterial->GetTexture("_Skin_Map"));
        preview->SetMaterial(paint);
    } else if (kind == SkinSlotKind::SELECT && skin && skin->SSTID != 0 && preview->weaponSkin) {
        const auto pattern = FindPattern(skin->SSTID);
        const auto shown = preview->GetMaterial();
        try {
            // The picture comes from the pattern, else from the material now on the preview, else
            // there is none.
            preview->SetMaterial(PaintSkin(*preview->weaponSkin, *skin,
                                           pattern ? PatternPicture(pattern->material)
                                           : shown ? shown->GetTexture("_Skin_Map")
                                                   : nullptr));
        } catch (const std::exception&) {
            preview->SetMaterial(preview->defaultMaterial);
        }
    } else {
        preview->SetMaterial(preview->defaultMaterial);
    }
    // Reached by each branch, the failed painting too, so the listener gets the material that is
    // really on the preview.
    onMaterial(preview->GetMaterial());
}

void SlotWeaponSkin::ApplyColorsToPreview(const Ref<ItemPreview>& preview) const {
    const auto material = preview ? preview->GetMaterial() : nullptr;
    if (!material) return;
    // Written into the material that the preview has now; a later ApplyToPreview chooses the
    // material anew, so these colours have to be applied after it.
    material->Set("_R_Color_Skin", colorR);
    material->Set("_G_Color_Skin", colorG);
    material->Set("_B_Color_Skin", colorB);
}
