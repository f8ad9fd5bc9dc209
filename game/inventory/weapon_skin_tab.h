#pragma once

#include "engine/object/object.h"

class ItemInformationPanel;

/// The page of an item where weapons are painted. It hands the weapon to the WeaponSkinManager beside it and
/// leads those who have never painted.
class WeaponSkinTab : public Component {
public:
    void ShowWeaponSkinTab();

private:
    void ShowSkinTutorialSlot();
    void ShowSkinTutorialRotate();
    void FinishSkinTutorial();

    Ref<ItemInformationPanel> panel;
    Ref<Object> buttonCreateWpSkin;
    Ref<Object> rotateWpSkinButton;
    Ref<Object> tutHandMove;
};
