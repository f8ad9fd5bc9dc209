#pragma once

#include "engine/object/object.h"

using LinkAccountRequest = struct Request2;

/// Links the player's account with the one he has at another service, and tells him how that went.
class AccountLink : public Component {
public:
    /// The callback hears only of a success. A second link takes the place of the first one.
    void Start(int loginType, Callback<int> onLinked);

private:
    void OnLinkAccountResult(int result, const Shared<LinkAccountRequest>& request);
    void OnLinkAccountReply(int key, int result);
    void Finish();

    int linkType = 0;
    Callback<int> onLinked;
};
