#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>

class TestServer;

/// Answers each path with the text that the test has put there, else with 404, and notes what it was asked.
class WebServer {
public:
    using Pages = std::map<std::string, std::string>;

    explicit WebServer(Pages pages = {});
    ~WebServer();

    void Put(const std::string& path, const std::string& text);
    void Replace(const Pages& pages);

    /// "GET /path" or "POST /path body", one a line, since the last call.
    std::string TakeRequests();

    std::string Address() const;

private:
    std::mutex mutex_;
    Pages pages_;
    std::string requests_;
    std::unique_ptr<TestServer> server_;
};
