#pragma once

#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/role.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <functional>
#include <optional>

#include "engine/net/address.h"

/// A connection over TCP, with TLS where the address asks for it. HTTP and web sockets run on it.
///
/// Their steps are handed down as plain functions. Else the compiler would make everything below them anew
/// for each step, which takes a minute for a file.
class NetworkStream {
public:
    using Error = boost::system::error_code;
    using Done = std::function<void(Error)>;
    using Moved = std::function<void(Error, std::size_t)>;  // with the count of bytes

    /// One that a server has accepted.
    explicit NetworkStream(boost::beast::tcp_stream&& accepted);
    /// One that is to be opened, on the network thread.
    NetworkStream();
    NetworkStream(const NetworkStream&) = delete;

    void Open(const Address& address, const Done& done);
    /// Ends whatever is under way.
    void Close();

    boost::beast::tcp_stream tcp;

    // What the protocols call
    using executor_type = boost::beast::tcp_stream::executor_type;
    executor_type get_executor() { return tcp.get_executor(); }
    template <class Handler>
    void async_read_some(const auto& buffers, Handler&& handler) {
        Read(Few<boost::asio::mutable_buffer>(buffers), Held(std::forward<Handler>(handler)));
    }
    template <class Handler>
    void async_write_some(const auto& buffers, Handler&& handler) {
        Write(Few<boost::asio::const_buffer>(buffers), Held(std::forward<Handler>(handler)));
    }
    template <class Handler>
    friend void async_teardown(boost::beast::role_type role, NetworkStream& stream, Handler&& handler) {
        stream.ShutDown(role, Held(std::forward<Handler>(handler)));
    }
    friend void beast_close_socket(NetworkStream& stream) { stream.Close(); }

private:
    template <class Buffer>
    using Buffers = std::array<Buffer, 8>;

    void Read(const Buffers<boost::asio::mutable_buffer>& buffers, Moved moved);
    void Write(const Buffers<boost::asio::const_buffer>& buffers, Moved moved);
    void ShutDown(boost::beast::role_type role, Done done);

    // Some of the bytes are enough.
    template <class Buffer>
    static Buffers<Buffer> Few(const auto& buffers) {
        Buffers<Buffer> few;
        std::size_t count = 0;
        for (auto at = boost::asio::buffer_sequence_begin(buffers);
             at != boost::asio::buffer_sequence_end(buffers) && count < few.size(); ++at) {
            if (const Buffer buffer = *at; buffer.size() > 0) few[count++] = buffer;
        }
        return few;
    }

    // Handlers can be moved only, functions want to be copied.
    template <class Handler>
    static auto Held(Handler&& handler) {
        return [held = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   const auto&... result) { (*held)(result...); };
    }

    boost::asio::ip::tcp::resolver resolver_;
    bool isClosed_ = false;
    std::optional<boost::asio::ssl::stream<boost::beast::tcp_stream&>> tls_;
};
