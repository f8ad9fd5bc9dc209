#pragma once

#include "game/lobby/lobby_panel.h"

ENUM(CharacterInfoTab, Detail, Skill, Gem, Avatar, Pet)

/// The sheet of a character. It shows nothing yet.
class CharacterInformationPanel : public GamePopup {
public:
    static void Open(CharacterInfoTab /*tab*/) { LobbyPanel::SayComingSoon(); }
};
