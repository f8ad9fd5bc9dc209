#pragma once

#include "engine/physics/collider.h"

class BotBrain;
class BotController;

/// An enemy as a bot saw it last.
struct PerceivedEnemy {
    int Score = 0;  // how much it is worth a shot
    float Hp = 0;
    float HpPercent = 0;
    float FlatDistance = 0;  // without the height
    Vec3 Position;           // of its middle
};

/// The eyes of a bot. They look everywhere at once, but not through walls.
class PlayerDetector : public Component {
public:
    static constexpr int order = -1;  // before the bot thinks

    /// Looks from here for the enemies of a team.
    void Scan(Vec3 eye, int team);
    /// The first of several that are equally near, or equally good; none: nobody is in sight.
    const PerceivedEnemy* FindNearestEnemy() const;
    const PerceivedEnemy* FindBestEnemy() const;

    std::vector<PerceivedEnemy> VisibleEnemies;
    LayerMask BlockSightLayers = 0;

private:
    void OnCreated() override;
    void Update() override;
    void Rank();

    Ref<BotController> botController;
    Ref<BotBrain> brain;
    float detection_range = 100;
};
