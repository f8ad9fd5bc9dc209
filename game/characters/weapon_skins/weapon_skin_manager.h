#pragma once

#include "game/characters/weapon_skins/slot_weapon_skin.h"
#include "game/characters/weapon_skins/weapon_skin_color.h"
#include "game/data/inventory_records.h"
#include "game/ui/rotate_ui_component.h"

ENUM(WeaponSkinMode, SELECT, EDIT)

/// The skins of one weapon: players choose, paint, wear and remove them on the weapon of a preview.
///     WeaponSkinManager::Instance->OpenForWeapon(stage->itemPreview, weapon);
class WeaponSkinManager : public Component {
public:
    static inline Ref<WeaponSkinManager> Instance;

    /// The object of the editor must be active by then.
    void OpenForWeapon(const Ref<ItemPreview>& preview, const Shared<ItemRecord>& weapon);
    /// The weapon was loaded anew. False when nobody is painting it.
    bool GoOnPainting(const Shared<ItemRecord>& weapon);
    bool HasUnsavedPaint() const;
    /// Shows the patterns that can be painted with: on a free place, or again for the edited skin. Says so
    /// when there is none.
    bool ShowOwnedSkinTextures(bool forEdit);

    void Click_Create_WeaponSkin();
    void Click_Edit();
    void Click_Save();
    void Click_Canncel();
    void Click_Remove();
    void Click_Color_SelectTitle();
    void Click_Equip_WeaponSkin(bool isEquip);
    // The controls on the weapon belong to the editor
    void Click_ChangeActionEdit(int editType) { skinColorEditor->Click_ChangeActionEdit(editType); }
    void OnValueSliderChanged() { skinColorEditor->OnValueSliderChanged(); }

    // For its slots and the colour editor
    void SelectSlot(const Ref<SlotWeaponSkin>& slot);
    void ApplyDefaultColors(const Ref<SlotWeaponSkin>& slot) const;
    void RestorePreviewMaterial() const;
    void OnColorSlotSelected() const;

    std::vector<Ref<SlotWeaponSkin>> skinSlots;     // kept; those that the weapon does not have are hidden
    std::vector<Ref<SlotWeaponSkin>> textureSlots;  // made anew for each weapon
    Ref<WeaponSkinColor> skinColorEditor;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPauseChanged(bool isPaused) override;

    Ref<ItemPreview> Preview() const { return skinColorEditor->itemPreview; }
    void RebuildSlots();
    void AddTextureSlot(const SkinTextureRecord& owned);
    void BuildSkinSlots();
    void AddSkinSlot();
    void FillWeaponSkins();
    void ChooseAgain(const WeaponSkinRecord& lost);
    void RefreshMode();
    void ShowColorContent(bool show);
    void ShowSlotColors(const Ref<SlotWeaponSkin>& slot) const;
    void UpdateButtons(const Ref<SlotWeaponSkin>& slot) const;
    void ShowButtonsForEmptySlot() const;
    void ShowButtonsForSkin(bool isEquipped) const;
    void ShowRequiredGold(std::int64_t gold) const;
    Shared<SkinTextureRecord> OwnedTexture(std::int64_t id) const;

    void SendCreateSkin(const CreateWeaponSkinRequest& request);
    void SendEditSkin(const EditWeaponSkinRequest& request);
    void OnSaveSkinReply(int key, int result, const std::string& json);
    void TakeSavedSkin(const Shared<WeaponSkinRecord>& skin, const WeaponSkinReply& reply);
    void TellChoice();
    void SendEquipToggle(std::int64_t wsid);
    void OnEquipSkinReply(int result, const Shared<ItemRecord>& weapon,
                          const Shared<WeaponSkinRecord>& choice, bool isStillOpen);
    void ShowUnworn(const ItemRecord& weapon, const Shared<WeaponSkinRecord>& skin) const;
    void DeleteSelectedSkin();
    void OnDeleteSkinReply(int result, const Shared<ItemRecord>& weapon, std::int64_t id);
    /// After a request that did not end as expected.
    void AskForSkins(const Shared<ItemRecord>& weapon);
    void ShowSkinsAgain();

    Ref<Text> title;
    Ref<RotateUiComponent> rotateItem;
    Ref<Object> selectWeaponSkinPanel;
    Ref<Object> selectGroupButton;
    Ref<Object> editBtn, removeBtn, equipBtn, createBtn, unequipBtn;
    Ref<Object> selectSkinList;
    Ref<Object> editWeaponSkinPanel;
    Ref<Object> editGroupButton;
    Ref<Object> contentEditColorPanel;
    Ref<Object> colorPanel;
    Ref<RectTransform> skinPanel;
    Ref<Object> editSkinList;
    Ref<Text> requireGoldText;
    Ref<Object> nothingToSave;  // covers the button to save
    Ref<Object> ground;         // behind the weapon
    Ref<SlotWeaponSkin> skinSlotTemplate;
    Color defaultColorR, defaultColorG, defaultColorB;

    WeaponSkinMode mode = WeaponSkinMode::SELECT;
    Ref<SlotWeaponSkin> selectedSlot;
    Ref<SlotWeaponSkin> editedSlot;
    Ref<SlotWeaponSkin> equippedSlot;
    Shared<ItemRecord> weaponItem;
    Shared<Material> plainMaterial;
    Shared<WeaponSkinRecord> pendingSkin;
    WeaponSkinRecord lookBefore;  // of the skin that is being edited; a new one has none
    Shared<WeaponSkinRecord> openingEquippedSkin;
    bool hadEquippedSkin = false;  // and the server has not been told yet that it is taken off
    bool equipChanged = false;
    bool isEquipSent = false;
    Shared<WeaponSkinRecord> lostChoice;  // of which the server may not have heard
    int opening = 0;                      // late answers belong to an earlier one
    std::vector<Tween> panelTweens;
    Callback<std::int64_t> onRequiredGold;
    static inline Shared<WeaponSkinRecord> lastEquipChoice;
};
