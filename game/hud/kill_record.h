#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"

/// Who has beaten whom, and how.
class KillRecord : public Component {
public:
    static constexpr int FallDeathWeaponKind = -100;

    /// The kind is the item of a weapon, minus a skill, or FallDeathWeaponKind.
    void Show(const std::string& killerName, int weaponKind, const std::string& victimName);

private:
    void ShowWeapon(const CharacterRecord& killer, int weaponKind);

    Ref<Text> playerKillText;
    Ref<Image> weaponIcon;
    Shared<Texture> dieByFalling;
    Ref<Text> playerKilledText;
    std::vector<LetterColors> colorGradientsPreset;  // by team
    Ref<Object> ownGround;                           // lies below what the local player has done
};
