/*
 * Holds health and protection by player name until the player can take them here. Take applies a
 * state at once to a player who can die and stores it for others, NoteHealth changes the health,
 * and HandOver later applies entries or drops them.
 */
#include "game/match/unseen_lives.h"

#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"

namespace {

bool IsComing(const Ref<IPlayerInGameplay>& player) {
    return !player || player->LifeState < PlayerLifeState::Alive;
}

}  // namespace

bool UnseenLives::Has(const std::string& name) const {
    const auto player = Gameplay::Current->FindPlayer(name);
    // IsComing is true for a missing player, so the right side has one to ask.
    return IsComing(player) || (!player->CanDie() && lives.contains(name));
}

void UnseenLives::NoteHealth(const std::string& name, int health) {
    const bool isStillToCount = lives.contains(name);  // though his life may have begun in this frame
    // A new entry starts as protected, so health alone never ends a protection.
    if (isStillToCount || Has(name)) lives[name].health = health;
}

void UnseenLives::Take(const FighterState& fighter) {
    const Life life{fighter.Health, fighter.IsProtected};
    const auto player = Gameplay::Current->FindPlayer(fighter.Name);
    if (player && player->CanDie()) return life.GiveTo(*player);
    lives[fighter.Name] = life;  // here he may lie dead still
    constexpr double longAgo = -100;
    if (fighter.Health > 0) Gameplay::Current->LastDeathTime[fighter.Name] = longAgo;
}

void UnseenLives::HandOver() {
    std::erase_if(lives, [](const auto& told) {
        const auto& [name, life] = told;
        const auto player = Gameplay::Current->FindPlayer(name);
        if (player && IsComing(player)) return false;
        // Missing, or past his coming but unable to die: an entry with health 0 goes, one with 40
        // stays for a later frame.
        if (!player || !player->CanDie()) return life.health < 1;  // his next life begins whole
        life.GiveTo(*player);
        return true;
    });
}

void UnseenLives::Life::GiveTo(IPlayerInGameplay& player) const {
    player.TakeFallDamage(health);
    if (!isProtected) player.EndSpawnProtection();
}
