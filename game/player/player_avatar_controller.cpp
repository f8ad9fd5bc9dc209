/*
 * Builds a character's look from separately loaded parts and hangs weapons, wings and rings on it.
 * A load can be overtaken by a newer call, so the runs check after waiting whether they still
 * count: looks compare the pointer in currentAvatarData, equipment and previews compare run
 * numbers. LoadCharacter joins both halves, first the look, then the lobby animation, then the
 * equipment. HoldWeapon keeps the animation and the accessory in the same weapon pose.
 */
#include "game/player/player_avatar_controller.h"

#include "engine/log/log.h"
#include "engine/time/waits.h"
#include "game/core/addressable_manager.h"
#include "game/core/app_state.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/weapon_kinds.h"
#include "game/player/accesory.h"

COMPONENT(PlayerAvatarController, animationController, layer, rightHandPoint, leftHandPoint, wingPoint,
          headPoint, rightRingPoint, leftRingPoint, head, face, mouthRenderer, noseRenderer, eyeRenderers,
          iks, simuationLookTransforms, playerBodyColliders, ragdoll)

namespace {

constexpr int lowestSlot = 1000;  // above all weapon slots

template <class T>
void DestroyObjectOf(Ref<T>& item) {
    if (item) item->object->Destroy();
    item = nullptr;
}

/// In a match it would only be in the way.
void Move(const Ref<ModelAnimator>& accessory, int characterId, SubItemType weapon, int weaponStyle) {
    if (!accessory) return;
    if (SceneState::CurrentSceneType == SceneType::Gameplay) {
        accessory->object->SetActive(false);
    } else {
        accessory->object->Get<Accesory>()->SetAnimatorParameters(characterId, weapon, weaponStyle);
    }
}

void ShowFacePart(const Ref<MeshRenderer>& renderer, bool show) {
    if (renderer) renderer->object->SetActive(show);
}

}  // namespace

void PlayerAvatarController::OnCreated() {
    // ApplyAvatar adds each avatar's offset to this starting position, so offsets do not pile up
    // from one look to the next.
    if (wingPoint) wingPointLocalPosition = wingPoint->LocalPosition();
    if (mouthRenderer) defaultMouthMesh = mouthRenderer->mesh;
}

void PlayerAvatarController::OnEnabled() {
    if (animationController && characterData) HoldWeapon(characterData->CID, true);
}

void PlayerAvatarController::HoldWeapon(int characterId, bool isSkipAnimationChangeWeapon) {
    // Empty hands count as Region_Equipment with style 1, and the accessory gets the same values
    // as the body so that both match.
    const auto type = shownWeapon ? shownWeapon->subItemType : SubItemType::Region_Equipment;
    const int style = shownWeapon ? shownWeapon->weaponStyle : 1;
    animationController->SetCharacterWeapon(characterId, type, style, isSkipAnimationChangeWeapon);
    Move(accessory, characterId, type, style);
}

// ---- The look

Task<> PlayerAvatarController::ApplyAvatar(Shared<CharacterRecord> character) {
    characterData = character;
    const auto applying = ApplyAvatar(character && character->AV ? character->AV->SAI : 0);
    co_await applying;
}

Task<> PlayerAvatarController::ApplyAvatar(std::int64_t sysAvatarId) {
    const auto found = GameData::AvatarDatas.find(sysAvatarId);
    if (found == GameData::AvatarDatas.end()) co_return;
    const auto applying = ApplyAvatar(found->second);
    co_await applying;
}

Task<> PlayerAvatarController::ApplyAvatar(Shared<AvatarData> avatarData, int characterId) {
    // HoldWeapon needs a CID, so a record is made that carries just that.
    characterData = Share<CharacterRecord>();
    characterData->CID = static_cast<std::uint8_t>(characterId);
    const auto applying = ApplyAvatar(avatarData);
    co_await applying;
}

Task<> PlayerAvatarController::ApplyAvatar(Shared<AvatarData> avatarData) {
    if (currentAvatarData && currentAvatarData->Id == avatarData->Id) co_return;
    // The fresh copy marks this run. If avatar A, then B, then A again is chosen quickly, the
    // first run sees a different pointer although the Id is equal, and stops.
    currentAvatarData = avatarData = Share(*avatarData);  // another one for each choice
    if (!spawnedParts.empty()) {                          // the old look stays until the new one is there
        for (const auto& reference : avatarData->AvatarPartReferences) {
            const auto loading = AddressableManager::LoadAssetAsync(reference);
            co_await loading;
            if (currentAvatarData != avatarData) co_return;
        }
    }
    ClearAvatarParts(false);
    // ClearAvatarParts has just set this to null; without putting it back, the check after the
    // next frame would end this run.
    currentAvatarData = avatarData;
    co_await NextFrame();
    if (currentAvatarData != avatarData) co_return;
    object->SetActive(false);
    if (wingPoint) wingPoint->SetLocalPosition(wingPointLocalPosition + avatarData->offset);

    const auto assembling = Assemble(avatarData);
    bool isWhole = true;
    try {
        co_await assembling;
    } catch (...) {
        isWhole = false;
        LogFailure(identity);
    }
    // The failure waits in isWhole until this check, so a replaced run cannot wipe out the newer
    // choice or show the object half built.
    if (currentAvatarData != avatarData) co_return;
    if (!isWhole) currentAvatarData = nullptr;  // so that it can be tried again
    object->SetActive(true);
}

// Parts are added in list order. An asset that comes back empty is skipped, but one without
// AvatarPartData ends the assembly; ApplyAvatar catches that and shows the parts added so far.
Task<> PlayerAvatarController::Assemble(Shared<AvatarData> avatarData) {
    for (const auto& reference : avatarData->AvatarPartReferences) {
        const auto loading = AddressableManager::LoadAssetAsync(reference);
        const auto asset = co_await loading;
        if (currentAvatarData != avatarData) co_return;
        if (!asset) continue;
        const auto part = asset->Get<AvatarPartData>();
        if (!part) throw std::runtime_error(reference + " is no part of an avatar");
        AddPart(*part);
    }
}

void PlayerAvatarController::AddPart(const AvatarPartData& part) {
    switch (part.PartType) {
        case AvatarPartType::Fixed_avatar:
            Copy(part.BoneData, object);
            break;
        case AvatarPartType::Fixed_avatar_with_cloth:
            Copy(part.Cloth, object);
            break;
        case AvatarPartType::Eyes:
            // The shorter list sets the limit: three materials for two renderers dress two eyes.
            // An eye beyond the end of EyeMesh keeps the mesh it has.
            for (std::size_t i = 0; i < std::min(part.Eyes.size(), eyeRenderers.size()); ++i) {
                const auto& eye = eyeRenderers[i];
                if (!eye) continue;
                if (i < part.EyeMesh.size()) eye->mesh = part.EyeMesh[i];
                eye->object->SetLocalRotation(FromAngles(part.meshRotation));
                eye->SetMaterial(part.Eyes[i]);
                ShowFacePart(eye, true);
            }
            break;
        case AvatarPartType::Mouth:
            if (!mouthRenderer) break;
            mouthRenderer->SetMaterial(part.Mouth);
            // The renderer outlives the look, so a part without its own mesh must bring back the
            // first mesh and an unturned mouth, or the last avatar's would remain.
            mouthRenderer->mesh = part.MouthMesh ? part.MouthMesh : defaultMouthMesh;
            mouthRenderer->object->SetLocalRotation(part.MouthMesh ? FromAngles(part.mouthRotation) : Quat());
            ShowFacePart(mouthRenderer, true);
            break;
        case AvatarPartType::Nose:
            if (!noseRenderer) break;
            noseRenderer->SetMaterial(part.Nose);
            ShowFacePart(noseRenderer, true);
            break;
        case AvatarPartType::Ears:
            Copy(part.Ear, face);
            break;
        case AvatarPartType::Hair:
            Copy(part.Hair, head);
            break;
        case AvatarPartType::Back_body:
            Copy(part.BackBody, wingPoint);
            break;
        case AvatarPartType::Back_body_with_cloth:
            Copy(part.BackBodyCloth, wingPoint);
            break;
        case AvatarPartType::Accessory_has_animation:
            accessory = Copy(part.Accessory, object)->Get<ModelAnimator>();
            break;
        default:
            break;
    }
}

// Each copy is noted in spawnedParts, which is how ClearAvatarParts finds it and how ApplyAvatar
// knows that an old look is there to keep for now.
Ref<Object> PlayerAvatarController::Copy(const Ref<Object>& original, const Ref<Object>& parent) {
    const auto copy = Clone(original, parent);
    ShowInLayer(*copy);
    spawnedParts.push_back(copy);
    return copy;
}

void PlayerAvatarController::ShowInLayer(const Object& top) const {
    for (const auto& renderer : top.GetAllBelow<Renderer>()) renderer->layer = layer;
}

void PlayerAvatarController::ClearAvatarParts(bool removeEquipment) {
    // Mouth, nose and eyes are not copies and are only hidden; AddPart shows them again if the new
    // avatar has them. The copies are destroyed.
    ShowFacePart(mouthRenderer, false);
    ShowFacePart(noseRenderer, false);
    for (const auto& eye : eyeRenderers) ShowFacePart(eye, false);
    for (const auto& part : std::exchange(spawnedParts, {})) {
        if (part) part->Destroy();
    }
    if (removeEquipment) {
        // Counted only here, since ApplyAvatar also clears the parts, with false, and would
        // otherwise stop the LoadCharacter that is waiting for it.
        ++clearings_;
        RemovePreviewItem();
    }
    currentAvatarData = nullptr;
}

// ---- What it holds and wears

AvatarSockets PlayerAvatarController::Sockets() const {
    return {leftHandPoint, rightHandPoint, wingPoint, rightRingPoint, leftRingPoint};
}

Task<> PlayerAvatarController::PreviewItem(Shared<ItemRecord> item, bool isRemoveLastItemSameType,
                                           bool isSkipAnimationChangeWeapon, bool isShowLoading) {
    // The number is taken before the wait: of two quick previews the first finds a higher number
    // afterwards and leaves what is shown alone.
    const int run = ++previewRun_;
    const auto loading = ItemLook(item->ResourceAssetId)->LoadPrefab(isShowLoading);
    co_await loading;
    if (run != previewRun_) co_return;
    const auto showing = Show(item, isRemoveLastItemSameType, isSkipAnimationChangeWeapon, isShowLoading);
    const bool isTakenInHand = co_await showing;
    if (isTakenInHand && shownWeapon) shownWeapon->OnEquip();
}

Task<bool> PlayerAvatarController::Show(Shared<ItemRecord> item, bool isRemoveLastItemSameType,
                                        bool isSkipAnimationChangeWeapon, bool isShowLoading) {
    const auto entry = ItemLook(item->ResourceAssetId);
    const auto loading = entry->LoadPrefab(isShowLoading);
    co_await loading;
    const auto original = entry->Prefab ? entry->Prefab->Get<CharacterItemInGameplay>() : nullptr;
    if (!original) co_return false;

    if (original->subItemType == SubItemType::Wing) {
        Wear(shownWing, entry->Prefab, item);
    } else if (original->subItemType == SubItemType::Ring) {
        Wear(item->PK == Ring::secondSlot ? shownSecondRing : shownRing, entry->Prefab, item);
    } else if (KindOf(original->subItemType).type != SubItemType::None && characterData) {
        // With PIID 7 in hand, another item of PIID 7 changes nothing and is not heard again. A
        // PIID of -1 never counts as the same, so such an item is put on anew if the old one may
        // be removed.
        const bool isSame = shownWeapon && item->PIID != -1 && item->PIID == shownWeapon->Item->PIID;
        if (shownWeapon && (!isRemoveLastItemSameType || isSame)) co_return false;
        PutOn(entry->Prefab, item, isSkipAnimationChangeWeapon);
        co_return true;
    }
    co_return false;
}

void PlayerAvatarController::PutOn(const Ref<Object>& original, const Shared<ItemRecord>& item,
                                   bool isSkipAnimationChangeWeapon) {
    Wear(shownWeapon, original, item);
    HoldWeapon(characterData->CID, isSkipAnimationChangeWeapon);
}

template <class Item>
void PlayerAvatarController::Wear(Ref<Item>& worn, const Ref<Object>& original,
                                  const Shared<ItemRecord>& item) {
    DestroyObjectOf(worn);
    const auto copy = Clone(original, object);
    ShowInLayer(*copy);
    worn = copy->template Get<Item>();
    auto sockets = Sockets();
    if constexpr (std::is_same_v<Item, Wing>) {
        if (worn->isHeadPoint) sockets.wing = headPoint;
    }
    worn->AttachToPoints(item, sockets);
}

void PlayerAvatarController::PutOnItem(int sysItemId, bool isRemoveLastItemSameType,
                                       bool isSkipAnimationChangeWeapon, bool isShowLoading) {
    const auto item = std::make_shared<ItemRecord>(sysItemId, std::uint8_t(0), 1, 1, 2, 0, "");
    PreviewItem(item, isRemoveLastItemSameType, isSkipAnimationChangeWeapon, isShowLoading);
}

Task<> PlayerAvatarController::ShowWeapons(std::vector<Shared<ItemRecord>> weaponsEquipped,
                                           bool isShowLoading) {
    const int run = ++equipmentRun_;
    // Ends a preview that is still loading, which would otherwise replace the equipment shown
    // here.
    ++previewRun_;
    RemovePreviewItem();
    int slot = lowestSlot;
    for (const auto& item : weaponsEquipped) {
        // Weapons in slots 3, 1, 2 show the first, replace it with the second and skip the third.
        // Items that are no weapon pass this test and leave the slot as it is.
        if (item->IsWeapon && item->PK >= slot) continue;
        if (item->IsWeapon) slot = item->PK;
        const auto showing = Show(item, true, true, isShowLoading);
        co_await showing;
        if (run != equipmentRun_) co_return;
    }
    // Style 0 replaces the 1 that RemovePreviewItem has set, so this has to come after the loop,
    // when it is known that no weapon is held.
    if (!shownWeapon) {
        animationController->SetCharacterWeapon(1, SubItemType::Region_Equipment, 0, true);
        if (characterData) Move(accessory, characterData->CID, SubItemType::Region_Equipment, 0);
    }
}

void PlayerAvatarController::RemovePreviewItem() {
    DestroyObjectOf(shownWeapon);
    DestroyObjectOf(shownWing);
    DestroyObjectOf(shownRing);
    DestroyObjectOf(shownSecondRing);
    // Fixed values instead of HoldWeapon's, as there may be no character yet whose CID could be
    // read.
    animationController->SetCharacterWeapon(1, SubItemType::Region_Equipment, 1, true);
}

Task<> PlayerAvatarController::LoadCharacter(Shared<CharacterRecord> character, Callback<> done) {
    // Remembered before the first wait, so a clearing at any later stage up to the lobby mode ends
    // the loading, and done is then not called.
    const int clearings = clearings_;
    co_await Until([this] { return object->IsActive(); });
    co_await NextFrame();
    if (clearings != clearings_) co_return;
    const auto applying = ApplyAvatar(character);
    co_await applying;
    if (clearings != clearings_) co_return;
    // Must follow ApplyAvatar, because the animator controllers come from currentAvatarData and
    // without it nothing happens here.
    SetLobbyMode(true);
    if (character) {
        const auto showing = ShowWeapons(character->WE, false);
        co_await showing;
    }
    done();
}

void PlayerAvatarController::SetLobbyMode(bool inLobby) {
    if (!currentAvatarData) return;
    for (const auto& rig : iks) rig->weight = inLobby ? 0 : 1;
    animationController->SetAnimatorController(
        inLobby ? currentAvatarData->lobbyAnimatorController : currentAvatarData->gameplayAnimatorController,
        inLobby);
    // Gives the weapon pose to the animator controller that was just set; in LoadCharacter the
    // equipment that follows does so for the lobby.
    if (!inLobby && characterData) HoldWeapon(characterData->CID, true);
}

void PlayerAvatarController::SetLookTarget(const Ref<Object>& target) {
    for (const auto& copier : simuationLookTransforms) copier->SetTarget(target);
}
