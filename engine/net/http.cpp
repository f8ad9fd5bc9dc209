/*
 * Builds requests and lets a coroutine wait for their replies. Get, Post and Upload each fill an
 * HttpRequest and pass it to Ask, which starts the exchange and waits until the callback has left
 * the reply in a shared Answer. The callback may run on the network thread, so the atomic flag is
 * what hands the reply over.
 */
#include "engine/net/http.h"

#include "engine/crypto/crypto.h"
#include "engine/data/text.h"
#include "engine/net/http_exchange.h"

namespace {

struct Answer {
    HttpReply reply;
    std::atomic<bool> isThere = false;
};

Task<HttpReply> Ask(HttpRequest request) {
    // Shared with the callback, so that a late reply still finds its memory when the waiting task
    // is already gone.
    const auto answer = std::make_shared<Answer>();
    StartExchange(std::move(request), [answer](HttpReply reply) {
        answer->reply = std::move(reply);
        // Set only after the reply is complete, since the waiting side reads it as soon as it sees
        // the flag.
        answer->isThere = true;
    });
    co_await Until([answer = answer.get()] { return answer->isThere.load(); });
    co_return std::move(answer->reply);
}

std::string UrlEncoded(std::string_view text) {
    std::string encoded;
    for (const char letter : text) {
        const bool isPlain = std::isalnum(static_cast<unsigned char>(letter)) || letter == '-' ||
                             letter == '_' || letter == '.' || letter == '*';
        if (isPlain) {
            encoded += letter;
        } else {
            // Keeps separators within a value from being taken for those of the form: "a b&c"
            // becomes "a%20b%26c".
            encoded += "%" + ToHex({&letter, 1});
        }
    }
    return encoded;
}

}  // namespace

Task<HttpReply> Http::Get(std::string address, double timeout, HttpProgress progress) {
    return Ask({.method = "GET",
                .address = std::move(address),
                .timeout = timeout,
                .progress = std::move(progress)});
}

std::vector<Task<HttpReply>> Http::GetAll(const std::vector<std::string>& addresses, double timeout) {
    std::vector<Task<HttpReply>> replies;
    for (const auto& address : addresses) replies.push_back(Get(address, timeout));
    return replies;
}

Task<HttpReply> Http::Post(std::string address, std::vector<HttpField> fields, double timeout) {
    HttpRequest request{"POST", std::move(address), "application/x-www-form-urlencoded", "", timeout};
    for (const auto& field : fields) {
        if (!request.body.empty()) request.body += '&';
        request.body += UrlEncoded(field.name) + "=" + UrlEncoded(field.value);
    }
    return Ask(std::move(request));
}

Task<HttpReply> Http::Upload(std::string address, std::vector<HttpField> files, double timeout) {
    // The 32 random hex digits make it practically impossible that a file contains the boundary
    // and is cut there.
    const auto boundary = ToHex(RandomBytes(16));
    HttpRequest request{"POST", std::move(address), "multipart/form-data; boundary=" + boundary, "", timeout};
    for (const auto& file : files) {
        request.body +=
            Join("--", boundary, "\r\nContent-Disposition: form-data; name=\"", file.name, "\"; filename=\"",
                 file.fileName, "\"\r\nContent-Type: application/octet-stream\r\n\r\n", file.value, "\r\n");
    }
    // The two dashes at the end mark the last boundary; without them the form would count as
    // unfinished.
    request.body += Join("--", boundary, "--\r\n");
    return Ask(std::move(request));
}
