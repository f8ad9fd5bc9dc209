// What others have done on their devices is repeated here. It hurts nobody; the server tells of that.

#include "game/core/sound_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/match/skill_objects.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/player_body.h"
#include "game/remote/remote_player_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/wing.h"

namespace {

// Needs three vectors; at() throws when fewer have been told.
SkillPlacement PlacementOf(const std::vector<Vec3>& told) { return {told.at(0), told.at(1), told.at(2)}; }

}  // namespace

// Repeats the one action that a sample carries. Lasting actions are told by a start and an end,
// and a sample without an action also ends spins, dashes and push-backs, in case their end was
// lost. It does not end shooting, which has its own key.
void RemotePlayerController::ApplySampleAction(const SyncOtherPlayerData& sample) {
    switch (sample.SpecialKey) {
        case SyncSpecialKey::None:  // he does nothing that lasts, though its end may not have been told
            EndMoves();
            // These samples carry the weapon in hand too, so a missed change is made up for here.
            // SwitchWeapon does nothing when the weapon is the same.
            SwitchWeapon(sample.WeaponIndex, true);
            if (sample.IsActiveSkillLatent != IsLatent) SetLatentLook(sample.IsActiveSkillLatent, true);
            break;
        case SyncSpecialKey::Position_Spin_Start:
            animationController->SetSpinning(true, sample.SpinAngle);
            PlaySound(SoundId::player_spin);
            break;
        case SyncSpecialKey::Position_Spin_End:
            animationController->SetSpinning(false, sample.SpinAngle);
            break;
        case SyncSpecialKey::Position_Shoot:
            ReplayShot(sample.ShootForwards, sample.StartBulletSpawnedID);
            break;
        case SyncSpecialKey::Position_Shoot_End:
            StopShooting();
            break;
        case SyncSpecialKey::Position_Reload_Ammo:
            ReloadWeapon(sample.WeaponIndex, sample.ReloadTime);
            break;
        case SyncSpecialKey::Position_Change_Weapon:
            SwitchWeapon(sample.WeaponIndex, false);
            break;
        case SyncSpecialKey::Position_Pushed_Back_By_Guardian_Lift_Up:
        case SyncSpecialKey::Position_Pushed_Back_By_Guardian_Fly:
            // No key of its own hides this again; EndMoves does, with the next sample that has no
            // action.
            PlayerEffects::Show(playerEffects->pushBackFx, true);
            break;

        case SyncSpecialKey::Position_Wing_Idle:
            Fly(FlyState::Idle, &Wing::PlayIdle);
            break;
        case SyncSpecialKey::Position_Wing_Fly_Up:
            Fly(FlyState::Fly_Up, &Wing::PlayFlyUp);
            break;
        case SyncSpecialKey::Position_Wing_Fly_Forward:
            Fly(FlyState::Fly_Forward, &Wing::PlayFlyForward);
            break;
        case SyncSpecialKey::Position_Wing_On_Ground:
            // The flight has to end before Land, since the landing gives the body back only to one
            // who no longer flies.
            Fly(FlyState::Idle, &Wing::PlayOnGround);
            Land();
            IsGrounded = true;  // he is heard once
            break;

        case SyncSpecialKey::Position_Guardian_Use_Skill_PushBack:
            Tell(&EffectController::PlayGuardianPushBack, playerEffects->object->Position(),
                 Ref<Object>(playerEffects->object));
            PlaySound(SoundId::use_skill_shock_wave);
            break;
        case SyncSpecialKey::Position_Guardian_Use_Skill_MachineHeal:
            PlaySound(SoundId::use_skill_machine_heal);
            Tell(&SkillObjects::PlaceMachineHealForPlayer, this, PlacementOf(sample.ShootForwards));
            break;
        case SyncSpecialKey::Position_Gunner_Transfer_Start:
            BeginDash(SkillType::Transfer, SoundId::use_skill_transfer, RemoteConfigManager::Config->GTS);
            // Set after BeginDash, which serves both skills and knows nothing of this flag.
            // EndDash clears it for both.
            IsTransferring = true;
            break;
        case SyncSpecialKey::Position_Gunner_Transfer_End:
            EndDash();
            break;
        case SyncSpecialKey::Position_Assassin_Enable_Skill_Latent:
            SetLatentLook(true, true);
            break;
        case SyncSpecialKey::Position_Assassin_Disable_Skill_Latent:
            SetLatentLook(false, true);
            break;
        case SyncSpecialKey::Position_Assassin_Use_Skill_Snare:
            PlaySound(SoundId::use_skill_snare);
            Tell(&SkillObjects::PlaceSnareForPlayer, this, PlacementOf(sample.ShootForwards));
            break;
        case SyncSpecialKey::Position_Assassin_Spurt_Start:
            // for half a second, three times as fast as a roll
            BeginDash(SkillType::Spurt, SoundId::use_skill_spurt, 1.5f * NetworkManager::PlayerData->RO);
            // The effect depends on the style of the weapon, so without one the dash goes on
            // without it.
            if (CurrentWeapon) playerEffects->StartSpurt(CurrentWeapon->weaponStyle);
            break;
        case SyncSpecialKey::Position_Assassin_Spurt_End:
            EndDash();
            break;
        default:
            break;
    }
}

void RemotePlayerController::Fly(FlyState state, void (Wing::*pose)()) {
    // Without a wing nothing changes, not even the state of flight.
    if (!HasWing) return;
    ((*wing).*pose)();
    // Once he has flown this stays set here, also when he is back to Idle.
    hasFlown = hasFlown || state != FlyState::Idle;
    SetFlyState(state);
    // HoldsWeapon looks at the state of flight, so the new state must be set first.
    ShowHands(HoldsWeapon());
    // He has just told his state, so there is nothing left to guess from his position.
    mayHaveLanded = false;
}

void RemotePlayerController::BeginDash(SkillType skill, SoundId sound, float length) {
    // A dash runs on the ground, so a flight is closed first, with the wing put into its pose for
    // that.
    LeaveFlight();
    // The dash is measured from where he was last told to be, not from where he is shown.
    dashStart = toldPosition;
    dashLength = length;
    PlaySound(sound);
    animationController->PlaySkill(skill);
    IsDashing = true;
}

void RemotePlayerController::EndDash() {
    // EndMoves comes here with every sample that has no action. Without this check PlaySkill would
    // reset the rigs each time and disturb a shot in progress.
    if (!std::exchange(IsDashing, false)) return;
    animationController->PlaySkill(SkillType::None);
    playerEffects->EndSpurt();
    IsTransferring = false;
}

// Drops what is still waiting to be repeated and ends what is under way, so that he goes on from
// the next sample. Before he has spawned there is nothing to end.
void RemotePlayerController::CatchUp() {
    if (!HasSpawned) return;
    MoveSamples.clear();  // or he would begin again what they tell
    StopRunning();
    EndDeeds();
}

void RemotePlayerController::EndDeeds() {
    EndMoves();
    StopShooting();
    // The end of the flight may have been among what was missed, but he may also still be in the
    // air, so the state is kept for now.
    mayHaveLanded = CurrentFlyState != FlyState::Idle;  // where he is told next shows it
}

void RemotePlayerController::EndMoves() {
    // Each of these does no harm when nothing is under way, so this can be called at any time.
    PlayerEffects::Show(playerEffects->pushBackFx, false);
    animationController->SetSpinning(false, 0);
    EndDash();
}

void RemotePlayerController::LeaveFlight() {
    // Without this check someone on the ground would be put into the landing pose at every dash.
    if (CurrentFlyState == FlyState::Idle) return;
    Fly(FlyState::Idle, &Wing::PlayOnGround);
}

// ---- Weapons

void RemotePlayerController::ReplayShot(const std::vector<Vec3>& directions, int firstBulletId) {
    if (!CurrentWeapon || directions.empty()) return;
    // While this is set HoldsWeapon is true, so a change of flight during the shots does not empty
    // his hands.
    isShooting = true;
    ShowHands(true);  // they are empty in a flight
    PlayShot();
    // The bullets get the ids that follow from the shooter's first one, and the weapon gives back
    // the sound to play, if it has one.
    const auto sound = CurrentWeapon->ReplayRemoteShot(FirePoint, directions, firstBulletId);
    if (sound && sound->soundType != SoundId::None) PlayClip(*sound, sound->audioClipDefault, 1);
}

void RemotePlayerController::StopShooting() {
    // Cleared before HoldsWeapon is asked below, or he would keep the weapon in his hands while
    // flying forward.
    isShooting = false;
    EndShots();
    if (!HoldsWeapon()) ShowHands(false);
}

/// Stretched out in a flight he would have it in his chest.
bool RemotePlayerController::HoldsWeapon() const {
    return isShooting || CurrentFlyState != FlyState::Fly_Forward;
}

/// Silently when he has done so before, and this device has missed it.
void RemotePlayerController::SwitchWeapon(int index, bool isSilent) {
    // The index comes from another device and may not fit the weapons known here; such a change is
    // ignored.
    const bool isThere = index >= 0 && index < std::ssize(Weapons);
    // Being told the same weapon again must not restart its change, since samples without an
    // action repeat the index.
    if (!CurrentWeapon || !isThere || index == CurrentWeapon->WeaponIndex) return;
    // In a flight forward his hands are empty, so the change makes no show there even when it is
    // new.
    Hold(Weapons[index], isSilent || CurrentFlyState == FlyState::Fly_Forward);
    // A change that is only made up for does not count as taking up the weapon.
    if (!isSilent) CurrentWeapon->OnEquip();
}
