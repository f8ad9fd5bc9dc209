#include "game/devtools/test_login_server.h"

#include "engine/time/time.h"

COMPONENT(TestLoginServer, ipAddressServerLiveConfig, serverLiveRegisterUrl, serverLiveGameUrl,
          ipAddressServerTestConfig, serverTestRegisterUrl, serverTestGameUrl, isConnectToServerLive,
          connectTimeOut, testClient, numberClientSpawnPerSecond)

void TestLoginServer::SpawnClients(int count) {
    DestroyClients();
    spawning.Stop();
    spawning = SpawnRoutine(count);
}

void TestLoginServer::DestroyClients() {
    for (const auto& client : clients) {
        if (client) client->object->Destroy();
    }
    clients.clear();
}

void TestLoginServer::ReportResult(bool success, double seconds) {
    ++(success ? successCount : failedCount);
    if (success) signInSeconds.push_back(seconds);
}

Routine TestLoginServer::SpawnRoutine(int count) {
    const auto& config = isConnectToServerLive ? ipAddressServerLiveConfig : ipAddressServerTestConfig;
    const auto& registerServer = isConnectToServerLive ? serverLiveRegisterUrl : serverTestRegisterUrl;
    const auto& gameServer = isConnectToServerLive ? serverLiveGameUrl : serverTestGameUrl;
    totalClients = count;
    successCount = failedCount = 0;
    signInSeconds.clear();
    const double interval = 1.0 / std::max(numberClientSpawnPerSecond, 1);
    co_await Seconds(1);
    for (double next = Time::Now(); count >= 1; --count) {
        const auto client = Clone(testClient, object);
        client->object->SetActive(true);
        client->Init(count, config, registerServer, gameServer);
        clients.push_back(client);
        next += interval;  // high rates make several in one frame
        if (next > Time::Now()) co_await Seconds(next - Time::Now());
    }
}
