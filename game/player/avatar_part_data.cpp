/*
 * Names the component and the fields it hands to the engine.
 */
#include "game/player/avatar_part_data.h"

COMPONENT(AvatarPartData, Id, PartType, BoneData, Cloth, Hair, Ear, Mouth, MouthMesh, mouthRotation, Nose,
          Eyes, EyeMesh, meshRotation, BackBody, BackBodyCloth, Accessory)
