// Plays matches with random thumbs and judges each frame. Prints how often in an hour the hero or the view
// leaps, he trembles, his legs do not fit, or he does not follow the stick or a press; and the worst of each:
//     steady [minutes = 10] [seed = 1]
// The maps, as the trial counts them, share the minutes, at 30 and at 60 frames a second.

#include <cstdio>

#include "engine/animation/model_animator.h"
#include "engine/application.h"
#include "engine/data/random.h"
#include "engine/log/log.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/move_buttons.h"
#include "game/hud/variable_joystick.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/player/cam_shake.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "tests/whole_match.h"

namespace {

// Serves twice, as the fastest that RandomThumbs turns the view and as what Judge lets pass, so
// both change together.
constexpr float fastestTurn = 250;  // degrees a second

LocalPlayerController& Hero() { return *Gameplay::Current->LocalPlayer; }

/// What goes wrong, in all matches.
struct Report {
    // Excesses that follow each other within a second are one fault, since last moves along with
    // each: at 10.0, 10.5 and 11.2 seconds they count once, one at 13 counts anew. last begins at
    // -1 so that an excess in the first second counts. The entry is made even if nothing is wrong,
    // so Print shows that check with zero.
    void Check(const char* what, float size, float most) {
        auto& fault = faults[what];
        if (size <= most) return;
        if (now - std::exchange(fault.last, now) > 1) ++fault.count;
        if (size <= fault.worst) return;
        fault.worst = size;
        const Vec3 place = Hero().object->Position();
        std::snprintf(fault.where, sizeof fault.where, "%6.2f %4d %5d %7.1f  %.1f %.1f %.1f", size, map, rate,
                      second, place.x, place.y, place.z);
    }

    void Print() const {
        std::printf("%-28s an hour  worst  map  rate  second  place\n", "");
        // Faults by judged time, not by the time the matches took: 3 in 600 judged seconds are 18
        // an hour.
        for (const auto& [what, fault] : faults)
            std::printf("%-28s %7.1f %s\n", what.c_str(), fault.count * 3600 / now, fault.where);
    }

    struct Fault {
        int count = 0;
        double last = -1;
        float worst = 0;
        char where[80] = "";
    };
    std::map<std::string, Fault> faults;
    double now = 0;  // seconds that were judged
    int map = 0, rate = 0;
    float second = 0;  // of the match
};

/// Watches the hero while he lives and random thumbs lead him.
class Judge {
public:
    explicit Judge(Report& report) : report_(report) {}

    /// The button is being pressed, and he is free to follow.
    void Expect(const char* move) { expected_ = move, waited_ = 0; }

    // Must run once after each frame, as it compares this frame with the last. It alone moves
    // report_.now, so travelling and being dead do not count towards the minutes.
    void Watch(float seconds) {
        report_.now += seconds;
        age_ += seconds;
        // For a new Judge the sight before the first is all zeros; the half second below keeps
        // that from passing for a leap.
        const Sight before = std::exchange(sight_, Look());
        WatchPress(seconds);
        if (age_ < 0.5f) return;  // he still moves as was wanted before
        const Vec3 moved = sight_.place - before.place, eyeMoved = sight_.eye - before.eye;
        // How far his own speed can have carried him. At 30 frames a second and 6 m/s that is 0.2
        // m; a way of 0.3 leaves 0.1, which is over the 0.05 allowed.
        const float way = Length(Level(moved)), reach = std::max(sight_.speed, before.speed) * seconds;
        // Given by the second, so that both frame rates are judged alike: overSteps allows 0.2 m a
        // frame at 30 and 0.1 at 60.
        constexpr float overSteps = 6, underRoofs = 15, beforeWalls = 30;  // metres a second that it glides
        report_.Check("hero leaps in height, m", std::abs(moved.y) - reach, overSteps * seconds);
        report_.Check("hero leaps aside, m", way - reach, 0.05f);
        report_.Check("view leaps in height, m", std::abs(eyeMoved.y), underRoofs * seconds);
        report_.Check("view leaps aside, m", Length(Level(eyeMoved)), beforeWalls * seconds);
        // Rounding can bring the dot product a little over 1, where acos gives no number; hence
        // the clamp.
        const float turn = std::acos(std::clamp(Dot(sight_.ahead, before.ahead), -1.f, 1.f)) * 57.3f;
        report_.Check("view leaps round, degrees", turn - fastestTurn * seconds, 1);
        // He turns back when he moves by more than 90 degrees off his last real movement. Steps of
        // a centimetre or less are passed over and leave lastMoved_ as it was.
        const bool turnsBack = Length(moved) > 0.01f && Dot(moved, std::exchange(lastMoved_, moved)) < 0;
        // Each turn back adds 1, and 6 fade in a second. At 30 frames a second, turning back in
        // each frame gives 1, 1.8, 2.6 and 3.4, so the fourth is reported.
        turnsBack_ =
            std::max(turnsBack_ - 6 * seconds, 0.f) + static_cast<float>(turnsBack);  // soon forgotten
        report_.Check("hero trembles, turns", turnsBack_, 3);
        WatchLegs(way / seconds, seconds);
    }

private:
    struct Sight {
        Vec3 place, eye, ahead;  // the eye from the hero, without the shakes of blows
        float speed = 0;
    };
    static Sight Look() {
        const auto& camera = *CameraFollowPlayer::Instance;
        const auto& rig = *camera.object;
        const auto shoulder = CamShake::Instance->object->Parent();
        const Vec3 arm = shoulder->Rotation() * camera.mainCamera->object->LocalPosition();
        // Worked out from the parent of the CamShake object, so the movement of that object itself
        // stays out. Seen from the rig, the eye keeps its place while both move or turn together.
        const Vec3 eye = Inverse(rig.Rotation()) * (shoulder->Position() + arm - rig.Position());
        const auto& body = Hero().animationController->object;
        return {body->Position(), eye, rig.Forward(), Length(Hero().Velocity())};
    }

    void WatchLegs(float speed, float seconds) {
        const auto& hero = Hero();
        const auto legs = hero.object->GetBelow<ModelAnimator>()->Current(0);
        const bool walks = hero.IsGrounded() && !hero.isJumping && !hero.IsSpinning && !hero.IsThrown();
        // Adds up how long something has been wrong without a break; one good frame, or leaving
        // the ground, sets it back to 0.
        const auto check = [&](const char* what, bool isWrong, float& lasts, float most) {
            lasts = walks && isWrong ? lasts + seconds : 0;
            report_.Check(what, lasts, most);
        };
        check("legs run on the spot, s", legs == "Run" && speed < 0.3f, runs_, 0.25f);
        check("legs stand as he moves, s", legs == "Idle" && speed > 1, stands_, 0.2f);
        // Less than a quarter of his top speed: with 4 m/s that is under 1. The walls are looked
        // for just when he is that slow.
        const bool isSlow = Gameplay::Current->IsMoving && speed < 0.25f * hero.MaxWalkSpeed();
        check("does not get away, s", isSlow && !IsBlocked(), stays_, 0.4f);
    }

    /// By more than a step.
    static bool IsBlocked() {
        constexpr float step = 0.35f, ahead = 0.4f;
        const float radius = Hero().object->Get<CapsuleCollider>()->radius;
        const Vec3 feet = Hero().object->Position(), up{0, 1, 0};
        // The capsule begins a step's height above his feet, so that what is lower does not count
        // as a wall.
        const Capsule body{feet + up * (step + radius), feet + up * Hero().BodyHeight(), radius};
        const auto walls = MaskOf(MatchLayer::Ground, MatchLayer::Sky, MatchLayer::HealMachine);
        return bool(Physics::CastCapsule(body, Unit(Hero().WorldInput()), ahead,
                                         {.layers = walls, .overlapped = true}));
    }

    // expected_ is also the name of the fault. It is checked before it is dropped, so a press
    // without effect is noted once, in the first frame after 0.3 seconds. Being in the air or
    // spinning ends the wait.
    void WatchPress(float seconds) {
        if (!expected_) return;
        waited_ += seconds;
        report_.Check(expected_, waited_, 0.3f);
        if (waited_ > 0.3f || !Hero().IsGrounded() || Hero().IsSpinning) expected_ = nullptr;
    }

    Report& report_;
    Sight sight_;
    Vec3 lastMoved_;
    float age_ = 0, turnsBack_ = 0, runs_ = 0, stands_ = 0, stays_ = 0, waited_ = 0;
    const char* expected_ = nullptr;
};

class RandomThumbs {
public:
    void Play(float seconds, Judge& judge) {
        if ((changeIn_ -= seconds) <= 0) Change(judge);
        view_ = view_ + turn_ * seconds;
        CameraFollowPlayer::Instance->SteerTowards(view_, 1);
        if (Gameplay::Current->IsMoving) Stick().Lean(way_);
    }

private:
    static VariableJoystick& Stick() { return *GameplayUi::Instance->object->GetBelow<VariableJoystick>(); }

    void Change(Judge& judge) {
        changeIn_ = Random::Between(0.35f, 2.5f);
        const bool walks = Random::Between(0, 4) > 0;
        if (walks != Gameplay::Current->IsMoving) walks ? Stick().onBeginDragCallback() : Stick().Release();
        const float way = Random::Between(-3.14f, 3.14f);
        way_ = {std::sin(way), std::cos(way)};
        // Starts from where the camera really looks and not from the old goal, so that a new turn
        // does not begin with a leap of the thumbs' own making.
        view_ = ToAngles(CameraFollowPlayer::Instance->object->Rotation());
        turn_ = {Random::Between(-40.f, 40.f), Random::Between(-fastestTurn, fastestTurn), 0};
        // Nothing is pressed while he cannot act, because the Judge takes a press without effect
        // for a fault.
        if (!Hero().CanAct() || Random::Between(0, 2) == 0) return;
        const bool jumps = Random::Between(0, 2) == 0;
        judge.Expect(jumps ? "jump brings nothing, s" : "roll brings nothing, s");
        const auto buttons = GameplayUi::Instance->object->Get<MoveButtons>();
        jumps ? buttons->Click_Jump() : buttons->Click_Spin();
    }

    float changeIn_ = 0;
    Vec2 way_;
    Vec3 view_, turn_;
};

void PlayMatch(Report& report, float frame, double end) {
    constexpr float travel = 5, stay = 15;                                       // seconds
    RemoteConfigManager::Config->CJAJBE = RemoteConfigManager::Config->SCD = 0;  // no press is too early
    HudPlayer traveller;                                                         // brings him about the map
    RandomThumbs thumbs;
    std::optional<Judge> judge;
    // The clock goes round in 20 seconds: 5 to travel, 15 to be judged. Death interrupts the
    // judging, and when he lives again a new Judge begins from nothing.
    for (float clock = 0; report.now < end; clock = std::fmod(clock + frame, travel + stay)) {
        if (clock < travel || Hero().LifeState != PlayerLifeState::Alive) {
            judge.reset();
            traveller.Play(frame);
        } else {
            if (!judge) traveller.Rest(), GameplayUi::Instance->SetZoomNone(), judge.emplace(report);
            thumbs.Play(frame, *judge);
        }
        Application::RunFrame(frame);
        report.second += frame;
        // A finished match is left before the hero is looked at. He may also have died in this
        // very frame, so the next line asks again whether he lives.
        if (Gameplay::Current->State != GameplayState::Playing) return;
        if (judge && Hero().LifeState == PlayerLifeState::Alive) judge->Watch(frame);
    }
}

}  // namespace

int main(int count, char** arguments) {
    const double minutes = count > 1 ? std::stod(arguments[1]) : 10;
    Random::engine.seed(count > 2 ? std::stoi(arguments[2]) : 1);
    constexpr int parts = 8;  // four maps at two rates
    Report report;
    for (int part = 0; part < parts; ++part) {
        const int map = part / 2, rate = part % 2 == 0 ? 30 : 60;
        // The ends count from the start of the run: 10 minutes give 75, 150 and so on up to 600
        // judged seconds, so what one part runs over comes off the next. A match that finishes
        // early is followed by another on the same map.
        for (const double end = minutes * 60 * (part + 1) / parts; report.now < end;) {
            const WholeMatch match(static_cast<ClassType>(Random::Between(1, 4)), 1, map);
            if (!match.hasBegun) return std::puts("A match does not begin"), 1;
            report.map = map, report.rate = rate, report.second = 0;
            PlayMatch(report, 1 / static_cast<float>(rate), end);
        }
    }
    report.Print();
    TakeLoggedErrors();
    Application::Close();
}
