/*
 * While a match is being played, lists the living enemies that are in range and in plain view of
 * the bot, marks the most rewarding ones and then wakes its brain. Scan builds the list anew and
 * the two finders merely read it, so a pointer they return holds only until the next scan.
 */
#include "game/bots/player_detector.h"

#include "engine/physics/physics.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_controller.h"
#include "game/match/gameplay.h"

COMPONENT(PlayerDetector, botController, detection_range, BlockSightLayers)

void PlayerDetector::OnCreated() { brain = object->Get<BotBrain>(); }

void PlayerDetector::Update() {
    if (!Gameplay::Current->IsPlaying()) return;
    Scan(botController->CenterPosition(), botController->TeamId);
    brain->OnEnemiesScanned();
}

void PlayerDetector::Scan(Vec3 eye, int team) {
    VisibleEnemies.clear();
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player->LifeState != PlayerLifeState::Alive || player->IsLatent) continue;
        if (player->TeamId == team) continue;
        const Vec3 place = player->CenterPosition();
        const Vec3 way = place - eye;
        // Written as a negation so that a distance that is not a number is dropped too. The height
        // counts here, but not in the ranking.
        if (!(Length(way) <= detection_range)) continue;
        if (Physics::CastLine(eye, place, {.layers = BlockSightLayers})) continue;
        VisibleEnemies.push_back({
            .Hp = player->Hp,
            .HpPercent = player->Hp / static_cast<float>(player->MaxHp) * 100,
            .FlatDistance = Length(Level(way)),
            .Position = place,
        });
    }
    Rank();
}

// The nearest one counts most, then the weakest.
void PlayerDetector::Rank() {
    if (VisibleEnemies.empty()) return;
    // Each new entry starts at 0, so the nearest gets 2, the weakest 1, and one who is both 3.
    std::ranges::min_element(VisibleEnemies, {}, &PerceivedEnemy::FlatDistance)->Score += 2;
    std::ranges::min_element(VisibleEnemies, {}, &PerceivedEnemy::HpPercent)->Score += 1;
}

const PerceivedEnemy* PlayerDetector::FindNearestEnemy() const {
    const auto nearest = std::ranges::min_element(VisibleEnemies, {}, &PerceivedEnemy::FlatDistance);
    return nearest == VisibleEnemies.end() ? nullptr : &*nearest;
}

const PerceivedEnemy* PlayerDetector::FindBestEnemy() const {
    const auto best = std::ranges::max_element(VisibleEnemies, {}, &PerceivedEnemy::Score);
    return best == VisibleEnemies.end() ? nullptr : &*best;
}
