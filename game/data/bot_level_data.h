#pragma once

#include "game/data/protocol_enumerations.h"

/// How likely a shot of a bot hits with one kind of weapon.
struct HPRD {
    SubItemType WT = {};  // kind of weapon
    float HPR = 0.5f;     // 0 to 1
};

/// How good the bots are that a player of some level meets. An empty profile has these values.
struct BotLevelData {
    int Lv = 0;         // the player's level
    bool NM = true;     // beginners: they dodge later and aim worse
    float ARMN = 0.4f;  // seconds between two dodges, at least
    float ARMX = 3;     // and at most
    float HT = 2;       // seconds for which they look for an enemy that they have lost
    float HMPD = 4;     // metres to an enemy at which a fleeing one looks for another place
    float EHP = 90;     // health below which they flee
    float EHPP = 5;     // and in percent
    int ET = 1;         // how often they flee in a life
    float RHPP = 80;    // unused
    float RT = 3;       // seconds of standing still that end an escape
    float GRPT = 4;     // seconds that a sniper stays at one place
    std::vector<::HPRD> HPRD = {
        {SubItemType::Region_Equipment, 0.1f},
        {SubItemType::SMG, 0.1f},
        {SubItemType::Shotgun, 0.8f},
        {SubItemType::Bow, 0.1f},
        {SubItemType::Machinegun, 0.1f},
        {SubItemType::Rpg, 0.1f},
        {SubItemType::Shield, 1},
        {SubItemType::Sniper, 0.6f},
        {SubItemType::Pistol, 0.1f},
        {SubItemType::Knife, 1},
        {SubItemType::Grenade, 1},
    };
    float ASMN = 5;    // how fast they follow with their aim, at least
    float ASMX = 10;   // and at most
    float EMN = 0.4f;  // how far they aim beside the target, at least
    float EMX = 1;     // and at most
    float ES = 1;      // its factor
};
