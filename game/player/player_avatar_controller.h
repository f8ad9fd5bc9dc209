#pragma once

#include "engine/draw/mesh_renderer.h"
#include "engine/physics/collider.h"
#include "engine/time/task.h"
#include "game/data/data2.h"
#include "game/data/game_assets.h"
#include "game/player/avatar_part_data.h"
#include "game/player/copy_transform.h"
#include "game/player/player_gameplay_animation_controller.h"
#include "game/player/ragdoll_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/ring.h"
#include "game/weapons/wing.h"

/// Puts a character together: its look from the parts of an avatar, and outside a match the things it holds
/// and wears. Of several calls at once the last one counts.
class PlayerAvatarController : public Component {
public:
    Task<> ApplyAvatar(Shared<AvatarData> avatarData);
    Task<> ApplyAvatar(std::int64_t sysAvatarId);
    Task<> ApplyAvatar(Shared<CharacterRecord> character);
    Task<> ApplyAvatar(Shared<AvatarData> avatarData, int characterId);
    void ClearAvatarParts(bool removeEquipment);

    /// A weapon is heard when it is taken in hand.
    Task<> PreviewItem(Shared<ItemRecord> item, bool isRemoveLastItemSameType,
                       bool isSkipAnimationChangeWeapon, bool isShowLoading);
    void PutOnItem(int sysItemId, bool isRemoveLastItemSameType, bool isSkipAnimationChangeWeapon,
                   bool isShowLoading);
    /// As he comes into view, without a sound. Of the weapons the one in the lowest slot is in hand.
    Task<> ShowWeapons(std::vector<Shared<ItemRecord>> weaponsEquipped, bool isShowLoading);
    void RemovePreviewItem();

    /// A character with all that it wears.
    Task<> LoadCharacter(Shared<CharacterRecord> character, Callback<> done);

    void SetLobbyMode(bool inLobby);
    /// What it aims at in a match.
    void SetLookTarget(const Ref<Object>& target);
    void PlayGameOverPose(float gameOverValue) { animationController->PlayGameOverPose(gameOverValue); }
    void PlayLobbyIdle() { animationController->PlayRankingPose(); }

    const Ref<PlayerGameplayAnimationController>& AnimationController() const { return animationController; }
    const Shared<AvatarData>& CurrentAvatarData() const { return currentAvatarData; }
    const Ref<RagdollController>& Ragdoll() const { return ragdoll; }
    const std::vector<Ref<Collider>>& PlayerBodyColliders() const { return playerBodyColliders; }
    const Ref<Object>& HeadPoint() const { return headPoint; }
    AvatarSockets Sockets() const;
    bool IsActive() const { return object->IsActive(); }

private:
    void OnCreated() override;
    void OnEnabled() override;

    Task<> Assemble(Shared<AvatarData> avatarData);
    void AddPart(const AvatarPartData& part);
    Ref<Object> Copy(const Ref<Object>& original, const Ref<Object>& parent);
    /// Whether it is a weapon that he did not hold before.
    Task<bool> Show(Shared<ItemRecord> item, bool isRemoveLastItemSameType, bool isSkipAnimationChangeWeapon,
                    bool isShowLoading);
    void PutOn(const Ref<Object>& original, const Shared<ItemRecord>& item, bool isSkipAnimationChangeWeapon);
    void HoldWeapon(int characterId, bool isSkipAnimationChangeWeapon);
    template <class Item>
    void Wear(Ref<Item>& worn, const Ref<Object>& original, const Shared<ItemRecord>& item);
    void ShowInLayer(const Object& top) const;

    Ref<PlayerGameplayAnimationController> animationController;
    int layer = 0;  // of everything that it shows

    Ref<Object> rightHandPoint, leftHandPoint, wingPoint, headPoint, rightRingPoint, leftRingPoint;
    Ref<Object> head, face;  // hair, ears
    Ref<MeshRenderer> mouthRenderer, noseRenderer;
    std::vector<Ref<MeshRenderer>> eyeRenderers;

    // What only a match needs
    std::vector<Ref<Rig>> iks;
    std::vector<Ref<CopyTransform>> simuationLookTransforms;
    std::vector<Ref<Collider>> playerBodyColliders;
    Ref<RagdollController> ragdoll;

    Shared<CharacterRecord> characterData;
    Shared<AvatarData> currentAvatarData;
    std::vector<Ref<Object>> spawnedParts;
    Ref<ModelAnimator> accessory;
    Vec3 wingPointLocalPosition;
    Shared<Mesh> defaultMouthMesh;

    Ref<CharacterWeaponInGameplay> shownWeapon;
    Ref<Wing> shownWing;
    Ref<Ring> shownRing, shownSecondRing;
    int equipmentRun_ = 0;  // of ShowWeapons
    int previewRun_ = 0;    // of PreviewItem, which ShowWeapons ends
    int clearings_ = 0;     // each gives the place to another hero
};
