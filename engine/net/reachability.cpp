/*
 * Looks through the network interfaces for one that is up and running, at most once a second;
 * calls in between get the remembered result.
 */
#include "engine/net/reachability.h"

#include <ifaddrs.h>
#include <net/if.h>

#include <chrono>

namespace {

// The local one counts too: servers may run on this machine.
bool HasRunningInterface() {
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return false;
    bool isRunning = false;
    for (auto* each = interfaces; each; each = each->ifa_next) {
        // Both flags must be set on the same interface; one that is up but not running does not
        // count.
        isRunning |= (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING);
    }
    freeifaddrs(interfaces);
    return isRunning;
}

}  // namespace

bool IsNetworkReachable() {
    using Clock = std::chrono::steady_clock;
    static bool isReachable = false;
    static Clock::time_point nextLook;
    if (const auto now = Clock::now(); now >= nextLook) {
        nextLook = now + std::chrono::seconds(1);
        isReachable = HasRunningInterface();
    }
    return isReachable;
}
