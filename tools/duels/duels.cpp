// How many seconds the weapons of beginners need to kill somebody who steps from side to side, on average of
// the classes, by his distance in metres. The hero shoots by the buttons of the HUD, and aims as a good
// player does:
//     duels [fights of each = 9] [distances = 2,4,6,8,10,12,14,18,24,30]

#include <cstdio>
#include <deque>

#include "engine/application.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/navigation/navigation_agent.h"
#include "engine/object/world.h"
#include "engine/physics/character_movement.h"
#include "game/bots/bot_controller.h"
#include "game/bots/player_detector.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/action_controls.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/hud/weapon_controls.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "tests/whole_match.h"

/// Adds up what the hero's hits take.
class HitCounter : public Component {
public:
    // Runs for each PlayerHit message and counts only hits whose N is the hero's own nickname. The
    // sum goes on growing until Fight sets it back to zero.
    void OnHit(int, const std::string& message) {
        const auto hit = FromJson<PlayerHitNews>(message);
        if (hit.N == Gameplay::Current->LocalPlayer->Nickname) taken += static_cast<float>(hit.D);
    }
    float taken = 0;
};
COMPONENT(HitCounter)

namespace {

constexpr float frame = 1 / 60.f;
constexpr float ground = 100;  // high above the map
constexpr float longest = 12;  // seconds of a fight
// Fight takes an index into this table. Health is compared with the damage counted, and speed is
// in metres per second.
constexpr struct { float health, speed; } victims[] = {{1150, 3.7f}, {1400, 3.1f}, {1000, 4.2f}};

LocalPlayerController& Hero() { return *Gameplay::Current->LocalPlayer; }

/// The hero of a class, alone with a target.
class Duel {
public:
    // The match has to exist before the body runs, since all the Instance and Current pointers
    // used here belong to a running game. The first player of another team becomes the target.
    // Everybody else but the hero is marked dead and switched off, so nobody can step into the
    // line of fire.
    explicit Duel(ClassType type) : match_(type, 1) {
        RemoteConfigManager::Config->MTNTM = 1e6f;  // who only shoots is sent away otherwise
        RemoteConfigManager::Config->IT = 0;
        NetworkManager::Instance->MatchDurationSeconds = 1'000'000;
        // With both helpers off, only the button presses in Fight fire and only TakeInHand changes
        // weapons. The event comes after the changes, so that its listeners find the new values.
        UserSettingManager::Current->AutoSwitchGunType = UserSettingData::AutoSwitchGunType_Off;
        UserSettingManager::Current->EnableAutoShoot = 0;
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
        const auto floor = Object::Create("floor")->Add<BoxCollider>();
        floor->size = {60, 1, 120};
        floor->Reshape();
        // The box is 1 high and its centre lies half of that below ground, so its top is exactly
        // at 100, where hero and target are put.
        floor->object->SetPosition({0, ground - 0.5f, 0});
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (player->IsLocal()) continue;
            if (!target_ && player->TeamId != Hero().TeamId) {
                target_ = player;
            } else {
                player->LifeState = PlayerLifeState::Die_By_Shoot;
                player->RootTransform()->SetActive(false);
            }
        }
        counter_ = World::Scene().Add<HitCounter>();
        NetworkManager::Instance->AddMessageListener(NetworkKey::PlayerHit, {counter_, &HitCounter::OnHit});
    }

    /// Seconds until the target is dead.
    float Fight(int weapon, float distance, int victim) {
        // Distance, health and speed are set before TakeInHand, because its frames already move
        // the target and aim at it. A fight that is not won in time returns about 12 seconds, so
        // an average with such fights in it is a lower bound.
        distance_ = distance;
        health_ = victims[victim].health, speed_ = victims[victim].speed;
        TakeInHand(weapon);
        // Comes after TakeInHand, so that whatever still landed during its frames does not count
        // for this fight.
        counter_->taken = 0;
        const auto& hud = GameplayUi::Instance;
        float seconds = 0;
        for (bool isHeld = false; seconds < longest && counter_->taken < health_; seconds += frame) {
            // The HUD is told only when the answer changes, as a finger would do it. For weapons
            // without a scope IsReady is true throughout, so the button goes down once and stays
            // down until the end.
            const bool fires = IsReady();
            if (fires != std::exchange(isHeld, fires))
                fires ? hud->OnFireButtonPressed(1) : hud->OnFireButtonReleased(1);
            Step();
        }
        // The fight may end with the button down, and the next one begins with isHeld false.
        hud->OnFireButtonReleased(1);
        return seconds;
    }

private:
    void TakeInHand(int weapon) {
        const auto& hud = GameplayUi::Instance;
        const auto slots = hud->object->Get<ItemSlots>();
        Hero().Respawn(Hero().Nickname, {0, ground, -20}, {});
        hud->SetZoomNone();
        slots->ResetSlots();
        hud->object->Get<WeaponControls>()->TakeFirst();
        hud->SelectSlot(slots->SlotOfWeapon(weapon), false);
        // About 90 frames in which the weapon gets into the hand, the camera turns to the target
        // and seen_ fills up. Refilling comes after them, so that each fight starts with full
        // weapons and no reload under way.
        for (float seconds = 0; seconds < 1.5f; seconds += frame) Step();
        Hero().RefillAllWeapons();
        Hero().CurrentWeapon->SetReloadRemaining(0);
    }

    /// With a rifle he waits until the enemy is in the middle of the scope.
    bool IsReady() const {
        // Not a mere question: beyond 5 metres it also taps the zoom button while there is no
        // zoom. Then it holds fire until the zoom has finished and the aim is on the enemy. At 4
        // metres the same rifle shoots at once, from the hip.
        constexpr float tooNear = 5;
        if (KindOf(Hero().CurrentWeapon->subItemType).attack != Attack::Scope || distance_ < tooNear)
            return true;
        if (Gameplay::Current->CurrentZoomMode == ZoomMode::None)
            GameplayUi::Instance->object->Get<ActionControls>()->Click_Zoom();
        return Gameplay::Current->ZoomState == CameraZoomState::Zoom && Gameplay::Current->IsAimOnEnemy;
    }

    void Step() {
        // The order matters: Aim uses the place that MoveTarget has just set, and the frame then
        // runs with both.
        MoveTarget();
        Aim();
        Application::RunFrame(frame);
    }

    void MoveTarget() {
        constexpr float misses = 0.3f;  // degrees
        turnIn_ -= frame;
        if (turnIn_ <= 0) {
            turnIn_ = Random::Between(0.6f, 1.4f);
            // It turns back towards the middle, so it sways around 0. Starting from there at 3.7
            // m/s it gets at most about 5.2 metres away in the longest stretch of 1.4 seconds,
            // well within a floor 60 wide.
            side_ = place_ > 0 ? -1.f : 1.f;
            // The aim is off by the same amount until the next turn. At 10 metres 0.3 degrees are
            // about 5 centimetres.
            error_ = Random::InUnitCircle() * misses;
        }
        place_ += side_ * speed_ * frame;
        const auto body = target_->RootTransform();
        body->Get<BotController>()->SetEnabled(false);  // explosions throw it, which sets it going again
        body->Get<NavigationAgent>()->SetEnabled(false);
        body->Get<CharacterMovement>()->SetEnabled(false);
        body->Get<PlayerDetector>()->SetEnabled(false);
        // Measured from where the hero is now, so the distance holds even if he gets moved.
        body->SetPosition({place_, ground, Hero().object->Position().z + distance_});
        // It never dies, but who has little left is hurt more.
        target_->LifeState = PlayerLifeState::Alive;
        target_->MaxHp = 30000;
        // Set anew before each frame, so the fight ends by the counter and not by a death. With
        // 460 of 1150 taken the share is 0.6 and Hp 18000; with 1100 taken it would be 0.04, but
        // stays at 0.2, which is 6000.
        target_->Hp = 30000 * std::max(1 - counter_->taken / health_, 0.2f);
    }

    /// Where the target will be, as far as he can know; explosions at its feet.
    void Aim() {
        constexpr float reaction = 0.08f, viewLag = 0.025f;  // seconds
        seen_.push_back({place_, side_ * speed_});
        // The limit is 4.8, so four entries stay and the front one is three frames old. After a
        // turn he therefore goes on leading the old way for a moment.
        if (static_cast<float>(seen_.size()) > reaction / frame) seen_.pop_front();
        const auto& kind = KindOf(Hero().CurrentWeapon->subItemType);
        const bool isBlast = kind.attack == Attack::Blast;
        // Only blasts are led by their time of flight. At 11 metres, neither thrown nor drawn,
        // that is 11 / 55 = 0.2 seconds; with the 0.105 of reaction and lag, a target at 3.7 m/s
        // is led by about 1.1 metres.
        const float flight = isBlast ? distance_ / (kind.isThrown ? 17.f : kind.isDrawn ? 70.f : 55.f) : 0;
        const float there = seen_.front().place + seen_.front().speed * (reaction + viewLag + flight);
        const Vec3 point{there, ground + (isBlast ? 0.1f : 0.75f), Hero().object->Position().z + distance_};
        const auto& camera = CameraFollowPlayer::Instance;
        // Shrinks the error along with the view: at half the angle of CFZR[0] he misses by half as
        // many degrees.
        const float zoom = camera->mainCamera->fieldOfView / RemoteConfigManager::Config->CFZR[0];
        const Vec3 view = ToAngles(Look(point - camera->mainCamera->object->Position()));
        camera->SteerTowards(view + Vec3{error_.x, error_.y, 0} * zoom, 40 * frame);
    }

    struct Seen {
        float place, speed;
    };
    // Declared before the Refs, so it is built before them and destroyed after them.
    WholeMatch match_;
    Ref<IPlayerInGameplay> target_;
    Ref<HitCounter> counter_;
    float distance_ = 10, health_ = 1000, speed_ = 4;
    float place_ = 0, side_ = 1, turnIn_ = 0;
    Vec2 error_;
    std::deque<Seen> seen_;
};

}  // namespace

int main(int count, char** arguments) {
    const int fights = count > 1 ? std::stoi(arguments[1]) : 9;
    std::vector<float> distances;
    for (const auto part : Parts(count > 2 ? arguments[2] : "2,4,6,8,10,12,14,18,24,30", ','))
        distances.push_back(std::stof(std::string(part)));
    std::printf("%-12s", "");
    for (const float distance : distances) std::printf("%6.0f", distance);
    std::printf("\n");
    for (const auto type : {ClassType::Guardian, ClassType::Gunner, ClassType::Assassin}) {
        // Made before Hero() is asked for weapons, and gone before the match of the next class
        // begins. All fights of a class share it, so the target's place and turn carry over from
        // one to the next.
        Duel duel(type);
        for (int weapon = 0; weapon < std::ssize(Hero().Weapons); ++weapon) {
            std::printf("%-12s", std::string(NameOf(Hero().Weapons[weapon]->subItemType)).c_str());
            for (const float distance : distances) {
                float seconds = 0;
                // Nine fights meet each victim three times. A number that 3 does not divide
                // favours the first ones: with 4, victim 0 comes twice.
                for (int i = 0; i < fights; ++i) seconds += duel.Fight(weapon, distance, i % 3);
                std::printf("%6.1f", seconds / static_cast<float>(fights));
                std::fflush(stdout);
            }
            std::printf("\n");
        }
    }
    TakeLoggedErrors();
    Application::Close();
}
