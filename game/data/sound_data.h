/*
 * Numbers the sounds of the game and holds the record that says how one of them is played. Each
 * number is written out, with the sources grouped by hundreds, so a new sound fits into a gap
 * without shifting the others. The last digit does not tell the role: smg_change is 1002, but
 * shield_change is 1401, as the shield has no reload. A record ties such a number to its clips,
 * its volume and the distance at which it can be heard.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/data/enumeration.h"

// clang-format off
ENUM(SoundId, None = 0,
    use_item_first_aid_kit = 1, use_item_first_aid_kit_again = 2, use_item_medicine = 3, use_item_food = 4,
    // Weapons
    smg_shoot = 1000, smg_reload = 1001, smg_change = 1002,
    mg_shoot = 1100, mg_reload = 1101, mg_change = 1102,
    bow_shoot = 1200, bow_reload = 1201, bow_change = 1202,
    shotgun_shoot = 1300, shotgun_reload = 1301, shotgun_change = 1302,
    shield_shoot = 1400, shield_change = 1401,
    rpg_shoot = 1500, rpg_reload = 1501, rpg_change = 1502,
    sniper_shoot = 1600, sniper_reload = 1601, sniper_change = 1602, sniper_zoom_in = 1603, sniper_zoom_out = 1604,
    knife_shoot = 1700, knife_change = 1701,
    pistol_shoot = 1800, pistol_reload = 1801, pistol_change = 1802,
    grenade_shoot = 1900, grenade_change = 1901,
    // Projectiles and wings
    smg_bullet_shoot_player = 2000, smg_bullet_shoot_ground = 2001, smg_bullet_fly = 2002, bullet_explosion = 2003,
    arrow_shoot_ground = 2004, arrow_explosion = 2005, wing_fly = 2100,
    // Skills
    use_skill_machine_heal = 2200, machine_heal_show = 2201, machine_heal_active = 2202, use_skill_shock_wave = 2203,
    use_skill_weak_point = 2204, use_skill_heal = 2205, use_skill_shield = 2206, use_skill_gallop = 2207,
    use_skill_tenacity = 2208, use_skill_transfer = 2209, use_skill_latent = 2210, use_skill_spurt = 2211,
    use_skill_poison = 2212, use_skill_snare = 2213,
    // Movement
    guardian_run = 3000, gunner_run = 3001, assassin_run = 3002,
    player_spin = 3100, player_jump = 3101, player_falling = 3102,
    // Interface and match
    click_button = 4000, click_button_failed = 4001, countdown_gameplay_over = 4002, countdown_start_gameplay = 4003,
    gameplay_draw = 4004, gameplay_lose = 4005, gameplay_win = 4006, popup_open = 4007, kill_player = 4100,
    gacha_idle_sound_loop = 4200, gacha_item_1 = 4201, gacha_item_2 = 4202, gacha_item_3 = 4203, gacha_item_4 = 4204,
    gacha_item_5 = 4205, gacha_open_sound = 4206, gacha_total_item = 4207)
// clang-format on

/// A sound of the game; clips are addresses below content/.
struct SoundData {
    // Stays None, which is 0, until a record names its sound.
    SoundId soundType = {};
    // A record that gives no distance of its own keeps 500.
    float maxDistanceCanHear = 500;
    std::string audioClipDefault;
    // A record without a volume keeps 1.
    float volumeDefault = 1;
    std::vector<std::string> audioClips;  // variants, one of which is played
};
