#pragma once

#include "engine/object/object.h"

/// Where a bot with a sniper rifle waits for others.
class GuardArea : public Component {
public:
    bool Global = false;  // such an area is not for snipers
    int Team = 0;
    std::vector<Ref<Object>> GuardPoints;
};

/// The places of a map that bots walk between.
class PatrolSetup : public Component {
public:
    using Places = std::vector<Ref<Object>>;

    static inline Ref<PatrolSetup> Instance;

    /// None on a map without such places.
    Ref<Object> GetRandomGlobalPoint() const;
    /// Another one than the last, if there is another one.
    Ref<Object> GetNextGlobalPoint(const Ref<Object>& current) const;
    /// Those of one of the team's areas; none when it has no area.
    Places GetSniperGuardPoints(int team) const;

private:
    void OnCreated() override { Instance = this; }

    Places GlobalPatrolPoints;
    std::vector<Ref<GuardArea>> SniperPoint;
};
