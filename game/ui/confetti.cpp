/*
 * Throws paper from both lower corners and lets it sink. OnEnabled rolls the random values of each
 * piece, and Update just advances the time. Draw works out places and turns afresh from that time,
 * so no position is kept between frames.
 */
#include "game/ui/confetti.h"

#include "engine/data/random.h"
#include "engine/time/time.h"

COMPONENT(Confetti, colors, count, seconds)

void Confetti::OnEnabled() {
    time = 0;
    pieces.clear();
    for (int i = 0; i < count; ++i) {
        // Neighbours fly from opposite corners, so i / 2 gives both sides the same colours: pieces
        // 0 and 1 share one, 2 and 3 the next.
        pieces.push_back({.speed = {Random::Between(0.1f, 1.4f), Random::Between(0.7f, 2.2f)},
                          .size = Random::Between(18.f, 38.f),
                          .phase = Random::Between(0.f, 6.28f),
                          .spin = Random::Between(2.f, 6.f),
                          .color = colors[i / 2 % colors.size()]});
    }
}

void Confetti::Update() { time += Time::Delta(); }

// Air slows the paper down until it sinks evenly. Speeds are parts of the height a second.
void Confetti::Draw(CanvasPainter& painter) const {
    if (time > seconds) return;
    constexpr float drag = 1.7f, sinking = 0.24f;
    // The way made by a starting speed of 1 under drag: about 0.48 after one second, and never
    // more than 1 / 1.7.
    const float flown = (1 - std::exp(-drag * time)) / drag;
    const auto& rect = painter.rect;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto& [speed, size, phase, spin, color] = pieces[i];
        const float sway = std::sin(phase + time * 2) * 0.02f * time;
        const float away = (speed.x * flown + sway) * rect.height;
        const float x = i % 2 ? rect.xMin + away : rect.XMax() - away;
        // Climbs at speed.y at first and ends up falling at the sinking speed.
        const float y = rect.yMin + ((speed.y + sinking) * flown - sinking * time) * rect.height;
        if (y < rect.yMin - size) continue;

        const float flip = std::cos(phase + time * spin), angle = phase + time * spin * 0.3f;
        const float light = flip > 0 ? 1 : 0.8f;  // the other side
        auto quad = painter.Place({x, y, size, size * 0.6f}, color * Color{light, light, light});
        // Copies, because each turned axis needs both old ones.
        const Vec2 right = quad.right, up = quad.up;
        quad.right = right * std::cos(angle) + up * std::sin(angle);
        quad.up = up * std::cos(angle) - right * std::sin(angle);
        // Seen edge-on, a piece keeps 15 % of its height instead of vanishing.
        quad.halfSize.y *= std::max(std::abs(flip), 0.15f);
        const float corner = std::min(quad.halfSize.x, quad.halfSize.y) * 0.3f;
        quad.corners = {corner, corner, corner, corner};
        painter.Add(quad);
    }
}
