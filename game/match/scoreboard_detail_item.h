#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"

using ScoreRecord = struct Data11;

/// A line of a team's list: a player and what he has done.
class ScoreboardDetailItem : public Component {
public:
    /// None blanks it. The names are those of the match's two best players.
    void SetData(const Shared<ScoreRecord>& score, const std::string& mvpName, const std::string& svpName);
    const Shared<ScoreRecord>& Score() const { return data; }

    /// Fills the first rows with team 1 and the next ones with team 2, in the order of the scores.
    static void ShowTeams(const std::vector<Ref<ScoreboardDetailItem>>& rows,
                          const std::vector<Shared<ScoreRecord>>& scores, const std::string& mvpName = "",
                          const std::string& svpName = "");

private:
    void ShowFace();
    std::string FindRankIcon() const;

    Ref<Shape> background;
    std::vector<Paint> colors;  // of a row, of the local player's own, and of one without a player
    Ref<Image> rankIcon;
    std::string defaultRankSprite;
    Ref<Image> face;
    Shared<Texture> unknownFace;  // of who has left the room
    Ref<Image> classIcon;
    Ref<Text> nicknameText, killText, deathText, assistText, scoreText;
    std::vector<Ref<Object>> mvpText;  // the marks of the best player and of the best one who has lost
    Shared<ScoreRecord> data;
};
