/*
 * Answers HTTP requests from a table of pages and keeps a log of them. TestServer calls the
 * function given here on its own thread, once for each connection, and one request is read and
 * answered each time. The test changes pages and takes the log from its own thread, so pages_ and
 * requests_ are touched under mutex_.
 */
#include "tests/web_server.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

#include "tests/test_server.h"

namespace http = boost::beast::http;

WebServer::WebServer(Pages pages) : pages_(std::move(pages)) {
    server_ = std::make_unique<TestServer>([this](TestServer::Connection& connection) {
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(connection, buffer, request);
        // Stays a 404 with an empty body unless the path is found below; 11 is HTTP 1.1.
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
        // Sets the content length from the body, so it has to come after the body is filled in.
        response.prepare_payload();
        http::write(connection, response);
    });
}

// Stands here because TestServer must be a complete type. server_ is the last member and so goes
// first, which joins the thread before the pages and the lock vanish.
WebServer::~WebServer() = default;

void WebServer::Put(const std::string& path, const std::string& text) {
    const std::lock_guard lock(mutex_);
    pages_[path] = text;
}

void WebServer::Replace(const Pages& pages) {
    const std::lock_guard lock(mutex_);
    pages_ = pages;
}

std::string WebServer::TakeRequests() {
    const std::lock_guard lock(mutex_);
    return std::exchange(requests_, {});
}

std::string WebServer::Address() const { return "http://" + server_->Host(); }
