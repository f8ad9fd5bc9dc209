/*
 * Lists the room messages' fields for RECORD and derives values from fields already filled in: a
 * player's best earlier rank, and the GameMode of a room or list line. Both modes come from
 * ModeNamed, so equal texts give equal modes. The deriving methods must run after their source
 * fields are set.
 */
#include "game/data/room_records.h"

#include "engine/data/record.h"
#include "engine/data/text.h"
#include "game/data/ranking_records.h"

RECORD(Respond27, N, CID, TI, SR, HP, WE, LWS, SIW, SX, SIR, SIA, AVI, EP, NK, ND, NA, KP, CP, OP, MP,
       VarnokStarPoint, lstRankPrevious, HighestLastRank)
RECORD(Respond29, TId, Uuid, TN, H, P, T, TM, MId, SC, S, TS, M, GameMode, Password)
RECORD(Data18, RID, H, GID, GameMode, MID, NP, RP, ST)
RECORD(Respond78, LR)
RECORD(FindRoomRequest, RID)
RECORD(Request57, GID, MID, PS)
RECORD(Request59, RID, PS)
RECORD(Request60, GID, MID, PS)
RECORD(Respond79, GID, MID, PS)
RECORD(Request58, UID)
RECORD(Respond77, N, RID, PS)
RECORD(Request61, N)
RECORD(Request62, N)
RECORD(Respond80, H)
RECORD(Request25, GameID)
RECORD(Request26, TId)
RECORD(Request27, TI)
RECORD(Respond31, S)
RECORD(Request28, N)
RECORD(Respond30, P)
RECORD(Respond32, N, TI)
RECORD(Respond33, N, SR)
RECORD(Request29, MI)
RECORD(Respond34, CD, TS, MI)
RECORD(Respond28, TimeMatch, T)
RECORD(Request30, L, U)
RECORD(Respond52, H, N)
RECORD(Respond67, STT)
RECORD(Request66, UUID)

namespace {

/// From a name in any letter case, or a number. All else is a random mode.
GameMode ModeNamed(std::string text) {
    // The unsigned char parameter matters: toupper is undefined for a negative char other than
    // EOF.
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::toupper(letter); });
    auto mode = GameMode::RANDOM;
    ReadKey(text, mode);
    // A number may be read that belongs to no mode; the table lookup turns it into RANDOM.
    return TableOf(mode).Find(static_cast<int>(mode)) ? mode : GameMode::RANDOM;
}

}  // namespace

void Respond27::ResolvePreviousRanking() {
    if (lstRankPrevious.empty()) {
        // Rank -1 marks a player without earlier ranks; it is written into the existing record, so
        // HighestLastRank must not be null.
        HighestLastRank->rank = -1;
        return;
    }
    // Reorders the list itself, and the best rank is then its first entry.
    SortAchievements(lstRankPrevious);
    HighestLastRank = lstRankPrevious.front();
}

void Respond29::UpdateGameMode() { GameMode = ModeNamed(M); }

void Data18::UpdateGameMode() { GameMode = ModeNamed(GID); }
