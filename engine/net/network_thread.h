#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

/// The one thread on which all connections run. What they have to say is told on the main thread.
class NetworkThread {
public:
    static NetworkThread& Get();

    boost::asio::io_context io;
    boost::asio::ssl::context tls;  // trusts whom the system trusts

    /// From any thread: to be called by the next Deliver.
    void Tell(std::function<void()> news);
    void Deliver();

private:
    NetworkThread();
    ~NetworkThread();

    boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work_;
    std::mutex mutex_;
    std::vector<std::function<void()>> news_;
    std::thread thread_;
};
