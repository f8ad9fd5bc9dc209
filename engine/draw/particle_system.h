#pragma once

#include "engine/draw/renderer.h"

/// Small pictures that fly. It begins anew each time that its object is activated. A pair of numbers is a
/// range.
class ParticleSystem : public Renderer {
public:
    Shared<Texture> texture;
    bool shines = true;  // adds light, else it covers

    int burst = 0;  // at once
    bool isEmitting = true;
    float rate = 0;     // a second, for so long
    float seconds = 1;  //
    bool loops = false;
    Vec2 life{0.5f, 0.5f};  // seconds of each
    float delay = 0;

    float radius = 0;  // of the ball in which they begin
    Vec2 speed{1, 1};
    float spread = 30;  // degrees from the object's up; 180: everywhere
    float gravity = 0;  // downwards
    float drag = 0;     // share of the speed that is lost in a second

    Vec2 size{0.1f, 0.1f};
    float endSize = 1;  // compared with its beginning
    Color color, endColor{1, 1, 1, 0};
    Vec2 turn;             // degrees at the beginning
    Vec2 spin;             // degrees a second
    float stretch = 0;     // longer in the direction of flight, seconds of it
    bool isFlat = false;   // lies on the ground instead of facing the eye
    bool follows = false;  // moves with its object

    /// Lets those that fly end and makes no more.
    void Stop() { time_ = seconds + delay; }
    int Count() const { return static_cast<int>(particles_.size()); }

    void Draw(DrawList& list) override;

private:
    struct Particle {
        Vec3 place, velocity;
        float age, life, size, turn, spin;
    };

    void OnEnabled() override;
    void LateUpdate() override;
    void Add();
    float Random();
    Vec3 RandomWay(float degrees);
    float Random(Vec2 range) { return Mix(range.x, range.y, Random()); }

    std::vector<Particle> particles_;
    float time_ = 0;
    float owed_ = 0;  // of the next one
    std::uint32_t seed_ = 1;
};
