/*
 * Fills a request table with the deeds of a match, pairing each network key with the method of
 * Match that takes it. Nothing is carried out here. A new kind of deed needs a line here besides
 * its method.
 */
#include "game/data/match_records.h"
#include "game/data/skill_records.h"
#include "server/match.h"

// The pointers to members name no particular match; which one is meant is settled when a deed is
// called.
void AddDeeds(RequestTable& requests) {
    requests.AddDeed(NetworkKey::MoveSamples, &Match::Move);
    requests.AddDeed(NetworkKey::Fire, &Match::Fire);
    requests.AddDeed(NetworkKey::BulletHitObstacle, &Match::HitObstacle);
    requests.AddDeed(NetworkKey::SwitchWeapon, &Match::SwitchWeapon);
    requests.AddDeed(NetworkKey::ReloadWeapon, &Match::Reload);
    requests.AddDeed(NetworkKey::HitPlayer, &Match::HitPlayer);
    requests.AddDeed(NetworkKey::Fall, &Match::Fall);
    requests.AddDeed(NetworkKey::UseSkill, &Match::UseSkill);
    requests.AddDeed(NetworkKey::UseItem, &Match::UseItem);
    requests.AddDeed(NetworkKey::PlaceMachineHeal, &Match::PlaceMachine);
    requests.AddDeed(NetworkKey::AskMachineHeal, &Match::AskMachine);
    requests.AddDeed(NetworkKey::HitMachineHeal, &Match::HitMachine);
    requests.AddDeed(NetworkKey::PlaceSnare, &Match::PlaceSnare);
    requests.AddDeed(NetworkKey::RemoveSnare, &Match::RemoveSnare);
    requests.AddDeed(NetworkKey::AssistOrRevenge, &Match::Ignore);
}
