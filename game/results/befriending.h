#pragma once

#include <set>

#include "game/match/scoreboard_detail_item.h"

/// In the result a tap on a player's row shows the button that befriends him, in place of his score.
class Befriending : public Component {
public:
    void Click_ShowButtons();
    void Click_AddFriend();

private:
    void OnCreated() override;
    void ShowButtons(bool show);
    bool HasButtons() const;

    static inline Ref<Befriending> openRow;

    Ref<ScoreboardDetailItem> row;
    Ref<Object> scoreDetail, buttons;
    std::set<std::string> bots;  // the room is forgotten while one still looks at the scores
};
