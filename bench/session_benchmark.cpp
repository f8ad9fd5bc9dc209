/*
 * Times the network session from two sides. RequestToReply sends a request over a socket to a
 * server in the same process and waits for the reply; ThousandPushesOfAMatch hands texts to
 * DispatchMessage directly and needs no connection. In both, a ReplyCounter in the scene counts
 * the calls of its handler, which tells when a reply is there or whether a push was lost.
 */
#include <benchmark/benchmark.h>

#include "engine/log/log.h"
#include "engine/net/network.h"
#include "engine/object/world.h"
#include "game/common/cipher_utility.h"
#include "game/core/firebase_manager.h"
#include "game/data/match_records.h"
#include "game/net/network_manager.h"
#include "tests/game/net/session_server.h"

class ReplyCounter : public Component {
public:
    void Count() { ++replies; }
    int replies = 0;
};
COMPONENT(ReplyCounter)

namespace {

// From the request of a player's shot to its reply, over a real socket and enciphered.
void RequestToReply(benchmark::State& state) {
    SessionServer server([](SessionServer::Stream& stream, const MessageFrame& message) {
        SessionServer::Send(stream, {message.key, R"({"EC":0,"EM":""})"});
    });
    // Both ends must use the same key, or they could not read each other's messages.
    CipherUtility::SetSessionKey(SessionServer::sessionKey, "", "");
    // Has to be filled before UpdateServerDomain; the name game inside the JSON is the one given
    // to SetServerUris below.
    FirebaseManager::Config = {.WebsocketType = "ws://",
                               .ServerDomain2 = R"({"game": ")" + server.Host() + R"("})"};
    NetworkManager::UpdateServerDomain();
    const auto session = Object::Create("session")->Add<NetworkManager>();
    const auto counter = Object::Create("counter")->Add<ReplyCounter>();
    session->SetServerUris("game", "game");
    // Connecting calls Count too, so the loop below ends once the connection stands, and replies
    // is no longer 0 when the timing starts.
    session->ConnectGameServer({counter, &ReplyCounter::Count});
    while (counter->replies == 0) Network::Deliver();

    const NetworkMessageHandler count{counter, &ReplyCounter::Count};
    const HitPlayerRequest hit{
        .W = 20001, .I = 17, .PA = "Minh", .SP = "12.5/0.25/-3.75", .B = 1, .D = 14.5f};
    session->AddResponseHandler(NetworkKey::HitPlayer, count);
    for (auto _ : state) {
        const int before = counter->replies;
        session->SendDataToServer(NetworkKey::HitPlayer, hit, {}, 5, 1);
        while (counter->replies == before) Network::Deliver();
    }
    session->Disconnect();
    World::Empty(World::Scene());
}
// Real time, since a round includes the work of the server, which the processor time of the
// calling thread would leave out.
BENCHMARK(RequestToReply)->Unit(benchmark::kMicrosecond)->UseRealTime()->Repetitions(9);

void ThousandPushesOfAMatch(benchmark::State& state) {
    const auto session = Object::Create("session")->Add<NetworkManager>();
    const auto counter = Object::Create("counter")->Add<ReplyCounter>();
    const std::pair<int, std::string> pushes[] = {
        {NetworkKey::OtherPlayerMoved,
         R"({"EC":0,"EM":"","N":"Minh","SP":"12.5/0.25/-3.75&12.6/0.25/-3.5&12.7/0.25/-3.25","R":"0/90&0/91&0/92",)"
         R"("V":"1/0/2&1/0/2&1/0/2"})"},
        {NetworkKey::OtherBulletHitObstacle,
         R"({"EC":0,"EM":"","N":"Minh","I":17,"PA":"","SP":"12.5/0.25/-3.75","B":0})"},
        {NetworkKey::PlayerHit,
         R"({"EC":0,"EM":"","N":"Minh","SI":20001,"I":17,"PA":"Lan","SP":"12.5/0.25/-3.75","B":1,"HP":80,"D":20,)"
         R"("F":0,"C":false,"V":false,"KP":0,"CP":0,"OP":0,"MP":2,"DP":""})"},
    };
    for (const auto& [key, text] : pushes) session->AddResponseHandler(key, {counter, &ReplyCounter::Count});
    for (auto _ : state) {
        for (int i = 0; i < 1000; ++i) {
            // Takes the three pushes in turn: of 1000, the first kind gets 334 and the others 333
            // each.
            const auto& [key, text] = pushes[i % 3];
            session->DispatchMessage(key, text);
        }
    }
    if (counter->replies != 1000 * state.iterations()) state.SkipWithError("a push was lost");
    World::Empty(World::Scene());
}
BENCHMARK(ThousandPushesOfAMatch)->Unit(benchmark::kMillisecond);

}  // namespace
