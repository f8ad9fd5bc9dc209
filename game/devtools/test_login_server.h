#pragma once

#include "engine/time/routine.h"
#include "game/devtools/test_client.h"

/// Sends many test clients to a server, so many a second, and counts how many get through.
class TestLoginServer : public Component {
public:
    static inline Ref<TestLoginServer> Instance;

    /// Begins anew.
    void SpawnClients(int count);
    void DestroyClients();

    void ReportResult(bool success, double seconds);

    // Where the servers are
    std::string ipAddressServerLiveConfig;
    std::string serverLiveRegisterUrl;
    std::string serverLiveGameUrl;
    std::string ipAddressServerTestConfig;
    std::string serverTestRegisterUrl;
    std::string serverTestGameUrl;
    bool isConnectToServerLive = false;

    float connectTimeOut = 15;  // seconds that a client waits for a reply
    Ref<TestClient> testClient;
    int numberClientSpawnPerSecond = 10;

    // Of the current run
    std::vector<Ref<TestClient>> clients;
    int totalClients = 0;
    int successCount = 0;
    int failedCount = 0;
    std::vector<double> signInSeconds;  // of those who got through

private:
    void OnCreated() override { Instance = this; }
    Routine SpawnRoutine(int count);

    Routine spawning;
};
