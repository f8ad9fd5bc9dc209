#pragma once

#include "engine/animation/rigs.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/physics/collider.h"
#include "engine/sound/audio_source.h"
#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/data/data2.h"
#include "game/data/game_tables.h"
#include "game/data/rcd.h"
#include "game/data/sound_data.h"
#include "game/player/player_gameplay_animation_controller.h"

class BotController;
class CharacterWeaponInGameplay;
class EnvironmentInteraction;
class LocalPlayerController;
class PlayerAvatarController;
class PlayerBody;
class PlayerBuffs;
class PlayerEffects;
class RemotePlayerController;
class Ring;
class ShieldTilt;
class Wing;
using OtherPlayerMovedNews = struct Respond36;
using PlayerHitNews = struct Respond37;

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
    bool IsLocal() const { return PlayerKind() == KindLocalPlayer; }
    bool IsBot() const { return PlayerKind() == KindBot; }

    // ---- Who it is

    std::string Nickname;  // the key of everything that is kept by player
    int TeamId = 0;
    Shared<CharacterRecord> PlayerData;

    // ---- Its life

    PlayerLifeState LifeState = PlayerLifeState::None;
    float Hp = 0;
    int MaxHp = 0;
    float ShieldHp = 0;       // absorbs damage first
    int MaxShieldHp = -1;     // -1: there is no shield
    bool IsImmortal = false;  // just after it came into the match
    /// A friend with little health left.
    bool NeedsHelp() const;

    virtual Task<> SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) = 0;
    virtual void Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) = 0;
    void EndSpawnProtection();
    void MarkWaitToDie() { LifeState = PlayerLifeState::Wait_To_Die; }
    /// Also while it falls out of the map: a shot may be faster.
    bool CanDie() const {
        return LifeState == PlayerLifeState::Alive || LifeState == PlayerLifeState::Wait_To_Die;
    }

    // What the server reports. They tell whether the player has died.
    virtual bool TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker, bool fromEnemy);
    virtual bool TakeFallDamage(int hp);

    virtual void Heal(int sourceKey, int itemId, float hp, bool flag);
    virtual void HealByMachine(int hp);
    virtual void HealBySkill(int hp);
    virtual void ApplyBuff(BuffType type, float value);
    virtual bool HasBuff(BuffType type) const;
    // What two of them change beside the look
    virtual void Gallop(bool /*gallops*/) {}
    virtual void EndLatent() {}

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
    virtual void ReceiveMoveData(const Shared<OtherPlayerMovedNews>&) {}
    virtual void EnqueueMoveSamples(const Shared<OtherPlayerMovedNews>&, bool /*respawns*/) {}

    // ---- What it carries

    std::vector<Ref<CharacterWeaponInGameplay>> Weapons;  // in the order of their slots
    Ref<CharacterWeaponInGameplay> CurrentWeapon;
    std::vector<Shared<ItemRecord>> EquippedItems;  // to be used up
    bool IsHoldingMeleeWeapon = false;
    bool IsHoldingGun() const;

    virtual void ReloadWeapon(int weaponId, float reloadTime);
    void ApplyWeaponSkillLevel(SubItemType weapon, const SkillLevelInfo& level);

    // ---- Its body

    virtual Ref<Object> RootTransform() const = 0;
    Ref<Object> FirePoint, CenterPoint;
    Ref<Object> RightHandPoint, LeftHandPoint, WingPoint, HeadPoint, RightRingPoint, LeftRingPoint;

    Vec3 CenterPosition() const;
    Vec3 HpBarPosition() const;
    Ref<Object> DamageTextPoint() const;

    /// Where a blocked shot is seen to hit.
    Ref<Object> GetShieldOrLeftHandTransform() const;

    // The parts that can be hit; all devices know them by the same index.
    std::uint8_t GetBodyPartIndex(const Ref<Collider>& part) const;
    Ref<Collider> GetBodyPartCollider(int index) const;  // the nearest one there is
    void SetBodyCollidersEnabled(bool enabled);
    void SetRenderersVisible(bool visible);
    /// Does not hide the fight from a camera that looks over somebody's shoulder.
    void ClearView(Vec3 eye, Vec3 shoulder);

    /// None when he does not carry it.
    static Ref<CharacterWeaponInGameplay> WeaponBehind(const PlayerHitNews& hit,
                                                       const Ref<IPlayerInGameplay>& attacker);

protected:
    /// What its template has; once, when it is created.
    void TakeBody();
    /// Makes the avatar and what PlayerData wears, for the whole match. What cannot be loaded is left out.
    static Task<> Dress(Ref<IPlayerInGameplay> player, Ref<Object> lookTarget);

    void WearTeamColours();

    /// Whole again.
    void BeginLife();
    /// Takes a weapon in hand in place of the one before.
    void Hold(const Ref<CharacterWeaponInGameplay>& weapon, bool isSkipAnimationChangeWeapon);
    void ShowHands(bool visible);
    /// After its object was away.
    void ShowWeaponInHand();
    void SetFlyState(FlyState state);
    void StopFlight();

    /// Whether others can hit it and bump into it.
    void SetSolid(bool isSolid);
    /// Enemies are outlined and draw the view of those who aim.
    void MarkEnemy(bool isMarked);
    void PoseForResult();

    virtual void SetHp(float hp);
    virtual void ShowHp() {}  // it has changed, but not by a hit
    bool IsHalfDead() const { return Hp < static_cast<float>(MaxHp) / 2; }

    /// The weapon is none unless a shot has killed it.
    virtual void Die(const Ref<CharacterWeaponInGameplay>& /*killerWeapon*/, Vec3 /*hitPosition*/) {}
    /// Nothing of its life goes on.
    void EndLife();
    /// Explosives throw a limp body, which lies there until the next life; then it is false. Any other falls
    /// as the animation shows, and is gone soon.
    bool ShowDeath(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition);
    virtual void HideDeadBody();

    /// Lets it glow while the server protects it.
    void StartSpawnProtection();

    void ShowLatent(bool isLatent, float opacity, bool withEffect);
    void SetOpacity(float opacity);

    // Water and the like, for those whom it slows down
    void EnterZone(const EnvironmentInteraction& zone);
    void LeaveZone();
    void ShowRipple();
    void PlayJumpDust();

    /// Asks the machines of its team that stand near to heal it. The server decides; a machine hears all who
    /// stand around it, once a second.
    void UseHealMachinesInRange();

    /// The animation of the next shot.
    void PlayShot();
    void EndShots();

    /// Away from a blow, this steep. Straight above or below it there is no direction.
    static Vec3 Away(Vec3 way, float elevation);

    void PlaySound(SoundId id) const;
    void PlayClip(const SoundData& sound, const std::string& clip, float volume) const;
    /// The next of its steps.
    void PlayStep(float volume);

    Ref<PlayerBody> body;
    Ref<PlayerAvatarController> playerAvatar;
    Ref<PlayerGameplayAnimationController> animationController;
    Ref<PlayerEffects> playerEffects;
    Ref<PlayerBuffs> buffs;
    Ref<AudioSource> audioSource;
    int shotCounter = 0;  // 0 to 2: blows that follow each other differ
    std::vector<Ref<Collider>> bodyColliders;
    std::vector<Ref<MeshRenderer>> renderers;
    Ref<Wing> wing;
    Ref<Ring> ring, extraRing;
    Vec3 waterSurface;                                  // where it came into the water
    float flyUpAnimation = 0, flyForwardAnimation = 0;  // of its wings

private:
    static Task<> Equip(Ref<IPlayerInGameplay> player);
    void TakeAvatar();
    void Wear(const Ref<Object>& original, const Shared<ItemRecord>& item);
    void ShowProtection(float opacity);
    void HideProtection();
    void LoseShield();
    void ShowItemHeal(int sourceKey, bool isFirst) const;
    bool FallByBlast(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 from) const;

    Ref<ShieldTilt> shieldTilt;
    Shared<SoundData> footstepSound;
    int footstepClipIndex = -1;
    Shared<Material> protection;  // its glow
};
