#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "engine/time/task.h"

struct HttpReply {
    int status = 0;     // 0: there was no answer
    std::string error;  // empty when all went well
    std::string body;

    bool Succeeded() const { return error.empty(); }
};

struct HttpField {
    std::string name, value;
    std::string fileName = {};  // for files that are uploaded
};

/// The bytes of a reply that have come so far.
using HttpProgress = std::shared_ptr<std::atomic<std::int64_t>>;

/// Asks servers while the game goes on. Any failure, be it of the network or a status such as 404, is in the
/// reply.
///     const auto asking = Http::Get(address);
///     const auto reply = co_await asking;
class Http {
public:
    static constexpr double patience = 30;  // seconds in which nothing comes

    static Task<HttpReply> Get(std::string address, double timeout = patience, HttpProgress progress = {});
    /// All at once, since on a long way each would wait for the one before.
    static std::vector<Task<HttpReply>> GetAll(const std::vector<std::string>& addresses, double timeout);
    /// As a form sends its fields.
    static Task<HttpReply> Post(std::string address, std::vector<HttpField> fields,
                                double timeout = patience);
    /// As a form sends its files.
    static Task<HttpReply> Upload(std::string address, std::vector<HttpField> files,
                                  double timeout = patience);
};
