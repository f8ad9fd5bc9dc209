/*
 * Opens a connection step by step, finding the host, connecting and, for a secure address, the TLS
 * handshake, and then passes bytes through whichever layer is in use. Whether tls_ holds a value
 * decides this for reading, writing and shutting down. The steps capture this as a plain pointer,
 * so the owner must keep the stream alive until done has been called.
 */
#include "engine/net/network_stream.h"

#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/net/network_thread.h"

namespace asio = boost::asio;
using Tcp = asio::ip::tcp;

NetworkStream::NetworkStream(boost::beast::tcp_stream&& accepted)
    : tcp(std::move(accepted)), resolver_(tcp.get_executor()) {}

NetworkStream::NetworkStream() : NetworkStream(boost::beast::tcp_stream(NetworkThread::Get().io)) {}

void NetworkStream::Open(const Address& address, const Done& done) {
    const auto greet = [=, this] {
        tls_.emplace(tcp, NetworkThread::Get().tls);
        // Names the host in the greeting, so that a server with several hosts can choose the right
        // certificate. Like the check of the name below, it must be set before the handshake.
        SSL_set_tlsext_host_name(tls_->native_handle(), address.host.c_str());
        tls_->set_verify_callback(asio::ssl::host_name_verification(address.host));
        tls_->async_handshake(asio::ssl::stream_base::client, done);
    };
    const auto connect = [=, this](const Tcp::resolver::results_type& places) {
        tcp.async_connect(places, [=, this](Error error, const Tcp::endpoint&) {
            if (error) return done(error);
            tcp.socket().set_option(Tcp::no_delay(true), error);  // each small message must leave at once
            address.isSecure ? greet() : done({});
        });
    };
    resolver_.async_resolve(address.host, address.port, [=, this](Error error, const auto& places) {
        // Close may come when the lookup has finished but its handler hasn't run yet. Cancelling
        // is then too late, and without the flag a closed stream would connect after all.
        if (isClosed_) error = asio::error::operation_aborted;
        error ? done(error) : connect(places);
    });
}

void NetworkStream::Close() {
    isClosed_ = true;
    resolver_.cancel();
    tcp.close();
}

void NetworkStream::Read(const Buffers<asio::mutable_buffer>& buffers, Moved moved) {
    tls_ ? tls_->async_read_some(buffers, std::move(moved)) : tcp.async_read_some(buffers, std::move(moved));
}

void NetworkStream::Write(const Buffers<asio::const_buffer>& buffers, Moved moved) {
    tls_ ? tls_->async_write_some(buffers, std::move(moved))
         : tcp.async_write_some(buffers, std::move(moved));
}

void NetworkStream::ShutDown(boost::beast::role_type role, Done done) {
    using boost::beast::websocket::async_teardown;
    tls_ ? async_teardown(role, *tls_, std::move(done)) : async_teardown(role, tcp, std::move(done));
}
