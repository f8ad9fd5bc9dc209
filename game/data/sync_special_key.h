#pragma once

#include "engine/data/enumeration.h"

/// What a player did at a movement sample, for those who replay it.
// clang-format off
ENUM(SyncSpecialKey, None = 0,
     Position_Spin_Start = 1, Position_Spinning = 2, Position_Spin_End = 3,
     Position_Shoot = 4, Position_Reload_Ammo = 5, Position_Change_Weapon = 6,
     Position_Pushed_Back_By_Guardian_Lift_Up = 8, Position_Pushed_Back_By_Guardian_Fly = 9,
     Position_Shoot_End = 10,
     Position_Wing_Idle = 100, Position_Wing_Fly_Up = 101, Position_Wing_Fly_Forward = 102,
     Position_Wing_On_Ground = 103,
     Position_Guardian_Use_Skill_Heal = 200, Position_Guardian_Use_Skill_PushBack = 201,
     Position_Guardian_Use_Skill_RainOfArrow = 202, Position_Guardian_Use_Skill_MachineHeal = 203,
     Position_Gunner_Transfer_Start = 300, Position_Gunner_Transferring = 301, Position_Gunner_Transfer_End = 302,
     Position_Assassin_Enable_Skill_Latent = 400, Position_Assassin_Disable_Skill_Latent = 401,
     Position_Assassin_Use_Skill_Snare = 402,
     Position_Assassin_Spurt_Start = 403, Position_Assassin_Spurting = 404, Position_Assassin_Spurt_End = 405)
// clang-format on
