#pragma once

#include <string>

class GameplayUi {
public:
    static inline std::string StartScoreText;  // of both teams: "0-0"
};
