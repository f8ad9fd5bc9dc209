#pragma once

#include "engine/time/task.h"
#include "game/net/network_manager.h"

/// A request that brought nothing: the server's code, or one of the session's.
class RequestFailure : public std::runtime_error {
public:
    explicit RequestFailure(int code) : std::runtime_error("result " + std::to_string(code)), code(code) {}

    const int code;
};

/// Asks the game server and waits for the JSON of its reply. Throws a RequestFailure; a connection that is
/// lost is not told to the player once more.
Task<std::string> AskServer(int key, std::string json);

template <class Request, class Reply>
Task<Reply> AskServer(MessageKey<Request, Reply> key, std::type_identity_t<Request> request) {
    const auto asking = AskServer(key.number, ToJson(request, JsonForm::Full));
    const auto json = co_await asking;
    co_return FromJson<Reply>(json);
}
template <class Reply>
Task<Reply> AskServer(MessageKey<void, Reply> key) {
    const auto asking = AskServer(key.number, "");
    const auto json = co_await asking;
    co_return FromJson<Reply>(json);
}
