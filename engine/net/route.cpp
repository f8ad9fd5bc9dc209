#include "engine/net/route.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/udp.hpp>

#include "engine/net/address.h"

namespace {

namespace ip = boost::asio::ip;

// Connecting a datagram socket only looks for the way.
bool HasWayTo(const ip::address& host) {
    boost::asio::io_context io;
    ip::udp::socket socket(io);
    boost::system::error_code error;
    socket.connect({host, 9}, error);
    return !error;
}

}  // namespace

bool HasRouteTo(const std::string& address) {
    const auto host = Address(address).host;
    boost::system::error_code isName;
    const auto number = ip::make_address(host == "localhost" ? "127.0.0.1" : host, isName);
    if (!isName) return HasWayTo(number);
    // Any place of the internet; these two belong to nobody.
    return HasWayTo(ip::make_address("192.0.2.1")) || HasWayTo(ip::make_address("2001:db8::1"));
}
