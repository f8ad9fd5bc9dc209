/*
 * Swings a chain of joints after the model's animated pose. The first Solve measures the links in
 * the rest pose. Each later one goes down the chain, and every link takes the turned joint before
 * it as its base. A damped spring moves the link's end by gravity, air and the change of the
 * model's speed; then the end is bounded and becomes a rotation in the pose. Offset and speed are
 * kept in the model's space, place and velocity in the world's, so they carry over only between
 * frames solved in a row.
 */
#include "engine/animation/cloth_rig.h"

#include <numbers>

#include "engine/time/time.h"

COMPONENT(Wind, velocity, gusts)
COMPONENT(ClothRig, joints, lastLength, swings, play)

namespace {

constexpr float gravity = 8;
constexpr float drag = 3.2f;     // of the air
constexpr float inertia = 0.4f;  // heroes start and stop at once; all of it would throw a cape over the head
constexpr float fastest = 7;     // what is faster looks the same
constexpr float leap = 25;       // no way is as fast
constexpr float floorHeight = 0.03f;
constexpr float widestCosine = 0.26f, widestSine = 0.966f;  // a joint turns by 75 degrees

// The exact way of a damped spring on which something pulls, so that a frame may have any length.
struct Spring {
    // Swings has to be above 0, since sine is divided by turn. The loss is 0.35 of the whole, so
    // the root stays real: 1.7 swings give a whole of about 10.7, a loss of 3.7 and a turn of 10.
    Spring(float swings, float seconds) {
        const float whole = 2 * std::numbers::pi_v<float> * swings;
        stiffness = whole * whole;
        loss = 0.35f * whole;
        const float turn = std::sqrt(stiffness - loss * loss), left = std::exp(-loss * seconds);
        cosine = left * std::cos(turn * seconds);
        sine = left * std::sin(turn * seconds) / turn;
    }
    // The offset swings about the point where spring and pull balance, which is pull / stiffness.
    // The pull counts as constant during the step.
    void Step(Vec3& offset, Vec3& speed, Vec3 pull) const {
        const Vec3 middle = pull / stiffness, from = offset - middle, before = speed;
        offset = middle + from * (cosine + loss * sine) + before * sine;
        speed = before * (cosine - loss * sine) - from * (stiffness * sine);
    }
    float stiffness, loss, cosine, sine;
};

}  // namespace

// Each listed joint has to be the direct child of the one before it, because Solve hands the pose
// from link to link and skips nothing between.
void ClothRig::FindJoints(const Skeleton& skeleton) {
    const Pose rest(skeleton);
    for (std::size_t i = 0; i < joints.size(); ++i) {
        const int joint = skeleton.FindJoint(joints[i]), above = skeleton.joints[joint].parent;
        if (i == 0) above_ = above;
        const auto& place = skeleton.joints[joint].rest;
        const Vec3 way = i + 1 < joints.size()
                             ? skeleton.joints[skeleton.FindJoint(joints[i + 1])].rest.position
                             : Vec3{0, lastLength, 0};
        const Vec3 end = rest[joint].position + rest[joint].rotation * way - rest[above_].position;
        // Behind is the negative z of the joint that the chain hangs on. An end at z -0.1 gives
        // side 1 and depth 0.1, one at z 0.1 gives side -1 and the same depth.
        const float behind = -(Inverse(rest[above_].rotation) * end).z;
        links_.push_back({.joint = joint,
                          .rest = place.rotation,
                          .way = place.rotation * way,
                          .down = Inverse(rest[above].rotation) * Vec3{0, -1, 0},
                          .side = behind < 0 ? -1.f : 1.f,
                          .depth = std::abs(behind)});
    }
    wind_ = object->GetAbove<Wind>();
}

void ClothRig::Solve(Pose& pose, ModelAnimator& animator) {
    if (joints.empty()) return;
    if (links_.empty()) FindJoints(pose.skeleton);
    frames_ = std::exchange(frame_, Time::Frame()) + 1 == frame_ ? frames_ + 1 : 0;
    // The time begins again after 1000 seconds, as a float loses its fine steps when it grows and
    // the flutter would get coarse.
    const float seconds = Time::Delta(), time = static_cast<float>(std::fmod(Time::Now(), 1000));
    const Spring spring(swings, seconds);
    const auto& model = *animator.object;
    const Quat toModel = Inverse(model.Rotation());
    const Vec3 down = toModel * Vec3{0, -1, 0};
    const Vec3 body = pose[above_].position, back = pose[above_].rotation * Vec3{0, 0, -1};

    auto above = pose[above_];
    for (auto& link : links_) {
        const Vec3 away = back * link.side;  // from the body
        const Vec3 from = above.position + above.rotation * pose.local[link.joint].position;
        const Vec3 way = above.rotation * link.way;
        const Vec3 place = model.ToWorld(from + way);
        // Without a solved frame just before, the stored place is stale, so the cloth starts at
        // rest. When no time has passed, the spring is left out, as the speed would be divided by
        // 0.
        if (frames_ == 0) {
            link.offset = link.speed = {};
        } else if (seconds > 0) {
            const Vec3 moved = (place - link.place) / seconds;
            // Above 25 units a second, about 0.42 in a frame at 60 a second, the former velocity
            // stays, so that push becomes zero. The second frame in a row has no former velocity
            // yet and takes the present one for the same reason.
            const Vec3 velocity = Length(moved) > leap ? link.velocity : Toward({}, moved, fastest);
            if (frames_ == 1) link.velocity = velocity;
            Vec3 air = -velocity * (1 + 0.35f * std::sin(time * 19 - from.y * 9));  // it flutters
            if (wind_) air = air + wind_->velocity * (1 + wind_->gusts * std::sin(time * 2.3f + from.y * 4));
            air = toModel * air;
            // Air that blows straight at the body gives a dot of -1 and is cancelled; at -0.5 half
            // of it is left, and from the side or from behind the body all of it.
            air = air * std::min(1 + Dot(Unit(air), away), 1.f);  // not what presses it to the body
            const Vec3 push = toModel * (link.velocity - velocity) * (inertia / seconds);
            link.velocity = velocity;
            // Gravity counts only as far as it differs from the modelled pose: while the joint
            // above is turned as at rest in an upright model, both directions are equal and
            // nothing pulls.
            spring.Step(link.offset, link.speed,
                        (down - above.rotation * link.down) * gravity + push + air * drag);
            link.speed = Toward({}, link.speed, fastest);
        }
        link.place = place;

        // Its end stays on its side of the body, above the ground, and on a cap round its joint.
        Vec3 end = from + way + link.offset;
        // With a depth of 0.1 and a play of 0.02 the end may come as near as 0.08; at 0.05 it is
        // moved out by 0.03. Speed towards the body is dropped, or it would press on in the next
        // frame.
        if (const float depth = link.depth - play - Dot(end - body, away); depth > 0) {
            end = end + away * depth;
            link.speed = link.speed - away * std::min(Dot(link.speed, away), 0.f);
        }
        // A joint that is itself below the floor height lifts its end no higher than itself.
        end.y = std::max(end.y, std::min(floorHeight, from.y));
        const float length = Length(way);
        const Vec3 rest = way / length;
        Vec3 to = Unit(end - from);
        // Past 75 degrees the direction is put together anew from 0.26 along the rest and 0.966
        // across it, which keeps the side to which it swung.
        if (const float cosine = Dot(to, rest); cosine < widestCosine)
            to = rest * widestCosine + Unit(to - rest * cosine) * widestSine;
        // The bounded end is stored back at the link's full length, so the next step starts from
        // what was shown and the cloth never stretches. Speed along the link goes for the same
        // reason.
        link.offset = to * length - way;
        link.speed = link.speed - to * Dot(link.speed, to);

        // Turned is in the model's space, while the pose wants it relative to the joint above,
        // hence the inverse.
        const Quat turned = TurnBetween(rest, to) * above.rotation * link.rest;
        pose.local[link.joint].rotation = Inverse(above.rotation) * turned;
        above = {from, turned};
    }
    pose.Follow(links_[0].joint);
}
