#include "engine/data/text.h"
#include "engine/object/world.h"
#include "game/common/cipher_utility.h"
#include "game/common/message_frame.h"
#include "game/core/game_event_hub.h"
#include "game/core/save_load_data.h"
#include "game/net/network_manager.h"
#include "tests/fuzz/fuzzer.h"

// What a server may send to a player in a room: messages, one a line: "151 {}". One without a key is the
// plain text of a frame.
namespace {

void Begin() {
    World::Empty(World::Scene());
    GameEventHub::ClearAll();
    Object::Create("session")->Add<NetworkManager>();
    const auto player = Share<CharacterRecord>();
    player->N = "Lan";
    player->Initialize();
    SaveLoadData::Data = {};
    SaveLoadData::Data.CharacterData = {player};
    NetworkManager::PlayerData = player;
}

}  // namespace

void Fuzz(const std::string& text) {
    Begin();
    const std::string sessionKey = "key";
    for (const auto line : Parts(text, '\n')) {
        const auto blank = std::min(line.find(' '), line.size());
        MessageFrame message;
        if (ReadNumber(line.substr(0, blank), message.key)) {
            message.text = line.substr(blank);
        } else {
            try {
                message = MessageFrame::Decipher(CipherUtility::Encrypt(line, sessionKey), sessionKey);
            } catch (const std::exception&) {
            }
        }
        NetworkManager::Instance->DispatchMessage(message.key, message.text);
    }
}
