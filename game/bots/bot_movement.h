#pragma once

#include "engine/navigation/navigation_agent.h"
#include "engine/physics/character_movement.h"
#include "engine/time/routine.h"
#include "game/bots/player_detector.h"
#include "game/match/player_in_gameplay.h"

class BotBrain;
class BotWeapons;

/// Where a bot goes: over the ground by the map's navigation; in jumps and when something throws it, it flies
/// as characters do.
class BotMovement : public Component {
public:
    void BeginLife(Vec3 position);
    void EndLife();
    /// Each frame of its life.
    void Watch();

    bool IsFlying() const { return flight->IsEnabled(); }
    bool IsOnMesh() const { return botAgent->IsOnMesh(); }
    bool IsOnLink() const { return botAgent->IsOnLink(); }
    bool IsMoving() const { return isMoving; }
    bool HasPath() const { return botAgent->HasPath(); }
    float RemainingDistance() const { return botAgent->RemainingDistance(); }
    float Speed() const { return Length(botAgent->Velocity()); }
    /// Where it runs to, level; zero while it stands.
    Vec3 Way() const { return HasPath() ? Unit(Level(botAgent->Velocity())) : Vec3(); }
    void SetSpeed(float speed) { botAgent->speed = speed; }
    void RestoreRunSpeed();

    // ---- On the ground
    void SetDestination(Vec3 point);
    /// Only this part of the way.
    void MoveAlongPath(Vec3 point, float fraction);
    void StepBack() { SetDestination(object->Position() - object->Forward()); }
    void Stop() { botAgent->ResetPath(); }

    // The next step in a fight, when the last one is done
    void MidStrafeStep(const PerceivedEnemy& target);
    void CloseStrafeStep(const PerceivedEnemy& target);

    /// Behind one of the nearest things around it that stand between it and the threat, but none that is as
    /// near to the threat as this.
    void FindHidingSpot(Vec3 threat, float leastDistance);

    // ---- In the air
    bool CanBeThrown() const;
    /// Nothing else throws it before it has landed.
    void Throw(PushBackType cause, Vec3 velocity);
    void Fall() { Fly({}); }
    Event<> landed;

private:
    void OnCreated() override;

    bool LeadsAway(Vec3 place) const;
    void ChooseStrafe(const PerceivedEnemy& target, float usual, float least, float most);
    void SideStrafe(const PerceivedEnemy& target, float usual, float distance);
    void BackAway(const PerceivedEnemy& target, float distance);
    std::optional<Vec3> HiddenSide(Vec3 near, Vec3 threat) const;

    void Fly(Vec3 velocity);
    void Land();
    void ShowBeside(Vec3 way);
    void WatchAirborne();
    void Jump();

    bool CanDodge() const;
    Routine DodgeRoutine();
    void Spin(bool isVertical);
    Task<> SpinRoutine(bool isVertical);
    std::optional<Vec3> FindFreePoint(Vec3 direction, float distance) const;
    void DashToPoint(Vec3 point);

    // Set in the template
    LayerMask groundLayer = 1, HidableLayers = 1;
    float hideSensitivity = 0;

    Ref<BotController> bot;
    Ref<BotBrain> brain;
    Ref<BotWeapons> weapons;
    Ref<NavigationAgent> botAgent;
    Ref<CharacterMovement> flight;

    Vec3 SpawnPosition;
    bool isMoving = false;
    double lastStep = 0;
    float StrafeSide = 0;    // 1: it went to the right
    float ApproachSign = 0;  // 1: towards its target
    bool NearWall = false;
    bool SpinDelay = false;
    PushBackType pushedBackType = PushBackType::None;
    double airborneSince = 0;
    float airborneHeight = 0;
    Vec3 shownBeside;  // from where it is to where it is seen
};
