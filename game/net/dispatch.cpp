#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/data/match_records.h"
#include "game/data/respond.h"
#include "game/data/room_records.h"
#include "game/net/message_parsing.h"

/// Until the server has heard that the player leaves, it goes on telling him of his search and his room, and
/// may lead him into a match.
bool NetworkManager::ComesTooLate(int key) const {
    using namespace NetworkKey;
    constexpr int news[]{Room,        PlayerJoined, PlayerLeft,          TeamChanged,   ReadyChanged,
                         HostChanged, MatchFound,   RoomSettingsChanged, PlayerSpawned, OtherPlayerMoved,
                         BotSpawned,  MatchTime,    MatchCountdown};
    return leavesUnderWay > 0 && std::ranges::count(news, key) > 0;
}

void NetworkManager::DispatchMessage(int key, const std::string& json) {
    if (ComesTooLate(key)) return;
    if (!messageParsers[key].parse) Parse(MessageKey<void, Respond>{key});
    const auto& reception = messageParsers[key];
    try {
        reception.parse(key, json);
    } catch (...) {
        return LogException(Join("message ", std::to_string(key), " was dropped"));
    }
    reception.listeners(key, json);
}

void NetworkManager::AddMessageListener(int key, const MessageListener& listener) {
    messageParsers[key].listeners.Add(listener);
}

void NetworkManager::RemoveMessageListener(int key, const MessageListener& listener) {
    messageParsers[key].listeners.Remove(listener);
}

void NetworkManager::Receive(int key, std::function<void(int key, const std::string& json)> parse) {
    messageParsers[key].parse = std::move(parse);
}

void NetworkManager::Answer(int key, int resultCode, const std::string& json, const std::string& text) {
    if (resultCode != 0) ReportKeyError(key, resultCode, json);
    const auto answered = TakeAnswered(key);
    responseHandlers.Call(key, resultCode, text);
    for (const auto& handler : answered) ReplyHandlers::Call(handler, key, resultCode, text);
}

void NetworkManager::ReportKeyError(int key, int resultCode, const std::string& json) {
    FirebaseManager::LogErrorWithKey(
        "Network Key Error", "Network Key Error",
        Join("Key: ", std::to_string(key), " - Error Code: ", std::to_string(resultCode)), MaskSecrets(json));
}
