#include "engine/net/web_socket.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/common/message_frame.h"
#include "game/net/network_manager.h"

/// The server wants the three numbers of P with two decimals.
std::string NetworkManager::TextOf(const Request31& samples) {
    auto rest = samples;
    const auto numbers = std::exchange(rest.P, {});
    std::string text;
    for (std::size_t i = 0; i < std::min<std::size_t>(numbers.size(), 3); ++i) {
        if (i > 0) text += ',';
        text += CommonUtils::FormatDouble(numbers[i]);
    }
    auto json = ToJson(rest);
    constexpr std::string_view field = "\"P\":[";
    return json.insert(json.rfind(field) + field.size(), text);
}

void NetworkManager::Send(int key, const Any& record, const std::string& json,
                          const NetworkMessageHandler& handler, float timeoutSeconds, int attempts) {
    if (!UseFakeServer || !serverFake || !serverFake->HasHandler(key))
        return SendJsonToServer(key, json, handler, timeoutSeconds, attempts);
    constexpr auto noLimit = std::numeric_limits<float>::infinity();
    if (handler) AddPending(key, "", handler, noLimit, 1);
    serverFake->HandleRequest(key, record);
    Log(LogSource::Substitute, key, json);
}

void NetworkManager::SendJsonToServer(int key, const std::string& json, const NetworkMessageHandler& handler,
                                      float timeoutSeconds, int attempts) {
    if (!IsConnected()) return FailSend(handler);
    lastTrafficTime = Time::RealNow();
    auto frame = MessageFrame{key, json}.Encipher();
    webSocket->Send(frame);
    if (handler) AddPending(key, std::move(frame), handler, timeoutSeconds, attempts);
    Log(LogSource::Sent, key, json);
}

void NetworkManager::FailSend(const NetworkMessageHandler& handler) {
    ForgetWaiting();
    isLoggingOut = false;
    handler(0, SocketNotOpenCode, "");
    ShowLossWhileSending();
}

void NetworkManager::AddPending(int key, std::string frame, const NetworkMessageHandler& handler,
                                float timeoutSeconds, int attempts) {
    pendingRequests.push_back({
        .number = ++requestCount,
        .key = key,
        .frame = std::move(frame),
        .handler = handler,
        .sentAt = Time::RealNow(),
        .timeoutSeconds = timeoutSeconds,
        .attemptsLeft = attempts - 1,
    });
}

/// A reply answers the request of its key that has waited longest; the server's time answers all.
std::vector<NetworkMessageHandler> NetworkManager::TakeAnswered(int key) {
    std::vector<NetworkMessageHandler> answered;
    std::erase_if(pendingRequests, [&](const PendingRequest& request) {
        const bool isAnswered = request.key == key && (answered.empty() || key == NetworkKey::ServerTime);
        if (isAnswered) answered.push_back(request.handler);
        return isAnswered;
    });
    return answered;
}

// The handlers of requests that are given up may remove others and send new ones.
void NetworkManager::CheckTimeouts() {
    const auto now = Time::RealNow();
    const auto last = requestCount;
    for (std::size_t i = 0; i < pendingRequests.size() && pendingRequests[i].number <= last;) {
        auto& request = pendingRequests[i];
        if (now - request.sentAt < request.timeoutSeconds) {
            ++i;
        } else if (request.attemptsLeft < 1 || !IsConnected()) {
            GiveUp(PendingRequest(request));
        } else {
            webSocket->Send(request.frame);
            request.sentAt = now;
            --request.attemptsLeft;
            ++i;
        }
    }
}

void NetworkManager::GiveUp(const PendingRequest& request) {
    std::erase_if(pendingRequests, [&](const auto& each) { return each.number == request.number; });
    if (request.key == NetworkKey::ServerTime) timeSyncPending = false;
    if (request.key == NetworkKey::SpawnInfo) spawnRequestPending = false;
    if (request.key == NetworkKey::PlayerInfo) pendingPlayerNames.clear();
    if (request.key == NetworkKey::Logout) isLoggingOut = false;
    ReplyHandlers::Call(request.handler, request.key, ServerNotRespondCode, "ErrorCode_ServerNotRespond");
}

void NetworkManager::AddResponseHandler(int key, const NetworkMessageHandler& handler) {
    responseHandlers.Add(key, handler);
}

void NetworkManager::RemoveResponseHandler(int key, const NetworkMessageHandler& handler) {
    responseHandlers.Remove(key, handler);
    const auto pending = std::ranges::find_if(
        pendingRequests, [&](const auto& each) { return each.key == key && each.handler == handler; });
    if (pending != pendingRequests.end()) pendingRequests.erase(pending);
}

void NetworkManager::ClearResponseHandlers(int key) {
    responseHandlers.Clear(key);
    std::erase_if(pendingRequests, [&](const auto& each) { return each.key == key; });
}

void NetworkManager::AddResponseHandlers(const HandlersByKey& handlers) {
    for (const auto& [key, handler] : handlers) {
        RemoveResponseHandler(key, handler);
        AddResponseHandler(key, handler);
    }
}

void NetworkManager::RemoveResponseHandlers(const HandlersByKey& handlers) {
    for (const auto& [key, handler] : handlers) RemoveResponseHandler(key, handler);
}
