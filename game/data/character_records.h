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
using CreateCharacterRequest = Request14;

/// The new character.
struct Respond18 : Respond {
    Shared<CharacterRecord> P;  // with what it begins with
};
using CreateCharacterReply = Respond18;

/// The character to play with.
struct Request15 {
    std::string N;  // name
};
using SelectCharacterRequest = Request15;

/// What the login has not told of the character that is played now.
struct Respond69 : Respond {
    int EF = 0;                                 // matches played today
    std::vector<Shared<SkinTextureRecord>> ST;  // its skin textures
};
using SelectCharacterReply = Respond69;

/// The character to delete.
struct Request16 {
    std::string N;  // name
};
using DeleteCharacterRequest = Request16;

/// The avatar to wear.
struct Request24 {
    std::int64_t AID = 0;  // one of the character's own
};
using WearAvatarRequest = Request24;

/// The avatars of the played character.
struct Respond17 : Respond {
    std::vector<Shared<AvatarRecord>> lstAvatar;
};
using AvatarListReply = Respond17;

/// Penances for leaving matches; the later end counts.
struct Respond11 : Respond {
    int NPA = 0;      // unused
    std::string TPA;  // end of one
    int NPH = 0;      // unused
    std::string TPH;  // end of another
};
using PenanceReply = Respond11;

/// Not sent.
struct Request19 {
    std::vector<Shared<SkillRecord>> Skills;
};

/// Not sent.
struct Respond19 : Respond {
    std::vector<Shared<SkillRecord>> Skills;
};

namespace NetworkKey {
inline constexpr MessageKey<CreateCharacterRequest, CreateCharacterReply> CreateCharacter{9};
inline constexpr MessageKey<SelectCharacterRequest, SelectCharacterReply> SelectCharacter{10};
inline constexpr MessageKey<DeleteCharacterRequest, Respond> DeleteCharacter{17};
inline constexpr MessageKey<SkillRecord, Respond> SkillLevel{21};
inline constexpr MessageKey<void, PenanceReply> Penance{35};
inline constexpr MessageKey<void, AvatarListReply> AvatarList{47};
inline constexpr MessageKey<WearAvatarRequest, Respond> WearAvatar{48};
}  // namespace NetworkKey
