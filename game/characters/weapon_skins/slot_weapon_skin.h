#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "game/data/item_records.h"
#include "game/inventory/item_preview.h"

ENUM(SkinSlotKind, EDIT, SELECT)  // a pattern that the player owns; a place for a skin of the weapon

/// One slot of the skin editor. Selecting it puts its look on the weapon of the preview.
class SlotWeaponSkin : public Component {
public:
    void Click_Select();

    void SetSkin(const Shared<WeaponSkinRecord>& newSkin, const Shared<Material>& material);
    void SetMaterial(const Shared<Material>& material);
    void SetIcon(const Shared<Texture>& icon) { weaponSkinImage->sprite = icon; }
    void SetCount(int number) { count->text = std::to_string(number); }
    void UpdateCountVisibility() { countMark->SetActive(kind != SkinSlotKind::SELECT); }
    void SetEquipped(bool equipped) { isEquipped = equipped && !isEmpty; }
    void ToggleHighlight();
    void LoadDefaultColors();
    void ResetToEmpty(const Ref<ItemPreview>& preview);
    void Refresh();
    /// The callback gets the material that is shown then.
    void ApplyToPreview(const Ref<ItemPreview>& preview, const Callback<Shared<Material>>& onMaterial);
    void ApplyColorsToPreview(const Ref<ItemPreview>& preview) const;

    Color colorR, colorG, colorB;
    SkinSlotKind kind = SkinSlotKind::EDIT;
    Shared<Material> slotMaterial;
    Shared<WeaponSkinRecord> skin;  // of a pattern only SSTID is set
    bool isHighlighted = false;
    bool isEmpty = false;
    bool isEquipped = false;

private:
    void LoadColorsFromSkin();
    void LoadIcon();

    Ref<Shape> border;
    std::vector<Paint> borderColors;  // by grade, from 0
    Ref<Object> pips;                 // as many as the grade
    Ref<Image> weaponSkinImage;
    Ref<Object> selectedIcon;  // the weapon wears it
    Ref<Object> hightLight;
    Ref<Object> countMark;
    Ref<Text> count;
    Ref<Object> emptySlot;  // what is seen of an empty one

    std::string shownPaint;  // on the picture
};
