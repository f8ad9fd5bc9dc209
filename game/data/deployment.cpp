/*
 * Reads the installation's settings from a JSON file and hands the same object to every caller.
 */
#include "game/data/deployment.h"

#include <cstdlib>

#include "engine/data/json.h"
#include "engine/data/record.h"
#include "engine/net/route.h"
#include "engine/storage/file.h"

RECORD(Deployment, ServiceAddress, remoteConfigBackup, ProfilePictureAddress, HasProviderStandIns, Keys)

const Deployment& Deployment::Get() {
    // The static runs the lambda once, even with several threads. When it throws, nothing is kept
    // and the next call tries again.
    static const Deployment deployment = [] {
        const char* path = std::getenv("BOLTYARD_DEPLOYMENT");
        if (!path) throw std::runtime_error("BOLTYARD_DEPLOYMENT names no file; ./play sets it");
        const auto text = ReadFile(path);
        if (text.empty()) throw std::runtime_error(std::string(path) + " is missing; game-server makes it");
        auto read = FromJson<Deployment>(text);
        // Of the settings only the server's address is demanded here.
        if (read.ServiceAddress.empty()) throw std::runtime_error(std::string(path) + " names no server");
        return read;
    }();
    return deployment;
}

bool Deployment::IsReachable() { return HasRouteTo(Get().ServiceAddress); }
