#include "game/net/ask_server.h"

#include "engine/time/waits.h"

Task<std::string> AskServer(int key, std::string json) {
    constexpr float patience = 5;  // seconds
    const auto session = NetworkManager::Instance;
    if (!session || !session->IsConnected()) throw RequestFailure(NetworkManager::SocketNotOpenCode);
    struct Reply {
        std::optional<int> result;
        std::string json;
    };
    const auto reply = std::make_shared<Reply>();  // it may come when nobody waits any more
    const auto take = [reply](int, int result, const std::string& text) { *reply = {result, text}; };
    session->SendJsonToServer(key, json, {session, take}, patience, 1);
    while (session && !reply->result) co_await NextFrame();
    const int result = reply->result.value_or(NetworkManager::SocketNotOpenCode);
    if (result != 0) throw RequestFailure(result);
    co_return reply->json;
}
