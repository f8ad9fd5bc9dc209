#pragma once

#include <map>
#include <string>
#include <unordered_map>

#include "game/data/protocol_enumerations.h"
#include "tests/hud_player.h"

class BotController;

/// A trial match with the game's own tables: nine bots and somebody who plays as people do.
class WholeMatch {
public:
    /// The level is that of the player, which decides how good the bots are.
    WholeMatch(ClassType playerClass, int level, int mapIndex = 0, GameMode mode = GameMode::TEAM_DEATH);
    ~WholeMatch();

    /// After one match the next one may come.
    void WaitForBegin();

    /// False once the match is over.
    bool RunFrame(float seconds = 1 / 60.f);
    void RunToEnd() {
        while (RunFrame()) {
        }
    }

    // What it was like
    bool hasBegun = false;
    float seconds = 0;
    float firstHit = 0;
    float longestStand = 0;      // of a living bot on one spot, without an enemy
    std::string longestStander;  // and where
    int FirstScore() const;
    int SecondScore() const;
    std::map<SubItemType, int> kills;  // by weapon

    /// How long the bots of a class were alive, stood without an enemy, and had a wall before them then.
    struct Life {
        float seconds = 0, idle = 0, atWall = 0;
    };
    std::map<ClassType, Life> lives;

private:
    void WatchBots(float seconds);
    void WatchLife(const BotController& bot, float seconds);

    struct Stand {
        Vec3 place;
        float seconds = 0;
    };
    std::unordered_map<std::string, Stand> stands_;
    HudPlayer player_;
};
