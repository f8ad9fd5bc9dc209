#pragma once

#include <boost/asio.hpp>
#include <thread>

/// A server on this machine that serves one connection after another, each with the given function, on a
/// thread of its own.
class TestServer {
public:
    using Connection = boost::asio::ip::tcp::socket;

    explicit TestServer(std::function<void(Connection&)> serve)
        : acceptor_(io_, {boost::asio::ip::address_v4::loopback(), 0}),
          thread_([this, serve = std::move(serve)] {
              for (;;) {
                  boost::system::error_code error;
                  Connection connection(io_);
                  acceptor_.accept(connection, error);
                  if (isEnding_) return;
                  try {
                      serve(connection);
                  } catch (const std::exception&) {  // the client is gone
                  }
              }
          }) {}

    ~TestServer() {
        isEnding_ = true;
        boost::asio::io_context io;
        Connection last(io);
        last.connect(acceptor_.local_endpoint());
        thread_.join();
    }

    std::string Host() const { return "127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()); }

private:
    boost::asio::io_context io_;
    boost::asio::ip::tcp::acceptor acceptor_;
    std::atomic<bool> isEnding_ = false;
    std::thread thread_;
};
