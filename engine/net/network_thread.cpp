/*
 * Runs one io_context on a background thread and carries callbacks back from it: Tell queues them
 * under a lock, and Deliver runs them in order on the thread that calls it. The work guard keeps
 * run from returning while no connection is busy.
 */
#include "engine/net/network_thread.h"

#include <filesystem>

#include "engine/data/content_file.h"
#include "engine/log/log.h"
#include "engine/net/network.h"

NetworkThread& NetworkThread::Get() {
    static NetworkThread thread;
    return thread;
}

NetworkThread::NetworkThread() : tls(boost::asio::ssl::context::tls_client), work_(io.get_executor()) {
    if (std::filesystem::exists(X509_get_default_cert_dir())) {
        tls.set_default_verify_paths();
    } else {
        boost::system::error_code error;  // then each secure connection fails
        tls.load_verify_file(ContentPath("certificates.pem"), error);
        if (error) LogWarning("no certificates: " + error.message());
    }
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
        // Taking the list in one swap frees the lock before the callbacks run, so one of them may
        // call Tell without a deadlock; what it adds waits for the next Deliver.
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
