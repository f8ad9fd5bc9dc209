// Whole games without windows play zones, flags and fights in turn, as people do who want to win.
//     teams [matches = 6] [players = 10] [milliseconds one way, at most = 60] [number: much the same again]
//           [how fast time goes by for all of them = 4]
// Tells of each match how it went: whether one team has no chance, how long it lasts, and how many lives
// began inside a friend or before an enemy.

#include "engine/data/random.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/match/match_layers.h"
#include "game/player/local_player_controller.h"
#include "rules/game_modes.h"
#include "tests/hud_player.h"
#include "tools/fellow/fellow.h"
#include "tools/lines/fork.h"

namespace {

/// Of one match, by all players.
struct Tally {
    std::atomic<int> lives, insideFriends, beforeEnemies;
};

Tally* tally;

}  // namespace

class Teamer : public Fellow {
public:
    /// Beginners may play everything.
    static void MakeContent(const std::string& content) {
        Journey::MakeContent(content, {{"game_modes.csv", ",[35],1_", ",1,1_"}});
    }

protected:
    Teamer() { losesNoTime_ = true; }

    void Play() {
        EnterAs(Format("Teamer{0}", number));
        for (int match = 1; match <= rounds; ++match) {
            MeetAtHome();
            constexpr GameMode modes[]{GameMode::TEAM_DEATH, GameMode::CONTENTION, GameMode::OCCUPY};
            FindMatch(modes[(match + seed) % 3]);
            Fight();
            Meet();
            if (number == 0) Tell(match);
        }
    }

private:
    void FindMatch(GameMode mode) {
        SaveLoadData::Data.LastGameModePlay = mode;
        TapIfThere("LobbyPanel/Battle");
        if (!Wait(120, CanAct)) Report("does not come into the match");
        UserSettingManager::Current->EnableAutoShoot = UserSettingData::EnableAutoShoot_Off;
        GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    }

    static bool CanAct() {
        const auto& hero = Gameplay::Current->LocalPlayer;
        return Gameplay::Current->IsPlaying() && hero && hero->LifeState == PlayerLifeState::Alive &&
               !IsBusy();
    }

    void Fight() {
        HudPlayer hands;
        double last = seconds_, nextChoice = 0;
        std::optional<Vec3> place, step;
        bool hasLived = true;  // all begin at places of their own
        while (Gameplay::Current->State == GameplayState::Playing) {
            const auto passed = static_cast<float>(seconds_ - std::exchange(last, seconds_));
            NoteScores();
            const bool lives = CanAct();
            if (lives && !hasLived) JudgeBegin();
            hasLived = lives;
            if (lives) {
                const bool chooses = seconds_ > nextChoice;
                if (chooses) {
                    place = ChoosePlace();
                    nextChoice = seconds_ + 12;
                }
                if (place && (chooses || Length(Level(*step - Here())) < 1)) step = *place + StepAside();
                hands.Play(passed, step);
            } else {
                hands.Rest();
                TapIfThere("ReconnectPopup/Again");
            }
            WaitOneFrame();
        }
        hands.Rest();
    }

    static Vec3 Here() { return Gameplay::Current->LocalPlayer->object->Position(); }
    /// Nobody stands still where he may be shot.
    static Vec3 StepAside() {
        const Vec2 way = Random::InUnitCircle() * 2;
        return {way.x, 0, way.y};
    }

    /// The zone, or a near flag that is not theirs; none where kills count.
    std::optional<Vec3> ChoosePlace() {
        const auto& map = *MapInfo::Instance;
        const auto kind = GoalOf(AppState::CurrentGameMode);
        if (kind == Goal::Kills) return {};
        if (kind == Goal::Zone) return map.contentionPosition;
        float least = std::numeric_limits<float>::max();
        Vec3 best;
        for (int i = 0; i < RemoteConfigManager::Config->NZCO; ++i) {
            constexpr float detour = 25;  // metres, for one that is not
            const bool isOurs = map.GetOccupyPoint(i)->ZoneState == Gameplay::Current->LocalTeamId;
            const Vec3 flag = map.GetOccupyPosition(i);
            const float way = Length(flag - Here()) + static_cast<float>(Below(20)) + (isOurs ? detour : 0);
            if (way < least) best = flag;
            least = std::min(way, least);
        }
        return best;
    }

    // ---- How it went

    static void JudgeBegin() {
        constexpr float inside = 0.7f, near = 15;
        const auto& hero = *Gameplay::Current->LocalPlayer;
        bool isInside = false, isSeen = false;
        for (const auto& [name, player] : Gameplay::Current->Players) {
            if (!player || player->IsLocal() || player->LifeState != PlayerLifeState::Alive) continue;
            const float distance = Length(player->RootTransform()->Position() - Here());
            if (player->TeamId == hero.TeamId) {
                isInside |= distance < inside;
            } else if (distance < near) {
                isSeen |= !Physics::CastLine(player->CenterPosition(), hero.CenterPosition(),
                                             {.layers = MaskOf(MatchLayer::Ground)});
            }
        }
        ++tally->lives;
        tally->insideFriends += isInside;
        tally->beforeEnemies += isSeen;
    }

    void NoteScores() {
        const auto& match = *Gameplay::Current;
        const auto scoring = ScoringOf(AppState::CurrentGameMode, *RemoteConfigManager::Config);
        story_ = Format("{0} on map {1}: {2}:{3} after {4} s", NameOf(AppState::CurrentGameMode),
                        AppState::MapIndex, scoring.Shown(match.TeamScore1), scoring.Shown(match.TeamScore2),
                        static_cast<int>(match.MatchClock));
    }

    void Tell(int match) const {
        std::printf("match %d, %s; %d lives later, %d inside a friend, %d before an enemy\n", match,
                    story_.c_str(), tally->lives.exchange(0), tally->insideFriends.exchange(0),
                    tally->beforeEnemies.exchange(0));
        std::fflush(stdout);
    }

    std::string story_;
};

TEST_F(Teamer, Plays) { Play(); }

int main(int count, char** words) {
    Fellow::rounds = 6, Fellow::players = 10, Fellow::latest = 60, Fellow::speed = 4;
    Fellow::ReadWords(count, words);
    tally = ShareWithForks<Tally>();
    return Fellow::PlayTogether(Teamer::MakeContent) > 0;
}
