#pragma once

#include "engine/data/any.h"
#include "engine/object/object.h"

/// Takes the server's place in a match against bots.
class ServerFake : public Component {
public:
    bool HasHandler(int) const { return false; }
    void HandleRequest(int, const Any&) {}
    void ResetState() {}
};
