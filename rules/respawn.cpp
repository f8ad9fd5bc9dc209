/*
 * Rates each place by its nearest enemy, up to 28 metres, and takes the best. The search goes
 * round from a random place and only a better one replaces the first, so equally good places take
 * turns by chance. There must be at least one place.
 */
#include "rules/respawn.h"

#include <algorithm>

#include "engine/data/random.h"

int ChooseSpawnPlace(const std::vector<Vec3>& places, int team, const std::vector<LivingPlayer>& players,
                     const std::function<bool(Vec3, Vec3)>& sees) {
    constexpr float room = 1.5f, safe = 28, worthOfAWall = 8;  // metres
    constexpr Vec3 chest{0, 1, 0};
    const auto safety = [&](Vec3 place) {
        float nearest = safe;
        for (const auto& player : players) {
            const float distance = Length(player.position - place);
            if (player.team == team && distance < room) return 0.f;
            // An enemy no nearer than the worst so far can't lower the result, so `sees` isn't
            // asked.
            if (player.team == team || distance >= nearest) continue;
            const bool isSeen = sees(player.position + chest, place + chest);
            // An enemy 10 metres away counts as 10 in sight, but as 18 behind a wall.
            nearest = std::min(nearest, distance + (isSeen ? 0 : worthOfAWall));
        }
        return nearest;
    };
    const int count = static_cast<int>(places.size()), first = Random::Between(0, count);
    int best = first;
    float most = -1;
    for (int i = first; i < first + count; ++i) {
        const float here = safety(places[i % count]);
        if (here > most) best = i % count, most = here;
    }
    return best;
}
