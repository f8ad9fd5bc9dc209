#pragma once

#include <functional>
#include <memory>
#include <string>

class TestServer;

/// A server on this machine that does with each message what the test says.
class WebSocketServer {
public:
    /// The way back to who has sent it.
    class Stream {
    public:
        virtual void Send(const std::string& bytes) = 0;
        virtual void Close(int status = 1000) = 0;  // says goodbye
        virtual void Drop() = 0;                    // says nothing

    protected:
        ~Stream() = default;
    };
    /// Runs on the server's thread.
    using Rule = std::function<void(Stream& stream, const std::string& message)>;

    explicit WebSocketServer(Rule rule);
    ~WebSocketServer();

    std::string Host() const;

private:
    std::unique_ptr<TestServer> server_;
};
