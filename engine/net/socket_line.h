#pragma once

#include <functional>
#include <memory>
#include <string>

/// The part of a web socket that lives on the network thread, where all of this is called.
class SocketLine {
public:
    struct Listener {
        std::function<void()> opened;
        std::function<void()> arriving;  // a part of a long message
        std::function<void(std::string)> received;
        std::function<void(int status, std::string reason)> closed;  // the last that is heard
    };

    static std::shared_ptr<SocketLine> Make(const std::string& address, Listener listener);
    virtual ~SocketLine() = default;

    virtual void Start() = 0;
    virtual void Send(std::string message) = 0;
    virtual void Close() = 0;
};
