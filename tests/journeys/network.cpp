#include "tests/journeys/network.h"

#include <sys/socket.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cerrno>

// Takes the place of the C library's function for the whole program.
extern "C" int connect(int socket, const sockaddr* address, socklen_t size) {
    if (isNetworkDown && address->sa_family != AF_UNIX) {
        errno = ENETUNREACH;
        return -1;
    }
    return static_cast<int>(syscall(SYS_connect, socket, address, size));
}
