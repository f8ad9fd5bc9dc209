/*
 * Names the numbers that messages and configuration tables use for modes, items, skills and shop
 * pages. An entry without its own number is one more than the entry before it, so adding or moving
 * one in the middle shifts all later ones and changes what they mean to the other side.
 * SubItemType builds on MainItemType: Weapons is 2, so its region starts at 20000 and SMG is
 * 20001. SubTypeOf makes that step from a main type and a kind. Debuffs in BuffType keep the
 * positive skill number: Weaken_Point is 6, its buff -6 and its debuff 6.
 */
#pragma once

#include <cstdint>

#include "engine/data/enumeration.h"

// They travel as numbers.

ENUM(GameMode, PRACTICE, TEAM_DEATH, CONTENTION, OCCUPY, RANDOM, TEAM_DEATH_PRACTICE, CONTENTION_PRACTICE,
     OCCUPY_PRACTICE)
ENUM(RoomState, None = -1, Idle, Waiting, Playing, Result, Cancel)
ENUM(MatchWinner, Draw, Team_Win_1, Team_Win_2)
ENUM(GameOverResult, Win, Draw, Lose, Win_MVP, Lose_SVP, Draw_MVP, Draw_SVP)

/// What has hit besides plain shots and blows; of blasts and snares also what was in between.
ENUM(HitKind, Plain, BehindShield, ByDash, ByBite, BySnare, BesideSnare, BehindGround, BySpurt)

ENUM(ClassType, All = -1, Guardian = 1, Gunner, Assassin, Bio)
ENUM(WeaponInfoLoadState, NotYet, Getting, Success, Failed)
ENUM(FriendRelationType, None, Local_User, Friend, Favorite, Outgoing_Request, Incoming_Request)

ENUM(ShopTab, Starter_Pack = 1, Recommended, Daily_Offer, Lucky_Box, Seasonal_Offer, Supplies, Gold_Pack,
     Gem_Top_Up)
ENUM(ShopItemLayout, None, Banner, Column_4, Column_3, Subscription)

ENUM(RankCategory, WINNER, SCORE, MVP, KILL)
ENUM(RankingPeriod, DAILY, WEEKLY, MONTHLY)
ENUM(RaceType, WINNER, SCORE)

ENUM(InventoryTab, None = -1, Weapons, Rings, Wings, Gems, Items, Avatar, Share)
ENUM(MainItemType, None, Skill, Weapons, Items, Emoticon, Avatar, SkinTexture, Currency, Wings, Rings, Gems,
     Armors)

/// The main type times 10000, plus the number that the server knows the kind by.
ENUM(SubItemType, None = 0, Region_Skill = 10000, Region_Equipment = 20000, SMG = 20001, Sniper = 20002,
     Machinegun = 20003, Shotgun = 20004, Pistol = 20005, Knife = 20006, Grenade = 20010, Rpg = 20011,
     Bow = 20012, Shield = 20013, Grenade_Launcher = 20014, Sprayer = 20015, Crossbow = 20016,
     Region_Item = 30000, Speaker = 30100, First_Aid_Kit = 30101, Medicine = 30102, Food = 30103,
     Book = 30104, Support_Gameplay = 30105, Support_Player = 30106, Vip_Card = 30107, Gift_Box = 30109,
     Item_Medal = 30110, Design_Gun = 30112, Consume = 30300, Upgrade = 30301, Piece = 30304,
     Gacha_Box = 30400, Key = 30401, Region_Emoticon = 40000, Region_Avatar = 50000, Avatar_Normal = 50001,
     Avatar_Special = 50002, Region_Currency = 70000, Gold_Currency = 70001, Gem_Currency = 70002,
     Medal = 70003, Voucher = 70004, Wing = 80102, Ring = 90103, Gem_0 = 100100, Gem_Red = 100101,
     Gem_Yellow = 100102, Gem_Green = 100103, Gem_Blue = 100104, Gem_Ultimate = 100303, Armor = 110101)

/// What the units of an item are.
enum class UnitType {
    // The numbers start at 2, so a record whose unit type was left at its default of 0 matches
    // none of these.
    WearsOut = 2,  // there is one, with a durability
    Counted = 3,
    // The amount is a length of time, so 86400 units are one day and not a stack of pieces.
    Expires = 4,  // seconds
};
// Records keep the unit type as a plain int, and a scoped enumeration does not compare with one by
// itself. This allows the test without casting the int first, so a number that has no name here
// simply equals none of the entries.
constexpr bool operator==(int number, UnitType type) { return number == static_cast<int>(type); }

/// None when there can be no such kind.
SubItemType SubTypeOf(MainItemType type, std::int64_t kind);

// The numbers have gaps, with nothing at 3 to 6 or at 8, so each entry states its own. They do not
// follow the names either: Fly_Forward_Speed is 10 and stands between Fly_Forward_Speed_1 at 9 and
// Fly_Forward_Speed_2 at 11, so a key cannot be computed from its suffix.
ENUM(WingParamKey, None = 0, Fly_Up_Speed_Z = 1, Fly_Up_Speed_Y = 2, Time_To_Reach_Max_Height = 7,
     Fly_Forward_Speed_1 = 9, Fly_Forward_Speed = 10, Fly_Forward_Speed_2 = 11, Fly_Forward_Speed_3 = 12,
     Fly_Forward_Speed_4 = 13, Countdown_Time = 14, Cooldown_Time = 15, Animation_When_Fly_Forward = 16,
     Animation_When_Fly_Up = 17)
ENUM(SkillStatKey, Cooldown, Total_Hp_Recovery, Hp_Recovery_Per_Time, Delay_Time_Per_Recovery, Energy,
     Shooting_Speed_Up, Accuracy_Down, Speed_Up, Probability, Radius, Critical_Rate_Increase,
     Shooting_Speed_Down, Duration, Energy_Percent, Reduce_Resistance)

/// A buff has the number of the skill that gives it, but negative.
ENUM(SkillType, None = -1, Auto_Heal = 0, Shield = 1, Latent = 2, Shock_Wave = 3, Gallop = 4, Piercing = 5,
     Weaken_Point = 6, Tenacity = 7, Poison = 8, Rain_Of_Arrow = 9, Heavy = 10, Spurt = 11, Transfer = 12,
     Snare = 13, Machine_Heal = 14)
ENUM(BuffType, Buff_Transfer = -12, Buff_Spurt = -11, Buff_Heavy = -10, Buff_Poison = -8, Buff_Tenacity = -7,
     Buff_Weaken_Point = -6, Buff_Piercing = -5, Buff_Gallop = -4, Buff_Latent = -2, Buff_Shield = -1,
     Buff_Auto_Heal = 0, Debuff_Weaken_Point = 6, Debuff_Poison = 8)
