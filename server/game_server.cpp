#include "server/game_server.h"

#include "engine/log/log.h"
#include "game/data/network_key.h"

GameServer::GameServer(const std::string& folder) : database(folder + "/accounts.db") {
    AddSignInRequests(requests_);
    AddCharacterRequests(requests_);
    AddLobbyRequests(requests_);
}

void GameServer::Send(Session& session, int key, std::string text) {
    session.send(MessageFrame{key, std::move(text)}.Encipher(session.cipherKey));
}

void GameServer::Receive(const std::shared_ptr<Session>& session, std::string_view bytes) {
    const auto request = MessageFrame::Decipher(bytes, session->cipherKey);
    std::vector<std::function<void()>> afterwards;
    std::string reply;
    try {
        reply = Answer(session, request, afterwards);
    } catch (const Refusal& refusal) {
        afterwards.clear();
        reply = ToJson(Respond{.EC = static_cast<std::int16_t>(refusal.reason)});
    } catch (...) {
        LogException("request " + std::to_string(request.key));
        afterwards.clear();
        reply = ToJson(Respond{.EC = static_cast<std::int16_t>(Reason::BadRequest)});
    }
    Send(*session, request.key, std::move(reply));
    for (const auto& step : afterwards) step();
}

std::string GameServer::Answer(const std::shared_ptr<Session>& session, const MessageFrame& request,
                               std::vector<std::function<void()>>& afterwards) {
    const auto* entry = requests_.Find(request.key);
    if (!entry) throw Refusal(Reason::BadRequest);
    if (entry->from == RequestTable::From::Account && session->account.Id == 0)
        throw Refusal(Reason::NoSession);

    Visit visit{.server = *this, .session = session, .account = session->account};
    Database::Transaction transaction(database);
    auto reply = entry->answer(visit, request.text);
    if (entry->changes && visit.account.Id != 0) accounts.Save(visit.account);
    transaction.Commit();
    session->account = std::move(visit.account);
    afterwards = std::move(visit.afterwards);
    return reply;
}

void GameServer::SignIn(const std::shared_ptr<Session>& session) {
    auto& current = online_[session->account.Id];
    const auto older = std::exchange(current, session);
    if (!older || older == session) return;
    Push(older, NetworkKey::SessionTakenOver, Respond());
    older->account = {};
    older->close();
}

void GameServer::Leave(const std::shared_ptr<Session>& session) {
    const auto current = online_.find(session->account.Id);
    if (current != online_.end() && current->second == session) online_.erase(current);
    session->account = {};
}

Character& Visit::PlayedCharacter() {
    auto* character = account.Current();
    if (!character) throw Refusal(Reason::UnknownCharacter);
    return *character;
}
