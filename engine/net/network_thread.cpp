#include "engine/net/network_thread.h"

#include "engine/log/log.h"
#include "engine/net/network.h"

NetworkThread& NetworkThread::Get() {
    static NetworkThread thread;
    return thread;
}

NetworkThread::NetworkThread() : tls(boost::asio::ssl::context::tls_client), work_(io.get_executor()) {
    tls.set_default_verify_paths();
    tls.set_verify_mode(boost::asio::ssl::verify_peer);
    thread_ = std::thread([this] { io.run(); });
}

NetworkThread::~NetworkThread() {
    io.stop();
    thread_.join();
}

void NetworkThread::Tell(std::function<void()> news) {
    const std::lock_guard lock(mutex_);
    news_.push_back(std::move(news));
}

void NetworkThread::Deliver() {
    std::vector<std::function<void()>> current;
    {
        const std::lock_guard lock(mutex_);
        current.swap(news_);
    }
    for (const auto& tell : current) {
        try {
            tell();
        } catch (...) {
            LogException("network");
        }
    }
}

void Network::Deliver() { NetworkThread::Get().Deliver(); }
