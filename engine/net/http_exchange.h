#pragma once

#include <functional>

#include "engine/net/http.h"

struct HttpRequest {
    std::string method, address, contentType, body;
    double timeout;
    HttpProgress progress = {};
};

/// Sends a request and waits for the reply on the network thread, where it also answers.
void StartExchange(HttpRequest request, std::function<void(HttpReply)> answer);
