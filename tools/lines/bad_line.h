#pragma once

#include <atomic>
#include <memory>
#include <string_view>

/// Stands between a client and a server of this machine. All bytes arrive, in their order, but late.
class BadLine {
public:
    struct Quality {
        double delay = 0;      // milliseconds one way
        double jitter = 0;     // share of it by which packets are earlier or later
        double resent = 0;     // share of the packets that are lost at first
        double kilobytes = 0;  // a second; 0: as many as come
        double silence = 0;    // milliseconds in which nothing goes through, every four seconds
    };
    /// "80,0.3,0.02,12,300"
    static Quality Read(std::string_view text);

    /// Leads to this port.
    BadLine(Quality quality, int server);
    ~BadLine();

    int Port() const;
    /// This process reaches the server through it from now on.
    static void Take(int port, int server);
    /// For ever. It is wide until it is to be narrow, so that the game need not be loaded through it.
    [[noreturn]] void Run(const std::atomic<bool>& isNarrow);

private:
    struct Network;
    const std::unique_ptr<Network> network_;
    const Quality quality_;
    const int server_;
};
