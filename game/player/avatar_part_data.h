#pragma once

#include "engine/draw/material.h"
#include "engine/draw/mesh.h"
#include "engine/object/object.h"

// clang-format off
ENUM(AvatarPartType, None = 0, Fixed_avatar = 1, Fixed_avatar_with_cloth = 2, Skin = 1000,
     Head = 2000, Eyes = 2001, Pupil = 2002, Mouth = 2003, Nose = 2004, Ears = 2005, Beard = 2006, Hair = 2007,
     Hat = 2008, Outfit = 3000, Shirt = 3001, Trousers = 3002, Glove = 3003, Shoe = 3004, Tattoo = 4000,
     Accessory = 5000, Moveable = 5100, Accessory_head = 5200, Earphone = 5201, Glasses = 5202, Braid = 5203,
     Mask = 5204, Horn = 5205, Nose_3d = 5206, Accessory_upper_body = 5300, Neck = 5301, Left_shoulder = 5302,
     Right_shoulder = 5303, Left_wrist = 5304, Right_wrist = 5305, Chest = 5306, Belly = 5307, Back_body = 5308,
     Back_body_with_cloth = 5309, Accessory_lower_body = 5400, Front_hip = 5401, Back_hip = 5402,
     Right_hip = 5403, Left_hip = 5404, Right_butt = 5405, Left_butt = 5406, Right_thigh = 5407,
     Left_thigh = 5408, Tail = 5409, Knee = 5410, Right_leg = 5411, Left_leg = 5412,
     Accessory_has_animation = 5413)
// clang-format on

/// A piece of a character's look, the top of its template. The type says which of the fields count. Skinned
/// meshes find the joints of the avatar by their names.
class AvatarPartData : public Component {
public:
    std::int64_t Id = 0;
    AvatarPartType PartType = AvatarPartType::None;
    Ref<Object> BoneData;  // skinned meshes
    Ref<Object> Cloth;     // the same, with cloth
    Ref<Object> Hair;
    Ref<Object> Ear;
    Shared<Material> Mouth;
    Shared<Mesh> MouthMesh;  // none: the avatar's own
    Vec3 mouthRotation;
    Shared<Material> Nose;
    std::vector<Shared<Material>> Eyes;
    std::vector<Shared<Mesh>> EyeMesh;
    Vec3 meshRotation;
    Ref<Object> BackBody;
    Ref<Object> BackBodyCloth;
    Ref<Object> Accessory;  // moves by an animator of its own
};
