/*
 * Moves its object smoothly to what is to be looked at: a point towards the first touch, or else
 * the camera with glances aside.
 */
#include "game/player/gaze.h"

#include "engine/data/random.h"
#include "engine/draw/camera.h"
#include "engine/input/touches.h"
#include "engine/time/time.h"

COMPONENT(Gaze, reach)

void Gaze::Update() {
    // Independent of the frame rate: 0.1 s covers about 45% of the way to a resting goal, in one
    // frame or in ten.
    const float share = 1 - std::exp(-6 * Time::Delta());
    object->SetPosition(Mix(object->Position(), Wanted(), share));
}

Vec3 Gaze::Wanted() {
    const auto eye = Camera::Main();
    if (!eye) return object->Position();
    const Vec3 player = eye->object->Position();
    if (const auto& touches = Touches::All(); !touches.empty())
        return player + eye->DirectionThrough(touches[0].position) * 2;  // between the two
    secondsLeft -= Time::Delta();
    if (secondsLeft <= 0) {
        const bool looksAway = glance == Vec3();
        const Vec2 aside = Random::InUnitCircle() * reach;
        // Glances aside and looks at the camera by turns.
        glance = looksAway ? Vec3{aside.x, aside.y / 3, 0} : Vec3();
        secondsLeft = looksAway ? Random::Between(0.6f, 1.6f) : Random::Between(2.f, 5.f);
    }
    return player + glance;
}
