/*
 * Fades the blots towards the three colours of the material on the weapon preview, a step in each
 * frame. Without a material they stay as they are.
 */
#include "game/characters/weapon_skins/skin_blots.h"

#include "engine/time/time.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"

COMPONENT(SkinBlots, blots)

void SkinBlots::Update() {
    constexpr float seconds = 0.18f;
    const auto& manager = WeaponSkinManager::Instance;
    const auto preview = manager ? manager->skinColorEditor->itemPreview : nullptr;
    const auto material = preview ? preview->GetMaterial() : nullptr;
    if (!material) return;
    static const Property colors[] = {"_R_Color_Skin", "_G_Color_Skin", "_B_Color_Skin"};
    // A frame of 0.018 s covers 0.2 of the way; from 0.09 s on the cap prevents overshooting.
    const float share = std::min(Time::Delta() / seconds * 2, 1.f);
    for (std::size_t i = 0; i < blots.size(); ++i)
        blots[i]->color = Mix(blots[i]->color, material->GetColor(colors[i % std::size(colors)]), share);
}
