/*
 * Turns the session's callback into a task that can be awaited. The reply finishes with the text,
 * or with a RequestFailure that carries the result code. Without a connection the task has failed
 * before it is returned.
 */
#include "game/net/ask_server.h"

namespace {

/// Who waits for it goes on in the moment when it comes: what the server tells next is newer.
struct Reply final : TaskState<std::string>, Wait {
    void Fail(int resultCode) { Finish(std::make_exception_ptr(RequestFailure(resultCode))); }
    // Ends the wait as well when the session is gone, as its callback may then never come.
    bool IsOver() override {
        if (!session) Fail(NetworkManager::SocketNotOpenCode);
        return !session;
    }
    const Ref<NetworkManager> session = NetworkManager::Instance;
};

}  // namespace

Task<std::string> AskServer(int key, std::string json) {
    constexpr float patience = 5;  // seconds
    const auto reply = std::make_shared<Reply>();
    const Task<std::string> task(reply);
    const auto& session = reply->session;
    if (!session || !session->IsConnected()) {
        reply->Fail(NetworkManager::SocketNotOpenCode);
        return task;
    }
    reply->Begin(std::noop_coroutine());
    reply->WaitFor(static_cast<Wait&>(*reply));
    const auto take = [reply](int, int result, const std::string& text) {
        if (result != 0) return reply->Fail(result);
        // Set before Finish, which lets the waiting code go on at once.
        reply->result = text;
        reply->Finish(nullptr);
    };
    session->SendJsonToServer(key, json, {session, take}, patience, 1);
    return task;
}
