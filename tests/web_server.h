#pragma once

#include <map>
#include <mutex>

#include "tests/test_server.h"

/// Answers each path with the text that the test has put there, else with 404, and notes what it was asked.
class WebServer {
public:
    void Put(const std::string& path, const std::string& text) {
        const std::lock_guard lock(mutex_);
        pages_[path] = text;
    }

    /// "GET /path" or "POST /path body", one a line, since the last call.
    std::string TakeRequests() {
        const std::lock_guard lock(mutex_);
        return std::exchange(requests_, {});
    }

    std::string Address() const { return "http://" + server_.Host(); }

private:
    void Serve(TestServer::Connection& connection) {
        namespace http = boost::beast::http;
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(connection, buffer, request);
        http::response<http::string_body> response(http::status::not_found, 11);
        {
            const std::lock_guard lock(mutex_);
            const std::string path(request.target());
            requests_ += std::string(request.method_string()) + " " + path;
            if (!request.body().empty()) requests_ += " " + request.body();
            requests_ += "\n";
            if (const auto page = pages_.find(path); page != pages_.end()) {
                response.result(http::status::ok);
                response.body() = page->second;
            }
        }
        response.prepare_payload();
        http::write(connection, response);
    }

    std::mutex mutex_;
    std::map<std::string, std::string> pages_;
    std::string requests_;
    TestServer server_{[this](TestServer::Connection& connection) { Serve(connection); }};
};
