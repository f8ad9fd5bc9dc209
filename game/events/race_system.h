#pragma once

#include "engine/object/object.h"
#include "game/common/game_event.h"
#include "game/data/ranking_records.h"
#include "game/net/reply_handlers.h"

ENUM(RacePhase, REST_TO_SCORE, SCORE_RUNNING)

/// The payload of Rank_Change: what has changed in the race, and by how much.
struct RankChangeNotice {
    GameEvent noticeType = GameEvent::Rank_Change_Up;
    int value = 0;      // the new place, or a difference in points
    int aboveRank = 0;  // the place to reach next
};

/// What the server has told of the race, and the way into it. Lives as long as the program. Nothing here runs
/// by itself: phase and time are those of the last UpdateCountdown.
class RaceSystem : public Component {
public:
    /// Hears of the key that was answered last, 0 or -1, and a text.
    using RaceStandingsCallback = NetworkMessageHandler;

    static inline Ref<RaceSystem> Instance;
    static constexpr int openingLevel = 5;  // of the hero

    bool isRaceClosed = false;
    bool isJoined = false;   // by a character of the account
    std::string joinedName;  // which one: the race belongs to it alone
    RacePhase currentPhase = RacePhase::REST_TO_SCORE;
    RaceType currentRaceType = RaceType::WINNER;
    TimeSpan timeRemaining;  // until the start, then until the end
    int targetPoint = 0;
    std::string timeStart;
    std::string timeEnd;
    int feeJoinRace = 0;
    int myRank = 0;
    std::vector<Shared<RacerRecord>> standings;
    RankingConfigReply::PlaceRewards rewardTiers;
    bool isReminderOff = false;  // the player wants no more invitations in this run
    int reminderShownCount = 0;
    bool showIndicator = true;
    bool needRefresh = true;
    std::vector<RaceStandingsCallback> raceInfoCallbacks;
    RaceStandingsCallback standingsCallback;
    int pendingRequests = 0;

    /// Fetches the race, the result of the last one, and the standings if the player is in it. The callback
    /// hears once that all is there, or that something has failed.
    void RequestRaceInfo(const RaceStandingsCallback& callback);
    /// The callback hears of these and of all that are asked for later without one, also when they fail.
    void RequestStandings(const RaceStandingsCallback& callback);
    /// For those who only want to hear of changes: asks if the race runs for the current character.
    static void FollowOwnRace();
    /// Also true when the server did not tell of it: in both cases it is to be asked for anew.
    bool HasRaceEnded() const;
    void UpdateCountdown();
    /// For the fee, or at once to the board when somebody of the account has joined.
    void JoinRace();

    /// Hears of all that is asked about the race.
    void OnRaceReply(int key, int resultCode, const std::string& json);
    void OnJoinReply(int key, int resultCode);

private:
    void OnCreated() override;
    void OnDestroyed() override { Instance = nullptr; }

    bool IsOwnRaceRunning() const;
    void AnswerRaceInfo(int key, int resultCode);
    void ApplyRaceInfo();
    void ApplyRaceResult();
    void ApplyStandings(int key, int resultCode, const std::string& json);
    void RaiseRankNotice(int lastShown, int rank, const std::vector<Shared<RacerRecord>>& list) const;

    DateTime knownStart;     // of the race that the lobby's dot tells of
    bool hasFailed = false;  // so that nobody knows whether the player has joined
};
