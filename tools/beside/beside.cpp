// Watches the bots of whole matches as somebody would who stands beside each of them. Prints how often in a
// match something looks wrong, and what the match is like for the player:
//     beside [matches = 24, of all maps, levels and classes] [what to show each case of]

#include <cstdio>
#include <numeric>

#include "engine/animation/model_animator.h"
#include "engine/application.h"
#include "engine/data/format.h"
#include "engine/log/log.h"
#include "engine/object/world.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/data/match_records.h"
#include "game/data/weapon_kinds.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "tests/whole_match.h"

namespace {

// Lets rays pass through whatever is not ground, so players do not hide one another.
constexpr CastFilter ground{.layers = MaskOf(MatchLayer::Ground)};

bool IsAlive(const IPlayerInGameplay& player) { return player.LifeState == PlayerLifeState::Alive; }

// Rounding can push the product of two unit vectors slightly past 1, where acos gives no number;
// hence the clamp. The result lies between 0 and 180.
float Degrees(Vec3 a, Vec3 b) { return std::acos(std::clamp(Dot(Unit(a), Unit(b)), -1.f, 1.f)) * 57.3f; }

// Gives an empty reference if no living enemy is near enough and in view.
Ref<IPlayerInGameplay> FindNearestInSight(const IPlayerInGameplay& from, float farthest) {
    const Vec3 eye = from.CenterPosition();
    Ref<IPlayerInGameplay> nearest;
    for (const auto& [name, other] : Gameplay::Current->Players) {
        const Vec3 there = other->CenterPosition();
        if (other->TeamId == from.TeamId || !IsAlive(*other) || other->IsLatent) continue;
        // The limit shrinks with each find, and the distance is tested before the ray. With a
        // limit of 25, an enemy at 12 m lowers it to 12, and one at 18 m then costs no ray.
        if (Length(there - eye) >= farthest || Physics::CastLine(eye, there, ground)) continue;
        farthest = Length(there - eye);
        nearest = other;
    }
    return nearest;
}

/// Of all matches.
struct Report {
    // Adds one case and keeps the largest size. Only for bots, as the line printed for a shown
    // case asks the BotBrain for its state.
    void Count(const std::string& what, const IPlayerInGameplay& bot, float size) {
        auto& [count, most] = cases[what];
        ++count;
        most = std::max(most, size);
        if (shown != what) return;
        const auto& root = *bot.RootTransform();
        const std::string state(NameOf(root.Get<BotBrain>()->State()));
        std::printf("match %d, second %.1f: %s %.2f at %.1f %.1f %.1f, %s\n", matches, second,
                    bot.Nickname.c_str(), size, root.Position().x, root.Position().y, root.Position().z,
                    state.c_str());
    }

    void Print() {
        std::printf("%-42s a match    most\n", "");
        for (const auto& [what, found] : cases)
            std::printf("%-42s %7.1f %7.2f\n", what.c_str(), found.count / static_cast<float>(matches),
                        found.most);
        std::printf("%-42s   count    mean  median    90 %%    most\n", "");
        for (auto& [what, all] : figures) {
            // The median and the 90 % are read by position, which needs the order. Of ten values
            // these are the sixth and the last. No list is empty, because a name gets into the map
            // together with its first value.
            std::ranges::sort(all);
            const float sum = std::accumulate(all.begin(), all.end(), 0.f);
            std::printf("%-42s %7zu %7.2f %7.2f %7.2f %7.2f\n", what.c_str(), all.size(),
                        sum / static_cast<float>(all.size()), all[all.size() / 2], all[all.size() * 9 / 10],
                        all.back());
        }
    }

    struct Cases {
        int count = 0;
        float most = 0;
    };
    std::map<std::string, Cases> cases;
    // Yes or no is stored here as 1 or 0, so that the mean is the share of yes.
    std::map<std::string, std::vector<float>> figures;
    std::string shown;
    int matches = 0;
    // Set by WatchMatch in each frame; the Companion measures fights by it.
    float second = 0;  // of the match
} report;

/// Stands beside one bot for a life.
class Bystander {
public:
    explicit Bystander(const BotController& bot) : bot_(bot) {}

    // Takes a new Sight, compares it with that of the frame before and passes the difference to
    // the single checks. sinceEnemy_ is brought up to date first, because several of them read it.
    void Watch(float seconds) {
        seconds_ = seconds;
        age_ += seconds;
        // At the first call the earlier Sight is still blank. The wait of half a second below
        // keeps the leap from it out of the report.
        const Sight before = std::exchange(sight_, Look());
        if (age_ < 0.5f) return;  // it has just appeared
        const auto& brain = *bot_.object->Get<BotBrain>();
        sinceEnemy_ = brain.Target() ? 0 : sinceEnemy_ + seconds;
        const Vec3 moved = Level(sight_.place - before.place);
        WatchWay(moved, brain);
        WatchLegs(moved, Length(moved) / seconds);
        WatchTurns(TurnBetween(before.yaw, sight_.yaw));
        const Vec3 leap = sight_.body - before.body;
        constexpr float fastest = 12;  // metres a second
        // At 60 frames a second the limit is 12 / 60 + 0.1, so 0.3 m in one frame.
        Repeats("leaps", Length(leap) > fastest * seconds + 0.1f, 1, 1);
        WatchPose(before);
        WatchNeighbours();
        WatchFight(brain);
    }

    void TakeHit(const Ref<IPlayerInGameplay>& attacker) {
        // Further hits change neither the attacker nor the clock until WatchAttacker has settled
        // the first one.
        if (!attacker_) attacker_ = attacker, sinceHit_ = 0;
    }

private:
    struct Sight {
        Vec3 place, body;
        float yaw = 0;
        std::vector<Vec3> joints;
    };
    Sight Look() const {
        Sight sight{bot_.object->Position(), bot_.Animation()->object->Position(),
                    ToAngles(bot_.object->Rotation()).y};
        const auto* pose = bot_.object->GetBelow<ModelAnimator>()->CurrentPose();
        for (const char* joint : {"head", "hand.L", "hand.R", "foot.L", "foot.R"}) {
            // Without a pose the list stays empty, and WatchPose then has nothing to compare.
            if (pose) sight.joints.push_back((*pose)[pose->skeleton.FindJoint(joint)].position);
        }
        return sight;
    }

    bool IsOnGround() const { return !bot_.Movement()->IsFlying() && !bot_.Movement()->IsOnLink(); }

    /// A case is what goes on for longer than this.
    void Lasts(const char* what, bool isSo, float most) {
        auto& lasts = lasting_[what];
        // Counted when it ends, with its full length: with a limit of 2, something that held for
        // 2.5 seconds is one case of 2.5. What still goes on when the bot dies is not counted,
        // since the Bystander goes with it.
        if (!isSo && lasts > most) report.Count(what, bot_, lasts);
        lasts = isSo ? lasts + seconds_ : 0;
    }

    /// A case is what happens so often within some seconds.
    void Repeats(const char* what, bool happens, std::size_t times, float within) {
        if (!happens) return;
        auto& all = repeated_[what];
        all.push_back(age_);
        // Keeps the times that lie within the span. For three times in 2.5 seconds, events at 10,
        // 11 and 12 make a case; at 13 the one at 10 would have dropped out.
        std::erase_if(all, [&](float one) { return one < age_ - within; });
        if (all.size() < times) return;
        report.Count(what, bot_, static_cast<float>(all.size()));
        // The next case needs the full number of events again.
        all.clear();
    }

    void WatchWay(Vec3 moved, const BotBrain& brain) {
        const float speed = Length(moved) / seconds_;
        const bool hides = brain.State() == BotState::Escape;
        // Hiding, aiming at a target, flying and crossing a link are good reasons to stay in place
        // and do not count as idle.
        const bool stands = speed < 0.1f && IsOnGround() && !brain.Target() && !hides;
        Lasts("stands idle", stands, brain.IsSniper() ? 7 : 2);
        constexpr float near = 1.2f;
        const Vec3 eye = bot_.CenterPosition();
        Lasts("faces a wall", stands && Physics::CastRay(eye, bot_.object->Forward(), near, ground), 1);
        WatchSpot(Length(moved));
        // The state of the frame before is swapped out on every call, so that a jump counts at
        // take-off and not in each frame of the flight.
        const bool flies = bot_.Movement()->IsFlying(), wasFlying = std::exchange(isFlying_, flies);
        Repeats("jumps without an enemy", flies && !wasFlying && sinceEnemy_ > 1, 1, 1);

        constexpr float interval = 3, far = 9, close = 2;
        way_ += Length(moved);
        if ((wayTime_ += seconds_) < interval) return;
        // Much way and little progress: 5 m there and 5 m back within three seconds make 10 m of
        // way and 0 m of distance. The spans follow each other without overlap.
        if (way_ > far && Length(sight_.place - wayBegin_) < close && !brain.Target())
            report.Count("runs to and fro", bot_, way_);
        way_ = wayTime_ = 0;
        wayBegin_ = sight_.place;
    }

    void WatchSpot(float way) {
        constexpr float window = 2, small = 1, far = 2.5f;
        spotWay_ += way;
        // Whoever gets more than 1 m away has left the spot, and counting starts over around the
        // new place. To be a case, more than 2.5 m have to be covered in two seconds without that.
        if (Length(sight_.place - spot_) > small) spotWay_ = spotTime_ = 0, spot_ = sight_.place;
        if ((spotTime_ += seconds_) < window) return;
        if (spotWay_ > far) report.Count("trembles on the spot", bot_, spotWay_);
        spotWay_ = spotTime_ = 0;
    }

    void WatchLegs(Vec3 moved, float speed) {
        const auto& legs = *bot_.object->GetBelow<ModelAnimator>();
        const bool runs = IsOnGround() && legs.Current(0) == "Run";
        // The speed for which the legs are animated. With a pace of 5, a real speed from 3 to 7
        // passes.
        const float pace = legs.Get("Parameter_Move_Speed") * bot_.PlayerData->RS;
        Lasts("legs run too fast or slowly", runs && std::abs(speed - pace) > 0.4f * pace, 0.3f);
        Lasts("legs stand as it moves", IsOnGround() && legs.Current(0) == "Idle" && speed > 1, 0.2f);
        // Turns the movement into the bot's own directions, in which Move_X and Move_Z are
        // compared with it.
        const Vec3 way = Inverse(bot_.object->Rotation()) * moved;
        const Vec3 stride{legs.Get("Move_X"), 0, legs.Get("Move_Z")};
        Lasts("legs run another way", runs && speed > 1 && Degrees(way, stride) > 50, 0.3f);
        // Measured from straight ahead, so running backwards counts as well. At low speed the
        // direction says little, hence the minimum of 1.
        const bool isSideways = runs && speed > 1 && Degrees(way, {0, 0, 1}) > 60;
        Lasts("runs sideways without an enemy", isSideways && sinceEnemy_ > 2, 0.4f);
        // The ray begins 1 m above the body, so a distance of 1.3 means a gap of 0.3 m beneath it.
        // No ground within 3 m counts too.
        const Hit below = Physics::CastRay(sight_.body + Vec3{0, 1, 0}, {0, -1, 0}, 3, ground);
        Lasts("walks on air", IsOnGround() && (!below || below.distance > 1.3f), 0.2f);
    }

    void WatchTurns(float turn) {
        constexpr float wide = 35;  // degrees
        // Adds up turns in one direction; a turn the other way begins a new swing.
        swing_ = swing_ * turn < 0 ? turn : swing_ + turn;
        if (std::abs(swing_) < wide) return;
        // An event is a wide swing against the last wide one. Swings of 40, -40, 40 and -40
        // degrees give three events, and within 2.5 seconds that is a case. A long turn in one
        // direction gives none.
        Repeats("turns to and fro", swing_ * std::exchange(lastSwing_, swing_) < 0, 3, 2.5f);
    }

    void WatchPose(const Sight& before) {
        constexpr float most = 0.35f;  // metres in a frame
        for (std::size_t i = 0; i < std::min(before.joints.size(), sight_.joints.size()); ++i)
            Repeats("pose leaps", Length(sight_.joints[i] - before.joints[i]) > most, 1, 1);
    }

    void WatchNeighbours() {
        int friends = 0;
        bool isInside = false;
        for (const auto& [name, other] : Gameplay::Current->Players) {
            if (!IsAlive(*other) || name == bot_.Nickname) continue;
            const Vec3 way = other->RootTransform()->Position() - sight_.place;
            // Adds 1 for each living teammate within 3 m; isInside looks at players of both teams.
            friends += Length(way) < 3 && other->TeamId == bot_.TeamId;
            isInside = isInside || (Length(Level(way)) < 0.4f && std::abs(way.y) < 1);
        }
        Lasts("stands in another", isInside, 0.4f);
        Lasts("crowds with three friends", friends >= 3 && age_ > 8, 2);  // they begin together
    }

    void WatchFight(const BotBrain& brain) {
        const auto& weapon = bot_.CurrentWeapon;
        if (!weapon) return;
        // The first weapon of a life differs from the empty reference and so counts as a change
        // too.
        const bool isSame = weapon == std::exchange(weapon_, weapon);
        Repeats("changes weapons", !isSame, 4, 4);
        // A shot is seen by the falling ammunition. The swap stands before isSame so that ammo_
        // follows a change of weapon as well: going from 30 rounds to a weapon with 7 is no shot.
        const bool shoots = weapon->Ammo < std::exchange(ammo_, weapon->Ammo) && isSame;
        const bool isArmed = KindOf(weapon->subItemType).attack != Attack::Blade;
        const auto enemy = FindNearestInSight(bot_, 10);
        const bool isIdle = enemy && !shoots && isArmed && brain.State() != BotState::Escape;
        Lasts("does nothing to an enemy within 10 m", isIdle, 3);
        // Has to come before the return below, because its clock runs in frames without a shot
        // too.
        WatchAttacker(enemy);
        if (!shoots || !isArmed) return;
        // The size is of no use here; the number is what the shots at walls and past the target
        // are compared with.
        report.Count("shots", bot_, 0);
        if (!brain.Target()) return;
        const Vec3 eye = bot_.CenterPosition(), way = brain.Target()->Position - eye;
        const Vec3 aim = bot_.object->Find("Aim")->Position() - eye;
        // Looks along the aim and not towards the target, and stops half a metre short: with a
        // target 8 m away, a wall counts up to 7.5 m.
        if (Physics::CastRay(eye, Unit(aim), Length(way) - 0.5f, ground))
            report.Count("shots at walls", bot_, Length(way));
        if (Degrees(aim, way) > 15) report.Count("shots 15 degrees past", bot_, Degrees(aim, way));
    }

    /// Whoever is hurt turns to somebody who can be seen.
    void WatchAttacker(const Ref<IPlayerInGameplay>& enemy) {
        if (!attacker_) return;
        sinceHit_ += seconds_;
        const auto looksAt = [&](const IPlayerInGameplay& other) {
            return Degrees(Level(other.CenterPosition() - bot_.CenterPosition()), bot_.object->Forward()) <
                   60;
        };
        // Nobody has to turn to an attacker who is dead or behind the ground.
        const bool isHidden = !IsAlive(*attacker_) ||
                              Physics::CastLine(bot_.CenterPosition(), attacker_->CenterPosition(), ground);
        const bool reacts = isHidden || looksAt(*attacker_) || (enemy && looksAt(*enemy));
        // Waits up to 1.2 seconds for a reaction. After that, or as soon as there is one, the
        // attacker is forgotten and the next hit begins a new test.
        if (!reacts && sinceHit_ < 1.2f) return;
        if (!reacts) report.Count("looks away from who hurts it", bot_, sinceHit_);
        attacker_ = nullptr;
    }

    // Held by reference, so the Bystander must not outlive the bot.
    const BotController& bot_;
    float seconds_ = 0, age_ = 0, sinceEnemy_ = 0;
    Sight sight_;
    std::map<std::string, float> lasting_;
    std::map<std::string, std::vector<float>> repeated_;
    float swing_ = 0, lastSwing_ = 0, way_ = 0, wayTime_ = 0;
    Vec3 wayBegin_, spot_;
    float spotWay_ = 0, spotTime_ = 0;
    bool isFlying_ = false;
    Ref<CharacterWeaponInGameplay> weapon_;
    int ammo_ = 0;
    Ref<IPlayerInGameplay> attacker_;
    float sinceHit_ = 0;
};

/// Tells what the match is like for the player.
class Companion {
public:
    void Watch(float seconds) {
        if (!IsAlive(hero_)) {
            lives_ = false;
            return;
        }
        // The first living frame after a death, or at the start, begins a new life with fresh
        // clocks.
        if (!std::exchange(lives_, true)) life_ = alone_ = 0, hasMet_ = false;
        life_ += seconds;
        alone_ += seconds;
        if (!FindNearestInSight(hero_, 25)) return;
        const auto what = hasMet_ ? "seconds between enemies" : "seconds until a life meets an enemy";
        // While an enemy is in view, alone_ is set back in every frame and stays below 1. This
        // also leaves out an enemy who is lost from sight for a moment.
        if (alone_ > 1) report.figures[what].push_back(alone_);
        hasMet_ = true;
        alone_ = 0;
    }

    void TakeHit(const IPlayerInGameplay& attacker, bool dies) {
        constexpr float pause = 4;  // begins another fight
        // Hits at 10, 12 and 15 seconds are one fight that began at 10; one at 20 begins another.
        // lastHit_ starts at -10, so that the very first hit begins a fight.
        if (report.second - std::exchange(lastHit_, report.second) > pause) {
            firstHit_ = report.second;
            const Vec3 way = attacker.CenterPosition() - hero_.CenterPosition();
            // Decided by the first hit of a fight and kept for the others, since the player may
            // have turned round by the time of death.
            isFromBehind_ = Degrees(Level(way), Level(CameraFollowPlayer::Instance->object->Forward())) > 100;
        }
        if (!dies) return;
        report.figures["killed from behind"].push_back(isFromBehind_);
        report.figures["seconds from the first hit to death"].push_back(report.second - firstHit_);
        report.figures["seconds of a life"].push_back(life_);
    }

private:
    // Bound on construction, so an Audience can be added only once the match has its local player.
    const LocalPlayerController& hero_ = *Gameplay::Current->LocalPlayer;
    bool lives_ = false, hasMet_ = false, isFromBehind_ = false;
    float life_ = 0, alone_ = 0, lastHit_ = -10, firstHit_ = 0;
};

/// Everybody who watches a match.
class Audience : public Component {
public:
    void Watch(float seconds) {
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player->IsBot()) continue;
            if (!IsAlive(*player)) {
                // A bot that comes back gets a new Bystander, so nothing measured in one life runs
                // on into the next.
                bystanders_.erase(name);
            } else {
                // Builds a Bystander if the name has none and otherwise gives the present one.
                bystanders_.try_emplace(name, *player->AsBot()).first->second.Watch(seconds);
            }
        }
        companion_.Watch(seconds);
    }

    void OnHit(int, const std::string& message) {
        const auto hit = FromJson<PlayerHitNews>(message);
        const auto& players = Gameplay::Current->Players;
        const auto attacker = players.find(hit.N), victim = players.find(hit.PA);
        // Hits without damage or with a name that is not among the players tell nothing here;
        // those within a team are left out below.
        if (attacker == players.end() || victim == players.end() || hit.D <= 0) return;
        if (attacker->second->TeamId == victim->second->TeamId) return;
        if (victim->second->IsLocal()) return companion_.TakeHit(*attacker->second, hit.HP <= 0);
        const auto bystander = bystanders_.find(hit.PA);
        if (bystander != bystanders_.end()) bystander->second.TakeHit(attacker->second);
    }

private:
    std::map<std::string, Bystander> bystanders_;
    Companion companion_;
};

void WatchMatch(ClassType playerClass, int level, int map) {
    constexpr float frame = 1 / 60.f;
    WholeMatch match(playerClass, level, map);
    // The constructor of WholeMatch has already waited for the beginning, so the players are
    // there.
    const auto audience = World::Scene().Add<Audience>();
    NetworkManager::Instance->AddMessageListener(NetworkKey::PlayerHit, {audience, &Audience::OnHit});
    ++report.matches;
    const auto lead = [] { return Gameplay::Current->TeamScore1 - Gameplay::Current->TeamScore2; };
    float lastTie = 0;
    // The hits of a frame arrive within RunFrame, before the time moves on and before the Audience
    // looks.
    for (report.second = 0; match.RunFrame(frame); report.second += frame) {
        audience->Watch(frame);
        if (lead() == 0) lastTie = report.second;
    }
    // A last tie at 60 seconds in a match of 300 gives 0.2: the lower, the earlier it was decided.
    report.figures["last tie, share of the match"].push_back(lastTie / report.second);
    report.figures["seconds of a match"].push_back(report.second);
    // One result goes into four groups, by class, level, map and overall. A draw is not a win.
    for (const auto& part : {Join("as ", NameOf(playerClass)), Join("at level ", std::to_string(level)),
                             Join("on map ", std::to_string(map)), std::string("in all")})
        report.figures["wins " + part].push_back(lead() > 0);
}

}  // namespace

COMPONENT(Audience)

int main(int count, char** arguments) {
    const int matches = count > 1 ? std::atoi(arguments[1]) : 24;
    if (count > 2) report.shown = arguments[2];
    constexpr int maps = 4, levels[]{1, 5, 11, 21, 30, 46};
    for (int i = 0; i < matches; ++i)
        WatchMatch(static_cast<ClassType>(i % 3 + 1), levels[i / maps % std::size(levels)], i % maps);
    report.Print();
    TakeLoggedErrors();
    Application::Close();
}
