/*
 * Picks places on the map for bots at random: single points for patrols, and the whole set of
 * points of one area for a team's snipers. Empty lists give nothing.
 */
#include "game/bots/patrol_setup.h"

#include "engine/data/random.h"
#include "engine/log/log.h"

COMPONENT(GuardArea, Global, Team, GuardPoints)
COMPONENT(PatrolSetup, GlobalPatrolPoints, SniperPoint)

namespace {

template <class T>
const T& AnyOf(const std::vector<T>& list) {
    // The list must not be empty; the callers check that first.
    return list[Random::Between(0, static_cast<int>(list.size()))];
}

}  // namespace

Ref<Object> PatrolSetup::GetRandomGlobalPoint() const {
    if (!GlobalPatrolPoints.empty()) return AnyOf(GlobalPatrolPoints);
    LogWarning("GlobalPatrolPoint list is empty!");
    return nullptr;
}

Ref<Object> PatrolSetup::GetNextGlobalPoint(const Ref<Object>& current) const {
    // A copy, so that leaving out the current place does not change the map's own list.
    auto others = GlobalPatrolPoints;
    // A lone place is kept and given again.
    if (others.size() > 1) std::erase(others, current);
    return others.empty() ? nullptr : AnyOf(others);
}

PatrolSetup::Places PatrolSetup::GetSniperGuardPoints(int team) const {
    if (SniperPoint.empty()) LogWarning("SniperPoint list is empty!");
    auto areas = SniperPoint;
    std::erase_if(areas, [&](const auto& area) { return area->Team != team || area->Global; });
    return areas.empty() ? Places() : AnyOf(areas)->GuardPoints;
}
