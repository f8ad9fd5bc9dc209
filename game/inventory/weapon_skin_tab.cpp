/*
 * Opens the painting page for the panel's current weapon and, for a player who has not painted
 * yet, leads him through three steps: the create button, the first active colour slot, the rotate
 * button. Each step gives the next one to PointAt as its callback, so the order lives in that
 * chain. The steps work on the WeaponSkinManager, which ShowWeaponSkinTab must have opened for the
 * weapon first.
 */
#include "game/inventory/weapon_skin_tab.h"

#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/inventory/item_information_panel.h"
#include "game/offline/tutorial_controller.h"
#include "game/texts/tutorial.h"

COMPONENT(WeaponSkinTab, panel, buttonCreateWpSkin, rotateWpSkinButton, tutHandMove)

void WeaponSkinTab::ShowWeaponSkinTab() {
    const auto& preview = panel->stage->itemPreview;
    panel->HideCard();
    panel->materials->object->SetActive(false);
    preview->ShowEnhanceEffect(0);
    const auto& manager = WeaponSkinManager::Instance;
    manager->OpenForWeapon(preview, panel->currentItem);
    // A reference into the settings, so setting it below also ends the tutorial for later visits.
    auto& knowsHow = UserSettingManager::Current->IsTutorialWpSkin;
    if (!buttonCreateWpSkin->IsSwitchedOn()) knowsHow = true;  // he has painted this one
    // The owned textures are asked for only while the hint is still due, since the first true
    // condition ends the test.
    if (knowsHow || !manager->ShowOwnedSkinTextures(false)) return;
    tutHandMove->SetActive(false);
    TutorialController::Instance->ShowSkipWpSkin();
    TutorialController::Instance->PointAt(buttonCreateWpSkin, {400, 512}, StringKey::Click_createWp, 1,
                                          {this, &WeaponSkinTab::ShowSkinTutorialSlot}, 4);
}

void WeaponSkinTab::ShowSkinTutorialSlot() {
    const auto& manager = WeaponSkinManager::Instance;
    TutorialController::Instance->HideArrowHint();
    manager->Click_Create_WeaponSkin();
    // The return ends the loop, so only the first active slot is pointed at.
    for (const auto& slot : manager->textureSlots) {
        if (slot->object->IsActive())
            return TutorialController::Instance->PointAt(slot->object, {252, 252},
                                                         StringKey::Click_choseColorPotWp, 0,
                                                         {this, &WeaponSkinTab::ShowSkinTutorialRotate}, 0);
    }
}

void WeaponSkinTab::ShowSkinTutorialRotate() {
    // The same search as in the step before, so that the slot he was shown is the one selected.
    for (const auto& slot : WeaponSkinManager::Instance->textureSlots) {
        if (!slot->object->IsActive()) continue;
        slot->Click_Select();
        break;
    }
    TutorialController::Instance->HideOutgameTutorial();
    TutorialController::Instance->PointAt(rotateWpSkinButton, {150, 150}, StringKey::Click_choseRotateWp, 5,
                                          {this, &WeaponSkinTab::FinishSkinTutorial}, 1);
}

void WeaponSkinTab::FinishSkinTutorial() {
    WeaponSkinManager::Instance->Click_ChangeActionEdit(static_cast<int>(SkinEditType::Rotate));
    TutorialController::Instance->HideSkipWpSkin();
    TutorialController::Instance->HideCircleHint();
}
