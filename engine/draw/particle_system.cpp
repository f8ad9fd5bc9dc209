/*
 * Moves short-lived particles and draws each as one quad. LateUpdate ages, removes and moves the
 * present ones, then adds new ones from the burst and the rate while its time runs. With follows
 * they live in the object's space and Draw brings them into the world; otherwise Add does so once
 * at birth, and they stay behind when the object moves.
 */
#include "engine/draw/particle_system.h"

#include <numbers>

#include "engine/draw/quads.h"
#include "engine/time/time.h"

COMPONENT(ParticleSystem, texture, shines, burst, isEmitting, rate, seconds, loops, life, delay, radius,
          speed, spread, gravity, drag, size, endSize, color, endColor, turn, spin, stretch, isFlat, follows,
          Stop)

namespace {
constexpr float degree = std::numbers::pi_v<float> / 180;
}

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    particles_.clear();
    time_ = owed_ = 0;
}

void ParticleSystem::LateUpdate() {
    const float delta = Time::Delta();
    // The test also ages each particle, once a call.
    std::erase_if(particles_, [&](Particle& particle) { return (particle.age += delta) >= particle.life; });
    // Drag 2 and a step of 0.1 keep 0.8 of the velocity; the floor of 0 stops a long step from
    // turning it round.
    const float kept = std::max(0.f, 1 - drag * delta);
    for (auto& particle : particles_) {
        particle.velocity = particle.velocity * kept;
        particle.velocity.y -= gravity * delta;
        particle.place = particle.place + particle.velocity * delta;
        particle.turn += particle.spin * delta;
    }

    if (!isEmitting) return;
    const float before = time_ - delay;
    time_ += delta;
    const float now = time_ - delay;
    if (now < 0 || before >= seconds) return;
    // The step in which the delay runs out: with delay 1, going from 0.9 to 1.1 has before at -0.1
    // and now at 0.1.
    if (before <= 0) {
        for (int i = 0; i < burst; ++i) Add();
    }
    // Fractions wait for the next frame: 1.5 owed adds one particle and leaves 0.5.
    for (owed_ += rate * delta; owed_ >= 1; --owed_) Add();
    // Back to the delay, not to 0: it is waited for only once, and the next step finds before at 0
    // and bursts again.
    if (loops && now >= seconds) time_ = delay;
}

float ParticleSystem::Random() {
    seed_ = seed_ * 1664525 + 1013904223;
    // The upper 24 bits fit a float exactly, so the result runs from 0 to just below 1.
    return static_cast<float>(seed_ >> 8) / static_cast<float>(1 << 24);
}

// Within so many degrees from straight up.
Vec3 ParticleSystem::RandomWay(float degrees) {
    const float around = Random() * 2 * std::numbers::pi_v<float>;
    // Equal steps of the cosine cover equal areas of a sphere, so the ways don't crowd around
    // straight up.
    const float cosine = Mix(1, std::cos(degrees * degree), Random()), sine = std::sqrt(1 - cosine * cosine);
    return {sine * std::cos(around), cosine, sine * std::sin(around)};
}

void ParticleSystem::Add() {
    // The cube root fills the ball evenly: half the radius holds an eighth of the volume, and
    // 0.125 becomes 0.5.
    Particle particle{.place = RandomWay(180) * (radius * std::cbrt(Random())),
                      .velocity = RandomWay(spread) * Random(speed),
                      .age = 0,
                      .life = Random(life),
                      .size = Random(size),
                      .turn = Random(turn) * degree,
                      .spin = Random(spin) * degree};
    if (!follows) {
        const auto& [x, y, z, origin] = object->ToWorld();
        const auto toWorld = [&](Vec3 v) { return x * v.x + y * v.y + z * v.z; };
        particle.place = toWorld(particle.place) + origin;
        particle.velocity = toWorld(particle.velocity);
        particle.size *= Length(x);
    }
    particles_.push_back(particle);
}

void ParticleSystem::Draw(DrawList& list) {
    if (particles_.empty()) return;
    const auto& view = list.view;
    const auto place = follows ? object->ToWorld() : Matrix();
    const auto toWorld = [&](Vec3 v) { return place.x * v.x + place.y * v.y + place.z * v.z; };
    const Vec3 flatRight{1, 0, 0}, flatUp{0, 0, 1};
    const float scale = Length(place.x);
    auto* corners = list.AddQuads(*Quads::MaterialFor(texture), Count(), object->Position());
    for (const auto& particle : particles_) {
        const float share = particle.age / particle.life;
        const float half = particle.size * Mix(1, endSize, share) / 2 * scale;
        const float sine = std::sin(particle.turn) * half, cosine = std::cos(particle.turn) * half;
        const Vec3 &x = isFlat ? flatRight : view.right, &y = isFlat ? flatUp : view.up;
        Vec3 right = x * cosine - y * sine, up = x * sine + y * cosine;
        const Vec3 middle = toWorld(particle.place) + place.origin;
        if (stretch > 0) {
            const Vec3 flight = toWorld(particle.velocity);
            const float speedNow = Length(flight);
            // One that stands still has no direction to divide by and keeps its turned square.
            // Otherwise half size 0.1, speed 4 and stretch 0.5 reach 1.1 from the middle.
            if (speedNow > 0) {
                up = flight * ((half + speedNow * stretch / 2) / speedNow);
                right = Quads::Side(middle, flight, view.position, half * 2);
            }
        }
        Quads::Set(corners, middle, right, up, Quads::ToBytes(Mix(color, endColor, share), shines));
        corners += 4;
    }
}
