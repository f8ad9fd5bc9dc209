#include "game/net/ask_server.h"

#include "engine/time/time.h"
#include "engine/time/waits.h"

namespace {

struct Reply {
    std::optional<int> result;
    std::string json;
};

/// Who waits for which key, the first one first. Unlike handlers they outlive a change of scenes.
struct {
    Ref<NetworkManager> session;
    std::map<int, std::deque<std::shared_ptr<Reply>>> replies;
} waiting;

void Take(int key, const std::string& json) {
    auto& replies = waiting.replies[key];
    if (replies.empty()) return;
    *replies.front() = {FromJson<Respond>(json).EC, json};
    replies.pop_front();
}

/// A new connection owes nothing for the one before.
void Forget() {
    for (auto& [key, replies] : waiting.replies) replies.clear();
}

std::shared_ptr<Reply> Expect(const Ref<NetworkManager>& session, int key) {
    if (waiting.session != session) {
        waiting = {session, {}};
        session->AddMessageListener(NetworkKey::DeviceSession, {session, [] { Forget(); }});
    }
    if (!waiting.replies.contains(key)) session->AddMessageListener(key, {session, &Take});
    return waiting.replies[key].emplace_back(std::make_shared<Reply>());
}

}  // namespace

Task<std::string> AskServer(int key, std::string json) {
    constexpr double patience = 5;  // seconds
    const auto session = NetworkManager::Instance;
    if (!session || !session->IsConnected()) throw RequestFailure(NetworkManager::SocketNotOpenCode);
    const auto reply = Expect(session, key);
    session->SendJsonToServer(key, json, {}, 0, 1);
    for (const auto end = Time::RealNow() + patience; !reply->result;) {
        co_await NextFrame();
        if (reply->result) break;
        if (!session || !session->IsConnected()) throw RequestFailure(NetworkManager::SocketNotOpenCode);
        if (Time::RealNow() > end) throw RequestFailure(NetworkManager::ServerNotRespondCode);
    }
    if (*reply->result != 0) throw RequestFailure(*reply->result);
    co_return reply->json;
}
