/*
 * Lets a journey disturb the network from inside the program. Each connect call reads
 * isNetworkDown, detourFrom and detourTo anew, so a change touches later connections, while
 * CutConnections breaks those that are open.
 */
#include "tests/journeys/network.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

// Takes the place of the C library's function for the whole program.
extern "C" int connect(int socket, const sockaddr* address, socklen_t size) {
    if (isNetworkDown && address->sa_family != AF_UNIX) {
        errno = ENETUNREACH;
        return -1;
    }
    // The detour is written into a copy, as the caller's address is const. Only IPv4 is detoured;
    // IPv6 goes on as given.
    sockaddr_in place;
    if (address->sa_family == AF_INET) {
        std::memcpy(&place, address, sizeof place);
        if (detourTo != 0 && ntohs(place.sin_port) == detourFrom) {
            place.sin_port = htons(static_cast<in_port_t>(detourTo));
            address = reinterpret_cast<sockaddr*>(&place);
        }
    }
    // Calling connect by name would end up in this function again.
    return static_cast<int>(syscall(SYS_connect, socket, address, size));
}

std::set<int> Connections() {
    constexpr int mostFiles = 1024;
    std::set<int> connections;
    for (int file = 0; file < mostFiles; ++file) {
        sockaddr_storage other{};
        socklen_t size = sizeof(other);
        // This fails for unused numbers, plain files and listening sockets, so they are left out.
        const bool isConnected = getpeername(file, reinterpret_cast<sockaddr*>(&other), &size) == 0;
        if (isConnected && other.ss_family != AF_UNIX) connections.insert(file);
    }
    return connections;
}

void CutConnections(const std::set<int>& others) {
    for (const int file : Connections()) {
        // The descriptor stays open after shutdown; its owner still has to close it.
        if (!others.contains(file)) shutdown(file, SHUT_RDWR);
    }
}
