/*
 * Holds what local, remote and bot players have in common: the body, the avatar with its weapons,
 * wings and rings, and the animations, sounds and heal requests. TakeBody has to run first, since
 * Dress works with the avatar and the parts that it finds. Dress loads the avatar, takes its
 * sockets and colliders and then equips the items, and it tests after its waits whether the player
 * is still there. Later Hold sets the current weapon, which shots and reloads follow, and the zone
 * methods set the surroundings, which the ripple and the jump dust follow.
 */
#include "game/match/player_in_gameplay.h"

#include <numbers>

#include "engine/draw/skinned_mesh_renderer.h"
#include "game/common/common_utils.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"
#include "game/data/skill_records.h"
#include "game/data/weapon_kinds.h"
#include "game/match/gameplay.h"
#include "game/match/team_material.h"
#include "game/net/network_manager.h"
#include "game/player/player_body.h"
#include "game/player/player_buffs.h"
#include "game/player/shield_tilt.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/environment_interaction.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/ring.h"
#include "game/weapons/wing.h"

// The base is none of the three kinds. Callers learn the kind by testing for null, as
// OtherPlayers::CatchUp does.
Ref<LocalPlayerController> IPlayerInGameplay::AsLocalPlayer() { return nullptr; }
Ref<RemotePlayerController> IPlayerInGameplay::AsRemotePlayer() { return nullptr; }
Ref<BotController> IPlayerInGameplay::AsBot() { return nullptr; }

// Before TakeBody has run there is no centre, and the zero vector is returned.
Vec3 IPlayerInGameplay::CenterPosition() const { return CenterPoint ? CenterPoint->Position() : Vec3(); }

Ref<Object> IPlayerInGameplay::DamageTextPoint() const { return body ? body->pointShowDamage : nullptr; }

Vec3 IPlayerInGameplay::HpBarPosition() const {
    return body && body->pointShowHpBar ? body->pointShowHpBar->Position() : Vec3();
}

bool IPlayerInGameplay::IsHoldingGun() const {
    return CurrentWeapon && KindOf(CurrentWeapon->subItemType).attack == Attack::Gun;
}

void IPlayerInGameplay::ApplyWeaponSkillLevel(SubItemType weapon, const SkillLevelInfo& level) {
    for (const auto& held : Weapons) {
        // The loop goes on after a match, so two weapons of the same type both get the level.
        if (held->subItemType == weapon) held->ApplySkillLevel(level);
    }
}

// A weapon with a shield point of its own goes before the left hand. Before TakeAvatar the hand
// may be null.
Ref<Object> IPlayerInGameplay::GetShieldOrLeftHandTransform() const {
    const auto shield = CurrentWeapon ? CurrentWeapon->ShieldPoint() : nullptr;
    return shield ? shield : LeftHandPoint;
}

std::uint8_t IPlayerInGameplay::GetBodyPartIndex(const Ref<Collider>& part) const {
    // A part that is not in the list gives the size of the list: with 6 colliders that is 6, which
    // GetBodyPartCollider turns into the last one.
    return static_cast<std::uint8_t>(std::ranges::find(bodyColliders, part) - bodyColliders.begin());
}

Ref<Collider> IPlayerInGameplay::GetBodyPartCollider(int index) const {
    // Without this the upper bound below would be -1, and clamp needs one that is not below the
    // lower.
    if (bodyColliders.empty()) return nullptr;
    return bodyColliders[std::clamp(index, 0, static_cast<int>(bodyColliders.size()) - 1)];
}

void IPlayerInGameplay::SetBodyCollidersEnabled(bool enabled) {
    for (const auto& part : bodyColliders) {
        if (part) part->SetEnabled(enabled);
    }
}

// Being hit, being in the way and being marked as an enemy are switched together, so a body that
// is not solid draws no aim assist either.
void IPlayerInGameplay::SetSolid(bool isSolid) {
    SetBodyCollidersEnabled(isSolid);
    body->moveCollider->SetEnabled(isSolid);
    MarkEnemy(isSolid);
}

// True below a third of the health. Of 100, 33 gives 99 and needs help, 34 gives 102 and does not;
// multiplying avoids a rounded third.
bool IPlayerInGameplay::NeedsHelp() const {
    return LifeState == PlayerLifeState::Alive && TeamId == Gameplay::Current->LocalTeamId &&
           Hp * 3 < static_cast<float>(MaxHp);
}

void IPlayerInGameplay::MarkEnemy(bool isMarked) {
    // The teams are compared at the time of the call, so after a change of team this has to be
    // called again.
    const bool isEnemy = TeamId != Gameplay::Current->LocalTeamId;
    body->aimAssistCollider->SetActive(isMarked && isEnemy);
    if (!body->highlightEffect) return;
    body->highlightEffect->color = OutlineOf(TeamId);
    body->highlightEffect->SetEnabled(isMarked && isEnemy);
}

void IPlayerInGameplay::SetRenderersVisible(bool visible) {
    for (const auto& renderer : renderers) {
        if (renderer) renderer->SetEnabled(visible);
    }
}

// ---- How it is put together

void IPlayerInGameplay::TakeBody() {
    // The parts are looked up on the root object, and PlayerBody has to be there, as it is used
    // without a test.
    const auto root = RootTransform();
    body = root->Get<PlayerBody>();
    buffs = root->Get<PlayerBuffs>();
    audioSource = root->Get<AudioSource>();
    playerAvatar = body->playerAvatar;
    playerEffects = body->playerEffects;
    if (body->highlightEffect)
        body->highlightEffect->SetEnabled(false);  // until it is known whose enemy it is
    CenterPoint = body->centerPoint;
    FirePoint = body->firePoint;
}

// The player is passed as a Ref and not as this, so that it can be tested after each wait: he may
// be destroyed while his look is loading.
Task<> IPlayerInGameplay::Dress(Ref<IPlayerInGameplay> player, Ref<Object> lookTarget) {
    const auto avatar = player->playerAvatar;
    const auto dressing = avatar->ApplyAvatar(player->PlayerData);
    co_await dressing;
    if (!player) co_return;
    avatar->SetLobbyMode(false);
    avatar->SetLookTarget(lookTarget);
    // Comes before Equip, so that the hands and other sockets are known when the items are
    // initialised.
    player->TakeAvatar();
    const auto equipping = Equip(player);
    co_await equipping;
    if (!player) co_return;
    // Gathered after Equip, so that the weapons, wings and rings on the avatar fade and are
    // outlined with the body.
    for (const auto& renderer : avatar->object->GetAllBelow<MeshRenderer>())
        player->renderers.push_back(renderer);
    player->body->fade->SetRenderers(player->renderers);
    if (player->body->highlightEffect) player->body->highlightEffect->Refresh();
}

void IPlayerInGameplay::TakeAvatar() {
    const auto& avatar = *playerAvatar;
    animationController = avatar.AnimationController();
    bodyColliders = avatar.PlayerBodyColliders();
    const auto sockets = avatar.Sockets();
    LeftHandPoint = sockets.leftHand;
    RightHandPoint = sockets.rightHand;
    WingPoint = sockets.wing;
    HeadPoint = avatar.HeadPoint();
    RightRingPoint = sockets.rightRing;
    LeftRingPoint = sockets.leftRing;
    shieldTilt = LeftHandPoint->Get<ShieldTilt>();
    WearTeamColours();

    const auto& look = avatar.CurrentAvatarData();
    // CID counts from 1: 1 gives guardian_run itself and 3 the sound two places after it. The
    // order of these sounds in SoundId must therefore follow CID.
    const auto usual = static_cast<int>(SoundId::guardian_run) + PlayerData->CID - 1;
    // A look with a foot sound of its own goes before the usual one.
    const auto steps = look && look->footSound != SoundId::None ? look->footSound : SoundId(usual);
    const auto found = GameData::SoundDatas.find(steps);
    // A copy is made because the clips are shuffled next, which must not change the order in the
    // common table.
    footstepSound = found != GameData::SoundDatas.end() ? Share(*found->second) : nullptr;
    if (footstepSound) CommonUtils::Shuffle(footstepSound->audioClips);
    // PlayStep adds 1 before it plays, so the first step takes clip 0.
    footstepClipIndex = -1;
}

Task<> IPlayerInGameplay::Equip(Ref<IPlayerInGameplay> player) {
    // The list is copied, so that sorting leaves the player's record as it was and the loop can go
    // on across the waits.
    auto items = player->PlayerData->WE;
    // The order by PK decides the index each weapon gets in Wear; items with the same PK keep the
    // order they had.
    std::ranges::stable_sort(items, {}, &ItemRecord::PK);
    player->Weapons.clear();
    player->EquippedItems.clear();
    for (const auto& item : items) {
        if (item->MainItemType == MainItemType::Items) player->EquippedItems.push_back(item);
        const auto look = ItemLook(item->ResourceAssetId);
        // An item without a prefab is still counted among the equipped ones above, but there is
        // nothing to put on.
        if (!look->HavePrefab) continue;
        const auto loading = look->LoadPrefab();
        co_await loading;
        if (!player) co_return;
        // Loading may end without a prefab; that item is left out and the rest go on.
        if (look->Prefab) player->Wear(look->Prefab, item);
    }
}

void IPlayerInGameplay::WearTeamColours() {
    const auto colours = TeamMaterial(TeamId);
    for (const auto& skin : playerAvatar->object->GetAllBelow<SkinnedMeshRenderer>())
        skin->SetMaterial(colours);
}

void IPlayerInGameplay::Wear(const Ref<Object>& original, const Shared<ItemRecord>& item) {
    const auto copy = Clone(original, playerAvatar->object);
    for (const auto& renderer : copy->GetAllBelow<MeshRenderer>())
        renderer->earliest = TeamMaterial(TeamId)->queue;
    // Others are quieter than oneself in all that they do.
    for (const auto& sound : copy->GetAllBelow<AudioSource>()) sound->volume *= audioSource->volume;
    // The component found on the copy decides what the item is. Weapons are tested first, then
    // wings, then rings.
    if (const auto weapon = copy->Get<CharacterWeaponInGameplay>()) {
        // The index is the size before the push: the first weapon gets 0, the third 2.
        // ReloadWeapon compares with it.
        weapon->Initialize(this, item, static_cast<int>(Weapons.size()));
        Weapons.push_back(weapon);
    } else if (const auto newWing = copy->Get<Wing>()) {
        wing = newWing;
        wing->Initialize(this, item, 0);
        const auto& parameters = item->ParameterWing;
        // A wing without these parameters leaves the flight animations as they were.
        const auto up = parameters.find(WingParamKey::Animation_When_Fly_Up);
        const auto forward = parameters.find(WingParamKey::Animation_When_Fly_Forward);
        if (up != parameters.end()) flyUpAnimation = up->second;
        if (forward != parameters.end()) flyForwardAnimation = forward->second;
    } else if (const auto newRing = copy->Get<Ring>()) {
        // The reference picks one of two fields by the slot, and a ring already worn there is
        // destroyed before the new one takes its place.
        auto& worn = item->PK == Ring::secondSlot ? extraRing : ring;
        if (worn) worn->object->Destroy();
        worn = newRing;
        worn->Initialize(this, item, 0);
    } else {
        // No known component was found, and nothing would keep hold of the copy.
        copy->Destroy();
    }
}

void IPlayerInGameplay::Hold(const Ref<CharacterWeaponInGameplay>& weapon, bool isSkipAnimationChangeWeapon) {
    // The old weapon is switched off before the new one is switched on. In this order it also
    // works if both are the same.
    if (CurrentWeapon) CurrentWeapon->object->SetActive(false);
    CurrentWeapon = weapon;
    // A new weapon starts its row of shots from the first.
    shotCounter = 0;
    weapon->object->SetActive(true);
    IsHoldingMeleeWeapon = KindOf(weapon->subItemType).attack == Attack::Blade;
    if (shieldTilt) shieldTilt->SetHoldsShield(bool(weapon->ShieldPoint()));
    animationController->SetGrips(weapon->ikLeft, weapon->AimObject());
    animationController->SetCharacterWeapon(PlayerData->CID, weapon->subItemType, weapon->weaponStyle,
                                            isSkipAnimationChangeWeapon);
}

void IPlayerInGameplay::ShowWeaponInHand() {
    // Plays the pose of the weapon already held, without the animation of changing to it.
    if (!CurrentWeapon) return;
    animationController->SetCharacterWeapon(PlayerData->CID, CurrentWeapon->subItemType,
                                            CurrentWeapon->weaponStyle, true);
}

void IPlayerInGameplay::ShowHands(bool visible) {
    if (LeftHandPoint) LeftHandPoint->SetActive(visible);
    if (RightHandPoint) RightHandPoint->SetActive(visible);
}

void IPlayerInGameplay::SetFlyState(FlyState state) {
    // Stored even if it is the same, since EndShots calls this with the current state to send it
    // to the animation again.
    CurrentFlyState = state;
    animationController->SetFlyState(state, flyUpAnimation, flyForwardAnimation);
}

void IPlayerInGameplay::StopFlight() {
    // One who is not flying returns early, so his wing does not start its idle animation again.
    if (CurrentFlyState == FlyState::Idle) return;
    if (wing) wing->PlayIdle();
    SetFlyState(FlyState::Idle);
}

void IPlayerInGameplay::PlayShot() {
    const float interval = CurrentWeapon->ShotInterval();  // not known yet of who has come late
    animationController->PlayShoot(CurrentWeapon->subItemType, true, shotCounter, interval > 0 ? interval : 1,
                                   CurrentWeapon->weaponStyle);
    // The counter given to the animation runs 0, 1, 2 and then 0 again, until EndShots or Hold
    // resets it.
    shotCounter = (shotCounter + 1) % 3;
}

void IPlayerInGameplay::EndShots() {
    // Reset before the test, so that one who died while shooting begins anew as well.
    shotCounter = 0;
    if (!CurrentWeapon || LifeState != PlayerLifeState::Alive) return;
    animationController->PlayShoot(CurrentWeapon->subItemType, false, 0, 1, CurrentWeapon->weaponStyle);
    if (CurrentFlyState != FlyState::Idle) SetFlyState(CurrentFlyState);  // else he flies bent to his aim
}

void IPlayerInGameplay::ReloadWeapon(int weaponId, float reloadTime) {
    // A reload for a weapon that is no longer in his hand is ignored.
    if (!CurrentWeapon || CurrentWeapon->WeaponIndex != weaponId) return;
    CurrentWeapon->Reload();
    animationController->PlayReload(CurrentWeapon->subItemType, reloadTime);
}

void IPlayerInGameplay::PlayHitReaction() {
    if (LifeState == PlayerLifeState::Alive && shieldTilt) shieldTilt->Hit(IsLocal());
}

// ---- Around it

void IPlayerInGameplay::EnterZone(const EnvironmentInteraction& zone) {
    SpeedScale = zone.Data.SpeedScale;
    CurrentEnvironment = zone.Data.EnviromentType;
    waterSurface = zone.entryPoint;
    // Comes last, because it reads the surroundings and the water surface set above.
    ShowRipple();
}

void IPlayerInGameplay::LeaveZone() {
    SpeedScale = 1;
    CurrentEnvironment = EnvironmentType::Normal;
    waterSurface = {};
    ShowRipple();
}

void IPlayerInGameplay::ShowRipple() {
    const auto& ripple = body->moveInWater;
    if (!ripple) return;
    const bool isInWater = CurrentEnvironment == EnvironmentType::Water;
    if (isInWater) {
        // Only the height is changed: a ripple at (4, 0.2, 7) over water at 1.5 goes to (4, 1.5,
        // 7). This is done before it is shown, so it does not appear at the old height.
        const Vec3 place = ripple->Position();
        ripple->SetPosition({place.x, waterSurface.y, place.z});
    }
    ripple->SetActive(isInWater);
}

void IPlayerInGameplay::PlayJumpDust() {
    if (CurrentEnvironment == EnvironmentType::Normal) PlayerEffects::Restart(playerEffects->jumpFx);
}

void IPlayerInGameplay::UseHealMachinesInRange() {
    // At full health no machine is asked.
    if (Hp >= static_cast<float>(MaxHp)) return;
    constexpr float range = 5;
    const Vec3 place = RootTransform()->Position();
    for (const auto& [owner, machine] : Gameplay::Current->MachineHeals) {
        if (!machine || !machine->IsActive || machine->TeamId != TeamId || !machine->CanRequestHeal())
            continue;
        // The distance is taken in space, so height counts too; exactly 5 is still within range.
        if (Length(machine->object->Position() - place) > range) continue;
        // Marked before the request goes out, so that CanRequestHeal can hold back the next one.
        // The loop then goes on, and each fitting machine in range is asked.
        machine->MarkHealRequest();
        const bool isBot = IsBot();
        // A bot's request goes out through this device under a key of its own and carries his
        // name; the other kind leaves the name empty.
        NetworkManager::Instance->SendDataToServer(
            isBot ? NetworkKey::BotAsksMachineHeal : NetworkKey::AskMachineHeal,
            AskMachineHealRequest{.N = owner, .P = isBot ? Nickname : ""}, nullptr, 5, 1);
    }
}

Vec3 IPlayerInGameplay::Away(Vec3 way, float elevation) {
    // The height of the given way is replaced, not added to. For (3, y, 4) at 45 degrees the level
    // length is 5, so y becomes 5 and the result is about (0.42, 0.71, 0.57). The elevation must
    // stay below 90 degrees.
    way.y = std::tan(elevation * std::numbers::pi_v<float> / 180) * Length(Level(way));
    return Unit(way);
}

void IPlayerInGameplay::PlaySound(SoundId id) const { SoundManager::PlayOn(audioSource, id); }

void IPlayerInGameplay::PlayStep(float volume) {
    // An empty list would make the remainder below a division by zero.
    if (!footstepSound || footstepSound->audioClips.empty()) return;
    // With three clips the steps play 0, 1, 2 and 0 again, in the order shuffled by TakeAvatar.
    footstepClipIndex = (footstepClipIndex + 1) % static_cast<int>(footstepSound->audioClips.size());
    PlayClip(*footstepSound, footstepSound->audioClips[footstepClipIndex], volume);
}

void IPlayerInGameplay::PlayClip(const SoundData& sound, const std::string& clip, float volume) const {
    if (!SoundManager::IsSoundEffectOn || !audioSource) return;
    // The source serves other sounds too, so the range of this one is set before it plays.
    audioSource->maxDistance = sound.maxDistanceCanHear;
    audioSource->PlayOneShot(clip, volume);
}
