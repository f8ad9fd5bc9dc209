/*
 * Gathers moments of the hero's movement and actions into one batch and sends the batch to the
 * server. Recording fills the batch, and the steady call of SendWhenDue empties it once the
 * configured time has passed; a sample marked SentNow empties it at once during play. When nothing
 * was sent for long enough, a sample is made just to be heard.
 */
#include "game/player/move_reporter.h"

#include "engine/time/time.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"

COMPONENT(MoveReporter)

void MoveReporter::OnCreated() { hero = object->Get<LocalPlayerController>(); }

void MoveReporter::RecordMoveSample(Urgency urgency, std::string_view parts) {
    constexpr double leastInterval = 0.05;
    const double now = Time::Now();
    if (urgency == Urgency::Usual && !samples.IsEmpty() && now - lastSampleTime < leastInterval) return;
    std::string usual;
    // Without a special key the caller's parts are replaced by the weapon slot and the latent
    // flag. The text lives outside the block because parts only views it until Add has copied it.
    if (specialKey == SyncSpecialKey::None) {
        const int slot = hero->CurrentWeapon ? hero->CurrentWeapon->WeaponIndex : 0;
        parts = usual = Join("&", std::to_string(slot), "&", hero->IsLatent ? "True" : "False");
    }
    const auto camera = CameraFollowPlayer::Instance;
    samples.Add({
        .position = object->Position(),
        .facing = hero->FacingAngles(),
        .aimPoint = camera ? camera->aimPoint->Position() : Vec3(),
        .velocity = hero->IsMoving() || hero->isJumping ? std::optional(hero->Velocity()) : std::nullopt,
        .matchClock = Gameplay::Current->MatchClock,
        .deaths = hero->deathCount,
        .team = hero->TeamId,
        .key = static_cast<int>(specialKey),
        .parts = parts,
    });
    lastSampleTime = now;
    if (urgency == Urgency::SentNow && Gameplay::Current->IsPlaying()) FlushMoveSamples();
}

void MoveReporter::RecordAction(SyncSpecialKey key, Urgency urgency, std::string_view parts) {
    // The key holds for this one sample, then a longer-lasting one comes back.
    const auto before = std::exchange(specialKey, key);
    RecordMoveSample(urgency, parts);
    specialKey = before;
}

void MoveReporter::SendWhenDue() {
    if (samples.IsEmpty()) {
        // Outside play this sample is kept, and the else branch sends it later.
        if (IsLate()) RecordMoveSample(Urgency::SentNow);
    } else if (Time::Now() - lastSampleSendTime >= RemoteConfigManager::Config->DTSMDTS) {
        FlushMoveSamples();
    }
}

bool MoveReporter::IsLate() const {
    return Time::Now() - lastSampleSendTime >= RemoteConfigManager::Config->DTSMDTSWO;
}

void MoveReporter::FlushMoveSamples() {
    lastSampleSendTime = Time::Now();
    NetworkManager::Instance->SendDataToServer(NetworkKey::MoveSamples, samples.Take(object->Position()),
                                               nullptr, 5, 1);
}

void MoveReporter::MarkMoveStart() { lastSampleSendTime = Time::Now(); }

void MoveReporter::Clear() {
    samples.Clear();
    lastSampleSendTime = 0;
}
