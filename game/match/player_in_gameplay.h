#pragma once

#include "engine/animation/rigs.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/physics/collider.h"
#include "engine/sound/audio_source.h"
#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/data/data2.h"
#include "game/data/game_tables.h"
#include "game/data/match_records.h"
#include "game/data/rcd.h"
#include "game/data/sound_data.h"
#include "game/player/player_gameplay_animation_controller.h"

class BotController;
class CharacterWeaponInGameplay;
class LocalPlayerController;
class PlayerAvatarController;
class PlayerEffects;
class RemotePlayerController;
class Ring;
class ShieldTilt;
class Wing;

/// Only living players act, are hit or healed.
ENUM(PlayerLifeState, None = -1, Spawn_First_Time, Alive, Wait_To_Die, Die_By_Shoot, Die_By_Falling)
ENUM(PushBackType, None, Skill_Sock_wave, Skill_Transfer, Explosion)

/// A player of a match, whoever moves it: the person at this device, one elsewhere, or a bot. Its state is
/// for everybody to read; only its own class and those that the server reports to change it.
class IPlayerInGameplay {
public:
    virtual ~IPlayerInGameplay() = default;

    virtual Ref<LocalPlayerController> AsLocalPlayer();
    virtual Ref<RemotePlayerController> AsRemotePlayer();
    virtual Ref<BotController> AsBot();
    static constexpr int KindRemotePlayer = 0, KindLocalPlayer = 1, KindBot = 2;
    virtual int PlayerKind() const = 0;

    // ---- Who it is

    std::string Nickname;  // the key of everything that is kept by player
    int TeamId = 0;
    Shared<Data2> PlayerData;

    // ---- Its life

    PlayerLifeState LifeState = PlayerLifeState::None;
    float Hp = 0;
    int MaxHp = 0;
    float ShieldHp = 0;       // absorbs damage first
    int MaxShieldHp = -1;     // -1: there is no shield
    bool IsImmortal = false;  // just after it came into the match

    virtual Task<> SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) = 0;
    virtual void Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) = 0;
    void MarkWaitToDie() { LifeState = PlayerLifeState::Wait_To_Die; }

    // What the server reports. They tell whether the player has died.
    virtual bool TakeHit(const Respond37& hit, const Ref<IPlayerInGameplay>& attacker, bool fromEnemy);
    virtual bool TakeFallDamage(int hp);

    virtual void Heal(int sourceKey, int itemId, float hp, bool flag);
    virtual void HealByMachine(int hp);
    virtual void HealBySkill(int hp);
    virtual void ApplyBuff(BuffType type, float value) = 0;
    virtual bool HasBuff(BuffType type) const;

    // ---- What it does

    bool IsSpinning = false;
    bool IsSpurting = false;
    bool IsTransferLocked = false;
    bool IsTransferring = false;
    bool IsDashing = false;  // some skill leads it
    bool IsLatent = false;   // nearly invisible
    float LatentRange = 0;
    bool HasWing = false;
    FlyState CurrentFlyState = FlyState::None;
    EnvironmentType CurrentEnvironment = EnvironmentType::Normal;
    float SpeedScale = 1;  // of the zone that it is in

    /// Its shield gives way to a shot.
    void PlayHitReaction();
    virtual void PlayFootstepSound() = 0;

    virtual void PushBackByShockWave(int flag, Vec3 origin, float level) = 0;
    virtual void PushBackByTransfer(Vec3 origin) = 0;
    virtual void PushBackByExplosion(Vec3 origin, bool shakeCamera) = 0;

    // What other devices tell of its moves.
    virtual void ReceiveMoveData(const Shared<Respond36>&) {}
    virtual void EnqueueMoveSamples(const Shared<Respond36>&, bool /*respawns*/) {}

    // ---- What it carries

    std::vector<Ref<CharacterWeaponInGameplay>> Weapons;  // in the order of their slots
    Ref<CharacterWeaponInGameplay> CurrentWeapon;
    std::vector<Shared<Data3>> EquippedItems;  // to be used up
    bool IsHoldingMeleeWeapon = false;
    bool IsHoldingGun() const;

    virtual void ReloadWeapon(int weaponId, float reloadTime);
    void ApplyWeaponSkillLevel(SubItemType weapon, const SkillLevelInfo& level);

    // ---- Its body

    virtual Ref<Object> RootTransform() const = 0;
    Ref<Object> FirePoint, CenterPoint;
    Ref<Object> RightHandPoint, LeftHandPoint, WingPoint, HeadPoint, RightRingPoint, LeftRingPoint;

    Vec3 CenterPosition() const;
    virtual Vec3 HpBarPosition() const { return {}; }
    virtual Ref<Object> DamageTextPoint() const { return nullptr; }

    /// Where a blocked shot is seen to hit.
    Ref<Object> GetShieldOrLeftHandTransform() const;

    // The parts that can be hit; all devices know them by the same index.
    std::uint8_t GetBodyPartIndex(const Ref<Collider>& part) const;
    Ref<Collider> GetBodyPartCollider(int index) const;  // the nearest one there is
    void SetBodyCollidersEnabled(bool enabled);
    void SetRenderersVisible(bool visible);

protected:
    /// Takes over an avatar that wears its look, for the whole match.
    void TakeBody(const PlayerAvatarController& avatar);
    void SetBodyLayer(int layer);

    /// Makes what PlayerData wears, one after the other. What cannot be loaded is left out.
    static Task<> Equip(Ref<IPlayerInGameplay> player);
    /// Takes a weapon in hand in place of the one before.
    void Hold(const Ref<CharacterWeaponInGameplay>& weapon, bool isSkipAnimationChangeWeapon);

    /// Whether others can hit it and bump into it, and it draws the view of those who aim.
    void SetSolid(bool isSolid);

    virtual void SetHp(float hp);
    virtual void ShowHp() {}  // it has changed, but not by a hit
    bool IsHalfDead() const { return Hp < static_cast<float>(MaxHp) / 2; }
    virtual void LoseShield();
    /// The weapon is none unless a shot has killed it.
    virtual void Die(const Ref<CharacterWeaponInGameplay>& /*killerWeapon*/, Vec3 /*hitPosition*/) {}
    virtual void Cure(BuffType debuff, const Ref<Object>& effect);

    /// Lets it glow while the server protects it.
    void StartSpawnProtection();
    void ShowProtection(float opacity);  // also over materials that it has just got
    void EndSpawnProtection();

    /// The weapon that a hit came from; none when the attacker does not have it.
    static Ref<CharacterWeaponInGameplay> WeaponBehind(const Respond37& hit,
                                                       const Ref<IPlayerInGameplay>& attacker);
    /// Explosives throw a limp body. False: the weapon is none, and the body dies as the animation shows.
    bool FallByBlast(const PlayerAvatarController& avatar, const Ref<CharacterWeaponInGameplay>& killerWeapon,
                     Vec3 from) const;
    /// What an item that heals looks and sounds like.
    void ShowItemHeal(int sourceKey, bool isFirst) const;

    /// Asks the machines of its team that stand near to heal it. The server decides; a machine hears at most
    /// one request a second.
    void UseHealMachinesInRange();
    void EndBuff(BuffType type);

    /// The animation of the next shot.
    void PlayShot();

    /// Away from a blow, this steep. Straight above or below it there is no direction.
    static Vec3 Away(Vec3 way, float elevation);

    void PlaySound(SoundId id) const;
    void PlayClip(const SoundData& sound, const std::string& clip, float volume) const;
    /// The next of its steps.
    void PlayStep(float volume);

    Ref<PlayerGameplayAnimationController> animationController;
    Ref<PlayerEffects> playerEffects;
    Ref<AudioSource> audioSource;
    int shotCounter = 0;  // 0 to 2: blows that follow each other differ
    std::vector<Ref<Collider>> bodyColliders;
    std::vector<Ref<MeshRenderer>> renderers;
    Ref<ShieldTilt> shieldTilt;
    Ref<Wing> wing;
    Ref<Ring> ring, extraRing;
    std::map<BuffType, Routine> buffRoutines;  // what each one does while it lasts

private:
    void Wear(const Ref<Object>& original, const Shared<Data3>& item);

    Shared<SoundData> footstepSound;
    int footstepClipIndex = -1;
    Shared<Material> protection;  // its glow
};
