// Plays whole matches at every level of the bots and prints how they went, without a window:
//     matches [matches at each level = 10] [only this level, 0: all] [map = 0, as the trial counts them]

#include <cstdio>
#include <cstdlib>

#include "engine/application.h"
#include "engine/data/content_file.h"
#include "engine/log/log.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/net/network_manager.h"
#include "tests/whole_match.h"

int main(int count, char** arguments) {
    const int matches = count > 1 ? std::atoi(arguments[1]) : 10;
    const int onlyLevel = count > 2 ? std::atoi(arguments[2]) : 0;
    const int map = count > 3 ? std::atoi(arguments[3]) : 0;
    const auto config = RemoteConfigManager::ReadConfig(ReadContent("tables/remote_config.json"), "");
    std::printf("level   seconds  first hit  blue:red   person  longest stand\n");
    int unfit = 0;
    for (const auto& profile : config->BLD) {
        if (onlyLevel != 0 && profile.Lv != onlyLevel) continue;
        for (int i = 0; i < matches; ++i) {
            WholeMatch match(static_cast<ClassType>(i % 3 + 1), profile.Lv, map);
            match.RunToEnd();
            const auto person = GameplayController::PlayerScores.at(NetworkManager::PlayerData->N);
            const bool isFit = match.FirstScore() >= 30 && match.SecondScore() >= 15 &&
                               match.seconds >= 210 && match.seconds <= 300;
            unfit += !isFit;
            std::printf("%5d   %7.0f  %9.1f  %5d:%-3d  %2d/%2d   %5.1f %-32s%s\n", profile.Lv, match.seconds,
                        match.firstHit, GameplayController::TeamScore1, GameplayController::TeamScore2,
                        person->K, person->D, match.longestStand, match.longestStander.c_str(),
                        isFit ? "" : " !");
            std::fflush(stdout);
        }
    }
    std::printf("%d matches were too short, too long or too uneven\n", unfit);
    TakeLoggedErrors();
    Application::Close();
    return unfit > 0;
}
