#pragma once

#include "engine/data/enumeration.h"

/// Where a text with a position comes from; named in the report of one that cannot be read.
// clang-format off
ENUM(PositionParseSite,
    MachineHealSyncPosition, SnareSyncPosition1, SnareSyncPosition2,
    GameplayControllerOnOtherBulletHitObstacle1, GameplayControllerOnOtherBulletHitObstacle2,
    GameplayControllerOnOtherBulletHitObstacle3, GameplayControllerOnOtherBulletHitPlayer1,
    GameplayControllerOnOtherBulletHitPlayer2, GameplayControllerOnOtherBulletHitPlayer3,
    GameplayControllerOnOtherBulletHitPlayer4, GameplayControllerOnOtherBulletHitMachineHeal,
    MapInfoGetContentionPoint, MapInfoGetOccupyPoints, NetworkManagerMessageReceivedPlayerSpawned,
    BotControllerTakeDamageFromBullet, BotControllerReceiveNewMoveDataFromRealDevice1,
    BotControllerReceiveNewMoveDataFromRealDevice2, BotControllerReceiveNewMoveDataFromRealDevice3,
    BotControllerReceiveNewMoveDataFromRealDevice4, BotControllerReceiveNewMoveDataFromRealDevice5,
    BotControllerUpdateCurrentMoveData, LocalPlayerControllerTakeDamageFromBullet,
    RemotePlayerControllerTakeDamageFromBullet, RemotePlayerControllerReceiveNewMoveDataFromRealDevice1,
    RemotePlayerControllerReceiveNewMoveDataFromRealDevice2,
    RemotePlayerControllerReceiveNewMoveDataFromRealDevice3,
    RemotePlayerControllerReceiveNewMoveDataFromRealDevice4,
    RemotePlayerControllerReceiveNewMoveDataFromRealDevice5,
    RemotePlayerControllerReceiveNewMoveDataFromRealDevice6, RemotePlayerControllerUpdateCurrentMoveData)
// clang-format on
