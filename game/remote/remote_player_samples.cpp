// What the texts of another device say.

#include <span>

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/data/match_records.h"
#include "game/net/network_manager.h"
#include "game/remote/remote_player_controller.h"

using Site = PositionParseSite;

namespace {

// Throws on bad text. In a deed ReadSample catches that and keeps the sample; in the death count
// or the team it ends the message.
int ReadWhole(std::string_view text) {
    int number = 0;
    if (!ReadNumber(text, number)) throw std::invalid_argument(Join("'", text, "' is no whole number"));
    return number;
}

// A key may come as a number or as a name. The number is not checked against the enum: one that
// has no case ends in the default of ReadDeed.
SyncSpecialKey ReadKey(std::string_view text) {
    int number = 0;
    return ReadNumber(text, number) ? static_cast<SyncSpecialKey>(number)
                                    : CommonUtils::ParseEnum<SyncSpecialKey>(text);
}

bool ReadWord(std::string_view text) {
    if (text != "True" && text != "False") throw std::invalid_argument(Join("'", text, "' is neither"));
    return text == "True";
}

std::vector<Vec3> ReadVectors(std::span<const std::string_view> texts, Site site) {
    std::vector<Vec3> vectors;
    for (const auto text : texts) vectors.push_back(CommonUtils::ParseStringToVector3(text, site));
    return vectors;
}

}  // namespace

// A sample that cannot be read ends its message; those before it count.
void RemotePlayerController::EnqueueMoveSamples(const Shared<OtherPlayerMovedNews>& message, bool respawns) {
    if (LifeState == PlayerLifeState::Alive && !object->IsActive()) Appear();
    const bool wasEmpty = MoveSamples.empty();
    // Before the new samples are added, because it measures how much was still left to show when
    // this message came.
    if (HasSpawned && !respawns) KeepUp();
    const auto deeds = Parts(message->SP, '_', Empty::Kept);
    const auto rotations = Parts(message->R, '_', Empty::Kept);
    const auto motions = Parts(message->V, '_', Empty::Kept);
    int team = 0;
    for (std::size_t i = 0; i < deeds.size(); ++i) {
        const auto& sample =
            MoveSamples.emplace_back(ReadSample(deeds[i], rotations.at(i), motions.at(i), team));
        if (sample.TotalDead >= DeathCount) continue;
        FirebaseManager::LogError(
            "Total Dead", Join(Nickname, " syncOtherPlayerData.TotalDead: ", std::to_string(sample.TotalDead),
                               ". TotalDead: ", std::to_string(DeathCount)));
    }
    if (respawns) {
        // A copy, because Respawn clears the queue that the sample lies in.
        const auto first = MoveSamples.front();
        return Respawn(message->N, first.StandPosition, first.Rotation);
    }
    if (wasEmpty) {
        // Whoever stood still starts a new way now, at the time of the first sample. Whoever was
        // running keeps his clock, so the time he has gone on alone counts: with the clock at
        // 10.0, a way begun 0.1 seconds ago and a sample for 10.15, he is already two thirds
        // along.
        if (!IsMovingByVelocity) {
            SegmentStartTime = Time::RealNow();
            PlaybackClock = MoveSamples.front().SyncTime;
            spareTime = 0;
        }
        if (!HasSpawned) return;
        ApplyHeadVelocity();
        AdvancePlayback();
    }
    // The team is that of the last sample in the message. It is not believed as it stands: TeamId
    // stays until the answer comes, and OnTeamInfoRefreshed applies it.
    if (!HasSpawned || team == TeamId) return;
    FirebaseManager::LogMessage(Join(Nickname, ": TeamId before: ", std::to_string(TeamId),
                                     " - teamIdReceived: ", std::to_string(team)));
    NetworkManager::Instance->RequestPlayerInfo(Nickname,
                                                {this, &RemotePlayerController::OnTeamInfoRefreshed});
}

// A deed text holds position, time, death count and team, then perhaps a key and what belongs to
// it; a motion text holds velocity and aim. Velocity stays text because an empty one tells the
// playback that he rests. A sample that names no weapon gets the last one announced.
SyncOtherPlayerData RemotePlayerController::ReadSample(std::string_view deeds, std::string_view rotation,
                                                       std::string_view motion, int& team) {
    const auto fields = Parts(deeds, '&', Empty::Kept), motions = Parts(motion, '&', Empty::Kept);
    SyncOtherPlayerData sample{
        .SyncTime = CommonUtils::ParseFloat(fields.at(1)),
        .TotalDead = ReadWhole(fields.at(2)),
        .StandPosition = CommonUtils::ParseStringToVector3(
            fields[0], Site::RemotePlayerControllerReceiveNewMoveDataFromRealDevice1),
        .Rotation = CommonUtils::ParseStringToVector3(
            rotation, Site::RemotePlayerControllerReceiveNewMoveDataFromRealDevice2),
        .Velocity = std::string(motions.at(0)),
        .AimPosition = CommonUtils::ParseStringToVector3(
            motions.at(1), Site::RemotePlayerControllerReceiveNewMoveDataFromRealDevice3),
        .WeaponIndex = AnnouncedWeaponIndex,
    };
    team = ReadWhole(fields.at(3));
    try {
        if (fields.size() > 4) ReadDeed(sample, fields);
    } catch (const std::exception& error) {  // he is where he is, whatever he does there
        LogWarning(Join("what ", Nickname, " does cannot be read: ", error.what()));
        // ReadDeed sets the key before it reads the rest, so it has to be taken back here.
        sample.SpecialKey = SyncSpecialKey::None;
    }
    return sample;
}

void RemotePlayerController::ReadDeed(SyncOtherPlayerData& sample,
                                      const std::vector<std::string_view>& fields) {
    constexpr std::size_t first = 5;  // of what a deed says more
    // Needs at least five fields, which ReadSample has checked; with exactly five this is empty.
    const std::span more(fields.begin() + first, fields.end());
    switch (sample.SpecialKey = ReadKey(fields[4])) {
        case SyncSpecialKey::None:
            // Here the weapon index comes first and the latent flag second, so the case below can
            // read the index from the same place.
            sample.IsActiveSkillLatent = ReadWord(fields.at(first + 1));
            [[fallthrough]];
        case SyncSpecialKey::Position_Change_Weapon:
            sample.WeaponIndex = AnnouncedWeaponIndex = ReadWhole(fields.at(first));
            break;
        case SyncSpecialKey::Position_Spin_Start:
            sample.SpinAngle = CommonUtils::ParseFloat(fields.at(first));
            break;
        case SyncSpecialKey::Position_Shoot: {
            constexpr std::size_t mostBullets = 30;  // of a shot
            if (more.size() > mostBullets + 1) throw std::invalid_argument("a shot of too many bullets");
            // The id of the last bullet closes the list, after one direction for each bullet.
            // Three directions and the id 12 give 12 - 3 + 1 = 10, so the shot has the bullets 10,
            // 11 and 12.
            const std::int64_t lastId = ReadWhole(more.empty() ? "" : more.back());
            sample.ShootForwards = ReadVectors(more.first(more.size() - 1),
                                               Site::RemotePlayerControllerReceiveNewMoveDataFromRealDevice4);
            sample.StartBulletSpawnedID = static_cast<int>(lastId - std::ssize(sample.ShootForwards) + 1);
            break;
        }
        case SyncSpecialKey::Position_Reload_Ammo:
            sample.ReloadTime = CommonUtils::ParseFloat(fields.at(first));
            break;
        case SyncSpecialKey::Position_Guardian_Use_Skill_MachineHeal:
            sample.ShootForwards =
                ReadVectors(more, Site::RemotePlayerControllerReceiveNewMoveDataFromRealDevice5);
            break;
        case SyncSpecialKey::Position_Assassin_Use_Skill_Snare:
            sample.ShootForwards =
                ReadVectors(more, Site::RemotePlayerControllerReceiveNewMoveDataFromRealDevice6);
            break;
        case SyncSpecialKey::Position_Assassin_Enable_Skill_Latent:
            // Takes effect as the message is read, not when the sample is played, and replaces the
            // usual range from the skill data.
            LatentRange = CommonUtils::ParseFloat(fields.at(first));
            break;
        default:
            break;
    }
}

// ---- He has another team than he had

void RemotePlayerController::OnTeamInfoRefreshed(int, int result, const std::string& name) {
    if (result != 0 || name != Nickname) return;
    // The team comes from PlayerData, not from this answer's arguments. The log below follows it,
    // so that it shows the new TeamId.
    ApplyTeamLook();
    FirebaseManager::LogErrorWithKey("Wrong team id", "Wrong team id (1)",
                                     Join(Nickname, ": TeamId after: ", std::to_string(TeamId)), "", 1);
}
