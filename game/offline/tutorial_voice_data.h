#pragma once

#include "engine/data/record.h"
#include "game/core/language_type.h"

/// What the guide says to the tips of a match, in one language. Skills are those of the guardian, the gunner and
/// the assassin. An empty one stays silent.
struct TutorialVoiceData {
    LanguageType languageType = LanguageType::English;
    std::string titleStartGame, changeWeapons, fire, knife;
    std::string hv_skill1, hv_skill2, hv_skill3, hv_skillOther;
    std::string pt_skill1, pt_skill2, pt_skill3, pt_skillOther;
    std::string st_skill1, st_skill2, st_skill3, st_skillOther;
};
