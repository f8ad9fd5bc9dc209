/*
 * Measures some meshes anew each frame and outlines them with two lines. LateUpdate collects the
 * lowest and highest world coordinates of all vertices, then BoxLine and BallLine turn them into
 * points.
 */
#include "game/devtools/get_bounds.h"

#include <limits>
#include <numbers>

COMPONENT(GetBounds, renderers, drawBounds, box, ball)

namespace {

// One line that passes along every edge.
std::vector<Vec3> BoxLine(Vec3 low, Vec3 high) {
    std::vector<Vec3> line;
    // Bit 1 of a corner picks x, bit 2 z and bit 4 y: corner 5 is high x, high y, low z. The 16
    // points make 15 strokes, as 3 of the 12 edges are passed twice to keep the line unbroken.
    for (const int corner : {0, 1, 3, 2, 0, 4, 5, 7, 6, 4, 5, 1, 3, 7, 6, 2})
        line.push_back(
            {corner & 1 ? high.x : low.x, corner & 4 ? high.y : low.y, corner & 2 ? high.z : low.z});
    return line;
}

// Three circles, the second and third after a quarter of the first.
std::vector<Vec3> BallLine(Vec3 middle, float radius) {
    constexpr int quarter = 8;
    std::vector<Vec3> line;
    const auto draw = [&](Vec3 from, Vec3 to, int quarters) {
        for (int i = 0; i <= quarter * quarters; ++i) {
            const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 2 / quarter;
            line.push_back(middle + (from * std::cos(angle) + to * std::sin(angle)) * radius);
        }
    };
    // Five quarters end at the second direction, where the next circle begins, so no stroke cuts
    // through the ball. The last circle needs only four to close.
    draw({1, 0, 0}, {0, 1, 0}, 5);
    draw({0, 1, 0}, {0, 0, 1}, 5);
    draw({0, 0, 1}, {1, 0, 0}, 4);
    return line;
}

}  // namespace

void GetBounds::LateUpdate() {
    // Cleared before the check, so that the lines vanish once drawBounds is off.
    box->points.clear();
    ball->points.clear();
    if (!drawBounds || renderers.empty()) return;
    constexpr float most = std::numeric_limits<float>::max();
    // Starts inside out, so the first vertex replaces both ends.
    Vec3 low{most, most, most}, high = -low;
    for (const auto& renderer : renderers) {
        for (const auto& vertex : renderer->mesh->data.vertices) {
            const Vec3 point = renderer->object->ToWorld(vertex.position);
            for (const auto axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
                low.*axis = std::min(low.*axis, point.*axis);
                high.*axis = std::max(high.*axis, point.*axis);
            }
        }
    }
    box->points = BoxLine(low, high);
    // The radius is fixed and does not grow with the box.
    ball->points = BallLine(low + (high - low) * 0.5f, 0.3f);
}
