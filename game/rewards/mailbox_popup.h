#pragma once

#include <algorithm>

#include "game/data/reward_records.h"

/// What the player's mails are. They cannot be read yet.
class MailboxPopup {
public:
    static void SetMailList(const std::vector<Shared<Data6>>& mails) {
        UnreadMailCount = std::ranges::count_if(mails, [](const auto& mail) { return !mail->IO; });
    }
    static inline std::int64_t UnreadMailCount = 0;
};
