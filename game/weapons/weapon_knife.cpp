/*
 * Strikes enemies during a dash. It is made to be called again with the same list, which holds
 * those who are already dealt with.
 */
#include "game/weapons/weapon_knife.h"

#include "engine/physics/physics.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"

COMPONENT(WeaponKnife)

void WeaponKnife::DashAttack(std::vector<Ref<IPlayerInGameplay>>& ignored) {
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player == owner || player->LifeState != PlayerLifeState::Alive) continue;
        if (std::ranges::find(ignored, player) != ignored.end()) continue;
        const bool isEnemy = player->TeamId != owner->TeamId;
        const bool isMet = Reaches(player) && !FindCover(player->CenterPosition());
        if (isEnemy && !isMet) continue;  // perhaps in a later frame
        if (isEnemy) TellHit(*player, HitKind::BySpurt);
        // Teammates are listed without being struck, which spares them the tests in later frames.
        ignored.push_back(player);
    }
}
