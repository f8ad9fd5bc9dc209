/*
 * Plays the server for tests of the lobby's events. The methods that tell of a race or of rankings
 * fill a reply record, turn it into JSON and pass it to Receive under its network key. A race
 * takes its moments in seconds from the server's present time, with negative numbers for what is
 * past. Wait lets the game react before IsShown or Column reads the screen.
 */
#pragma once

#include "engine/canvas/button.h"
#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/lobby/lobby_panel.h"
#include "tests/game/lobby/lobby_test.h"

/// A lobby in which a race, rankings and a star road are on. The player is Lan.
class EventTest : public LobbyTest {
protected:
    EventTest() {
        LocalizeSystem::ParseSheet(ReadContent("Localized/items.txt"));
        // High enough for all notices of the lobby. NoticeChainTest goes down to 5 to leave out
        // the daily login, and to 4 to leave out the invitation to the race as well.
        player->CurrentCharacterLevel = 7;
        player->AV->SAI = 100003;
    }

    static bool IsShown(const std::string& control) { return bool(Player::Find(control)); }
    /// Time enough for what comes in and goes out.
    static void Wait(float seconds = 0.5f) { RunFrames(static_cast<int>(seconds * 20), 0.05f); }
    static DateTime After(double seconds) {
        return NetworkManager::GetServerTime() + TimeSpan::FromSeconds(seconds);
    }

    /// A race to 1000 points: seconds until it starts and ends.
    void KnowRace(double start, double end) {
        const auto date = [](double seconds) { return After(seconds).ToString("yyyy-MM-dd"); };
        const auto time = [](double seconds) {
            const auto moment = After(seconds);
            // The fraction of the second is sent too, so that a race can begin in half a second.
            // Adding a million keeps the leading zeros: 5000 microseconds become "1005000" and,
            // without the first digit, "005000".
            const auto part = moment.TimeOfDay().Microseconds() % 1'000'000;
            return Join(moment.ToString("HH:mm:ss"), ".", std::to_string(1'000'000 + part).substr(1));
        };
        RaceConfigReply info;
        info.lstConfigRaceDetail = {Share(RaceRecord{.raceType = RaceType::SCORE,
                                                     .pointTarget = 1000,
                                                     .dateStart = date(start),
                                                     .dateEnd = date(end),
                                                     .timeStart = time(start),
                                                     .timeEnd = time(end),
                                                     .feeJoin = 500})};
        // Places between the records get the prize of the record before them: place 3 gets 7000
        // like place 2, and places 5 to 10 get 300 like place 4.
        for (const auto& [place, gold] : {std::pair(1, 15000), {2, 7000}, {4, 300}}) {
            const PrizeRecord reward{.itemType = 7, .subType = 1, .unit = gold};
            info.lstConfig.push_back(Share(
                RacePrizesRecord{.rank = place, .raceType = RaceType::SCORE, .lstReward = {Share(reward)}}));
        }
        Receive(NetworkKey::RaceConfig, ToJson(info));
    }
    // An empty name means that the player has not joined. The reply carries no racers of an ended
    // race, so it also replaces a race result that the session held before.
    void TellRacer(const std::string& name) {
        RaceResultReply result;
        result.data->playerNameJoined = name;
        Receive(NetworkKey::RaceResult, ToJson(result));
    }
    static std::vector<Shared<RacerRecord>> Racers(const std::vector<std::pair<std::string, int>>& scores) {
        std::vector<Shared<RacerRecord>> racers;
        for (const auto& [name, score] : scores) {
            // The rank comes from the order of the list and not from the score: the size before
            // the insertion plus one, so the first racer has rank 1.
            racers.push_back(Share(RacerRecord{.rank = static_cast<int>(racers.size()) + 1,
                                               .characterID = 1,
                                               .characterName = name,
                                               .score = score}));
        }
        return racers;
    }
    void TellStandings(const std::vector<std::pair<std::string, int>>& scores) {
        RaceStandingsReply standings;
        standings.lstData = Racers(scores);
        Receive(NetworkKey::RaceStandings, ToJson(standings));
    }

    // Scores fall by one with each place, from 199 for the first. The own name appears only if its
    // place lies between 1 and the count.
    static std::vector<Shared<RankingPlaceRecord>> Ranked(int count, const std::string& own, int ownPlace) {
        std::vector<Shared<RankingPlaceRecord>> places;
        for (int place = 1; place <= count; ++place) {
            places.push_back(Share(
                RankingPlaceRecord{.rank = place,
                                   .characterID = 2,
                                   .characterName = place == ownPlace ? own : "P" + std::to_string(place),
                                   .score = 200 - place}));
        }
        return places;
    }
    void KnowRankings(int listed) {
        RankingConfigReply config;
        for (const auto period : {RankingPeriod::DAILY, RankingPeriod::WEEKLY, RankingPeriod::MONTHLY}) {
            config.lstConfigRankDetail.push_back(Share(RankingTimesRecord{
                .maxRank = listed, .rankType = period, .timeStart = "00:00", .timeEnd = "23:59"}));
            // Three periods with four categories each make twelve records, and each has a prize
            // for the first place only.
            for (int category = 0; category < 4; ++category) {
                const PrizeRecord reward{.itemType = 7, .subType = 2, .unit = 50};
                config.lstConfig.push_back(Share(RankingPrizesRecord{.rank = 1,
                                                                     .rankTop = category,
                                                                     .rankType = static_cast<int>(period),
                                                                     .lstReward = {Share(reward)}}));
            }
        }
        Receive(NetworkKey::RankingConfig, ToJson(config));
    }

    /// What the rows of a board say at this place below them, as far as they are seen.
    static std::string Column(const char* list, const char* what) {
        std::string all;
        Player::Find(list)->ForEachChild([&](Object& row) {
            // Hidden rows and rows without this part give null and are passed over, as are hidden
            // texts. A space follows each text, the last one too, so two rows read "Ada Lan ".
            const auto text = row.IsActive() ? row.Find(what) : nullptr;
            if (text && text->IsActive()) all += text->template Get<Text>()->text + " ";
        });
        return all;
    }
};
