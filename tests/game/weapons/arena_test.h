/*
 * Sets up a small match in which weapons can be fired at motionless players while a test server
 * records each message it receives. The fixture connects first, loads the game data, marks the
 * match as playing, and then adds the yard, the local player and a camera fixed at his fire point.
 * Tests add further players, arm one of them, let time pass with Run() and read the messages with
 * TakeTold(). The record is shared between the server's handler and the fixture under a mutex.
 */
#pragma once

#include <mutex>

#include "engine/content/content.h"
#include "engine/object/scene_file.h"
#include "engine/physics/body.h"
#include "game/data/remote_config_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/player_controller_attacked.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "tests/game/net/session_test.h"
#include "tests/game/player/yard_test.h"

using PlayerHitNews = struct Respond37;

/// Stands still, and notes what happens to it. It can be hit in a ball of 0.3 around its middle.
class StillPlayer : public Component, public IPlayerInGameplay {
public:
    int PlayerKind() const override { return kind; }
    Ref<Object> RootTransform() const override { return object; }
    Task<> SpawnAsync(std::string, Vec3, Vec3) override { co_return; }
    void Respawn(const std::string&, Vec3, Vec3) override {}
    bool TakeHit(const PlayerHitNews&, const Ref<IPlayerInGameplay>&, bool) override { return false; }
    bool TakeFallDamage(int) override { return false; }
    void Heal(int, int, float, bool) override {}
    // Unlike the other healing calls this one leaves a trace: Hp becomes the given value, it is
    // not added to.
    void HealByMachine(int hp) override { Hp = static_cast<float>(hp); }
    void HealBySkill(int) override {}
    void ApplyBuff(BuffType, float) override {}
    bool HasBuff(BuffType) const override { return false; }
    void PlayFootstepSound() override {}
    void PushBackByShockWave(int, Vec3, float) override {}
    void PushBackByTransfer(Vec3) override {}
    void PushBackByExplosion(Vec3, bool) override { ++pushes; }
    void ReloadWeapon(int, float) override {}

    // Must run before the player is used, since the body, collider and points that weapons look
    // for are made here.
    void SetUp(const std::string& name, int ofKind, int team) {
        kind = ofKind;
        Nickname = name;
        TeamId = team;
        LifeState = PlayerLifeState::Alive;
        PlayerData = Share<CharacterRecord>();
        PlayerData->N = name;
        PlayerData->IsBot = kind == KindBot;
        object->Add<Body>();
        object->Add<PlayerControllerAttacked>();
        CenterPoint = Object::Create("center", object);
        // The middle, the fire point and the hand are all at height 1, so a level shot from one
        // player meets the ball of another.
        CenterPoint->SetLocalPosition({0, 1, 0});
        const auto part = CenterPoint->Add<SphereCollider>();
        part->layer = static_cast<int>(MatchLayer::PlayerBody);
        part->radius = 0.3f;
        // Layer and radius were changed after the collider was added, so its shape is built again.
        part->Reshape();
        // Slot 0 stays null and the only part that can be hit is in slot 1.
        bodyColliders = {nullptr, part};
        FirePoint = Object::Create("fire", object);
        FirePoint->SetLocalPosition({0, 1, 0});
        RightHandPoint = LeftHandPoint = Object::Create("hand", object);
        RightHandPoint->SetLocalPosition({0, 1, 0});
    }

    int kind = 0;
    int pushes = 0;
};

/// Players in an empty yard, and a server that notes what it is told.
class ArenaTest : public SessionTest {
protected:
    using Told = std::vector<std::string>;

    explicit ArenaTest(
        std::shared_ptr<std::pair<std::mutex, Told>> notes = std::make_shared<std::pair<std::mutex, Told>>())
        : SessionTest([notes](SessionServer::Stream&, const MessageFrame& message) {
              // The handler may run on another thread than the test, so the notes are touched only
              // under the lock.
              const std::lock_guard lock(notes->first);
              notes->second.push_back(std::to_string(message.key) + " " + message.text);
          }),
          notes_(std::move(notes)) {
        Connect();
        GameData::LoadAssets();
        Gameplay::Current->State = GameplayState::Playing;
        Gameplay::Current->LocalTeamId = 1;
        AddYard();
        self = AddPlayer("Lan", IPlayerInGameplay::KindLocalPlayer, 1, {});

        BuildFromFile("Gameplay/CameraRig.prefab", World::Scene());
        const auto camera = CameraFollowPlayer::Instance;
        // Switched off so that the camera does not follow the player and stays where it is put
        // below.
        camera->SetEnabled(false);
        camera->object->SetRotation({});
        // The distance from the rig to its camera, taken after the rotation was reset because
        // turning the rig would change it. Subtracting it puts the camera itself, not the rig, at
        // the fire point, so the line of sight and the line of fire are the same.
        const Vec3 eye = camera->mainCamera->object->Position() - camera->object->Position();
        camera->object->SetPosition(self->FirePoint->Position() - eye);
    }
    ~ArenaTest() override {
        AddressableManager::ReleaseAllAssets();
        PoolManager::Reset();
    }

    Ref<StillPlayer> AddPlayer(const std::string& name, int kind, int team, Vec3 position) {
        const auto dummy = Object::Create(name)->Add<StillPlayer>();
        dummy->SetUp(name, kind, team);
        dummy->object->SetPosition(position);
        // Players are keyed by name, so a second one with the same name takes the place of the
        // first in this map. AddEnemy always uses "Foe".
        Gameplay::Current->Players[name] = dummy;
        return dummy;
    }
    Ref<StillPlayer> AddEnemy(Vec3 position) {
        return AddPlayer("Foe", IPlayerInGameplay::KindRemotePlayer, 2, position);
    }

    /// A weapon from its template, in the hand of the player.
    Ref<CharacterWeaponInGameplay> Arm(const Ref<StillPlayer>& holder, const std::string& name,
                                       const ItemRecord& item = {}) {
        const auto loading = Content::Load("items/" + name + ".prefab");
        // A frame of no duration lets the loading finish without moving the game clock. The result
        // is read right after it.
        RunFrames(1, 0);
        const auto weapon = Clone((*loading.Result())->Get<CharacterWeaponInGameplay>());
        const auto record = Share(item);
        // The id must match the key of the fire stats in the next line. Each call uses 5 again, so
        // the stats there are those of the weapon armed last.
        record->PIID = 5;
        NetworkManager::WeaponFireStatsById[5] = WeaponFireStats(item);
        weapon->Initialize(holder, record, 3);
        weapon->object->SetActive(true);
        holder->CurrentWeapon = weapon;
        RunFrames(2, 0);  // its projectile is loaded
        return weapon;
    }

    // Fifty frames a second: 0.4 seconds are 20 frames. Rounding keeps a product just below a
    // whole number from losing a frame.
    void Run(float seconds) { RunFrames(static_cast<int>(std::lround(seconds * 50)), 0.02f); }

    /// What the server has heard since the last call.
    Told TakeTold() {
        // A marker sent after everything else. Once it is the last note, the messages sent before
        // it have arrived too, so an empty result really means that nothing was told. It is taken
        // off again before returning.
        session->SendJsonToServer(999, "{}", {}, 5, 1);
        const auto hasAll = [this] {
            const std::lock_guard lock(notes_->first);
            return !notes_->second.empty() && notes_->second.back().starts_with("999 ");
        };
        RunUntil(hasAll);
        const std::lock_guard lock(notes_->first);
        auto told = std::exchange(notes_->second, {});
        told.pop_back();
        return told;
    }

    Ref<StillPlayer> self;

private:
    const std::shared_ptr<std::pair<std::mutex, Told>> notes_;
};
