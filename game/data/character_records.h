#pragma once

#include "game/data/data2.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

/// A new character.
struct Request14 {
    std::uint8_t CID = 0;  // ClassType
    std::string N;         // name
    int SX = 0;            // which of the two starting looks of the class
    std::int64_t AID = 0;  // the avatar of that look
};

/// The new character.
struct Respond18 : Respond {
    Shared<Data2> P;  // with what it begins with
};

/// The character to play with.
struct Request15 {
    std::string N;  // name
};

/// What the login has not told of the character that is played now.
struct Respond69 : Respond {
    int EF = 0;                      // matches played today
    std::vector<Shared<Data17>> ST;  // its skin textures
};

/// The character to delete.
struct Request16 {
    std::string N;  // name
};

/// The avatar to wear.
struct Request24 {
    std::int64_t AID = 0;  // one of the character's own
};

/// The avatars of the played character.
struct Respond17 : Respond {
    std::vector<Shared<Data1>> lstAvatar;
};

/// Penances for leaving matches; the later end counts.
struct Respond11 : Respond {
    int NPA = 0;      // unused
    std::string TPA;  // end of one
    int NPH = 0;      // unused
    std::string TPH;  // end of another
};

/// Not sent.
struct Request19 {
    std::vector<Shared<Data5>> Skills;
};

/// Not sent.
struct Respond19 : Respond {
    std::vector<Shared<Data5>> Skills;
};

namespace NetworkKey {
inline constexpr MessageKey<Request14, Respond18> CreateCharacter{9};
inline constexpr MessageKey<Request15, Respond69> SelectCharacter{10};
inline constexpr MessageKey<Request16, Respond> DeleteCharacter{17};
inline constexpr MessageKey<Data5, Respond> SkillLevel{21};
inline constexpr MessageKey<void, Respond11> Penance{35};
inline constexpr MessageKey<void, Respond17> AvatarList{47};
inline constexpr MessageKey<Request24, Respond> WearAvatar{48};
}  // namespace NetworkKey
