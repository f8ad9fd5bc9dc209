#pragma once

#include "engine/data/any.h"
#include "engine/object/component.h"

/// Answers what it can in the server's place, in matches that need no server.
class ServerSubstitute : public Component {
public:
    /// What has none goes to the real server.
    virtual bool HasHandler(int key) const = 0;
    virtual void HandleRequest(int key, const Any& request) = 0;
    virtual void ResetState() = 0;
};
