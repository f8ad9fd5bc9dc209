#pragma once

#include "game/data/protocol_enumerations.h"

/// How likely a shot of a bot hits with one kind of weapon.
struct HPRD {
    SubItemType WT = {};
    float HPR = 0.5f;
};

/// How good the bots are that a player of some level meets. An empty profile has these values.
struct BotLevelData {
    int Lv = 0;
    bool NM = true;
    float ARMN = 0.4f;
    float ARMX = 3;
    float HT = 2;
    float HMPD = 4;
    float EHP = 90;
    float EHPP = 5;
    int ET = 1;
    float RHPP = 80;
    float RT = 3;
    float GRPT = 4;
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
    float ASMN = 5;
    float ASMX = 10;
    float EMN = 0.4f;
    float EMX = 1;
    float ES = 1;
};
